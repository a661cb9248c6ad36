/*
 * Finds a lobby through the matchmaking service, connects to the game server it names, and keeps
 * trying until the match takes over, the player leaves or another try is pointless. Each attempt
 * ends in a setback that says what to show, how long to wait and where to resume; failures outside
 * the network are thrown on to the caller. Server events only leave a report, which the waiting
 * loop picks up on its next frame. The stop flag is checked after waits, because leaving can
 * happen during any of them.
 */
#include "menus/lobby/match_finder.h"

#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "common/text/unicode.h"
#include "engine/core/listening_time.h"
#include "engine/core/log.h"
#include "engine/net/sockets.h"
#include "engine/system/device.h"
#include "menus/lobby/player_match_services.h"
#include "settings/document/sku_settings.h"
#include "settings/error_texts.h"
#include "simbridge/client/remote_client_bridge.h"
#include "user/wallets/rank_season_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"
#include "vessa/api.h"

using Way = LobbyPlan::Way;

namespace {

constexpr TimeSpan kPauseAfterFailure = 5s;
constexpr TimeSpan kPauseAfterReport = 2s;
constexpr TimeSpan kPauseBetweenSessionChecks = 3s;
constexpr TimeSpan kSoloLobbyLifetime = 5min;

// A host gives its code up this long before the service does. Anybody else waits this much longer than the server should.
constexpr TimeSpan kMargin = 10s;

// A server that is there connects, and brings its AI, in much less.
constexpr TimeSpan kPatienceWithServer = 6s;

constexpr int kCancelAttempts = 3;
constexpr TimeSpan kCancelTimeout = 5s;
constexpr TimeSpan kPauseBetweenCancels = 250ms;
constexpr int kTwoPlayers = 2;

// Nothing when the failure is of another class.
template <class Exception>
std::optional<Exception> Catch(std::exception_ptr failure)
try {
	std::rethrow_exception(failure);
} catch (const Exception& exception) {
	return exception;
} catch (...) {
	return std::nullopt;
}

bool IsRefusal(std::exception_ptr failure, std::string_view typePrefix)
{
	const auto refusal = Catch<Vessa::InvalidRequestException>(failure);
	return refusal && refusal->type.starts_with(typePrefix);
}

// Running out of time can show up in three ways: as a local timeout, as the service's refusal, or
// as a network error that merely mentions it in its text, in whatever case.
bool MeansNoMatchFound(std::exception_ptr failure)
{
	const auto network = Catch<Vessa::NetworkException>(failure);
	return Catch<TimeoutException>(failure) || IsRefusal(failure, "ERR_MATCHMAKING_QUICKMATCH_TIMEOUT") ||
		(network && Unicode::ToUpper(network->what()).find("TIMEOUT") != std::string::npos);
}

const MatchmakingSettings& Settings()
{
	return SkuSettings::Current().settings.matchmaking;
}

TimeSpan PrivateLobbyLifetime()
{
	return SkuSettings::Current().serverSettings.maxStartWaitTimePrivateMatch;
}

Vessa::MatchMakingParameters GetMatchMakingParameters(int maxPlayers, TimeSpan expiration, GameType type)
{
	Vessa::MatchMakingParameters parameters;
	parameters.maxPlayers = maxPlayers;
	parameters.expiresIn = expiration;
	parameters.SetBucket(GameTypeExtensions::GetMatchmakingBucket(type));
	parameters.SetParameter("MM_VERSION", Settings().GetMatchmakingVersion());
	return parameters;
}

// The bridge and lobby are taken by value, so they live as long as this task, even if the loop
// that started it has ended. Both checks fail through the task and reach KeepSeat there.
Task<> ConnectToGameServer(std::shared_ptr<RemoteClientBridge> bridge, Vessa::LobbyModel lobby, GameInfo gameInfo)
{
	if (lobby.id.empty())
		throw std::runtime_error("Received invalid match ID!");
	if (!lobby.RelayInfo)
		throw std::runtime_error("The lobby names no game server");
	co_await bridge->ConnectToServer(lobby.RelayInfo->ip, lobby.id, lobby.RelayInfo->port, std::move(gameInfo));
	bridge->SendPlayerInfo(bridge->myPlayerInfo);
}

} // namespace

Task<MatchFinder::Outcome> MatchFinder::Find()
{
	using enum Setback::Then;
	for (Setback::Then next = Start; !isStopped;) {
		// After Again the rank and the play session are still good, so only Start passes through
		// here.
		if (next == Start && !co_await Prepare())
			co_return isStopped ? Outcome::Stopped : Outcome::GivenUp;

		const Setback setback = co_await Attempt();
		if (isStopped)
			break;
		// Comes before the event, whose listeners may rely on the connection being closed.
		HangUp();
		onSetback(setback.warningKey);
		next = setback.then;
		if (next == Stop)
			co_return Outcome::Refused;

		// Also without a pause a frame passes, since a refusal may come inside the call.
		co_await Delay(setback.pause);
		co_await NextFrame();
		// Setbacks from the server ask for Start, so a lesson that loses its server gets here
		// after the first one and never tries a second.
		if (next == Start && !isStopped && plan.CanDoWithoutServer())
			co_return Outcome::PlayInProcess;
	}
	co_return Outcome::Stopped;
}

// Before the search.

Task<bool> MatchFinder::Prepare()
{
	// A private match needs neither a rank nor a claim on the play session.
	if (plan.way == Way::PrivateHost || plan.way == Way::PrivateGuest)
		co_return true;

	while (!isStopped) {
		// Carried out of the handler, because a coroutine cannot await inside a catch block.
		// Failures of other classes are not caught and end Find.
		std::exception_ptr failure;
		try {
			co_await FetchRank();
			co_await ClaimPlaySession();
			break;
		} catch (const Vessa::InternetException&) {
			failure = std::current_exception();
		}
		if (isStopped || !co_await MenuPopups::ShowInternetErrorTryAgainPopup(failure))
			co_return false;
	}
	co_return !isStopped;
}

Task<> MatchFinder::FetchRank()
{
	if (const auto* season = plan.As<RankedSeasonLobbyMenuData>()) {
		// The tier is read from the cache, so it has to be refreshed first.
		co_await player->PlayerRankSeasonManager->Refresh();
		rank = player->PlayerRankSeasonManager->GetCachedActiveSeasonTier(*season->rankedSeasonEvent);
	} else if (plan.way == Way::Search) {
		rank = co_await player->PlayerStatsManager->GetDuelRank();
	}
}

Task<> MatchFinder::ClaimPlaySession()
{
	// The flag is tested on both sides of the await, so that leaving during the check brings up no
	// popup. The next check waits for both the popup's task and the pause.
	while (!isStopped && !co_await player->IsSingleSession() && !isStopped)
		co_await WhenAll({MenuPopups::ShowSingleSessionConflict(), Delay(kPauseBetweenSessionChecks)});
}

// One attempt.

Task<MatchFinder::Setback> MatchFinder::Attempt()
try {
	// Tells Leave that there may be a queue to cancel. If the request fails the flag stays set
	// until the next attempt, so leaving during the pause still sends a cancel.
	isSearching = plan.way == Way::Search;
	const Vessa::LobbyModel lobby = co_await GetVessaMatchmakingLobby();
	isSearching = false;
	// Stored before the stop flag is tested: if the player left during the request, HangUp had no
	// id to give back, and it has to be done here.
	seatId = lobby.id;
	if (!isStopped)
		co_return co_await KeepSeat(lobby);
	GiveBackSeat();
	co_return {};
} catch (...) {
	// Find ignores the setback once stopped, so an empty one will do. Otherwise SetbackOf either
	// turns the failure into a setback or throws it on.
	co_return isStopped ? Setback() : SetbackOf(std::current_exception());
}

Task<Vessa::LobbyModel> MatchFinder::GetVessaMatchmakingLobby()
{
	Vessa::Api& api = player->GetVessa();
	if (plan.way == Way::HostedAI)
		return api.matchmaking.Create.Call(GetMatchMakingParameters(1, kSoloLobbyLifetime, plan.Type()));
	if (plan.way == Way::PrivateHost)
		return api.matchmaking.Create.Call(GetMatchMakingParameters(kTwoPlayers, PrivateLobbyLifetime(), plan.Type()));

	// Holds for the next request only, so no other call to the service may come between this and
	// Join or Play.
	api.SetTimeoutForNextRequest(Settings().timeout);
	if (const auto* guest = plan.As<JoinPrivateLobbyMenuData>())
		return api.matchmaking.Join.Call(guest->matchCode, kTwoPlayers);

	// Kept across attempts, so the wait adds up: a first search at 100 s and a retry at 130 s
	// report 30 s waited, not zero.
	firstMatchmakingSearchTime = firstMatchmakingSearchTime.value_or(Clock::RealTimeSpan());
	Vessa::QuickMatch search = Search();
	search.score = rank;
	search.matchmakingVersions = Settings().GetMatchmakingVersions();
	search.timeWaited = Clock::RealTimeSpan() - *firstMatchmakingSearchTime;
	return api.matchmaking_Quick.Play.Call(search, player->ID());
}

// Used for both Play and Cancel, so that a cancel names the same bucket and player count as the
// search it ends.
Vessa::QuickMatch MatchFinder::Search() const
{
	return {.bucket = GameTypeExtensions::GetMatchmakingBucket(plan.Type()), .maxPlayers = kTwoPlayers};
}

// Ends when the seat is lost, or no longer this one's business.
Task<MatchFinder::Setback> MatchFinder::KeepSeat(Vessa::LobbyModel lobby)
{
	const bool isHost = plan.way == Way::PrivateHost;
	TimeSpan patience = SkuSettings::Current().serverSettings.maxStartWaitTime + kMargin;
	if (isHost)
		patience = PrivateLobbyLifetime() - kMargin;
	else if (plan.way == Way::HostedAI)
		patience = kPatienceWithServer;

	// The service's clock goes on while the game stands still.
	const auto now = isHost ? Clock::RealTimeSpan : Clock::ListeningTimeSpan;
	// A host whose code lives five minutes gives up after 4:50, while a guest or searcher stays
	// ten seconds beyond the server's own limit.
	const TimeSpan deadline = now() + patience;
	const TimeSpan connectionDeadline = Clock::ListeningTimeSpan() + kPatienceWithServer;
	bool isConnected = false;

	bridge = std::make_shared<RemoteClientBridge>(std::make_shared<PlayerClientServices>());
	// ConnectToGameServer sends this as soon as it is connected, so it must be set before that
	// starts. The same goes for the listeners, or an early report would be lost.
	bridge->myPlayerInfo = plan.record->playerOne;
	ListenToServer();
	onSeatFound(bridge);
	const Task<> connecting = ConnectToGameServer(bridge, lobby, plan.record->gameInfo);
	// The loop may end before the connection does, and then nobody reads its failure. While the
	// loop runs, Result below rethrows it into Attempt.
	connecting.IgnoreFailure();

	for (; !isStopped; co_await NextFrame()) {
		if (connecting.IsDone())
			connecting.Result();
		// The exchange lets this happen once, though the task stays done on every later frame.
		if (connecting.IsDone() && !std::exchange(isConnected, true))
			onConnected(lobby.id);
		// RelayInfo is present here: without it the connecting task would have failed, and its
		// failure would have been rethrown above.
		if (!isConnected && Clock::ListeningTimeSpan() >= connectionDeadline)
			throw SocketError(fmt::format("No answer from {}:{}", lobby.RelayInfo->ip, lobby.RelayInfo->port));
		// Comes before the check for a cut connection, so that a reason given by the server wins
		// over the general warning.
		if (serverReport)
			co_return *serverReport;

		// A server that dies says nothing, and one that waits for a second player sends no pings to be missed.
		if (bridge->IsCut())
			co_return LossOfServer("ConnectionLostRetry");
		// With an opponent the deadline no longer counts, and the loop only watches the connection
		// while the map is chosen.
		if (hasOpponent || now() < deadline)
			continue;
		co_return isHost ? Setback{"PrivateMatchLobbyExpired", kPauseAfterFailure}
						 : Setback{"ConnectionTimeoutRetry", kPauseAfterReport, Setback::Then::Start};
	}
	co_return {};
}

void MatchFinder::ListenToServer()
{
	serverReport.reset();
	hasOpponent = false;

	// The bridge outlives this one in a match.
	const auto whileFinding = [this](auto action) {
		// The weak pointer is tested first, since this object may be gone when the bridge calls.
		// After HandOver the stop flag keeps events of the match from leaving reports here.
		return [this, action, alive = weak_from_this()](const auto&... told) {
			if (!alive.expired() && !isStopped)
				action(told...);
		};
	};
	const auto report = [&](std::string warningKey) {
		return whileFinding([=, this] { serverReport = {warningKey, kPauseAfterReport, Setback::Then::Start}; });
	};
	// Worked out when the event comes, not when listening starts, because the result depends on
	// whether an opponent has joined by then.
	bridge->OnTimeout.Add(whileFinding([this](const auto&) { serverReport = LossOfServer("ConnectionTimeoutRetry"); }));
	bridge->OnQueueFull.Add(report("ServerFullRetry"));
	bridge->OnDisconnect.Add(report("ConnectionLostRetry"));
	bridge->OnVersionMismatch.Add(whileFinding([this](const VersionMismatchMessage& server) {
		const MatchVersion version = {server.serverMajorVersion, server.serverMinorVersion, server.serverBuildNumber};
		// An older server asks for a retry, any other mismatch for an update. A private match
		// stops in both cases.
		serverReport = {version < MatchVersion::OfThisProgram() ? "VersionMissmatchRetry" : "Update.Required", kPauseAfterReport,
			plan.Type() == GameType::PrivateMatch ? Setback::Then::Stop : Setback::Then::Start};
	}));
	bridge->OnBothPlayersJoined.Add(whileFinding([this] {
		hasOpponent = true;

		// A code has done its work now. Any other seat ends with its match.
		if (plan.way == Way::PrivateHost)
			GiveBackSeat();
		// With the id gone, a later HangUp closes the connection but does not delete the lobby of
		// a match that is under way.
		seatId.clear();
	}));
}

// The match may have gone on without the player, who may be gone as well: no other begins by itself then.
MatchFinder::Setback MatchFinder::LossOfServer(std::string warningKey) const
{
	// Applies only to a ranked match that had both players and whose end is not already waiting on
	// the bridge. Every other loss starts a new search.
	if (hasOpponent && !bridge->IsEndWaiting() && GameTypeExtensions::IsRanked(plan.Type()))
		return {.warningKey = "ConnectionLostRanked", .then = Setback::Then::Stop};
	return {std::move(warningKey), kPauseAfterReport, Setback::Then::Start};
}

MatchFinder::Setback MatchFinder::SetbackOf(std::exception_ptr failure) const
{
	// Whatever is not network trouble ends Find, and so does an invalid session, even where it
	// counts as a connection failure.
	if (!ExceptionExtension::IsInternetConnectionException(failure) || Catch<Vessa::InvalidSessionException>(failure))
		std::rethrow_exception(failure);

	const std::string text = MessageOf(failure);
	// The service turned this code down, so trying the same one again is pointless.
	if (plan.way == Way::PrivateGuest && IsRefusal(failure, "ERR_MATCHMAKING_ADD_PLAYER")) {
		QM_VERBOSE(QMDebug::Log(text));
		return {.warningKey = "FailedJoiningPrivateMatch", .then = Setback::Then::Stop};
	}

	const bool isHost = plan.way == Way::PrivateHost;
	QM_VERBOSE(
		QMDebug::LogWarningFormat("Failed {} match! Retrying...\nException: {}", isHost ? "creating private" : "joining", text));
	AnalyticsManager::NetworkException(text);
	// A lesson waits the shorter time, since Find then lets it go on without a server.
	if (Catch<SocketError>(failure)) {
		const TimeSpan pause = plan.CanDoWithoutServer() ? kPauseAfterReport : kPauseAfterFailure;
		return {"ServerConnectionFailed", pause, Setback::Then::Start};
	}
	if (isHost)
		return {"FailedCreatingMatchRetry", kPauseAfterFailure};
	if (plan.way == Way::PrivateGuest)
		return {"FailedJoiningPrivateMatchRetry", kPauseAfterFailure};
	// When no match was found there is no pause, and the next search begins a frame later. The
	// player already waited during the request.
	return MeansNoMatchFound(failure) ? Setback{"NoMatchFoundRetry"} : Setback{"ConnectionLostRetry", kPauseAfterFailure};
}

// A code serves once. A host makes a new one, and a guest has to be given that.
void MatchFinder::OpponentLeft()
{
	const bool isGuest = plan.way == Way::PrivateGuest;
	// Only leaves a report; KeepSeat returns it on its next frame, and Find then hangs up and
	// warns as for any other setback.
	serverReport = {"VictoryDisconnect", plan.way == Way::PrivateHost ? kPauseAfterFailure : kPauseAfterReport,
		isGuest ? Setback::Then::Stop : Setback::Then::Start};
}

// Leaving.

Task<> MatchFinder::Leave()
{
	// A second call returns a finished task and does not wait for a cancel that the first one
	// started.
	if (std::exchange(isStopped, true))
		return {};
	HangUp();
	return isSearching && !player->IsDeactivated() ? LeaveQueue() : Task<>();
}

void MatchFinder::HangUp()
{
	// The member is emptied before Stop runs, so a repeated call finds no bridge and does nothing.
	if (const auto stopped = std::exchange(bridge, nullptr))
		stopped->Stop();
	GiveBackSeat();
}

// The service lets an unused seat lapse too, so a failure costs nothing but time.
void MatchFinder::GiveBackSeat()
{
	// Taking the id out means that a seat is given back once at most, however many paths lead
	// here.
	const std::string id = std::exchange(seatId, "");
	if (id.empty() || player->IsDeactivated())
		return;
	const auto& lobbies = player->GetVessa().matchmaking;
	// A guest only steps out of the host's lobby; every other way deletes the lobby. Nobody waits
	// for the request, and a failure is just logged.
	TaskExtensions::RunAsync(plan.way == Way::PrivateGuest ? Task<>(lobbies.Leave.Call(id)) : lobbies.Delete.Call(id),
		TaskExceptionHandling::LogWarning);
}

Task<> MatchFinder::LeaveQueue()
{
	for (int attempts = 1;; ++attempts) {
		player->GetVessa().SetTimeoutForNextRequest(kCancelTimeout);
		const Task<> cancel = player->GetVessa().matchmaking_Quick.Cancel.Call(Search(), player->ID());
		// Waits for the end without rethrowing, so that the failure can be examined below and
		// Leave keeps its promise not to fail.
		co_await WhenAny({cancel});

		const std::exception_ptr failure = cancel.Failure();
		// Also done when the service can no longer remove the search, or when there is no network
		// to ask over. A lobby that Play still returns is given back by Attempt.
		if (!failure || IsRefusal(failure, "ERR_MATCHMAKING_CANT_REMOVE_MATCH") ||
			(Catch<Vessa::NetworkException>(failure) && !Device::IsNetworkReachable()))
			co_return;
		// Three requests that each run into their 5 s timeout, with two pauses of 250 ms, hold the
		// player for about 15.5 s at most.
		if (attempts == kCancelAttempts || !ExceptionExtension::IsInternetConnectionException(failure)) {
			QMDebug::LogErrorFormat("Failed cancelling Vessa lobby after {} attempts: {}", attempts, MessageOf(failure));
			co_return;
		}
		co_await Delay(kPauseBetweenCancels);
	}
}
