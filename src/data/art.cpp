/*
 * Picks what is shown for a card, unit, hero or projectile, given the active cosmetics and the
 * effects that its kind always needs. The lookups fall back to the record's own standard when
 * nothing replaces it, and they leave the shared records unchanged.
 */
#include "data/art.h"

#include "data/all_data.h"

#include <algorithm>

REGISTER_KINDS(AllArtData, CardArtData, EmptyArtData, MonkeyArtData, PlimpArtData, PowerArtData, HeroArtData, BossArtData,
	MapArtData, MatchEffectArtData, PhaseEffectArtData, ConsumableArtData, TrapArtData, BlockerArtData, ProjectileArtData,
	StormArtData, VictoryConditionArtData, QuestArtData);

namespace {

// The order of the replacements decides, not that of the ids: with replacements for A and then B,
// the ids B, A give that of A. The result refers into the record, so it is valid only as long as
// the record is.
template <class Reference>
const Reference& Replaced(
	const Reference& standard, const OrderedMap<const CosmeticObject*, Reference>& replacements, CosmeticIds cosmeticIds)
{
	for (const auto& [cosmetic, replacement] : replacements) {
		if (std::ranges::count(cosmeticIds, cosmetic->cosmeticId) > 0)
			return replacement;
	}
	return standard;
}

// Each effect once; one that the catalogue lacks is left out.
std::vector<const EffectData*> WithEffects(std::vector<const EffectData*> own, std::initializer_list<std::string_view> names)
{
	// The list came by value, so the record's own effects stay as they are. A name that is also
	// among them is dropped below as a repeat, and the first place counts.
	for (const std::string_view name : names)
		own.push_back(AllEffectData::GetEffectWithName(name));

	std::vector<const EffectData*> effects;
	for (const EffectData* effect : own) {
		if (effect && std::ranges::count(effects, effect) == 0)
			effects.push_back(effect);
	}
	return effects;
}

} // namespace

const TemplateReference& CardArtData::GetCosmeticTemplate(CosmeticIds cosmeticIds) const
{
	return Replaced(cardTemplate, cosmeticCardTemplates, cosmeticIds);
}

const TemplateReference& CardArtData::GetCosmeticOverlay(CosmeticIds cosmeticIds) const
{
	return Replaced(overlayTemplate, cosmeticOverlayTemplates, cosmeticIds);
}

const MaterialReference& CardArtData::GetCosmeticMaterial(CosmeticIds cosmeticIds) const
{
	return Replaced(cardMaterial, cosmeticCardMaterials, cosmeticIds);
}

TextureReference CardArtData::GetCosmeticCardBackTexture(CosmeticIds cosmeticIds)
{
	const AllCosmeticData& cosmetics = AllData::Get().allCosmeticData;
	if (const auto* cardBack = cosmetics.First<CardBackCosmeticObject>(cosmeticIds))
		return cardBack->cardBackTexture;
	const CardBackCosmeticObject* standard = cosmetics.GetCardBackFromId(CosmeticId::CardBackDefault);
	// Without even the default card back the answer is an empty reference, but without installed
	// data AllData::Get has already thrown.
	return standard ? standard->cardBackTexture : TextureReference();
}

std::vector<const EffectData*> MonkeyArtData::Effects() const
{
	return WithEffects(effects, {"MonkeyTargetable"});
}

std::vector<const EffectData*> PlimpArtData::Effects() const
{
	return WithEffects(effects, {"PlimpTargetable", "CantAttackEffect"});
}

// Replaces one step only: with 5 to 7 and 7 to 9 listed, 5 gives 7.
int64_t HeroArtData::GetEffectOverride(int64_t effectId) const
{
	for (const auto& [effect, replacement] : effectOverrides) {
		if (effect->uniqueId == effectId)
			return replacement->uniqueId;
	}
	return effectId;
}

const TemplateReference& ProjectileArtData::GetCosmeticTemplate(CosmeticIds cosmeticIds) const
{
	return Replaced(projectileTemplate, cosmeticProjectileTemplates, cosmeticIds);
}

FIELDS_OF(StormArtData, ArtData, stormDescription, stormCardData, stormCosmetics)
