/*
 * Feeds match events to the tracker of side 0 and checks which statistics come out. The hand-made
 * matches run without rules and fire the simulation's events directly, so the counts follow from
 * the arguments; the tracker has to exist before the events do. CalculateStatUpdates then weighs
 * the counts against the stored wallet and splits them into increments to add and targets that
 * hold a new best or streak. The last test plays whole random matches with and without a tracker
 * and requires equal event streams.
 */
#include "data/card_id.h"
#include "support/match/random_driver.h"
#include "support/match/test_match.h"
#include "support/support.h"
#include "user/stats/trackers/player_progress_stats.h"

#include <set>

namespace {

using enum VariableId;

// Small records that differ just in what the trackers look at, such as class, type, cost and
// unique id. The two starter decks are what the test of custom decks compares with.
constexpr const char* kRecords = R"({
	"Solenne": {"extends": "@BareHero"},
	"DreadPlimpArmouredCore": {"extends": "@BareHero"},
	"WizardMonkey": {"extends": "Lookout", "monkeyType": "Magic", "monkeyClass": "Druid", "variables": {"TempAmmo": 2}},
	"Juggler": {"extends": "Lookout", "monkeyType": "Military", "monkeyClass": "Wolf"},
	"RedPlimp": {"extends": "Puffling", "plimpType": "Basic"},
	"FreshInk": {"extends": "PinPrick", "powerType": "Exotic", "variables": {"CostToPlayCard": 0}},
	"Spyglass": {"kind": "ChildObject", "uniqueId": 142},
	"Idol": {"kind": "ChildObject", "uniqueId": 151},
	"Pickles": {"kind": "ChildObject", "uniqueId": 152},
	"Starters": {"kind": "Starting", "harrowStarterDeck": {"heroId": "Harrow", "cards": {"Puffling": 20}},
		"pyrelStarterDeck": {"heroId": "Pyralis", "cards": {"Lookout": 20}}},
	"Rules": {"kind": "DeckData", "deckSize": 20}
})";

const GameInfo kBattleground = {GameType::Adventure, CampaignId::LancersBattleground, CampaignStepId::LancersBattleEasy};

// Comparing whole maps makes a surplus statistic fail a test just as a missing one does, whatever
// order they were created in.
Wallet Counted(const PlayerProgressStats& progress)
{
	Wallet counts;
	for (const IStatWrapper& stat : progress.StatWrappers)
		counts[stat.StatKey()] = stat.count;
	return counts;
}

// For a key found in both wallets insert keeps the value of the first, so an addition cannot
// correct a count that is already there.
Wallet Plus(Wallet a, const Wallet& b)
{
	a.insert(b.begin(), b.end());
	return a;
}

// A match without rules, in which side 0 is tracked.
struct TrackedMatch : TestMatch {
	explicit TrackedMatch(GameInfo game, HeroId hero = HeroId::Harrow, HeroId opponent = HeroId::Pyralis)
		: TestMatch(kRecords, {.gameInfo = std::move(game)})
	{
		HeroOf(0).data = data.All().allHeroesData.GetHero(hero);
		HeroOf(1).data = data.All().allHeroesData.GetHero(opponent);
	}

	// Announces a change without making it: the variable itself keeps its value. The event carries
	// the size and the direction apart, so -2 is sent as 2 and false. Unless told otherwise, the
	// hero of side 0 is the source.
	void Inflict(VariableObject& target, VariableId variable, int change, VariableObject* from = nullptr)
	{
		sim.onVariableInflictedActions.Fire(target, from ? *from : HeroOf(0), variable, std::abs(change), change > 0);
	}

	// Places a new Puffling on side 1 for the hit. The true marks the hit as a pop; a hit sent
	// with false adds its damage but no pop.
	void Pop(VariableObject& dealer, int damage, DamageSource source = DamageSource::Monkey)
	{
		sim.onPlimpDamagedActions.Fire(PlacePlimp(1, "Puffling"), dealer, damage, true, source, 1);
	}

	// No winner is sent as a null side, which is recorded as a draw.
	void End(std::optional<int> winner) { sim.onMatchEndActions.Fire(winner ? &Side(*winner) : nullptr, sim.gameInfo); }

	// This initialiser runs after the base class and before the constructor's body, so the tracker
	// is already listening when the heroes receive their data.
	const PlayerProgressStats& progress = sim.Create<PlayerProgressStats>(sim, Side(0));
};

} // namespace

TEST(PlayTrackers, CountOwnDeedsAndTheBattlegroundsOnlyThereAndNothingInATutorial)
{
	// The first wallet is expected in any match that counts, and the second comes on top of it in
	// the battleground. A row without a second wallet expects nothing extra there.
	struct Case {
		const char* name;
		std::function<void(TrackedMatch&)> act;
		Wallet everywhere;
		Wallet inBattleground;
		HeroId hero = HeroId::Harrow;
	};
	const Case cases[] = {
		{"cards",
			[](TrackedMatch& match) {
				for (const char* card : {"RedPlimp", "RedPlimp", "WizardMonkey"})
					match.sim.OnCardPlayed(match.GiveCard(0, card), nullptr, 0, 0);
				// A new round starts here, so the best round stays at 3 cards although side 0
				// plays 4 in all.
				++match.sim.currentRound;
				// This copy costs 4 while its record says 0, and it still counts as a zero-cost
				// power: the record's cost decides.
				match.sim.OnCardPlayed(match.GiveCard(0, "FreshInk", {{CostToPlayCard, 4}}), nullptr, 0, 0);
				match.sim.OnCardPlayed(match.GiveCard(1, "Puffling"), nullptr, 0, 0);
			},
			{{"MaxPlayedCardsInOneTurn", 3}, {"PlayCard:1", 2}, {"PlayCard:107", 1},
				{IStatWrapper({StatType::PlayCard, CardId::FreshInk}).StatKey(), 1}, {"PlayPlimpCardType:1", 2},
				{"PlayMonkeyCardType:3", 1}, {"PlayPowerCardType:3", 1}},
			{{"LBPlayPlimp", 2}, {"LBPlayPowers", 1}, {"LBPlayZeroCostPower", 1}}},
		{"abilities, draws and Plimptonium",
			[](TrackedMatch& match) {
				// Both sides do the same, so counting the opponent's deeds as well would double
				// the results.
				for (const int side : {0, 1}) {
					match.sim.onHeroAbilityUsedActions.Fire(match.HeroOf(side), nullptr, 3, 4);
					match.sim.onDrawCardActions.Fire(match.GiveCard(side, "Puffling"));
					// A fall of 4 is spending and counts as 4; the rise of 6 adds nothing to
					// UsePlimptonium.
					for (const int change : {-4, 6})
						match.sim.onPlimptoniumChangedActions.Fire(&match.HeroOf(side), 0, change);
				}
			},
			{{"UseHeroAbility:3", 1}, {"UseHeroAbilityWithHero:3", 1}, {"DrawCard", 1}, {"UsePlimptonium", 4}},
			{{"LBSolenneSacrifice", 1}}, HeroId::Solenne},
		{"rises",
			[](TrackedMatch& match) {
				// GainPlimptonium adds the amount, 5, while LBGainPlimptonium counts this one gain
				// as 1.
				match.Inflict(match.HeroOf(0), CurrentPlimptonium, 5);
				match.Inflict(match.HeroOf(0), CurrentGold, 3);
				match.Inflict(match.HeroOf(0), CurrentGold, -2);
				match.Inflict(match.HeroOf(1), CurrentGold, 9, &match.HeroOf(1));
				// Setting a Plimp on fire counts once, even though the variable rises by 2.
				match.Inflict(match.PlacePlimp(1, "Puffling"), IsOnFire, 2);
				match.Inflict(match.PlacePlimp(0, "Puffling"), CurrentShield, 4);
				// A shield on the opponent's Plimp is left out, so LBGivePlimpShield stays at the
				// 4 given to an own one.
				match.Inflict(match.PlacePlimp(1, "Puffling"), CurrentShield, 9);
				match.Inflict(match.HeroOf(0), CurrentHealth, 6, &match.PlaceMonkey(0, "WizardMonkey"));
				// Healing by the hero does not count for LBHealWithDruid, which keeps the 6 that
				// came from the Druid.
				match.Inflict(match.HeroOf(0), CurrentHealth, 9);
				match.Inflict(match.HeroOf(0), RadCounter, -2);
			},
			{{"GainPlimptonium", 5}, {"GainGold", 3}, {"SetPlimpOnFire", 1}},
			{{"LBGainPlimptonium", 1}, {"LBSetPlimpOnFire", 1}, {"LBGivePlimpShield", 4}, {"LBHealWithDruid", 6},
				{"LBUseRadToken", 2}}},
		{"monkeys",
			[](TrackedMatch& match) {
				match.GiveChild(match.HeroOf(0), "Pickles");
				SetVariables(match.HeroOf(0), {{CurrentPlimptonium, 5}, {SecondAbilityPlimptoniumCap, 5}});
				// LBMaxWizardDamage takes the 7 that the monkey holds, not the announced change of
				// 1. The Juggler's higher 20 is ignored because it is no wizard.
				auto& wizard = match.PlaceMonkey(0, "WizardMonkey", 0, {{BasicDamage, 7}});
				auto& other = match.PlaceMonkey(0, "Juggler", 1, {{BasicDamage, 20}});
				for (auto* monkey : {&wizard, &other}) {
					match.Inflict(*monkey, BasicDamage, 1);
					match.Inflict(*monkey, CurrentAmmo, 1);
				}
				match.Inflict(wizard, TempAmmo, -1);
			},
			{}, {{"LBMaxWizardDamage", 7}, {"LBMaxAmmo", 3}, {"LBPickleReload", 2}, {"LBPyrelBuffMonkeyAmmo", 1}},
			HeroId::Pyralis},
		{"hits on Plimps",
			[](TrackedMatch& match) {
				auto& wolf = match.PlaceMonkey(0, "Juggler");
				// A hit that does not pop still adds its 1 damage: 1 + 5 + 2 + 3 = 11 for the
				// turn. The pop by the wolf below is the one that PopWithMilitaryMonkey counts.
				match.sim.onPlimpDamagedActions.Fire(match.PlacePlimp(1, "Puffling"), wolf, 1, false, DamageSource::Monkey, 1);
				match.Pop(wolf, 5);
				match.Pop(match.HeroOf(0), 2, DamageSource::HeroAbilityTwo);
				match.Pop(match.GiveChild(match.HeroOf(0), "Spyglass"), 3, DamageSource::Power);
				match.Pop(match.HeroOf(1), 50, DamageSource::HeroAbilityOne);
			},
			{{"MaxDamageInOneTurn", 11}, {"PopWithMilitaryMonkey", 1}, {"PopWithHeroAbility", 1}},
			{{"LBMaxDamageInTurn", 11}, {"LBPopWithWolf", 1}, {"LBPlimpSnipe", 1}}},
		{"deaths of Plimps",
			[](TrackedMatch& match) {
				// The last RedPlimp belongs to side 0, and losing an own Plimp is no pop, hence 2
				// in total and 1 red.
				for (const auto& [side, name] : {std::pair(1, "RedPlimp"), {1, "Puffling"}, {0, "RedPlimp"}})
					match.sim.onPlimpDestroyedActions.Fire(match.PlacePlimp(side, name));
			},
			{{"PopPlimp", 2}, {"PopRedPlimp", 1}}, {{"LBPopPlimp", 2}, {"LBPopWithHarrow", 2}}},
		{"hits on heroes",
			[](TrackedMatch& match) {
				match.sim.onHeroDamagedActions.Fire(match.HeroOf(1), match.HeroOf(0), 3, false, DamageSource::Plimp, 3);
				match.sim.onHeroDamagedActions.Fire(match.HeroOf(0), match.HeroOf(1), 50, false, DamageSource::Plimp, 50);
				++match.sim.currentRound;
				// The new round keeps the hits apart: 3 + 9 = 12 in total, but 9 as the best turn.
				// Overkill is the damage beyond the health that was lost, 9 - 4 = 5.
				match.sim.onHeroDamagedActions.Fire(match.HeroOf(1), match.HeroOf(0), 9, true, DamageSource::Plimp, 4);
			},
			{{"DealHeroDamage", 12}, {"MaxHeroDamageInOneTurn", 9}, {"MaxOverkillHeroDamage", 5}}},
	};
	for (const Case& test : cases) {
		// The same deeds are played in three kinds of match, and a tutorial must leave the counts
		// empty.
		const std::pair<GameInfo, Wallet> games[] = {{GameInfo::FakeRankedDuel, test.everywhere},
			{kBattleground, Plus(test.everywhere, test.inBattleground)}, {{GameType::Tutorial}, {}}};
		for (const auto& [game, expected] : games) {
			TrackedMatch match(game, test.hero);
			test.act(match);
			EXPECT_EQ(Counted(match.progress), expected) << test.name << " in " << ToString(game.GameType);
		}
	}
}

TEST(ResultTrackers, RecordTheEndByKindOfMatch)
{
	const Wallet played = {{"PlayGame", 1}, {"PlayGameWithHero:1", 1}};
	// A result also writes a 0 for the opposite streak, because that 0 is what later ends a stored
	// one.
	const Wallet won =
		Plus(played, {{"WinGame", 1}, {"WinGameWithHero:1", 1}, {"WinGameOnMap:0", 1}, {"WinStreak", 1}, {"LossStreak", 0}});
	const Wallet lost = Plus(played, {{"LoseGame", 1}, {"LoseGameWithHero:1", 1}, {"WinStreak", 0}, {"LossStreak", 1}});
	// Private matches and training do not even count as played. A draw mentions neither WinStreak
	// nor LossStreak, so it leaves both as they were. Side 0 is the tracked one, which makes
	// winner 1 a loss.
	const std::tuple<GameInfo, std::optional<int>, Wallet> cases[] = {
		{GameInfo::PrivateMatch, 0, {}},
		{GameInfo::Training, 0, {}},
		{GameInfo::RankedDuel, 0, Plus(won, {{"RankedWin", 1}, {"RankedWinStreak", 1}})},
		{GameInfo::FakeRankedDuel, 1, Plus(lost, {{"RankedLoss", 1}, {"RankedWinStreak", 0}})},
		{GameInfo::RankedSeason, 0,
			Plus(won, {{"RankedSeasonWin", 1}, {"RankedSeasonWinStreak", 1}, {"RankedSeasonWinWithHero:1", 1}})},
		{GameInfo::RankedSeason, std::nullopt, Plus(played, {{"DrawGame", 1}, {"RankedSeasonDraw", 1}})},
		{{GameType::DailyChallenge}, 0, Plus(won, {{"WinDailyChallenge", 1}})},
		{GameInfo::BossBattle, 0, Plus(won, {{"WinBossBattle", 1}})},
		{{GameType::Adventure, CampaignId::LunetTheAmazing, CampaignStepId::Battle2}, 0,
			Plus(won, {{"LunetPrologueCompleted", 2}})},
		{kBattleground, 0, Plus(won, {{"LBBeatHarrow", 1}})},
		{{GameType::Adventure, CampaignId::LancersBattleground, CampaignStepId::LancersBattleFinal}, 0,
			Plus(won,
				{{"LBBeatHarrow", 1}, {"LBCampaignCompleted", 1}, {"LBBeatFinalMinion:1", 1}, {"LBBeatWithHero:1", 1},
					{"LBWinWithIdol", 1}})},
	};
	for (const auto& [game, winner, expected] : cases) {
		// The opponent is Harrow too, which is why a battleground win also gives LBBeatHarrow.
		TrackedMatch match(game, HeroId::Harrow, HeroId::Harrow);
		// The Idol is present in all rows, yet LBWinWithIdol is expected for the final battle
		// alone.
		match.GiveChild(match.HeroOf(0), "Idol");
		match.End(winner);
		EXPECT_EQ(Counted(match.progress), expected) << ToString(game.GameType);
	}
}

TEST(ResultTrackers, AWinIsCloseAtFiveHealthAndCustomWhenAStartersCardDiffers)
{
	using Cards = OrderedMap<CardId, int>;
	// Health of 5 is still close and 6 is not. Harrow's starter holds 20 Puffling, so 21 make the
	// deck custom, while a PinPrick, which is in neither starter deck, does not.
	const std::tuple<Cards, int, bool, bool> cases[] = {
		{{{CardId::Puffling, 20}}, 5, true, false},
		{{{CardId::Puffling, 21}}, 6, false, true},
		{{{CardId::Lookout, 20}, {CardId::PinPrick, 1}}, 6, false, false},
	};
	for (const auto& [cards, health, isClose, isCustom] : cases) {
		MatchOptions options{.gameInfo = kBattleground};
		options.setups[0].deck.Cards = cards;
		TestMatch match(kRecords, options);
		const auto& progress = match.sim.Create<PlayerProgressStats>(match.sim, match.Side(0));
		match.Side(0).SetPlayerHealth(health);
		// The concession ends the match at once, so the health has to be set before it.
		match.Side(1).PlayerConcede();
		EXPECT_EQ(Counted(progress).contains("WinGameWithLowHealth"), isClose);
		EXPECT_EQ(progress.GetCustomDeckWins(), isCustom ? 1 : 0);
	}
}

TEST(ResultTrackers, ABossKeepsItsLastPhaseAndTheHealthThatItLost)
{
	TrackedMatch match(GameInfo::BossBattle, HeroId::Harrow, HeroId::DreadPlimpArmouredCore);
	for (const int phase : {3, 2})
		match.sim.onBossPhaseChangeActions.Fire(&match.HeroOf(1), phase);
	// The blow deals 9 but takes 4 health, and BossDamage records the 4. Both boss statistics are
	// there without an end of the match.
	match.sim.onHeroDamagedActions.Fire(match.HeroOf(1), match.HeroOf(0), 9, false, DamageSource::Plimp, 4);
	EXPECT_EQ(Counted(match.progress).at("BeatBossPhase:1"), 1);
	EXPECT_EQ(Counted(match.progress).at("BossDamage:1"), 4);
}

TEST(StatUpdates, OfATutorialHoldOnlyItsSteps)
{
	TrackedMatch match({GameType::Tutorial});
	match.sim.onProgressTurnActions.Fire(match.Side(1));
	// Campaign1 and Campaign2 have a statistic for their steps; Campaign3 has none and leaves no
	// trace in the updates.
	for (const CampaignId campaign : {CampaignId::Campaign1, CampaignId::Campaign2, CampaignId::Campaign3})
		match.sim.onTutorialStepCompleteActions.Fire(match.Side(0), campaign, CampaignStepId::StarterCampaign1_Step2);
	match.End(0);

	// Side 0 has won and a losing streak of 2 is stored, but a tutorial must not end it, so the
	// targets stay empty.
	const StatUpdates updates = match.progress.CalculateStatUpdates(match.sim.gameInfo, {{"LossStreak", 2}});
	EXPECT_EQ(updates.incremental, (Wallet{{"CompleteTutorialOneStep:59", 1}, {"CompleteTutorialTwoStep:59", 1}}));
	EXPECT_EQ(updates.targets, Wallet());
	EXPECT_EQ(match.progress.GetTurnsProgressed(), 1);
	EXPECT_EQ(match.progress.GetTutorialOneStepsCompleted(), std::vector<std::string>{"CompleteTutorialOneStep:59"});
}

TEST(StatUpdates, AddTalliesRaiseBestsAndContinueOrEndStreaks)
{
	TestMatch match;
	PlayerProgressStats& progress = match.sim.Create<PlayerProgressStats>(match.sim, match.Side(0));
	using enum StatType;
	for (const auto& [type, count] : {std::pair(DrawCard, 4), {PopPlimp, 0}, {MaxDamageInOneTurn, 5}, {MaxHeroDamageInOneTurn, 5},
			 {WinStreak, 2}, {LossStreak, 0}, {RankedWinStreak, 0}})
		progress.GetOrCreate(type, count);

	// An unchanged best of 5 is left out, while 5 against a stored 4 is written. The winning
	// streak goes on, 3 + 2 = 5, and the losing streak drops from 3 to 0. Zeros with nothing
	// stored to change, as for PopPlimp and RankedWinStreak, are omitted.
	const StatUpdates updates = progress.CalculateStatUpdates(GameInfo::RankedDuel,
		{{"DrawCard", 10}, {"MaxDamageInOneTurn", 5}, {"MaxHeroDamageInOneTurn", 4}, {"WinStreak", 3}, {"LossStreak", 3}});
	EXPECT_EQ(updates.incremental, (Wallet{{"DrawCard", 4}}));
	EXPECT_EQ(updates.targets, (Wallet{{"MaxHeroDamageInOneTurn", 5}, {"WinStreak", 5}, {"LossStreak", 0}}));
}

TEST(Trackers, ChangeNoRecordOfRealMatchesAndHearEveryEventOfPlayInThem)
{
	GameData::Shipped().Install();
	std::set<StatType> counted;
	// Plays one match to its end and returns its events as bytes. With the same seed the two
	// variants differ just in the tracker, so unequal bytes mean that it interfered with play.
	// Tracked matches also add the types they saw to the shared set.
	const auto play = [&](int seed, bool isTracked) {
		MatchOptions options = RandomMatchOptions(seed);
		options.gameInfo = kBattleground;
		HeadlessMatch match(options);
		const auto* progress = isTracked ? &match.sim.Create<PlayerProgressStats>(match.sim, match.Side(0)) : nullptr;
		for (RandomDriver driver(match, seed); !match.sim.matchEnded;)
			driver.Step();
		for (const IStatWrapper& stat : progress ? progress->StatWrappers : std::deque<IStatWrapper>())
			counted.insert(stat.id.type);
		return match.EventBytes();
	};
	for (int seed = 1; seed <= 30; ++seed)
		ASSERT_EQ(play(seed, true), play(seed, false)) << "seed " << seed;

	// Some take a few more matches, as random decks hold few cards of each kind.
	using enum StatType;
	// The set is kept from type to type, so a type already met costs no further match. The others
	// get up to 270 more seeds before the check fails.
	for (const StatType type : {PlayCard, DrawCard, UseHeroAbility, UsePlimptonium, GainPlimptonium, GainGold, SetPlimpOnFire,
			 PopPlimp, PopWithPrimaryMonkey, PopWithHeroAbility, DealHeroDamage, MaxOverkillHeroDamage, WinGame, LoseGame}) {
		for (int seed = 31; seed <= 300 && !counted.contains(type); ++seed)
			play(seed, true);
		EXPECT_TRUE(counted.contains(type)) << ToString(type);
	}
}
