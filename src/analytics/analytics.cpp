/*
 * Keeps the registered analytics services in one process-wide state and hands calls on to them.
 * Services come in from a settings file or through AddService, and Initialise then fixes the store
 * that decides which of them take part. ServicesOfStore picks the receivers for set-up, account
 * data and flushing; ActiveServices narrows that to initialised services that pass a filter, and
 * serves events, frames and application notices. Reset clears what the setters gave a service, so
 * they have to follow Initialise.
 */
#include "analytics/analytics.h"

#include "common/basics/enum_text.h"
#include "common/basics/exceptions.h"
#include "common/runtime/component_singleton.h"
#include "engine/core/frame_loop.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"

#include <map>

namespace QMAnalytics {
namespace {

// A service and the stores in which it runs.
struct AnalyticsServiceDescriptor {
	void AfterRead(JsonReader& reader)
	{
		try {
			StoreMask = EnumAsCommaDelimitedString::ToLongMask<Common::Store>(stores);
		} catch (const std::invalid_argument& mistake) {
			reader.Fail(mistake.what());
		}
	}

	std::shared_ptr<AnalyticsService> service;
	std::string stores;
	// One bit for each store, where zero matches every store. It is not among the FIELDS because
	// it is derived: AfterRead makes it from the text, AddService from its list.
	int64_t StoreMask = 0;

	FIELDS(Required(service), stores)
};

struct SettingsFile {
	std::vector<AnalyticsServiceDescriptor> analyticsServices;

	FIELDS(analyticsServices)
};

SettingsFile ReadSettings(const std::string& path)
{
	try {
		return FromJsonText<SettingsFile>(ReadWholeFile(path), JsonReader(path));
	} catch (const JsonError& error) {
		// The parser quotes the text at which it stopped, and that may be a salt.
		const std::string message = error.what();
		// Without the marker, find gives npos and substr keeps the whole message.
		throw JsonError(message.substr(0, message.find("; last read")));
	}
}

struct State {
	std::vector<AnalyticsServiceDescriptor> descriptors;
	std::map<AnalyticsEventGroup, AnalyticsGroupSettings> groupSettings;
	SendHookDelegate sendHook;
	std::string userId;
	int64_t storeMask = 0;
	bool initialised = false;
};

// Never destroyed: at exit the message bus, which services leave when they end, may be gone already.
State& state = *new State;
// One assignment releases the services and clears the settings, hook and user id together. The
// State object itself stays, so the reference above remains valid.
const GlobalState reset([] { state = {}; });

int64_t MaskOf(Common::Store store)
{
	// A store with the value 3 gives 8. The & 63 keeps the shift within the 64 bits. These bits
	// must agree with those that ToLongMask gives, since ServicesOfStore compares the two.
	return int64_t{1} << (static_cast<int>(store) & 63);
}

std::vector<AnalyticsService*> ServicesOfStore()
{
	std::vector<AnalyticsService*> services;
	for (const auto& descriptor : state.descriptors) {
		// A service for stores 1 and 3 has the mask 10. On store 3 the state holds 8, and 10 & 8
		// lets it in; on store 2 it holds 4, and 10 & 4 is zero. Before Initialise the state's
		// mask is zero, so only services without a mask of their own pass.
		if (descriptor.StoreMask == 0 || (descriptor.StoreMask & state.storeMask) != 0)
			services.push_back(descriptor.service.get());
	}
	return services;
}

std::vector<AnalyticsService*> ActiveServices(AnalyticsServiceFilter filter = AnalyticsServiceFilter::All)
{
	std::vector<AnalyticsService*> services = ServicesOfStore();
	// A service that was added after Initialise has not had its Init, and is left out here until
	// it has.
	std::erase_if(services, [&](auto* service) { return !service->Initialised() || !service->PassFilter(filter); });
	return services;
}

void Register(AnalyticsServiceDescriptor descriptor)
{
	if (!descriptor.service)
		throw std::invalid_argument("analyticsService can't be null");

	const AnalyticsService& added = *descriptor.service;
	// Looks through all services, including those of other stores. Only the exact class counts as
	// a duplicate: a class derived from a registered one is accepted.
	for (const AnalyticsService* service : Services()) {
		if (typeid(*service) == typeid(added))
			throw std::logic_error("Service of type " + SimpleTypeName(typeid(added)) + " is already registered!");
	}
	state.descriptors.push_back(std::move(descriptor));
}

// Brings the frames and the application's notices to the services, for the rest of the process.
class AnalyticsDriver : public ComponentSingleton<AnalyticsDriver> {
	void OnCreate() override
	{
		ComponentSingleton::OnCreate();
		Process();
	}

	Task<> Process()
	{
		while (Exists()) {
			co_await EndOfFrame();
			// The list is made anew each frame, so services that Init has reset drop out without
			// the loop being told.
			for (AnalyticsService* service : ActiveServices())
				FrameLoop::Guarded([&] { service->Process(Clock::UnscaledDeltaTime()); });
		}
	}

	void OnApplicationFocus(bool focused) override
	{
		for (AnalyticsService* service : ActiveServices())
			service->AppFocusChanged(focused);
	}

	void OnApplicationQuit() override
	{
		ComponentSingleton::OnApplicationQuit();
		for (AnalyticsService* service : ActiveServices())
			service->AppWillQuit();
	}

	void OnLowMemory() override
	{
		for (AnalyticsService* service : ActiveServices())
			service->DidReceiveMemoryWarning();
	}
};

} // namespace

void LoadServices()
{
	LoadServices(ContentPath("settings/analytics.json"));
}

void LoadServices(const std::string& path)
{
	// The file is read to its end before the first registration, so malformed JSON adds nothing.
	for (const auto& descriptor : ReadSettings(path).analyticsServices)
		Register(descriptor);
}

void AddService(std::shared_ptr<AnalyticsService> analyticsService, const std::vector<Common::Store>& stores)
{
	AnalyticsServiceDescriptor descriptor{std::move(analyticsService)};
	// An empty list leaves the mask at zero, which means every store.
	for (const Common::Store store : stores)
		descriptor.StoreMask |= MaskOf(store);
	Register(std::move(descriptor));
}

// The pointers are borrowed: the descriptors in the state keep the services alive.
std::vector<AnalyticsService*> Services()
{
	std::vector<AnalyticsService*> services;
	for (const auto& descriptor : state.descriptors)
		services.push_back(descriptor.service.get());
	return services;
}

void Initialise(Common::Store store, std::shared_ptr<IFileIO> fileIO, std::string userId, const std::string& buildId)
{
	// Later calls are ignored with all their arguments, the user id too.
	if (std::exchange(state.initialised, true))
		return;

	state.storeMask = MaskOf(store);
	state.userId = std::move(userId);
	// The store mask must be set by now, as ServicesOfStore reads it. Reset comes before Init
	// because it would otherwise clear the initialised flag again.
	for (AnalyticsService* service : ServicesOfStore()) {
		service->Reset();
		service->Init(fileIO, buildId);
	}
	AnalyticsDriver::Instance();
}

bool Initialised()
{
	return state.initialised;
}

// Registrations, store, user id, group settings and hook are kept. The reset services are no
// longer active, so events pass them by until the next Initialise.
void Init()
{
	state.initialised = false;
	for (AnalyticsService* service : ServicesOfStore())
		service->Reset();
}

void SetEventsEnabled(bool enabled)
{
	for (AnalyticsService* service : ActiveServices())
		service->SetEnabled(enabled);
}

void SetUserId(std::string userId)
{
	// Services are not told: Send hands the id over with each event, so a change counts from the
	// next one.
	state.userId = std::move(userId);
}

const std::string& UserId()
{
	return state.userId;
}

void SetDoNotTrack(int age)
{
	// The number is stored unchanged, so callers pass the flag itself and not a count of years.
	for (AnalyticsService* service : ServicesOfStore())
		service->DoNotTrack = age;
}

void SetUserVessaAuth(int appId, int skuId, const std::string& sessionId)
{
	for (AnalyticsService* service : ServicesOfStore())
		service->SetUserVessaAuth(appId, skuId, sessionId);
}

void ResetUserVessaAuth()
{
	for (AnalyticsService* service : ServicesOfStore())
		service->ResetUserVessaAuth();
}

void SetGroupSettings(AnalyticsEventGroup group, AnalyticsGroupSettings settings)
{
	state.groupSettings[group] = settings;
}

AnalyticsGroupSettings GetGroupSettings(AnalyticsEventGroup group)
{
	// Uses find, since operator[] would add an entry for each group asked about. A group without
	// settings is enabled and persisted.
	const auto found = state.groupSettings.find(group);
	return found == state.groupSettings.end() ? AnalyticsGroupSettings() : found->second;
}

void SetSendHook(SendHookDelegate hook)
{
	state.sendHook = std::move(hook);
}

void Send(AnalyticsData data, AnalyticsEventGroup eventGroup, AnalyticsServiceFilter eventFilter)
{
	// The hook runs even when no service is active, and before services add to this copy of the
	// record.
	if (state.sendHook)
		state.sendHook(data);
	for (AnalyticsService* service : ActiveServices(eventFilter))
		service->SendDataEventWithID(GetGroupSettings(eventGroup), UserId(), data);
}

void SendAttributionEvent(AnalyticsData data, AnalyticsServiceFilter eventFilter)
{
	if (state.sendHook)
		state.sendHook(data);
	for (AnalyticsService* service : ActiveServices(eventFilter))
		service->SendAttributionEvent(GetGroupSettings(AnalyticsEventGroup::attribution), UserId(), data);
}

void SendIAPEvent(const AnalyticsPurchase& purchase, AnalyticsServiceFilter eventFilter)
{
	// A purchase is not an AnalyticsData, so the send hook has no part here.
	for (AnalyticsService* service : ActiveServices(eventFilter))
		service->SendIAPEventWithID(GetGroupSettings(AnalyticsEventGroup::monetization), UserId(), purchase);
}

Task<> TryFlushEvents()
{
	std::vector<Task<>> flushes;
	for (AnalyticsService* service : ServicesOfStore()) {
		// The flushable interface is unrelated to AnalyticsService, so only a dynamic_cast can
		// tell which services have it.
		if (auto* flushable = dynamic_cast<IAnalyticsServiceFlushable*>(service))
			flushes.push_back(flushable->TryFlushQueue());
	}
	return WhenAll(std::move(flushes));
}

} // namespace QMAnalytics
