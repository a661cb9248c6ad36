#include "simbridge/server/server_session.h"

#include "common/basics/task_extensions.h"
#include "common/text/time_text.h"
#include "engine/core/listening_time.h"
#include "engine/core/log.h"
#include "simbridge/protocol/server_logging.h"
#include "simulation/match/match_simulator.h"

#include <fmt/core.h>

#include <algorithm>

using SimBridge::PlayerInfo;

namespace {

// Seconds between two pushes of the total time.
constexpr float SEND_TURN_TIME = 1;
constexpr TimeSpan kWatchdogPeriod = 1s;

// In a row, which takes fifteen seconds. Whoever feigns that silence gains nothing, since the match and its timers go on.
constexpr int kMostUnansweredQuestions = 4;

constexpr float kLongestLoading = 50;

// For a side that has kept the other waiting at the map as well.
constexpr float kLongestSilentLoading = 25;

// Whoever plays the AI keeps nobody waiting, and may have stopped the game for a moment.
constexpr TimeSpan kLongestSleep = 1min;
constexpr float kLongestFrameAgainstAI = 1;

// The kinds of match in which the human's set-up also equips the AI.
bool IsScripted(GameType type)
{
	return type == GameType::Tutorial || type == GameType::Adventure || type == GameType::DailyChallenge ||
		type == GameType::BossBattle;
}

const char* TextOf(bool value)
{
	return value ? "True" : "False";
}

} // namespace

Task<std::shared_ptr<IServer>> ServerLauncher::LoadDedicatedServerAsync()
{
	throw std::logic_error("This program cannot run as a dedicated server");
}

bool IsReadyToPlay(const MatchSimulator& match, int side)
{
	return match.readyPlayers[side] && !match.disconnectedPlayers[side];
}

std::shared_ptr<ServerSession> ServerSession::Create(
	IServer& parentServer, std::string matchId, GameInfo gameInfo, std::shared_ptr<SessionServices> services)
{
	std::shared_ptr<ServerSession> session(
		new ServerSession(parentServer, std::move(matchId), std::move(gameInfo), std::move(services)));
	TaskExtensions::RunAsync(session->EndOnFailure(session->CheckForDeadSession()));
	return session;
}

ServerSession::ServerSession(
	IServer& parentServer, std::string matchId, GameInfo gameInfo, std::shared_ptr<SessionServices> services)
	: matchId(std::move(matchId)), gameInfo(std::move(gameInfo)), services(std::move(services)), parentServer(parentServer)
{}

// Seats.

void ServerSession::AddBridge(std::shared_ptr<ServerBridge> playerBridge)
{
	AddBridge(std::move(playerBridge), playerBridges[0] ? 1 : 0);
}

void ServerSession::AddBridge(std::shared_ptr<ServerBridge> playerBridge, int seat)
{
	if (IsFull())
		throw std::logic_error("Both bridges already added, we shouldn't be trying to add a third...");
	if (playerBridges[seat])
		throw std::logic_error(fmt::format("Seat {} already has a bridge", seat));
	playerBridges[seat] = std::move(playerBridge);
}

void ServerSession::AddPlayerInfo(PlayerInfo playerInfo, const ServerBridge& playerBridge)
{
	if (HasBothPlayerInfos())
		return LogError("Both player infos already added, we shouldn't be trying to add a third...");
	const int seat = playerBridges[0].get() == &playerBridge ? 0 : 1;
	if (playerBridges[seat].get() != &playerBridge)
		return LogError("Player Bridge doesn't match any bridge we have??");

	Log(fmt::format("Adding player info {}: {}", seat, playerInfo.vessaId));
	playerInfos[seat] = std::move(playerInfo);
	if (HasBothPlayerInfos() && !isShutdown)
		TaskExtensions::RunAsync(EndOnFailure(BothPlayersAdded()), TaskExceptionHandling::Throw);
}

void ServerSession::RemovePlayer(int playerIndex)
{
	if (HasBothPlayerInfos())
		return;
	const auto& info = playerInfos[playerIndex];
	Log(fmt::format("Player {} '{} has Disconnected!'", playerIndex, info ? info->vessaId : ""));
	playerInfos[playerIndex].reset();
	playerBridges[playerIndex].reset();
}

bool ServerSession::HasBridgeAvailable() const
{
	return playerBridges.All([](const auto& bridge) { return !bridge || bridge->CanSendData(); });
}

void ServerSession::SendSimEventToPlayers(const SimEventPtr& simEvent)
{
	if (const auto* end = simEvent->As<EndMatchEvent>())
		services->MatchEnded(*end);
	for (const auto& bridge : playerBridges) {
		if (bridge && simEvent->IsFor(bridge->PlayerIndex()))
			bridge->EnqueueSimEventMessage(simEvent);
	}
}

void ServerSession::TellBoth(void (ServerBridge::*onTimeChanged)(float), float seconds)
{
	for (const auto& bridge : playerBridges)
		std::invoke(onTimeChanged, bridge, seconds);
}

// The start-up. The session may be shut down during any wait, and by any client that hears of it.

Task<> ServerSession::BothPlayersAdded()
{
	Log("Both players added...");
	const auto sim = matchSimulator = std::make_shared<MatchSimulator>(
		matchId, ZuvCollection(*playerInfos[0], *playerInfos[1]), services->GetSeed(gameInfo), gameInfo, *services,
		[this](const SimEventPtr& event) { SendSimEventToPlayers(event); }, [this](std::string_view line) { Log(line); });
	co_await sim->ValidateAndInitializePlayers();
	if (isShutdown)
		co_return;

	const bool bothPlayersConnected = co_await AreBothConnected();
	if (isShutdown)
		co_return;

	SettleSetups();
	SeatPlayers(bothPlayersConnected);
	if (isShutdown)
		co_return;

	if (!bothPlayersConnected) {
		Log("Found a dead session on startup, shutting it down");
		ShutDown();
		co_return;
	}
	sim->SetupMap();
	hasMatchStarted = true;
}

// As patiently as in the match, but nobody is kept waiting for one that only ever answers late, nor blamed for leaving it. Both
// are asked each time, since a client gives up a server that asks it nothing.
Task<bool> ServerSession::AreBothConnected()
{
	ZuvCollection<bool> hasAnswered;
	for (int question = 1;; ++question, co_await Delay(kWatchdogPeriod)) {
		const ZuvCollection answers = co_await AskBoth(false);
		if (isShutdown)
			co_return false;
		for (int seat = 0; seat < kSides; ++seat)
			hasAnswered[seat] |= answers[seat];
		for (int seat = 0; seat < kSides; ++seat) {
			if (playerBridges[seat]->HasTimedOut() || (!hasAnswered[seat] && question == kMostUnansweredQuestions))
				NoteDropped(hasAnswered[seat] && !hasAnswered[1 - seat] ? 1 - seat : seat);
		}
		if (hasAnswered.AllSet() || hasDropped.AnySet())
			co_return !hasDropped.AnySet();
	}
}

// Whether they are there, at once, so that neither waits for the other's silence. A silent seat is given up while the other is
// steadily heard, or with it, a question later. What has cut off both may let both return, one after the other.
Task<ZuvCollection<bool>> ServerSession::AskBoth(bool mayBeAsleep)
{
	const ZuvCollection questions(playerBridges[0]->GetLatency(mayBeAsleep), playerBridges[1]->GetLatency(mayBeAsleep));
	ZuvCollection<bool> hasAnswered;
	for (int seat = 0; seat < kSides; ++seat) {
		const LatencyPackage latency = co_await questions[seat];
		if (isShutdown)
			co_return hasAnswered;
		hasAnswered[seat] = latency.latencySeconds >= 0;
		ReportLatency(latency);
	}

	const int before = std::exchange(commonSilence, std::min(playerBridges[0]->silentProbes, playerBridges[1]->silentProbes));
	const bool isOneSteady = commonSilence == 0 && before == 0;
	const bool areBothGone = commonSilence > kMostUnansweredQuestions;
	for (const auto& bridge : playerBridges) {
		if (bridge->silentProbes >= kMostUnansweredQuestions && (isOneSteady || areBothGone))
			bridge->Stop(ServerBridge::Parting::TimedOut);
	}
	co_return hasAnswered;
}

// The rules took the map when they were made, but take effects and consumables only when the match begins.
void ServerSession::SettleSetups()
{
	auto& setups = matchSimulator->playerInfos;
	for (int seat = 0; seat < kSides; ++seat) {
		PlayerInfo& own = setups[seat];
		PlayerInfo& other = setups[1 - seat];
		if (GameTypeExtensions::IsRanked(gameInfo.GameType)) {
			own.mapId = PlayerInfo::kDrawnMap;
			own.matchEffectIds.clear();
			own.opponentMatchEffectIds.clear();
			own.consumableIds.clear();
		}
		if (IsScripted(gameInfo.GameType) && own.vessaId == PlayerInfo::kAiVessaId) {
			own.matchEffectIds = std::exchange(other.opponentMatchEffectIds, {});
			own.opponentMatchEffectIds.clear();
		}
	}
	playerInfos = {setups[0], setups[1]};
}

void ServerSession::SeatPlayers(bool bothPlayersConnected)
{
	for (int seat = 0; seat < kSides; ++seat) {
		const PlayerInfo& opponent = *playerInfos[1 - seat];
		playerBridges[seat]->Send(ConnectionEstablishedMessage{
			bothPlayersConnected, matchId, seat, opponent.vessaId, opponent.deck.heroId, opponent.activeCosmetics});
		if (isShutdown)
			return;
		playerBridges[seat]->player = &matchSimulator->GetPlayer(seat);
	}
}

// Frames.

void ServerSession::Tick()
{
	const auto sim = matchSimulator;
	if (!sim || !hasMatchStarted || Clock::UnscaledDeltaTime() <= 0)
		return;
	for (int seat = 0; seat < kSides; ++seat) {
		if (playerBridges[seat]->HasTimedOut())
			NoteDropped(seat);
	}

	// An AI would have no time left when its opponent's device wakes.
	const float elapsed = Clock::UnscaledDeltaTime();
	sim->Process(sim->localMatch ? std::min(elapsed, kLongestFrameAgainstAI) : elapsed);
	if (isShutdown)
		return;
	PushRestartedTimer();
	PushTotalGameTime();
}

// At most one in a frame; the others keep their flag for a later one.
void ServerSession::PushRestartedTimer()
{
	MatchSimulator& sim = *matchSimulator;
	if (std::exchange(sim.updateTurnTimer, false))
		TellBoth(&ServerBridge::OnTurnTimeChanged, sim.turnTimeDisabled || sim.localMatch ? -1 : sim.turnTimer);
	else if (std::exchange(sim.updateMulliganTimer, false))
		TellBoth(&ServerBridge::OnMulliganTimeChanged, sim.mulliganTimeDisabled ? -1 : sim.mulliganTimer);
	else if (std::exchange(sim.updateMapTimer, false))
		TellBoth(&ServerBridge::OnMapTimeChanged, sim.mapTimeDisabled ? -1 : sim.mapTimer);
}

void ServerSession::PushTotalGameTime()
{
	sendTurnTimer += Clock::DeltaTime();
	if (sendTurnTimer < SEND_TURN_TIME)
		return;
	sendTurnTimer -= SEND_TURN_TIME;
	TellBoth(&ServerBridge::OnTotalGameTimeChanged, matchSimulator->gameTimer);
}

// The watchdog.

Task<> ServerSession::CheckForDeadSession()
{
	for (co_await Delay(kWatchdogPeriod); !isShutdown; co_await Delay(kWatchdogPeriod)) {
		if (!hasMatchStarted) {
			CheckStartLimit();
			continue;
		}
		co_await CheckSeats();
		if (!isShutdown)
			CheckLoadingLimit();
	}
}

void ServerSession::CheckStartLimit()
{
	const SessionLimits& settings = services->serverSettings;
	const bool isPrivate = gameInfo.GameType == GameType::PrivateMatch;
	if (Clock::RealTimeSpan() - creationTime <= (isPrivate ? settings.maxStartWaitTimePrivateMatch : settings.maxStartWaitTime))
		return;
	Log("Session is stale!");
	ShutDown(ServerBridge::Parting::TimedOut);
}

// Every other wait of the rules for two people has a timer of its own.
void ServerSession::CheckLoadingLimit()
{
	const MatchSimulator& sim = *matchSimulator;
	if (sim.matchState != MatchSimulator::MatchState::Loading || sim.matchEnded || !gameInfo.IsMultiplayer() || sim.localMatch)
		return;
	const int absent = IsReadyToPlay(sim, 0) ? 1 : 0;
	const bool isAwaited = IsReadyToPlay(sim, 1 - absent);
	if (sim.loadingTimer <= (isAwaited && !sim.HasAnsweredMap(absent) ? kLongestSilentLoading : kLongestLoading))
		return;
	if (isAwaited)
		ConcedeForLostSeat(absent);
	else
		EndDeadSession(false);
}

Task<> ServerSession::CheckSeats()
{
	const auto sim = matchSimulator;

	// An AI waits for as long as its opponent is there.
	const bool killable = services->serverSettings.canKillStaleSessions && sim->IsStale() && !sim->IsTutorialMatch() &&
		!sim->localMatch && !parentServer.IsInProcess();

	co_await AskBoth(sim->localMatch && Clock::ListeningTimeSpan() - lastAnswer < kLongestSleep);
	if (isShutdown)
		co_return;
	for (int seat = 0; seat < kSides; ++seat) {
		if (!killable && !playerBridges[seat]->HasTimedOut())
			continue;
		NoteDropped(seat);

		// A lone player's session ends below, and must not settle a map and deal in their name first.
		sim->PlayerDisconnected(seat, killable || !gameInfo.IsMultiplayer());
	}

	if (!hasDropped.AnySet())
		co_return;
	if (hasDropped.AllSet() || !gameInfo.IsMultiplayer())
		EndDeadSession(killable);
	else if (sim->matchStarted && !sim->matchEnded)
		ConcedeForLostSeat(hasDropped[0] ? 0 : 1);
}

// At once, before the opponent can change what was true.
void ServerSession::NoteDropped(int seat)
{
	if (!std::exchange(hasDropped[seat], true))
		services->PlayerDropped(*matchSimulator, seat);
}

void ServerSession::ReportLatency(const LatencyPackage& latency)
{
	if (!latency.IsVald())
		return;
	lastAnswer = Clock::ListeningTimeSpan();
	parentServer.PlayerLatencyUpdated(latency.latencySeconds);
}

void ServerSession::EndDeadSession(bool stale)
{
	MatchSimulator& sim = *matchSimulator;
	Log(fmt::format("Found a {} session, shutting it down | matchStarted {} | matchEnded {} | duration {}",
		stale ? "stale" : "dead", TextOf(sim.matchStarted), TextOf(sim.matchEnded), FormatTimeSpan(sim.MatchDuration())));
	if (!sim.matchEnded) {
		// Whoever concedes first loses: a seat that kept the other waiting, or else seat 0.
		const int loser = sim.readyPlayers[0] && !sim.readyPlayers[1] ? 1 : 0;
		for (const int seat : {loser, 1 - loser})
			sim.GetPlayer(seat).PlayerConcede({.wasDisconnect = true});
		sim.RunChecks();
	}
	ShutDown();
}

void ServerSession::ConcedeForLostSeat(int seat)
{
	MatchSimulator& sim = *matchSimulator;
	Log(fmt::format("P{} has timed out! Setting their health to 0 to end the match. matchStarted {} | matchEnded {}"
					" | player 0 active {} | player 1 active {} | duration {}",
		seat, TextOf(sim.matchStarted), TextOf(sim.matchEnded), TextOf(seat != 0), TextOf(seat != 1),
		FormatTimeSpan(sim.MatchDuration())));
	sim.GetPlayer(seat).PlayerConcede({.wasDisconnect = true});
	sim.RunChecks();
}

// The end.

bool ServerSession::HasMatchEnded() const
{
	return matchSimulator && matchSimulator->matchEnded;
}

void ServerSession::ShutDown()
{
	ShutDown(HasMatchEnded() ? ServerBridge::Parting::MatchOver : ServerBridge::Parting::MatchLost);
}

void ServerSession::ShutDown(ServerBridge::Parting parting)
{
	if (isShutdown)
		return;
	Log("Shutting down session...");
	isShutdown = true;

	const auto keptAlive = shared_from_this();
	parentServer.OnSessionShutdown(*this);
	matchSimulator.reset();
	for (const auto& bridge : playerBridges) {
		if (bridge) {
			bridge->player = nullptr;
			bridge->Stop(parting);
		}
	}
}

void ServerSession::EndWithError(std::exception_ptr failure)
{
	const std::string report = DescribeFailure(failure);
	LogError(report);
	if (!isShutdown)
		services->MatchFailed(fmt::format("An error has ended a {} match:\n{}", ToString(gameInfo.GameType), report));
	ShutDown(ServerBridge::Parting::MatchLost);
}

Task<> ServerSession::EndOnFailure(Task<> task)
{
	try {
		co_await task;
	} catch (...) {
		EndWithError(std::current_exception());
		throw;
	}
}

std::string ServerSession::DescribeFailure(std::exception_ptr failure) const
{
	return fmt::format("{0}\nException thrown while processing match simulator: Action: {1}\n{2}\n{0}\n", std::string(30, '#'),
		matchSimulator ? matchSimulator->GetLastDebugAction() : "", MessageOf(failure));
}

void ServerSession::Log(std::string_view message) const
{
	ServerLogging::LogTag(matchId, message);
}

void ServerSession::LogError(std::string_view message) const
{
	ServerLogging::LogErrorTag(matchId, message);
}
