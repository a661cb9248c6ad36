// The start of a turn, its end, and the hand-over to the other side. The match may end inside any check,
// and nothing that follows one runs then.

#include "data/all_data.h"
#include "simbridge/events/announcement_events.h"
#include "simbridge/events/presentation_events.h"
#include "simulation/ai/ai_player.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/match.h"

namespace {

// Lets the screens show where the Plimps came to rest.
constexpr int kPauseAfterPlimpsMilliseconds = 1000;

// Two people see the same turn, so the one who has seen it to its end need not wait for long. Each time that the other does not
// report, or later than the longest scene on a slow machine explains, half as long will do, until reports in time have made up
// for it. With fewer of those, whoever is late on purpose could hold the other up for longer.
constexpr float kLongestSwitchForOne = 45;
constexpr float kLateReport = 12;
constexpr int kMostHalvings = 2;
constexpr int kReportsForAMissedOne = 3;

int64_t StormEffectId()
{
	const EffectData* effect = AllEffectData::GetEffectWithName("FullscreenStormEffect");
	return effect ? effect->uniqueId : -1;
}

bool ComesFor(Hero& hero, const StormInfo& storm)
{
	const auto* data =
		dynamic_cast<const StormChildObjectData*>(AllData::Get().allChildrenData.GetChildWithId(storm.stormDataId));
	return !data || AllConditionsMet(data->conditions, hero, {.target = &hero});
}

} // namespace

void MatchSimulator::StartTurn()
{
	if (matchEnded)
		return;

	Player& player = GetCurrentPlayer();
	if (!player.deck->CanDraw()) {
		player.PlayerConcede({.wasDeckOut = true});
		return;
	}

	player.isActive = true;
	AddSimEvent(StartTurnEvent{playerTurn, currentRound});
	onTurnStartActions.Fire(player);

	const VariableId turnTime = timeOutCount[playerTurn] > 0 ? VariableId::ShortTurnTime : VariableId::TurnTime;
	turnTimer = static_cast<float>(player.hero->GetInt(turnTime));
	updateTurnTimer = true;
	if (AIDude* ai = aiDudes[playerTurn])
		ai->StartTurn();

	RunChecks();
	player.CompileAndSendAvailableActions();
}

void MatchSimulator::EndTurn(bool timeout)
{
	if (!RunMonkeyPhase())
		return;

	const bool wasIdle = std::exchange(actionCount[playerTurn], 0) == 0;
	timeOutCount[playerTurn] = timeout && wasIdle ? timeOutCount[playerTurn] + 1 : 0;
	if (!RunPlimpPhase())
		return;

	AddSimEvent(EndTurnEvent{playerTurn, false});
	if (RaiseStorm())
		OpenTurnSwitch();
}

void MatchSimulator::FakeEndTurn()
{
	if (RunMonkeyPhase())
		RunPlimpPhase();
}

bool MatchSimulator::RunMonkeyPhase()
{
	// This is where actions settle the picks that were left open. An offer that holds nothing up ends with the turn.
	Player& player = GetCurrentPlayer();
	onPreTurnEndActions.Fire(player);
	if (player.previewCards.empty())
		player.offeredCards.clear();
	RunChecks();
	if (matchEnded)
		return false;

	RunMonkeyAutoAttack();
	if (matchEnded)
		return false;

	onTurnEndActions.Fire(player);
	RunChecks();
	return !matchEnded;
}

bool MatchSimulator::RunPlimpPhase()
{
	const PlimpMovement movement = RunPlimpAttack();
	CheckForHeroDeath();
	CheckForMatchEnd();
	if (matchEnded)
		return false;

	if (movement.advanced || movement.attacked)
		AddSimEvent(DelayEvent{kPauseAfterPlimpsMilliseconds});
	return true;
}

bool MatchSimulator::RaiseStorm()
{
	Player& player = GetCurrentPlayer();
	const StormInfo storm = GetStormId();
	if (!StormEnabled() || storm.stormDataId < 0 || !player.hero->GetBool(VariableId::EnableStorm) ||
		!ComesFor(*player.hero, storm))
		return true;

	AddSimEvent(StormIncreasesStartEvent{playerTurn, StormEffectId(), firstStorm});
	onStormIncreasesActions.Fire(player);
	firstStorm = false;
	AddSimEvent(StormIncreasesEndEvent{playerTurn});
	RunChecks();
	return !matchEnded;
}

void MatchSimulator::OpenTurnSwitch()
{
	endTurnTimer = kTurnSwitchSeconds;
	AddSimEvent(PingEndTurnEvent{});

	// The first of these reports may complete the switch, which makes the second a late one.
	const int round = currentRound;
	const int turn = playerTurn;
	for (int side = 0; side < kSides; ++side) {
		if (disconnectedPlayers[side] || aiDudes[side])
			SwitchActivePlayers(round, turn, side, /*forced=*/false);
	}
}

void MatchSimulator::SwitchActivePlayers(int round, int turn, int side, bool forced)
{
	if (!matchStarted || matchEnded || round != currentRound || turn != playerTurn)
		return;
	if (!forced)
		endTurnReadyCount[side] = 1;
	if (!forced && !endTurnReadyCount.AllSet()) {
		const int halvings = (owedReports[1 - side] + kReportsForAMissedOne - 1) / kReportsForAMissedOne;
		if (!localMatch)
			endTurnTimer = std::min(endTurnTimer, kLongestSwitchForOne / (1 << halvings));
		firstReportTime = gameTimer;
		return;
	}
	const bool isLate = !forced && gameTimer - firstReportTime > kLateReport;
	for (int each = 0; each < kSides; ++each) {
		const bool isInTime = endTurnReadyCount[each] && !(isLate && each == side);
		owedReports[each] =
			std::clamp(owedReports[each] + (isInTime ? -1 : kReportsForAMissedOne), 0, kMostHalvings * kReportsForAMissedOne);
	}

	Player& previous = GetCurrentPlayer();
	endTurnTimer = -1;
	endTurnReadyCount = {};
	playerTurn = previous.Opponent().playerIndex;
	if (playerTurn == startingPlayer)
		++currentRound;

	previous.CompileAndSendAvailableActions();
	StartTurn();
}

bool MatchSimulator::StormEnabled() const
{
	return !stormDisabled && players.Any([](const Player* player) { return player->hero->GetBool(VariableId::EnableStorm); });
}

StormInfo MatchSimulator::GetStormId(int round) const
{
	const int lastRound = static_cast<int>(stormIds.size()) - 1;
	return lastRound < 1 ? StormInfo{} : stormIds[std::clamp(round, 1, lastRound)];
}
