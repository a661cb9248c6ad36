#pragma once

#include "common/localisation/language.h"
#include "common/records/text_source.h"
#include "common/text/format.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"

class LanguageFonts;

// Where a language's files lie.
struct LanguageResource {
	// The address of a folder of tables, or of a single table.
	std::string locsLocation;
	std::string fontsLocation;

	FIELDS(locsLocation, fontsLocation)
};

using LanguageDict = OrderedMap<Language, LanguageResource>;

struct LocalizationSettings {
	// texts/languages.json of the content. Throws when that has mistakes.
	static LocalizationSettings Shipped();

	// Whether Format writes numbers and dates as the language does.
	bool AutoFormatNumbers = true;
	LanguageDict supportedLanguages;

	FIELDS(AutoFormatNumbers, supportedLanguages)
};

// Rewrites entries: a dynamic one at every look-up, any other once, when its table is loaded.
class ITextReplacer {
public:
	virtual ~ITextReplacer() = default;

	virtual void LoadedTableForLanguage(Language language, const TextTable& table) = 0;
	virtual bool IsDynamicEntry(Language language, std::string_view key) const = 0;
	virtual std::optional<std::string> TryGetReplacedText(
		Language language, std::string_view key, std::string_view text) const = 0;
};

// Knows the player's language, and gives texts, numbers and dates in it. What the language lacks comes from English.
class LocalizationManager : public ILocProvider {
public:
	static constexpr std::string_view kLogTag = "<color=#99FFA7>[LocManager]</color>";
	static constexpr const char* kPrefKey = "Language";

	// Until a language is loaded, every text is its own key.
	static LocalizationManager& Instance();

	// Starts afresh, and becomes the source of the records' texts.
	void Initialise(bool debug = false, LocalizationSettings newSettings = LocalizationSettings::Shipped());
	void Reset();

	// Takes the language if it is supported, else CachedLanguageOrDefault.
	Task<> LoadAsync(Language language = Language::Unknown);

	// Remembers the language, loads it, raises OnLanguageChanged and then renews every QM_TextUI. Of calls that overlap,
	// the last one counts.
	Task<> UpdateLanguageAsync(Language language);

	Language ActiveLanguage() const { return activeLanguage; }
	bool IsSupported(Language language) const { return settings.supportedLanguages.contains(language); }
	std::vector<Language> SupportedLanguages() const;

	// Null for a language that is not supported.
	const LanguageResource* TryGetLanguageResource(Language language) const { return settings.supportedLanguages.Find(language); }

	// The first that is supported of: the remembered language, the device's, English.
	Language CachedLanguageOrDefault() const;

	bool ContainsKey(std::string_view key) const override;
	bool ContainsKeyEnglish(std::string_view key) const { return defaultTable.contains(key); }
	std::vector<std::string> GetKeysWithPrefix(std::string_view prefix) const;

	std::string GetText(std::string_view key) const override;
	std::string GetTextEnglish(std::string_view key) const;
	std::optional<std::string> TryGetText(std::string_view key) const;
	std::optional<std::string> TryGetTextEnglish(std::string_view key) const { return TryGetText(Language::English, key); }
	std::optional<std::string> TryGetTextActiveLanguage(std::string_view key) const { return TryGetText(activeLanguage, key); }

	// Only two tables are loaded: any language but English reads that of the active one.
	std::optional<std::string> TryGetText(Language language, std::string_view key) const;

	// The key's text with the arguments in place of {0}, {1} and so on. A text that is no valid format stays as it is.
	std::string Format(std::string_view key, std::vector<FormatArgument> arguments) const;
	std::string FormatEnglish(std::string_view key, std::vector<FormatArgument> arguments) const;
	std::string FormatWithNumber(std::string_view key, int number) const override { return Format(key, number); }

	template <class... Args>
	std::string Format(std::string_view key, const Args&... arguments) const
	{
		return Format(key, std::vector<FormatArgument>{FormatArgument(arguments)...});
	}

	// For another culture, use FormatValue.
	std::string FormatInt(int64_t value, std::string_view format = iFmt) const { return FormatValue(value, format, cultureInfo); }
	std::string FormatFloat(float value, std::string_view format = fFmt) const { return FormatValue(value, format, cultureInfo); }
	std::string FormatDouble(double value, std::string_view format = fFmt) const
	{
		return FormatValue(value, format, cultureInfo);
	}
	std::string FormatDate(DateTime value, std::string_view format = dFmt) const
	{
		return FormatValue(value, format, cultureInfo);
	}
	std::string FormatPercent(float value, std::string_view format = pFmt) const
	{
		return FormatValue(value, format, cultureInfo);
	}

	void InstallTextReplacer(std::shared_ptr<ITextReplacer> replacer) { textReplacer = std::move(replacer); }

	// Those of the active language; null before there is one. Each switch brings a new set.
	const std::shared_ptr<LanguageFonts>& Fonts() const { return fonts; }

	// For texts that are built in code.
	Event<> OnLanguageChanged;

	// With a key that was asked for and is in no table. That is no error, since some callers pass texts through.
	mutable Event<std::string_view> OnMissingText;

private:
	static constexpr std::string_view iFmt = "N0", fFmt = "N2", dFmt = "m", pFmt = "P0";

	Task<> LoadLanguageAsync(Language language);
	Task<TextTable> LoadTableAsync(Language language);
	void Prepare(Language language, TextTable& table) const;
	std::string Fill(std::string text, std::vector<FormatArgument> arguments, const CultureInfo& culture) const;

	// Marks found texts with [brackets] and missing ones with ?question marks?.
	bool DebugLocalization = false;

	LocalizationSettings settings;
	Language activeLanguage = Language::Unknown;
	CultureInfo cultureInfo;
	TextTable textTable;
	TextTable defaultTable;
	std::shared_ptr<ITextReplacer> textReplacer;
	std::shared_ptr<LanguageFonts> fonts;

	std::optional<Task<TextTable>> defaultTableLoad;
	Task<> latestSwitch;

	// A switch that finds another number here after a wait was overtaken.
	int switchNumber = 0;
};
