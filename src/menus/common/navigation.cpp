#include "menus/common/navigation.h"

#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "menus/framework/menu_manager.h"

void GoTo(std::string sceneName, MenuDataPtr data, Cover cover)
{
	if (ResourceLoader::SceneExists(sceneName)) {
		MenuManager::Instance()->OpenMenuAsync(
			std::move(sceneName), std::move(data), {.showTransition = cover == Cover::Yes, .unloadCurrentScene = true});
		return;
	}
	const LocalizationManager& texts = LocalizationManager::Instance();
	TaskExtensions::RunAsync(MenuPopups::ShowOkPopup(texts.GetText("NotOpenYet.Title"), texts.GetText("NotOpenYet.Body")),
		TaskExceptionHandling::LogError);
}
