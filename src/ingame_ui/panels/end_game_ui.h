#pragma once

#include "engine/text/text.h"
#include "engine/ui/widget.h"
#include "ingame_ui/screen/match_screen_services.h"
#include "simbridge/events/match_flow_events.h"

// Says who won, and holds the ways out. These open once the rewards have been awarded.
class EndGameUI : public Component {
public:
	// The callback says whether the match is being left. Where there are rewards to wait for, the player may skip them.
	void Init(int clientPlayerNumber, std::function<bool(MatchExit)> exit, bool canEarnStatsAndXp);

	virtual void ShowEndGame(const EndMatchEvent& end);
	virtual void SetScore(int /*score*/, int /*previousBest*/) {}
	void AwardedRewards();

	// For Escape: presses the way out that is open, if there is one.
	bool HasCustomKey();

	Ref<SceneObject> endGameDraw;
	Ref<SceneObject> endGameVictory;
	Ref<SceneObject> endGameDefeat;
	std::vector<Ref<Button>> exitBtns;
	Ref<Button> exitSkipBtn;
	Ref<SceneObject> exitBtnDisabledObj;

	FIELDS(endGameDraw, endGameVictory, endGameDefeat, exitBtns, exitSkipBtn, exitBtnDisabledObj)

protected:
	bool IsVictory(const EndMatchEvent& end) const { return static_cast<int>(end.endMatchWinner) == playerNumber; }

private:
	void Leave(MatchExit way);
	void SetExitsOpen(bool open);

	std::function<bool(MatchExit)> OnExit;
	int playerNumber = 0;
};

// Adds why the match ended.
class StandardEndGameUI : public EndGameUI {
public:
	void ShowEndGame(const EndMatchEvent& end) override;

	Ref<Text> endGameDescription;

	FIELDS_WITH_BASE(EndGameUI, endGameDescription)

private:
	// Empty where the result says it all.
	std::string_view DescriptionKey(const EndMatchEvent& end) const;
};

// Adds the score of a boss battle.
class BossEndGameUI : public StandardEndGameUI {
public:
	void SetScore(int score, int previousBest) override;

	Ref<SceneObject> highScoreObject;
	Ref<Text> currentScore;
	Ref<Text> highScore;

	FIELDS_WITH_BASE(StandardEndGameUI, highScoreObject, currentScore, highScore)
};
