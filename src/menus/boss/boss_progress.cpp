/*
 * Turns the score that all players have reached together into stages: how many there are, which
 * was beaten last and how full each one is. Load reads the score once, so a BossProgress does not
 * follow points that come later.
 */
#include "menus/boss/boss_progress.h"

#include "common/basics/saturate.h"
#include "user/leaderboards/boss_leaderboard_handler.h"

Task<BossProgress> BossProgress::Load(EventPtr event)
{
	using namespace BossBattleLeaderboardHandler;
	const int64_t score = co_await LoadCombinedScore(GetGlobalLeaderboardId(event->id));
	co_return BossProgress(event, score);
}

BossProgress::BossProgress(EventPtr event, int64_t globalScore)
	: event(std::move(event)), globalScore(Saturate<int32_t>(globalScore))
{}

int BossProgress::StageCount() const
{
	const Orvel::BossSettings* settings = event->GetSettings();
	return settings ? static_cast<int>(settings->Stages.size()) : 0;
}

int BossProgress::LastBeatenStage() const
{
	// The current stage stays on the last one after the end, so its score has to be checked too.
	// While stage 2 is fought the result is 1; if it is the last and beaten, the result is 2.
	const BossBattleEvent::Stage current = CurrentStage();
	const bool isBeaten = current.settings && globalScore >= current.settings->CompletionScore;
	return isBeaten ? current.index : current.index - 1;
}

float BossProgress::FillOf(int stage) const
{
	const Orvel::BossStageSettings* settings = event->GetStageSettings(stage);
	if (!settings || globalScore >= settings->CompletionScore)
		return settings ? 1 : 0;
	// A stage starts where the one before it ended. With ends at 100 and 300, a score of 150 fills
	// stage 1 to (150 - 100) / (300 - 100) = 0.25. A stage not yet reached comes out negative and
	// is raised to 0.
	const Orvel::BossStageSettings* previous = stage > 0 ? event->GetStageSettings(stage - 1) : nullptr;
	const int from = previous ? previous->CompletionScore : 0;
	return std::max(0.f, static_cast<float>(globalScore - from) / static_cast<float>(settings->CompletionScore - from));
}
