/*
 * Opens the hall on the tab of the requested match and keeps posters and pips up to date. The
 * first opening wires the tabs, and later ones only swap the record, into which posters and
 * toggles write the chosen kind of match. Changes of level or settings refresh the posters of all
 * tabs through UpdateButtons.
 */
#include "menus/modes/game_modes.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "menus/framework/rate_utils.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/wallets/stats_manager.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

using enum GameModeTab;
using TaskExtensions::RunAsync;

GameModeTab TabOf(GameType gameType)
{
	switch (gameType) {
	case GameType::Tutorial:
		return Campaign;
	case GameType::Training:
	case GameType::DailyChallenge:
		return Challenge;
	case GameType::Adventure:
		return Adventure;
	default:
		return Multiplayer;
	}
}

Task<> GameModes::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(std::move(openData));
	const auto record = std::dynamic_pointer_cast<const GameModesMenuData>(data);
	if (!record)
		throw std::invalid_argument("GameModesMenuData required when opening GameModes menu!");
	// The exchange yields the previous record, which is null only at the first opening. Running
	// Init again would register each listener twice.
	if (!std::exchange(gameModesMenuData, record))
		Init();

	OpenTab(TabOf(record->gameType));
	// Counted after OpenTab, because the refresh and SeenNotifications in there can change what
	// counts.
	for (const Tab& tab : tabs)
		UpdatePip(tab);
	shortcuts->UpdatePipsAsync(Shortcuts::FeatsCache::Trust);

	if (record->gameType == GameType::DailyChallenge)
		dailyChallengeMode->TryClaimDailyChallengeReward();
	// The exchange comes first, so the request is used up even if the poster is locked, and the
	// same record does not join again when it is reopened.
	if (std::exchange(record->joinPrivateGame, false) && privateMatchGameMode->IsUnlocked())
		privateMatchGameMode->JoinPrivateMatchClicked();
	RateUtils::ShowRateGamePopupAsync();

	// What is complete now is no news at the end of the next match.
	RunAsync(User::PlayerFeatsManager::UpdateProgressedFeats(Game::Player()->PlayerStatsManager->CachedServerStats()));
}

void GameModes::Init()
{
	for (const GameModeTab which : {Campaign, Multiplayer, Challenge, Adventure})
		InitTab(which);
	Messaging<User::PlayerXPManager::PlayerLevelChanged>::Register(
		{this, [this](bool, const auto&, const auto&) { UpdateButtons(); }});
	Messaging<SkuSettings::OnSkuSettingsChanged>::Register({this, [this](const Sku&) { UpdateButtons(); }});
}

void GameModes::InitTab(GameModeTab which)
{
	const Tab& tab = Get(which);
	for (GameModeButton* poster : tab.Posters()) {
		// Reads the member at the time of the call, so the choice lands in the current record and
		// not in the one from the first opening.
		poster->Init([this](GameType gameType) { gameModesMenuData->gameType = gameType; });
		// An unlocked poster may no longer count for the pip. The reference to the tab holds
		// because tabs is a member array.
		Listen(poster->onUnlocked, [this, &tab] { UpdatePip(tab); });
	}
	Listen(tab.toggle->onValueChanged, [this, which](bool isOn) {
		if (!isOn)
			return;
		Audio::PlayClick();
		OpenTab(which);

		// For whoever leaves by a shortcut.
		const std::vector<GameType> modes = EnumValues<GameType>();
		// Takes the first mode whose tab is this one; for Challenge that is whichever of Training
		// and DailyChallenge is listed first. The result is dereferenced unchecked, so each tab
		// needs at least one mode in TabOf.
		gameModesMenuData->gameType = *std::ranges::find(modes, which, TabOf);
	});
}

void GameModes::OpenTab(GameModeTab which)
{
	const Tab& opened = Get(which);
	// With a notification, the listener from InitTab would play a click and call OpenTab again.
	opened.toggle->SetIsOnWithoutNotify(true);
	for (const Tab& tab : tabs)
		tab.panel->SetActive(&tab == &opened);
	// Must follow the switch of panels, since MarkSeen works only for a poster whose tab is open.
	UpdateButtons();

	opened.pip->Hide();
	for (GameModeButton* poster : opened.Posters())
		poster->SeenNotifications();
	if (which == Campaign) {
		Game::Player()->Data().seenGameModes.MarkGameModeAsSeen(GameType::Tutorial);
		Game::Player()->Save();
	}
}

// Each by itself: a poster that waits for a reply, or fails on a faulty event, holds up no other.
void GameModes::UpdateButtons()
{
	if (!Game::Player())
		return;
	shortcuts->RefreshState();
	for (const Tab& tab : tabs) {
		for (GameModeButton* poster : tab.Posters())
			RunAsync(poster->UpdateUI());
	}
}

void GameModes::UpdatePip(const Tab& tab)
{
	// Posters includes inactive objects, so closed tabs are counted too.
	tab.pip->ShowCount(std::ranges::count_if(tab.Posters(), &GameModeButton::HasNotification));
}

REGISTER_KINDS(GameModes);
