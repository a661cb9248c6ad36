/*
 * Draws one quest as a slider with its score, or as a waiting panel once its reward is claimed
 * while its period still runs. Init picks the panel and starts a count from the old score to the
 * new one; it may then ask for a replacement quest, and a successful reply leads back into Init.
 * Each Init outdates the count before it, which then stops drawing.
 */
#include "menus/common/tracked_quest.h"

#include "common/basics/task_extensions.h"
#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "user/game.h"
#include "user/progress/quests_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

using namespace Orvel;

namespace {

constexpr TimeSpan kPauseBeforeCounting = 200ms;

// From nothing; the nearer the count begins to its target, the shorter it is.
constexpr float kLongestCountSeconds = 1;

} // namespace

void TrackedQuest::Init(const ActiveQuests& activeQuests, const ActiveQuest& shown, QuestPeriod period, Options options)
{
	const ActiveQuestStatus status = ShowQuest(activeQuests, shown, period);
	const bool periodIsOver = status.CanReroll;
	Ref<Animator>(Object().GetComponent<Animator>())->SetBool("QuestComplete", status.IsCompleted && !shown.HasClaimedRewards);
	const bool waiting = shown.HasClaimedRewards && !periodIsOver;
	refreshWaitPanel->SetActive(waiting);
	activePanel->SetActive(!waiting);

	// Scores past the target are cut to it, so 7 of 5 reads 5/5. Without a previous value both
	// ends are equal and nothing counts.
	const auto within = [&](int score) { return std::clamp(score, 0, std::max(status.TargetScore, 0)); };
	const int previous = within(options.previousValue.value_or(status.CurrentScore));
	TaskExtensions::RunAsync(LerpQuestProgress(previous, within(status.CurrentScore), status.TargetScore));

	// The old quest is shown first, so that the line is not blank when its replacement cannot be had.
	if (options.canReroll && shown.HasClaimedRewards && status.IsCompleted && periodIsOver)
		TaskExtensions::RunAsync(RerollQuest());
}

Task<> TrackedQuest::RerollQuest()
{
	const auto player = Game::Player();
	const BusyFlag::Scope scope = loadingThrobber->Begin();
	if (!scope || !player || !quest)
		co_return;
	const RerollQuestResponse reply = co_await player->QuestsManager->RerollQuest(quest->Id);
	// The empty options leave canReroll false, so a replacement cannot set off another reroll.
	if (Exists() && reply.Success())
		Init(*reply.PlayerQuests, *reply.NewQuest, questPeriod, {});
}

void TrackedQuest::OnEnable()
{
	if (onEnabled)
		onEnabled();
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
	// From 4 towards a target of 10 the count takes 0.6 s. A target of zero does not get here, as
	// both clamped scores are then 0.
	const float seconds = kLongestCountSeconds * float(targetScore - prevAmount) / float(targetScore);
	co_await Tween::Run(this, {.seconds = seconds, .ease = Ease::Linear, .realTime = true}, [=, this](float fraction) {
		if (showing == showings)
			ShowProgress(std::lerp(float(prevAmount), float(currentAmount), fraction), targetScore);
	});
}

REGISTER_KINDS(TrackedQuest);
