/*
 * Feeds card texts through the converter and compares the result with what should be shown. {Name}
 * takes a card variable and [name] an extra value, either with an optional number format, and
 * keywords switched on by the variables go in front of a description. The first tests work on the
 * text itself, the later ones look it up by key.
 */
#include "data/card_text_converter.h"

#include "common/records/text_source.h"
#include "common/text/format.h"
#include "support/support.h"

namespace {

using enum VariableId;
using namespace CardTextConverter;

const VariableMap kVariables = {{DamageAmount, 3}, {CurrentHealth, 7}};
const Extras kExtras = {{"count", 2}, {"most", 5}};

TEST(CardTextConverter, FillsPlaceholdersAndDropsClosingStops)
{
	// White space at the end goes first, then the stops, so "... \n" vanishes but the space in
	// "Heal 3 ." stays. A variable can be named by number, as {14} for CurrentHealth, and :00 pads
	// 7 to 07.
	const std::pair<const char*, const char*> cases[] = {
		{"Deal {DamageAmount} damage.", "Deal 3 damage"},
		{"Heal {DamageAmount}... \n", "Heal 3"},
		{"Heal {DamageAmount} .", "Heal 3 "},
		{"{CurrentHealth:00}, {CurrentHealth} and {14}", "07, 7 and 7"},
		{"{} and [] are text, {DamageAmount} and [count] not", "{} and [] are text, 3 and 2 not"},
		{"{open\n}", "{open\n}"},
		{"Draw [count:00] cards", "Draw 02 cards"},
		{"[Draw [count] cards]", "[Draw 2 cards]"},
		{"[count] to [most]", "2 to 5"},
		{"{DamageAmount}枚引く。", "3枚引く"},
		{"...", ""},
	};
	for (const auto& [text, expected] : cases)
		EXPECT_EQ(ConvertText(text, "Key", kVariables, &kExtras), expected);

	// Without extras, brackets are plain text. The unlocalized variant also keeps its closing
	// stop.
	EXPECT_EQ(ConvertText("Draw [count] cards", "Key", kVariables), "Draw [count] cards");
	EXPECT_EQ(ConvertUnLocalizedString("Deal {DamageAmount}.", kVariables), "Deal 3.");
}

TEST(CardTextConverter, OneBadPlaceholderIsLoggedAndUndoesItsPass)
{
	// Brackets are filled before braces, and a pass that meets one bad placeholder hands back the
	// text it was given. So [gone] leaves [count] unfilled, yet {DamageAmount} still becomes 3.
	// The log shows the text as the failing pass received it, its closing stop already gone.
	const struct {
		const char* text;
		const char* expected;
		const char* logged;
	} cases[] = {
		{"{DamageAmount} {damageAmount}.", "{DamageAmount} {damageAmount}", "{DamageAmount} {damageAmount}"},
		{"[count] {HealAmount}", "2 {HealAmount}", "2 {HealAmount}"},
		{"{:00}", "{:00}", "{:00}"},
		{"{DamageAmount:Q}", "{DamageAmount:Q}", "{DamageAmount:Q}"},
		{"[count] [gone] {DamageAmount}", "[count] [gone] 3", "[count] [gone] {DamageAmount}"},
	};
	for (const auto& [text, expected, logged] : cases) {
		const LogCapture log;
		EXPECT_EQ(ConvertText(text, "Key", kVariables, &kExtras), expected);
		EXPECT_EQ(log.Messages(LogSeverity::Error).at(0), "Error in locs: Key - " + std::string(logged));
	}

	const LogCapture log;
	EXPECT_EQ(ConvertUnLocalizedString("{Nothing}.", kVariables), "{Nothing}.");
	EXPECT_EQ(log.Count("Error in string {Nothing}."), 1);
}

// No texts are installed, so every keyword shows as its key.
TEST(CardTextConverter, PutsKeywordsInFrontInAFixedOrder)
{
	// "Can't Attack" needs an IsAttacker of 0, and CanAttack then changes it: 1 gives "Doesn't
	// Attack", -1 nothing. A CurrentShield of -1 still shows its keyword.
	const std::pair<VariableMap, const char*> cases[] = {
		{{{CanAttack, 0}, {HasCamo, 0}}, ""},
		{{{IsAttacker, 0}}, "Can't Attack"},
		{{{IsAttacker, 0}, {CanAttack, 1}}, "Doesn't Attack"},
		{{{IsAttacker, 0}, {CanAttack, -1}}, ""},
		{{{IsAttacker, 1}, {IsDefender, 1}, {DefenderDamage, 0}}, "DefendingNoDamage.Name"},
		{{{IsAttacker, 0}, {IsDefender, 1}, {IsTemporary, 1}, {Immobile, 1}, {CurrentArmor, 2}, {CurrentShield, -1}, {MustPop, 1},
			 {Revive, 1}, {Regrow, 1}, {HasCamo, 1}, {IsUndead, 1}, {Detect, 1}},
			"Detect.Name. Undead.Name. Camo.Name. Revive.Name. Immobile.Name. MustPop.Name. Regrow.Name. IsArmored.Name. "
			"Shield.Name. Temporary.Name. Defending.Name. Can't Attack"},
	};
	for (const auto& [variables, expected] : cases)
		EXPECT_EQ(ConvertDescription("Missing", variables), expected);
}

TEST(CardTextConverter, LooksUpTemplatesAndTheirParameters)
{
	// Extra parameters are keys themselves: {0} becomes the text of Foe. That step also turns the
	// doubled braces into single ones, which the variable pass then fills with 3.
	const TableTextSource texts(TextTable{{"Hit", "Deal {DamageAmount}."}, {"Give", "Give {0} {{DamageAmount}} gold."},
		{"Foe", "your foe"}, {"Camo.Name", "Camo"}});
	texts.Install();
	const VariableMap variables = {{DamageAmount, 3}, {HasCamo, 1}};
	const std::vector<std::string> foe = {"Foe"};

	EXPECT_EQ(ConvertDescription("Hit", variables), "Camo. Deal 3");
	EXPECT_EQ(ConvertDescription("Give", variables, {.showKeywords = false, .extraParams = foe}), "Give your foe 3 gold");
	// With parameters given, {DamageAmount} in single braces is taken for one of them and fails.
	EXPECT_THROW(ConvertDescription("Hit", variables, {.showKeywords = false, .extraParams = foe}), FormatException);
	EXPECT_EQ(ConvertTitle("Hit", variables), "Deal 3");
	EXPECT_EQ(ConvertTitle("Missing", variables), "");
	EXPECT_EQ(ConvertTitle("Missing", variables, nullptr, false), "Missing");
}

TEST(CardTextConverter, SaysSomeThingsInAMatchOnly)
{
	// Outside a match the marked part goes along with its tags; inside, only the tags go.
	const TableTextSource texts(TextTable{{"Echo", "It works twice<match> ({DamageAmount} left)</match>."}});
	texts.Install();
	EXPECT_EQ(ConvertDescription("Echo", kVariables), "It works twice");
	EXPECT_EQ(ConvertDescription("Echo", kVariables, {.inMatch = true}), "It works twice (3 left)");
}

} // namespace
