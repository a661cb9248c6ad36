/*
 * Turns a card's rarity into a number for animators and a sound for its reveal.
 */
#include "menus/rewards/rarity_effects.h"

#include "audio/audio.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene_object.h"

void ShowRarity(SceneObject& object, Rarity rarity)
{
	// Inactive objects are included, so that parts shown later already have the right rarity.
	// Counting starts at Common, which gives 0.
	for (Animator* animator : object.FindAllBelow<Animator>(Search::IncludeInactive))
		animator->SetInt("Rarity", static_cast<int>(rarity) - static_cast<int>(Rarity::Common));
}

void PlayRaritySweetener(Rarity rarity)
{
	switch (rarity) {
	case Rarity::UnCommon:
		return Audio::Play("CardFlourishUncommon");
	case Rarity::Rare:
		return Audio::Play("CardFlourishRare");
	case Rarity::SuperRare:
		return Audio::Play("CardFlourishSuperRare");
	case Rarity::UltraRare:
		return Audio::Play("CardFlourishUltraRare");
	default:
		return;
	}
}
