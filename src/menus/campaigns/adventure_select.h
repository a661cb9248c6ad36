#pragma once

#include "data/campaign_id.h"
#include "engine/ui/toggle.h"
#include "menus/framework/menu.h"
#include "menus/widgets/kit.h"

class CampaignTab;
struct CampaignData;

// All campaigns, by kind.
class AdventureSelect : public Menu {
public:
	struct AdventureSelectMenuData : MenuData {
		// The screen notes here what it shows, so that the way back ends there.
		mutable CampaignId selectedCampaign = CampaignId::NoCampaign;
	};
	using Record = std::shared_ptr<const AdventureSelectMenuData>;

	Task<> OnOpen(MenuDataPtr openData) override;
};

// One campaign of the list, with the panel that tells about it while it is selected.
class AdventureButton : public Component {
public:
	virtual void Init(AdventureSelect::Record menuData);
	void AdventureToggled(bool selected);

	// Without a record there is nothing to show.
	bool HasCampaign() const { return campaign != nullptr; }

	CampaignId campaignId = CampaignId::NoCampaign;
	Ref<Toggle> toggle;
	Ref<QM_TextUI> title;

	Ref<SceneObject> panel;
	Ref<QM_TextUI> panelTitle;
	Ref<QM_TextUI> description;
	Ref<Image> picture;

	// For a campaign that is free or bought, and for one that the store still has.
	Ref<Button> playButton;
	Ref<SceneObject> lockedObject;
	Ref<Button> lockedButton;

	FIELDS(campaignId, toggle, title, panel, panelTitle, description, picture, playButton, lockedObject, lockedButton)

protected:
	void OpenAdventure();

private:
	void OpenStore();
	void ShowCampaign();

	const CampaignData* campaign = nullptr;
	AdventureSelect::Record adventureSelectMenuData;
};

// One whose picture opens it too.
class DemoAdventureButton : public AdventureButton {
public:
	void Init(AdventureSelect::Record menuData) override;

	Ref<Button> demoButton;

	FIELDS_WITH_BASE(AdventureButton, demoButton)
};

// The campaigns of one kind, which are shown while its toggle is on.
class CampaignTab : public Component {
public:
	void Init(AdventureSelect::Record menuData);

	Ref<Toggle> toggle;
	std::vector<Ref<AdventureButton>> adventures;

	FIELDS(toggle, adventures)

private:
	void TabSelect(bool value);
	void ShowAdventures(bool isShown);
};

// A quiet place with nothing but the way back.
class SinglePlayer : public Menu {
protected:
	void OnCreate() override;
};
