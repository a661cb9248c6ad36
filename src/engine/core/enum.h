#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// The names and numbers of one enumeration, in order of declaration.
class EnumTable {
public:
	struct Member {
		std::string_view name;
		int64_t value;
	};

	// The declaration is the text between the braces. Values must be plain integers.
	EnumTable(std::string_view typeName, std::string_view declaration);

	std::optional<int64_t> ValueOf(std::string_view name) const;

	// Empty when no member has the value.
	std::string_view NameOf(int64_t value) const;

	// The member's name, or the number when no member has it.
	std::string TextOf(int64_t value) const;

	std::string_view typeName;
	std::vector<Member> members;
};

// Declares an enumeration that knows its names both ways:
//     NAMED_ENUM(Suit, uint8_t, None, Cups, Coins = 10);
// The underlying type is also its width in binary forms.
#define NAMED_ENUM(Name, Underlying, ...) NAMED_ENUM_AS(inline, Name, Underlying, __VA_ARGS__)

// The same inside a class.
#define NESTED_ENUM(Name, Underlying, ...) NAMED_ENUM_AS(friend, Name, Underlying, __VA_ARGS__)

#define NAMED_ENUM_AS(linkage, Name, Underlying, ...) \
	enum class Name : Underlying; \
	linkage const EnumTable& EnumTableOf(Name) \
	{ \
		static const EnumTable table(#Name, #__VA_ARGS__); \
		return table; \
	} \
	enum class Name : Underlying { __VA_ARGS__ }

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) { EnumTableOf(value); };

// The member's name, or the number when no member has it.
template <NamedEnum E>
std::string ToString(E value)
{
	return EnumTableOf(value).TextOf(static_cast<int64_t>(value));
}

template <NamedEnum E>
bool IsDefined(E value)
{
	return !EnumTableOf(value).NameOf(static_cast<int64_t>(value)).empty();
}

// The member with exactly this name.
template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view name)
{
	if (auto value = EnumTableOf(E{}).ValueOf(name))
		return static_cast<E>(*value);
	return std::nullopt;
}

template <NamedEnum E>
std::vector<E> EnumValues()
{
	std::vector<E> values;
	for (const auto& member : EnumTableOf(E{}).members)
		values.push_back(static_cast<E>(member.value));
	return values;
}
