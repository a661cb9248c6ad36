#pragma once

#include "analytics/analytics_data.h"
#include "engine/core/fields.h"
#include "engine/core/task.h"

class IFileIO;

NAMED_ENUM(AnalyticsEventGroup, int32_t, global, attribution, monetization, anticheat, important);

// The kinds of service that an event is meant for, as bits.
NAMED_ENUM(AnalyticsServiceFilter, int32_t, Base = 1, Marketing = 2, All = 3);

// What becomes of the events of one group.
struct AnalyticsGroupSettings {
	bool Enabled = true;

	// Whether the collector is asked to keep them.
	bool PersistEvents = true;
};

// A completed purchase with real money.
struct AnalyticsPurchase {
	std::string productId;
	std::string productName;
	float price = 0;
	std::string currency;
};

// A place that events go to. QMAnalytics owns its services for the life of the process, and calls all of this.
// A kind of service lists its settings as FIELDS, and REGISTER_KINDS lets the settings file name it.
class AnalyticsService : public Record {
public:
	virtual void Reset();
	virtual void Init(std::shared_ptr<IFileIO> fileIO, const std::string& buildId);
	virtual void SetEnabled(bool value) { enabled = value; }

	// Once a frame, with the unscaled frame time in seconds.
	virtual void Process(float /*dt*/) {}

	virtual void AppFocusChanged(bool /*hasFocus*/) {}
	virtual void AppWillQuit() {}
	virtual void DidReceiveMemoryWarning() {}

	// What a service adds to the record, those after it see.
	virtual void SendDataEventWithID(AnalyticsGroupSettings, const std::string& /*userId*/, AnalyticsData&) {}
	virtual void SendAttributionEvent(AnalyticsGroupSettings, const std::string& /*userId*/, AnalyticsData&) {}
	virtual void SendIAPEventWithID(AnalyticsGroupSettings, const std::string& /*userId*/, const AnalyticsPurchase&) {}

	virtual void SetUser(const std::string& /*name*/) {}
	virtual void SetUserVessaAuth(int /*appId*/, int /*skuId*/, const std::string& /*sessionId*/) {}
	virtual void ResetUserVessaAuth() {}

	bool PassFilter(AnalyticsServiceFilter filter) const;
	bool Initialised() const { return initialised; }
	bool Enabled() const { return enabled; }

	AnalyticsServiceFilter serviceFilter = AnalyticsServiceFilter::All;

	// 1 for a child's account.
	int DoNotTrack = 0;

	FIELDS(serviceFilter)

private:
	bool initialised = false;
	bool enabled = false;
};

// A service that holds events back, and can be asked to send them now.
class IAnalyticsServiceFlushable {
public:
	virtual Task<> TryFlushQueue() = 0;

protected:
	~IAnalyticsServiceFlushable() = default;
};
