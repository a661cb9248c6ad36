/*
 * Keeps the lasting effects of a view in step with its variables and highlight, and plays passing
 * effects on it. UpdateEffects walks the table of states and hands each to Wear, which records
 * whether the effect is wanted and then places or destroys its object. Since placing is
 * asynchronous, the wanted flag is what carries a later change of mind to a load still under way.
 */
#include "ingame_ui/units/effectable_object.h"

#include "data/card_text_converter.h"
#include "ingame_ui/animation/effect.h"
#include "ingame_ui/animation/variable_modifiers.h"

namespace {

constexpr const char* kCamo = "Camo";
constexpr const char* kTargetable = "Targetable";

// A state that holds while its variable is above 0.
struct StatusRow {
	VariableId variable;
	const char* effectKey;
	const char* parameter;
};

constexpr StatusRow kStatusRows[] = {
	{VariableId::IsStunned, "Stunned", "Stunned"},
	{VariableId::IsFrozen, "Frozen", "Frozen"},
	{VariableId::IsOnFire, "Fire", "OnFire"},
	{VariableId::CurrentShield, "Shield", "Shielded"},
	{VariableId::IsProtected, "Protected", "Protected"},
	{VariableId::IsInvulnerable, "Invulnerable", "Invulnerable"},
	{VariableId::HasCamo, kCamo, "Camo"},
};

} // namespace

void EffectableObject::InitEffects(std::vector<const EffectData*> effects)
{
	effectsData = std::move(effects);
	Init();
}

void EffectableObject::SetHighlight()
{
	// A repeated call, or one on a view that is gone, changes nothing.
	if (IsHighlighted() || !Exists())
		return;

	HighlightableObject::SetHighlight();
	// This reads the highlight state, so it must follow the base call that changes it.
	ShowCamo();
	Wear(kTargetable, true);
}

void EffectableObject::ResetHighlight()
{
	HighlightableObject::ResetHighlight();
	ShowCamo();
	Wear(kTargetable, false);
}

void EffectableObject::RemoveEffects()
{
	for (auto& [key, status] : statuses) {
		// Clearing the flag also reaches effects still loading: Wear finds it false afterwards and
		// destroys what it placed.
		status.wanted = false;
		if (status.object)
			status.object->Destroy();
	}
}

void EffectableObject::RetireEffects()
{
	// With this set, later calls of Wear no longer look up an effect to place.
	retired = true;
	RemoveEffects();
}

SceneObject& EffectableObject::GetRoot(std::string_view rootName) const
{
	SceneObject* found = rootName.empty() ? nullptr : Object().FindDescendant(rootName);
	return found ? *found : Object();
}

Task<> EffectableObject::PlayEffect(const EffectData* effect, const VariableMap& variables)
{
	if (!effect || !Exists())
		co_return;

	SceneObject& root = GetRoot(CardTextConverter::ConvertUnLocalizedString(effect->effectParent, variables));
	// The delay is waited out only if something was placed.
	if (co_await PlaceEffect(*effect, root, flipEntities))
		co_await WaitForEffect(*effect);
}

SceneObject* EffectableObject::GetStatusObject(std::string_view effectKey) const
{
	const Status* status = statuses.Find(effectKey);
	return status ? status->object.Get() : nullptr;
}

const EffectData* EffectableObject::GetEffect(std::string_view effectKey) const
{
	const auto found =
		std::ranges::find_if(effectsData, [&](const EffectData* effect) { return effect && effect->effectKey == effectKey; });
	return found == effectsData.end() ? nullptr : *found;
}

Task<> EffectableObject::UpdateEffects(const ViewVariables& values)
{
	std::vector<Task<>> changes;
	for (const auto& [variable, effectKey, parameter] : kStatusRows) {
		// A variable that the values lack leaves its effect and animator flag as they are, rather
		// than switching them off.
		if (!values.Has(variable))
			continue;
		// A count works like a flag: a shield of 3 is worn, and one of 0 is taken off.
		changes.push_back(Wear(effectKey, values.Get(variable) > 0));
		SetBool(parameter, values.Get(variable) > 0);
	}
	for (const Task<>& change : changes)
		co_await change;

	// This comes after the waiting, so that a shield placed just now also receives its amount.
	if (const SceneObject* shield = GetStatusObject("Shield")) {
		if (auto* amount = shield->FindBelow<VariableModifier>())
			amount->UpdateVariables(values);
	}
}

Task<> EffectableObject::Wear(std::string effectKey, bool wanted)
{
	// Recorded before any early exit, even for an effect the view lacks, because a load in
	// progress checks it when it resumes.
	statuses[effectKey].wanted = wanted;
	SceneObject* worn = GetStatusObject(effectKey);
	if (worn && !wanted)
		worn->Destroy();

	// Nothing is loaded if the effect is unwanted, already worn, or the view is retired.
	const EffectData* effect = wanted && !worn && !retired ? GetEffect(effectKey) : nullptr;
	if (!effect)
		co_return;

	const Ref<SceneObject> placed = co_await PlaceEffect(*effect, GetRoot(effect->effectParent), flipEntities);
	if (!placed)
		co_return;

	// During the load the state may have ended, or another update may have put the effect on.
	Status& status = statuses[effectKey];
	if (!Exists() || !status.wanted || status.object) {
		placed->Destroy();
		co_return;
	}
	status.object = placed;
	ShowCamo();
}

void EffectableObject::ShowCamo() const
{
	// The camouflage is hidden rather than destroyed, so it returns when the highlight ends. Wear
	// calls this too, for one that arrives during a highlight.
	if (SceneObject* camo = GetStatusObject(kCamo))
		camo->SetActive(!IsHighlighted());
}
