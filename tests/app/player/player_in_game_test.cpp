/*
 * Runs the whole game to see what reaches the save. One test plays a match from hand to rewards
 * and starts again to find it counted; the other puts a save with an unknown name in the cloud and
 * checks that this game leaves it there.
 */
#include "app/quick_play.h"
#include "common/records/text_source.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "menus/framework/menu_manager.h"
#include "settings/application.h"
#include "simbridge/client/client_bridge.h"
#include "support/game/game_test.h"
#include "user/player_service.h"

namespace {

using PlayerInGame = GameTest;

TEST_F(PlayerInGame, AMatchCountsInTheSaveAndEndsAtItsRewards)
{
	BootToMainMenu();
	// Starts as true so that the conceded match has something to change.
	Save().hasWonLastGame = true;

	// A match never lies over the main menu.
	WaitFor(MenuManager::Instance()->UnloadAll());
	const auto match = std::make_shared<QuickPlay>();
	const Ref<InGameUI> screen = WaitFor(match->Open(MatchSetup::Between(1)));
	WaitUntil([&] { return screen->IsIdle(); });
	screen->Bridge().ConfirmHand();
	// The match counts once the hand is confirmed, so this is awaited before conceding.
	WaitUntil([&] { return Save().gameIndex == 1; });
	screen->Bridge().Concede();
	WaitUntil([&] { return screen->HasEnded() && screen->IsIdle(); });

	Press("exitBtn");
	WaitForScreen(MenuNames::EndGameRewards);
	// The reference turns empty when the screen is gone.
	EXPECT_FALSE(screen);
	WaitFor(match->CleanUpServerAndBridge());
	QuitAndStartAgain();
	EXPECT_EQ(Save().gameIndex, 1);
	EXPECT_FALSE(Save().hasWonLastGame);
}

TEST_F(PlayerInGame, ACloudSaveWithNamesFromALaterGameIsNotReplaced)
{
	using namespace Vessa::Client;
	BootToMainMenu();
	WaitFor(Player().SyncNow(true));

	const TemporaryFolder otherDevice;
	// Goes through the game's own storage and password classes, so the bytes can be read as a save
	// and only the avatar's name is strange.
	const auto file =
		FileStorage::Load<Json>(FileSystemStorage::CreateStorage(otherDevice.path + "/save", FileSystemStorage::Strategy::Basic),
			std::make_shared<PlayerSavePasswordGenerator>(QMApplication::APP_ID));
	file->SetContentAndSave({{"selectedAvatarId", "AvatarOfTheFuture"}});
	const auto cloud = Player().GetVessaAccount();
	const char* name = User::PlayerService::PLAYER_SAVE_FILE_NAME;
	// The fresh Guid sets this upload apart from those before it.
	const std::string metadata = ToJsonText(Vessa::StorageMetadataModel{Guid::NewGuid().ToString()});
	WaitFor(cloud->storage_Save.Call(name, file->GetBinary(), {.metadata = metadata}));

	Player().SaveAndSync();
	WaitForText(ILocProvider::Active().GetText("NewerSaveFound"));
	// Equal bytes show that SaveAndSync uploaded nothing over it.
	EXPECT_EQ(WaitFor(cloud->storage_Load.Call(name, account.id, Vessa::Storage_Load::Wanted::Body)).data, file->GetBinary());
}

} // namespace
