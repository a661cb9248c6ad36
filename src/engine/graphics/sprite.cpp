/*
 * Resolves sprites to a picture and a region. A path is loaded at once, while an address in an
 * atlas stays unresolved until the picture is asked for, and is then looked up among the bound
 * atlases. If the atlas is missing, an event asks for it, and later calls try again. JSON carries
 * the address, or for a sprite without one a record with the picture's id.
 */
#include "engine/graphics/sprite.h"

#include "engine/core/fields.h"
#include "engine/core/global_state.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/paths.h"

Event<const std::string&, SpriteAtlas::Answer> SpriteAtlas::onRequested;

namespace {

// Weak, so an atlas is bound just as long as someone else keeps it.
std::map<std::string, std::weak_ptr<const SpriteAtlas>> boundAtlases;

// A sprite made in code has no file to name. So that a copied object can show it too, it goes by its picture's id.
constexpr std::string_view kInMemory = "memory:";
std::map<std::string, std::weak_ptr<const Picture>> picturesInMemory;

const GlobalState reset([] {
	SpriteAtlas::onRequested.Clear();
	boundAtlases.clear();
	picturesInMemory.clear();
});

// How a sprite stands in an atlas file, and wherever its address would not say enough.
struct SpriteRecord {
	Sprite ToSprite() const
	{
		// A name that is unknown, or whose picture has gone, gives an empty sprite rather than an
		// error.
		return Sprite(picture.starts_with(kInMemory) ? picturesInMemory[picture].lock() : Picture::Load(picture), region);
	}

	std::string picture;
	std::optional<Rect> region;

	FIELDS(Required(picture), region)
};

} // namespace

Sprite::Sprite(std::shared_ptr<const Picture> picture, std::optional<Rect> region) : picture(std::move(picture)), region(region)
{}

Sprite Sprite::Load(const std::string& address)
{
	const bool inAtlas = address.ends_with(']') && address.find('[') != address.npos;
	Sprite sprite(inAtlas || address.empty() ? nullptr : Picture::Load(address));
	sprite.address = address;
	return sprite;
}

bool Sprite::operator==(const Sprite& other) const
{
	// Two resolved sprites are equal when they show the same thing, whatever their addresses. If
	// either is unresolved, the addresses decide.
	return picture && other.picture ? picture == other.picture && region == other.region
									: bool(*this) == bool(other) && address == other.address;
}

const Picture* Sprite::GetPicture() const
{
	if (!picture && !address.empty())
		BindToAtlas();
	return picture.get();
}

Rect Sprite::Region() const
{
	// Must come before the region is read, since binding to the atlas may fill it in.
	const Picture* whole = GetPicture();
	return region.value_or(Rect::Between({}, whole ? whole->Size() : Vector2{}));
}

void Sprite::BindToAtlas() const
{
	const size_t bracket = address.find('[');
	const std::string atlasName = address.substr(0, bracket);
	// Each sprite asks at most once. The answer captures the name and not the sprite, which may be
	// gone by then. It may also come during this call, so the atlas is looked up again below.
	if (boundAtlases[atlasName].expired() && !std::exchange(askedForAtlas, true))
		SpriteAtlas::onRequested(atlasName, [atlasName](const auto& atlas) { boundAtlases[atlasName] = atlas; });

	const auto atlas = boundAtlases[atlasName].lock();
	if (!atlas)
		return;
	// In "Icons[star]" the bracket is at 5 and the size is 11, so 4 characters from 6 on are
	// taken: "star".
	const Sprite found = atlas->Find(address.substr(bracket + 1, address.size() - bracket - 2));
	if (!found)
		EngineLog::ErrorOnce("There is no sprite " + address);
	picture = found.picture;
	region = found.region;
}

void Sprite::ReadJson(const Json& json, JsonReader& reader)
{
	try {
		if (json.is_object()) {
			SpriteRecord record;
			reader.Read(json, record);
			*this = record.ToSprite();
		} else {
			std::string path;
			reader.Read(json, path);
			*this = Load(path);
		}
	} catch (const std::runtime_error& error) {
		reader.Fail(error.what());
	}
}

void Sprite::WriteJson(Json& json, JsonWriter& writer) const
{
	if (!picture || !address.empty())
		return writer.Write(address, json);
	const std::string name = std::string(kInMemory) + std::to_string(picture->id);
	// Entries whose pictures have gone are swept out at every such write, so the map does not keep
	// growing.
	std::erase_if(picturesInMemory, [](const auto& entry) { return entry.second.expired(); });
	picturesInMemory[name] = picture;
	writer.Write(SpriteRecord{name, region}, json);
}

std::shared_ptr<const SpriteAtlas> SpriteAtlas::Load(const std::string& path)
{
	auto atlas = std::make_shared<SpriteAtlas>();
	atlas->sprites = FromJsonText<decltype(sprites)>(ReadWholeFile(ContentPath(path)), JsonReader(path));
	return atlas;
}

Sprite SpriteAtlas::Find(std::string_view name) const
{
	const auto found = sprites.find(name);
	return found == sprites.end() ? Sprite() : found->second;
}
