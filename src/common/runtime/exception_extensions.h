#pragma once

#include "common/basics/exceptions.h"
#include "engine/core/ordered_map.h"

#include <cstdint>

// What is removed from the lines after an exception's first.
enum class ExceptionCleanOptions : int32_t {
	None = 0,
	LeadingAt = 1,
	SquareBrackets = 2,
	FullFilePath = 4,
	EmptyLines = 8,
	All = -1
};

constexpr ExceptionCleanOptions operator|(ExceptionCleanOptions a, ExceptionCleanOptions b)
{
	return static_cast<ExceptionCleanOptions>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}

constexpr bool ContainsFlag(ExceptionCleanOptions keys, ExceptionCleanOptions flag)
{
	return (static_cast<int32_t>(keys) & static_cast<int32_t>(flag)) != 0;
}

// A short text for an error popup: the first line of the exception's full text, then the others, cleaned, behind dashes.
// Each replacement works on the result of the one before.
std::string GetExceptionDetails(std::exception_ptr exception, int maxLineCount,
	const OrderedMap<std::string, std::string>& replacements, ExceptionCleanOptions exceptionCleanOptions);
