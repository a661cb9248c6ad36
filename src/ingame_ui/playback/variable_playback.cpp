/*
 * Shows the simulation events that add or change a variable, or that swap the data behind a unit
 * or a card. Each DoAction overload serves one event type: it finds the view by the ids in the
 * event, passes the new value on, and does nothing for a view that is gone. Where a view takes
 * time to show the change, the returned task lasts that long, so whoever awaits it keeps later
 * events back. Changes of a variable, but not additions, are also sent to analytics through
 * ReportChange once the view has been updated.
 */
#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/text/text.h"
#include "ingame_ui/cards/card.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/halves/name_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/panels/objectives.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/variable_events.h"

#include <fmt/format.h>

namespace {

Cards::Card* FindHandCard(const auto& event, const InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->handUI->GetCard(event.id);
}

// Logs a missing card but still returns null, so callers have to test the result. Where a missing
// card is no cause for a log entry, FindHandCard is called directly.
Cards::Card* ExpectHandCard(const auto& event, const InGameUI& screen)
{
	Cards::Card* card = FindHandCard(event, screen);
	if (!card)
		QMDebug::LogError("No such card found, was probably destroyed or was modified when not in hand (eg in their deck)");
	return card;
}

// Only the local player's objects are reported.
void ReportChange(const std::string& what, const auto& event, const InGameUI& screen)
{
	// Some callers come here after a co_await, during which the screen may have closed. Exists
	// therefore has to be asked before the bridge is.
	if (!screen.Exists() || !screen.Bridge().IsClientPlayer(event.playerNumber))
		return;

	// The event carries only the new value and the difference, so the old one is worked out
	// backwards: a value of 7 after a change of -3 gives 7 - (-3) = 10. The subtraction is done in
	// 64 bits, and only its outcome is narrowed to int.
	const auto before = static_cast<int>(int64_t{event.value} - event.change);
	AnalyticsManager::VariableChanged(what + " Variable Changed", event.id, event.variable, before, event.value, event.change);
}

Task<> DoAction(const TargetVariableAddedEvent& event, InGameUI& screen)
{
	Target* target = screen.GetTarget(event.id);
	return target ? target->AddVariable(event.variable, event.value) : Task<>();
}

Task<> DoAction(const CardVariableAddedEvent& event, InGameUI& screen)
{
	if (Cards::Card* card = ExpectHandCard(event, screen))
		card->AddVariable(event.variable, event.value);
	return {};
}

Task<> DoAction(const TargetVariableChangedEvent& event, InGameUI& screen)
{
	Target* target = screen.GetTarget(event.id);
	if (!target)
		co_return;

	// Copied before the wait, because the target may be destroyed while its change is being shown.
	// The pointer is not used after the co_await.
	const std::string name = target->GetName();
	co_await target->UpdateVariable(event.variable, event.value, event.change);
	ReportChange(name, event, screen);
}

Task<> DoAction(const CardVariableChangedEvent& event, InGameUI& screen)
{
	// The quiet lookup: a change to a card that is not in the hand is neither logged nor reported.
	if (Cards::Card* card = FindHandCard(event, screen)) {
		card->UpdateVariable(event.variable, event.value);
		ReportChange("Card " + ToString(card->cardData->DataId), event, screen);
	}
	return {};
}

Task<> DoAction(const ConsumableVariableChangedEvent& event, InGameUI& screen)
{
	if (ConsumableUI* consumable = screen.GetPlayerUI(event.playerNumber)->GetConsumable(event.id)) {
		consumable->UpdateVariable(event.variable, event.value);
		ReportChange(fmt::format("consumable {}", consumable->consumableData->uniqueId), event, screen);
	}
	return {};
}

Task<> DoAction(const VictoryConditionVariableChangedEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	InGameUI::VictoryCondition* objective = half->GetVictoryCondition(event.id);
	if (!objective)
		co_return;

	// Read ahead of the update, so that the report does not have to touch the objective after the
	// co_await.
	const int dataId = objective->GetData().uniqueId;
	objective->UpdateVariable(event.variable, event.value);
	co_await half->UpdatedVictoryConditions();
	ReportChange(fmt::format("victory condition {}", dataId), event, screen);
}

// Expects hero to be a live view. The returned task is that of the hero's own change, while the
// name plate is dealt with before this function returns.
Task<> BecomeAnother(HeroUI& hero, const HeroData* newData, Ref<PlayerUI> half)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	// Has to be read before UpdateData, since it is compared with the plate to tell whether the
	// plate was showing the hero's name. The new name is read right after that call, without
	// awaiting its task.
	const std::string before = texts.GetText(hero.GetName());
	const Task<> shown = hero.UpdateData(newData);

	// A boss stands under its own name, and a player under theirs.
	if (half->playerNameUI && half->playerNameUI->heroName->GetText() == before)
		half->playerNameUI->heroName->SetText(texts.GetText(hero.GetName()));
	return shown;
}

Task<> DoAction(const TargetDataChangedEvent& event, InGameUI& screen)
{
	// A denied action is treated like a missing target: a dynamic_cast of null gives null, so each
	// branch below is passed over and an empty task is returned.
	Target* target = event.actionDenied ? nullptr : screen.GetTarget(event.id);
	const AllData& data = AllData::Get();
	// The id in the event does not say which table it belongs to. The kind of view decides whether
	// it is looked up as a hero, a Plimp card or a Monkey card.
	if (auto* hero = dynamic_cast<HeroUI*>(target))
		return BecomeAnother(
			*hero, data.allHeroesData.GetHero(static_cast<HeroId>(event.dataId)), screen.GetPlayerUI(event.playerNumber));
	if (auto* plimp = dynamic_cast<InGameUI::Plimp*>(target))
		return plimp->UpdateData(data.allCardsData.GetPlimpCardWithId(static_cast<CardId>(event.dataId)));
	if (auto* monkey = dynamic_cast<InGameUI::Monkey*>(target))
		return monkey->UpdateData(data.allCardsData.GetMonkeyCardWithId(static_cast<CardId>(event.dataId)));
	return {};
}

Task<> DoAction(const CardDataChangedEvent& event, InGameUI& screen)
{
	// A denied action skips the lookup altogether, so it does not log a missing card either.
	if (Cards::Card* card = event.actionDenied ? nullptr : ExpectHandCard(event, screen))
		card->UpdateData(*AllData::Get().allCardsData.GetCardWithId(event.dataId));
	return {};
}

// Each event type named here has its DoAction overload above. A new one needs both.
REGISTER_PLAYBACK(TargetVariableAddedEvent, CardVariableAddedEvent, TargetVariableChangedEvent, CardVariableChangedEvent,
	ConsumableVariableChangedEvent, VictoryConditionVariableChangedEvent, TargetDataChangedEvent, CardDataChangedEvent);

} // namespace
