/*
 * Answers the account service's matchmaking paths. A request either reserves a seat at once,
 * against the AI or in a private match, or is held open by Play as a search until it is paired,
 * cancelled, abandoned or out of time. The searches share one list: a newcomer's FindPartner fills
 * in the result on both sides, Cancel only sets a flag, and each waiting Play notices on a later
 * frame and removes its own entry. Every seat is reported through LobbyReply.
 */
#include "local_services/matches/matchmaking.h"

#include "local_services/routes.h"
#include "settings/document/sections.h"
#include "vessa/models/lobby.h"

#include <span>

namespace Local {
namespace {

using enum GameType;

constexpr GameType kCreatedTypes[] = {Tutorial, Adventure, DailyChallenge, BossBattle, FakeRankedDuel, PrivateMatch};
constexpr GameType kSearchedTypes[] = {RankedDuel, RankedSeason};

GameType TypeOfBucket(const Call& call, std::span<const GameType> allowed)
{
	// Compares the client's text with the bucket name of each allowed type, so a ranked bucket is
	// refused on the create path and an unranked one on the search path.
	const auto found = std::ranges::find(allowed, call.Text("bucket"), GameTypeExtensions::GetMatchmakingBucket);
	if (found == allowed.end())
		throw Refusal(kInvalidRequest);
	return *found;
}

// None, or the game's own and then those that it can play with.
Vessa::Texts VersionsOf(const Call& call)
{
	constexpr const char* kMember = "matchmakingVersionArray";
	return call.body[kMember].IsNull() ? Vessa::Texts() : call.TextList(kMember, MatchmakingSettings::kMostVersions);
}

// A search may leave its player out, but not name another.
GameType SearchedType(const Call& call)
{
	if (call.OptionalText("identifier"))
		call.RequireOwn("identifier");
	return TypeOfBucket(call, kSearchedTypes);
}

} // namespace

bool Matchmaking::Search::Suits(const Search& other) const
{
	// Asked of the search already in the list. One account may have several searches open, and
	// they must not be paired with each other.
	if (type != other.type || call.account == other.call.account || isPassedOver || !IsOpen())
		return false;
	// One shared version is enough: {"7", "6"} suits {"6"}. Two empty lists share nothing, so the
	// comparison for equality is what lets them meet, while an empty list never suits a filled
	// one.
	return versions == other.versions || std::ranges::find_first_of(versions, other.versions) != versions.end();
}

Matchmaking::Matchmaking(LocalServices& services) : lobbies(services), options(services.options)
{
	Routes& routes = *services.routes;
	routes.Add(Service::Account, "matchmaking/create", [this](const Call& call) { return Create(call); });
	routes.Add(Service::Account, "matchmaking/join", [this](const Call& call) { return Join(call); });
	routes.Add(Service::Account, "matchmaking/leave", [this](const Call& call) { return Json{{"leftMatch", Withdraw(call)}}; });
	routes.Add(
		Service::Account, "matchmaking/remove", [this](const Call& call) { return Json{{"removed_match", Withdraw(call)}}; });
	routes.AddWaiting(Service::Account, "matchmaking/play", [this](Call call) { return Play(std::move(call)); });
	routes.Add(Service::Account, "matchmaking/play/cancel", [this](const Call& call) { return Cancel(call); });
}

void Matchmaking::Stop()
{
	if (options.isPlayersOwn)
		lobbies.ConcedeRunningMatches();
	lobbies.host.ShutDown();
}

Json Matchmaking::Create(const Call& call)
{
	const GameType type = TypeOfBucket(call, kCreatedTypes);
	lobbies.MakeRoomFor(call.account);
	return LobbyReply(
		type == PrivateMatch ? lobbies.ReservePrivate(call.account) : lobbies.ReserveAgainstAI(type, call.account), call);
}

Json Matchmaking::Join(const Call& call)
{
	const std::string code = call.Text("matchID");
	// Spent before the code is looked up, so a wrong code costs a try and a right one gets it back
	// below.
	codeGuesses.Spend(call.account);
	const auto reservation = lobbies.ReserveGuest(code, call.account);
	if (!reservation)
		throw Refusal(kJoinRefused);
	codeGuesses.Refund(call.account);
	return LobbyReply(*reservation, call);
}

// A lobby that is gone already is no error: closing the connection ends it too.
bool Matchmaking::Withdraw(const Call& call)
{
	const std::string ticket = call.Text("matchID");
	codeGuesses.Spend(call.account);
	const Lobbies::Withdrawal withdrawal = lobbies.Withdraw(ticket, call.account);
	if (withdrawal == Lobbies::Withdrawal::NotAMember)
		throw Refusal(kAccessDenied);
	// Only a withdrawal that took place returns the try; a ticket whose lobby is gone gets a plain
	// false, but still costs one.
	if (withdrawal == Lobbies::Withdrawal::Done)
		codeGuesses.Refund(call.account);
	return withdrawal == Lobbies::Withdrawal::Done;
}

Task<Json> Matchmaking::Play(Call call)
{
	const std::shared_ptr<Search> search = BeginSearch(call);
	for (const TimeSpan end = Clock::RealTimeSpan() + options.waitForAPerson; search->IsOpen() && Clock::RealTimeSpan() < end;) {
		// Other searches need not look again, since newcomers find them in the list. One that is
		// passed over is hidden from newcomers by Suits, so it must look for itself once that
		// ends.
		if (search->isPassedOver)
			FindPartner(*search);
		co_await NextFrame();
	}
	// Nothing is awaited between the end of the loop and this line, so a search that ran out of
	// time cannot be paired any more.
	std::erase(searches, search);

	// The pairing may have come just before the cancel. The seat is then given back, or the
	// partner would wait for someone who never connects.
	if (search->isCancelled || call.IsAbandoned()) {
		if (search->found)
			lobbies.Withdraw(search->found->ticket, call.account);
		throw Refusal(kSearchEnded);
	}
	if (!search->found)
		lobbies.attendance.MetTheAI(call.account);
	co_return LobbyReply(search->found ? *search->found : lobbies.ReserveAgainstAI(search->type, call.account), call);
}

std::shared_ptr<Matchmaking::Search> Matchmaking::BeginSearch(const Call& call)
{
	const auto search = std::make_shared<Search>(call, SearchedType(call), VersionsOf(call));
	const auto isOwn = [&](const auto& other) { return other->IsOpen() && other->call.account == call.account; };
	if (std::ranges::count_if(searches, isOwn) >= std::ptrdiff_t{Lobbies::kMostForAnAccount})
		throw Refusal(kTooManyRequests);
	lobbies.MakeRoomFor(call.account);
	// The search joins the list only after it has looked, and does so even when paired, because
	// Play removes it in either case.
	FindPartner(*search);
	return searches.emplace_back(search);
}

// Two who suit each other are paired at once, so there is never a choice for the rank to make.
void Matchmaking::FindPartner(Search& search)
{
	search.isPassedOver = lobbies.attendance.IsPassedOver(search.Player());
	if (search.isPassedOver)
		return;
	// New searches are appended, so the one that has waited longest is taken first.
	const auto partner = std::ranges::find_if(searches, [&](const auto& other) {
		return other->Suits(search) && lobbies.attendance.MayMeet(other->call.account, search.call.account);
	});
	if (partner == searches.end())
		return;
	const auto reservations = lobbies.ReservePair(search.type, (*partner)->Player(), search.Player());
	(*partner)->found = reservations[0];
	search.found = reservations[1];
}

Json Matchmaking::Cancel(const Call& call)
{
	const GameType type = SearchedType(call);
	bool wasSearching = false;
	// Marks each search of this type that the account has. The list itself is left alone, as Play
	// erases the entry when it resumes.
	for (const auto& search : searches) {
		if (search->type == type && search->call.account == call.account)
			search->isCancelled = wasSearching = true;
	}

	// The cancel may have crossed the reply to the search, and an opponent would wait in vain.
	lobbies.WithdrawUnused(type, call.account);
	if (!wasSearching)
		throw Refusal(kNothingToCancel);
	return {{"canceled", true}};
}

Json Matchmaking::LobbyReply(const Lobbies::Reservation& reservation, const Call& call) const
{
	Json lobby = JsonOf(Vessa::LobbyModel{.id = reservation.ticket,
		.playerCount = reservation.playerCount,
		.maxPlayers = reservation.maxPlayers,
		.playerGlobalID = call.account,
		.playerLocalID = reservation.seat});
	// The port is asked of the host because the configured one may be 0, which takes any free
	// port.
	lobby["metadata"] = {
		{"relay_server_ip", options.relayAddress}, {"relay_server_port", lobbies.host.Port()}, {"relay_server_protocol", "tcp"}};
	return lobby;
}

} // namespace Local
