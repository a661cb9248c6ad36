#include "programs/match/search/card_worths.h"

namespace {

// How much of its weight a match keeps when the next batch comes.
constexpr double kMemory = 0.6;

// The worth of a card is halved when the squares of the copies played add up to this, and trusted when they are far more.
constexpr double kCaution = 60;

constexpr int kSweeps = 30;

} // namespace

void CardWorths::Learn(const std::vector<DeckSaveData>& decks, const std::vector<bool>& wins)
{
	for (Match& match : matches)
		match.weight *= kMemory;
	for (size_t deck = 0; deck < decks.size(); ++deck) {
		for (const auto& [card, copies] : decks[deck].Cards)
			usesOf[card].push_back({matches.size(), copies});
		matches.push_back({.result = wins[deck] ? 1.0 : 0.0, .batch = batches});
	}
	++batches;
	Fit();
}

double CardWorths::Of(CardId card) const
{
	const auto worth = worths.find(card);
	return worth == worths.end() ? 0 : worth->second;
}

// A ridge regression, solved one card after the other: each explains what the others leave over.
void CardWorths::Fit()
{
	worths.clear();
	std::vector<double> unexplained;
	for (const Match& match : matches)
		unexplained.push_back(match.result);

	for (int sweep = 0; sweep < kSweeps; ++sweep) {
		LevelBatches(unexplained);
		for (const auto& [card, uses] : usesOf) {
			double& worth = worths[card];
			double explained = 0;
			double total = kCaution;
			for (const auto& [match, copies] : uses) {
				explained += matches[match].weight * copies * (unexplained[match] + copies * worth);
				total += matches[match].weight * copies * copies;
			}
			const double change = explained / total - worth;
			worth += change;
			for (const auto& [match, copies] : uses)
				unexplained[match] -= copies * change;
		}
	}
}

// Decks grow stronger from batch to batch, which is not the merit of single cards.
void CardWorths::LevelBatches(std::vector<double>& unexplained) const
{
	std::vector<double> sums(batches);
	std::vector<int> counts(batches);
	for (size_t match = 0; match < matches.size(); ++match) {
		sums[matches[match].batch] += unexplained[match];
		++counts[matches[match].batch];
	}
	for (size_t match = 0; match < matches.size(); ++match)
		unexplained[match] -= sums[matches[match].batch] / counts[matches[match].batch];
}
