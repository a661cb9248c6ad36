/*
 * Pays one player for one finished match, in wallets, claims and board scores. GrantMatch makes a
 * Grant and has it write the statistics, then what the mode gives, then the experience. This order
 * matters: OfTheMode finds out whether a lesson was won for the first time, and Experience reads
 * that. All steps work on the same AccountWallets, so a later one sees what an earlier one wrote.
 * ExperienceFor and Standing::After hold the arithmetic and write nothing.
 */
#include "local_services/matches/match_grant.h"

#include "common/basics/saturate.h"
#include "data/all_data.h"
#include "local_services/claims.h"
#include "local_services/economy/economy.h"
#include "local_services/game_services/ranked_rewards.h"
#include "local_services/matches/fitting_opponent.h"
#include "local_services/matches/leaderboards.h"
#include "settings/document/sku.h"
#include "settings/leaderboard_metadata.h"
#include "user/stats/trackers/player_progress_stats.h"

#include <cmath>

using Orvel::BossEventSettings;
using Orvel::RankedSeasonSettings;

namespace Local {
namespace {

// The kinds of claim that a match takes.
constexpr const char* kBossDayClaim = "BossDay";
constexpr const char* kBattlegroundClaim = "BattlegroundWin";

// Tiers are counted from 0, so a season with three has 2 as its last.
int LastTierOf(const Season& season)
{
	return static_cast<int>(season.tiers->size()) - 1;
}

// One player's share of one match.
class Grant {
public:
	Grant(LocalServices& services, const MatchTerms& terms, const Performance& performance)
		: services(services), settings(services.Get<Economy>().settings), terms(terms), performance(performance),
		  wallets(services.Get<Bank>().WalletsOf(performance.account))
	{}

	EndGameXp Experience()
	{
		// Settings without a section for experience give none.
		const int xp = settings.serverSettings.xpSettings ? ExperienceEarned(*settings.serverSettings.xpSettings) : 0;
		// Heroes that players cannot pick have no level of their own. The player still earns the
		// experience, and the result reports 0 for the hero.
		const bool heroHasLevels = std::ranges::count(HeroIdExtensions::PlayerFacingHeroes, performance.hero) > 0;
		if (xp <= 0)
			return {};
		wallets.Add(WalletKeys::kLevels, WalletKeys::kPlayerXp, xp);
		if (heroHasLevels)
			wallets.Add(WalletKeys::kLevels, WalletKeys::HeroXp(performance.hero), xp);
		return {.playerXp = xp, .heroXp = heroHasLevels ? xp : 0};
	}

	void Statistics()
	{
		// All updates are worked out from the wallet as it was before the match, and only then
		// written. The incremental ones are amounts to add, while the targets are new values that
		// replace the old.
		const StatUpdates updates =
			StatUpdates::Of(performance.statistics, terms.gameInfo, ForRules(wallets.Read(WalletKeys::kStats)));
		for (const auto& [key, amount] : updates.incremental)
			wallets.Add(WalletKeys::kStats, key, amount);
		for (const auto& [key, value] : updates.targets)
			wallets.Set(WalletKeys::kStats, key, value);
	}

	void OfTheMode()
	{
		const GameInfo& game = terms.gameInfo;
		NoteDuel(wallets, game.GameType, performance);
		// The claim is tried only after a win, as a lost lesson must not use it up.
		if (game.IsTutorial())
			isFirstWinOfLesson = result == MatchResult::Win && TakeClaim(Bank::kLessonWon, ToString(game.CampaignStepId));
		else if (game.GameType == GameType::RankedSeason)
			Ladder();
		else if (game.GameType == GameType::BossBattle)
			BossScore();
		else if (game.GameType == GameType::DailyChallenge && result == MatchResult::Win)
			ChallengeWon();
		else if (game.CampaignStepId == CampaignStepId::LancersBattleFinal && result == MatchResult::Win)
			BattlegroundWon();
	}

private:
	bool TakeClaim(std::string_view kind, std::string_view period)
	{
		return Claims::Take(services.database, wallets.account, kind, period);
	}

	void GiveToken(const std::string& token) { services.Get<Bank>().Grant(wallets, {{WalletKeys::kCurrencies, {{token, 1}}}}); }

	int ExperienceEarned(const XpSettings& xp)
	{
		if (!terms.gameInfo.IsTutorial())
			return ExperienceFor(xp, performance.effort, result);
		// A lesson pays a fixed amount whatever the effort, and nothing unless it is won. The
		// first win and later ones have their own amounts.
		if (result != MatchResult::Win)
			return 0;
		return isFirstWinOfLesson ? xp.tutorialStageXp : xp.tutorialStageRepeatXp;
	}

	void Ladder()
	{
		using Keys = RankedSeasonSettings::WalletKeys;
		// The season is entered before the standing is read, so the reads below see what entering
		// leaves in the wallet. A match that does not count for the ladder does not enter it at
		// all.
		if (!performance.movesOnLadder || !services.Get<RankedRewards>().EnterSeason(wallets, terms.season))
			return;
		const auto read = [this](const char* key) { return wallets.Amount(Keys::WalletId, key); };
		const Standing before{
			.tier = Saturate<int>(read(Keys::Tier)), .points = read(Keys::Points), .winStreak = read(Keys::WinStreak)};
		const Standing after = before.After(result, terms.season, *settings.RankedSeason);

		constexpr int64_t kScale = RankedSeasonSettings::kTierRewardIdMultiplier;
		// Tier and points are packed into one number that sorts by tier first. Points have no
		// upper end in the last tier, so they are cut to stay below the scale: were it 1000, tier
		// 2 with 1500 points would give 2999 and not pass for tier 3.
		const int64_t reached = after.tier * kScale + std::min(after.points, kScale - 1);
		wallets.Set(Keys::WalletId, Keys::Tier, after.tier);
		wallets.Set(Keys::WalletId, Keys::Points, after.points);
		wallets.Set(Keys::WalletId, Keys::WinStreak, after.winStreak);
		// The highest place reached is kept, so a defeat takes no reward away.
		wallets.Set(Keys::WalletId, Keys::AvailableRewardTier, std::max(reached, read(Keys::AvailableRewardTier)));
		if (after.tier == LastTierOf(terms.season))
			RaiseParagonMedal(after);
	}

	// The medal is there from the first inner tier on, which is 0.
	void RaiseParagonMedal(const Standing& standing)
	{
		const int64_t innerTier = terms.season.tiers->Find(standing.tier)->GetInnerTier(Saturate<int>(standing.points)).tier;
		const std::string key = MedalKeys::GetRankedSeasonMaxParagonKey(terms.season.number);
		// The medal too only rises, though the points behind it may fall.
		wallets.Set(MedalKeys::kMedalWalletId, key, std::max(innerTier, wallets.Amount(MedalKeys::kMedalWalletId, key)));
	}

	// The day's board keeps the best score. The event's adds up the player's matches, and the shared one everybody's.
	void BossScore()
	{
		const int64_t score = performance.bossScore;
		if (score <= 0)
			return;
		Leaderboards& boards = services.Get<Leaderboards>();
		const std::string daily = BossEventSettings::GetDailyLeaderboardId(terms.bossEvent.id, terms.bossDay);
		const std::string whole = BossEventSettings::GetLeaderboardId(terms.bossEvent.id);
		boards.AddToSum(BossEventSettings::GetGlobalLeaderboardId(terms.bossEvent.id), score);

		// SetScore replaces the entry, so the old score has to be added here. An account with 300
		// that scores 200 gets 500, and one without an entry starts from 0.
		boards.SetScore(whole, Entry(boards.ScoreOf(whole, wallets.account) + score), services.Now());
		// An equal score does not count as better. Writing it would renew the time and cost the
		// player the place among equals.
		if (score > boards.ScoreOf(daily, wallets.account))
			boards.SetScore(daily, Entry(score), services.Now());
		// The day's board names both the event and the day, so the token comes once for each of
		// them. It takes a score above 0, not a win.
		if (TakeClaim(kBossDayClaim, daily))
			GiveToken(WalletKeys::kDailyBossBattleToken);
	}

	Vessa::ScoreModel Entry(int64_t score) const
	{
		BossBattleLeaderboardMetadata metadata;
		metadata.SetDate(services.Now());
		metadata.avatarId = performance.avatar;
		// Date, avatar and medals are stored with the score, so a board shows them as they were
		// when the entry was written.
		metadata.medals = MedalKeys::GetTopXBossMedalsFromWallet(
			wallets.Read(MedalKeys::kMedalWalletId), BossBattleLeaderboardMetadata::kMedalDisplayCount);
		return {.userID = wallets.account, .score = score, .metadata = metadata.Write()};
	}

	void ChallengeWon()
	{
		if (!IsChallengeOpen(wallets, terms))
			return;
		// Storing the day closes the challenge. With 41 stored, a win on day 42 counts and stores
		// 42, and a second win that day finds it closed.
		wallets.Set(WalletKeys::kDailyChallenge, WalletKeys::kDailyChallengeIndex, terms.challengeDay);
		wallets.Add(WalletKeys::kDailyChallenge, WalletKeys::kDailyChallengeToken, 1);
	}

	// The client names the reward of its run. Each deck has one, and it is given once.
	void BattlegroundWon()
	{
		const auto* campaign = dynamic_cast<const CampaignLancersBattlegroundData*>(
			AllData::Get().allCampaignData.GetCampaignById(terms.gameInfo.CampaignId));
		const std::string& reward = terms.gameInfo.LancersBattlefieldRunIndex;
		// The name comes from the client, so it must belong to a deck of this campaign before it
		// becomes part of a wallet key. An unknown campaign or one of another kind is null here.
		if (!campaign || reward.empty() ||
			std::ranges::count(campaign->playableDecks, reward, &PlayableDeckData::rewardBankId) == 0)
			return;
		// The claim has no season or day in it, so a deck's reward is given once for an account,
		// however often the run is won.
		if (TakeClaim(kBattlegroundClaim, reward))
			wallets.Set(WalletKeys::kCurrencies, WalletKeys::kBattlegroundClaimPrefix + reward, 1);
	}

	LocalServices& services;
	const Sku& settings;
	const MatchTerms& terms;
	const Performance& performance;
	// This is initialised from the performance and has to be declared after it.
	const MatchResult result = performance.result;
	AccountWallets wallets;
	bool isFirstWinOfLesson = false;
};

} // namespace

int ExperienceFor(const XpSettings& settings, const MatchEffort& effort, MatchResult result)
{
	// Both limits apply to whoever quits, so the higher one decides.
	if (effort.rounds < settings.roundsBeforeEarningXp ||
		(result == MatchResult::Quit && effort.rounds < settings.turnToGainXpOnQuit))
		return 0;

	// A win pays even with few cards played. Otherwise half the rounds, rounded down, is the
	// least: 3 cards in 7 rounds.
	if (result != MatchResult::Win && !effort.HasPlayed())
		return 0;
	const double sum = static_cast<double>(settings.startingXp) + settings.GetHeroDamageXp(effort.heroDamage) +
		settings.GetCardsPlayedXp(effort.cardsPlayed) + settings.GetRoundsPlayedXp(effort.rounds);
	const double modifier = result == MatchResult::Win ? settings.winnerModifier : settings.loserModifier;
	// The cap is applied before the conversion, so a huge sum cannot overflow the int. A sum of
	// 151 with a modifier of 0.5 makes 75.5, rounded to 76, and a cap of 70 would make it 70.
	return static_cast<int>(std::max(0.0, std::min<double>(std::round(sum * modifier), settings.maxXpAllowed)));
}

bool IsChallengeOpen(const AccountWallets& wallets, const MatchTerms& terms)
{
	return wallets.Amount(WalletKeys::kDailyChallenge, WalletKeys::kDailyChallengeIndex) < terms.challengeDay;
}

Standing Standing::After(MatchResult result, const Season& season, const RankedSeasonSettings& settings) const
{
	// The operators may have shortened the ladder.
	Standing next = *this;
	// Points and streak stay as they are when the tier is cut down to the last one there is.
	next.tier = std::min(tier, LastTierOf(season));
	// The tier is looked up at each call, so the loop below reads the rules of the tier just
	// reached.
	const auto rules = [&]() -> const auto& { return *season.tiers->Find(next.tier); };
	if (result == MatchResult::Draw)
		return next;
	// A defeat costs points but no tier: 30 points less 50 make 0. The streak is not named here
	// and so starts again from 0.
	if (result != MatchResult::Win)
		return {.tier = next.tier, .points = std::max<int64_t>(0, points - rules().DefeatPoints)};

	// The streak is raised before the points are worked out, so a first win counts as a streak of
	// 1.
	next.points += settings.PointsForWin(rules(), ++next.winStreak);
	// What is left over carries into the next tier, and one win may complete several. With 90
	// points, 30 more and 100 to complete, the player moves up with 20. The last tier has no next
	// one, and its points just grow.
	for (; next.tier < LastTierOf(season) && next.points >= rules().CompletionPoints; ++next.tier)
		next.points -= rules().CompletionPoints;
	return next;
}

EndGameXp GrantMatch(LocalServices& services, const MatchTerms& terms, const Performance& performance)
{
	Grant grant(services, terms, performance);
	grant.Statistics();
	grant.OfTheMode();
	return grant.Experience();
}

} // namespace Local
