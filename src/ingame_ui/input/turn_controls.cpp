/*
 * Works out from the legal actions which turn buttons may be pressed and keeps the results in
 * fields, so that HoldBack can switch the buttons without having the actions at hand. ShowActions
 * reads which turn sign is lit, so ShowTurn has to come first when the turn changes.
 */
#include "ingame_ui/input/turn_controls.h"

#include "ingame_ui/input/action_checks.h"

void TurnControls::OnCreate()
{
	ShowTurn(Whose::Nobody);
	ShowActions({}, true);
}

void TurnControls::ShowTurn(Whose whose)
{
	activePlayer->SetActive(whose == Whose::Player);
	activeOpponent->SetActive(whose == Whose::Opponent);
	endTurnGlow->SetActive(false);
}

void TurnControls::ShowActions(const AvailableActions& actions, bool hasEndedTurn)
{
	mayEnd = actions.isActivePlayer && !hasEndedTurn && actions.canEndTurn;
	isDone = activePlayer->IsActive() && !ActionChecks::HasGoodActions(actions, monkeysAttackByThemselves);
	mayProgress = actions.canProgress;
	endTurnObj->SetActive(actions.showEndTurn && !activeOpponent->IsActive());
	ShowButtons();

	progressObj->SetActive(actions.hasProgressLimiter);
	progressGlow->SetActive(actions.canProgress);
	progressMarker->SetActive(actions.canProgress);
}

void TurnControls::HoldBack(bool held)
{
	// The exchange stores the new value and yields the old, so only a real change touches the
	// buttons.
	if (std::exchange(isHeldBack, held) != held)
		ShowButtons();
}

void TurnControls::ShowButtons()
{
	endTurnBtn->interactable = mayEnd && !isHeldBack;
	progressBtn->interactable = mayProgress && !isHeldBack;
	endTurnGlow->SetActive(endTurnBtn->interactable && isDone);
}

REGISTER_KINDS(TurnControls);
