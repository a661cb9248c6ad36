/*
 * Checks what turns with time: seasons, boss events, storms, offers, maintenance and letters. The
 * usual path is to let the economy write its settings document for a moment, parse it into a Sku
 * and ask that for its events at a moment near by. The answers are compared with the calendar that
 * the services themselves use, or with fixed expectations. Tests that need other content edit the
 * shipped files first.
 */
#include "local_services/economy/economy_test.h"
#include "settings/document/sku_settings.h"

#include <set>

namespace {

// What the game has seen of one kind of event over time.
template <class Event>
struct Seen {
	// Call it with moments that only go forward. A new id is accepted only if the last one seen is
	// the event that has just ended, so a skipped or repeated turn fails. An ASSERT leaves only
	// this method, which is why the caller asks HasFatalFailure() afterwards.
	void Look(const Sku& sku, DateTime now)
	{
		const EventCalendar events = sku.EventsAt(now);
		ASSERT_EQ(events.GetActiveEvents<Event>().size(), 1);
		active = events.GetActiveEvent<Event>();
		const auto previous = events.GetLatestEndedEvent<Event>();
		const auto next = events.GetNextEvent<Event>();
		ASSERT_TRUE(previous && next);
		// An event's end is its last millisecond, so the next one starts exactly 1 ms later,
		// without a gap or an overlap.
		EXPECT_EQ(previous->endDate + 1ms, active->startDate);
		EXPECT_EQ(active->endDate + 1ms, next->startDate);

		if (ids.empty() || ids.back() != active->GetLongId()) {
			EXPECT_TRUE(ids.empty() || (ids.back() == previous->GetLongId() && ids.back() < active->GetLongId()));
			ids.push_back(active->GetLongId());
		}
	}

	EventPtr<Event> active;
	std::vector<int64_t> ids;
};

using CalendarTest = EconomyTest;

} // namespace

TEST_F(CalendarTest, EverythingTurnsOverThroughAYearAndTheGameReadsItAsTheServicesDo)
{
	const Local::Calendar& calendar = Economy().calendar;
	Seen<RankedSeasonEvent> seasons;
	Seen<BossBattleEvent> bosses;
	Seen<StormSetEvent> storms;
	Seen<LimitedTimeStoreItems> offers;
	std::set<int> seasonNumbers;
	std::set<std::string> stormIds;

	// From before the calendar's first day; the first and the last moment of each.
	const DateTime first = Economy().content.calendar.firstDay - days(56);
	// With seasons of 28 days, 364 days are 13 whole ones, and two of them lie before the first
	// day. A start in the middle of a turn would add one more id to the counts below.
	for (int day = 0; day < 364 && !HasFailure(); ++day) {
		// The document written for the start of the day is also read at the day's last
		// millisecond, so it must hold good until then.
		const Sku sku = *Sku::Parse(Economy().SettingsDocument(first + days(day)));
		for (const DateTime now : {first + days(day), first + days(day + 1) - 1ms}) {
			seasons.Look(sku, now);
			bosses.Look(sku, now);
			storms.Look(sku, now);
			offers.Look(sku, now);
			ASSERT_FALSE(HasFatalFailure()) << day;

			EXPECT_EQ(calendar.SeasonAt(now).LongId(), seasons.active->SeasonId());
			EXPECT_EQ(calendar.FindSeason(seasons.active->SeasonId())->number, seasons.active->metadata.SeasonNumber());
			EXPECT_EQ(calendar.FindBossEvent(bosses.active->id)->DailyId(now), bosses.active->GetDailyId(now));
			EXPECT_EQ(calendar.StormIdAt(now), storms.active->metadata.stormIdOverride);
		}
		seasonNumbers.insert(seasons.active->metadata.SeasonNumber());
		stormIds.insert(storms.active->metadata.stormIdOverride);
	}
	EXPECT_EQ(seasons.ids.size(), 364 / Economy().content.calendar.seasons.days);
	EXPECT_EQ(bosses.ids.size(), 364 / Economy().content.calendar.bosses.days);
	EXPECT_GE(seasonNumbers.size(), 3);
	EXPECT_EQ(stormIds.size(), Settings().StormSettings->stormSets.size() + 1);
}

TEST(Rota, ANewEntryTakesPartFromItsDayOn)
{
	const DateTime day = DateTime::FromDate(std::chrono::year(2027) / 6 / 1);
	// The single day in joined belongs to the last of the turns.
	const Local::Rota<std::string> rota = {.days = 1, .turns = {"first", "second", "new"}, .joined = {day}};
	// Before that day only two entries count: 8 % 2 = 0 is "first".
	EXPECT_EQ(rota.At({.start = day - days(1), .index = 8}), "first");
	// From that day on there are three: 8 % 3 = 2 is "new".
	EXPECT_EQ(rota.At({.start = day, .index = 8}), "new");
	// Negative indexes wrap around from the end: -1 among two entries is the second, where a plain
	// % would give -1.
	EXPECT_EQ(rota.At({.start = day - days(10), .index = -1}), "second");
}

TEST_F(CalendarTest, WhatHasBeenOnNeverBecomesAnother)
{
	const DateTime first = Economy().content.calendar.firstDay;
	for (int week = 0; week < 104; ++week) {
		const DateTime time = first + days(7 * week);
		// Weeks 0 to 3 have season 1, 4 to 7 season 2, 8 to 11 season 3, and week 12 has season 1
		// again.
		ASSERT_TRUE(Economy().calendar.SeasonAt(time).number == week / 4 % 3 + 1 &&
			Economy().calendar.BossEventAt(time).settings->BossName == "Dreadplimp")
			<< "Players would get other prizes than they have won. Give a new turn a day to come in \"joined\".";
	}
	// An entry that joins changes the divisor, so a season can follow itself: 3 % 3 = 0, and if a
	// fourth entry joins at the next turn, 4 % 4 = 0 as well. 130 turns of 28 days look almost ten
	// years ahead.
	for (int turn = 0; turn < 130; ++turn) {
		const DateTime time = first + days(28 * turn);
		ASSERT_NE(Economy().calendar.SeasonAt(time).number, Economy().calendar.SeasonAt(time + days(28)).number)
			<< "The same season would come twice in a row. Give the new one another day in \"joined\".";
	}
}

TEST_F(CalendarTest, TheGameGetsANewDocumentOnlyWhenSomethingHasTurned)
{
	const Sku& sku = SkuSettings::Current();
	EXPECT_FALSE(sku.settings.forceQuitOnException);
	EXPECT_TRUE(sku.QuestSettings->IsEnabled && sku.AchievementsSettings->IsEnabled && sku.DailyStore->IsEnabled &&
		sku.DailyRewards->IsEnabled && sku.DailyChallenge.isActive);
	EXPECT_EQ(sku.DailyChallenge.GetDeckChances().size(), AllData::Get().dailyChallengeData.decks.size());

	const auto refreshAt = [&](DateTime time) {
		GoTo(time);
		PassTime(1min);
		return Await(SkuSettings::Refresh());
	};
	// Taken before the clock moves, because its id is needed at the end, when this season is over.
	const Local::Season season = Economy().calendar.SeasonAt(Now());
	// This refresh takes in whatever the jump itself has changed, so its result is not checked.
	// Only then can the next one be expected to find nothing new.
	refreshAt(season.next - days(2));
	EXPECT_FALSE(refreshAt(season.next - days(1)));
	EXPECT_TRUE(refreshAt(season.next));
	EXPECT_EQ(SkuSettings::Current().EventsAt(Now()).GetLatestEndedEvent<RankedSeasonEvent>()->id, season.id);
}

TEST(Maintenance, ClosesTheGamesRankedSeasonForAsLongAsWasAnnounced)
{
	const EditedServices services({{"maintenance.json", R"("Maintenance": [)",
		R"("Maintenance": [{"start": "2026-03-14 06:00", "end": "2026-03-14 07:30"})"}});
	const DateTime start = DateTime::FromDate(std::chrono::year(2026) / 3 / 14) + 6h;
	const auto sku = Sku::Parse(services.Services().Get<Local::Economy>().SettingsDocument(start));
	// From 06:00 to 07:30 is 90 minutes. The start belongs to the closed time and the end does
	// not, so minute 89 is closed and minute 90 is open.
	for (const auto& [time, isClosed] :
		{std::pair(start - 1ms, false), {start, true}, {start + 89min, true}, {start + 90min, false}}) {
		EXPECT_EQ(sku->EventsAt(time).IsServerUnderMaintenance(), isClosed);
		EXPECT_EQ(sku->EventsAt(time).HasActive<RankedSeasonEvent>(), !isClosed);
	}
}

TEST(Letters, TheLatestIsTheOneThatOpensAlsoADayAfterAnother)
{
	const EditedServices services({{"inbox.json", R"("Letters": {)",
		R"("Letters": {"BossBattleHasStarted": {"day": "2025-01-05", "version": "1.0", "banner": "WelcomeLetter.jpg"},)"}});
	const DateTime first = DateTime::FromDate(std::chrono::year(2025) / 1 / 6);
	const auto sku = Sku::Parse(services.Services().Get<Local::Economy>().SettingsDocument(first));
	for (const auto& [day, id] : {std::pair(-1, "BossBattleHasStarted"), {0, "WelcomeLetter"}, {1, "WelcomeLetter"}})
		EXPECT_EQ(sku->EventsAt(first + days(day)).GetLatestActiveOrEndedEvent<PatchNotesEvent>()->id, id);
}

TEST(Offers, AHiddenCosmeticIsSoldOnlyInItsTurn)
{
	const GameData data(R"({
		"@Offer": {"kind": "PetCosmeticObject", "purchased": true, "hideFromPlayer": true, "limitedTimeKey": "$name"},
		"PetOwlet": {"extends": "@Offer"}, "PetSnail": {"extends": "@Offer"}
	})",
		GameData::Shipped());
	// With one offer at once the two pets cannot share a turn by way of a second place.
	EditedServices services({{"calendar.json", R"("offersAtOnce": 2)", R"("offersAtOnce": 1)"}}, data);
	const Local::Economy& economy = services.Services().Get<Local::Economy>();
	services.held.Add(kCurrencies, kDuziviRudid, 10'000);

	// One pass over as many turns as there are offer keys, so each key has its turn. Both pets are
	// tried in each turn, and the event in the document says which purchase must succeed.
	for (size_t turn = 0; turn < economy.content.offerKeys.size(); ++turn) {
		const DateTime now = Clock::UtcNow();
		const auto event = Sku::Parse(economy.SettingsDocument(now))->EventsAt(now).GetActiveEvent<LimitedTimeStoreItems>();
		for (const std::string pet : {"PetOwlet", "PetSnail"})
			EXPECT_EQ(services.Buy("Cosmetic_" + pet).error, event->IsItemEnabled(pet) ? "" : "ERR_BANK_PURCHASE_ITEM_NOT_FOUND");
		services.PassTime(days(economy.content.calendar.offerDays));
	}
	EXPECT_EQ(services.held.Read(kCosmetics), (Wallet{{"PetOwlet", 1}, {"PetSnail", 1}}));
}
