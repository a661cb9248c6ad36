/*
 * Writes content records as JSON and maps each kind of content to its search index. Both record
 * types hand their own field list to one shared helper, so the curation record's extra fields go
 * through the same steps as the inherited ones.
 */
#include "orvel/content_browser/player_content.h"

#include "engine/core/json.h"
#include "vessa/errors/errors.h"

namespace Orvel {
namespace {

void WriteContent(const PlayerContentInfo& content, FieldView fields, Json& json)
{
	WriteWithEnumNumbers(fields, json);
	// The erase has to come after the write, so that no key is left for an absent value. A map
	// that is present but empty is not erased.
	if (!content.topContributors)
		json.erase("topContributors");
}

} // namespace

std::string_view GetEsIndex(ContentType contentType)
{
	switch (contentType) {
	case ContentType::Challenge:
		return "challenges";
	case ContentType::Voyage:
		return "voyages";
	case ContentType::Map:
		return "maps";
	case ContentType::Game:
		return "games";
	}
	throw Vessa::NotImplementedException(("There is no search index for the content type " + ToString(contentType)).c_str());
}

void WriteWithEnumNumbers(FieldView fields, Json& json)
{
	// A writer of its own keeps the enum setting away from the caller's writer, which both
	// WriteJson methods ignore.
	JsonWriter writer;
	writer.enumsAsNumbers = true;
	writer.WriteFields(fields, json);
}

void PlayerContentInfo::WriteJson(Json& json, JsonWriter&) const
{
	WriteContent(*this, Fields(), json);
}

void PlayerContentCurationInfo::WriteJson(Json& json, JsonWriter&) const
{
	WriteContent(*this, Fields(), json);
}

} // namespace Orvel
