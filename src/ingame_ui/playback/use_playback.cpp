// The use of a hero's ability or of a consumable, from its start or refusal to its end.

#include "analytics/events/analytics_manager.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/screen/history_text.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/play_events.h"

namespace {

// Used for the start and the end of an ability, since both must give analytics the same text.
// Index 2 gives "Hero Ability Used 2".
std::string AbilityAction(int abilityIndex)
{
	return fmt::format("Hero Ability Used {}", abilityIndex);
}

std::string AbilityName(const HeroUI& hero, int number)
{
	// An ability that the hero does not have is shown by its number, so the history entry still
	// has something to name.
	if (!hero.GetAbility(number))
		return std::to_string(number);
	return LocalizationManager::Instance().GetText(HeroAbility::Of(*hero.ArtData(), number).titleKey);
}

// The action index is set for either player, while a turn action is opened only for the local one,
// as in combat.
void ReportStart(const InGameUI& screen, const auto& event, std::string_view action)
{
	AnalyticsManager::SetTurnAction(event.actionIndex);
	if (screen.Bridge().IsClientPlayer(event.playerNumber))
		AnalyticsManager::StartTurnAction(action);
}

Task<> DoAction(const HeroStartUseAbilityEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	// A refusal undoes the hero's ability and frees the half. It returns before any report,
	// history entry or count of an act.
	if (event.actionDenied) {
		half->heroUI->CancelHeroAbility(event.abilityIndex);
		half->SetPerformingAction(false);
		// The flag says whether the use was refused: true here, false from the end record.
		half->OnUseAnswered(event.abilityIndex, true);
		return {};
	}

	ReportStart(screen, event, AbilityAction(event.abilityIndex));
	// An opponent's ability counts as an act and so shortens the pauses that follow it in the
	// turn.
	if (screen.Bridge().IsClientPlayer(event.playerNumber))
		AnalyticsManager::UseAbility();
	else
		Playback::BeginOpponentsAct();
	InGameUI::AddHistoryEntry(
		"HistoryMessageHeroAbilityUsed", HistoryText::Player(event.playerNumber), AbilityName(*half->heroUI, event.abilityIndex));
	return {};
}

// Frees the half first and then answers the use, for both players. Only the local player has a
// turn action to close.
Task<> DoAction(const EndHeroAbilityEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	half->SetPerformingAction(false);
	half->OnUseAnswered(event.abilityIndex, false);
	if (screen.Bridge().IsClientPlayer(event.playerNumber))
		AnalyticsManager::EndTurnAction(AbilityAction(event.abilityIndex));
	return {};
}

Task<> DoAction(const HeroGainedPlimptoniumEvent& event, InGameUI& screen)
{
	// Ids above the default name a plimp as the source. Otherwise the effect gets null and plays
	// without one.
	return screen.GetPlayerUI(event.playerNumber)
		->heroUI->PlayPlimptoniumGainedEffect(
			event.plimpUniqueId > ObjectId::Default ? screen.GetTarget(event.plimpUniqueId) : nullptr);
}

Task<> DoAction(const StartUseConsumableEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	// Held in a Ref, because the cue is waited for and the consumable may leave the belt
	// meanwhile.
	const Ref<ConsumableUI> view = half->GetConsumable(event.consumableId);
	if (!view) {
		// No end record follows a refusal.
		if (event.actionDenied)
			half->SetPerformingAction(false);
		co_return;
	}

	const ConsumableArtData& art = *view->consumableData->artData;
	if (event.actionDenied) {
		// The refusal is played to its end before the half is freed, so no new action starts under
		// the animation.
		co_await view->PlayCue(art.playConsumableAnimInvalid);
		// The view and the half are tested apart: the consumable may be gone while its half is
		// still there and has to be freed.
		if (view)
			view->ReleaseGraphicsTransform();
		if (half)
			half->SetPerformingAction(false);
		co_return;
	}

	// Reported before the cue, so that the history already names the consumable while its
	// animation plays.
	ReportStart(screen, event, "Consumable Used " + art.consumableTitle);
	InGameUI::AddHistoryEntry("HistoryMessageConsumableUsed", HistoryText::Player(event.playerNumber),
		LocalizationManager::Instance().GetText(art.consumableTitle));
	// Holds the records of the consumable's effect until the cue has ended.
	co_await view->PlayCue(art.playConsumableAnimValid);
}

Task<> DoAction(const EndUseConsumableEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	// Done before the consumable is looked for, so the half is freed even when the belt no longer
	// holds it.
	half->SetPerformingAction(false);

	// Only the local half has a belt, and usually the consumable has left it by now.
	if (ConsumableUI* view = half->GetConsumable(event.consumableId)) {
		view->ReleaseGraphicsTransform();
		AnalyticsManager::EndTurnAction("Consumable Used");
	}
	return {};
}

} // namespace

REGISTER_PLAYBACK(
	HeroStartUseAbilityEvent, EndHeroAbilityEvent, HeroGainedPlimptoniumEvent, StartUseConsumableEvent, EndUseConsumableEvent);
