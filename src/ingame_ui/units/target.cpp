/*
 * Keeps a view's copy of its object's variables and carries out what the records ask of it. Each
 * change of variables or infos is stored first and then goes through UpdateDisplay, whose task the
 * caller gets to wait for. Markers, animations and effects are looked up by key in ShownRecords;
 * loaded markers are remembered, so that HideMarkers can destroy them.
 */
#include "ingame_ui/units/target.h"

#include "common/assets/resource_loader.h"
#include "engine/scene/templates.h"
#include "ingame_ui/animation/effect.h"
#include "ingame_ui/halves/player_ui.h"

Vector3 Target::GetPosition(std::string_view rootName) const
{
	const SceneObject& root = GetRoot(rootName);
	// A name that leads to the view's own root gets the virtual position, which a derived view may
	// place elsewhere than its transform.
	return &root == &GetRoot("") ? GetPosition() : root.WorldPosition();
}

Task<> Target::UpdateVariable(VariableId variable, int value, int)
{
	variables.Set(variable, value);
	return UpdateDisplay();
}

Task<> Target::AddVariable(VariableId variable, int value)
{
	variables.Add(variable, value);
	return UpdateDisplay();
}

Task<> Target::UpdateVariables(const VariableMap& values)
{
	variables.Replace(values);
	return UpdateDisplay();
}

// The numbers come first, so that they never wait for an effect to load.
Task<> Target::UpdateDisplay()
{
	if (!Exists())
		return {};

	ShowVariables();
	variableModifiers.Show(variables);
	return UpdateEffects(variables);
}

Task<> Target::AddInfoObject(ObjectId infoId, int64_t infoDataId)
{
	// An info that is already attached gets the new data id in place of the old.
	activeInfos[infoId] = infoDataId;
	return UpdateDisplay();
}

Task<> Target::RemoveInfoObject(ObjectId infoId)
{
	activeInfos.erase(infoId);
	return UpdateDisplay();
}

Task<> Target::ShowMarker(int markerId)
{
	const MarkerData* marker = ShownRecords::FindMarker(markerId);
	if (!marker)
		co_return;

	const TemplatePtr loaded = co_await ResourceLoader::LoadAsync(marker->markerTemplate);
	// The view may have gone while the template was loading, and then there is nothing to hang the
	// marker from.
	if (loaded && Exists())
		markers.push_back(Instantiate(*loaded, &FindMarker(marker->markerContainerName)));
}

Task<> Target::HideMarkers()
{
	// The list is emptied before anything is destroyed, so a second call finds nothing left to do.
	for (SceneObject* marker : std::exchange(markers, {})) {
		if (marker)
			marker->Destroy();
	}
	return {};
}

Task<> Target::PlayAnimation(int64_t animationKey)
{
	return PlayCue(ShownRecords::FindAnimation(animationKey), &variables);
}

Task<> Target::PlayEffect(int64_t effectKey)
{
	return PlayEffect(ShownRecords::FindEffect(effectKey), Variables());
}

void Target::SetOwner(PlayerUI& owner, bool flip)
{
	player = owner;
	playerId = owner.playerId;
	flipEntities = flip;
}

void Target::AddHistoryOfChange(const std::string& shownName, VariableId variable, int change)
{
	// Widened before abs, because the lowest int has no positive counterpart in an int.
	const int64_t amount = std::abs(int64_t{change});
	if (variable == VariableId::CurrentShield && change != 0)
		InGameUI::AddHistoryEntry(change < 0 ? "HistoryMessageShieldLost" : "HistoryMessageShieldGained", shownName, amount);
	if (variable == VariableId::CurrentHealth && change != 0)
		InGameUI::AddHistoryEntry(change < 0 ? "HistoryMessageHealthLost" : "HistoryMessageHealthGained", shownName, amount);
}
