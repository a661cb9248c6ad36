#pragma once

#include "engine/ui/scroll_view.h"
#include "menus/campaigns/lunet/effect_select.h"
#include "menus/campaigns/lunet/step_views.h"
#include "menus/common/talking_heads.h"
#include "menus/framework/menu.h"
#include "menus/rewards/purchase_popups.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/tooltip.h"
#include "simbridge/model/player_info.h"

class ZuvPlayer;

// A picture that the tooltip explains.
class HoverPicture : public Button {
public:
	void Show(const SpriteReference& picture, Tooltip& tooltip, std::string title, std::string description);

	Ref<Image> icon;

	FIELDS_WITH_BASE(Button, icon)
};

// Lunet's adventure as one long map: a prologue, the way to the fork, and three branches. A run takes one of them, and gathers
// effects for the opponents, which mirror mode gives to the player too. Everything is rebuilt from the save when it opens.
class LunetTheAmazing : public Menu {
public:
	using Selection = LunetCampaignStep::Selection;

	// Leads by way of the choice of a deck to the lobby. The extra effects join those of the step, each once.
	static void PlaySinglePlayerLevel(CampaignId campaignId, CampaignStepId stepId,
		const std::vector<MatchEffectId>& extraPlayerEffects, const std::vector<MatchEffectId>& extraOpponentEffects);

	Task<> OnOpen(MenuDataPtr openData) override;

	// Closes what lies over the map.
	bool HasCustomEscKey() override;

	// For the selected match.
	std::vector<MatchEffectId> GetExtraPlayerActiveEffects() const;
	std::vector<MatchEffectId> GetExtraOpponentActiveEffects() const;

	Ref<Tooltip> tooltip;
	Ref<PurchaseResult> purchaseFailed;
	Ref<BusyCover> claiming;
	Ref<TalkingHeads> talkingHeads;
	Ref<AdventureEffectSelect> adventureEffect;

	Ref<ScrollView> scrollRect;
	Ref<Image> adventureBackground;

	// Lies before the step that the player has come to.
	Ref<SceneObject> barge;

	// Where the harbour ends.
	Ref<SceneObject> transformPoint;
	Ref<LunetChoiceStep> choiceStep;
	Ref<Button> lockSymbol;

	// How far from the middle the map stops at a step, as a share of its length: a tab covers the left side.
	float offset = 1 / 13.f;

	// The tab of a match.
	Ref<SceneObject> infoTab;
	Ref<QM_TextUI> infoTitle;
	Ref<QM_TextUI> infoSubheader;
	Ref<HoverPicture> heroIcon;
	Ref<HoverPicture> mapIcon;
	Ref<ItemList> effectsContainer;
	Ref<HoverPicture> randomEffectIcon;
	Ref<SceneObject> noEffects;
	Ref<SceneObject> stepLocked;
	Ref<Button> playBtn;
	Ref<Button> storeBtn;

	// The tab of a chest.
	Ref<SceneObject> rewardInfoTab;
	Ref<QM_TextUI> rewardTitle;
	Ref<QM_TextUI> rewardSubheader;
	Ref<ItemList> rewardContainer;
	Ref<Button> rewardClaim;
	Ref<SceneObject> rewardLocked;
	Ref<QM_TextUI> rewardClaimedBtn;

	Ref<SceneObject> choiceTab;
	Ref<SceneObject> lockTab;
	Ref<Button> lockStoreBtn;

	Ref<Toggle> mirrorMode;
	Ref<Button> resetBtn;
	Ref<SceneObject> resetConfirmPanel;
	Ref<SceneObject> adventureCompletePanel;
	std::vector<Ref<Button>> resetAdventureConfirmBtns;
	std::vector<Ref<Button>> resetAdventureCancelBtns;
	std::vector<Ref<Button>> adventureCompleteCancelBtns;

	FIELDS_WITH_BASE(Menu, tooltip, purchaseFailed, claiming, talkingHeads, adventureEffect, scrollRect, adventureBackground,
		barge, transformPoint, choiceStep, lockSymbol, offset, infoTab, infoTitle, infoSubheader, heroIcon, mapIcon,
		effectsContainer, randomEffectIcon, noEffects, stepLocked, playBtn, storeBtn, rewardInfoTab, rewardTitle, rewardSubheader,
		rewardContainer, rewardClaim, rewardLocked, rewardClaimedBtn, choiceTab, lockTab, lockStoreBtn, mirrorMode, resetBtn,
		resetConfirmPanel, adventureCompletePanel, resetAdventureConfirmBtns, resetAdventureCancelBtns,
		adventureCompleteCancelBtns)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	// The map.
	void ListenToPanels();
	void InitSteps();

	// The same in sight of the player: the barge and the map move to the new step.
	void SailOn();
	void DeselectAll();
	void SnapTo(const SceneObject& target);
	void CheckPrologueCompleted();
	void ShowBackground(float seconds);

	// The tabs, of which one is open at most.
	void StepToggled();
	void ShowTab(SceneObject* tab);
	void ShowInfo(const Selection& selection);
	void ShowOpponent(const CampaignLunetStepData& step);
	void ShowEffects(const CampaignLunetStepData& step, bool unlocked);
	void ShowRewardInfo(const Selection& selection, const CampaignLunetRewardStepData& chest);
	void ShowClaimed(const CampaignLunetRewardStepData& chest, bool isClaimed);
	void ShowRewards(const BankItem::Rewards& rewards);

	// A match.
	const CampaignLunetStepData& SelectedMatch() const;
	std::vector<MatchEffectId> RunEffectsOf(const CampaignLunetStepData& step) const;
	bool WantsAnotherEffect(const CampaignLunetStepData& step) const;
	void PlayClicked();
	void EndTalking();
	void StartMatch();

	// A chest.
	Task<> ClaimStepRewardAsync();
	void Claimed(const CampaignLunetRewardStepData& chest);

	void MirrorToggled(bool enabled);
	const LunetCampaignStep* WaitingChest() const;
	Task<> ResetAdventure();
	static void TogglePanel(SceneObject& panel);

	std::shared_ptr<ZuvPlayer> player;
	const CampaignLunetData* campaign = nullptr;
	std::vector<Ref<LunetCampaignStep>> steps;
	CampaignStepId activeStepId = CampaignStepId::NoCampaignStep;

	// The final chest can be opened, or has been.
	bool runCompleted = false;
	bool loadingSinglePlayerLevel = false;
};
