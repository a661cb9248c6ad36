#pragma once

#include "engine/core/enum.h"

// The names are stored in the preferences and sent to services.
NAMED_ENUM(Language, int32_t, Unknown = -1, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish,
	Dutch, English, Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian,
	Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian,
	Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Portuguese_Brazil = 43,
	French_Canadian, MonkeyCipher, Spanish_LATAM);

struct CultureInfo;

namespace LanguageEnumUtils {

// Such as "pt-BR"; empty for a language that has none.
std::string_view IETFTag(Language language);

// The parts of a tag, in any letter case.
Language GetLanguageFromBCP47(std::string_view language, std::string_view country = {}, std::string_view variant = {});

// A device's number for its language, which knows no regional forms.
Language Convert(int systemLanguage);

// What the user's environment asks for, the most wanted first, without regional forms.
std::vector<Language> SystemLanguages();

// What a reader of this language understands as well, such as the Spanish of Latin America for Spanish, or Unknown.
Language OtherForm(Language language);

constexpr bool IsRTLLanguage(Language language)
{
	return language == Language::Arabic;
}

} // namespace LanguageEnumUtils

namespace LocalizationUtils {

constexpr Language kDefaultLanguage = Language::English;

// The invariant culture for a language that has none.
CultureInfo FindCultureInfo(Language language);

} // namespace LocalizationUtils
