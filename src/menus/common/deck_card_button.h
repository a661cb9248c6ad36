#pragma once

#include "common/localisation/localised_text.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"
#include "simbridge/model/deck_save_data.h"

struct CardData;

// A card of a deck, with its copies.
struct DeckEntry {
	const CardData* card = nullptr;
	int copies = 0;
};

// A deck's cards in the order of its lists: by cost, then by name. Ids without a card are left out.
std::vector<DeckEntry> ListCards(const OrderedMap<CardId, int>& cards);

// A row of a deck's list: one card with its copies, and the buttons that change those. Its template is "kit/deck_card".
class DeckCardButton : public Component {
public:
	using CardCallback = std::function<void(const CardData& card)>;

	// Each may be empty. Without an answer to IsEditingDeck the row is only to be looked at.
	struct Callbacks {
		CardCallback ShowCardInfo;
		CardCallback AddCard;
		CardCallback RemoveCard;
		std::function<bool()> IsEditingDeck;
		std::function<std::vector<CardId>()> GetBannedCards;
	};

	void Init(const CardData& card, Callbacks newCallbacks = {});
	void SetAmount(int amount);

	// Offers another copy only while the player owns one. Call it when that has changed.
	void UpdateMaxAmounts();

	// Shows that a copy has come.
	void TriggerNew() { animator->SetTrigger("CardAdded"); }

	const CardData& Card() const { return *cardData; }
	int Amount() const { return currentAmount; }

	Ref<Animator> animator;
	Ref<Button> cardButton;
	Ref<Button> addButton;
	Ref<Button> removeButton;
	Ref<Image> cardIcon;
	Ref<Image> background;
	Ref<QM_TextUI> cardName;
	Ref<QM_TextUI> amount;
	Ref<QM_TextUI> cost;
	Ref<SceneObject> bannedMarker;

	FIELDS(animator, cardButton, addButton, removeButton, cardIcon, background, cardName, amount, cost, Optional(bannedMarker))

protected:
	void OnCreate() override;

private:
	const CardData* cardData = nullptr;
	int currentAmount = 0;
	Callbacks callbacks;
};
