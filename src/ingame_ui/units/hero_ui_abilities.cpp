// The hero's abilities and its Plimptonium.

#include "audio/audio.h"
#include "data/card_text_converter.h"
#include "engine/animation/tween.h"
#include "ingame_ui/animation/effect.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/units/hero_ui.h"
#include "menus/widgets/tooltip.h"

#include <fmt/format.h>

namespace {

bool Allows(const AvailableActions& actions, int number)
{
	// An ability without an entry is refused just like one whose entry is not valid, and while the
	// player is not active all are refused.
	const auto entry = std::ranges::find(actions.canUseHeroAbility, number, &UseHeroAbility::abilityIndex);
	return actions.isActivePlayer && entry != actions.canUseHeroAbility.end() && entry->valid;
}

} // namespace

void HeroUI::AdoptAbility(int number, SceneObject& object, Ref<Tooltip> tooltip)
{
	// Numbers start at 1 and the array at 0. The listeners carry the number, so that the same
	// handlers serve each button.
	abilities[number - 1] = object.FindBelow<HeroAbilityButton>(Search::IncludeInactive);
	ColliderButton& button = *abilities[number - 1]->button;
	Listen(button.OnMouseDown, [this, number] { onGrabbedHero(number); });
	Listen(button.OnHovered, [this, number, tooltip](bool over) { OnHoverOverAbility(number, over, tooltip); });
}

HeroAbilityButton* HeroUI::GetAbility(int number) const
{
	// With an AbilityCount of 2, number 3 gives null even if its button was made. 0 and 4 give
	// null as well, which lets PreviewAbilityCost pass a 0 that means none.
	const bool has = number >= 1 && number <= std::min(HeroAbility::kCount, GetInt(VariableId::AbilityCount));
	return has ? abilities[number - 1].Get() : nullptr;
}

void HeroUI::OnHoverOverAbility(int number, bool over, Tooltip* tooltip)
{
	const HeroAbilityButton* button = abilities[number - 1];
	if (!button)
		return;

	const HeroAbility& ability = button->ability;
	const std::string title = over ? CardTextConverter::ConvertTitle(ability.titleKey, Variables()) : "";
	const std::string description =
		over ? CardTextConverter::ConvertDescription(ability.descriptionKey, Variables(), {.showKeywords = false}) : "";
	button->animator.SetBool("Hovered", over);
	if (tooltip)
		tooltip->OnHovered(over, abilityContainers[number - 1], title, description, ability.icon);
	onHoverOverHero(over, title, description, over ? GetInt(ability.cap) : 0);

	// The leave event of one button may come after the enter event of the next. If 2 is already
	// hovered when 1 reports the leave, hoveredAbility stays 2.
	if (over)
		hoveredAbility = number;
	else if (hoveredAbility == number)
		hoveredAbility = usedAbility = 0;
	PreviewAbilityCost();
}

// The ability that is held keeps its preview, wherever the pointer goes.
void HeroUI::PreviewAbilityCost() const
{
	// A held ability wins. Otherwise the hovered one counts, unless it has just been used: then
	// heldAbility, which is 0 here, goes to GetAbility, the result is null and the preview is
	// hidden.
	const HeroAbilityButton* button =
		GetAbility(heldAbility != 0 || hoveredAbility == usedAbility ? heldAbility : hoveredAbility);
	const int cost = button ? GetInt(button->ability.cost) : 0;
	if (cost > 0 && GetInt(VariableId::CurrentPlimptonium) >= cost)
		ShowPlimptoniumLossPreview(cost);
	else
		HidePlimptoniumPreview();
}

void HeroUI::StartHeroAbility(int number)
{
	SetHolding(number, true);
	PreviewAbilityCost();
}

void HeroUI::CancelHeroAbility(int number)
{
	SetHolding(number, false);
	PreviewAbilityCost();
}

void HeroUI::SetHolding(int number, bool holding)
{
	const HeroAbilityButton* button = GetAbility(number);
	if (!button)
		return;

	// PreviewAbilityCost reads this, so callers refresh the preview after the change and not
	// before.
	heldAbility = holding ? number : 0;
	SetBool(fmt::format("AbilityHolding{}", number), holding);
	button->animator.SetBool("Holding", holding);
}

void HeroUI::PressAbility(int number) const
{
	if (const HeroAbilityButton* button = GetAbility(number))
		button->animator.SetTrigger("Press");
}

void HeroUI::UpdateAbilityTargets(bool first, bool second, bool third) const
{
	const std::array hasTarget = {first, second, third};
	for (int number = 1; number <= HeroAbility::kCount; ++number) {
		if (const HeroAbilityButton* button = GetAbility(number)) {
			button->animator.SetBool("HasTarget", hasTarget[number - 1]);
			// HasTarget only passes on the argument, while Usable also needs the half's legal
			// actions to list the ability as valid.
			button->animator.SetBool("Usable", hasTarget[number - 1] && player && Allows(player->availableActions, number));
		}
	}
}

Task<> HeroUI::UseAbility(int abilityId, int64_t animationKey, int64_t effectKey, Target*)
{
	if (const HeroAbilityButton* button = GetAbility(abilityId))
		button->animator.SetTrigger("Activate");
	Trigger("UsedAbility");
	// Set before CancelHeroAbility, whose preview update reads it. If ability 1 is used with the
	// pointer over it, both fields are 1 and its cost is not previewed again until the pointer
	// leaves.
	usedAbility = hoveredAbility;
	CancelHeroAbility(abilityId);
	co_await PlayAnimation(animationKey);
	co_await PlayEffect(effectKey);
}

void HeroUI::ShowPlimptoniumGainedPreview(int amount) const
{
	const int stored = GetInt(VariableId::CurrentPlimptonium);
	const int most = GetInt(VariableId::ThirdAbilityPlimptoniumCap);
	// With 6 stored and an amount of -4, the modifiers are given 2 as the new value and 6 as the
	// present one. The sum is not clamped here.
	for (VariablePreviewModifier* preview : plimptoniumVars) {
		if (preview)
			preview->PreviewChange(VariableId::CurrentPlimptonium, stored + amount, most, stored);
	}
}

void HeroUI::HidePlimptoniumPreview() const
{
	const int stored = GetInt(VariableId::CurrentPlimptonium);
	const int most = GetInt(VariableId::ThirdAbilityPlimptoniumCap);
	for (VariablePreviewModifier* preview : plimptoniumVars) {
		if (preview)
			preview->CancelPreview(VariableId::CurrentPlimptonium, stored, most);
	}
}

Task<> HeroUI::PlayPlimptoniumGainedEffect(Target* source)
{
	const EffectData* gain = data ? ArtData()->plimptoniumGainEffect : nullptr;
	if (gain && source) {
		// Read before the first wait, because the source may be gone by the time the crystal is
		// placed.
		const Vector3 start = source->GetPosition(gain->effectParent);
		if (const Ref<SceneObject> crystal = co_await PlaceEffect(*gain, GetRoot(gain->effectParent), flipEntities)) {
			// The end point is read anew at each step, so the crystal still reaches a hero that
			// moves meanwhile. At progress 0.5 it is halfway.
			co_await Tween::Run(crystal, {.seconds = gain->delay, .ease = Ease::Linear},
				[&](float progress) { crystal->SetWorldPosition(start + (GetPosition() - start) * progress); });
		}
	}
	// The sound waits for the end of the flight, during which the view may have been destroyed.
	if (Exists())
		Audio::Play("PlimptoniumGained");
}
