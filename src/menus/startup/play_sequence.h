#pragma once

// From a signed-in player to the first real screen. Each task here fails with TaskCancelled when the game restarts under it.

#include "menus/framework/menu_manager.h"

class ZuvPlayer;

// Ends as the task does.
Task<> WhileGameRuns(Task<> task);

// Waits for as long as the stack would refuse the opening.
Task<> OpenWhenPossible(std::string sceneName, MenuDataPtr data, OpenOptions options);

// Claims the play session, makes the managers, buys the starter packs and reads the wallets. Neither a session that is held
// elsewhere nor a pack that cannot be bought is a failure: both are tried again without limit.
Task<> PreparePlayer(std::shared_ptr<ZuvPlayer> player);

// The tutorial while that is under way, or else the main menu. Either takes the title's place.
Task<> OpenFirstScreen(std::shared_ptr<ZuvPlayer> player, Ref<Menu> title);
