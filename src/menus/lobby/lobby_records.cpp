/*
 * Builds the player half of a lobby record from the current Game::Player(), which must exist, and
 * leaves the map as kDrawnMap.
 */
#include "menus/lobby/lobby_records.h"

#include "settings/setups/prepared_match.h"
#include "user/game.h"
#include "user/zuv_player.h"

SimBridge::PlayerInfo PlayerWithDeck(const DeckSaveData& deck)
{
	const std::shared_ptr<ZuvPlayer> player = Game::Player();
	SimBridge::PlayerInfo info{.vessaId = player->ID(), .mapId = SimBridge::PlayerInfo::kDrawnMap, .deck = deck};
	AddCosmetics(info.activeCosmetics, {deck.cardBackId, deck.heroPlatformId, deck.heroPetId});
	AddCosmetics(info.activeCosmetics, player->BuildPlayerCosmetics());
	return info;
}
