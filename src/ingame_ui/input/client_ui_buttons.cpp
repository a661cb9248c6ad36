// The local half's buttons.

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "engine/ui/toggle.h"
#include "ingame_ui/animation/screen_fit.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/turn_controls.h"
#include "ingame_ui/panels/message_display.h"
#include "menus/framework/menu_popups.h"
#include "simbridge/client/client_bridge.h"

namespace {

// The heights of the hand and the belt before the camera.
constexpr float kAtItsEdge = 0.36f;
// Far enough down that whichever of the two is put away is out of sight.
constexpr float kBelowTheScreen = -3;

} // namespace

// The concede button and both toggles may be absent from a screen, so each is tested before use.
// The turn buttons and the belt button are not, and must exist by now.
void ClientUI::BindButtons()
{
	Listen(turnControls->endTurnBtn->onClick, &ClientUI::EndTurnClicked);
	Listen(turnControls->progressBtn->onClick, &ClientUI::ProgressTurnClicked);
	Listen(showConsumables->onClick, [this] {
		Audio::PlayClick();
		ToggleConsumables();
	});
	UpdateBeltButton();
	if (concedeBtn)
		Listen(concedeBtn->onClick, &ClientUI::OpenConcedeConfirm);

	const MatchScreenServices& settings = MatchScreenServices::Get();
	if (toggleAutoAttackBtn) {
		toggleAutoAttackBtn->Object().SetActive(!tutorialGame);
		// The stored choice is filled in silently and before the listener is attached, so that
		// showing it neither writes the setting back nor sends anything over the bridge.
		toggleAutoAttackBtn->SetIsOnWithoutNotify(settings.IsAutoAttackEnabled());
		Listen(toggleAutoAttackBtn->onValueChanged, [this](bool on) {
			Audio::PlaySelect();
			MatchScreenServices::Get().SetAutoAttackEnabled(on);
			SendAutoAttack();
		});
	}
	if (toggleMobileScaleBtn) {
		toggleMobileScaleBtn->Object().SetActive(settings.IsMobile());
		toggleMobileScaleBtn->SetIsOnWithoutNotify(settings.UseMobileSettings());
		Listen(toggleMobileScaleBtn->onValueChanged, [](bool on) { MatchScreenServices::Get().SetUseMobileSettings(on); });
	}
}

// The tutorial teaches attacking by hand, whatever the player has chosen.
void ClientUI::SendAutoAttack()
{
	// The field is written first and the bridge is told from it, so both sides hold the same
	// value. In a tutorial that is false even with the setting on.
	turnControls->monkeysAttackByThemselves = !tutorialGame && MatchScreenServices::Get().IsAutoAttackEnabled();
	turnControls->ShowActions(allowedActions, hasEndedTurn);
	bridge->ToggleMonkeyAutoAttack(turnControls->monkeysAttackByThemselves);
}

void ClientUI::EndTurnClicked()
{
	Audio::Play("EndTurnClick");
	if (hasEndedTurn || InputController::IsInputLocked(InputLockType::EndTurn) || !availableActions.canEndTurn)
		return;

	// The second half of a doubled click must not end a turn that was given back.
	if (InputController::IsDoubledClick(lastTurnEnd))
		return;
	// Only an accepted click is timed. After one at 10.0 s, another at 10.3 s is dropped and one
	// at 10.5 s counts, since the window is 400 ms.
	lastTurnEnd = Clock::RealTimeSpan();
	GiveUpTurn();
	bridge->EndTurn();
}

void ClientUI::ProgressTurnClicked()
{
	Audio::PlayClick();
	if (hasEndedTurn || InputController::IsInputLocked(InputLockType::EndTurn))
		return;
	hasProgressed = true;
	bridge->ProgressTurn();
}

// Hand and belt trade places, so one is at the edge while the other is below. Going from hand to
// belt sets the hand to -3 and the belt to 0.36.
void ClientUI::ToggleConsumables()
{
	showingConsumables = !showingConsumables;
	showConsumablesAnim->SetBool("CardIcon", showingConsumables);
	handQMTransform->cameraPosition.y = showingConsumables ? kBelowTheScreen : kAtItsEdge;
	consumableQMTransform->cameraPosition.y = showingConsumables ? kAtItsEdge : kBelowTheScreen;
	handQMTransform->ForceUpdate();
	consumableQMTransform->ForceUpdate();
}

// Cards are seen as they are drawn.
void ClientUI::PutBeltAway()
{
	if (showingConsumables)
		ToggleConsumables();
}

void ClientUI::UpdateBeltButton()
{
	const bool holdsSome = consumableBeltUI->GetConsumableCount() > 0;
	showConsumables->Object().SetActive(holdsSome);
	// With its button hidden, an open but empty belt could not be closed by hand, and the cards
	// would stay below the screen.
	if (!holdsSome)
		PutBeltAway();
}

void ClientUI::OpenConcedeConfirm()
{
	if (HideOptionsMenu)
		HideOptionsMenu();

	// The popup can outlast this half. Its callbacks therefore hold a Ref, which tests false once
	// the half is destroyed, instead of a bare this.
	const Ref<ClientUI> self(this);
	const auto concede = [self] {
		if (self)
			self->ConcedeClicked();
	};
	const LocalizationManager& texts = LocalizationManager::Instance();
	const PopupContent question = {.title = texts.GetText("QuitInGameTitle"),
		.body = texts.GetText("QuitInGameDescription"),
		.right = {.text = texts.GetText("Yes"), .onClick = concede},
		.left = {.text = texts.GetText("No"), .onClick = [] {}}};
	MenuPopups::ShowGenericPopup(question, {.isTrue = [self] { return self && !self->gameOver; }});
}

void ClientUI::ConcedeClicked()
{
	Audio::PlayClick();
	// Permission is used up by the first confirmation, so a second one finds false and sends
	// nothing.
	if (!std::exchange(allowedActions.canConcede, false))
		return;

	// This replaces the whole lock, so whatever was held back before is released too.
	InputController::SetInputLock(InputLockType::None);
	concedeBtn->interactable = false;
	bridge->Concede();
	InGameUI::Instance()->messageObject->Silence();
	if (HideOptionsMenu)
		HideOptionsMenu();
}
