/*
 * Checks that save data survives being read from JSON and written back. Read takes a text the way
 * a save file is loaded and ToJsonText gives the text to store, so most tests compare the two or
 * look at the fields in between. They cover missing, null and flawed values, the step from version
 * 25 to 26, and saves written by a newer game. The fixture installs the shipped game data before
 * anything is read.
 */
#include "user/save/player_save_data.h"

#include "data/card_id.h"
#include "data/game_data.h"
#include "engine/core/json.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "support/support.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// As a save file is read.
PlayerSaveData Read(std::string_view json)
{
	return Vessa::JsonValue::Parse(json).As<PlayerSaveData>();
}

class SaveData : public testing::Test {
protected:
	SaveData() { GameData::Shipped().Install(); }
};

TEST_F(SaveData, AnEmptyObjectIsANewSave)
{
	const PlayerSaveData save = Read("{}");
	EXPECT_EQ(save.version, 26);
	EXPECT_EQ(save.selectedAvatarId, CosmeticId::AvatarBaseScout);
	// The nexus object exists even if the save has none, just without a creator id.
	EXPECT_TRUE(save.nexus && !save.nexus->CreatorId());
	EXPECT_FALSE(save.IsFromNewerGame());

	const Json written = Json::parse(ToJsonText(save));
	// Members at their default are written as well, which the next test relies on to get their
	// names.
	EXPECT_GE(written.size(), 56);
	EXPECT_EQ(written["savedDecks"], Json::array());
	EXPECT_EQ(written["selectedDeckId"], "00000000-0000-0000-0000-000000000000");
	EXPECT_EQ(written["tutorialStage"], "NOT_STARTED");
	EXPECT_EQ(written["featsCache"]["isValidCache"], true);
	EXPECT_EQ(written["lancersBattlegroundSaveData"]["adventureSeed"], -1);
	// Only the emote names are read from a save; selectedEmotes is worked out from
	// rawSelectedEmotes and has no place in the file.
	EXPECT_FALSE(written.contains("selectedEmotes"));
}

TEST_F(SaveData, ANullAnywhereReadsAsTheDefault)
{
	// The text of an empty save is the yardstick. Each member in turn, and each member of the
	// objects inside, is set to null and must read back to the same text. As the names come from
	// the written save, a new member is covered without a change here.
	const std::string fresh = ToJsonText(Read("{}"));
	const Json members = Json::parse(fresh);
	for (const auto& [name, value] : members.items()) {
		EXPECT_EQ(ToJsonText(Read(Json({{name, nullptr}}).dump())), fresh) << name;
		if (!value.is_object())
			continue;
		for (const auto& [inner, unused] : value.items())
			EXPECT_EQ(ToJsonText(Read(Json({{name, {{inner, nullptr}}}}).dump())), fresh) << name << '.' << inner;
	}
	// In this list a null is dropped, and so is the second "a".
	EXPECT_THAT(Read(R"({"claimedInboxItems": ["a", null, "a"]})").claimedInboxItems, ElementsAre("a"));
}

TEST_F(SaveData, EverythingStoredSurvivesReadingAndWriting)
{
	// The values are chosen to show any tidying up: spaces around the creator id, effects out of
	// order and an unusual step name must all come back as they were.
	const Json stored = Json::parse(R"({
		"savedByGameVersion": "0.1.2.3", "miscId": "first", "timeStamp": "2026-01-02T03:04:05Z", "fastForwardSlider": 0.5,
		"tutorialGroup": "LOCKED_TUTORIAL", "savedDeckWins": {"00112233-4455-6677-8899-aabbccddeeff": 4},
		"savedDecks": [{"deckUniqueId": "00112233-4455-6677-8899-aabbccddeeff", "deckName": "Mine", "rawCards": {"Lookout": 2},
			"rawHeroId": "Harrow", "rawCardBackId": "CardBackDefault", "rawHeroPlatformId": "HeroBaseDefault",
			"rawHeroPetId": "NoCosmetic"}],
		"seenCards": {"rawSeenCards": {"Lookout": 1}}, "seenGameModes": {"SeenGameModes": ["BossBattle"]},
		"seenStoreCosmetics": {"seenCosmetics": ["CardBackDefault"]}, "nexus": {"creatorId": " me ", "isValid": true},
		"lastPlayedGames": {"orderedLastGamesPlayed": [{"Item1": "Adventure", "Item2": "Campaign2"}], "joinMatch": true},
		"rankedCache": {"seasonId": "s1", "lastSeenTier": 2, "lastSeenTierPoints": 30, "hasSeenEndedEvents": ["s0"]},
		"lunetSaveData": {"completedSteps": ["Gone"], "claimedRewards": [], "cardPickedSteps": ["Act2"], "seenEffects": [4],
			"activeEffects": [7, 3], "chosenPath": 2, "runsCompleted": 1, "mirrorModeEnabled": true, "totalCompletedSteps": []},
		"featsCache": {"isValidCache": false, "cachedClaimedFeats": ["feat"]}, "version": 26})");
	const Json written = Json::parse(ToJsonText(Read(stored.dump())));
	// Compared member by member, because the written save also holds the defaults of members that
	// are not in the stored text.
	for (const auto& [name, value] : stored.items())
		EXPECT_EQ(written[name], value) << name;

	// An enum may be stored as a number too, although it is written by name, and the text key "12"
	// becomes the number 12.
	const PlayerSaveData numbers = Read(R"({"tutorialStage": 2, "lancersBattlegroundSaveData": {"deckProgress": {"12": 5}}})");
	EXPECT_EQ(numbers.tutorialStage, PlayerSaveData::TutorialStage::FINISHED_TUTORIAL);
	EXPECT_EQ(numbers.lancersBattlegroundSaveData.deckProgress, (OrderedMap<int, int>{{12, 5}}));
}

TEST_F(SaveData, Version25GainsItsTotalOfSteps)
{
	const auto totalIn = [](int version) {
		const char* lunet = R"({"completedSteps": ["a"], "claimedRewards": ["b"], "totalCompletedSteps": ["c"]})";
		// Doubled braces are how fmt writes a single one; the two plain pairs take the lunet
		// object and the version.
		return Read(fmt::format(R"({{"lunetSaveData": {}, "version": {}}})", lunet, version)).lunetSaveData.totalCompletedSteps;
	};
	// A save of version 25 gets its total from the completed steps and claimed rewards, "a" and
	// "b", and the stored "c" is ignored. From version 26 on the stored total counts.
	EXPECT_THAT(totalIn(25), testing::UnorderedElementsAre("a", "b"));
	EXPECT_THAT(totalIn(26), ElementsAre("c"));
}

TEST_F(SaveData, FlawsAreRepairedOrDropped)
{
	const LogCapture log;
	// In deck A "Nonsense" is dropped, five copies of Lookout become 3, and Puffling with -1 goes.
	// The null deck and deck B with its unknown hero are left out, while deck C stays although its
	// cards are null.
	const PlayerSaveData save = Read(R"({
		"savedDecks": [
			{"deckName": "A", "rawHeroId": "Harrow", "rawHeroPetId": "9999", "rawHeroPlatformId": "9999",
				"rawCards": {"Nonsense": 2, "Lookout": 5, "Puffling": -1}},
			null, {"deckName": "B", "rawHeroId": "Nobody"}, {"deckName": "C", "rawHeroId": "Lunet", "rawCards": null}],
		"seenCards": {"rawSeenCards": {"lookout": 1, "Lookout": 9}},
		"rawSelectedEmotes": ["EmoteGoodLuck", "Shrug"], "selectedAvatarId": "CardBackDefault"})");

	ASSERT_EQ(save.savedDecks.size(), 2);
	const SavedDeck& deck = save.savedDecks[0];
	EXPECT_EQ(deck.Cards, (OrderedMap<CardId, int>{{CardId::Lookout, 3}}));
	EXPECT_FALSE(deck.HasValidCardBack());
	// An unknown pet falls back to none and an unknown platform to the default one, instead of
	// costing the player the deck.
	EXPECT_EQ(deck.heroPetId, CosmeticId::NoCosmetic);
	EXPECT_EQ(deck.heroPlatformId, CosmeticId::HeroBaseDefault);
	EXPECT_EQ(save.savedDecks[1].deckName, "C");
	// Seen cards are cut to 3 copies as well, here from 9. "lookout" is no card, as names are
	// matched by case.
	EXPECT_EQ(save.seenCards.SeenCards, deck.Cards);
	EXPECT_THAT(save.selectedEmotes, ElementsAre(CosmeticId::EmoteGoodLuck));
	// The raw list keeps the name that could not be read, so it is not lost from the save.
	EXPECT_THAT(save.rawSelectedEmotes, ElementsAre("EmoteGoodLuck", "Shrug"));
	// A card back is a real cosmetic but no avatar, so the default avatar is used.
	EXPECT_EQ(save.selectedAvatarId, CosmeticId::AvatarBaseScout);
	// Errors are expected for unknown names alone; the cut counts, the null deck and the replaced
	// cosmetics log none.
	EXPECT_THAT(log.Messages(LogSeverity::Error),
		ElementsAre("Invalid Card (Nonsense) found in Deck (A)", "Invalid Hero (Nobody) found in Deck (B)",
			"Invalid Card (lookout) found in seen cards!", "Invalid Emote: Shrug"));
}

TEST_F(SaveData, ADeckOfTooManyCardsIsRefusedOnTheWire)
{
	DeckSaveData deck;
	// 256 different cards, one more than a single byte can count.
	for (int16_t card = 1; card <= 256; ++card)
		deck.Cards[CardId(card)] = 1;
	BinaryWriter writer;
	EXPECT_ANY_THROW(WriteValue(writer, deck));
}

TEST_F(SaveData, KnowsWhenItIsFromANewerGame)
{
	// Taken from the running game, so the checks hold for whatever version is built.
	const int major = QMApplication::Version().parts[0];
	const auto isNewer = [](const std::string& game, int version = 26) {
		return Read(fmt::format(R"({{"savedByGameVersion": "{}", "version": {}}})", game, version)).IsFromNewerGame();
	};
	// A higher minor version is not newer, a higher major one is. A save version of 27 is above
	// the 26 used now and counts as newer even from the same major version.
	EXPECT_FALSE(isNewer(fmt::format("{}.999.1", major)));
	EXPECT_TRUE(isNewer(fmt::format("{}.0", major + 1)));
	EXPECT_TRUE(isNewer(fmt::format("{}.0", major), 27));

	const auto sku = std::make_shared<Sku>();
	sku->settings.saveFile.latestCompatible = DottedVersion::Parse("26.3");
	SkuSettings::SetInstance(sku);
	// Up to and including latestCompatible a save is accepted, even with save version 27. The
	// extra part makes 26.3.1 higher than 26.3, so that one is refused.
	EXPECT_FALSE(isNewer("26.3", 27));
	EXPECT_TRUE(isNewer("26.3.1"));

	// This limit may lie below the running version, but the game must still accept what it saved
	// itself.
	sku->settings.saveFile.latestCompatible = DottedVersion{{major, 0}};
	EXPECT_FALSE(isNewer(QMApplication::VersionText())) << "its own";
}

TEST(Tutorial, OnlyALockedOneMustBeFinished)
{
	using enum PlayerSaveData::TutorialStage;
	// A campaign of one level and one reward, so finishing it takes both a completed step and a
	// claimed reward.
	const GameData content(R"({
		"Lesson": {"kind": "CampaignLevelStep", "campaignStepId": "Battle1"},
		"Prize": {"kind": "CampaignRewardStep", "campaignStepId": "PrologueReward"},
		"Tutorial": {"kind": "Campaign", "campaignId": "TutorialCampaign", "campaignSteps": ["Lesson", "Prize"]}})");
	PlayerSaveData save;
	save.SetupTutorialGroup(TutorialGroup::RANDOM);
	// RANDOM asks for a group to be picked and must not stay in the save.
	EXPECT_NE(save.tutorialGroup, TutorialGroup::RANDOM);
	EXPECT_EQ(save.GetCurrentTutorialStage(), PLAYING_LEVEL_X);

	// Having seen the tutorial is enough in the flexible group. In the locked one, set next, the
	// same flag does not help and the campaign has to be finished.
	save.hasSeenTutorial = true;
	save.SetupTutorialGroup(TutorialGroup::FLEXIBLE_TUTORIAL);
	EXPECT_EQ(save.GetCurrentTutorialStage(), FINISHED_TUTORIAL);

	save.SetupTutorialGroup(TutorialGroup::LOCKED_TUTORIAL);
	save.tutorialSaveData.CompleteStep(CampaignStepId::Battle1);
	// The level is done but its reward is unclaimed, so the tutorial still counts as being played.
	EXPECT_EQ(save.GetCurrentTutorialStage(), PLAYING_LEVEL_X);
	save.tutorialSaveData.ClaimReward(CampaignStepId::PrologueReward);
	EXPECT_EQ(save.GetCurrentTutorialStage(), FINISHED_TUTORIAL);
}

} // namespace
