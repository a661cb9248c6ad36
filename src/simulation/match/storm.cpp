/*
 * Chooses the storm of a match and resolves its named entries to catalogue ids. ChooseStorm gets
 * an id from the game type and the services, then looks it up in the settings' sets, with the
 * built-in storm as the last resort. BuildStormIds turns a storm into a table, so that names are
 * parsed and looked up once, ahead of the rounds that use them.
 */
#include "simulation/match/storm.h"

#include "common/basics/debug.h"
#include "data/all_data.h"

#include <charconv>

namespace {

// No match lasts this long; the bound keeps a slip in the settings from filling the memory.
constexpr int kLastStormRound = 1000;

std::string StormIdFor(GameType gameType, const MatchServices& services)
{
	// An empty id leads GetStormKeys to the built-in storm, so seasons and events do not touch
	// these two types.
	if (gameType == GameType::Tutorial || gameType == GameType::Training)
		return {};
	const std::string seasonStormId = gameType == GameType::RankedSeason ? services.RankedSeasonStormId() : "";
	return seasonStormId.empty() ? services.EventStormId() : seasonStormId;
}

const Storm& GetStormKeys(const std::string& id, const StormSets* stormSets)
{
	if (id.empty())
		return DefaultStorm();
	if (!stormSets) {
		QMDebug::LogError("SKU stormSets is null! Storm ID '" + id + "' override ignored. Loading default storm...");
		return DefaultStorm();
	}

	// Null goes on without a message, while a listed id that holds no storm is logged first. Both
	// then try the "default" set before the built-in storm.
	if (const std::optional<Storm>* storm = stormSets->Find(id)) {
		if (*storm)
			return **storm;
		QMDebug::LogError("Storm ID '" + id + "' isn't defined @ stormSets! Loading default storm...");
	}
	const std::optional<Storm>* fallback = stormSets->Find("default");
	return fallback && *fallback ? **fallback : DefaultStorm();
}

int ChildIdNamed(std::string_view name)
{
	const ChildObjectData* child = AllData::Get().allChildrenData.GetChildWithName(name);
	return child ? child->uniqueId : -1;
}

// "CreateCustomPlimp:<card>:<count>". Anything else of that beginning gives an empty entry.
StormInfo ParseCustomEntry(std::string_view entry)
{
	// With a single colon both searches below would stop at the same one and the length would wrap
	// around. With two, "CreateCustomPlimp:X:12" gives cardStart 18, countStart 20 and length 1.
	if (std::ranges::count(entry, ':') != 2)
		return {};
	const size_t cardStart = entry.find(':') + 1;
	const size_t countStart = entry.rfind(':') + 1;

	const std::optional<CardId> card = ParseEnum<CardId>(entry.substr(cardStart, countStart - cardStart - 1));
	int16_t count = 0;
	const auto [end, error] = std::from_chars(entry.data() + countStart, entry.data() + entry.size(), count);
	// The number must fill the rest of the entry: "3x" stops early and 40000 overflows int16_t, so
	// both are refused.
	if (!card || error != std::errc() || end != entry.data() + entry.size()) {
		EngineLog::ErrorOnce(fmt::format("The storm entry '{}' names no card, or no count", entry));
		return {};
	}
	return {ChildIdNamed(entry.substr(0, cardStart - 1)), *card, count};
}

} // namespace

const Storm& DefaultStorm()
{
	static const Storm storm = {
		{4, "CreateYellowPlimp"},
		{7, "CreateClayPlimp"},
		{9, "CreateGargant"},
		{12, "CreateGrumbark"},
		{16, "CreateVorrak"},
		{18, "CreateVorrak"},
		{19, "CreateTwoClayPlimps"},
		{21, "CreateTwoDoublePrismPlimps"},
		{22, "StunPlayerMonkey"},
		{23, "CreateTwoPinkPlimps"},
		{24, "StunPlayerMonkey"},
		{25, "CreateTwoVorraks"},
		{26, "StunPlayerMonkey"},
		{27, "CreateFourDoubleYellowPlimps"},
		{28, "StunPlayerMonkey"},
		{29, "CreateFourPinkPlimps"},
		{30, "StunAllPlayerMonkeys"},
		{31, "CreateFourDoubleClayPlimps"},
	};
	return storm;
}

const Storm& ChooseStorm(GameType gameType, const MatchServices& services)
{
	return GetStormKeys(StormIdFor(gameType, services), services.GetStormSets());
}

std::vector<StormInfo> BuildStormIds(const Storm& storm)
{
	std::vector<StormInfo> table;
	for (const auto& [round, name] : storm) {
		if (round < 0 || round > kLastStormRound)
			continue;
		// The table only grows, so rounds may come in any order. Round 4 in an empty table makes
		// five entries, of which 0 to 3 stay empty unless another key fills them.
		table.resize(std::max<size_t>(table.size(), round + 1));
		table[round] = name.starts_with("CreateCustomPlimp") ? ParseCustomEntry(name) : StormInfo{ChildIdNamed(name)};
	}
	return table;
}
