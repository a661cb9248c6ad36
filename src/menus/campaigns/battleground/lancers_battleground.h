#pragma once

#include "engine/ui/scroll_view.h"
#include "menus/campaigns/battleground/choice_roller.h"
#include "menus/campaigns/battleground/hero_picker.h"
#include "menus/campaigns/battleground/missions.h"
#include "menus/campaigns/battleground/run_widgets.h"
#include "menus/common/talking_heads.h"
#include "menus/framework/menu.h"

struct RandomStepData;

// Lancer Vane's battleground: a run of matches, with supply drops and talks between them. All that a run is lies in the save, so
// the screen goes on with it whenever it opens, and above all after each match.
class LancersBattleground : public Menu {
public:
	Task<> OnOpen(MenuDataPtr openData) override;

	const CampaignLancersBattlegroundData* campaign = nullptr;

	// The first is for the choice of a deck, the last for a run that was won.
	std::vector<const DialogueData*> dialogue;

	Ref<HeroPicker> heroPicker;
	Ref<SceneObject> runView;
	Ref<StepInfoPanel> stepInfo;
	Ref<Button> playBtn;
	Ref<RunHearts> hearts;
	Ref<ScrollView> scrollRect;

	// One for each place of the campaign's runs.
	std::vector<Ref<LancersCampaignStep>> steps;
	Ref<SceneObject> rewardChest;
	Ref<SceneObject> rewardClaimed;

	Ref<LancersInventory> inventory;
	Ref<LancersMissions> missions;
	Ref<ChoiceRoller> choiceRoller;
	Ref<TalkingHeads> talkingHeads;

	Ref<Button> showConfirmReset;
	Ref<SceneObject> resetPanel;
	Ref<Button> confirmReset;
	Ref<Button> cancelReset;

	Ref<RunEndPopup> losePopup;
	Ref<QM_TextUI> matchesWon;
	Ref<ItemList> wonLanterns;
	Ref<RunEndPopup> winPopup;
	Ref<SceneObject> rewardsGroup;
	Ref<ItemList> rewardList;
	Ref<Button> claimRewardsBtn;
	Ref<SceneObject> winRewardClaimed;
	Ref<PurchaseResult> purchaseFailed;
	Ref<BusyCover> loadingThrobber;

	FIELDS_WITH_BASE(Menu, campaign, dialogue, heroPicker, runView, stepInfo, playBtn, hearts, scrollRect, steps, rewardChest,
		rewardClaimed, inventory, missions, choiceRoller, talkingHeads, showConfirmReset, resetPanel, confirmReset, cancelReset,
		losePopup, matchesWon, wonLanterns, winPopup, rewardsGroup, rewardList, claimRewardsBtn, winRewardClaimed, purchaseFailed,
		loadingThrobber)

protected:
	void OnCreate() override;

private:
	enum class AtEndOfRun { No, Yes };

	RunSave& Run() const;

	// The run.
	void InitAdventure();
	void ShowRun();
	void InitSteps();
	void PlaySinglePlayerLevel();
	RandomStepData OpponentAt(int step) const;

	// What comes on arriving at a step, one thing after the other.
	void QueueArrival(int step);
	void CheckQueue();
	void FinishArrival();
	void AbandonArrival();
	void Talk(const DialogueData& talk, std::function<void()> next);

	// Its end.
	void Win();
	void Lose();
	void ShowHowFar();
	void ResetRun();
	Task<> SetupWinRewards();
	void KeepClaim();
	Task<> ShowPrize(const PlayableDeckData& deck);
	Task<> ClaimReward(const PlayableDeckData& deck, AtEndOfRun atEnd);
	Task<> CloseAfterPopups();
	std::vector<const PlayableDeckData*> GetProgressedDecks();

	std::shared_ptr<ZuvPlayer> player;
	std::deque<std::function<void()>> actionQueue;
	std::function<void()> afterDialogue;
	const PlayableDeckData* wonDeck = nullptr;
};
