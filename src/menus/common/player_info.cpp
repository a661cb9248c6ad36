/*
 * Keeps the level display in step with the player's experience and buys levels while it pays for
 * them. OnUpdate compares the figures on show with the current ones and starts LevelUpWhileDue,
 * which alternates between ShowExperience and a single purchase. New levels arrive as messages:
 * GetLevelRewards gathers their rewards in a store shared by the instances of this component, and
 * ShowRewards empties it into a panel once no popup is open. A coroutine here can outlive its
 * screen, which is why Exists() is asked again after waits.
 */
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

// What came with new levels and has not been shown yet. A player who leaves the screen too soon sees it the next time.
struct LevelRewards {
	// Weak, so that waiting rewards do not keep a player alive. It is compared before rewards are
	// added or shown, so that those of one player do not go to another.
	std::weak_ptr<ZuvPlayer> player;
	PlayerXPManager::RewardList rewards;
	PlayerXPManager::RewardList sharedRewards;
};
LevelRewards pendingRewards;
const GlobalState resetPendingRewards([] { pendingRewards = {}; });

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
	// Noted before the lookup, so that an avatar without a record is looked up once and not on
	// each update.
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
	// Noted before the wait below. Otherwise OnUpdate would find a difference again whenever the
	// cost failed to arrive, and start a new run each time.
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
	// With 150 of 200 the bar stands at 0.75 and reads "150/200". A cost of zero or less leaves
	// the bar empty and no level due, and a negative one blanks the text as well.
	xpBar->Show(cost > 0 ? float(xp) / float(cost) : 0.f, cost < 0 ? "" : fmt::format("{}/{}", xp, cost));
	co_return cost > 0 && xp >= cost;
}

Task<> PlayerInfo::LevelUpWhileDue()
{
	const auto player = Game::Player();
	// Held until the coroutine ends, the showing of rewards included, so that OnUpdate starts no
	// second run meanwhile.
	const BusyFlag::Scope scope = levelling.Begin();
	if (!player || !scope)
		co_return;

	try {
		while (Exists() && co_await ShowExperience(player)) {
			const int levelBefore = player->PlayerXPManager->GetPlayerLevel();
			// While the component exists, its own registration hears the message. This one acts
			// only after it has gone, so that rewards of a purchase under way are neither lost nor
			// added twice.
			const LevelListener late([this](bool silent, const RewardList& rewards, const RewardList& sharedRewards) {
				if (!Exists())
					GetLevelRewards(silent, rewards, sharedRewards);
			});
			co_await player->PlayerXPManager->LevelUpPlayer(PlayerXPManager::Recursive::No);

			// Asking again for a level that did not come would never end.
			if (player->PlayerXPManager->GetPlayerLevel() == levelBefore)
				break;
			if (Exists()) {
				Messaging<LevelUpdated>::Send();
				co_await ShowExperience(player);
			}
			co_await ShowRewards(player);
		}
	} catch (const TaskCancelled&) {
	} catch (const std::exception& error) {
		QMDebug::LogError(fmt::format("Failed leveling up player: {}", error.what()));
	}
	// Also reached when no level was due or a purchase failed, and so shows what an earlier screen
	// left behind. If the loop has shown everything, the store is empty and this returns at once.
	co_await ShowRewards(player);
}

void PlayerInfo::GetLevelRewards(bool silent, const RewardList& rewardList, const RewardList& sharedRewardList)
{
	const auto player = Game::Player();
	if (player && silent)
		TaskExtensions::RunAsync(ShowExperience(player));
	if (pendingRewards.player.lock() != player)
		pendingRewards = {.player = player};
	std::ranges::copy(rewardList, std::back_inserter(pendingRewards.rewards));
	std::ranges::copy(sharedRewardList, std::back_inserter(pendingRewards.sharedRewards));
	AnalyticsManager::LevelUpAnalytics(HeroId::None, {PlayerXPManager::GetMergedRewards(rewardList)});
}

Task<> PlayerInfo::ShowRewards(std::shared_ptr<ZuvPlayer> player)
{
	co_await TaskExtensions::WaitUntil([this] { return !Exists() || !MenuPopups::IsPopupActive(); });
	if (!Exists() || pendingRewards.player.lock() != player)
		co_return;
	// Emptied before the panel opens, so that the same rewards are not shown twice and those of
	// later levels gather afresh.
	const LevelRewards shown = std::exchange(pendingRewards, {});
	const auto rewards = User::RewardGroup::BuildRewards(PlayerXPManager::GetMergedRewards(shown.rewards));
	const auto spares = User::RewardGroup::BuildRewards(PlayerXPManager::GetMergedRewards(shown.sharedRewards));
	co_await spares->ParseAndValidate();
	if (co_await rewards->Any() && Exists())
		co_await MenuPopups::ShowRewardsPanel(rewards, spares, {.title = "LevelUp"});
}

} // namespace Common

REGISTER_KINDS(Common::PlayerInfo);
