/*
 * Moves an account from a reservation to a running match. The Reserve methods append a lobby or
 * fill a seat and hand out tickets. The host asks Admit at each join, which finds the seat by its
 * ticket and has Open settle the terms and open the session if there is none yet. Withdraw,
 * WithdrawUnused, MakeRoomFor and Sweep give up seats through Leave, which judges the attendance
 * and then calls Vacate. A closed lobby stays in the list until Sweep removes it, so references to
 * lobbies hold through the other calls.
 */
#include "local_services/matches/lobbies.h"

#include "common/basics/debug.h"
#include "local_services/accounts/secrets.h"
#include "local_services/bank/bank.h"
#include "local_services/call.h"
#include "local_services/economy/economy.h"
#include "local_services/matches/adventure_setups.h"
#include "local_services/matches/fitting_opponent.h"
#include "local_services/matches/hosted_match.h"
#include "settings/document/sku.h"
#include "simulation/match/match_simulator.h"

namespace Local {
namespace {

// The first seat chooses the map, moves first against the AI, and is the one to lose when a lone player drops out.
constexpr int kFirstSeat = 0;
constexpr int kSecondSeat = 1;

constexpr size_t kSecretBytes = 16;

// The game joins at once. Whoever goes after waiting for longer than this is not to blame.
constexpr TimeSpan kFairWait = 5s;
constexpr TimeSpan kPatienceOfOpponents = 15s;

} // namespace

bool Lobbies::Lobby::IsAwaited(int seat, TimeSpan patience) const
{
	// A seat that nobody has reserved is not awaited. One that is taken still is, until its set-up
	// has arrived, and the time runs from the reservation, not from the join.
	const bool isThere = seats[seat].state == Seat::State::Free || HasCome(seat);
	return !isThere && Clock::RealTimeSpan() - seats[seat].reservedAt > patience;
}

bool Lobbies::Lobby::Occupies(const std::string& account) const
{
	// An account that is not in the first seat is looked for in the second, so the next line has
	// to compare again: it may be in neither.
	const int seat = seats[kFirstSeat].account == account ? kFirstSeat : kSecondSeat;
	return seats[seat].account == account && !(HasStarted() && session->playerBridges[seat]->HasTimedOut());
}

void Lobbies::Lobby::Vacate(int seat)
{
	// A running match is not ended from here. It goes on without the one who leaves.
	if (HasStarted())
		return;
	// Only the guest of a private match can go and leave the lobby open for another. Anybody else
	// closes it and takes the session down with it.
	if (type != GameType::PrivateMatch || seat == kFirstSeat) {
		isClosed = true;
		if (session)
			session->ShutDown();
		return;
	}
	// Clearing the seat also drops its ticket, so the former guest can no longer join with it. The
	// guest may have connected without sending a set-up yet, which is why a bridge may need
	// stopping.
	seats[seat] = {};
	if (session && session->playerBridges[seat]) {
		session->playerBridges[seat]->Stop(ServerBridge::Parting::MatchLost);
		session->RemovePlayer(seat);
	}
}

Lobbies::Lobbies(LocalServices& services)
	: attendance(services), host(services.options.matchPort, services.options.matchBindAddress), services(services)
{
	// These are set before Start, so that no join reaches a host without its doorkeeper.
	host.isInProcess = services.options.isPlayersOwn;
	host.doorkeeper = [this](const JoinMatchMessage& join) { return Admit(join); };
	host.Start();
}

void Lobbies::MakeRoomFor(const std::string& account)
{
	const auto isOwn = [&](const Lobby& lobby) { return !lobby.IsOver() && lobby.Occupies(account); };
	// With three lobbies there is room for a fourth. With four, one has to go before the caller
	// reserves the next.
	if (std::ranges::count_if(lobbies, isOwn) < std::ptrdiff_t{kMostForAnAccount})
		return;
	// Lobbies are only ever appended, so the first match in the list is the oldest.
	const auto oldest = std::ranges::find_if(lobbies, [&](const Lobby& lobby) { return isOwn(lobby) && !lobby.HasStarted(); });
	if (oldest == lobbies.end())
		throw Refusal(kTooManyRequests);
	Leave(*oldest, oldest->seats[kFirstSeat].account == account ? kFirstSeat : kSecondSeat);
}

Lobbies::Reservation Lobbies::ReserveAgainstAI(GameType type, const std::string& account)
{
	return Reserve(
		lobbies.emplace_back(Lobby{.type = type, .isAgainstAI = true}), kFirstSeat, {account}, Secrets::RandomHex(kSecretBytes));
}

ZuvCollection<Lobbies::Reservation> Lobbies::ReservePair(GameType type, const Searcher& first, const Searcher& second)
{
	Lobby& lobby = lobbies.emplace_back(Lobby{.type = type});
	return {Reserve(lobby, kFirstSeat, first, Secrets::RandomHex(kSecretBytes)),
		Reserve(lobby, kSecondSeat, second, Secrets::RandomHex(kSecretBytes))};
}

Lobbies::Reservation Lobbies::ReservePrivate(const std::string& creator)
{
	std::string code;
	// The code is drawn again while a lobby that is not over uses it, since Find would return the
	// older of the two.
	while (code.empty() || Find(code))
		code = Secrets::RandomCode(Secrets::kCapitals, kCodeLength);
	return Reserve(lobbies.emplace_back(Lobby{.type = GameType::PrivateMatch}), kFirstSeat, {creator}, code);
}

std::optional<Lobbies::Reservation> Lobbies::ReserveGuest(const std::string& code, const std::string& guest)
{
	// Find knows the tickets of all seats. The length keeps the long secret ones from being taken
	// as codes.
	Lobby* lobby = code.size() == kCodeLength ? Find(code) : nullptr;
	if (!lobby || lobby->HasStarted() || lobby->seats[kFirstSeat].account == guest)
		return std::nullopt;
	if (lobby->HasCome(kSecondSeat) && lobby->seats[kSecondSeat].account != guest)
		return std::nullopt;
	// The seat is emptied before room is made. A guest who asks twice would otherwise be counted
	// for this very lobby, and might lose another one to make room for it.
	lobby->Vacate(kSecondSeat);
	MakeRoomFor(guest);
	return Reserve(*lobby, kSecondSeat, {guest}, Secrets::RandomHex(kSecretBytes));
}

Lobbies::Reservation Lobbies::Reserve(Lobby& lobby, int seat, const Searcher& holder, std::string ticket)
{
	// The ticket is copied into the seat first, because the reply then takes the string itself.
	lobby.seats[seat] = {Seat::State::Expected, holder.account, holder.address, ticket, Clock::RealTimeSpan()};
	// The count includes the holder: a creator is told 1 of 2, the guest 2 of 2, and a player
	// against the AI 1 of 1.
	return {.ticket = std::move(ticket), .seat = seat, .playerCount = seat + 1, .maxPlayers = lobby.isAgainstAI ? 1 : kSides};
}

Lobbies::Withdrawal Lobbies::Withdraw(const std::string& ticket, const std::string& account)
{
	Lobby* lobby = Find(ticket);
	if (!lobby)
		return Withdrawal::NoSuchLobby;
	if (!lobby->HasMember(account))
		return Withdrawal::NotAMember;
	Leave(*lobby, lobby->seats[kFirstSeat].account == account ? kFirstSeat : kSecondSeat);
	return Withdrawal::Done;
}

void Lobbies::WithdrawUnused(GameType type, const std::string& account)
{
	for (Lobby& lobby : lobbies) {
		for (int seat = 0; seat < kSides; ++seat) {
			// A seat whose ticket has been used is left alone, even if its set-up is still on the
			// way.
			if (lobby.type == type && lobby.seats[seat].account == account && lobby.seats[seat].state == Seat::State::Expected)
				Leave(lobby, seat);
		}
	}
}

void Lobbies::Leave(Lobby& lobby, int seat)
{
	// Only a found pair that has not started is judged. A side is to blame if it is overdue, or if
	// it leaves while the other is not. If seat 0 has come and leaves after 8 seconds without seat
	// 1, seat 1 missed the match and seat 0 waited in vain. If it leaves after 2 seconds, the
	// blame is its own.
	for (int side = 0; side < kSides && lobby.HasFoundOpponents() && !lobby.HasStarted(); ++side) {
		if (lobby.IsAwaited(side, kFairWait) || (side == seat && !lobby.IsAwaited(1 - side, kFairWait)))
			attendance.Missed({lobby.seats[side].account, lobby.seats[side].address});
		else
			attendance.WaitedInVain(lobby.seats[side].account);
	}
	lobby.Vacate(seat);
}

void Lobbies::Sweep()
{
	const TimeSpan usualPatience = services.Get<Economy>().settings.serverSettings.maxStartWaitTime;
	attendance.Forget();
	for (Lobby& lobby : lobbies) {
		// A found pair waits 15 seconds at most, and less if the settings say so.
		const TimeSpan patience = lobby.HasFoundOpponents() ? std::min(kPatienceOfOpponents, usualPatience) : usualPatience;
		for (int seat = 0; seat < kSides; ++seat) {
			// Whether the lobby is over is asked anew for each seat. Leaving the first usually
			// closes it, and going on to the second would judge the attendance twice.
			if (!lobby.IsOver() && (lobby.IsAwaited(seat, patience) || lobby.IsLost(seat)))
				Leave(lobby, seat);
		}
	}
	// Removal waits until the loop is done, as it destroys the lobbies.
	lobbies.remove_if([](const Lobby& lobby) { return lobby.IsOver(); });
}

void Lobbies::ConcedeRunningMatches()
{
	for (const Lobby& lobby : lobbies) {
		if (!lobby.IsOver() && lobby.session && lobby.session->HasMatchStarted())
			lobby.session->matchSimulator->GetPlayer(kFirstSeat).PlayerConcede({.wasDisconnect = true});
	}
}

Lobbies::Lobby* Lobbies::Find(const std::string& ticket)
{
	const auto found = std::ranges::find_if(lobbies, [&](const Lobby& lobby) {
		return !lobby.IsOver() && (lobby.seats[kFirstSeat].ticket == ticket || lobby.seats[kSecondSeat].ticket == ticket);
	});
	// A seat that was never reserved has an empty ticket, so an empty one would match any lobby
	// with a free second seat.
	return ticket.empty() || found == lobbies.end() ? nullptr : &*found;
}

std::optional<Admission> Lobbies::Admit(const JoinMatchMessage& join)
{
	Lobby* lobby = Find(join.matchId);
	if (!lobby)
		return std::nullopt;
	const int index = lobby->seats[kFirstSeat].ticket == join.matchId ? kFirstSeat : kSecondSeat;
	Seat& seat = lobby->seats[index];
	// Asking for an expected seat is what makes a ticket good for one join. The account and the
	// type of game must be those of the reservation as well.
	if (seat.state != Seat::State::Expected || seat.account != join.playerVessaId || join.gameInfo.GameType != lobby->type)
		return std::nullopt;
	// The seat is marked as taken only after this, so a join that fails here leaves the ticket
	// unused.
	if (!lobby->session && !Open(*lobby, join.gameInfo))
		return std::nullopt;
	seat.state = Seat::State::Taken;
	return Admission{lobby->session->matchId, index, {.vessaId = seat.account, .settleSetup = lobby->settleSetup}};
}

MatchTerms::Opponent Lobbies::OpponentOf(const Lobby& lobby) const
{
	if (!lobby.isAgainstAI)
		return MatchTerms::Opponent::Person;
	const AccountWallets wallets = services.Get<Bank>().WalletsOf(lobby.seats[kFirstSeat].account);
	return FittingAI(wallets, lobby.type, services.Get<Economy>().calendar.SeasonAt(services.Now()));
}

bool Lobbies::Open(Lobby& lobby, const GameInfo& asked)
{
	std::optional<MatchTerms> terms;
	try {
		terms = MatchTerms::Settle(services, lobby.type, OpponentOf(lobby), asked);
	} catch (const DatabaseError& error) {
		// The error ends here and counts as terms that could not be settled: the join is turned
		// down, and the host does not see an exception.
		QMDebug::LogErrorFormat("A match could not be set up: {}", error.what());
	}
	if (!terms)
		return false;

	// Both players are told the match's id, so it is no ticket.
	MatchBooking booking{.matchId = Secrets::RandomHex(kSecretBytes), .gameInfo = terms->gameInfo};
	// Nobody joins for the AI, so its seat is filled in the booking. This and the game info are
	// copied before the terms are moved into the match below.
	if (terms->aiSetup)
		booking.seats[kSecondSeat] = SeatBooking::ForAI(*terms->aiSetup);
	const auto match = std::make_shared<HostedMatch>(services, attendance, setupReports, std::move(*terms),
		ZuvCollection(lobby.seats[kFirstSeat].address, lobby.seats[kSecondSeat].address));
	// The lambda shares the match with the booking, so the terms it reads live as long as either.
	// A set-up that the terms refuse is passed on as nothing, with no report of what was removed.
	lobby.settleSetup = [match](const SimBridge::PlayerInfo& sent) {
		const GameInfo& game = match->terms.gameInfo;
		const auto settled = match->terms.settleSetup(sent);
		if (settled) {
			for (const SetupRemoval& removal : RemovalsOf(sent, *settled, game.GameType))
				match->SetupTrimmed({sent.vessaId, game}, removal);
		}
		return settled;
	};
	booking.services = match;
	lobby.session = host.OpenMatch(std::move(booking));
	return true;
}

} // namespace Local
