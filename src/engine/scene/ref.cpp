/*
 * Follows Refs and carries them to and from JSON. Reading hands the JSON to a ReferenceReader,
 * which turns it into an entity; writing puts down a number and leaves the target in the
 * ReferenceWriter's list. Other readers fail, and other writers get null.
 */
#include "engine/scene/ref.h"

#include "engine/content/data_store.h"
#include "engine/core/json.h"
#include "engine/core/type_name.h"
#include "engine/scene/reference_forms.h"
#include "engine/scene/scene.h"

Entity& AnyRef::Require(const std::type_info& type) const
{
	if (Entity* target = GetEntity())
		return *target;
	throw MissingEntity("A reference to a " + SimpleTypeName(type) + (entity ? " was used after its end" : " was never set"));
}

void ReferenceType::ReadJson(void* value, const Json& json, JsonReader& reader) const
{
	auto* resolver = dynamic_cast<ReferenceReader*>(&reader);
	if (!resolver)
		return reader.Fail("only scenes and templates can refer to objects");
	*static_cast<AnyRef*>(value) = json.is_null() ? nullptr : resolver->Resolve(json, *this);
}

void ReferenceType::WriteJson(const void* value, Json& json, JsonWriter& writer) const
{
	// Null remains for an empty Ref or a destroyed target. The number is the list's length before
	// the push: 0 for the first, and a target met twice is listed twice.
	json = nullptr;
	auto* numbering = dynamic_cast<ReferenceWriter*>(&writer);
	Entity* entity = static_cast<const AnyRef*>(value)->GetEntity();
	if (numbering && entity) {
		json = numbering->targets.size();
		numbering->targets.push_back(entity);
	}
}

const DataAsset* ReferenceReader::FindAsset(std::string_view name, RecordTest family)
{
	return DataStore::Installed() ? DataStore::Installed()->Find(name, family) : nullptr;
}

void ThrowSceneErrors(const JsonReader& reader)
{
	try {
		reader.ThrowIfFailed();
	} catch (const JsonError& error) {
		throw SceneError(error.what());
	}
}
