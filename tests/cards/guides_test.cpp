// The examples of the guides are read from the guides, and run.

#include "cards/real_match.h"
#include "engine/core/paths.h"

#include <gmock/gmock.h>

namespace {

using enum VariableId;
using testing::HasSubstr;
using testing::ThrowsMessage;

// The text starts at the line break after the opening fence, so the search for the closing fence
// cannot find the opening one again. In a guide without a json block both searches for the start
// give npos, and substr throws std::out_of_range.
std::string FirstExampleOf(std::string_view guide)
{
	const std::string text = ReadWholeFile(TestPath("../docs/" + std::string(guide)));
	const size_t start = text.find('\n', text.find("```json"));
	return text.substr(start, text.find("```", start) - start);
}

TEST(Guides, TheTriggerOfTheLanguageGuideStunsOnlySmallPlimps)
{
	RealMatch match(RealMatch::Options(),
		R"({"Scribe": {"extends": "Deckhand", "customTriggers": )" + FirstExampleOf("behaviours.md") + "}}");
	// Healths of 2 and 3 put the trigger's limit between them. Both dummies are on the board
	// before Scribe arrives.
	const auto& small = match.PlaceDummy(1, 2, 1);
	const auto& large = match.PlaceDummy(1, 3, 1);
	match.PlaceMonkey(0, "Scribe");
	EXPECT_TRUE(small.GetBool(IsStunned));
	EXPECT_FALSE(large.GetBool(IsStunned));
}

TEST(Guides, TheCardOfTheCardGuideHurtsWhenPopped)
{
	RealMatch match(RealMatch::Options(), "{" + FirstExampleOf("cards.md") + "}");
	const auto& enemy = match.PlaceDummy(1, 5, 1);
	auto& sneezle = match.PlacePlimp(0, "Sneezle");
	EXPECT_TRUE(sneezle.GetBool(HasCamo));
	// The enemy goes from 5 health to 3 once RunChecks is through, so the pop costs it 2.
	sneezle.SetValue(CurrentHealth, 0);
	match.sim.RunChecks();
	EXPECT_EQ(HealthOf(enemy), 3);
}

TEST(Guides, TheRecordsOfTheFormatGuideLoad)
{
	// The example is loaded over the essentials, not the shipped records, so it can lean only on
	// what those hold.
	const GameData data(FirstExampleOf("content.md"), GameData::Essentials());
	const CardData& fogling = data.store.Get<CardData>("Fogling");
	EXPECT_EQ(fogling.StartingValue(CurrentDelay), 3);
	EXPECT_EQ(fogling.StartingValue(HasCamo), 1);
	EXPECT_EQ(fogling.StartingValue(PlimptoniumModifier), 5000);
}

TEST(Guides, TheLoaderNamesTheSlipsOfANewCard)
{
	const std::pair<const char*, const char*> cases[] = {
		{R"("extends": "WarmSoup", "$effect": "@Damage")", "its amount from \"DamageAmount\""},
		{R"("extends": "WarmSoup", "$ai": {"extends": "@AiAlways", "$weight": "2 * (Y"})", "the expression \"2 * (Y\""},
		{R"("extends": ["@Camo", "Puffling"])", "\"Puffling\" says what this is, so it must come first"},
		{R"("extends": "WarmSoup", "$effect": "DestroyPlimps")", "did you mean \"DestroyPlimp\"?"},
	};
	for (const auto& [members, message] : cases) {
		// Loading sits in a lambda because ThrowsMessage has to make the call itself to catch the
		// exception. HasSubstr pins just a part of the message, so the words around it may change.
		const auto load = [&] { GameData(std::string("{\"Sneezle\": {") + members + "}}", GameData::Shipped()); };
		EXPECT_THAT(load, ThrowsMessage<std::exception>(HasSubstr(message)));
	}
}

} // namespace
