/*
 * Keeps the screen's copy of an objective and draws it as a line in a list. VictoryCondition holds
 * a pointer to the record and its own map of variables, from which ProgressOf reads the current
 * and target numbers. The panel makes one line from its template for each objective added, and
 * later finds it again by id. A line does not watch its objective: new values reach it only
 * through UpdateVictoryCondition.
 */
#include "ingame_ui/panels/objectives.h"

#include "analytics/events/analytics_manager.h"
#include "common/localisation/localization_manager.h"
#include "data/card_text_converter.h"
#include "data/match_records.h"
#include "engine/scene/templates.h"
#include "ingame_ui/animation/view_variables.h"

namespace {

struct Progress {
	int current = 0;
	int target = 0;
};

Progress ProgressOf(const VictoryConditionData& data, const VariableMap& variables)
{
	const auto read = [&](const VariableNameObject* name) { return ReadVariable(variables, IdOf(name)); };
	// Without art data the progress is 0 of 0, which UpdateValues takes as reached.
	return data.artData ? Progress{read(data.artData->currentValue), read(data.artData->targetValue)} : Progress{};
}

} // namespace

void InGameUI::VictoryCondition::Init(
	int owner, ObjectId objectId, const VictoryConditionData& newData, const VariableMap& overrideVariables)
{
	playerId = owner;
	id = objectId;
	// The record's variables must come first, because UpdateData replaces the whole map and would
	// wipe out the overrides.
	UpdateData(newData);
	for (const auto& [variable, value] : overrideVariables)
		variables[variable] = value;
}

void InGameUI::VictoryCondition::UpdateData(const VictoryConditionData& newData)
{
	// Only the address is kept, so the record must outlive this objective.
	data = &newData;
	variables = newData.AllVariables();
}

void InGameUI::VictoryCondition::UpdateVariable(VariableId variable, int value)
{
	variables[variable] = value;
	// Progress is read after the new value is stored, so the report includes it.
	const auto [current, target] = ProgressOf(*data, variables);
	AnalyticsManager::TutorialTaskComplete(ToString(GetCampaignId()), ToString(GetCampaignStepId()), data->name, current, target);
}

int InGameUI::VictoryCondition::GetVariable(VariableId variable) const
{
	return ReadVariable(variables, variable, -1);
}

void VictoryConditionUI::Init(const InGameUI::VictoryCondition& objective)
{
	id = objective.GetId();
	data = &objective.GetData();
	if (data->artData)
		description->SetText(CardTextConverter::ConvertTitle(
			data->artData->title, objective.Variables(), /*extras=*/nullptr, /*ignoreMissing=*/false));
	UpdateValues(objective.Variables());
}

void VictoryConditionUI::UpdateValues(const VariableMap& variables)
{
	const auto [current, target] = ProgressOf(*data, variables);
	// currVal is the highest count that has pulsed, and it does not fall with the count. Going 2,
	// 1, 2 of 5 pulses once, and only 3 pulses again.
	if (current > currVal && target >= 2) {
		countObj->SetTrigger("Pulse");
		currVal = current;
	}

	const bool reached = current >= target;
	// At 1 of 3 the counter shows. At 0 of 1 there is an empty box instead, and at 3 of 3 a ticked
	// one.
	const bool isCounted = !reached && target != 1;
	checkBoxObj->SetActive(!isCounted);
	tickObj->SetActive(reached);
	countObj->Object().SetActive(isCounted);

	const LocalizationManager& texts = LocalizationManager::Instance();
	count->SetText(texts.FormatInt(current) + "/" + texts.FormatInt(target));
}

void VictoryConditionPanel::AddVictoryCondition(const InGameUI::VictoryCondition& victoryCondition)
{
	VictoryConditionUI& entry = Instantiate(*victoryConditionTemplate, victoryConditionContainer);
	entry.Init(victoryCondition);
	entry.Object().SetActive(true);
	Object().SetActive(true);
}

void VictoryConditionPanel::RemoveVictoryCondition(ObjectId id)
{
	// An unknown id is ignored. The panel itself stays active even when its last line goes; only
	// RemoveAllVictoyConditions hides it.
	if (VictoryConditionUI* entry = Find(id))
		entry->Object().Destroy();
}

void VictoryConditionPanel::RemoveAllVictoyConditions()
{
	victoryConditionContainer->DestroyChildren();
	Object().SetActive(false);
}

void VictoryConditionPanel::UpdateVictoryCondition(ObjectId id, const VariableMap& variables)
{
	if (VictoryConditionUI* entry = Find(id))
		entry->UpdateValues(variables);
}

VictoryConditionUI* VictoryConditionPanel::Find(ObjectId id) const
{
	for (VictoryConditionUI* entry : victoryConditionContainer->FindAllBelow<VictoryConditionUI>()) {
		if (entry->GetId() == id)
			return entry;
	}
	return nullptr;
}

REGISTER_KINDS(VictoryConditionUI, VictoryConditionPanel);
