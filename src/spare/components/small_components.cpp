/*
 * Gives small, independent components their behaviour, run when they are enabled or called.
 * StupidAnimationFixer holds back animator settings until it is enabled, and
 * LocalisedTextFormatter follows language changes only between its enabling and disabling.
 */
#include "spare/components/small_components.h"

#include "common/localisation/localization_manager.h"
#include "engine/core/log.h"
#include "engine/graphics/graphic.h"

REGISTER_KINDS(TargetableEnabler, CosmeticEnabler, MaskedObject, PlimpGroupingDelay, ObjectEffect, ShowObjectOnMouseOver,
	TurnOffOnRelease, TurnOffComponentOnRelease, StupidAnimationFixer, HeaderSwapper, LocalisedTextFormatter, AudioTemplateScript,
	CameraSwap);

Task<> CosmeticEnabler::UpdateCosmetics(std::vector<CosmeticId> activeCosmetics)
{
	// With no cosmetic set, the object is hidden whatever is active.
	Object().SetActive(cosmetic && std::ranges::count(activeCosmetics, cosmetic->cosmeticId) > 0);
	return {};
}

void MaskedObject::OnEnable()
{
	constexpr int kQueueAfterMasks = 3002;
	GetComponentOrAdd<DrawGroup>(Object());
	for (DrawGroup* group : Object().FindAllBelow<DrawGroup>())
		group->queue = kQueueAfterMasks;
}

void TurnOffComponentOnRelease::Run()
{
	if (component)
		component->Destroy();
}

void StupidAnimationFixer::OnCreate()
{
	animator = Object().GetComponent<Animator>();
}

void StupidAnimationFixer::OnEnable()
{
	ready = true;
	// The exchange empties each queue as it is replayed, so a later enable does not apply old
	// settings again.
	for (const auto& [key, value] : std::exchange(boolParameters, {}))
		animator->SetBool(key, value);
	for (const std::string& key : std::exchange(triggerParameters, {}))
		animator->SetTrigger(key);
}

void StupidAnimationFixer::AddBool(const std::string& key, bool value)
{
	if (ready)
		animator->SetBool(key, value);
	else if (!boolParameters.Find(key))
		boolParameters[key] = value;
}

void StupidAnimationFixer::AddTrigger(const std::string& key)
{
	if (ready)
		animator->SetTrigger(key);
	else if (std::ranges::count(triggerParameters, key) == 0)
		triggerParameters.push_back(key);
}

void PlimpGroupingDelay::DisplayDelay(int delay)
{
	// Zero and negative delays both count as run out.
	const bool waits = delay > 0;
	delayText->SetText(waits ? LocalizationManager::Instance().FormatInt(delay, "N0") : "");
	delayText->Object().SetActive(waits);
	delayIcon->SetActive(waits);
	delay0Icon->SetActive(!waits);
}

void HeaderSwapper::OnEnable()
{
	headerTxt->SetText(LocalizationManager::Instance().GetText(headerLocs));
}

void LocalisedTextFormatter::OnEnable()
{
	// The id is kept so that OnDisable can remove this listener; otherwise each enable would add
	// another. The refresh that follows catches a language change made while this was disabled.
	languageListener = Listen(LocalizationManager::Instance().OnLanguageChanged, &LocalisedTextFormatter::Refresh);
	Refresh();
}

void LocalisedTextFormatter::OnDisable()
{
	LocalizationManager::Instance().OnLanguageChanged.Remove(languageListener);
}

void LocalisedTextFormatter::Refresh()
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	QM_TextUI* text = Object().GetComponent<QM_TextUI>();
	if (!text)
		return EngineLog::ErrorOnce(Object().Path() + " has a LocalisedTextFormatter but no QM_TextUI");

	std::vector<FormatArgument> arguments;
	// The arguments keep the order of the parameters, which the formatted text may rely on.
	for (const std::string& parameter : parameters)
		arguments.emplace_back(localiseParams ? texts.GetText(parameter) : parameter);
	text->SetText(texts.Format(locsKey, arguments));
}
