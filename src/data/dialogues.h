#pragma once

#include "common/records/asset_references.h"
#include "common/records/numbered.h"
#include "data/catalogue.h"

// Who is seen and who talks during a line.
NAMED_ENUM(TalkStates, int32_t, LeftOnly = 1, RightOnly, LeftTalkRightNoTalk, RightTalkLeftNoTalk, None);

// One of the two speakers of a line.
struct ActorData {
	std::string name;
	SpriteReference icon;

	FIELDS(name, icon)
};

// One line of a dialogue.
struct DialogueStepData : DataAsset {
	std::string text;
	SpriteReference background;
	ActorData leftActor;
	ActorData rightActor;
	TalkStates animatorState = TalkStates::LeftOnly;

	FIELDS(text, background, leftActor, rightActor, animatorState)
};

// A scripted talk between matches.
struct DialogueData : Numbered<int32_t> {
	std::vector<const DialogueStepData*> dialogueSteps;

	FIELDS_WITH_BASE(Numbered, dialogueSteps)
};

struct AllDialogueData {
	const DialogueData* GetDialogueById(int id) const { return allDialogues.Find(id); }

	Catalogue<DialogueData> allDialogues;
};
