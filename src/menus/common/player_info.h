#pragma once

#include "common/basics/messaging.h"
#include "common/records/cosmetic_id.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/kit.h"
#include "user/wallets/xp_manager.h"

namespace Common {

// The player's name, avatar, level and experience. It also buys the levels that the experience covers, and shows their rewards.
class PlayerInfo : public Component {
public:
	struct LevelUpdated : Message<> {};

	void ShowPlayerExperienceAsync();

	Ref<QM_TextUI> playerName;
	Ref<Image> playerIcon;
	Ref<ProgressBar> xpBar;
	Ref<QM_TextUI> levelTxt;
	Ref<SceneObject> maxLevelBar;

	FIELDS(playerName, playerIcon, xpBar, levelTxt, maxLevelBar)

protected:
	void OnCreate() override;
	void OnStart() override;
	void OnUpdate() override;

private:
	using RewardList = User::PlayerXPManager::RewardList;

	// Gives whether a level is due.
	Task<bool> ShowExperience(std::shared_ptr<ZuvPlayer> player);
	Task<> LevelUpWhileDue();
	void GetLevelRewards(bool silent, const RewardList& rewardList, const RewardList& sharedRewardList);
	Task<> ShowRewards(std::shared_ptr<ZuvPlayer> player);

	std::optional<CosmeticId> selectedAvatar;

	// Those on show.
	int shownLevel = 0;
	int shownXp = 0;
	BusyFlag levelling;
};

} // namespace Common
