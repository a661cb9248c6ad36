/*
 * Takes the player from the result of a match through its earnings to the next menu. OnOpen shows
 * the outcome and, if the match can earn, starts ShowEarnings, which refreshes the wallets, buys
 * levels and plays the two bars in turn. Quests and feats load beside it and queue their pages in
 * pagesLeft when they are ready. These tasks meet in a few flags, and ShowButtons derives the
 * buttons from them, so it has to be called after a flag or the queue changes. After a wait the
 * screen may be gone, hence the repeated Exists tests.
 */
#include "menus/end_of_match/end_game_rewards.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/saturate.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "common/text/unicode.h"
#include "data/all_data.h"
#include "engine/graphics/screen.h"
#include "menus/common/feat_select_button.h"
#include "menus/common/retry.h"
#include "menus/common/tracked_quest.h"
#include "menus/profile/options_panel.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

#include <ranges>

using TaskExtensions::RunAsync;

namespace {

constexpr int kMostQuests = 6;

// The hero has the stage first.
constexpr TimeSpan kPauseBeforeBars = 2s;
constexpr TimeSpan kPauseAfterBars = 100ms;

// No button shows meanwhile, so that a double click turns one page.
constexpr TimeSpan kPageTurnTime = 350ms;
constexpr TimeSpan kLongestWait = 3s;

// The first list is taken as a copy, so appending to it leaves the panel's own rewards as they
// are.
Vessa::Wallets Merged(EndGameLevelling::RewardList first, const EndGameLevelling::RewardList& second)
{
	first.insert(first.end(), second.begin(), second.end());
	return User::PlayerXPManager::GetMergedRewards(first);
}

const char* TitleWithoutVictory(const MatchResult& result)
{
	if (result.gameInfo.GameType == GameType::BossBattle)
		return "GameOver";
	return result.draw ? "MatchDrawn" : "Defeat";
}

bool DeservesTip(const ZuvPlayer& player)
{
	const PlayerSettings& settings = SkuSettings::Current().settings;
	// With a count of 3 the tip comes after 3, 6 and 9 losses, but not after 0. The test of the
	// count also keeps the remainder from dividing by zero.
	const int64_t losses = player.PlayerStatsManager->GetCachedStat(StatType::LossStreak);
	return settings.showLossStreakTooltip && settings.lossStreakTooltipCount > 0 && losses > 0 &&
		losses % settings.lossStreakTooltipCount == 0;
}

void LogFailedLevel(HeroId hero, const std::string& failure)
{
	const std::string line = fmt::format("Failed leveling up {}: {}", hero == HeroId::None ? "player" : ToString(hero), failure);
	QMDebug::LogError(line);
	if (hero == HeroId::None && QMApplication::Current().IsDebug)
		Clipboard::Set(line);
}

} // namespace

void EndGameRewards::OnCreate()
{
	Menu::OnCreate();
	Audio::PlayMusic("MusicMainMenu");
	Listen(nextBtn->onClick, &EndGameRewards::NextClicked);
	Listen(confirmBtn->onClick, &EndGameRewards::ConfirmClicked);
	Listen(skipBtn->onClick, [this] {
		Audio::PlayClick();
		SkipClicked();
	});
}

Task<> EndGameRewards::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	OptionsPanel::CanQuit = true;
	result = std::dynamic_pointer_cast<const EndGameMenuData>(openData);
	if (!result)
		throw std::logic_error("Menu data must be of EndGameMenuData type!");
	player = Game::PlayerWithWallets();
	if (!player)
		co_return;

	const GameInfo& game = result->gameInfo;
	victoryObject->SetActive(result->win);
	defeatObject->SetActive(!result->win);
	defeatTitle->SetText(LocalizationManager::Instance().GetText(TitleWithoutVictory(*result)));
	RunAsync(heroContainer->LoadHero(*result));

	const bool earns = result->wasHosted && GameTypeExtensions::CanEarnStatsAndXp(game.GameType);
	playerLevelling->Init(HeroId::None);
	heroLevelling->Init(result->activeHero);
	shownPage = xpPage;
	ShowWhetherItEarns(earns);
	if (earns)
		RunAsync(ShowEarnings(), TaskExceptionHandling::Throw);

	if (game.CampaignId == CampaignId::TutorialCampaign)
		AnalyticsManager::FirstTimeUserExperience(Unicode::ToLower(ToString(game.CampaignStepId)) + "_completed");
}

void EndGameRewards::OnClose()
{
	Menu::OnClose();
	AnalyticsManager::Context().match_id.clear();
}

bool EndGameRewards::HasCustomEscKey()
{
	confirmBtn->Click();
	return true;
}

// Experience.

void EndGameRewards::ShowWhetherItEarns(bool earns)
{
	panelAnimator->SetBool("XP", earns);
	playerLevelling->ShowXpArea(earns);
	heroLevelling->ShowXpArea(earns);
	// Without earnings the way out shows at once; otherwise the page becomes ready at the end of
	// ShowEarnings.
	isPageReady = !earns;
	ShowButtons();
}

// The services count no victory over an opponent who left before the match began, for example, and only so many matches a day
// between the same two players. Of lessons they count none.
bool EndGameRewards::HasCounted() const
{
	return result->gameInfo.IsTutorial() || player->PlayerStatsManager->GetFinishedMatches() != result->previousMatches;
}

Task<> EndGameRewards::ShowEarnings()
{
	// Puts both bars back to the scores from before the match, ahead of the refresh that brings
	// the new ones. A score too large for an int is cut to its limit.
	playerLevelling->SetPrevious(Saturate<int>(result->previousPlayerXp), playerLevelling->GetLevel());
	heroLevelling->SetPrevious(Saturate<int>(result->previousHeroXp), heroLevelling->GetLevel());

	// The match screen has asked for the wallets too, but its reply may be late or lost.
	const bool isKnown = co_await RequestUntilGivenUp(this, [this] {
		return WaitForServices(WhenAll({player->PlayerXPManager->Refresh(), player->PlayerStatsManager->RefreshAllStats()}));
	});
	if (!Exists())
		co_return;
	// If the counts could not be fetched, the match is taken to have counted.
	const bool hasCounted = !isKnown || HasCounted();
	// This comparison must come before any level is bought, since buying spends the same
	// experience.
	if (!hasCounted && player->PlayerXPManager->GetPlayerXp() == result->previousPlayerXp) {
		ShowWhetherItEarns(false);
		co_return;
	}
	const bool isLessonLost = !result->win && result->gameInfo.IsTutorial();
	metOftenTip->SetActive(!hasCounted);
	lessonTip->SetActive(
		isLessonLost && !player->HasClaimedAdventureReward(result->gameInfo.CampaignId, result->gameInfo.CampaignStepId));
	lossStreakTip->SetActive(!result->win && !result->draw && !isLessonLost && hasCounted && DeservesTip(*player));
	RunAsync(InitQuests());
	RunAsync(InitFeats());

	co_await TryLevelUp(*playerLevelling, HeroId::None);
	if (!Exists())
		co_return;
	// Asked before either bar runs, because a bar's run brings it level with the wallet and
	// HasChanged would then be false. With nothing to animate, no skip button is offered.
	canSkip = playerLevelling->HasChanged() || heroLevelling->HasChanged();
	ShowButtons();
	// Held and not awaited here, so that the hero's levels can be bought while the player's bar
	// plays. The hero's bar then follows without a pause of its own.
	const Task<> playerBar = playerLevelling->StartLevelling(kPauseBeforeBars);
	co_await TryLevelUp(*heroLevelling, result->activeHero);
	co_await playerBar;
	if (!Exists())
		co_return;
	co_await heroLevelling->StartLevelling({});
	co_await Delay(kPauseAfterBars);
	if (!Exists())
		co_return;

	canSkip = false;
	isPageReady = true;
	ShowButtons();
	// The popup comes after the buttons and its failure is only logged, so it cannot keep the page
	// from becoming ready.
	co_await TaskExtensions::Await(ShowLevelRewards(), TaskExceptionHandling::LogError);
}

// A failed purchase is reported but not passed on, so the other panel still gets its turn and the
// bars run to whatever the wallet holds.
Task<> EndGameRewards::TryLevelUp(EndGameLevelling& panel, HeroId hero)
{
	try {
		co_await WaitForServices(panel.BuyLevels());
	} catch (const std::exception&) {
		LogFailedLevel(hero, FullTextOf(std::current_exception()));
		if (Exists())
			RunAsync(MenuPopups::ShowInternetErrorPopup(std::current_exception()));
	}
}

// A request of 2 s changes nothing on screen; one of 5 s shows the spinner from second 3 to 5.
// WhenAny waits for the end without raising the failure, so the stall is cleared first and Result
// then hands the failure to the caller.
Task<> EndGameRewards::WaitForServices(Task<> request)
{
	const auto stall = [this](bool stalled) {
		isStalled = stalled;
		if (Exists())
			ShowButtons();
	};
	co_await WhenAny({request, Delay(kLongestWait)});
	stall(!request.IsDone());
	co_await WhenAny({request});
	stall(false);
	request.Result();
}

Task<> EndGameRewards::ShowLevelRewards()
{
	const bool hasPlayerGrown = !playerLevelling->rewards.empty();
	const bool hasHeroGrown = !heroLevelling->rewards.empty();
	if (!hasPlayerGrown && !hasHeroGrown)
		return {};
	const char* title = !hasHeroGrown ? "LevelUp" : hasPlayerGrown ? "LevelUp.Both" : "LevelUp.Hero";
	return MenuPopups::ShowRewardsPanel(Merged(playerLevelling->rewards, heroLevelling->rewards),
		Merged(playerLevelling->sharedRewards, heroLevelling->sharedRewards), {.title = title});
}

// The other pages. Each may come at any time, also after the way out has been offered.

Task<> EndGameRewards::InitQuests()
{
	const auto quests = co_await player->QuestsManager->GetQuests();
	if (!Exists() || !quests)
		co_return;
	const std::vector<User::ProgressedQuest> progressed = player->QuestsManager->UpdateQuestProgress();
	if (progressed.empty())
		co_return;

	for (const User::ProgressedQuest& entry : progressed | std::views::take(kMostQuests)) {
		TrackedQuest& row = questContainer->Add<TrackedQuest>();
		// Keeps its own copies of quests and the quest, since it is called long after this
		// coroutine has ended. Only the row is held by reference, and that belongs to
		// questContainer.
		const auto show = [&row, quests, quest = entry.quest](std::optional<int> from) {
			row.Init(*quests, quest.ActiveQuest, quest.Period(), {.previousValue = from});
		};
		row.tooltip = tooltip;
		// The row counts up when its page is switched on, not while it is still hidden.
		row.onEnabled = [show, from = entry.previousScore] { show(from); };
		// Without an earlier score Init goes straight to the present one and overtakes a count
		// that is still running.
		finishQuests.push_back([show] { show(std::nullopt); });
	}
	// Quests go to the front and feats to the back, so while both are waiting the quests come
	// first, whichever was loaded sooner. If the way out was already showing, ShowButtons replaces
	// it with the next button.
	pagesLeft.push_front(questsPage);
	ShowButtons();
}

Task<> EndGameRewards::InitFeats()
{
	const Orvel::Wallet stats = player->PlayerStatsManager->CachedServerStats();
	const auto completed = co_await User::PlayerFeatsManager::UpdateProgressedFeats(stats);
	if (!Exists() || !completed)
		co_return;
	player->Save();

	for (const auto& [id, previousScore] : *completed) {
		const auto progress = SkuSettings::Current().AchievementsSettings->TryGetAchievementProgress(id, &stats);
		if (!progress)
			continue;
		const FeatData* feat = AllData::Get().allFeatData.GetDataWithName(id);
		if (!feat) {
			QMDebug::LogError("No Data found for feat ID in SKU settings: " + id);
			continue;
		}
		FeatSelectButton& row = featContainer->Add<FeatSelectButton>();
		row.tooltip = tooltip;
		row.Init(id, *feat->artData, *progress, FeatSelectButton::Claimed::No);
		Ref<AnimatingFillBar>(row.Object().GetComponent<AnimatingFillBar>())
			->Init(previousScore, progress->CurrentScore, progress->RequiredScore);
	}
	// Feats without progress or data were passed over above; if none is left, no empty page is
	// queued.
	if (featContainer->Rows().empty())
		co_return;
	pagesLeft.push_back(featsPage);
	ShowButtons();
}

// The buttons.

void EndGameRewards::ShowButtons()
{
	// A ready page offers next while pages are left, and confirm otherwise, never both. A page
	// that is not ready offers confirm only during a stall, so that a slow service does not hold
	// the player here.
	nextBtn->Object().SetActive(isPageReady && !pagesLeft.empty());
	confirmBtn->Object().SetActive(isPageReady ? pagesLeft.empty() : isStalled);
	skipBtn->Object().SetActive(canSkip && !hasSkipped && !isStalled);
	spinner->SetActive(isStalled);
}

Task<> EndGameRewards::NextClicked()
{
	Audio::PlayClick();
	tooltip->Hide();
	shownPage->SetActive(false);
	// There is a page to take, because the next button shows only while pagesLeft has entries.
	shownPage = pagesLeft.front();
	pagesLeft.pop_front();
	shownPage->SetActive(true);
	panelAnimator->SetTrigger("Press");

	isPageReady = false;
	ShowButtons();
	co_await Delay(kPageTurnTime);
	isPageReady = true;
	if (Exists())
		ShowButtons();
}

void EndGameRewards::SkipClicked()
{
	if (shownPage == questsPage) {
		// The list is emptied as it is taken, so a second click does not set the quests again.
		for (const auto& finish : std::exchange(finishQuests, {}))
			finish();
	} else if (shownPage == featsPage) {
		for (AnimatingFillBar* bar : featsPage->FindAllBelow<AnimatingFillBar>())
			bar->Finish();
	} else {
		// OnClick comes here without asking canSkip, so a click made before the skip button
		// appears also cuts the bars short.
		hasSkipped = true;
		playerLevelling->Skip();
		heroLevelling->Skip();
		ShowButtons();
	}
}

// Leaving switches the whole screen off, and on again if the next one cannot be opened.
void EndGameRewards::ConfirmClicked()
{
	Audio::PlayClick();
	ExitToAppropriateMenu(result.get());
}

REGISTER_KINDS(EndGameRewards);
