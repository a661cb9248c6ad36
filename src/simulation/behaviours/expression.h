#pragma once

#include <concepts>
#include <functional>
#include <span>
#include <string>
#include <vector>

class JsonReader;

// Arithmetic that the content gives as text, such as "(X1 + 2) * -0.5": the four operators, signs, parentheses, decimal
// numbers and placeholders. A comparison, as in "X1 >= 3", is 1 where it holds, else 0. A text that cannot be read is 0.
//
// A placeholder stands for the decimal text of its value, wherever its name occurs and in the order in which the names
// are listed. So with X1 at 7, "X10" is 70. A record builds its expression once, when it is loaded.
class Expression {
public:
	Expression() = default;
	Expression(std::string text, std::vector<std::string> placeholders);

	// The names X1, X2 and so on.
	static std::vector<std::string> Numbered(size_t count);

	// For the record that holds it: a text that cannot be read is a mistake.
	void ReportIfUnreadable(JsonReader& reader) const;

	// Takes one value for each placeholder.
	float Evaluate(std::span<const double> values) const
	{
		return Evaluate([&](size_t placeholder) { return values[placeholder]; });
	}
	float Evaluate(double value) const
	{
		return Evaluate([&](size_t) { return value; });
	}

	// The same, for values that cost something: it asks for one by its index wherever the result depends on it.
	float Evaluate(const std::invocable<size_t> auto& valueOf) const
	{
		return nodes.empty() ? EvaluateAsText(valueOf) : static_cast<float>(ValueOf(nodes.back(), valueOf));
	}

private:
	class Parser;

	enum class Operation { Number, Placeholder, Negate, Add, Subtract, Multiply, Divide, Less, AtMost };

	// The operands are indices of earlier nodes; that of a placeholder is the index of its value.
	struct Node {
		Operation operation;
		size_t left = 0;
		size_t right = 0;
		double number = 0;
	};

	double ValueOf(const Node& node, const auto& valueOf) const
	{
		const auto operand = [&](size_t index) {
			// Most are leaves, which need no call.
			const Node& leaf = nodes[index];
			if (leaf.operation == Operation::Number)
				return leaf.number;
			return leaf.operation == Operation::Placeholder ? static_cast<double>(valueOf(leaf.left)) : ValueOf(leaf, valueOf);
		};
		switch (node.operation) {
		case Operation::Number:
			return node.number;
		case Operation::Placeholder:
			return valueOf(node.left);
		case Operation::Negate:
			return -operand(node.left);
		case Operation::Add:
			return operand(node.left) + operand(node.right);
		case Operation::Subtract:
			return operand(node.left) - operand(node.right);
		case Operation::Multiply: {
			// Nothing times whatever is nothing, so an expression can begin with what is seldom the case.
			const double left = operand(node.left);
			return left == 0 ? 0 : left * operand(node.right);
		}
		case Operation::Divide:
			return operand(node.left) / operand(node.right);
		case Operation::Less:
			return operand(node.left) < operand(node.right);
		case Operation::AtMost:
			return operand(node.left) <= operand(node.right);
		}
		return 0;
	}

	float EvaluateAsText(const std::function<double(size_t)>& valueOf) const;

	std::string text;
	std::vector<std::string> placeholders;

	// The root comes last. Empty when the text cannot be read before its values are pasted in.
	std::vector<Node> nodes;
};

// Cuts off the fraction. What is too large becomes the nearest integer that exists, and not-a-number 0.
int SaturateToInt(float value);

// The nearest integer, saturated; a half goes to the even neighbour.
int RoundToInt(float value);
