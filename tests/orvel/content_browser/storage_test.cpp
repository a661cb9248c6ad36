/*
 * Checks an encoding that turns text into unreadable bytes and back, its use on files, and a cache
 * of transactions kept in one file per player. The cache tests share a fixture that collects
 * logged errors, because the cache reports a damaged file or a failed write there and still
 * returns a result. Time stamps and last ids tell a caller where its next fetch has to begin.
 */
#include "engine/system/crypto.h"
#include "engine/system/files.h"
#include "orvel/config.h"
#include "orvel/content_browser/accolade_storage.h"
#include "orvel/content_browser/deployment.h"
#include "orvel/content_browser/encoded_storage.h"
#include "support/full_disk.h"
#include "support/support.h"

#include <gmock/gmock.h>

using namespace Orvel;
using namespace Orvel::AccoladeTransactionStorage;
using namespace Orvel::EncodedStorage;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

TEST(EncodedStorage, KeepsItsFormatAndRefusesWhatIsDamaged)
{
	// Worked out with other tools.
	const Bytes stored = Finish(Encode("gold gold gold é"));
	// The text takes 17 bytes in UTF-8 but its encoded form only 16, so a scheme that keeps one
	// byte for each byte cannot match.
	EXPECT_EQ(ToHex(stored), "7dd5c0e2ebf7bf0c19fe26bb56ae9b3c");
	EXPECT_EQ(Finish(Encode("")).size(), 16u);
	// The random bytes become 80,000 hex digits, a text long enough to need many blocks.
	for (const std::string& text : {std::string(), std::string("é"), ToHex(Crypto::RandomBytes(40'000))})
		EXPECT_EQ(Finish(Decode(Finish(Encode(text)))), text);

	// One missing byte is enough for a refusal, and so is input with no bytes at all.
	EXPECT_THROW(Finish(Decode({stored.begin(), stored.end() - 1})), UnreadableData);
	EXPECT_THROW(Finish(Decode({})), UnreadableData);
	// The key is looked up when decoding, so changing its last character makes even the intact
	// bytes unreadable.
	ContentBrowserDeployment::Current().storageKey.back() = '0';
	EXPECT_THROW(Finish(Decode(stored)), UnreadableData);
}

TEST(EncodedStorage, OnlyWritingMakesFolders)
{
	const TemporaryFolder folder;
	const std::string path = Files::Join(folder.path, "a/b/file");
	// A missing file gives an empty result instead of an exception, and asking for it must not
	// create a/b.
	EXPECT_FALSE(Finish(DecodeFromFile(path)));
	EXPECT_TRUE(Files::ListEverything(folder.path).empty());
	EncodeToFile(path, "the first text, which is the longer");
	// The second text is shorter, so a write that did not replace the whole file would leave a
	// tail of the first.
	EncodeToFile(path, "second");
	EXPECT_EQ(Finish(DecodeFromFile(path)), "second");
}

class AccoladeCache : public testing::Test {
protected:
	AccoladeCache()
	{
		Config::Initialize({.LogError = [this](const std::string& line) { errors.push_back(line); }});
	}

	Vessa::Texts errors;
};

TEST_F(AccoladeCache, MergesByIdForEachPlayer)
{
	// Adding nothing still stamps the cache time but writes no file.
	Finish(Add({}, "u"));
	EXPECT_EQ(LastCacheTime("u"), Clock::UtcNow());
	EXPECT_FALSE(Files::FileExists(GetCacheFilePath("u")));

	Finish(Add({{.Id = 2}, {.Id = 5, .Quantity = 1}}, "u"));
	// Id 5 is already cached with Quantity 1, so the incoming 9 is ignored. The result is sorted
	// from the highest id down: 7, 5, 3, 2.
	const Transactions merged = Finish(Add({{.Id = 3}, {.Id = 5, .Quantity = 9}, {.Id = 7}}, "u"));
	EXPECT_EQ(merged, (Transactions{{7}, {5}, {3}, {2}}));
	EXPECT_EQ(merged.at(1).Quantity, 1);
	EXPECT_EQ(ToJsonText(Finish(GetCachedTransactions("u"))), ToJsonText(merged));
	EXPECT_EQ(Finish(GetLastAccoladeTransactionId("u")), 7);
	EXPECT_EQ(Finish(GetLastAccoladeTransactionId("other")), -1);
	EXPECT_EQ(LastCacheTime("other"), DateTime());
	EXPECT_THAT(errors, ElementsAre());

	EXPECT_THAT(GetCacheFilePath("u"), testing::EndsWith("/Orvel/u/accoladeDataCache"));
	// The user id becomes a folder in the cache path, so names that would lead to another folder
	// are refused.
	for (const char* userId : {"", ".", "..", "../u", "/u"})
		EXPECT_THROW(Finish(Add({{1}}, userId)), std::invalid_argument) << userId;
}

TEST_F(AccoladeCache, AFileThatLostRecordsIsFetchedAgainFromTheStart)
{
	Finish(Add({{7}}, "u"));
	Files::Write(GetCacheFilePath("u"), AsBytes("damaged"));
	EXPECT_EQ(Finish(Add({{8}}, "u")), Transactions{{8}});
	EXPECT_THAT(errors, ElementsAre(StartsWith("AccoladeTransactionStorage.GetCachedTransactions failed reading cached data! ")));
	// Record 7 is lost, and a last id of 8 would hide that. The cache therefore answers as if it
	// were empty, which lets the caller fetch 7 and 8 again.
	EXPECT_EQ(LastCacheTime("u"), DateTime());
	EXPECT_EQ(Finish(GetLastAccoladeTransactionId("u")), -1);

	Finish(Add({{7}, {8}}, "u"));
	EXPECT_EQ(Finish(GetCachedTransactions("u")), (Transactions{{8}, {7}}));
}

TEST_F(AccoladeCache, AFailedWriteKeepsTheOldFile)
{
	Finish(Add({{1}}, "u"));
	// Held in an optional so that the disk can be freed before the file is read back below.
	std::optional<FullDisk> fullDisk(std::in_place);
	const Transactions merged = Finish(Add({{2}}, "u"));
	fullDisk.reset();
	EXPECT_EQ(merged, (Transactions{{2}, {1}}));
	EXPECT_THAT(errors, ElementsAre(StartsWith("AccoladeTransactionStorage.Add failed writing cache file! ")));
	EXPECT_EQ(Finish(GetCachedTransactions("u")), Transactions{{1}});
	// The caller got both records, but the last id follows the file, so 2 will be fetched again.
	EXPECT_EQ(Finish(GetLastAccoladeTransactionId("u")), 1);
}

} // namespace
