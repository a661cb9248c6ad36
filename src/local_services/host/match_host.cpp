/*
 * Runs a set of open matches and the TCP connections of their clients in one loop on the frame
 * clock. Each frame takes new connections, reads what they sent, advances the sessions and then
 * sends out what has gathered. A connection begins as a guest without a match; a join message ties
 * it to a seat, and from then on its messages go to that match's session. Map and guests share
 * ownership of a match, so a guest's pointer stays valid after the host has dropped the match from
 * its map.
 */
#include "local_services/host/match_host.h"

#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "local_services/host/remote_server_bridge.h"
#include "local_services/host/setup_limits.h"

namespace {

// Well below kMostWaiting, so that a crowd leaves everybody a few frames to join.
constexpr int kMostArrivalsInAFrame = 32;

// Whatever goes wrong in one match ends that match, and no other.
template <class Step>
void RunOrEnd(ServerSession& session, Step step)
{
	try {
		step();
	} catch (...) {
		session.EndWithError(std::current_exception());
	}
}

// Together, account and AI flag skip the check of the deck, so a client has no say in them. Cosmetics are passed on to
// the opponent, so only real ones are kept.
SimBridge::PlayerInfo AsBooked(SimBridge::PlayerInfo setup, const SeatBooking& seat)
{
	setup.vessaId = seat.vessaId;
	setup.isAIControlled = seat.isAIControlled;
	std::erase_if(setup.activeCosmetics, [](CosmeticId id) { return !AllData::Get().allCosmeticData.GetCosmeticFromId(id); });
	return setup;
}

} // namespace

// The asked port hides the member of the same name, so with port 0 the listener gets 0 and the
// member the number that was really given. This needs the listener to be declared before the port.
MatchHost::MatchHost(uint16_t port, const std::string& bindAddress)
	: listener(std::in_place, port, bindAddress), port(listener->Port())
{}

bool MatchHost::Match::HasClient() const
{
	// A seat for an AI has a bridge as well, with nobody behind it, so a bridge alone does not
	// prove a client.
	const auto isClient = [this](int seat) {
		const auto& bridge = session->playerBridges[seat];
		return !seats[seat].aiSetup && bridge && !bridge->HasTimedOut();
	};
	return isClient(0) || isClient(1);
}

std::shared_ptr<ServerSession> MatchHost::OpenMatch(MatchBooking booking)
{
	if (matches.contains(booking.matchId))
		throw std::invalid_argument("The match '" + booking.matchId + "' is already open");
	const auto session = ServerSession::Create(*this, booking.matchId, booking.gameInfo, booking.services);
	matches[booking.matchId] = std::make_shared<Match>(session, booking.seats);

	for (int seat = 0; seat < kSides; ++seat) {
		if (const auto& setup = booking.seats[seat].aiSetup) {
			// The session must have the bridge first, since the set-up is added by way of it. With
			// both seats for AIs, both set-ups are handed in before this returns.
			session->AddBridge(std::make_shared<EmptyAIBridge>(), seat);
			session->AddPlayerInfo(AsBooked(*setup, booking.seats[seat]), *session->playerBridges[seat]);
		}
	}
	return session;
}

std::shared_ptr<ServerSession> MatchHost::FindMatch(const std::string& matchId) const
{
	const auto found = matches.find(matchId);
	return found == matches.end() ? nullptr : found->second->session;
}

void MatchHost::Start()
{
	TaskExtensions::RunAsync(Serve(serving.Token()), TaskExceptionHandling::Throw);
}

Task<> MatchHost::ShutDown()
{
	// Cancelled first, so that the loop in Serve stops at its next wake-up without touching the
	// host. Nothing here waits, which lets the destructor call it and ignore the task.
	serving.Cancel();
	listener.reset();
	for (const auto& [matchId, match] : matches)
		match->session->ShutDown();
	matches.clear();
	guests.clear();
	return {};
}

bool MatchHost::IsAwaitingPongs() const
{
	return std::ranges::any_of(guests, [](const Guest& guest) { return guest.bridge->IsAwaitingPong(); });
}

// The host may be gone after any wait; the token says so.
Task<> MatchHost::Serve(CancellationToken token)
{
	for (co_await NextFrame(); !token.IsCancellationRequested(); co_await NextFrame())
		ServeFrame();
}

void MatchHost::ServeFrame()
{
	// Reading comes before ticking and flushing after it, so a command and the records that follow
	// from it can pass in one frame. Guests are forgotten after the flush because that may drop
	// some too.
	AcceptGuests();
	for (Guest& guest : guests)
		Listen(guest);
	MakeRoomToWait();

	for (const auto& [matchId, match] : matches) {
		ServerSession& session = *match->session;
		RunOrEnd(session, [&] { session.Tick(); });

		// An AI never leaves, so the session would not see that a finished match is deserted.
		if (session.HasMatchEnded() && !match->HasClient())
			session.ShutDown();
	}

	for (const Guest& guest : guests)
		guest.bridge->Flush();
	ForgetLostGuests();
	std::erase_if(matches, [](const auto& entry) { return entry.second->session->IsShutdown(); });
}

void MatchHost::AcceptGuests()
{
	for (int arrivals = 0; arrivals < kMostArrivalsInAFrame; ++arrivals) {
		auto socket = listener->Accept();
		if (!socket)
			return;
		guests.push_back({std::make_shared<RemoteServerBridge>(std::move(socket))});
	}
}

void MatchHost::Listen(Guest& guest)
{
	// A join and the set-up behind it may arrive in one read: Join sets the match, and the next
	// message already takes the first branch.
	guest.bytesReceived += guest.bridge->Receive([&](const IServerMessage& message) {
		if (guest.match)
			HandleSeated(guest, message);
		else if (const auto* join = std::get_if<JoinMatchMessage>(&message))
			Join(guest, *join);
		else
			guest.bridge->Dismiss(ServerFullMessage{});
	});
	// The exchange runs only once there is damage, so a client is reported at most once for it.
	if (guest.match && guest.bridge->HasMetDamage() && !std::exchange(guest.isReported, true))
		Report(guest, "a message that no game sends");
	if (!guest.match && (Clock::RealTimeSpan() - guest.arrival > kJoinTimeout || guest.bytesReceived > kMostBytesBeforeJoin))
		guest.bridge->Dismiss(TimeoutMessage{});
}

void MatchHost::Report(const Guest& guest, const std::string& what)
{
	const ServerSession& session = *guest.match->session;
	session.services->ClientRefused({guest.match->seats[guest.seat].vessaId, session.gameInfo, session.matchId}, what);
}

// Idle connections would use up the process's descriptors. A real client joins at once, so the oldest go.
void MatchHost::MakeRoomToWait()
{
	size_t waiting = 0;
	// From the newest back, as guests stand in the order of their arrival. With 300 waiting, the
	// newest 256 stay and the other 44 are dismissed. Seated and closed ones do not count.
	for (auto guest = guests.rbegin(); guest != guests.rend(); ++guest) {
		if (!guest->match && !guest->bridge->HasTimedOut() && ++waiting > kMostWaiting)
			guest->bridge->Dismiss(ServerFullMessage{});
	}
}

std::optional<Admission> MatchHost::AdmitByAccount(const JoinMatchMessage& join) const
{
	const auto found = matches.find(join.matchId);
	for (int seat = 0; found != matches.end() && seat < kSides; ++seat) {
		if (const SeatBooking& booking = found->second->seats[seat]; !booking.aiSetup && booking.vessaId == join.playerVessaId)
			return Admission{join.matchId, seat, booking};
	}
	return std::nullopt;
}

void MatchHost::Join(Guest& guest, const JoinMatchMessage& join)
{
	RemoteServerBridge& bridge = *guest.bridge;
	if (MatchVersion{join.majorVersion, join.minorVersion, join.buildNumber} != version)
		return bridge.Dismiss(VersionMismatchMessage{version.major, version.minor, version.buildNumber});

	std::optional<Admission> admission = doorkeeper ? doorkeeper(join) : AdmitByAccount(join);
	// Looked up only after the doorkeeper has answered, since it may open the match in that call.
	const auto found = admission ? matches.find(admission->matchId) : matches.end();
	if (found == matches.end() || found->second->session->IsShutdown())
		return bridge.Dismiss(ServerFullMessage{});

	const int seat = admission->seat;
	ServerSession& session = *found->second->session;
	if (const auto& holder = session.playerBridges[seat]; holder && !holder->HasTimedOut())
		return bridge.Dismiss(ServerFullMessage{});
	if (session.HasBothPlayerInfos())
		return bridge.Dismiss(PlayerDisconnectedMessage{});

	if (session.playerBridges[seat])
		session.RemovePlayer(seat);
	session.AddBridge(guest.bridge, seat);
	guest.match = found->second;
	guest.seat = seat;
	guest.match->seats[seat] = std::move(admission->booking);
}

void MatchHost::HandleSeated(const Guest& guest, const IServerMessage& message)
{
	ServerSession& session = *guest.match->session;
	if (const auto* setup = std::get_if<PlayerInfoMessage>(&message); setup && !session.HasBothPlayerInfos())
		return TakeSetup(guest, setup->playerInfo);

	// Stays true when Relay throws: then the session ends with that error, and the client is not
	// blamed for it.
	bool isCommand = true;
	RunOrEnd(session, [&] { isCommand = guest.bridge->Relay(message); });

	// The receiver reports this, and holds it against the client.
	if (!isCommand)
		throw std::logic_error("Don't know how to process " + TypeNameOf(message) + "!");
}

void MatchHost::TakeSetup(const Guest& guest, const SimBridge::PlayerInfo& setup)
{
	ServerSession& session = *guest.match->session;
	const SeatBooking& seat = guest.match->seats[guest.seat];
	const auto refuse = [&](const std::string& reason) {
		session.LogError("Refusing a set-up with " + reason);
		Report(guest, reason);
		guest.bridge->Dismiss(PlayerDisconnectedMessage{});
	};
	// Before settleSetup, so that it never works on an oversized set-up.
	if (const std::string excess = SetupLimits::FindExcess(setup); !excess.empty())
		return refuse(excess);
	RunOrEnd(session, [&] {
		// Without settleSetup the optional always holds the set-up as sent; an empty one can only
		// come from settleSetup. AsBooked comes last, so what settleSetup returns cannot change
		// the account or the AI flag.
		if (const auto settled = seat.settleSetup ? seat.settleSetup(setup) : setup)
			session.AddPlayerInfo(AsBooked(*settled, seat), *guest.bridge);
		else
			refuse("a card that this match bans");
	});
}

// A seat that is lost after the start stays with its bridge, for the session's watchdog to find.
void MatchHost::ForgetLostGuests()
{
	std::erase_if(guests, [](const Guest& guest) {
		if (!guest.bridge->HasTimedOut())
			return false;
		if (guest.match && guest.match->session->playerBridges[guest.seat] == guest.bridge)
			guest.match->session->RemovePlayer(guest.seat);
		return true;
	});
}
