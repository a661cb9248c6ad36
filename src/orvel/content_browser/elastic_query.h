#pragma once

#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"

#include <variant>

// Builds the body of a search in the index's query language.
namespace Orvel::ElasticSearch {

NAMED_ENUM(QueryType, int32_t, Must, MustNot, Filter, Should);
NAMED_ENUM(SortType, int32_t, asc, desc);
NAMED_ENUM(SearchType, int32_t, query_then_fetch, dfs_query_then_fetch);

using QueryValue = std::variant<bool, std::string, int32_t, double, int64_t, float>;

// A script whose comparisons have had their right-hand operands moved into parameters, so that the index compiles it only once.
class PainlessScript {
public:
	// Throws std::invalid_argument for an empty text, and std::out_of_range for one that ends in the middle of an operator.
	explicit PainlessScript(std::string_view text);

	Json ToJson() const;

private:
	std::string source;
	OrderedMap<std::string, QueryValue> parameters;
};

struct Match {
	std::string field;
	QueryValue value;
};

struct Exists {
	std::string field;
};

struct BoostSettings {
	std::string value;
	int32_t boost = 0;

	FIELDS(value, boost)
};

struct QueryObjectTerm {
	std::string field;
	BoostSettings settings;
};

// One entry of a clause.
using QueryObject = std::variant<Match, Exists, QueryObjectTerm, PainlessScript>;

// The four clauses of a "bool" query. Another query type is a NotImplementedException.
struct QueryObjects {
	using Clause = std::vector<QueryObject>;

	// Gives the clause, which is made if need be. The count is for Should alone, where the greatest so far holds.
	Clause& Initialize(QueryType queryType, int32_t minimumShouldMatch = 0);
	std::optional<Clause>& GetQueryObjects(QueryType queryType);
	Json ToJson() const;

	std::optional<Clause> must;
	std::optional<Clause> must_not;
	std::optional<Clause> filter;
	std::optional<Clause> should;
	int32_t minimum_should_match = 0;
};

// What a search looks for. Adding an empty script, no value or a blank field does nothing.
class ElasticQuery {
public:
	virtual ~ElasticQuery() = default;

	ElasticQuery& AddPainlessScript(QueryType queryType, std::string_view scriptValue, int32_t minimumShouldMatch = 1);

	// Except in Should, a flag, text, int32_t or double replaces one of its own type that the field already has.
	ElasticQuery& AddMatch(QueryType queryType, const std::string& property, const std::optional<QueryValue>& value,
		int32_t minimumShouldMatch = 1, bool boostExactMatch = false);
	ElasticQuery& AddFieldRequirement(const std::string& property);

	virtual Json ToJson() const;

	QueryObjects boolQuery;
};

// How a search is run, and the order of what it finds.
class ElasticQueryOptions {
public:
	explicit ElasticQueryOptions(SearchType searchType = SearchType::query_then_fetch) : search_type(searchType) {}

	ElasticQueryOptions& SortByScore(SortType sortType = SortType::desc) { return SortBy("_score", sortType); }
	ElasticQueryOptions& SortBy(const std::string& property, SortType sortType = SortType::desc);
	ElasticQueryOptions& SortByScript(std::string_view source, SortType sortType = SortType::desc);

	Json ToJson() const;

private:
	struct SortEntry {
		std::variant<std::string, PainlessScript> key;
		SortType order;
	};

	std::vector<SortEntry> sort;
	SearchType search_type;
};

} // namespace Orvel::ElasticSearch
