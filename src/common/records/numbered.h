#pragma once

#include "engine/core/fields.h"

// A number from 0 to highest that follows from the name alone, so that moving records about changes no id.
constexpr int32_t IdFromName(std::string_view name, int32_t highest)
{
	uint32_t hash = 2166136261;
	for (const char letter : name)
		hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619;
	return static_cast<int32_t>(hash % (static_cast<uint32_t>(highest) + 1));
}

// A record that events and saves name by a number. Content that gives none gets one made from the name.
template <class Id, class Base = DataAsset, int32_t kHighest = INT32_MAX>
struct Numbered : Base {
	Id uniqueId = -1;

	FIELDS_WITH_BASE(Base, Within(0, kHighest, uniqueId))

	void AfterRead(JsonReader& reader) override
	{
		Base::AfterRead(reader);
		if (uniqueId == -1)
			uniqueId = IdFromName(this->name, kHighest);
	}
};
