#include "menus/common/player_info.h"

#include "analytics/events/analytics_manager.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "engine/core/global_state.h"
#include "menus/framework/menu_manager.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

using User::PlayerXPManager;

namespace {

// What came with the newest level and has not been shown yet. A player who leaves the screen too soon sees it the next time.
struct LevelRewards {
	std::weak_ptr<ZuvPlayer> player;
	Vessa::Wallets rewards;
	Vessa::Wallets sharedRewards;
};
std::optional<LevelRewards> pendingRewards;
const GlobalState resetPendingRewards([] { pendingRewards.reset(); });

// Hears of new levels for as long as it lives, also when the component that buys them has gone with its screen.
class LevelListener {
public:
	using Bus = Messaging<PlayerXPManager::PlayerLevelChanged>;

	explicit LevelListener(std::function<void(bool, const PlayerXPManager::RewardList&, const PlayerXPManager::RewardList&)> hear)
		: callback(this, std::move(hear))
	{
		Bus::Register(callback);
	}
	LevelListener(const LevelListener&) = delete;
	~LevelListener() { Bus::Unregister(callback); }

private:
	const Bus::Callback callback;
};

} // namespace

namespace Common {

void PlayerInfo::OnCreate()
{
	Messaging<PlayerXPManager::PlayerLevelChanged>::Register({this, &PlayerInfo::GetLevelRewards});
}

void PlayerInfo::OnStart()
{
	if (const auto player = Game::Player())
		playerName->SetText(player->DisplayName().value_or(""));
	ShowPlayerExperienceAsync();
}

void PlayerInfo::OnUpdate()
{
	const auto player = Game::Player();
	if (!player)
		return;

	// A purchase whose reply was lost is in the wallet all the same, and comes to light when that is next read.
	const PlayerXPManager& levels = *player->PlayerXPManager;
	if (!levelling.IsBusy() && (levels.GetPlayerLevel() != shownLevel || levels.GetPlayerXp() != shownXp))
		ShowPlayerExperienceAsync();
	if (selectedAvatar == player->Data().selectedAvatarId)
		return;
	selectedAvatar = player->Data().selectedAvatarId;
	if (const auto* avatar = AllData::Get().allCosmeticData.GetAvatarFromId(*selectedAvatar))
		ResourceLoader::LoadSpriteFromSpriteReference(avatar->largeIcon, playerIcon.Get());
}

void PlayerInfo::ShowPlayerExperienceAsync()
{
	TaskExtensions::RunAsync(LevelUpWhileDue());
}

Task<bool> PlayerInfo::ShowExperience(std::shared_ptr<ZuvPlayer> player)
{
	const int level = player->PlayerXPManager->GetPlayerLevel();
	const int xp = player->PlayerXPManager->GetPlayerXp();
	const bool atCap = level >= PlayerXPManager::PlayerLevelCap;
	shownLevel = level;
	shownXp = xp;
	levelTxt->SetText(std::to_string(level));
	xpBar->Object().SetActive(!atCap);
	maxLevelBar->SetActive(atCap);
	if (atCap)
		co_return false;

	const int cost = co_await BankData::GetPlayerLevelXpCost(level + 1);
	if (!Exists())
		co_return false;
	xpBar->Show(cost > 0 ? float(xp) / float(cost) : 0.f, cost < 0 ? "" : fmt::format("{}/{}", xp, cost));
	co_return cost > 0 && xp >= cost;
}

Task<> PlayerInfo::LevelUpWhileDue()
{
	const auto player = Game::Player();
	const BusyFlag::Scope scope = levelling.Begin();
	if (!player || !scope)
		co_return;

	try {
		while (Exists() && co_await ShowExperience(player)) {
			const int levelBefore = player->PlayerXPManager->GetPlayerLevel();
			const LevelListener late([this](bool silent, const RewardList& rewards, const RewardList& sharedRewards) {
				if (!Exists())
					GetLevelRewards(silent, rewards, sharedRewards);
			});
			co_await player->PlayerXPManager->LevelUpPlayer(PlayerXPManager::Recursive::No);

			// Asking again for a level that did not come would never end.
			if (player->PlayerXPManager->GetPlayerLevel() == levelBefore)
				co_return;
			if (Exists()) {
				Messaging<LevelUpdated>::Send();
				co_await ShowExperience(player);
			}
			co_await ShowRewards(player);
		}
		co_await ShowRewards(player);
	} catch (const TaskCancelled&) {
	} catch (const std::exception& error) {
		QMDebug::LogError(fmt::format("Failed leveling up player: {}", error.what()));
	}
}

void PlayerInfo::GetLevelRewards(bool silent, const RewardList& rewardList, const RewardList& sharedRewardList)
{
	const auto player = Game::Player();
	if (player && silent)
		TaskExtensions::RunAsync(ShowExperience(player));
	pendingRewards = {player, PlayerXPManager::GetMergedRewards(rewardList), PlayerXPManager::GetMergedRewards(sharedRewardList)};
	AnalyticsManager::LevelUpAnalytics(HeroId::None, {pendingRewards->rewards});
}

Task<> PlayerInfo::ShowRewards(std::shared_ptr<ZuvPlayer> player)
{
	co_await TaskExtensions::WaitUntil([this] { return !Exists() || !MenuPopups::IsPopupActive(); });
	if (!Exists() || !pendingRewards || pendingRewards->player.lock() != player)
		co_return;
	const LevelRewards shown = *std::exchange(pendingRewards, std::nullopt);
	const auto rewards = User::RewardGroup::BuildRewards(shown.rewards);
	const auto spares = User::RewardGroup::BuildRewards(shown.sharedRewards);
	co_await spares->ParseAndValidate();
	if (co_await rewards->Any() && Exists())
		co_await MenuPopups::ShowRewardsPanel(rewards, spares);
}

} // namespace Common

REGISTER_KINDS(Common::PlayerInfo);
