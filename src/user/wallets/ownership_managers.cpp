#include "user/wallets/ownership_managers.h"

#include "common/basics/debug.h"
#include "data/all_data.h"
#include "user/zuv_player.h"

namespace User {
namespace {

const OrderedMap<HeroId, CosmeticId> kHeroCards = {
	{HeroId::Harrow, CosmeticId::AltHarrowHeroCard01},
	{HeroId::Pyralis, CosmeticId::AltPyrelHeroCard01},
	{HeroId::Solenne, CosmeticId::AltSolenneHeroCard01},
	{HeroId::Fernwald, CosmeticId::AltFernwaldHeroCard01},
	{HeroId::Lunet, CosmeticId::AltLunetHeroCard01},
	{HeroId::Kestrel, CosmeticId::AltKestrelHeroCard01},
	{HeroId::LancerVane, CosmeticId::AltLancerVaneHeroCard01},
	{HeroId::MountainFernwald, CosmeticId::AltMountainFernwaldHeroCard01},
	{HeroId::Nocturna, CosmeticId::AltNocturnaHeroCard01},
};

} // namespace

const std::vector<CardId> PlayerCardManager::kAllCardIds = WalletKeysOf<CardId>();
const std::vector<HeroId> PlayerHeroManager::kAllHeroIds = WalletKeysOf<HeroId>();
const std::vector<CosmeticId> PlayerCosmeticManager::kAllCosmeticIds = WalletKeysOf<CosmeticId>();

PlayerCardManager::PlayerCardManager(ZuvPlayer& player)
	: CachedWallet(player, WalletKeys::kCards, "Error retrieving card count wallet: ({0})")
{}

const PlayerCardManager::Table& PlayerCardManager::GetAllCardCounts() const
{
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
	if (const CosmeticId* heroCard = kHeroCards.Find(hero))
		return HasPurchasedCosmetic(*heroCard);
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
			if (Holds(WalletKeys::kWonPrefix + ToString(step->campaignStepId)) &&
				!player.HasCompletedCampaignStep(campaign->campaignId, step->campaignStepId))
				player.CompleteCampaignStep(campaign->campaignId, step->campaignStepId);
		}
	}
}

PlayerMiscManager::PlayerMiscManager(ZuvPlayer& player)
	: CachedWallet(player, WalletKeys::kMisc, "Error retrieving misc wallet: ({0})")
{}

void PlayerMiscManager::OnReplaced(const Table&)
{
	player.GivePreBuiltDecks();
}

} // namespace User
