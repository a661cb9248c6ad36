/*
 * Plays a match through the pointer alone and checks that the rules answer each move as meant.
 * Move looks at what the screen is asking for and hands over to one handler, which notes the move
 * in lastMove and then clicks or drags. Meanwhile a listener on the bridge collects incoming
 * events in answers, and the handler searches these for the expected record. A missing answer or a
 * wrongly lit target ends the run with a ScriptError.
 */
#include "ingame_ui/whole_matches/pointer_driver.h"

#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/input/action_checks.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/pointer_places.h"
#include "ingame_ui/input/target_picker.h"
#include "ingame_ui/input/turn_controls.h"
#include "ingame_ui/panels/pre_match.h"
#include "ingame_ui/units/target.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/all_events.h"

namespace {

// Long enough for cards to reach their places.
constexpr TimeSpan kGlideTime = 400ms;

// Ending the turn is as likely as one in so many other actions, so that boards fill.
constexpr int kActionsPerEndOfTurn = 4;

// An empty span means that no target may be lit. Otherwise the span points into the entry, which
// has to outlive it.
std::span<const ObjectId> TargetsOf(const auto& entry)
{
	return entry.requiresATarget ? std::span<const ObjectId>(entry.validTargets) : std::span<const ObjectId>();
}

Vector2 DropPoint(ObjectId target)
{
	// The default id means no target, in which case the card or consumable is dropped on the open
	// board.
	return target == ObjectId::Default ? PointerPlaces::OnBoard() : PointerPlaces::OnTarget(target);
}

} // namespace

PointerDriver::PointerDriver(ScriptedPlayer& player, ClientUI& half, int seed)
	: player(player), half(half), bridge(half.bridge),
	  listener(bridge->OnSimEventReceived.Add([this](const SimEventPtr& event) { answers.push_back(event); })), random(seed)
{}

PointerDriver::~PointerDriver()
{
	// The listener captures this driver, so it must not stay registered after the driver is gone.
	bridge->OnSimEventReceived.Remove(listener);
}

bool PointerDriver::HasTheMove() const
{
	// There is something to do while the opening hand awaits confirmation, or during the game
	// until this player has ended the turn.
	return half.preGame->confirmHandBtn->Object().IsActiveInHierarchy() || (half.inGame->IsActive() && !half.hasEndedTurn);
}

void PointerDriver::Move()
{
	// Away from the hand, so that no raised card covers its neighbours.
	player.MoveTo({1, 1});
	player.Wait(kGlideTime);
	// Cleared after the wait, so that late events of the previous move are not taken for answers
	// to this one.
	answers.clear();
	// Open questions come before free play: Act runs only when no hand, preview or target choice
	// is pending.
	if (half.preGame->IsLayingOutCards())
		Mulligan();
	else if (half.cardPreviewUI->IsPreviewingCards())
		PickCard();
	else if (half.targetPicker->IsPicking())
		PickTargets();
	else
		Act();
}

void PointerDriver::Mulligan()
{
	if (random.Next(2) == 0) {
		lastMove = "keeping the hand";
		Click(half.preGame->confirmHandBtn->Object());
		return;
	}

	const Cards::Card& card = *AnyOf(half.handUI->GetCards());
	// Kept by value, because the card may have left the hand by the time the answer is checked.
	const CardId swapped = card.cardData->DataId;
	lastMove = "swapping " + card.cardData->name;
	player.Click(PointerPlaces::OnHandCard(card.id));
	player.Wait(kGlideTime);
	Click(half.preGame->mulliganBtn->Object());
	ExpectAnswer<MulliganCardEvent>([&](const MulliganCardEvent& answer) { return answer.cardDataId == swapped; });
}

void PointerDriver::PickCard()
{
	const Cards::Card& card = *AnyOf(half.cardPreviewUI->GetCards());
	lastMove = "picking " + card.cardData->name;
	player.Click(PointerPlaces::On(card.Object()));
	ExpectAnswer<UpdateActionsEvent>([](const UpdateActionsEvent&) { return true; });
}

void PointerDriver::PickTargets()
{
	const TargetPicker& picker = *half.targetPicker;
	ExpectLit(picker.Candidates());

	const ObjectId wanted = AnyOf(picker.Candidates());
	lastMove = "picking target " + ToString(wanted);
	// Evaluated again on each use, so it sees the effect of the click.
	const auto isPicked = [&] { return std::ranges::count(picker.Picked(), wanted) == 1; };
	// A candidate may already be picked, and then it is not clicked again. After the click the
	// pick is checked before it is confirmed.
	if (!isPicked())
		player.Click(PointerPlaces::OnTarget(wanted));
	if (!isPicked())
		throw ScriptError("A click on a candidate did not pick it");
	Click(picker.confirmBtn->Object());
	ExpectAnswer<LockPlayerInputsEvent>([](const LockPlayerInputsEvent&) { return true; });
}

void PointerDriver::Act()
{
	// A copy, since the answer to a move replaces the half's.
	const AvailableActions actions = half.availableActions;
	std::vector<std::function<void()>> moves;
	// Here the entry is a pointer and is captured by value. The loops over references may capture
	// by reference, since the entries live in the local copy until the chosen move has run.
	for (const PlayCard* entry : actions.CanPlayCards())
		moves.emplace_back([this, entry] { Play(*entry); });
	for (const AttackWithMonkey& entry : actions.canAttackWithMonkeys)
		moves.emplace_back([&] { Attack(entry); });
	for (const UseHeroAbility& entry : actions.canUseHeroAbility) {
		// An ability can be listed without being usable now, so it passes the same check as the
		// screen's own before it becomes a candidate.
		if (ActionChecks::CanUseHeroPower(actions, entry.abilityIndex))
			moves.emplace_back([&] { Use(entry); });
	}
	for (const UseConsumable* entry : actions.CanUseConsumable())
		moves.emplace_back([this, entry] { Use(*entry); });

	// With 3 possible moves this draws from 13 numbers, and one of them ends the turn. With no
	// moves it draws from 1 and always ends it, so AnyOf never gets an empty list.
	if (random.Next(static_cast<int>(moves.size()) * kActionsPerEndOfTurn + 1) == 0)
		EndTurn();
	else
		AnyOf(moves)();
}

ObjectId PointerDriver::ChooseTarget(const auto& entry)
{
	return entry.requiresATarget ? AnyOf(entry.validTargets) : ObjectId::Default;
}

void PointerDriver::Play(const PlayCard& entry)
{
	// The belt is closed before the card's position is read, so that the drag starts from where
	// the card lies afterwards.
	ShowConsumables(false);
	const Vector2 from = PointerPlaces::OnHandCard(entry.id);
	const CardData& card = *half.handUI->GetCard(entry.id)->cardData;
	const ObjectId target = ChooseTarget(entry);
	lastMove = fmt::format("playing {} on {}", card.name, target.value);

	// A monkey without a target may go to any slot, so one is chosen at random. A card that needs
	// a target is dropped on it instead.
	const bool choosesSlot = card.Type() == CardType::Monkey && !entry.requiresATarget;
	const int slot = random.Next(static_cast<int>(half.playFieldUI->monkeyAnchors.size()));
	Drag(from, [&] { return choosesSlot ? PointerPlaces::OnMonkeySlot(slot) : DropPoint(target); }, TargetsOf(entry));
	// The rules may refuse a card after it was dropped. A denial for this very card, followed up
	// by new actions, is accepted as a complete answer.
	if (WasCalledOff([&](const ISimEvent& event) {
			const auto* denied = event.As<PlayerPlayCardEvent>();
			return denied && denied->actionDenied && denied->cardObjectId == entry.id;
		}))
		return;
	ExpectAnswer<StartPlayCardEvent>([&](const StartPlayCardEvent& answer) { return answer.cardObjectId == entry.id; });
}

void PointerDriver::Attack(const AttackWithMonkey& entry)
{
	const ObjectId target = AnyOf(entry.validTargets);
	lastMove = fmt::format("attacking {} with {}", target.value, entry.id.value);
	// The whole list of valid targets is passed, not just the chosen one, because each of them
	// should light up during the drag.
	Drag(PointerPlaces::OnTarget(entry.id), [&] { return PointerPlaces::OnTarget(target); }, entry.validTargets);
	if (WasCalledOff([&](const ISimEvent& event) {
			const auto* cancelled = event.As<CancelAttackEvent>();
			return cancelled && cancelled->uniqueMonkeyId == entry.id && cancelled->targetId == target;
		}))
		return;
	ExpectAnswer<StartMonkeyAttackEvent>(
		[&](const StartMonkeyAttackEvent& answer) { return answer.uniqueMonkeyId == entry.id && answer.targetId == target; });
}

void PointerDriver::Use(const UseHeroAbility& entry)
{
	const ObjectId target = ChooseTarget(entry);
	lastMove = fmt::format("using ability {} on {}", entry.abilityIndex, target.value);
	const auto button = [&] { return PointerPlaces::OnAbility(entry.abilityIndex); };
	// An ability without a target is dragged from its button back to the same button. The button's
	// place is looked up each time, as it may have moved.
	Drag(button(), [&] { return entry.requiresATarget ? PointerPlaces::OnTarget(target) : button(); }, TargetsOf(entry));
	if (WasCalledOff([&](const ISimEvent& event) {
			const auto* denied = event.As<HeroStartUseAbilityEvent>();
			return denied && denied->actionDenied && denied->abilityIndex == entry.abilityIndex;
		}))
		return;
	// The same record type reports both a refusal and a start, so the flag has to be checked along
	// with the ability and target.
	ExpectAnswer<HeroStartUseAbilityEvent>([&](const HeroStartUseAbilityEvent& answer) {
		return !answer.actionDenied && answer.abilityIndex == entry.abilityIndex && answer.targetId == target;
	});
}

void PointerDriver::Use(const UseConsumable& entry)
{
	const ObjectId target = ChooseTarget(entry);
	lastMove = fmt::format("using consumable {} on {}", entry.id.value, target.value);
	// The belt has to be open before the consumable's position is read. Unlike a card or an
	// ability, a refused consumable counts as a failure here.
	ShowConsumables(true);
	Drag(PointerPlaces::On(half.GetConsumable(entry.id)->Object()), [&] { return DropPoint(target); }, TargetsOf(entry));
	ExpectAnswer<StartUseConsumableEvent>([&](const StartUseConsumableEvent& answer) {
		return !answer.actionDenied && answer.consumableId == entry.id && answer.targetId == target;
	});
}

void PointerDriver::ShowConsumables(bool shown)
{
	// The button toggles the belt, so clicking it in the wanted state would do the opposite.
	if (half.IsShowingConsumables() == shown)
		return;
	Click(half.showConsumables->Object());
	player.Wait(kGlideTime);
}

void PointerDriver::EndTurn()
{
	lastMove = "ending the turn";
	Click(half.turnControls->endTurnBtn->Object());

	// A rule may hold a turn open, but only once.
	const bool mayBeRefused = !std::exchange(endWasRefused, false);
	// When the Plimps attack, the match may end before the turn does.
	if (std::ranges::count(answers, PlimpStartAttackEvent::kType, &ISimEvent::Type) > 0)
		return;
	// The check also remembers a refusal for the next attempt. A first refusal is accepted and
	// sets the flag; if the next attempt is refused too, mayBeRefused is false and the move fails.
	ExpectAnswer<EndTurnEvent>([&](const EndTurnEvent& answer) {
		endWasRefused = answer.actionDenied;
		return !answer.actionDenied || mayBeRefused;
	});
}

void PointerDriver::Drag(Vector2 from, const std::function<Vector2()>& to, std::span<const ObjectId> legalTargets)
{
	// The destination is a function because it is asked twice: once to carry the object there and
	// again just before the release.
	TakeAndCarry(player, from, to());
	ExpectLit(legalTargets);
	if (inMidDrag) {
		inMidDrag();
		// Whatever the callback did, such as resizing the window, gets time to settle before the
		// drop point is read again.
		player.Wait(kGlideTime);
	}

	// The target may have walked on meanwhile.
	player.MoveTo(to());
	player.Release();
}

void PointerDriver::ExpectLit(std::span<const ObjectId> legalTargets) const
{
	for (const Target* view : InGameUI::Instance()->GetTargets()) {
		// Checks both directions: a legal target that is dark is as wrong as an illegal one that
		// is lit.
		if (view->IsHighlighted() != (std::ranges::count(legalTargets, view->GetId()) > 0))
			throw ScriptError(
				fmt::format("Target {} is wrongly {}", view->GetId().value, view->IsHighlighted() ? "lit" : "dark"));
	}
}

void PointerDriver::Click(const SceneObject& button)
{
	player.Click(ScriptedPlayer::PositionOf(button));
}

bool PointerDriver::WasCalledOff(auto isTheDenial) const
{
	// A denial alone is not enough; the rules must also have sent the actions that are possible
	// now.
	return std::ranges::any_of(answers, [&](const SimEventPtr& event) { return isTheDenial(*event); }) &&
		std::ranges::count(answers, UpdateActionsEvent::kType, &ISimEvent::Type) > 0;
}

template <SimEventRecord Record>
void PointerDriver::ExpectAnswer(auto isTheOneMeant) const
{
	// The order of the events does not matter. As gives null for another record type, so the
	// condition only ever sees the type asked for. Nothing is awaited here: the answer must have
	// arrived during the gesture.
	const bool came = std::ranges::any_of(
		answers, [&](const SimEventPtr& event) { return event->As<Record>() && isTheOneMeant(*event->As<Record>()); });
	if (!came)
		throw ScriptError(fmt::format("The rules did not answer with the {} that was meant", ToString(Record::kType)));
}
