/*
 * Connects analytics, the match screen and the settings with the signed-in player. What is
 * installed looks the player up when asked, so installing needs no player, and later answers
 * follow whoever is signed in then. Without one, counts are 0 and the short code is empty.
 */
#include "app/player/player_services.h"

#include "analytics/events/analytics_manager.h"
#include "app/player/player_match_screen.h"
#include "common/localisation/localization_manager.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

namespace {

class PlayerAnalyticsHost final : public AnalyticsHost {
public:
	PlayerAnalyticsHost()
	{
		// These facts about the build are copied once, so the application must be set up before
		// the host is made. The methods below ask anew on each call.
		const QMApplication& build = QMApplication::Current();
		store = build.Store;
		isDebug = build.IsDebug;
		isStaging = QMApplication::IsStaging();
		isDedicatedServer = build.IsDedicatedServer;
		isAppleArcade = build.IsAppleArcade;
	}

	AnalyticsSettings Settings() const override { return SkuSettings::Current().settings.analytics; }
	DateTime OnlineTime() const override { return ZuvTimeUtil::OnlineTime(); }
	std::string NoVessaId() const override { return QMApplication::NoVessaId(); }
	std::string LanguageTag() const override
	{
		return std::string(LanguageEnumUtils::IETFTag(LocalizationManager::Instance().ActiveLanguage()));
	}

	int GetCardCount(CardId card) const override
	{
		const auto player = Game::PlayerWithWallets();
		return player ? player->GetCardCount(card) : 0;
	}

	int64_t RankedWinStreak() const override
	{
		const auto player = Game::PlayerWithWallets();
		return player ? player->PlayerStatsManager->GetCachedStat(StatType::RankedWinStreak) : 0;
	}

	int AdventureChoiceCount() const override
	{
		// This count lies in the save, so unlike the two above it does not need the wallets.
		const auto player = Game::Player();
		return player ? player->Data().analyticAdventureChoiceCount : 0;
	}
};

std::string ShortCodeOfPlayer()
{
	const auto player = Game::Player();
	return player && player->HasVessaAccount() ? player->GetVessaAccount()->Info().shortCode : "";
}

} // namespace

void InstallPlayerServices()
{
	AnalyticsManager::SetHost(std::make_shared<PlayerAnalyticsHost>());
	MatchScreenServices::Install(std::make_shared<PlayerMatchScreenServices>());
	// Hands over the function itself, not its result, so the code is read when it is needed.
	SkuSettings::SetShortCodeSource(ShortCodeOfPlayer);
}
