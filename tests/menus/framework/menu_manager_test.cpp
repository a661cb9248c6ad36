/*
 * Checks how the menu manager keeps its stack of screens through opening, going back, refusals,
 * failures and Escape. The fixture writes four small scenes around StackedScreen, which notes what
 * it was told and can run a task from its record while it opens. Tests step frames until a
 * manager's task is done, then compare the list of names, lowest first, with the scenes that are
 * loaded. The two can differ, as an entry may stay in the list while its scene is unloaded.
 */
#include "common/assets/test_assets.h"
#include "engine/ui/canvas_group.h"
#include "menus/framework/menu_manager.h"
#include "support/display/fixture.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Lets a test decide what happens in the middle of an opening: a delay, an exception or the
// opening of another screen.
struct Errand : MenuData {
	explicit Errand(std::function<Task<>()> onOpen = {}) : onOpen(std::move(onOpen)) {}

	std::function<Task<>()> onOpen;
};

// A screen that runs the errand of its record, and remembers what it was told.
class StackedScreen : public Menu {
public:
	Task<> OnOpen(MenuDataPtr openData) override
	{
		// The base class opens first. An exception from the errand below leaves this coroutine and
		// so fails the whole opening.
		co_await Menu::OnOpen(openData);
		startedFirst = hasStarted;
		// The cast gives null for a null record as well as for one of another kind, so such a
		// screen simply opens.
		if (const auto* errand = dynamic_cast<const Errand*>(openData.get()); errand && errand->onOpen)
			co_await errand->onOpen();
	}

	void ShowSceneOpenAnim() override { comesIn = true; }
	MenuDataPtr Data() const { return data; }

	bool startedFirst = false;
	bool comesIn = false;

protected:
	void OnStart() override { hasStarted = true; }
	bool NeedsPopupHost() const override { return false; }

private:
	bool hasStarted = false;
};

REGISTER_KINDS(StackedScreen);

class MenuManagerTest : public DisplayTest {
protected:
	MenuManagerTest()
	{
		// Both buttons start inactive, so Escape reaches the screen itself unless a test switches
		// them on. The question has a canvas with sort order 1, which puts it in front of the
		// panel.
		for (const char* name : {"Title", "MainMenu", "Store", "Lobby"}) {
			content.Write(fmt::format("scenes/{}.json", name), R"({"objects": [
				{"name": "screen", "Canvas": {}, "CanvasGroup": {}, "StackedScreen": {"menuPopups": "menuPopups"}, "children": [
					{"name": "question", "active": false, "Canvas": {"sortOrder": 1}, "Image": {}, "Button": {"kind": "EscapeButton"}},
					{"name": "panel", "active": false, "Image": {}, "Button": {"kind": "EscapeButton"}}
				]},
				{"template": "popups/host"}
			]})");
		}
		content.Install(AssetStore::Delayed);
	}

	template <class T>
	T Await(Task<T> task)
	{
		// The limit of 300 frames keeps a task that never ends from hanging the run.
		for (int frame = 0; frame < 300 && !task.IsDone(); ++frame)
			Step();
		return task.Result();
	}

	Ref<StackedScreen> Open(std::string name, OpenOptions options = {}, MenuDataPtr data = nullptr)
	{
		return Await(menus.OpenMenu<StackedScreen>(name, data, options));
	}

	static StackedScreen* Loaded(std::string_view name)
	{
		// Gives null for a scene that is not loaded. Tests use that as proof of unloading, and
		// dereference the result only where the screen has to be there.
		const Scene* scene = Scenes::FindLoaded(name);
		return scene ? scene->Find<StackedScreen>() : nullptr;
	}

	static bool IsInteractable(const Menu& menu) { return CanvasGroup::AllowsInteraction(menu.Object()); }

	TestAssets content;
	MenuManager& menus = *MenuManager::Instance();
};

} // namespace

TEST_F(MenuManagerTest, GoingBackReloadsTheScreenBelowWithItsRecordAndSkipsTransitionalOnes)
{
	const auto record = std::make_shared<Errand>();
	EXPECT_TRUE(Open("MainMenu", {}, record)->startedFirst);
	// MainMenu is unloaded here but keeps its entry. Lobby is transitional, so it loses its own as
	// soon as Store opens, which leaves MainMenu and Store.
	Open("Lobby", {.transitional = true, .unloadCurrentScene = true});
	const Ref<StackedScreen> store = Open("Store", {.showTransition = true, .unloadCurrentScene = true});
	EXPECT_THAT(menus.SceneNames(), ElementsAre("MainMenu", "Store"));
	EXPECT_FALSE(menus.IsMenuOpened("MainMenu"));

	// The task is kept without waiting for it, so that the next checks see the manager halfway
	// through the closing.
	const Task<> closing = store->Close();
	EXPECT_TRUE(menus.IsTransitioning());
	EXPECT_FALSE(Await(menus.OpenMenu("Lobby"))) << "a screen that is closing counts as busy";
	Await(closing);

	EXPECT_FALSE(store);
	EXPECT_FALSE(menus.IsTransitioning());
	// This is a newly loaded screen, yet it holds the very record that the first one was opened
	// with, compared by pointer.
	EXPECT_EQ(Loaded("MainMenu")->Data(), record);
	EXPECT_FALSE(Loaded("MainMenu")->IsOpening);
}

TEST_F(MenuManagerTest, AScreenComesInWithItsFirstPicture)
{
	// The errand holds the opening for a second, so the loop below meets the screen while it is
	// loaded but not yet open.
	const Task<Ref<Menu>> opening = menus.OpenMenu("Store", std::make_shared<Errand>([] { return Delay(1s); }));
	while (!Loaded("Store"))
		Step();
	EXPECT_TRUE(Loaded("Store")->comesIn);
	Await(opening);
}

TEST_F(MenuManagerTest, ReturningToALowerScreenUnloadsAllThatItDrops)
{
	Open("Title");
	// Adds an entry without loading a scene. Opening MainMenu later takes that entry into use and
	// must end with it alone in the list.
	menus.AddHistory("MainMenu", false);
	Open("Lobby");
	Open("Store");

	const Task<Ref<Menu>> opening = menus.OpenMenu("MainMenu", nullptr, {.showTransition = true});
	// No scene called Quests was written. The call still gives an empty result and no exception,
	// because it is refused before anything is loaded.
	EXPECT_FALSE(Await(menus.OpenMenu("Quests"))) << "a reused entry is busy from the start";
	Await(opening);

	EXPECT_THAT(menus.SceneNames(), ElementsAre("MainMenu"));
	EXPECT_FALSE(Loaded("Title") || Loaded("Lobby") || Loaded("Store"));
}

TEST_F(MenuManagerTest, AnOpeningThatFailsOrIsRefusedLeavesTheTopAsItWas)
{
	const Ref<StackedScreen> title = Open("Title");
	const LogCapture log;
	const auto failing = std::make_shared<Errand>([]() -> Task<> { throw std::runtime_error("No stock"); });

	// One opening fails for want of a scene, the next inside OnOpen after its scene was found.
	// Both exceptions have to reach the caller, and neither may leave a transition running.
	EXPECT_ANY_THROW(Open("NoSuchScreen", {.showTransition = true}));
	EXPECT_ANY_THROW(Open("Store", {.showTransition = true}, failing));
	EXPECT_EQ(Open("Title").Get(), title.Get());
	EXPECT_EQ(log.Count("Title is already loading/unloading or loaded!"), 1);
	// This refusal is silent: an empty result instead of an exception. The flag sits on the shared
	// manager and has to be cleared before the last opening below can succeed.
	menus.IsShowingDataConflict = true;
	EXPECT_FALSE(Open("Store"));
	menus.IsShowingDataConflict = false;

	EXPECT_THAT(menus.SceneNames(), ElementsAre("Title"));
	EXPECT_FALSE(menus.IsTransitioning() || Loaded("Store"));
	EXPECT_TRUE(IsInteractable(*title));
	// A last opening shows that nothing stayed blocked, and that a covered screen stops taking
	// input.
	EXPECT_TRUE(Open("Store"));
	EXPECT_FALSE(IsInteractable(*title));
}

TEST_F(MenuManagerTest, AScreenMayOpenAnotherAsItOpens)
{
	// Lobby's opening waits for Store's, so a manager that let only one opening run at a time
	// would refuse Store or wait for ever.
	Open("Lobby", {}, std::make_shared<Errand>([this]() -> Task<> { return menus.OpenMenu("Store"); }));
	EXPECT_THAT(menus.SceneNames(), ElementsAre("Lobby", "Store"));
}

TEST_F(MenuManagerTest, EscapeGoesToThePopupAndThenBackOneScreen)
{
	Open("Title");
	Open("Lobby");
	Open("Store");
	MenuPopups::ShowOkPopup("Title", "Body");
	Step(5);

	// With the popup up, closing Store does nothing, while Title, which lies further down, does
	// close.
	Await(menus.CloseScene("Store"));
	Await(menus.CloseScene("Title"));
	EXPECT_THAT(menus.SceneNames(), ElementsAre("Lobby", "Store")) << "a popup holds only the top screen";

	player.PressKeys({Key::Escape});
	EXPECT_FALSE(MenuPopups::IsPopupActive());
	EXPECT_THAT(menus.SceneNames(), ElementsAre("Lobby", "Store"));

	// The popup used up the first Escape, so only this one reaches Store.
	player.PressKeys({Key::Escape});
	Step(10);
	EXPECT_THAT(menus.SceneNames(), ElementsAre("Lobby"));
	EXPECT_TRUE(IsInteractable(*Loaded("Lobby")));
}

TEST_F(MenuManagerTest, EscapePressesWhatIsInFrontAndLeavesTheScreenLast)
{
	std::vector<std::string> pressed;
	for (const char* name : {"Lobby", "Store"}) {
		const Ref<StackedScreen> screen = Open(name);
		// Each button hides itself when pressed, so the next Escape finds the one behind it. The
		// buttons of Lobby are switched on as well, and a press that went through to them would
		// make the list longer than two.
		for (EscapeButton* button : screen->Object().FindAllBelow<EscapeButton>(Search::IncludeInactive)) {
			button->Object().SetActive(true);
			button->onClick.Add([&pressed, button] {
				pressed.push_back(button->Object().Path());
				button->Object().SetActive(false);
			});
		}
	}
	player.PressKeys({Key::Escape});
	player.PressKeys({Key::Escape});
	EXPECT_THAT(pressed, ElementsAre("screen/question", "screen/panel"));
	EXPECT_THAT(menus.SceneNames(), ElementsAre("Lobby", "Store"));

	player.PressKeys({Key::Escape});
	Step(10);
	EXPECT_THAT(pressed, testing::SizeIs(2)) << "the panels of the screen below were pressed";
	EXPECT_THAT(menus.SceneNames(), ElementsAre("Lobby"));
}

TEST_F(MenuManagerTest, UnloadingAllLeavesOnlyHistory)
{
	menus.AddHistory("MainMenu", false);
	Open("Lobby");
	Open("Store");
	// Entries that were opened go together with their scenes, while the one added as history
	// stays.
	Await(menus.UnloadAll());
	EXPECT_THAT(menus.SceneNames(), ElementsAre("MainMenu"));
	EXPECT_FALSE(Loaded("Lobby") || Loaded("Store"));
}
