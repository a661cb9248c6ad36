#pragma once

#include "data/cards.h"

namespace Collection {

NAMED_ENUM(ShowOnlyCards, uint8_t, All, Monkeys, Plimps, Powers);

// The names are the keys of the texts.
NAMED_ENUM(CardSort, uint8_t, GoldCost, Name, Type, Attack, Keywords, Rarity, Set, Hero);

// Which cards to look for, and in which order.
struct CardQuery {
	ShowOnlyCards type = ShowOnlyCards::All;

	// None is every set.
	CardSet cardSet = CardSet::None;

	// What only other heroes may play is left out. None leaves out nothing.
	HeroId hero = HeroId::None;
	bool showNotOwned = false;

	// Each word is looked for in the name, the type, the rules and the hero. Those found earlier in this list come first.
	std::string text;

	CardSort sort = CardSort::GoldCost;
	bool descending = false;
};

// The name of the only hero who may use it. Empty when any may.
std::string GetCardHeroType(const CardData& card);

// Every card that a player may own. All that a search asks of them is worked out once, so that each key that is typed can go
// through the whole collection.
class CardShelf {
public:
	using Cards = std::vector<const CardData*>;

	// How many of a card the player has.
	using Copies = std::function<int(CardId)>;

	// Takes the installed cards, and their texts in the player's language.
	void Fill();

	Cards Find(const CardQuery& query, const Copies& copies) const;

	// Copies beyond the most that one may own do not count.
	int OwnedCopies(const Copies& copies) const;
	int MostCopies() const;

private:
	// Compared in this order. Descending turns round the middle two.
	struct SortKeys {
		float group = 0;
		float first = 0;
		float second = 0;
	};

	struct Facts {
		// The place of the text up to which every word is found.
		std::optional<size_t> Match(const std::vector<std::string>& words) const;

		const CardData* card = nullptr;

		// As a search reads them, in the order of their weight.
		std::array<std::string, 4> texts;

		std::array<SortKeys, 8> keys;
	};

	// By gold cost, then by name.
	std::vector<Facts> shelf;
};

} // namespace Collection
