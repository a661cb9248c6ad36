/*
 * Plays short matches through the real client and host and checks what each account's wallets, the
 * leaderboards, the log and the sent events hold afterwards. Two plain tests first work out
 * experience and ladder steps from hand-made settings; the others go from a search or created
 * lobby to a connected client, a played or abandoned match, and the stored result. Database dumps
 * taken before and after an action show that nothing at all was paid or taken. Clock and options
 * are set inside the tests, so the season, boss event and challenge of the day depend on when they
 * are read.
 */
#include "common/basics/strings.h"
#include "data/card_id.h"
#include "data/game_data.h"
#include "local_services/claims.h"
#include "local_services/economy/content.h"
#include "local_services/matches/hosting.h"
#include "local_services/matches/leaderboards.h"
#include "local_services/matches/payouts.h"
#include "settings/leaderboard_metadata.h"
#include "settings/setups/boss_setup.h"
#include "settings/setups/daily_challenge_roll.h"
#include "simbridge/model/premade_setups.h"
#include "support/game/sent_events.h"

using namespace WalletKeys;
using Local::MatchResult;
using Local::Standing;
using Orvel::BossEventSettings;
using RankKeys = Orvel::RankedSeasonSettings::WalletKeys;

namespace {

// Both lookups of the calendar use the clock at the time of the call. A season or event read
// before PassTime or SetTime may therefore differ from one read after it.
struct MatchRewards : HostingTest {
	int64_t Stat(const TestAccount& account, std::string_view key) const { return WalletsOf(account).Amount(kStats, key); }
	int64_t Rank(const TestAccount& account, const char* key) const { return WalletsOf(account).Amount(RankKeys::WalletId, key); }
	const XpSettings& Xp() const { return *Economy().settings.serverSettings.xpSettings; }
	Local::Season Season() const { return Economy().calendar.SeasonAt(Clock::UtcNow()); }
	Local::BossEvent Boss() const { return Economy().calendar.BossEventAt(Clock::UtcNow()); }
	Local::Leaderboards& Boards() const { return Services().Get<Local::Leaderboards>(); }

	// Reads the values the host sent at the start, not those the client asked for. The client must
	// already have had its StartMatchEvent, as the pointer is not checked; StartAlone and
	// StartPair see to that.
	static const StartMatchPlayerValues& Side(const Client& client, int side)
	{
		return client.Last<StartMatchEvent>()->playerStartingValues[side];
	}

	// One turn and then giving up: the giants strike when the turn ends, so the damage is done
	// before the concession. A score is thus 15 times the cards, and 0 cards give 0.
	void HitTheBoss(const TestAccount& account, int cards)
	{
		Client& client = StartAlone(account, GameInfo::BossBattle);
		PlayTurn(client, cards);
		Concede(client);
	}

	// As the game reads it: user and score.
	std::vector<std::pair<std::string, int64_t>> Top(const std::string& board)
	{
		// Keeps the order in which the board answers, so a comparison also checks who stands first
		// in a tie. At most 100 entries are asked for.
		std::vector<std::pair<std::string, int64_t>> top;
		for (const Vessa::ScoreModel& entry : Await(api->scores_GetTopX.Call(board, 100)))
			top.emplace_back(entry.userID, entry.score);
		return top;
	}

	// Signed in as Ada, who is a member of the base class and so exists before this is
	// initialized.
	const std::shared_ptr<Vessa::Api> api = MakeApi(ada);
};

} // namespace

TEST(Experience, GrowsWithTheEffortAndIsNoneForAMatchGivenUpEarly)
{
	// With 40 damage, 4 cards and 2 rounds the sum is 5 to start with, 10 for damage (the bracket
	// ends at 10), 4 * 2 for cards and 2 * 3 for rounds: 29. A win doubles it to 58, a loss halves
	// it to 14.5, which rounds to 15.
	const XpSettings settings{.heroDamageBrackets = {{1, 10, 1}},
		.cardsPlayedBrackets = {{1, 99, 2}},
		.roundsPlayedBrackets = {{1, 99, 3}},
		.startingXp = 5,
		.winnerModifier = 2,
		.loserModifier = 0.5,
		.maxXpAllowed = 100,
		.roundsBeforeEarningXp = 2,
		.turnToGainXpOnQuit = 5};
	// One round is below the two needed, so even a win gives 0. Quitting pays from round 5 on: (5
	// + 10 + 8 + 15) / 2 = 19, but nothing in round 4. Fifty rounds would give a winner 346 and
	// stop at the cap of 100.
	const std::tuple<int, MatchResult, int> cases[] = {{1, MatchResult::Win, 0}, {2, MatchResult::Win, 58},
		{2, MatchResult::Loss, 15}, {2, MatchResult::Draw, 15}, {4, MatchResult::Quit, 0}, {5, MatchResult::Quit, 19},
		{50, MatchResult::Win, 100}};
	for (const auto& [rounds, result, xp] : cases)
		EXPECT_EQ(Local::ExperienceFor(settings, {.heroDamage = 40, .cardsPlayed = 4, .rounds = rounds}, result), xp) << rounds;

	// Whoever only ends their turns gets nothing for being beaten.
	EXPECT_EQ(Local::ExperienceFor(settings, {.cardsPlayed = 4, .rounds = 10}, MatchResult::Loss), 0);
	// In ten rounds without damage the fifth card makes the difference for a loser. A winner is
	// paid without any card or damage.
	EXPECT_GT(Local::ExperienceFor(settings, {.cardsPlayed = 5, .rounds = 10}, MatchResult::Loss), 0);
	EXPECT_GT(Local::ExperienceFor(settings, {.rounds = 10}, MatchResult::Win), 0);
}

TEST(Ladder, ClimbsWithWinsFasterOnAStreakAndNeverDropsATier)
{
	// Two tiers with different numbers, so a case shows which tier's settings were used. The
	// second has no streak bonus and is the last, so its 50 points lead nowhere further.
	const OrderedMap<int32_t, Orvel::RankedSeasonTierSettings> tiers = {
		{0, {.VictoryPoints = 25, .DefeatPoints = 10, .CompletionPoints = 100}},
		{1, {.VictoryPoints = 20, .DefeatPoints = 15, .CompletionPoints = 50, .HasWinStreakBonus = false}}};
	// The season only points to the tiers, which must outlive it.
	const Local::Season season{.tiers = &tiers};

	// Tier, points and streak.
	const std::tuple<Standing, MatchResult, Standing> cases[] = {
		{{0, 0, 1}, MatchResult::Win, {0, 25, 2}},
		{{0, 0, 2}, MatchResult::Win, {0, 50, 3}},
		{{0, 90, 0}, MatchResult::Win, {1, 15, 1}},
		{{1, 40, 7}, MatchResult::Win, {1, 60, 8}},
		{{0, 30, 4}, MatchResult::Draw, {0, 30, 4}},
		{{0, 30, 4}, MatchResult::Quit, {0, 20, 0}},
		{{1, 5, 1}, MatchResult::Loss, {1, 0, 0}},
		{{9, 0, 0}, MatchResult::Win, {1, 20, 1}},
	};
	// The third win in a row counts double: a streak of 2 turns 0 points into 50. From 90 points a
	// win makes 115, of which 15 are carried into tier 1. In tier 1 a loss of 15 from 5 points
	// stops at 0 without falling to tier 0, and the unknown tier 9 is taken for the last one.
	for (const auto& [before, result, after] : cases)
		EXPECT_EQ(before.After(result, season, {}), after) << before.tier << ' ' << before.points << ' ' << before.winStreak;
}

// The winner's late concession and departure come after the payment and must not turn the result
// round or pay it again.
TEST_F(MatchRewards, ADroppedPlayerLosesOnceAndTheOpponentWinsOnce)
{
	const auto [winner, dropped] = StartPair(ada, bo, GameInfo::RankedSeason);
	dropped.bridge->Stop();
	Rewards(winner);
	// Taken once the rewards have come, so that it already holds the payment to both.
	const std::string paid = DumpDatabase();
	winner.bridge->Concede();
	RunUntil([] { return false; }, 3s);
	winner.bridge->Stop();
	// Only when the lobby is gone has the host finished with the match; comparing the database
	// earlier could miss a late second payment.
	EXPECT_TRUE(RunUntil([&] { return Lobbies().Count() == 0; }));

	EXPECT_EQ(DumpDatabase(), paid);
	EXPECT_EQ(Stat(ada, "RankedSeasonWin"), 1);
	EXPECT_EQ(Stat(bo, "RankedSeasonLoss"), 1);
	EXPECT_EQ(Rank(ada, RankKeys::SeasonId), Season().LongId());
	// A first win from nothing has no streak, so the points are exactly one victory of the lowest
	// tier.
	EXPECT_EQ(Rank(ada, RankKeys::Points), Season().tiers->Find(0)->VictoryPoints);
	EXPECT_EQ(Rank(ada, RankKeys::AvailableRewardTier), Rank(ada, RankKeys::Points));
}

// The two pauses put the late ready both shortly after the opponent has left and well after it.
// Neither moment may produce a win.
TEST_F(MatchRewards, WhoeverWithholdsReadyUntilTheOpponentHasLeftWinsNothing)
{
	for (const TimeSpan pause : {100ms, 3000ms}) {
		const std::string which = pause < 1s ? "Quick" : "Slow";
		const TestAccount one = Equip(SignUp(which + "One")), other = Equip(SignUp(which + "Other"));
		const Task<Vessa::LobbyModel> waiting = Search(one, GameType::RankedSeason);
		// The frames let the first search reach the queue before the second begins, so that these
		// two find each other.
		StepFrames(3);
		Client& stalling = Connect(Await(Search(other, GameType::RankedSeason)), GameInfo::RankedSeason, SetupOf(other));
		// The scripted client would otherwise report ready by itself; here the test does so by
		// hand, after the opponent is gone.
		stalling.loads = false;
		Client& present = Connect(Await(waiting), GameInfo::RankedSeason, SetupOf(one));
		ASSERT_TRUE(RunUntil([&] { return present.Last<MoveToInGameEvent>() && stalling.Last<MoveToInGameEvent>(); }));
		// A second of quiet lets the host finish what the start of the match sets off, so the dump
		// holds only what came before the departure.
		RunUntil([] { return false; }, 1s);
		const std::string before = DumpDatabase();
		present.bridge->Stop();
		RunUntil([] { return false; }, pause);
		stalling.bridge->IAmReady();
		// The rewards message still arrives, but with default values, and the stored data is
		// unchanged.
		EXPECT_EQ(Rewards(stalling), EndGameXp());
		EXPECT_EQ(DumpDatabase(), before) << ToSeconds(pause);
	}
}

// Neither side can be called the one who left when both connections end together, as after a
// failure of the network.
TEST_F(MatchRewards, TwoWhoAreLostTogetherLoseNothing)
{
	const auto [one, other] = StartPair(ada, bo, GameInfo::RankedSeason);
	const std::string before = DumpDatabase();
	// No frame runs between the two stops, so the host cannot settle the match for one of them
	// first.
	one.bridge->Stop();
	other.bridge->Stop();
	EXPECT_TRUE(RunUntil([&] { return Lobbies().Count() == 0; }));
	EXPECT_EQ(DumpDatabase(), before);
}

// The hasty player concedes before the other has loaded, the patient one waits. Only waiting earns
// the win and gives the absent player the loss; conceding early changes neither record, but the
// search then passes over the one who conceded.
TEST_F(MatchRewards, WhoeverNeverLoadsTheMatchWinsNothingAndLosesItAfterAMinute)
{
	for (const bool isPatient : {false, true}) {
		const std::string which = isPatient ? "Patient" : "Hasty";
		const TestAccount one = Equip(SignUp(which + "One")), other = Equip(SignUp(which + "Other"));
		const Task<Vessa::LobbyModel> waiting = Search(one, GameType::RankedSeason);
		StepFrames(3);
		Client& absent = Connect(Await(Search(other, GameType::RankedSeason)), GameInfo::RankedSeason, SetupOf(other));
		// The client stays connected and receives events, but never says that it has loaded.
		absent.loads = false;
		Client& present = Connect(Await(waiting), GameInfo::RankedSeason, SetupOf(one));
		ASSERT_TRUE(RunUntil([&] { return absent.Last<MoveToInGameEvent>(); }));
		if (!isPatient)
			present.bridge->Concede();

		// An emote now and then keeps the match from being stale.
		ASSERT_TRUE(RunUntil([&] { return absent.bridge->PlayEmote(1, -1, -1), present.Last<EndMatchRewardsEvent>(); }, 65s));
		absent.bridge->Stop();
		present.bridge->Stop();
		// The wrong way round must not happen in either case: the present player never loses and
		// the absent one never wins.
		EXPECT_EQ(Stat(one, "RankedSeasonLoss") + Stat(other, "RankedSeasonWin"), 0);
		EXPECT_EQ(Stat(one, "RankedSeasonWin"), isPatient);
		EXPECT_EQ(Stat(other, "RankedSeasonLoss"), isPatient);
		// Blame falls on exactly one of the two: on the hasty player, or else on the absent
		// opponent of the patient one.
		EXPECT_EQ(Lobbies().attendance.IsPassedOver({one.id}), !isPatient);
		EXPECT_EQ(Lobbies().attendance.IsPassedOver({other.id}), isPatient);
	}
}

// The loss streak runs through both kinds of match, so it is 1 after the first and 2 after the
// second.
TEST_F(MatchRewards, LeavingAMatchAgainstTheAILosesItAndFreesTheHost)
{
	int losses = 0;
	for (const GameInfo& game : {GameInfo::FakeRankedDuel, GameInfo::RankedDuel}) {
		StartAlone(ada, game).bridge->Stop();
		// Five seconds are far less than the usual limit of RunUntil: with no person left, the
		// host is not to play on against itself.
		EXPECT_TRUE(RunUntil([&] { return Lobbies().host.MatchCount() == 0; }, 5s));
		EXPECT_EQ(Stat(ada, "LossStreak"), ++losses);
	}
	// Leaving on the first turn is too early for experience.
	EXPECT_EQ(WalletsOf(ada).Amount(kLevels, kPlayerXp), 0);
}

// Both sides of a result are stored together or not at all, and a failed grant is tried again
// later without the match.
TEST_F(MatchRewards, AGrantThatFailsHalfWayPaysNobodyUntilItCanPayBothOnce)
{
	const auto [winner, loser] = StartPair(ada, bo, GameInfo::RankedSeason);
	// Only the loser's rows meet this trigger. SQLite's ABORT takes back just the failing
	// statement, so the winner's rows stay away only if the whole grant is rolled back.
	Services().database.Run("CREATE TRIGGER full_disk BEFORE INSERT ON wallets WHEN NEW.item = 'LoseGame' "
							"BEGIN SELECT RAISE(ABORT, 'disk full'); END");
	const std::string before = DumpDatabase();
	LogCapture log;
	Concede(loser);
	// The players are not kept waiting for the retries: they get an answer at once, with no
	// experience in it.
	EXPECT_EQ(Rewards(winner), EndGameXp());
	winner.bridge->Stop();
	// Long enough for several attempts, all of which fail while the trigger exists.
	const auto sitThroughRetries = [&] { RunUntil([] { return false; }, 3 * Local::Payouts::kRetryPause); };
	sitThroughRetries();
	// The failure is logged for the first attempt and not for each retry.
	EXPECT_EQ(log.Count("could not be stored"), 1);
	EXPECT_EQ(DumpDatabase(), before);
	// The match itself has ended; what is still owed does not hold its place on the host.
	EXPECT_EQ(Lobbies().host.MatchCount(), 0);

	Services().database.Run("DROP TRIGGER full_disk");
	sitThroughRetries();
	// A 2 here would mean that one of the failed attempts had left something behind.
	EXPECT_EQ(Stat(ada, "RankedSeasonWin"), 1);
	EXPECT_EQ(Stat(bo, "RankedSeasonLoss"), 1);
}

// Stopping the player's own services counts as quitting and costs the match. Services run for
// others may stop for reasons the player has no part in, so there it costs nothing.
TEST(StoppingTheServices, LosesARunningMatchOnlyForAPlayerWhoQuit)
{
	for (const bool isQuitting : {true, false}) {
		Local::Options options = TestServices::QuickOptions();
		options.isPlayersOwn = isQuitting;
		TestServices services(options);
		Hosting hosting(services);
		const TestAccount ada = hosting.Equip(services.SignUp());
		hosting.StartAlone(ada, GameInfo::RankedSeason);

		services.RestartServices();
		EXPECT_EQ(hosting.WalletsOf(ada).Amount(kStats, "RankedSeasonLoss"), isQuitting ? 1 : 0);
	}
}

// One half of the result has no account to go to any more, and the other half must be stored all
// the same.
TEST_F(MatchRewards, AnAccountThatIsDeletedDuringAMatchCostsItsOpponentNothing)
{
	const auto [winner, loser] = StartPair(ada, bo, GameInfo::RankedDuel);
	Services().database.Run("DELETE FROM accounts WHERE id = ?", {bo.id});
	Concede(loser);
	EXPECT_EQ(Stat(ada, "RankedWin"), 1);
}

// The campaign on a duel must not exempt its deck from the check of ownership. The same setup
// keeps Pyralis for Ada, who owns it, and becomes Harrow for an account that owns none of it.
TEST_F(MatchRewards, ADeckThatIsNotOwnedIsSwappedAlsoUnderABattlegroundsName)
{
	GameInfo disguised = GameInfo::FakeRankedDuel;
	disguised.CampaignId = CampaignId::LancersBattleground;
	EXPECT_EQ(Side(StartAlone(SignUp("Poor"), disguised), 0).heroId, HeroId::Harrow);
	EXPECT_EQ(Side(StartAlone(ada, disguised), 0).heroId, HeroId::Pyralis);
}

TEST_F(MatchRewards, WhoeverBringsMoreThanTheyMayIsReported)
{
	// Must exist before the match starts, as the reports are made while the setup is checked.
	const SentEvents events;
	StartAlone(ada, GameInfo::FakeRankedDuel);
	EXPECT_EQ(events.CountOf("deckvalidationfailed") + events.CountOf("deckcountvalidationfailed"), 0);

	const TestAccount poor = SignUp("Poor");
	// SetupOf gives the same deck to an account that was never equipped, so not one of its cards
	// is covered.
	PlayerInfo setup = SetupOf(poor);
	setup.heroVariableOverrides = {{VariableId::MaxHealth, 99}};
	StartAlone(setup, poor, GameInfo::FakeRankedDuel);
	EXPECT_EQ(events.CountOf("deckvalidationfailed"), 1);
	// One report for each different card, since the deck maps a card to its number of copies,
	// beside a single report for the deck as a whole.
	EXPECT_EQ(events.CountOf("deckcountvalidationfailed"), setup.deck.Cards.size());
	EXPECT_EQ(events.CountOf("hackherovariables"), 1);
}

// A client may have prepared its setup before midnight or before the boss moved on. Such effects
// exist in the records and are no reason for a report; an added one is.
TEST_F(MatchRewards, MadeUpEffectsAreReportedButNotThoseOfYesterdayOrOfAnotherStage)
{
	const auto* lesson = AllData::Get()
							 .allCampaignData.GetCampaignById(kLesson.CampaignId)
							 ->GetCampaignStepData<StarterCampaignLevelStepData>(kLesson.CampaignStepId);
	const DailyChallengeSettings& challenge = Economy().settings.DailyChallenge;
	const PlayerInfo own = SetupOf(ada);
	std::pair<GameInfo, PlayerInfo> matches[] = {{kLesson, PrepareTutorial(*lesson, {}, {}).playerOne},
		{{GameType::DailyChallenge}, DailyChallengeRoll::Of(challenge, challenge.GetCurrentId() - 1)->Prepare({}, {}).playerOne},
		{GameInfo::BossBattle, BossSetup::Of(*Boss().settings->Stages.Find(2), 2)->Prepare({}, own.deck, {}).playerOne}};

	const LogCapture log;
	const SentEvents events;
	size_t players = 0;
	for (auto& [game, setup] : matches) {
		// The first pass sends the effects as prepared, the second adds one that belongs to none
		// of these setups.
		for (const size_t madeUp : {0, 1}) {
			const TestAccount player = Equip(SignUp(fmt::format("Player{}", ++players)));
			setup.vessaId = player.id;
			if (madeUp)
				setup.opponentMatchEffectIds.push_back({1, {{VariableId::MaxHealth, 1}}});
			StartAlone(setup, player, game).bridge->Stop();
			// Half of the players so far, rounded down, have sent an extra effect: player 1 makes
			// 0 reports, player 2 makes 1, player 3 leaves it at 1 and player 6 brings it to 3.
			EXPECT_EQ(events.CountOf("hackOpponentMatcheffects"), players / 2) << ToString(game.GameType);
			EXPECT_EQ(events.CountOf("hackmatcheffects") + events.CountOf("hackherovariables"), 0) << ToString(game.GameType);
		}
	}
}

// The content of a setup comes from outside, so neither its size nor its repetition may fill the
// log.
TEST(SetupReports, AreShortAndRareHoweverMuchAStrangerSends)
{
	Local::Options options = TestServices::QuickOptions();
	options.servesStrangers = true;
	TestServices services(options);
	Hosting hosting(services);
	const TestAccount eve = hosting.Equip(services.SignUp("Eve"));
	Hosting::PlayerInfo setup = hosting.SetupOf(eve);
	// 150 variables on each of 17 effects make 2550 entries, far more than the 200 characters
	// allowed below could list.
	VariableMap variables;
	for (const VariableId variable : EnumValues<VariableId>() | std::views::drop(1) | std::views::take(150))
		variables[variable] = 7;
	for (const ChildObjectData* effect : AllData::Get().allChildrenData.allChildren | std::views::take(17))
		setup.opponentMatchEffectIds.push_back({effect->uniqueId, variables});

	const LogCapture log;
	const SentEvents events;
	// Three matches with the same setup leave one warning and one event, so repeats by the same
	// account are held back.
	for (int match = 0; match < 3; ++match)
		hosting.StartAlone(setup, eve, Hosting::kAdventure).bridge->Stop();
	const std::vector<std::string> lines = log.Messages(LogSeverity::Warning);
	ASSERT_EQ(lines.size(), 1u);
	EXPECT_LT(lines[0].size(), 200u);
	EXPECT_NE(lines[0].find("17 effects for the opponent"), lines[0].npos) << lines[0];
	ASSERT_EQ(events.CountOf("hackOpponentMatcheffects"), 1u);
}

// Three causes, each repeated three times, give three lines: one for each cause, in the order of
// their first appearance.
TEST(SetupReports, TellOfRefusalsAndOfErrorsOfTheRules)
{
	Local::Options options = TestServices::QuickOptions();
	options.servesStrangers = true;
	TestServices services(options);
	Hosting hosting(services);
	const TestAccount eve = hosting.Equip(services.SignUp("Eve")), ada = hosting.Equip(services.SignUp("Ada"));
	const TestAccount fay = hosting.Equip(services.SignUp("Fay"));
	Hosting::PlayerInfo forged = hosting.SetupOf(eve), garbled = hosting.SetupOf(fay);
	// Too large to be played with, so this setup is refused outright, where milder ones are only
	// reported.
	forged.heroVariableOverrides = {{VariableId::MaxHealth, 2'000'000'000}};
	// A card that the records do not know spoils the reading of the message itself; the warning
	// can then name only the account and not the value.
	garbled.deck.Cards[static_cast<CardId>(9999)] = 1;

	const LogCapture log;
	for (int count = 0; count < 3; ++count) {
		const Hosting::Client& refused =
			hosting.Connect(hosting.Create(eve, GameType::FakeRankedDuel), GameInfo::FakeRankedDuel, forged);
		EXPECT_TRUE(hosting.IsTurnedAway(refused));
		hosting.Connect(hosting.Create(fay, GameType::FakeRankedDuel), GameInfo::FakeRankedDuel, garbled);
		const Hosting::Client& playing = hosting.StartAlone(ada, GameInfo::FakeRankedDuel);
		// Ends the match the way an exception from the rules would.
		hosting.Lobbies()
			.host.FindMatch(playing.bridge->GetMatchId())
			->EndWithError(std::make_exception_ptr(std::runtime_error("Out of ids")));
	}
	EXPECT_THAT(log.Messages(LogSeverity::Warning),
		testing::ElementsAre(testing::HasSubstr(eve.id + " has brought to a match what it may not: MaxHealth 2000000000"),
			testing::HasSubstr(fay.id + " has brought to a match what it may not: a message"), testing::HasSubstr("Out of ids")));
}

// Here no repeats are held back: two matches that end with the same error give two lines, unlike
// on services for strangers.
TEST_F(MatchRewards, ThePlayersOwnGameLogsWhyAnErrorHasEndedEachMatch)
{
	const LogCapture log;
	for (int count = 0; count < 2; ++count)
		Lobbies()
			.host.FindMatch(StartAlone(ada, GameInfo::FakeRankedDuel).bridge->GetMatchId())
			->EndWithError(std::make_exception_ptr(std::runtime_error("Out of ids")));
	EXPECT_EQ(log.Count("Out of ids"), 2);
}

TEST_F(MatchRewards, APremadeDeckFromTheBankComesWithAllThatTheHostAsksFor)
{
	const TestAccount buyer = SignUp("Buyer");
	const auto buyersApi = MakeApi(buyer);
	// Notes the lesson as won without playing it, before the deck is bought.
	ASSERT_TRUE(Local::Claims::Take(Services().database, buyer.id, Local::Bank::kLessonWon, "StarterCampaign2_Step7"));
	Await(buyersApi->bank_PurchaseItem.Call(buyer.id, "PyralisStarter", 1));
	// Built from the shipped starter deck and not with Equip or SetupOf, so everything the host
	// checks must have come from the purchase.
	const PlayerInfo setup{.vessaId = buyer.id, .deck = MakeCopy(AllData::Get().startingData.pyrelStarterDeck)};
	// An incomplete purchase would show as the substitute hero Harrow.
	EXPECT_EQ(Side(StartAlone(setup, buyer, GameInfo::FakeRankedDuel), 0).heroId, HeroId::Pyralis);
}

TEST_F(MatchRewards, TheTopOfTheLadderKeepsItsBestInnerTierAsAMedal)
{
	// A first match writes the rank of this season, which the lines below then change by hand.
	Win(StartAlone(ada, GameInfo::RankedSeason));
	// Tiers count from 0, so the last is one less than their number.
	const int top = static_cast<int>(Season().tiers->size()) - 1;
	const int step = Season().tiers->Find(top)->InnerTiersStepPoints.at(0);
	const std::string medal = MedalKeys::GetRankedSeasonMaxParagonKey(Season().number);
	Local::AccountWallets wallets = WalletsOf(ada);
	EXPECT_FALSE(wallets.Read(MedalKeys::kMedalWalletId).contains(medal));

	wallets.Set(RankKeys::WalletId, RankKeys::Tier, top);
	// Even a lost match at the top creates the medal's entry, before any inner tier is reached.
	Concede(StartAlone(ada, GameInfo::RankedSeason));
	EXPECT_TRUE(wallets.Read(MedalKeys::kMedalWalletId).contains(medal));

	// One point short of the first inner step, so the next win crosses it whatever a victory is
	// worth.
	wallets.Set(RankKeys::WalletId, RankKeys::Points, step - 1);
	Win(StartAlone(ada, GameInfo::RankedSeason));
	const int64_t reached = Rank(ada, RankKeys::AvailableRewardTier);
	// Puts the points back to 0 to show that neither the medal nor the reward already reached
	// follows them down.
	wallets.Set(RankKeys::WalletId, RankKeys::Points, 0);
	Concede(StartAlone(ada, GameInfo::RankedSeason));
	EXPECT_EQ(wallets.Amount(MedalKeys::kMedalWalletId, medal), 1);
	EXPECT_EQ(Rank(ada, RankKeys::AvailableRewardTier), reached);
	EXPECT_EQ(Ask(ada, "ranked/claim", {{"EventId", Season().id}}).error, "");
}

// The pupil owns neither hero nor cards and names only the hero. The first round expects the full
// experience and the second the smaller amount for a repeat.
TEST_F(MatchRewards, ALessonLendsItsHeroAndPaysInFullOnce)
{
	const TestAccount pupil = SignUp("Pupil");
	for (const int xp : {Xp().tutorialStageXp, Xp().tutorialStageRepeatXp}) {
		Client& client = StartAlone({.vessaId = pupil.id, .deck = {.heroId = HeroId::Solenne}}, pupil, kLesson);
		EXPECT_EQ(Side(client, 0).heroId, HeroId::Solenne);
		EXPECT_EQ(Side(client, 1).heroId, HeroId::Pyralis);
		EXPECT_EQ(Win(client, 0), (EndGameXp{xp, xp}));
	}
	EXPECT_TRUE(Local::Claims::IsTaken(Services().database, pupil.id, Local::Bank::kLessonWon, "StarterCampaign1_Step1"));
	// The whole wallet is compared: two completions of the step and nothing else, so lessons do
	// not count as games played or won.
	EXPECT_EQ(WalletsOf(pupil).Read(kStats), (Vessa::Wallet{{"CompleteTutorialOneStep:58", 2}}));
}

// A quick win over the AI counts for nothing, while an opponent who concedes at once does give the
// win. Time makes the win over the AI count too.
TEST(MatchesBetweenStrangers, AreNotWonInSecondsButByAnOpponentWhoGivesUp)
{
	Local::Options options = TestServices::QuickOptions();
	options.servesStrangers = true;
	Local::EconomyContent::Files files = Local::EconomyContent::ShippedFiles();
	// Five matches a day instead of twenty keep the test short. The replacement must find its
	// text, or the sixth match would count and the last total would be 7.
	files["strangers.json"] =
		Strings::Replace(files["strangers.json"], R"("matchesADayWithOne": 20)", R"("matchesADayWithOne": 5)");
	options.economy = std::make_shared<const Local::EconomyContent>(files, GameData::Shipped());
	TestServices services(options);
	Hosting hosting(services);
	const TestAccount ada = hosting.Equip(services.SignUp("Ada")), bo = hosting.Equip(services.SignUp("Bo"));
	const auto wins = [&] { return hosting.WalletsOf(ada).Amount(kStats, "WinGame"); };

	hosting.Win(hosting.StartAlone(ada, GameInfo::RankedSeason));
	EXPECT_EQ(wins(), 0);
	const auto [first, second] = hosting.StartPair(ada, bo, GameInfo::RankedSeason);
	hosting.Concede(second);
	first.bridge->Stop();
	EXPECT_EQ(wins(), 1);

	Hosting::Client& client = hosting.StartAlone(ada, GameInfo::RankedSeason);
	// The same match as the first one, only a minute longer, now counts.
	hosting.RunUntil([] { return false; }, 1min);
	hosting.Win(client);
	EXPECT_EQ(wins(), 2);

	// From the sixth match between the same two on, only experience, and that for a longer one.
	Vessa::Wallet standing;
	// The first match of this pair was played above, so this loop begins with the second. Matches
	// 2 to 5 add four wins to the two so far, and match 6 adds none.
	for (int match = 2; match <= 6; ++match) {
		// Read anew before each match, so after the loop it holds the rank from before the sixth.
		standing = hosting.WalletsOf(ada).Read("RankSeason");
		const auto [winner, loser] = hosting.StartPair(ada, bo, GameInfo::RankedSeason);
		// Both take a turn, since a match given up in its first round earns no experience even for
		// the winner.
		hosting.PlayTurn(winner, 0);
		hosting.PlayTurn(loser, 0);
		hosting.RunUntil([] { return false; }, match <= 5 ? 1min : 4min);
		hosting.Concede(loser);
		EXPECT_GT(hosting.Rewards(winner).playerXp, 0);
		winner.bridge->Stop();
	}
	EXPECT_EQ(wins(), 6);
	EXPECT_EQ(hosting.WalletsOf(ada).Read("RankSeason"), standing);
}

TEST_F(MatchRewards, AnAdventureHasItsStepsOpponent)
{
	Client& client = StartAlone(ada, kAdventure);
	EXPECT_EQ(Side(client, 1).heroId, HeroId::Solenne);
	Win(client, 1);
	EXPECT_EQ(Stat(ada, "LunetPrologueCompleted"), 2);
}

// A win with an unknown deck gives nothing, nor does a lost final with a real one. Only the first
// real win pays.
TEST_F(MatchRewards, TheBattlegroundsFinalGivesTheTokenOfARealDeckOnce)
{
	GameInfo invented = kBattlegroundFinal;
	invented.LancersBattlefieldRunIndex = "Invented";
	Win(StartAlone(ada, invented));
	Concede(StartAlone(ada, kBattlegroundFinal));
	EXPECT_EQ(WalletsOf(ada).Read(kCurrencies), Vessa::Wallet());

	Win(StartAlone(ada, kBattlegroundFinal));
	// Spending the token first tells a second payment from a balance that merely stays at 1: after
	// the next win it must still be 0.
	EXPECT_TRUE(WalletsOf(ada).TrySpend({{kCurrencies, {{"Claim_LB_Giants", 1}}}}));
	Win(StartAlone(ada, kBattlegroundFinal));
	EXPECT_EQ(WalletsOf(ada).Amount(kCurrencies, "Claim_LB_Giants"), 0);
	EXPECT_EQ(Stat(ada, "LBBeatFinalMinion:2"), 1);
}

// The day is fixed when the match starts, and a stored index keeps a day from paying twice.
TEST_F(MatchRewards, TheChallengeIsTheHostsOwnAndPaysOnceForTheDayOnWhichItBegan)
{
	const GameInfo challenge = {GameType::DailyChallenge};
	const int today = Economy().settings.DailyChallenge.GetCurrentId(Clock::UtcNow());
	const auto wallet = [&] { return Local::ForRules(WalletsOf(ada).Read(kDailyChallenge)); };
	Concede(StartAlone(ada, challenge));
	EXPECT_EQ(wallet(), Wallet());

	Win(StartAlone(ada, challenge));
	Client& overnight = StartAlone(ada, challenge);
	// Ada brought Pyralis; the hero of the challenge replaces it.
	EXPECT_EQ(Side(overnight, 0).heroId, HeroId::Harrow);
	PassTime(24h);
	// Won a day later, but begun on a day that has already been paid. Counting by the end would
	// have given a second token here.
	Win(overnight);
	EXPECT_EQ(wallet(), (Wallet{{kDailyChallengeIndex, today}, {kDailyChallengeToken, 1}}));

	Win(StartAlone(ada, challenge));
	// With the clock set back, the day is earlier than the stored index, so another win pays
	// nothing and the index does not go back.
	PassTime(-24h);
	Win(StartAlone(ada, challenge));
	EXPECT_EQ(wallet(), (Wallet{{kDailyChallengeIndex, today + 1}, {kDailyChallengeToken, 2}}));
}

TEST_F(MatchRewards, BossScoresAddUpAndTheDaysBoardKeepsTheBest)
{
	// An hour into the next event, so that all matches up to the next PassTime fall on its first
	// day.
	SetTime(Boss().next + 1h);
	const std::string event = Boss().id;
	// In turn the scores are 0 for Bo, 15 for Ada, 30 for Bo, 30 for Ada and 15 for Ada.
	for (const auto& [account, cards] : {std::pair(&bo, 0), {&ada, 1}, {&bo, 2}, {&ada, 2}, {&ada, 1}})
		HitTheBoss(*account, cards);
	using Entries = decltype(Top(""));
	// The best of the day is 30 for both, and Bo stands first because he reached it first. A later
	// 15 does not lower Ada's entry.
	EXPECT_EQ(Top(BossEventSettings::GetDailyLeaderboardId(event, 1)), (Entries{{bo.id, 30}, {ada.id, 30}}));
	// Three matches on one day give a single token; the second comes with the next day.
	EXPECT_EQ(WalletsOf(ada).Amount(kCurrencies, kDailyBossBattleToken), 1);

	PassTime(24h);
	HitTheBoss(ada, 1);
	const std::string board = BossEventSettings::GetLeaderboardId(event);
	// Ada's sum is 15 + 30 + 15 on the first day and 15 on the second, 75 in all. With Bo's 30 the
	// shared score is 105.
	EXPECT_EQ(Top(board), (Entries{{ada.id, 75}, {bo.id, 30}}));
	EXPECT_EQ(Top(BossEventSettings::GetGlobalLeaderboardId(event)), (Entries{{"Everyone", 105}}));
	EXPECT_EQ(WalletsOf(ada).Amount(kCurrencies, kDailyBossBattleToken), 2);
	EXPECT_GT(BossBattleLeaderboardMetadata::Read(Boards().Top(board, 1).at(0).metadata.value()).timeStamp, 0);

	const Vessa::RankModel second = Await(api->scores_GetRank.Call(board, bo.id)).value();
	// Ranks count from 0, so the second of two has rank 1, and a board that does not exist gives
	// -1 instead of an error.
	EXPECT_EQ(std::tuple(second.rank, second.total, second.score), std::tuple(1, 2, 30));
	EXPECT_EQ(Boards().RankOf(BossEventSettings::GetDailyLeaderboardId(event, 1), ada.id).rank, 1);
	EXPECT_EQ(Await(api->scores_GetRank.Call("unknown", ada.id)).value().rank, -1);
}

// The client names a stage and an effect of its own. Neither has a say: the stage follows from the
// score that all players share.
TEST_F(MatchRewards, TheHostChoosesTheBossesStageAndEffectsAndTheSharedScoreStaysReadable)
{
	PlayerInfo cheat = SetupOf(ada);
	cheat.matchEffectIds = {{.matchEffectId = -1}};
	cheat.heroVariableOverrides = {{VariableId::CurrentBossStage, 9}};
	const auto stageMet = [&] {
		Client& client = StartAlone(cheat, ada, GameInfo::BossBattle);
		PlayTurn(client, 1);
		Concede(client);
		return *Side(client, 1).variables.Find(VariableId::CurrentBossStage);
	};
	const std::string shared = BossEventSettings::GetGlobalLeaderboardId(Boss().id);
	// Leaves the first stage exactly one giant's hit short, so the first match still meets stage 1
	// and its 15 points open stage 2.
	Boards().AddToSum(shared, Boss().settings->Stages.Find(0)->CompletionScore - kGiantDamage);
	EXPECT_EQ(stageMet(), 1);
	EXPECT_EQ(stageMet(), 2);

	// Adds more than an int32 can hold on top of the present sum. The stage stops at the last one
	// and the sum at one below the largest value, also after another match has added its 15.
	Boards().AddToSum(shared, INT32_MAX);
	EXPECT_EQ(stageMet(), static_cast<int>(Boss().settings->Stages.size()));
	EXPECT_EQ(Boards().SumOf(shared), INT32_MAX - 1);
}

// A single banned card bars the whole deck, and taking it out is enough to be let in.
TEST(BannedCards, KeepADeckFromTheBoss)
{
	Local::EconomyContent::Files files = Local::EconomyContent::ShippedFiles();
	files["bosses.json"] = Strings::Replace(files["bosses.json"], R"("BannedCards": [)", R"("BannedCards": ["Gustling", )");
	Local::Options options = TestServices::QuickOptions();
	options.economy = std::make_shared<Local::EconomyContent>(files, GameData::Shipped());
	TestServices services(options);
	Hosting hosting(services);
	const TestAccount ada = hosting.Equip(services.SignUp());

	SimBridge::PlayerInfo setup = hosting.SetupOf(ada);
	// Captures the setup by reference, so the second call sees the deck without the card. Each
	// call creates a lobby of its own, as a ticket is not good for a second try.
	const auto isTurnedAway = [&] {
		return hosting.IsTurnedAway(hosting.Connect(hosting.Create(ada, GameType::BossBattle), GameInfo::BossBattle, setup));
	};
	EXPECT_TRUE(isTurnedAway());
	setup.deck.Cards.erase(CardId::Gustling);
	EXPECT_FALSE(isTurnedAway());
}
