/*
 * Answers what the bridge and a match in this process ask about the player and the settings. The
 * client side reads the player once, in its constructor, while the match side keeps one shared
 * settings document and takes its challenge and storm ids from that.
 */
#include "menus/lobby/player_match_services.h"

#include "common/localisation/localization_manager.h"
#include "engine/graphics/screen.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/name_cache.h"
#include "user/zuv_player.h"

namespace {

// Looks for the active event of the given kind by online time, and gives an empty string when none
// is active.
template <class StormEvent>
std::string StormIdOf(const Sku& document)
{
	const auto event = document.EventsAt(ZuvTimeUtil::OnlineTime()).GetActiveEvent<StormEvent>();
	return event ? event->metadata.stormIdOverride : "";
}

} // namespace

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

// Before any settings exist an empty document stands in, because the other constructor
// dereferences what it is given.
PlayerMatchServices::PlayerMatchServices()
	: PlayerMatchServices(SkuSettings::Instance() ? SkuSettings::Instance() : std::make_shared<Sku>())
{}

// The base is initialised before the member, so it still reads the parameter before the move
// empties it.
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
