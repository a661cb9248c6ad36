/*
 * Fills a list with one toggle per supported language whenever the panel is enabled, and keeps the
 * one toggled on in selectedLanguage without switching anything yet. The switch is made by Apply,
 * which awaits the localization manager and opens an error popup on failure. Rows are named with
 * ToString of their language, and ScrollToSelected finds the chosen row by that name.
 */
#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "menus/framework/menu_popups.h"
#include "menus/profile/options_sub_panel.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/kit.h"

// Chooses among the languages of "texts/languages.json", each under its own name.
class LanguagePanel : public OptionsSubPanel {
public:
	Ref<ItemList> languages;
	Ref<Button> applyBtn;
	Ref<BusyCover> busy;

	FIELDS_WITH_BASE(OptionsSubPanel, languages, applyBtn, busy)

	void ScrollToSelected() override;

protected:
	void OnCreate() override;
	void OnEnable() override;

private:
	void AddLanguage(Language language);
	Task<> Apply();

	Language selectedLanguage = Language::Unknown;
};

void LanguagePanel::OnCreate()
{
	OptionsSubPanel::OnCreate();
	Listen(applyBtn->onClick, &LanguagePanel::Apply);
}

void LanguagePanel::OnEnable()
{
	// Set before the loop, since AddLanguage compares each row with it. A choice that was toggled
	// but not applied is dropped here.
	selectedLanguage = LocalizationManager::Instance().ActiveLanguage();
	languages->Clear();
	for (const Language language : LocalizationManager::Instance().SupportedLanguages())
		AddLanguage(language);
}

void LanguagePanel::ScrollToSelected()
{
	if (const SceneObject* selected = languages->Object().FindDescendant(ToString(selectedLanguage)))
		selected->FindAbove<ScrollView>()->ScrollTo(*selected);
}

void LanguagePanel::AddLanguage(Language language)
{
	auto& toggle = languages->Add<Toggle>();
	toggle.Object().name = ToString(language);
	toggle.Object().FindBelow<Text>()->SetText(LocalizationManager::Instance().GetText("Language." + ToString(language)));
	toggle.SetIsOnWithoutNotify(language == selectedLanguage);
	Listen(toggle.onValueChanged, [this, language](bool isOn) {
		// A toggle going off reports too, but carries no choice.
		if (!isOn)
			return;
		Audio::PlaySelect();
		selectedLanguage = language;
	});
}

Task<> LanguagePanel::Apply()
{
	const BusyFlag::Scope scope = busy->Begin();
	if (!scope)
		co_return;

	Audio::PlayClick();
	// Copied before the wait, so that a row toggled meanwhile does not alter what analytics is
	// told.
	const Language language = selectedLanguage;
	try {
		co_await LocalizationManager::Instance().UpdateLanguageAsync(language);
		AnalyticsManager::SetLanguage(ToString(language));
	} catch (const std::exception&) {
		if (Exists())
			MenuPopups::ShowInternetErrorPopup(std::current_exception()).IgnoreFailure();
	}
}

REGISTER_KINDS(LanguagePanel);
