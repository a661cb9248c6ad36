#include "support/shell.h"
#include "support/support.h"

#include <filesystem>
#include <fmt/format.h>

namespace {

// Stands in for the real one. Its program prints the sources that it was made from, and how often something was built. Like
// Ninja, it does not see that an old file is new here.
constexpr const char* kCMake = R"sh(#!/bin/sh
mkdir -p build/release/bin
printf 'temporaries_built:\nCMAKE_ROOT:INTERNAL=/usr\nCMAKE_HOME_DIRECTORY:INTERNAL=%s\n' "$PWD" >build/release/CMakeCache.txt
touch build/release/build.ninja build/release/.ninja_log build/release/bin/zuv_server
[ "$1" = --build ] || exit 0
echo >>builds
echo echo "$(find src -name '*.cpp' -newermt 2002-01-01 -exec grep -H '' {} + | sort | xargs)" "$(wc -l <builds)" >build/release/bin/zuv
chmod +x build/release/bin/zuv
)sh";

// Two tests fail in the first flavour, and the build of the last is never ready.
constexpr const char* kCTest = R"sh(#!/bin/sh
[ "$2" != build/debug ] || kill "$(cat test_process)"
[ "$2" = build/release ] || exit 0
mkdir -p "$2/Testing/Temporary"
printf '3:wire\n12:rules_2\n' >"$2/Testing/Temporary/LastTestsFailed.log"
exit 8
)sh";

// Lists what it was asked to do, and knows how large a package is.
constexpr const char* kApt = R"sh(#!/bin/sh
echo "$1 $3" >>asked
echo 'Need to get 99.5 MB/120 MB of archives.'
echo 'After this operation, 1,300 MB of additional disk space will be used.'
)sh";

// A copy of what ./play reads, with a folder for stand-ins.
struct PlayFolder : TemporaryFolder {
	PlayFolder()
	{
		// Written empty first because copying makes no folders, and scripts/ has to exist before
		// prepare.sh can go there.
		for (const std::string name : {"play", "test", "scripts/prepare.sh"}) {
			Write(name, "");
			std::filesystem::copy(TestPath("../" + name), path + "/" + name, std::filesystem::copy_options::overwrite_existing);
		}
		// These need only exist, so they stay empty until a test changes one.
		for (const char* name :
			{"CMakeLists.txt", "CMakePresets.json", "cmake/targets.cmake", "content/cards.json", "scripts/packages.txt"})
			Write(name, "");
		Write("src/old.cpp", "first\n");
		AddTool("cmake", kCMake);
	}

	void AddTool(const std::string& name, const std::string& script) const
	{
		std::filesystem::permissions(Write("tools/" + name, script), std::filesystem::perms::owner_all);
	}

	// The change runs in the folder just before ./play, and if it fails, ./play does not start.
	// Messages go to the file "errors", so the result holds only what was printed to standard
	// output.
	std::string PlayAfter(const std::string& change, int status = 0) const
	{
		return OutputOf(fmt::format("cd '{}' && {} && PATH=\"$PWD/tools:$PATH\" ./play 2>errors", path, change), status);
	}
};

} // namespace

TEST(Play, BuildsAfterEachChangeAndOnlyThen)
{
	if (!std::filesystem::exists("/var/lib/dpkg/status"))
		GTEST_SKIP() << "Only Debian tells of newer libraries";

	const PlayFolder folder;

	const std::pair<const char*, const char*> steps[] = {
		{"true", "src/old.cpp:first 1\n"},
		{"true", "src/old.cpp:first 1\n"},
		{"echo '{}' >content/cards.json", "src/old.cpp:first 1\n"},
		{"echo other >src/old.cpp && touch -d 2001-01-01 src/old.cpp", "src/old.cpp:other 2\n"},
		{"cp -p src/old.cpp src/new.cpp", "src/new.cpp:other src/old.cpp:other 3\n"},
		{"mv src/new.cpp src/newer.cpp", "src/newer.cpp:other src/old.cpp:other 4\n"},
		{"rm src/old.cpp", "src/newer.cpp:other 5\n"},
		{"touch src/newer.cpp", "src/newer.cpp:other 6\n"},
		{"echo bash >scripts/packages.txt", "src/newer.cpp:other 7\n"},
		{"rm build/release/bin/zuv", "src/newer.cpp:other 8\n"},
		{"true", "src/newer.cpp:other 8\n"},

		// As after an upgrade to the next Debian.
		{"sed -i s,=/usr$,=/gone, build/release/CMakeCache.txt && touch build/release/outdated", "src/newer.cpp:other 9\n"},
		{"[ ! -e build/release/outdated ]", "src/newer.cpp:other 9\n"},
	};
	for (const auto& [change, output] : steps)
		EXPECT_EQ(folder.PlayAfter(change), output) << change;
}

TEST(Play, TestsTheOtherFlavoursAfterAFailureAndNamesItAtTheEnd)
{
	const PlayFolder folder;
	folder.AddTool("ctest", kCTest);
	// The name leads out of tools, so this lands in the folder's scripts, where it does nothing
	// and succeeds.
	folder.AddTool("../scripts/format.sh", "#!/bin/sh\n");
	const std::string start = "cd '" + folder.path + "' && PATH=\"$PWD/tools:$PATH\" && ";
	EXPECT_THAT(OutputOf(start + "./test --help"), testing::StartsWith("Installs what is missing"));
	const std::string output = OutputOf(start + "echo $$ >test_process && exec ./test", 1);
	EXPECT_THAT(output, testing::HasSubstr("Testing (sanitised)"));
	// The numbers in ctest's list are dropped: 3:wire and 12:rules_2 are named as wire and
	// rules_2.
	EXPECT_THAT(output, testing::HasSubstr("see above.\nrelease: wire rules_2\ndebug: stopped before its end\033[0m\n"));
}

TEST(Play, NamesTheRoomThatIsMissingBeforeItInstallsAnything)
{
	if (!std::filesystem::exists("/var/lib/dpkg/status"))
		GTEST_SKIP() << "Only Debian's packages are installed";

	const PlayFolder folder;
	folder.AddTool("apt-get", kApt);
	folder.AddTool("sudo", "#!/bin/sh\n[ \"$1\" = -n ] || exec \"$@\"\n");
	folder.AddTool("df", "#!/bin/sh\necho '  Avail Mounted on'\necho '    480 /a disk'\n");
	// ./play has to fail with exit code 1 and print nothing to standard output. What it says is
	// read from the file "errors".
	const auto errorsAfter = [&](const char* change) {
		EXPECT_EQ(folder.PlayAfter(change, 1), "");
		return OutputOf("cat '" + folder.path + "/errors'");
	};
	EXPECT_THAT(
		errorsAfter("true"), testing::HasSubstr("120 MB are missing on the disk of /a disk: 600 MB are needed there, and 480"));
	// With 480 MB free, 1521 missing means 2001 needed. That is 1401 more than the 600 before,
	// which covers the 99.5 MB still to be fetched and the 1,300 MB that they unpack to.
	EXPECT_THAT(errorsAfter("echo no-such-package >scripts/packages.txt"), testing::HasSubstr("1521 MB are missing"));
	// With --print-uris apt-get only tells what it would fetch, so a real installation would show
	// up here as a further line. The space after "update" stands before a third argument that was
	// not given.
	EXPECT_EQ(OutputOf("cat '" + folder.path + "/asked'"), "update \ninstall --print-uris\n");
}
