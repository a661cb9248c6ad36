/*
 * Shows the result of a match and controls how the player leaves it. Init hides the screen and
 * locks the exits, ShowEndGame reveals it with the outcome, and AwardedRewards unlocks the exits
 * and takes the skip button away. Each way out goes through Leave, which asks the callback given
 * to Init. The derived screens add a reason for the ending and a score.
 */
#include "ingame_ui/panels/end_game_ui.h"

#include "common/localisation/localization_manager.h"

namespace {

bool TryPress(Button* button)
{
	// A click made in code must respect what the pointer would meet, so hidden or locked buttons
	// are refused.
	if (!button || !button->Object().IsActiveInHierarchy() || !button->IsInteractable())
		return false;
	button->Click();
	return true;
}

} // namespace

void EndGameUI::Init(int clientPlayerNumber, std::function<bool(MatchExit)> exit, bool canEarnStatsAndXp)
{
	playerNumber = clientPlayerNumber;
	OnExit = std::move(exit);
	for (const Ref<Button>& button : exitBtns)
		Listen(button->onClick, [this] { Leave(MatchExit::EndGameRewards); });
	Listen(exitSkipBtn->onClick, [this] { Leave(MatchExit::SkipRewards); });

	SetExitsOpen(false);
	exitBtnDisabledObj->SetActive(true);
	exitSkipBtn->Object().SetActive(canEarnStatsAndXp);
	Object().SetActive(false);
}

void EndGameUI::ShowEndGame(const EndMatchEvent& end)
{
	const bool draw = end.endMatchWinner == EndMatchWinner::Draw;
	endGameDraw->SetActive(draw);
	endGameVictory->SetActive(IsVictory(end));
	endGameDefeat->SetActive(!draw && !IsVictory(end));
	Object().SetActive(true);
}

void EndGameUI::AwardedRewards()
{
	SetExitsOpen(true);
	exitSkipBtn->Object().SetActive(false);
	exitBtnDisabledObj->SetActive(false);
}

bool EndGameUI::HasCustomKey()
{
	// Before the rewards the exits are locked and only the skip button can react; afterwards it is
	// hidden and the first exit takes the key.
	return TryPress(exitSkipBtn) || (!exitBtns.empty() && TryPress(exitBtns.front()));
}

void EndGameUI::Leave(MatchExit way)
{
	// When the callback refuses, the buttons stay as they are and the player can try again.
	if (!OnExit(way))
		return;
	SetExitsOpen(false);
	exitBtnDisabledObj->SetActive(false);
}

void EndGameUI::SetExitsOpen(bool open)
{
	for (const Ref<Button>& button : exitBtns)
		button->interactable = open;
}

void StandardEndGameUI::ShowEndGame(const EndMatchEvent& end)
{
	EndGameUI::ShowEndGame(end);
	const std::string_view key = DescriptionKey(end);
	endGameDescription->Object().SetActive(!key.empty());
	endGameDescription->SetText(key.empty() ? "" : LocalizationManager::Instance().GetText(key));
}

std::string_view StandardEndGameUI::DescriptionKey(const EndMatchEvent& end) const
{
	if (end.endMatchWinner == EndMatchWinner::Draw)
		return {};

	const bool victory = IsVictory(end);
	// The order decides which reason wins: a match with both a disconnect and an empty deck is
	// told as a disconnect.
	if (end.wasDisconnect)
		return victory ? "VictoryDisconnect" : "";
	if (end.wasDeckOut)
		return victory ? "VictoryNoCards" : "DefeatNoCards";
	if (end.hasConceded)
		return victory ? "VictoryConcede" : "";
	if (!victory)
		return "DefeatNoHealth";
	return end.gameInfo.IsTutorial() ? "VictoryObjectiveComplete" : "VictoryNoHealth";
}

void BossEndGameUI::SetScore(int score, int previousBest)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	currentScore->SetText(texts.FormatInt(score));
	highScore->SetText(texts.FormatInt(std::max(score, previousBest)));
	// Only a better score counts as a record: 120 against 100 shows it, 100 against 100 does not.
	highScoreObject->SetActive(score > previousBest);
}

REGISTER_KINDS(StandardEndGameUI, BossEndGameUI);
