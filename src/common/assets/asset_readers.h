#pragma once

// How the loader makes each type of asset from a file in the content.

#include "common/assets/asset_types.h"

// Each throws a std::runtime_error that says what is wrong with the file.
void ReadAsset(const std::string& path, Sprite& sprite);
void ReadAsset(const std::string& path, TexturePtr& texture);
void ReadAsset(const std::string& path, MaterialPtr& material);
void ReadAsset(const std::string& path, AtlasPtr& atlas);
void ReadAsset(const std::string& path, AudioClipPtr& clip);
void ReadAsset(const std::string& path, TextAssetPtr& text);
void ReadAsset(const std::string& path, TemplatePtr& prototype);
void ReadAsset(const std::string& path, AnimatorController& controller);

// The folder in which a type's assets may go by their short names, as they do in scene files.
template <class T>
inline constexpr std::string_view kAssetFolder = {};
template <>
inline constexpr std::string_view kAssetFolder<TemplatePtr> = "templates";
template <>
inline constexpr std::string_view kAssetFolder<MaterialPtr> = "materials";
template <>
inline constexpr std::string_view kAssetFolder<AnimatorController> = "animations";
