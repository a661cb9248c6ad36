#pragma once

#include "common/random/random.h"
#include "data/campaigns.h"
#include "engine/animation/animator.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/toggle.h"
#include "ingame_ui/cards/card.h"
#include "menus/campaigns/battleground/inventory.h"

// One thing that a crate offers: a card, or an item or potion with its words. Its template is "battleground/offer".
class CrateOffer : public Component {
public:
	void ShowItem(const RunItem& item);
	Task<> ShowCard(const CardData& card);
	void Hide() { Object().SetActive(false); }

	Ref<Toggle> toggle;
	Ref<LabelledItem> label;
	Ref<SceneObject> cardContainer;

	// Its own, which comes to the front while the pointer is over it.
	Ref<Canvas> canvas;

	FIELDS(toggle, label, cardContainer, canvas)

protected:
	void OnCreate() override;

private:
	void ShowKeywords();

	// What a card's keywords mean shows while the pointer is over it.
	Ref<Cards::Card> shownCard;
};

// A supply drop: crate after crate, from each of which the player takes one thing. The run has them once the last is done.
class ChoiceRoller : public Component {
public:
	using SupplyDrop = LancersCampaignStepInfoData::SupplyDropOption;

	// The seed decides about the items and potions that are offered, but not about the cards. A drop without crates is over at
	// once.
	void StartChoiceRoller(int seed, const SupplyDrop& drop);

	// Gives nothing, and is not completed.
	void Cancel();

	bool IsOpen() const { return rollerPanel->IsActive(); }

	// A listener may start the next drop.
	Event<> OnComplete;

	Ref<LancersInventory> inventory;
	Ref<SceneObject> rollerPanel;
	std::vector<Ref<CrateOffer>> offers;
	Ref<Button> confirmBtn;
	Ref<Button> skipBtn;
	Ref<QM_TextUI> title;

	// Hears the integer "CrateType", and the triggers "NewCrate" for another type and "Next" for the same.
	Ref<Animator> animator;

	FIELDS(inventory, rollerPanel, offers, confirmBtn, skipBtn, title, animator)

protected:
	void OnCreate() override;

private:
	// In the order in which they are opened.
	enum class Crate { Items, Cards, Potions };

	struct Offered {
		Crate crate = {};
		int id = 0;

		// As the reports have them.
		std::string name;
		int number = 0;
	};

	void GiveChoices(bool newType);
	void OfferCards();
	Task<> ShowCards(std::vector<const CardData*> cards);

	template <class Data>
	void OfferFrom(std::vector<const Data*>& pool);

	void AddOffer(int id, std::string name);
	void Preselect();
	void ConfirmChoice();
	void CheckNewOption();
	void Finish();
	void PotionDeleted(int id);
	void ShowSkip();

	std::vector<Crate> crates;
	int currentRepeat = 0;
	int repeatMax = 0;
	Random random;
	std::vector<const MatchEffectData*> itemPool;
	std::vector<const ConsumableData*> potionPool;
	std::vector<const CardData*> cardPool;

	// In this crate, in the whole drop, and those that were taken.
	std::vector<Offered> current;
	std::vector<Offered> offered;
	std::vector<Offered> chosen;

	// The place of what was taken last, which is chosen beforehand in the next crate.
	size_t highlightedIndex = 0;

	// Counts the crates, so that cards of an earlier one that still load are dropped.
	int crateNumber = 0;
};
