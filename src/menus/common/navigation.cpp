/*
 * Turns a request for a screen into a menu manager call that unloads the present scene.
 */
#include "menus/common/navigation.h"

#include "menus/framework/menu_manager.h"

void GoTo(std::string sceneName, MenuDataPtr data, Cover cover)
{
	MenuManager::Instance()->OpenMenuAsync(
		std::move(sceneName), std::move(data), {.showTransition = cover == Cover::Yes, .unloadCurrentScene = true});
}
