#pragma once

#include "orvel/sweepstakes/sweepstakes_models.h"
#include "orvel/web_requests.h"

// The events in which a player collects tickets for a draw. The last status that a reply brought is kept, under the player's id
// and the event's. For a player without account, all but SWEEPSTAKES_CanParticipate fail with InvalidOperationException.
namespace Orvel::SweepstakesWebRequests {

using WebRequests::Player;

// The kept status is served for Config::SweepstakesCacheTime, while its next task is yet to unlock.
Task<SweepstakesStatusResponse> SWEEPSTAKES_GetStatus(const Player& player, std::string eventId, bool canForceRefresh);

// Serves the kept status of this player and event, however old it is.
Task<SweepstakesStatusResponse> SWEEPSTAKES_GetCachedStatus(const Player& player, std::string eventId);

Task<SweepstakesTicketClaimResponse> SWEEPSTAKES_Claim(
	const Player& player, std::string eventId, int32_t taskIndex, int32_t taskStepIndex);
Task<SweepstakesTicketClaimResponse> SWEEPSTAKES_ClaimMulti(
	const Player& player, std::string eventId, SweepstakesMultiTicketClaimRequest::StepsByTask tasksStepsIndexes);
Task<SweepstakesShareCodeResponse> SWEEPSTAKES_ShareCode(const Player& player, std::string eventId);

// Redeems another player's code. One that is blank or too long is refused with "INVALID_CODE" without asking.
Task<SweepstakesTicketClaimResponse> SWEEPSTAKES_SeeShareCode(const Player& player, std::string eventId, std::string shareCode);

Task<SweepstakesParticipationResponse> SWEEPSTAKES_CanParticipate(const Player& player);
Task<SweepstakesWinnersResponse> SWEEPSTAKES_GetWinners(const Player& player, std::string eventId);

// Outside staging, these send nothing and have no reply.
Task<std::optional<SweepstakesStatusResponse>> SWEEPSTAKES_DEBUG_Reset(const Player& player);
Task<std::optional<SweepstakesStatusResponse>> SWEEPSTAKES_DEBUG_Unlock(const Player& player, std::string eventId);

} // namespace Orvel::SweepstakesWebRequests
