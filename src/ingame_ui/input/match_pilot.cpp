/*
 * Plays a match to its end through the pointer, one action for each turn of a loop: AwaitMove
 * blocks until the player may act or the match is over, then Move chooses a single action and
 * carries it out. Nothing is kept between moves, so each decision is read anew from the screen and
 * its available actions. The points to press come from PointerPlaces. A wait that runs out, or a
 * thing that cannot be reached, ends the run with a ScriptError.
 */
#include "ingame_ui/input/match_pilot.h"

#include "engine/app/survey.h"
#include "engine/graphics/screen.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/action_checks.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/pointer_places.h"
#include "ingame_ui/input/target_picker.h"
#include "ingame_ui/input/turn_controls.h"
#include "simbridge/client/client_bridge.h"

namespace {

constexpr TimeSpan kLongestWait = 5min;

// Long enough for cards and monkeys to reach their places.
constexpr TimeSpan kGlideTime = 500ms;

// A lone player with the storm above never lasts this long.
constexpr int kMostRounds = 60;

// The records that answer a move come one by one, so for a while a card that has left the hand is still on offer.
bool IsAnswered(const ClientUI& half)
{
	// An empty list counts as answered, so a turn with nothing to play is not held up.
	return std::ranges::all_of(
		half.availableActions.CanPlayCards(), [&](const PlayCard* card) { return half.handUI->GetCard(card->id) != nullptr; });
}

bool HasMove(const InGameUI& screen)
{
	// A choice switches the bell off.
	const ClientUI& half = *screen.clientUI;
	return screen.IsIdle() && IsAnswered(half) && screen.ActivePlayer() == screen.Bridge().GetClientPlayerNumber() &&
		(half.turnControls->endTurnBtn->IsInteractable() || half.cardPreviewUI->IsPreviewingCards() ||
			half.targetPicker->IsPicking());
}

template <class Entries>
const PlayCard* BestOf(const Entries& cards)
{
	// Of equal weights the first listed wins. An empty list gives null, which lets Move fall
	// through to the hero's ability.
	const auto best = std::ranges::max_element(cards, {}, &PlayCard::playWeight);
	return best == cards.end() ? nullptr : *best;
}

} // namespace

void MatchPilot::PlayToTheEnd()
{
	// A round below zero means that the match is set up but has not begun.
	const auto hasBegun = [] { return InGameUI::IsInitialized() && InGameUI::Instance()->CurrentRound() >= 0; };
	if (!player.AwaitClicking(hasBegun, {"confirmMap", "confirmHandBtn"}, kLongestWait))
		throw ScriptError("no match begins");
	while (AwaitMove()) {
		// Round 60 may still be played; the first move in round 61 throws.
		if (InGameUI::Instance()->CurrentRound() > kMostRounds)
			throw ScriptError("the match does not end");
		Move();
	}
}

bool MatchPilot::AwaitMove()
{
	const InGameUI& screen = *InGameUI::Instance();
	// The condition has a side effect: when checked while a message is up, it clicks the middle of
	// the screen. The end of the match satisfies it too, or the wait after the last move would run
	// into the time limit.
	const auto isAsked = [&] {
		if (Survey::Find("messageObject"))
			player.Click(Screen::Size() / 2);
		return screen.HasEnded() || HasMove(screen);
	};
	if (!player.Await(isAsked, kLongestWait))
		throw ScriptError("the player's turn does not come");
	return !screen.HasEnded();
}

void MatchPilot::Move()
{
	// Away from the hand, so that no raised card covers its neighbours.
	player.MoveTo({1, 1});
	player.Wait(kGlideTime);
	// During the wait a message may have come up or the move may have gone, so both are checked
	// again. Returning leaves it to PlayToTheEnd to wait anew.
	if (Survey::Find("messageObject") || !HasMove(*InGameUI::Instance()))
		return;

	// A copy, since the answer to a move replaces the half's.
	const ClientUI& half = *InGameUI::GetClientUI();
	const AvailableActions actions = half.availableActions;
	const UseHeroAbility* ability = ActionChecks::CanUseHeroPower(actions, 1);
	// The order of the branches is the order of play. Open choices come first, and the turn ends
	// only when no attack, card or ability is left.
	if (half.cardPreviewUI->IsPreviewingCards())
		player.Click(PointerPlaces::On(half.cardPreviewUI->GetCards().at(0)->Object()));
	else if (half.targetPicker->IsPicking())
		PickTargets(half);
	else if (!actions.canAttackWithMonkeys.empty())
		Attack(actions.canAttackWithMonkeys.front());
	else if (const PlayCard* card = BestOf(actions.CanPlayCards()))
		Play(half, *card);
	else if (ability && ability->requiresATarget)
		Drag(PointerPlaces::OnAbility(1), PointerPlaces::OnTarget(ability->validTargets.front()));
	else if (ability)
		player.Click(PointerPlaces::OnAbility(1));
	else
		player.Click(ScriptedPlayer::PositionOf(half.turnControls->endTurnBtn->Object()));
	player.Wait(kGlideTime);
}

void MatchPilot::PickTargets(const ClientUI& half)
{
	player.Click(PointerPlaces::OnTarget(half.targetPicker->Candidates().front()));
	player.Click(ScriptedPlayer::PositionOf(half.targetPicker->confirmBtn->Object()));
}

void MatchPilot::Attack(const AttackWithMonkey& attack)
{
	Drag(PointerPlaces::OnTarget(attack.id), PointerPlaces::OnTarget(attack.validTargets.front()));
}

void MatchPilot::Play(const ClientUI& half, const PlayCard& card)
{
	const Vector2 from = PointerPlaces::OnHandCard(card.id);
	const PlayFieldUI& field = *half.playFieldUI;
	// A monkey goes to the slot numbered by how many already stand, wrapped round to stay in
	// range: with 7 anchors, 3 monkeys give slot 3 and 7 monkeys give slot 0.
	if (card.requiresATarget)
		Drag(from, PointerPlaces::OnTarget(card.validTargets.front()));
	else if (half.handUI->GetCard(card.id)->cardData->Type() == CardType::Monkey)
		Drag(from, PointerPlaces::OnMonkeySlot(static_cast<int>(field.GetAllMonkeys().size() % field.monkeyAnchors.size())));
	else
		Drag(from, PointerPlaces::OnBoard());
}

void MatchPilot::Drag(Vector2 from, Vector2 to)
{
	// This leaves the pointer pressed, so the release is what drops the thing.
	TakeAndCarry(player, from, to);
	player.Release();
}
