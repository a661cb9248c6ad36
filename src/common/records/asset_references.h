#pragma once

#include "engine/core/value_types.h"

// Names an asset by its address without loading it. In JSON it is the bare address; empty means none.
// The kind only keeps a sprite from being passed where a template is wanted.
template <class Kind>
struct AssetReference {
	AssetReference() = default;
	explicit AssetReference(std::string address) : AssetGUID(std::move(address)) {}

	bool RuntimeKeyIsValid() const { return !AssetGUID.empty(); }
	bool operator==(const AssetReference&) const = default;

	// Each kind has a type of its own, by which a walk over a record's fields finds the addresses among the texts.
	static const ValueType& FieldType()
	{
		static const ValueTypes::Scalar<std::string> type;
		return type;
	}

	std::string AssetGUID;
};

using TemplateReference = AssetReference<struct TemplateAssetKind>;
using DataAssetReference = AssetReference<struct DataAssetKind>;
using SpriteReference = AssetReference<struct SpriteAssetKind>;
using TextureReference = AssetReference<struct TextureAssetKind>;
using MaterialReference = AssetReference<struct MaterialAssetKind>;
using AudioClipReference = AssetReference<struct AudioClipAssetKind>;
using TextAssetReference = AssetReference<struct TextAssetKind>;
using AnimationControllerReference = AssetReference<struct AnimationControllerAssetKind>;
