/*
 * Checks the search queries built for the content browser through the JSON they produce. Scripts
 * have their comparison operands lifted into parameters, queries collect entries under filter,
 * should and must_not, and a search form is turned into such a query. Expected entries are
 * compared in order, and the odd spacing in expected scripts is left by the lifting, so neither
 * can be tidied here alone.
 */
#include "engine/core/json.h"
#include "orvel/content_browser/content_queries.h"
#include "vessa/errors/errors.h"

#include <gtest/gtest.h>

using namespace Orvel;
using namespace Orvel::ElasticSearch;

namespace {

// A line for each entry: a script's source and parameters, or else the entry's JSON.
Vessa::Texts LinesOf(const ElasticQuery& query, const char* clause)
{
	Vessa::Texts lines;
	for (const Json& entry : query.ToJson().at("bool").value(clause, Json::array())) {
		// A path that does not exist gives null, which marks a match or exists entry rather than a
		// script.
		const Json script = entry.value("/script/script"_json_pointer, Json());
		lines.push_back(script.is_null() ? entry.dump() : script.at("source").get<std::string>() + script.at("params").dump());
	}
	return lines;
}

TEST(PainlessScript, MovesOperandsIntoParameters)
{
	// An operand is moved after a comparison operator, so the 1 in a + 1 stays. It is stored as a
	// number if it reads as one, 1.50 as 1.5 and +007 as 7, while 1e3 stays text. The space added
	// after each parameter explains the double one before &&.
	const char* const cases[][3] = {
		{"a + 1", "a + 1", "{}"},
		{"a == 1.50 && b", "a == params['value0']  && b", R"({"value0":1.5})"},
		{"a != abc||b > +007", "a != params['value0'] ||b > params['value1'] ", R"({"value0":"abc","value1":7})"},
		{"(a < 7)", "(a < params['value0'] )", R"({"value0":7})"},
		{"(a>=0.1)", "(a>= params['value0'] )", R"({"value0":0.1})"},
		{"a <  1e3", "a < params['value0'] ", R"({"value0":"1e3"})"},
	};
	for (const auto& [given, source, parameters] : cases) {
		const Json json = PainlessScript(given).ToJson();
		EXPECT_EQ(json.at("source"), source);
		EXPECT_EQ(json.at("params").dump(), parameters);
	}
	EXPECT_THROW(PainlessScript(""), std::invalid_argument);
	// Text that ends in or right after an operator has no operand to move.
	for (const char* cutShort : {"a <", "a =", "a !"})
		EXPECT_THROW(PainlessScript{cutShort}, std::out_of_range);
}

TEST(ElasticQuery, AMatchReplacesOneOfItsOwnTypeExceptInShould)
{
	ElasticQuery query;
	query.AddMatch(QueryType::Must, "x", std::nullopt).AddPainlessScript(QueryType::Should, "").AddFieldRequirement(" ");
	EXPECT_EQ(query.ToJson().dump(), R"({"bool":{}})");
	EXPECT_THROW(query.AddMatch(QueryType{4}, "x", 1), Vessa::NotImplementedException);

	// B replaces A because both are strings, while the number 3 is another type and joins them. In
	// should, false and true both stay, and the last flag adds a term on n.keyword with boost 3;
	// the same flag adds nothing under filter.
	query.AddMatch(QueryType::Filter, "map", "A").AddMatch(QueryType::Filter, "map", "B", 1, true);
	query.AddMatch(QueryType::Filter, "map", 3);
	query.AddMatch(QueryType::Should, "n", false, 0).AddMatch(QueryType::Should, "n", true, 0, true);
	EXPECT_EQ(query.ToJson(), ParseJson(R"({"bool":{"filter":[{"match":{"map":"B"}},{"match":{"map":3}}],
		"should":[{"match":{"n":false}},{"match":{"n":true}},{"term":{"n.keyword":{"value":"True","boost":3}}}],
		"minimum_should_match":1}})"));
}

TEST(ElasticQuery, OptionsKeepTheOrderOfTheirSortEntries)
{
	ElasticQueryOptions options(SearchType::dfs_query_then_fetch);
	options.SortByScore().SortByScript("").SortBy("createdAt", SortType::asc).SortByScript("a");
	EXPECT_EQ(options.ToJson(), ParseJson(R"({"sort":[{"_score":"desc"},{"createdAt":"asc"},{"_script":{"type":"number",
		"order":"desc","script":{"lang":"painless","source":"a","params":{}}}}],"search_type":"dfs_query_then_fetch"})"));
}

TEST(ContentQuery, AnOpenFormFiltersOnlyByVersion)
{
	AdvancedSearchValues form = AdvancedSearchValues::Default;
	EXPECT_EQ(LinesOf(ContentBrowserQuery(form, ContentType::Map, SillyChallenges::Included), "filter").at(2),
		R"(doc['properties.endRound'].value - doc['properties.startRound'].value + 1 <= params['value0'] {"value0":0})");

	// With these slider values both round limits disappear, which leaves the two version filters.
	form.highestCompatibleVersion = 35;
	form.maxRoundsSlider = 1;
	form.minRoundsSlider = 0.9f;
	EXPECT_EQ(ContentBrowserTrendingQuery({3, 1}, form, ContentType::Map, SillyChallenges::Included).ToJson(),
		ParseJson(R"({"bool":{"filter":[{"exists":{"field":"gameVersionNumber"}},{"script":{"script":{"lang":"painless",
			"source":"doc['gameVersionNumber'].value <= params['value0'] ","params":{"value0":35}}}}]},
			"trending":{"dayWeights":[3,1]}})"));
}

TEST(ContentQuery, AFullFormGivesEveryFilterInOrder)
{
	// Both lastWeek and lastMonth are set and the week wins: 1700604800 s less 604800 s is
	// 1700000000 s, sent in milliseconds. The sliders are cut to whole rounds, 2.9 to 2 and 40.9
	// to 40.
	const AdvancedSearchValues form = {.lastWeek = true,
		.lastMonth = true,
		.hideCompleted = true,
		.minRoundsSlider = 2.9f,
		.maxRoundsSlider = 40.9f,
		.maxIdFilterCount = 3,
		.completedIds = {"1", "2", "3", "4", "5"},
		.highestCompatibleVersion = 35,
		.lowestCompatibleVersion = 30,
		.maxRoundsMaxValue = 40,
		.minRoundsMinValue = 1,
		.GetServerTime = [] { return DateTime::FromUnixTime(1'700'604'800s); }};
	const ContentBrowserQuery query(form, ContentType::Challenge, SillyChallenges::Excluded);

	// Adding 1 counts both the start and the end round.
	const std::string rounds = "doc['properties.endRound'].value - doc['properties.startRound'].value + 1 ";
	const Vessa::Texts filter = {R"({"exists":{"field":"gameVersionNumber"}})", R"({"exists":{"field":"latestVersionBeaten"}})",
		"doc['gameVersionNumber'].value <= params['value0']  && (doc['gameVersionNumber'].value >= params['value1']  || "
		R"(doc['latestVersionBeaten'].value >= params['value2'] ){"value0":35,"value1":30,"value2":30})",
		R"(doc['createdAt'].value > params['value0'] {"value0":1700000000000})", rounds + R"(<= params['value0'] {"value0":40})",
		R"({"exists":{"field":"properties.startRound"}})", R"({"exists":{"field":"properties.endRound"}})",
		rounds + R"(>= params['value0'] {"value0":2})", R"(doc['properties.endRound'].value > params['value0'] {"value0":0})"};
	EXPECT_EQ(LinesOf(query, "filter"), filter);

	// Of five completed ids, the limit of 3 keeps the last three, latest first.
	const Vessa::Texts excluded = {R"({"match":{"id":"5"}})", R"({"match":{"id":"4"}})", R"({"match":{"id":"3"}})",
		R"({"match":{"pageFile":true}})", R"({"match":{"isUnlosable":true}})", R"({"match":{"isUnwinable":true}})"};
	EXPECT_EQ(LinesOf(query, "must_not"), excluded);
	EXPECT_TRUE(LinesOf(ContentBrowserQuery(form, ContentType::Map, SillyChallenges::Included, true), "must_not").empty());
}

} // namespace
