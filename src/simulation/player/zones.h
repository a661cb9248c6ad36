#pragma once

// Where a side's cards are. Each zone keeps its size in a variable of the hero, so that rules can read it.

#include "engine/core/ordered_map.h"
#include "simulation/objects/card.h"

struct DeckState;
struct GraveyardState;
struct HandState;
struct MonkeyCardData;
struct PlimpCardData;
struct PowerCardData;

// The draw pile; its top is the first card.
class Deck final : public PlayerObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Deck;

	Deck(Simulation::Player& player, OrderedMap<CardId, int> cardsSaveData);

	// Creates the cards in the order of the list, and shuffles them.
	void CreateCards();
	void LoadSaveState(const DeckState& saveState);
	void Shuffle();

	bool CanDraw() const { return !cards.empty(); }
	bool CanPreview(int index) const { return index >= 0 && index < std::ssize(cards); }

	// These take the card out, and return null when there is none. Cards on offer are left for the choice.
	Simulation::Card* DrawCard();
	Simulation::Card* DrawCard(ObjectId cardObjectId);

	Simulation::Card* PreviewCard(int index) const;

	// Never below the bottom card. The two numbers tell the screens which card of a batch this is.
	void AddCardInRandomPosition(Simulation::Card& card, int multiCardIndex, int multiCardTotal);

	// The screens see only the count change. A position beyond the deck is the bottom.
	void InsertCard(Simulation::Card& card, int position);
	void CardToBottom(ObjectId cardObjectId);

	std::vector<Simulation::Card*> cards;
	const OrderedMap<CardId, int> cardsSaveData;

private:
	Simulation::Card* Take(Simulation::Card* card);
	void UpdateCount();
};

// The cards that a player holds, oldest first. Its limit is for callers to mind.
class Hand final : public PlayerObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Hand;

	explicit Hand(Simulation::Player& player) : PlayerObject(player, ObjectKind::Hand) {}

	void LoadSaveState(const HandState& saveState);

	void AddCard(Simulation::Card& card, bool instant = false);

	// For a card that both screens show already.
	void AddCardFromPreview(Simulation::Card& card);
	void RemoveCard(Simulation::Card& card);

	bool HasCard(ObjectId cardObjectId) const { return FindCard(cardObjectId) != nullptr; }
	Simulation::Card* FindCard(ObjectId cardObjectId) const { return FindById(cards, cardObjectId); }

	std::vector<Simulation::Card*> cards;

private:
	void AnnounceArrival(Simulation::Card& card);
	void Recount();
};

// The records of what died or was spent, each kind in order of arrival.
class Graveyard final : public PlayerObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Graveyard;

	explicit Graveyard(Simulation::Player& player) : PlayerObject(player, ObjectKind::Graveyard) {}

	void LoadSaveState(const GraveyardState& saveState);

	void AddMonkey(const Simulation::Monkey& monkey);
	void AddPlimp(const Simulation::Plimp& plimp);
	void AddPower(const PowerCardData& powerData);

	// Each removes the oldest entry of that record.
	void RemoveMonkey(const MonkeyCardData& data);
	void RemovePlimp(const PlimpCardData& data);
	void RemovePower(const PowerCardData& data);

	// The same for a card of any kind, but the hero's counters stay as they are.
	void RemoveCard(const CardData& data);

	bool DoesCardExist(const CardData& data) const;
	int GetGraveyardSize() const;

	// Counts through the monkeys, then the Plimps, then the powers. Null beyond them.
	const CardData* GetCardData(int index) const;
	const PlimpCardData* GetTopmostPlimpCard() const { return plimps.empty() ? nullptr : plimps.back(); }

	std::vector<const MonkeyCardData*> monkeys;
	std::vector<const PlimpCardData*> plimps;
	std::vector<const PowerCardData*> powers;

private:
	bool Erase(const CardData& data);
};
