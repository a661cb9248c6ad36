/*
 * Shows a lesson's texts one by one from a queue and loads the marker arrow, with showMarker
 * deciding whether a finished load is kept.
 */
#include "menus/lobby/lobby_hints.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "engine/input/input.h"

void LobbyHints::ShowTutorial(const std::vector<std::string>& textKeys)
{
	unread.assign(textKeys.begin(), textKeys.end());
	// With two texts this shows the first, one click shows the second, and another click hides the
	// container.
	CloseTutorial();
}

void LobbyHints::CloseTutorial()
{
	tutorialContainer->SetActive(!unread.empty());
	if (unread.empty())
		return;
	tutorialText->SetText(LocalizationManager::Instance().GetText(unread.front()));
	unread.pop_front();
}

void LobbyHints::OnUpdate()
{
	if (Input::WasPressed())
		CloseTutorial();
}

Task<> LobbyHints::ShowMarker()
{
	const Ref<SceneObject> arrow = co_await ResourceLoader::InstantiateAsync(markerTemplate, vetoContainer);
	if (!arrow)
		co_return;
	if (showMarker && !markerObject)
		markerObject = arrow;
	else
		arrow->Destroy();
}

REGISTER_KINDS(LobbyHints);
