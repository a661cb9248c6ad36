#pragma once

#include "common/assets/resource_loader.h"
#include "engine/graphics/image.h"

// Shows the image's object exactly when there is a picture for it, and says whether there is.
inline bool ShowPicture(Image& image, const SpriteReference& picture)
{
	const bool present = !ResourceLoader::AddressOf(picture).empty();
	image.Object().SetActive(present);
	if (present)
		ResourceLoader::LoadSpriteFromSpriteReference(picture, &image);
	return present;
}
