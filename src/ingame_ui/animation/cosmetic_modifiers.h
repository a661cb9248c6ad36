#pragma once

// The parts of a hero's display that follow its owner's cosmetics.

#include "data/cosmetics.h"
#include "engine/graphics/image.h"
#include "ingame_ui/animation/animated_object.h"

class CosmeticModifier : public Component {
public:
	virtual Task<> UpdateCosmetics(std::vector<CosmeticId> activeCosmetics) = 0;

	// What it has made that should move with the hero, if anything.
	virtual AnimatedObject* GetAnimated() const { return nullptr; }
};

// Makes the first pet among the cosmetics.
class CosmeticPetEnabler : public CosmeticModifier {
public:
	Task<> UpdateCosmetics(std::vector<CosmeticId> activeCosmetics) override;
	AnimatedObject* GetAnimated() const override { return pet; }

	Ref<SceneObject> petContainer;

	FIELDS(petContainer)

private:
	Ref<AnimatedObject> pet;
};

// Puts the first platform among the cosmetics in the place of the template's own.
class CosmeticPlinthSwapper : public CosmeticModifier {
public:
	Task<> UpdateCosmetics(std::vector<CosmeticId> activeCosmetics) override;
	AnimatedObject* GetAnimated() const override { return animatedPlinth; }

	Ref<SceneObject> plinth;
	Ref<SceneObject> plinthParent;

	FIELDS(plinth, plinthParent)

private:
	Ref<AnimatedObject> animatedPlinth;
};

// Shows the first portrait among the cosmetics in the place of the hero's own figure, below the first overlay.
class CosmeticPortrait : public CosmeticModifier {
public:
	Task<> UpdateCosmetics(std::vector<CosmeticId> activeCosmetics) override;

	Ref<SceneObject> ownFigure;
	Ref<Image> portrait;
	Ref<Image> portraitOverlay;

	FIELDS(ownFigure, portrait, portraitOverlay)
};

// Marks the parts of a hero that are left out where it is shown outside a match.
class RemoveInRewardsScreen : public Component {};
