#pragma once

#include "engine/core/fields.h"
#include "engine/core/json.h"

#include <map>

// Comments are allowed. Unlike ParseJson it reports a member that is written twice, which would
// otherwise silently replace the first. Null after a mistake that leaves nothing to read.
Json ParseAuthoredJson(std::string_view text, JsonReader& reader);

// The JSON that records can build on: shared definitions ("@Name") and the records themselves.
// Expanding a value resolves "extends", "@Name", "$parameter" and "+field", and leaves plain JSON.
class Definitions {
public:
	explicit Definitions(const Definitions* below) : below(below) {}

	// Returns the copy that is kept.
	const Json& Add(std::string name, Json definition);
	bool Has(std::string_view name) const { return byName.contains(name); }

	// The name is what "$name" stands for. Mistakes go to the reader, and what they spoil is left out.
	Json Expand(const Json& value, std::string_view name, JsonReader& reader) const;

private:
	class Expansion;

	const Definitions* below;
	std::multimap<std::string, Json, std::less<>> byName;
};
