#pragma once

#include "common/records/asset_references.h"
#include "data/ids.h"
#include "menus/widgets/kit.h"

// The picture that the player has of a hero: the master's, once the hero's card has been earned.
const SpriteReference& PortraitOf(HeroId hero);

// A hero's portrait in the gallery, with the level and the wins. It buys each level that the experience covers.
class HeroStatsRow : public Component {
public:
	void Init(HeroId newHeroId);

	// Ends when no further level is due.
	Task<> UpdateHeroAsync();

	HeroId heroId = HeroId::None;

	Ref<QM_TextUI> heroName;
	Ref<Image> heroImage;
	Ref<QM_TextUI> heroWins;

	// One of these shows, by whether the player owns the hero. The object's animator hears "Locked".
	Ref<SceneObject> unlockedObjects;
	Ref<SceneObject> lockedObjects;

	Ref<QM_TextUI> heroLevel;
	Ref<ProgressBar> heroXp;
	Ref<SceneObject> maxXpObject;

	FIELDS(heroName, heroImage, heroWins, unlockedObjects, lockedObjects, heroLevel, heroXp, maxXpObject)

private:
	// True when the next level is due.
	Task<bool> ShowLevel();
};
