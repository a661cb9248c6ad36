/*
 * Checks that records written as JSON become linked game data, and that faulty content is refused
 * while loading. A test builds a GameData from text and then reads it through AllData or its own
 * store. A record is either just the name of its kind or an object with fields, and records refer
 * to each other by key. Many checks compare addresses, because a reference and a look-up must lead
 * to the same object.
 */
#include "common/records/text_source.h"
#include "data/card_id.h"
#include "data/game_data.h"
#include "support/support.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(AllData, EachLookUpMissesInItsOwnWay)
{
	const GameData data(R"({
		"PinPrick": "PowerCard", "Harrow": "Hero", "ShacoPlimp": "Hero",
		"Quay": {"kind": "Map", "uniqueId": 0}, "Cellar": {"kind": "Map", "uniqueId": 1, "availableToPlayer": false},
		"Season07": "RankedSeasonArt", "CardBackDefault": "CardBackCosmeticObject"
	})");
	const AllData& all = AllData::Get();
	// Starts after loading, so the check at the end sees only what the look-ups log.
	const LogCapture log;

	EXPECT_EQ(all.allCardsData.GetPowerCardWithId(CardId::PinPrick)->name, "PinPrick");
	EXPECT_EQ(all.allCardsData.GetMonkeyCardWithId(CardId::PinPrick), nullptr);
	// PinPrick has a record of another kind, which gives null above, but Lookout has no record at
	// all, and that throws.
	EXPECT_THROW(all.allCardsData.GetMonkeyCardWithId(CardId::Lookout), MissingRecord);
	EXPECT_THROW(all.allMessageData.GetMessageFromID(3), MissingRecord);
	EXPECT_EQ(all.allChildrenData.GetChildWithId(3), nullptr);
	EXPECT_NE(all.allCosmeticData.GetCardBackFromId(CosmeticId(21)), nullptr);
	EXPECT_EQ(all.allCosmeticData.GetAvatarFromId(CosmeticId(21)), nullptr);
	// The number 7 finds "Season07", so the name holds it with a leading zero.
	EXPECT_NE(all.allRankedSeasonArtData.GetRankedSeasonArtDataWithName(7), nullptr);
	EXPECT_EQ(all.allRankedSeasonArtData.GetRankedSeasonArtDataWithName(70), nullptr);
	EXPECT_EQ(all.allMapData.GetMapById(1)->name, "Cellar");
	// Cellar is closed to players and left out here, although the look-up by id still finds it.
	EXPECT_THAT(all.allMapData.GetPlayerFacingMaps(), ElementsAre(all.allMapData.GetMapByName("Quay")));
	// Both records have the kind Hero, so it is not the kind that parts heroes from bosses.
	EXPECT_THAT(all.allHeroesData.heroesOnly, ElementsAre(HeroId::Harrow));
	EXPECT_THAT(all.allHeroesData.bossesOnly, ElementsAre(HeroId::ShacoPlimp));

	EXPECT_EQ(AllMedalData::GetMedalWithName(""), nullptr);
	EXPECT_EQ(AllMedalData::GetMedalWithName("Gold"), nullptr);
	// Camo is not among the records above and is found all the same. The look-up is sensitive to
	// case.
	EXPECT_NE(AllInfoData::GetInfoObjecttWithName("Camo"), nullptr);
	EXPECT_EQ(AllInfoData::GetInfoObjecttWithName("camo"), nullptr);
	// The empty medal name gave null without a message, while an unknown name is logged.
	EXPECT_THAT(log.Messages(LogSeverity::Error), ElementsAre("Medal not found!: Gold", "Info not found!: camo"));
}

TEST(AllData, RefusesContentThatWouldGoWrongLater)
{
	// Each row holds records and a part of the message they must cause. Several sit just past a
	// limit: 256 copies where 255 is the most a byte can hold, and the id 32768 where 32767 is the
	// last one allowed. In the final row two sounds share the id 7, so the id would no longer tell
	// which sound the emote means.
	const std::pair<const char*, const char*> cases[] = {
		{R"("Puffling": "PlimpCard", "Copy": {"kind": "PowerCard", "DataId": "Puffling"})",
			"text: Copy: Duplicates found! It has the id or the name of text: Puffling"},
		{R"("Gale": {"kind": "MatchEffect", "uniqueId": 1}, "Gust": {"kind": "StormChildObject", "uniqueId": 1})",
			"Duplicates found!"},
		{R"("Nameless": "PlimpCard")", "Nameless: the name is no CardId"},
		{R"("Harrow": {"kind": "Hero", "variables": {"MaxHealth": 1}, "customVariables": {"MaxHealth": 2}})",
			"MaxHealth already"},
		{R"("Harrow": {"kind": "Hero", "variables": {"ConstantValueOne": 5}})", "ConstantValueOne already"},
		{R"("Harrow": {"kind": "Hero", "variables": {"Health": 5}})", "variables.Health: no such variable"},
		{R"("Harrow": {"kind": "Hero", "variables": {"RandomChance": 1e9}})", "too large"},
		{R"("Log": "ChildObject", "Today": {"kind": "DailyChallenge", "matchEffects": [{"playerEffect": "Log"}]})",
			"matchEffects[0].playerEffect"},
		{R"("Start": {"kind": "Starting", "harrowStarterDeck": {"cards": {"Puffling": 256}}})", "256 copies of Puffling"},
		{R"("Start": {"kind": "Starting", "harrowStarterDeck": {"cards": {"Puffling": -1}}})", "-1 copies of Puffling"},
		{R"("Quay": {"kind": "Map", "uniqueId": 32768})", "Quay: uniqueId: expected a number from 0 to 32767"},
		{R"("Cheer": {"kind": "Audio", "uniqueId": 32768}, "EmoteBravo": {"kind": "EmoteCosmeticObject", "emoteSound": "Cheer"})",
			"Cheer: as a sound of EmoteBravo"},
		{R"("Click": {"kind": "Audio", "uniqueId": 7}, "Cheer": {"kind": "Audio", "uniqueId": 7},
			"EmoteBravo": {"kind": "EmoteCosmeticObject", "emoteSound": "Cheer"})",
			"Cheer: as a sound of EmoteBravo"},
	};
	for (const auto& [records, mistake] : cases) {
		const std::string text = "{" + std::string(records) + "}";
		// The constructor is what throws, so the object has to be made inside the lambda.
		EXPECT_THAT([&] { GameData data(text); }, ThrowsMessage<JsonError>(HasSubstr(mistake)));
	}
	// A load that failed must not leave its half-built data behind as the current one.
	EXPECT_EQ(AllData::Instance(), nullptr);
}

TEST(AllData, RecordsOnTopReplaceThoseBelow)
{
	const GameData below(R"({"Puffling": {"kind": "PlimpCard", "cardArtData": {"kind": "PlimpArt"}}, "Lookout": "MonkeyCard"})");
	// Puffling extends its own name, which here means the record below and not itself. It
	// therefore keeps its kind and art and only gains the new health.
	const GameData above(
		R"({"Puffling": {"extends": "Puffling", "variables": {"MaxHealth": 9}}, "Small": {"kind": "DeckData", "deckSize": 4}})",
		below);

	const AllData& all = AllData::Get();
	// Puffling is replaced and not added, so it counts once beside Lookout.
	EXPECT_EQ(all.allCardsData.allCards.size(), 2u);
	EXPECT_EQ(all.allCardsData.GetCardWithId(CardId::Puffling)->StartingValue(VariableId::MaxHealth), 9);
	EXPECT_EQ(all.deckData.deckSize, 4);
	// The data below keeps its own values while the upper one is in use.
	EXPECT_NE(below.All().deckData.deckSize, 4);
}

TEST(Art, ChoosesAmongTheActiveCosmetics)
{
	const GameData data(R"({
		"AvatarCook": "AvatarCosmeticObject",
		"CardBackDefault": {"kind": "CardBackCosmeticObject", "cardBackTexture": "plain"},
		"CardBackKites": {"kind": "CardBackCosmeticObject", "cardBackTexture": "kites"},
		"CardBackFrost": {"kind": "CardBackCosmeticObject", "cardBackTexture": "frost"},
		"Art": {"kind": "PlimpArt", "cardTemplate": "usual",
			"cosmeticCardTemplates": {"CardBackFrost": "icy", "CardBackKites": "windy"}}
	})");
	const auto& art = data.store.Get<CardArtData>("Art");
	// Kites stands before Frost here but after it in the art record, so the two rules give
	// different answers and cannot be mistaken for each other.
	const std::vector several = {CosmeticId::AvatarCook, CosmeticId::CardBackKites, CosmeticId::CardBackFrost};
	const std::vector avatarOnly = {CosmeticId::AvatarCook};

	EXPECT_EQ(art.GetCosmeticTemplate(several).AssetGUID, "icy") << "the record's order decides";
	EXPECT_EQ(art.GetCosmeticCardBackTexture(several).AssetGUID, "kites") << "the order of the ids decides";
	// An avatar brings neither a template nor a card back, so the art's own template and the
	// default card back are used.
	EXPECT_EQ(art.GetCosmeticTemplate(avatarOnly).AssetGUID, "usual");
	EXPECT_EQ(art.GetCosmeticCardBackTexture(avatarOnly).AssetGUID, "plain");
}

TEST(Art, AddsAndReplacesEffects)
{
	const GameData data(R"({
		"Puff": {"kind": "Effect", "uniqueId": 1}, "Bang": {"kind": "Effect", "uniqueId": 2},
		"Plimp": {"kind": "PlimpArt", "effects": ["CantAttackEffect", "Puff", "Puff"]},
		"Hero": {"kind": "HeroArt", "effectOverrides": {"Puff": "Bang"}}
	})");
	const auto effect = &AllEffectData::GetEffectWithName;

	// Puff is listed twice but appears once, and PlimpTargetable is added at the end although the
	// record does not name it.
	EXPECT_THAT(data.store.Get<PlimpArtData>("Plimp").Effects(),
		ElementsAre(effect("CantAttackEffect"), effect("Puff"), effect("PlimpTargetable")));
	// The record names its effects, but overrides are asked for by id: Puff is 1 and Bang is 2. An
	// id without an override comes back unchanged.
	EXPECT_EQ(data.store.Get<HeroArtData>("Hero").GetEffectOverride(1), 2);
	EXPECT_EQ(data.store.Get<HeroArtData>("Hero").GetEffectOverride(7), 7);
}

TEST(Campaigns, FindTheFirstStepOfTheKindAskedFor)
{
	// Both steps have the id PrologueReward, the first through its name and the second through
	// campaignStepId. Only their types tell them apart.
	const GameData data(R"({
		"PrologueReward": "CampaignLunetRewardStep",
		"LunetPrologue": {"kind": "Campaign", "campaignSteps": ["PrologueReward",
			{"kind": "CampaignLunetStep", "campaignStepId": "PrologueReward", "free": true, "previousStep": "PrologueReward"}]}
	})");
	const CampaignData& campaign = *data.All().allCampaignData.GetCampaignById(CampaignId::LunetPrologue);
	const LogCapture log;

	EXPECT_EQ(campaign.GetCampaignStepData(CampaignStepId::PrologueReward), campaign.campaignSteps[0]);
	// An unknown id gives null and logs nothing, as the single message expected below shows.
	EXPECT_EQ(campaign.GetCampaignStepData(CampaignStepId::Act1), nullptr);
	// The first step with this id has the wrong type, so the search logs that and goes on to the
	// second.
	const auto* level = campaign.GetCampaignStepData<CampaignLevelStepData>(CampaignStepId::PrologueReward);
	ASSERT_EQ(level, campaign.campaignSteps[1]);
	// The record gives this step no map, and its map id is then -1.
	EXPECT_EQ(level->mapId(), -1);
	EXPECT_EQ(dynamic_cast<const ILunetStep&>(*level).previousStep, campaign.campaignSteps[0]);
	EXPECT_THAT(log.Messages(LogSeverity::Error),
		ElementsAre("Found matching CampaignStepId.PrologueReward but it wasen't of the requested type CampaignLevelStepData!"));
}

TEST(Campaigns, ABattlegroundLoadsWithItsDecksStepsAndSupplyDrops)
{
	// Fields that hold lists, such as baseDecks, potionPool and itemPool, are given a single name
	// here and load as lists of one.
	const GameData data(R"({
		"Quay": "Map", "Idol": "MatchEffect", "Tonic": "Consumable", "NameDeckhand": "NameCosmeticObject",
		"Rally": {"kind": "Dialogue", "dialogueSteps": [{"text": "Onwards"}]},
		"Recruits": {"kind": "LancersBattlegroundDeck", "cards": {"Puffling": 3, "Lookout": 2}, "nameCosmetic": "NameDeckhand"},
		"LancersBattleEasy": {"kind": "LancersBattlegroundStep", "maps": "Quay", "baseDecks": "Recruits",
			"allMinions": ["ShacoPlimp"]},
		"LancersBattleHarrow": {"kind": "LancersBattlegroundHeroStep",
			"opponents": [{"heroId": "Harrow", "effect": "Idol", "deck": "Recruits"}]},
		"LancersBattleground": {"kind": "CampaignLancersBattleground", "potionPool": "Tonic", "itemPool": "Idol",
			"campaignSteps": ["LancersBattleEasy", "LancersBattleHarrow"],
			"possibleSteps": [{"options": ["LancersBattleEasy", "LancersBattleHarrow"]}],
			"playableDecks": [{"kind": "PlayableDeck", "uniqueId": 4}, {"kind": "PlayableDeck", "uniqueId": 9, "free": true}],
			"postSteps": [{"kind": "LancersCampaignStepInfo", "stepEndSequence": [
				{"kind": "DialogueStep", "dialogueData": "Rally"},
				{"kind": "SupplyDropOption", "cardChoices": 3}]}]}
	})");
	const auto& run = dynamic_cast<const CampaignLancersBattlegroundData&>(
		*data.All().allCampaignData.GetCampaignById(CampaignId::LancersBattleground));

	EXPECT_TRUE(run.GetPlayableDeckWithId(9)->free);
	EXPECT_EQ(run.GetPlayableDeckWithId(5), nullptr);

	// The options hold ids and not pointers, so each step is fetched from the campaign with the
	// type it should have.
	const std::vector<CampaignStepId>& options = run.possibleSteps.at(0).options;
	const auto* minion = run.GetCampaignStepData<LancersBattlegroundStepData>(options.at(0));
	const auto* hero = run.GetCampaignStepData<LancersBattlegroundHeroStepData>(options.at(1));
	EXPECT_EQ(minion->baseDecks.at(0)->cards.Total(), 5);
	// Both steps named the same deck and must share one object, not two equal copies.
	EXPECT_EQ(hero->opponents.at(0).deck, minion->baseDecks.at(0));
	EXPECT_EQ(hero->opponents.at(0).effect, run.itemPool.at(0));

	using Info = LancersCampaignStepInfoData;
	// The sequence mixes kinds behind one base type. Casting to a reference throws std::bad_cast
	// if an entry was loaded as another kind, so no null check is needed.
	const auto& sequence = run.postSteps.at(0)->stepEndSequence;
	const DialogueData* talk = dynamic_cast<const Info::DialogueStep&>(*sequence.at(0)).dialogueData;
	// Rally was given no uniqueId in its record, so loading must have assigned one that leads back
	// to it.
	EXPECT_EQ(data.All().allDialogueData.GetDialogueById(talk->uniqueId), talk);
	EXPECT_EQ(talk->dialogueSteps.at(0)->text, "Onwards");
	EXPECT_EQ(dynamic_cast<const Info::SupplyDropOption&>(*sequence.at(1)).cardChoices, 3);
}

TEST(Challenges, ReachTheRootAndNameEffectsThatAMatchCanFindById)
{
	const GameData data(R"({
		"Boon": "MatchEffect", "Rage": "PhaseEffect",
		"Today": {"kind": "DailyChallenge", "decks": [{"heroId": "Lunet"}], "matchEffects": [{"playerEffect": "Boon"}]},
		"Bosses": {"kind": "BossBattle", "matchScoreTracker": {"kind": "ChildObject"},
			"possibleBosses": [{"bossId": "DreadPlimpArmouredCore", "deck": {"cards": {"Puffling": 30}}}],
			"possiblePhaseEffects": [{"opponentEffect": "Rage"}]}
	})");
	const DailyChallengeData& daily = data.All().dailyChallengeData;
	const BossBattleData& bosses = data.All().bossBattleData;

	EXPECT_EQ(daily.decks.at(0).heroId, HeroId::Lunet);
	// A side that the record leaves out stays null.
	EXPECT_EQ(daily.matchEffects.at(0).opponentEffect, nullptr);
	EXPECT_EQ(bosses.possibleBosses.at(0).deck.cards.Total(), 30);
	// None of the three was given an id, and the score tracker is written in place without a name.
	// All of them must still be found by id. The list's type is spelled out because the pointers
	// may differ in type and each has to convert to the common base.
	for (const ChildObjectData* child : std::initializer_list<const ChildObjectData*>{
			 daily.matchEffects.at(0).playerEffect, bosses.possiblePhaseEffects.at(0).opponentEffect, bosses.matchScoreTracker})
		EXPECT_EQ(data.All().allChildrenData.GetChildWithId(child->uniqueId), child);
}

TEST(Decks, UnlockWhenTheStatisticReachesItsCount)
{
	PlayableDeckData deck;
	deck.statRequired = StatType::WinGame;
	// Nothing is required yet by way of count, so the deck is open even without a player's
	// statistics.
	EXPECT_TRUE(deck.DeckIsUnlocked());

	deck.statRequiredAmount = 5;
	EXPECT_FALSE(deck.DeckIsUnlocked()) << "nobody is signed in";
	// 4 and 5 lie on either side of the count. 2^32 would become 0 if it were cut to 32 bits, and
	// the deck would be locked again.
	for (const int64_t wins : {int64_t{4}, int64_t{5}, int64_t{1} << 32}) {
		// The function belongs to the class, so it also counts for the deck made before it was
		// set.
		PlayableDeckData::playerStat = [=](StatType stat) { return stat == StatType::WinGame ? wins : 0; };
		EXPECT_EQ(deck.DeckIsUnlocked(), wins >= 5);
	}
}

TEST(RecordTexts, AreMadeFromTheRecordsValues)
{
	// "{0}" takes the record's prefix or suffix value, while a name in braces takes the variable
	// of that name.
	const TableTextSource texts(TextTable{{"Season", "Season {0}"}, {"Top", "Top {0}"}, {"Gale", "Sends {SpawnAmount} Plimps."}});
	texts.Install();
	const GameData data(R"({
		"Plain": {"kind": "Medal", "locsPrefix": "Season", "prefixValue": 3},
		"Ranked": {"extends": "Plain", "locsSuffix": "Top", "suffixValue": 10},
		"Gale": {"kind": "StormChildObject", "variables": {"SpawnAmount": 2}, "stormArtData": {"stormDescription": "Gale"}}
	})");

	EXPECT_EQ(data.store.Get<MedalData>("Plain").GetMedalName(), "Season 3");
	// Ranked has no kind or prefix of its own. It takes both from Plain, and the suffix is joined
	// on with a space.
	EXPECT_EQ(data.store.Get<MedalData>("Ranked").GetMedalName(), "Season 3 Top 10");
	// The full stop at the end of the text is not part of the description.
	EXPECT_EQ(data.store.Get<StormChildObjectData>("Gale").GetDescription(), "Sends 2 Plimps");
}

} // namespace
