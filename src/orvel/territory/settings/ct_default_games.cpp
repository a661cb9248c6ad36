/*
 * Builds default game settings for territory tiles, one function for each pairing of tile kind and
 * game. The proportion is the weight by which GetRandomGameType picks among the games on offer,
 * and it adds up to 1 within each name prefix. Fields left out keep their struct's defaults, and
 * designated initialisers must follow the order of declaration. Where both are set,
 * hardLimitMaxRound is never below the top of totalRounds. The picks are seeded, so a changed
 * weight or a reordered weighted list changes what an existing seed yields.
 */
#include "orvel/territory/settings/ct_defaults.h"

namespace Orvel::CtDefaults {
namespace {

using enum TerritoryContestMapMode;
using Range = CTGameSettingRangeLimit;
using StartingRounds = std::vector<CTGameSettingRangeLimitProportion>;
using MapModes = OrderedMap<TerritoryContestMapMode, float>;

// Returned by value, so BannedBossMaps can extend its list without changing that of the other
// games.
Vessa::Texts BannedMaps()
{
	return {"AshFlats", "BoneQuarry", "CrowSteps", "DryGulch", "EmberPass"};
}

// The common five maps and two more. A map added to BannedMaps is thereby banned for bosses too.
Vessa::Texts BannedBossMaps()
{
	Vessa::Texts maps = BannedMaps();
	maps.insert(maps.end(), {"FlintRidge", "GorseHeath"});
	return maps;
}

// Keeps boss chances and spawn rounds the same for both boss games, which differ here only in the
// tier weights. Both callers pass weights that add up to 1: 0.4 with 0.6, and 0.7 with 0.3.
CTGameSettingBosses Bosses(float oneTier, float twoTiers)
{
	return {
		.bossChances = CTGameSettingBosses::kDefaultBossChances(),
		.oneTier = oneTier,
		.twoTiers = twoTiers,
		.spawnRounds = CTGameSettingBosses::kDefaultCheckpointRounds(),
	};
}

} // namespace

// Two tower weights are set, perTowerCap and maxTowers at 0.5 each. The regular weight keeps its
// struct's default, and its type range is written as 0 to 0. The top of totalRounds equals
// hardLimitMaxRound, so a longer range needs a higher limit as well.
TerritoryContestGameSettings BANNER_Race()
{
	// Map modes are weighed in the order listed: a draw of 0.85 leaves 0.05 after None's 0.8, and
	// Reverse's 0.1 uses that up. The modifier weights 0.7, 0.15 and 0.15 make 1, so raising one
	// means lowering another.
	return {
		.proportion = 0.3f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.1f, .defined = 0.35f, .none = 0.55f},
		.towers = CTGameSettingTowers{.regularTowerTypes = Range{0, 0},
			.perTowerCap = 0.5f,
			.perTowerCapTowerTypes = Range{6, 7},
			.perTowerMinCount = 1,
			.perTowerMaxCount = 6,
			.perTowerCapMapTotal = Range{10, 14},
			.maxTowers = 0.5f,
			.maxTowersTowerTypes = Range{6, 7},
			.maxTowersMapTotal = Range{10, 15}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.3f, .intermediate = 0.5f, .advanced = 0.2f},
		.mapBlacklist = BannedMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.medium = 1},
		.rounds =
			CTGameSettingRounds{
				.startingRound = StartingRounds{{1, 10, 1}}, .totalRounds = Range{50, 80}, .hardLimitMaxRound = 80},
		.mapModeProportions = MapModes{{None, 0.8f}, {Reverse, 0.1f}, {DoubleHpGargants, 0.1f}},
		.modifiers = CTGameSettingModifiers{.noModifiers = 0.7f,
			.gargantSpeed = 0.15f,
			.gargantSpeedRange = Range{1, 5},
			.gargantHealth = 0.15f,
			.gargantHealthRange = Range{2, 10}},
		.noSellingFrequency = 0.08f,
	};
}

TerritoryContestGameSettings BANNER_LeastCash()
{
	// Starting rounds are weighted entries: a draw of 0.5 falls within the 0.8 of the 1 to 6
	// entry, while 0.9 leaves 0.1 after it and so reaches 7 to 15. The six modifier weights add up
	// to 1.
	return {
		.proportion = 0.2f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.05f, .defined = 0.35f, .none = 0.6f},
		.towers = CTGameSettingTowers{.regular = 0.2f,
			.regularTowerTypes = Range{5, 6},
			.perTowerCap = 0.8f,
			.perTowerCapTowerTypes = Range{5, 7},
			.perTowerMinCount = 1,
			.perTowerMaxCount = 6,
			.perTowerCapMapTotal = Range{10, 14},
			.maxTowersTowerTypes = Range{0, 0},
			.maxTowersMapTotal = Range{0, 0}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.1f, .intermediate = 0.6f, .advanced = 0.3f},
		.mapBlacklist = BannedMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.medium = 0.6f, .hard = 0.4f},
		.rounds = CTGameSettingRounds{.startingRound = StartingRounds{{1, 6, 0.8f}, {7, 15, 0.2f}},
			.totalRounds = Range{40, 85},
			.hardLimitMaxRound = 100},
		.mapModeProportions = MapModes{{None, 0.85f}, {Reverse, 0.15f}},
		.modifiers = CTGameSettingModifiers{.noModifiers = 0.45f,
			.gargantSpeed = 0.05f,
			.gargantSpeedRange = Range{5, 10},
			.gargantHealth = 0.05f,
			.gargantHealthRange = Range{10, 15},
			.plimpSpeed = 0.2f,
			.plimpSpeedRange = Range{5, 10},
			.clayHealth = 0.1f,
			.clayHealthRange = Range{40, 100},
			.regrowRate = 0.15f,
			.regrowRateRange = Range{10, 50}},
		.noSellingFrequency = 0.08f,
	};
}

// Against BANNER_LeastCash, noModifiers gives up 0.1 and regrowRate gains it, so the six modifier
// weights still make 1. All three tower weights are set here: 0.1, 0.5 and 0.4.
TerritoryContestGameSettings BANNER_LeastTiers()
{
	// The later starting entry is wider and likelier than in BANNER_LeastCash. A draw of 0.75
	// passes the first entry's 0.7 and gives 7 to 20, where the other game would still give 1 to
	// 6.
	return {
		.proportion = 0.2f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.15f, .defined = 0.25f, .none = 0.6f},
		.towers = CTGameSettingTowers{.regular = 0.1f,
			.regularTowerTypes = Range{5, 6},
			.perTowerCap = 0.5f,
			.perTowerCapTowerTypes = Range{5, 7},
			.perTowerMinCount = 1,
			.perTowerMaxCount = 6,
			.perTowerCapMapTotal = Range{10, 15},
			.maxTowers = 0.4f,
			.maxTowersTowerTypes = Range{6, 7},
			.maxTowersMapTotal = Range{8, 12}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.5f, .intermediate = 0.5f},
		.mapBlacklist = BannedMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.medium = 0.7f, .hard = 0.3f},
		.rounds = CTGameSettingRounds{.startingRound = StartingRounds{{1, 6, 0.7f}, {7, 20, 0.3f}},
			.totalRounds = Range{40, 85},
			.hardLimitMaxRound = 100},
		.mapModeProportions = MapModes{{None, 0.85f}, {Reverse, 0.15f}},
		.modifiers = CTGameSettingModifiers{.noModifiers = 0.35f,
			.gargantSpeed = 0.05f,
			.gargantSpeedRange = Range{5, 10},
			.gargantHealth = 0.05f,
			.gargantHealthRange = Range{10, 15},
			.plimpSpeed = 0.2f,
			.plimpSpeedRange = Range{5, 10},
			.clayHealth = 0.1f,
			.clayHealthRange = Range{40, 100},
			.regrowRate = 0.25f,
			.regrowRateRange = Range{10, 50}},
		.noSellingFrequency = 0.08f,
	};
}

// A boss game takes the longer blacklist and a bosses section, and leaves modifiers, totalRounds
// and hardLimitMaxRound unset. The three tower type ranges are all 6 to 6, so that range is the
// same whichever tower weight is drawn.
TerritoryContestGameSettings BANNER_Boss()
{
	// The 0 for noSellingFrequency is written out, so it does not depend on the struct's default.
	// A single starting entry wins whatever the draw, but a weighted pick still uses up one draw
	// for it.
	return {
		.proportion = 0.3f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.1f, .defined = 0.45f, .none = 0.45f},
		.towers = CTGameSettingTowers{.regular = 0.2f,
			.regularTowerTypes = Range{6, 6},
			.perTowerCap = 0.4f,
			.perTowerCapTowerTypes = Range{6, 6},
			.perTowerMinCount = 2,
			.perTowerMaxCount = 6,
			.perTowerCapMapTotal = Range{12, 16},
			.maxTowers = 0.4f,
			.maxTowersTowerTypes = Range{6, 6},
			.maxTowersMapTotal = Range{10, 12}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.5f, .intermediate = 0.5f},
		.mapBlacklist = BannedBossMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.easy = 1},
		.rounds = CTGameSettingRounds{.startingRound = StartingRounds{{1, 5, 1}}},
		.bosses = Bosses(0.4f, 0.6f),
		.mapModeProportions = MapModes{{None, 0.95f}, {Reverse, 0.05f}},
		.noSellingFrequency = 0,
	};
}

// No startingRound is given, so the default holds, as in the other regular games. With noModifiers
// at the full 1, switching a modifier on takes a weight and a range for it and a lower
// noModifiers.
TerritoryContestGameSettings REGULAR_Race()
{
	// The regular weights are 0.2, 0.4, 0.4 and 0. Where the race game is erased from these four,
	// the total falls to 0.8 and the two least games come up half the time each.
	return {
		.proportion = 0.2f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.1f, .defined = 0.45f, .none = 0.45f},
		.towers = CTGameSettingTowers{.regular = 0.3f,
			.regularTowerTypes = Range{7, 7},
			.perTowerCap = 0.4f,
			.perTowerCapTowerTypes = Range{8, 8},
			.perTowerMinCount = 2,
			.perTowerMaxCount = 6,
			.perTowerCapMapTotal = Range{14, 18},
			.maxTowers = 0.3f,
			.maxTowersTowerTypes = Range{7, 7},
			.maxTowersMapTotal = Range{12, 20}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.7f, .intermediate = 0.3f},
		.mapBlacklist = BannedMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.medium = 1},
		.rounds = CTGameSettingRounds{.totalRounds = Range{50, 70}, .hardLimitMaxRound = 80},
		.mapModeProportions = MapModes{{None, 0.85f}, {Reverse, 0.1f}, {DoubleHpGargants, 0.05f}},
		.modifiers = CTGameSettingModifiers{.noModifiers = 1},
		.noSellingFrequency = 0.01f,
	};
}

// Differs from REGULAR_LeastTiers only in the hero weights, the type ranges of perTowerCap and
// maxTowers, and the maxTowers total. A change to any other field has to be made in both if they
// are to stay alike.
TerritoryContestGameSettings REGULAR_LeastCash()
{
	return {
		.proportion = 0.4f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.2f, .defined = 0.35f, .none = 0.45f},
		.towers = CTGameSettingTowers{.regular = 0.3f,
			.regularTowerTypes = Range{6, 7},
			.perTowerCap = 0.4f,
			.perTowerCapTowerTypes = Range{6, 7},
			.perTowerMinCount = 2,
			.perTowerMaxCount = 5,
			.perTowerCapMapTotal = Range{14, 18},
			.maxTowers = 0.3f,
			.maxTowersTowerTypes = Range{6, 7},
			.maxTowersMapTotal = Range{10, 15}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.5f, .intermediate = 0.5f},
		.mapBlacklist = BannedMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.medium = 1},
		.rounds = CTGameSettingRounds{.totalRounds = Range{38, 50}, .hardLimitMaxRound = 89},
		.mapModeProportions = MapModes{{None, 0.95f}, {Reverse, 0.05f}},
		.modifiers = CTGameSettingModifiers{.noModifiers = 0.8f,
			.gargantHealth = 0.1f,
			.gargantHealthRange = Range{1, 5},
			.plimpSpeed = 0.1f,
			.plimpSpeedRange = Range{5, 10}},
		.noSellingFrequency = 0.01f,
	};
}

// The playerChosen weight is twice that of REGULAR_LeastCash; defined and none are lower, which
// keeps the sum at 1. The maxTowers total starts at 15, where the other game's ends.
TerritoryContestGameSettings REGULAR_LeastTiers()
{
	return {
		.proportion = 0.4f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.4f, .defined = 0.2f, .none = 0.4f},
		.towers = CTGameSettingTowers{.regular = 0.3f,
			.regularTowerTypes = Range{6, 7},
			.perTowerCap = 0.4f,
			.perTowerCapTowerTypes = Range{6, 6},
			.perTowerMinCount = 2,
			.perTowerMaxCount = 5,
			.perTowerCapMapTotal = Range{14, 18},
			.maxTowers = 0.3f,
			.maxTowersTowerTypes = Range{6, 6},
			.maxTowersMapTotal = Range{15, 20}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.5f, .intermediate = 0.5f},
		.mapBlacklist = BannedMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.medium = 1},
		.rounds = CTGameSettingRounds{.totalRounds = Range{38, 50}, .hardLimitMaxRound = 89},
		.mapModeProportions = MapModes{{None, 0.95f}, {Reverse, 0.05f}},
		.modifiers = CTGameSettingModifiers{.noModifiers = 0.8f,
			.gargantHealth = 0.1f,
			.gargantHealthRange = Range{1, 5},
			.plimpSpeed = 0.1f,
			.plimpSpeedRange = Range{5, 10}},
		.noSellingFrequency = 0.01f,
	};
}

// A weight of 0 keeps this game out of the draw, because DrawItem skips chances that are not above
// 0. Raising the weight alone would offer a game with struct defaults in every other field, so
// those need values first.
TerritoryContestGameSettings REGULAR_Boss()
{
	return {.proportion = 0};
}

// The tower weights favour perTowerCap, 0.7 against 0.1 and 0.2. The rounds are those of
// BANNER_Race. DoubleHpGargants is not listed and so cannot be picked; adding it means taking its
// weight from None or Reverse to keep the sum at 1.
TerritoryContestGameSettings RELIC_Race()
{
	// Each gargant modifier weighs 0.25, against 0.15 in BANNER_Race, and the ranges reach
	// further, to 10 and 15.
	return {
		.proportion = 0.2f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.1f, .defined = 0.45f, .none = 0.45f},
		.towers = CTGameSettingTowers{.regular = 0.1f,
			.regularTowerTypes = Range{6, 7},
			.perTowerCap = 0.7f,
			.perTowerCapTowerTypes = Range{6, 7},
			.perTowerMinCount = 1,
			.perTowerMaxCount = 6,
			.perTowerCapMapTotal = Range{11, 15},
			.maxTowers = 0.2f,
			.maxTowersTowerTypes = Range{6, 7},
			.maxTowersMapTotal = Range{10, 15}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.5f, .intermediate = 0.5f},
		.mapBlacklist = BannedMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.medium = 1},
		.rounds =
			CTGameSettingRounds{
				.startingRound = StartingRounds{{1, 10, 1}}, .totalRounds = Range{50, 80}, .hardLimitMaxRound = 80},
		.mapModeProportions = MapModes{{None, 0.9f}, {Reverse, 0.1f}},
		.modifiers = CTGameSettingModifiers{.noModifiers = 0.5f,
			.gargantSpeed = 0.25f,
			.gargantSpeedRange = Range{5, 10},
			.gargantHealth = 0.25f,
			.gargantHealthRange = Range{5, 15}},
		.noSellingFrequency = 0.05f,
	};
}

// Has the same modifiers as BANNER_LeastCash and likewise leaves maxTowers without a weight. The
// later starting entry weighs 0.3 here, not 0.2, so a draw of 0.75 gives 7 to 15.
TerritoryContestGameSettings RELIC_LeastCash()
{
	return {
		.proportion = 0.3f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.2f, .defined = 0.3f, .none = 0.5f},
		.towers = CTGameSettingTowers{.regular = 0.2f,
			.regularTowerTypes = Range{5, 6},
			.perTowerCap = 0.8f,
			.perTowerCapTowerTypes = Range{6, 7},
			.perTowerMinCount = 1,
			.perTowerMaxCount = 6,
			.perTowerCapMapTotal = Range{11, 15},
			.maxTowersTowerTypes = Range{0, 0},
			.maxTowersMapTotal = Range{0, 0}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.4f, .intermediate = 0.5f, .advanced = 0.1f},
		.mapBlacklist = BannedMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.medium = 0.6f, .hard = 0.4f},
		.rounds = CTGameSettingRounds{.startingRound = StartingRounds{{1, 6, 0.7f}, {7, 15, 0.3f}},
			.totalRounds = Range{40, 85},
			.hardLimitMaxRound = 100},
		.mapModeProportions = MapModes{{None, 0.9f}, {Reverse, 0.1f}},
		.modifiers = CTGameSettingModifiers{.noModifiers = 0.45f,
			.gargantSpeed = 0.05f,
			.gargantSpeedRange = Range{5, 10},
			.gargantHealth = 0.05f,
			.gargantHealthRange = Range{10, 15},
			.plimpSpeed = 0.2f,
			.plimpSpeedRange = Range{5, 10},
			.clayHealth = 0.1f,
			.clayHealthRange = Range{40, 100},
			.regrowRate = 0.15f,
			.regrowRateRange = Range{10, 50}},
		.noSellingFrequency = 0.05f,
	};
}

// Has the same modifiers and starting entries as BANNER_LeastTiers, but the entries weigh 0.6 and
// 0.4. A draw of 0.65 gives 7 to 20 here and 1 to 6 there.
TerritoryContestGameSettings RELIC_LeastTiers()
{
	return {
		.proportion = 0.3f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.2f, .defined = 0.3f, .none = 0.5f},
		.towers = CTGameSettingTowers{.regular = 0.2f,
			.regularTowerTypes = Range{6, 6},
			.perTowerCap = 0.5f,
			.perTowerCapTowerTypes = Range{6, 7},
			.perTowerMinCount = 2,
			.perTowerMaxCount = 5,
			.perTowerCapMapTotal = Range{12, 16},
			.maxTowers = 0.3f,
			.maxTowersTowerTypes = Range{6, 6},
			.maxTowersMapTotal = Range{10, 14}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.4f, .intermediate = 0.5f, .advanced = 0.1f},
		.mapBlacklist = BannedMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.medium = 0.7f, .hard = 0.3f},
		.rounds = CTGameSettingRounds{.startingRound = StartingRounds{{1, 6, 0.6f}, {7, 20, 0.4f}},
			.totalRounds = Range{40, 85},
			.hardLimitMaxRound = 100},
		.mapModeProportions = MapModes{{None, 0.9f}, {Reverse, 0.1f}},
		.modifiers = CTGameSettingModifiers{.noModifiers = 0.35f,
			.gargantSpeed = 0.05f,
			.gargantSpeedRange = Range{5, 10},
			.gargantHealth = 0.05f,
			.gargantHealthRange = Range{10, 15},
			.plimpSpeed = 0.2f,
			.plimpSpeedRange = Range{5, 10},
			.clayHealth = 0.1f,
			.clayHealthRange = Range{40, 100},
			.regrowRate = 0.25f,
			.regrowRateRange = Range{10, 50}},
		.noSellingFrequency = 0.05f,
	};
}

// The one starting entry has both ends at 1, so the range picked is the same for every seed. Both
// tower totals lie above those of BANNER_Boss, and the tier weights lean the other way, with
// oneTier at 0.7 against 0.4.
TerritoryContestGameSettings RELIC_Boss()
{
	// The relic weights are 0.2, 0.3, 0.3 and 0.2. Where the race game is erased from these four,
	// the rest share 0.8, which lifts this one's chance from 0.2 to 0.25.
	return {
		.proportion = 0.2f,
		.heroes = CTGameSettingHeroes{.playerChosen = 0.1f, .defined = 0.45f, .none = 0.45f},
		.towers = CTGameSettingTowers{.regular = 0.2f,
			.regularTowerTypes = Range{7, 8},
			.perTowerCap = 0.4f,
			.perTowerCapTowerTypes = Range{8, 8},
			.perTowerMinCount = 2,
			.perTowerMaxCount = 6,
			.perTowerCapMapTotal = Range{18, 22},
			.maxTowers = 0.4f,
			.maxTowersTowerTypes = Range{7, 8},
			.maxTowersMapTotal = Range{14, 16}},
		.mapDifficulty = CTGameSettingMapDifficulty{.beginner = 0.5f, .intermediate = 0.5f},
		.mapBlacklist = BannedBossMaps(),
		.gameDifficulty = CTGameSettingGameDifficulty{.easy = 1},
		.rounds = CTGameSettingRounds{.startingRound = StartingRounds{{1, 1, 1}}},
		.bosses = Bosses(0.7f, 0.3f),
		.mapModeProportions = MapModes{{None, 0.95f}, {Reverse, 0.05f}},
		.noSellingFrequency = 0,
	};
}

} // namespace Orvel::CtDefaults
