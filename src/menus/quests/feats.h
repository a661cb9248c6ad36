#pragma once

#include "engine/ui/toggle.h"
#include "menus/common/feat_select_button.h"
#include "menus/common/top_bar.h"
#include "menus/rewards/purchase_popups.h"
#include "menus/widgets/busy.h"

class ZuvPlayer;

// The trophy room: every feat, by category, and where its reward is claimed.
class Feats : public Menu {
public:
	// One for each of FeatArtData::FeatCategories.
	struct Tab {
		Ref<Toggle> toggle;
		Ref<NotificationPip> pip;
		Ref<SceneObject> group;

		// Its row is a FeatSelectButton.
		Ref<ItemList> container;

		FIELDS(Required(toggle), Required(pip), Required(group), Required(container))
	};

	Task<> OnOpen(MenuDataPtr openData) override;
	bool HasCustomEscKey() override { return errorPopup->TryClose(); }

	std::array<Tab, 5> tabs;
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
	void ShowFailure(const char* line, std::exception_ptr failure);
	Task<> ClaimFeat(Ref<FeatSelectButton> row);

	std::shared_ptr<ZuvPlayer> player;
	std::vector<Ref<FeatSelectButton>> featList;
};
