/*
 * Answers a match's questions from the settings document and passes its reports on to analytics.
 * The constructor copies the start-up limits into the base class's serverSettings, while the other
 * answers are read from the document at each call. TrackProgress fills the progress collection,
 * one slot per player index.
 */
#include "simbridge/configured/configured_services.h"

#include "analytics/events/analytics_manager.h"
#include "settings/document/sku.h"
#include "simulation/match/match_simulator.h"
#include "user/stats/trackers/player_progress_stats.h"

ConfiguredServices::ConfiguredServices(const Sku& settings) : settings(settings)
{
	const DedicatedServerSettings& server = settings.serverSettings;
	serverSettings = {server.maxStartWaitTime, server.maxStartWaitTimePrivateMatch, server.canKillStaleSessions};
}

bool ConfiguredServices::EnforcesValidDecks() const
{
	return settings.serverSettings.enforceValidDeck;
}

bool ConfiguredServices::IsOnNaughtyList(std::string_view vessaId) const
{
	return std::ranges::count(settings.settings.naughtyList, vessaId) > 0;
}

const StormSets* ConfiguredServices::GetStormSets() const
{
	// Null when the document has no storm settings. Otherwise the pointer leads into the document
	// itself, so it's valid no longer than that.
	return settings.StormSettings ? &settings.StormSettings->stormSets : nullptr;
}

void ConfiguredServices::DeckValidationFailed(const SetupContext& setup, const std::string& reason)
{
	AnalyticsManager::DeckValidationFailed(setup.vessaId, reason, setup.gameInfo.GameType, setup.matchId);
}

void ConfiguredServices::DeckCountValidationFailed(
	const SetupContext& setup, const std::vector<MissingCopies>& cards, bool enforced)
{
	// Keyed by card, so a card listed twice would keep its last counts.
	OrderedMap<CardId, AnalyticsManager::CopyCounts> counts;
	for (const auto& [cardId, inDeck, owned] : cards)
		counts[cardId] = {inDeck, owned};
	AnalyticsManager::DeckCountValidationFailed(setup.vessaId, counts, enforced, setup.gameInfo.GameType, setup.matchId);
}

void ConfiguredServices::SetupTrimmed(const SetupContext& setup, const SetupRemoval& removal)
{
	AnalyticsManager::SetupTrimmed(setup.vessaId, setup.gameInfo, removal);
}

void ConfiguredServices::TrackProgress(Simulation::Player& player)
{
	MatchSimulator& sim = player.sim;
	// Both conditions must hold, or the player's slot stays as it was.
	if (GameTypeExtensions::CanEarnStatsAndXp(sim.gameInfo.GameType) && !sim.playerInfos[player.playerIndex].isAIControlled)
		progress[player.playerIndex] = &sim.Create<PlayerProgressStats>(sim, player);
}
