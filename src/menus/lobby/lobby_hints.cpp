#include "menus/lobby/lobby_hints.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "engine/input/input.h"

void LobbyHints::ShowTutorial(std::string_view textKey)
{
	tutorialText->SetText(LocalizationManager::Instance().GetText(textKey));
	tutorialContainer->SetActive(true);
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
