/*
 * Shapes the bodies that the sweepstakes endpoints are sent and the replies they give. Replies to
 * claims and share codes extend the status, so each brings a full new standing that can replace a
 * kept one.
 */
#pragma once

#include "orvel/models/responses.h"

namespace Orvel {

struct SweepstakesTicketClaimRequest {
	int32_t TaskIndex = 0;
	int32_t TaskStepIndex = 0;

	FIELDS(TaskIndex, TaskStepIndex)
};

struct SweepstakesMultiTicketClaimRequest {
	using StepsByTask = OrderedMap<int32_t, std::vector<int32_t>>;

	// Step indexes under their task's index: {3: [0, 1]} stands for steps 0 and 1 of task 3.
	StepsByTask TasksStepsIndexes;

	FIELDS(TasksStepsIndexes)
};

struct SweepstakesSeeShareRequest {
	std::string ShareCode;

	FIELDS(ShareCode)
};

struct SweepstakesWinnersRequest {
	std::string EventId;

	FIELDS(EventId)
};

// Where a player stands in the running sweepstakes.
struct SweepstakesStatusResponse : EndpointResponseBase {
	static constexpr char CsvSeparator = ',';

	// "3:1" for step 1 of task 3.
	static std::string GetClaimTaskStepKey(int32_t taskIndex, int32_t taskStepIndex);

	bool HasClaimed(int32_t taskIndex, int32_t taskStepIndex) const;

	int32_t TotalTickets = 0;
	// Keys in the form of GetClaimTaskStepKey, such as "3:0,3:1". HasClaimed splits it anew at
	// each call.
	std::string ClaimedCsv;
	std::string ShareCode;
	bool WasShareSeen = false;
	bool HasOpenedReferral = false;
	int32_t UnlockedTaskIndex = 0;
	// Without it a kept status does not count as current, so SWEEPSTAKES_GetStatus asks the server
	// again.
	std::optional<DateTime> NextTaskUnlockTime;
	bool HasShared = false;
	std::optional<int32_t> UnlockIntervalIndex;

	FIELDS_WITH_BASE(EndpointResponseBase, TotalTickets, ClaimedCsv, ShareCode, WasShareSeen, HasOpenedReferral,
		UnlockedTaskIndex, NextTaskUnlockTime, HasShared, UnlockIntervalIndex)
};

// The whole new status, and what the request earned.
struct SweepstakesTicketClaimResponse : SweepstakesStatusResponse {
	// Not part of the kept status, so it is seen only in the reply itself.
	int32_t EarnedTickets = 0;

	FIELDS_WITH_BASE(SweepstakesStatusResponse, EarnedTickets)
};

using SweepstakesShareCodeResponse = SweepstakesTicketClaimResponse;

struct SweepstakesParticipationResponse : EndpointResponseBase {
	bool CanParticipate = false;

	FIELDS_WITH_BASE(EndpointResponseBase, CanParticipate)
};

struct SweepstakesWinnersResponse : EndpointResponseBase {
	Texts GetWinnerIds() const;

	// GetWinnerIds gives an empty list when this is absent.
	MaybeText WinnerIdsCsv;

	FIELDS_WITH_BASE(EndpointResponseBase, WinnerIdsCsv)
};

} // namespace Orvel
