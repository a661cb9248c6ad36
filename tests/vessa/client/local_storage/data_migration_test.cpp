/*
 * Builds a device folder in the older layout, with an index file that maps players to folders
 * named by GUID, and loads it through the player service. The first load copies a player's save
 * into the new layout if it is worth more than the one there, and the next load removes the old
 * files.
 */
#include "engine/system/files.h"
#include "support/services/test_device.h"

using namespace Vessa::Client;

namespace {

// A device that still has the first folder layout.
struct OldDevice : TestDevice {
	template <class T>
	void Put(const std::string& path, T content, int saveCount = 1, Passwords passwords = {}) const
	{
		File<T> file(FileSystemStorage::CreateStorage(root + path, FileSystemStorage::Strategy::Basic), passwords);
		// Saving adds one, so the count starts one lower to end at the number asked for.
		file.header.saveCount = saveCount - 1;
		file.SetContentAndSave(content);
	}

	void PutSave(const std::string& inFolder, int level, int saveCount) const
	{
		Put(inFolder + "/Profile.save", TestSave{level}, saveCount, service.Options()->passwordGeneratorForPlayerSaves);
	}

	const std::string root = folder.path + "/vessa/";
	const std::string guest = Guid::NewGuid().ToString();
};

using Index = OrderedMap<std::string, std::string>;

TEST(DataMigration, CopiesWhatIsWorthItAndTidiesUpAtTheNextLoad)
{
	// The save counts of the old and the new file, and whether the old one wins.
	const std::tuple<int, int, bool> cases[] = {{12, 0, true}, {12, 3, false}, {51, 49, true}, {50, 10, false}, {60, 50, false}};
	for (const auto& [oldCount, newCount, isCopied] : cases) {
		OldDevice device;
		device.Put("player-index-STAGING", Index{{"current", device.guest}});
		device.PutSave(device.guest, 1, oldCount);
		if (newCount > 0)
			device.PutSave("STAGING/current", 2, newCount);

		device.Load();
		EXPECT_EQ(device.Level(), isCopied ? 1 : 2) << oldCount << " against " << newCount;
		// The save count travels with the copy instead of starting again.
		EXPECT_EQ(device.service.LoadPlayerDataFile()->header.saveCount, isCopied ? oldCount : newCount);
		device.Load();
		EXPECT_EQ(Files::ListEverything(device.root), Vessa::Texts{"STAGING"});
	}
}

TEST(DataMigration, OnePlayersMigrationLeavesAnothersSaveAlone)
{
	FakeServices::Install();
	OldDevice device;
	const std::string member = Guid::NewGuid().ToString();
	device.Put("player-index-STAGING", Index{{"current", device.guest}, {"a@b.c", member}});
	device.PutSave(device.guest, 1, 5);
	device.PutSave(member, 2, 5);

	// The first load migrates and the second tidies up, both for the current player. The other
	// player's old folder must still be there when that player loads.
	device.Load();
	device.Load();
	EXPECT_EQ(Outcome(device.service.Load(TestDevice::TokenOf("a@b.c")))->Data().value().level, 2);
}

TEST(DataMigration, ADamagedIndexIsRebuiltFromTheFolders)
{
	OldDevice device;
	device.folder.Write("vessa/player-index-STAGING", "junk");
	device.PutSave(device.guest, 4, 5);
	// The folder name is no GUID, so it must not be taken for a player's, although its level is
	// the higher one.
	device.PutSave("no-guid", 9, 5);
	device.Load();
	EXPECT_EQ(device.Level(), 4);
}

} // namespace
