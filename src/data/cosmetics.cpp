/*
 * Registers the cosmetic kinds, fills in ids after reading and guards voice line look-ups.
 */
#include "data/cosmetics.h"

REGISTER_KINDS(CosmeticObject, AvatarCosmeticObject, CardBackCosmeticObject, PortraitCosmeticObject, OverlayCosmeticObject,
	NameCosmeticObject, PlatformCosmeticObject, PetCosmeticObject, EmoteCosmeticObject, VoicePackCosmeticObject,
	HeroCardCosmeticObject);

void CosmeticObject::AfterRead(JsonReader& reader)
{
	TakeIdFromName(cosmeticId, CosmeticId::UNDEFINED, *this, reader);
}

const AudioData* HeroVoiceLine::GetAudioData(int index) const
{
	// std::ssize is signed, so the comparison needs no cast; with two lines, -1 and 2 both give
	// null.
	return index >= 0 && index < std::ssize(audioData) ? audioData[index] : nullptr;
}
