#include "ingame_ui/animation/variable_switches.h"

#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/text/format.h"
#include "engine/animation/tween.h"
#include "engine/text/text.h"

REGISTER_KINDS(VariableEnabler, VariableCompareEnabler, MultiVariableEnabler, VariableIncreaseAnim, VariableReduceAnim,
	VariableChangeAmount);

namespace {

// Within this time two changes the same way count as one.
constexpr double kAddUpSeconds = 0.2;

// A loss of this much is written half as large again as a loss of nothing.
constexpr float kHeavyLoss = 16;
constexpr float kHeavyLossScale = 1.5f;

// An earlier amount makes room for the next, and goes.
constexpr float kAmountHeight = 0.4f;

// A unit that goes takes its amount with it, since the next one soon stands there.
constexpr float kFarewellSeconds = 0.06f;

// Of the groups whose variable is held: how many there are, and how many of them hold.
struct Tally {
	int asked = 0;
	int met = 0;
};

Tally Count(const std::vector<MultiVariableEnabler::VariableGroup>& groups, const ViewVariables& variables)
{
	Tally tally;
	for (const auto& [variable, condition, target] : groups) {
		if (!variables.Has(IdOf(variable))) {
			QMDebug::LogError("Checking for variable that does not exits: " + ToString(IdOf(variable)));
			continue;
		}
		++tally.asked;
		tally.met += ViewConditionMet(condition, target, variables.Get(IdOf(variable)));
	}
	return tally;
}

int ChangeOf(const VariableNameObject* variable, const ViewVariables& variables)
{
	const int64_t change = int64_t{variables.Get(IdOf(variable))} - variables.Previous(IdOf(variable));
	return static_cast<int>(std::clamp<int64_t>(change, INT32_MIN, INT32_MAX));
}

} // namespace

void VariableEnabler::UpdateVariables(const ViewVariables& variables)
{
	if (variables.Has(IdOf(variable)))
		Object().SetActive(ViewConditionMet(condition, target, variables.Get(IdOf(variable))));
}

void VariableCompareEnabler::UpdateVariables(const ViewVariables& variables)
{
	Object().SetActive(ViewConditionMet(condition, variables.Get(IdOf(targetVariable)), variables.Get(IdOf(variable))));
}

void MultiVariableEnabler::UpdateVariables(const ViewVariables& variables)
{
	const Tally all = Count(variableCompares, variables);
	const Tally any = Count(variableOrCompares, variables);
	if (all.asked + any.asked > 0)
		Object().SetActive(all.met == all.asked && (variableOrCompares.empty() || any.met > 0));
}

void VariableIncreaseAnim::UpdateVariables(const ViewVariables& variables)
{
	if (ChangeOf(variable, variables) > 0)
		Own(anim).SetTrigger(animTrigger);
}

void VariableReduceAnim::UpdateVariables(const ViewVariables& variables)
{
	if (ChangeOf(variable, variables) < 0)
		Own(anim).SetTrigger(animTrigger);
}

void VariableChangeAmount::UpdateVariables(const ViewVariables& variables)
{
	// After a blow that was stronger than what was left, the number rises from 0.
	const int change = std::min(ChangeOf(variable, variables), std::max(0, variables.Get(IdOf(variable))));
	const std::optional<Color>& colour = change > 0 ? gainColour : lossColour;
	if (change != 0 && colour && Object().IsActiveInHierarchy())
		Show(change, *colour);
}

// It goes where its unit goes, so that it is not read as a neighbour's.
void VariableChangeAmount::OnLateUpdate()
{
	const Vector3 position = Object().WorldPosition();
	if (shown && !staysBehind)
		shown->localPosition += position - lastPosition;
	lastPosition = position;
}

void VariableChangeAmount::OnDestroy()
{
	if (shown)
		Tween::Fade(*shown, 0, {.seconds = kFarewellSeconds});
}

Task<> VariableChangeAmount::Show(int64_t change, Color colour)
{
	// The amount is a root of the scene, so that its unit does not hide it.
	const Ref<SceneObject> amount = co_await ResourceLoader::InstantiateAsync(amountTemplate, nullptr);
	if (!amount)
		co_return;
	if (!Exists()) {
		amount->Destroy();
		co_return;
	}

	if (shown && (change > 0) == (shownChange > 0) && Clock::Time() - shownAt < kAddUpSeconds) {
		change += shownChange;
		shown->Destroy();
	}

	// It grows in its place. Any higher it would lie among the numbers of whoever stands behind.
	const float scale = Lerp(1.f, kHeavyLossScale, Clamp01(static_cast<float>(-change) / kHeavyLoss));
	Ref<SceneObject>(amount->FindDescendant("plate"))->localScale = Vector3::kOne * scale;
	if (shown) {
		const Vector3 up = shown->WorldRotation() * Vector3::kUp * scale;
		Tween::Move(*shown, shown->localPosition + up * kAmountHeight, {.seconds = 0.15f});
		Tween::Fade(*shown, 0, {.seconds = 0.4f});
	}
	shown = amount;
	shownChange = change;
	shownAt = Clock::Time();

	lastPosition = Object().WorldPosition();
	amount->SetWorldPosition(lastPosition);
	amount->SetWorldRotation(Object().WorldRotation());
	const Ref<Text> text = amount->FindBelow<Text>();
	text->SetText(FormatValue(change, "+0;−0"));
	text->color = colour;
	ResourceLoader::LoadSpriteFromSpriteReference(icon, Ref<SceneObject>(amount->FindDescendant("icon"))->GetComponent<Image>());
}
