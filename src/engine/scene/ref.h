#pragma once

#include "engine/core/fields.h"
#include "engine/core/task.h"

// What can be destroyed while others still refer to it: a scene, an object or a component. Destroyed is
// a state. The memory lasts to the end of the frame, and beyond it while a member coroutine runs.
class Entity : public KeptByTasks {
public:
	Entity() = default;
	Entity(const Entity&) = delete;
	virtual ~Entity() = default;

	// Ask after a wait wherever going on would be wrong.
	bool Exists() const { return life != Life::Destroyed; }

protected:
	// While it is Ending, its last hooks run and may still reach it.
	enum class Life : uint8_t { Alive, Ending, Destroyed };

	Life life = Life::Alive;
};

// A Ref was followed that is empty, or whose target was destroyed.
struct MissingEntity : std::logic_error {
	using std::logic_error::logic_error;
};

// A Ref without its type.
class AnyRef {
public:
	AnyRef() = default;
	AnyRef(Entity* entity) : entity(entity), memory(entity ? entity->weak_from_this() : std::weak_ptr<KeptByTasks>()) {}

	Entity* GetEntity() const { return !memory.expired() && entity->Exists() ? entity : nullptr; }

	// True only when it had a target, and that was destroyed.
	bool WasDestroyed() const { return entity && !GetEntity(); }

protected:
	Entity& Require(const std::type_info& type) const;

private:
	Entity* entity = nullptr;
	std::weak_ptr<KeptByTasks> memory;
};

// How Refs are read and written. Only the readers and writers of scenes can.
struct ReferenceType : ValueType {
	using Test = bool (*)(const Entity&);

	ReferenceType(const std::type_info& target, Test accepts) : target(target), accepts(accepts) {}
	void ReadJson(void* value, const Json& json, JsonReader& reader) const override;
	void WriteJson(const void* value, Json& json, JsonWriter& writer) const override;

	const std::type_info& target;
	Test accepts;
};

// The way to keep hold of a scene, object or component: it reads as null from the moment that its target
// is destroyed. A plain pointer or reference is good only until the end of the frame.
//
// As a component's field it binds to the descendant of the field's name; see docs/scenes.md.
template <class T>
class Ref : public AnyRef {
public:
	Ref() = default;
	Ref(T* target) : AnyRef(target) {}
	Ref(T& target) : AnyRef(&target) {}

	template <class Derived>
		requires std::is_convertible_v<Derived*, T*>
	Ref(const Ref<Derived>& other) : AnyRef(other)
	{}

	T* Get() const { return static_cast<T*>(GetEntity()); }
	operator T*() const { return Get(); }

	// Both throw MissingEntity instead of following null.
	T& operator*() const { return static_cast<T&>(Require(typeid(T))); }
	T* operator->() const { return &**this; }

	static const ValueType& FieldType()
	{
		static const ReferenceType type(
			typeid(T), [](const Entity& entity) { return dynamic_cast<const T*>(&entity) != nullptr; });
		return type;
	}
};
