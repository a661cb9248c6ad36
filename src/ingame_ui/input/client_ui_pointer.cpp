// The local half's frame: who may take hold of what, and what becomes of it.

#include "audio/audio.h"
#include "engine/input/pointer.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/cards/hover_cards.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/input/action_checks.h"
#include "ingame_ui/input/aim.h"
#include "ingame_ui/input/grabs.h"
#include "ingame_ui/input/refusal_note.h"
#include "ingame_ui/input/target_picker.h"
#include "ingame_ui/input/turn_controls.h"
#include "ingame_ui/panels/ability_description.h"
#include "ingame_ui/panels/side_panels.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "menus/framework/menu_popups.h"

void ClientUI::BindGrabs()
{
	Listen(handUI->onGrabbedCard, &ClientUI::OnGrabbedCard);
	Listen(playFieldUI->onGrabbedMonkey, &ClientUI::OnGrabbedMonkey);
	Listen(heroUI->onGrabbedHero, &ClientUI::OnGrabbedHeroAbility);
	Listen(consumableBeltUI->onGrabbedConsumable, &ClientUI::OnGrabbedConsumable);
}

void ClientUI::OnUpdate()
{
	if (gameOver || !InGameUI::IsInitialized())
		return;

	UpdateBell();
	UpdatePress();
	if (!grab && !IsChoosing() && InputController::IsInputDownThisFrame())
		TapBoard();
	if (grab)
		UpdateGrab();
	if (targetPicker->IsPicking())
		targetPicker->UpdateTargetPicking();
	UpdateHighlights();
	UpdateHovers();
}

// A choice may hold the turn back. The bell then says so, where a click would do nothing.
void ClientUI::UpdateBell()
{
	const bool isHeld = InputController::IsInputLocked(InputLockType::EndTurn);
	turnControls->HoldBack(isHeld);
	if (!isHeld || hasEndedTurn || !InputController::IsInputDownThisFrame())
		return;

	const std::vector<SceneObject*> hits = InputController::GetEventSystemRaycastResults();
	if (!hits.empty() && hits.front()->IsWithin(turnControls->endTurnBtn->Object()))
		refusalNote->Show(IsChoosing() ? Refusal::ChooseFirst : Refusal::NotNow);
}

bool ClientUI::IsChoosing() const
{
	return targetPicker->IsPicking() || cardPreviewUI->IsPreviewingCards();
}

bool ClientUI::MayGrab(InputLockType action)
{
	if (gameOver || grab)
		return false;
	if (hasEndedTurn)
		Refuse(Refusal::NotYourTurn);
	else if (IsChoosing())
		Refuse(Refusal::ChooseFirst);
	else
		return !InputController::IsInputLocked(action);
	return false;
}

void ClientUI::UpdatePress()
{
	if (!InputController::IsInputDown())
		pressMissed = false;
	else if (InputController::IsInputDownThisFrame())
		pressMissed |= Pointer::ObjectAt(InputController::GetInputPosition(false)) == &playAreaCollider->Object();
	if (slidesFrom && (!InputController::IsInputDown() || PointerTravel::Since(*slidesFrom).y >= CardGrab::kRise))
		slidesFrom.reset();
}

// For what the pointer has come to. A press that missed by a little goes to the first thing on the way; after one on something
// else, the pointer only strays over the rest.
bool ClientUI::TakePress()
{
	return std::exchange(pressMissed, false) || InputController::IsInputDownThisFrame();
}

void ClientUI::Refuse(Refusal refusal, Cards::Card* card)
{
	// A pointer that only slides over something has asked for nothing, and one on a candidate picks it.
	const bool isPicking = targetPicker->IsPicking() && Aim(true).AnyTarget();
	if (!InputController::IsInputDownThisFrame() || isPicking)
		return;
	Audio::Play("Refused");
	if (!card || !card->PointAtRefusal())
		Tell(refusal);
}

// Beside the description of what was pressed.
void ClientUI::Tell(Refusal refusal) const
{
	const std::vector<ConsumableUI*> belt = consumableBeltUI->GetConsumables();
	const bool isOnBelt =
		std::ranges::any_of(belt, [](const ConsumableUI* consumable) { return consumable->consumableBtn->IsPointerOver(); });
	refusalNote->Show(
		refusal, isOnBelt ? RefusalNote::kAboveDescription : RefusalNote::kAbovePointer, &heroDescription->Object());
}

// Sliding along the hand changes the card, also past one that is too dear. Cards that are drawn meanwhile only push another one
// under the pointer.
bool ClientUI::SlidesAlongHand() const
{
	const Vector2 travel = slidesFrom ? PointerTravel::Since(*slidesFrom) : Vector2();
	return std::abs(travel.x) >= CardGrab::kRise && travel.y < CardGrab::kRise;
}

void ClientUI::OnGrabbedCard(Cards::Card& card)
{
	if (&card == currGrabbedCard)
		return;

	// A card that was sent stays locked until its answer is shown, and must not be sent twice. A press on it is meant for the
	// monkey that comes there. One that is still being drawn is locked too.
	if (card.handSpacer->IsLocked()) {
		pressMissed |= &card == sentCard && InputController::IsInputDownThisFrame();
		return;
	}
	if (SlidesAlongHand())
		CancelGrab();
	else if (slidesFrom || !TakePress())
		return;
	slidesFrom = InputController::GetInputPosition(false);
	if (!MayGrab(InputLockType::PlayCard))
		return;
	if (!ActionChecks::CanPlayCard(availableActions, card.id)) {
		Refuse(handUI->RefusalOf(card), &card);
		return;
	}

	grab = std::make_unique<CardGrab>(*this, card);
	currGrabbedCard = card;
	card.ToggleMarkers(false);
	PreviewCard(&card);
	onGrabbedCard(card.cardData->DataId);
}

void ClientUI::OnGrabbedMonkey(InGameUI::Monkey& monkey)
{
	if (!TakePress() || !MayGrab(InputLockType::AttackWithMonkey))
		return;
	const Refusal refusal = Refusals::OfMonkey(monkey.Variables());
	const bool mayYetAttack = monkey.isNew && refusal == Refusal::NoTarget;
	if (!mayYetAttack && !ActionChecks::CanAttackWithMonkey(availableActions, monkey.GetId())) {
		Refuse(refusal);
		return;
	}
	Audio::PlaySelect();
	grab = std::make_unique<MonkeyGrab>(*this, monkey);
}

void ClientUI::OnGrabbedHeroAbility(int abilityIndex)
{
	// A pointer that strays over the buttons on its way elsewhere must not spend Plimptonium.
	if (!InputController::IsInputDownThisFrame() || !MayGrab(InputLockType::UseHeroPower))
		return;
	if (abilityIndex == lastTap.first && InputController::IsDoubledClick(lastTap.second))
		return;
	lastTap = {0, Clock::RealTimeSpan()};
	heroUI->PressAbility(abilityIndex);
	if (ActionChecks::CanUseHeroPower(availableActions, abilityIndex))
		grab = std::make_unique<AbilityGrab>(*this, abilityIndex);
	else if (!sentUses.Has(abilityIndex))
		Refuse(Refusals::OfAbility(
			availableActions, abilityIndex, HeroAbility::Of(*heroUI->ArtData(), abilityIndex), heroUI->Variables()));
}

void ClientUI::OnGrabbedConsumable(ConsumableUI& consumable)
{
	if (!InputController::IsInputDownThisFrame() || !MayGrab(InputLockType::UseConsumable))
		return;
	if (ActionChecks::CanUseConsumable(availableActions, consumable.id))
		grab = std::make_unique<ConsumableGrab>(*this, consumable);
	else
		Refuse(Refusals::OfConsumable(availableActions, consumable.id));
}

void ClientUI::UpdateGrab()
{
	// What was held when another window came to the front must not be played where the pointer was.
	const bool isLost = !InputController::IsInputDown() && !InputController::IsInputReleasedThisFrame();
	const bool isCovered = MenuPopups::IsPopupActive() || InGameUI::Instance()->sidePanels->IsAnyOpen();
	if (hasEndedTurn || isLost || isCovered || Input::WasPressed(PointerButton::Right) || !grab->MayGoOn()) {
		CancelGrab();
		return;
	}

	const bool wasDragging = grab->IsDragging();
	grab->Follow();
	if (grab->IsDragging() && !wasDragging)
		HideHovers();
	if (InputController::IsInputDown())
		return;

	if (!grab->TryUse()) {
		const std::optional<Refusal> advice = grab->Advice();
		CancelGrab();
		if (advice)
			Tell(*advice);
		return;
	}
	SetPerformingAction(true);
	sentCard = currGrabbedCard;
	EndGrab();
}

bool ClientUI::CallOff()
{
	const bool held = grab != nullptr;
	CancelGrab();
	return held;
}

void ClientUI::CancelGrab()
{
	if (!grab)
		return;
	grab->Return();
	if (currGrabbedCard)
		currGrabbedCard->ToggleMarkers(true);
	EndGrab();
}

void ClientUI::EndGrab()
{
	grab.reset();
	playFieldUI->ClearTargetingMarker();
	if (!currGrabbedCard && !currGrabbedCard.WasDestroyed())
		return;

	if (currHoveredCard.Get() == currGrabbedCard.Get())
		currHoveredCard = {};
	currGrabbedCard = {};
	PreviewCard(currHoveredCard);
	onReleasedCard();
}

void ClientUI::SetPerformingAction(bool value)
{
	awaitingAnswer = value;
	if (value)
		HideHovers();
}

void ClientUI::UpdateHighlights()
{
	if (grab)
		highlights.Show(grab->Targets(), grab->AimedAt());
	else
		highlights.Show(targetPicker->Candidates(), targetPicker->AimedAt());
}

void ClientUI::TapBoard()
{
	if (!isHoveringGraveInfo)
		cardsInfoPanel->SetActive(false);
	if (InputController::IsPointerOverUIElement(Layers::kInterface))
		return;

	const Aim aim(true);
	const auto hits = [&](auto test) {
		return std::ranges::any_of(aim.hits, [&](const RayHit& hit) { return test(hit.collider->Object()) != nullptr; });
	};
	if (aim.AnyTarget())
		return;
	if (hits([](const SceneObject& object) { return object.FindAbove<Cards::Card>(); }))
		ShowHand();
	else if (hits([](const SceneObject& object) { return object.GetComponent<HandUI>(); }))
		handUI->ShowingHand() ? HideHand() : ShowHand();
	else if (aim.IsOver(playAreaCollider))
		HideHand();
}

void ClientUI::ShowHand()
{
	if (!handUI->GetCards().empty())
		handUI->ShowHand();
}

void ClientUI::HideHand()
{
	handUI->HideHand();
}

void ClientUI::StartTargetPicking(std::vector<ObjectId> availableTargets, ObjectId pickerSource, int maxTargetCount, bool upto)
{
	CancelGrab();
	targetPicker->StartTargetPicking({.availableTargets = std::move(availableTargets),
		.pickerSource = pickerSource,
		.maxPickCount = maxTargetCount,
		.targetUpto = upto});
}

void ClientUI::StopTargetPicking()
{
	targetPicker->StopTargetPicking();
}
