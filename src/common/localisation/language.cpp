/*
 * Maps between language numbers, tags, system locales and cultures. SystemLanguages reads the
 * environment and passes each locale through LanguageOfLocale to GetLanguageFromBCP47, which
 * settles French, Portuguese, Spanish and Chinese by region and looks the rest up in kTags.
 * FindCultureInfo goes the other way, from a language to its tag and then to a culture with a few
 * signs changed. kTags is indexed by the enum's values, so its order must follow them.
 */
#include "common/localisation/language.h"

#include "common/basics/strings.h"
#include "common/text/culture.h"
#include "common/text/unicode.h"

#include <algorithm>
#include <cstdlib>

namespace {

// By the language's number.
constexpr std::string_view kTags[] = {"af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl", "en", "et", "fo", "fi", "fr",
	"de", "el", "he", "hu", "is", "id", "it", "ja", "ko", "lv", "lt", "no", "pl", "pt", "ro", "ru", "sh", "sk", "sl", "es", "sv",
	"th", "tr", "uk", "vi", "zh-Hans", "zh-Hant", "", "pt-BR", "fr-CA", "", "es-419"};
// Catches a table with too few or too many rows, but not rows in the wrong order.
static_assert(std::size(kTags) == int(Language::Spanish_LATAM) + 1);

constexpr int kLastSystemLanguage = int(Language::ChineseTraditional);

constexpr std::string_view kLatinAmerica[] = {
	"ar", "bo", "cl", "co", "cr", "do", "ec", "gt", "hn", "mx", "ni", "pa", "pe", "pr", "py", "sv", "uy", "ve"};

Language SwitchFrench(std::string_view country)
{
	return country == "ca" ? Language::French_Canadian : Language::French;
}

Language SwitchPortuguese(std::string_view country)
{
	return country == "br" ? Language::Portuguese_Brazil : Language::Portuguese;
}

Language SwitchSpanish(std::string_view country)
{
	return std::ranges::count(kLatinAmerica, country) ? Language::Spanish_LATAM : Language::Spanish;
}

// The variant outweighs the country: "tw" with "hans" is simplified. The script may also come in
// the country's place, as "hant", and with no hint at all the result is simplified.
Language SwitchChinese(std::string_view country, std::string_view variant)
{
	const bool traditionalCountry = country == "tw" || country == "hk" || country == "hant";
	return variant == "hant" || (variant != "hans" && traditionalCountry) ? Language::ChineseTraditional
																		  : Language::ChineseSimplified;
}

// Such as "de_AT.UTF-8".
std::string_view MessageLocale()
{
	for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
		if (const char* value = std::getenv(variable); value && *value)
			return value;
	}
	return {};
}

Language LanguageOfLocale(std::string_view locale)
{
	// "zh_TW.UTF-8" becomes "zh" and "TW". A bare "zh" has the same front and back, and "zh" as
	// the country leaves it simplified.
	const auto parts = Strings::Split(locale.substr(0, locale.find_first_of(".@")), '_');

	// Locales name the two written forms of Norwegian, never the language as a whole.
	if (parts.front() == "nb" || parts.front() == "nn")
		return Language::Norwegian;

	// Only for Chinese does the country make another language.
	return LanguageEnumUtils::GetLanguageFromBCP47(parts.front(), parts.front() == "zh" ? parts.back() : "");
}

} // namespace

namespace LanguageEnumUtils {

std::string_view IETFTag(Language language)
{
	// A negative number becomes a huge size_t, so one check covers both ends.
	return size_t(language) < std::size(kTags) ? kTags[size_t(language)] : std::string_view();
}

Language GetLanguageFromBCP47(std::string_view language, std::string_view country, std::string_view variant)
{
	const std::string code = Unicode::ToLower(language), region = Unicode::ToLower(country);
	if (code == "fr")
		return SwitchFrench(region);
	if (code == "pt")
		return SwitchPortuguese(region);
	if (code == "es")
		return SwitchSpanish(region);
	if (code == "zh")
		return SwitchChinese(region, Unicode::ToLower(variant));

	// Regional forms past the last system language are not searched, so a whole "pt-BR" given as
	// the language is Unknown, while "zh-Hant" is found.
	for (int number = 0; number <= kLastSystemLanguage; ++number) {
		if (Unicode::ToLower(kTags[number]) == code)
			return Language(number);
	}
	return Language::Unknown;
}

Language Convert(int systemLanguage)
{
	if (systemLanguage < 0 || systemLanguage > kLastSystemLanguage)
		return Language::Unknown;
	return Language(systemLanguage) == Language::Chinese ? Language::ChineseSimplified : Language(systemLanguage);
}

// The wishes in LANGUAGE come first, in their own order, and the locale last, so the list has at
// least one entry. Entries may repeat or be Unknown, as for an empty LANGUAGE.
std::vector<Language> SystemLanguages()
{
	const std::string_view locale = MessageLocale();
	std::vector<Language> languages;
	const char* wishes = std::getenv("LANGUAGE");
	if (wishes && locale != "C" && locale != "POSIX") {
		for (const auto& wish : Strings::Split(wishes, ':'))
			languages.push_back(LanguageOfLocale(wish));
	}
	languages.push_back(LanguageOfLocale(locale));
	return languages;
}

Language OtherForm(Language language)
{
	switch (language) {
	case Language::Spanish:
		return Language::Spanish_LATAM;
	case Language::Portuguese:
		return Language::Portuguese_Brazil;
	default:
		return Language::Unknown;
	}
}

} // namespace LanguageEnumUtils

CultureInfo LocalizationUtils::FindCultureInfo(Language language)
{
	const std::string_view tag = LanguageEnumUtils::IETFTag(language);

	// The English texts are British.
	const auto found = tag.empty() ? std::nullopt : CultureInfo::Find(tag == "en" ? "en-GB" : tag);
	if (!found)
		return CultureInfo::Invariant();

	// Whole tags are compared below, so "es-419" and "fr-CA" keep the signs that Find gave.
	// English still counts as "en" here, though it was looked up as "en-GB".
	CultureInfo culture = *found;
	if (tag == "en" || tag == "ko")
		culture.percentPattern = "n%";
	else if (tag == "es")
		culture.groupSeparator = "\u00A0";
	else if (tag == "fr" || tag == "no")
		culture.percentSymbol = "%";
	return culture;
}
