/*
 * Loads two small language tables and checks that a formatted text translates both its pattern and
 * its parameters, and does so again when the language changes.
 */
#include "common/assets/test_assets.h"
#include "common/localisation/localization_manager.h"
#include "engine/text/text.h"
#include "support/display/fixture.h"

namespace {

using LocalisedTextFormatterTest = DisplayTest;

TEST_F(LocalisedTextFormatterTest, TranslatesItsParametersToo)
{
	const TestAssets assets;
	assets.Write("t/en.csv", "Yes,Yes\nGold,{0} gold");
	assets.Write("t/es.csv", "Yes,Sí\nGold,{0} de oro");
	assets.Install(AssetStore::Packaged);
	LocalizationManager& texts = LocalizationManager::Instance();
	texts.Initialise(false,
		FromJsonText<LocalizationSettings>(
			R"({"supportedLanguages": {"English": {"locsLocation": "t/en.csv"}, "Spanish": {"locsLocation": "t/es.csv"}}})"));
	texts.UpdateLanguageAsync(Language::English);
	// The language is loaded asynchronously, so a few frames must pass before the texts can be
	// relied on.
	Step(5);
	// The parameter "Yes" is itself a key. With localiseParams it is looked up before it replaces
	// {0}, which is why Spanish gives "Sí de oro".
	LoadInterface(R"({"name": "price", "QM_TextUI": {},
		"LocalisedTextFormatter": {"locsKey": "Gold", "parameters": ["Yes"], "localiseParams": true}})");
	EXPECT_EQ(Find<Text>("price").GetText(), "Yes gold");
	texts.UpdateLanguageAsync(Language::Spanish);
	Step(5);
	EXPECT_EQ(Find<Text>("price").GetText(), "Sí de oro");
}

} // namespace
