/*
 * Holds what units on the board share: setup from data, disappearing, and for units made from
 * cards the keywords, sounds and change into another card. InitUnit sets the owner and effects
 * before the variables and picture.
 */
#include "ingame_ui/units/board_unit.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "ingame_ui/animation/follow_parent.h"

Vector3 BoardUnit::GetPosition() const
{
	return Object().WorldPosition() + Vector3::kUp * aimHeight;
}

void BoardUnit::InitUnit(PlayerUI& owner, ObjectId objectId, const VariableObjectData& data, const SpriteReference& picture,
	std::vector<const EffectData*> effects, bool flip)
{
	SetOwner(owner, flip);
	id = objectId;
	InitEffects(std::move(effects));
	if (flip)
		Flipper::FlipAll(Object());
	variableModifiers.Gather(Object());
	variables.Reset(data.AllVariables());
	ResourceLoader::LoadSpriteFromSpriteReference(picture, figure);
}

void BoardUnit::Vanish()
{
	// The state effects come off first and stay off. The farewell effect is not awaited, so hiding
	// the unit does not wait out its delay.
	RetireEffects();
	killed = true;
	PlayEffect(GetEffect("Vanish"), Variables());
	Object().SetActive(false);
}

std::vector<int64_t> CardUnit::GetActiveInfos(bool collectionScreen) const
{
	std::vector<int64_t> ids = card->GetActiveInfos(Variables(), collectionScreen);
	// The second part of each entry is the info's data id, the same kind that the card returns.
	for (const auto& [infoId, infoDataId] : activeInfos)
		ids.push_back(infoDataId);
	return ids;
}

void CardUnit::ShowVariables()
{
	keywordIcons->Show(GetActiveInfos(), variables);
}

Task<> CardUnit::Become(const CardData& newCard, const SpriteReference& picture)
{
	// The card is swapped before the display is updated, so that keywords are worked out from the
	// new card and its fresh variables.
	card = &newCard;
	variables.Reset(newCard.AllVariables());
	ResourceLoader::LoadSpriteFromSpriteReference(picture, figure);
	Trigger("Transformed");
	return UpdateDisplay();
}

void CardUnit::PlaySound(const AudioData* AudioCardData::* sound) const
{
	if (const AudioCardData* sounds = card->cardArtData->cardAudioData)
		Audio::PlayFromAudioData(sounds->*sound);
}
