/*
 * Collects the conditions and the sort order of a search and writes them as JSON. The Add methods
 * put entries in the clauses of QueryObjects, which come into being on first use, and ToJson turns
 * each entry into its own object through EntryWriter. Scripts are rewritten as they are added,
 * when the constructor of PainlessScript moves compared values into parameters. Writing changes
 * nothing, so a query can be extended and written again.
 */
#include "orvel/content_browser/elastic_query.h"

#include "common/basics/strings.h"
#include "engine/core/json.h"
#include "vessa/errors/errors.h"

#include <fmt/core.h>

#include <algorithm>

namespace Orvel::ElasticSearch {
namespace {

constexpr int32_t kExactMatchBoost = 3;
// The two-character operators come first. Otherwise "<=" would be taken for "<" and the "=" would
// land in the operand.
constexpr std::string_view kOperators[] = {"==", "!=", "<=", ">=", "<", ">"};
constexpr std::string_view kOperandEnds = " )&|";

// The length of the comparison with which the text begins; 0 for none.
size_t OperatorLength(std::string_view text)
{
	for (const std::string_view candidate : kOperators) {
		if (text.starts_with(candidate))
			return candidate.size();
		// The text is all that remains of the script, so this holds for a lone "=", "!", "<" or
		// ">" at the very end. It would hold for an empty text too, but the caller's loop rules
		// that out.
		if (candidate.starts_with(text))
			throw std::out_of_range("The script ends in the middle of an operator");
	}
	return 0;
}

QueryValue ValueOf(std::string_view operand)
{
	// Only a number with a dot becomes a float. A whole one stays int64_t, because a float cannot
	// hold a time such as 1700000000123 exactly.
	if (const auto number = Strings::Parse<float>(operand); number && operand.find('.') != operand.npos)
		return *number;
	if (const auto number = Strings::Parse<int64_t>(operand))
		return *number;
	return std::string(operand);
}

std::string TextOf(const QueryValue& value)
{
	if (const auto* text = std::get_if<std::string>(&value))
		return *text;
	if (const auto* flag = std::get_if<bool>(&value))
		return *flag ? "True" : "False";
	// Only numbers get here, so no letter of a text is changed: 1e+20 becomes 1E+20.
	return Strings::Replace(std::visit([](const auto& number) { return fmt::format("{}", number); }, value), "e", "E");
}

template <class T>
Json Written(const T& value)
{
	Json json;
	JsonWriter().Write(value, json);
	return json;
}

Json JsonOf(const QueryValue& value)
{
	return std::visit([](const auto& held) { return Written(held); }, value);
}

Json Member(const std::string& name, Json value)
{
	return Json::object({{name, std::move(value)}});
}

// Has an overload for each alternative of QueryObject; std::visit does not compile if one is
// missing.
struct EntryWriter {
	Json operator()(const Match& match) const { return Member("match", Member(match.field, JsonOf(match.value))); }
	Json operator()(const Exists& exists) const { return Member("exists", Member("field", exists.field)); }
	Json operator()(const QueryObjectTerm& term) const { return Member("term", Member(term.field, Written(term.settings))); }
	Json operator()(const PainlessScript& script) const { return Member("script", Member("script", script.ToJson())); }
};

Match* FindReplaceable(QueryObjects::Clause& clause, const std::string& field, const QueryValue& value)
{
	if (std::holds_alternative<int64_t>(value) || std::holds_alternative<float>(value))
		return nullptr;
	for (QueryObject& entry : clause) {
		// The index says which type is held, so a flag never replaces a text. The pointer is good
		// only until the clause grows.
		if (auto* match = std::get_if<Match>(&entry); match && match->field == field && match->value.index() == value.index())
			return match;
	}
	return nullptr;
}

} // namespace

// Copies the text up to an operator, then puts a parameter where the operand stood: "n >= 12"
// becomes "n >= params['value0'] " with value0 = 12. Scripts that differ only in such values keep
// the same source.
PainlessScript::PainlessScript(std::string_view text)
{
	if (text.empty())
		throw std::invalid_argument("source");

	while (!text.empty()) {
		const size_t length = OperatorLength(text);
		if (length == 0) {
			source += text.front();
			text.remove_prefix(1);
			continue;
		}
		// Blanks after the operator are skipped. Where no operand or no end mark is found the
		// search gives npos, which min cuts to the end of the text.
		const size_t start = std::min(text.find_first_not_of(' ', length), text.size());
		const size_t end = std::min(text.find_first_of(kOperandEnds, start), text.size());
		const std::string name = fmt::format("value{}", parameters.size());
		parameters[name] = ValueOf(text.substr(start, end - start));

		const bool blankFollows = start > length || end < text.size();
		source += fmt::format("{} params['{}']{}", text.substr(0, length), name, blankFollows ? " " : "");
		text.remove_prefix(end);
	}
}

Json PainlessScript::ToJson() const
{
	Json params = Json::object();
	for (const auto& [name, value] : parameters)
		params[name] = JsonOf(value);
	return {{"lang", "painless"}, {"source", source}, {"params", params}};
}

QueryObjects::Clause& QueryObjects::Initialize(QueryType queryType, int32_t minimumShouldMatch)
{
	std::optional<Clause>& clause = GetQueryObjects(queryType);
	if (queryType == QueryType::Should)
		minimum_should_match = std::max(minimum_should_match, minimumShouldMatch);
	return clause ? *clause : clause.emplace();
}

std::optional<QueryObjects::Clause>& QueryObjects::GetQueryObjects(QueryType queryType)
{
	switch (queryType) {
	case QueryType::Must:
		return must;
	case QueryType::MustNot:
		return must_not;
	case QueryType::Filter:
		return filter;
	case QueryType::Should:
		return should;
	}
	throw Vessa::NotImplementedException("All QueryTypes must have a switch clause!");
}

Json QueryObjects::ToJson() const
{
	Json json = Json::object();
	const auto write = [&](const char* name, const std::optional<Clause>& clause) {
		// A clause that was never made leaves no key, while one made and left empty is written as
		// [].
		if (!clause)
			return;
		Json& entries = json[name] = Json::array();
		for (const QueryObject& entry : *clause)
			entries.push_back(std::visit(EntryWriter(), entry));
	};
	write("must", must);
	write("must_not", must_not);
	write("filter", filter);
	write("should", should);
	if (minimum_should_match != 0)
		json["minimum_should_match"] = minimum_should_match;
	return json;
}

ElasticQuery& ElasticQuery::AddPainlessScript(QueryType queryType, std::string_view scriptValue, int32_t minimumShouldMatch)
{
	if (!scriptValue.empty())
		boolQuery.Initialize(queryType, minimumShouldMatch).push_back(PainlessScript(scriptValue));
	return *this;
}

ElasticQuery& ElasticQuery::AddMatch(QueryType queryType, const std::string& property, const std::optional<QueryValue>& value,
	int32_t minimumShouldMatch, bool boostExactMatch)
{
	if (!value)
		return *this;

	QueryObjects::Clause& clause = boolQuery.Initialize(queryType, minimumShouldMatch);
	// Entries of Should are alternatives and must stand side by side, so none is replaced.
	if (Match* earlier = queryType == QueryType::Should ? nullptr : FindReplaceable(clause, property, *value)) {
		earlier->value = *value;
		return *this;
	}
	clause.push_back(Match{property, *value});
	if (boostExactMatch) {
		// For a Should match on title with "Maze", a term on title.keyword asks for the whole text
		// with a boost of 3, so exact hits rank higher.
		const QueryObjectTerm exact = {property + ".keyword", {.value = TextOf(*value), .boost = kExactMatchBoost}};
		boolQuery.Initialize(QueryType::Should, 1).push_back(exact);
	}
	return *this;
}

ElasticQuery& ElasticQuery::AddFieldRequirement(const std::string& property)
{
	if (Strings::IsBlank(property))
		return *this;

	QueryObjects::Clause& filter = boolQuery.Initialize(QueryType::Filter);
	const auto requiresIt = [&](const QueryObject& entry) {
		const auto* exists = std::get_if<Exists>(&entry);
		return exists && exists->field == property;
	};
	// Several filters may need the same field, and one entry is enough.
	if (std::ranges::none_of(filter, requiresIt))
		filter.push_back(Exists{property});
	return *this;
}

Json ElasticQuery::ToJson() const
{
	return Member("bool", boolQuery.ToJson());
}

ElasticQueryOptions& ElasticQueryOptions::SortBy(const std::string& property, SortType sortType)
{
	// The first entry decides the order, and later ones only break ties.
	sort.push_back({property, sortType});
	return *this;
}

ElasticQueryOptions& ElasticQueryOptions::SortByScript(std::string_view source, SortType sortType)
{
	if (!source.empty())
		sort.push_back({PainlessScript(source), sortType});
	return *this;
}

Json ElasticQueryOptions::ToJson() const
{
	Json entries = Json::array();
	for (const auto& [key, order] : sort) {
		// The script has to yield a number, as the type says. A plain field gives {"createdAt":
		// "desc"}.
		if (const auto* script = std::get_if<PainlessScript>(&key))
			entries.push_back(Member("_script", {{"type", "number"}, {"order", ToString(order)}, {"script", script->ToJson()}}));
		else
			entries.push_back(Member(std::get<std::string>(key), ToString(order)));
	}
	return {{"sort", entries}, {"search_type", ToString(search_type)}};
}

} // namespace Orvel::ElasticSearch
