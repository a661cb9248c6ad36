/*
 * Checks the panels that a popup host makes from templates, and when their callers are set free.
 * Two small panel kinds replace the real ones: one is ready only when the test says so, the other
 * shows nothing. The fixture writes the templates into a temporary folder and gives them to the
 * host, which a test adds before or after its request. A caller's task has to end in every case,
 * whether the panel closes, fails or goes with its host.
 */
#include "menus/framework/popup_panels.h"

#include "common/assets/resource_loader.h"
#include "engine/core/json.h"
#include "menus/framework/menu_popups.h"
#include "support/display/fixture.h"

namespace {

// Takes as long to prepare as the test says.
class SlowRewards : public RewardsPopup {
public:
	Task<> ShowAsync(std::string, std::shared_ptr<User::RewardGroup>, std::shared_ptr<User::RewardGroup>, bool) override
	{
		// A failure set by the test is thrown from here, before IsShowing turns true, so the panel
		// fails without ever being shown.
		co_await prepared.GetTask();
		IsShowing = true;
	}

	// Escape only ends the showing. Taking the panel away and freeing the caller is left to the
	// host.
	void OnEscape() override { IsShowing = false; }

	TaskCompletionSource<> prepared;
};

class BriefPack : public CardPackPopup {
public:
	Task<> ShowAsync(
		std::shared_ptr<User::RewardGroup>, std::shared_ptr<User::RewardGroup>, std::string, std::function<void()>) override
	{
		return {};
	}
};

REGISTER_KINDS(SlowRewards, BriefPack);

class PopupPanels : public DisplayTest {
protected:
	PopupPanels()
	{
		content.Write("templates/rewards.json", R"({"name": "rewards", "SlowRewards": {}})");
		// A std::string and not a const char*, because the name is joined to the path with +.
		for (const std::string name : {"a", "b", "c"})
			content.Write("templates/" + name + ".json", Json{{"name", name}, {"BriefPack", Json::object()}}.dump());
		Scenes::AddContentFolder(content.path);
		AssetManifest manifest = AssetManifest::OfFolder(content.path);
		ResourceLoader::InitializeAsync(std::make_unique<ResourceProviderResources>(std::move(manifest)));
	}

	MenuPopups& AddHost()
	{
		MenuPopups& host = *Templates::Instantiate("popups/host").GetComponent<MenuPopups>();
		host.rewardsTemplate = TemplateReference("rewards");
		// Each template makes an object named by its own letter, so a name tells which template
		// was chosen.
		host.cardPackOpenTemplates = {TemplateReference("a"), TemplateReference("b"), TemplateReference("c")};
		// With no template here, a request for this panel has to succeed at once instead of
		// waiting.
		host.rankedSeasonEndedPopup = {};
		return host;
	}

	static Task<> ShowRewards() { return MenuPopups::ShowRewardsPanel(nullptr, nullptr); }

	const TemporaryFolder content;
};

} // namespace

TEST_F(PopupPanels, TheCallerWaitsThroughThePreparationAndAMomentBeyondTheEnd)
{
	// Asked for before there is a host, so the request also has to survive that wait.
	const Task<> shown = ShowRewards();
	Wait(1s);
	AddHost();
	Wait(1s);
	Find<SlowRewards>("rewards").prepared.SetResult();
	Wait(1s);
	EXPECT_FALSE(shown.IsDone());

	EXPECT_TRUE(MenuPopups::TryClosePopup());
	// Nothing is left to close, although the caller is still waiting.
	EXPECT_FALSE(MenuPopups::TryClosePopup());
	// Still waiting after 250 ms and done after 350 ms, so the pause beyond the end lies between
	// the two.
	Wait(250ms);
	EXPECT_FALSE(shown.IsDone());
	Wait(100ms);
	EXPECT_TRUE(shown.Succeeded());
}

TEST_F(PopupPanels, APanelThatFailsIsTakenAwayAndOneThatGoesWithItsHostFreesItsCaller)
{
	MenuPopups& host = AddHost();
	const Task<> failed = ShowRewards();
	Find<SlowRewards>("rewards").prepared.SetFailure(std::make_exception_ptr(std::out_of_range("Too much")));
	Step();
	// The exception keeps its type on the way to the caller, and the failed panel must not stay in
	// the container.
	EXPECT_THROW(failed.Result(), std::out_of_range);
	EXPECT_TRUE(host.popupContainer->Children().empty());
	EXPECT_TRUE(MenuPopups::ShowRankedSeasonEnded(nullptr).Succeeded()) << "there is no template";

	const Task<> lost = ShowRewards();
	Find<SlowRewards>("rewards").prepared.SetResult();
	Step();
	// Losing the host counts as a normal end for the caller, not as a failure.
	host.Object().Destroy();
	Wait(400ms);
	EXPECT_TRUE(lost.Succeeded());
}

TEST_F(PopupPanels, EachPackHasItsTemplate)
{
	const MenuPopups& host = AddHost();
	std::string made;
	for (const char* pack : {"ShadeveilCardPack", "IronveilCardPack", "ClassicCardPack", "UnheardOf"}) {
		MenuPopups::ShowCardPackPanel(pack, nullptr, nullptr);
		// The panel just made is the last child. The three known packs give c, b and a, and an
		// unknown name falls back to a, hence "cbaa".
		made += host.popupContainer->Children().back()->name;
	}
	EXPECT_EQ(made, "cbaa");
}
