/*
 * Gathers the objects that a rule or an attack may aim at. GetValidTargets expands each TargetType
 * into a side, a place and a card type, collects what stands there, and keeps what passes the
 * conditions. The free functions instead build Candidates, which hold the units and their ids side
 * by side. Whoever changes the units must run ListIds afterwards, because IdsOfValid hands out the
 * stored ids as they are when its hook has no members.
 */
#include "simulation/match/target_queries.h"

#include "data/cards.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/match.h"

using Simulation::Player;

namespace {

enum class Place { None, Monkeys, Plimps, Hero, PlimpHero, Hand, Deck };

// What a TargetType stands for. Without a card type every card counts.
struct TargetSource {
	// Relative to the player who asks, not to the player whose turn it is.
	bool ofOpponent = false;
	Place place = Place::None;
	CardType cardType = CardType::None;
};

TargetSource SourceOf(TargetType kind)
{
	constexpr bool kOwn = false;
	constexpr bool kOther = true;

	// clang-format off
	switch (kind) {
	case TargetType::OpponentMonkey:         return {kOther, Place::Monkeys};
	case TargetType::PlayerMonkey:           return {kOwn,   Place::Monkeys};
	case TargetType::OpponentPlimp:          return {kOther, Place::Plimps};
	case TargetType::PlayerPlimp:            return {kOwn,   Place::Plimps};
	case TargetType::OpponentHero:           return {kOther, Place::Hero};
	case TargetType::PlayerHero:             return {kOwn,   Place::Hero};
	case TargetType::OpponentPlimpHero:      return {kOther, Place::PlimpHero};
	case TargetType::PlayerPlimpHero:        return {kOwn,   Place::PlimpHero};
	case TargetType::OpponentCard:           return {kOther, Place::Hand};
	case TargetType::OpponentCardMonkey:     return {kOther, Place::Hand, CardType::Monkey};
	case TargetType::OpponentCardPlimp:      return {kOther, Place::Hand, CardType::Plimp};
	case TargetType::OpponentCardPower:      return {kOther, Place::Hand, CardType::Power};
	case TargetType::PlayerCard:             return {kOwn,   Place::Hand};
	case TargetType::PlayerCardMonkey:       return {kOwn,   Place::Hand, CardType::Monkey};
	case TargetType::PlayerCardPlimp:        return {kOwn,   Place::Hand, CardType::Plimp};
	case TargetType::PlayerCardPower:        return {kOwn,   Place::Hand, CardType::Power};
	case TargetType::OpponentDeckCard:       return {kOther, Place::Deck};
	case TargetType::OpponentDeckCardMonkey: return {kOther, Place::Deck, CardType::Monkey};
	case TargetType::OpponentDeckCardPlimp:  return {kOther, Place::Deck, CardType::Plimp};
	case TargetType::OpponentDeckCardPower:  return {kOther, Place::Deck, CardType::Power};
	case TargetType::PlayerDeckCard:         return {kOwn,   Place::Deck};
	case TargetType::PlayerDeckCardMonkey:   return {kOwn,   Place::Deck, CardType::Monkey};
	case TargetType::PlayerDeckCardPlimp:    return {kOwn,   Place::Deck, CardType::Plimp};
	case TargetType::PlayerDeckCardPower:    return {kOwn,   Place::Deck, CardType::Power};
	// The field itself is no object, so this kind ends at Place::None and yields no candidates.
	case TargetType::PlayField:              break;
	}
	// clang-format on
	return {};
}

SmallList<VariableObject*, 32> CandidatesOf(TargetType kind, const Player& asker)
{
	const TargetSource source = SourceOf(kind);
	const Player& side = source.ofOpponent ? asker.Opponent() : asker;

	SmallList<VariableObject*, 32> candidates;
	switch (source.place) {
	case Place::None:
		break;
	case Place::Monkeys:
		candidates.Append(side.playField->monkeys);
		break;
	case Place::Plimps:
		// Sorted by priority, unlike the monkeys above, which keep the order of the playfield.
		// Neither list is filtered for life here, so conditions have to exclude the dead where
		// that matters.
		candidates.Append(side.sim.GetAllFriendlyPlimps(side));
		break;
	case Place::Hero:
	case Place::PlimpHero:
		// Both kinds name the same hero object. Place::Hero takes it unconditionally, while
		// Place::PlimpHero yields nothing unless its IsPlimpHero flag is set.
		if (source.place == Place::Hero || side.hero->GetBool(VariableId::IsPlimpHero))
			candidates.push_back(side.hero);
		break;
	case Place::Hand:
	case Place::Deck:
		for (Simulation::Card* card : source.place == Place::Hand ? side.hand->cards : side.deck->cards) {
			// Only hand and deck kinds reach this filter. PlayerCard takes the whole hand,
			// PlayerCardPower just the cards whose data has the type Power.
			if (source.cardType == CardType::None || card->data->Type() == source.cardType)
				candidates.push_back(card);
		}
	}
	return candidates;
}

void ListIds(Candidates& candidates)
{
	// WithoutMonkeys starts from a copy that still carries the old ids; without the clearing, the
	// new ones would be added behind them.
	candidates.ids.clear();
	candidates.ids.Append(std::views::transform(candidates.units, &VariableObject::id));
}

} // namespace

Candidates AllUnits(const MatchSimulator& sim)
{
	Candidates all;
	for (const Player* side : sim.players) {
		all.units.push_back(side->hero);
		all.units.Append(side->playField->plimps);
		all.units.Append(side->playField->monkeys);
	}
	ListIds(all);
	return all;
}

Candidates LivingUnits(const MatchSimulator& sim)
{
	Candidates living;
	for (const Player* side : sim.players) {
		living.units.push_back(side->hero);
		living.units.Append(side->playField->GetAlivePlimpsByPriority());
		living.units.Append(side->playField->GetAliveMonkeys());
	}
	ListIds(living);
	return living;
}

Candidates WithoutMonkeys(const Candidates& candidates)
{
	// Works on a copy, so the caller can go on using the full list.
	Candidates others = candidates;
	others.units.EraseIf([](const VariableObject* unit) { return unit->Is<Simulation::Monkey>(); });
	ListIds(others);
	return others;
}

// Targets come in the order of the kinds, and within one kind in the order of CandidatesOf. Kinds
// that overlap are not merged: OpponentHero and OpponentPlimpHero together add the same hero twice
// if it is a Plimp hero and meets the conditions. Without kinds the result is empty.
Targets MatchSimulator::GetValidTargets(
	std::span<const TargetType> kinds, const ConditionList& conditions, VariableObject& owner) const
{
	Targets targets;
	for (TargetType kind : kinds) {
		// The owner's player decides which side is the opponent, so the same kinds select other
		// objects for an owner on the other side.
		for (VariableObject* candidate : CandidatesOf(kind, owner.player)) {
			if (AllConditionsMet(conditions, owner, {.target = candidate, .from = &owner}))
				targets.push_back(candidate);
		}
	}
	return targets;
}

SmallList<Simulation::Plimp*> MatchSimulator::GetAllFriendlyPlimps(const Player& player) const
{
	SmallList<Plimp*> plimps(player.playField->plimps);
	// The sort must be stable so that Plimps of equal priority keep their playfield order. It runs
	// on a copy and leaves the playfield's own list as it was.
	plimps.StableSortBy([](const Plimp* plimp) { return plimp->GetPriority(); });
	return plimps;
}

SmallList<Simulation::Monkey*> MatchSimulator::GetAllFriendlyMonkeys(const Player& player) const
{
	// A copy of the list but not of the monkeys: removing an entry from it does not take the
	// monkey off the playfield.
	return SmallList<Monkey*>(player.playField->monkeys);
}
