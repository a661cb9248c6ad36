#pragma once

#include "engine/input/pointer.h"
#include "menus/rewards/reward_entries.h"
#include "menus/widgets/kit.h"

class Tooltip;

// Hears that the pointer came over a reward's icon, or left it. The texts are ready to be shown.
using RewardHoverCallback = std::function<void(
	bool hovered, SceneObject* parent, std::string title, std::string description, const SpriteReference& icon)>;

// The icon of one reward; its template is "rewards/item". A click on it goes to whatever it lies in.
class RewardItem : public Component, public HoverHandler {
public:
	// An amount of 0 shows no number, and an empty reference leaves the picture as it is. Callbacks add up.
	void Init(int32_t amount, const SpriteReference& spriteRef, std::function<void(bool)> OnHovered = {});
	void Init(const RewardEntry& entry, RewardHoverCallback OnHovered);

	void OnPointerEnter(const PointerEvent&) override { onHovered(true); }
	void OnPointerExit(const PointerEvent&) override { onHovered(false); }

	Ref<QM_TextUI> count;
	Ref<Image> icon;

	// Names an entry.
	Ref<QM_TextUI> caption;

	FIELDS(count, icon, Optional(caption))

private:
	Event<bool> onHovered;
};

namespace RewardUtils {

// Adds an icon for each reward of a parsed group to the list, whose row is a RewardItem. It clears nothing.
void BuildRewardItems(const User::RewardGroup* rewardGroup, ItemList& rewardContainer, const RewardHoverCallback& OnHovered = {});

// Replaces the icons of the list, as soon as the group is parsed. A failure of that is logged.
void ShowRewards(
	std::shared_ptr<User::RewardGroup> rewardGroup, Ref<ItemList> rewardContainer, RewardHoverCallback OnHovered = {});

// Passes the hover on to the tooltip, for as long as that exists.
RewardHoverCallback ShowIn(Ref<Tooltip> tooltip);

} // namespace RewardUtils
