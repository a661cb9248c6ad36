/*
 * Lists the matches of Lunet's campaign, one entry for each of its steps that is a
 * CampaignLunetStepData. The seed decides the deck, the extra effects and the match itself, so a
 * step and a seed give the same set-up each time. The entries refer to the installed data, which
 * must outlive them.
 */
#include "campaigns/steps.h"
#include "common/random/random_sequences.h"
#include "data/all_data.h"
#include "settings/setups/prepared_match.h"

namespace {

// What a run holds by then: any of the effects, since the offers are as good as random.
std::vector<MatchEffectId> PickedEffects(const CampaignLunetData& campaign, int count, int seed)
{
	Random random(seed);
	std::vector<MatchEffectId> effects;
	for (const ChildObjectData* effect : TakeRandom(campaign.potentialMatchEffects, random, count))
		effects.push_back({effect->uniqueId});
	return effects;
}

// With one of the two decks that everybody has.
ExhibitionMatch MatchOf(const CampaignLunetData& campaign, const CampaignLunetStepData& step, int seed)
{
	const StartingData& starting = AllData::Get().startingData;
	// Odd seeds play Harrow's deck and even ones Pyrel's, so seeds 1 to 200 give each of them 100
	// matches.
	SimBridge::PlayerInfo person{.matchEffectIds = GetPlayerEffects(step),
		.opponentMatchEffectIds = GetOpponentEffects(step),
		.mapId = step.mapId(),
		.deck = MakeCopy(seed % 2 ? starting.harrowStarterDeck : starting.pyrelStarterDeck)};
	// The picks join the step's own effects for the opponent, and do not replace them.
	for (const MatchEffectId& effect : PickedEffects(campaign, step.activePickedCards, seed))
		person.opponentMatchEffectIds.push_back(effect);
	const GameInfo game(GameType::Adventure, campaign.campaignId, step.campaignStepId);
	return {seed, game, std::move(person), AdventureOpponent(step)};
}

} // namespace

std::vector<CampaignStep> LunetSteps()
{
	const CampaignData* record = AllData::Get().allCampaignData.GetCampaignById(CampaignId::LunetTheAmazing);
	const auto& campaign = dynamic_cast<const CampaignLunetData&>(*record);
	std::vector<CampaignStep> steps;
	for (const CampaignStepData* each : campaign.campaignSteps) {
		// Steps of another type are left out.
		if (const auto* step = dynamic_cast<const CampaignLunetStepData*>(each))
			steps.push_back({step->name, [&campaign, step](int seed) { return MatchOf(campaign, *step, seed); }});
	}
	return steps;
}
