/*
 * Breaks saves in every strategy by failing disk calls, a full disk and killed processes, and
 * checks that a later load still finds a complete save. The program's own write, fsync and rename
 * share a countdown that makes one chosen call fail. The fixture runs each test once per strategy
 * and loads through a new file object, so results come from disk. A second suite on the same
 * fixture damages the latest file and expects the older copy.
 */
#include "engine/system/crypto.h"
#include "engine/system/files.h"
#include "support/full_disk.h"
#include "support/services/test_save.h"
#include "support/support.h"
#include "vessa/client/files/file.h"
#include "vessa/client/files/file_system_storage.h"

#include <fcntl.h>
#include <random>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Vessa::Client;
using Strategy = FileSystemStorage::Strategy;

namespace {

// Counts down with each call that changes the disk; the one that takes it to zero fails.
int callsUntilFailure = 0;

// Zero means that nothing is due to fail. With 3, two calls pass and the third fails, after which
// the counter rests at zero, so one arming gives one failure. The assignment to errno is nonzero
// and so also serves as the result.
bool FailsNow()
{
	return callsUntilFailure > 0 && --callsUntilFailure == 0 && (errno = EIO);
}

} // namespace

// These take the place of the C library's in this program.
extern "C" ssize_t write(int file, const void* bytes, size_t count)
{
	// Goes straight to the kernel, since calling write by name would come back to this function.
	return FailsNow() ? -1 : syscall(SYS_write, file, bytes, count);
}

extern "C" int fsync(int file)
{
	return FailsNow() ? -1 : syscall(SYS_fsync, file);
}

extern "C" int rename(const char* from, const char* to) noexcept
{
	// The C library's renameat is not replaced, and with AT_FDCWD it does what rename does.
	return FailsNow() ? -1 : renameat(AT_FDCWD, from, AT_FDCWD, to);
}

namespace {

class ASaveIsNeverLost : public testing::TestWithParam<Strategy> {
protected:
	auto Open() const { return FileStorage::Load<TestSave>(FileSystemStorage::CreateStorage(path, GetParam()), passwords); }
	int LoadedLevel() const { return Open()->content.value().level; }

	const Passwords passwords = std::make_shared<PlayerSavePasswordGenerator>(21);
	const TemporaryFolder folder;
	const std::string path = folder.path + "/Profile.save";
};

// That is: the first byte, the last flush, and each rename.
TEST_P(ASaveIsNeverLost, WhicheverCallOfTheWriteFails)
{
	const auto file = Open();
	int failures = 0;
	// Each round arms one later call. If a save makes four calls, rounds 1 to 4 fail and leave the
	// counter at zero; round 5 saves undisturbed, the counter stays above zero, and the loop ends.
	for (int call = 1; callsUntilFailure == 0; ++call) {
		// Runs with the counter at zero, so each round starts from a sound save of level 1.
		file->SetContentAndSave({1});
		callsUntilFailure = call;
		// The save either throws and leaves 1, or returns and must have stored 2. A failure that
		// it swallows is held to the second rule.
		int expected = 2;
		try {
			file->SetContentAndSave({2});
		} catch (const std::system_error&) {
			expected = 1;
			++failures;
		}
		EXPECT_EQ(LoadedLevel(), expected) << "call " << call;
	}
	// The last round left it armed, which would fail a disk call of some later test.
	callsUntilFailure = 0;
	EXPECT_GE(failures, 3);
}

TEST_P(ASaveIsNeverLost, OnAFullDisk)
{
	const auto file = Open();
	file->SetContentAndSave({1});
	const std::string cloudCopy = ToBase64(FileCodec::Encode(R"({"level":3})", passwords));
	{
		const FullDisk fullDisk;
		EXPECT_THROW(file->ReloadFromBinary(cloudCopy), std::system_error);
		EXPECT_EQ(file->content->level, 1);
		// Five failed attempts are more than the four revisions that are kept, so a failure that
		// used up a revision would push out the sound one.
		for (int attempt = 0; attempt < 5; ++attempt)
			EXPECT_THROW(file->SetContentAndSave({2}), std::system_error);
	}
	// Outlasts the pause of the timed backup, in case a failed save left something waiting to be
	// promoted.
	StepFor(20s, 1s);
	EXPECT_EQ(LoadedLevel(), 1);
}

// ZUV_KILLS sets how often.
TEST_P(ASaveIsNeverLost, WhenTheProcessIsKilled)
{
	using Level = std::atomic<int>;
	// Shared memory, because after fork an ordinary variable would be copied and the parent would
	// never see what the child saved.
	const std::unique_ptr<Level, void (*)(Level*)> lastSaved(
		new (mmap(nullptr, sizeof(Level), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Level(0),
		[](Level* shared) { munmap(shared, sizeof(Level)); });
	// Random data hardly compresses, so each save has thousands of bytes to write and a kill is
	// more likely to land inside it.
	Open()->SetContentAndSave({0, ToHex(Crypto::RandomBytes(4000))});

	std::mt19937 random(1);
	const int kills = getenv("ZUV_KILLS") ? atoi(getenv("ZUV_KILLS")) : 25;
	for (int round = 0; round < kills; ++round) {
		const auto file = Open();
		const int before = *lastSaved = file->content->level;
		const pid_t child = fork();
		ASSERT_GE(child, 0);
		if (child == 0) {
			// The child loops without end, so it must die with the parent if the test itself is
			// stopped.
			prctl(PR_SET_PDEATHSIG, SIGKILL);
			// With noexcept, an exception ends the child instead of unwinding into the test
			// runner's code, of which the child has a copy.
			[&]() noexcept {
				// lastSaved moves on only after Save has returned, so it names a level that has to
				// be on disk.
				for (;; *lastSaved = file->content->level) {
					++file->content->level;
					file->Save();
				}
			}();
		}

		// Once it has saved for the first time, it is always in the middle of a save.
		const bool isSaving = PollUntil([&] { return *lastSaved != before; });
		usleep(random() % 3000);
		kill(child, SIGKILL);
		waitpid(child, nullptr, 0);
		// Checked only after the child has been killed and reaped, so a failure here leaves no
		// process behind.
		ASSERT_TRUE(isSaving);
		// If lastSaved is 41, the disk may hold 41, or 42 when the kill fell between the end of
		// the write and the update of lastSaved. A negative difference is a lost save.
		const int ahead = LoadedLevel() - *lastSaved;
		ASSERT_TRUE(ahead == 0 || ahead == 1) << "kill " << round << " left the save " << ahead << " ahead";
	}
}

INSTANTIATE_TEST_SUITE_P(
	, ASaveIsNeverLost, testing::Values(Strategy::Basic, Strategy::TimedBackup, Strategy::ReplaceOnDispose, Strategy::Revisions));

using ASaveWithABackup = ASaveIsNeverLost;

// The alias gives the same fixture a second suite name, so that it can be instantiated for just
// the strategies whose older copy must step in for Profile.save.
TEST_P(ASaveWithABackup, SurvivesEveryCutAndEveryFlippedBit)
{
	Open()->SetContentAndSave({1, "before"});
	Open()->SetContentAndSave({2, "latest"});
	const std::string whole(AsText(Files::Read(path)));
	const auto loaded = [&](const std::string& damaged) {
		folder.Write("Profile.save", damaged);
		return ToJsonText(Open()->content);
	};
	const std::string before = R"({"level":1,"notes":"before"})";
	const LogCapture log;

	// Starts at length 0, so an empty file must also give way to the older copy. The many loads in
	// a row must not use that copy up.
	for (size_t length = 0; length < whole.size(); ++length)
		ASSERT_EQ(loaded(whole.substr(0, length)), before) << "cut at " << length;

	// Most of the header may change without harm to the content.
	for (size_t bit = 0; bit < whole.size() * 8; ++bit) {
		// Bit 19, for example, is in byte 2 with the mask 1 << 3 = 8.
		std::string flipped = whole;
		flipped[bit / 8] ^= 1 << bit % 8;
		const std::string content = loaded(flipped);
		ASSERT_TRUE(content == before || content == R"({"level":2,"notes":"latest"})") << "bit " << bit << ": " << content;
	}
}

TEST_P(ASaveWithABackup, SurvivesAReadError)
{
	Open()->SetContentAndSave({1});
	Open()->SetContentAndSave({2});

	// Like a file on a bad sector, this one opens and then fails to read.
	Files::Delete(path);
	// Opening this succeeds, but nothing is mapped at address 0, so reading from the start gives
	// EIO.
	std::filesystem::create_symlink("/proc/self/mem", path);
	const LogCapture log;
	EXPECT_EQ(LoadedLevel(), 1);
	EXPECT_EQ(log.Count("Input/output error"), 1);
}

INSTANTIATE_TEST_SUITE_P(, ASaveWithABackup, testing::Values(Strategy::TimedBackup, Strategy::ReplaceOnDispose));

} // namespace
