#pragma once

#include "analytics/analytics_service.h"
#include "common/basics/messaging.h"
#include "common/basics/store.h"

// The one entrance for analytics events: it hands each to the services that are meant to have it. A program calls
// LoadServices, Initialise and SetEventsEnabled, in this order; until then events go nowhere.
//
// A service that is not meant for the current store is left alone by everything here. What a service throws reaches the
// caller, and the services after it miss that call.
namespace QMAnalytics {

// The old and the new session id.
struct OnSessionRestarted : Message<std::string, std::string> {};
struct OnSessionEnded : Message<std::string> {};

// Adds the services that a settings file lists; without a path, those of the content. Throws JsonError.
void LoadServices();
void LoadServices(const std::string& path);

// No stores means all of them. Throws std::invalid_argument for null, and std::logic_error for a second of its class.
void AddService(std::shared_ptr<AnalyticsService> analyticsService, const std::vector<Common::Store>& stores = {});

// In order of registration, whatever their stores.
std::vector<AnalyticsService*> Services();

// Null when there is none.
template <class T>
T* GetService()
{
	for (AnalyticsService* service : Services()) {
		if (auto* found = dynamic_cast<T*>(service))
			return found;
	}
	return nullptr;
}

// Only the first call counts, until Init returns to the state before it.
void Initialise(Common::Store store, std::shared_ptr<IFileIO> fileIO, std::string userId, const std::string& buildId = {});
bool Initialised();
void Init();

void SetEventsEnabled(bool enabled);

void SetUserId(std::string userId);
const std::string& UserId();
void SetDoNotTrack(int age);

// Must follow Initialise, which clears it.
void SetUserVessaAuth(int appId, int skuId, const std::string& sessionId);
void ResetUserVessaAuth();

void SetGroupSettings(AnalyticsEventGroup group, AnalyticsGroupSettings settings);
AnalyticsGroupSettings GetGroupSettings(AnalyticsEventGroup group);

// Sees every record that is sent, before the services do.
using SendHookDelegate = std::function<void(const AnalyticsData&)>;
void SetSendHook(SendHookDelegate hook);

void Send(AnalyticsData data, AnalyticsEventGroup eventGroup = AnalyticsEventGroup::global,
	AnalyticsServiceFilter eventFilter = AnalyticsServiceFilter::Base);
void SendAttributionEvent(AnalyticsData data, AnalyticsServiceFilter eventFilter = AnalyticsServiceFilter::Base);
void SendIAPEvent(const AnalyticsPurchase& purchase, AnalyticsServiceFilter eventFilter = AnalyticsServiceFilter::All);

// Ends when every service that holds events back has tried to send them.
Task<> TryFlushEvents();

} // namespace QMAnalytics
