/*
 * Drives the localisation manager, the text components that follow it and the rolling text, once
 * for each kind of asset store. The fixture writes a small set of tables, fonts and materials,
 * installs them and initialises the manager. A test then switches language, which loads over
 * several frames, and looks at the texts given by the manager or shown on a screen. The manager is
 * one shared instance, so tests depend on the fixture to initialise it anew.
 */
#include "common/assets/test_assets.h"
#include "common/localisation/localised_text.h"
#include "common/localisation/localization_manager.h"
#include "engine/system/preferences.h"
#include "engine/text/font.h"
#include "support/display/fixture.h"

namespace {

using enum Language;

// The entries differ on purpose: folders, single files, a Resources path, a font folder without
// files and languages without any table location. Korean is left out so that it counts as
// unsupported.
constexpr std::string_view kSettings = R"({"supportedLanguages": {
	"English": {"locsLocation": "t/en", "fontsLocation": "f/en"},
	"Spanish": {"locsLocation": "Game/Resources/t/es.xml", "fontsLocation": "f/none"},
	"Arabic": {"locsLocation": "t/ar", "fontsLocation": "f/ar"},
	"Thai": {"locsLocation": "t/th.csv", "fontsLocation": "f/th"},
	"German": {"locsLocation": "t/de"},
	"French": {"locsLocation": "t/fr.xml"},
	"ChineseSimplified": {},
	"Portuguese_Brazil": {}
}})";

class LocalisationTest : public DisplayTest, public testing::WithParamInterface<AssetStore> {
protected:
	LocalisationTest()
	{
		// Yes appears in both English files to show which one wins, and Brace holds a placeholder
		// that is never closed.
		assets.Write("t/en/a.csv", "Yes,Aye\nGold,{0} gold\nOnly,English only\nBrace,{0 gold\nPad,{0:000}\nOwns,{0} and {1}");
		assets.Write("t/en/b.csv", "Yes,Yes");
		assets.Write("t/es.xml", R"(<?xml version="1.0"?><R><T id="Yes">Sí</T><T id="Gold">{0} de oro</T></R>)");
		assets.Write("t/ar/a.csv", "Yes,نَعَمْ\nDraw,اسحب <b>الآن</b> 12 من {0}");
		assets.Write("t/th.csv", "Yes,ใช่");
		assets.Write("t/de/good.csv", "Yes,Ja");
		// The root element is not closed, so this file fails to parse while its neighbour good.csv
		// loads.
		assets.Write("t/de/torn.xml", R"(<?xml version="1.0"?><R><T id="Yes">Nein</T>)");
		assets.Write("t/fr.xml", "<?xml <");
		assets.Write("f/en/Title.asset", R"({"font": "Title"})");
		assets.Write("f/en/Edge.mat", R"({"outlineWidth": 3})");
		// Arabic swaps Title for Body and Body for Title, so swapping an already swapped font
		// would lead back to the start.
		assets.Write("f/ar/Title.asset", R"({"font": "Body"})");
		assets.Write("f/ar/Body.asset", R"({"font": "Title"})");
		assets.Write("f/ar/Edge.mat", R"({"outlineWidth": 1})");
		assets.Write("f/th/Title.asset", R"({"font": "Title"})");
		// The numbers hold back the Arabic table and the Title font. Tests that step 5 or 10
		// frames rely on them to stop before the table or before the font arrives, so change them
		// together.
		assets.Install(GetParam(), {{"t/ar", 8}, {"f/ar/Title.asset", 12}});
		Restart();
	}

	void Restart(bool debug = false) { texts.Initialise(debug, FromJsonText<LocalizationSettings>(kSettings)); }

	// Thirty frames outlast both delays. The task also succeeds for languages that are unsupported
	// or have no table. A failed ASSERT_TRUE leaves this helper but not the calling test.
	void Switch(Language language)
	{
		const Task<> task = texts.UpdateLanguageAsync(language);
		Step(30);
		ASSERT_TRUE(task.Succeeded());
	}

	TestAssets assets;
	LocalizationManager& texts = LocalizationManager::Instance();
};

INSTANTIATE_TEST_SUITE_P(
	Stores, LocalisationTest, testing::ValuesIn(EnumValues<AssetStore>()), testing::PrintToStringParamName());

TEST_P(LocalisationTest, TextsFallBackToEnglishAndThenToTheKey)
{
	Switch(Spanish);
	EXPECT_EQ(texts.GetText("Yes"), "Sí");
	EXPECT_EQ(texts.GetTextEnglish("Yes"), "Yes") << "the later file wins";
	EXPECT_EQ(texts.GetText("Only"), "English only");
	EXPECT_EQ(texts.GetText("Lost"), "Lost");
	// ContainsKey counts the English fallback, while TryGetTextActiveLanguage looks at Spanish
	// alone.
	EXPECT_TRUE(texts.ContainsKey("Only") && !texts.TryGetTextActiveLanguage("Only") && !texts.TryGetText("Lost"));
	EXPECT_EQ(texts.GetKeysWithPrefix("G"), std::vector<std::string>{"Gold"});
	// Spanish groups thousands with a no-break space.
	EXPECT_EQ(ILocProvider::Active().FormatWithNumber("Gold", 1234), "1\u00A0234 de oro");

	// In debug mode found texts stand in brackets, even those from English, and a missing key
	// stands between question marks.
	Restart(true);
	Switch(Spanish);
	EXPECT_EQ(texts.GetText("Yes") + texts.GetText("Only") + texts.GetText("Lost"), "[Sí][English only]?Lost?");
}

TEST_P(LocalisationTest, EnglishServesWhileTheFirstLanguageIsOnItsWay)
{
	texts.LoadAsync(Arabic);
	// Fewer frames than the Arabic table needs, so the answer has to come from English.
	Step(5);
	EXPECT_EQ(texts.GetText("Only"), "English only");
}

TEST_P(LocalisationTest, NumbersAndDatesFollowTheLanguage)
{
	Switch(English);
	// Whole numbers are grouped, and a float gets two decimals.
	EXPECT_EQ(texts.Format("Owns", 1234567, 2.5f), "1,234,567 and 2.50");
	EXPECT_EQ(texts.Format("Owns", kTestStart, "text"), "14 March and text");
	// The format after the colon has no effect: the result is 7, not 007.
	EXPECT_EQ(texts.Format("Pad", 7), "7");
	// A text with an unclosed placeholder comes back unchanged.
	EXPECT_EQ(texts.Format("Brace", 7), "{0 gold");
	EXPECT_EQ(texts.FormatPercent(0.255f), "26%");

	Switch(Spanish);
	EXPECT_EQ(texts.FormatDouble(1234.5), "1\u00A0234,50");
	EXPECT_EQ(texts.FormatDate(kTestStart), "14 de marzo");
	// Uses the English text and the English separators although Spanish is active.
	EXPECT_EQ(texts.FormatEnglish("Gold", {1234}), "1,234 gold");

	Switch(Arabic);
	EXPECT_EQ(texts.FormatInt(1234), "1,234");
}

TEST_P(LocalisationTest, StartsInTheRememberedLanguageElseTheDevicesElseEnglish)
{
	// Columns are the remembered language, LANGUAGE, LC_ALL and the result. A remembered name may
	// differ in case or be a number, and is passed over if unknown or unsupported. LANGUAGE is a
	// list from which the first supported entry wins, so "ko:th_TH:es" gives Thai, but it is
	// ignored while the locale is "C". Traditional Chinese is not in the settings, so zh_TW ends
	// at English.
	const std::tuple<const char*, const char*, const char*, Language> cases[] = {
		{"thai", "", "es_MX.UTF-8", Thai},
		{"34", "", "C", Spanish},
		{"Korean", "", "es_MX.UTF-8", Spanish},
		{"Gibberish", "", "zh_CN", ChineseSimplified},
		{"", "", "zh_TW", English},
		{"", "", "pt_PT.UTF-8", Portuguese_Brazil},
		{"", "", "C", English},
		{"", "ko:th_TH:es", "zh_CN", Thai},
		{"", "ko", "zh_CN", ChineseSimplified},
		{"", "th", "C", English},
	};
	for (const auto& [remembered, wishes, locale, expected] : cases) {
		Preferences::SetString("Language", remembered);
		setenv("LANGUAGE", wishes, true);
		setenv("LC_ALL", locale, true);
		EXPECT_EQ(texts.CachedLanguageOrDefault(), expected) << remembered << ' ' << wishes << ' ' << locale;
	}
	// Environment variables belong to the whole process, so they are removed again for the tests
	// that follow.
	unsetenv("LANGUAGE");
	setenv("LC_ALL", "nb_NO.UTF-8", true);
	EXPECT_EQ(LanguageEnumUtils::SystemLanguages().front(), Norwegian);
	unsetenv("LC_ALL");

	// The loop left the remembered language empty, so Thai can come back only if the switch itself
	// stored it.
	Switch(Thai);
	Preferences::Reload();
	Restart();
	texts.LoadAsync();
	Step(30);
	EXPECT_EQ(texts.GetText("Yes"), "ใช่");
}

TEST_P(LocalisationTest, BrokenTablesAreReportedAndTheRestIsUsed)
{
	const LogCapture log;
	Switch(German);
	// Ja comes from good.csv; nothing of the torn file is used, not even the entry before the
	// break.
	EXPECT_EQ(texts.GetText("Yes"), "Ja");
	Switch(Korean);
	// An unsupported language leaves the active one in place.
	EXPECT_EQ(texts.ActiveLanguage(), German);
	Switch(French);
	Switch(ChineseSimplified);
	EXPECT_EQ(texts.GetText("Yes"), "Yes");
	// French is reported twice in different words, once for the file and once for the table; each
	// line must appear exactly once.
	for (const char* line : {"Failed to parse localization file torn for language German: ", "Korean is not a supported language",
			 "Failed to parse localization file for language French: ", "Failed to load table for language: French",
			 "Failed to load table for language: ChineseSimplified"})
		EXPECT_EQ(log.Count(line), 1) << line;
}

TEST_P(LocalisationTest, AReplacerRewritesDynamicEntriesAtEveryLookUpAndOthersOnce)
{
	struct Marker : ITextReplacer {
		// The mark is empty until this call, so "Sí!" below shows that the replacer hears of the
		// table before its texts are rewritten.
		void LoadedTableForLanguage(Language, const TextTable&) override { mark = "!"; }
		bool IsDynamicEntry(Language, std::string_view key) const override { return key == "Gold"; }
		std::optional<std::string> TryGetReplacedText(Language, std::string_view, std::string_view text) const override
		{
			return std::string(text) + mark;
		}

		std::string mark;
	};
	const auto replacer = std::make_shared<Marker>();
	texts.InstallTextReplacer(replacer);
	Switch(Spanish);
	replacer->mark = "?";
	// Yes was rewritten when the table loaded and keeps the old mark, while Gold is dynamic and
	// shows the new one.
	EXPECT_EQ(texts.GetText("Yes") + texts.GetText("Gold"), "Sí!{0} de oro?");
}

// Each text stands for one case: a font with a material, opting out of alignment, right alignment
// by design, an inactive object and a label inside a template.
constexpr std::string_view kScreen = R"(
	{"name": "title", "QM_TextUI": {"localizeKey": "Yes", "font": "Title", "fontMaterial": "Edge"}},
	{"name": "fixed", "QM_TextUI": {"localizeKey": "Yes", "noRTLAutoAlign": true}},
	{"name": "right", "QM_TextUI": {"localizeKey": "Yes", "alignment": "Right"}},
	{"name": "hidden", "active": false, "QM_TextUI": {"localizeKey": "Yes"}},
	{"name": "button", "template": "widgets/button", "with": {"label": {"Text": {"kind": "QM_TextUI", "localizeKey": "Yes"}}}})";

TEST_P(LocalisationTest, AnOpenScreenFollowsTheLanguage)
{
	Switch(English);
	const Scene& scene = LoadInterface(kScreen);
	Step(10);
	const auto &title = Find<Text>("title"), &fixed = Find<Text>("fixed");
	EXPECT_EQ(title.GetText(), "Yes");
	EXPECT_EQ(title.outlineWidth, 3);

	Switch(Arabic);
	EXPECT_EQ(title.GetText(), "معن") << "reversed, and without vowel marks";
	EXPECT_EQ(std::tie(title.alignment, title.font, title.outlineWidth), std::tuple(TextAlignment::Right, "Body", 1));
	EXPECT_EQ(std::tie(fixed.alignment, fixed.font), std::tuple(TextAlignment::Left, "")) << "the default font is never swapped";
	// Copied while Arabic is active, so the copy must also carry the original alignment and font
	// to return to.
	const Text& copy = Instantiate(title, title.Object().Parent());

	Switch(English);
	for (const Text* text : {&title, &copy})
		EXPECT_EQ(std::tie(text->alignment, text->font, text->rightToLeft), std::tuple(TextAlignment::Left, "Title", false));
	// This text was designed to be on the right, so leaving Arabic must not move it to the left.
	EXPECT_EQ(Find<Text>("right").alignment, TextAlignment::Right);

	{
		const LogCapture log;
		Switch(Thai);
		// There is no Thai Edge material; the title and its copy each report it.
		EXPECT_EQ(log.Count("f/th/Edge.mat not loaded"), 2);
	}
	EXPECT_EQ(title.fontFeatures, (std::vector<std::string>{"liga", "mark", "mkmk"}));
	EXPECT_EQ(Font::Language(), "th");

	Switch(Spanish);
	// Font features set for Thai must be gone in the next language.
	EXPECT_TRUE(title.fontFeatures.empty());
	// The Spanish font folder is empty, so the designed font stays.
	EXPECT_EQ(title.font, "Title");
	// An inactive object is brought up to date as well.
	EXPECT_EQ(scene.FindObject("hidden")->GetComponent<Text>()->GetText(), "Sí");
	EXPECT_EQ(Find<Text>("button/label").GetText(), "Sí");
}

TEST_P(LocalisationTest, OfOverlappingSwitchesTheLastCounts)
{
	LoadInterface(kScreen);

	// Arabic is overtaken while its table is on the way, and then while its font is.
	for (const int frames : {1, 10}) {
		texts.UpdateLanguageAsync(Arabic);
		Step(frames);
		Switch(English);
		const Text& title = Find<Text>("title");
		EXPECT_EQ(std::tie(title.GetText(), title.font, title.outlineWidth), std::tuple("Yes", "Title", 3)) << frames;
		EXPECT_EQ(Font::Language(), "en");
	}

	int changes = 0;
	texts.OnLanguageChanged.Add([&] { ++changes; });
	Switch(English);
	// Switching to the language already in use announces nothing.
	EXPECT_EQ(changes, 0);

	const Task<> abandoned = texts.UpdateLanguageAsync(Arabic);
	Step(10);
	// The screen goes away while the Arabic font is still loading; the switch must finish all the
	// same and be announced once.
	Scenes::Unload(Scenes::Active());
	Step(30);
	EXPECT_TRUE(abandoned.Succeeded());
	EXPECT_EQ(changes, 1);
}

TEST_P(LocalisationTest, ArabicRunsFromTheRightButItsNumbersAndLatinWordsDoNot)
{
	Switch(Arabic);
	LoadInterface(R"({"name": "line", "size": [900, 90], "QM_TextUI": {"fontSize": 60}})");
	Text& line = Find<Text>("line");
	const std::string sentence = texts.Format("Draw", "Zuv");
	line.SetText(sentence);
	SaveScreenshot("arabic");

	// Just beyond half the width of the line, so the first piece has a bound too.
	float lastX = 451;
	// Listed from right to left as they should appear. Within 12 and Zuv the order is reversed,
	// because digits and Latin letters run from the left.
	for (const char* piece : {"اسحب", "الآن", "2", "1", "من", "v", "Z"}) {
		// Offsets count bytes of UTF-8, as find and strlen do, not characters.
		const int offset = int(sentence.find(piece));
		const float x = line.SelectionRects(offset, offset + int(std::strlen(piece))).at(0).x;
		EXPECT_LT(x, lastX) << piece;
		lastX = x;
	}

	line.SetText("OK نعم");
	// The first letter is Latin, so the line stays on the left and is not reversed, even in
	// Arabic.
	EXPECT_EQ(std::tie(line.GetText(), line.alignment), std::tuple("OK نعم", TextAlignment::Left));
}

TEST_P(LocalisationTest, ARollerShowsOneCharacterAFrameAndNeverATag)
{
	LoadInterface(R"({"name": "line", "size": [400, 60], "TextRoller": {"text": "old"}})");
	auto& roller = Find<TextRoller>("line");
	roller.SetRollingText("<color=#f00><b>añ</b></color>b<");
	// The old text stays until the next frame.
	EXPECT_EQ(roller.GetText(), "old");
	// Tags add nothing to the count, and -1 means that the whole text is visible.
	for (const int visible : {1, 2, 3, -1}) {
		EXPECT_TRUE(roller.textStarted);
		Step();
		EXPECT_EQ(roller.visibleCharacters, visible);
	}
	EXPECT_FALSE(roller.textStarted);

	roller.SetRollingText("a long line");
	// One long step worth three usual frames reveals three characters.
	application.Step(FrameLoop::kUsualFrame * 3);
	EXPECT_EQ(roller.visibleCharacters, 3) << "no slower on a slow machine";
	// The rest of the text appears with the next frame.
	roller.InterruptRollingText();
	Step();
	EXPECT_EQ(std::tie(roller.GetText(), roller.visibleCharacters), std::tuple("a long line", -1));
}

} // namespace
