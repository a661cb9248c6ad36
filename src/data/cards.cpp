/*
 * Answers questions about loaded cards: how many copies may be owned, which heroes may use them,
 * and which infos, templates and icons they show. The typed lookups narrow the result of
 * GetCardWithId, and the typed draws all go through GetRandomCard, which filters the catalogue
 * before it picks. The rarity and icon lookups return references, so they fall back on a default
 * member when nothing fits.
 */
#include "data/cards.h"

#include "common/basics/debug.h"
#include "common/random/random_sequences.h"
#include "data/card_id.h"

#include <algorithm>

REGISTER_KINDS(MonkeyCardData, PlimpCardData, PowerCardData, EmptyCardData, AllRarity, AllClassIcons);

namespace {

constexpr int kCopiesOfUniqueCard = 1;
constexpr int kCopiesOfOtherCards = 3;

// The info that each variable brings while it is above 0, in the order they are shown.
constexpr std::pair<VariableId, std::string_view> kInfoOfVariable[] = {
	{VariableId::IsOnFire, "OnFire"},
	{VariableId::CurrentArmor, "Armor"},
	{VariableId::IsDefender, "Defending"},
	{VariableId::CurrentShield, "IsShielded"},
	{VariableId::IsStunned, "IsStunned"},
	{VariableId::ArmorPierce, "ArmorPiercing"},
	{VariableId::IsTemporary, "Temporary"},
	{VariableId::Immobile, "Immobile"},
	{VariableId::MustPop, "MustPop"},
	{VariableId::TempAmmo, "TempAmmo"},
	{VariableId::Revive, "Revive"},
	{VariableId::Regrow, "Regrow"},
	{VariableId::HasCamo, "Camo"},
	{VariableId::IsUndead, "Undead"},
	{VariableId::Detect, "Detect"},
	{VariableId::IsUnique, "Unique"},
};

// The icons are those of a type's members from 1 on; null for any other value.
template <class Type>
const SpriteReference* IconOf(Type type, std::initializer_list<const SpriteReference*> icons)
{
	// None is 0, and taking 1 off wraps it to the largest size_t, so the single comparison below
	// rejects it along with values past the end. MonkeyType::Magic, as 3, gives index 2 and so the
	// third icon.
	const size_t index = static_cast<size_t>(type) - 1;
	return index < icons.size() ? icons.begin()[index] : nullptr;
}

} // namespace

std::string_view CardData::GetCardType() const
{
	switch (Type()) {
	case CardType::Monkey:
		return "monkey";
	case CardType::Plimp:
		return "plimp";
	case CardType::Power:
		return "power";
	default:
		return "empty";
	}
}

int CardData::MaxOwneable() const
{
	return StartingValue(VariableId::IsUnique) >= 1 ? kCopiesOfUniqueCard : kCopiesOfOtherCards;
}

bool CardData::IsUsableBy(HeroId hero) const
{
	// An empty list leaves the card open to every hero.
	return specificToHero.empty() || std::ranges::count(specificToHero, hero) > 0;
}

std::vector<int64_t> CardData::GetActiveInfos(const VariableMap& variables, bool collectionScreen) const
{
	std::vector<int64_t> ids;
	const auto add = [&](const InfoObjectData* info) {
		// An info named both by the card and by a variable is listed once, at its first place. A
		// null info is skipped.
		if (info && std::ranges::count(ids, info->uniqueId) == 0)
			ids.push_back(info->uniqueId);
	};

	// The card's own infos come ahead of those that its variables bring.
	std::ranges::for_each(keywordInfo, add);
	for (const auto& [variable, infoName] : kInfoOfVariable) {
		const int* value = variables.Find(variable);
		// The variables are the current ones, so an info goes away when its value falls to 0:
		// armor of 2 shows "Armor", armor of 0 does not. Uniqueness is shown on the collection
		// screen only.
		if (value && *value > 0 && (collectionScreen || variable != VariableId::IsUnique))
			add(AllInfoData::GetInfoObjecttWithName(infoName));
	}
	return ids;
}

void CardData::AfterRead(JsonReader& reader)
{
	TriggerObjectData::AfterRead(reader);
	// The lists are named by address, so the loop checks the members themselves and copies none of
	// them.
	for (const TriggerList* triggers : {&coreCardTriggers, &customCardTriggers, &coreTriggers, &customTriggers})
		ReportUndeclaredAmounts(*triggers, reader);
	TakeIdFromName(DataId, CardId::UNDEFINED, *this, reader);
}

const MonkeyCardData* AllCardsData::GetMonkeyCardWithId(CardId id) const
{
	// The cast gives null both for an id without a card and for a card of another kind, so callers
	// have to check for it.
	return dynamic_cast<const MonkeyCardData*>(GetCardWithId(id));
}

const PlimpCardData* AllCardsData::GetPlimpCardWithId(CardId id) const
{
	return dynamic_cast<const PlimpCardData*>(GetCardWithId(id));
}

const PowerCardData* AllCardsData::GetPowerCardWithId(CardId id) const
{
	return dynamic_cast<const PowerCardData*>(GetCardWithId(id));
}

std::optional<CardId> AllCardsData::GetRandomCard(
	CardType type, Random& random, HeroId validHeroOnly, bool playerFacingOnly) const
{
	// The elements are optionals so that an empty list yields no card. The default of a plain
	// CardId would be 0, which is EmptyCard.
	std::vector<std::optional<CardId>> candidates;
	for (const CardData* card : allCards) {
		// HeroId::None lifts the limit to one hero. Otherwise cards open to every hero are
		// candidates along with the hero's own.
		const bool suitsHero = validHeroOnly == HeroId::None || card->IsUsableBy(validHeroOnly);
		if (card->Type() == type && suitsHero && (card->availableToPlayer || !playerFacingOnly))
			candidates.push_back(card->DataId);
	}
	// Candidates stand in the order of allCards, so reordering the catalogue can change which card
	// the same random state draws.
	return RandomElementOrDefault(candidates, random);
}

std::optional<CardId> AllCardsData::GetRandomMonkeyCard(Random& random, HeroId validHeroOnly, bool playerFacingOnly) const
{
	return GetRandomCard(CardType::Monkey, random, validHeroOnly, playerFacingOnly);
}

std::optional<CardId> AllCardsData::GetRandomPlimpCard(Random& random, HeroId validHeroOnly, bool playerFacingOnly) const
{
	return GetRandomCard(CardType::Plimp, random, validHeroOnly, playerFacingOnly);
}

std::optional<CardId> AllCardsData::GetRandomPowerCard(Random& random, HeroId validHeroOnly, bool playerFacingOnly) const
{
	return GetRandomCard(CardType::Power, random, validHeroOnly, playerFacingOnly);
}

const TemplateReference& AllRarity::GetRarityTemplate(Rarity rarity) const
{
	switch (rarity) {
	case Rarity::Common:
		return commonRarityTemplate;
	case Rarity::UnCommon:
		return unCommonRarityTemplate;
	case Rarity::Rare:
		return rareRarityTemplate;
	case Rarity::SuperRare:
		return superRareRarityTemplate;
	case Rarity::UltraRare:
		return ultraRareRarityTemplate;
	// Rarity::None ends up here as well. The common template is returned after the error because a
	// reference cannot be empty.
	default:
		QMDebug::LogError("Missing Rarity!");
		return commonRarityTemplate;
	}
}

const SpriteReference& AllClassIcons::GetClassIcon(const CardData& card) const
{
	const SpriteReference* icon = nullptr;
	if (const auto* plimp = dynamic_cast<const PlimpCardData*>(&card)) {
		// The icons must stand in the order of the enumeration's members after None, since IconOf
		// goes by position alone. The same holds for the two lists below.
		icon = IconOf(plimp->plimpType, {&basicPlimpClassIcon, &advancedPlimpClassIcon, &LargePlimpClassIcon});
	} else if (const auto* monkey = dynamic_cast<const MonkeyCardData*>(&card)) {
		icon = IconOf(monkey->monkeyType,
			{&primarayMonkeyClassIcon, &militaryMonkeyClassIcon, &magicMonkeyClassIcon, &supportMonkeyClassIcon,
				&utilMonkeyClassIcon});
	} else if (const auto* power = dynamic_cast<const PowerCardData*>(&card)) {
		icon = IconOf(power->powerType, {&basicPowerClassIcon, &advancedPowerClassIcon, &exoticPowerClassIcon});
	}

	// The empty card belongs to none of the three kinds, so it has no icon by nature and is not
	// logged. A real card whose type is None is.
	if (!icon && card.DataId != CardId::EmptyCard)
		QMDebug::LogError("Missing Class Icon!");
	// The result refers to a member of this object and is valid only as long as the object is.
	return icon ? *icon : basicPowerClassIcon;
}
