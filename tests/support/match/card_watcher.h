#pragma once

#include "support/match/match_watcher.h"

// Also knows what the game's own cards keep to, though a rule could do otherwise: each takes its price once, nothing
// happens to a unit that has left the board, and no store is overdrawn.
class CardWatcher : public MatchWatcher {
public:
	using MatchWatcher::MatchWatcher;

private:
	// A card that is being played, or an ability that is being used.
	struct Purchase {
		int side = 0;
		VariableId currency = {};
		int price = 0;
		int taken = 0;
		ObjectId card;
		std::string name;
	};

	void Follow(const ISimEvent& event) override;
	void FollowPurchase(const ISimEvent& event);
	void FollowValue(const TargetVariableChangedEvent& change);
	void FollowEffect(const ISimEvent& event);
	void ExpectPresent(ObjectId unit, std::string_view what);
	void Close();

	// The innermost last.
	std::vector<Purchase> purchases;
	ZuvCollection<VariableMap> stores;
	std::map<ObjectId, CardId> units;
	std::set<ObjectId> departed;
};
