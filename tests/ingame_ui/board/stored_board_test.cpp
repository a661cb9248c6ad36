/*
 * Feeds the board the records that rebuild a stored match, then looks each piece up by its id on
 * the side of the player named in the record. Variables carried by a record have to be on the
 * piece as well.
 */
#include "ingame_ui/board/board_test.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/events/stored_board_events.h"

namespace {

using StoredBoard = BoardTest;

TEST_F(StoredBoard, EachRecordPutsItsPieceOnItsOwnersSide)
{
	const ObjectId hero = NewId(), seen = NewId(), hidden = NewId(), monkey = NewId(), plimp = NewId();
	const VariableMap hurt = {{VariableId::CurrentHealth, 2}};
	Queue(LoadHeroEvent{.playerNumber = Other(), .heroObjectId = hero, .heroId = HeroId::Harrow, .variables = hurt});
	Queue(LoadCardInPlayerHandEvent{.playerNumber = Own(), .cardObjectId = seen, .cardId = CardId::Juggler});
	Queue(LoadCardInOpponentHandEvent{.playerNumber = Other(), .cardObjectId = hidden});
	Queue(LoadMonkeyEvent{.playerNumber = Other(), .uniqueDataId = CardId::Deckhand, .id = monkey, .playFieldPosition = 4});
	// The four records before this one are only queued, and the checks follow at once, so playing
	// this last one has to see them all through.
	Play(LoadPlimpEvent{.playerNumber = Own(), .cardId = CardId::Puffling, .plimpId = plimp, .variables = hurt});

	EXPECT_EQ(Ref(Ui().GetTarget(hero))->GetInt(VariableId::CurrentHealth), 2);
	EXPECT_NE(Ui().clientUI->handUI->GetCard(seen), nullptr);
	EXPECT_NE(Ui().opponentUI->handUI->GetCard(hidden), nullptr);
	EXPECT_EQ(Ref(FarField().GetMonkey(monkey))->boardIndex, 4);
	EXPECT_EQ(Ref(Field().GetPlimp(plimp))->GetInt(VariableId::CurrentHealth), 2);
}

} // namespace
