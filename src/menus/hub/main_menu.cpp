/*
 * Runs the hub screen, whose buttons lead to the game modes and whose ticks, glows and quest rows
 * follow the save, the settings and the clock. OnCreate wires the buttons and, if there is a
 * player, starts loading the quests. OnOpen draws the state and then raises HasOpened, before
 * which OnUpdate does no more than its base. From then on OnUpdate compares what was last drawn
 * with what holds now, and calls RefreshState when they differ. The quest and boss tasks wait for
 * data, and check that the screen still exists before they draw.
 */
#include "menus/hub/main_menu.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/common/boss_art.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_manager.h"
#include "menus/modes/daily_challenge_button.h"
#include "menus/profile/cosmetic_rules.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/daily_challenge_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

using TaskExtensions::RunAsync;

namespace {

void InitQuestDetails(
	const Orvel::ActiveQuests& activeQuests, Orvel::QuestPeriod period, const std::vector<Ref<TrackedQuest>>& rows)
{
	const auto& quests = period == Orvel::QuestPeriod::Daily ? activeQuests.DailyQuests : activeQuests.WeeklyQuests;
	for (size_t index = 0; index < rows.size(); ++index) {
		// With three rows and two quests the third row is hidden. Quests beyond the number of rows
		// are not shown.
		rows[index]->Object().SetActive(index < quests.size());
		if (index < quests.size())
			rows[index]->Init(activeQuests, quests[index], period, {.canReroll = true});
	}
}

// A day that only a wrong clock had reached holds nothing up. The services count what was claimed then as claimed today.
bool BringBackClaim(DailyRewardSaveData& save, TimeSpan dayOffset)
{
	const DateTime now = ZuvTimeUtil::OnlineTime();
	// Acts only when the next claim is not yet past although the reward already counts as ready.
	if (save.nextDailyRewardClaim < now || !save.IsDailyRewardReadyToClaim())
		return false;
	const int today = ZuvTimeUtil::GetTodaysDayCount(dayOffset, now);
	// The claim moves to the start of the next day: with no offset, at 20:00 it is set four hours
	// ahead. True tells the caller that the save has changed.
	save.nextDailyRewardClaim = now + ZuvTimeUtil::GetTimeTillNextDay(today, dayOffset, now);
	return true;
}

} // namespace

void MainMenu::OnCreate()
{
	Menu::OnCreate();
	// Remembered so that OnUpdate redraws only when the maintenance begins or ends.
	IsUnderMaintenance = SkuSettings::IsServerUnderMaintenance();
	buildInfo->SetText(fmt::format("v{}.{}", QMApplication::VersionText(), QMApplication::BuildNumber()));

	Listen(playBtn->onClick, &MainMenu::PlayClicked);
	Listen(playerProfileBtn->onClick, &MainMenu::ShowPlayerProfile);
	Listen(dailyRewardBtn->onClick, &MainMenu::DailyRewardClicked);
	Listen(dailyChallengeBtn->onClick, &MainMenu::DailyChallengeClicked);
	Listen(bossBattleBtn->onClick, &MainMenu::BossBattleClicked);
	Listen(endCampaignBtn->onClick, &MainMenu::PlayClicked);
	Listen(closeFarewellBtn->onClick, [this] {
		Audio::PlayClick();
		endOfCampaignPopup->SetActive(false);
	});

	// Without a player the rest is left out. OnOpen then returns before it raises HasOpened, which
	// keeps OnUpdate away from the null player.
	player = Game::Player();
	if (!player)
		return;
	Messaging<SkuSettings::OnSkuSettingsChanged>::Register({this, &MainMenu::OnSkuSettingsChanged});
	Listen(LocalizationManager::Instance().OnLanguageChanged, &MainMenu::OnLocsChanged);
	dailyRewardPopup->Init([this] { DailyRewardPipButton(); });
	leftButtons->Object().SetActive(player->Data().hasSeenTutorial);
	topBar->SetCurrency({AllData::Get().allCurrencyData.GetDuziviRudid()}, TopBar::MoveToStore::Yes);
	Audio::PlayMusic("MusicMainMenu");
	RunAsync(InitQuests(), TaskExceptionHandling::Throw);

	// What is complete now is no news at the end of the next match.
	RunAsync(User::PlayerFeatsManager::UpdateProgressedFeats(player->PlayerStatsManager->CachedServerStats()),
		TaskExceptionHandling::Throw);
}

Task<> MainMenu::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(std::move(openData));
	if (!player)
		co_return;
	// Set before the first update, or FollowTime would take the challenge for a new one and draw
	// everything twice.
	shownChallenge = DailyChallengeButton::GetChallengeId();
	// The button gets a Ref and not a bare pointer, so a call after the screen has gone yields an
	// empty task.
	lastGamePlayedBtn->SetButton([self = Ref(this)] { return self ? self->Close() : Task<>(); });
	RefreshState();
	RefreshSettings();
	DropLostEmotes(*player);
	// The flag lies in the MenuManager, so it outlasts this screen: the first opening finds it
	// false and refreshes the feats, later ones trust the cache.
	const bool isFirstOpen = !std::exchange(MenuManager::Instance()->HasOpenedMainMenu, true);
	leftButtons->UpdatePipsAsync(isFirstOpen ? Shortcuts::FeatsCache::Refresh : Shortcuts::FeatsCache::Trust);
	OptionsPanel::CanQuit = OptionsPanel::CanChangeLanguage = true;
	AnalyticsManager::CheckAndSendRetentionEvents();
	// Raised only after RefreshState and RefreshSettings, which set the values that OnUpdate
	// compares against.
	HasOpened = true;
	RunAsync(ShowMainMenuPopups(), TaskExceptionHandling::Throw);
	// Null when the screen was opened without data or with another kind of record.
	const auto* record = dynamic_cast<const MainMenuData*>(data.get());
	// The request is cleared as it is read, so coming back with the same record does not open the
	// emotes again. The avatar below is treated alike.
	if (record && std::exchange(record->assigningEmotes, false))
		playerProfilePopup->OpenEmotes();
	if (record && record->showAvatar) {
		playerProfilePopup->Show();
		playerProfilePopup->avatarSelectPopup->Show(std::exchange(record->showAvatar, nullptr));
	}
}

void MainMenu::OnClose()
{
	Menu::OnClose();
	HasOpened = false;
	OptionsPanel::CanChangeLanguage = false;
}

bool MainMenu::HasCustomEscKey()
{
	// Escape first goes to whatever PressEscapeButton finds to press; only if there is nothing
	// does it toggle the quit prompt. The key counts as handled either way.
	if (!PressEscapeButton())
		topBar->ToggleQuit();
	return true;
}

void MainMenu::OnUpdate()
{
	Menu::OnUpdate();
	if (!HasOpened || !Exists())
		return;
	if (const bool isNow = SkuSettings::IsServerUnderMaintenance(); isNow != IsUnderMaintenance) {
		IsUnderMaintenance = isNow;
		RefreshState();
	}
	FollowTime();

	// A clock that was ahead may be right again meanwhile.
	const TimeSpan sinceRefresh = ZuvTimeUtil::OnlineTime() - LastSkuRefresh;
	// Negative when the clock was set back: refreshed at 12:00 and now 10:00 gives minus two
	// hours. Without this case nothing would be refreshed until the clock had passed 12:00 again
	// by the whole interval.
	if (sinceRefresh < TimeSpan())
		RunAsync(RenewQuests());
	if (sinceRefresh < TimeSpan() || sinceRefresh > SkuSettings::Current().settings.skuRefreshFrequency)
		RefreshSettings();
}

// The screen may be left open for days.
void MainMenu::FollowTime()
{
	const int challenge = DailyChallengeButton::GetChallengeId();
	const bool isReady = player->Data().dailyRewardSaveData.IsDailyRewardReadyToClaim();
	// The exchange stands first so that it runs whatever the reward says. RefreshState brings
	// isRewardReady up to date, so one change causes one redraw and not one in each frame.
	if (std::exchange(shownChallenge, challenge) != challenge || isReady != isRewardReady)
		RefreshState();
	if (nextQuests && ZuvTimeUtil::OnlineTime() > *nextQuests) {
		// Cleared before the task starts, or each frame until its end would start another.
		// InitQuests sets the next time.
		nextQuests.reset();
		RunAsync(RenewQuests());
	}
}

void MainMenu::PlayClicked()
{
	Audio::PlayClick();
	// Until the second starter campaign is complete, Play leads to the tutorial instead of the
	// duels.
	const bool hasLearnt = player->Data().starterCampaign2SaveData.CampaignComplete();
	GoTo(MenuNames::GameModes, std::make_shared<GameModesMenuData>(hasLearnt ? GameType::FakeRankedDuel : GameType::Tutorial),
		Cover::Yes);
}

void MainMenu::ShowPlayerProfile()
{
	Audio::PlayClick();
	playerProfilePopup->Show();
}

void MainMenu::DailyRewardClicked()
{
	dailyRewardPopup->Show();
	PlayerSaveData& save = player->Data();
	// The index is saved plus one: seeing reward 3 stores 4. DailyRewardPipButton compares with
	// the same sum to put out the glow. A reward that is not ready does not count as seen.
	if (isRewardReady)
		save.seenDailyRewardIndex = save.dailyRewardSaveData.dailyRewardIndex + 1;
	player->SaveAndSync();
}

void MainMenu::DailyChallengeClicked()
{
	Audio::PlayClick();
	if (player->PlayerDailyChallengeManager->HasDailyChallengeToken())
		GoTo(MenuNames::GameModes, std::make_shared<GameModesMenuData>(GameType::DailyChallenge), Cover::Yes);
	else
		DailyChallengeButton::PlayDailyChallenge(DailyChallengeButton::GetChallengeId());
}

void MainMenu::BossBattleClicked()
{
	Audio::PlayClick();
	const auto event = SkuSettings::GetActiveEvent<BossBattleEvent>();
	// The event may have ended since the button was drawn. The button is then hidden instead of
	// opening an empty screen.
	if (!event)
		return bossBattleBtn->Object().SetActive(false);
	player->Data().unlockedGameModes.MarkUnlocked(GameType::BossBattle);
	player->SaveAndSync();
	GoTo(MenuNames::BossBattle, std::make_shared<BossBattleMenuData>(event), Cover::Yes);
}

void MainMenu::OnLocsChanged()
{
	RunAsync(InitQuests());
	inbox->Refresh();
}

void MainMenu::RefreshSettings()
{
	// Stamped before the request and not after it, so that OnUpdate does not send another in each
	// frame while this one runs.
	LastSkuRefresh = ZuvTimeUtil::OnlineTime();
	RunAsync(SkuSettings::Refresh());
}

void MainMenu::RefreshState()
{
	leftButtons->RefreshState();
	lastGamePlayedBtn->Refresh();
	// This may run before the quests have arrived; hasQuests keeps the empty rows hidden until
	// then.
	questsContainer->SetActive(hasQuests && AreQuestsOpen());
	UpdateDailyChallengePipGlow();
	DailyRewardPipButton();
	RunAsync(BossPipButton(), TaskExceptionHandling::Throw);
}

void MainMenu::DailyRewardPipButton()
{
	const auto& settings = SkuSettings::Current().DailyRewards;
	dailyRewardBtn->Object().SetActive(!IsUnderMaintenance && settings && settings->IsEnabled);

	PlayerSaveData& save = player->Data();
	// Has to come before the readiness is read below, so that the tick and the glow show the
	// corrected claim.
	if (settings && BringBackClaim(save.dailyRewardSaveData, settings->DailyUtcOffset))
		player->Save();
	// Also kept in the member, for FollowTime to compare with and for DailyRewardClicked.
	const bool ready = isRewardReady = save.dailyRewardSaveData.IsDailyRewardReadyToClaim();
	dailyRewardWarning->SetActive(ready);
	dailyRewardTick->SetActive(!ready);
	dailyRewardGlow->SetActive(ready && save.seenDailyRewardIndex != save.dailyRewardSaveData.dailyRewardIndex + 1);
}

void MainMenu::UpdateDailyChallengePipGlow()
{
	dailyChallengeBtn->Object().SetActive(!IsUnderMaintenance && player->CanPlayDailyChallenge());
	const int challengeId = DailyChallengeButton::GetChallengeId();
	dailyChallengeGlow->SetActive(SkuSettings::Current().DailyChallenge.isActive &&
		!player->PlayerDailyChallengeManager->HasSeenDailyChallenge(challengeId));
	dailyChallengeTick->SetActive(player->PlayerDailyChallengeManager->HasCompletedDailyChallenge(challengeId));
}

Task<> MainMenu::BossPipButton()
{
	using namespace BossBattleLeaderboardHandler;
	// Hidden first and shown only by the last line, so every early return leaves the button
	// hidden.
	bossBattleBtn->Object().SetActive(false);
	const auto event = SkuSettings::GetActiveEvent<BossBattleEvent>();
	if (!event || IsUnderMaintenance || !player->CanPlayBossBattle())
		co_return;

	const BossBattleLeaderboardRank today =
		co_await LoadRank(player->ID(), GetDailyLeaderboardId(event->id, event->GetDailyId()));
	if (!Exists())
		co_return;
	const int64_t globalScore = co_await LoadCombinedScore(GetGlobalLeaderboardId(event->id));
	// Maintenance may have begun during the two loads. Without this second check the button would
	// come back in spite of it.
	if (!Exists() || IsUnderMaintenance)
		co_return;
	// In spite of its name, the saved value is compared with a day count, so the glow can return
	// each day of the same event.
	bossBattleGlow->SetActive(player->Data().seenBossBattleId != ZuvTimeUtil::GetTodaysDayCount());
	bossBattleTick->SetActive(today.score > 0);
	const BossBattleEvent::Stage stage = event->FindStageSettingsFromGlobalScore(globalScore);
	// With three portraits, index 3 is out of range and the icon stays as it was. A negative index
	// becomes huge as size_t and fails the same test.
	if (const BossArtData* art = BossArtOf(stage); art && size_t(stage.index) < art->stagePortrait.size())
		ResourceLoader::LoadSpriteFromSpriteReference(art->stagePortrait[stage.index], bossBattleIcon.Get());
	bossBattleBtn->Object().SetActive(true);
}

Task<> MainMenu::InitQuests()
{
	// Comes before the quests are fetched, so that the rows show the progress made since the last
	// visit.
	player->QuestsManager->UpdateQuestProgress();
	const auto quests = co_await player->QuestsManager->GetQuests();
	if (!quests || !Exists())
		co_return;
	hasQuests = true;
	questsContainer->SetActive(AreQuestsOpen());
	InitQuestDetails(*quests, Orvel::QuestPeriod::Daily, dailyQuests);
	InitQuestDetails(*quests, Orvel::QuestPeriod::Weekly, weeklyQuests);

	// While the services cannot be reached, the quests known are those of a period that is over.
	const DateTime end =
		std::min(EndOfPeriod(*quests, Orvel::QuestPeriod::Daily), EndOfPeriod(*quests, Orvel::QuestPeriod::Weekly));
	// The earlier end counts: with the daily quests over tonight and the weekly ones in three
	// days, it is tonight. An end already past is not stored, or FollowTime would start one
	// renewal after another.
	if (end > ZuvTimeUtil::OnlineTime())
		nextQuests = end;
}

Task<> MainMenu::RenewQuests()
{
	// The cache is renewed first, because both the pips and InitQuests are drawn after it.
	co_await player->QuestsManager->TryRefreshCache();
	if (!Exists())
		co_return;
	leftButtons->UpdatePipsAsync(Shortcuts::FeatsCache::Trust);
	co_await InitQuests();
}

REGISTER_KINDS(MainMenu);
