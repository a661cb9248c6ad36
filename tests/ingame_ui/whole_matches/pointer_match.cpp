/*
 * Sets up a match from a seed, steps the screen until it settles, compares it with the match and
 * then lets a move be made, over and over until the end. OpenRandomMatch has to come first, since
 * it creates the driver and the listener that the waiting relies on. The listener counts incoming
 * records, and WaitForTheMove uses that count both to tell whether the screen is quiet and whether
 * a new comparison is due.
 */
#include "ingame_ui/whole_matches/pointer_match.h"

#include "data/all_data.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/whole_matches/screen_watcher.h"
#include "simbridge/events/play_events.h"
#include "simulation/match.h"
#include "support/match/random_driver.h"

#include <cstdlib>
#include <numeric>

namespace {

constexpr int kBossEvery = 5;
constexpr int kPocketFirework = 1;
constexpr int kMostMoves = 2000;

// Seed 10 gives a boss battle, as 10 % 5 is 0, and keeps the boss's deck and the seat from
// Between. Seed 11 gives both sides random decks and the player seat 1.
MatchSetup RandomSetup(int seed)
{
	Random random(seed);
	const auto& bosses = AllData::Get().bossBattleData.possibleBosses;
	const bool isBossBattle = seed % kBossEvery == 0;
	MatchSetup setup = MatchSetup::Between(
		seed, {}, isBossBattle ? ToString(bosses[random.Next(static_cast<int>(bosses.size()))].deck.heroId) : "");
	setup.player.deck.Cards = RandomDeck(setup.player.deck.heroId, random);
	if (!isBossBattle) {
		setup.opponent.deck.Cards = RandomDeck(setup.opponent.deck.heroId, random);
		setup.playerSeat = seed % 2;
	}
	return setup;
}

int FromEnvironment(const char* name, int usual)
{
	// Text that is not a number counts as 0, since atoi reports no error.
	const char* asked = std::getenv(name);
	return asked ? std::atoi(asked) : usual;
}

} // namespace

std::vector<int> PointerMatchTest::Seeds(int usualCount)
{
	std::vector<int> seeds(FromEnvironment("ZUV_SCREEN_MATCHES", usualCount));
	// Without the variable the first seed is 4, so a run of three takes 4, 5 and 6 and has one
	// boss battle in it.
	std::iota(seeds.begin(), seeds.end(), FromEnvironment("ZUV_SCREEN_SEED", kBossEvery - 1));
	return seeds;
}

void PointerMatchTest::OpenRandomMatch(int seed)
{
	openSeed = seed;
	OpenMatch(RandomSetup(seed));
	Bridge().OnSimEventReceived.Add([this](const SimEventPtr& event) { NoteWhatOccurs(event); });
	Me().hero->AddConsumables({{.consumableId = kPocketFirework}});
	driver.emplace(player, *Ui().clientUI, seed);

	seen.insert(Me().hero->data->name);
	seen.insert(Opponent().hero->data->name);
	seen.insert(AllData::Get().allMapData.GetMapById(Ui().Match().activeMap)->name);
}

void PointerMatchTest::NoteWhatOccurs(const SimEventPtr& event)
{
	++recordsSinceComparison;
	if (const auto* play = event->As<StartPlayCardEvent>())
		seen.insert(Sim().FindObject<Simulation::Card>(play->cardObjectId)->data->name);
}

bool PointerMatchTest::WaitForTheMove()
{
	// A record that arrives late in a frame is taken up in the next, so the screen must be idle for two.
	int quietFrames = 0;
	// No count is ever -1, so the first frame cannot pass for quiet: a screen that idles from the
	// start reaches two quiet frames in its third.
	int lastCount = -1;
	WaitUntil([&] {
		if (whileWaiting)
			whileWaiting();
		quietFrames = Ui().IsIdle() && recordsSinceComparison == lastCount ? quietFrames + 1 : 0;
		lastCount = recordsSinceComparison;
		if (Ui().HasEnded() || quietFrames < 2)
			return Ui().HasEnded();

		if ((recordsSinceComparison > 0 || driver->HasTheMove()) && Ui().ActivePlayer() >= 0) {
			if (const std::string faults = Disagreements(Ui(), Sim()); !faults.empty())
				throw std::runtime_error(faults);
			// Both are reset together so that they stay equal. With only the record count at 0,
			// the next frame would look as if records had come in and the wait for quiet would
			// start again.
			recordsSinceComparison = lastCount = 0;
		}
		return driver->HasTheMove();
	});
	return !Ui().HasEnded();
}

void PointerMatchTest::PlayToTheEnd()
{
	PlayToTheEnd([this] { driver->Move(); });
}

void PointerMatchTest::PlayToTheEnd(const std::function<void()>& move)
{
	try {
		for (int moves = 0; WaitForTheMove(); ++moves) {
			// Up to 2000 moves are made; a screen that then wants another fails the test.
			ASSERT_LT(moves, kMostMoves) << "The match does not end";
			move();
		}
		WaitUntilIdle();
		EXPECT_TRUE(Sim().matchEnded);
	} catch (const std::exception& fault) {
		ADD_FAILURE() << "In round " << Ui().CurrentRound() << ", at or after " << driver->LastMove() << ":\n" << fault.what();
		SaveScreenshot(fmt::format("fault_{}", openSeed));
	}
}
