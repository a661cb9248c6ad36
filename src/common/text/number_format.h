#pragma once

// The numeric half of FormatValue, which describes the formats.

#include "common/text/culture.h"

#include <cstdint>

std::string FormatNumber(int64_t number, std::string_view format, const CultureInfo& culture);
std::string FormatNumber(float number, std::string_view format, const CultureInfo& culture);
std::string FormatNumber(double number, std::string_view format, const CultureInfo& culture);
