#pragma once

#include "menus/common/feat_select_button.h"
#include "menus/common/top_bar.h"
#include "menus/quests/goal_tab.h"
#include "menus/rewards/purchase_popups.h"
#include "menus/widgets/busy.h"

class ZuvPlayer;

// The trophy room: every feat, by category, and where its reward is claimed.
class Feats : public Menu {
public:
	Task<> OnOpen(MenuDataPtr openData) override;

	// One for each of FeatArtData::FeatCategories.
	std::array<GoalTab, 5> tabs;
	Ref<TopBar> topBar;
	Ref<BusyCover> loadingThrobber;
	Ref<PurchaseResult> errorPopup;
	Ref<Tooltip> tooltip;

	FIELDS_WITH_BASE(Menu, tabs, topBar, loadingThrobber, errorPopup, tooltip)

protected:
	void OnCreate() override;

private:
	Task<> TrySetAllFeats();
	Task<> SetAllFeats();
	void AddFeat(const std::string& id, const Vessa::Texts& claimed);
	void ShowFeatTab(FeatArtData::FeatCategories category);
	void UpdatePips();
	Task<> Claim(Ref<FeatSelectButton> row);

	std::shared_ptr<ZuvPlayer> player;
	std::vector<Ref<FeatSelectButton>> featList;
};
