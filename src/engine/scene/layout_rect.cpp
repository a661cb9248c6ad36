/*
 * Converts anchors between JSON and two corner points, accepting numbers or a fixed set of names.
 */
#include "engine/scene/layout_rect.h"

#include "engine/core/fields.h"
#include "engine/core/json.h"

namespace {

// Entries with a single point leave max to its default, which copies min.
constexpr std::pair<std::string_view, Anchors> kNamedAnchors[] = {
	{"center", {{0.5f, 0.5f}}},
	{"left", {{0, 0.5f}}},
	{"right", {{1, 0.5f}}},
	{"top", {{0.5f, 1}}},
	{"bottom", {{0.5f, 0}}},
	{"topLeft", {{0, 1}}},
	{"topRight", {{1, 1}}},
	{"bottomLeft", {{0, 0}}},
	{"bottomRight", {{1, 0}}},
	{"fill", {{0, 0}, {1, 1}}},
	{"fillWidth", {{0, 0.5f}, {1, 0.5f}}},
	{"fillHeight", {{0.5f, 0}, {0.5f, 1}}},
	{"fillLeft", {{0, 0}, {0, 1}}},
	{"fillRight", {{1, 0}, {1, 1}}},
	{"fillTop", {{0, 1}, {1, 1}}},
	{"fillBottom", {{0, 0}, {1, 0}}},
};

} // namespace

void Anchors::ReadJson(const Json& json, JsonReader& reader)
{
	if (json.is_array() && (json.size() == 2 || json.size() == 4)) {
		// With two numbers, size - 2 is 0, so [0.5, 1] gives both corners (0.5, 1). With four, the
		// last two become max.
		std::vector<float> numbers;
		reader.Read(json, numbers);
		*this = {{numbers[0], numbers[1]}, {numbers[numbers.size() - 2], numbers.back()}};
		return;
	}
	for (const auto& [name, anchors] : kNamedAnchors) {
		if (json.is_string() && json.get_ref<const std::string&>() == name) {
			*this = anchors;
			return;
		}
	}
	reader.Fail("expected [x, y], [minX, minY, maxX, maxY] or a name such as \"topLeft\", found " + json.dump());
}

void Anchors::WriteJson(Json& json, JsonWriter& writer) const
{
	// Names are not kept: "topLeft" is written back as [0, 1, 0, 1].
	writer.Write(std::vector{min.x, min.y, max.x, max.y}, json);
}
