/*
 * Takes a player through the life of a game: start, load, sign in, restart and log out. StartGame
 * replaces the game object and forgets the player, LoadPlayer fetches one from the new game's
 * service, and Setup follows once there is an account. SetUp runs the whole chain with a new
 * account.
 */
#include "support/player/player_test.h"

#include "common/records/text_source.h"
#include "data/game_data.h"
#include "engine/scene/scene_object.h"
#include "settings/document/sku_settings.h"
#include "user/name_cache.h"

Task<> BareGame::OnInvalidSession()
{
	++invalidSessions;
	return {};
}

void PlayerTest::SetUp()
{
	GameData::Shipped().Install();
	TableTextSource::English().Install();
	Await(SkuSettings::Initialise([](const std::string&) {}));
	StartGame();
	LoadPlayer();
	SignIn(SignUp());
}

void PlayerTest::TearDown()
{
	if (game)
		game->Object().Destroy();
}

void PlayerTest::StartGame()
{
	if (game)
		game->Object().Destroy();
	player = nullptr;
	// The new component counts its restarts from 0, which SignIn relies on to notice one.
	game = SceneObject::Create("Game").AddComponent<BareGame>();
	game->LoadPlayerService();
}

void PlayerTest::LoadPlayer()
{
	player = Await(game->LoadPlayer());
}

void PlayerTest::Restart()
{
	StartGame();
	LoadPlayer();
	// After LogOut there is no account, so Setup waits for SignIn.
	if (player->HasVessaAccount())
		player->Setup();
}

void PlayerTest::LogOut()
{
	Game::PlayerService()->LogOut();
	PlayerNameCache::ClearCache();
	Restart();
}

void PlayerTest::SignIn(TestAccount other)
{
	account = std::move(other);
	const auto token = std::make_shared<Vessa::EmailToken>();
	token->email = account.email;
	token->password = account.password;
	const Task<> signingIn =
		player->AccountController().LoginToAuthProvider(token, Vessa::Client::VessaAccountController::SignUp::No);

	// Progress that was kept for the account comes back with a restart.
	StepUntil([&] { return signingIn.IsDone() || game->restarts > 0; });
	if (game->restarts > 0) {
		// The restart destroys the game this task belongs to, so its outcome no longer matters.
		signingIn.IgnoreFailure();
		return Restart();
	}
	signingIn.Result();
	player->Setup();
}

void PlayerTest::GiveStarterPacks()
{
	// A failed assertion leaves this method alone: the deck is not given, but the calling test
	// runs on.
	for (const char* pack : {"InitialPack", "AdventurePack"})
		ASSERT_TRUE(Await(player->TryPurchaseProduct(pack, 1)).success) << pack;
	player->GiveHarrowStarterDeck();
	player->SaveNow();
	Await(player->RefreshWalletCaches());
}

void PlayerTest::ChangeSettings(const std::function<void(Sku&)>& change)
{
	// Changes a copy, so that whoever still holds the old settings sees them unchanged.
	const auto sku = std::make_shared<Sku>(SkuSettings::Current());
	change(*sku);
	SkuSettings::SetInstance(sku);
}
