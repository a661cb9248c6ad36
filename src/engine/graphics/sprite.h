#pragma once

#include "engine/core/event.h"
#include "engine/graphics/picture.h"
#include "engine/math/geometry.h"

#include <map>

class SpriteAtlas;

// A picture, or a part of one, for an Image to show. Cheap to copy; empty at first. In JSON its address.
class Sprite {
public:
	Sprite() = default;

	// The region is in the picture's units, from its top left corner; without one, the whole picture.
	explicit Sprite(std::shared_ptr<const Picture> picture, std::optional<Rect> region = {});

	// "pictures/star.svg" is loaded at once, and throws as Picture::Load does. "Icons[star]" is looked up in its atlas
	// when first needed.
	static Sprite Load(const std::string& address);

	explicit operator bool() const { return picture || !address.empty(); }
	bool operator==(const Sprite& other) const;

	// Null while the atlas has not arrived.
	const Picture* GetPicture() const;
	Rect Region() const;

	// Empty for a sprite that was made in code.
	const std::string& Address() const { return address; }

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

private:
	void BindToAtlas() const;

	std::string address;
	mutable std::shared_ptr<const Picture> picture;
	mutable std::optional<Rect> region;
	mutable bool askedForAtlas = false;
};

// Sprites by name. The file maps each name to a path, or to {"picture": path, "region": [x, y, width, height]}.
class SpriteAtlas {
public:
	using Answer = std::function<void(std::shared_ptr<const SpriteAtlas>)>;

	// A file in the content. Throws when it, or one of its pictures, cannot be read.
	static std::shared_ptr<const SpriteAtlas> Load(const std::string& path);

	// Empty when the atlas has no such sprite.
	Sprite Find(std::string_view name) const;

	// Raised with an atlas's name when a sprite needs it. The answer may come at once, later or never; it serves
	// every sprite of that atlas for as long as the one who answered keeps the atlas.
	static Event<const std::string&, Answer> onRequested;

	std::map<std::string, Sprite, std::less<>> sprites;
};
