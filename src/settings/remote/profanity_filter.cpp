/*
 * Decides whether a text holds a blocked word, by regular expressions that ignore case. Init
 * starts one load and shares its task: the server's list is tried first, and the packaged one
 * takes over when that fails. Blocks then tests the text and its undisguised readings through
 * Finds, which lets a match pass only if the word it begins in is whitelisted.
 */
#include "settings/remote/profanity_filter.h"

#include "common/text/disguise.h"
#include "data/all_data.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "engine/system/workers.h"
#include "settings/application.h"
#include "vessa/client/caching/data_loaders.h"

namespace {

using FilterPtr = std::shared_ptr<const ProfanityFilter>;

constexpr TimeSpan kDownloadTimeout = 10s;

std::optional<Task<FilterPtr>> instance;
FilterPtr packaged;
const GlobalState reset([] {
	instance.reset();
	packaged.reset();
});

std::vector<Regex> CreateRegexList(const Vessa::JsonValue& patterns)
{
	// With these a match would begin in the first word, wherever the blocked one is.
	constexpr std::string_view kAnything = ".*";

	std::vector<Regex> list;
	for (const std::string& written : patterns.As<Vessa::Texts>()) {
		std::string_view pattern = written;
		// ".*bad.*" becomes "bad", which is found at 3 in "my bad name" and not at 0.
		if (pattern.starts_with(kAnything))
			pattern.remove_prefix(kAnything.size());
		if (pattern.ends_with(kAnything))
			pattern.remove_suffix(kAnything.size());
		list.emplace_back(pattern, Regex::Case::Ignore);
	}
	return list;
}

// Empty for an index on a blank.
std::string_view WordAtIndex(size_t index, std::string_view text)
{
	if (index >= text.size() || text[index] == ' ')
		return {};
	// Cuts behind the word first, then before it: index 4 in "my bad name" leaves "my bad", then
	// "bad". For the first word rfind gives npos, and npos + 1 is 0, so the text is kept from its
	// start.
	text = text.substr(0, text.find(' ', index));
	return text.substr(text.rfind(' ') + 1);
}

Task<FilterPtr> LoadOnlineFile()
{
	const Vessa::Environments environment = QMApplication::Current().ENVIRONMENT;
	const auto loader = std::make_shared<Vessa::Client::LocalStorageBackedHttpDataLoader>(
		Vessa::GetUriForCdn(environment, "/appdocs/4/appdocs/qm-profanity-list-regex.json"), UserFolders::Temporary());
	loader->SetUp(Vessa::ContentEncoding::TEXT, Vessa::ContentEncoding::TEXT, kDownloadTimeout);
	loader->checkBeforeKeeping = Vessa::Client::RequireJson;
	const auto download = co_await loader->Get("Profanity-" + ToString(environment));

	// Compiling a hundred patterns would hold up several frames.
	co_return co_await Workers().Run([list = download.data]() -> FilterPtr { return std::make_shared<ProfanityFilter>(list); });
}

Task<FilterPtr> Load()
{
	try {
		// Awaited inside the try, or a failure would pass by the handler below.
		co_return co_await LoadOnlineFile();
	} catch (const std::exception&) {
		// If this throws too, the load has failed, and the next Init starts another.
		co_return ProfanityFilter::Packaged();
	}
}

} // namespace

Task<FilterPtr> ProfanityFilter::Init()
{
	// Falling back to the packaged list counts as success, so the server is not asked again until
	// the reset.
	if (!instance || instance->Failure())
		instance = Load();
	return *instance;
}

Task<bool> ProfanityFilter::Contains(std::string text)
{
	co_return (co_await Init())->Blocks(text);
}

FilterPtr ProfanityFilter::Packaged()
{
	const AllData* data = AllData::Instance();
	const std::string path = data ? ContentPath(data->profanityFilter.AssetGUID) : "";
	// Made once and then shared. A document that cannot be parsed throws before the assignment, so
	// the next call reads it again.
	if (!packaged)
		packaged = Files::FileExists(path) ? std::make_shared<ProfanityFilter>(ReadWholeFile(path))
										   : std::make_shared<ProfanityFilter>();
	return packaged;
}

ProfanityFilter::ProfanityFilter(std::string_view document)
{
	const auto lists = Vessa::JsonValue::Parse(document);
	blackList = CreateRegexList(lists.Require("blacklist"));
	whiteList = CreateRegexList(lists.Require("whitelist"));
}

bool ProfanityFilter::Blocks(std::string_view text) const
{
	return Finds(text) || std::ranges::any_of(UndisguisedReadings(text), [this](auto& reading) { return Finds(reading); });
}

bool ProfanityFilter::Finds(std::string_view text) const
{
	if (text.empty())
		return false;
	for (const Regex& blocked : blackList) {
		for (const RegexMatch& match : blocked.Matches(text)) {
			// One allowed word does not excuse the rest. With "bad" blocked and "badge" allowed,
			// "badge bad" passes at 0 but is blocked at 6. A match that begins on a blank has no
			// word and blocks at once.
			if (!IsWhitelisted(WordAtIndex(match.position, text)))
				return true;
		}
	}
	return false;
}

bool ProfanityFilter::IsWhitelisted(std::string_view word) const
{
	return !word.empty() && std::ranges::any_of(whiteList, [word](const Regex& allowed) {
		const auto match = allowed.Match(word);
		// The match must cover the whole word: "badge" does not allow "badges".
		return match && match->Value() == word;
	});
}
