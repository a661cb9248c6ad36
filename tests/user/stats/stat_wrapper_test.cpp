/*
 * Checks the text form of statistics and the objectives that are computed from them. A key such as
 * "CraftCard:3" is parsed into a wrapper with a type, parameters and a count, and can be written
 * back in one plain form. Objectives then read a shared list of such wrappers through
 * Objective::playerStats and add up those that match their filter.
 */
#include "data/match_records.h"
#include "support/support.h"
#include "user/stats/objectives.h"

namespace {

using Stats = std::vector<std::pair<std::string, int>>;

// Calling value() makes a malformed key in a test's table throw instead of being left out of the
// sums.
std::vector<IStatWrapper> Parsed(const Stats& stats)
{
	std::vector<IStatWrapper> wrappers;
	for (const auto& [key, count] : stats)
		wrappers.push_back(IStatWrapper::Deserialize(key, count).value());
	return wrappers;
}

// Takes a pointer to member, so one helper can set the filter of any objective type. The result
// comes from Objective::playerStats, which has to be set first.
template <class Kind, class Field, class Value>
int ProgressWith(Field Kind::* field, Value value)
{
	Kind objective;
	objective.*field = value;
	return objective.GetProgress();
}

} // namespace

TEST(StatKeys, AreWrittenBackInTheirPlainForm)
{
	// Reading also tidies: a numeric type such as 10 becomes its name, surplus parameters are
	// dropped, and a hero's name becomes its number. Counts are brought into range as well, so -3
	// for LBMaxAmmo becomes 0 and 5 for LBBeatWithHero becomes 1.
	const std::pair<IStatWrapper::Serialized, IStatWrapper::Serialized> cases[] = {
		{{"WinGame:5", 3}, {"WinGame", 3}},
		{{"10", 4}, {"WinGame", 4}},
		{{"UseHeroAbility:2:9", 1}, {"UseHeroAbility:2", 1}},
		{{"WinGameWithHero:77", 1}, {"WinGameWithHero:77", 1}},
		{{"WinGameWithHero:Harrow", 1}, {"WinGameWithHero:1", 1}},
		{{"WinGameOnMap:-1", 1}, {"WinGameOnMap:-1", 1}},
		{{"BossDamage:1003", 9}, {"BossDamage:1003", 9}},
		{{"MaxDamageInOneTurn", 40}, {"MaxDamageInOneTurn", 40}},
		{{"LBMaxAmmo", -3}, {"LBMaxAmmo", 0}},
		{{"LBBeatWithHero:7", 5}, {"LBBeatWithHero:7", 1}},
	};
	for (const auto& [stored, written] : cases)
		EXPECT_EQ(IStatWrapper::Deserialize(stored.statKey, stored.count).value().Serialize(), written) << stored.statKey;
}

TEST(StatKeys, MalformedOnesArePassedOverAndOnlyUnknownTypesAreLogged)
{
	for (const char* key : {"", "winGame", "PlayCard", "PlayCard:", "PlayCard:x", "PlayCard:70000", "UseHeroAbility:Harrow"})
		EXPECT_FALSE(IStatWrapper::Deserialize(key, 1)) << key;

	LogCapture log;
	EXPECT_FALSE(IStatWrapper::Deserialize("Unkown", 1));
	EXPECT_FALSE(IStatWrapper::Deserialize("99", 1));
	EXPECT_EQ(log.Count("Missing case for StatType.99!"), 1);
	// The key has 23 + 1 + 5 + 1 + 4 = 34 characters. It is still returned whole; the excess
	// length is just logged.
	EXPECT_EQ(IStatWrapper::GetStatKey(StatType::CompleteTutorialOneStep, {12345, -678}), "CompleteTutorialOneStep:12345:-678");
	EXPECT_EQ(log.Count("Generated invalid length (34) stat key!"), 1);
	EXPECT_EQ(IStatWrapper({StatType::WinGame, HeroId::Harrow}).StatKey(), "WinGame");
	EXPECT_EQ(log.Count("WinGame takes no parameter"), 1);
}

// Wallets hold these for good: a type that changed its kind would corrupt the stored counts.
TEST(StatKinds, AreFixedForEveryType)
{
	std::map<StatKind, std::vector<int>> byKind;
	for (const StatType type : EnumValues<StatType>())
		byKind[IStatWrapper(type).Kind()].push_back(static_cast<int>(type));
	EXPECT_EQ(byKind[StatKind::Target], (std::vector{24, 29, 30, 31, 43, 44, 49, 51, 52, 57, 59, 62, 65, 68}));
	EXPECT_EQ(byKind[StatKind::Streak], (std::vector{32, 36, 40, 41}));
}

TEST(StatWrapper, AMaximumOfOneTurnIsTheLargestSumOfAnyTurn)
{
	IStatWrapper damage(StatType::MaxDamageInOneTurn);
	// Turn 2 gets 5 and later 4, with turn 3 in between, so sums have to be kept per turn: 5 + 4 =
	// 9 beats 7.
	for (const auto& [turn, amount] : {std::pair(2, 5), {3, 7}, {2, 4}})
		damage.Increment(turn, amount);
	EXPECT_EQ(damage.count, 9);
}

TEST(Objectives, AddUpTheStatisticsThatPassTheirFilter)
{
	EXPECT_EQ(WinGameObjective().GetProgress(), 0);

	const auto stats = Parsed({{"CraftCard:1", 4}, {"CraftCard:3", 2}, {"PlayMonkeyCardType:0", 50}, {"PlayMonkeyCardType:1", 3},
		{"PlayMonkeyCardType:3", 5}, {"UseHeroAbility:1", 6}, {"UseHeroAbility:3", 1}, {"PopWithMagicMonkey", 8},
		{"WinGameOnMap:0", 2}, {"WinGameOnMap:2", 7}, {"WinGameWithHero:2", 9}, {"DealHeroDamage", 120},
		{"MaxHeroDamageInOneTurn", 15}, {"PlayCard:1", INT32_MAX}, {"PlayCard:2", 1}});
	Objective::playerStats = [&] { return std::span(stats); };
	MapData rooftops;
	rooftops.uniqueId = 2;

	EXPECT_EQ(ProgressWith(&CraftCardObjective::rarityToCheck, Rarity::None), 6);
	EXPECT_EQ(ProgressWith(&CraftCardObjective::rarityToCheck, Rarity::Rare), 2);
	// None stands for any type of monkey but leaves out the entry stored under 0: 3 + 5 = 8,
	// without the 50.
	EXPECT_EQ(ProgressWith(&PlayMonkeyObjective::typeToCheck, MonkeyType::None), 8);
	EXPECT_EQ(ProgressWith(&PlayMonkeyObjective::typeToCheck, MonkeyType::Magic), 5);
	// No value matches no ability and gives 0, while an empty list matches all of them: 6 + 1 = 7.
	EXPECT_EQ(ProgressWith(&HeroAbilityUsedObjective::abilityIndex, std::nullopt), 0);
	EXPECT_EQ(ProgressWith(&HeroAbilityUsedObjective::abilityIndex, std::vector<int>()), 7);
	EXPECT_EQ(ProgressWith(&HeroAbilityUsedObjective::abilityIndex, std::vector{2, 3}), 1);
	EXPECT_EQ(ProgressWith(&PopPlimpWithMonkeyTypeObjective::typeToCheck, MonkeyType::Magic), 8);
	EXPECT_EQ(ProgressWith(&PopPlimpWithMonkeyTypeObjective::typeToCheck, MonkeyType::Support), 0);
	EXPECT_EQ(ProgressWith(&WinGameOnMapObjective::map, &rooftops), 7);
	// Without a map the result is 0, not the 2 wins stored for map 0.
	EXPECT_EQ(ProgressWith(&WinGameOnMapObjective::map, nullptr), 0);
	EXPECT_EQ(ProgressWith(&WinGameWithHeroObjective::heroToCheck, HeroId::Pyralis), 9);
	EXPECT_EQ(DealHeroDamageSingleTurnObjective().GetProgress(), 120);
	// INT32_MAX + 1 stops at the top of the range instead of wrapping round to a negative number.
	EXPECT_EQ(PlayCardObjective().GetProgress(), INT32_MAX);
}
