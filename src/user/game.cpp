/*
 * Keeps the one running game in a file-wide reference, through which the static getters reach the
 * player service and the player. Each getter passes a missing link on as null.
 */
#include "user/game.h"

#include "common/records/audio_data.h"
#include "engine/scene/scene_object.h"
#include "user/player_service.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace {

Ref<Game> instance;

} // namespace

Game* Game::Instance()
{
	return instance;
}

User::PlayerService* Game::PlayerService()
{
	return instance ? instance->playerService.Get() : nullptr;
}

std::shared_ptr<ZuvPlayer> Game::Player()
{
	const User::PlayerService* service = PlayerService();
	return service ? service->GetPlayer() : nullptr;
}

std::shared_ptr<ZuvPlayer> Game::PlayerWithWallets()
{
	const auto player = Player();
	return player && player->IsSetUp() ? player : nullptr;
}

void Game::OnCreate()
{
	instance = this;
	// The hook looks the player up at every call instead of keeping one, so it follows a change of
	// player and answers false until one is set up.
	AudioData::playerOwnsCosmetic = [](CosmeticId voicePack) {
		const auto player = PlayerWithWallets();
		return player && player->PlayerCosmeticManager->HasPurchasedCosmetic(voicePack);
	};
}

void Game::ClearInstance()
{
	instance = nullptr;
}

void Game::LoadPlayerService()
{
	if (!playerService)
		playerService = Object().AddComponent<User::PlayerService>();
}
