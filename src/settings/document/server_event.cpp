/*
 * Reads the event list of a settings document into typed objects and writes it back. One table
 * ties a kind's key to its C++ type and a factory: reading searches it by key, writing by the
 * object's dynamic type, so a kind without a row can do neither under its own name. Reading builds
 * the object first and then lets it fill its own fields.
 */
#include "settings/document/server_event.h"

#include "common/basics/debug.h"
#include "common/text/unicode.h"
#include "engine/core/json.h"
#include "orvel/utils/extensions.h"
#include "settings/document/events.h"

namespace {

constexpr const char* kType = "type";

// The lambda captures nothing, which is what lets it convert to the plain function pointer in
// create.
struct EventType {
	template <class T>
	static EventType Of()
	{
		return {T::kKey, &typeid(T), []() -> std::shared_ptr<BaseServerEvent> { return std::make_shared<T>(); }};
	}

	std::string_view key;
	const std::type_info* type;
	std::shared_ptr<BaseServerEvent> (*create)();
};

const EventType kEventTypes[] = {
	EventType::Of<BossBattleEvent>(),
	EventType::Of<RankedSeasonEvent>(),
	EventType::Of<ServerMaintenanceEvent>(),
	EventType::Of<PatchNotesEvent>(),
	EventType::Of<StormSetEvent>(),
	EventType::Of<LimitedTimeStoreItems>(),
};

// A missing type, or one that is no string, is looked up as an empty key. ReadJson dereferences
// the result at once, so an unmatched key yields an UnknownEvent and not null.
std::shared_ptr<BaseServerEvent> CreateEvent(const Json& json, JsonReader& reader)
{
	const auto type = json.find(kType);
	const std::string key = type != json.end() && type->is_string() ? Unicode::ToLower(type->get<std::string>()) : "";
	for (const EventType& known : kEventTypes) {
		if (Unicode::EqualsIgnoreCase(known.key, key))
			return known.create();
	}

	// A server may know more kinds than this build does; our own content may not.
	const std::string complaint = "Can't find event type from vessaEventTypeKey '" + key + "'!";
	reader.mode == JsonReader::Mode::Strict ? reader.Fail(complaint) : QMDebug::LogError(complaint);
	return std::make_shared<UnknownEvent>();
}

} // namespace

int64_t BaseServerEvent::GetLongId() const
{
	return ServerEventExtensions::DecodeBase36(id);
}

void ServerEvents::ReadJson(const Json& json, JsonReader& reader)
{
	if (!json.is_array())
		return reader.Fail("expected a list of events");

	clear();
	for (size_t index = 0; index < json.size(); ++index) {
		if (json[index].is_null())
			continue;
		// The index counts skipped nulls, so it is the place in the document: for [null, a], a is
		// read at index 1 but stored at 0.
		const JsonReader::Step step(reader, index);
		const auto event = CreateEvent(json[index], reader);
		reader.ReadFields(json[index], event->Fields(), {kType});
		// This has to follow ReadFields, as it works on the filled object. Once pushed, the event
		// is reachable only as const.
		event->AfterRead(reader);
		push_back(event);
	}
}

void ServerEvents::WriteJson(Json& json, JsonWriter& writer) const
{
	json = Json::array();
	for (const auto& pointer : *this) {
		const BaseServerEvent& event = *pointer;
		Json& written = json.emplace_back();
		writer.WriteFields(event.Fields(), written);
		for (const EventType& known : kEventTypes) {
			// Compares the exact dynamic type, not a base. UnknownEvent has no row and so gets no
			// type here.
			if (*known.type == typeid(event))
				written[kType] = known.key;
		}
	}
}

int64_t ServerEventExtensions::DecodeBase36(std::string_view text)
{
	return Orvel::RandomSeeds::DecodeBase36(text);
}

std::string ServerEventExtensions::EncodeBase36(int64_t number)
{
	constexpr std::string_view kDigits = "0123456789abcdefghijklmnopqrstuvwxyz";
	std::string text;
	// Takes digits from the lowest up and puts each in front: 71 gives 'z' (35), then '1', hence
	// "1z".
	for (; number > 0; number /= std::ssize(kDigits))
		text.insert(text.begin(), kDigits[number % std::ssize(kDigits)]);
	return text;
}

bool EventCalendar::IsServerUnderMaintenance() const
{
	return HasActive<ServerMaintenanceEvent>();
}
