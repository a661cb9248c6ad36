#pragma once

#include "common/localisation/table_files.h"
#include "engine/math/color.h"

// "<name>.asset" in a language's font folder: which font of fonts.json stands for that name in the language.
struct FontAsset {
	std::string font;

	FIELDS(Required(font))
};

// "<name>.mat" in a language's font folder. Fine scripts need thinner outlines than Latin letters do.
struct FontMaterial {
	float outlineWidth = 0;
	Color outlineColor = Color::kBlack;
	Vector2 shadowOffset;
	Color shadowColor = Color::kBlack.WithAlpha(0.6f);

	FIELDS(outlineWidth, outlineColor, shadowOffset, shadowColor)
};

// The fonts of one language. Each is loaded when it is first asked for, and kept for all texts.
class LanguageFonts {
public:
	explicit LanguageFonts(std::string fontsLocation = {}) : fontsLocation(std::move(fontsLocation)) {}

	std::string FontAssetName(std::string_view assetName, std::string_view extension) const;

	LocAssetHandle<FontAsset> LoadFont(std::string_view name);
	LocAssetHandle<FontMaterial> LoadMaterial(std::string_view name);

private:
	std::string fontsLocation;
	std::map<std::string, LocAssetHandle<FontAsset>> fontRefCache;
	std::map<std::string, LocAssetHandle<FontMaterial>> materialRefCache;
};
