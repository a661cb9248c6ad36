/*
 * Checks how typed codes, names and addresses are cleaned or judged, how random names are built
 * and how game ids are read from a reply. Some tests change one field of a config or generator and
 * call again, so the order of their lines matters.
 */
#include "account_management/typed_input.h"

#include "account_management/account_calls.h"
#include "account_management/random_name_generator.h"
#include "settings/document/account_config.h"
#include "support/support.h"

namespace {

using namespace AccountScreens;
using testing::MatchesRegex;

TEST(TypedInput, CodesAreDashedAfterEveryFiveAndNeverAtTheEnd)
{
	AccountManagementConfig config;
	for (const auto& [code, shown] : std::vector<std::pair<std::string, std::string>>{{"  ", ""}, {"ABCDE", "ABCDE"},
			 {"ABCDEF", "ABCDE-F"}, {"AB-CDEFGHIJ-", "ABCDE-FGHIJ"}, {"ABCDEFGHIJKLMNOP", "ABCDE-FGHIJ-KLMNO-P"}})
		EXPECT_EQ(GetDashedLinkingCode(code, config), shown);
	// Twelve of the fourteen letters and digits stay: GH is cut, and the dashes are set anew.
	EXPECT_EQ(CleanLinkingCode("ab12-cd34 ef56gh", config), "AB12C-D34EF-56");

	config.LinkingCodeDashIndex = 0;
	EXPECT_EQ(GetDashedLinkingCode("ABC-DEFGH", config), "ABCDEFGH");
}

TEST(TypedInput, NamesLoseOtherSignsAndTheirEnd)
{
	const AccountManagementConfig config;
	EXPECT_EQ(CleanDisplayName("Zoë_Plays#1", config), "Zo_Plays1");
	// Signs are removed before the cut, so the two # use up none of the 14 places.
	EXPECT_EQ(CleanDisplayName("##Abcdefghij klmnopqrs", config), "Abcdefghij klm");
}

TEST(TypedInput, Addresses)
{
	AccountManagementConfig config;
	for (const char* address : {"ann@example.org", "Ann.B+zuv@Mail.Example.co.uk", "\"a b\"@example.org"})
		EXPECT_TRUE(IsValidEmailAddress(address, config)) << address;
	for (const char* address : {"", "ann", "ann@example", "ann@example.org.", "a..b@example.org", ".a@example.org", " a@bc.de"})
		EXPECT_FALSE(IsValidEmailAddress(address, config)) << address;

	// Without a pattern a looser check remains, which passes a double dot but not a dot at the
	// end.
	config.EmailValidationRegex.clear();
	EXPECT_TRUE(IsValidEmailAddress("a..b@c", config));
	EXPECT_FALSE(IsValidEmailAddress("a@c.", config));
}

TEST(RandomNames, DigitsFillUpToTheLimitsAndAreNeverZero)
{
	RandomNameGenerator generator({"Merry"}, {"Anchor"});
	for (int roll = 0; roll < 30; ++roll)
		EXPECT_THAT(generator.GetNewName(), MatchesRegex("MerryAnchor[1-9]{3}"));
	generator.MaxNumberCount = 1;
	EXPECT_THAT(generator.GetNewName(), MatchesRegex("MerryAnchor[1-9]"));
	// The words alone have 11 letters: they stay whole even above the limit, and only the digits
	// go.
	generator.MaxNameLength = 8;
	EXPECT_EQ(generator.GetNewName(), "MerryAnchor");
	EXPECT_THROW(RandomNameGenerator({"Merry"}, {}), std::invalid_argument);
}

TEST(UserGames, IdsAreSortedAndEachIsThereOnce)
{
	const UserGames reply = {{"app:20", "app:11", "app:7", "app:x", "ap:3", "app:"}};
	EXPECT_THAT(reply.GetGameIds(), testing::ElementsAre(7, 11));
}

} // namespace
