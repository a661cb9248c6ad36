/*
 * Answers questions about finished matches, one result at a time or as a summary of many.
 */
#include "programs/match/search/match_results.h"

#include <fmt/core.h>

std::string MatchShare::Text() const
{
	// Without matches there is nothing to divide by, hence the dash.
	return matches ? fmt::format("{:.1f}%", 100.0 * count / matches) : "-";
}

bool IsWon(const ExhibitionResult& result)
{
	return result.winner == EndMatchWinner::Player0;
}

bool IsWonByEmptyDeck(const ExhibitionResult& result)
{
	return IsWon(result) && result.wasDeckOut;
}

bool IsTooLong(const ExhibitionResult& result)
{
	return result.rounds > kMostRoundsWanted;
}

int MiddleOfRounds(const std::vector<ExhibitionResult>& results)
{
	std::vector<int> rounds;
	std::ranges::transform(results, std::back_inserter(rounds), &ExhibitionResult::rounds);
	// Of an even number this is the upper middle: rounds of 4, 6, 8 and 10 give 8. There must be
	// at least one result.
	const auto middle = rounds.begin() + std::ssize(rounds) / 2;
	std::ranges::nth_element(rounds, middle);
	return *middle;
}
