#pragma once

#include "menus/framework/menu.h"
#include "menus/lobby/join_private_match_popup.h"
#include "menus/modes/game_mode_button.h"

struct DeckSaveData;

// A duel against whoever is searching too, or against the AI until the player has the level for that.
class DuelGameModeButton : public GameModeButton {
public:
	// What the deck choice is opened with for the duel that the player's level allows.
	static MenuDataPtr DeckChoice();

	// These open the lobby.
	static void OnRankedDuelDeckSelected(const DeckSaveData& deck);
	static void OnFakeRankedDuelDeckSelected(const DeckSaveData& deck);

	Task<> UpdateUI() override;

	Ref<QM_TextUI> opponentText;
	Ref<SceneObject> unavailableObject;
	Ref<SceneObject> unplayedGlow;

	FIELDS_WITH_BASE(GameModeButton, opponentText, unavailableObject, unplayedGlow)

protected:
	void Clicked() override;
};

// A match against a friend: one of the two creates it, and the other joins with its code.
class PrivateMatchGameModeButton : public GameModeButton {
public:
	// For a match to create.
	static MenuDataPtr DeckChoice();
	static void OnDeckSelected(const DeckSaveData& deck);

	void Init(std::function<void(GameType)> setGameType) override;
	Task<> UpdateUI() override;

	bool IsUnlocked() const;
	void JoinPrivateMatchClicked();

	Ref<QM_TextUI> blurb;
	Ref<Button> createPrivateMatchButton;
	Ref<Button> joinPrivateMatchButton;
	Ref<JoinPrivateMatchPopup> joinPrivateMatchPopup;

	FIELDS_WITH_BASE(GameModeButton, blurb, createPrivateMatchButton, joinPrivateMatchButton, joinPrivateMatchPopup)

private:
	void ShowServerNeeded();
	void CreatePrivateMatchClicked();
};
