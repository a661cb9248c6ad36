#pragma once

// Every change of a match that a screen must show leaves the rules as an event record: a plain struct of
// ids and numbers, with its type code and one list of fields.
//
//     SimEventPtr event = MakeSimEvent(DiedEvent{.playerNumber = 1, .id = plimp});
//     if (const auto* died = event->As<DiedEvent>()) ...
//
// A record goes to both players unless it has a SendToPlayerId(), and waits its turn in the client's queue
// unless it has an IsCritical(). Neither answer travels. A new kind needs a code in sim_event_type.h and
// a place in the list in sim_event.cpp.

#include "common/collections/recycling_allocator.h"
#include "data/ids.h"
#include "simbridge/events/sim_event_type.h"
#include "simbridge/model/wire_forms.h"

template <class T>
concept SimEventRecord = std::is_same_v<decltype(T::kType), const SimEventType>;

class ISimEvent;

// Nothing changes a record once it is made, so both players of a match in one process share it.
using SimEventPtr = std::shared_ptr<const ISimEvent>;

// A record of any kind, on its way from the rules to a screen.
class ISimEvent {
public:
	static constexpr int SendToAllPlayersId = -1;

	// Throws BinaryError for an unknown code, a record cut short, or a player or slot that does not exist.
	static SimEventPtr Deserialize(BinaryReader& reader);
	void Serialize(BinaryWriter& writer) const;

	SimEventType Type() const { return type; }
	int SendToPlayerId() const { return recipient; }
	bool IsCritical() const { return critical; }
	bool IsFor(int playerNumber) const { return recipient == SendToAllPlayersId || recipient == playerNumber; }

	// Null when the record is of another kind.
	template <SimEventRecord T>
	const T* As() const;

	FieldView Fields() const;

protected:
	explicit ISimEvent(SimEventType type) : type(type) {}
	~ISimEvent() = default;

	SimEventType type;
	bool critical = false;
	int recipient = SendToAllPlayersId;
};

template <SimEventRecord T>
class SimEventOf final : public ISimEvent {
public:
	explicit SimEventOf(T&& fields) : ISimEvent(T::kType), record(std::move(fields))
	{
		if constexpr (requires { record.SendToPlayerId(); })
			recipient = record.SendToPlayerId();
		if constexpr (requires { record.IsCritical(); })
			critical = record.IsCritical();
	}

	const T record;
};

template <SimEventRecord T>
const T* ISimEvent::As() const
{
	return type == T::kType ? &static_cast<const SimEventOf<T>*>(this)->record : nullptr;
}

template <SimEventRecord T>
SimEventPtr MakeSimEvent(T record)
{
	return std::allocate_shared<SimEventOf<T>>(RecyclingAllocator<SimEventOf<T>>(), std::move(record));
}

// One line for logs: the kind, then its fields as JSON.
std::string ToString(const ISimEvent& event);

// The entry for a record in a FIELDS list.
FieldRef AsSimEvent(const SimEventPtr& event);
