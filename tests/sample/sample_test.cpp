// One scene that uses nearly all of the engine at once, in eight scripts.

#include "audio/audio.h"
#include "common/assets/test_assets.h"
#include "common/localisation/localised_text.h"
#include "common/localisation/localization_manager.h"
#include "data/game_data.h"
#include "engine/animation/animator.h"
#include "engine/system/preferences.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/toggle.h"
#include "support/display/fixture.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace {

// The game's content with the sample's own laid over it. The engine asks for the folder once, so it is there from the start.
class SampleContent : public testing::Environment {
	void SetUp() override
	{
		using enum std::filesystem::copy_options;
		std::filesystem::copy(TestPath("../content"), folder.path, recursive);
		// The sample goes second and needs overwrite_existing: without it the copy would throw at
		// the first file that both folders have.
		std::filesystem::copy(TestPath("sample/content"), folder.path, recursive | overwrite_existing);
		setenv("ZUV_CONTENT", folder.path.c_str(), true);
	}

	TemporaryFolder folder;
};

// Registering during static initialisation puts SetUp ahead of the first test. GoogleTest takes
// ownership of the pointer and deletes it, so nothing here may.
const testing::Environment* const content = testing::AddGlobalTestEnvironment(new SampleContent);

class SampleTest : public DisplayTest {
protected:
	SampleTest()
	{
		GameData::Shipped().Install();
		texts.Initialise();
		texts.LoadAsync(Language::English);
	}

	LocalizationManager& texts = LocalizationManager::Instance();
};

TEST_F(SampleTest, SoundsAndKeepsItsVolumes)
{
	Audio::Init(GameData::Shipped().All().allAudio);
	Scene& scene = LoadScene("Sample");
	const AudioSource& music = Find<AudioSource>("Music Slot");
	ASSERT_TRUE(music.IsPlaying());
	EXPECT_EQ(music.clip->name, "sounds/lamplighters_waltz.ogg");

	// The middle click, on matchTune, also swaps the menu music for the match playlist, which the
	// check after the loop relies on.
	for (const auto& [object, sound] : {std::pair("hints", "select"), {"matchTune", "click"}, {"fox", "card_play"}}) {
		Hover(object);
		Wait(1100ms);
		Click(object);
		const AudioSource& slot = Find<AudioSource>("Sound Slot 1");
		EXPECT_TRUE(slot.IsPlaying() && slot.clip->name.starts_with(std::string("sounds/") + sound)) << object;
	}
	EXPECT_EQ(music.clip->name, "sounds/casting_off.ogg");
	// Long enough for the playlist to move on to another tune by itself.
	Wait(127s);
	EXPECT_EQ(music.clip->name, "sounds/above_the_clouds.ogg");

	// The drag ends far outside the slider, on the fox. The source then plays at 0.3 * 1.75 =
	// 0.525, while the preference checked below holds 1.
	player.Drag(PositionOf("music/slider"), PositionOf("fox"));
	EXPECT_FLOAT_EQ(music.volume, 0.3f * 1.75f);
	// Unload before reading the preference, because SampleSounds saves the volumes only in
	// OnDestroy.
	Scenes::Unload(scene);
	EXPECT_EQ(Preferences::GetFloat("Music Volume"), 1);
}

TEST_F(SampleTest, FitsEveryScreenAndAnswersThePointer)
{
	LoadScene("Sample");
	// The four widths differ, so no screenshot below overwrites another.
	for (const PixelSize size : {PixelSize{1280, 720}, {1024, 768}, {844, 390}, {1720, 720}}) {
		Resize(size.width, size.height);
		for (const char* name : {"widgets", "scripts", "masthead", "tags"}) {
			for (const Vector3 corner : Find(name).WorldCorners())
				EXPECT_TRUE(Screen::SafeArea().Contains(corner.XY())) << name << " at width " << size.width;
		}

		Hover("fox");
		Wait(500ms);
		EXPECT_LT(Find("fox/body").localPosition.z, -50);
		SaveScreenshot("sample_" + std::to_string(size.width));
		Click("hints");
		Wait(500ms);
		// Clicking the toggle took the pointer off the fox, so its body must have settled back to
		// exactly 0.
		EXPECT_EQ(Find("fox/body").localPosition.z, 0);
		EXPECT_FALSE(Find<Toggle>("hints").IsOn());
		// Switches the toggle on again, since the next size expects its first click to turn it
		// off.
		Click("hints");
	}
}

TEST_F(SampleTest, ControlsDoWhatTheySay)
{
	LoadScene("Sample");
	// Taken while the hint is still showing; the end of the test checks that this same object was
	// switched off.
	const Ref<SceneObject> hint = Find("hint");
	// playerName comes last so that the typing below goes into it.
	for (const char* control : {"dusk", "brisk", "hints", "playerName"})
		Click(control);
	// The name opens like a markup tag. The score line must show it as plain text with the opening
	// bracket gone, "b>Ivo".
	player.Type("<b>Ivo");
	Click("guideChooser");
	Wait(500ms);
	player.Click(ScriptedPlayer::PositionOf(Find("guideChooser/list").FindAllBelow<OptionView>().at(2)->Object()));
	Wait(1s);

	EXPECT_EQ(Find<CanvasGroup>("duskLight").alpha, 1);
	EXPECT_GT(Find<Animator>("circle").speed, 1);
	EXPECT_FALSE(hint->IsActive());
	EXPECT_THAT(Find<Text>("score").GetText(), testing::HasSubstr(", b>Ivo!"));
	EXPECT_EQ(Find<Image>("portrait").sprite.GetPicture(), Find<Image>("fox/art").sprite.GetPicture());
}

TEST_F(SampleTest, SwitchesItsLanguageWhileItIsOpen)
{
	const TestAssets assets;
	assets.Install(AssetStore::Delayed);
	const Scene& scene = LoadScene("Sample");
	Wait(2s);
	// A text without a key takes no part; one with a key must find it in the tables, or the player
	// would see a missing entry.
	for (const QM_TextUI* text : scene.FindAll<QM_TextUI>())
		EXPECT_TRUE(text->localizeKey.empty() || texts.ContainsKey(text->localizeKey)) << text->localizeKey;

	Click("languages");
	Wait(500ms);
	// The third option is the one that gives the Russian texts expected below.
	player.Click(ScriptedPlayer::PositionOf(Find("languages/list").FindAllBelow<OptionView>().at(2)->Object()));
	Step(20);
	EXPECT_EQ(Find<Text>("matchTune/label").GetText(), "Тема матча");
	EXPECT_EQ(Find<Text>("guideChooser/caption/label").GetText(), "Мотылёк-фонарь");
	// Russian groups thousands with a no-break space, so 12500 ends the line as "12 500".
	EXPECT_TRUE(Find<Text>("score").GetText().ends_with("12\u00A0500."));
	EXPECT_TRUE(Find<TextRoller>("greeting").textStarted);
	// An alpha between 0.2 and 0.8 means the portrait is caught halfway through a fade, so the 20
	// frames above cannot be raised freely.
	EXPECT_NEAR(Find<Image>("portrait").color.a, 0.5, 0.3);
}

// Tables, fonts, the portrait and the music each arrive in another frame. It is the sanitisers that see most faults here.
TEST_F(SampleTest, MayCloseAtAnyMomentOfItsLoads)
{
	const TestAssets assets;
	assets.Install(AssetStore::Delayed);
	Audio::Init(GameData::Shipped().All().allAudio);
	// Each round closes the scene one frame later, from 0 to 9, to hit the loads at different
	// stages. Odd rounds ask for Thai and even ones for Arabic, so each round really changes the
	// language.
	for (int frames = 0; frames < 10; ++frames) {
		Scene& scene = LoadScene("Sample");
		const Task<> change = texts.UpdateLanguageAsync(frames % 2 ? Language::Thai : Language::Arabic);
		Step(frames);
		Scenes::Unload(scene);
		Audio::FadeMusic();
		// Gives loads still under way time to arrive after their scene has gone. The language
		// change must succeed even so, as it does not belong to the scene.
		Step(15);
		EXPECT_TRUE(change.Succeeded()) << frames;
	}
}

} // namespace
