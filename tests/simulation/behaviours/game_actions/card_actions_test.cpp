/*
 * Checks actions that move cards between deck, hand and board or create new ones, with each row
 * run by ExpectCases on its own board. The zones show where a card ended up and which values it
 * kept, while the happenings show the order of records and events, which differs between similar
 * actions. Power tokens are created, given gold equal to their cost and played within the same
 * action. If such a token needs a target and has none, the card is removed again and the action is
 * refused.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// Asking for three cards from a deck of two gives both, and PlayerDeckEmpty is sent twice. A
// silent draw leaves out the "drawn" event. A searched draw takes the first match from the top and
// leaves the other cards in order. With checkHeroType the owner's hero decides, not the receiver:
// PinPrick belongs to Harrow, yet it goes to Pyralis.
TEST(CardActions, Drawing)
{
	// clang-format off
	ExpectCases({
		{"deck: Puffling Lookout",
			R"({"kind": "DrawCard", "cardVariable": "ConstantValueThree"})",
			"hand: Puffling Lookout; deck: -",
			"drawing Harrow, AddCardToPlayerHand, drawn Puffling, AddCardToPlayerHand, drawn Lookout, PlayerDeckEmpty, "
			"PlayerDeckEmpty"},
		{"their deck: Puffling Lookout",
			R"({"kind": "DrawCard", "targetGatherer": "TargetOpponentHero", "cardVariable": "ConstantValueOne",
				"silent": true})",
			"their hand: Puffling; their deck: Lookout", "drawing Pyralis, AddCardToOpponentHand"},
		{"deck: Puffling Lookout Hailstone Lookout",
			R"({"kind": "DrawSearchedCard", "cardVariable": "ConstantValueOne",
				"targetGatherer": {"kind": "AllTargetsOfTypes", "targetTypes": ["PlayerDeckCardMonkey"]}})",
			"hand: Lookout; deck: Puffling Hailstone Lookout", "AddCardToPlayerHand, drawn, PlayerDeckNearingEmpty"},
		{"deck: Puffling",
			R"({"kind": "DrawSearchedCard", "cardVariable": "ConstantValueThree", "targetGatherer": "@Deck"})",
			"hand: Puffling; deck: -", "AddCardToPlayerHand, drawn, PlayerDeckEmpty"},
		{"",
			R"({"kind": "DrawRandomTypedCard", "targetGatherer": "TargetOpponentHero", "cardVariable": "ConstantValueOne",
				"cardType": "Power", "checkHeroType": true})",
			"their hand: PinPrick", "created, AddCardToOpponentHand, draws 1"},
		{"", R"({"kind": "DrawRandomTypedCard", "cardVariable": "ConstantValueOne"})", "", ""},
	});
	// clang-format on
}

// With room for one card, AddCardToHand creates only that one and reports the hand full twice.
// GiveCard does nothing when the deck is empty. Copies start from the record, so BasicDamage=9 is
// lost. Each card put into the deck at random costs one draw. Positions go up in steps: the first
// Puffling goes to 2, the second to 4, and the third would need 6 in a deck of six cards, so it is
// not created.
TEST(CardActions, NewCards)
{
	// clang-format off
	ExpectCases({
		{"hero: Harrow(MaxHandSize=1)",
			R"({"kind": "AddCardToHand", "cardId": "Puffling", "countVariable": "ConstantValueThree",
				"overrideVariableLookup": [{"toCopy": "ConstantValueThree", "toOverride": "CurrentHealth"}]})",
			"hand: Puffling(CurrentHealth=3)", "created, AddCardToPlayerHand, PlayerHandFull, PlayerHandFull"},
		{"",
			R"({"kind": "AddCardToHand", "cardId": "Dewdrop", "countVariable": "ConstantValueTwo"})",
			"", "error Harrow: there is no card Dewdrop"},
		{"hero: Harrow(MaxHandSize=1); deck: Lookout",
			R"({"kind": "GiveCard", "card": "Puffling", "cardVariable": "ConstantValueTwo",
				"overideVariableLookup": {"CostToPlayCard": 0}})",
			"hand: Puffling(CostToPlayCard=0)", "AddCardToPlayerHand, created, PlayerHandFull"},
		{"", R"({"kind": "GiveCard", "card": "Puffling", "cardVariable": "ConstantValueOne"})", "", ""},
		{"deck: Lookout",
			R"({"kind": "AddCardToDeck", "cardId": "Puffling", "countVariable": "ConstantValueTwo"})",
			"deck: Puffling Puffling Lookout", "created, AddCardToPlayerDeck, created, AddCardToPlayerDeck, draws 2"},
		{"their hand: Lookout(target BasicDamage=9)",
			R"({"kind": "AddCopyOfCardToDeck", "targetGatherer": "TargetSelected", "countVariable": "ConstantValueOne"})",
			"their deck: Lookout", "created, AddCardToOpponentDeck, draws 1"},
		{"deck: Lookout Lookout Lookout Lookout",
			R"({"kind": "AddCardToDeckAtPosition", "cardId": "Puffling", "repeatCount": "ConstantValueThree",
				"indexPosition": "ConstantValueTwo"})",
			"deck: Lookout Lookout Puffling Lookout Puffling Lookout", "created, created"},
		{"hero: Harrow(CardIndex=-1); deck: Lookout",
			R"({"kind": "AddCardToDeckAtPosition", "cardId": "Puffling", "repeatCount": "ConstantValueOne",
				"indexPosition": "CardIndex"})",
			"", "error Harrow: a position"},
		{"slots: Lookout(BasicDamage=9)",
			R"({"kind": "CreateCardFromData", "targetGatherer": "@Monkeys",
				"overrideVariableLookup": [{"toCopy": "ConstantValueZero", "toOverride": "CostToPlayCard"}]})",
			"hand: Lookout(CostToPlayCard=0)", "created, AddCardToPlayerHand"},
	});
	// clang-format on
}

// A returned card is a new one made from the record, so BasicDamage=9 is gone, but Revive=0 is
// carried over from the Hailstone, whose record says 1. With a full hand the plimp still leaves
// the row and its card is lost. DestroyCard reports an error for a card in the deck and for an
// owner that is no card, and changes nothing.
TEST(CardActions, DiscardingAndReturning)
{
	// clang-format off
	ExpectCases({
		{"hand: Puffling Lookout", R"("ClearHand")", "hand: -", "RemoveCardFromHand 0 Puffling, RemoveCardFromHand 0 Lookout"},
		{"hand: Puffling(owner) Lookout", R"("DestroyCard")", "hand: Lookout", "RemoveCardFromHand 0 Puffling"},
		{"deck: Puffling(owner)", R"("DestroyCard")", "", "error Puffling: a rule needs a card in a hand"},
		{"", R"("DestroyCard")", "", "error Harrow: a rule needs a card"},
		{"slots: Lookout(owner BasicDamage=9)",
			R"("ReturnCardToHand")",
			"slots: -; hand: Lookout", "Removed, created, AddCardToPlayerHand"},
		{"row: Hailstone(owner Revive=0)",
			R"("ReturnCardToHand")",
			"row: -; hand: Hailstone(Revive=0)", "Removed, created, AddCardToPlayerHand"},
		{"hero: Harrow(MaxHandSize=0); row: Puffling(owner)", R"("ReturnCardToHand")", "row: -", "Removed, created, PlayerHandFull"},
	});
	// clang-format on
}

// These cards have no rule that takes their cost, so the gold given for it stays.
TEST(CardActions, PowerTokens)
{
	// clang-format off
	ExpectCases({
		{"",
			R"({"kind": "CreatePowerToken", "powerData": "PinPrick"})",
			"hero: Harrow(CurrentGold=1)",
			"created, AddCardToPlayerHand, StartPlayCard 0, UpdateActions, PlayerPlayCard 0 PinPrick 999999 0, "
			"RemoveCardFromHand, played PinPrick none 0 999999, EndPlayCard"},
		{"row: Puffling Hailstone",
			R"({"kind": "CreatePowerToken", "powerData": "Hiccup", "opponent": true, "targetGatherer": "@Plimps"})",
			"their hero: Pyralis(CurrentGold=2)",
			"created, AddCardToOpponentHand, StartPlayCard 1, OpponentPlayCard 1 Hiccup, RemoveCardFromHand, "
			"played Hiccup Puffling, played Hiccup Puffling, EndPlayCard"},
		{"",
			R"({"kind": "CreatePowerToken", "powerData": "Hiccup", "targetGatherer": "@Plimps"})",
			"", "created, AddCardToPlayerHand, RemoveCardFromHand, error Harrow: a rule needs a target, refused"},
	});
	// clang-format on
}

} // namespace
