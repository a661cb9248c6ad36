/*
 * Keeps an object's stored values apart from the statuses that rewrite them: a read passes the
 * stored value through the active statuses in list order, and the result is not stored until the
 * statuses are settled. A changed reading is reported through SendUpdatedVariable, which first
 * sends an event for the screens and then tells the simulator. Triggers and children are listed on
 * their owner before they attach, because attaching can run rules that remove them or destroy the
 * owner.
 */
#include "simulation/objects/variable_object.h"

#include "data/all_data.h"
#include "engine/core/log.h"
#include "simbridge/events/variable_events.h"
#include "simulation/behaviours/firing_chain.h"
#include "simulation/behaviours/trigger.h"
#include "simulation/match/match_simulator.h"
#include "simulation/objects/attachments.h"

#include <fmt/core.h>

namespace {

// Variables wrap around at 32 bits, as they would in any client.
int Wrapped(int64_t value)
{
	// Callers do the sum in 64 bits, since overflow of a signed int is undefined. 2147483647 plus
	// 1 comes out as -2147483648.
	return static_cast<int>(value);
}

} // namespace

VariableObject::VariableObject(Simulation::Player& player, ObjectKind kind, Cosmetics cosmetics)
	: PlayerObject(player, kind), activeCosmetics(std::move(cosmetics))
{}

void VariableObject::ResetVariables(const VariableObjectData& data, const VariableMap& overrideVariables)
{
	activeStatuses.clear();
	dataName = data.name;
	variableLookup.Reset(data.AllVariables());
	for (const auto& [variable, value] : overrideVariables)
		variableLookup.Set(variable, value, value);
}

// Hands each status the result of the one before it, so the order of the list decides the outcome.
int VariableObject::ModifyVariable(VariableId variable, int value) const
{
	for (const Status& status : activeStatuses)
		value = status.ModifyVariable(variable, value);
	return value;
}

float VariableObject::GetFloat(VariableId variable, bool getModified) const
{
	return static_cast<float>(GetInt(variable, getModified)) / FloatVariableModifier;
}

int VariableObject::GetBaseValue(VariableId variable) const
{
	const VariableTable::Entry* entry = variableLookup.Find(variable);
	return entry ? entry->baseValue : 0;
}

void VariableObject::SetBaseValue(VariableId variable, int value)
{
	if (VariableTable::Entry* entry = variableLookup.Find(variable))
		entry->baseValue = value;
}

void VariableObject::SetValue(VariableId variable, int value, bool silent)
{
	VariableTable::Entry* entry = variableLookup.Find(variable);
	if (!entry)
		return;
	entry->value = value;
	// The reading sent includes the statuses. The change is given as 0, even if the stored value
	// moved.
	if (!silent)
		SendUpdatedVariable(variable, GetInt(variable), 0);
}

void VariableObject::AddValue(VariableId variable, int value)
{
	VariableTable::Entry* entry = variableLookup.Find(variable);
	if (!entry)
		return;
	entry->value = Wrapped(int64_t{entry->value} + value);
	// The value sent is the reading with statuses, while the change is the amount that was asked
	// for.
	SendUpdatedVariable(variable, GetInt(variable), value);
}

void VariableObject::SubtractValue(VariableId variable, int value)
{
	// Negated in 64 bits because the lowest int has no positive counterpart; -2147483648 wraps
	// back to itself.
	AddValue(variable, Wrapped(-int64_t{value}));
}

void VariableObject::SendUpdatedVariable(VariableId variable, int value, int change)
{
	// What only its owner can see is reported to the owner alone.
	const int side = player.playerIndex;
	switch (kind) {
	case ObjectKind::Card:
		sim.AddSimEvent(CardVariableChangedEvent{side, id, variable, value, change, side});
		break;
	case ObjectKind::VictoryCondition:
		sim.AddSimEvent(VictoryConditionVariableChangedEvent{side, id, variable, value, change, side});
		break;
	case ObjectKind::Consumable:
		sim.AddSimEvent(ConsumableVariableChangedEvent{side, id, variable, value, change, side});
		break;
	default:
		sim.AddSimEvent(TargetVariableChangedEvent{side, id, variable, value, change});
	}
	// Told after the event is sent, so that changes made in reaction are reported after this one.
	sim.OnVariableChanged(*this, variable, value, GetBaseValue(variable), change);
}

void VariableObject::AddVariable(VariableId variable, int value)
{
	if (HasVariable(variable)) {
		EngineLog::ErrorOnce(fmt::format("{}: the variable {} was added a second time", dataName, ToString(variable)));
		return;
	}
	variableLookup.Set(variable, value, value);
	sim.AddSimEvent(TargetVariableAddedEvent{player.playerIndex, id, variable, value});
}

void VariableObject::SetVariables(const VariableMap& baseVariables, const VariableMap& newVariables)
{
	for (const auto& [variable, value] : newVariables) {
		// A variable without a base in the first map takes its new value as base. One that stands
		// only in the first map is left alone.
		const int* baseValue = baseVariables.Find(variable);
		variableLookup.Set(variable, baseValue ? *baseValue : value, value);
	}
}

VariableMap VariableObject::GetCoreBaseVariables() const
{
	VariableMap values;
	for (const VariableTable::Entry& entry : variableLookup)
		values[entry.variable] = entry.baseValue;
	return values;
}

VariableMap VariableObject::GetCoreVariables() const
{
	VariableMap values;
	for (const VariableTable::Entry& entry : variableLookup)
		values[entry.variable] = entry.value;
	return values;
}

VariableMap VariableObject::GetModifiedVariables() const
{
	VariableMap values;
	for (const VariableTable::Entry& entry : variableLookup) {
		const int value = ModifyVariable(entry.variable, entry.value);
		// With 5 in the record and an override of 7, value and base are both 7, yet it is listed
		// because the record says 5. A variable that the record does not name has no recorded
		// value, which compares as different, so it is listed whatever it holds.
		if (value != entry.baseValue || value != entry.recorded)
			values[entry.variable] = value;
	}
	return values;
}

VariableMap VariableObject::GetModifiedCoreVariables() const
{
	VariableMap values;
	for (const VariableTable::Entry& entry : variableLookup) {
		if (entry.value != entry.baseValue)
			values[entry.variable] = entry.value;
	}
	return values;
}

VariableObject::Readings VariableObject::PrepareUpdatedVariables() const
{
	Readings readings;
	// Reads every variable, since the predicate may take statuses from several of them.
	for (const VariableTable::Entry& entry : variableLookup)
		readings.push_back({entry.variable, ModifyVariable(entry.variable, entry.value)});
	return readings;
}

void VariableObject::CompareAndSendUpdatedVariables(const Readings& prepVariables)
{
	for (const auto& [variable, oldValue] : prepVariables) {
		// Read afresh for each variable, because an earlier report in this loop may have moved it.
		// An old reading of 3 that is now 5 is sent as value 5, change 2.
		if (const int value = GetInt(variable); value != oldValue)
			SendUpdatedVariable(variable, value, Wrapped(int64_t{value} - oldValue));
	}
}

template <class Change>
void VariableObject::ChangeStatus(VariableId variable, bool silent, Change change)
{
	// Only the difference in the reading counts: if it goes from 4 to 6 the report says 6 with
	// change 2, and if the new status makes no difference nothing is sent.
	const int before = GetInt(variable);
	change();
	if (const int value = GetInt(variable); value != before && !silent)
		SendUpdatedVariable(variable, value, Wrapped(int64_t{value} - before));
}

int VariableObject::AddStatus(const StatusData& data, const VariableObject& from, bool silent)
{
	const Status status(data, sim.nextStatusId++, from, *this);
	ChangeStatus(status.variable, silent, [&] {
		const auto appliesLater = [&](const Status& other) { return other.data->priority < data.priority; };
		// Goes in front of the first status of lower priority. With priorities 5, 3, 3, 1 a new 3
		// lands between the last 3 and the 1, so equals stay in order of age.
		activeStatuses.insert(std::ranges::find_if(activeStatuses, appliesLater), status);
	});
	// Taken from the local copy, because the report may already have changed the list.
	return status.uniqueId;
}

void VariableObject::UpdateStatus(int uniqueId)
{
	const auto status = std::ranges::find(activeStatuses, uniqueId, &Status::uniqueId);
	// The iterator is used only before the report, which may set off changes to the list.
	if (status != activeStatuses.end())
		ChangeStatus(status->variable, false, [&] { status->UpdateStatus(*this); });
}

void VariableObject::RemoveStatus(int uniqueId, bool silent)
{
	const auto status = std::ranges::find(activeStatuses, uniqueId, &Status::uniqueId);
	// The variable is passed by value, so it is still there for the second reading once the status
	// is erased. An unknown id does nothing.
	if (status != activeStatuses.end())
		ChangeStatus(status->variable, silent, [&] { activeStatuses.erase(status); });
}

void VariableObject::RemoveStatuses(const std::function<bool(const Status&)>& predicate)
{
	const Readings before = PrepareUpdatedVariables();
	std::erase_if(activeStatuses, predicate);
	CompareAndSendUpdatedVariables(before);
}

void VariableObject::SettleStatuses()
{
	// Writes each reading into the entry in place, so the loop's iterators hold. A stored 3 that
	// reads as 5 becomes a stored 5. The statuses may go only after the loop, as the readings come
	// from them; base values stay as they were.
	for (const auto& [variable, recorded, baseValue, value] : variableLookup)
		variableLookup.Find(variable)->value = ModifyVariable(variable, value);
	activeStatuses.clear();
}

ChildObject& VariableObject::AttachChild(const ChildObjectData& data, const VariableMap& overrideVariables)
{
	// It is listed before its triggers attach, because one that runs on creation may destroy it again.
	ChildObject& child = sim.Create<ChildObject>(player);
	// Parent and listing must be in place before SetData, whose triggers may already look for
	// them.
	child.parent = this;
	AddChild(child);
	child.SetData(data, overrideVariables);
	return child;
}

void VariableObject::CloneAndAddChild(const ChildObject& childToClone)
{
	// With its values from the start, because its auras take their amounts as soon as they attach.
	ChildObject& child = AttachChild(*childToClone.data, childToClone.GetCoreVariables());
	// Attaching made each override the base as well. A variable with base 2 and value 5 stood at 5
	// and 5, and this puts its base back to 2. Statuses are not copied, as both maps hold stored
	// values only.
	child.SetVariables(childToClone.GetCoreBaseVariables(), childToClone.GetCoreVariables());
	sim.onChildCreatedActions.Fire(child);
}

void VariableObject::LoadVariables(const VariableMap& modifiedVariables)
{
	// SetValue skips a variable that the object does not hold, so the record must be set before
	// its saved values are loaded.
	for (const auto& [variable, value] : modifiedVariables)
		SetValue(variable, value, true);
}

void VariableObject::LoadChildren(const std::vector<ChildrenState>& childrenSaveStateDatas)
{
	for (const ChildrenState& saved : childrenSaveStateDatas) {
		const ChildObjectData* data = AllData::Get().allChildrenData.GetChildWithId(saved.childDataId);
		// Ends the load; children earlier in the list are attached by then.
		if (!data)
			throw MatchError(fmt::format("Can't find child data with ID {}", saved.childDataId));
		AttachChild(*data).LoadVariables(saved.modifiedVariables);
	}
}

bool VariableObject::HasInfo(int64_t infoId) const
{
	return std::ranges::find(info, infoId, &InfoObject::dataId) != info.end();
}

Cosmetics VariableObject::GetCardBackCosmeticIds() const
{
	Cosmetics cardBacks;
	for (CosmeticId cosmetic : activeCosmetics) {
		if (EnumTableOf(cosmetic).NameOf(static_cast<int64_t>(cosmetic)).starts_with("CardBack"))
			cardBacks.push_back(cosmetic);
	}
	return cardBacks;
}

TriggeredObject::TriggeredObject(Simulation::Player& player, ObjectKind kind, Cosmetics cosmetics)
	: VariableObject(player, kind, std::move(cosmetics))
{}

// Triggers go first, while the object still counts as present: one that a rule adds meanwhile is
// caught by the same loop, and once the slot is blank AddTrigger refuses more. The children are
// walked through a copy, so a change to the list does not disturb the loop.
void TriggeredObject::Destroy()
{
	RemoveAllTriggers();
	SimulationObject::Destroy();

	// What clings to it goes with it.
	for (ChildObject* child : SmallList<ChildObject*>(children))
		child->Destroy();
}

void TriggeredObject::Reset(const VariableObjectData& data, const VariableMap& overrideVariables)
{
	ResetVariables(data, overrideVariables);
	// Comes after the variables, so rules that run on removal already meet the new values and no
	// statuses.
	RemoveAllTriggers();
}

void TriggeredObject::AddRecordTriggers(const TriggerList& core, const TriggerList& custom)
{
	AddTriggers(core, coreTriggers);
	AddTriggers(custom, customTriggers);
}

void TriggeredObject::AddTriggers(const TriggerList& triggerData, Triggers& triggerList)
{
	// If one trigger destroys the owner halfway, AddTrigger turns the rest of the list away.
	for (const auto& record : triggerData)
		AddTrigger(*record, triggerList);
}

void TriggeredObject::AddTrigger(const TriggerData& triggerData, Triggers& triggerList)
{
	// Nothing would ever detach a trigger of a destroyed object.
	if (IsDestroyed())
		return;

	// It is listed before it runs, because it may remove itself or destroy its owner at once.
	Trigger& trigger = sim.Create<Trigger>(triggerData, *this);
	triggerList.push_back(&trigger);
	trigger.AttachEvent();
	trigger.OnCreated();
}

void TriggeredObject::RemoveCustomTrigger(Trigger& trigger)
{
	trigger.RemoveEvent();
	customTriggers.Erase(&trigger);
}

void TriggeredObject::RemoveAllTriggers()
{
	// Removing a trigger runs rules, which may add to or take from these very lists.
	const FiringChain chain;
	// Starts from the front again each round, since no iterator would survive a change to the
	// lists. Each trigger leaves its list before RemoveEvent runs, so a nested call does not
	// remove it twice. Core triggers go before custom ones, including any added on the way.
	while (!coreTriggers.empty() || !customTriggers.empty()) {
		Triggers& triggers = coreTriggers.empty() ? customTriggers : coreTriggers;
		Trigger& first = *triggers.front();
		triggers.Erase(&first);
		first.RemoveEvent();
	}
}
