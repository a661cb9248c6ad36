// Conditions on what an object is: its class and side, its card, and how it is related to the owner.

#include "data/cards.h"
#include "data/effects.h"
#include "data/heroes.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/match.h"

namespace Conditions {
namespace {

using Package = ActionParameterPackage;
using Simulation::Card;
using Simulation::Monkey;
using Simulation::Plimp;

// The record of a card, or of the card that a unit was made from.
const CardData* CardDataOf(VariableObject* object)
{
	if (const auto* card = As<Card>(object))
		return card->data;
	if (const auto* monkey = As<Monkey>(object))
		return monkey->data;
	if (const auto* plimp = As<Plimp>(object))
		return plimp->data;
	return nullptr;
}

bool HasCardType(VariableObject* object, CardType type)
{
	const CardData* data = CardDataOf(object);
	return data && data->Type() == type;
}

// A card is a card wherever it lies; the deck types and the play field match nothing.
bool IsOfType(VariableObject& object, TargetType type, const VariableObject& owner)
{
	const bool own = &object.player == &owner.player;
	const auto isCard = [&](CardType cardType) { return object.Is<Card>() && HasCardType(&object, cardType); };
	const auto onSideOf = [&](TargetType ownType) { return own == (type == ownType); };

	switch (type) {
	case TargetType::OpponentMonkey:
	case TargetType::PlayerMonkey:
		return onSideOf(TargetType::PlayerMonkey) && object.Is<Monkey>();
	case TargetType::OpponentPlimp:
	case TargetType::PlayerPlimp:
		return onSideOf(TargetType::PlayerPlimp) && object.Is<Plimp>();
	case TargetType::OpponentHero:
	case TargetType::PlayerHero:
		return onSideOf(TargetType::PlayerHero) && object.Is<Hero>();
	case TargetType::OpponentPlimpHero:
	case TargetType::PlayerPlimpHero:
		return onSideOf(TargetType::PlayerPlimpHero) && object.Is<Hero>() && object.GetBool(VariableId::IsPlimpHero);
	case TargetType::OpponentCard:
	case TargetType::PlayerCard:
		return onSideOf(TargetType::PlayerCard) && object.Is<Card>();
	case TargetType::OpponentCardMonkey:
	case TargetType::PlayerCardMonkey:
		return onSideOf(TargetType::PlayerCardMonkey) && isCard(CardType::Monkey);
	case TargetType::OpponentCardPlimp:
	case TargetType::PlayerCardPlimp:
		return onSideOf(TargetType::PlayerCardPlimp) && isCard(CardType::Plimp);
	case TargetType::OpponentCardPower:
	case TargetType::PlayerCardPower:
		return onSideOf(TargetType::PlayerCardPower) && isCard(CardType::Power);
	default:
		return false;
	}
}

// Any one of the types is enough.
struct TargetIsOfType : Condition {
	std::vector<TargetType> types;

	FIELDS(types)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		return parameters.target &&
			std::ranges::any_of(types, [&](TargetType type) { return IsOfType(*parameters.target, type, owner); });
	}
};

// The same for the source, which is never taken for a Plimp hero.
struct FromIsOfType : TargetIsOfType {
	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		return parameters.from && std::ranges::any_of(types, [&](TargetType type) {
			return type != TargetType::OpponentPlimpHero && type != TargetType::PlayerPlimpHero &&
				IsOfType(*parameters.from, type, owner);
		});
	}
};

struct TargetIsGargant : Condition {
	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		return As<Plimp>(parameters.target) && parameters.target->GetBool(VariableId::IsLarge);
	}
};

// A monkey on the board only.
struct TargetIsOfBaseClass : Condition {
	MonkeyClass className = {};

	FIELDS(className)

	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		const auto* monkey = As<Monkey>(parameters.target);
		return monkey && monkey->data->monkeyClass == className;
	}
};

// A Plimp or its card.
struct TargetIsOfPlimpType : Condition {
	PlimpType type = {};

	FIELDS(type)

	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		return HasCardType(parameters.target, CardType::Plimp) &&
			static_cast<const PlimpCardData*>(CardDataOf(parameters.target))->plimpType == type;
	}
};

// A monkey or its card.
struct TargetIsOfMonkeyType : Condition {
	MonkeyType type = {};

	FIELDS(type)

	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		return HasCardType(parameters.target, CardType::Monkey) &&
			static_cast<const MonkeyCardData*>(CardDataOf(parameters.target))->monkeyType == type;
	}
};

// A card only, not the unit made from it.
struct TargetIsOfRarity : Condition {
	Rarity rarity = {};

	FIELDS(rarity)

	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		const auto* card = As<Card>(parameters.target);
		return card && card->data->cardRarity == rarity;
	}
};

struct HeroIsOfType : Condition {
	HeroId heroType = {};

	FIELDS(heroType)

	bool ConditionMet(VariableObject& owner, const Package&) const override
	{
		return Need(owner.player.hero, "a hero").data->heroId == heroType;
	}
};

struct TargetHasKeyword : Condition {
	const InfoObjectData* keywordToCheck = nullptr;
	bool checkOwner = false;

	FIELDS(Required(keywordToCheck), checkOwner)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		const VariableObject* object = checkOwner ? &owner : parameters.target;
		return object && object->HasInfo(Need(keywordToCheck, "a keyword").uniqueId);
	}
};

// A question about the target, or about the source with checkFrom. One that is absent is nobody.
struct TargetOrSourceCondition : Condition {
	bool checkFrom = false;

	FIELDS(checkFrom)

	virtual bool Holds(const VariableObject& owner, VariableObject* object) const = 0;

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		return Holds(owner, checkFrom ? parameters.from : parameters.target);
	}
};

struct TargetIsOfId : TargetOrSourceCondition {
	CardId cardId = {};

	FIELDS_WITH_BASE(TargetOrSourceCondition, Required(cardId))

	bool Holds(const VariableObject&, VariableObject* object) const override
	{
		const CardData* data = CardDataOf(object);
		return data && data->DataId == cardId;
	}
};

struct OnlySelf : TargetOrSourceCondition {
	bool Holds(const VariableObject& owner, VariableObject* object) const override { return object == &owner; }
};

struct IgnoreSelf : TargetOrSourceCondition {
	bool Holds(const VariableObject& owner, VariableObject* object) const override { return object != &owner; }
};

struct OnlyParent : TargetOrSourceCondition {
	bool Holds(const VariableObject& owner, VariableObject* object) const override { return object && object == ParentOf(owner); }
};

struct IgnoreParent : OnlyParent {
	bool Holds(const VariableObject& owner, VariableObject* object) const override { return !OnlyParent::Holds(owner, object); }
};

REGISTER_KINDS(TargetIsOfType, FromIsOfType, TargetIsGargant, TargetIsOfBaseClass, TargetIsOfPlimpType, TargetIsOfMonkeyType,
	TargetIsOfRarity, HeroIsOfType, TargetHasKeyword, TargetIsOfId, OnlySelf, IgnoreSelf, OnlyParent, IgnoreParent);

} // namespace
} // namespace Conditions
