#pragma once

#include "engine/ui/toggle.h"
#include "menus/widgets/kit.h"

// One page of quests or of feats.
struct GoalTab {
	Ref<Toggle> toggle;

	// How many of its goals wait for the player.
	Ref<NotificationPip> pip;
	Ref<SceneObject> group;

	// Its rows are QuestButtons or FeatSelectButtons.
	Ref<ItemList> container;

	FIELDS(Required(toggle), Required(pip), Required(group), Required(container))
};
