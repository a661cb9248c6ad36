/*
 * Makes names from one word of each of two lists, with digits behind them. GetRandomNameGenerator
 * loads the lists as JSON and lets the settings replace the limits. The constructor refuses an
 * empty list, which GetNewName relies on when it picks.
 */
#include "account_management/random_name_generator.h"

#include "common/random/random.h"
#include "common/text/unicode.h"
#include "engine/system/user_folders.h"
#include "settings/document/account_config.h"
#include "vessa/client/caching/task_cache.h"
#include "vessa/utils/texture_material.h"

#include <algorithm>

namespace AccountScreens {
namespace {

constexpr const char* kWordListPath = "/appdocs/4/appdocs/prettynames.json";
constexpr const char* kWordListKey = "prettynames.json";
constexpr float kWordListMinutes = 5;
constexpr TimeSpan kDownloadTimeout = 5s;

struct WordLists {
	std::vector<std::string> first;
	std::vector<std::string> second;

	FIELDS(Required(first), Required(second))
};

// The list must not be empty, as there would be no index to draw.
const std::string& AnyOf(const std::vector<std::string>& words)
{
	return words[GlobalRandom().Next(static_cast<int32_t>(words.size()))];
}

} // namespace

RandomNameGenerator::RandomNameGenerator(std::vector<std::string> first, std::vector<std::string> second)
	: FirstWords(std::move(first)), SecondWords(std::move(second))
{
	if (FirstWords.empty() || SecondWords.empty())
		throw std::invalid_argument(std::string("There are no words for names in ") + (FirstWords.empty() ? "first" : "second"));
}

// The config is taken by value because the coroutine still reads it after the download.
Task<RandomNameGenerator> RandomNameGenerator::GetRandomNameGenerator(
	AccountManagementConfig config, Vessa::Environments environment)
{
	using namespace Vessa;
	const std::string& elsewhere = config.RandomNameFormulaUrlOverride;
	const auto loader = std::make_shared<Client::LocalStorageBackedHttpDataLoader>(
		elsewhere.empty() ? GetUriForCdn(environment, kWordListPath) : elsewhere, UserFolders::Persistent());
	loader->SetUp(ContentEncoding::ANY, ContentEncoding::ANY, kDownloadTimeout);
	loader->checkBeforeKeeping = Client::RequireJson;

	Client::TaskCache cache;
	const std::string bytes = co_await cache.Get(kWordListKey, kWordListMinutes, loader);
	// An empty list that gets this far is refused by the constructor below.
	auto words = JsonValue::Parse(TextureMaterial::Plain(bytes)).As<WordLists>();

	RandomNameGenerator generator(std::move(words.first), std::move(words.second));
	// A negative setting keeps the default. Zero is a real limit: as the count, it leaves names
	// without digits.
	if (config.RandomNameMaxLength >= 0)
		generator.MaxNameLength = config.RandomNameMaxLength;
	if (config.RandomNameMaxNumberCount >= 0)
		generator.MaxNumberCount = config.RandomNameMaxNumberCount;
	co_return generator;
}

std::string RandomNameGenerator::GetNewName() const
{
	std::string name = AnyOf(FirstWords);
	name += AnyOf(SecondWords);
	// Words of 11 characters leave min(5, 14 - 11) = 3 digits with the default limits. Words of 16
	// give -2, so the loop adds nothing; the cast to int lets the difference go below zero.
	const int digits = std::min(MaxNumberCount, MaxNameLength - static_cast<int>(Unicode::Length(name)));
	for (int count = 0; count < digits; ++count)
		name += std::to_string(GlobalRandom().Next(1, 10));
	return name;
}

} // namespace AccountScreens
