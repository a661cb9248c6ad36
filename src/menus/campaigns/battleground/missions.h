#pragma once

#include "menus/common/feat_select_button.h"
#include "menus/rewards/purchase_popups.h"
#include "menus/widgets/busy.h"

class ZuvPlayer;

// The feats that the settings give to this screen. They can be claimed by whoever owns the adventure.
class LancersMissions : public Component {
public:
	Ref<Button> missionBtn;
	Ref<NotificationPip> notification;
	Ref<SceneObject> missionPanel;
	Ref<Button> closeButton;
	Ref<Button> backgroundButton;
	Ref<SceneObject> lockPanel;
	Ref<ItemList> missionContainer;
	Ref<BusyCover> busy;
	Ref<PurchaseResult> errorPopup;

	FIELDS(missionBtn, notification, missionPanel, closeButton, backgroundButton, lockPanel, missionContainer, busy, errorPopup)

protected:
	void OnCreate() override;

private:
	void Toggle();
	Task<> SetAllFeats();
	void AddFeat(const std::string& id, const Orvel::AchievementProgress& progress, FeatSelectButton::Claimed claimed);

	// Also sorts the feats.
	void UpdatePips();
	Task<> Claim(Ref<FeatSelectButton> feat);

	std::shared_ptr<ZuvPlayer> player;
	std::vector<Ref<FeatSelectButton>> missionList;
};
