#pragma once

#include "menus/modes/game_mode_button.h"

struct CampaignData;

// Leads to the screen of a campaign, whose record gives it its name, words and picture. Without that record it hides.
// By itself it is always open, as the training is. Its template is "modes/campaign_poster".
class CampaignGameModeButton : public GameModeButton {
public:
	void Init(std::function<void(GameType)> setGameType) override;
	Task<> UpdateUI() override;

	CampaignId campaignId = CampaignId::NoCampaign;

	// Chooses the tab to come back to.
	GameType gameType = GameType::Adventure;

	Ref<QM_TextUI> title;
	Ref<QM_TextUI> blurb;
	Ref<Image> campaignIcon;

	FIELDS_WITH_BASE(GameModeButton, campaignId, gameType, title, blurb, campaignIcon)

protected:
	void Clicked() override;

	const CampaignData* campaign = nullptr;
};

// A campaign that needs a level and perhaps another campaign, and shows how far the player has come in it.
class AdventureGameModeButton : public CampaignGameModeButton {
public:
	Task<> UpdateUI() override;

	// One that the content lacks locks nothing.
	CampaignId unlockPrerequisite = CampaignId::NoCampaign;

	Ref<QM_TextUI> completionRateTxt;
	Ref<SceneObject> completionTick;

	FIELDS_WITH_BASE(CampaignGameModeButton, unlockPrerequisite, completionRateTxt, completionTick)

protected:
	void MarkUnlocked() override;
	virtual void SetStats();
	void ShowCompletion(size_t done, size_t total);

private:
	void UpdatePrerequisiteLock();

	bool hasBegun = false;
};

// Counts the steps of all runs together.
class LunetAdventureGameModeButton : public AdventureGameModeButton {
protected:
	void SetStats() override;
};

// Counts the decks that have won the battleground, and its missions.
class LBAdventureGameModeButton : public AdventureGameModeButton {
public:
	Ref<QM_TextUI> missionStatTxt;
	Ref<SceneObject> missionsCompletePip;

	FIELDS_WITH_BASE(AdventureGameModeButton, missionStatTxt, missionsCompletePip)

protected:
	void SetStats() override;
};
