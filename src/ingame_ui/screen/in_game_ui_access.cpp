// What views and playbacks find through the screen.

#include "common/localisation/localization_manager.h"
#include "engine/graphics/camera.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/match_history.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/client/client_bridge.h"

namespace {

// Below this length an offset is taken as no direction at all, which keeps the division further
// down away from zero.
constexpr float kNoDistance = 1e-5f;

// Without an open screen this is a default GameInfo, from which the three getters below take their
// values.
GameInfo OpenGame()
{
	return InGameUI::Instance() ? InGameUI::Instance()->Match().gameInfo : GameInfo();
}

} // namespace

bool InGameUI::IsInitialized()
{
	// A camera is found only through an instance, so Instance() needs no test of its own here. The
	// camera is set by LoadMap, which makes this false until the arena stands.
	return GetActiveCamera() && !Instance()->exiting;
}

bool InGameUI::IsPerformingAction()
{
	return GetClientUI() && GetClientUI()->IsPerformingAction();
}

Camera* InGameUI::GetActiveCamera()
{
	return Instance() ? Instance()->arenaCamera.Get() : nullptr;
}

ClientUI* InGameUI::GetClientUI()
{
	return Instance() ? Instance()->clientUI.Get() : nullptr;
}

PlayerUI* InGameUI::GetOpponentUI()
{
	return Instance() ? Instance()->opponentUI.Get() : nullptr;
}

GameType InGameUI::GetGameType()
{
	return OpenGame().GameType;
}

CampaignId InGameUI::GetCampaignId()
{
	return OpenGame().CampaignId;
}

CampaignStepId InGameUI::GetCampaignStepId()
{
	return OpenGame().CampaignStepId;
}

Ref<PlayerUI> InGameUI::GetPlayerUI(int playerNumber) const
{
	if (Bridge().IsClientPlayer(playerNumber))
		return clientUI;
	return playerNumber == Bridge().GetOpponentPlayerNumber() ? opponentUI : nullptr;
}

VariableMap InGameUI::GetGameVariables() const
{
	// The hero's view may not be there yet, and then the map is empty.
	return clientUI->heroUI ? clientUI->heroUI->Variables() : VariableMap();
}

void InGameUI::AddHistoryEntry(std::string_view locsKey, std::vector<FormatArgument> arguments)
{
	if (IsInitialized())
		Instance()->history->Add(LocalizationManager::Instance().Format(locsKey, std::move(arguments)));
}

// The views on the board.

void InGameUI::AddTarget(Target& target)
{
	// Duplicate ids are not refused. GetTarget searches from the front, so the earlier entry hides
	// the later one.
	if (Instance())
		Instance()->targets.push_back(target);
}

void InGameUI::RemoveTarget(const Target& target)
{
	// Entries whose view has been destroyed go in the same pass, so the list does not fill up with
	// dead references.
	if (Instance())
		std::erase_if(Instance()->targets, [&](const Ref<Target>& view) { return !view || view.Get() == &target; });
}

Target* InGameUI::TryGetTarget(ObjectId id)
{
	return Instance() ? Instance()->GetTarget(id) : nullptr;
}

Target* InGameUI::GetTarget(ObjectId id) const
{
	for (Target* view : targets) {
		// A reference to a destroyed view reads as null, so it must be tested before its id is
		// asked for.
		if (view && view->GetId() == id)
			return view;
	}
	return nullptr;
}

std::vector<Target*> InGameUI::GetTargets() const
{
	// A separate list, so a caller may add or remove targets while walking it. The pointers do not
	// keep the views alive.
	std::vector<Target*> views(targets.begin(), targets.end());
	std::erase(views, nullptr);
	return views;
}

// Rays.

Ray InGameUI::GetCameraPositionAsRayToTarget(Vector3 targetPosition)
{
	const Camera* camera = GetActiveCamera();
	if (!camera)
		return {};
	const Vector3 origin = camera->Object().WorldPosition();
	const float distance = (targetPosition - origin).Length();
	// Dividing by the length gives a direction of length 1: from (0, 10, 0) to (0, 4, 8) the
	// offset is (0, -6, 8), its length 10 and the direction (0, -0.6, 0.8). A target at the camera
	// itself gets a zero direction.
	return {origin, distance > kNoDistance ? (targetPosition - origin) / distance : Vector3()};
}

Ray InGameUI::GetMouseLocationAsRay(bool shiftUpOnDevice)
{
	const Camera* camera = GetActiveCamera();
	return camera ? camera->ScreenPointToRay(InputController::GetInputPosition(shiftUpOnDevice)) : Ray();
}
