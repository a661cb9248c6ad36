/*
 * Plays one exhibition match to its end and reports who won, by what blow, and in how many rounds.
 * The person has seat 0, and either the AI or a SimplePlayer moves for them; the AI moves for seat
 * 1. The blow is worked out afterwards from the recorded events, which then go to the caller with
 * the outcome.
 */
#include "campaigns/step_outcome.h"

#include "campaigns/simple_player.h"
#include "support/match/stepped_match.h"

#include <fmt/core.h>

namespace {

using Blow = StepOutcome::Blow;

constexpr int kMostTurns = 1000;

// The opponent's effects come with the person's set-up.
MatchOptions OptionsOf(const ExhibitionMatch& match)
{
	MatchOptions options{.setups = match.setups, .gameInfo = match.game, .seed = match.seed};
	// The exchange also empties the person's list, so the effects stand in one set-up only.
	// Whatever the second set-up listed before is replaced.
	options.setups[1].matchEffectIds = std::exchange(options.setups[0].opponentMatchEffectIds, {});
	return options;
}

// The rules put another deck in the place of one that is not valid, which would falsify every figure.
void RequireOwnDecks(const ExhibitionMatch& match, const MatchSimulator& sim)
{
	// This can only be checked once the simulator exists, as it compares the decks that it really
	// uses with those asked for.
	for (int seat = 0; seat < kSides; ++seat) {
		if (sim.playerInfos[seat].deck.Cards != match.setups[seat].deck.Cards)
			throw std::runtime_error(fmt::format("The deck '{}' is not valid", match.setups[seat].deck.deckName));
	}
}

// Follows the records in order and remembers whose attack is under way. If plimp 7 arrived during
// a storm, a loss of health between the start and the end of its attack counts as StormPlimp; a
// loss outside any attack counts as Other. Each later loss replaces the one before.
Blow LastBlowTo(const Hero& hero, std::span<const SimEventPtr> records)
{
	// A hero with health left did not fall to a blow, so the match ended for another reason.
	const bool wasBeaten = hero.GetInt(VariableId::CurrentHealth) <= 0;
	std::vector<ObjectId> ofStorm;
	bool isStorming = false;
	Blow current = Blow::Other;
	Blow last = Blow::Other;
	for (const SimEventPtr& record : records) {
		if (record->As<StormIncreasesStartEvent>())
			isStorming = true;
		else if (record->As<StormIncreasesEndEvent>())
			isStorming = false;
		else if (const auto* arrival = record->As<AddPlimpToPlayFieldEvent>(); arrival && isStorming)
			ofStorm.push_back(arrival->plimpId);
		else if (const auto* attack = record->As<PlimpStartAttackEvent>())
			current = std::ranges::count(ofStorm, attack->plimpId) > 0 ? Blow::StormPlimp : Blow::Plimp;
		else if (record->As<PlimpEndAttackEvent>())
			current = Blow::Other;
		else if (const auto* change = record->As<TargetVariableChangedEvent>();
			change && change->id == hero.id && change->variable == VariableId::CurrentHealth && change->change < 0)
			last = current;
	}
	return wasBeaten ? last : Blow::Other;
}

} // namespace

StepOutcome Play(const ExhibitionMatch& match, Person person)
{
	SteppedMatch played(OptionsOf(match));
	RequireOwnDecks(match, played.sim);
	// Holds a reference to the player inside the match, so the match must outlive it.
	SimplePlayer simple(played.Side(0), match.seed);
	for (int turns = 0; !played.sim.matchEnded; ++turns) {
		if (turns == kMostTurns)
			throw std::runtime_error(fmt::format("The match of seed {} did not reach its end", match.seed));
		if (person == Person::AI || played.sim.playerTurn != 0) {
			played.PlayTurn();
		} else {
			// This path goes around the PlayTurn of the match, so the hand-over has to be
			// acknowledged separately.
			simple.PlayTurn();
			played.AcknowledgeHandOver();
		}
	}

	// Copied out, because the events are moved away at the end.
	const EndMatchEvent end = played.Events<EndMatchEvent>().front();
	const bool isWon = end.endMatchWinner == EndMatchWinner::Player0;
	// The hero looked at is the loser's: seat 1 after a win, and seat 0 after anything else. An
	// empty deck is decided first, whatever the health.
	const Blow lastBlow = end.wasDeckOut ? Blow::EmptyDeck : LastBlowTo(played.HeroOf(isWon ? 1 : 0), played.events);
	return {isWon, lastBlow, played.sim.currentRound, std::move(played.events)};
}
