/*
 * Joins the account pages to the running game. OnCreate insists on a player and hands the pages a
 * set of callbacks, through which they reach the Vessa services, the configuration, the name
 * check, analytics and the log-out. Callbacks that need the player ask Game::Player() at each
 * call, and so cope with one that has been replaced or is gone. What the pages report about the
 * user comes back through OnUserUpdated, which keeps DisplayNameOverride and the name cache up to
 * date.
 */
#include "menus/startup/account_screen.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/strings.h"
#include "common/localisation/localization_manager.h"
#include "common/text/disguise.h"
#include "engine/core/global_state.h"
#include "engine/system/device.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "settings/remote/profanity_filter.h"
#include "user/game.h"
#include "user/name_cache.h"
#include "user/removed_accounts.h"
#include "user/zuv_player.h"
#include "vessa/chosen_server.h"

REGISTER_KINDS(ZuvAccountManagementScreen);

namespace {

using AnalyticsManager::FirstTimeUserExperience;

std::optional<AccountManagementConfig> DefaultAccountManagementConfig;

// Both values are static and outlive any screen, so a reset has to clear them; otherwise the last
// name would still be there for whoever comes next.
const GlobalState reset([] {
	ZuvAccountManagementScreen::DisplayNameOverride.clear();
	DefaultAccountManagementConfig.reset();
});

const AccountManagementConfig* CurrentConfig()
{
	// The settings are asked at each call, so a configured value wins as soon as there is one. The
	// default is made once and kept in a static, so that the returned pointer stays valid after
	// the call.
	if (const auto& configured = SkuSettings::Current().settings.accountManagement)
		return &*configured;
	if (!DefaultAccountManagementConfig)
		DefaultAccountManagementConfig.emplace();
	return &*DefaultAccountManagementConfig;
}

void OnUserUpdated(const Vessa::UserModel* userModel)
{
	// Without a user the override becomes empty, and the title can fall back to the stored name.
	// The cache is left alone then, as there is no id to file a name under.
	ZuvAccountManagementScreen::DisplayNameOverride = userModel ? userModel->displayName : "";
	if (userModel)
		PlayerNameCache::UpdateCacheForId(userModel->vessaID, userModel->displayName);
}

void SendLoginAnalytics(const Vessa::UserModel* userModel)
{
	if (!userModel)
		return;
	// "Player" is cut from the platform, so a name like "WindowsPlayer" would be sent as
	// "Windows". If the providers are not known, an empty list is joined.
	AnalyticsPairs parameters = {
		{"userId", userModel->vessaID},
		{"platform", Strings::Replace(AppFacts::kPlatform, "Player", "")},
		{"store", QMApplication::Current().Store},
		{"version", QMApplication::VersionText()},
		{"sku_id", QMApplication::SKU_ID},
		{"language", std::string(LanguageEnumUtils::IETFTag(LocalizationManager::Instance().ActiveLanguage()))},
		{"account_providers", Strings::Join(userModel->providersAvailable.value_or(Vessa::Texts()), ",")},
	};
	// The key is added on staging only; elsewhere it is absent and not false.
	if (QMApplication::IsStaging())
		parameters.emplace_back("is_staging", true);
	FirstTimeUserExperience("signed_in", parameters);
}

} // namespace

void ZuvAccountManagementScreen::OnCreate()
{
	// Tested first, so that opening the screen too early fails here with a clear message, and not
	// later in a callback that finds no player.
	if (!Game::Player())
		throw std::logic_error("Player must be created before opening the account management menu!");
	Menu::OnCreate();

	// Three of these callbacks capture this, so the pages must not call them once the screen is
	// destroyed.
	accountManagement->Initialize({
		.logOut = LogOut,
		.closeMenu = [this] { CloseAsync(); },
		.canCloseOnNewSignIn = [this] { return CanCloseOnNewSignIn(); },
		.getApi = [] { return Game::Player() ? &Game::Player()->GetVessa() : nullptr; },
		.getVessaAccount = [] { return Game::Player() ? Game::Player()->GetVessaAccount() : nullptr; },
		.getVessaAccountController = [] { return Game::Player() ? &Game::Player()->AccountController() : nullptr; },
		.getAccountManagementConfig = CurrentConfig,
		.checkForProfanity =
			[](std::string name) {
				// Emptiness is noted before the name is moved away. A name that is not empty and
				// not legible counts as profane at once, without asking the filter; an empty one
				// does go to the filter.
				const bool isEmpty = name.empty();
				return isEmpty || IsLegible(name) ? ProfanityFilter::Contains(std::move(name)) : TaskFromResult(true);
			},
		.onUserUpdated = OnUserUpdated,
		.onUserLoggedin = SendLoginAnalytics,
		.onRemovalChanged =
			[](std::optional<TimeSpan> timeLeft) {
				if (Game::Player())
					RemovedAccounts::Note(Game::Player()->ID(), timeLeft);
			},
		.playClickSound = Audio::PlayClick,
		.onAgeGateShown = [] { FirstTimeUserExperience("age_gate_shown"); },
		.onAgeGatePassed = [](int age) { FirstTimeUserExperience("age_gate_passed", {{"age", age}}); },
		.onRegistrationAccepted = [] { FirstTimeUserExperience("sign_in_accept"); },
		.onLoginProviderSelected =
			[](auto provider) { FirstTimeUserExperience("sign_in_provider_selected", {{"provider", provider}}); },
		.isNewcomer = [this] { return IsNewcomer(); },
		.maxErrorLinesOverride = SkuSettings::MaxErrorLines(),
		.reachesOthers = !Vessa::HasPrivateServices(),
	});
}

void ZuvAccountManagementScreen::LogOut()
{
	// The override is static and would survive the restart, so it is cleared first. Without a game
	// there is nothing to log out of.
	if (Game* game = Game::Instance()) {
		DisplayNameOverride.clear();
		game->LogoutAndRestartGameAsync();
	}
}

bool ZuvAccountManagementScreen::HasCustomEscKey()
{
	// Asking already passes the key press on to the pages, so this must be called once for each
	// press and not as a mere query.
	accountManagement->EscapePressed();
	return true;
}

bool ZuvAccountManagementScreen::CanCloseOnNewSignIn() const
{
	// The data may be absent or of another type. The cast gives null in both cases, and the screen
	// then stays open after a sign-in.
	const auto* request = dynamic_cast<const ZuvAccountManagementScreenData*>(data.get());
	return request && request->closeAfterSignIn;
}

bool ZuvAccountManagementScreen::IsNewcomer() const
{
	// Opened without such a request, the screen treats the player as one who may already have an
	// account.
	const auto* request = dynamic_cast<const ZuvAccountManagementScreenData*>(data.get());
	return request && request->isNewcomer;
}
