#pragma once

#include "common/basics/messaging.h"
#include "settings/document/sku.h"
#include "settings/retry.h"

// Holds the game's settings document, which outlasts a restart and a log-out.
namespace SkuSettings {

// Another document was installed.
struct OnSkuSettingsChanged : Message<const Sku&> {};

// Null until the first is installed. Keep this pointer to read one document across a wait.
std::shared_ptr<const Sku> Instance();
void SetInstance(std::shared_ptr<const Sku> sku);

// The installed document, or one of defaults while there is none. A refresh ends it: do not keep it across a wait.
const Sku& Current();

int MaxErrorLines();

// Ends when a document is installed, however many attempts that takes; or with TaskCancelled.
Task<> Initialise(LoadErrorCallback onLoadError, CancellationToken cancelled = {});

// True when it installed a new document; false when nothing changed or the service is out of reach. Fails when the new one cannot
// be read. Whoever calls during a refresh shares its outcome.
Task<bool> Refresh();

// Null for "null". Throws SkuDeserialisationError.
std::shared_ptr<const Sku> ParseAndValidate(std::string_view json);

struct Download {
	bool returnNullIfUnchanged = false;

	// Gives nothing once it has passed.
	std::optional<TimeSpan> timeoutOverride;
};

Task<Vessa::MaybeText> DownloadOrLoadFromFile(Download download);

// The builds whose settings may be meant for us, the best first: the player's short code, "public-beta", the version.
Vessa::Texts GetSkuBranchNames();

// The game says here how the signed-in player's short code is found; it is empty while there is none.
void SetShortCodeSource(std::function<std::string()> source);

// The installed document's events at the online time. The functions below ask this.
EventCalendar Events();

inline bool IsServerUnderMaintenance()
{
	return Events().IsServerUnderMaintenance();
}

// clang-format off
template <class T> bool IsDisabledByServerMaintenance() { return Events().IsDisabledByServerMaintenance<T>(); }
template <class T> bool HasActive() { return Events().HasActive<T>(); }
template <class T> auto GetEvent(std::string_view eventID) { return Events().GetEvent<T>(eventID); }
template <class T> auto GetActiveEvent() { return Events().GetActiveEvent<T>(); }
template <class T> auto GetActiveEvents() { return Events().GetActiveEvents<T>(); }
template <class T> auto GetEndedEvents(TimeSpan cooldown = {}) { return Events().GetEndedEvents<T>(cooldown); }
template <class T> auto GetLatestEndedEvent(TimeSpan cooldown = {}) { return Events().GetLatestEndedEvent<T>(cooldown); }
template <class T> auto GetLatestActiveOrEndedEvent(TimeSpan cooldown = {})
	{ return Events().GetLatestActiveOrEndedEvent<T>(cooldown); }
template <class T> auto GetNextEvent() { return Events().GetNextEvent<T>(); }
template <class T> auto GetUpcomingEvents() { return Events().GetUpcomingEvents<T>(); }
// clang-format on

} // namespace SkuSettings
