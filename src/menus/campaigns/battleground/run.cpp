/*
 * Holds the rules of a run that need no screen: its seeds, the steps rolled from them, whether a
 * potion was spent, and how the player stands with a deck. The same seed and content lead to the
 * same steps, so a run can be rebuilt from its save.
 */
#include "menus/campaigns/battleground/run.h"

#include "common/basics/enum_text.h"
#include "common/random/random_sequences.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace BattlegroundRun {

int SeedOfRun(int hour, int second, int draw)
{
	// Hour 14, second 5 and draw 100 give 514. The sum is done unsigned because large draws
	// overflow, which wraps there but is undefined for int.
	return static_cast<int>(static_cast<uint32_t>(hour) + static_cast<uint32_t>(second) * static_cast<uint32_t>(draw));
}

int SeedOfStep(const RunSave& run, int step)
{
	// Each step gets its own seed: a run seed of 1000 gives 1003 for step 3.
	return static_cast<int>(static_cast<uint32_t>(run.adventureSeed) + static_cast<uint32_t>(step));
}

std::vector<std::string> RollSteps(const CampaignLancersBattlegroundData& campaign, int seed)
{
	Random random(seed);
	std::vector<std::string> steps;
	// One generator serves all places in turn, so adding or moving a place in the content also
	// changes what later places draw.
	for (const auto& place : campaign.possibleSteps)
		steps.push_back(ToString(RandomElementOrDefault(place.options, random)));
	return steps;
}

const CampaignLevelStepData& StepAt(const CampaignLancersBattlegroundData& campaign, const RunSave& run, int step)
{
	// A step outside the saved list throws. A name that is unknown or not a level step falls back
	// to LancersBattleEasy, so an old save stays playable.
	const auto id = EnumAsString::TryParse<CampaignStepId>(run.currentSteps.at(step));
	const CampaignLevelStepData* data = id ? campaign.GetCampaignStepData<CampaignLevelStepData>(*id) : nullptr;
	if (!data)
		data = campaign.GetCampaignStepData<CampaignLevelStepData>(CampaignStepId::LancersBattleEasy);
	if (!data)
		throw std::logic_error("The battleground has no step LancersBattleEasy");
	return *data;
}

bool HasSpentPotion(const RunSave& run)
{
	// With potionsActive at 2 and one id left, 1 < 2 tells that a potion was drunk.
	return static_cast<int>(run.potionIds.size()) < run.potionsActive;
}

} // namespace BattlegroundRun

DeckStanding DeckStanding::Of(const PlayableDeckData& deck, const ZuvPlayer& player)
{
	const RunSave& run = player.Data().lancersBattlegroundSaveData;
	const int id = deck.uniqueId;
	const bool isClaimed = run.claimedWonDecks.contains(id);

	// After a claim whose reply was lost the token is gone, but trying again settles the matter.
	const bool hasToken = player.PlayerCurrencyManager->GetCurrency(WalletKeys::kBattlegroundClaimPrefix + deck.rewardBankId) > 0;
	const bool isEarned = deck.DeckIsUnlocked();
	// A deck in wonDecks but not yet claimed counts as won and claimable. Once claimed it stays
	// won, but canClaim is false even if a token remains. A deck that requires no statistic is
	// never marked as new.
	return {.isOwned = deck.free || player.PlayerAdventureManager->HasPurchasedAdventure(CampaignId::LancersBattleground),
		.isEarned = isEarned,
		.isNew = isEarned && deck.statRequiredAmount > 0 && !run.seenUnlockedDecks.contains(id),
		.hasWon = isClaimed || run.wonDecks.contains(id),
		.canClaim = !isClaimed && (hasToken || run.wonDecks.contains(id))};
}
