/*
 * Runs the whole application, first headless under a scripted player and then with a window on
 * SDL's dummy driver. Scripts click, drag, type and wait by name, by visible text or by point, and
 * a Witness component records which events arrive in the scene. The window tests push SDL events
 * into the queue and run frames to have them handled. Scripts and SDL count y from the top,
 * whereas events in the scene count it from the bottom.
 */
#include "engine/app/survey.h"
#include "engine/core/paths.h"
#include "engine/graphics/renderer.h"
#include "engine/input/pointer.h"
#include "engine/system/workers.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/input_field.h"
#include "engine/ui/widget.h"
#include "support/display/fixture.h"

#include <SDL.h>
#include <fmt/format.h>
#include <unistd.h>

namespace {

// Writes down what reaches it.
struct Witness : Component, PressHandler, DragHandler {
	void OnClick(const PointerEvent& event) override { Note("click", event); }
	void OnRightClick(const PointerEvent& event) override { Note("right", event); }
	void OnDragEnd(const PointerEvent& event) override { Note("drop", event); }
	void OnApplicationFocus(bool focused) override { *seen += focused ? "focus; " : "blur; "; }
	void OnApplicationPause(bool paused) override { *seen += paused ? "pause; " : "resume; "; }
	void OnLowMemory() override { *seen += "low; "; }
	void OnApplicationQuit() override { *seen += "quit; "; }
	// WasPressed limits this to the frame in which C goes down; IsDown alone would note it in each
	// frame of the hold.
	void OnUpdate() override { *seen += Input::IsDown(Key::Control) && Input::WasPressed(Key::C) ? "copy; " : ""; }

	void Note(std::string_view what, const PointerEvent& event)
	{
		*seen += fmt::format("{} {},{}; ", what, int(event.position.x), int(event.position.y));
	}

	// Shared, so that a test can still read the record after the application and its scene are
	// gone.
	std::shared_ptr<std::string> seen = std::make_shared<std::string>();
};

// The first "big pad" is inactive and comes earlier in the tree, so a search by name has to pass
// over it.
constexpr std::string_view kScene = R"({"objects": [{"name": "canvas", "Canvas": {}, "children": [
	{"name": "big pad", "active": false},
	{"name": "shop", "children": [{"name": "big pad", "size": 400, "Image": {"color": "#f00"}}]}]}]})";

std::shared_ptr<std::string> LoadWitnessedScene()
{
	Scenes::LoadText("Test", kScene);
	return ScriptedPlayer::Find("big pad").AddComponent<Witness>().seen;
}

using ScriptTest = DisplayTest;

TEST_F(ScriptTest, PlaysItsStepsAndSavesTheScreen)
{
	const auto seen = LoadWitnessedScene();
	const TemporaryFolder folder;
	player.Run(R"(# Points count from the top left, as in a screenshot.
		click "shop/big pad"
		right-click 600,200  # above the middle

		drag "big pad" 100,700
		key Control+C
		wait 2.5
		screenshot )" +
		folder.path + R"(/shot.png
		quit
		click "big pad")");

	// The screen is 720 high, so 200 from the top arrives as 520 and 700 as 20. The drop goes to
	// the pad where the drag began, though it ends outside. The click after quit is not played.
	EXPECT_EQ(*seen, "click 640,360; right 600,520; drop 100,20; copy; ");
	// The wait accounts for 2.5 s, the frames of the other steps for the rest.
	EXPECT_NEAR(Clock::RealTime(), 2.8, 0.1);
	EXPECT_EQ(application.ExitCode(), 0);
	EXPECT_TRUE(LooksLike(Bitmap::Decode(ReadWholeFile(folder.path + "/shot.png")).At(640, 360), 0xff0000));
}

TEST_F(ScriptTest, NamesTheLineOfAMistake)
{
	const std::pair<std::string, std::string> cases[] = {{"quit\n\ndance", "script:3: there is no step named dance"},
		{"wait soon", "script:1: soon is not a number"}, {"drag a", "script:1: a second place is missing"},
		{"key Control+Any", "script:1: there is no key named Any"}, {"type two words", "script:1: the step is followed by words"},
		{"await a pressing b", "script:1: the step is followed by pressing"},
		{"wait 0\nclick ghost", "script:2: no active object is named ghost"},
		{"await ghost", "script:1: no active object is named ghost after 30 s"},
		{"await \"Boo\" 0.5", "script:1: no text says \"Boo\" after 0.5 s"}};
	for (const auto& [script, message] : cases) {
		try {
			player.Run(script);
			ADD_FAILURE() << script;
		} catch (const ScriptError& error) {
			EXPECT_EQ(error.what(), message);
		}
	}
}

// The camera shows 720 units in height, so a unit is a pixel. The scene holds one example of each
// reason to be left out: a text facing away, a button under a larger image, a text outside its
// clip, and a group with alpha 0.
constexpr std::string_view kShop =
	R"({"name": "eye", "position": [0, 0, -10], "Camera": {"orthographic": true, "orthographicSize": 360}},
	{"name": "barrel", "position": [300, 100], "BoxCollider": {"center": [40, 0, 0], "size": [20, 20, 20]}},
	{"name": "back", "scale": [-1, 1, 1], "DrawGroup": {"oneSided": true}, "Text": {"text": "Face down"}},
	{"name": "canvas", "Canvas": {}, "children": [
		{"name": "buy", "size": 100, "Image": {}, "Button": {}, "Text": {"text": "Buy <b>now</b>"}},
		{"name": "lid", "position": [20, 0], "size": [70, 100], "Image": {}},
		{"name": "covered", "position": [0, 200], "size": 50, "Button": {}, "Image": {}},
		{"position": [0, 200], "size": 60, "Image": {}},
		{"size": 10, "ClipRect": {}, "children": [{"position": [0, 50], "Text": {"text": "Scrolled away"}}]},
		{"name": "later", "position": [-300, 0], "CanvasGroup": {"alpha": 0, "interactable": false}, "children": [
			{"name": "buy", "size": 100, "Image": {}, "Button": {}, "Text": {"text": "Sold<br>out"}}]}]})";

TEST_F(ScriptTest, ListsWhatCanBePressedAndReadAndAwaitsTheRest)
{
	LoadObjects(kShop);
	// The barrel's collider is centred at 340,100, which is 980,260 on screen. The lid covers x
	// from -15 to 55 and with it the middle of buy, so a point further left, 620, is given.
	EXPECT_EQ(Survey::List(), "press barrel at 980,260\npress buy at 620,360 \"Buy now\"\ntext \"Buy now\"\n");

	int bought = 0;
	for (const char* button : {"buy", "later/buy"})
		Find<Button>(button).onClick.Add([&] { ++bought; });
	// The group can be seen after 1 s but pressed only after 3 s. Waiting for a text therefore
	// ends at the first moment, and clicks on later/buy count only from the second.
	FrameLoop::PostAfter(1s, [] { Find<CanvasGroup>("later").alpha = 1; });
	FrameLoop::PostAfter(3s, [] { Find<CanvasGroup>("later").interactable = true; });
	player.Run("await \"Sold out\"");
	EXPECT_NEAR(Clock::RealTime(), 1, 0.1);
	// One click step takes several places; the last finds its button by the text on it.
	player.Run("await later/buy\nclick later/buy buy \"Sold out\"");
	EXPECT_EQ(bought, 3);
	EXPECT_NE(Survey::List().find("press later/buy at 340,360 \"Sold out\"\n"), std::string::npos);
}

TEST_F(ScriptTest, ClicksItsWayToAPlace)
{
	LoadObjects(kShop);
	int bought = 0;
	Find<Button>("buy").onClick.Add([&] {
		if (++bought == 3)
			Find<CanvasGroup>("later").alpha = 1;
	});
	// The places are clicked over and over until the text shows or 5 s are up. Nothing can press
	// covered, so buy must still get its turn, and the third press brings up the text and ends the
	// step.
	player.Run("await \"Sold out\" 5 clicking covered buy");
	EXPECT_EQ(bought, 3);
}

TEST_F(ScriptTest, FollowsAPipeWithoutWaitingForItsEnd)
{
	const auto seen = LoadWitnessedScene();
	int ends[2];
	ASSERT_EQ(pipe(ends), 0);
	const std::string_view steps = "click 600,300\nquit\n";
	ASSERT_EQ(write(ends[1], steps.data(), steps.size()), steps.size());
	// The writing end is still open, so reading on to the end of the pipe would never return.
	// Follow has to play each line as it comes and stop at quit.
	player.Follow(ends[0], "pipe");
	EXPECT_EQ(*seen, "click 600,420; ");
	for (const int end : ends)
		close(end);
}

struct RealTimeScriptTest : DisplayTest {
	RealTimeScriptTest() : DisplayTest({.realTime = true}) {}
};

TEST_F(RealTimeScriptTest, GivesEachStepItsFullTimeAfterAPause)
{
	FILE* pipe = popen("sleep 0.5; echo wait 0.2; echo quit", "r");
	player.Follow(fileno(pipe), "pipe");
	pclose(pipe);
	// The pipe is silent for 0.5 s before the wait of 0.2 s, about 0.7 s together. If the pause
	// were charged to the wait, the run would end soon after 0.5 s.
	EXPECT_GT(Clock::RealTime(), 0.6);
}

TEST_F(ScriptTest, CarriesOnThroughAWindowWithoutSize)
{
	const auto seen = LoadWitnessedScene();
	Resize(0, 0);
	// A capture has at least one pixel, even when the window has none.
	EXPECT_EQ(Capture().pixels.size(), 1u);
	Resize(640, 360);
	Click("big pad");
	EXPECT_EQ(*seen, "click 320,180; ");
}

TEST_F(ScriptTest, OpensOnlyWebAndMailAddresses)
{
	EXPECT_TRUE(application.OpenUrl("https://example.org/help"));
	EXPECT_FALSE(application.OpenUrl("file:///etc/passwd"));
	// The refused address leaves the last opened one as it was.
	EXPECT_EQ(application.LastOpenedUrl(), "https://example.org/help");
}

// A real window, on drivers that need no display or device and have no OpenGL.
class WindowTest : public testing::Test {
protected:
	WindowTest()
	{
		setenv("SDL_VIDEODRIVER", "dummy", true);
		// The override priority makes the hint win over an environment variable that names another
		// audio driver.
		SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
	}

	// The variable belongs to the process and would otherwise reach the tests that follow.
	~WindowTest() override { unsetenv("SDL_VIDEODRIVER"); }

	// SDL copies the event into its queue, so the parameter may end with the call.
	static void Push(SDL_Event event) { SDL_PushEvent(&event); }
};

TEST_F(WindowTest, PassesEventsOnUntilItIsClosed)
{
	std::shared_ptr<std::string> seen;
	{
		Application application({.icon = "pictures/icon.svg", .size = {640, 360}});
		EXPECT_EQ(application.GetRenderer().DeviceName(), "software");
		application.Resize({800, 600});
		application.RunFrame();
		seen = LoadWitnessedScene();

		// Row 250 from the top of 600 is row 349 from the bottom, as 599 - 250 gives.
		Push({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_RIGHT, .state = SDL_PRESSED, .x = 410, .y = 250}});
		Push({.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_RIGHT, .state = SDL_RELEASED, .x = 410, .y = 250}});
		application.RunFrame();
		Push({.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {.sym = SDLK_RCTRL}}});
		// The letter is Cyrillic but the key is the one for C, so the shortcut must go by the
		// scancode. The right Control key counts as Control as well.
		Push({.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {.scancode = SDL_SCANCODE_C, .sym = U'с'}}});
		application.RunFrame();
		Push({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
		Push({.type = SDL_QUIT});
		EXPECT_EQ(application.Run(), 0);
	}
	// Read after the block, because quit may come as late as the end of the application.
	EXPECT_EQ(*seen, "right 410,349; copy; blur; quit; ");
}

TEST_F(WindowTest, LetsGoWhenAnotherWindowComesToTheFront)
{
	Application application({});
	application.RunFrame();
	Push({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .state = SDL_PRESSED}});
	application.RunFrame();
	EXPECT_TRUE(Input::IsDown());
	// The release of the button may go to the other window, so losing the focus has to end the
	// press here.
	Push({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
	application.RunFrame();
	EXPECT_FALSE(Input::IsDown());
}

// X11 sends a text after Control with a letter that is not Latin.
TEST_F(WindowTest, TypesNothingWithAShortcut)
{
	Application application({});
	Scenes::LoadText(
		"Test", R"({"objects": [{"name": "canvas", "Canvas": {}, "children": [{"template": "widgets/input_field"}]}]})");
	InputField& field = *ScriptedPlayer::Find("inputField").GetComponent<InputField>();
	field.Select();
	application.RunFrame();

	// Plain typing gives both characters. Control swallows the letter but not the stop sent after
	// the key is up. Control with right Alt is how some systems report AltGr, which does type, so
	// the letter returns.
	for (const int modifiers : {int{KMOD_NONE}, int{KMOD_LCTRL}, KMOD_LCTRL | KMOD_RALT}) {
		Push({.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {.sym = U'с', .mod = uint16_t(modifiers)}}});
		Push({.text = {.type = SDL_TEXTINPUT, .text = "с"}});
		Push({.key = {.type = SDL_KEYUP, .state = SDL_RELEASED, .keysym = {.sym = U'с', .mod = uint16_t(modifiers)}}});
		Push({.text = {.type = SDL_TEXTINPUT, .text = "."}});
	}
	application.RunFrame();
	EXPECT_EQ(field.GetText(), "с..с.");
}

TEST_F(WindowTest, ResumesOnlyAfterAPauseAndAStallIsNoLeapForAnimations)
{
	Application application({});

	// Later versions of SDL give it the focus at first.
	application.Step(0s);
	const auto seen = LoadWitnessedScene();
	// Restoring a maximized window is no resume, as nothing was paused. After minimizing, being
	// maximized brings it back just as restoring would.
	for (const uint8_t change :
		{SDL_WINDOWEVENT_MAXIMIZED, SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_MAXIMIZED})
		Push({.window = {.type = SDL_WINDOWEVENT, .event = change}});
	Push({.type = SDL_APP_LOWMEMORY});
	application.Step(30s);

	EXPECT_EQ(*seen, "pause; resume; low; ");
	// Animations see at most 0.1 s of the 30 s, while the unscaled and real clocks keep the full
	// time.
	EXPECT_FLOAT_EQ(Clock::DeltaTime(), 0.1f);
	EXPECT_EQ(Clock::UnscaledDeltaTime(), 30);
	EXPECT_EQ(Clock::RealTimeSpan(), 30s);
}

TEST_F(WindowTest, KeepsItsPictureUntilTheNextOneHasItsBackdrop)
{
	Application application({});
	application.Step(0s);
	Scenes::LoadText("Test", R"({"objects": [{"name": "canvas", "Canvas": {}, "children": [
		{"anchor": "fill", "Image": {"sprite": "pictures/title/sky.svg"}}, {"size": 100, "Image": {}}]}]})");
	// A reference, so the checks below see what each later step submits.
	const auto& shown = application.GetRenderer().Submitted().vertices;
	// The sky is loaded by the workers, and until it is there nothing of the scene is drawn, not
	// even the plain image that needs no file.
	application.Step(1s);
	EXPECT_TRUE(shown.empty()) << "however long the screen took to load";
	Workers().WaitUntilIdle();
	application.Step(10ms);
	EXPECT_FALSE(shown.empty());
}

TEST_F(WindowTest, SaysWhenThereIsNoDisplay)
{
	// An unknown driver makes SDL fail to open its display. Headless needs none and still gives a
	// picture of the default width.
	setenv("SDL_VIDEODRIVER", "nonesuch", true);
	EXPECT_THROW(Application({}), DisplayError);
	EXPECT_EQ(Application({.headless = true}).Screenshot().width, 1280);
}

} // namespace
