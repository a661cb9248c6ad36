#pragma once

#include "simbridge/model/deck_save_data.h"

#include <map>

// What a copy of each card adds to the share of matches that a deck wins, learnt from decks that played.
class CardWorths {
public:
	// Each deck played one match. Earlier batches count less from now on.
	void Learn(const std::vector<DeckSaveData>& decks, const std::vector<bool>& wins);

	// Zero for a card that was never played, and close to it for one that seldom was.
	double Of(CardId card) const;

private:
	struct Match {
		double result = 0;
		double weight = 1;
		size_t batch = 0;
	};
	struct Use {
		size_t match = 0;
		int copies = 0;
	};

	void Fit();
	void LevelBatches(std::vector<double>& unexplained) const;

	size_t batches = 0;
	std::vector<Match> matches;
	std::map<CardId, std::vector<Use>> usesOf;
	std::map<CardId, double> worths;
};
