// The frames of the match screen at 1280 x 720: with both boards and both hands full, and over whole matches. It opens
// a window; where there is no display, start it with xvfb-run. With ZUV_SCREENSHOTS set to a folder, it leaves a picture
// of the full board there.
//
// "Our code" is all of a frame up to the list of triangles, textures' uploads included; the device then fills them.

#include "app/quick_play.h"
#include "app/start_services.h"
#include "data/all_data.h"
#include "engine/app/application.h"
#include "engine/graphics/renderer.h"
#include "engine/input/input.h"
#include "engine/scene/scene_loop.h"
#include "engine/system/device.h"
#include "engine/system/workers.h"
#include "engine/ui/layout.h"
#include "ingame_ui/board/board_layout.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "menus/framework/menu_manager.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/board_events.h"
#include "simbridge/events/stored_board_events.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <map>
#include <numeric>
#include <sys/resource.h>

namespace {

constexpr int kFullHand = 8;
constexpr int kMeasuredFrames = 600;
constexpr int kSettlingFrames = 120;
constexpr int kMatches = 3;
constexpr int kLongestWait = 60 * 60 * 30;
constexpr double kFrameBudget = 16;

double MillisecondsWorked(clockid_t by = CLOCK_THREAD_CPUTIME_ID)
{
	timespec now;
	clock_gettime(by, &now);
	return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

double PeakMegabytes()
{
	rusage usage;
	getrusage(RUSAGE_SELF, &usage);
	return double(usage.ru_maxrss) / 1024;
}

// The times of many frames, in milliseconds.
struct Times : std::vector<double> {
	double Mean() const { return std::accumulate(begin(), end(), 0.0) / double(size()); }
	double Longest() const { return std::ranges::max(*this); }
	int Over(double limit) const
	{
		return int(std::ranges::count_if(*this, [limit](double time) { return time > limit; }));
	}
};

// A match against the AI on the screen, stepped in simulated time.
class TimedMatch {
public:
	explicit TimedMatch(int seed)
	{
		const Task<Ref<InGameUI>> opening = quickPlay->Open(MatchSetup::Between(seed));
		RunUntil([&] { return opening.IsDone(); });
		screen = opening.Result();
		Run(kSettlingFrames);
		RunUntil([this] { return screen->IsIdle(); });
		opens = false;
	}

	~TimedMatch()
	{
		const Task<> closing = MenuManager::Instance()->CloseScene(MenuNames::InGameUI);
		RunUntil([&] { return closing.IsDone(); });
	}

	void Run(int frames)
	{
		RunUntil([&] { return frames-- == 0; });
	}

	void RunUntil(const std::function<bool()>& condition)
	{
		for (int frame = 0; !condition(); ++frame) {
			if (frame == kLongestWait)
				throw std::runtime_error("The match has stopped");
			Step();
		}
	}

	void RunToOwnMove()
	{
		Run(2);
		RunUntil([this] {
			const bool ownTurn = screen->ActivePlayer() == screen->Bridge().GetClientPlayerNumber();
			return screen->IsIdle() && (screen->HasEnded() || (ownTurn && screen->clientUI->availableActions.isActivePlayer));
		});
	}

	void Forget() { ours.clear(); }

	Ref<InGameUI> screen;

	// Filling takes most of the time, so a whole match fills only some of its frames.
	int fillsEvery = 30;

	// The time that the thread worked, which a busy machine stretches less than that on the wall.
	Times ours;

private:
	bool opens = true;

	void Step()
	{
		// Simulated time would outrun the workers, and a picture that a player sees from the start arrive in mid-match.
		if (opens)
			Workers().WaitUntilIdle();
		Renderer& renderer = Application::Current().GetRenderer();
		const double start = MillisecondsWorked();
		SceneLoop::Step(FrameLoop::kUsualFrame, Input::Update, [&] {
			Layout::Update();
			renderer.Paint();
		});
		ours.push_back(MillisecondsWorked() - start);
		if (Clock::FrameCount() % fillsEvery != 0)
			return;
		renderer.Submit();
		renderer.Present();
	}

	std::shared_ptr<QuickPlay> quickPlay = QuickPlay::Install();
};

// Hands out the shipped cards of one kind, so that no two on the screen share their pictures.
template <class Kind>
class Dealer {
public:
	CardId Next()
	{
		const auto& cards = AllData::Get().allCardsData.allCards;
		while (!dynamic_cast<const Kind*>(cards[position % cards.size()]))
			++position;
		return cards[position++ % cards.size()]->DataId;
	}

private:
	size_t position = 0;
};

// By records alone: the rules would not let a board get so full without playing it.
void FillScreen(InGameUI& screen)
{
	Dealer<MonkeyCardData> monkeys;
	Dealer<PlimpCardData> plimps;
	ClientBridge& bridge = screen.Bridge();
	const auto send = [&](auto record) { bridge.ReceiveNewEventMessage(MakeSimEvent(std::move(record))); };
	int id = 1000;
	for (const int side : {0, 1}) {
		for (int slot = 0; slot < kMonkeyAnchorCount; ++slot)
			send(LoadMonkeyEvent{
				.playerNumber = side, .uniqueDataId = monkeys.Next(), .id = ObjectId(id++), .playFieldPosition = slot});
		for (int anchor = 0; anchor < kPlimpAnchorCount; ++anchor)
			send(LoadPlimpEvent{.playerNumber = side, .cardId = plimps.Next(), .plimpId = ObjectId(id++)});
		for (auto held = screen.GetPlayerUI(side)->handUI->GetCards().size(); held < kFullHand; ++held) {
			if (bridge.IsClientPlayer(side))
				send(LoadCardInPlayerHandEvent{.playerNumber = side, .cardObjectId = ObjectId(id++), .cardId = monkeys.Next()});
			else
				send(LoadCardInOpponentHandEvent{.playerNumber = side, .cardObjectId = ObjectId(id++)});
		}
	}
}

int ChangesOfBrush(const DrawList& list)
{
	int changes = 0;
	for (size_t i = 1; i < list.batches.size(); ++i)
		changes += list.batches[i].brush != list.batches[i - 1].brush;
	return changes;
}

void FullBoard(benchmark::State& state)
{
	TimedMatch match(1);
	match.screen->Bridge().ConfirmHand();
	match.RunToOwnMove();
	FillScreen(*match.screen);
	match.RunToOwnMove();
	match.fillsEvery = 1;
	match.Run(kSettlingFrames);
	match.Forget();
	const double start = MillisecondsWorked(CLOCK_PROCESS_CPUTIME_ID);
	for (auto _ : state)
		match.Run(1);
	const double allThreads = (MillisecondsWorked(CLOCK_PROCESS_CPUTIME_ID) - start) / kMeasuredFrames;

	const DrawList& list = Application::Current().GetRenderer().Paint();
	state.SetLabel(fmt::format(
		"our code {:.2f} ms, all threads together {:.1f} ms, {} triangles, {} changes of brush, {:.0f} MB at most, {}",
		match.ours.Mean(), allThreads, list.indices.size() / 3, ChangesOfBrush(list), PeakMegabytes(), Device::Graphics().name));
	if (const char* folder = std::getenv("ZUV_SCREENSHOTS"))
		Application::Current().Screenshot().SavePng(fmt::format("{}/full_board.png", folder));
}

// Does the first thing that is allowed.
void MakeMove(ClientBridge& bridge, const AvailableActions& actions)
{
	const auto firstOf = [](const TargetIds& targets) { return targets.empty() ? ObjectId::Default : targets[0]; };
	const std::vector<const PlayCard*> cards = actions.CanPlayCards();
	if (!actions.canSelectPreviewCard.empty())
		bridge.PickCard(actions.canSelectPreviewCard[0].id);
	else if (!actions.canSelectTarget.empty())
		bridge.PickTarget({actions.canSelectTarget[0].id});
	else if (!cards.empty())
		bridge.PlayCard(cards[0]->id, -1, firstOf(cards[0]->validTargets), kMonkeyAnchorCount / 2);
	else if (!actions.canAttackWithMonkeys.empty())
		bridge.AttackWithMonkey(actions.canAttackWithMonkeys[0].id, firstOf(actions.canAttackWithMonkeys[0].validTargets));
	else
		bridge.EndTurn();
}

// From the opening hand to the end panel. The frames before, which load the screen behind a cover, are told apart.
void WholeMatch(benchmark::State& state)
{
	constexpr int kMostMovesInARound = 20;
	for (auto _ : state) {
		TimedMatch match(int(state.range(0)));
		InGameUI& screen = *match.screen;
		const double longestLoading = match.ours.Longest();
		match.Forget();
		screen.Bridge().ConfirmHand();

		// A move that the rules keep refusing must not hold the match up.
		std::map<int, int> movesOfRound;
		for (match.RunToOwnMove(); !screen.HasEnded(); match.RunToOwnMove()) {
			if (++movesOfRound[screen.CurrentRound()] > kMostMovesInARound)
				screen.Bridge().EndTurn();
			else
				MakeMove(screen.Bridge(), screen.clientUI->availableActions);
		}
		match.Run(kSettlingFrames);
		state.SetLabel(fmt::format("{} rounds, {} frames; our code {:.2f} ms, longest {:.1f} ms, {} over {} ms; while loading "
								   "{:.0f} ms; {:.0f} MB at most",
			screen.CurrentRound(), match.ours.size(), match.ours.Mean(), match.ours.Longest(), match.ours.Over(kFrameBudget),
			kFrameBudget, longestLoading, PeakMegabytes()));
	}
}

// The whole matches come first, so that the first of them finds every cache cold.
BENCHMARK(WholeMatch)->ArgName("seed")->DenseRange(1, kMatches)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();
BENCHMARK(FullBoard)->Iterations(kMeasuredFrames)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace

int main(int count, char** arguments)
{
	benchmark::Initialize(&count, arguments);

	// The display's pace would hide the frame's own time.
	setenv("SDL_RENDER_VSYNC", "0", true);
	try {
		Application application({.title = "Frame benchmark"});
		StartServices(application);
		benchmark::RunSpecifiedBenchmarks();
		return 0;
	} catch (const DisplayError& error) {
		fmt::print(stderr, "{}; try xvfb-run.\n", error.what());
		return 1;
	}
}
