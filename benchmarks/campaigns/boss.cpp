// The boss of an event, met with the first deck that a player has, and with those of all heroes in turn.

#include "campaigns/steps.h"
#include "data/all_data.h"
#include "local_services/economy/content.h"
#include "settings/document/sku.h"
#include "settings/setups/boss_setup.h"
#include "simbridge/events/variable_events.h"

#include <fmt/core.h>

namespace {

// The health that the boss lost.
int ScoreOf(std::span<const SimEventPtr> records)
{
	int score = 0;
	for (const SimEventPtr& event : records) {
		const auto* change = event->As<TargetVariableChangedEvent>();
		// The value overwrites the score and is not added to it, so the last change stands.
		// Without any change the score is 0.
		if (change && change->variable == VariableId::PlayerScore)
			score = change->value;
	}
	return score;
}

// The lambda copies the decks and the setup, because the step outlives the loop that made them.
// The seed walks through the decks: with three of them, seeds 1, 2 and 3 take those at 1, 2 and 0.
// The list must not be empty.
CampaignStep StageWith(const std::vector<DeckSaveData>& decks, const BossSetup& setup, std::string name)
{
	const auto meet = [=](int seed) {
		PreparedMatch match = setup.Prepare({}, decks[seed % decks.size()], {});
		return ExhibitionMatch(seed, GameInfo::BossBattle, std::move(match.playerOne), std::move(match.playerTwo));
	};
	return {std::move(name), meet, ScoreOf};
}

} // namespace

std::vector<CampaignStep> BossStages()
{
	// With a list of one, every seed takes the same deck.
	const std::vector<DeckSaveData> first = {MakeCopy(AllData::Get().startingData.harrowStarterDeck)};
	std::vector<CampaignStep> steps;
	for (const auto& [key, boss] : Local::EconomyContent::Shipped().settings.GameEvents.Bosses.Settings) {
		for (const auto& [index, stage] : boss.Stages) {
			// Where there is no setup for a stage, value() throws, and no boss is listed at all.
			const BossSetup setup = BossSetup::Of(stage, index).value();
			steps.push_back(StageWith(first, setup, fmt::format("{}, stage {}, first deck", key, index + 1)));
			steps.push_back(StageWith(StarterDecks(), setup, fmt::format("{}, stage {}, all decks", key, index + 1)));
		}
	}
	return steps;
}
