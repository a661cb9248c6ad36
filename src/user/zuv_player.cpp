/*
 * Makes the managers that mirror the wallets, hands out the save, and answers what the player may
 * do. Setup has to run first, because the gates on level, cards, heroes and ads go straight
 * through a manager's pointer. Changes to the save go through Data(), and some only set a mark.
 * SaveNow and SyncNow clear their mark, do the work, and set it again after a failure that should
 * be retried.
 */
#include "user/zuv_player.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "data/decks.h"
#include "settings/application.h"
#include "settings/days_ahead.h"
#include "settings/document/sku_settings.h"
#include "settings/game_time.h"
#include "user/game.h"
#include "user/progress/gift_manager.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/daily_challenge_manager.h"
#include "user/wallets/medal_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/rank_season_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/wallets/xp_manager.h"

namespace {

// Asks the game at each call, so the hook that Setup installs follows a change of player. Without
// a player it gives 0.
int64_t StatOfSignedInPlayer(StatType stat)
{
	const auto player = Game::PlayerWithWallets();
	return player ? player->PlayerStatsManager->GetCachedStat(stat) : 0;
}

// Without a daily store the day turns at offset zero. The methods for the daily ad share this
// offset, so the day numbers they store and compare agree.
TimeSpan StoreDayOffset()
{
	const auto& store = SkuSettings::Current().DailyStore;
	return store ? store->DailyUtcOffset : TimeSpan();
}

} // namespace

void ZuvPlayer::Setup()
{
	if (IsSetUp())
		return;

	// Listeners hear of changed wallets in this order.
	PlayerCurrencyManager = std::make_shared<User::PlayerCurrencyManager>(*this);
	PlayerCardManager = std::make_shared<User::PlayerCardManager>(*this);
	PlayerHeroManager = std::make_shared<User::PlayerHeroManager>(*this);
	PlayerStatsManager = std::make_shared<User::PlayerStatsManager>(*this);
	PlayerXPManager = std::make_shared<User::PlayerXPManager>(*this);
	PlayerAdventureManager = std::make_shared<User::PlayerAdventureManager>(*this);
	PlayerCosmeticManager = std::make_shared<User::PlayerCosmeticManager>(*this);
	PlayerMiscManager = std::make_shared<User::PlayerMiscManager>(*this);
	PlayerRankSeasonManager = std::make_shared<User::PlayerRankSeasonManager>(*this);
	PlayerMedalManager = std::make_shared<User::PlayerMedalManager>(*this);
	PlayerDailyChallengeManager = std::make_shared<User::PlayerDailyChallengeManager>(*this);

	QuestsManager = std::make_shared<User::PlayerQuestsManager>(*this);
	gifting = std::make_shared<User::PlayerGiftManager>(*this);
	PlayableDeckData::playerStat = StatOfSignedInPlayer;
}

// Const, yet it may create the save, so callers need no null check. Only a fresh save is validated
// here.
PlayerSaveData& ZuvPlayer::Data() const
{
	// There is none on a first start, after the download of an empty save, and after log-out.
	std::optional<PlayerSaveData>& content = Player::Data();
	if (!content)
		content.emplace().Validate();
	return *content;
}

Vessa::MaybeText ZuvPlayer::OwnerOfSave() const
{
	// What was saved before the first sign-in belongs to nobody yet.
	constexpr std::string_view kWithoutAccount = "no_vessa";
	// Reads the optional itself, since Data() would create a save just by being asked. An id that
	// starts with the prefix, such as "no_vessa_7", gives no owner.
	const std::optional<PlayerSaveData>& save = Player::Data();
	const bool isOwned = save && !save->miscId.empty() && !save->miscId.starts_with(kWithoutAccount);
	return isOwned ? Vessa::MaybeText(save->miscId) : std::nullopt;
}

void ZuvPlayer::SaveNow()
{
	// Cleared even when the check below returns, so a save that may not be written is not tried
	// again and again.
	IsPendingSave = false;
	PlayerSaveData& data = Data();
	if (IsDeactivated() || data.IsFromNewerGame())
		return;

	data.timeStamp = ZuvTimeUtil::OnlineTime();
	data.savedByGameVersion = QMApplication::Version();
	// Only an empty id is filled in: a save that has an owner keeps it.
	if (data.miscId.empty())
		data.miscId = ID();
	try {
		Player::Save();
	} catch (...) {
		QMDebug::LogErrorFormat("Error saving game! {}", FullTextOf(std::current_exception()));
		IsPendingSave = true;
	}
}

Task<> ZuvPlayer::SyncNow(bool canThrowInternetException)
{
	// Cleared before the wait, so that a Sync() called during the backup sets it again and is not
	// lost.
	IsPendingSync = false;
	try {
		co_await Backup();
	} catch (const Vessa::InternetException&) {
		// The caller handles the failure then, and the mark is not set again. Other kinds of
		// exception pass through either way.
		if (canThrowInternetException)
			throw;
		IsPendingSync = true;
	}
}

std::optional<std::string> ZuvPlayer::DisplayName() const
{
	return HasVessaAccount() ? std::optional(GetVessaAccount()->DisplayName()) : std::nullopt;
}

// Without an account the task fails instead of giving false, so check HasVessaAccount first.
Task<bool> ZuvPlayer::IsSingleSession()
{
	const auto signedIn = GetVessaAccount();
	if (!signedIn)
		throw Vessa::InvalidOperationException("A player without an account has no play session");
	co_return (co_await signedIn->user_CheckAndSetPlaySession.Call(Options().autoBackupPeriod, "test", false)).success;
}

bool ZuvPlayer::UseMobileSettings()
{
	const auto player = Game::Player();
	// The choice travels with the save, but has no effect on a device that is not mobile.
	return player && player->Data().useMobileSettings && QMApplication::Current().IsMobile;
}

void ZuvPlayer::EnableMobileSettings()
{
	Data().useMobileSettings = true;
	SaveAndSync();
}

void ZuvPlayer::DisableMobileSettings()
{
	Data().useMobileSettings = false;
	SaveAndSync();
}

bool ZuvPlayer::HasClaimedDailyAdWatch() const
{
	const int today = ZuvTimeUtil::GetTodaysDayCount(StoreDayOffset());
	// With today as 100, a stored 99 is unclaimed and 100 is claimed. A day beyond 100 +
	// kMostDaysAhead does not count, or a clock once set far ahead would block the reward until
	// then.
	return Data().lastDailyAdWatch >= today && Data().lastDailyAdWatch <= today + kMostDaysAhead;
}

// False changes nothing. The save is not marked here, so that is left to the caller.
void ZuvPlayer::SetHasClaimedDailyAdWatch(bool claimed)
{
	if (claimed)
		Data().lastDailyAdWatch = ZuvTimeUtil::GetTodaysDayCount(StoreDayOffset());
}

bool ZuvPlayer::IsDailyAdWatchPending() const
{
	// Must be this very day: a film watched on day 99 is worth nothing on day 100.
	return Data().pendingDailyAdWatch == ZuvTimeUtil::GetTodaysDayCount(StoreDayOffset());
}

void ZuvPlayer::SetDailyAdWatchPending()
{
	Data().pendingDailyAdWatch = ZuvTimeUtil::GetTodaysDayCount(StoreDayOffset());
}

TimeSpan ZuvPlayer::GetTimeTillNextDailyAdWatch() const
{
	return ZuvTimeUtil::GetTimeTillNextDay(Data().lastDailyAdWatch, StoreDayOffset());
}

bool ZuvPlayer::IsLevelUnlocked(int requiredLevel) const
{
	// A player of level 4 fails a requirement of 5 only while enableLevelLockedProgression is on.
	return PlayerXPManager->GetPlayerLevel() >= requiredLevel || !SkuSettings::Current().settings.enableLevelLockedProgression;
}

bool ZuvPlayer::CanPlayBossBattle() const
{
	return IsLevelUnlocked(SkuSettings::Current().settings.bossBattleLevelRequirement);
}

bool ZuvPlayer::CanPlayDailyChallenge() const
{
	return IsLevelUnlocked(SkuSettings::Current().settings.dailyChallengeLevelRequirement);
}

bool ZuvPlayer::HasRemovedAds() const
{
	return PlayerMiscManager->HasRemovedAds();
}

// Keeps "not known" apart from a count of zero; GetCardCount turns both into 0.
std::optional<int> ZuvPlayer::TryGetCardCount(CardId card) const
{
	return PlayerCardManager->TryGetCardCount(card);
}

bool ZuvPlayer::IsHeroUnlocked(HeroId hero) const
{
	return PlayerHeroManager->TryGetHeroUnlocked(hero);
}
