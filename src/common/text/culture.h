#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

// How a language writes numbers and dates. Digits are always Latin and the calendar Gregorian, as in the text tables.
// The default values are the invariant culture.
struct CultureInfo {
	static const CultureInfo& Invariant();

	// By IETF tag, such as "pt-BR". Nothing for an unknown language.
	static std::optional<CultureInfo> Find(std::string_view tag);

	std::string name;
	std::string decimalSeparator = ".";
	std::string groupSeparator = ",";
	std::string negativeSign = "-";
	std::string percentSymbol = "%";

	// "n" stands for the number and "%" for the symbol.
	std::string percentPattern = "n %";

	// Custom patterns of FormatDate.
	std::string shortDatePattern = "MM/dd/yyyy";
	std::string monthDayPattern = "MMMM dd";
	std::string shortTimePattern = "HH:mm";
	std::string longTimePattern = "HH:mm:ss";

	std::array<std::string, 12> monthNames = {
		"January", "February", "March", "April", "May", "June", "July", "August", "September", "October", "November", "December"};
	std::array<std::string, 12> shortMonthNames = {
		"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
	std::array<std::string, 2> dayHalves = {"AM", "PM"};
};
