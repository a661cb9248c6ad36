/*
 * Turns arithmetic text into a flat list of nodes. The constructor swaps each placeholder name for
 * a one-byte mark and parses the result once; operands are appended before the node that uses
 * them, so evaluation can start from the last node. When that parse fails the list stays empty,
 * and each evaluation pastes the values into the text and parses it anew.
 */
#include "simulation/behaviours/expression.h"

#include "common/basics/strings.h"
#include "engine/core/fields.h"

#include <fmt/core.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

// While a text is parsed, each placeholder is one byte outside ASCII: this one plus its index.
constexpr size_t kFirstMark = 0x80;
constexpr size_t kMarkCount = 0x80;

bool IsMark(char character)
{
	return static_cast<unsigned char>(character) >= kFirstMark;
}

} // namespace

// Reads a text by recursive descent. Each rule leaves the root of what it read as the last node.
class Expression::Parser {
public:
	// No nodes when the text cannot be read.
	static std::vector<Node> Parse(std::string_view text)
	{
		Parser parser(text);
		// SkipSpaces is true when text is left over, so "2 3" is rejected although its start can
		// be read.
		if (!parser.Comparison() || parser.SkipSpaces())
			return {};
		return std::move(parser.nodes);
	}

private:
	explicit Parser(std::string_view text) : rest(text) {}

	bool Comparison()
	{
		if (!Sum())
			return false;
		const size_t left = Root();
		// A greater-than is stored as a less-than with its operands exchanged: "X1 >= 3" becomes 3
		// AtMost X1.
		const bool isSwapped = Take('>');
		if (!isSwapped && !Take('<'))
			return true;
		const Operation operation = Take('=') ? Operation::AtMost : Operation::Less;
		if (!Sum())
			return false;
		const size_t right = Root();
		nodes.push_back({operation, isSwapped ? right : left, isSwapped ? left : right});
		return true;
	}

	bool Sum() { return Chain(&Parser::Product, '+', Operation::Add, '-', Operation::Subtract); }
	bool Product() { return Chain(&Parser::Factor, '*', Operation::Multiply, '/', Operation::Divide); }

	// Operands joined, from left to right, by either of two operators.
	bool Chain(bool (Parser::*operand)(), char firstSign, Operation first, char secondSign, Operation second)
	{
		if (!(this->*operand)())
			return false;
		while (true) {
			const bool isFirst = Take(firstSign);
			if (!isFirst && !Take(secondSign))
				return true;
			// The left index has to be taken before the next operand appends its own nodes. "8 - 3
			// - 2" gives 8, 3, (8 - 3), 2 and then (5 - 2), so the result is 3.
			const size_t left = Root();
			if (!(this->*operand)())
				return false;
			nodes.push_back({isFirst ? first : second, left, Root()});
		}
	}

	bool Factor()
	{
		// Parentheses may hold a whole comparison, so "(X1 > 2) * 3" is 3 or 0.
		if (Take('('))
			return Comparison() && Take(')');
		if (Take('+'))
			return Factor();
		// The attempts to take a sign have skipped leading spaces by now, which Placeholder and
		// Number rely on.
		if (!Take('-'))
			return Placeholder() || Number();
		if (!Factor())
			return false;
		nodes.push_back({Operation::Negate, Root()});
		return true;
	}

	bool Placeholder()
	{
		if (rest.empty() || !IsMark(rest.front()))
			return false;
		nodes.push_back({Operation::Placeholder, static_cast<unsigned char>(rest.front()) - kFirstMark});
		rest.remove_prefix(1);
		return true;
	}

	bool Number()
	{
		const std::string_view digits = rest.substr(0, rest.find_first_not_of("0123456789."));
		const char* end = digits.data() + digits.size();
		Node node{Operation::Number};
		// An empty run of digits is an error here, and "1.2.3" stops at the second dot, short of
		// the end; both make the text unreadable.
		const auto [stop, error] = std::from_chars(digits.data(), end, node.number);
		if (error != std::errc() || stop != end)
			return false;
		nodes.push_back(node);
		rest.remove_prefix(digits.size());
		return true;
	}

	bool Take(char character)
	{
		if (!SkipSpaces() || rest.front() != character)
			return false;
		rest.remove_prefix(1);
		return true;
	}

	// False at the end of the text.
	bool SkipSpaces()
	{
		rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r\n"), rest.size()));
		return !rest.empty();
	}

	size_t Root() const { return nodes.size() - 1; }

	std::string_view rest;
	std::vector<Node> nodes;
};

Expression::Expression(std::string source, std::vector<std::string> names)
	: text(std::move(source)), placeholders(std::move(names))
{
	// A byte outside ASCII in the text would pass for a mark, and a mark has room for 128 indices
	// only. Either case leaves the nodes empty.
	if (placeholders.size() > kMarkCount || std::ranges::any_of(text, IsMark))
		return;

	std::string marked = text;
	// Names are replaced in the listed order, so with X1 listed "X10" becomes a mark followed by
	// 0, which the parser refuses.
	for (size_t i = 0; i < placeholders.size(); ++i)
		marked = Strings::Replace(marked, placeholders[i], std::string(1, static_cast<char>(kFirstMark + i)));
	nodes = Parser::Parse(marked);
}

std::vector<std::string> Expression::Numbered(size_t count)
{
	std::vector<std::string> names;
	for (size_t number = 1; number <= count; ++number)
		names.push_back(fmt::format("X{0}", number));
	return names;
}

void Expression::ReportIfUnreadable(JsonReader& reader) const
{
	// Tries the text with 1 for every placeholder, because empty nodes alone do not prove a
	// mistake: "X10" has none, yet reads as 10 here.
	std::string pasted = text;
	for (const std::string& placeholder : placeholders)
		pasted = Strings::Replace(pasted, placeholder, "1");
	if (!std::ranges::any_of(pasted, IsMark) && !Parser::Parse(pasted).empty())
		return;
	reader.Fail(fmt::format("the expression \"{}\" cannot be read; it may name {}", text, Strings::Join(placeholders, ", ")));
}

// The slow way, for a placeholder that touches a digit or another placeholder, as in "X10" or "0.X".
float Expression::EvaluateAsText(const std::function<double(size_t)>& valueOf) const
{
	std::string pasted = text;
	for (size_t i = 0; i < placeholders.size(); ++i)
		pasted = Strings::Replace(pasted, placeholders[i], fmt::format("{}", valueOf(i)));

	const Expression numbers(std::move(pasted), {});
	// Evaluating only when there are nodes keeps this from calling itself again.
	return numbers.nodes.empty() ? 0 : numbers.Evaluate(0);
}

int SaturateToInt(float value)
{
	using Limits = std::numeric_limits<int>;
	// Clamped as a double, since a float cannot hold 2147483647 exactly: 3e9 becomes that limit.
	// Not-a-number is sorted out first, because it would pass through the clamp and has no defined
	// conversion to int.
	return std::isnan(value) ? 0 : static_cast<int>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

int RoundToInt(float value)
{
	// Under the default rounding mode 2.5 gives 2 and 3.5 gives 4.
	return SaturateToInt(std::nearbyint(value));
}
