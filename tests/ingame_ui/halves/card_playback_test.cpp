/*
 * Feeds made-up event records to the screen of a started match and checks what the views of both
 * players do with them. Play returns once its record has run, while Queue leaves the record to run
 * as the test waits, so a card in mid-flight is queued and looked at after a set time. Those times
 * hang together: an opponent's card is still held up at 1400 ms and is close to its slot at 1900
 * ms.
 */
#include "common/localisation/localised_text.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/graphics/camera.h"
#include "ingame_ui/board/placeholder.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/cards/hover_cards.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/halves/name_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "simbridge/events/all_events.h"
#include "support/near.h"
#include "support/screen/match_screen_test.h"

namespace {

// Records are made up here, under ids that the match has not reached.
class CardPlayback : public MatchScreenTest {
protected:
	static constexpr ObjectId kId{900};

	void SetUp() override { StartMatch(); }

	ClientUI& Own() const { return *Ui().clientUI; }
	PlayerUI& Other() const { return *Ui().opponentUI; }
	static CardId IdOf(std::string_view name) { return AllData::Get().allCardsData.allCards.Find(name)->DataId; }
	size_t CardViews() const { return Ui().Object().Root().FindAllBelow<Cards::Card>(Search::IncludeInactive).size(); }

	// Gives the opponent a card, and queues its play.
	void OpponentPlays(std::string_view name, int playFieldIndex, int chargesRemaining = 0)
	{
		// A card that came back with a charge is still in the hand, so it is not added twice when
		// a test plays it again.
		if (!Other().handUI->GetCard(kId))
			Play(AddCardToOpponentHandEvent{.playerNumber = Other().playerId, .cardObjectId = kId});
		Queue(OpponentPlayCardEvent{.playerNumber = Other().playerId,
			.cardObjectId = kId,
			.cardId = IdOf(name),
			.chargesRemaining = chargesRemaining,
			.playFieldIndex = playFieldIndex});
	}

	Cards::Card* ShownCard() const { return Other().playFieldUI->playedCardContainer->FindBelow<Cards::Card>(); }
};

TEST_F(CardPlayback, TheOpponentsCardIsHeldUpToBeReadAndLandsOnItsSlot)
{
	OpponentPlays("UmbrellaGuard", 3);
	Wait(1400ms);
	ASSERT_TRUE(ShownCard());
	EXPECT_EQ(ShownCard()->cardData->name, "UmbrellaGuard");
	EXPECT_TRUE(Near(ShownCard()->graphics->WorldPosition(), Other().playCardHolderRight->WorldPosition()));
	SaveScreenshot("opponent_plays");

	Wait(500ms);
	EXPECT_TRUE(Near(ShownCard()->graphics->WorldPosition(), Other().playFieldUI->monkeyAnchors[3]->WorldPosition(), 0.2f));
	WaitUntilIdle();
	EXPECT_FALSE(ShownCard());
}

TEST_F(CardPlayback, TheOpponentsMonkeysMakeRoomBeforeACardLandsAmongThem)
{
	constexpr ObjectId kInTheWay(901);
	Play(AddMonkeyToPlayFieldEvent{
		.playerNumber = Other().playerId, .uniqueDataId = IdOf("Deckhand"), .id = kInTheWay, .playFieldPosition = 3});
	OpponentPlays("Lamplighter", 0);
	WaitUntilIdle();
	Wait(500ms);

	// What marked the first card's place goes while the second is on its way.
	OpponentPlays("UmbrellaGuard", 3);
	// The card is still on its way at this time, so the monkey must have moved from anchor 3 to
	// anchor 4 before the landing.
	Wait(1800ms);
	EXPECT_TRUE(ShownCard());
	EXPECT_TRUE(Near(Other().playFieldUI->GetMonkey(kInTheWay)->Object().WorldPosition(),
		Other().playFieldUI->monkeyAnchors[4]->WorldPosition()));
}

TEST_F(CardPlayback, EveryCardSaysWhatOnlyTheMatchCanTell)
{
	// The number that is left depends on the match, so the card held up, the card in hand and the
	// hover card are checked for it separately.
	const auto countsDown = [](const Cards::Card* card) { return card && card->descriptionText->GetText().ends_with(" left)"); };
	OpponentPlays("Glassblower", 3);
	Wait(1400ms);
	EXPECT_TRUE(countsDown(ShownCard()));

	constexpr ObjectId kOwn(901);
	Play(AddCardToPlayerHandEvent{.playerNumber = Own().playerId, .cardObjectId = kOwn, .cardId = IdOf("Glassblower")});
	const Cards::Card* held = Own().handUI->GetCard(kOwn);
	EXPECT_TRUE(countsDown(held));
	Own().ShowHoverCard(kOwn, held->cardData, {}, {}, {}, {}, HoverCards::kNoMarker);
	EXPECT_TRUE(countsDown(Own().hoverCards->GetHoverCard(kOwn)));
}

TEST_F(CardPlayback, ACardThatTheOtherPlayerTakesIsHeldUpAndGoesNowhere)
{
	Play(StartPlayCardEvent{.playerNumber = Own().playerId, .cardObjectId = Own().handUI->GetCards().front()->id});
	// An index of -1 names no slot, so the card is held up but no placeholder may open in the row.
	OpponentPlays("Puffling", -1);
	Wait(1400ms);
	EXPECT_TRUE(ShownCard());
	EXPECT_FALSE(Other().Object().FindBelow<Placeholder>());
	WaitUntilIdle();
	Play(EndPlayCardEvent{.playerNumber = Own().playerId});

	const Cards::Card& own = *Own().handUI->GetCards().front();
	// The same with the sides exchanged: the opponent has begun a play when the player's own card
	// goes through, which is then held at the left holder.
	Play(StartPlayCardEvent{.playerNumber = Other().playerId, .cardObjectId = Other().handUI->GetCards().front()->id});
	Queue(PlayerPlayCardEvent{.playerNumber = Own().playerId, .cardObjectId = own.id});
	Wait(500ms);
	EXPECT_TRUE(Near(own.graphics->WorldPosition(), Own().playCardHolderLeft->WorldPosition()));
}

TEST_F(CardPlayback, TheOpponentsNextCardRisesWhileTheLastActIsTakenIn)
{
	// Given here so that OpponentPlays finds the card and adds nothing, which leaves the delay,
	// the start and the play queued in a row.
	Play(AddCardToOpponentHandEvent{.playerNumber = Other().playerId, .cardObjectId = kId});
	Queue(DelayEvent{1000});
	Queue(StartPlayCardEvent{.playerNumber = Other().playerId, .cardObjectId = kId});
	OpponentPlays("UmbrellaGuard", 3);
	// The delay runs for 1000 ms, yet the card is up at 600 ms, so its rise overlaps the rest of
	// the delay. At 400 ms it is not out yet.
	Wait(400ms);
	EXPECT_FALSE(ShownCard());
	Wait(200ms);
	EXPECT_TRUE(ShownCard());
}

TEST_F(CardPlayback, WhileTheOpponentsCardIsReadTheirPointerMovesAndAPressEndsIt)
{
	OpponentPlays("UmbrellaGuard", 3);
	Wait(300ms);
	const Cards::Card& next = *Other().handUI->GetCards().front();
	// The hover takes effect as soon as it is queued, with no step between, so it does not wait
	// behind the card that is being read.
	Queue(HoveredOverCardEvent{.playerNumber = Other().playerId, .cardObjectId = next.id});
	EXPECT_TRUE(next.animator->GetBool("Hover"));

	Click("historyButton");
	Wait(100ms);
	EXPECT_TRUE(ShownCard());
	player.Click({640, 400});
	player.Click({640, 400});
	// About 1100 ms have gone by since the play was queued. Left alone, the card would still be
	// held up at 1400 ms, so an idle queue here shows that the presses cut it short.
	Wait(700ms);
	EXPECT_TRUE(Ui().IsIdle());
	EXPECT_FALSE(ShownCard());
}

TEST_F(CardPlayback, AnOpponentsPlayMayNameAnySlotAndAChargeBringsTheCardBack)
{
	// The charge left over puts the card back in the hand, so one id serves for all nine plays. An
	// index of 1 << 30 is 1073741824, far past the end of the row, and has to be survived.
	for (const char* name : {"Lamplighter", "Puffling", "PinPrick"}) {
		for (const int index : {-1, 5, 1 << 30}) {
			OpponentPlays(name, index, 1);
			WaitUntilIdle();
			EXPECT_TRUE(Other().handUI->GetCard(kId)->Object().IsActive());
		}
	}
	Wait(3s);
	EXPECT_FALSE(Other().Object().FindBelow<Placeholder>());
}

TEST_F(CardPlayback, ClosingTheScreenEndsAnOpponentsPlayQuietly)
{
	OpponentPlays("Lamplighter", 0);
	// This falls after the reading and before the landing, so the screen closes with the play half
	// done. Running on for 3 s lets what was still pending come due, and getting through it is the
	// whole result.
	Wait(1700ms);
	CloseScreen();
	Wait(3s);
}

TEST_F(CardPlayback, ARefusedPlayReturnsTheCardAndEndsTheAction)
{
	Cards::Card& card = *Own().handUI->GetCards().front();
	// Puts the card in the state that a drag leaves behind, locked at the holder with an action
	// under way. The refusal has to undo both.
	card.handSpacer->SetLockedPosition(HandTransform::Of(*Own().playCardHolderLeft));
	Own().SetPerformingAction(true);

	Play(PlayerPlayCardEvent{
		.playerNumber = Own().playerId, .cardObjectId = card.id, .chargesRemaining = 255, .actionDenied = true});
	EXPECT_FALSE(card.handSpacer->IsLocked());
	EXPECT_FALSE(InGameUI::IsPerformingAction());

	// It may have gone from the hand while it was dragged.
	Play(PlayerPlayCardEvent{.playerNumber = Own().playerId, .cardObjectId = ObjectId(999), .actionDenied = true});
}

TEST_F(CardPlayback, APickedCardJoinsTheHandAndTheRestGoBackToTheDeck)
{
	const size_t before = CardViews();
	const int own = Own().playerId;

	// Offered again, each is still there once.
	for (const int id : {900, 901, 902, 900, 901, 902})
		Play(GivePlayerPreviewCardEvent{.playerNumber = own, .cardObjectId = ObjectId(id), .cardId = IdOf("Hailstone")});
	Wait(1s);
	SaveScreenshot("pick");

	Play(AddPreviewCardToPlayerHandEvent{.playerNumber = own, .cardObjectId = kId});
	// Id 77 was not offered and has to be passed over, while 901 and 902 go. Of the three offered
	// views one is left, in the hand, hence before + 1.
	Play(RemovePreviewCardEvent{.playerNumber = own, .cardId = {ObjectId(901), ObjectId(77), ObjectId(902)}});
	EXPECT_FALSE(Own().cardPreviewUI->IsPreviewingCards());
	EXPECT_EQ(CardViews(), before + 1);

	Wait(1s);
	const Cards::Card& picked = *Own().handUI->GetCard(kId);
	player.MoveTo(ScriptedPlayer::PositionOf(picked.Object()));
	EXPECT_TRUE(picked.handSpacer->IsHovered());
}

TEST_F(CardPlayback, OnlyTheFirstCardOfOnesOwnShuffleIsShownAtLength)
{
	const size_t before = CardViews();
	const auto timeOf = [&](auto record) {
		const double start = Clock::Time();
		Play(record);
		return Clock::Time() - start;
	};
	AddCardToPlayerDeckEvent own = {.playerNumber = Own().playerId, .cardObjectId = kId, .cardId = IdOf("Puffling")};

	EXPECT_NEAR(timeOf(own), 2.2, 0.15);
	// A higher index marks a further card of the same shuffle. Three cards would take about 2.2 +
	// 0.3 + 0.3 = 2.8 s.
	own.multiCardIndex = 1;
	EXPECT_NEAR(timeOf(own), 0.3, 0.15);
	EXPECT_NEAR(timeOf(AddCardToOpponentDeckEvent{.playerNumber = Other().playerId, .cardObjectId = kId}), 0.3, 0.15);
	EXPECT_EQ(CardViews(), before);
}

TEST_F(CardPlayback, RecordsAboutCardsWithoutAViewChangeNothing)
{
	const size_t before = CardViews();
	const int own = Own().playerId;
	Play(RemoveCardFromHandEvent{.playerNumber = own, .cardId = kId});
	Play(AddPreviewCardToPlayerHandEvent{.playerNumber = own, .cardObjectId = kId});
	Play(AddInfoEvent{.playerNumber = own, .targetObjectId = kId});
	EXPECT_EQ(CardViews(), before);
}

TEST_F(CardPlayback, AHandWarningGoesAfterItsTimeUnlessReplaced)
{
	Own().ShowHandMessage("HandFull");
	Wait(1s);
	Own().ShowHandMessage("DeckEmpty");
	// A message stays between 1 and 1.3 s. The first would run out before the check at 2 s, so its
	// timer must not hide the second, whose own time ends before 2.3 s.
	Wait(1s);
	EXPECT_TRUE(Own().handMessage->IsActive());
	EXPECT_EQ(Own().handFullText->GetText(), LocalizationManager::Instance().GetText("DeckEmpty"));
	SaveScreenshot("hand_warning");

	Wait(300ms);
	EXPECT_FALSE(Own().handMessage->IsActive());
}

TEST_F(CardPlayback, AHoverCardFollowsItsUnitAndGoesWithIt)
{
	Own().AddPlimp(IdOf("Hailstone"), kId, {}, {}, -1);
	Wait(1s);
	InGameUI::Plimp& plimp = *Own().playFieldUI->GetPlimp(kId);
	player.MoveTo(Camera::Main()->WorldToScreenPoint(plimp.GetPosition()).XY());
	Wait(1s);
	// A Ref turns false once its object is destroyed, which lets the last check ask about a card
	// that is gone.
	const Ref<Cards::Card> card = Own().hoverCards->GetHoverCard(kId);
	ASSERT_TRUE(card);

	plimp.UpdateVariable(VariableId::CurrentHealth, 2, -5);
	Wait(500ms);
	EXPECT_EQ(card->GetInt(VariableId::CurrentHealth), 2);
	SaveScreenshot("hover_card");

	Own().playFieldUI->KillTarget(&plimp);
	Wait(1s);
	EXPECT_FALSE(card);
}

TEST_F(CardPlayback, TheBeltStaysCentredAsConsumablesComeAndGo)
{
	const int own = Own().playerId;
	const int firework = AllData::Get().allConsumableData.GetConsumableWithName("PocketFirework")->uniqueId;
	for (const int id : {900, 901, 902})
		Play(AddConsumableToPlayerBeltEvent{.playerNumber = own, .consumableObjectId = ObjectId(id), .cosmeticDataId = firework});
	Play(RemoveConsumableFromPlayerBeltEvent{.playerNumber = own, .consumableObjectId = ObjectId(901)});
	Wait(1s);

	const ConsumableBeltUI& belt = *Own().consumableBeltUI;
	ASSERT_EQ(belt.GetConsumableCount(), 2);
	// Two items lie half a spacing either side of the middle, at (0 - 0.5) and (1 - 0.5) times the
	// spacing. With the removed one still counted, 900 would lie a whole spacing to the left.
	EXPECT_NEAR(belt.GetConsumable(ObjectId(900))->Object().localPosition.x, -belt.spacing / 2, 1e-3f);
	EXPECT_NEAR(belt.GetConsumable(ObjectId(902))->Object().localPosition.x, belt.spacing / 2, 1e-3f);

	Click("showConsumables");
	Wait(500ms);
	player.MoveTo(ScriptedPlayer::PositionOf(belt.GetConsumable(kId)->Object()));
	Wait(300ms);
	EXPECT_TRUE(belt.GetConsumable(kId)->descriptionText->Object().IsActiveInHierarchy());
	SaveScreenshot("belt");

	Own().StartTurn(2, own);
	EXPECT_FALSE(Own().IsShowingConsumables());
	Click("showConsumables");
	// The button and the open belt must outlast the first removal and go with the second, which
	// empties the belt.
	for (const int id : {900, 902}) {
		EXPECT_TRUE(Own().showConsumables->Object().IsActive() && Own().IsShowingConsumables());
		Play(RemoveConsumableFromPlayerBeltEvent{.playerNumber = own, .consumableObjectId = ObjectId(id)});
	}
	EXPECT_FALSE(Own().showConsumables->Object().IsActive() || Own().IsShowingConsumables());
}

TEST_F(CardPlayback, WhoeverWearsAPortraitHasThatFaceBesideTheName)
{
	using enum CosmeticId;
	auto& plate = dynamic_cast<PlayerNameUI&>(*Other().playerNameUI);
	// The portrait wins though the avatar comes first in the list. Without a portrait the plate
	// must go back to the avatar and not keep the old face.
	plate.SetStartingValues("Drizzle Corporal", std::array{AvatarMinion1, RedPlimpPortrait});
	EXPECT_EQ(plate.avatarImage->sprite.Address(), "pictures/cosmetics/RedPlimpPortrait.svg");
	plate.SetStartingValues("Squall Sergeant", std::array{AvatarMinion1});
	EXPECT_EQ(plate.avatarImage->sprite.Address(), "pictures/cosmetics/AvatarMinion1.svg");
}

TEST_F(CardPlayback, ATierWithoutAPictureShowsNoBadge)
{
	const auto& plate = dynamic_cast<PlayerNameUI&>(*Other().playerNameUI);
	for (const auto& [season, tier] : {std::pair(1, 9999), std::pair(1, -3), std::pair(77, 1)}) {
		Other().SetSeasonData(season, tier, 0);
		EXPECT_FALSE(plate.rankedTierObject->IsActive());
	}
}

} // namespace
