/*
 * Draws a hero's row and spends the gathered experience on levels. Init fills in what is known at
 * once. UpdateHeroAsync then has ShowLevel draw level and experience, lets its answer decide
 * whether LevelUpHero is called, and draws them again afterwards. Init must come first, since the
 * others work on the heroId that it stores.
 */
#include "menus/collection/heroes/hero_stats_row.h"

#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "engine/animation/animator.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/stats_manager.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

using User::PlayerXPManager;

// The hero must have a record, as the lookup is dereferenced unchecked. Without a player the large
// portrait is used.
const SpriteReference& PortraitOf(HeroId hero)
{
	const HeroArtData& art = *AllData::Get().allHeroesData.GetHero(hero)->heroArtData;
	const auto player = Game::PlayerWithWallets();
	return player && player->PlayerCosmeticManager->HasUnlockedHeroCardCosmetic(hero) ? art.heroAltCard : art.heroLargePortrait;
}

void HeroStatsRow::Init(HeroId newHeroId)
{
	heroId = newHeroId;
	const auto player = Game::PlayerWithWallets();
	if (!player)
		return;
	heroName->SetText(TextOf(AllData::Get().allHeroesData.GetHero(heroId)->heroArtData->heroName));
	heroWins->SetText(LocalizationManager::Instance().FormatInt(
		player->PlayerStatsManager->GetHeroCachedStat(StatType::WinGameWithHero, heroId)));
	ResourceLoader::LoadSpriteFromSpriteReference(PortraitOf(heroId), heroImage.Get());

	const bool owned = player->IsHeroUnlocked(heroId);
	unlockedObjects->SetActive(owned);
	lockedObjects->SetActive(!owned);
	Ref<Animator>(Object().GetComponent<Animator>())->SetBool("Locked", !owned);
}

Task<bool> HeroStatsRow::ShowLevel()
{
	const auto player = Game::PlayerWithWallets();
	if (!player)
		co_return false;
	const int level = player->PlayerXPManager->GetHeroLevel(heroId);
	const int xp = player->PlayerXPManager->GetHeroXp(heroId);
	const bool atCap = level >= PlayerXPManager::HeroLevelCap;
	heroLevel->SetText(std::to_string(level));
	heroXp->Object().SetActive(!atCap);
	maxXpObject->SetActive(atCap);
	if (atCap)
		co_return false;

	const int cost = co_await BankData::GetHeroLevelXpCost(heroId, level + 1);
	// The row may have been destroyed during the wait, so no widget is touched before this check.
	if (!Exists())
		co_return false;
	// A negative cost is drawn as 0 but never counts as due. With 120 experience and a cost of 100
	// the level is due, with 80 it is not.
	heroXp->Show(xp, std::max(cost, 0));

	// The first level costs nothing, and comes with the hero.
	co_return cost >= 0 && xp > 0 && xp >= cost;
}

Task<> HeroStatsRow::UpdateHeroAsync()
{
	const auto player = Game::PlayerWithWallets();
	if (!player || !Exists() || !co_await ShowLevel())
		co_return;
	// A failed purchase ends here in the log, and the awaiting caller goes on.
	try {
		co_await player->PlayerXPManager->LevelUpHero(heroId, PlayerXPManager::Recursive::Yes);
		if (Exists())
			co_await ShowLevel();
	} catch (const std::exception&) {
		QMDebug::LogErrorFormat("Failed leveling up {0}: {1}", ToString(heroId), FullTextOf(std::current_exception()));
	}
}

REGISTER_KINDS(HeroStatsRow);
