/*
 * Damages the database file of stopped services in several ways and checks what the next start
 * makes of it: take the copy, refuse to start, or begin afresh where the options allow it. The
 * recovery outcome tells which way was taken, and an account made beforehand shows whether the
 * data came back. The copy lies beside the file with ".copy" added to its name, and a file that
 * was replaced is kept under a name with ".damaged".
 */
#include "engine/system/files.h"
#include "support/local_services/local_services_test.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace Local;
using Outcome = Recovery::Outcome;

namespace {

class DatabaseBackupTest : public LocalServicesTest {
protected:
	// The services stop, something happens to their file, and they start again.
	void RestartAfter(const std::function<void()>& accident)
	{
		// The services must have let go of the file before it is touched. If the new start throws,
		// the stopped services stay in place, and their options can still be read.
		Services().Stop();
		accident();
		wire->services = LocalServices::Start(Services().options);
	}

	void Overwrite(size_t position, size_t length) const
	{
		Bytes bytes = Files::Read(file);
		// Nothing checks the range, so position and length have to lie within the file.
		std::fill_n(bytes.begin() + position, length, uint8_t(0x5a));
		Files::Write(file, bytes);
	}

	bool Knows(const TestAccount& account) { return Ask(account, "user/current").error.empty(); }

	std::vector<std::string> Damaged() const
	{
		std::vector<std::string> names = Files::ListFiles(servicesFolder.path);
		std::erase_if(names, [](const std::string& name) { return name.find(".damaged") == name.npos; });
		return names;
	}

	const std::string file = Services().database.path;
	const TestAccount ada = SignUp("Ada");
	const LogCapture log;
};

} // namespace

TEST_F(DatabaseBackupTest, ADamagedFileGivesWayToTheCopyOfTheLastStop)
{
	constexpr size_t kPage = 4096;
	const std::pair<const char*, std::function<void()>> accidents[] = {
		{"its beginning is lost", [&] { Overwrite(0, 100); }},
		{"pages are lost", [&] { Overwrite(2 * kPage, 7 * kPage); }},
		{"it is cut", [&] { std::filesystem::resize_file(file, 5 * kPage); }},
		{"it is empty", [&] { Files::Write(file, {}); }},
		{"it is gone", [&] { Files::Delete(file); }},
	};
	for (const auto& [what, accident] : accidents) {
		RestartAfter(accident);
		EXPECT_EQ(Services().recovery.outcome, Outcome::CopyTaken) << what;
		EXPECT_TRUE(Knows(ada)) << what;
		PassTime(1min);
	}
	EXPECT_EQ(log.Count("has taken its place"), 5);
	// There are five accidents but only four damaged files, because a deleted file leaves nothing
	// to set aside.
	EXPECT_EQ(Damaged().size(), 4);

	RestartServices();
	EXPECT_EQ(Services().recovery.outcome, Outcome::NotNeeded);
}

TEST_F(DatabaseBackupTest, WithoutACopyOnlyTheOwnServicesOfAPlayerStartAfresh)
{
	const auto loseBoth = [&] {
		Overwrite(0, 100);
		Files::Write(file + ".copy", AsBytes("junk"));
	};
	EXPECT_THROW(RestartAfter(loseBoth), DatabaseError);

	// The failed start has left the old services in place, so their options serve again with one
	// permission added.
	Options options = Services().options;
	options.mayStartAfresh = true;
	wire->services = LocalServices::Start(options);
	EXPECT_EQ(Services().recovery.outcome, Outcome::StartedAfresh);
	EXPECT_FALSE(Knows(ada));
	EXPECT_EQ(Damaged().size(), 1);
}

TEST(FirstStart, MayHaveBeenKilledBeforeItWroteAnything)
{
	const TemporaryFolder folder;
	Options options = TestServices::QuickOptions();
	options.folder = folder.path;
	folder.Write(LocalServices::kDatabaseName, "");
	const auto services = LocalServices::Start(options);
	// An empty file without a copy counts as a first start, whereas the same file beside a copy
	// was replaced by it above.
	EXPECT_EQ(services->recovery.outcome, Outcome::NotNeeded);
	services->Stop();
}

TEST_F(DatabaseBackupTest, TheCopyIsRenewedOnceADayButNeverFromADamagedFile)
{
	const auto copied = [&] { return Files::Read(file + ".copy"); };
	// A half-made copy left behind must not keep the next one from being made.
	Files::Write(file + ".copy.new", AsBytes("left by a process that was killed"));
	RestartServices();
	StepFrames(2);
	const Bytes first = copied();
	SignUp("Bob");
	PassTime(23h);
	StepFrames(2);
	// Bob is missing from the copy after 23 hours. Two hours later the day is over, and the copy
	// changes.
	EXPECT_EQ(copied(), first);
	PassTime(2h);
	StepFrames(2);
	const Bytes second = copied();
	EXPECT_NE(second, first);

	RestartAfter([&] {
		Overwrite(2 * 4096, 4096);
		// Copying has to fail before it touches the good copy, which the start that follows
		// depends on.
		EXPECT_THROW(Database(file).CopyTo(file + ".copy", Database::Syncing::Careless), DatabaseError);
	});
	EXPECT_EQ(Services().recovery.outcome, Outcome::CopyTaken);
	EXPECT_THAT(Files::ListEverything(servicesFolder.path), testing::Not(testing::Contains(testing::HasSubstr(".new"))));
}
