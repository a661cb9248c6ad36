// The questions of MenuPopups that concern the services and the player.

#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "engine/app/application.h"
#include "menus/framework/menu_popups.h"
#include "settings/error_texts.h"
#include "settings/game_time.h"
#include "settings/remote/update_settings.h"
#include "user/game.h"
#include "user/player_service.h"

namespace {

const PopupOptions kNeedsAnswer = {.canBackgroundAndEscKeyClosePopup = false};

LocalizationManager& Locs()
{
	return LocalizationManager::Instance();
}

} // namespace

Task<> MenuPopups::ShowLoggedOutPopup()
{
	// Shows no box itself: the running Game decides what follows an invalid session. Without a
	// Game, the task is empty.
	return Game::Instance() ? Game::Instance()->OnInvalidSession() : Task<>();
}

Task<> MenuPopups::ShowInternetErrorPopup(std::exception_ptr failure, PopupOptions options)
{
	if (ExceptionExtension::IsInvalidSession(failure))
		return ShowLoggedOutPopup();
	return ShowOkPopup(Locs().GetText("DEZ.Error"), ExceptionExtension::GetLocalizedErrorMessage(failure), {}, options);
}

Task<bool> MenuPopups::ShowInternetErrorTryAgainPopup(std::exception_ptr failure, PopupOptions options)
{
	// Trying again cannot help once the session is invalid, so the caller is told false after the
	// logout has been dealt with.
	if (ExceptionExtension::IsInvalidSession(failure)) {
		co_await ShowLoggedOutPopup();
		co_return false;
	}
	co_return co_await CanTryAgainPopup(
		Locs().GetText("DEZ.Error"), ExceptionExtension::GetLocalizedErrorMessage(failure), options);
}

Task<> MenuPopups::ShowServerLost(
	std::string_view textKey, bool mayReturn, std::function<void()> leave, std::function<bool()> isTrue)
{
	// Just one side is filled, and the other stays hidden for want of a text and an action. For
	// the same reason leave must hold a function, or its button would not show either.
	PopupContent content = {.title = Locs().GetText("DEZ.Error"), .body = Locs().GetText(textKey)};
	if (mayReturn)
		content.left = {Locs().GetText("LeaveWithoutWaiting"), std::move(leave)};
	else
		content.right = {Locs().GetText("OK"), std::move(leave)};
	return Ask(std::move(content), {.canBackgroundAndEscKeyClosePopup = false, .isTrue = std::move(isTrue)});
}

Task<> MenuPopups::ShowSingleSessionConflict(std::function<void()> onPopupClosed)
{
	const auto player = Game::Player();
	// A match is not interrupted: the question waits until it is over. If the player has changed
	// by then, the conflict is no longer theirs and nothing is asked.
	while (player && player == Game::Player() && Game::Instance()->IsIngame())
		co_await NextFrame();
	if (!player || player != Game::Player())
		co_return;

	// Dividing by one second gives a plain number for the text: a period of two minutes becomes
	// 120.
	const int64_t seconds = Game::PlayerService()->Options()->autoBackupPeriod / 1s;
	// TryAgain has nothing to do by itself, but needs its empty lambda, since a button without an
	// action is not shown. What follows is up to onPopupClosed or to whoever awaits the task.
	co_await Ask({.title = Locs().GetText("DEZ.Error"),
					 .body = Locs().Format("SingleSessionErrorMessage", seconds),
					 .right = {Locs().GetText("TryAgain"), [] {}},
					 .left = {Locs().GetText("ExitGame"), [] { Application::Current().Quit(); }},
					 .onPopupClosed = std::move(onPopupClosed)},
		kNeedsAnswer);
}

void MenuPopups::ShowSingleSessionConflictAsync(const Vessa::Client::PlaySessionConflict&)
{
	// Until the restart the player makes no more backups, so it follows even a popup that went with its screen.
	const Task<> asking = ShowSingleSessionConflict();
	// Held as a Ref, since the game may be gone by the time the question ends.
	asking.WhenDone([game = Ref<Game>(Game::Instance())] {
		if (game)
			game->RestartGameAsync();
	});
	TaskExtensions::RunAsync(asking, TaskExceptionHandling::Throw);
}

Task<> MenuPopups::ShowRateGamePopup()
{
	const auto player = Game::Player();
	if (!player)
		return {};

	// Both actions hold the player who was asked, so the answer is saved there even if
	// Game::Player() has changed meanwhile.
	const auto rate = [player] {
		Application::Current().OpenUrl(UpdateSettingsManager::UpdateUrl());
		player->Data().neverShowRateGamePrompt = true;
		player->SaveAndSync();
	};
	// Only the time is moved on: RateUtils counts its interval from here and may ask again
	// afterwards.
	const auto later = [player] {
		player->Data().lastSeenRateGamePrompt = ZuvTimeUtil::OnlineTime();
		player->SaveAndSync();
	};
	return Show({.title = Locs().GetText("RateGameTitle"),
					.body = Locs().GetText("RateGameBody"),
					.right = {Locs().GetText("Rate"), rate},
					.left = {Locs().GetText("Later"), later}},
		kNeedsAnswer, &MenuPopups::rateGamePopup);
}
