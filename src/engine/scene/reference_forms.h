#pragma once

#include "engine/scene/ref.h"

// A reader in whose JSON Refs may stand. It finds data assets in the installed store.
class ReferenceReader : public JsonReader {
public:
	using JsonReader::JsonReader;

	// Null after a mistake, which it notes itself.
	virtual Entity* Resolve(const Json& json, const ReferenceType& type) = 0;

	const DataAsset* FindAsset(std::string_view name, RecordTest family) override;
};

// Throws SceneError with all the mistakes that the reader has noted.
void ThrowSceneErrors(const JsonReader& reader);

// A writer that gives each Ref a number: its target's place in a list.
class ReferenceWriter : public JsonWriter {
public:
	std::vector<Entity*> targets;
};
