/*
 * Shows the fights of a match from simulation records: monkeys that attack or defend, a plimp's
 * attack and its flight, and projectiles. Views are looked up by id for each record. Attack and
 * defence share one start and one end coroutine, and a Shooting value tells them apart. When the
 * monkey has no view its pose is skipped, but the turn's analytics still go on. What a task
 * returns decides how long the next record waits: aiming and flights take time, while bookkeeping
 * is done at once.
 */
#include "analytics/events/analytics_manager.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/input/aim.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/screen/history_text.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/combat_events.h"

using TaskUtils::DelayBasedOnGameTime;

namespace {

constexpr int kAimMilliseconds = 200;
constexpr int kSettingOutMilliseconds = 100;

// What tells a monkey's attack from its defence.
struct Shooting {
	// Start and end use the same variable: UpdateVariable gets 1, 1 when the shooting starts and
	// 0, -1 when it ends.
	VariableId flag;
	// Opens the turn action and closes it again, so both ends must take it from the same constant.
	std::string_view analyticsLabel;
	std::string_view historyKey;
};

constexpr Shooting kAttack = {VariableId::IsAttacking, "Monkey Attack", "HistoryMessageMonkeyAttack"};
constexpr Shooting kDefence = {VariableId::IsDefending, "Monkey Defend", "HistoryMessageMonkeyDefend"};
constexpr std::string_view kPlimpAttackLabel = "Plimp Attack";

// Null when the board has no view for the id. The pointer is raw, so a coroutine that needs it
// after a wait has to keep it in a Ref.
InGameUI::Monkey* MonkeyOf(const auto& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->playFieldUI->GetMonkey(event.uniqueMonkeyId);
}

InGameUI::Plimp* PlimpOf(const auto& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->playFieldUI->GetPlimp(event.plimpId);
}

// Null for an unknown id as well as for a target that is no hero, since dynamic_cast passes null
// through.
HeroUI* HeroOf(const auto& event, InGameUI& screen)
{
	return dynamic_cast<HeroUI*>(screen.GetTarget(event.heroId));
}

// Turns the monkey from its starting direction towards the target. An angle of 30 is set as 30 on
// the local side and as -30 on the opponent's.
void TakeAim(InGameUI::Monkey& monkey, const Target& target, bool own)
{
	const float angle = AimAngle(monkey.GetPosition(), monkey.startingDirection, target.GetPosition());

	// The opponent's monkeys are mirrored.
	monkey.SetFloat("AimAngle", own ? angle : -angle);
}

// Puts back both animator values that StartShooting sets. A cancelled attack needs this too, so it
// is kept apart from the variable update in EndShooting.
void StopAiming(InGameUI::Monkey& monkey)
{
	monkey.SetBool("Ready", false);
	monkey.SetFloat("AimAngle", 0);
}

// The record and the screen are references that outlive the task. The Shooting is copied into the
// coroutine and does not depend on the caller.
Task<> StartShooting(const auto& event, InGameUI& screen, Shooting shooting)
{
	const bool own = screen.Bridge().IsClientPlayer(event.playerNumber);
	// The monkey may be destroyed during the aiming, so it is held in a Ref and tested again
	// before the history entry reads its card.
	const Ref<InGameUI::Monkey> monkey = MonkeyOf(event, screen);
	if (monkey) {
		monkey->SetBool("Ready", true);
		// Without a target the monkey still gets ready and waits, only without turning.
		if (const Target* target = screen.GetTarget(event.targetId))
			TakeAim(*monkey, *target, own);
		monkey->UpdateVariable(shooting.flag, 1, 1);
		// Holds the pose for 200 ms, or until the board is pressed. In the opponent's second act
		// of a turn the haste is 1.7, which leaves 117 ms.
		co_await Playback::Linger(kAimMilliseconds);
	}
	if (!screen.Exists())
		co_return;

	// The index is set for both players, but a turn action is opened for the local player alone.
	AnalyticsManager::SetTurnAction(event.actionIndex);
	if (own)
		AnalyticsManager::StartTurnAction(shooting.analyticsLabel);
	if (monkey)
		InGameUI::AddHistoryEntry(
			shooting.historyKey, HistoryText::Player(event.playerNumber), HistoryText::Card(*monkey->cardData));
}

Task<> EndShooting(const auto& event, InGameUI& screen, Shooting shooting)
{
	// Taken before the wait, so that the test after it can tell whether the half is still there.
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	if (InGameUI::Monkey* monkey = MonkeyOf(event, screen)) {
		StopAiming(*monkey);
		monkey->UpdateVariable(shooting.flag, 0, -1);
		co_await Playback::Linger(kAimMilliseconds);
	}
	if (!half)
		co_return;
	// Comes after the linger, so the half counts as busy until the monkey has lowered its aim.
	half->SetPerformingAction(false);
	if (screen.Bridge().IsClientPlayer(event.playerNumber))
		AnalyticsManager::EndTurnAction(shooting.analyticsLabel);
}

Task<> DoAction(const StartMonkeyAttackEvent& event, InGameUI& screen)
{
	// Counted before the aiming starts, so that its linger already has the haste of this act. A
	// defence counts no act.
	if (!screen.Bridge().IsClientPlayer(event.playerNumber))
		Playback::BeginOpponentsAct();
	return StartShooting(event, screen, kAttack);
}

Task<> DoAction(const EndMonkeyAttackEvent& event, InGameUI& screen)
{
	return EndShooting(event, screen, kAttack);
}

Task<> DoAction(const StartMonkeyDefendEvent& event, InGameUI& screen)
{
	return StartShooting(event, screen, kDefence);
}

Task<> DoAction(const EndMonkeyDefendEvent& event, InGameUI& screen)
{
	return EndShooting(event, screen, kDefence);
}

// Drops the pose without a linger and frees the half even when the monkey has no view.
Task<> DoAction(const CancelAttackEvent& event, InGameUI& screen)
{
	if (InGameUI::Monkey* monkey = MonkeyOf(event, screen))
		StopAiming(*monkey);
	screen.GetPlayerUI(event.playerNumber)->SetPerformingAction(false);
	return {};
}

// Only analytics here: the flight is shown by the two transition records.
Task<> DoAction(const PlimpStartAttackEvent& event, InGameUI& screen)
{
	AnalyticsManager::SetTurnAction(event.actionIndex);
	if (screen.Bridge().IsClientPlayer(event.playerNumber))
		AnalyticsManager::StartTurnAction(kPlimpAttackLabel);
	return {};
}

// The Plimp travels on while the records of the defence play.
Task<> DoAction(const PlimpTransitionToStagingEvent& event, InGameUI& screen)
{
	InGameUI::Plimp* plimp = PlimpOf(event, screen);
	if (!plimp)
		return {};
	plimp->TransitionToStaging(HeroOf(event, screen));
	// The next record waits for these 100 ms of game time, not for the arrival at the staging
	// place.
	return DelayBasedOnGameTime(kSettingOutMilliseconds);
}

Task<> DoAction(const PlimpTransitionToTargetEvent& event, InGameUI& screen)
{
	InGameUI::Plimp* plimp = PlimpOf(event, screen);
	if (!plimp)
		return {};
	// Here the task of the flight itself is returned, so the next record waits for it.
	return plimp->TransitionToTarget(HeroOf(event, screen), screen.GetPlayerUI(event.playerNumber)->playFieldUI->HasteOfAttack());
}

Task<> DoAction(const PlimpEndAttackEvent& event, InGameUI& screen)
{
	if (screen.Bridge().IsClientPlayer(event.playerNumber))
		AnalyticsManager::EndTurnAction(kPlimpAttackLabel);
	return {};
}

Task<> DoAction(const CreateProjectileEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);

	// A card or an effect has no place on the board, so its hero throws for it. Nobody throws at themselves.
	Target* from = screen.GetTarget(event.fromId);
	if (!from)
		from = half->GetHeroUI();
	Target* target = screen.GetTarget(event.targetId);
	// When a hero's card affects that same hero, the fallback makes both pointers equal and
	// nothing flies. A null target is not stopped here but passed on.
	if (!from || from == target)
		return {};
	return half->playFieldUI->CreateProjectile(*from, target, event.projectileId);
}

} // namespace

// A record needs its place in this list as well as its DoAction, or Playback::Play throws
// std::logic_error for it.
REGISTER_PLAYBACK(StartMonkeyAttackEvent, EndMonkeyAttackEvent, StartMonkeyDefendEvent, EndMonkeyDefendEvent, CancelAttackEvent,
	PlimpStartAttackEvent, PlimpTransitionToStagingEvent, PlimpTransitionToTargetEvent, PlimpEndAttackEvent,
	CreateProjectileEvent);
