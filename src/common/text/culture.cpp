/*
 * Fills a CultureInfo from ICU's locale data. Find turns a tag into a locale, fixes its digits and
 * calendar, and has one reader take the number forms and another the date forms. One UErrorCode
 * runs through all these steps, and ICU calls do nothing once it holds a failure. Find therefore
 * checks it at the end and gives either a whole culture or none.
 */
#include "common/text/culture.h"

#include "common/basics/strings.h"
#include "common/text/icu_text.h"

#include <algorithm>
#include <memory>
#include <span>
#include <unicode/dcfmtsym.h>
#include <unicode/dtfmtsym.h>
#include <unicode/dtptngen.h>
#include <unicode/numfmt.h>

namespace {

// Without the invisible direction marks and the narrow space, for which few fonts have a glyph.
std::string Plain(const icu::UnicodeString& text)
{
	std::string plain = Strings::Replace(FromIcu(text), "\u202F", "\u00A0");
	for (const char* mark : {"\u200E", "\u200F", "\u061C"})
		plain = Strings::Replace(plain, mark, "");
	return plain;
}

// ICU accepts well-formed tags of languages it has no data for and falls back to other data, so
// the language is looked up here. The region is not compared: a known language with an unlisted
// region passes.
bool IsKnown(const icu::Locale& locale)
{
	int32_t count = 0;
	const icu::Locale* known = icu::Locale::getAvailableLocales(count);
	return std::any_of(known, known + count,
		[&](const icu::Locale& other) { return std::string_view(other.getLanguage()) == locale.getLanguage(); });
}

void ReadNumberForms(const icu::Locale& locale, CultureInfo& culture, UErrorCode& status)
{
	using Symbols = icu::DecimalFormatSymbols;
	const Symbols symbols(locale, status);
	const std::unique_ptr<icu::NumberFormat> percent(icu::NumberFormat::createPercentInstance(locale, status));
	if (U_FAILURE(status))
		return;

	culture.decimalSeparator = Plain(symbols.getSymbol(Symbols::kDecimalSeparatorSymbol));
	culture.groupSeparator = Plain(symbols.getSymbol(Symbols::kGroupingSeparatorSymbol));
	culture.percentSymbol = Plain(symbols.getSymbol(Symbols::kPercentSymbol));

	// The pattern is read off a formatted zero: "0%" becomes "n%". This needs the Latin digits
	// that Find sets beforehand, or there would be no "0" to replace.
	icu::UnicodeString sample;
	culture.percentPattern =
		Strings::Replace(Strings::Replace(Plain(percent->format(0.0, sample)), "0", "n"), culture.percentSymbol, "%");
}

void CopyNames(const icu::UnicodeString* names, std::span<std::string> into)
{
	// Reads as many names as the target holds, so ICU's array must be at least that long. For the
	// months this relies on the Gregorian calendar.
	std::transform(names, names + into.size(), into.begin(), Plain);
}

void ReadDateForms(const icu::Locale& locale, CultureInfo& culture, UErrorCode& status)
{
	const icu::DateFormatSymbols symbols(locale, status);
	const std::unique_ptr<icu::DateTimePatternGenerator> patterns(icu::DateTimePatternGenerator::createInstance(locale, status));
	if (U_FAILURE(status))
		return;

	int32_t count = 0;
	CopyNames(symbols.getMonths(count), culture.monthNames);
	CopyNames(symbols.getShortMonths(count), culture.shortMonthNames);
	CopyNames(symbols.getAmPmStrings(count), culture.dayHalves);

	// ICU's patterns are ours, but for the letters of the half of the day and the full year.
	const auto pattern = [&](const char* fields) { return Plain(patterns->getBestPattern(fields, status)); };
	// "j" asks for the hour as the locale prefers it. Where that gives "h:mm a", the result is
	// "h:mm tt".
	const auto timePattern = [&](const char* fields) {
		return Strings::Replace(Strings::Replace(pattern(fields), "a", "tt"), "B", "tt");
	};
	culture.shortDatePattern = Strings::Replace(pattern("yMd"), "y", "yyyy");
	culture.monthDayPattern = pattern("MMMMd");
	culture.shortTimePattern = timePattern("jm");
	culture.longTimePattern = timePattern("jms");
}

} // namespace

const CultureInfo& CultureInfo::Invariant()
{
	static const CultureInfo invariant;
	return invariant;
}

std::optional<CultureInfo> CultureInfo::Find(std::string_view tag)
{
	UErrorCode status = U_ZERO_ERROR;
	icu::Locale locale = icu::Locale::forLanguageTag(tag, status);
	if (U_FAILURE(status) || !IsKnown(locale))
		return std::nullopt;
	locale.setKeywordValue("numbers", "latn", status);
	locale.setKeywordValue("calendar", "gregorian", status);

	CultureInfo culture;
	culture.name = tag;
	// What the readers do not set, such as negativeSign, keeps its invariant default.
	ReadNumberForms(locale, culture, status);
	ReadDateForms(locale, culture, status);
	return U_SUCCESS(status) ? std::optional(culture) : std::nullopt;
}
