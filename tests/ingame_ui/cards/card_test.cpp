/*
 * Checks what a card's face shows: artwork, fitted text, numbers, keywords, cost and attached
 * infos. Cards are built from shipped data, changed through their variables and read back from
 * their texts and sprites. One test walks through every card in several languages and lays them
 * out on sheets for screenshots; the others compare a card before and after a change.
 */
#include "engine/app/survey.h"
#include "engine/graphics/image.h"
#include "ingame_ui/cards/card_fixture.h"

namespace {

using CardTest = CardViewTest;

// Adds the language as a parameter, so the same walk over all cards runs once for each one listed
// below.
class CardInLanguage : public CardViewTest, public testing::WithParamInterface<Language> {};

INSTANTIATE_TEST_SUITE_P(Shipped, CardInLanguage, testing::Values(Language::English, Language::Spanish_LATAM, Language::Japanese),
	[](const auto& row) { return ToString(row.param); });

TEST_P(CardInLanguage, EveryShippedCardHasAWholeFaceWhoseTextCanBeRead)
{
	Finish(LocalizationManager::Instance().UpdateLanguageAsync(GetParam()));
	constexpr int kColumns = 7;
	constexpr int kOnASheet = 21;
	const Camera& camera = *Camera::Main();
	int count = 0;
	for (const CardData* data : AllData::Get().allCardsData.allCards) {
		if (data->Type() == CardType::None)
			continue;

		SCOPED_TRACE(data->name);
		const Cards::Card& card = Build(data->name);
		// Fills sheets of three rows of seven. Place 8, for example, is column 1 of row 1, at x =
		// 100 + 180 = 280 and y = 598 - 238 = 360.
		const int place = count++ % kOnASheet;
		const Vector3 point = {100.f + 180 * (place % kColumns), 598.f - 238 * (place / kColumns), 9.4f};
		HandTransform{camera.ScreenToWorldPoint(point), camera.Object().WorldRotation()}.ApplyTo(*card.graphics);

		EXPECT_TRUE(card.illistration->sprite);
		EXPECT_TRUE(card.cardBack->sprite);
		EXPECT_TRUE(card.cardClassIcon->sprite);
		EXPECT_EQ(card.transformContainer->Children().size(), 1u);
		// A brace left in the text would be a placeholder that nothing filled in.
		EXPECT_EQ(card.descriptionText->GetText().find('{'), std::string::npos);
		EXPECT_GE(card.descriptionText->FittedFontSize(), 13);
		for (const Text* text : Survey::ShownTexts(&card.Object()))
			EXPECT_FALSE(text->Overflows()) << text->PlainText();
		// The count has already gone up, so the first full sheet gives 21 / 21 = 1 as its number.
		// The cards are destroyed after the screenshot to clear the table for the next sheet.
		if (place == kOnASheet - 1) {
			Step();
			SaveScreenshot("cards_" + ToString(GetParam()) + std::to_string(count / kOnASheet));
			Find("table").DestroyChildren();
		}
	}
	Step();
	// The last sheet takes the number after the full ones: with 90 cards, 90 / 21 + 1 = 5.
	SaveScreenshot("cards_" + ToString(GetParam()) + std::to_string(count / kOnASheet + 1));
	// Without this, a card list that failed to load would pass, as the loop would check nothing.
	EXPECT_GT(count, 80);
}

TEST_F(CardTest, NumbersShowWhichWayTheyDifferFromThePrintedOnes)
{
	const int printed = Data("Puffling").StartingValue(VariableId::CurrentHealth);
	Cards::Card& card = Build("Puffling", {{VariableId::CurrentHealth, printed + 1}});
	const Text& health = NumberOf(card, "health");
	// The pair holds copies, so each look stays as it was when the card changes again.
	const auto shown = [&] { return std::pair(health.GetText(), health.color); };

	const auto raised = shown();
	card.UpdateVariable(VariableId::CurrentHealth, printed - 1);
	const auto lowered = shown();
	card.UpdateVariable(VariableId::CurrentHealth, printed);

	EXPECT_EQ(raised.first, std::to_string(printed + 1));
	EXPECT_GT(raised.second.g, raised.second.r);
	EXPECT_EQ(lowered.first, std::to_string(printed - 1));
	EXPECT_GT(lowered.second.r, lowered.second.g);
	// Back at the printed value, the number has to lose its tint and return to the default colour.
	EXPECT_EQ(shown(), std::pair(std::to_string(printed), Color()));
}

TEST_F(CardTest, TheTextFollowsItsNumbersButKeepsThePrintedKeywords)
{
	Cards::Card& power = Build("FallingFlowerpot");
	power.UpdateVariable(VariableId::DamageAmount, 77);
	EXPECT_NE(power.descriptionText->GetText().find("77"), std::string::npos);

	Cards::Card& plimp = Build("Hailstone");
	const std::string printed = plimp.descriptionText->GetText();
	// Losing the armour changes a number on the card, not the printed keyword, so the whole text
	// has to stay the same.
	plimp.UpdateVariable(VariableId::CurrentArmor, 0);
	EXPECT_NE(printed.find("Armour"), std::string::npos);
	EXPECT_EQ(plimp.descriptionText->GetText(), printed);

	const auto printsRevive = [](VariableMap variables) {
		return Build("Lingerling", std::move(variables)).descriptionText->GetText().find("Revive") != std::string::npos;
	};
	EXPECT_TRUE(printsRevive({}));
	// Revive is the exception: a card built with the value 0 no longer prints the keyword.
	EXPECT_FALSE(printsRevive({{VariableId::Revive, 0}})) << "it has come back already";
}

TEST_F(CardTest, ACardWithoutRulesShowsWhatIsSaidOfIt)
{
	EXPECT_NE(Build("Juggler").descriptionText->GetText().find("Three balls"), std::string::npos);
	// This card has rules of its own, so the line said about it must not appear.
	EXPECT_EQ(Build("Hailstone").descriptionText->GetText().find("Hard outside"), std::string::npos);
}

TEST_F(CardTest, AKeywordInTheTextItselfStandsOutToo)
{
	// The closing colour tag right behind each keyword shows that the highlight ends there and
	// doesn't run on into the text.
	const std::pair<const char*, const char*> cases[] = {
		{"MotherMonsoon", "Unique.</color>"}, {"Beekeeper", "Armour piercing</color>"}, {"TheLongNight", "Unique.</color>"}};
	for (const auto& [name, keyword] : cases)
		EXPECT_NE(Build(name).descriptionText->GetText().find(keyword), std::string::npos) << name;
}

TEST_F(CardTest, TheCostShowsItsCurrencyHoweverThatWasSet)
{
	const auto look = [](const Cards::Card& card) {
		return std::tuple(card.costIcon->sprite, card.usedCostIcon->sprite, card.extraResourcesText->color);
	};
	const auto gold = look(Build("Puffling"));
	EXPECT_NE(std::get<0>(gold), std::get<1>(gold));
	// Here the currency is set when the card is built, and further down it is changed on the
	// finished card. Both ways have to lead to the same look.
	Cards::Card& card = Build("Puffling", {{VariableId::CostsPlimptonium, 1}});
	const auto plimptonium = look(card);
	EXPECT_NE(std::get<0>(plimptonium), std::get<0>(gold));
	EXPECT_NE(std::get<1>(plimptonium), std::get<1>(gold));
	EXPECT_NE(std::get<2>(plimptonium), std::get<2>(gold));

	card.UpdateVariable(VariableId::CostsPlimptonium, 0);
	EXPECT_EQ(look(card), gold);
}

TEST_F(CardTest, AttachedInfosFollowThoseOfTheKeywordsAndComeOnce)
{
	const int64_t armour = AllInfoData::GetInfoObjecttWithName("Armor")->uniqueId;
	const int64_t fire = AllInfoData::GetInfoObjecttWithName("OnFire")->uniqueId;
	Cards::Card& card = Build("Hailstone");

	card.AddInfoObject(ObjectId(7), fire);
	card.AddInfoObject(ObjectId(8), armour);
	// Armour comes first although it was attached last, because the card's own keyword already
	// brings it. It is also listed only once.
	EXPECT_EQ(card.GetActiveInfos(false), (std::vector{armour, fire}));

	card.RemoveInfoObject(ObjectId(7));
	// Infos are removed by the id they were attached under, so taking 7 away leaves armour, still
	// listed once.
	EXPECT_EQ(card.GetActiveInfos(false), std::vector{armour});
}

TEST_F(CardTest, ABuildWhoseParentGoesGivesNoCard)
{
	// Without the delay the build would be finished before its parent could be destroyed.
	DelayLoads();
	const auto building = CardBuilder::Build({.data = &Data("Puffling")}, Find("table"));
	ASSERT_FALSE(building.IsDone());

	Find("table").Destroy();
	// Gives the delayed loads time to end, after which the build must finish with no card instead
	// of attaching one to a destroyed parent.
	Wait(1s);
	EXPECT_FALSE(building.Result());
}

} // namespace
