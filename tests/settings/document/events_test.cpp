/*
 * Builds small settings documents, parses them into a Sku and asks about their events at chosen
 * moments. The helpers turn hours after the test's start into event JSON and join it to one shared
 * set of tables, so that each test states only its events. Most queries go through a calendar made
 * for one moment; the maintenance test instead installs a document and moves the server's time.
 * Missing events read as "none", which lets expected results be written as plain ids.
 */
#include "common/time/timer.h"
#include "data/card_id.h"
#include "engine/core/json.h"
#include "settings/document/sku_settings.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The tables the events refer to by key. "gale" is a sound boss with three stages and a ban list
// holding a name, an unknown name and a number, "headless" has a null first stage, and the default
// tier carries a placeholder for the season's number.
constexpr const char* kTables = R"({
	"GameEvents": {"Bosses": {
		"Settings": {
			"gale": {"BannedCards": ["Puffling", "NoSuchCard", "4"],
				"Stages": {"0": {"CompletionScore": 100}, "1": {"CompletionScore": 250}, "2": {"CompletionScore": 500}}},
			"headless": {"Stages": {"0": null, "1": {}}}},
		"Rewards": {"usual": {}}}},
	"RankedSeason": {"TierSettings": {"empty": {}, "default": {"0": {"CompletionRewards": [{"ItemId": "Medal{{SEASON_N}}"}]}}}}
})";

// From and to are hours after the start of the test.
Json EventOf(const char* type, const char* id, int from, int to, Json metadata = Json::object())
{
	// Dividing the duration by 1ms leaves the plain count of milliseconds that the document
	// stores.
	const auto at = [](int hour) { return (kTestStart + std::chrono::hours(hour)).UnixTime() / 1ms; };
	return {{"type", type}, {"id", id}, {"start", at(from)}, {"end", at(to)}, {"metadata", metadata}};
}

// The default keys both exist in kTables; a test passes another key only to break the link.
Json Boss(const char* id, int from, int to, const char* settings = "gale", const char* rewards = "usual")
{
	return EventOf("bossBattle", id, from, to, {{"bossSettings", settings}, {"bossRewards", rewards}});
}

Sku With(std::vector<Json> events)
{
	Json document = ParseJson(kTables);
	// Replaces the whole list of events, so the tables above must not hold one of their own.
	document["events"] = events;
	return Sku::Parse(document.dump()).value();
}

// Takes anything that tests as a pointer does, so a missing event becomes "none" instead of a null
// access.
std::string IdOf(const auto& event)
{
	return event ? event->id : "none";
}

std::vector<std::string> IdsOf(const auto& events)
{
	std::vector<std::string> ids;
	for (const auto& event : events)
		ids.push_back(event->id);
	return ids;
}

TEST(Events, QueriesGoByTheMoment)
{
	// The bosses are deliberately not in order of time, and the storm set runs through nearly all
	// the moments to show that other types are left out of the boss queries.
	const Sku sku = With({Boss("old", 0, 1), Boss("a", 1, 2), Boss("b", 0, 2), Boss("last", 9, 10), Boss("next", 5, 6),
		Boss("twin", 5, 7), EventOf("stormSet", "storm", 0, 10)});
	// Both ends of an event belong to it: at 2h "a" and "b" are still active and "a" is given,
	// while 1ms later neither is. The next event is the one that starts soonest, so "next" at 5h
	// comes before "last" at 9h, and it also comes before "twin", which starts at the same hour
	// but is listed later.
	const struct {
		TimeSpan moment;
		const char *active, *latestEnded, *next;
	} cases[] = {{-1ms, "none", "none", "old"}, {0h, "old", "none", "a"}, {2h, "a", "old", "next"},
		{2h + 1ms, "none", "a", "next"}, {5h, "next", "a", "last"}, {11h, "none", "last", "none"}};
	for (const auto& [moment, active, latestEnded, next] : cases) {
		SCOPED_TRACE(moment.count());
		const EventCalendar calendar = sku.EventsAt(kTestStart + moment);
		EXPECT_EQ(IdOf(calendar.GetActiveEvent<BossBattleEvent>()), active);
		EXPECT_EQ(IdOf(calendar.GetLatestEndedEvent<BossBattleEvent>()), latestEnded);
		EXPECT_EQ(IdOf(calendar.GetNextEvent<BossBattleEvent>()), next);
	}

	const EventCalendar calendar = sku.EventsAt(kTestStart + 2h + 30min);
	// The span is a least age: "old" ended 1.5 hours ago and counts, "a" and "b" ended half an
	// hour ago and do not.
	EXPECT_THAT(IdsOf(calendar.GetEndedEvents<BossBattleEvent>(1h)), ElementsAre("old"));
	// Upcoming events keep the document's order and are not sorted by start, so "last" comes
	// first.
	EXPECT_THAT(IdsOf(calendar.GetUpcomingEvents<BossBattleEvent>()), ElementsAre("last", "next", "twin"));
	EXPECT_EQ(IdOf(calendar.GetEvent<BossBattleEvent>("twin")), "twin");
	// The id exists but belongs to a storm set, so asking for a boss finds nothing.
	EXPECT_EQ(IdOf(calendar.GetEvent<BossBattleEvent>("storm")), "none");
	// Event 3 is "last", which ends at hour 10. From hour 2 that is exactly 8 hours away, and the
	// limit is inclusive.
	EXPECT_TRUE(sku.events[3]->IsEndingWithin(8h, kTestStart + 2h));
	EXPECT_FALSE(sku.events[3]->IsEndingWithin(7h, kTestStart + 2h));
}

TEST(Events, MaintenanceHidesWhatNeedsTheServers)
{
	using namespace SkuSettings;
	// Asked before this test installs a document: both must answer false instead of failing.
	EXPECT_FALSE(HasActive<BossBattleEvent>() || IsServerUnderMaintenance());

	SetInstance(std::make_shared<Sku>(With({Boss("old", -9, -1), Boss("now", 0, 9), EventOf("rankedSeason", "1", 0, 9),
		EventOf("patchNotes", "notes", 0, 9), EventOf("maintenance", "m", 2, 3)})));
	// The queries without a calendar go by the server's time; hour 2 is the first moment of the
	// maintenance.
	QMTimer::ServerTimeSuccess(kTestStart + 2h);
	EXPECT_TRUE(IsServerUnderMaintenance());
	EXPECT_FALSE(HasActive<RankedSeasonEvent>());
	// Maintenance hides the boss even from a look-up by id. The query for active or ended ones
	// then falls back to "old", and patch notes stay visible.
	EXPECT_EQ(IdOf(GetEvent<BossBattleEvent>("now")), "none");
	EXPECT_EQ(IdOf(GetLatestActiveOrEndedEvent<BossBattleEvent>()), "old");
	EXPECT_EQ(IdOf(GetActiveEvent<PatchNotesEvent>()), "notes");

	QMTimer::ServerTimeSuccess(kTestStart + 4h);
	EXPECT_EQ(IdOf(GetLatestActiveOrEndedEvent<BossBattleEvent>()), "now");
}

TEST(Events, OneThatMakesNoSenseSpoilsNoOther)
{
	const LogCapture log;
	// One fault each: an unknown type, a null event, and bosses with lost settings, a null first
	// stage and lost rewards. The last event is sound despite its capitals and null metadata.
	const Sku sku = With({EventOf("Tournament", "unknown", 0, 1, "anything"), nullptr, Boss("a", 0, 1, "lost"),
		Boss("b", 0, 1, "headless"), Boss("c", 0, 1, "gale", "lost"), EventOf("STORMSET", "storm", 0, 1, nullptr)});
	// An unknown type is logged but its event stays in the list, while the null and the three
	// bosses are dropped. The null leaves no message, so there are four errors for five faults.
	EXPECT_THAT(IdsOf(sku.events), ElementsAre("unknown", "storm"));
	EXPECT_TRUE(sku.EventsAt(kTestStart).HasActive<StormSetEvent>());

	const std::string advice = "! Please verify the event's config in SKU settings.";
	EXPECT_THAT(log.Messages(LogSeverity::Error),
		ElementsAre("Can't find event type from vessaEventTypeKey 'tournament'!",
			"Can't find boss settings with key 'lost' for event ID a" + advice,
			"Can't find boss stage settings for stage 0 and event ID b" + advice,
			"Can't find boss rewards with key 'lost' for event ID c" + advice));

	// In our own content it is a mistake.
	EXPECT_THROW(FromJsonText<Sku>(R"({"events": [{"type": "tournament"}]})"), JsonError);
}

TEST(Events, ADocumentThatAServerWritesReadsBackTheSame)
{
	const Sku sku =
		With({Boss("a", 0, 1), EventOf("maintenance", "m", 2, 3), EventOf("rankedSeason", "1", 0, 9, {{"seasonNumber", 4}})});
	const Sku copy = Sku::Parse(ToJsonText(sku)).value();
	EXPECT_EQ(ToJsonText(copy), ToJsonText(sku));
	// Equal texts alone would also pass if both writings lost the same field, so some values are
	// read back too.
	EXPECT_EQ(copy.EventsAt(kTestStart).GetActiveEvent<RankedSeasonEvent>()->metadata.seasonNumber, 4);
	EXPECT_TRUE(copy.EventsAt(kTestStart + 2h).IsServerUnderMaintenance());
}

TEST(Events, ABossHasStagesDaysAndBans)
{
	const Sku sku = With({Boss("a", 6, 99)});
	const auto boss = sku.EventsAt(kTestStart).GetNextEvent<BossBattleEvent>();
	// A stage lasts until its CompletionScore is reached: 99 is still stage 0 and 100 is already
	// stage 1. Scores past the final 500 stay in the last stage.
	for (const auto& [score, stage] : {std::pair(99, 0), {100, 1}, {499, 2}, {10'000, 2}}) {
		const auto found = boss->FindStageSettingsFromGlobalScore(score, sku);
		EXPECT_EQ(found.index, stage);
		EXPECT_EQ(found.settings, boss->GetStageSettings(stage, sku));
	}
	// The unknown name is skipped, and "4" is read as a card's number, which gives PinkPlimp.
	EXPECT_THAT(boss->GetBannedCards(sku), ElementsAre(CardId::Puffling, CardId::PinkPlimp));
	// The event starts at hour 6, so hour 29 is 23 hours in and still day 1, and hour 30 opens day
	// 2.
	EXPECT_EQ(boss->GetDailyId(kTestStart + 29h), 1);
	EXPECT_EQ(boss->GetDailyId(kTestStart + 30h), 2);
	EXPECT_EQ(boss->GetTimeTillNextDay(kTestStart + 29h), 19h);

	// A screen may still hold an event that the installed document no longer knows.
	const LogCapture log;
	// Without the sku argument the installed document is asked. No stage found reads as index -1.
	EXPECT_EQ(boss->FindStageSettingsFromGlobalScore(0).index, -1);
	EXPECT_THAT(boss->GetBannedCards(), IsEmpty());
}

TEST(Events, ASeasonPutsItsNumberIntoItsTiers)
{
	const Sku sku = With({});
	// Medal numbers go round after nine seasons: season 12 gives (12 - 1) % 9 + 1 = 3 and season
	// 19 gives 1. An unknown tier key is reported but still falls back to the default tiers,
	// whereas season 0 yields none. Rows without a complaint leave that pointer null.
	const struct {
		int number;
		const char *key, *medal, *complaint;
	} cases[] = {{1, "default", "Medal01"}, {9, "default", "Medal09"}, {12, "default", "Medal03"}, {19, "default", "Medal01"},
		{2, "empty", "Medal02", "Missing tiers settings with key 'empty'"}, {2, "", "none", "Invalid RankedSeasonEvent metadata"},
		{0, "default", "none", "Invalid season number metadata: '0'"}};
	for (const auto& [number, key, medal, complaint] : cases) {
		const LogCapture log;
		RankedSeasonEvent season;
		season.metadata = {.seasonNumber = number, .tierSettings = key};
		season.GetTiersSettings(sku);
		// Counted before the tier look-ups below, so messages from those do not matter. A row
		// without a complaint must log nothing whatever.
		EXPECT_EQ(complaint ? log.Count(complaint) : log.entries.size(), complaint ? 1 : 0) << number;

		const auto* tier = season.GetTierSettings(0, sku);
		EXPECT_EQ(tier ? tier->CompletionRewards->at(0).ItemId : "none", medal);
		// The table has only tier 0, so tier 1 is null in each case.
		EXPECT_EQ(season.GetTierSettings(1, sku), nullptr);
	}
}

TEST(Events, NotesAndOffersNameTheirThings)
{
	const Sku sku = With({EventOf("patchNotes", "plain", 0, 1, {{"version", "1.4"}}),
		EventOf("patchNotes", "own", 0, 1, {{"version", "1.4"}, {"locsKeyOverride", "News"}, {"bannerKeyOverride", "b.png"}}),
		EventOf("limitedTimeIap", "sale", 0, 1, {{"productIDs", {{"Kite", true}, {"Hat", false}, {"Bell", true}}}})});
	const auto notes = sku.EventsAt(kTestStart).GetActiveEvents<PatchNotesEvent>();
	// Both keys are built from the version unless an override replaces them whole. The {{RES}}
	// placeholder is left in the banner's key.
	EXPECT_EQ(notes[0]->LocsKey() + ' ' + notes[0]->BannerKey(), "PatchNotes1.4 Update_1.4_{{RES}}.jpg");
	EXPECT_EQ(notes[1]->LocsKey() + ' ' + notes[1]->BannerKey(), "News b.png");

	const auto sale = sku.EventsAt(kTestStart).GetActiveEvent<LimitedTimeStoreItems>();
	// Names come in the document's order, Kite before Bell. A product that is listed as false and
	// one that is not listed both count as not enabled.
	EXPECT_THAT(sale->GetEnabledItemNames(), ElementsAre("Kite", "Bell"));
	EXPECT_TRUE(sale->IsItemEnabled("Bell"));
	EXPECT_FALSE(sale->IsItemEnabled("Hat") || sale->IsItemEnabled("Boat"));
}

TEST(Events, IdsAreNumbersInBase36)
{
	using namespace ServerEventExtensions;
	// Digits run from 0 to lower-case z, so 35 is one digit and 36 carries to "10". The largest
	// int64_t must survive both ways without overflow.
	for (const auto& [number, text] :
		{std::pair<int64_t, const char*>(0, ""), {35, "z"}, {36, "10"}, {INT64_MAX, "1y2p0ij32e8e7"}}) {
		EXPECT_EQ(EncodeBase36(number), text);
		EXPECT_EQ(DecodeBase36(text), number);
	}
	EXPECT_EQ(EncodeBase36(-7), "");
}

} // namespace
