/*
 * Puts sprites into images as they arrive. Each image's object gets one SpriteReleaser, which
 * holds the newest load, so that a later request replaces an earlier one and a late answer to the
 * old one is ignored. FadeIn then works on the image alone, frame by frame.
 */
#include "common/assets/resource_loader.h"
#include "common/runtime/scene_object_extensions.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/image.h"

namespace {

constexpr float kFadeSeconds = 0.1f;

void OnSpriteLoaded(const Sprite& sprite, Image& image, bool fadeIn)
{
	image.sprite = sprite;
	if (fadeIn)
		ResourceLoader::FadeIn(&image, kFadeSeconds);
	else
		image.color.a = 1;
}

// Owns the newest load into its object's image, and gives it back by ending with the object.
class SpriteReleaser : public Component {
public:
	Task<> Load(SpriteReference reference, Ref<Image> image, bool mayFade)
	{
		// Also a load that is refused outright puts an end to the one before.
		toRelease.Release();
		const auto handle = toRelease = ResourceLoader::LoadAsync(reference);
		// An image that already shows a picture keeps it until the new one comes, so only an empty
		// one is made transparent and faded.
		const bool fadeIn = mayFade && handle.Loading() && !image->sprite.GetPicture();
		if (fadeIn)
			image->color.a = 0;

		const Sprite sprite = co_await handle;
		// The image is tested first because toRelease lives on the same object. A handle that
		// differs means that a newer request has taken over.
		if (image && toRelease == handle)
			OnSpriteLoaded(sprite, *image, fadeIn);
	}

private:
	LoadHandle<Sprite> toRelease;
};

} // namespace

void ResourceLoader::LoadSpriteFromSpriteReference(const SpriteReference& reference, Image* image, bool forceNoFade)
{
	LoadSpriteFromSpriteReferenceAsync(reference, image, forceNoFade).IgnoreFailure();
}

Task<> ResourceLoader::LoadSpriteFromSpriteReferenceAsync(const SpriteReference& reference, Image* image, bool forceNoFade)
{
	// Without a valid key the image stays as it is, and so does a load already running for it.
	if (!image || !image->Exists() || !reference.RuntimeKeyIsValid())
		return {};
	const bool inInterface = image->Object().FindAbove<Canvas>() != nullptr;
	return GetComponentOrAdd<SpriteReleaser>(image->Object()).Load(reference, image, inInterface && !forceNoFade);
}

Task<> ResourceLoader::FadeIn(Ref<Image> image, float seconds)
{
	while (image && image->color.a < 1) {
		// With 0.1 seconds and frames of 0.02, each step is 0.2, so the fade takes about five
		// frames. A hidden image gets a step of 1 and is done in one.
		const float step = image->Object().IsActiveInHierarchy() ? Clock::UnscaledDeltaTime() / seconds : 1;
		image->color.a = std::min(image->color.a + step, 1.f);
		co_await NextFrame();
	}
}
