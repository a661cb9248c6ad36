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

// One bit for each type.
using TypeSet = uint32_t;

constexpr TypeSet SetOf(TargetType type)
{
	return TypeSet(1) << static_cast<int>(type);
}

TypeSet SetOf(const std::vector<TargetType>& types)
{
	TypeSet set = 0;
	for (TargetType type : types)
		set |= SetOf(type);
	return set;
}

// Kept apart, so that what is asked about most units is small enough to be inlined.
[[gnu::noinline]] TypeSet TypesOfHeroOrCard(VariableObject& object, bool own)
{
	using enum TargetType;
	const auto either = [own](TargetType ofOwnSide, TargetType ofOpponent) { return SetOf(own ? ofOwnSide : ofOpponent); };

	if (object.Is<Hero>()) {
		const TypeSet hero = either(PlayerHero, OpponentHero);
		return object.GetBool(VariableId::IsPlimpHero) ? hero | either(PlayerPlimpHero, OpponentPlimpHero) : hero;
	}
	if (!object.Is<Card>())
		return 0;

	const TypeSet card = either(PlayerCard, OpponentCard);
	switch (CardDataOf(&object)->Type()) {
	case CardType::Monkey:
		return card | either(PlayerCardMonkey, OpponentCardMonkey);
	case CardType::Plimp:
		return card | either(PlayerCardPlimp, OpponentCardPlimp);
	case CardType::Power:
		return card | either(PlayerCardPower, OpponentCardPower);
	default:
		return card;
	}
}

// All that the object is to the owner. A card is a card wherever it lies; nothing is a deck card or the play field.
TypeSet TypesOf(VariableObject& object, const VariableObject& owner)
{
	const bool own = &object.player == &owner.player;
	if (object.Is<Monkey>())
		return SetOf(own ? TargetType::PlayerMonkey : TargetType::OpponentMonkey);
	if (object.Is<Plimp>())
		return SetOf(own ? TargetType::PlayerPlimp : TargetType::OpponentPlimp);
	return TypesOfHeroOrCard(object, own);
}

// Any one of the types is enough.
struct TargetIsOfType : Condition {
	std::vector<TargetType> types;
	TypeSet wanted = 0;

	FIELDS(types)

	void AfterRead(JsonReader&) override { wanted = SetOf(types); }

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		return parameters.target && (TypesOf(*parameters.target, owner) & wanted);
	}
};

// The same for the source, which is never taken for a Plimp hero.
struct FromIsOfType : TargetIsOfType {
	void AfterRead(JsonReader&) override
	{
		wanted = SetOf(types) & ~(SetOf(TargetType::PlayerPlimpHero) | SetOf(TargetType::OpponentPlimpHero));
	}

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		return parameters.from && (TypesOf(*parameters.from, owner) & wanted);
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
