#pragma once

#include "engine/core/enum.h"
#include "engine/math/vector.h"

// Ways of getting from 0 to 1. "In" starts slowly, "Out" ends slowly; "Back" and "Elastic" overshoot.
NAMED_ENUM(Ease, uint8_t, Linear, In, Out, InOut, InBack, OutBack, OutElastic, OutBounce);

// The fraction is clamped to 0 to 1.
float Eased(Ease ease, float fraction);

// A value over time, through keys. In JSON a list of [time, value], joined smoothly without overshoot,
// or of [time, value, slope] or [time, value, slopeIn, slopeOut].
struct Curve {
	struct Key {
		float time = 0;
		float value = 0;
		float slopeIn = 0;
		float slopeOut = 0;

		bool operator==(const Key&) const = default;
	};

	// From (0, 0) to (1, 1).
	static Curve Linear() { return {{{0, 0, 1, 1}, {1, 1, 1, 1}}}; }

	// Holds the end values outside the keys; 0 without keys.
	float Evaluate(float time) const;
	float Duration() const { return keys.empty() ? 0 : keys.back().time; }
	bool operator==(const Curve&) const = default;

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	std::vector<Key> keys;
};
