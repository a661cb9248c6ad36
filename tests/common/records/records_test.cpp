/*
 * Checks records found through the installed data store, and tables of keys and texts read from
 * CSV text or a folder.
 */
#include "common/records/asset_singleton.h"
#include "common/records/text_table.h"
#include "support/support.h"

namespace {

struct Settings : AssetSingleton<Settings> {};

REGISTER_KINDS(Settings);

TEST(AssetSingleton, FollowsTheInstalledStoreAndNeverOutlivesIt)
{
	EXPECT_EQ(Settings::Instance(), nullptr);
	{
		DataStore store;
		store.Install();
		// An installed store without such a record gives null too.
		EXPECT_EQ(Settings::Instance(), nullptr);
		store.LoadText(R"({"Mine": "Settings"})");
		EXPECT_EQ(Settings::Instance(), &store.Get<Settings>("Mine"));
	}
	EXPECT_EQ(Settings::Instance(), nullptr);
}

TEST(TextTable, ReadsLinesOfKeyAndText)
{
	// Mixes a byte order mark, three kinds of line ending and lines to be skipped: comments, and
	// those lacking a comma, key or text.
	const char* text = "\xEF\xBB\xBF"
					   "quoted,\"one, two\",\r\n"
					   "// comment,ignored\r"
					   " spaced ,a \"\"b\"\" c\n"
					   "\n,\nno comma\nempty,\nquotes,\"\"\n,keyless\n"
					   "quoted,second\n"
					   "lines,up\\ndown";
	// The first "quoted" wins within one text, and doubled quotes inside an unquoted text stay
	// doubled.
	EXPECT_EQ(LocalizationUtils::ReadAsCSV(text),
		(TextTable{{"quoted", "one, two"}, {" spaced ", "a \"\"b\"\" c"}, {"lines", "up\ndown"}}));
}

// Programs without a screen must see the texts that the localisation manager would give.
TEST(TextTable, OfAFoldersFilesTheLaterWins)
{
	const TemporaryFolder folder;
	folder.Write("a.csv", "Yes,Aye\nNo,No");
	folder.Write("more/b.csv", "Yes,Yes");
	folder.Write("notes.txt", "No,Nay");
	// The subfolder's file counts as later, and notes.txt is not read.
	EXPECT_EQ(LocalizationUtils::ReadFolder(folder.path), (TextTable{{"Yes", "Yes"}, {"No", "No"}}));
}

} // namespace
