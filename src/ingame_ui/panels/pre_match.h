#pragma once

#include "data/ids.h"
#include "engine/text/text.h"
#include "engine/ui/widget.h"
#include "ingame_ui/panels/hero_introduction.h"

#include <span>

class ClientBridge;
class HandUI;

namespace Cards {
class Card;
}

// What is shown until the turns begin: who goes first, both heroes, and the opening hand laid out for swapping. The rules
// decide every swap; this only asks, and mirrors the answers.
class PreMatch : public Component {
public:
	void Init(std::shared_ptr<ClientBridge> clientBridge, HandUI& hand);

	// The player has loaded the match. Says so if the opponent takes longer.
	Task<> AwaitOpponent();
	void MatchStart(std::span<const StartMatchPlayerValues> playerStartingValues, int playerIndex, bool isFirstPlayer);
	void LoadMatch();
	void WaitingForHandConfirmation(int mulliganCount, int mulliganMax, bool hasConfirmed);
	void UpdateMulliganCards(int mulliganCount, int mulliganMax);
	void PlayersReady();

	// Whether the hand lies in the row.
	bool IsLayingOutCards() const { return handConfirm->IsActiveInHierarchy(); }

	Ref<Text> firstTurnText;
	Ref<HeroIntroduction> playerHero;
	Ref<HeroIntroduction> opponentHero;
	Ref<Text> mulliganTimer;
	Ref<SceneObject> handConfirm;
	Ref<SceneObject> advice;
	Ref<SceneObject> mulliganBackground;
	Ref<Button> mulliganBtn;
	Ref<Text> mulliganCountTxt;
	Ref<Button> confirmHandBtn;
	Ref<SceneObject> waitingForOpponent;

	// The middle of the row of cards, how far apart they are, and how much the chosen one grows.
	Ref<SceneObject> mulliganCardHolder;
	float mulliganOffset = 1;
	float mulliganHoverScale = 1;

	FIELDS(firstTurnText, playerHero, opponentHero, mulliganTimer, handConfirm, advice, mulliganBackground, mulliganBtn,
		mulliganCountTxt, confirmHandBtn, waitingForOpponent, mulliganCardHolder, mulliganOffset, mulliganHoverScale)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	void ShowMulligan(bool shown);
	void ShowConfirmed(bool hasConfirmed);
	void ShowCountdown();
	void LayOutCards();
	void PlaceSwapButton();
	void MulliganCardClicked(Cards::Card& card);
	void ConfirmMulliganCardClicked();
	void ConfirmHand();

	std::shared_ptr<ClientBridge> bridge;
	bool hasBegun = false;
	Ref<HandUI> handUI;
	ListenerId grabListener = 0;
	ObjectId selectedMulliganCard;
};
