#pragma once

#include "engine/ui/toggle.h"
#include "menus/campaigns/battleground/deck_list.h"
#include "menus/campaigns/battleground/run.h"
#include "menus/rewards/hero_displays.h"

// A hero who can start a run, and how their decks stand. Its template is "battleground/hero_tab".
class HeroOptions : public Component {
public:
	using Decks = std::vector<const PlayableDeckData*>;

	void Init(const HeroData& hero, Decks decks);
	void UpdateMarkers();

	HeroId heroId = HeroId::None;
	Decks decks;

	Ref<Toggle> heroToggle;
	Ref<Image> heroIcon;
	Ref<SceneObject> lockPip;
	Ref<SceneObject> notificationPip;
	Ref<SceneObject> completed;

	FIELDS(heroToggle, heroIcon, lockPip, notificationPip, completed)
};

// One of the shown hero's decks. Its template is "battleground/deck_option".
class DeckOption : public Component {
public:
	void Init(const PlayableDeckData& newDeck);
	void UpdateMarkers();

	const PlayableDeckData* deck = nullptr;

	Ref<Toggle> toggle;
	Ref<Image> icon;
	Ref<QM_TextUI> deckName;
	Ref<SceneObject> completed;
	Ref<SceneObject> pip;
	Ref<SceneObject> deckLocked;

	FIELDS(toggle, icon, deckName, completed, pip, deckLocked)
};

// Where a run starts: a hero, and one of the decks that the campaign offers for them.
class HeroPicker : public Component {
public:
	void Open(const CampaignLancersBattlegroundData& campaign);

	// After a claim.
	void UpdateMarkers();

	// The run has its deck.
	Event<> onPickDeck;
	Event<const PlayableDeckData&> onClaim;

	// A row of HeroOptions.
	Ref<ItemList> heroOptions;
	Ref<Image> heroBanner;
	Ref<QM_TextUI> heroName;
	Ref<HeroAbilityInfoDisplay> heroAbilities;

	// A row of DeckOptions.
	Ref<ItemList> deckOptions;
	Ref<DeckCardList> cardList;
	Ref<QM_TextUI> deckWords;

	Ref<SceneObject> unlockPanel;
	Ref<QM_TextUI> unlockRequirementsTxt;
	Ref<ProgressBar> unlockProgress;

	Ref<Button> confirmBtn;
	Ref<Button> claimRewardBtn;

	// Both for a deck that comes with the adventure.
	Ref<SceneObject> storeMessage;
	Ref<Button> storeBtn;

	FIELDS(heroOptions, heroBanner, heroName, heroAbilities, deckOptions, cardList, deckWords, unlockPanel, unlockRequirementsTxt,
		unlockProgress, confirmBtn, claimRewardBtn, storeMessage, storeBtn)

protected:
	void OnCreate() override;

private:
	void ShowPanel(const HeroOptions& hero);
	void DeckSelected(const PlayableDeckData& deck);
	void ShowDeckState();
	void ChooseDeck();

	const PlayableDeckData* selected = nullptr;
};
