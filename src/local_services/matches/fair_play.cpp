/*
 * Reduces what each side of a finished match earns: to experience alone, to the bare loss, or to
 * nothing. Judge first clears what is out of date, then weighs how often the two have met, and
 * last how quick the match was for each side. Its counters change as it asks, so a match must be
 * judged only once.
 */
#include "local_services/matches/fair_play.h"

#include "local_services/bank/bank.h"
#include "local_services/claims.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"

#include <algorithm>

namespace Local {
namespace {

constexpr StatType kStatisticsOfALoss[] = {
	StatType::LoseGame, StatType::LoseGameWithHero, StatType::RankedLoss, StatType::RankedSeasonLoss};

// Whoever gives up at once still loses, but has done nothing for a quest.
Performance OnlyTheLoss(Performance performance)
{
	// The result stays as it is, because MayWinQuickly may still read it when the other side's
	// turn comes.
	performance.effort = {};
	performance.bossScore = 0;
	std::erase_if(performance.statistics, [](const IStatWrapper& statistic) {
		return !statistic.IsStreakTypeStat() && std::ranges::count(kStatisticsOfALoss, statistic.id.type) == 0;
	});
	return performance;
}

// Friends may play all evening. Each could earn as much against the AI.
Performance OnlyExperience(Performance performance)
{
	performance.statistics.clear();
	performance.movesOnLadder = false;
	return performance;
}

} // namespace

void FairPlay::Judge(FinishedMatch& match)
{
	BeginDay();
	// Asked once and before the loop, since it counts the meeting and needs both sides, while the
	// loop may empty one.
	const bool haveMetOften = HaveMetOften(match);
	for (int side = 0; side < kSides; ++side) {
		std::optional<Performance>& own = match.sides[side];
		if (!own)
			continue;
		// A lesson or challenge that still has its reward to give is never treated as quick.
		const bool isQuick = IsQuick(match, own->account) && !IsPaidOnce(match, *own);
		if (!isQuick)
			earnedAt[own->account] = Clock::RealTimeSpan();
		if (haveMetOften)
			own = isQuick || match.duration < Rules().shortestRematch ? std::nullopt
																	  : std::optional(OnlyExperience(std::move(*own)));
		else if (isQuick && (own->result == MatchResult::Loss || own->result == MatchResult::Quit))
			own = OnlyTheLoss(std::move(*own));
		else if (isQuick && !MayWinQuickly(match, side))
			own.reset();
	}
}

const StrangerRules& FairPlay::Rules() const
{
	return services.Get<Economy>().content.strangers;
}

void FairPlay::BeginDay()
{
	// The day is stored in the same step as it is compared, so the counters are cleared once for
	// each change.
	if (const int64_t day = DayOf(services.Now()); std::exchange(today, day) != day) {
		meetings.clear();
		quickWins.clear();
	}
	const TimeSpan shortest = Rules().shortestMatch;
	// IsQuick asks only whether an entry exists, so those old enough must be gone before it runs.
	std::erase_if(earnedAt, [&](const auto& entry) { return Clock::RealTimeSpan() - entry.second >= shortest; });
}

bool FairPlay::HaveMetOften(const FinishedMatch& match)
{
	if (!match.sides.AllSet())
		return false;
	// Pointers to the values of an unordered_map stay valid while further keys are added. Counting
	// by address as well catches an opponent who returns under another account.
	std::vector<int*> counts;
	for (int side = 0; side < kSides; ++side) {
		const Performance& opponent = *match.sides[1 - side];
		for (const std::string& met : {opponent.account, opponent.address}) {
			if (!met.empty())
				counts.push_back(&meetings[match.sides[side]->account + ' ' + met]);
		}
	}
	// With a limit of 3, the third meeting raises the count to 3 and the fourth returns true. That
	// one is not counted, and one full count is enough.
	const int most = Rules().matchesADayWithOne;
	if (std::ranges::any_of(counts, [most](const int* count) { return *count >= most; }))
		return true;
	for (int* count : counts)
		++*count;
	return false;
}

bool FairPlay::IsQuick(const FinishedMatch& match, const std::string& account) const
{
	// A lesson may be as short as it likes, but not follow the last one at once.
	const TimeSpan shortest = Rules().shortestMatch;
	return earnedAt.contains(account) || (match.duration < shortest && !match.terms.gameInfo.IsTutorial());
}

bool FairPlay::MayWinQuickly(const FinishedMatch& match, int side)
{
	// The increment stands last, so only a win over someone who quit uses up the allowance. With
	// two allowed, the old counts 0 and 1 pass and 2 does not.
	const Performance& own = *match.sides[side];
	const std::optional<Performance>& opponent = match.sides[1 - side];
	return own.result == MatchResult::Win && opponent && opponent->result == MatchResult::Quit &&
		quickWins[own.account]++ < Rules().quickWinsADay;
}

// A new lesson, and the day's challenge.
bool FairPlay::IsPaidOnce(const FinishedMatch& match, const Performance& performance) const
{
	const GameInfo& game = match.terms.gameInfo;
	// The result does not matter for a lesson, only whether its reward was claimed; the challenge
	// must be won and still open.
	if (game.IsTutorial())
		return !Claims::IsTaken(services.database, performance.account, Bank::kLessonWon, ToString(game.CampaignStepId));
	return game.GameType == GameType::DailyChallenge && performance.result == MatchResult::Win &&
		IsChallengeOpen(services.Get<Bank>().WalletsOf(performance.account), match.terms);
}

} // namespace Local
