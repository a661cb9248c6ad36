/*
 * Checks how a settings document becomes typed values and what some of its sections compute from
 * them. The first tests parse JSON and compare the result with a default Sku, or look for the
 * place named in the error. The rest fill sections directly and call their methods on rewards,
 * experience, daily challenges and matchmaking.
 */
#include "data/game_data.h"
#include "settings/application.h"
#include "settings/document/sku.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

TEST(Sku, WhatADocumentLeavesOutKeepsItsDefault)
{
	const std::string usual = ToJsonText(Sku());
	// Absent sections, null sections and unknown keys must all leave the result equal to a default
	// Sku.
	for (const char* json : {"{}", R"({"settings": null, "events": null, "QuestSettings": null, "AchievementsSettings": null})",
			 R"({"fromTheFuture": 1, "settings": {"alsoNew": [], "saveFile": {}}})"})
		EXPECT_EQ(ToJsonText(Sku::Parse(json).value()), usual) << json;
	// A lone null gives an empty optional, not an exception as unreadable text does.
	EXPECT_FALSE(Sku::Parse("null"));

	// Keys match in any case. The cache life reads as days.hours:minutes:seconds, so "1.00:05:00"
	// is 24h + 5min. A section given in part keeps the defaults of its other fields, as
	// GameIconUrl shows, while a null inside stormSets stays as an entry without a value.
	const Sku sku = *Sku::Parse(R"({"Settings": {"MAXERRORLINES": 5, "skuCacheLife": "1.00:05:00", "forcedTutorialGroup": 2,
		"saveFile": {"latestCompatible": "26.3"}, "analytics": {"retention": {"maxDay": null}},
		"accountManagement": {"PlayerNameMaxLength": 9}},
		"StormSettings": {"stormSets": {"calm": null, "wild": {"2": "CreateGargant"}}}})");
	EXPECT_EQ(sku.settings.maxErrorLines, 5);
	EXPECT_EQ(sku.settings.skuCacheLife, 24h + 5min);
	EXPECT_EQ(sku.settings.forcedTutorialGroup, TutorialGroup::FLEXIBLE_TUTORIAL);
	EXPECT_EQ(sku.settings.saveFile.latestCompatible->ToString(), "26.3");
	EXPECT_FALSE(sku.settings.analytics.retention.maxDay);
	EXPECT_EQ(sku.settings.imageUrlPrefix, "https://cdn.zuv.invalid/appdocs/21/assets/assets/");
	EXPECT_EQ(sku.settings.accountManagement->PlayerNameMaxLength, 9);
	EXPECT_EQ(sku.settings.accountManagement->GameIconUrl, "https://cdn.zuv.invalid/appdocs/4/assets/assets/{0}.png");
	EXPECT_EQ(sku.StormSettings->stormSets, (StormSets{{"calm", std::nullopt}, {"wild", Storm{{2, "CreateGargant"}}}}));
}

TEST(Sku, AnUnreadableDocumentSaysWhere)
{
	// Each text is paired with a part of the message that must point to the fault, with list
	// positions as in events[0].start. The 100,000 open brackets must end in this error and not
	// exhaust the stack.
	const std::pair<std::string, const char*> cases[] = {{"", "no JSON"}, {"[1]", "expected an object"},
		{R"({"settings": {"skuCacheLife": "soon"}})", "settings.skuCacheLife"},
		{R"({"events": [{"type": "stormSet", "start": []}]})", "events[0].start"}, {R"({"events": {}})", "list of events"},
		{std::string(100'000, '['), "too deeply"}};
	for (const auto& [json, place] : cases) {
		EXPECT_THAT([&] { Sku::Parse(json); },
			ThrowsMessage<SkuDeserialisationError>(testing::AllOf(HasSubstr("SKU Deserialisation failed"), HasSubstr(place))));
	}
}

TEST(Sku, RewardLinesBecomeATable)
{
	const LogCapture log;
	const auto table = SkuExtensions::ParseRewards({{.RandomRewardKey = "box1", .Quantity = 2}, {.ItemId = "Stray"},
		{.WalletId = "Cards", .ItemId = "Puffling", .Quantity = 1}, {.WalletId = "Cards", .ItemId = "Puffling", .Quantity = 3}});
	// The later line for an item replaces the earlier one: Puffling ends at 3, not 1 + 3. A line
	// with only a random key goes under "RandomRewards".
	EXPECT_EQ(ToJsonText(table), R"({"RandomRewards":{"box1":2},"Cards":{"Puffling":3}})");
	EXPECT_EQ(log.Count("Found broken ranked season reward"), 1);
	// Stray has no wallet, so it is left out, and the single complaint must name it.
	EXPECT_EQ(log.Count("Stray"), 1);
}

TEST(Sections, ExperienceAddsUpOverBrackets)
{
	// Both ends of a bracket count, from 1 up to the count at most, and overlapping brackets add
	// up. In the fifth row the first gives 2 * 10 for 1 and 2, the second 3 * 1 for 2 to 4 and the
	// third nothing: 23. The scale divides, so 30 becomes 15 at 2, and a scale of 0 gives 0. The
	// last row must stop at INT32_MAX instead of overflowing.
	const struct {
		std::vector<XpSettings::XpBracket> brackets;
		int count, scale, xp;
	} cases[] = {{{{1, 3, 10}}, 5, 1, 30}, {{{1, 3, 10}}, 5, 2, 15}, {{{1, 3, 10}}, 5, 0, 0}, {{{1, 3, 10}}, -2, 1, 0},
		{{{-5, 2, 10}, {2, 9, 1}, {7, 9, 100}}, 4, 1, 23}, {{{1, INT32_MAX, 9}}, INT32_MAX, 1, INT32_MAX}};
	for (const auto& [brackets, count, scale, xp] : cases)
		EXPECT_EQ(XpSettings{.xpScale = scale}.SumXpRewarded(brackets, count), xp) << ToJsonText(brackets);
}

TEST(Sections, TheDailyChallengeDrawsOnlyWhatTheContentHas)
{
	const GameData data(R"({"Daily": {"kind": "DailyChallengeData", "decks": [{"deckName": "Gusts"}, {"deckName": "Frost"}],
		"matchEffects": [{"matchEffectName": "Fog"}]}})",
		GameData::Shipped());
	const std::string map = data.All().allMapData.allMaps[0]->name;
	// Each table mixes a usable name with one that must drop out: "Lost" is no known deck, "Frost"
	// has no weight, and a deck's name is no map just as a map's name is no effect.
	const DailyChallengeSettings daily = {.randomDeck = {{"Lost", 1}, {"Frost", 0}, {"Gusts", 2.5}},
		.randomMap = {{"Gusts", 1}, {map, 1}},
		.randomEffect = {{"Fog", 1}, {map, 1}}};

	using Chance = WeightedChanceValue<std::string>;
	EXPECT_THAT(daily.GetDeckChances(), ElementsAre(testing::FieldsAre(2.5, "Gusts")));
	EXPECT_THAT(daily.GetMapChances(), ElementsAre(Field(&Chance::Value, map)));
	EXPECT_THAT(daily.GetEffectChances(), ElementsAre(Field(&Chance::Value, "Fog")));
	// The daily id goes up by one exactly at 8h, not at midnight.
	EXPECT_EQ(daily.GetCurrentId(kTestStart + 7h + 59min) + 1, daily.GetCurrentId(kTestStart + 8h));
}

TEST(Sections, WhoMayPlayWithWhom)
{
	const std::string version = QMApplication::VersionText();
	MatchmakingSettings matchmaking = {.compatibleVersions = {version, "0.2", "0.2"}};
	// Strict matchmaking puts a narrower version first; without it only the plain ones remain. A
	// version listed twice appears once.
	EXPECT_THAT(matchmaking.GetMatchmakingVersions(), ElementsAre(version + ".1922", version, "0.2"));
	matchmaking.isStrict = false;
	EXPECT_THAT(matchmaking.GetMatchmakingVersions(), ElementsAre(version, "0.2"));

	const DedicatedServerSettings server = {.gameTypesWithoutValidation = {"tutorial"}};
	EXPECT_TRUE(server.CanIgnoreValidation(GameType::Tutorial));
	EXPECT_FALSE(server.CanIgnoreValidation(GameType::Training));
}

} // namespace
