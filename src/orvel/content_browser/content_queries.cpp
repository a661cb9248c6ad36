/*
 * Turns the player's search form into a bool query. The constructor runs the filters one after
 * another, and each adds its entries to the boolQuery of the base class. Entries in filter must
 * all hold and those in must_not must all fail, so each step can only narrow the search.
 * Comparisons are built as text, from which PainlessScript later takes the numbers.
 */
#include "orvel/content_browser/content_queries.h"

#include "common/basics/saturate.h"
#include "engine/core/json.h"
#include "orvel/utils/date_time_extensions.h"

#include <fmt/core.h>
#include <ranges>

namespace Orvel::ElasticSearch {
namespace {

namespace Variables = PlayerContentVariables;

std::string Comparison(std::string_view field, std::string_view comparison, int64_t number)
{
	return fmt::format("doc['{}'].value {} {}", field, comparison, number);
}

// Nothing for allTime, and FilterByAge then sets no limit. A month counts as 30 days.
std::optional<std::chrono::days> LengthOf(AdvSearchTimeSpan span)
{
	switch (span) {
	case AdvSearchTimeSpan::last24Hours:
		return std::chrono::days(1);
	case AdvSearchTimeSpan::lastWeek:
		return std::chrono::days(7);
	case AdvSearchTimeSpan::lastMonth:
		return std::chrono::days(30);
	default:
		return std::nullopt;
	}
}

} // namespace

const AdvancedSearchValues AdvancedSearchValues::Default = {.allTime = true, .includeOldVersions = true};

AdvSearchTimeSpan AdvancedSearchValues::GetTimeSpan() const
{
	if (last24Hours)
		return AdvSearchTimeSpan::last24Hours;
	if (lastWeek)
		return AdvSearchTimeSpan::lastWeek;
	return lastMonth ? AdvSearchTimeSpan::lastMonth : AdvSearchTimeSpan::allTime;
}

ContentBrowserQuery::ContentBrowserQuery(
	const AdvancedSearchValues& values, Orvel::ContentType contentType, SillyChallenges sillyChallenges, bool isIdListQuery)
	: ContentType(contentType)
{
	FilterByVersion(values);
	if (values.hideCompleted && !isIdListQuery)
		HideCompleted(values);
	if (sillyChallenges == SillyChallenges::Excluded) {
		for (const char* flag : {Variables::pageFile, Variables::isUnlosable, Variables::isUnwinable})
			AddMatch(QueryType::MustNot, flag, true);
	}
	FilterByAge(values);
	FilterByRounds(values);
}

void ContentBrowserQuery::FilterByVersion(const AdvancedSearchValues& values)
{
	AddFieldRequirement(Variables::gameVersionNumber);
	std::string script = Comparison(Variables::gameVersionNumber, "<=", values.highestCompatibleVersion);
	if (!values.includeOldVersions) {
		// With a range of 10 to 20, content of version 8 passes if it was last beaten in 12, but
		// not if in 9. The brackets keep the || from splitting the && before it.
		script += fmt::format(" && ({} || {})", Comparison(Variables::gameVersionNumber, ">=", values.lowestCompatibleVersion),
			Comparison(Variables::latestVersionBeaten, ">=", values.lowestCompatibleVersion));
		AddFieldRequirement(Variables::latestVersionBeaten);
	}
	AddPainlessScript(QueryType::Filter, script);
}

// Takes ids from the end: of a, b, c with a count of 2, c and b are hidden. A negative count
// becomes 0, since take does not allow one.
void ContentBrowserQuery::HideCompleted(const AdvancedSearchValues& values)
{
	// Through AddMatch, each id would replace the one before.
	for (const std::string& id :
		values.completedIds | std::views::reverse | std::views::take(std::max(values.maxIdFilterCount, 0)))
		boolQuery.Initialize(QueryType::MustNot).push_back(Match{Variables::id, id});
}

void ContentBrowserQuery::FilterByAge(const AdvancedSearchValues& values)
{
	const auto length = LengthOf(values.GetTimeSpan());
	if (!length)
		return;
	const DateTime now = values.GetServerTime ? values.GetServerTime() : Clock::UtcNow();
	// For lastWeek this is 604,800,000 ms before now. Content made at exactly that moment is left
	// out.
	const int64_t since = DateTimeExtensions::ToUnixTimeMilliseconds(now - *length);
	AddPainlessScript(QueryType::Filter, Comparison(Variables::createdAt, ">", since));
}

void ContentBrowserQuery::FilterByRounds(const AdvancedSearchValues& values)
{
	const auto most = Saturate<int32_t, double>(values.maxRoundsSlider);
	const auto least = Saturate<int32_t, double>(values.minRoundsSlider);
	// With limits of 50 and 1, sliders at 50 and 1 give only "<= 50", while 51 and 2 give only ">=
	// 2".
	const bool hasUpperBound = most <= values.maxRoundsMaxValue;
	const bool hasLowerBound = least > values.minRoundsMinValue;
	if (hasUpperBound)
		BoundRoundCount("<=", most);
	if (hasLowerBound)
		BoundRoundCount(">=", least);
	// Rounds from 1 to 0 would count as 0 and slip under an upper bound, so content without a
	// positive end round is dropped once a bound is set.
	if (hasUpperBound || hasLowerBound)
		AddPainlessScript(QueryType::Filter, Comparison(Variables::endRound, ">", 0));
}

// Both ends count: rounds 1 to 40 are 40 - 1 + 1 = 40.
void ContentBrowserQuery::BoundRoundCount(std::string_view comparison, int32_t count)
{
	AddPainlessScript(QueryType::Filter,
		fmt::format(
			"doc['{}'].value - doc['{}'].value + 1 {} {}", Variables::endRound, Variables::startRound, comparison, count));
	AddFieldRequirement(Variables::startRound);
	AddFieldRequirement(Variables::endRound);
}

ContentBrowserTrendingQuery::ContentBrowserTrendingQuery(std::vector<int32_t> dayWeights, const AdvancedSearchValues& values,
	Orvel::ContentType contentType, SillyChallenges sillyChallenges)
	: ContentBrowserQuery(values, contentType, sillyChallenges), trending{std::move(dayWeights)}
{}

Json ContentBrowserTrendingQuery::ToJson() const
{
	Json json = ContentBrowserQuery::ToJson();
	// Stands beside "bool", not inside it.
	json["trending"]["dayWeights"] = trending.dayWeights;
	return json;
}

} // namespace Orvel::ElasticSearch
