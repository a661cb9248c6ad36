/*
 * Turns the battleground campaign into matches that can be played by seed. BattlegroundSteps lists
 * one entry for each possible step, then the last step again for each playable deck; MatchAt
 * builds the match only when it is called with a seed. One generator runs through the choice of
 * deck, the drops and the choice of opponent, in that order, so a draw added anywhere changes all
 * that follow it. The game's data must be installed before the steps are listed.
 */
#include "campaigns/steps.h"
#include "common/random/random_sequences.h"
#include "data/all_data.h"
#include "settings/setups/battleground_roll.h"
#include "settings/setups/prepared_match.h"
#include "simbridge/model/premade_setups.h"

#include <fmt/core.h>

namespace {

const CampaignLancersBattlegroundData& Battleground()
{
	const AllCampaignData& campaigns = AllData::Get().allCampaignData;
	return dynamic_cast<const CampaignLancersBattlegroundData&>(*campaigns.GetCampaignById(CampaignId::LancersBattleground));
}

// The rarest of the three cards that a crate offers.
CardId TakeCard(HeroId hero, Random& random)
{
	std::vector<const CardData*> offers;
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		if (card->availableToPlayer && card->IsUsableBy(hero))
			offers.push_back(card);
	}
	offers = TakeRandom(offers, random, 3).ToList();
	// Among equally rare offers the first one wins, as max_element keeps the earliest.
	return (*std::ranges::max_element(offers, {}, &CardData::cardRarity))->DataId;
}

// A player who has taken every drop up to that step. The AI drinks no potions, so a person does better.
SimBridge::PlayerInfo PlayerAt(size_t step, const PlayableDeckData& start, Random& random)
{
	const CampaignLancersBattlegroundData& campaign = Battleground();
	SimBridge::PlayerInfo player = AIOpponent(MakeCopy({start.deckName, start.heroId, start.cards}));
	std::vector<const MatchEffectData*> items = Shuffle(campaign.itemPool, random).ToList();
	// The step's own index counts too: for step 2 the drops at 0, 1 and 2 are taken.
	for (size_t arrival = 0; arrival <= step; ++arrival) {
		for (const auto& option : campaign.postSteps.at(arrival)->stepEndSequence) {
			const auto* drop = dynamic_cast<const LancersCampaignStepInfoData::SupplyDropOption*>(option.get());
			if (!drop)
				continue;
			for (int crate = 0; crate < drop->cardChoices; ++crate)
				++player.deck.Cards[TakeCard(start.heroId, random)];
			for (int crate = 0; crate < drop->itemChoices; ++crate) {
				// The pool was shuffled once, so taking from its end never hands out the same
				// entry twice. It must hold at least as many items as these drops give.
				player.matchEffectIds.push_back({items.back()->uniqueId});
				items.pop_back();
			}
		}
	}
	return player;
}

// With that deck, or else with any of them.
ExhibitionMatch MatchAt(size_t index, const PlayableDeckData* start, int seed)
{
	const CampaignLancersBattlegroundData& campaign = Battleground();
	Random random(seed);
	if (!start)
		start = RandomElementOrDefault(campaign.playableDecks, random);
	SimBridge::PlayerInfo player = PlayerAt(index, *start, random);
	const CampaignStepId id = RandomElementOrDefault(campaign.possibleSteps.at(index).options, random);
	// The roll takes the seed itself and not the generator, so the number of draws before it has
	// no influence on it.
	const RandomStepData roll = GetMinionDeckData(campaign.GetCampaignStepData<CampaignLevelStepData>(id), seed);
	player.mapId = roll.mapId;
	player.heroVariableOverrides = roll.playerVariableOverrides;
	player.opponentMatchEffectIds = roll.opponentEffects;
	return {seed, {GameType::Adventure, campaign.campaignId, id}, std::move(player), roll.Opponent()};
}

} // namespace

std::vector<CampaignStep> BattlegroundSteps()
{
	std::vector<CampaignStep> steps;
	for (size_t index = 0; index < Battleground().possibleSteps.size(); ++index) {
		std::string name = fmt::format("{}.", index + 1);
		for (const CampaignStepId id : Battleground().possibleSteps[index].options)
			name += " " + ToString(id);
		// Without a deck, MatchAt draws one anew for each seed.
		steps.push_back({std::move(name), std::bind_front(MatchAt, index, nullptr)});
	}

	// The last step tells most about how even the decks are.
	const size_t last = steps.size() - 1;
	// The address of the deck is bound, so the installed data must outlive the steps.
	for (const PlayableDeckData* deck : Battleground().playableDecks)
		steps.push_back({"   with " + deck->name, std::bind_front(MatchAt, last, deck)});
	return steps;
}
