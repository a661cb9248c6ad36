// ZuvGame from its creation to the title.

#include "analytics/analytics.h"
#include "analytics/attribution/attribution_manager.h"
#include "analytics/events/analytics_manager.h"
#include "analytics/marketing/marketing_services.h"
#include "app/bundles/bundle_loader.h"
#include "app/bundles/bundle_store.h"
#include "app/player/player_services.h"
#include "app/splash/splash_screen.h"
#include "app/start_services.h"
#include "app/startup_settings.h"
#include "app/zuv_game.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/runtime/error_handler.h"
#include "common/time/timer.h"
#include "engine/app/application.h"
#include "engine/core/global_state.h"
#include "engine/system/preferences.h"
#include "menus/framework/menu_manager.h"
#include "menus/startup/initial_loading_ui.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "settings/remote/bank_data.h"
#include "settings/remote/update_settings.h"
#include "settings/time_manager.h"
#include "simbridge/server/server_session.h"
#include "user/player_service.h"
#include "vessa/net/http_request_factory.h"

namespace {

constexpr int kFrameRate = 60;
constexpr int kExitAfterCrash = 1;
constexpr TimeSpan kFirstServerTimeLimit = 5s;
constexpr const char* kHasOpenedKey = "ftue_in";

// Until the title is asked for. A restart repeats only what is not under this.
bool isFirstLoad = true;
const GlobalState reset([] { isFirstLoad = true; });

// One report for a run: an error that comes back in every frame must not take the clipboard over.
void HandleException(const std::string&)
{
	ErrorHandler::StopListeningForExceptions();
	if (SkuSettings::Current().settings.forceQuitOnException)
		Application::Current().Quit(kExitAfterCrash);
}

void InitErrorHandler()
{
	ErrorHandler::Initialise(HandleException, Clipboard::Set);
	ErrorHandler::AddSystemDetail("Store", QMApplication::STORE_NAME);
	ErrorHandler::AddSystemDetail("Build Number", [] { return std::to_string(QMApplication::BuildNumber()); });
	// Given as a function because there is no player yet at this point. Until one is loaded the
	// detail is empty.
	ErrorHandler::AddSystemDetail("Vessa ID", [] { return Game::Player() ? Game::Player()->ID() : ""; });
	ErrorHandler::StartListeningForExceptions();
}

void RegisterAnalyticProviders()
{
	QMAnalytics::LoadServices();
	QMAnalytics::AddService(std::make_shared<AttributionAnalytics>());
	// Created without an SDK, so it stays stopped and drops its events.
	QMAnalytics::AddService(std::make_shared<SocialAnalytics>());
}

void LoadAnalytics()
{
	const QMApplication& build = QMApplication::Current();
	if (!build.AnalyticsEnabled)
		return;
	// A start that is overtaken before the title leaves isFirstLoad true, so this function can run
	// again in the same process. The test keeps the services from being added twice.
	if (!QMAnalytics::Initialised()) {
		RegisterAnalyticProviders();
		// A dedicated server is known by its server id, a client by its own installation's id.
		QMAnalytics::Initialise(build.Store, QMApplication::TemporaryStorage(),
			build.IsDedicatedServer ? QMApplication::ServerId() : QMApplication::NoVessaId(),
			std::to_string(QMApplication::BuildNumber()));
	}
	QMAnalytics::SetEventsEnabled(true);
	AnalyticsManager::SendVessaAttributionEvent();
}

Task<> PrepareProcess()
{
	Application::Current().targetFrameRate = kFrameRate;
	Vessa::Net::Config::USER_AGENT = QMApplication::UserAgent();
	// Comes before the player services, the server time and analytics, so that errors in those are
	// already listened for.
	InitErrorHandler();
	InstallPlayerServices();
	if (!QMApplication::Current().IsDedicatedServer) {
		ZuvTimeManager::Init();
		// The wait is given a limit of five seconds, as the start does not go on until it ends. A
		// dedicated server leaves it out.
		co_await QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.timeoutOverride = kFirstServerTimeLimit}));
	}
	LoadAnalytics();
}

void ReportFirstOpen()
{
	if (Preferences::HasKey(kHasOpenedKey))
		return;
	// The mark is saved before the event is sent. A run that breaks off in between loses the event
	// instead of sending it again next time.
	Preferences::SetInt(kHasOpenedKey, 1);
	Preferences::Save();
	AnalyticsManager::FirstTimeUserExperience("first_open");
}

Task<> StartAttribution()
{
	const auto& [devKey, appleAppId, desktopAppId] = StartupSettings::Current().attribution;
	// Without a key there is no attribution, and the player is not asked for permission either.
	if (devKey.empty())
		co_return;
	AttributionManager::Instantiate(AttributionConfig::GetMultiPlatformConfig(devKey, appleAppId, desktopAppId, true));
	// Awaited before the SDK starts, so that the question of tracking is settled by then.
	co_await AttributionManager::RequestAuthorizationTracking();
	AttributionManager::StartSdk();
}

Task<> PrepareClient(Ref<SceneObject> waitingSign)
{
	const StartupSettings& settings = StartupSettings::Current();
	// Has to come first, as the records, sounds and texts below are loaded after it. An empty
	// bundle address means no bundle provider; otherwise one is made from the asset manifest.
	co_await ResourceLoader::InitializeAsync(settings.bundleAddress.empty()
			? nullptr
			: std::make_unique<ResourceProviderBundles>(ResourceLoader::LoadAssetManifest()));
	if (settings.showsSplash)
		co_await QMSplashScreenManager::Run([waitingSign] { waitingSign->SetActive(false); });
	co_await LoadRecordsSoundAndTexts();
	co_await StartAttribution();
}

} // namespace

void ZuvGame::OnCreate()
{
	Game::OnCreate();
	// Shown on the first load only. After a restart the process is already prepared.
	waitingSign->SetActive(isFirstLoad);

	// A start that is cancelled was overtaken by a restart, which is no crash.
	TaskExtensions::RunUnlessCancelled(StartUp());
}

Task<> ZuvGame::StartUp()
{
	if (isFirstLoad)
		co_await PrepareProcess();
	// A restart can end this object during any wait, which is why the token is tested again after
	// the waits here and in the methods below. The exception ends the start quietly in OnCreate.
	ending.Token().ThrowIfCancellationRequested();

	if (QMApplication::Current().IsDedicatedServer)
		Server = co_await ServerLauncher::LoadDedicatedServerAsync();
	else
		co_await LoadClient();
}

Task<> ZuvGame::LoadClient()
{
	ReportFirstOpen();
	// The component has to be added before Instance() is asked for it.
	Object().AddComponent<MenuManager>();
	menuManager = MenuManager::Instance();
	if (isFirstLoad)
		co_await PrepareClient(waitingSign);
	ending.Token().ThrowIfCancellationRequested();

	const Ref<InitialLoadingUI> loadingScreen =
		co_await menuManager->OpenMenu<InitialLoadingUI>(MenuNames::InitialLoadingUI, nullptr, {.unloadCurrentScene = true});
	ending.Token().ThrowIfCancellationRequested();
	// Kept until the loading screen is open, so that there is a camera up to then.
	initialCamera->Destroy();
	co_await LoadFromServer(loadingScreen);
	ending.Token().ThrowIfCancellationRequested();
	// The required update stays on the loading screen. The title is not opened, and isFirstLoad
	// remains true.
	if (UpdateSettingsManager::IsForceUpdateEnabled())
		co_return;

	menuManager->OpenMenuAsync(MenuNames::Title, nullptr, {.unloadCurrentScene = true});
	// Cleared only now, so that a start cancelled earlier goes through the first-load steps again.
	isFirstLoad = false;
}

// All that happens behind the loading screen. It stops early at an update that is required.
Task<> ZuvGame::LoadFromServer(Ref<InitialLoadingUI> loadingScreen)
{
	const CancellationToken ended = ending.Token();
	const auto showError = [loadingScreen](const std::string& text) {
		// The callback can be called after the screen is gone, and then the text has nowhere to
		// go.
		if (loadingScreen)
			loadingScreen->ShowError(text);
	};

	co_await UpdateSettingsManager::RefreshUpdateSettings(showError, ended);
	// A screen that vanished during the wait means that this start was overtaken, so it ends as a
	// cancelled one.
	if (!loadingScreen)
		throw TaskCancelled();
	// A required update ends the loading here, while an optional one below is shown, waited for
	// and then passed.
	if (UpdateSettingsManager::IsForceUpdateEnabled())
		co_return loadingScreen->ShowForceUpdate();
	if (UpdateSettingsManager::IsSoftUpdateEnabled())
		co_await loadingScreen->ShowSoftUpdate();

	if (isFirstLoad) {
		co_await SkuSettings::Initialise(showError, ended);
		// Runs alongside the rest and is not waited for, unlike the settings above it.
		TaskExtensions::RunAsync(BankData::RefreshVessaBankDataCache());
	}
	// Tested before the player is loaded, so that a start that was overtaken does not set up a
	// player service.
	ended.ThrowIfCancellationRequested();
	LoadPlayerService();
	// Needs the service that the line above has just loaded.
	Listen(playerService->SaveFailedEvent, &ZuvGame::TellOfFailedSave);
	if (isFirstLoad && ResourceLoader::UsesAssetBundles())
		co_await BundleLoader::LoadBundlesAsync(StartupSettings::Current().bundleAddress, *loadingScreen);
}

REGISTER_KINDS(ZuvGame);
