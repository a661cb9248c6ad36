/*
 * Runs the title screen, from which the player starts the game or signs in to an account they had
 * before. Both buttons share one busy flag, and each wraps its work, Play or SignIn, in an outer
 * coroutine that reports a failure and gives the controls back. When Play finds that a sign-in is
 * needed, this title is unloaded, so playAwaitsSignIn lives outside the class and tells the next
 * title to go on with Play by itself.
 */
#include "menus/startup/title_screen.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/strings.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "engine/core/global_state.h"
#include "engine/graphics/screen.h"
#include "menus/common/version_line.h"
#include "menus/framework/menu_manager.h"
#include "menus/startup/account_screen.h"
#include "menus/startup/play_sequence.h"
#include "menus/startup/start_notice.h"
#include "settings/application.h"
#include "settings/remote/profanity_filter.h"
#include "user/game.h"
#include "user/player_service.h"
#include "user/removed_accounts.h"
#include "user/zuv_player.h"

namespace {

// The title is unloaded while the account screen stands, so this is for the one that comes back.
bool playAwaitsSignIn = false;
const GlobalState reset([] { playAwaitsSignIn = false; });

// Nothing also when the file cannot be read: Play will say so.
std::optional<Vessa::Client::SavedIdentity> StoredIdentity()
try {
	return Game::PlayerService() ? Game::PlayerService()->LoadPlayerIdentityFile()->content : std::nullopt;
} catch (const std::runtime_error&) {
	return std::nullopt;
}

Task<> OpenAccountScreen(bool isNewcomer, OpenOptions options)
{
	options.unloadCurrentScene = true;
	return OpenWhenPossible(MenuNames::AccountManagement,
		std::make_shared<ZuvAccountManagementScreenData>(/*closeAfterSignIn=*/true, isNewcomer), options);
}

} // namespace

void TitleScreen::OnStart()
{
	Listen(playBtn->onClick, &TitleScreen::PlayClicked);
	Listen(playedBeforeBtn->onClick, &TitleScreen::OnIvePlayedBeforeClicked);
	loading->SetActive(false);
	Audio::PlayMusic("MusicMainMenu");
	AnalyticsManager::FirstTimeUserExperience("title_screen");
}

Task<> TitleScreen::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(std::move(openData));
	StartNotice::Show();

	// No player is loaded when the sign-in brought kept progress back, for which the game restarts.
	const bool isSignedIn = Game::Player() ? Game::Player()->HasVessaAccount() : StoredIdentity().has_value();
	// The exchange stands first, so the flag is cleared at every opening. A player who comes back
	// without having signed in has to press Play again.
	staysCovered = std::exchange(playAwaitsSignIn, false) && isSignedIn;
	if (staysCovered)
		PlayAsync();
}

void TitleScreen::UpdateLoginDetails()
{
	const auto identity = StoredIdentity();
	logIn->SetActive(!identity);
	loggedIn->SetActive(identity.has_value());

	if (identity) {
		const std::string& newerName = ZuvAccountManagementScreen::DisplayNameOverride;
		// A name in DisplayNameOverride wins over the stored identity's, and a blank one falls
		// back to it.
		loginName->SetText(Strings::IsBlank(newerName) ? identity->displayName.value_or("") : newerName);
	}
	copyrightText->SetText(VersionLine(identity ? identity->shortCode : std::nullopt));
}

bool TitleScreen::HasCustomEscKey()
{
	// The key does nothing while screens are changing, but it still counts as handled.
	if (!MenuManager::Instance()->IsLoadingOrUnloadingMenu() && !MenuManager::Instance()->IsTransitioning())
		quitPopup->Toggle();
	return true;
}

void TitleScreen::PlayClicked()
{
	// Tested before the sound and the events, so a click during other work leaves no trace. The
	// flag itself is taken in PlayAsync, because OnOpen calls that directly.
	if (busy.IsBusy())
		return;
	Audio::PlayClick();
	AnalyticsManager::FirstTimeUserExperience("play_clicked");
	AnalyticsManager::CheckAndSendRetentionEvents();
	PlayAsync();
}

Task<> TitleScreen::PlayAsync()
{
	// Held until the end, error popup included, so neither button starts anything meanwhile.
	const BusyFlag::Scope scope = busy.Begin();
	const Task<> playing = Play();
	co_await WhenAny({playing});
	if (const std::exception_ptr failure = playing.Failure()) {
		co_await Report(failure);
		// The title may be gone after either wait, so it is checked again each time. The cover is
		// lifted only after a failure.
		if (Exists())
			co_await MenuManager::Instance()->UnloadTransitionScreen();
		if (Exists())
			playBtn->interactable = true;
	}
}

Task<> TitleScreen::Play()
{
	playBtn->interactable = false;
	co_await WhileGameRuns(MenuManager::Instance()->LoadTransitionScreen());
	co_await WhileGameRuns(ProfanityFilter::Init());
	// A player loaded by an earlier try is kept, so pressing Play again after a failure goes on
	// from there.
	if (!player)
		co_await LoadPlayer();

	// Without a player, the game has said why, and the cover stays behind its popup.
	if (!player)
		co_return;
	// An account whose recovery code is not empty goes to the account screen too, just as a player
	// without an account does.
	if (!player->HasVessaAccount() || !player->GetVessaAccount()->Info().recoveryCode.empty()) {
		// Set before the opening, which unloads this title.
		playAwaitsSignIn = true;
		co_return co_await OpenAccountScreen(!RemovedAccounts::HasSeenAnAccount(), {.showTransition = true});
	}
	co_await PreparePlayer(player);
	co_await OpenFirstScreen(player, this);
}

Task<> TitleScreen::OnIvePlayedBeforeClicked()
{
	const BusyFlag::Scope scope = busy.Begin();
	// The scope is empty when other work already holds the flag, and the click is dropped.
	if (!scope)
		co_return;
	Audio::PlayClick();
	loading->SetActive(true);

	const Task<> signingIn = SignIn();
	co_await WhenAny({signingIn});
	// The spinner goes before the failure is reported, and only if the title still stands.
	if (Exists())
		loading->SetActive(false);
	if (const std::exception_ptr failure = signingIn.Failure())
		co_await Report(failure);
}

Task<> TitleScreen::SignIn()
{
	co_await LoadPlayer();
	if (player)
		co_await OpenAccountScreen(/*isNewcomer=*/false, {});
}

Task<> TitleScreen::LoadPlayer()
{
	if (!Game::Instance())
		throw TaskCancelled();
	const Task<std::shared_ptr<ZuvPlayer>> load = Game::Instance()->LoadPlayer();
	co_await WhileGameRuns(load);
	// Reached only if the same game still runs, so a player loaded for one that has since
	// restarted is not kept.
	player = load.Result();
}

Task<> TitleScreen::Report(std::exception_ptr failure)
{
	// Without a title or a game there is nowhere to show the error, so the report ends quietly.
	if (!Exists() || !Game::Instance())
		co_return;
	const std::string message = "Failed loading player! Caught " + FullTextOf(failure);
	QMDebug::LogError(message);
	Clipboard::Set(message);
	co_await MenuPopups::ShowInternetErrorPopup(failure);
}

REGISTER_KINDS(TitleScreen);
