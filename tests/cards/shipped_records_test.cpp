// Holds the real content to what the code takes for granted. It lies here because the records need the behaviour kinds.

#include "cards/real_match.h"
#include "common/records/text_source.h"
#include "common/text/unicode.h"
#include "data/card_text_converter.h"
#include "engine/core/paths.h"
#include "simbridge/model/premade_setups.h"

#include <map>
#include <set>

namespace {

// Holds the helpers that the record tests share. A missing text is reported with its key and the
// place to add it.
class ShippedRecords : public testing::Test {
protected:
	// The converter and AllData::Get read what is installed globally. Installing both again before
	// each test also undoes what an earlier test put in their place.
	void SetUp() override
	{
		GameData::Shipped().Install();
		texts.Install();
	}

	void ExpectText(const std::string& key, std::string_view file = "a file of content/texts/en") const
	{
		EXPECT_TRUE(texts.ContainsKey(key)) << "Add the text \"" << key << "\" to " << file;
	}

	// The converter logs a placeholder that it cannot fill, which fails the test.
	void ExpectTemplate(const std::string& key, const VariableMap& variables) const
	{
		ExpectText(key);
		// The raw text is searched before its placeholders are filled, since the finished text may
		// well contain numbers. A number typed into the text would stay the same when the record
		// changes.
		EXPECT_EQ(texts.GetText(key).find_first_of("0123456789"), std::string::npos)
			<< key << " must take its numbers from the record";
		CardTextConverter::ConvertDescription(key, variables, {.inMatch = true});
	}

	const ILocProvider& texts = TableTextSource::English();
};

TEST_F(ShippedRecords, EveryKeywordHasItsInfoAndItsTexts)
{
	VariableMap everything;
	for (const VariableId id : EnumValues<VariableId>())
		everything[id] = 1;

	// With every variable at 1, all keywords that depend on a variable show their info at once.
	// The number below has to be raised when a keyword is added.
	const std::vector<int64_t> ids = PowerCardData().GetActiveInfos(everything, true);
	EXPECT_EQ(ids.size(), 16u);
	for (const int64_t id : ids) {
		const InfoObjectData& info = *AllData::Get().allInfoData.GetInfoObjectFromID(id);
		EXPECT_NE(CardTextConverter::ConvertTitle(info.infoTitleKey, everything), "") << info.name;
		EXPECT_NE(CardTextConverter::ConvertTitle(info.infoDiscriptionKey, everything), "") << info.name;
	}
	// A ".Name" left in the result would be a text key that was shown instead of its text.
	EXPECT_EQ(CardTextConverter::ConvertDescription("", everything).find(".Name"), std::string::npos);
	for (const char* key : {"Can't Attack", "Doesn't Attack", "DefendingNoDamage.Name"})
		ExpectText(key);
}

// The compiler takes two members with one number for one.
TEST(Enumerations, HaveANumberForEachMember)
{
	for (const EnumTable* table : {&EnumTableOf(CardId()), &EnumTableOf(CosmeticId()), &EnumTableOf(CampaignStepId()),
			 &EnumTableOf(VariableId()), &EnumTableOf(StatType()), &EnumTableOf(SimEventType())}) {
		// The set is new for each table, so the same number may appear in two different
		// enumerations but not twice in one.
		std::set<int64_t> taken;
		for (const auto& [name, number] : table->members)
			EXPECT_TRUE(taken.insert(number).second) << table->typeName << ": " << name << " needs a number of its own";
	}
	// The limit is one past the highest id. If the highest were 99, the limit would have to be
	// 100.
	EXPECT_EQ(kVariableIdLimit, static_cast<int>(std::ranges::max(EnumValues<VariableId>())) + 1)
		<< "No object can have a variable beyond the limit.";
}

TEST_F(ShippedRecords, CurrenciesAndCosmeticsHaveTheirTexts)
{
	const AllData& all = AllData::Get();
	EXPECT_NE(all.allCurrencyData.GetDuziviRudid(), nullptr);
	EXPECT_NE(all.allCurrencyData.GetUniversalToken(), nullptr);
	for (const CurrencyObject* currency : all.allCurrencyData.allCurrencies) {
		ExpectText(currency->title);
		ExpectText(currency->description);
	}

	// These ids are looked up by name, so their records have to exist whatever else the list
	// holds.
	EXPECT_NE(all.allCosmeticData.GetCardBackFromId(CosmeticId::CardBackDefault), nullptr);
	EXPECT_NE(all.allCosmeticData.GetPlatformFromId(CosmeticId::HeroBaseDefault), nullptr);
	EXPECT_NE(all.allCosmeticData.GetEmoteFromId(CosmeticId::EmoteGoodLuck), nullptr);
	for (const CosmeticObject* cosmetic : all.allCosmeticData.allCosmetics) {
		// The keys are built from the id's name, which means that renaming an id also calls for
		// new keys in the texts.
		ExpectText(ToString(cosmetic->cosmeticId) + ".Name");
		ExpectText(ToString(cosmetic->cosmeticId) + ".Description");
	}
}

TEST_F(ShippedRecords, CardsHaveTheirTextsAndShowEveryKeyword)
{
	// Collects the name of every info that was met, on a card or in the list below. At the end
	// each info record must be among them.
	std::set<std::string> shown;
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		if (card->Type() == CardType::None)
			continue;
		const VariableMap& variables = card->AllVariables();
		ExpectText(card->cardArtData->TitleKey(), "content/texts/en/cards.csv");
		// A card may go without a description, but one that exists must be filled completely from
		// the card's variables. The title is required.
		if (texts.ContainsKey(card->cardArtData->DescriptionKey()))
			ExpectTemplate(card->cardArtData->DescriptionKey(), variables);

		for (const int64_t id : card->GetActiveInfos(variables, true)) {
			const InfoObjectData& info = *AllData::Get().allInfoData.GetInfoObjectFromID(id);
			ExpectTemplate(info.infoTitleKey, variables);
			ExpectTemplate(info.infoDiscriptionKey, variables);
			shown.insert(info.name);
		}
	}
	// These are only ever given, so no card starts with them.
	for (const std::string given : {"OnFire", "IsStunned", "TempAmmo", "Inked", "Bound", "IsLit", "InTheLight", "InWashingLine",
			 "InWindChimes", "InButterflyNet", "OnLightningRod", "HasARainBarrel", "HasAnAlmanac", "IsWellRested", "HasHerbalTea",
			 "HasCandles", "DrawsTheStorm", "LeavesATurn"}) {
		// A name without a record would be dereferenced as null here, so the list must hold only
		// names that exist.
		const InfoObjectData& info = *AllInfoData::GetInfoObjecttWithName(given);
		ExpectText(info.infoTitleKey);
		ExpectText(info.infoDiscriptionKey);
		shown.insert(given);
	}
	// An info that no card starts with has to be added to the list above, or this fails.
	for (const InfoObjectData* info : AllData::Get().allInfoData.allInfo)
		EXPECT_TRUE(shown.contains(info->name)) << info->name;
}

TEST_F(ShippedRecords, CardsExplainTheKeywordsThatTheyName)
{
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		// The conditional makes a string of its own, and binding it to the reference keeps it
		// alive for the rest of this round.
		const std::string& key = card->cardArtData ? card->cardArtData->DescriptionKey() : "";
		if (!card->availableToPlayer || !texts.ContainsKey(key))
			continue;
		// Gathers the titles and explanations of all boxes that the card shows, in lower case like
		// the words searched for.
		std::string boxes;
		for (const int64_t id : card->GetActiveInfos(card->AllVariables(), true)) {
			const InfoObjectData& info = *AllData::Get().allInfoData.GetInfoObjectFromID(id);
			boxes += Unicode::ToLower(texts.GetText(info.infoTitleKey) + texts.GetText(info.infoDiscriptionKey));
		}
		// The keywords are left out of the text, so a word counts only if the card's own sentences
		// use it.
		const std::string rules =
			Unicode::ToLower(CardTextConverter::ConvertDescription(key, card->AllVariables(), {.showKeywords = false}));
		// Parts of words count too. A card that says "stuns" contains "stun", and a box that says
		// "stunned" answers it.
		for (const char* word : {"shield", "armour", "spare ammo", "camo", "detect", "undead", "on fire", "stun", "must pop"}) {
			if (rules.find(word) != rules.npos)
				EXPECT_THAT(boxes, testing::HasSubstr(word)) << card->name;
		}
	}
}

TEST_F(ShippedRecords, UnitsWearNoBadgeOfAStateThatTheyOnlySpeakOf)
{
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		if (card->Type() != CardType::Monkey && card->Type() != CardType::Plimp)
			continue;
		// These infos belong to the card's record and don't depend on its state, so a badge among
		// them would never go away.
		for (const InfoObjectData* info : card->keywordInfo)
			EXPECT_FALSE(info->showsOnPlayfield) << card->name << " wears " << info->name << " all the time";
	}
}

TEST_F(ShippedRecords, HeroesMapsAndEffectsHaveTheirTexts)
{
	const DataStore& store = GameData::Shipped().store;
	for (const HeroData* hero : store.All<HeroData>()) {
		const HeroArtData& art = *hero->heroArtData;
		const std::string keys[] = {art.heroName, art.heroDescription, art.firstAbilityTitle, art.firstAbilityDescription,
			art.secondAbilityTitle, art.secondAbilityDescription, art.thirdAbilityTitle, art.thirdAbilityDescription};
		// The keys stand in the order of name, description and then two for each ability. A hero
		// with two abilities has the first 6 checked and the last 2 skipped. More than three
		// abilities would reach past the end of the array.
		for (const std::string& key : std::span(keys).first(2 + 2 * hero->StartingValue(VariableId::AbilityCount)))
			ExpectTemplate(key, hero->AllVariables());
	}
	for (const MapData* map : store.All<MapData>()) {
		ExpectText(map->mapArtData->mapName);
		EXPECT_TRUE(std::filesystem::exists(ContentPath("scenes/" + map->mapArtData->sceneName + ".json")))
			<< map->name << " has no scene";
		// A map without an effect offers no variables, so its description must do without
		// placeholders.
		ExpectTemplate(map->mapArtData->mapDescription, map->mapEffectData ? map->mapEffectData->AllVariables() : VariableMap());
	}
	for (const StormChildObjectData* storm : store.All<StormChildObjectData>()) {
		// The plain key and each of the three forecasts must have a text.
		for (const char* forecast : {"", ".ThisTurn", ".NextTurn", ".InXTurns"})
			ExpectText(storm->stormArtData->stormDescription + forecast);
	}
	for (const MatchEffectData* effect : store.All<MatchEffectData>()) {
		if (!effect->showToPlayer)
			continue;
		ExpectText(effect->artData->effectTitle);
		ExpectTemplate(effect->artData->effectDescription, effect->AllVariables());
	}
	for (const ConsumableData* consumable : store.All<ConsumableData>()) {
		ExpectText(consumable->artData->consumableTitle);
		ExpectTemplate(consumable->artData->consumableDescription, consumable->AllVariables());
	}
	for (const VictoryConditionData* goal : store.All<VictoryConditionData>())
		ExpectText(goal->artData->title);
	for (const MedalData* medal : store.All<MedalData>()) {
		// Season 7 and tier 3 must be named RankedSeason07Tier03, with both numbers padded to two
		// digits.
		if (medal->locsPrefix == "Medal.Season")
			EXPECT_EQ(medal->name, fmt::format("RankedSeason{:02}Tier{:02}", medal->prefixValue, medal->suffixValue));
	}
}

TEST_F(ShippedRecords, WhatCampaignsTellHasItsTexts)
{
	const DataStore& store = GameData::Shipped().store;
	// The set merges keys that are used more than once, such as a speaker with many lines, so a
	// missing one is reported once.
	std::set<std::string> keys;
	for (const CampaignData* campaign : store.All<CampaignData>())
		keys.insert({campaign->titleLocs, campaign->descriptionLocs});
	for (const CampaignStepData* step : store.All<CampaignStepData>())
		keys.insert({step->stepName, step->stepDescription});
	for (const DialogueStepData* line : store.All<DialogueStepData>())
		keys.insert({line->text, line->leftActor.name, line->rightActor.name});
	for (const MessageData* message : store.All<MessageData>())
		keys.insert({message->messageTitleKey, message->messageDiscriptionKey});
	// Fields that were left blank aren't missing texts.
	keys.erase("");
	for (const std::string& key : keys)
		ExpectText(key);
}

TEST_F(ShippedRecords, EveryHeroHasAPlaceOutsideOfMatches)
{
	const AllData& all = AllData::Get();
	std::set<HeroId> partners;
	for (const CampaignStepData* step : all.allCampaignData.GetCampaignById(CampaignId::TrainingCampaign)->campaignSteps) {
		// The cast gives null for steps that aren't matches, and those have no opponent to count.
		if (const auto* match = dynamic_cast<const CampaignLevelStepData*>(step))
			partners.insert(match->opponentDeck.heroId);
	}
	std::set<HeroId> onOtherCards;
	for (const auto* card : GameData::Shipped().store.All<HeroCardCosmeticObject>())
		onOtherCards.insert(card->heroSpecific);
	for (const HeroData* hero : all.allHeroesData.allHeroes) {
		SCOPED_TRACE(hero->name);
		// Checked before hidden heroes are skipped, so it also catches a hero who is listed but
		// not available.
		EXPECT_EQ(all.allHeroesData.IsHero(hero->heroId), hero->availableToPlayer) << "PlayerFacingHeroes says otherwise";
		if (!hero->availableToPlayer)
			continue;
		ExpectText(hero->name + ".BigName");
		EXPECT_TRUE(all.allCosmeticData.GetAvatarFromId(hero->GetDefaultAvatar())) << "The avatar has no record";
		EXPECT_TRUE(partners.contains(hero->heroId)) << "Add a partner to content/records/campaigns/training.json";
		EXPECT_TRUE(onOtherCards.contains(hero->heroId)) << "Add the other picture of the hero's card to cosmetics.json";
	}
}

TEST_F(ShippedRecords, PremadeDecksPassTheDeckCheck)
{
	// A copy of the default decks, which the strong decks and those of the bosses then join
	// without touching the records.
	std::vector<StarterDeckData> decks = AllData::Get().deckData.defaultDecks;
	std::ranges::copy(AllData::Get().strongDecksData.decks, std::back_inserter(decks));
	for (const auto& boss : AllData::Get().bossBattleData.possibleBosses)
		decks.push_back(boss.deck);

	for (const StarterDeckData& deck : decks) {
		MatchOptions options{.gameInfo = {.GameType = GameType::PrivateMatch}};
		options.setups[0].deck = options.setups[1].deck = MakeCopy(deck);
		// Building the match runs the deck check, and no turn has to be played. Comparing with an
		// empty list prints the faults if there are any.
		EXPECT_EQ(HeadlessMatch(options).services.deckFaults, std::vector<std::string>()) << deck.deckName;
		ExpectText(deck.deckName);
	}
}

TEST_F(ShippedRecords, TheExampleInTheGuideWorks)
{
	const std::string guide = ReadWholeFile(TestPath("../docs/cards.md"));
	// Returns what stands between an opening mark and the first closing mark after it. The wording
	// of the guide and the marks used here have to change together.
	const auto between = [&](const std::string& opening, std::string_view closing) {
		const size_t start = guide.find(opening) + opening.size();
		return guide.substr(start, guide.find(closing, start) - start);
	};
	// The block in the guide holds only the members of an object, so braces are put around it to
	// make whole records.
	RealMatch match(RealMatch::Options(), "{" + between("```jsonc", "```") + "}");
	const auto& enemy = match.PlaceDummy(1, 10, 1);
	ASSERT_TRUE(match.PlayNew("Sneezle"));
	auto& sneezle = *match.FieldOf(0).plimps.at(0);
	// The Plimp is popped by hand, and the check then carries out its death. Its effect must bring
	// the enemy from 10 health to 8.
	sneezle.SetValue(VariableId::CurrentHealth, 0);
	match.sim.RunChecks();
	EXPECT_EQ(HealthOf(enemy), 8);

	// The description from the guide goes into a copy of the table, so the shared English texts
	// stay as they are.
	TextTable table = TableTextSource::English().table;
	table["Sneezle.Description"] = between("Sneezle.Description,\"", "\"");
	const TableTextSource withExample(table);
	// The converter reads the installed texts, so the example must be in place before the
	// description is converted.
	withExample.Install();
	EXPECT_EQ(CardTextConverter::ConvertDescription(sneezle.data->cardArtData->DescriptionKey(), sneezle.data->AllVariables()),
		between("The card now reads \"", "\""));
}

TEST_F(ShippedRecords, EverythingHasAPictureOfItsOwn)
{
	// Maps the contents of each picture file to the first record that uses it. Since the contents
	// are compared and not the paths, a copy under another file name is found too.
	std::map<std::string, std::string> ownerOfDrawing;
	const auto expectPicture = [&](const DataAsset& record, const auto& picture) {
		// A failed assertion leaves only this function, so the test goes on with the next record.
		ASSERT_TRUE(picture.RuntimeKeyIsValid()) << record.name;
		// A picture that is already known isn't inserted again, and the entry then names its first
		// owner for the message.
		const auto [entry, isNew] = ownerOfDrawing.emplace(ReadWholeFile(ContentPath(picture.AssetGUID)), record.name);
		EXPECT_TRUE(isNew) << record.name << " looks like " << entry->second;
	};
	const DataStore& store = GameData::Shipped().store;
	for (const CardData* card : store.All<CardData>()) {
		if (card->Type() != CardType::None)
			expectPicture(*card, card->cardArtData->cardMaterial);
	}
	for (const MonkeyArtData* art : store.All<MonkeyArtData>())
		expectPicture(*art, art->figure);
	for (const PlimpArtData* art : store.All<PlimpArtData>())
		expectPicture(*art, art->figure);
	for (const TrapArtData* art : store.All<TrapArtData>())
		expectPicture(*art, art->figure);
	for (const BlockerArtData* art : store.All<BlockerArtData>())
		expectPicture(*art, art->figure);
	for (const HeroData* hero : store.All<HeroData>()) {
		const HeroArtData& art = *hero->heroArtData;
		const SpriteReference pictures[] = {
			art.figure, art.heroPortrait, art.firstAbilityIcon, art.secondAbilityIcon, art.thirdAbilityIcon};
		// The figure and the portrait come first, then one icon for each ability, so a hero with
		// two abilities has four pictures checked.
		for (const SpriteReference& picture : std::span(pictures).first(2 + hero->StartingValue(VariableId::AbilityCount)))
			expectPicture(art, picture);
	}
	for (const CosmeticObject* cosmetic : store.All<CosmeticObject>()) {
		if (cosmetic->cosmeticId != CosmeticId::Storm)
			expectPicture(*cosmetic, cosmetic->largeIcon);
	}
	for (const CurrencyObject* currency : store.All<CurrencyObject>())
		expectPicture(*currency, currency->icon);
	for (const MapArtData* art : store.All<MapArtData>())
		expectPicture(*art, art->mapIcon);
	for (const MatchEffectArtData* art : store.All<MatchEffectArtData>())
		expectPicture(*art, art->effectCardIcon);
	for (const ConsumableArtData* art : store.All<ConsumableArtData>())
		expectPicture(*art, art->consumableIcon);

	// A box may borrow the picture of what it explains, and looks like the one that it takes the place of.
	ownerOfDrawing.clear();
	for (const InfoObjectData* info : store.All<InfoObjectData>()) {
		// An info that hides another stands in for it and may share its picture. The others must
		// all differ from one another.
		if (!info->hideInfoFor)
			expectPicture(*info, info->icon);
	}
}

} // namespace
