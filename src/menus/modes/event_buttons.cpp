/*
 * Draws the posters of the ranked season and the boss event from the events in the settings. Each
 * UpdateUI looks for a running event and the next one, and puts the poster into one of three
 * phases: running, upcoming or coming soon. The first two store when to look again, and OnUpdate
 * calls UpdateUI once that moment has passed, so a poster left open moves on by itself. A click
 * asks the settings again instead of relying on what was drawn.
 */
#include "menus/modes/event_buttons.h"

#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/medals.h"
#include "menus/common/boss_art.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "settings/document/sku_settings.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/zuv_player.h"

using ZuvTimeUtil::TimerDisplayType;

namespace {

// An end is counted down to from this long before it, and with a warning on the last day.
constexpr TimeSpan kCountdownTime = std::chrono::days(10);
constexpr TimeSpan kWarningTime = std::chrono::days(1);

// Beyond these, a countdown gives only the days.
constexpr int kDaysWithTime = 7;

const LocalizationManager& Texts()
{
	return LocalizationManager::Instance();
}

bool IsMultiplayerOn()
{
	return !SkuSettings::Current().serverSettings.disableMultiplayer;
}

void ShowOrHide(const SpriteReference& picture, Image& image)
{
	image.Object().SetActive(picture.RuntimeKeyIsValid());
	ResourceLoader::LoadSpriteFromSpriteReference(picture, &image);
}

// That of the highest tier which has an end. Null for a season with fewer than two tiers.
const MedalData* TopMedalOf(const RankedSeasonEvent& season)
{
	const RankedSeasonEvent::Tiers* tiers = season.GetTiersSettings();
	if (!tiers || tiers->size() < 2)
		return nullptr;
	// Steps back two from the end, to the last tier but one: with tiers 1 to 5 this gives 4. With
	// fewer than two it would step before the beginning, hence the test above.
	const int tier = std::prev(tiers->end(), 2)->first;
	return AllMedalData::GetMedalWithName(MedalKeys::GetRankedSeasonMedalString(season.metadata.SeasonNumber(), tier));
}

} // namespace

void EventGameModeButton::OnUpdate()
{
	ShowTimeLeft();
	if (refreshTime && ZuvTimeUtil::OnlineTime() > *refreshTime) {
		// Cleared before the refresh starts, so one passed moment starts one UpdateUI, and that
		// sets the next moment if there is one.
		refreshTime.reset();
		TaskExtensions::RunAsync(UpdateUI());
	}
}

void EventGameModeButton::ShowRunning(const BaseServerEvent& event, TimeSpan graceTime)
{
	// Must come first, because ShowPhase clears both times that are set below.
	ShowPhase(Phase::Running);
	refreshTime = event.endDate;
	// The shown end lies before the real one by the grace time. With an end at 12:00 and 30
	// minutes of grace the countdown runs out at 11:30, the text then says that the event has
	// ended, and after 12:00 the poster refreshes.
	shownEnd = *refreshTime - graceTime;
	countdownTimer->Start(*shownEnd, [](TimeSpan left) {
		return left > TimeSpan{} ? GetDisplayTimeRemaining(left, kDaysWithTime, TimerDisplayType::Ends)
								 : Texts().GetText("EventEnded");
	});
	ShowTimeLeft();
}

void EventGameModeButton::ShowUpcoming(const BaseServerEvent& event)
{
	// shownEnd stays empty here, so ShowTimeLeft leaves the countdown to the start alone.
	ShowPhase(Phase::Upcoming);
	refreshTime = event.startDate;
	countdownTimer->Start(
		*refreshTime, [](TimeSpan left) { return GetDisplayTimeRemaining(left, kDaysWithTime, TimerDisplayType::Starts); });
}

void EventGameModeButton::ShowComingSoon()
{
	ShowPhase(Phase::ComingSoon);
}

void EventGameModeButton::ShowBanner(const std::string& text)
{
	// The tabs keep each copy from the one before it.
	scrollingBanner->SetText("\t\t\t" + text);
}

void EventGameModeButton::ShowPhase(Phase phase)
{
	shownEnd.reset();
	refreshTime.reset();
	availableObject->SetActive(phase == Phase::Running);
	lockedObject->SetActive(phase != Phase::Running);
	comingSoonObject->SetActive(phase == Phase::ComingSoon);
	countdownObject->SetActive(phase == Phase::Upcoming);
	countdownWarning->SetActive(false);
}

void EventGameModeButton::ShowTimeLeft()
{
	if (!shownEnd)
		return;
	// With 12 days left the available object is on; at exactly 10 days the countdown replaces it,
	// and below 1 day the warning joins. Past the shown end the difference is negative, so both
	// stay until the refresh.
	const TimeSpan left = *shownEnd - ZuvTimeUtil::OnlineTime();
	countdownObject->SetActive(left <= kCountdownTime);
	countdownWarning->SetActive(left < kWarningTime);
	availableObject->SetActive(left > kCountdownTime);
}

// The ranked season.

Task<> RankedGameModeButton::UpdateUI()
{
	// With multiplayer off both are null, so the poster falls through to the banner that follows
	// the season which ended last, or to the general one.
	const auto active = IsMultiplayerOn() ? SkuSettings::GetActiveEvent<RankedSeasonEvent>() : nullptr;
	const auto next = IsMultiplayerOn() ? SkuSettings::GetNextEvent<RankedSeasonEvent>() : nullptr;
	UpdateLock(active != nullptr);
	if (active) {
		ShowRunning(*active, active->metadata.endGraceTime);
		ShowBanner(Texts().Format("CurrentSeasonBanner", active->metadata.seasonNumber));
	} else if (next) {
		ShowUpcoming(*next);
		ShowBanner(Texts().Format("UpcomingSeasonBanner", next->metadata.seasonNumber));
	} else {
		const auto ended = SkuSettings::GetLatestEndedEvent<RankedSeasonEvent>();
		ShowComingSoon();
		ShowBanner(ended ? Texts().Format("NextSeasonBanner", ended->metadata.seasonNumber) : Texts().GetText("SeasonEnded"));
	}
	ShowSeason(active ? active.get() : next.get());
	co_return;
}

void RankedGameModeButton::ShowSeason(const RankedSeasonEvent* season)
{
	// With neither a running nor a coming season this takes the art of season 1 and no medal.
	const int number = season ? season->metadata.SeasonNumber() : 1;
	const RankedSeasonArtData* art = AllData::Get().allRankedSeasonArtData.GetRankedSeasonArtDataWithName(number);
	const MedalData* medal = season ? TopMedalOf(*season) : nullptr;
	ShowOrHide(art ? art->seasonButton : SpriteReference(), *seasonBackground);
	ShowOrHide(medal ? medal->medalIcon : SpriteReference(), *seasonBannerIcon);
}

void RankedGameModeButton::SeenNotifications()
{
	if (const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>()) {
		player->Data().seenRankedSeason = season->id;
		player->Save();
	}
}

int RankedGameModeButton::RequiredLevel() const
{
	return SkuSettings::Current().settings.rankedLevelRequirement;
}

void RankedGameModeButton::Clicked()
{
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	if (!season || !IsMultiplayerOn())
		return;
	SetGameType(GameType::RankedSeason);
	GoTo(MenuNames::Ranked, std::make_shared<RankedMenuData>(season));
}

// The boss event.

Task<> BossBattleGameModeButton::UpdateUI()
{
	const auto active = IsMultiplayerOn() ? SkuSettings::GetActiveEvent<BossBattleEvent>() : nullptr;
	const auto next = IsMultiplayerOn() ? SkuSettings::GetNextEvent<BossBattleEvent>() : nullptr;
	const bool hasLevel = UpdateLock(active != nullptr);
	// Only a player with the level gets to see the boss; otherwise even a running event leads on
	// to the next one or to coming soon.
	if (active && hasLevel) {
		ShowRunning(*active, active->metadata.endGraceTime);
		co_await ShowBoss(active);
		co_return;
	}

	bossBG->Object().SetActive(false);
	bossShadow->SetActive(true);
	currentBossStage->SetActive(false);
	if (next) {
		ShowUpcoming(*next);
		ShowBanner(Texts().GetText("UpcomingBossBattleBanner"));
	} else {
		ShowComingSoon();
		ShowBanner(
			Texts().GetText(SkuSettings::GetLatestEndedEvent<BossBattleEvent>() ? "NextBossBattleBanner" : "BossBattleEnded"));
	}
}

// All players together drive the boss through its stages, so their score decides which one is shown.
Task<> BossBattleGameModeButton::ShowBoss(std::shared_ptr<const BossBattleEvent> event)
{
	using namespace BossBattleLeaderboardHandler;
	// The event is held through a shared pointer taken by value, because loading the score takes a
	// wait. By its end the button may be gone or the event over, so both are asked before anything
	// is drawn.
	const int64_t globalScore = co_await LoadCombinedScore(GetGlobalLeaderboardId(event->id));
	if (!Exists() || !event->IsActive())
		co_return;
	const BossBattleEvent::Stage stage = event->FindStageSettingsFromGlobalScore(globalScore);
	const BossArtData* art = BossArtOf(stage);
	currentBossStage->SetActive(art != nullptr);
	if (!art)
		co_return;

	// Counts from 0, hence the + 1 in the text: index 0 is shown as stage 1. An index past the
	// list of icons gets an empty reference instead of a read beyond its end.
	bossStage = stage.index;
	currentBossStageText->SetText(Texts().Format("StageX", bossStage + 1));
	ShowOrHide(bossStage < std::ssize(art->stageIcon) ? art->stageIcon[bossStage] : SpriteReference(), *currentBossStageIcon);
	ShowOrHide(art->bossButtonIcon, *bossBG);
	bossShadow->SetActive(!bossBG->Object().IsActive());
	ShowBanner(Texts().Format("CurrentBossBattleBanner", Texts().GetText(art->heroName)));
	// Comes after bossStage is set, since SeenNotifications saves that stage.
	if (IsRunning())
		SeenNotifications();
}

void BossBattleGameModeButton::SeenNotifications()
{
	if (const auto event = SkuSettings::GetActiveEvent<BossBattleEvent>()) {
		BossBattleSaveData& save = player->Data().bossBattleSaveData;
		save.seenBossEventId = event->id;
		save.seenbossStage = bossStage;
		player->Save();
	}
}

int BossBattleGameModeButton::RequiredLevel() const
{
	return SkuSettings::Current().settings.bossBattleLevelRequirement;
}

void BossBattleGameModeButton::Clicked()
{
	// Also while multiplayer is off: the event's screen has the standings and the rewards.
	if (const auto event = SkuSettings::GetActiveEvent<BossBattleEvent>()) {
		SetGameType(GameType::BossBattle);
		GoTo(MenuNames::BossBattle, std::make_shared<BossBattleMenuData>(event), Cover::Yes);
	}
}

REGISTER_KINDS(RankedGameModeButton, BossBattleGameModeButton);
