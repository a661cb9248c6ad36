#pragma once

#include "data/ids.h"
#include "simulation/match/channels.h"

// The concrete class of an object. Those that share a base class stand together, so that asking for a
// class is a comparison with a range.
enum class ObjectKind : uint8_t {
	Player,
	Info,
	MonkeyBlocker,
	PlimpBlocker,
	Deck,
	Hand,
	Graveyard,
	PlayField,
	Card,
	Consumable,
	Child,
	VictoryCondition,
	Hero,
	Monkey,
	Plimp,
	Trap,
};

struct KindRange {
	constexpr KindRange(ObjectKind only) : KindRange(only, only) {}
	constexpr KindRange(ObjectKind first, ObjectKind last) : first(first), last(last) {}

	constexpr bool Contains(ObjectKind kind) const { return first <= kind && kind <= last; }

	ObjectKind first;
	ObjectKind last;
};

// Anything in a match that has an id. Make one with MatchSimulator::Create; its memory lasts as long as
// the match, so a pointer to an object is never left dangling.
class SimulationObject : public Subject {
public:
	static constexpr KindRange kKinds{ObjectKind::Player, ObjectKind::Trap};

	SimulationObject(MatchSimulator& sim, ObjectKind kind);
	SimulationObject(const SimulationObject&) = delete;
	virtual ~SimulationObject() = default;

	// Takes the object out of the registry, but out of no zone that holds it. May be called again.
	virtual void Destroy();
	bool IsDestroyed() const;

	template <class T>
	bool Is() const
	{
		return T::kKinds.Contains(kind);
	}

	// Null when the object is of another class.
	template <class T>
	T* As()
	{
		return Is<T>() ? static_cast<T*>(this) : nullptr;
	}

	template <class T>
	const T* As() const
	{
		return Is<T>() ? static_cast<const T*>(this) : nullptr;
	}

	MatchSimulator& sim;
	const ObjectId id;
	const ObjectKind kind;
};

// For an object that may be absent.
template <class T>
T* As(SimulationObject* object)
{
	return object ? object->As<T>() : nullptr;
}

inline ObjectId IdOrNone(const SimulationObject* object)
{
	return object ? object->id : ObjectId::Default;
}

// Null when the list holds no object with that id.
template <class T>
T* FindById(const std::vector<T*>& objects, ObjectId id)
{
	const auto found = std::ranges::find(objects, id, &T::id);
	return found != objects.end() ? *found : nullptr;
}

// Marks the object that lists it with a keyword or a hint.
class InfoObject final : public SimulationObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Info;

	InfoObject(MatchSimulator& sim, int64_t dataId) : SimulationObject(sim, ObjectKind::Info), dataId(dataId) {}

	const int64_t dataId;
};

// An object that belongs to one side.
class PlayerObject : public SimulationObject {
public:
	static constexpr KindRange kKinds{ObjectKind::Deck, ObjectKind::Trap};

	// The higher it is, the later the object's triggers run and the further back it stands.
	virtual int GetPriority() const { return 0; }

	void AddChild(ChildObject& child) { children.push_back(&child); }
	void RemoveChild(ChildObject& child) { std::erase(children, &child); }

	// Returns the id of the new info object.
	ObjectId AddInfo(int64_t infoDataId);
	void RemoveInfo(ObjectId infoObjectId);

	Simulation::Player& player;
	std::vector<ChildObject*> children;
	std::vector<InfoObject*> info;

protected:
	PlayerObject(Simulation::Player& player, ObjectKind kind);
};
