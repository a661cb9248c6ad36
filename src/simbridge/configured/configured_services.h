#pragma once

#include "simbridge/server/session_services.h"
#include "simulation/match/zuv_collection.h"

class PlayerProgressStats;
struct Sku;

// For one match, wherever it is hosted: answers the rules from a settings document, counts what the people in it do, and
// reports who asked for more than they may have.
class ConfiguredServices : public SessionServices {
public:
	bool EnforcesValidDecks() const override;
	bool IsOnNaughtyList(std::string_view vessaId) const override;
	const StormSets* GetStormSets() const override;
	void TrackProgress(Simulation::Player& player) override;

	// These tell analytics.
	void DeckValidationFailed(const SetupContext& setup, const std::string& reason) override;
	void DeckCountValidationFailed(const SetupContext& setup, const std::vector<MissingCopies>& cards, bool enforced) override;
	void SetupTrimmed(const SetupContext& setup, const SetupRemoval& removal) override;

	// Null for the AI, and in a match that earns nothing. They last as long as the match.
	const ZuvCollection<const PlayerProgressStats*>& Progress() const { return progress; }

protected:
	// The document must outlive this.
	explicit ConfiguredServices(const Sku& settings);

private:
	const Sku& settings;
	ZuvCollection<const PlayerProgressStats*> progress;
};
