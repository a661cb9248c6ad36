/*
 * Fills the sample screen's lists and texts, and does so again after each change of language.
 * Choosing a language only asks the localisation manager for it, and the manager's event then
 * leads to Refresh, which rebuilds everything. Typing a name or choosing a guide redoes only the
 * part that depends on it.
 */
#include "common/assets/resource_loader.h"
#include "common/localisation/localised_text.h"
#include "common/localisation/localization_manager.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"

#include <algorithm>

namespace {

constexpr std::string_view kUsualName = "Mira";
constexpr int kStarsCaught = 12'500;
constexpr float kMoonFullness = 0.75f;
constexpr float kPortraitFadeSeconds = 0.6f;

// One who may greet the player.
struct Guide {
	// A key for GetText, looked up anew at each Refresh, so the name follows the language.
	std::string nameKey;
	SpriteReference portrait;

	FIELDS(nameKey, portrait)
};

// The sample scene's language chooser, and those of its texts that are put together in code.
class SampleScreen : public Component {
public:
	std::vector<Guide> guides;
	Ref<DropDown> languages;
	Ref<DropDown> guideChooser;
	Ref<InputField> playerName;
	Ref<Text> score;
	Ref<Text> moon;
	Ref<TextRoller> greeting;
	Ref<Image> portrait;

	FIELDS(Required(guides), languages, guideChooser, playerName, score, moon, greeting, portrait)

protected:
	void OnStart() override
	{
		Listen(languages->onValueChanged, &SampleScreen::ChooseLanguage);
		Listen(guideChooser->onValueChanged, &SampleScreen::Greet);
		Listen(playerName->onValueChanged, &SampleScreen::ShowScore);
		Listen(texts.OnLanguageChanged, &SampleScreen::Refresh);
		// The event comes only with a change, so the first filling has to be asked for here.
		Refresh();
	}

private:
	// The index counts in the order of SupportedLanguages, in which ListLanguages fills the list.
	void ChooseLanguage(int index) { texts.UpdateLanguageAsync(texts.SupportedLanguages().at(index)); }

	void Refresh()
	{
		ListLanguages();
		// Refilled in the order of the guides, because Greet uses the chosen index to find the
		// guide.
		guideChooser->options.clear();
		for (const Guide& guide : guides)
			guideChooser->options.push_back({texts.GetText(guide.nameKey)});

		moon->SetText(texts.Format("Sample.Moon", Clock::UtcNow(), texts.FormatPercent(kMoonFullness)));
		ShowScore();
		Greet();
	}

	void ListLanguages()
	{
		const std::vector<Language> supported = texts.SupportedLanguages();
		languages->options.clear();
		for (const Language language : supported)
			languages->options.push_back({texts.GetText("Language." + ToString(language))});
		// Selects the active language by its position, so the third one gives 2. A notification
		// would call ChooseLanguage from within the refresh that a change of language has just
		// caused.
		languages->SetIndexWithoutNotify(int(std::ranges::find(supported, texts.ActiveLanguage()) - supported.begin()));
	}

	void ShowScore()
	{
		// What the player types must not open a tag.
		std::string typed = playerName->GetText();
		// "<b>Ann" becomes "b>Ann". A name of nothing but "<" ends up empty and is replaced by the
		// usual one.
		std::erase(typed, '<');
		score->SetText(texts.Format("Sample.Score", typed.empty() ? std::string(kUsualName) : typed, kStarsCaught));
	}

	void Greet()
	{
		greeting->SetRollingText(texts.GetText("Sample.Greeting"));
		// The index has to lie within the guides, as at throws otherwise, also when there are
		// none.
		BringIn(guides.at(guideChooser->Index()).portrait);
	}

	// The loader fades only what was slow to come; this picture is to make an entrance in any case.
	Task<> BringIn(SpriteReference picture)
	{
		co_await ResourceLoader::LoadSpriteFromSpriteReferenceAsync(picture, portrait, true);
		// The image may have gone while the picture was loading.
		if (!portrait)
			co_return;
		portrait->color.a = 0;
		ResourceLoader::FadeIn(portrait, kPortraitFadeSeconds);
	}

	LocalizationManager& texts = LocalizationManager::Instance();
};

} // namespace

REGISTER_KINDS(SampleScreen);
