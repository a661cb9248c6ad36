/*
 * Reports faulty set-ups, notes who left before the start, and has the match paid at its end. The
 * set-up callbacks all pass through IsReported, which settles once for each account whether
 * anything is told. PlayerDropped and MatchEnded leave flags behind that TryGiveXpAndStats reads,
 * so they must have run before it. Absences go to Attendance through NoteLeaver, at most once for
 * a match.
 */
#include "local_services/matches/hosted_match.h"

#include "data/all_data.h"
#include "engine/core/frame_loop.h"
#include "engine/core/log.h"
#include "local_services/bank/bank.h"
#include "local_services/economy/economy.h"
#include "local_services/matches/attendance.h"
#include "local_services/matches/payouts.h"
#include "local_services/throttle.h"
#include "simbridge/server/server_session.h"
#include "simulation/match.h"
#include "user/stats/trackers/player_progress_stats.h"

#include <fmt/core.h>

namespace Local {
namespace {

// In bytes, to the collector.
constexpr size_t kLongestReport = 1000;

// No account has this name.
constexpr const char* kFailures = "failures";

MatchResult ResultFor(int side, EndMatchWinner winner, bool wasGivenUp)
{
	if (winner == EndMatchWinner::Draw)
		return MatchResult::Draw;
	// Both tests agree for the winner's seat: for side 1 and a win of Player1, both are false and
	// so equal.
	if ((winner == EndMatchWinner::Player0) == (side == 0))
		return MatchResult::Win;
	return wasGivenUp ? MatchResult::Quit : MatchResult::Loss;
}

// Whoever goes back from the lobby has not lost: until the map is settled there is no match. Nor has anybody won who never came
// to it.
bool Counts(const MatchSimulator& sim, EndMatchWinner winner)
{
	using enum MatchSimulator::MatchState;
	// This relies on the order in which MatchState is declared. While loading, a win counts only
	// if the winner was ready to play.
	if (sim.matchState != Loading || winner == EndMatchWinner::Draw)
		return sim.matchState > Map;
	return IsReadyToPlay(sim, winner == EndMatchWinner::Player0 ? 0 : 1);
}

// Whoever is ready may leave an opponent who takes longer than this.
constexpr float kFairLoading = 15;

bool IsKeptWaiting(const MatchSimulator& sim, int side)
{
	// All three must hold: with both still loading, or both ready, nobody has kept the other
	// waiting.
	return sim.loadingTimer > kFairLoading && IsReadyToPlay(sim, side) && !sim.readyPlayers[1 - side];
}

std::string_view NameOf(SetupRemoval::Kind kind)
{
	switch (kind) {
	case SetupRemoval::Kind::HackedMatchEffectIds:
		return "effects";
	case SetupRemoval::Kind::HackedOpponentMatchEffectIds:
		return "effects for the opponent";
	case SetupRemoval::Kind::HackedConsumableIds:
		return "consumables";
	case SetupRemoval::Kind::HackedHeroVariableOverrides:
		break;
	}
	return "values of the hero";
}

Performance PerformanceOf(const PlayerProgressStats& progress, MatchResult result)
{
	const Simulation::Player& player = progress.player;
	// The address is left out here, because the simulation does not supply it; TryGiveXpAndStats
	// fills it in from the seats.
	return {.account = player.vessaID,
		.result = result,
		.hero = player.hero->data->heroId,
		.avatar = progress.sim.playerInfos[player.playerIndex].GetAvatar(),
		.effort = {.heroDamage = progress.GetHeroDamage(),
			.cardsPlayed = progress.GetPlayedCardCount(),
			.rounds = progress.sim.currentRound},
		.bossScore = player.hero->GetInt(VariableId::PlayerScore),
		.statistics = progress.StatWrappers};
}

} // namespace

// The services, the attendance and the throttle are held by reference, so they must outlive the
// match.
HostedMatch::HostedMatch(LocalServices& services, Attendance& attendance, Throttle& setupReports, MatchTerms terms,
	ZuvCollection<std::string> addresses)
	: ConfiguredServices(services.Get<Economy>().settings), terms(std::move(terms)), services(services), attendance(attendance),
	  setupReports(setupReports), addresses(std::move(addresses))
{}

Task<PlayerWalletsResult> HostedMatch::RequestWallets(std::string vessaId)
{
	const AccountWallets wallets = services.Get<Bank>().WalletsOf(std::move(vessaId));
	PlayerWalletsResult owned = {ForRules(wallets.Read(WalletKeys::kCards)), ForRules(wallets.Read(WalletKeys::kHeroes)),
		ForRules(wallets.Read(WalletKeys::kCosmetics))};
	// A lent deck is laid over the answer only, and nothing is written to the account. The lent
	// number replaces the owned one: with three copies owned and two lent, the rules see two.
	if (terms.lentDeck) {
		owned.herosWallet[ToString(terms.lentDeck->heroId)] = 1;
		for (const auto& [card, copies] : terms.lentDeck->Cards)
			owned.cardsWallet[ToString(card)] = copies;
	}
	co_return owned;
}

void HostedMatch::DeckValidationFailed(const SetupContext& setup, const std::string& reason)
{
	// The base class is called only after this test, so the collector and the terminal hear of the
	// same accounts.
	if (!IsReported(setup))
		return;
	ConfiguredServices::DeckValidationFailed(setup, reason);
	TellOperators(setup, reason);
}

void HostedMatch::DeckCountValidationFailed(const SetupContext& setup, const std::vector<MissingCopies>& cards, bool enforced)
{
	if (!IsReported(setup))
		return;
	ConfiguredServices::DeckCountValidationFailed(setup, cards, enforced);
	TellOperators(setup, fmt::format("{} kinds of cards that the player lacks", cards.size()));
}

void HostedMatch::SetupTrimmed(const SetupContext& setup, const SetupRemoval& removal)
{
	if (!IsReported(setup))
		return;
	const std::string summary = fmt::format("{} {}", removal.count, NameOf(removal.kind));
	SetupRemoval report = removal;
	// A text that is too long is replaced whole by the summary, since JSON cut in the middle could
	// not be read.
	if (report.removed.size() > kLongestReport)
		report.removed = summary;
	ConfiguredServices::SetupTrimmed(setup, report);
	TellOperators(setup, summary);
}

void HostedMatch::ClientRefused(const SetupContext& setup, const std::string& what)
{
	if (IsReported(setup))
		TellOperators(setup, what);
}

void HostedMatch::MatchFailed(const std::string& report)
{
	// Failures share one allowance under a single key, whoever was playing. Without strangers
	// there is no limit.
	if (!services.options.servesStrangers || setupReports.TrySpend(kFailures))
		ConfiguredServices::MatchFailed(report);
}

bool HostedMatch::IsReported(const SetupContext& setup)
{
	// Only the first question about an account spends from the throttle. Its answer is kept for
	// the match, so several complaints about one set-up are all reported or all held back.
	const auto [report, isNew] = reports.try_emplace(setup.vessaId);
	if (isNew)
		report->second = setupReports.TrySpend(setup.vessaId);
	return report->second;
}

void HostedMatch::TellOperators(const SetupContext& setup, std::string_view what)
{
	// Repeated complaints about one account give a single line, but if two accounts take turns,
	// each change gives another.
	if (services.options.servesStrangers && std::exchange(lastToldOf, setup.vessaId) != setup.vessaId)
		EngineLog::Warning(fmt::format("Account {} has brought to a match what it may not: {}", setup.vessaId, what));
}

void HostedMatch::PlayerDropped(MatchSimulator& sim, int side)
{
	// This tests whether an answer exists, not whether it is true, so a second drop cannot change
	// the first. The other side is taken as the winner, and the question comes before the
	// concession below can alter the state.
	if (!wasLeftBeforeStart)
		wasLeftBeforeStart = !Counts(sim, side == 0 ? EndMatchWinner::Player1 : EndMatchWinner::Player0);
	// Once the first turn has begun, leaving is an ordinary defeat and no absence.
	if (!sim.matchStarted && !sim.matchEnded)
		NoteLeaver(sim, side);

	// The rules would accept the map for whoever is gone, and have the other load a match that is none.
	if (sim.matchState == MatchSimulator::MatchState::Map && !sim.localMatch)
		sim.GetPlayer(side).PlayerConcede({.wasDisconnect = true});
}

// Before the first turn, whoever goes has not come to the match. Only the first to do so has left somebody.
void HostedMatch::NoteLeaver(const MatchSimulator& sim, int side)
{
	// The exchange stands last on purpose: the flag is set only for a public match that is not
	// local, and any later call returns here.
	if (!GameTypeExtensions::IsPublicMatch(terms.gameInfo.GameType) || sim.localMatch || std::exchange(hasLeaver, true))
		return;
	// Whoever leaves after waiting too long for an opponent still loading is not the absent one;
	// the blame passes to the other seat.
	const int absent = IsKeptWaiting(sim, side) ? 1 - side : side;
	FrameLoop::Guarded([&] {
		// The seat gives both the account and the address, so the two lists must be in the same
		// order.
		attendance.Missed({sim.GetPlayerVessaId(absent), addresses[absent]});
		attendance.WaitedInVain(sim.GetPlayerVessaId(1 - absent));
	});
}

Task<std::array<EndGameXp, 2>> HostedMatch::TryGiveXpAndStats(MatchSimulator& sim, EndMatchWinner winner)
{
	// When neither has loaded in time, nobody has waited.
	const int loser = winner == EndMatchWinner::Player0 ? 1 : 0;
	// Here even the side named as winner was not ready when the connection was lost, so neither is
	// charged with an absence.
	const bool hasNeitherLoaded =
		wasLost && sim.matchState == MatchSimulator::MatchState::Loading && !IsReadyToPlay(sim, 1 - loser);
	if (!sim.matchStarted && !hasNeitherLoaded)
		NoteLeaver(sim, loser);

	// Two who are lost together have not left each other: the network was at fault, or this machine.
	if (wasLeftBeforeStart.value_or(false) || sim.disconnectedPlayers.AllSet() || !Counts(sim, winner) || !Progress().AnySet())
		co_return kEmptyEndGameXps;

	FinishedMatch match{.id = sim.matchId, .terms = terms, .duration = sim.MatchDuration()};
	// A seat without progress stays empty, and whoever reads the match must allow for that.
	for (int side = 0; side < kSides; ++side) {
		if (!Progress()[side])
			continue;
		match.sides[side] = PerformanceOf(*Progress()[side], ResultFor(side, winner, wasGivenUp));
		match.sides[side]->address = addresses[side];
	}
	const std::array<EndGameXp, 2> earned = services.Get<Payouts>().Pay(match);
	// If a leaver was noted, Met must not run, or it would erase the wait in vain that NoteLeaver
	// has just recorded.
	if (match.sides.AllSet() && !hasLeaver) {
		for (const auto& side : match.sides)
			attendance.Met({side->account, side->address});
	}
	co_return earned;
}

} // namespace Local
