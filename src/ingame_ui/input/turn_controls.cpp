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
	const bool mayEnd = actions.isActivePlayer && !hasEndedTurn && actions.canEndTurn;
	endTurnObj->SetActive(actions.showEndTurn && !activeOpponent->IsActive());
	endTurnBtn->interactable = mayEnd;
	endTurnGlow->SetActive(mayEnd && activePlayer->IsActive() && !ActionChecks::HasGoodActions(actions));

	progressObj->SetActive(actions.hasProgressLimiter);
	progressBtn->interactable = actions.canProgress;
	progressGlow->SetActive(actions.canProgress);
	progressMarker->SetActive(actions.canProgress);
}

REGISTER_KINDS(TurnControls);
