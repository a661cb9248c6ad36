/*
 * Counts how many results meet a condition: ShareOf puts the question to each one and gathers the
 * answers in a MatchShare.
 */
#pragma once

#include "local_services/host/exhibition_match.h"

// The limit itself is still fine: IsTooLong starts at 21 rounds.
constexpr int kMostRoundsWanted = 20;

// A share of matches, as in "64.2%".
struct MatchShare {
	void Count(bool isSo)
	{
		++matches;
		// A true counts as 1, a false as 0.
		count += isSo;
	}
	std::string Text() const;

	int count = 0;
	int matches = 0;
};

template <class Question>
MatchShare ShareOf(const std::vector<ExhibitionResult>& results, Question isSo)
{
	MatchShare share;
	for (const ExhibitionResult& result : results)
		share.Count(std::invoke(isSo, result));
	return share;
}

// By whoever is Player0.
bool IsWon(const ExhibitionResult& result);
bool IsWonByEmptyDeck(const ExhibitionResult& result);

bool IsTooLong(const ExhibitionResult& result);
int MiddleOfRounds(const std::vector<ExhibitionResult>& results);
