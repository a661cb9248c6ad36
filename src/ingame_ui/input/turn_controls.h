#pragma once

#include "engine/ui/widget.h"

struct AvailableActions;

// The buttons that end or progress the turn, and the signs of whose turn it is.
class TurnControls : public Component {
public:
	enum class Whose { Nobody, Player, Opponent };

	void ShowTurn(Whose whose);
	void ShowActions(const AvailableActions& actions, bool hasEndedTurn);

	// The turn can neither end nor progress for the time being.
	void HoldBack(bool held);

	Ref<SceneObject> activePlayer;
	Ref<SceneObject> activeOpponent;
	Ref<SceneObject> endTurnObj;
	Ref<Button> endTurnBtn;

	// Says that nothing useful is left to do.
	Ref<SceneObject> endTurnGlow;

	// For maps on which a turn has steps.
	Ref<SceneObject> progressObj;
	Ref<Button> progressBtn;
	Ref<SceneObject> progressGlow;
	Ref<SceneObject> progressMarker;

	// At the end of the turn. Their attacks are then nothing that is left to do.
	bool monkeysAttackByThemselves = false;

	FIELDS(
		activePlayer, activeOpponent, endTurnObj, endTurnBtn, endTurnGlow, progressObj, progressBtn, progressGlow, progressMarker)

protected:
	void OnCreate() override;

private:
	void ShowButtons();

	bool mayEnd = false;
	bool mayProgress = false;
	bool isHeldBack = false;
	bool isDone = false;
};
