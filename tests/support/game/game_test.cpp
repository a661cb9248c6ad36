/*
 * Runs the whole game against local services, from boot to quitting and starting again. Nearly all
 * waiting goes through one loop, WaitUntil, which steps frames until a condition holds or
 * simulated time runs out. Signing in, giving items and pressing buttons are built on it, so they
 * need a running application but no real delays. Quitting resets the process's global state while
 * the files, the clock and the screen size carry over, which lets one test play several runs.
 */
#include "support/game/game_test.h"

#include "app/startup_settings.h"
#include "app/zuv_game.h"
#include "engine/app/survey.h"
#include "engine/core/global_state.h"
#include "engine/scene/scene_loop.h"
#include "engine/system/preferences.h"
#include "engine/system/user_folders.h"
#include "engine/system/workers.h"
#include "local_services/bank/bank.h"
#include "menus/framework/menu_manager.h"
#include "settings/document/sku_settings.h"
#include "user/zuv_player.h"

namespace {

// As the main menu comes, which is before its inbox has arrived.
void MarkLettersAsRead()
{
	// It is enough that the menu's scene is loaded. Waiting until it is on top and open would be
	// too late, as a letter could open over it first.
	const auto latest = SkuSettings::GetLatestActiveOrEndedEvent<PatchNotesEvent>();
	if (latest && Game::PlayerWithWallets() && Scenes::FindLoaded(MenuNames::MainMenu))
		Game::Player()->Data().claimedInboxItems.insert(latest->id);
}

} // namespace

GameTest::GameTest(ApplicationOptions options) : DisplayTest(std::move(options))
{
	StartupSettings::Current().showsSplash = false;
}

GameTest::~GameTest() = default;

void GameTest::StartGame()
{
	Scenes::Load(ZuvGame::kSceneName);
}

void GameTest::BootToTitle()
{
	StartGame();
	WaitForScreen(MenuNames::Title);
}

void GameTest::SignIn(const TestAccount& which)
{
	account = which;
	const auto token = std::make_shared<Vessa::EmailToken>();
	token->email = account.email;
	token->password = account.password;
	// The player has to be loaded first, since Player() throws until then. The login does not sign
	// up, so the account must already exist.
	WaitFor(Game::Instance()->LoadPlayer());
	WaitFor(Player().AccountController().LoginToAuthProvider(token, Vessa::Client::VessaAccountController::SignUp::No));
	if (startsWithTutorial)
		return;
	Save().hasSeenTutorial = true;
	Player().SaveNow();
}

void GameTest::PlayToMainMenu()
{
	Press("playBtn");
	WaitForScreen(MenuNames::MainMenu);
}

void GameTest::BootToMainMenu()
{
	BootToTitle();
	// An account that the test has set, or that signed in earlier, is used again; only an empty id
	// leads to a new one.
	SignIn(account.id.empty() ? SignUp() : account);
	PlayToMainMenu();
}

void GameTest::QuitGame()
{
	// All that writes comes before the reset: the flush, the quitting scenes and the preferences.
	// The wait for the file worker then keeps a late write from being lost or landing in the next
	// run.
	ZuvGame::FlushBeforeQuit(application, ZuvGame::IfUnsaved::Quit);
	SceneLoop::Quit();
	Preferences::Save();
	FileWorker().WaitUntilIdle();
	Services().Stop();

	// The world outside the process goes on.
	const DateTime now = Clock::UtcNow();
	const PixelSize size = {Screen::Width(), Screen::Height()};
	GlobalState::ResetAll();
	Clock::SetUtcNow(now);
	Screen::SetSize(size);
	RestartServices();
	// The reset also covers what was set up before the first boot, so the transport and the
	// missing splash are set once more.
	Web::SetTransport(wire);
	StartupSettings::Current().showsSplash = false;
}

void GameTest::QuitAndStartAgain()
{
	// There is no SignIn here, so the next run has to find the player through what the last one
	// left in its files.
	QuitGame();
	BootToTitle();
	PlayToMainMenu();
}

void GameTest::MoveToDevice(const std::string& name)
{
	QuitGame();
	PassTime(1h);
	// The redirect follows QuitGame because the ending run still writes to the old device's
	// folder.
	UserFolders::Redirect(servicesFolder.path + "/devices/" + name);
}

void GameTest::GiveOnService(const Vessa::Wallets& amounts)
{
	// Without a loaded player, as before a boot or after QuitGame, the account signed in last
	// receives the items.
	Local::AccountWallets wallets = Services().Get<Local::Bank>().WalletsOf(Game::Player() ? Player().ID() : account.id);
	for (const auto& [wallet, items] : amounts) {
		for (const auto& [item, amount] : items)
			wallets.Add(wallet, item, amount);
	}
}

void GameTest::Give(const Vessa::Wallets& amounts)
{
	GiveOnService(amounts);
	WaitFor(Player().RefreshWalletCaches());
}

ZuvPlayer& GameTest::Player()
{
	return Game::Player() ? *Game::Player() : throw std::logic_error("No player is loaded");
}

PlayerSaveData& GameTest::Save()
{
	return Player().Data();
}

void GameTest::WaitUntil(const std::function<bool()>& condition, TimeSpan limit)
{
	WaitUntil("what the test waits for", condition, limit);
}

void GameTest::WaitUntil(std::string_view what, const std::function<bool()>& condition, TimeSpan limit)
{
	const TimeSpan end = Clock::RealTimeSpan() + limit;
	// The condition is tested before the time and once per frame, so one that already holds passes
	// without a step, and one that keeps state, as in Press, sees each frame once.
	while (!condition()) {
		if (Clock::RealTimeSpan() > end)
			throw std::runtime_error(fmt::format("The time ran out for {}. On the screen:\n{}", what, Survey::List()));

		if (!opensLetters)
			MarkLettersAsRead();

		// Simulated time would run away from the disk.
		FileWorker().WaitUntilIdle();
		Step();
	}
}

bool GameTest::IsOnScreen(std::string_view sceneName)
{
	const MenuManager* menus = Game::Instance() ? Scenes::Find<MenuManager>() : nullptr;
	const Scene* scene = Scenes::FindLoaded(sceneName);
	// The order matters: back() is reached only once the menu is known to be open, so the list has
	// an entry.
	return menus && scene && menus->IsMenuOpened(sceneName) && menus->SceneNames().back() == sceneName &&
		!menus->IsTransitioning() && !menus->IsLoadingOrUnloadingMenu() && !scene->Find<Menu>(Search::IncludeInactive)->IsOpening;
}

void GameTest::WaitForScreen(std::string_view sceneName)
{
	WaitUntil(fmt::format("the screen {}", sceneName), [&] { return IsOnScreen(sceneName); });
}

void GameTest::Press(std::string_view path)
{
	// What is still coming in would move away from under the pointer.
	std::optional<Vector2> point;
	WaitUntil(fmt::format("a press on {}", path), [&] {
		const SceneObject* object = Survey::Find(path);
		// The new point goes in and the last frame's comes out. An x of 300, 320 and then 320.4
		// passes at the third frame; if the object vanishes, the comparison starts afresh.
		const auto before = std::exchange(point, object ? Survey::PointToPress(*object) : std::nullopt);
		return point && before && (*point - *before).Length() < 1;
	});
	player.Click(*point);
}

bool GameTest::IsShown(std::string_view path)
{
	return Survey::Find(path) != nullptr;
}

bool GameTest::ShowsText(std::string_view words)
{
	return Survey::ShowsText(words);
}

void GameTest::WaitForText(std::string_view words)
{
	WaitUntil(fmt::format("the words \"{}\"", words), [&] { return ShowsText(words); });
}
