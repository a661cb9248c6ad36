#pragma once

#include "common/localisation/localised_text.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"
#include "simbridge/model/deck_save_data.h"

// Whether the deck lists one of the cards, with however many copies.
bool HasBannedCard(const DeckSaveData& deck, const std::vector<CardId>& bannedCards);

// One of the player's decks in a list: its hero, name and cosmetics, which it follows while they are edited elsewhere.
// Its template is "kit/deck", to which the list adds a Toggle or a Button.
class DeckSelectButton : public Component {
public:
	using BannedCardsSource = std::function<std::vector<CardId>()>;
	using DeckCallback = std::function<void(const DeckSaveData& deck)>;

	// The edit button is shown only with a callback.
	void Init(const DeckSaveData& deck, BannedCardsSource getBannedCards = {}, DeckCallback onEditDeck = {});

	// Marks the deck anew as incomplete or banned, after its cards have changed.
	void UpdateDeck();

	// The player's own record; null once it is deleted.
	DeckSaveData* Deck() const;

	Ref<Image> heroIcon;
	Ref<Image> deckBack;
	Ref<QM_TextUI> deckName;
	Ref<SceneObject> bannedDeckObject;
	Ref<SceneObject> incompleteDeck;
	Ref<QM_TextUI> incompleteText;
	Ref<Button> editDeckBtn;

	// Each is hidden together with its parent.
	Ref<Image> petIcon;
	Ref<Image> platformIcon;

	FIELDS(heroIcon, deckBack, deckName, bannedDeckObject, Optional(incompleteDeck), Optional(incompleteText),
		Optional(editDeckBtn), Optional(petIcon), Optional(platformIcon))

protected:
	void OnCreate() override;
	void OnUpdate() override { FollowDeck(); }

private:
	struct Look {
		std::string name;
		HeroId hero = HeroId::None;
		CosmeticId cardBack = {};
		CosmeticId platform = {};
		CosmeticId pet = {};

		bool operator==(const Look&) const = default;
	};

	void FollowDeck();
	void ShowHero(HeroId hero);

	std::string deckId;
	std::optional<Look> shown;
	BannedCardsSource GetBannedCards;
	DeckCallback OnEditDeck;
};
