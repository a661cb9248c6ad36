/*
 * Builds a hero's view and keeps it up to date: it loads the model, the Plimptonium bar and the
 * ability buttons, then turns changes of variables into animator parameters, sounds, camera shakes
 * and history entries. Init hides the view and SetStartingValues fills it; ShowVariables leaves
 * the parts alone until initialised is set, because before that their references may be empty.
 * Later changes enter through UpdateVariable, which reports them before handing them to Target.
 * UpdateData swaps the records and pictures but keeps the loaded model. ShowVariables also passes
 * this hero's variables to the opponent's view.
 */
#include "ingame_ui/units/hero_ui.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "ingame_ui/animation/cosmetic_modifiers.h"
#include "ingame_ui/animation/follow_parent.h"
#include "ingame_ui/animation/info_layout.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/screen/history_text.h"
#include "ingame_ui/units/keyword_icons.h"
#include "menus/widgets/tooltip.h"

#include <fmt/format.h>

REGISTER_KINDS(HeroMarker, HeroUI);

namespace {

constexpr int kArmorPerState = 10;
constexpr int kHighestArmorState = 4;

// How far a blow shakes the arena, in units of the world: 4 pixels for a scratch, 14 for what may end a match.
constexpr float kLeastShake = 0.03f;
constexpr float kShakePerDamage = 0.007f;
constexpr float kHardestShake = 0.14f;
constexpr float kShakeSeconds = 0.28f;

// Armour from 1 to 10 gives state 1, 11 gives 2, and from 31 on it stays at 4. Taking 1 off before
// the division keeps a full ten in the lower state. Without armour the state is 0.
int ArmorState(int armor)
{
	return armor > 0 ? std::min(kHighestArmorState, (armor - 1) / kArmorPerState + 1) : 0;
}

void ShakeArena(int damage)
{
	// Damage of 10 gives 0.03 + 0.07 = 0.10; from 16 on the cap of 0.14 holds.
	const float magnitude = std::min(kLeastShake + kShakePerDamage * static_cast<float>(damage), kHardestShake);
	if (InGameUI* screen = InGameUI::Instance())
		TaskExtensions::RunAsync(screen->RunCameraShake(magnitude, kShakeSeconds));
}

} // namespace

void HeroUI::Init(PlayerUI& owner, bool flip)
{
	SetOwner(owner, flip);
	initialised = false;
	activeInfos.clear();
	Object().SetActive(false);
}

Task<> HeroUI::SetStartingValues(const HeroData* heroData, ObjectId objectId, VariableMap modifiedVariables,
	Ref<SceneObject> heroContainer, Ref<Tooltip> tooltip, std::vector<Ref<SceneObject>> playerUIContainers,
	std::vector<CosmeticId> activeCosmetics)
{
	if (!heroData || !heroData->heroArtData)
		throw std::invalid_argument("A hero's view needs a hero with art");

	// ArtData() reads this field, so it has to be set before the effects and templates are looked
	// up.
	data = heroData;
	id = objectId;
	InitEffects(ArtData()->effects);
	variables.Reset(data->AllVariables());
	for (const auto& [variable, value] : modifiedVariables)
		variables.Add(variable, value);
	InGameUI::AddTarget(*this);

	// Every template is requested before the first wait, so that the loads can overlap instead of
	// queueing.
	const auto model = ResourceLoader::InstantiateAsync(ArtData()->heroTemplate, heroContainer);
	const auto bar = ResourceLoader::InstantiateAsync(ArtData()->plimptoniumBarTemplate, plimptoniumBarContainer);
	std::vector<ResourceLoader::InstanceHandle> buttons;
	for (int number = 1; number <= HeroAbility::kCount; ++number) {
		buttons.push_back(ResourceLoader::InstantiateAsync(
			HeroAbility::Of(*ArtData(), number).buttonTemplate, abilityContainers.at(number - 1)));
	}
	co_await model;
	co_await bar;
	for (const auto& button : buttons)
		co_await button;
	if (!Exists() || !heroContainer)
		co_return;

	AdoptModel(*model.Result());
	for (VariablePreviewModifier* preview : bar.Result()->FindAllBelow<VariablePreviewModifier>(Search::IncludeInactive))
		plimptoniumVars.push_back(preview);
	for (int number = 1; number <= HeroAbility::kCount; ++number)
		AdoptAbility(number, *buttons[number - 1].Result(), tooltip);

	// The view and the hero's container join the list, so that one search covers the half, the
	// view and the model that was just made.
	playerUIContainers.insert(playerUIContainers.end(), {Object(), heroContainer});
	co_await ApplyCosmetics(AdoptContainers(playerUIContainers), std::move(activeCosmetics));
	if (!Exists() || !heroTransform)
		co_return;

	if (flipEntities) {
		Flipper::FlipAll(Object());
		Flipper::FlipAll(*heroTransform);
	}
	ShowPictures();
	SetBool("FarSide", flipEntities);
	// ShowVariables returns early while this is false, so it must be set before the display is
	// updated.
	initialised = true;
	Object().SetActive(true);
	UpdateDisplay();
}

void HeroUI::AdoptModel(SceneObject& model)
{
	heroTransform = model;
	heroButton = model.FindBelow<ColliderButton>();
	// The event's value is ignored, as ShowInfos asks the button itself whether the pointer is
	// over it.
	Listen(heroButton->OnHovered, [this](bool) { ShowInfos(); });
	keywordIcons = model.FindBelow<KeywordIcons>();
	if (auto* marker = model.FindBelow<HeroMarker>())
		marker->parent = this;

	animator = model.FindBelow<Animator>();
	for (Animator* other : model.FindAllBelow<Animator>()) {
		if (other != animator && !other->Object().GetComponent<AnimatedObject>())
			extraAnimators.push_back(other);
	}
}

std::vector<Ref<CosmeticModifier>> HeroUI::AdoptContainers(const std::vector<Ref<SceneObject>>& containers)
{
	std::vector<Ref<CosmeticModifier>> cosmeticModifiers;
	for (const SceneObject* container : containers) {
		if (!container)
			continue;

		variableModifiers.Gather(*container);
		AddTargetableModifiers(*container);
		for (CosmeticModifier* modifier : container->FindAllBelow<CosmeticModifier>(Search::IncludeInactive)) {
			// Containers may be nested, so a modifier can turn up more than once. It is kept once
			// and therefore updated once.
			if (std::ranges::count(cosmeticModifiers, modifier, &Ref<CosmeticModifier>::Get) == 0)
				cosmeticModifiers.push_back(modifier);
		}
	}
	return cosmeticModifiers;
}

// Both lists are taken by value because the coroutine needs them across its waits. The modifiers
// are updated one after another, not together.
Task<> HeroUI::ApplyCosmetics(std::vector<Ref<CosmeticModifier>> modifiers, std::vector<CosmeticId> activeCosmetics)
{
	for (const Ref<CosmeticModifier>& modifier : modifiers) {
		if (modifier)
			co_await modifier->UpdateCosmetics(activeCosmetics);
		// Tested again, since the modifier may have gone during the wait above.
		if (AnimatedObject* companion = modifier ? modifier->GetAnimated() : nullptr)
			AddAnimatedChild(*companion);
	}
}

void HeroUI::ShowPictures() const
{
	if (const SceneObject* figure = GetRoot("").FindDescendant("figure"))
		ResourceLoader::LoadSpriteFromSpriteReference(ArtData()->figure, figure->GetComponent<Image>());
	for (int number = 1; number <= HeroAbility::kCount; ++number) {
		if (abilities[number - 1])
			abilities[number - 1]->Init(HeroAbility::Of(*ArtData(), number));
	}
}

Task<> HeroUI::UpdateData(const HeroData* newData)
{
	if (!newData || !newData->heroArtData)
		return {};

	data = newData;
	variables.Reset(data->AllVariables());
	ShowPictures();
	return UpdateDisplay();
}

// Falls back step by step: the named part of the model, then the whole model, and the view itself
// while there is no model. Callers therefore get an object even for an unknown name.
SceneObject& HeroUI::GetRoot(std::string_view rootName) const
{
	if (!heroTransform)
		return Object();

	SceneObject* found = rootName.empty() ? nullptr : heroTransform->FindDescendant(rootName);
	return found ? *found : *heroTransform;
}

SceneObject& HeroUI::FindMarker(std::string_view name) const
{
	SceneObject* found = name.empty() ? nullptr : Object().FindDescendant(name);
	return found ? *found : GetRoot(name);
}

Task<> HeroUI::UpdateVariable(VariableId variable, int value, int change)
{
	// ReportChange reads takingShieldDamage as an earlier change left it, which is how a shield
	// loss followed by a health change of 0 is recognised as a blocked hit.
	ReportChange(variable, value, change);
	if (variable == VariableId::CurrentShield)
		takingShieldDamage = change < 0;
	if (variable == VariableId::CurrentArmor && change > 0)
		Trigger("ArmorIncreased");
	if (variable == VariableId::CurrentHealth && change < 0)
		ShakeArena(-change);
	const Task<> shown = Target::UpdateVariable(variable, value, change);
	// The preview is worked out from the stored Plimptonium, so it has to be refreshed after the
	// base class has been given the change.
	if (variable == VariableId::CurrentPlimptonium)
		PreviewAbilityCost();
	return shown;
}

void HeroUI::ReportChange(VariableId variable, int value, int change) const
{
	if (variable == VariableId::CurrentPlimptonium)
		AnalyticsManager::PlayerPlimptoniumChange(value, change, GetInt(variable));
	if (variable == VariableId::CurrentGold) {
		AnalyticsManager::PlayerGoldChange(value, change, GetInt(variable));
		if (change > 0)
			Audio::Play("GoldGained");
	}

	// What shield or armour stopped changes the health by nothing, and so does healing the healthy.
	const bool isHitBlocked = change == 0 && (takingShieldDamage || GetBool(VariableId::CurrentArmor));
	// A health change of 3 counts as healing even with armour on; a change of 0 counts only
	// without armour and without a shield loss before it.
	const bool healed = variable == VariableId::CurrentHealth && change >= 0 && !isHitBlocked;
	if (healed && data && ArtData()->heroAudioData)
		Audio::PlayFromAudioData(ArtData()->heroAudioData->heroHealedData);
	if (InGameUI::IsInitialized())
		AddHistoryOfChange(HistoryText::Hero(playerId), variable, change);
}

void HeroUI::ShowVariables()
{
	if (!initialised)
		return;

	// At 25 of 100 health, 25 * 4 <= 100 gives state 1; at 26 it is 0. The product is taken in 64
	// bits so that it cannot overflow.
	SetInt("DamageState", int64_t{GetInt(VariableId::CurrentHealth)} * 4 <= GetInt(VariableId::MaxHealth) ? 1 : 0);
	SetInt("ArmorState", ArmorState(GetInt(VariableId::CurrentArmor)));
	bannedAbilitiesObject->SetActive(GetBool(VariableId::AbilityStun));
	ShowInfos();

	for (int number = 1; number <= HeroAbility::kCount; ++number) {
		HeroAbilityButton& button = *abilities[number - 1];
		abilityContainers[number - 1]->SetActive(GetAbility(number) != nullptr);
		button.Show(variables);
		// The kind of ability picks the parameter, the cap its value. With 5 stored and a cap of
		// 5, the second ability sets Ability2CapReached to true, or PassiveAbility2 if it is
		// passive.
		SetBool(GetBool(button.ability.passive) ? fmt::format("PassiveAbility{}", number)
												: fmt::format("Ability{}CapReached", number),
			GetInt(VariableId::CurrentPlimptonium) >= GetInt(button.ability.cap));
	}

	if (const HeroUI* opponent = OtherHero())
		opponent->variableModifiers.ShowOpponentHero(variables);
}

void HeroUI::ShowInfos() const
{
	std::vector<int64_t> ids;
	for (const auto& [infoId, infoDataId] : activeInfos)
		ids.push_back(infoDataId);
	keywordIcons->Show(ids, variables);
	if (heroButton->IsPointerOver())
		infoLayout->ShowInfo(ids, Variables(), flipEntities);
	else
		infoLayout->HideInfo();
}

// Null until the screen is initialised and the other half has a hero, so callers must test the
// result.
HeroUI* HeroUI::OtherHero() const
{
	const InGameUI* screen = InGameUI::Instance();
	const PlayerUI* half = screen && InGameUI::IsInitialized() ? screen->GetOpponentUI(playerId) : nullptr;
	return half ? half->GetHeroUI() : nullptr;
}

Task<> HeroUI::PlayEffect(int64_t effectKey)
{
	return Target::PlayEffect(data ? ArtData()->GetEffectOverride(effectKey) : effectKey);
}

void HeroUI::PlayVictorySound(bool victory) const
{
	if (const AudioHeroData* voice = data ? ArtData()->heroAudioData : nullptr)
		Audio::PlayFromAudioDataList(victory ? voice->heroVoiceVictoryData : voice->heroVoiceDefeatedData);
	Audio::Play(victory ? "Victory" : "Defeat");
}
