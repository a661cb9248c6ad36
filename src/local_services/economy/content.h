#pragma once

#include "local_services/economy/calendar.h"
#include "local_services/economy/products.h"
#include "settings/document/sku.h"

namespace Local {

// Something that goes through a list for ever, with so many days for each turn.
template <class Entry>
struct Rota {
	// The place of a turn in a list of so many.
	int64_t PlaceOf(const Turn& turn, int64_t count) const
	{
		count = std::max<int64_t>(count - std::ranges::count_if(joined, [&](DateTime day) { return day > turn.start; }), 1);
		return (turn.index % count + count) % count;
	}
	const Entry& At(const Turn& turn) const { return turns[PlaceOf(turn, std::ssize(turns))]; }

	int32_t days = 0;
	std::vector<Entry> turns;

	// The days from which the last ones take part, so that no turn before changes.
	std::vector<StringDate> joined;

	FIELDS(Required(Within(1, 3660, days)), Required(turns), joined)
};

struct CalendarRules {
	StringDate firstDay;
	Rota<RankedSeasonMetadata> seasons;
	Rota<BossBattleMetadata> bosses;
	Rota<std::string> storms;
	int32_t offerDays = 7;
	int32_t offersAtOnce = 1;

	FIELDS(Required(firstDay), Required(seasons), Required(bosses), Required(storms), Within(1, 3660, offerDays),
		Within(1, 100, offersAtOnce))
};

// What a code brings. With a message, it lies in every inbox.
struct Gift {
	Wallets rewards;
	std::string message;
	std::optional<StringDate> lastDay;

	FIELDS(Required(rewards), message, lastDay)
};

struct Letter {
	StringDate day;
	std::string version;
	std::string banner;

	FIELDS(Required(day), Required(version), Required(banner))
};

// The end is the first moment after it.
struct MaintenanceWindow {
	DateTime start;
	DateTime end;

	FIELDS(Required(start), Required(end))
};

// See strangers.json.
struct StrangerRules {
	TimeSpan shortestMatch = 1min;
	int32_t quickWinsADay = 3;
	int32_t matchesADayWithOne = 20;
	TimeSpan shortestRematch = 4min;
	int32_t absencesForgiven = 2;
	int32_t accountsAtOnce = 20;
	int32_t savedMegabytesADay = 16;
	int32_t mostMegabytes = 10'000;

	FIELDS(shortestMatch, Within(0, INT32_MAX, quickWinsADay), Within(0, INT32_MAX, matchesADayWithOne), shortestRematch,
		Within(0, INT32_MAX, absencesForgiven), Within(1, INT32_MAX, accountsAtOnce), Within(1, INT32_MAX, savedMegabytesADay),
		Within(1, INT32_MAX, mostMegabytes))
};

// The sections of the files that stay with the services. All others go into the settings document.
struct ServiceSections {
	CalendarRules calendar;
	Prices prices;
	OrderedMap<std::string, Product> writtenProducts;
	OrderedMap<std::string, CardSet> cardRolls;
	OrderedMap<std::string, Rarity> randomCards;

	// By code, and by the key of the texts.
	OrderedMap<std::string, Gift> gifts;
	OrderedMap<std::string, Letter> letters;

	std::vector<MaintenanceWindow> maintenance;

	// Who is supported with a code, by the code.
	OrderedMap<std::string, std::string> creators;

	StrangerRules strangers;

	FIELDS(Named("Calendar", calendar), Named("Prices", prices), Named("Products", writtenProducts),
		Named("CardRolls", cardRolls), Named("RandomCards", randomCards), Named("Gifts", gifts), Named("Letters", letters),
		Named("Maintenance", maintenance), Named("Creators", creators), Named("Strangers", strangers))
};

// The files of content/services/economy, checked against the game's records and completed from them.
class EconomyContent : public ServiceSections {
public:
	// Texts by file name.
	using Files = OrderedMap<std::string, std::string>;

	static Files ShippedFiles();

	// Loaded at the first call.
	static const EconomyContent& Shipped();

	// Throws one JsonError that names the file and the field of every mistake. The data must outlive this.
	EconomyContent(const Files& files, const GameData& data);

	// Null when there is none.
	const Product* FindProduct(std::string_view id) const;

	// How many of an item a player may hold, where that is less than any wallet holds.
	std::optional<int64_t> LimitOf(std::string_view wallet, std::string_view item) const;

	const GameData& data;

	// Has every section that the services read, and no events.
	Sku settings;

	// The written ones and those that the prices make.
	Products products;

	// The keys of the cosmetics that are on offer in turn.
	Texts offerKeys;

	// How many seasons have art.
	int seasonCount = 0;

	// The members of the settings document but its events, as one object; and the bank's catalogue.
	std::string settingsText;
	std::string catalogueText;

	// Where each section was written.
	OrderedMap<std::string, std::string> fileOfSection;

private:
	Json ReadSections(const Files& files);
	void CompleteProducts(const Json& entries);
	void CompleteSettings(Json& sections);
};

} // namespace Local
