// How well the weights in the content play: the blunders of the AI in matches between starter decks, and how often a late
// turn holds a choice. The argument is how many of the decks take part. The figures are counts, and the same on every run.

#include "data/game_data.h"
#include "simbridge/model/premade_setups.h"
#include "support/match/stepped_match.h"

#include <benchmark/benchmark.h>
#include <fmt/core.h>

namespace {

using enum VariableId;

constexpr int kMatches = 300;
constexpr int kFirstLateRound = 11;
// A win is looked for by playing the turn this often at random, where the enemy hero is within this much of what is on the row.
constexpr int kTries = 60;
constexpr int kMostDamageFromHand = 15;

MatchOptions OptionsOf(int seed, int deckCount)
{
	static const std::vector<DeckSaveData> decks = StarterDecks();
	const int first = seed % deckCount;
	MatchOptions options{.seed = seed, .recordsEvents = false};
	options.setups[0].deck = decks.at(first);
	options.setups[1].deck = decks.at((first + 1 + seed / deckCount % (deckCount - 1)) % deckCount);
	options.setups[0].mapId = options.setups[1].mapId = -1;
	return options;
}

bool HasBeaten(const Simulation::Player& player)
{
	return player.Opponent().hero->IsDead() && !player.hero->IsDead();
}

// Only cards that are in the hand at the start are played, since nobody can count on a draw.
bool WinsAtRandom(SteppedMatch& match, Random& random)
{
	Simulation::Player& player = match.Mover();
	const std::vector<Simulation::Card*> known = player.hand->cards;
	constexpr int kMovesPerEarlyEnd = 12;
	while (
		!match.sim.matchEnded && !player.IsPickingCards() && !player.IsPickingTargets() && random.Next(kMovesPerEarlyEnd) > 0) {
		std::vector<WeightedObject> moves = WeighMoves(player, true, {});
		std::erase_if(moves, [&](const WeightedObject& entry) {
			const bool isKnownCard = std::ranges::count(known, entry.move.subject, &Simulation::Card::id) > 0;
			return !isKnownCard && entry.move.kind != AIMove::Kind::UseHeroAbility;
		});
		if (moves.empty())
			break;
		const AIMove move = moves[random.Next(static_cast<int>(moves.size()))].move;
		if (auto* card = match.sim.FindObject<Simulation::Card>(move.subject))
			player.PlayerPlayCard(
				card->id, 0, move.target, card->data->Type() == CardType::Monkey ? ChooseMonkeyIndex(*card) : 0);
		else
			player.PlayerUseHeroAbility(move.target, move.abilityIndex);
	}
	if (!match.sim.matchEnded)
		player.PlayerEndTurn(true);
	return HasBeaten(player);
}

bool IsWinInSight(const Simulation::Player& player)
{
	int reach = kMostDamageFromHand;
	for (const Simulation::Plimp* plimp : player.playField->plimps)
		reach += plimp->GetInt(CurrentDelay) <= 1 ? plimp->GetInt(CurrentHealth) : 0;
	return player.Opponent().hero->GetInt(CurrentHealth) <= reach;
}

bool CouldHaveWon(const MatchOptions& options, int turn)
{
	Random random(turn);
	for (int attempt = 0; attempt < kTries; ++attempt) {
		SteppedMatch match(options);
		for (int played = 0; played < turn; ++played)
			match.PlayTurn();
		if (WeighMoves(match.Mover(), true, {}).empty())
			return false;
		if (WinsAtRandom(match, random))
			return true;
	}
	return false;
}

// What is counted in one match.
struct Findings {
	bool killedItself = false;
	bool missedAWin = false;
	bool wastedThePenny = false;
	int lateTurns = 0;
	// Those that start with two cards to play, and those whose gold does not pay for all that could have been played.
	int lateTurnsWithTwoCards = 0;
	int lateTurnsShortOfGold = 0;
};

bool HoldsThePenny(const Simulation::Player& player)
{
	return std::ranges::count(player.hand->cards, "LuckyPenny", &VariableObject::dataName) > 0;
}

void WatchTurn(SteppedMatch& match, Findings& findings)
{
	const Simulation::Player& mover = match.Mover();
	const bool isLate = match.sim.currentRound >= kFirstLateRound;
	const std::vector<const PlayCard*> playable = mover.availableActions->CanPlayCards();
	const size_t playableCount = playable.size();

	const bool heldThePenny = HoldsThePenny(mover);
	std::optional<int> goldAfterThePenny;
	bool isShortOfGold = false;
	match.PlayTurn([&] {
		const int gold = mover.hero->GetInt(CurrentGold);
		if (heldThePenny && !goldAfterThePenny && !HoldsThePenny(mover))
			goldAfterThePenny = gold;
		findings.killedItself |= mover.hero->IsDead();
		isShortOfGold = std::ranges::any_of(mover.hand->cards, [&](auto* card) { return card->GetInt(CostToPlayCard) > gold; });
	});
	findings.wastedThePenny |= goldAfterThePenny == mover.hero->GetInt(CurrentGold) && !match.sim.matchEnded;
	findings.lateTurns += isLate;
	findings.lateTurnsWithTwoCards += isLate && playableCount >= 2;
	findings.lateTurnsShortOfGold += isLate && isShortOfGold;
}

Findings Watch(const MatchOptions& options)
{
	Findings findings;
	SteppedMatch match(options);
	for (int turn = 0; !match.sim.matchEnded; ++turn) {
		const Simulation::Player& mover = match.Mover();
		const bool isWinInSight = IsWinInSight(mover);
		WatchTurn(match, findings);
		if (isWinInSight && !HasBeaten(mover) && !findings.missedAWin)
			findings.missedAWin = CouldHaveWon(options, turn);
	}
	return findings;
}

void Blunders(benchmark::State& state)
{
	GameData::Shipped().Install();
	for (auto _ : state) {
		for (int seed = 1; seed <= kMatches; ++seed) {
			const Findings findings = Watch(OptionsOf(seed, static_cast<int>(state.range(0))));
			state.counters["killed_itself"] += findings.killedItself;
			state.counters["missed_a_win"] += findings.missedAWin;
			state.counters["wasted_the_penny"] += findings.wastedThePenny;
			state.counters["late_turns"] += findings.lateTurns;
			state.counters["late_with_two_cards"] += findings.lateTurnsWithTwoCards;
			state.counters["late_short_of_gold"] += findings.lateTurnsShortOfGold;
		}
	}
	state.SetLabel(fmt::format("in {} matches", kMatches));
}
BENCHMARK(Blunders)->Arg(3)->Arg(9)->Iterations(1)->Unit(benchmark::kSecond);

} // namespace
