/*
 * Builds the gallery of heroes, opens a hero's page on a press and gathers the rewards of new
 * levels. Level messages only add to two pending lists. The lists are shown together in one panel
 * once BuildHeroes has filled the rows, so each repeated Init also brings out what has gathered
 * since. Whenever the tab is enabled, the page noted in the host's record opens again.
 */
#include "menus/collection/heroes/hero_info_controller.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "menus/collection/heroes/hero_stats_row.h"
#include "menus/framework/menu_popups.h"

using TaskExtensions::RunAsync;
using User::PlayerXPManager;

// The tab may never be seen, so this cannot wait for OnCreate.
void HeroInfoController::Init(CollectionHost& newHost)
{
	// The exchange returns the former host, which is null only the first time. A repeated Init
	// therefore does not register a second time, which would count each reward twice.
	if (!std::exchange(host, &newHost))
		Messaging<PlayerXPManager::HeroLevelChanged>::Register({this, &HeroInfoController::GetLevelRewards});
	heroInfoPanel->Init(newHost);
	RunAsync(BuildHeroes());
}

void HeroInfoController::OnEnable()
{
	// The tab can be enabled before Init, when there is no host to ask yet.
	if (const HeroId shown = host ? host->Record().showHeroId : HeroId::None; shown != HeroId::None)
		RunAsync(heroInfoPanel->SetHeroAndShow(shown, true));
}

Task<> HeroInfoController::BuildHeroes()
{
	heroParent->Clear();
	std::vector<Ref<HeroStatsRow>> heroStats;
	for (const HeroId hero : HeroIdExtensions::PlayerFacingHeroes) {
		auto& row = heroParent->Add<HeroStatsRow>();
		row.Init(hero);
		Listen(Ref<Button>(row.Object().GetComponent<Button>())->onClick, [this, hero] { ShowHeroInfo(hero); });
		heroStats.emplace_back(&row);
	}
	for (const Ref<HeroStatsRow>& row : heroStats) {
		// Another BuildHeroes may clear the list while this one waits, so each row is checked
		// before its turn.
		if (row)
			co_await row->UpdateHeroAsync();
	}
	if (Exists())
		ShowRewards();
}

void HeroInfoController::ShowHeroInfo(HeroId heroId)
{
	Audio::PlayClick();
	RunAsync(heroInfoPanel->SetHeroAndShow(heroId, true));
}

void HeroInfoController::GetLevelRewards(const RewardList& rewardList, const RewardList& sharedRewards, HeroId heroId)
{
	const Vessa::Wallets granted = PlayerXPManager::GetMergedRewards(rewardList);
	if (heroId == HeroId::None || granted.empty())
		return;
	AnalyticsManager::LevelUpAnalytics(heroId, {granted});
	// Both lists grow together, one entry for each message that grants something.
	pendingRewards.push_back(granted);
	pendingSharedRewards.push_back(PlayerXPManager::GetMergedRewards(sharedRewards));
}

void HeroInfoController::ShowRewards()
{
	if (pendingRewards.empty())
		return;
	// The exchange empties the list as it is read, so a later call does not show the same rewards
	// again. Three levels gained in a row appear as one merged panel.
	const Vessa::Wallets granted = PlayerXPManager::GetMergedRewards(std::exchange(pendingRewards, {}));
	const Vessa::Wallets shared = PlayerXPManager::GetMergedRewards(std::exchange(pendingSharedRewards, {}));
	RunAsync(MenuPopups::ShowRewardsPanel(granted, shared, {.title = "HeroLevelUp"}));
}

REGISTER_KINDS(HeroInfoController);
