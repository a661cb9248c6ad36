/*
 * Builds a match from its set-ups, tears it down, and answers questions about its age and
 * activity. The constructor creates players, then AI, then trackers, and derives the timer, map
 * and storm settings from the kind of match. No phase is started here.
 */
#include "simulation/match/match_simulator.h"

#include "simulation/ai/ai_player.h"
#include "simulation/match/storm.h"

namespace {

constexpr double kStaleCheckAfterSecs = 600;
constexpr double kNoSimEventStaleThresholdTimeSecs = 300;

} // namespace

MatchSimulator::MatchSimulator(std::string matchId, ZuvCollection<SimBridge::PlayerInfo> setups, int seed, GameInfo game,
	MatchServices& services, EventSink sendSimEventToPlayers, LogSink logMessage)
	: services(services), matchId(std::move(matchId)), gameInfo(std::move(game)), seed(seed), random(seed),
	  playerInfos(std::move(setups)), sendSimEventToPlayers(std::move(sendSimEventToPlayers)), logMessage(std::move(logMessage)),
	  creationTimeSecs(services.RealTime()), lastSimEventTimeSecs(creationTimeSecs)
{
	// Separate loops, so that both players exist before an AI or a tracker is made for either.
	for (int side = 0; side < kSides; ++side)
		players[side] = &Create<Player>(*this, side, playerInfos[side].vessaId);
	for (Player* player : players) {
		const SimBridge::PlayerInfo& setup = playerInfos[player->playerIndex];
		if (setup.isAIControlled)
			aiDudes[player->playerIndex] = &Create<AIDude>(*player, setup.friendlyAI, services.NextAISeed());
	}
	for (Player* player : players)
		services.TrackProgress(*player);

	// Depends on the AI created above, and decides below which timers stand still.
	localMatch = aiDudes.AnySet();
	turnTimeDisabled = IsTutorialMatch();
	mulliganTimeDisabled = localMatch;
	mapTimeDisabled = localMatch;

	if (playerInfos[0].mapId == SimBridge::PlayerInfo::kDrawnMap)
		mapChoice = {.mapVetoMax = 1, .allowVeto = true, .vetoCount = {1, 1}};
	else
		mapChoice.fixedMapIds = {playerInfos[0].mapId};

	stormDisabled = gameInfo.GameType == GameType::BossBattle;
	if (!stormDisabled)
		stormIds = BuildStormIds(ChooseStorm(gameInfo.GameType, services));
}

MatchSimulator::~MatchSimulator()
{
	// Cancelled first, so that a SendRewards that wakes later sees it and leaves the simulator
	// alone.
	lifetime.Cancel();

	// Before the other members go, which a tracker's destructor may still read.
	owned.Clear();
}

void MatchSimulator::Log(std::string_view message) const
{
	if (logMessage)
		logMessage(message);
}

void MatchSimulator::PlayerInteraction(int side)
{
	if (side == playerTurn)
		++actionCount[side];
}

TimeSpan MatchSimulator::MatchDuration() const
{
	return FromSeconds(services.RealTime() - creationTimeSecs);
}

bool MatchSimulator::IsStale() const
{
	const double now = services.RealTime();
	// Both limits must be exceeded: a match 700 seconds old whose last record left 200 seconds ago
	// is not stale.
	return now - creationTimeSecs > kStaleCheckAfterSecs && now - lastSimEventTimeSecs > kNoSimEventStaleThresholdTimeSecs;
}
