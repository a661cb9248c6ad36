#pragma once

#include "menus/collection/heroes/hero_info_panel.h"
#include "user/wallets/xp_manager.h"

// The gallery of heroes, with a page for each.
class HeroInfoController : public Component {
public:
	// May be repeated.
	void Init(CollectionHost& host);

	// True when it had a page to close.
	bool TryEscape() { return heroInfoPanel->TryClose(); }

	// Its row is a HeroStatsRow.
	Ref<ItemList> heroParent;
	Ref<HeroInfoPanel> heroInfoPanel;

	FIELDS(heroParent, heroInfoPanel)

protected:
	void OnEnable() override;

private:
	using RewardList = User::PlayerXPManager::RewardList;

	Task<> BuildHeroes();
	void ShowHeroInfo(HeroId heroId);
	void GetLevelRewards(const RewardList& rewardList, const RewardList& sharedRewards, HeroId heroId);

	// Those of the levels that were bought since the last time, whichever tab is open.
	void ShowRewards();

	CollectionHost* host = nullptr;
	RewardList pendingRewards;
	RewardList pendingSharedRewards;
};
