#include "app/player/player_services.h"

#include "analytics/events/analytics_manager.h"
#include "app/player/player_match_screen.h"
#include "common/localisation/localization_manager.h"
#include "engine/graphics/screen.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/name_cache.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

namespace {

class PlayerAnalyticsHost final : public AnalyticsHost {
public:
	PlayerAnalyticsHost()
	{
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
		const auto player = Game::Player();
		return player ? player->Data().analyticAdventureChoiceCount : 0;
	}
};

std::string ShortCodeOfPlayer()
{
	const auto player = Game::Player();
	return player && player->HasVessaAccount() ? player->GetVessaAccount()->Info().shortCode : "";
}

template <class StormEvent>
std::string StormIdOf(const Sku& document)
{
	const auto event = document.EventsAt(ZuvTimeUtil::OnlineTime()).GetActiveEvent<StormEvent>();
	return event ? event->metadata.stormIdOverride : "";
}

} // namespace

void InstallPlayerServices()
{
	AnalyticsManager::SetHost(std::make_shared<PlayerAnalyticsHost>());
	MatchScreenServices::Install(std::make_shared<PlayerMatchScreenServices>());
	SkuSettings::SetShortCodeSource(ShortCodeOfPlayer);
}

PlayerClientServices::PlayerClientServices()
{
	const auto player = Game::Player();
	vessaId = player ? player->ID() : QMApplication::NoVessaId();
	displayName = (player ? player->DisplayName() : std::nullopt).value_or(PlayerNameCache::defaultName);
}

std::string PlayerClientServices::GetText(const std::string& locsKey) const
{
	return ILocProvider::Active().GetText(locsKey);
}

Task<std::string> PlayerClientServices::GetAppropriateDisplayName(std::string accountId)
{
	return PlayerNameCache::GetAppropriateDisplayName(std::move(accountId));
}

PlayerMatchServices::PlayerMatchServices()
	: PlayerMatchServices(SkuSettings::Instance() ? SkuSettings::Instance() : std::make_shared<Sku>())
{}

PlayerMatchServices::PlayerMatchServices(std::shared_ptr<const Sku> document)
	: ConfiguredServices(*document), document(std::move(document))
{}

int PlayerMatchServices::CurrentDailyChallengeId() const
{
	return document->DailyChallenge.GetCurrentId();
}

std::string PlayerMatchServices::RankedSeasonStormId() const
{
	return StormIdOf<RankedSeasonEvent>(*document);
}

std::string PlayerMatchServices::EventStormId() const
{
	return StormIdOf<StormSetEvent>(*document);
}

void PlayerMatchServices::CopyToClipboard(const std::string& report)
{
	Clipboard::Set(report);
}

void PlayerMatchServices::PopupSummoned(const std::string& name, int messageId)
{
	AnalyticsManager::PopupSummoned(name, messageId);
}

void PlayerMatchServices::FirstTimeUserExperience(std::string_view step)
{
	AnalyticsManager::FirstTimeUserExperience(std::string(step));
}
