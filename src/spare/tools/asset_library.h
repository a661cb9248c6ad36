#pragma once

#include "common/records/asset_references.h"
#include "common/records/asset_singleton.h"
#include "engine/math/vector.h"

#include <map>

NAMED_ENUM(AssetType, int32_t, Unknown = -1, None, Template, Sprite, AudioClip);

// The name in "kind,name". None without a comma.
inline std::optional<std::string> AssetName(std::string_view text)
{
	const size_t comma = text.find(',');
	return comma == text.npos ? std::nullopt : std::optional<std::string>(text.substr(comma + 1));
}

// A record that sorts assets into named groups, and notes a T about each.
template <class T>
class AssetLibrary : public AssetSingleton<AssetLibrary<T>> {
public:
	struct Entry {
		bool RuntimeKeyIsValid() const { return !guidRef.empty(); }

		// Each throws std::logic_error for an entry of another type.
		TemplateReference AsTemplate() const { return As<TemplateReference>(AssetType::Template); }
		SpriteReference AsSprite() const { return As<SpriteReference>(AssetType::Sprite); }
		AudioClipReference AsAudioClip() const { return As<AudioClipReference>(AssetType::AudioClip); }

		std::string guidRef;
		AssetType type = AssetType::None;
		T flags = {};
		int32_t id = -1;
		SpriteReference thumbnail;

		// A picture to show in place of the rendered thumbnail.
		std::string thumbnailOverride;

		FIELDS(guidRef, type, flags, id, thumbnail, thumbnailOverride)

	private:
		template <class Reference>
		Reference As(AssetType wanted) const
		{
			if (type != wanted)
				throw std::logic_error("Cannot cast to " + ToString(wanted) + "Reference");
			return Reference(guidRef);
		}
	};

	struct Group {
		std::string name;
		std::vector<Entry> entries;

		FIELDS(name, entries)
	};

	std::vector<const Entry*> AllEntries() const
	{
		std::vector<const Entry*> all;
		for (const Group& group : groups) {
			for (const Entry& entry : group.entries)
				all.push_back(&entry);
		}
		return all;
	}

	// Null when no entry names that asset.
	template <class Kind>
	const Entry* FindEntry(const AssetReference<Kind>& reference) const
	{
		const auto found = reverseLookupTable.find(reference.AssetGUID);
		return reference.RuntimeKeyIsValid() && found != reverseLookupTable.end() ? found->second : nullptr;
	}

	void AfterRead(JsonReader& reader) override
	{
		for (const Entry* entry : AllEntries()) {
			if (!reverseLookupTable.emplace(entry->guidRef, entry).second)
				reader.Fail(entry->guidRef + " is listed twice");
		}
	}

	std::vector<Group> groups;
	std::string atlas;

	// How whoever renders the thumbnails sets up the camera.
	Vector3 thumbnailCamForward = {0, 0, -1};
	Vector2 thumbnailWidthAndHeight = {128, 128};
	float thumbnailCamFOV = 30;

	FIELDS(groups, atlas, thumbnailCamForward, thumbnailWidthAndHeight, thumbnailCamFOV)

private:
	std::map<std::string, const Entry*> reverseLookupTable;
};
