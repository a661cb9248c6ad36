// The local half's buttons.

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "engine/ui/toggle.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/turn_controls.h"
#include "ingame_ui/panels/message_display.h"
#include "menus/framework/menu_popups.h"
#include "simbridge/client/client_bridge.h"

void ClientUI::BindButtons()
{
	Listen(turnControls->endTurnBtn->onClick, &ClientUI::EndTurnClicked);
	Listen(turnControls->progressBtn->onClick, &ClientUI::ProgressTurnClicked);
	if (concedeBtn)
		Listen(concedeBtn->onClick, &ClientUI::OpenConcedeConfirm);

	const MatchScreenServices& settings = MatchScreenServices::Get();
	if (toggleAutoAttackBtn) {
		toggleAutoAttackBtn->Object().SetActive(!tutorialGame);
		toggleAutoAttackBtn->SetIsOnWithoutNotify(settings.IsAutoAttackEnabled());
		Listen(toggleAutoAttackBtn->onValueChanged, [this](bool on) {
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
	bridge->ToggleMonkeyAutoAttack(!tutorialGame && MatchScreenServices::Get().IsAutoAttackEnabled());
}

void ClientUI::EndTurnClicked()
{
	Audio::Play("EndTurnClick");
	if (hasEndedTurn || InputController::IsInputLocked(InputLockType::EndTurn) || !availableActions.canEndTurn)
		return;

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

void ClientUI::OpenConcedeConfirm()
{
	if (HideOptionsMenu)
		HideOptionsMenu();

	const auto concede = [self = Ref<ClientUI>(this)] {
		if (self)
			self->ConcedeClicked();
	};
	const LocalizationManager& texts = LocalizationManager::Instance();
	MenuPopups::ShowGenericPopup({.title = texts.GetText("QuitInGameTitle"),
		.body = texts.GetText("QuitInGameDescription"),
		.right = {.text = texts.GetText("No"), .onClick = [] {}},
		.left = {.text = texts.GetText("Yes"), .onClick = concede}});
}

void ClientUI::ConcedeClicked()
{
	Audio::PlayClick();
	if (!availableActions.canConcede)
		return;

	InputController::SetInputLock(InputLockType::None);
	concedeBtn->interactable = false;
	availableActions.canConcede = false;
	bridge->Concede();
	InGameUI::Instance()->messageObject->Silence();
	if (HideOptionsMenu)
		HideOptionsMenu();
}
