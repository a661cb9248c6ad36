/*
 * Drives the options panel by pointer and keys, and checks what lasts beyond it: volumes, screen
 * mode, language, backup and creator code. The fixture opens the panel from the main menu at 1920
 * by 1080, so the tests start with it on screen. Where an answer from the services matters, the
 * wire is told beforehand to hold, fail or answer a path, and its counters show how many requests
 * went out. Tests of remembered values restart the game or reload the preferences before they
 * look.
 */
#include "audio/audio_settings.h"
#include "common/assets/test_assets.h"
#include "common/localisation/localization_manager.h"
#include "engine/system/preferences.h"
#include "engine/ui/input_field.h"
#include "menus/common/top_bar.h"
#include "menus/framework/menu_names.h"
#include "menus/profile/screen_size_panel.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "support/full_disk.h"
#include "support/game/game_test.h"
#include "user/game.h"
#include "user/nexus_code_manager.h"
#include "user/zuv_player.h"
#include "vessa/chosen_server.h"

#include <fmt/ranges.h>
#include <gmock/gmock.h>

namespace {

constexpr const char* kBackupPath = "storage/save/buffer";
constexpr const char* kCreatorPath = "payment/nexus/creator";

class OptionsTest : public GameTest {
protected:
	OptionsTest() : GameTest({.size = {1920, 1080}})
	{
		BootToMainMenu();
		Press("optionsBtn");
	}

	// Joins the names that are shown, in the order they were asked for, so one comparison also
	// proves that the others are hidden.
	static std::string ShownOf(std::vector<std::string> names)
	{
		std::erase_if(names, std::not_fn(IsShown));
		return fmt::format("{}", fmt::join(names, " "));
	}

	void OpenCreatorCode()
	{
		// The feature is switched on in a copy of the settings before the button is pressed.
		const auto sku = std::make_shared<Sku>(SkuSettings::Current());
		sku->settings.nexus.isEnabled = true;
		SkuSettings::SetInstance(sku);
		Press("creatorSupportBtn");
	}
};

// The limits are 4:3 and 21:9, both included. 1280x1024 is 1.25 and too narrow, and 2560x1080 is
// about 2.37 and too wide, while 2100x900 is exactly 21:9 and stays. The repeated 1920x1080 is
// offered once, the empty size is dropped, and the order of the input is kept.
TEST(OfferedScreenSizes, RunFromFourByThreeToTwentyOneByNine)
{
	const auto offered = OfferedScreenSizes(
		{{1920, 1080}, {1280, 1024}, {1024, 768}, {1920, 1080}, {2560, 1080}, {2100, 900}, {800, 800}, {0, 0}});
	EXPECT_EQ(offered, (std::vector<PixelSize>{{1920, 1080}, {1024, 768}, {2100, 900}}));
}

TEST_F(OptionsTest, EscapeGoesOneStepBackAndThenAsksAboutQuitting)
{
	const auto shown = [] { return ShownOf({"optionsPage", "languagePanel", "quitPopup"}); };
	Press("languageBtn");
	EXPECT_EQ(shown(), "languagePanel");
	PressKey(Key::Escape);
	EXPECT_EQ(shown(), "optionsPage");

	Press("quitBtn");
	EXPECT_EQ(shown(), "quitPopup");
	// The first Escape closes the popup and the second the options. On the bare main menu Escape
	// then opens and closes the question in turn, and the row ends with it open for the press on
	// its button.
	for (const char* expected : {"optionsPage", "", "quitPopup", "", "quitPopup"}) {
		PressKey(Key::Escape);
		EXPECT_EQ(shown(), expected);
	}

	EXPECT_FALSE(application.ExitCode());
	Press("quitPopup/okButton");
	EXPECT_EQ(application.ExitCode(), 0);
}

TEST_F(OptionsTest, ButtonsFollowTheSwitchesAndThePlatform)
{
	const auto shown = [this] {
		// Gives the panel a frame to follow the change made just before.
		Step();
		return ShownOf({"screenSizeBtn", "languageBtn", "accountBtn", "creatorSupportBtn", "quitBtn"});
	};
	EXPECT_EQ(shown(), "screenSizeBtn languageBtn accountBtn quitBtn");
	// Without quitting, the account button goes as well.
	OptionsPanel::CanQuit = false;
	EXPECT_EQ(shown(), "screenSizeBtn languageBtn");
	OptionsPanel::CanQuit = true;
	QMApplication::Current().SwitchToMobile();
	EXPECT_EQ(shown(), "languageBtn accountBtn");

	Press("accountBtn");
	WaitForScreen(MenuNames::AccountManagement);
	// The language is locked while the account screen is open, and free again after the return.
	EXPECT_FALSE(OptionsPanel::CanChangeLanguage);
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_TRUE(OptionsPanel::CanChangeLanguage);
}

TEST_F(OptionsTest, AVolumeIsKeptEvenWhenTheGameEndsWithThePanelOpen)
{
	Wait(1s);
	const Vector2 middle = PositionOf("music/slider");
	// Both drags go far enough to reach the end of the slider. The sound slider is not touched and
	// keeps its half, which shows that the volumes are stored apart.
	player.Drag(middle, middle - Vector2{400, 0});
	player.Drag(PositionOf("voices/slider"), PositionOf("voices/slider") + Vector2{400, 0});

	QuitAndStartAgain();
	EXPECT_EQ(Audio::MusicVolume.Get(), 0);
	EXPECT_EQ(Audio::VoiceVolume.Get(), 1);
	EXPECT_EQ(Audio::SoundVolume.Get(), 0.5f);
}

TEST_F(OptionsTest, TheScreenChangesOnApplyAndIsRemembered)
{
	Press("screenSizeBtn");
	Press("1600x900");
	// Leaving without applying drops the choice, so the panel opens again on the size in use.
	PressKey(Key::Escape);
	Press("screenSizeBtn");
	EXPECT_TRUE(Find<Toggle>("1920x1080").IsOn());

	Press("1024x768");
	Press("applyBtn");
	EXPECT_EQ(application.GetScreenMode(), (ScreenMode{{1024, 768}}));
	Press("fullscreenToggle");
	// The full screen has a choice of its own and does not take over the window's 1024x768.
	EXPECT_TRUE(Find<Toggle>("1920x1080").IsOn());
	Press("1600x900");
	Press("applyBtn");

	// The mode must come from what was stored, and the odd size makes sure that restoring has
	// something to change.
	Preferences::Reload();
	Resize(640, 480);
	application.RestoreScreenMode();
	EXPECT_EQ(application.GetScreenMode(), (ScreenMode{{1600, 900}, true}));

	// A window takes its last size again.
	Press("fullscreenToggle");
	EXPECT_TRUE(Find<Toggle>("1024x768").IsOn());

	// As after a change to a smaller display.
	application.SetScreenMode({.size = {3840, 2160}});
	Resize(640, 480);
	application.RestoreScreenMode();
	// A stored width of 3840 does not fit the display of 1920, so restoring stops at what the
	// display has.
	EXPECT_EQ(Screen::Width(), 1920);
}

TEST_F(OptionsTest, ALanguageOfTheListIsAppliedToTheWholeScreenAndRemembered)
{
	const TestAssets assets;
	// A few Spanish texts are enough: one on the main menu, one with a placeholder, and one on a
	// screen that is not open yet.
	assets.Write("texts/test/all.csv", "Copyright,Versión {0}\nHub.Play,Jugar\nWelcomeLetter.Title,Una carta\n");
	assets.Install(AssetStore::Delayed);
	LocalizationManager& texts = LocalizationManager::Instance();
	texts.Initialise(false,
		{.supportedLanguages = {
			 {Language::English, {"texts/en", "fonts/common"}}, {Language::Spanish_LATAM, {"texts/test", "fonts/common"}}}});
	WaitFor(texts.LoadAsync(Language::English));

	Press("languageBtn");
	EXPECT_EQ(Find<ItemList>("languagePanel/content").Rows().size(), 2u);
	EXPECT_TRUE(ShowsText("Español"));
	Press("Spanish_LATAM");
	Press("applyBtn");
	WaitForText("Jugar");

	Press("languagePanel/closeButton");
	// The placeholder of a text must be filled again after the change, not only the words around
	// it.
	EXPECT_TRUE(
		ShowsText("Versión " + QMApplication::VersionText() + ".1922 / User ID " + Player().GetVessaAccount()->Info().shortCode));
	PressKey(Key::Escape);
	// A screen opened after the change has to be in the new language too.
	Press("inboxbtn");
	EXPECT_TRUE(ShowsText("Una carta"));
	Preferences::Reload();
	EXPECT_EQ(texts.CachedLanguageOrDefault(), Language::Spanish_LATAM);
}

TEST_F(OptionsTest, ABackupRunsOnceAndEndsInATickOrAPopup)
{
	const LogCapture log;
	// Lets the saving that follows the start run out, so that the count taken next stands still.
	Wait(2s);
	const int before = wire->CountOf(kBackupPath);
	Save().gameIndex = 1;
	// With the answer held back, the spinner stays long enough to be seen and the second click
	// falls into the running backup. That click must not send another request.
	wire->Hold(kBackupPath);
	Press("backupBtn");
	Click("backupBtn");
	Wait(1s);
	EXPECT_EQ(ShownOf({"backupLoadingSpinner", "backupTick"}), "backupLoadingSpinner");
	EXPECT_EQ(wire->CountOf(kBackupPath), before + 1);
	wire->Release();
	Wait(1s);
	EXPECT_EQ(ShownOf({"backupLoadingSpinner", "backupTick"}), "backupTick");
	Wait(1s);

	Save().gameIndex = 2;
	wire->Fail(kBackupPath);
	Press("backupBtn");
	WaitForText("Something went wrong");
	// Escape closes just the popup, and the panel below is ready for another try.
	PressKey(Key::Escape);
	EXPECT_EQ(ShownOf({"optionsPage", "backupLoadingSpinner", "backupTick"}), "optionsPage");
	EXPECT_TRUE(Find<Button>("backupBtn").IsInteractable());

	wire->Mend();
	// The second round shows that a repeated failure is reported again. The disk is full only
	// within a round, and the wait at its end would reveal a second popup for the same press.
	for (int press = 1; press <= 2; ++press) {
		const FullDisk full;
		Press("backupBtn");
		WaitForText("Your progress is not saved");
		EXPECT_FALSE(IsShown("backupTick"));
		PressKey(Key::Escape);
		Wait(2s);
		EXPECT_FALSE(MenuPopups::IsPopupActive()) << "told twice";
	}

	// On one device a copy would be lost with the original.
	Vessa::SetPrivateServices(true);
	Wait(100ms);
	EXPECT_EQ(ShownOf({"accountBtn", "backupBtn"}), "accountBtn");
}

TEST_F(OptionsTest, ACreatorCodeIsCheckedKeptAndCleared)
{
	const LogCapture log;
	int closings = 0;
	TopBar::Instance()->SetNexusCallback([&] { ++closings; });
	OpenCreatorCode();
	// An empty code is refused on the spot, without a request.
	Press("confirmNexusCode");
	EXPECT_TRUE(ShowsText("We don't know this code."));
	EXPECT_EQ(wire->CountOf(kCreatorPath), 0);

	Press("nexusCodeInput");
	// The spaces, inside and at the end, are gone from the code that is kept.
	player.Type("kite maker ");
	// A missing reply must not read like a refusal. The same code is sent again after each failure
	// without being typed anew.
	const std::pair<WebResponse, const char*> answers[] = {{WebResponse::NoReply("no route"), "could not be checked"},
		{TestWire::Signed(R"({"valid":false})"), "We don't know this code."},
		{TestWire::Signed(R"({"valid":true})"), "You are supporting"}};
	for (const auto& [answer, words] : answers) {
		wire->Answer(kCreatorPath, answer);
		Press("confirmNexusCode");
		WaitForText(words);
	}
	EXPECT_EQ(NexusCodeManager::CreatorId(), "kitemaker");

	Wait(1s);
	Press("clearNexusCode");
	EXPECT_FALSE(NexusCodeManager::HasValidCreatorId());
	EXPECT_EQ(Find<InputField>("nexusCodeInput").GetText(), "");
	Press("nexusCreatorPanel/closeButton");
	EXPECT_EQ(closings, 1);
	EXPECT_TRUE(IsShown("optionsPage"));
	Press("creatorSupportBtn");
	PressKey(Key::Escape);
	// Escape counts as closing just as the button does.
	EXPECT_EQ(closings, 2);
}

TEST_F(OptionsTest, ACreatorCodeThatIsAcceptedAfterItsScreenHasGoneIsNotKept)
{
	OpenCreatorCode();
	// The answer would be a yes, so only the closed screen can keep the code from being stored.
	wire->Answer(kCreatorPath, TestWire::Signed(R"({"valid":true})"));
	wire->Hold(kCreatorPath);
	Press("nexusCodeInput");
	player.Type("kite");
	PressKey(Key::Enter);
	PressKey(Key::Escape);
	Press("accountBtn");
	WaitForScreen(MenuNames::AccountManagement);
	// If no request were waiting here, the last check would pass without testing anything.
	ASSERT_EQ(wire->held, 1);
	wire->Release();
	Wait(1s);
	EXPECT_FALSE(Save().nexus->isValid);
}

} // namespace
