#pragma once

#include "data/heroes.h"
#include "ingame_ui/animation/info_layout.h"
#include "ingame_ui/units/hero_ability.h"
#include "ingame_ui/units/target.h"

class CosmeticModifier;
class HeroUI;
class KeywordIcons;
class Tooltip;

// On the hero's collider, so that a ray that hits it finds the view.
class HeroMarker : public Component {
public:
	Ref<HeroUI> parent;
};

// A hero with its abilities and its Plimptonium. Its template is "match/hero/view". Stand both it and the hero's
// container, unturned and unscaled, where the middle of the hero is to be. It leaves a gap for the name plate.
class HeroUI : public Target {
public:
	using Target::Init;

	// Hides the view until SetStartingValues has ended.
	void Init(PlayerUI& player, bool flipEntities);

	// Registers the view with the screen and makes its parts. The variable-driven components below the half's containers
	// follow the hero too, which is how its gold is shown. The tooltip may be null.
	Task<> SetStartingValues(const HeroData* data, ObjectId id, VariableMap modifiedVariables, Ref<SceneObject> heroContainer,
		Ref<Tooltip> tooltip, std::vector<Ref<SceneObject>> playerUIContainers, std::vector<CosmeticId> activeCosmetics);

	// It became another hero. Without data nothing changes.
	Task<> UpdateData(const HeroData* newData);

	// Both are null until the set-up.
	const HeroData* GetData() const { return data; }
	const HeroArtData* ArtData() const { return data ? data->heroArtData : nullptr; }

	using Target::GetPosition;
	using Target::PlayEffect;
	Vector3 GetPosition() const override { return GetRoot("").WorldPosition(); }
	SceneObject& GetRoot(std::string_view rootName) const override;
	std::string GetName() const override { return data ? ArtData()->heroName : ""; }
	Task<> UpdateVariable(VariableId variable, int value, int change) override;
	Task<> UseAbility(int abilityId, int64_t animationKey, int64_t effectKey, Target* target) override;
	Task<> PlayEffect(int64_t effectKey) override;

	// Also finds the abilities and the Plimptonium, which are no part of the model.
	SceneObject& FindMarker(std::string_view name) const override;

	// The way that it faces, across the board.
	Vector3 GetDirection() const { return {flipEntities ? -1.0f : 1.0f, 0, 0}; }
	void PlayVictorySound(bool victory) const;

	// The abilities, numbered from 1. Any other number is harmless.

	// Null for one that the hero does not have.
	HeroAbilityButton* GetAbility(int number) const;

	// The player takes hold of it, and lets go.
	void StartHeroAbility(int number);
	void CancelHeroAbility(int number);
	void PressAbility(int number) const;

	// Which of them have something to aim at, or need nothing. Those that the half's legal actions allow light up.
	void UpdateAbilityTargets(bool first, bool second, bool third) const;

	void ShowPlimptoniumLossPreview(int amount) const { ShowPlimptoniumGainedPreview(-amount); }
	void ShowPlimptoniumGainedPreview(int amount) const;
	void HidePlimptoniumPreview() const;

	// Carries Plimptonium from a unit to the hero. Without a source there is only the sound.
	Task<> PlayPlimptoniumGainedEffect(Target* source);

	// With the number of the ability whose button was pressed.
	Event<int> onGrabbedHero;

	// When the pointer comes over an ability or leaves it: whether it is over, and the title, description and cap.
	Event<bool, const std::string&, const std::string&, int> onHoverOverHero;

	// On the hero's own figure; there after the set-up.
	Ref<ColliderButton> heroButton;

	// One for each ability.
	std::vector<Ref<SceneObject>> abilityContainers;
	Ref<SceneObject> plimptoniumBarContainer;
	Ref<SceneObject> bannedAbilitiesObject;

	// Explains the lasting effects on the hero while the pointer is over it.
	Ref<InfoLayout> infoLayout;

	FIELDS_WITH_BASE(Target, abilityContainers, plimptoniumBarContainer, bannedAbilitiesObject, infoLayout)

protected:
	void ShowVariables() override;

private:
	void AdoptModel(SceneObject& model);
	void AdoptAbility(int number, SceneObject& object, Ref<Tooltip> tooltip);
	Task<> ApplyCosmetics(std::vector<Ref<CosmeticModifier>> modifiers, std::vector<CosmeticId> activeCosmetics);

	// Gives the cosmetic modifiers among what it finds there.
	std::vector<Ref<CosmeticModifier>> AdoptContainers(const std::vector<Ref<SceneObject>>& containers);
	HeroUI* OtherHero() const;
	void ShowPictures() const;
	void ShowInfos() const;
	void ReportChange(VariableId variable, int value, int change) const;
	void SetHolding(int number, bool holding);
	void OnHoverOverAbility(int number, bool over, Tooltip* tooltip);
	void PreviewAbilityCost() const;

	const HeroData* data = nullptr;
	Ref<SceneObject> heroTransform;
	Ref<KeywordIcons> keywordIcons;
	std::array<Ref<HeroAbilityButton>, HeroAbility::kCount> abilities;
	std::vector<Ref<VariablePreviewModifier>> plimptoniumVars;
	bool initialised = false;

	// The ability that the player holds, and the one that the pointer is over; 0 for none.
	int heldAbility = 0;
	int hoveredAbility = 0;

	// Until the pointer leaves it, what a next use would cost would look like a part of what this one did.
	int usedAbility = 0;

	// The last change of its shield was a loss, so a change of health by 0 is no healing.
	bool takingShieldDamage = false;
};
