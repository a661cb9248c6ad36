/*
 * Holds a small campaign as JSON text. Its single step ties the other records together: it names
 * Welcome as the dialogue and Graduation as the player's effect, which completes the step and then
 * forces the win.
 */
#pragma once

// To lay over the shipped records: a first lesson that begins with three lines of dialogue, and is won by ending a turn.
constexpr int kLessonDialogue = 9001;
// The raw string cannot take in the constant above, so the 9001 of Welcome must be changed along
// with it. The step's name likewise has to agree in the action, in its own record and in the
// campaign's list.
constexpr const char* kLessonRecords = R"({
	"@Line": {"kind": "DialogueStepData",
		"leftActor": {"name": "Harrow.Name", "icon": "pictures/heroes/Harrow/figure.svg"},
		"rightActor": {"name": "Pyralis.Name", "icon": "pictures/heroes/Pyralis/figure.svg"}},
	"Welcome": {"kind": "Dialogue", "uniqueId": 9001, "dialogueSteps": [
		{"extends": "@Line", "text": "Harrow.Description", "animatorState": "LeftTalkRightNoTalk"},
		{"extends": "@Line", "text": "Pyralis.Description", "animatorState": "RightTalkLeftNoTalk"},
		{"extends": "@Line", "text": "Solenne.Description", "animatorState": "LeftOnly"}]},
	"Graduation": {"kind": "ChildObject", "uniqueId": 9000, "customTriggers": {
		"kind": "TurnEndTrigger", "ownerOnly": true, "actions": [
			{"kind": "CompleteCampaignStep", "campaign": "Campaign1", "campaignStep": "StarterCampaign1_Step1"},
			{"extends": "@OwnSideAction", "kind": "ForceHeroWin"}]}},
	"StarterCampaign1_Step1": {"kind": "StarterCampaignLevelStep", "playerHeroDataId": "Solenne", "opponentHeroDataId": "Pyralis",
		"opponentDeck": "@PyralisDeck", "playerEffects": "Graduation", "map": "LanternMarket", "dialogue": "Welcome"},
	"Campaign1": {"kind": "Campaign", "campaignSteps": "StarterCampaign1_Step1"}
})";
