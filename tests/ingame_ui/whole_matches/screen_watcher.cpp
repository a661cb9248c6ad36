/*
 * Collects, as text, the differences between what the views hold and the state of the match, one
 * half at a time. Each HalfWatcher pairs a PlayerUI with the simulated player of the same index,
 * and its checks all report through Compare, which adds a line when two values differ. Units and
 * cards are first compared as sets of ids, then one by one where a view exists, so a missing view
 * is reported by its set and skipped afterwards. The half that is a ClientUI gets further checks,
 * of its input and of the numbers on its cards.
 */
#include "ingame_ui/whole_matches/screen_watcher.h"

#include "data/card_id.h"
#include "ingame_ui/animation/variable_texts.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/input/target_picker.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "ingame_ui/units/trap.h"
#include "simulation/match.h"

#include <fmt/ranges.h>
#include <set>

namespace {

// Serves views and simulated objects alike, as both carry an id. The set drops order and
// duplicates, so the same units listed in another order are no fault.
std::set<int> IdsOf(const auto& objects)
{
	std::set<int> ids;
	for (const auto* object : objects)
		ids.insert(object->id.value);
	return ids;
}

// One half against its side of the match.
class HalfWatcher {
public:
	// The cast gives null for a half that is not a ClientUI, so local also serves as the flag for
	// the player's own half.
	HalfWatcher(PlayerUI& half, const Simulation::Player& side) : half(half), local(dynamic_cast<ClientUI*>(&half)), side(side) {}

	// Meant for one call on each watcher: the text is not cleared, so a second call would give the
	// same lines twice.
	std::string Faults()
	{
		CheckHero();
		CheckMonkeys();
		CheckPlimps();
		CheckTraps();
		CheckHand();
		if (local)
			CheckInput();
		return faults;
	}

private:
	void CheckHero()
	{
		CheckVariables(half.heroUI->Variables(), *side.hero);
		CheckTexts(half.heroUI->Object(), *side.hero);
		for (const SceneObject* container : half.GetUITransforms())
			CheckTexts(*container, *side.hero);
	}

	void CheckMonkeys()
	{
		const PlayFieldUI& field = *half.playFieldUI;
		Compare("the monkeys", IdsOf(field.Monkeys()), IdsOf(side.playField->monkeys));
		for (const Simulation::Monkey* monkey : side.playField->monkeys) {
			if (const InGameUI::Monkey* view = field.GetMonkey(monkey->id)) {
				Compare(Name(*monkey) + "'s card", view->cardData->name, monkey->data->name);
				Compare(Name(*monkey) + "'s slot", view->boardIndex, monkey->boardIndex);
				const Vector3 anchor = field.monkeyAnchors.at(monkey->boardIndex)->WorldPosition();
				// Looks at boardPosition, where the monkey is bound for, and allows for rounding:
				// 0.005 from the anchor passes, 0.02 is a fault.
				Compare(Name(*monkey) + " heading for its slot", (view->boardPosition - anchor).Length() < 0.01f, true);
				CheckUnit(*view, *monkey);
			}
		}
	}

	// The screen orders the track by delay itself, so a Plimp's place must only be its own.
	void CheckPlimps()
	{
		const PlayFieldUI& field = *half.playFieldUI;
		Compare("the Plimps", IdsOf(field.Plimps()), IdsOf(side.playField->plimps));
		std::set<int> places;
		for (const Simulation::Plimp* plimp : side.playField->plimps) {
			if (const InGameUI::Plimp* view = field.GetPlimp(plimp->id)) {
				Compare(Name(*plimp) + "'s card", view->cardData->name, plimp->data->name);
				// The insertion fails when the place is already taken: with places 0, 1 and 1 the
				// third Plimp is the fault. Skipped while GetAllPlimps holds more than Plimps
				// does, as the places are then shared with others.
				if (field.GetAllPlimps().size() == field.Plimps().size())
					Compare(Name(*plimp) + " standing alone", places.insert(view->boardIndex).second, true);
				CheckUnit(*view, *plimp);
			}
		}
	}

	void CheckTraps()
	{
		std::vector<InGameUI::Trap*> shown = half.playFieldUI->GetAllTraps();
		// Killed traps can still be in this list though the match no longer has them, so they are
		// dropped before the ids are compared.
		std::erase_if(shown, [](const InGameUI::Trap* trap) { return trap->killed; });
		Compare("the traps", IdsOf(shown), IdsOf(side.playField->traps));
		for (const Simulation::Trap* trap : side.playField->traps) {
			if (const InGameUI::Trap* view = half.playFieldUI->GetTrap(trap->id)) {
				Compare(Name(*trap) + "'s place", view->boardIndex, trap->boardIndex);
				CheckUnit(*view, *trap);
			}
		}
	}

	void CheckHand()
	{
		Compare("the hand", IdsOf(half.handUI->GetCards()), IdsOf(side.hand->cards));
		for (const Simulation::Card* card : side.hand->cards) {
			const Cards::Card* view = half.handUI->GetCard(card->id);
			if (!view)
				continue;
			// The other half must hold the empty card, so showing the real face of an opponent's
			// card is a fault too.
			Compare(Name(*card) + "'s face", ToString(view->cardData->DataId),
				ToString(local ? card->data->DataId : CardId::EmptyCard));
			Compare(Name(*card) + " being seen", view->graphics->IsActiveInHierarchy(), true);
			Compare(Name(*card) + " being locked", view->handSpacer->IsLocked(), false);
			if (local) {
				CheckVariables(view->GetVariables(), *card);
				CheckTexts(view->Object(), *card);
			}
		}
	}

	void CheckInput()
	{
		Compare("the belt", IdsOf(local->consumableBeltUI->GetConsumables()), IdsOf(side.hero->consumables));
		Compare("the open pick", local->targetPicker->IsPicking(), side.IsPickingTargets());
		Compare("the open offer", half.cardPreviewUI->IsPreviewingCards(), side.IsPickingCards());
		Compare("an action being under way", local->IsPerformingAction(), false);
		// hasEndedTurn is the reverse of having the turn, hence the negation.
		Compare("the turn being ours", !half.hasEndedTurn, side.IsPlayerTurn());
	}

	void CheckUnit(const Target& view, const VariableObject& unit)
	{
		Compare(Name(unit) + " being seen", view.Object().IsActiveInHierarchy(), true);
		CheckVariables(view.Variables(), unit);
		CheckTexts(view.Object(), unit);
	}

	// Goes by the variables the view holds; one that only the match knows is no fault. Testing
	// before calling Compare saves building a label for every value that agrees.
	void CheckVariables(const VariableMap& shown, const VariableObject& object)
	{
		for (const auto& [variable, value] : shown) {
			if (value != object.GetInt(variable))
				Compare(fmt::format("{}'s {}", Name(object), ToString(variable)), value, object.GetInt(variable));
		}
	}

	void CheckTexts(const SceneObject& root, const VariableObject& object)
	{
		for (const VariableText* number : root.FindAllBelow<VariableText>()) {
			const VariableId variable = IdOf(number->variable);
			// Only a text that writes the bare number can be compared with it, such as "12" for
			// 12. A format or a localized string adds words, and typeid also rules out derived
			// classes, which may write something else; a dynamic_cast would let them through.
			const bool isPlain =
				number->formatString.empty() && number->locsString.empty() && typeid(*number) == typeid(VariableText);
			if (isPlain && number->text && object.HasVariable(variable)) {
				Compare(fmt::format("the text of {}'s {}", Name(object), ToString(variable)), number->text->GetText(),
					std::to_string(object.GetInt(variable)));
			}
		}
	}

	static std::string Name(const VariableObject& object) { return fmt::format("{} {}", object.dataName, object.id.value); }

	// Takes any two values that can be compared and formatted. For sets of ids a line reads like
	// "Own half, the hand: {1, 2} on the screen, {1, 2, 3} in the match".
	void Compare(std::string_view what, const auto& shown, const auto& actual)
	{
		if (shown != actual)
			faults +=
				fmt::format("{} half, {}: {} on the screen, {} in the match\n", local ? "Own" : "Other", what, shown, actual);
	}

	PlayerUI& half;
	ClientUI* local;
	const Simulation::Player& side;
	std::string faults;
};

} // namespace

// Pairs the halves by player index, not by own and other, because the player may sit in either
// seat.
std::string Disagreements(const InGameUI& screen, MatchSimulator& sim)
{
	return HalfWatcher(*screen.GetPlayerUI(0), sim.GetPlayer(0)).Faults() +
		HalfWatcher(*screen.GetPlayerUI(1), sim.GetPlayer(1)).Faults();
}
