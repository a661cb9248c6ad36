/*
 * Sets up the wallets of cards, heroes, cosmetics, adventures and miscellaneous items, each with
 * its own key and failure line. The shared work lies in the base class. The last two also act when
 * their table is replaced: one passes won campaign steps on to the player, the other has the
 * pre-built decks given.
 */
#include "user/wallets/ownership_managers.h"

#include "common/basics/debug.h"
#include "data/all_data.h"
#include "user/zuv_player.h"

namespace User {
// Filled during static initialisation, so static initialisers in other files must not rely on
// these lists.
const std::vector<CardId> PlayerCardManager::kAllCardIds = WalletKeysOf<CardId>();
const std::vector<HeroId> PlayerHeroManager::kAllHeroIds = WalletKeysOf<HeroId>();
const std::vector<CosmeticId> PlayerCosmeticManager::kAllCosmeticIds = WalletKeysOf<CosmeticId>();

PlayerCardManager::PlayerCardManager(ZuvPlayer& player)
	: CachedWallet(player, WalletKeys::kCards, "Error retrieving card count wallet: ({0})")
{}

const PlayerCardManager::Table& PlayerCardManager::GetAllCardCounts() const
{
	// Static, because the function returns a reference and the empty table must outlive the call.
	static const Table none;
	return Cached() ? *Cached() : none;
}

PlayerHeroManager::PlayerHeroManager(ZuvPlayer& player)
	: CachedWallet(player, WalletKeys::kHeroes, "Error retrieving heroes wallet: ({0})")
{}

PlayerCosmeticManager::PlayerCosmeticManager(ZuvPlayer& player)
	: CachedWallet(player, WalletKeys::kCosmetics, "Error retrieving cosmetics wallet: ({0})")
{}

bool PlayerCosmeticManager::HasUnlockedHeroCardCosmetic(HeroId hero) const
{
	for (const CosmeticObject* cosmetic : AllData::Get().allCosmeticData.allCosmetics) {
		const auto* card = dynamic_cast<const HeroCardCosmeticObject*>(cosmetic);
		// The first card found for the hero decides; later ones are not looked at.
		if (card && card->heroSpecific == hero)
			return HasPurchasedCosmetic(card->cosmeticId);
	}
	QMDebug::LogErrorFormat("Invalid hero card data for Hero: {}", ToString(hero));
	return false;
}

PlayerAdventureManager::PlayerAdventureManager(ZuvPlayer& player)
	: CachedWallet(player, WalletKeys::kAdventure, "Error retrieving adventure wallet: ({0})")
{}

void PlayerAdventureManager::OnReplaced(const Table&)
{
	for (const CampaignData* campaign : AllData::Get().allCampaignData.allCampaigns) {
		for (const CampaignStepData* step : campaign->campaignSteps) {
			// A step already completed is skipped, so repeated refreshes do not complete it again.
			// A step that the wallet does not hold is left as it is, not taken back.
			if (Holds(WalletKeys::kWonPrefix + ToString(step->campaignStepId)) &&
				!player.HasCompletedCampaignStep(campaign->campaignId, step->campaignStepId))
				player.CompleteCampaignStep(campaign->campaignId, step->campaignStepId);
		}
	}
}

PlayerMiscManager::PlayerMiscManager(ZuvPlayer& player)
	: CachedWallet(player, WalletKeys::kMisc, "Error retrieving misc wallet: ({0})")
{}

// Runs at each replacement, even when the new table equals the old.
void PlayerMiscManager::OnReplaced(const Table&)
{
	player.GivePreBuiltDecks();
}

} // namespace User
