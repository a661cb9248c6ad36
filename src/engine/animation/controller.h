#pragma once

// The data of an Animator. docs/scenes.md has an example.

#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"
#include "engine/math/color.h"
#include "engine/math/curve.h"

// Offset and Turn (in Euler angles) are added to the object's pose at rest, and Scale multiplies it. Alpha is that
// of the object's CanvasGroup, or else of its graphic. Tint is the graphic's colour, or else the group's tint.
// Fill is the image's fill amount; Grey and Flash are the group's.
NAMED_ENUM(MotionProperty, uint8_t, Offset, Turn, Scale, Size, Alpha, Tint, Fill, Active, Grey, Flash);

// ThereAndBack ends where it began, within its time; Pulse does that for ever.
NAMED_ENUM(MotionRepeat, uint8_t, Once, ThereAndBack, Loop, Pulse);

// A value of any property. In JSON a number, a list of numbers, a colour, or true or false.
struct MotionValue {
	MotionValue operator+(const MotionValue& other) const { return {xyz + other.xyz, w + other.w}; }
	MotionValue operator*(float factor) const { return {xyz * factor, w * factor}; }

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	Vector3 xyz;
	float w = 1;
};

// What a clip tells the code: {"event": "PlaySound", "text": "Thud"} or {"event": "Dissolve", "number": 2}.
struct AnimationEvent {
	std::string name;
	std::string text;
	float number = 0;
};

// One property of one object going to a value; or, with an event's name, that event at its delay.
struct Motion {
	// How far it has come from its start to its end value, that long after its delay.
	float FractionAt(float seconds) const;
	bool IsEvent() const { return !event.name.empty(); }
	bool Repeats() const { return repeat == MotionRepeat::Loop || repeat == MotionRepeat::Pulse; }
	void ReadJson(const Json& json, JsonReader& reader);

	// The name of a descendant; empty for the animator's own object.
	std::string target;
	MotionProperty property = MotionProperty::Offset;

	// Without a start value it goes on from wherever the property is.
	std::optional<MotionValue> from;
	MotionValue to;
	float delay = 0;
	float time = 0.15f;
	Ease ease = Ease::Out;
	MotionRepeat repeat = MotionRepeat::Once;
	AnimationEvent event;

	FIELDS(target, property, from, to, delay, time, ease, repeat, Named("event", event.name), event.text, event.number)
};

using Clip = std::vector<Motion>;

// What one named parameter does.
struct AnimatorParameter {
	// The clip that holds while the parameter has this value.
	const Clip& ClipFor(float value) const;
	void AfterRead(JsonReader& reader) const;

	// For a bool; for a number, "not zero" and "zero".
	Clip on;
	Clip off;

	// For single values of an integer. These come before on and off.
	OrderedMap<int, Clip> is;

	// For a float, which takes the place of time: 0 is the start of each motion, 1 its end.
	Clip follow;

	// For a trigger.
	Clip fire;

	FIELDS(on, off, is, follow, fire)
};

struct AnimatorTable {
	// Where two hold the same property, the one listed later wins. A property that none holds goes back to rest.
	OrderedMap<std::string, AnimatorParameter> parameters;

	// Holds all the time, below every parameter. It begins anew each time that the object is shown.
	Clip idle;

	// Ignores the time scale.
	bool realTime = false;

	FIELDS(parameters, idle, realTime)
};

// A table that animators share. In JSON the table itself, or the name of animations/<name>.json in the content.
struct AnimatorController {
	// Throws a std::runtime_error that names the file and its mistakes.
	static AnimatorController Load(const std::string& name);

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	std::string name;
	std::shared_ptr<const AnimatorTable> table;
};
