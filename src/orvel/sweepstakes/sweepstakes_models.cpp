/*
 * Reads the comma-separated lists in the replies, to tell which task steps were claimed and who
 * won.
 */
#include "orvel/sweepstakes/sweepstakes_models.h"

#include "common/basics/strings.h"
#include "common/text/format.h"

#include <algorithm>

namespace Orvel {

std::string SweepstakesStatusResponse::GetClaimTaskStepKey(int32_t taskIndex, int32_t taskStepIndex)
{
	return StringFormat("{0:N0}:{1:N0}", taskIndex, taskStepIndex);
}

bool SweepstakesStatusResponse::HasClaimed(int32_t taskIndex, int32_t taskStepIndex) const
{
	// Whole entries are compared, so "3:1" is not found in a list that holds only "13:1".
	return std::ranges::count(Strings::Split(ClaimedCsv, CsvSeparator), GetClaimTaskStepKey(taskIndex, taskStepIndex)) > 0;
}

Texts SweepstakesWinnersResponse::GetWinnerIds() const
{
	return WinnerIdsCsv ? Strings::Split(*WinnerIdsCsv, SweepstakesStatusResponse::CsvSeparator) : Texts();
}

} // namespace Orvel
