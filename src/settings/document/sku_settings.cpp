/*
 * Keeps the one installed settings document and replaces it as a whole. Initialise retries the
 * first download until a document is in place, and Refresh later looks for a newer one; both
 * download, parse and then call SetInstance, which tells the listeners. Documents are shared and
 * const, so a reader that holds the pointer keeps its version while others move on. Until the
 * first arrives, Current serves a default one.
 */
#include "settings/document/sku_settings.h"

#include "common/basics/task_extensions.h"
#include "engine/core/global_state.h"
#include "settings/application.h"
#include "vessa/client/caching/sku_settings_helper.h"

namespace SkuSettings {
namespace {

struct State {
	std::shared_ptr<const Sku> instance;
	std::unique_ptr<const Sku> defaults;

	// Remembers what it last gave, and so can tell that nothing changed.
	std::shared_ptr<Vessa::Client::SkuSettingsHelper> skuHelper;
	std::function<std::string()> shortCodeSource;
	Task<bool> refresh;
};

State state;
// Assigning a fresh State also clears fields added to it later.
const GlobalState reset([] { state = {}; });

Task<> LoadFirstDocument()
{
	const Vessa::MaybeText text = co_await DownloadOrLoadFromFile({});
	auto sku = ParseAndValidate(text.value_or(""));
	// The throw makes a null document a failed attempt, so that RetryUntilLoaded does not take it
	// for success.
	if (!sku)
		throw SkuDeserialisationError("The document is null");
	SetInstance(std::move(sku));
}

Task<bool> LoadNewerDocument()
{
	Vessa::MaybeText text;
	// Only the download is guarded. A parse error below escapes to whoever awaits the refresh,
	// while a time-out arrives as a missing text and gives false.
	try {
		text = co_await DownloadOrLoadFromFile({.returnNullIfUnchanged = true});
	} catch (const Vessa::InternetException&) {
		co_return false;
	}

	auto sku = text && !text->empty() ? ParseAndValidate(*text) : nullptr;
	if (!sku)
		co_return false;
	SetInstance(std::move(sku));
	co_return true;
}

} // namespace

std::shared_ptr<const Sku> Instance()
{
	return state.instance;
}

void SetInstance(std::shared_ptr<const Sku> sku)
{
	// Compares pointers, not contents: an equal document in another object is still announced. The
	// exchange comes before the message, so a listener that calls Current sees the new one.
	// Installing null sends nothing.
	if (sku == state.instance)
		return;

	// The listeners may still look at the document that goes.
	const auto previous = std::exchange(state.instance, sku);
	if (sku)
		Messaging<OnSkuSettingsChanged>::Send(*sku);
}

const Sku& Current()
{
	if (state.instance)
		return *state.instance;
	if (!state.defaults)
		state.defaults = std::make_unique<Sku>();
	return *state.defaults;
}

int MaxErrorLines()
{
	return Current().settings.maxErrorLines;
}

// With a document already installed, this ends without calling onLoadError. After a successful
// load the callback gets one call with an empty argument.
Task<> Initialise(LoadErrorCallback onLoadError, CancellationToken cancelled)
{
	if (state.instance)
		co_return;
	co_await RetryUntilLoaded(LoadFirstDocument, "Can't retrieve SKU Settings! ", onLoadError, cancelled);
	if (onLoadError)
		onLoadError({});
}

Task<bool> Refresh()
{
	// A new load starts only when the last is done; until then callers get the same task.
	if (state.refresh.IsDone())
		state.refresh = LoadNewerDocument();
	return state.refresh;
}

std::shared_ptr<const Sku> ParseAndValidate(std::string_view json)
{
	auto sku = Sku::Parse(json);
	return sku ? std::make_shared<Sku>(std::move(*sku)) : nullptr;
}

Task<Vessa::MaybeText> DownloadOrLoadFromFile(Download download)
{
	// The helper is made once and kept, because returnNullIfUnchanged depends on what it gave
	// before.
	if (!state.skuHelper)
		state.skuHelper = QMApplication::CreateSkuSettingsHelper();

	// Converts to fractional minutes, so 90 seconds become 1.5.
	const std::chrono::duration<float, std::ratio<60>> cacheLife = Current().settings.skuCacheLife;
	const auto retrieval = state.skuHelper->RetrieveByBuild(
		GetSkuBranchNames(), {.minutesToCache = cacheLife.count(), .returnNullIfUnchanged = download.returnNullIfUnchanged});
	try {
		co_return co_await TaskExtensions::WithTimeout(retrieval, download.timeoutOverride);
	} catch (const TimeoutException&) {
		co_return std::nullopt;
	}
}

Vessa::Texts GetSkuBranchNames()
{
	Vessa::Texts names;
	// The source is asked on each call, so a change of player shows in the next download.
	if (const std::string shortCode = state.shortCodeSource ? state.shortCodeSource() : ""; !shortCode.empty())
		names.push_back(shortCode);
	if (QMApplication::Current().IsPublicBeta)
		names.push_back("public-beta");
	names.push_back(QMApplication::VersionText());
	return names;
}

void SetShortCodeSource(std::function<std::string()> source)
{
	state.shortCodeSource = std::move(source);
}

EventCalendar Events()
{
	return Current().EventsAt(ZuvTimeUtil::OnlineTime());
}

} // namespace SkuSettings
