// What may befall the screen at any moment: it is closed, its connection is cut, its window changes shape.

#include "engine/graphics/camera.h"
#include "engine/scene/scene.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/whole_matches/pointer_match.h"
#include "menus/framework/menu_manager.h"
#include "menus/framework/menu_popups.h"
#include "simbridge/server/single_player_server.h"

namespace {

enum class Moment { MidDrag, MidAnimation };

class InterruptedMatchTest : public PointerMatchTest, public testing::WithParamInterface<Moment> {
protected:
	// Plays until that many moments of the kind have passed, and stops dead in the next.
	void PlayUpToTheMoment(int momentsToPass)
	{
		// Thrown from inside a callback to leave the driver's move at that very point. In a drag
		// this skips the release, so the pointer button is still down afterwards.
		struct Reached {};
		// The counter is tested before it is lowered: with 5, five moments pass and the sixth
		// throws; with 0, the first one does.
		const auto count = [&] {
			if (momentsToPass-- == 0)
				throw Reached();
		};
		if (GetParam() == Moment::MidDrag)
			driver->inMidDrag = count;
		else
			whileWaiting = [&] { !Ui().IsIdle() && Clock::FrameCount() % kFramesBetweenMoments == 0 ? count() : void(); };

		try {
			while (WaitForTheMove())
				driver->Move();
			ADD_FAILURE() << "The match ended first";
		} catch (const Reached&) {
		}
		// The callback refers to locals of this function, so it must not outlive it. Resetting the
		// driver drops the other one.
		whileWaiting = {};
		driver.reset();
	}

	// Also lets all that was still waiting wake up, with the pointer moving over where the screen was.
	void CloseAndExpectNothingLeft()
	{
		// The screen goes first, with a drag possibly still in progress. The pointer moves and
		// releases only afterwards, when no view is left to receive it.
		CloseScreen();
		player.MoveTo({640, 400});
		player.Release();
		Wait(8s);
		EXPECT_FALSE(screen);
		EXPECT_EQ(InGameUI::Instance(), nullptr);
		EXPECT_TRUE(Camera::All().empty());
		EXPECT_FALSE(InputController::IsInputLocked(InputLockType::PlayCard));
		EXPECT_FALSE(MenuPopups::IsPopupActive());
	}

	static std::vector<std::string> RootNames()
	{
		std::vector<std::string> names;
		for (const SceneObject* root : Scenes::AllRoots())
			names.push_back(root->name);
		return names;
	}

	static constexpr int kFramesBetweenMoments = 67;
};

TEST_P(InterruptedMatchTest, ClosingLeavesNothingBehind)
{
	// Creates the menu manager before the roots are listed, so that its objects do not count as
	// leftovers.
	MenuManager::Instance();
	const std::vector<std::string> before = RootNames();
	for (int seed = 1; seed <= 6; ++seed) {
		SCOPED_TRACE(fmt::format("seed {}", seed));
		OpenRandomMatch(seed);
		// Seeds 1 to 6 let 0 to 5 moments pass, so each match is closed at a different depth.
		PlayUpToTheMoment(seed - 1);
		CloseAndExpectNothingLeft();
		EXPECT_EQ(RootNames(), before);
	}
}

TEST_P(InterruptedMatchTest, ACutConnectionOffersTheWayOut)
{
	OpenRandomMatch(2);
	PlayUpToTheMoment(5);
	// Captures from here on, so only errors that follow the cut are compared.
	const LogCapture log;
	quickPlay->Server()->ShutDown();
	WaitUntil([] { return MenuPopups::IsPopupActive(); });
	// The drag may still be held from the interrupted move; after the release nothing may stay in
	// hand.
	player.Release();
	Wait(1s);
	EXPECT_FALSE(Ui().clientUI->IsHoldingSomething());

	Click("rightButton");
	WaitUntil([this] { return !screen; });
	Wait(8s);
	EXPECT_TRUE(Camera::All().empty());
	EXPECT_EQ(log.Messages(LogSeverity::Error), std::vector<std::string>{"Session Timed out!"});
}

using ResizedMatchTest = PointerMatchTest;

TEST_F(ResizedMatchTest, AMatchIsPlayedToItsEndWhileTheWindowKeepsChanging)
{
	constexpr std::array<PixelSize, 4> kSizes = {{{1024, 768}, {2400, 1080}, {800, 450}, {1280, 720}}};
	size_t changes = 0;
	// Both callbacks share one counter, so the sizes take turns in order whichever of them fires.
	const auto resize = [&] {
		const PixelSize size = kSizes[changes++ % kSizes.size()];
		Resize(size.width, size.height);
	};

	OpenRandomMatch(4);
	// Set after the match is opened, which is what provides the driver.
	driver->inMidDrag = resize;
	whileWaiting = [&] {
		if (!Ui().IsIdle() && Clock::FrameCount() % 50 == 0)
			resize();
	};
	PlayToTheEnd();
}

INSTANTIATE_TEST_SUITE_P(At, InterruptedMatchTest, testing::Values(Moment::MidDrag, Moment::MidAnimation),
	[](const auto& info) { return info.param == Moment::MidDrag ? "MidDrag" : "MidAnimation"; });

} // namespace
