#include "menus/common/tracked_quest.h"

#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "menus/common/currency_widgets.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

using namespace Orvel;

namespace {

constexpr TimeSpan kPauseBeforeCounting = 200ms;

// From nothing; the nearer the count begins to its target, the shorter it is.
constexpr float kLongestCountSeconds = 1;

DateTime EndOfPeriod(const ActiveQuests& quests, QuestPeriod period)
{
	constexpr TimeSpan kDay = 24h;
	return period == QuestPeriod::Daily ? quests.DailyQuestStartTime + kDay : quests.WeeklyQuestStartTime + 7 * kDay;
}

} // namespace

std::string TrackedQuest::GetDisplayCountdown(TimeSpan left)
{
	const int64_t days = left / 24h;
	const std::string time = ZuvTimeUtil::FormatTimeHHMMSS(left);
	return days < 1 ? time
					: fmt::format("{} {}\n{}", days, LocalizationManager::Instance().GetText(days == 1 ? "day" : "days"), time);
}

void TrackedQuest::Init(const ActiveQuests& activeQuests, const ActiveQuest& shown, QuestPeriod period, Options options)
{
	const auto player = Game::Player();
	if (!player)
		return;
	quest = shown;
	questPeriod = period;
	const QuestSettings& settings = *SkuSettings::Current().QuestSettings;
	const DateTime now = ZuvTimeUtil::OnlineTime();
	const ActiveQuestStatus status =
		shown.GetActiveQuestStatus(&player->PlayerStatsManager->CachedServerStats(), activeQuests, settings, now, period);
	const bool periodIsOver = shown.CanReroll(activeQuests, now, period, settings);

	description->SetText(LocalizationManager::Instance().GetText(shown.Id + ".Description"));
	if (const auto* art = dynamic_cast<const QuestArtData*>(AllData::Get().allArtData.allArtData.Find(shown.Id)))
		ResourceLoader::LoadSpriteFromSpriteReference(art->questIcon, icon.Get());
	Ref<Animator>(Object().GetComponent<Animator>())->SetBool("QuestComplete", status.IsCompleted && !shown.HasClaimedRewards);

	const bool waiting = shown.HasClaimedRewards && !periodIsOver;
	refreshWaitPanel->SetActive(waiting);
	activePanel->SetActive(!waiting);
	refreshTimer->Start(EndOfPeriod(activeQuests, period), [](TimeSpan left) {
		std::string line = GetDisplayCountdown(left);
		std::ranges::replace(line, '\n', ' ');
		return line;
	});
	ShowRewards(status.Rewards);

	const auto within = [&](int score) { return std::clamp(score, 0, std::max(status.TargetScore, 0)); };
	const int previous = within(options.previousValue.value_or(status.CurrentScore));
	TaskExtensions::RunAsync(
		LerpQuestProgress(previous, within(status.CurrentScore), status.TargetScore), TaskExceptionHandling::LogError);

	// The old quest is shown first, so that the line is not blank when its replacement cannot be had.
	if (options.canReroll && shown.HasClaimedRewards && status.IsCompleted && periodIsOver)
		TaskExtensions::RunAsync(RerollQuest(), TaskExceptionHandling::LogError);
}

Task<> TrackedQuest::RerollQuest()
{
	const auto player = Game::Player();
	const BusyFlag::Scope scope = loadingThrobber->Begin();
	if (!scope || !player || !quest)
		co_return;
	const RerollQuestResponse reply = co_await player->QuestsManager->RerollQuest(quest->Id);
	if (Exists() && reply.Success())
		Init(*reply.PlayerQuests, *reply.NewQuest, questPeriod, {});
}

void TrackedQuest::OnEnable()
{
	if (onEnabled)
		onEnabled();
}

void TrackedQuest::ShowRewards(const ItemCounts& rewards)
{
	rewardContainer->Clear();
	for (const auto& [name, amount] : rewards) {
		if (const CurrencyObject* currency = AllData::Get().allCurrencyData.GetCurrencyFromName(name)) {
			auto& tile = rewardContainer->Add<CurrencyUI>();
			tile.Init(amount, *currency, DescribeCurrency(tooltip, tile.Object(), *currency));
		}
	}
}

void TrackedQuest::ShowProgress(float amount, int targetScore)
{
	progressSlider->Show(targetScore > 0 ? amount / float(targetScore) : 0.f, fmt::format("{}/{}", int(amount), targetScore));
}

Task<> TrackedQuest::LerpQuestProgress(int prevAmount, int currentAmount, int targetScore)
{
	const int showing = ++showings;
	ShowProgress(float(prevAmount), targetScore);
	if (prevAmount == currentAmount)
		co_return;
	co_await Delay(kPauseBeforeCounting);
	const float seconds = kLongestCountSeconds * float(targetScore - prevAmount) / float(targetScore);
	co_await Tween::Run(this, {.seconds = seconds, .ease = Ease::Linear, .realTime = true}, [=, this](float fraction) {
		if (showing == showings)
			ShowProgress(std::lerp(float(prevAmount), float(currentAmount), fraction), targetScore);
	});
}

void HeaderSwapper::OnEnable()
{
	headerTxt->SetText(LocalizationManager::Instance().GetText(headerLocs));
}

REGISTER_KINDS(TrackedQuest, HeaderSwapper);
