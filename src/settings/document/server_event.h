#pragma once

#include "orvel/utils/unix_dates.h"
#include "settings/game_time.h"

#include <algorithm>

struct Sku;

// Something that the operators switch on for a time. Both ends belong to that time.
struct BaseServerEvent : Record {
	// A kind that is not to be had during maintenance says so by hiding this.
	static constexpr bool kDisableOnMaintenance = false;

	// An event that fails this is dropped when its document is read.
	virtual bool IsValid(const Sku&) const { return true; }

	bool IsActive(DateTime now = ZuvTimeUtil::OnlineTime()) const { return startDate <= now && now <= endDate; }
	bool IsEnded(DateTime now, TimeSpan cooldown = {}) const { return now - endDate > cooldown; }
	bool IsEndingWithin(TimeSpan within, DateTime now = ZuvTimeUtil::OnlineTime()) const { return endDate - now <= within; }

	// The id, read as a number in base 36.
	int64_t GetLongId() const;

	std::string id;
	Orvel::UnixDateTime startDate;
	Orvel::UnixDateTime endDate;

	FIELDS(id, Named("start", startDate), Named("end", endDate))
};

// The base of a kind of event. The kind has a kKey, its "type" in the document, and a place in the table of server_event.cpp.
template <class Metadata>
struct ServerEvent : BaseServerEvent {
	Metadata metadata;

	FIELDS_WITH_BASE(BaseServerEvent, metadata)
};

// It may be kept: the event outlives its document.
template <class T>
using EventPtr = std::shared_ptr<const T>;

// The events of a document, in its order. Each is read as the kind that its "type" names.
struct ServerEvents : std::vector<EventPtr<BaseServerEvent>> {
	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;
};

namespace ServerEventExtensions {

int64_t DecodeBase36(std::string_view text);

// Empty below 1.
std::string EncodeBase36(int64_t number);

} // namespace ServerEventExtensions

// A document's events as they stand at one moment; ask it at once and do not keep it. What finds nothing gives null.
// Of events that begin or end together, the first in the document counts.
class EventCalendar {
public:
	EventCalendar(const ServerEvents& events, DateTime now) : events(events), now(now) {}

	bool IsServerUnderMaintenance() const;

	template <class T>
	bool IsDisabledByServerMaintenance() const
	{
		return T::kDisableOnMaintenance && IsServerUnderMaintenance();
	}

	// These four find nothing of a kind that is disabled by maintenance.
	template <class T>
	EventPtr<T> GetEvent(std::string_view eventID) const
	{
		return First(Available<T>([eventID](const T& event) { return event.id == eventID; }));
	}

	template <class T>
	std::vector<EventPtr<T>> GetActiveEvents() const
	{
		return Available<T>([this](const T& event) { return event.IsActive(now); });
	}

	template <class T>
	EventPtr<T> GetActiveEvent() const
	{
		return First(GetActiveEvents<T>());
	}

	template <class T>
	bool HasActive() const
	{
		return GetActiveEvent<T>() != nullptr;
	}

	// Those that ended more than the cooldown ago.
	template <class T>
	std::vector<EventPtr<T>> GetEndedEvents(TimeSpan cooldownPeriod = {}) const
	{
		return Where<T>([&](const T& event) { return event.IsEnded(now, cooldownPeriod); });
	}

	template <class T>
	EventPtr<T> GetLatestEndedEvent(TimeSpan cooldownPeriod = {}) const
	{
		const auto ended = GetEndedEvents<T>(cooldownPeriod);
		return ended.empty() ? nullptr : std::ranges::max(ended, {}, &T::endDate);
	}

	template <class T>
	EventPtr<T> GetLatestActiveOrEndedEvent(TimeSpan cooldownPeriod = {}) const
	{
		const auto active = GetActiveEvent<T>();
		return active ? active : GetLatestEndedEvent<T>(cooldownPeriod);
	}

	template <class T>
	std::vector<EventPtr<T>> GetUpcomingEvents() const
	{
		return Where<T>([this](const T& event) { return event.startDate > now; });
	}

	template <class T>
	EventPtr<T> GetNextEvent() const
	{
		const auto upcoming = GetUpcomingEvents<T>();
		return upcoming.empty() ? nullptr : std::ranges::min(upcoming, {}, &T::startDate);
	}

private:
	template <class T>
	std::vector<EventPtr<T>> Where(auto condition) const
	{
		std::vector<EventPtr<T>> found;
		for (const auto& event : events) {
			if (auto ofKind = std::dynamic_pointer_cast<const T>(event); ofKind && condition(*ofKind))
				found.push_back(std::move(ofKind));
		}
		return found;
	}

	template <class T>
	std::vector<EventPtr<T>> Available(auto condition) const
	{
		return IsDisabledByServerMaintenance<T>() ? std::vector<EventPtr<T>>() : Where<T>(condition);
	}

	template <class T>
	static EventPtr<T> First(const std::vector<EventPtr<T>>& found)
	{
		return found.empty() ? nullptr : found.front();
	}

	const ServerEvents& events;
	const DateTime now;
};
