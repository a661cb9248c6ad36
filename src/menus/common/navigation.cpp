#include "menus/common/navigation.h"

#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "menus/framework/menu_manager.h"

bool IsOpenYet(const std::string& sceneName)
{
	if (ResourceLoader::SceneExists(sceneName))
		return true;
	const LocalizationManager& texts = LocalizationManager::Instance();
	TaskExtensions::RunAsync(MenuPopups::ShowOkPopup(texts.GetText("NotOpenYet.Title"), texts.GetText("NotOpenYet.Body")),
		TaskExceptionHandling::LogError);
	return false;
}

void GoTo(std::string sceneName, MenuDataPtr data, Cover cover)
{
	if (IsOpenYet(sceneName)) {
		MenuManager::Instance()->OpenMenuAsync(
			std::move(sceneName), std::move(data), {.showTransition = cover == Cover::Yes, .unloadCurrentScene = true});
	}
}
