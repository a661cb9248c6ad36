/*
 * Covers the values that set up a match and the actions offered in it: what a kind of match
 * answers about itself, the bytes of a player's setup and deck, and the rules by which Validate
 * strips a setup. The Validate tests start from a setup that asks for too much, run it under some
 * kind of match and boil the result down to one line of text or to the reports of what was
 * removed. Game data is built first where a daily challenge or a hero variable is judged.
 */
#include "data/card_id.h"
#include "data/game_data.h"
#include "simbridge/model/available_actions.h"
#include "simbridge/model/player_info.h"
#include "support/hex.h"
#include "support/support.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

using SimBridge::PlayerInfo;
using testing::ElementsAre;
using testing::ThrowsMessage;
using enum VariableId;

namespace {

// The second entry allows effect 1 for the player and effect 2 for the opponent. The first entry
// is empty.
constexpr auto kChallenge = R"({
	"Boon": {"kind": "MatchEffect", "uniqueId": 1},
	"Bane": {"kind": "MatchEffect", "uniqueId": 2},
	"Today": {"kind": "DailyChallengeData", "matchEffects": [{}, {"playerEffect": "Boon", "opponentEffect": "Bane"}]}
})";

// Claims both effects for both sides, so a daily challenge has to take one from each, and three
// consumables where two are the most that is allowed.
PlayerInfo GreedySetup()
{
	return {.vessaId = "me",
		.matchEffectIds = {{1}, {2}, {-1}},
		.opponentMatchEffectIds = {{1}, {2}},
		.consumableIds = {{4}, {5}, {6}},
		.heroVariableOverrides = {{MulliganMax, 3}, {CurrentBossStage, 2}, {ShowEndTurn, 1}}};
}

// The effects, the opponent's effects, the consumables and the overrides.
std::string Summary(const PlayerInfo& setup)
{
	std::string text;
	for (const auto* effects : {&setup.matchEffectIds, &setup.opponentMatchEffectIds}) {
		for (const MatchEffectId& effect : *effects)
			text += fmt::format("{} ", effect.matchEffectId);
		text += "| ";
	}
	for (const ConsumableId& consumable : setup.consumableIds)
		text += fmt::format("{} ", consumable.consumableId);
	text += "|";
	for (const auto& [variable, value] : setup.heroVariableOverrides)
		text += fmt::format(" {}={}", ToString(variable), value);
	return text;
}

// Takes the setup by value, so the caller's stays as it was.
std::vector<std::string> Reports(PlayerInfo setup, const GameInfo& gameInfo)
{
	std::vector<std::string> messages;
	// What follows the first bar names the match and player and is cut off. Without a bar, find
	// gives npos and the whole message stays.
	for (const SetupRemoval& removal : setup.Validate(gameInfo))
		messages.push_back(removal.message.substr(0, removal.message.find(" | ")));
	return messages;
}

} // namespace

TEST(GameTypes, EachHasItsAnswers)
{
	using namespace GameTypeExtensions;
	std::vector<std::string> answers;
	// Goes through the whole enum, so a new type makes the list below too short until its answers
	// are written down.
	for (const GameType type : EnumValues<GameType>()) {
		answers.push_back(fmt::format("{} {}{}{}{}", ToTitleLocsKey(type), GetMatchmakingBucket(type),
			IsMultiplayer(type) ? " multi" : "", IsPublicMatch(type) ? " public" : "", CanEarnStatsAndXp(type) ? " xp" : ""));
	}
	EXPECT_THAT(answers,
		ElementsAre("NONE None", "TUTORIAL Tutorial xp", "TRAINING Training", "ADVENTURE Adventure xp",
			"DUEL ranked multi public xp", "PRIVATEMATCH PrivateMatch multi", "RANKED RankedSeason multi public xp",
			"DAILYCHALLENGE DailyChallenge xp", "BOSSBATTLE BossBattle xp", "DUEL FakeRankedDuel xp"));
}

TEST(GameInfo, OnlyADailyChallengeHasTheDaysSeed)
{
	const GameInfo daily = {.GameType = GameType::DailyChallenge, .DEBUG_DailyChallengeId = 5};
	// The seed is the day number handed in, and the debug ID of 5 does not change it. Other
	// matches draw a new seed at each call.
	EXPECT_EQ(daily.GetSeed(20'000), 20'000);
	EXPECT_NE(GameInfo::Training.GetSeed(20'000), GameInfo::Training.GetSeed(20'000));
	// The debug ID does not travel, so what is read equals a plain daily challenge.
	EXPECT_EQ(FromBytes<GameInfo>(BytesOf(daily)), GameInfo{GameType::DailyChallenge});
}

TEST(PlayerInfo, HasItsBytes)
{
	PlayerInfo setup = {.vessaId = "me",
		.matchEffectIds = {{7, {{VariableId{2}, -1}}}},
		.opponentMatchEffectIds = {{8}},
		.consumableIds = {{9}},
		.heroVariableOverrides = {{VariableId{3}, 40}},
		.mapId = 5,
		.deck = {"", "", HeroId{1}, CosmeticId{21}, CosmeticId{81}, {}, {{CardId{5}, 200}}},
		.isAIControlled = true,
		.activeCosmetics = {CosmeticId{9}}};
	// In order: the ID "me", the map 5, the effects, the opponent's effects, the consumables, the
	// overrides, the AI flag, the deck and the cosmetics. An effect has a four-byte ID, a one-byte
	// count and its variables, here 2 set to -1. In the deck, 1500 and 5100 are the cosmetics 21
	// and 81, and C8 is 200 copies of card 5.
	const Bytes bytes = FromHex("02 6D65  0500  0100 07000000 01 0200 FFFFFFFF  0100 08000000 00  0100 09000000 00"
								"0100 0300 28000000  01  0100 1500 5100 0000 01 0500 C8  01 0900");
	EXPECT_EQ(FromBytes<PlayerInfo>(bytes), setup);

	// Neither the friendly flag nor the deck's name travels, so the bytes stay the same.
	setup.friendlyAI = true;
	setup.deck.deckName = "Mine";
	EXPECT_EQ(BytesOf(setup), bytes);
}

TEST(PlayerInfo, SendsNoMoreThanFiftyCosmeticsOrVariables)
{
	PlayerInfo setup = {.matchEffectIds = {{1}}, .activeCosmetics = std::vector<CosmeticId>(80)};
	for (int16_t variable = 0; variable < 60; ++variable)
		setup.matchEffectIds[0].modifiedVariables[VariableId{variable}] = variable;

	const auto read = FromBytes<PlayerInfo>(BytesOf(setup));
	EXPECT_EQ(read.activeCosmetics.size(), 50u);
	EXPECT_EQ(read.matchEffectIds[0].modifiedVariables.size(), 50u);

	// A peer's 51 cosmetics are read to their end, so that what follows is not misread.
	Bytes tooMany = BytesOf(setup);
	// The cosmetics come last: a count byte and 50 IDs of two bytes, 101 bytes in all, so this is
	// their count. With a 51st ID added behind, the reader must take it from the stream but leave
	// it out of the result.
	tooMany[tooMany.size() - 101] = 51;
	tooMany.insert(tooMany.end(), {9, 0});
	BinaryReader reader(tooMany);
	EXPECT_EQ(ReadValue<PlayerInfo>(reader), read);
	EXPECT_EQ(reader.Remaining(), 0u);
}

TEST(DeckSaveData, RefusesWhatItsFormCannotHold)
{
	// Zero, a negative number and the largest short are refused as card IDs. The rest of the bytes
	// form a valid deck.
	for (const auto& [card, number] : {std::pair("0000", "0"), {"FFFF", "-1"}, {"FF7F", "32767"}}) {
		const Bytes bytes = FromHex(fmt::format("0100 1500 5100 0000 01 {} 02", card));
		EXPECT_THAT(
			[&] { FromBytes<DeckSaveData>(bytes); }, ThrowsMessage<BinaryError>(fmt::format("Invalid Card ID '{}'!", number)));
	}
	// The number of copies is a single byte, so 256 is refused on writing instead of turning into
	// 0.
	const DeckSaveData deck = {.deckName = "Mine", .Cards = {{CardId::RedPlimp, 256}}};
	EXPECT_THAT([&] { BytesOf(deck); }, ThrowsMessage<BinaryError>("Invalid deck 'Mine'! Has 256 of card ID RedPlimp..."));
}

TEST(Validate, KeepsWhatTheKindOfMatchAllows)
{
	const GameData data(kChallenge);
	const std::string overrides = " MulliganMax=3 CurrentBossStage=2 ShowEndTurn=1";
	// The texts have the form of Summary. A tutorial gets AllowEndTurn=0 on top of what it keeps.
	// A daily challenge loses all three overrides and gets MulliganMax=5, not the 3 that was asked
	// for.
	const std::pair<GameInfo, std::string> cases[] = {
		{GameInfo::Training, "| | |"},
		{GameInfo::RankedDuel, "| | |"},
		{GameInfo::PrivateMatch, "| | |"},
		{GameInfo::RankedSeason, "| | |"},
		{GameInfo::FakeRankedDuel, "| | |"},
		{{GameType::Tutorial}, "1 2 -1 | 1 2 | |" + overrides + " AllowEndTurn=0"},
		{{GameType::Adventure}, "| | |" + overrides},
		{{GameType::Adventure, CampaignId::TutorialCampaign}, "1 2 -1 | | |" + overrides},
		{{GameType::Adventure, CampaignId::LunetPrologue}, "1 2 -1 | 1 2 | |" + overrides},
		{{GameType::Adventure, CampaignId::LancersBattleground}, "1 2 -1 | 1 2 | 4 5 |" + overrides},
		{{GameType::DailyChallenge}, "1 -1 | 2 | | MulliganMax=5"},
		{GameInfo::BossBattle, "1 2 -1 | 1 2 | | CurrentBossStage=2"},
	};
	for (const auto& [gameInfo, kept] : cases) {
		SCOPED_TRACE(ToJsonText(gameInfo));
		PlayerInfo setup = GreedySetup();
		setup.Validate(gameInfo);
		EXPECT_EQ(Summary(setup), kept);
		// A second pass must find nothing to remove, so whatever Validate adds has to be allowed
		// by its own rules.
		EXPECT_THAT(Reports(setup, gameInfo), ElementsAre());
	}
}

TEST(Validate, SaysWhatItRemoved)
{
	const GameData data(kChallenge);
	// One report is made for each list that lost something, with the removed IDs joined by commas.
	EXPECT_THAT(Reports(GreedySetup(), {GameType::DailyChallenge}),
		ElementsAre("Removing invalid Match Effect Ids: 2", "Removing invalid Opponent Match Effect Ids: 1",
			"Removing invalid ConsumableIds: 4,5,6",
			"Removing invalid hero variable override IDs: MulliganMax,CurrentBossStage,ShowEndTurn"));
	// Consumables are allowed here, so just the surplus goes: the first two stay and 6 is dropped.
	EXPECT_THAT(Reports(GreedySetup(), {GameType::Adventure, CampaignId::LancersBattleground}),
		ElementsAre("Had 3 consumables when only a max of 2 are allowed! Removed: 6"));

	PlayerInfo setup = {.vessaId = "me", .heroVariableOverrides = {{CurrentHealth, 99}}};
	// If nothing were removed, at would throw and fail the test, where an index would read past
	// the end.
	const SetupRemoval removal = setup.Validate(GameInfo::RankedDuel).at(0);
	EXPECT_EQ(
		removal.message, R"(Removing invalid hero variable overrides: {"CurrentHealth":99} | GameType RankedDuel | PlayerId me)");
	EXPECT_EQ(removal.removed, "CurrentHealth#99");
}

TEST(Validate, NeedsARuleOnlyWhenThereIsSomethingToJudge)
{
	// This campaign has no rule. A setup that asks for something then throws, while an empty one
	// passes without the rule being needed.
	const GameInfo unknown = {GameType::Adventure, CampaignId::Campaign2};
	EXPECT_THAT([&] { GreedySetup().Validate(unknown); },
		ThrowsMessage<std::logic_error>("CampaignId.Campaign2 is missing a switch case!"));
	EXPECT_THAT([&] { GreedySetup().Validate({}); }, ThrowsMessage<std::logic_error>("GameType.None is missing a switch case!"));
	EXPECT_NO_THROW(PlayerInfo().Validate(unknown));

	// AllowEndTurn=0 joins overrides that are there already; an effect alone does not bring it in.
	PlayerInfo tutorial = {.matchEffectIds = {{1}}};
	tutorial.Validate({GameType::Tutorial});
	EXPECT_TRUE(tutorial.heroVariableOverrides.empty());
}

TEST(AvailableActions, SortsEntriesByWhetherTheyAreValid)
{
	// The results point into the list of actions itself, so they must not outlive it or a change
	// to that list. The single consumable is not valid, so having an entry is not enough to count
	// as usable.
	const AvailableActions actions = {.playCards = {{.valid = true}, {}, {.valid = true}}, .canUseConsumable = {{}}};
	EXPECT_THAT(actions.CanPlayCards(), ElementsAre(&actions.playCards[0], &actions.playCards[2]));
	EXPECT_THAT(actions.CannotPlayCards(), ElementsAre(&actions.playCards[1]));
	EXPECT_FALSE(actions.CanUseAnyConsumable());
}
