#include "local_services/matches/fitting_opponent.h"

#include "local_services/matches/hosting.h"
#include "local_services/matches/match_grant.h"
#include "simbridge/model/premade_setups.h"

#include <set>

using Local::MatchResult;
using Opponent = Local::MatchTerms::Opponent;
using RankKeys = Orvel::RankedSeasonSettings::WalletKeys;

namespace {

struct FittingOpponent : HostingTest {
	// "w" is a win, "l" a defeat, "d" a draw, and "g" a match given up at once.
	void Play(const TestAccount& account, std::string_view results, GameType type = GameType::RankedDuel) const
	{
		Local::AccountWallets wallets = WalletsOf(account);
		for (const char result : results) {
			Local::Performance played{.result = MatchResult::Loss, .effort = {.cardsPlayed = 6, .rounds = 8}};
			if (result == 'w')
				played.result = MatchResult::Win;
			else if (result == 'd')
				played.result = MatchResult::Draw;
			else if (result == 'g')
				played = {.result = MatchResult::Quit, .effort = {.cardsPlayed = 1, .rounds = 1}};
			Local::NoteDuel(wallets, type, played);
		}
	}

	Opponent Next(const TestAccount& account, GameType type = GameType::RankedDuel) const
	{
		return Local::FittingAI(WalletsOf(account), type, Season());
	}

	Local::Season Season() const { return Economy().calendar.SeasonAt(Clock::UtcNow()); }
};

} // namespace

TEST_F(FittingOpponent, FollowsTheLastDuels)
{
	const std::pair<const char*, Opponent> cases[] = {{"", Opponent::FriendlyAI}, {"www", Opponent::AI},
		{"wwwww", Opponent::StrongAI}, {"wwwwwl", Opponent::AI}, {"wwwwwwwwll", Opponent::FriendlyAI},
		{"llllllwww", Opponent::AI}, {"wwwwwdgggg", Opponent::StrongAI}};
	for (const auto& [results, expected] : cases) {
		const TestAccount player = SignUp(std::string("Player") + results);
		Play(player, results);
		EXPECT_EQ(Next(player), expected) << results;
	}

	Play(ada, "wwwwww", GameType::PrivateMatch);
	Play(ada, "wwwwww", GameType::DailyChallenge);
	EXPECT_EQ(Next(ada), Opponent::FriendlyAI);
}

TEST_F(FittingOpponent, InASeasonIsDrawnByTheTierWhichNoDefeatLowers)
{
	Local::AccountWallets wallets = WalletsOf(ada);
	const auto drawn = [&] {
		std::set<Opponent> opponents;
		for (int draw = 0; draw < 100; ++draw)
			opponents.insert(Next(ada, GameType::RankedSeason));
		return opponents;
	};
	Play(ada, "wwwwww", GameType::RankedSeason);
	EXPECT_EQ(Next(ada), Opponent::StrongAI);
	EXPECT_EQ(drawn(), std::set{Opponent::FriendlyAI});

	wallets.Set(RankKeys::WalletId, RankKeys::Tier, 5);
	EXPECT_EQ(drawn(), std::set{Opponent::FriendlyAI}) << "the tier of another season";
	wallets.Set(RankKeys::WalletId, RankKeys::SeasonId, Season().LongId());
	Play(ada, "llllll", GameType::RankedSeason);
	EXPECT_EQ(Next(ada), Opponent::FriendlyAI);
	EXPECT_EQ(drawn(), (std::set{Opponent::AI, Opponent::StrongAI}));
}

TEST_F(FittingOpponent, SitsInTheMatchWithADeckOfItsKind)
{
	const AllData& data = AllData::Get();
	for (const auto& [results, decks] : {std::pair("", data.aITutorialDeckData.decks), {"wwwww", data.strongDecksData.decks}}) {
		Play(ada, results);
		const Client& duel = StartAlone(ada, GameInfo::FakeRankedDuel);
		const PlayerInfo& opponent = *Lobbies().host.FindMatch(duel.bridge->GetMatchId())->playerInfos[1];
		EXPECT_EQ(opponent.friendlyAI, results[0] == '\0');
		EXPECT_EQ(std::ranges::count(MakeCopies(decks), opponent.deck.Cards, &DeckSaveData::Cards), 1) << results;
	}
}
