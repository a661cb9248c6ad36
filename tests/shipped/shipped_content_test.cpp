/*
 * Runs over the real content of the game and looks for gaps that would go unnoticed in play, such
 * as unknown sounds, invisible pictures, silent heroes and mismatched translations. The fixture
 * installs the shipped data and the English texts, and each test then goes through a whole folder,
 * list or store. Where such a search could come up empty, a test also demands that something was
 * found, since an empty search would pass without checking anything.
 */
#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/language_fonts.h"
#include "common/localisation/localization_manager.h"
#include "common/records/text_table.h"
#include "common/text/regex.h"
#include "data/game_data.h"
#include "engine/core/paths.h"
#include "engine/graphics/picture.h"
#include "engine/text/font.h"
#include "menus/rewards/reward_stage.h"
#include "support/display/fixture.h"
#include "support/display/hum.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <set>

namespace {

class ShippedContentTest : public DisplayTest {
protected:
	ShippedContentTest()
	{
		GameData::Shipped().Install();
		texts.Initialise();
		texts.LoadAsync(Language::English);
	}

	LocalizationManager& texts = LocalizationManager::Instance();
};

// Such as {0}, {DamageAmount} and [StormCountdown], and the tags.
std::set<std::string> PlaceholdersOf(const std::string& text)
{
	// The closing brace is not part of the match, so {0} and {0:N1} both give "{0" and a
	// translation may format a number differently. Square brackets and tags are compared in full.
	static const Regex placeholder(R"(\{\w+|\[\w+\]|<[^>]+>)");
	// A set, because a translation may change the order of placeholders or repeat one.
	std::set<std::string> found;
	for (const RegexMatch& match : placeholder.Matches(text))
		found.insert(match.Value());
	return found;
}

TEST_F(ShippedContentTest, EverySceneAndTemplateLoads)
{
	ASSERT_FALSE(Scenes::Available().empty() || Templates::Available().empty());
	for (const std::string& name : Scenes::Available())
		EXPECT_NO_THROW(Scenes::Check(name));
	for (const std::string& name : Templates::Available())
		EXPECT_NO_THROW(Templates::Prototype(name));
}

// To play one that is unknown does nothing, and says nothing.
TEST_F(ShippedContentTest, EverySoundThatIsPlayedByItsNameExists)
{
	const AudioDataList& sounds = AllData::Get().allAudio;
	const std::tuple<std::string, std::string, Regex> places[] = {
		{TestPath("../src"), ".cpp", Regex(R"re((?<=\bPlay(?:Music)?\([^;]{0,99})"(\w+)")re")},
		{ContentPath(), ".json", Regex(R"re((?<="PlaySound", "text": |"sound": )"(\w+)")re")},
	};
	for (const auto& [folder, extension, played] : places) {
		int count = 0;
		for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
			if (file.path().extension() != extension)
				continue;
			for (const RegexMatch& match : played.Matches(ReadWholeFile(file.path()))) {
				// Group 1 is the name without its quotes.
				const std::string& name = match.groups[1];
				EXPECT_TRUE(sounds.GetSoundAudioDataFromName(name) || sounds.GetMusicAudioDataFromName(name))
					<< file.path() << " plays an unknown sound: " << name;
				++count;
			}
		}
		EXPECT_GT(count, 0) << folder;
	}
}

TEST_F(ShippedContentTest, EveryPictureShowsSomething)
{
	for (const auto& file : std::filesystem::recursive_directory_iterator(ContentPath("pictures"))) {
		const std::string path = std::filesystem::relative(file, ContentPath());
		if (!path.ends_with(".svg") && !path.ends_with(".png") && !path.ends_with(".jpg"))
			continue;
		const auto picture = Picture::Load(path);
		// Dividing 64 by the width brings pictures of different sizes to about 64 pixels across,
		// which keeps the check quick. One pixel that is not fully transparent is enough.
		EXPECT_TRUE(std::ranges::any_of(picture->Rasterise(64 / picture->Size().x).pixels, &Pixel::a)) << path;
	}
}

TEST_F(ShippedContentTest, EveryClipOfEverySoundCanBeHeard)
{
	const MixerEar ear;
	const auto entries = GameData::Shipped().store.All<AudioData>();
	ASSERT_FALSE(entries.empty());
	for (const AudioData* entry : entries) {
		EXPECT_FALSE(entry->audioClips.empty()) << entry->name;
		for (const AudioClipReference& clip : entry->audioClips) {
			// The voice has to be kept in a variable: as a mere temporary it would be gone before
			// the ear listens.
			const auto voice = Voice::Start(ResourceLoader::LoadAsync(clip).Result(), true, {});
			EXPECT_TRUE(ear.HearsSomething()) << clip.AssetGUID;
		}
	}
}

// A hero without a line stays silent, and nothing else tells.
TEST_F(ShippedContentTest, EveryHeroHasAWordForEveryOccasion)
{
	const AllData& all = AllData::Get();
	// These lines belong to the rewards panel and not to the hero's own record, so a new hero
	// needs an entry in both places.
	const auto& asTheyJoin =
		Templates::Prototype("rewards/panel").FindDescendant("heroStage")->GetComponent<RewardStage>()->voiceLines;
	for (const HeroId id : HeroIdExtensions::PlayerFacingHeroes) {
		SCOPED_TRACE(ToString(id));
		ASSERT_TRUE(all.allHeroesData.GetHero(id)) << "The hero has no record";
		const AudioHeroData& voice = *all.allHeroesData.GetHero(id)->heroArtData->heroAudioData;
		EXPECT_TRUE(voice.heroVoiceDamagedData);
		for (const VoiceLines* lines : {&voice.heroVoiceGreetData, &voice.heroVoiceMirrorGreetData, &voice.heroVoiceVictoryData,
				 &voice.heroVoiceDefeatedData, &voice.heroVoiceSelectData})
			EXPECT_FALSE(lines->empty());
		// Each greeting between two of the same hero needs its answer, so the two lists must be
		// equally long.
		EXPECT_EQ(voice.heroVoiceMirrorGreetData.size(), voice.heroVoiceMirrorResponseData.size());
		// Exactly one line for each hero in every emote: 0 means that it was forgotten, 2 that it
		// was entered twice.
		for (const EmoteCosmeticObject* emote : GameData::Shipped().store.All<EmoteCosmeticObject>())
			EXPECT_EQ(std::ranges::count(emote->voiceLines, id, &HeroVoiceLine::hero), 1) << emote->name;
		// The hero of the starter deck is excused from having a line for joining.
		if (id != all.startingData.harrowStarterDeck.heroId)
			EXPECT_TRUE(asTheyJoin.Find(id)) << "name a line in the voiceLines of templates/rewards/panel.json";
	}
}

// The game would take one of the two keys without a word, and players could not tell the two cards apart.
TEST_F(ShippedContentTest, NoLanguageHasAKeyOrACardsNameTwice)
{
	for (const Language language : texts.SupportedLanguages()) {
		// Both maps start afresh for each language but span all its files, so a key that is
		// repeated in another file is found too.
		std::map<std::string, std::filesystem::path> fileOfKey;
		std::map<std::string, std::string> cardOfName;
		const std::string folder = ContentPath(texts.TryGetLanguageResource(language)->locsLocation);
		for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
			std::ifstream stream(file.path());
			for (std::string line; std::getline(stream, line);) {
				// Reading line by line keeps a key that occurs twice in one file as two separate
				// entries.
				for (const auto& [key, text] : LocalizationUtils::ReadAsCSV(line)) {
					// A repeated key leaves the first entry in place, and so the message can name
					// both files.
					const auto [first, isNew] = fileOfKey.emplace(key, file.path());
					EXPECT_TRUE(isNew) << key << " is in " << first->second << " and again in " << file.path();
					if (file.path().filename() == "cards.csv" && key.ends_with(".Name")) {
						const auto [namesake, isUnique] = cardOfName.emplace(text, key);
						EXPECT_TRUE(isUnique) << key << " and " << namesake->second << " are both " << text;
					}
				}
			}
		}
		EXPECT_FALSE(fileOfKey.empty()) << folder;
	}
}

TEST_F(ShippedContentTest, EveryTranslationMatchesItsEnglishTextAndEveryLanguageHasItsTitleFont)
{
	for (const Language language : texts.SupportedLanguages()) {
		SCOPED_TRACE(ToString(language));
		// The switch has to be finished before the keys are read, or they would be checked against
		// the previous language.
		Finish(texts.UpdateLanguageAsync(language));
		EXPECT_TRUE(texts.ContainsKey("Language." + ToString(language)));
		// An empty prefix fits every key.
		for (const std::string& key : texts.GetKeysWithPrefix("")) {
			EXPECT_TRUE(texts.ContainsKeyEnglish(key)) << key;
			EXPECT_EQ(PlaceholdersOf(texts.GetText(key)), PlaceholdersOf(texts.GetTextEnglish(key))) << key;
		}
		const auto title = texts.Fonts()->LoadFont("Title").Result();
		// The title font must be named for the language and also exist under that name.
		EXPECT_TRUE(title && Font::Find(title->font));
	}
}

} // namespace
