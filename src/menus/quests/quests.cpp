/*
 * Loads the daily and weekly quests, shows them in two tabs and sends the player's claims and
 * replacements. All three go through Ask, which logs a failure and offers another try. After a
 * success the board is redrawn from what the quests manager holds; a refused or lost claim or
 * replacement ends in CatchUp, which refreshes the manager first. activeQuests is the board last
 * loaded, and stays empty until a load succeeds.
 */
#include "menus/quests/quests.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/common/retry.h"
#include "menus/rewards/goal_rewards.h"
#include "settings/game_time.h"
#include "user/game.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

using namespace Orvel;
using TaskExtensions::RunAsync;

// Whole days pick the text: 30 hours give 1 and the singular line, 49 hours give 2 and the plural,
// and 5 hours show the time alone. Zero or less means that new quests are there.
std::string Quests::GetLocalizedTimer(TimeSpan timeRemaining)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	if (timeRemaining <= TimeSpan{})
		return texts.GetText("NewQuestsAvailable");
	const int64_t days = timeRemaining / 24h;
	const std::string time = ZuvTimeUtil::FormatTimeHHMMSS(timeRemaining);
	if (days < 1)
		return texts.Format("NewQuestsIn", time);
	return texts.Format(days == 1 ? "NewQuestsInDay" : "NewQuestsInDays", days, time);
}

void Quests::OnCreate()
{
	Menu::OnCreate();
	for (const QuestPeriod period : {QuestPeriod::Daily, QuestPeriod::Weekly}) {
		Listen(tabs[size_t(period)].toggle->onValueChanged, [this, period](bool isOn) {
			if (!isOn)
				return;
			Audio::PlaySelect();
			ShowTab(period);
		});
	}

	// What could not be replaced until now can be.
	Listen(newQuestTimerTxt->onEnded, &Quests::ShowQuests);
}

Task<> Quests::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	player = Game::PlayerWithWallets();
	if (!player)
		co_return;
	topBar->SetCurrency({AllData::Get().allCurrencyData.GetDuziviRudid()}, TopBar::MoveToStore::Yes);
	ShowTab(shownPeriod);
	RunAsync(TrySetAllQuests(), TaskExceptionHandling::Throw);
}

void Quests::ShowTab(QuestPeriod period)
{
	shownPeriod = period;
	for (size_t index = 0; index < tabs.size(); ++index)
		tabs[index].group->SetActive(index == size_t(period));
	// Opening a tab counts as having seen it, so its count goes. ShowQuests likewise passes 0 for
	// the shown tab.
	tabs[size_t(period)].pip->Hide();
	tooltip->Hide();
	if (activeQuests)
		newQuestTimerTxt->Start(EndOfPeriod(*activeQuests, period), GetLocalizedTimer);
}

// Loading.

Task<> Quests::TrySetAllQuests()
{
	const BusyFlag::Scope scope = loadingThrobber->Begin();
	co_await Ask("Failed loading quests! ", [this] { return SetAllQuests(Refresh::Yes); });
	// A failed refresh leaves an earlier board in place, so the note appears only when there is
	// none at all.
	if (Exists())
		emptyNote->SetActive(!activeQuests);
}

Task<> Quests::SetAllQuests(Refresh refresh)
{
	// Skipped after a claim or a replacement, where the manager's own state is enough to redraw
	// from.
	if (refresh == Refresh::Yes)
		co_await WhenAll({player->QuestsManager->RefreshCache(), player->PlayerStatsManager->Refresh()});
	const auto quests = co_await player->QuestsManager->GetQuests();
	if (!Exists() || !quests)
		co_return;
	activeQuests = quests;
	ShowQuests();
	newQuestTimerTxt->Start(EndOfPeriod(*activeQuests, shownPeriod), GetLocalizedTimer);
}

// Also runs when the countdown ends, and reads activeQuests unchecked. That holds because the
// countdown is started only with a board in place.
void Quests::ShowQuests()
{
	for (const QuestPeriod period : {QuestPeriod::Daily, QuestPeriod::Weekly}) {
		const std::vector<ActiveQuest>& quests =
			period == QuestPeriod::Daily ? activeQuests->DailyQuests : activeQuests->WeeklyQuests;
		const GoalTab& tab = tabs[size_t(period)];
		// Rows are reused and not removed: with 4 rows and 3 quests, the fourth is hidden below.
		while (tab.container->Rows().size() < quests.size()) {
			auto& row = tab.container->Add<QuestButton>();
			row.tooltip = tooltip;
			row.Init([this](QuestButton& clicked) { RunAsync(ClaimQuest(&clicked), TaskExceptionHandling::Throw); },
				[this](QuestButton& clicked) { RunAsync(RerollQuest(&clicked), TaskExceptionHandling::Throw); });
		}

		int waiting = 0;
		for (size_t index = 0; index < tab.container->Rows().size(); ++index) {
			SceneObject& row = *tab.container->Rows()[index];
			row.SetActive(index < quests.size());
			if (index < quests.size())
				waiting += row.GetComponent<QuestButton>()->UpdateQuest(*activeQuests, quests[index], period);
		}
		tab.pip->ShowCount(period == shownPeriod ? 0 : waiting);
	}
}

Task<bool> Quests::Ask(const char* failureLine, std::function<Task<>()> request)
{
	// The captured references lead into this coroutine's frame, which lives until the retries end.
	const std::function<Task<>()> attempt = [&]() -> Task<> {
		try {
			co_await request();
		} catch (const std::exception&) {
			if (Exists())
				QMDebug::LogError(failureLine + FullTextOf(std::current_exception()));
			// Passed on, as RequestUntilGivenUp has to see the failure to offer another try.
			throw;
		}
	};
	co_return co_await RequestUntilGivenUp(this, attempt);
}

// Claiming and replacing. The player's own managers take a reply also when the screen has been left.

Task<> Quests::ClaimQuest(Ref<QuestButton> row)
{
	const BusyFlag::Scope scope = loadingThrobber->Begin();
	if (!scope)
		co_return;
	Audio::PlayClick();
	// Copied before the wait, since the row may show another quest by the time of the reply.
	const std::string id = row->QuestId().value();
	// Stays empty when the player gives up, which is then treated like a refusal.
	std::optional<ClaimQuestsResponse> reply;
	co_await Ask("Failed claiming quest! ", [&]() -> Task<> { reply = co_await player->QuestsManager->ClaimQuest(id); });
	if (!reply || !reply->Success())
		co_return RunAsync(CatchUp());
	if (!Exists())
		co_return;
	ShowGoalRewards(id, *reply);
	AnalyticsManager::CompleteQuest(id);
	co_await SetAllQuests(Refresh::No);
}

Task<> Quests::RerollQuest(Ref<QuestButton> row)
{
	const BusyFlag::Scope scope = loadingThrobber->Begin();
	if (!scope)
		co_return;
	Audio::PlayClick();
	const std::string id = row->QuestId().value();
	RerollQuestResponse reply;
	co_await Ask(
		"Failed @ RerollQuest.RerollQuest! ", [&]() -> Task<> { reply = co_await player->QuestsManager->RerollQuest(id); });
	if (!reply.Success())
		co_return RunAsync(CatchUp());
	co_await SetAllQuests(Refresh::No);
	// The row may have gone with the screen during the waits. Its id is read after the redraw, so
	// it is that of the quest shown by then.
	if (row)
		AnalyticsManager::RerollQuest(row->QuestId().value());
}

Task<> Quests::CatchUp()
{
	// The cache is fresh by now, so SetAllQuests need not refresh it again. Without a refresh the
	// board stays as it was.
	if (co_await player->QuestsManager->TryRefreshCache())
		co_await SetAllQuests(Refresh::No);
}

REGISTER_KINDS(Quests);
