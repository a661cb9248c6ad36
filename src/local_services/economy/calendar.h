#pragma once

#include "engine/core/json_fwd.h"
#include "orvel/models/bosses.h"
#include "orvel/models/ranked.h"

namespace Local {

class EconomyContent;

// The whole days from 1970 to a time, for days that begin this long after midnight UTC; and back.
int64_t DayOf(DateTime time, TimeSpan utcOffset = {});
DateTime StartOfDay(int64_t day, TimeSpan utcOffset = {});

// One turn of something that comes round for ever. Its id is made from its first day, so no id is used twice and later
// ones read as larger numbers.
struct Turn {
	// The id as the wallets hold it.
	int64_t LongId() const;
	bool HasEnded(DateTime now) const { return now >= next; }

	std::string id;
	DateTime start;

	// When the following turn starts.
	DateTime next;

	// Counted from the calendar's first day.
	int64_t index = 0;
};

struct Season : Turn {
	// Of its art and its medals, from 1.
	int number = 1;

	// From tier 0 on. The items of their rewards may hold "{{SEASON_N}}".
	const OrderedMap<int32_t, Orvel::RankedSeasonTierSettings>* tiers = nullptr;

	// Empty when ranked matches have the storm of all others.
	std::string stormId;
};

struct BossEvent : Turn {
	// The first day is 1.
	int32_t DailyId(DateTime now) const { return static_cast<int32_t>(DayOf(now) - DayOf(start) + 1); }

	// How many stages all players together have beaten with this score.
	int32_t BeatenStages(int64_t globalScore) const;

	const Orvel::BossSettings* settings = nullptr;
	const Orvel::BossRewards* rewards = nullptr;
};

// Works out from the time alone what is on. There is always a season, a boss event and a storm set.
class Calendar {
public:
	explicit Calendar(const EconomyContent& content) : content(content) {}

	Season SeasonAt(DateTime time) const;
	BossEvent BossEventAt(DateTime time) const;
	std::string StormIdAt(DateTime time) const;

	// The keys of the cosmetics that are for sale for a limited time.
	Vessa::Texts OffersAt(DateTime time) const;

	// Nothing for an id that none has.
	std::optional<Season> FindSeason(int64_t longId) const;
	std::optional<BossEvent> FindBossEvent(std::string_view id) const;

	// The settings document's events: the previous, the current and the next of each kind, the last year's seasons, all
	// maintenance and the letters.
	// They change only at midnight UTC.
	Json EventsAt(DateTime time) const;

private:
	Turn TurnAt(DateTime time, char kind, int32_t days) const;

	const EconomyContent& content;
};

} // namespace Local
