/*
 * Switches the game's language and answers look-ups by key. A switch saves the choice, loads the
 * English table and the language's own, then raises the event and renews the text objects.
 * Look-ups try the active table, then English, and at last give back the key itself. Switches
 * share the tables, the font set and a running number, and each compares that number after its
 * waits for tables so that an overtaken one changes nothing more. Initialise has to come before
 * any load, since it supplies the supported languages.
 */
#include "common/localisation/localization_manager.h"

#include "common/basics/debug.h"
#include "common/basics/strings.h"
#include "common/localisation/language_fonts.h"
#include "common/localisation/localised_text.h"
#include "common/localisation/scripts.h"
#include "common/text/unicode.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"
#include "engine/scene/scene.h"
#include "engine/system/preferences.h"
#include "engine/text/font.h"

using namespace LocalizationUtils;

namespace {

// Listeners are cleared here and not in Reset, so they outlive a call to Initialise.
const GlobalState reset([] {
	LocalizationManager::Instance().Reset();
	LocalizationManager::Instance().OnLanguageChanged.Clear();
});

template <class... Args>
void LogError(std::string_view format, const Args&... args)
{
	QMDebug::LogErrorTag(LocalizationManager::kLogTag, StringFormat(format, args...));
}

Language CachedLanguage()
{
	const std::string stored = Preferences::GetString(LocalizationManager::kPrefKey);
	// A stored number is taken as the enum's value, so "10" means English. It may match no
	// language at all; CachedLanguageOrDefault drops such a value with its support check.
	if (const auto number = Strings::Parse<int32_t>(stored))
		return Language(*number);
	for (const Language language : EnumValues<Language>()) {
		if (Unicode::EqualsIgnoreCase(ToString(language), Strings::Trim(stored)))
			return language;
	}
	return Language::Unknown;
}

void SetCachedLanguage(Language language)
{
	// Saves only on a change. A language stored as a number differs from its name, so it is
	// rewritten as the name here.
	if (Preferences::GetString(LocalizationManager::kPrefKey) == ToString(language))
		return;
	Preferences::SetString(LocalizationManager::kPrefKey, ToString(language));
	Preferences::Save();
}

// A later file wins over an earlier one, and a broken one is left out whole.
TextTable MergeFiles(const std::vector<TextAssetPtr>& files, Language language)
{
	TextTable table;
	for (const TextAssetPtr& file : files) {
		// ReadTable finishes a file before its first entry is copied, so an error leaves nothing
		// half merged, and the files after it are still read.
		try {
			for (auto& [key, value] : ReadTable(file->text))
				table[key] = std::move(value);
		} catch (const std::runtime_error& error) {
			LogError("Failed to parse localization file {0} for language {1}: {2}", file->name, language, error.what());
		}
	}
	return table;
}

Task<TextTable> ReadLocation(std::string location, Language language)
{
	// The location may name a folder or one file. The single file is tried only when the folder
	// yields no file with content.
	const std::vector<TextAssetPtr> files = co_await LoadAllLocFilesFromFolderAsync(location);
	if (!files.empty())
		co_return MergeFiles(files, language);

	const TextAssetPtr single = co_await LoadAssetAsync(location);
	try {
		co_return single ? ReadTable(single->text) : TextTable();
	} catch (const std::runtime_error& error) {
		LogError("Failed to parse localization file for language {0}: {1}", language, error.what());
		co_return TextTable();
	}
}

// All at once, so that no text waits for the font of another.
Task<> UpdateAllTextObjectsForLanguageAsync()
{
	std::vector<Task<>> updates;
	// Inactive texts are included, or they would still show the former language when they are
	// switched on.
	for (QM_TextUI* text : Scenes::FindAll<QM_TextUI>(Search::IncludeInactive)) {
		text->SetupFontFeatures();
		updates.push_back(text->LocalizeTextAndFontAsync());
	}
	return WhenAll(std::move(updates));
}

} // namespace

LocalizationSettings LocalizationSettings::Shipped()
{
	constexpr const char* kFile = "texts/languages.json";
	return FromJsonText<LocalizationSettings>(ReadWholeFile(ContentPath(kFile)), JsonReader(kFile));
}

LocalizationManager& LocalizationManager::Instance()
{
	static LocalizationManager instance;
	return instance;
}

void LocalizationManager::Initialise(bool debug, LocalizationSettings newSettings)
{
	// Must come first, as it clears the two values set below. It also drops the text replacer, so
	// one has to be installed after Initialise.
	Reset();
	DebugLocalization = debug;
	settings = std::move(newSettings);
	Install();
}

void LocalizationManager::Reset()
{
	DebugLocalization = false;
	settings = {};
	activeLanguage = Language::Unknown;
	cultureInfo = CultureInfo::Invariant();
	textTable.clear();
	defaultTable.clear();
	textReplacer.reset();
	fonts.reset();
	defaultTableLoad.reset();
	latestSwitch = {};
	// Counted up and never set back to zero: a switch that still waits with number 3 finds 4 and
	// gives up. From zero, a later switch could reach 3 again and let the old one through.
	++switchNumber;
}

std::vector<Language> LocalizationManager::SupportedLanguages() const
{
	std::vector<Language> languages;
	for (const auto& [language, resource] : settings.supportedLanguages)
		languages.push_back(language);
	return languages;
}

Language LocalizationManager::CachedLanguageOrDefault() const
{
	std::vector<Language> wishes = LanguageEnumUtils::SystemLanguages();
	wishes.insert(wishes.begin(), CachedLanguage());
	// Both forms of one wish are tried before the next wish. With Spanish remembered and only
	// Spanish_LATAM supported, the latter wins over the device's languages.
	for (const Language language : wishes) {
		for (const Language form : {language, LanguageEnumUtils::OtherForm(language)}) {
			if (IsSupported(form))
				return form;
		}
	}
	return kDefaultLanguage;
}

Task<> LocalizationManager::LoadAsync(Language language)
{
	return UpdateLanguageAsync(IsSupported(language) ? language : CachedLanguageOrDefault());
}

Task<> LocalizationManager::UpdateLanguageAsync(Language language)
{
	if (!IsSupported(language)) {
		LogError("{0} is not a supported language", language);
		return {};
	}
	// A repeated request for the active language gets the task of the switch that is done or under
	// way, and loads nothing anew.
	if (language != activeLanguage)
		latestSwitch = LoadLanguageAsync(language);
	return latestSwitch;
}

Task<> LocalizationManager::LoadLanguageAsync(Language language)
{
	// If German starts as 1 and French as 2 while German waits, German wakes, sees 2 and returns
	// before it touches a table.
	const int number = ++switchNumber;
	SetCachedLanguage(language);
	activeLanguage = language;
	// The resource is not null here, because UpdateLanguageAsync has checked that the language is
	// supported. A fresh set of fonts also tells waiting texts that their font belongs to an
	// earlier switch.
	fonts = std::make_shared<LanguageFonts>(TryGetLanguageResource(language)->fontsLocation);
	// Without this, look-ups during the load would give words of the former language instead of
	// English.
	textTable.clear();

	// English is loaded once and its task kept for later switches until Reset. A replacer must
	// therefore be installed before the first switch to rewrite the fixed English entries.
	if (!defaultTableLoad)
		defaultTableLoad = LoadTableAsync(kDefaultLanguage);
	const Task<TextTable> englishLoad = *defaultTableLoad;
	// Both loads are asked for before the first wait. English itself uses the shared task, so its
	// files are not read twice.
	const Task<TextTable> ownLoad = language == kDefaultLanguage ? englishLoad : LoadTableAsync(language);

	// English serves while the language's own table is on its way.
	TextTable english = co_await englishLoad;
	if (number != switchNumber)
		co_return;
	defaultTable = std::move(english);

	TextTable own = co_await ownLoad;
	if (number != switchNumber)
		co_return;
	// Table, culture and font language are in place before the event, so listeners can already
	// read and format in the new language.
	textTable = std::move(own);
	cultureInfo = FindCultureInfo(language);
	Font::SetLanguage(std::string(LanguageEnumUtils::IETFTag(language)));
	OnLanguageChanged();
	co_await UpdateAllTextObjectsForLanguageAsync();
}

Task<TextTable> LocalizationManager::LoadTableAsync(Language language)
{
	TextTable table;
	if (const LanguageResource* resource = TryGetLanguageResource(language))
		table = co_await ReadLocation(resource->locsLocation, language);

	// An empty table covers an unsupported language, a missing file and a broken one alike. It is
	// still returned, and look-ups then fall through to English.
	if (table.empty())
		LogError("Failed to load table for language: {0}", language);
	else
		Prepare(language, table);
	co_return table;
}

void LocalizationManager::Prepare(Language language, TextTable& table) const
{
	// The replacer sees the table as it was read, before any entry is rewritten.
	if (textReplacer)
		textReplacer->LoadedTableForLanguage(language, table);
	for (auto& [key, value] : table) {
		// Dynamic entries stay as they are in the table, since TryGetText rewrites them at each
		// look-up. Where the replacer gives nothing, the value is kept.
		if (textReplacer && !textReplacer->IsDynamicEntry(language, key))
			value = textReplacer->TryGetReplacedText(language, key, value).value_or(value);
		// Comes after the replacement, so that marks in the replaced text are removed too.
		if (language == Language::Arabic)
			value = RemoveTashkeel(value);
	}
}

bool LocalizationManager::ContainsKey(std::string_view key) const
{
	return textTable.contains(key) || ContainsKeyEnglish(key);
}

std::vector<std::string> LocalizationManager::GetKeysWithPrefix(std::string_view prefix) const
{
	// One table is chosen, not a mixture: once the active language has entries, keys found only in
	// English are not listed, though ContainsKey knows them.
	const TextTable& table = textTable.empty() ? defaultTable : textTable;
	std::vector<std::string> keys;
	// The table is sorted, so matching keys stand together. For "menu." the walk gives "menu.play"
	// and "menu.quit" and ends at "news.title".
	for (auto entry = table.lower_bound(prefix); entry != table.end() && entry->first.starts_with(prefix); ++entry)
		keys.push_back(entry->first);
	return keys;
}

std::string LocalizationManager::GetText(std::string_view key) const
{
	const auto text = TryGetTextActiveLanguage(key);
	return text ? *text : GetTextEnglish(key);
}

std::string LocalizationManager::GetTextEnglish(std::string_view key) const
{
	if (const auto text = TryGetTextEnglish(key))
		return *text;
	// Reached only when both tables lack the key, or English alone for a direct call. The
	// TryGetText calls raise no event.
	OnMissingText(key);
	return DebugLocalization ? "?" + std::string(key) + "?" : std::string(key);
}

std::optional<std::string> LocalizationManager::TryGetText(std::string_view key) const
{
	const auto text = TryGetTextActiveLanguage(key);
	return text ? text : TryGetTextEnglish(key);
}

std::optional<std::string> LocalizationManager::TryGetText(Language language, std::string_view key) const
{
	// English reads defaultTable even when it is the active language.
	const TextTable& table = language == Language::English ? defaultTable : textTable;
	const auto found = table.find(key);
	if (found == table.end())
		return std::nullopt;

	std::string text = found->second;
	// Works on a copy, so each look-up starts again from the text that was loaded.
	if (textReplacer && textReplacer->IsDynamicEntry(language, key))
		text = textReplacer->TryGetReplacedText(language, key, text).value_or(text);
	return DebugLocalization ? "[" + text + "]" : text;
}

std::string LocalizationManager::Format(std::string_view key, std::vector<FormatArgument> arguments) const
{
	// The numbers follow the active language's culture even when the words had to come from
	// English.
	return Fill(GetText(key), std::move(arguments), cultureInfo);
}

std::string LocalizationManager::FormatEnglish(std::string_view key, std::vector<FormatArgument> arguments) const
{
	return Fill(GetTextEnglish(key), std::move(arguments), CultureInfo::Invariant());
}

std::string LocalizationManager::Fill(std::string text, std::vector<FormatArgument> arguments, const CultureInfo& culture) const
{
	// Numbers and dates become finished text in the given culture; any other argument passes
	// through unchanged.
	const auto asText = [&culture]<class T>(const T& value) -> FormatArgument {
		if constexpr (std::is_integral_v<T>)
			return FormatValue(value, iFmt, culture);
		else if constexpr (std::is_floating_point_v<T>)
			return FormatValue(value, fFmt, culture);
		else if constexpr (std::is_same_v<T, DateTime>)
			return FormatValue(value, dFmt, culture);
		else
			return value;
	};
	if (settings.AutoFormatNumbers) {
		for (FormatArgument& argument : arguments)
			argument = std::visit(asText, argument.value);
	}

	try {
		return FormatComposite(text, arguments);
	} catch (const FormatException&) {
		return text;
	}
}
