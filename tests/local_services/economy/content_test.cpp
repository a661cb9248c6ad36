/*
 * Checks the economy's content from three sides: that a mistake in a file is refused with its
 * place, that game records get products without a written entry, and that the shipped content
 * keeps its promises about prices, chances and texts. Content is either the shipped one or is
 * built by EditedContent from edited files or other game data, and building it is what runs the
 * checks. Several tests parse the content's catalogueText back into VessaBankData, to see the
 * prices as a reader of the catalogue does.
 */
#include "common/records/text_source.h"
#include "data/card_id.h"
#include "local_services/economy/economy_test.h"
#include "local_services/economy/rewards.h"
#include "settings/remote/bank_catalogue.h"
#include "settings/setups/boss_setup.h"
#include "settings/setups/daily_challenge_roll.h"

#include <fmt/core.h>

using namespace Local;
using testing::HasSubstr;

// Each case makes one edit and names a part of the message that must follow. The file name is put
// in front when the cases are run, so the table holds only the field and the complaint.
TEST(EconomyContent, AMistakeIsNamedWithItsFileAndField)
{
	// One more than the 15 that the field takes: "0.0" to "0.15".
	Json sixteenVersions;
	for (int minor = 0; minor < 16; ++minor)
		sixteenVersions.push_back(fmt::format("0.{}", minor));
	// Puts an entry at the head of the products. The comma is needed because the shipped entries
	// follow it.
	const auto exception = [](const std::string& entry) {
		return Edit{"products.json", R"("Products": {)", R"("Products": {)" + entry + ','};
	};
	// Many edits put something before a value that stays in the file: "-" turns a price negative,
	// a 9 before RequiredPoints adds a leading digit, and "{}, //" turns the rest of the line into
	// a comment. The same edit to "Dance" stands here twice with two messages, so one exception
	// must report both mistakes. A text to replace that is no longer in the shipped file makes
	// std::string::replace throw std::out_of_range, which fails the case, since a JsonError is
	// expected.
	const std::pair<Edit, std::string> cases[] = {
		{{"settings.json", "forceQuitOnException", "forceQuit"}, "settings.forceQuit: no such field"},
		{{"settings.json", "HarbourQuay", "Moon"}, R"(DailyChallenge.randomMap: there is no map "Moon")"},
		{{"settings.json", R"("settings": {)",
			 R"("settings": {"matchmaking": {"compatibleVersions": )" + sixteenVersions.dump() + "},"},
			"settings.matchmaking.compatibleVersions: takes 15 at most"},
		{{"settings.json", "[^[[", "[^[[["}, "settings.accountManagement.PlayerNameValidation: '[^[[["},
		{{"settings.json", R"("randomMap": {)", R"("randomDeck": {"HarrowDeck": 0}, "randomMap": {)"},
			"DailyChallenge.randomDeck: needs a weight above 0"},
		{{"prices.json", R"("Common": )", R"("Common": -)"}, "Prices.crafting.Common: must be above 0"},
		{{"prices.json", R"("rewardsEvery": {)", R"("rewardsEvery": {"0": {},)"},
			"Prices.playerLevels.rewardsEvery: the numbers must be above 0"},
		{{"prices.json", R"("matchStep": {"Currencies": {)", R"("matchStep": {"Currencies": {"Doubloon": 1,)"},
			R"(Prices.matchStep: the wallet "Currencies" has no)"},
		{{"products.json", R"("Products")", R"("Prices")"}, "Prices: is already in prices.json"},
		{{"products.json", R"("DeckSlot": {)", R"("DekSlot": {)"}, R"(Products: there is no product "DeckSlot")"},
		{{"products.json", "HarrowDeck", "NoDeck"}, R"(Products.InitialPack.decks: there is no premade deck "NoDeck")"},
		{{"products.json", "Level_1", "InitialPack"}, "Products.InitialPack.products: it comes with itself"},
		{{"products.json", R"("FirstLantern": {"limit": "Once")", R"("FirstLantern": {"limit": "OncePerDay")"},
			"Products.FirstLantern: what a campaign pays must be Once"},
		{{"products.json", R"("FirstLantern": {)", R"("FirstLantern": {"limit": "Once", "rewards": {}}, "Lantern": {)"},
			"Products.FirstLantern: what a campaign pays must be forSale and bring something"},
		{{"prices.json", R"("matchStep": )", R"("matchStep": {}, //)"}, "Prices.matchStep: must bring something"},
		{{"products.json", R"("Products": {)",
			 R"("Products": {"Hero_Kestral": {"costs": {"Currencies": {"DuziviRudid": 500}}},)"},
			"Products.Hero_Kestral: it costs something and brings nothing"},
		{{"products.json", R"("DeckSlot": {)", R"("DeckSlot": {"forSale": false,)"}, "Products.DeckSlot: must be for sale, for"},
		{exception(R"("Hero_Kestrel": {"costs": {"Currencies": {"UniversalToken": 500}}})"),
			"Products.Hero_Kestrel: must be for"},
		{exception(R"("Cosmetic_CardBackFrost": {"costs": {"Currencies": {"DuziviRudid": 5, "UniversalToken": 5}}})"),
			"Products.Cosmetic_CardBackFrost: must cost DuziviRudid alone"},
		{exception(R"("CraftCard_Mistmite": {"costs": {"Currencies": {"DuziviRudid": 50}}})"),
			"Products.CraftCard_Mistmite: must cost tokens alone"},
		{exception(R"("Convert_PrimaryToken": {"costs": {"Currencies": {"UniversalToken": 2}}})"),
			"Products.Convert_PrimaryToken: must be for sale, for one"},
		{{"products.json", R"("AdventurePack": {)", R"("AdventurePack": {"forSale": false,)"},
			"Products.AdventurePack: must be for sale and free"},
		{{"products.json", R"("DailyChallengeReward": {)", R"("DailyChallengeReward": {"limit": "OncePerDay",)"},
			"Products.DailyChallengeReward: must be for sale without a limit"},
		{{"products.json", R"("limit": "OncePerDay",)", ""}, "Products.DailyAdReward: what is free must be Once"},
		{{"products.json", R"("DCRewardToken": 1)", R"("DCRewardToken": -1)"}, "Products.DailyChallengeReward.costs: the amount"},
		{{"products.json", "ClassicCardPack", "IronveilCardPacks"}, "Products.InitialPack.rewards: the wallet"},
		{{"quests.json", R"(["PlayGame"])", R"(["PlayGames"])"}, "QuestSettings.Daily.Quests.PlayMatches.StatKeys: there is no"},
		{{"quests.json", R"(["WinGame"])", R"(["WinStreak"])"}, "QuestSettings.Daily.Quests.WinMatches.StatKeys: there is no"},
		{{"quests.json", "PlayMatches", "Dance"}, "QuestSettings.Daily.Quests.Dance: there is no QuestArt record"},
		{{"quests.json", "PlayMatches", "Dance"}, R"(QuestSettings.Daily.Quests.Dance: there is no text "Dance.Description")"},
		{{"quests.json", R"("Slots": 3)", R"("Slots": 0)"}, "QuestSettings.Daily.Slots: must be above 0"},
		{{"quests.json", R"("PlayMatches": {"extends": "@DailyQuest",)", R"("PlayMatches": {)"},
			"QuestSettings.Daily.Quests.PlayMatches: QuestDetails must"},
		{{"feats.json", "Hero:1", "Hero:Harrow"}, "AchievementsSettings.Achievements.SteadyHand.StatKeys: there is no"},
		{{"daily.json", R"("Rewards": [)", R"("Rewards": [["@Packs"],)"}, "DailyRewards.Rewards: needs 1 to 7 days"},
		{{"daily.json", R"("Card": [)", R"("Card": [-)"}, "DailyStore.Costs.Card: must not be below 0"},
		{{"daily.json", R"("TokenRewards": [)", R"("TokenRewards": [1,)"}, "DailyStore.TokenRewards: needs three entries"},
		{{"daily.json", R"("@Packs")", R"({"RandomRewardKey": "Luck", "Quantity": 1})"}, "DailyRewards.Rewards[4]: the wallet"},
		{{"seasons.json", R"("$next": "5")", R"("$next": "6")"}, "RankedSeason.TierSettings.default.4.CompletionRewards: the"},
		{{"seasons.json", R"("RequiredPoints": )", R"("RequiredPoints": 9)"},
			"RankedSeason.TierSettings.default.0.StepRewards: the"},
		{{"bosses.json", "Payday", "Holiday"}, R"(GameEvents.Bosses.Settings.Dreadplimp.Stages.0: there is no effect "Holiday")"},
		{{"bosses.json", R"("BossName")", R"("CardLimits": {"Puffling": 1}, "BossName")"},
			"GameEvents.Bosses.Settings.Dreadplimp.CardLimits: no screen"},
		{{"bosses.json", R"("Stages": {)", R"("Stages": {"3": {"BossId": "MilitaryPlimp", "CompletionScore": 1},)"},
			"GameEvents.Bosses.Settings.Dreadplimp: the game shows 3 stages"},
		{{"bosses.json", R"({"0": [], "1")", R"({"1": [], "2")"},
			"GameEvents.Bosses.Settings.Dreadplimp.Stages.1.SkullEffects: skulls count from 0"},
		{{"bosses.json", R"({"0": []})", R"({"0": [], "1": []})"},
			"GameEvents.Bosses.Settings.Dreadplimp.Stages.0.SkullEffects: skulls count from 0, and DreadPlimpArmouredCore has 1"},
		{{"calendar.json", R"("Thunder"])", R"("Sleet"])"}, R"(Calendar.storms.turns: there is no storm set "Sleet")"},
		{{"calendar.json", "2025-01-06", "06.01.2025"}, R"(Calendar.firstDay: "06.01.2025" is no date)"},
		{{"calendar.json", R"("days": 28)", R"("days": 0)"}, "Calendar.seasons.days: "},
		{{"calendar.json", R"({"tierSettings": "default"}, )", ""},
			"Calendar.seasons.turns: season 1 would pay AvatarKiteFlyer, the prize of another"},
		{{"maintenance.json", R"("Maintenance": [)", R"("Maintenance": [{"start": "2026-03-14 06:00", "end": "2026-03-14"})"},
			"Maintenance: must end after it starts"},
		{{"maintenance.json", R"("Maintenance": [)", R"("Maintenance": [{"start": "at six", "end": "2026-03-14"})"},
			"Maintenance[0].start: "},
		{{"creators.json", R"("Creators": {)", R"("Creators": {"QUAY SIDE": "Quayside Cards")"}, "Creators.QUAY SIDE: needs"},
		{{"inbox.json", "FAIRWINDS", "fair-winds"}, "Gifts.fair-winds: a code is made of capitals and digits"},
		{{"inbox.json", R"("WelcomeLetter")", R"("ClubNight")"}, R"(Letters.ClubNight: there is no text "ClubNight.Title")"},
		{{"inbox.json", "Letter.jpg", "Letters.jpg"},
			R"(Letters.WelcomeLetter.banner: there is no picture "WelcomeLetters.jpg")"},
		{{"strangers.json", "00:01:00", "30"}, R"(Strangers.shortestMatch: "30" is no length of time)"},
	};
	// Building the content is enough to throw; nothing has to be read from it.
	for (const auto& [edit, message] : cases)
		EXPECT_THAT([&] { EditedContent({edit}); }, testing::ThrowsMessage<JsonError>(HasSubstr(edit.file + ": " + message)));

	constexpr const char* kKey = "RandomSuperRareCard";
	// The key is renamed in both files so that they still agree with each other, and the missing
	// name text is what remains to complain about. With two files edited, the expected part leaves
	// out the file name.
	EXPECT_THAT([] { EditedContent({{"packs.json", kKey, "ClubCard"}, {"reward_lines.json", kKey, "ClubCard"}}); },
		testing::ThrowsMessage<JsonError>(HasSubstr(R"(CompletionRewards: there is no text "ClubCard.Name")")));

	// Here the mistake is in the game data and the files stay as shipped: a campaign step gets a
	// bankId whose product is paid only once.
	const GameData twice(
		R"({"StarterCampaign2_Step6": {"kind": "StarterCampaignLevelStep", "bankId": "PyralisStarter"}})", GameData::Shipped());
	EXPECT_THAT(
		[&] { EditedContent({}, twice); }, testing::ThrowsMessage<JsonError>(HasSubstr("Products.PyralisStarter: is paid once")));
}

// The records below exist only in the game data, and no file is edited. Whatever the content knows
// about their prices and rewards must come from the record itself and from the general price
// tables.
TEST(EconomyContent, NewRecordsHaveProductsWithoutAnEntry)
{
	// Mistmite gets another rarity, size and set than the Puffling it extends, so a value wrongly
	// taken from Puffling would show in the checks below.
	const GameData data(R"({
		"Mistmite": {"extends": "Puffling", "cardRarity": "UltraRare", "plimpType": "Large", "cardSet": "Ironveil"},
		"Kestrel": {"extends": "Harrow"},
		"PetOwlet": {"kind": "PetCosmeticObject", "purchased": true},
		"LunetReward1": {"kind": "CampaignRewardStep", "bankId": "FirstChest"},
		"LunetReward2": {"kind": "CampaignRewardStep", "bankId": "PyralisStarter"},
		"Sparks": {"kind": "PlayableDeck", "rewardBankId": "Sparks"}
	})",
		GameData::Shipped());
	const auto content = EditedContent({}, data);
	const auto catalogue = FromJsonText<VessaBankData>(content->catalogueText);
	const Prices& prices = content->prices;

	const std::vector<CraftingCost> crafting = catalogue.GetCardCraftingCost(CardId::Mistmite);
	ASSERT_EQ(crafting.size(), 1);
	// The kind of token follows from plimpType "Large", and the amount from the rarity UltraRare.
	EXPECT_EQ(crafting[0].currency->name, "LargePlimpToken");
	EXPECT_EQ(crafting[0].cost, *prices.crafting.Find(Rarity::UltraRare));
	EXPECT_EQ(catalogue.GetProductOverUTReward("Card_Mistmite"), *prices.spareCard.Find(Rarity::UltraRare));

	EXPECT_EQ(catalogue.GetHeroDuziviRudidCost(HeroId::Kestrel), prices.hero);
	EXPECT_GT(catalogue.GetHeroLevelXpCost(HeroId::Kestrel, kHeroLevelCap), 0);
	// The cap is the last level with a price. One above it must give kNoCost rather than a price
	// or zero.
	EXPECT_EQ(catalogue.GetHeroLevelXpCost(HeroId::Kestrel, kHeroLevelCap + 1), VessaBankData::kNoCost);
	EXPECT_TRUE(content->FindProduct("LevelKestrel_15")->rewards.Find(kCosmetics)->contains("AltKestrelHeroCard01"));
	// A record with "purchased" set is enough to put the cosmetic on sale.
	EXPECT_TRUE(catalogue.Find("Cosmetic_PetOwlet")->forSale);

	// FirstChest is written in no file, so the step's product brings the general reward for a
	// step.
	EXPECT_EQ(content->FindProduct("FirstChest")->rewards, prices.rewardStep);
	EXPECT_TRUE(content->FindProduct("PyralisStarter")->rewards.contains(kMisc)) << "a written product replaces the step's";
	// The id and the cost are both formed from rewardBankId: "Sparks" gives Purchase_LB_Sparks,
	// which costs one Claim_LB_Sparks and no money.
	EXPECT_EQ(content->FindProduct("Purchase_LB_Sparks")->costs, (Wallets{{kCurrencies, {{"Claim_LB_Sparks", 1}}}}));

	// A set's pack brings no card of another.
	EXPECT_TRUE(content->settings.CardPacks->Packs.contains("IronveilCardPack"));
	// Mistmite is UltraRare and yet expected under Rare: the draws know fewer grades than the
	// cards do, and Rare stands for the upper ones too. Common must not be empty, or the check
	// that Puffling is missing from it would prove nothing.
	const auto& roll = *content->settings.TryGetCardRollWeights("IronveilCardPack");
	EXPECT_TRUE(roll.Find(Orvel::ZuvCardRarity::Rare)->contains("Mistmite"));
	EXPECT_FALSE(roll.Find(Orvel::ZuvCardRarity::Common)->empty());
	EXPECT_FALSE(roll.Find(Orvel::ZuvCardRarity::Common)->contains("Puffling"));
}

TEST(EconomyContent, GivesNothingAwayThatNoStepPays)
{
	const EconomyContent& content = EconomyContent::Shipped();
	// These are the products that follow from records alone. Leaving out their ids below keeps
	// only what exists because somebody wrote it in a file.
	const Products made = MakeProducts(content.prices, content.data);
	std::vector<std::string> free;
	for (const auto& [id, product] : content.products) {
		// An entry that replaces a made product is left out as well, because its id is among the
		// made ones. What remains can be had by anybody for nothing, so a new free product must be
		// added to the list below on purpose.
		if (product.forSale && product.costs.empty() && !made.contains(id))
			free.push_back(id);
	}
	EXPECT_THAT(free,
		testing::UnorderedElementsAre(
			"InitialPack", "AdventurePack", "DailyAdReward", "ChangeOfPaceFeat", "NoAdditivesNecessaryFeat"))
		<< "What else is here is no step's bankId: anybody can have it, and the step that was meant pays the usual money.";
}

// A written entry is laid over the product made from the record, field by field. The expected
// product is the shipped one with a single field changed, and comparing the JSON texts covers the
// fields that the entry did not mention.
TEST(EconomyContent, AnExceptionKeepsWhatItLeavesOut)
{
	// Hero_Harrow is here only to show that such an entry is accepted; nothing below looks at it.
	const auto content = EditedContent({{"products.json", R"("Products": {)", R"("Products": {
		"Hero_Kestrel": {"costs": {"Currencies": {"DuziviRudid": 500}}}, "Cosmetic_CardBackFrost": {"forSale": false},
		"CraftCard_Mistmite": {"forSale": false}, "Hero_Harrow": {"forSale": false},)"}});
	Local::Product hero = *EconomyContent::Shipped().FindProduct("Hero_Kestrel");
	// The whole costs are replaced, so no other currency may be left from the made price.
	hero.costs = {{kCurrencies, {{kDuziviRudid, 500}}}};
	EXPECT_EQ(ToJsonText(*content->FindProduct("Hero_Kestrel")), ToJsonText(hero));
	Local::Product cosmetic = *EconomyContent::Shipped().FindProduct("Cosmetic_CardBackFrost");
	cosmetic.forSale = false;
	EXPECT_EQ(ToJsonText(*content->FindProduct("Cosmetic_CardBackFrost")), ToJsonText(cosmetic));

	GameData::Shipped().Install();
	// A card that cannot be crafted has no cost at all: the list is empty, and there is no entry
	// with a price of zero.
	EXPECT_TRUE(FromJsonText<VessaBankData>(content->catalogueText).GetCardCraftingCost(CardId::Mistmite).empty());
}

TEST(EconomyContent, RareDrawsHaveTheChancesThatTheStoreStatesAndEveryCardCanBeCrafted)
{
	const EconomyContent& content = EconomyContent::Shipped();
	const AllData& records = content.data.All();
	// Sums the weights by the rarity on the card's own record, because the draw itself is listed
	// under Rare alone. A rarity without cards counts as 0, since operator[] creates it.
	std::map<Rarity, float> chances;
	for (const auto& [card, weight] : *content.settings.TryGetCardRollWeights("DailyCardCrate")->Find(Orvel::ZuvCardRarity::Rare))
		chances[records.allCardsData.allCards.Find(card)->cardRarity] += weight;
	// In percent and in the order Rare, SuperRare, UltraRare, which the vector below must follow.
	const std::vector<int32_t>& stated = content.settings.DailyStore->RareChances;
	EXPECT_THAT((std::vector{chances[Rarity::Rare], chances[Rarity::SuperRare], chances[Rarity::UltraRare]}),
		testing::Pointwise(testing::FloatNear(0.01), stated));

	GameData::Shipped().Install();
	const auto catalogue = FromJsonText<VessaBankData>(content.catalogueText);
	for (const CardData* card : records.allCardsData.allCards) {
		const std::vector<CraftingCost> costs = catalogue.GetCardCraftingCost(card->DataId);
		// One price for a card that players can have, and none for any other.
		EXPECT_EQ(costs.size(), card->availableToPlayer ? 1 : 0) << card->name;
		// The token in which the price is stated needs its own Convert_ product, or universal
		// tokens could not be turned into it.
		EXPECT_TRUE(costs.empty() || catalogue.Find("Convert_" + costs[0].currency->name)) << card->name;
	}
}

// A "Rare" draw is worth what its three rarities cost to craft, by their chances.
TEST(EconomyContent, ALargerCrateIsNoWorseBuy)
{
	const EconomyContent& content = EconomyContent::Shipped();
	const auto& crafting = content.prices.crafting;
	const Orvel::DailyStoreSettings& store = *content.settings.DailyStore;
	// Still a hundred times too large, because the chances are percentages. With prices of 100,
	// 200 and 400 and chances of 70, 20 and 10 this is 7000 + 4000 + 4000 = 15000, which the
	// division by 100.0 below makes 150 for a draw.
	const int64_t rare = *crafting.Find(Rarity::Rare) * store.RareChances[0] +
		*crafting.Find(Rarity::SuperRare) * store.RareChances[1] + *crafting.Find(Rarity::UltraRare) * store.RareChances[2];
	// Starts at 0 so that the first slot has nothing to beat. Each later slot must bring at least
	// as much for a coin as the one before it, and an equal value is allowed.
	double before = 0;
	for (int slot = 0; slot < 3; ++slot) {
		const auto& cards = store.CardPackContents[slot];
		const double worth = *cards.Find(Orvel::ZuvCardRarity::Common) * *crafting.Find(Rarity::Common) +
			*cards.Find(Orvel::ZuvCardRarity::UnCommon) * *crafting.Find(Rarity::UnCommon) +
			*cards.Find(Orvel::ZuvCardRarity::Rare) * rare / 100.0;
		// The contents and the costs are matched by slot, so both lists must have the same order.
		const double perCoin = worth / store.CardsDuziviRudidCosts()->at(slot);
		EXPECT_GE(perCoin, before) << slot;
		before = perCoin;
	}
}

TEST(EconomyContent, NothingIsSoldThatALevelBringsFree)
{
	const EconomyContent& content = EconomyContent::Shipped();
	int earned = 0;
	for (const auto& [id, product] : content.products) {
		// Null for a product that is no level and for a level without cosmetics; both are skipped.
		const Wallet* cosmetics = product.level ? product.rewards.Find(kCosmetics) : nullptr;
		if (!cosmetics)
			continue;
		for (const auto& [cosmetic, count] : *cosmetics) {
			// The cosmetic must have a product, which is read without a check for null, and that
			// product must not be for sale.
			EXPECT_FALSE(content.FindProduct("Cosmetic_" + cosmetic)->forSale) << cosmetic;
			++earned;
		}
	}
	// Guards against a loop that found nothing and therefore passed.
	EXPECT_GE(earned, 9) << "each hero's avatar at least";
}

TEST(EconomyContent, NoPrizeOfALadderIsSold)
{
	const EconomyContent& content = EconomyContent::Shipped();
	for (const auto& [key, tiers] : content.settings.RankedSeason->TierSettings) {
		for (const auto& [number, tier] : tiers) {
			// A tier without completion rewards counts as an empty list. The wallets are not const
			// because operator[] below adds an empty cosmetics wallet where there is none.
			Wallets prizes = RewardsOf(tier.CompletionRewards.value_or(Orvel::RewardLines()));
			for (const auto& [cosmetic, count] : prizes[kCosmetics]) {
				const Product* product = content.FindProduct("Cosmetic_" + cosmetic);
				// Unlike a cosmetic from a level, a prize may have no product at all; it only must
				// not be on sale.
				EXPECT_FALSE(product && product->forSale) << cosmetic << ": its record must extend @SeasonPrize";
			}
		}
	}
}

TEST(EconomyContent, TheChallengesTablesNameAllRecordsAndNeverDrawTheBossesArena)
{
	GameData::Shipped().Install();
	const DailyChallengeSettings& challenge = EconomyContent::Shipped().settings.DailyChallenge;
	DailyChallengeRoll::ReportMissingEntries(challenge);
	// The roll is decided by the number of the day, so a hundred days are a sample of what the
	// weights can bring. A weight for the bosses' map would sooner or later show up here.
	for (int day = 0; day < 100; ++day)
		EXPECT_NE(DailyChallengeRoll::Of(challenge, day).value().map->name, BossSetup::kMapName);
}

// Collects the text keys of feats, medals, seasons and letters first and looks them all up in one
// loop at the end. Quests are checked on the way, because their texts must also state the right
// number.
TEST_F(LocalServicesTest, WhatTheEconomyNamesHasTextsAndBanners)
{
	const EconomyContent& content = EconomyContent::Shipped();
	const AllData& records = content.data.All();
	Texts keys;
	for (const auto* kind : {&content.settings.QuestSettings->Daily, &content.settings.QuestSettings->Weekly}) {
		for (const auto& [id, quest] : kind->Quests) {
			const std::string text = TableTextSource::English().GetText(id + ".Description");
			// The spaces around the number matter: a goal of 3 must not be found in a text that
			// says 30. Whoever changes the goal has to change the English text with it.
			EXPECT_THAT(text, HasSubstr(fmt::format(" {} ", quest->RequiredStatIncrement)));
		}
	}
	for (const FeatData* feat : records.allFeatData.allFeatData)
		keys.insert(keys.end(), {feat->artData->featName, feat->artData->featDescription});
	for (const MedalData* medal : records.allMedalData.allMedals)
		keys.insert(keys.end(), {medal->locsPrefix, medal->locsSuffix});
	// Seasons count from 1, so three seasons need Season1Title to Season3Title.
	for (int season = 1; season <= content.seasonCount; ++season)
		keys.push_back(fmt::format("Season{}Title", season));
	for (const auto& [key, letter] : content.letters) {
		keys.insert(keys.end(), {key + ".Title", key + ".Description"});
		// The banner is fetched from the running services, so it must really be served and not
		// just be named.
		EXPECT_EQ(Download("appdocs/21/assets/assets/" + letter.banner).status, 200) << letter.banner;
	}
	for (const std::string& key : keys)
		EXPECT_TRUE(TableTextSource::English().ContainsKey(key)) << key;
}
