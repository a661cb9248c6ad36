/*
 * Steps through a dialogue from StartDialogue through ProgressDialogue to EndDialogue. A release
 * of the input either completes the rolling text or moves on by one line, and the one after the
 * last line ends the dialogue. The flag dialogueSkipped means that nothing is playing, so the end
 * is announced once, however it is reached.
 */
#include "menus/common/talking_heads.h"

#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/input/input.h"
#include "menus/framework/menu_popups.h"

namespace {

void SetActorData(const ActorData& actor, const TalkingHeads::Head& head)
{
	ResourceLoader::LoadSpriteFromSpriteReference(actor.icon, head.actorIcon);
	head.actorName->SetText(actor.name.empty() ? "" : LocalizationManager::Instance().GetText(actor.name));
}

} // namespace

void TalkingHeads::StartDialogue(int dialogueId)
{
	dialogue = AllData::Get().allDialogueData.GetDialogueById(dialogueId);
	// There is no early return: ProgressDialogue finds no dialogue and ends it, so that listeners
	// still hear of the end.
	if (!dialogue)
		QMDebug::LogErrorFormat("There is no dialogue with the id {}", dialogueId);
	dialogueStep = 0;
	dialogueSkipped = false;
	startFrame = Clock::FrameCount();
	Object().SetActive(true);
	ShowProcessing(false);
	ProgressDialogue();
}

void TalkingHeads::ProgressDialogue()
{
	if (dialogueSkipped || !dialogue || dialogueStep >= dialogue->dialogueSteps.size())
		return EndDialogue();

	const DialogueStepData& line = *dialogue->dialogueSteps[dialogueStep++];
	animator->SetInt("TalkStates", static_cast<int>(line.animatorState));
	// A line without a background keeps the one already there.
	if (line.background.RuntimeKeyIsValid()) {
		background->Object().SetActive(true);
		ResourceLoader::LoadSpriteFromSpriteReference(line.background, background);
	}
	SetActorData(line.leftActor, actors[0]);
	SetActorData(line.rightActor, actors[1]);
	textBox->SetRollingText(LocalizationManager::Instance().GetText(line.text));
}

void TalkingHeads::EndDialogue()
{
	if (std::exchange(dialogueSkipped, true))
		return;
	dialogueCompleted();
	// A listener may have destroyed this object or begun another dialogue, which clears the flag.
	// Hiding the box then would hide the new dialogue.
	if (!Exists() || !dialogueSkipped)
		return;
	if (turnOffOnComplete)
		Object().SetActive(false);
	else
		ShowProcessing(true);
}

void TalkingHeads::OnUpdate()
{
	// The click that began the dialogue is not meant for its first line, nor is one on a popup.
	if (!Input::WasReleased() || Clock::FrameCount() == startFrame || MenuPopups::IsPopupActive())
		return;
	if (textBox->textStarted || dialogueSkipped)
		textBox->InterruptRollingText();
	else
		ProgressDialogue();
}

void TalkingHeads::ShowProcessing(bool isProcessing)
{
	processing->SetActive(isProcessing);
	nextButton->SetActive(!isProcessing);
	skipButton->interactable = !isProcessing;
}

REGISTER_KINDS(TalkingHeads);
