/*
 * Gives board tests a running match and short ways to put units on the player's side. The Add
 * methods play the same kind of event that the board receives in a match and then look the new
 * unit up by its id, so a test gets the view itself to inspect. Drag makes a card's placeholder
 * without moving the pointer; tests place it by calling the field.
 */
#pragma once

#include "data/all_data.h"
#include "data/card_id.h"
#include "ingame_ui/board/placeholder.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "simbridge/events/board_events.h"
#include "support/near.h"
#include "support/screen/match_screen_test.h"

// The player's first turn, on a board that the test fills by itself. The rules know nothing of these units.
class BoardTest : public MatchScreenTest {
protected:
	using Monkey = InGameUI::Monkey;
	using Plimp = InGameUI::Plimp;

	// These number different kinds of data, plimp blockers, monkey blockers and traps, so two of
	// them may be equal.
	static constexpr int kBarrier = 1, kChimney = 2, kWashingLine = 1;

	BoardTest() { StartMatch(); }

	int Own() const { return Bridge().GetClientPlayerNumber(); }
	int Other() const { return Bridge().GetOpponentPlayerNumber(); }
	PlayFieldUI& Field() const { return *Ui().clientUI->playFieldUI; }
	PlayFieldUI& FarField() const { return *Ui().opponentUI->playFieldUI; }
	Vector3 Slot(int slot) const { return Field().monkeyAnchors[slot]->WorldPosition(); }
	// Counts up, so that units made within one test don't share an id.
	ObjectId NewId() { return ObjectId(nextId++); }

	Monkey& AddMonkey(int slot)
	{
		const ObjectId id = NewId();
		Play(AddMonkeyToPlayFieldEvent{
			.playerNumber = Own(), .uniqueDataId = CardId::Deckhand, .id = id, .playFieldPosition = slot, .silent = true});
		return *Ref(Field().GetMonkey(id));
	}

	// The delay decides where the plimp stands on the track. Without a placeholder id, -1 is sent,
	// for a plimp that wasn't played from a dragged card.
	Plimp& AddPlimp(int delay, int placeholderId = -1)
	{
		const ObjectId id = NewId();
		Play(AddPlimpToPlayFieldEvent{.playerNumber = Own(),
			.cardId = CardId::Puffling,
			.plimpId = id,
			.placeholderId = placeholderId,
			.variables = {{VariableId::CurrentDelay, delay}}});
		return *Ref(Field().GetPlimp(id));
	}

	Placeholder& Drag(CardId card, const VariableMap& variables = {})
	{
		return *Ref(Field().AddCardPlaceholder(AllData::Get().allCardsData.GetCardWithId(card), {}, variables, {}));
	}

private:
	int nextId = 500;
};
