#pragma once

#include <span>
#include <string>
#include <vector>

class JsonReader;

// Arithmetic that the content gives as text, such as "(X1 + 2) * -0.5": the four operators, signs, parentheses, decimal
// numbers and placeholders. A text that cannot be read has the value 0.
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
	float Evaluate(std::span<const double> values) const;
	float Evaluate(double value) const { return Evaluate(std::span(&value, 1)); }

private:
	class Parser;

	enum class Operation { Number, Placeholder, Negate, Add, Subtract, Multiply, Divide };

	// The operands are indices of earlier nodes; that of a placeholder is the index of its value.
	struct Node {
		Operation operation;
		size_t left = 0;
		size_t right = 0;
		double number = 0;
	};

	static double ValueOf(const std::vector<Node>& tree, size_t index, std::span<const double> values);
	float EvaluateAsText(std::span<const double> values) const;

	std::string text;
	std::vector<std::string> placeholders;

	// The root comes last. Empty when the text cannot be read before its values are pasted in.
	std::vector<Node> nodes;
};

// Cuts off the fraction. What is too large becomes the nearest integer that exists, and not-a-number 0.
int SaturateToInt(float value);

// The nearest integer, saturated; a half goes to the even neighbour.
int RoundToInt(float value);
