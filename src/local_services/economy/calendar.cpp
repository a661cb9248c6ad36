/*
 * Works out the turn of each kind that holds a given time, by dividing the days since the
 * calendar's first day by the length of a turn. The turn's first day goes into its id, so a search
 * decodes the id, works out the turn of that day again and compares the two ids. Nothing about
 * past or coming turns is stored. The list of events repeats the same sums for neighbouring times
 * and adds the maintenance and letters of the content.
 */
#include "local_services/economy/calendar.h"

#include "local_services/economy/content.h"
#include "local_services/routes.h"

#include <fmt/core.h>

namespace Local {
namespace {

using std::chrono::days;

// An id is one of these, and then its first day in so many digits of base 36.
constexpr char kSeasonKind = 'r';
constexpr char kBossKind = 'b';
constexpr char kStormKind = 's';
constexpr char kOfferKind = 'o';
// The width is fixed, so ids of one kind sort by day. Day 20000 has the base 36 digits 15, 15 and
// 20, and gets a 0 in front.
constexpr size_t kDayDigits = 4;
constexpr int64_t kDaysInIds = 36 * 36 * 36 * 36;

// The game shows ended letters too, and opens one that has not ended before any other. So none may outlast the next.
constexpr days kLetterLife(1);

// Rounds down also below zero, where plain division rounds towards zero: -1 by 7 gives -1, not 0.
// The divisor must be positive.
int64_t DivideDown(int64_t number, int64_t divisor)
{
	return number / divisor - (number % divisor < 0);
}

// Brings negative places into the list as well: -1 of 5 gives 4. The count must not be 0.
int64_t Wrap(int64_t index, int64_t count)
{
	return (index % count + count) % count;
}

DateTime StartIn(int64_t longId)
{
	// The remainder drops the digit of the kind and leaves the four of the day. Any number gives a
	// day in range this way, so a foreign id is only found out when the caller compares ids.
	return StartOfDay(Wrap(longId, kDaysInIds));
}

// An event's end is the last millisecond in it.
template <class Event, class Metadata>
Json EventOf(const Turn& turn, const Metadata& metadata)
{
	return {{"type", Event::kKey}, {"id", turn.id}, {"start", Vessa::ToMilliseconds(turn.start.UnixTime())},
		{"end", Vessa::ToMilliseconds(turn.next.UnixTime()) - 1}, {"metadata", JsonOf(metadata)}};
}

// Whoever was away for up to a year is still offered what they had reached on the ladder.
constexpr days kLongestAbsence(365);

// A moment in the previous turn, in this one and in the next.
std::array<DateTime, 3> Around(DateTime time, int32_t turnDays)
{
	// A shift by exactly one length keeps the place within the turn, so each time lands in the
	// neighbouring turn.
	return {time - days(turnDays), time, time + days(turnDays)};
}

} // namespace

int64_t DayOf(DateTime time, TimeSpan utcOffset)
{
	// With an offset of 5 hours, 04:00 UTC still belongs to the day before. Rounding down keeps
	// this right before 1970 too.
	return floor<days>(time.UnixTime() - utcOffset).count();
}

DateTime StartOfDay(int64_t day, TimeSpan utcOffset)
{
	return DateTime::FromUnixTime(days(day) + utcOffset);
}

int64_t Turn::LongId() const
{
	return ServerEventExtensions::DecodeBase36(id);
}

int32_t BossEvent::BeatenStages(int64_t globalScore) const
{
	// Each stage is compared by itself, so their order does not matter, and a score equal to the
	// mark beats the stage.
	return std::ranges::count_if(
		settings->Stages, [=](const auto& stage) { return globalScore >= stage.second.CompletionScore; });
}

Turn Calendar::TurnAt(DateTime time, char kind, int32_t turnDays) const
{
	const int64_t firstDay = DayOf(content.calendar.firstDay);
	// Times before the first day get negative turns. With first day 100 and turns of 7 days, day
	// 99 gives index -1, which starts on day 93 and ends where turn 0 begins.
	const int64_t index = DivideDown(DayOf(time) - firstDay, turnDays);
	const int64_t day = firstDay + index * turnDays;
	return {.id = fmt::format("{}{:0>{}}", kind, ServerEventExtensions::EncodeBase36(day), kDayDigits),
		.start = StartOfDay(day),
		.next = StartOfDay(day + turnDays),
		.index = index};
}

Season Calendar::SeasonAt(DateTime time) const
{
	Season season = {TurnAt(time, kSeasonKind, content.calendar.seasons.days)};
	const RankedSeasonMetadata& rules = content.calendar.seasons.At(season);
	// The number goes round the seasons that have art, while the rules above go round their own
	// list. The two lists may differ in length.
	season.number = static_cast<int>(content.calendar.seasons.PlaceOf(season, content.seasonCount)) + 1;
	season.tiers = content.settings.RankedSeason->TierSettings.Find(rules.tierSettings);
	season.stormId = rules.stormIdOverride;
	return season;
}

BossEvent Calendar::BossEventAt(DateTime time) const
{
	BossEvent event = {TurnAt(time, kBossKind, content.calendar.bosses.days)};
	const BossBattleMetadata& rules = content.calendar.bosses.At(event);
	event.settings = content.settings.GameEvents.Bosses.Settings.Find(rules.bossSettings);
	event.rewards = content.settings.GameEvents.Bosses.Rewards.Find(rules.bossRewards);
	return event;
}

std::string Calendar::StormIdAt(DateTime time) const
{
	return content.calendar.storms.At(TurnAt(time, kStormKind, content.calendar.storms.days));
}

Texts Calendar::OffersAt(DateTime time) const
{
	const int64_t all = std::ssize(content.offerKeys);
	// No more than there are, so that no key is offered twice in a turn. Without any keys this is
	// 0, and the loop never reaches Wrap with a count of 0.
	const int64_t atOnce = std::min<int64_t>(content.calendar.offersAtOnce, all);
	const int64_t first = TurnAt(time, kOfferKind, content.calendar.offerDays).index * atOnce;
	Texts offers;
	// Each turn goes on where the one before stopped. With 5 keys and 2 at once, turn 0 takes
	// places 0 and 1, and turn 2 takes 4 and 0.
	for (int64_t position = first; position < first + atOnce; ++position)
		offers.push_back(content.offerKeys[Wrap(position, all)]);
	return offers;
}

std::optional<Season> Calendar::FindSeason(int64_t longId) const
{
	// An id whose day lies inside a turn, or which is of another kind, leads to a season with a
	// different id and so finds nothing.
	const Season season = SeasonAt(StartIn(longId));
	return season.LongId() == longId ? std::optional(season) : std::nullopt;
}

std::optional<BossEvent> Calendar::FindBossEvent(std::string_view id) const
{
	const BossEvent event = BossEventAt(StartIn(ServerEventExtensions::DecodeBase36(id)));
	return event.id == id ? std::optional(event) : std::nullopt;
}

Json Calendar::EventsAt(DateTime now) const
{
	const CalendarRules& rules = content.calendar;
	Json events = Json::array();
	// The division drops the rest, and the 1 makes up for it: seasons of 30 days give 12 + 1,
	// which reach back 390 days.
	const int32_t pastSeasons = kLongestAbsence / days(rules.seasons.days) + 1;
	for (int32_t turn = -pastSeasons; turn <= 1; ++turn) {
		const Season season = SeasonAt(now + turn * days(rules.seasons.days));
		// A copy, as one entry of the rules serves many turns and each has its own number.
		RankedSeasonMetadata metadata = rules.seasons.At(season);
		metadata.seasonNumber = season.number;
		events.push_back(EventOf<RankedSeasonEvent>(season, metadata));
	}
	for (const DateTime time : Around(now, rules.bosses.days)) {
		const BossEvent event = BossEventAt(time);
		events.push_back(EventOf<BossBattleEvent>(event, rules.bosses.At(event)));
	}
	for (const DateTime time : Around(now, rules.storms.days))
		events.push_back(EventOf<StormSetEvent>(TurnAt(time, kStormKind, rules.storms.days), StormSetMetadata{StormIdAt(time)}));
	for (const DateTime time : Around(now, rules.offerDays)) {
		IapEventMetaData metadata;
		for (const std::string& key : OffersAt(time))
			metadata.productIDs[key] = true;
		events.push_back(EventOf<LimitedTimeStoreItems>(TurnAt(time, kOfferKind, rules.offerDays), metadata));
	}
	for (const auto& [start, end] : content.maintenance) {
		// Counted in minutes rather than days, as a window may begin at any time of the day.
		const std::string id = "m" + ServerEventExtensions::EncodeBase36(start.UnixTime() / 1min);
		events.push_back(EventOf<ServerMaintenanceEvent>({.id = id, .start = start, .next = end}, EmptyMetadata()));
	}
	for (const auto& [key, letter] : content.letters) {
		// The turn only carries the id and the two times here. Its index stays 0, and EventOf does
		// not read it.
		events.push_back(EventOf<PatchNotesEvent>({.id = key, .start = letter.day, .next = letter.day + kLetterLife},
			PatchNotesMetadata{.version = letter.version, .locsKeyOverride = key, .bannerKeyOverride = letter.banner}));
	}
	return events;
}

} // namespace Local
