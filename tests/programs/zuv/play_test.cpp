#include "support/shell.h"
#include "support/support.h"

#include <filesystem>
#include <fmt/format.h>

namespace {

// Stands in for the real one. Its program prints the sources that it was made from, and how often something was built. Like
// Ninja, it does not see that an old file is new here.
constexpr const char* kCMake = R"sh(#!/bin/sh
mkdir -p build/release/bin
printf 'temporaries_built:\nCMAKE_HOME_DIRECTORY:INTERNAL=%s\n' "$PWD" >build/release/CMakeCache.txt
touch build/release/build.ninja build/release/.ninja_log build/release/bin/zuv_server
[ "$1" = --build ] || exit 0
echo >>builds
echo echo "$(find src -name '*.cpp' -newermt 2002-01-01 -exec grep -H '' {} + | sort | xargs)" "$(wc -l <builds)" >build/release/bin/zuv
chmod +x build/release/bin/zuv
)sh";

} // namespace

TEST(Play, BuildsAfterEachChangeAndOnlyThen)
{
	if (!std::filesystem::exists("/var/lib/dpkg/status"))
		GTEST_SKIP() << "Only Debian tells of newer libraries";

	const TemporaryFolder folder;
	for (const std::string name : {"play", "scripts/prepare.sh"}) {
		folder.Write(name, "");
		std::filesystem::copy(
			TestPath("../" + name), folder.path + "/" + name, std::filesystem::copy_options::overwrite_existing);
	}
	for (const char* name :
		{"CMakeLists.txt", "CMakePresets.json", "cmake/targets.cmake", "content/cards.json", "scripts/packages.txt"})
		folder.Write(name, "");
	folder.Write("src/old.cpp", "first\n");
	std::filesystem::permissions(folder.Write("tools/cmake", kCMake), std::filesystem::perms::owner_all);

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
	};
	for (const auto& [change, output] : steps)
		EXPECT_EQ(
			OutputOf(fmt::format("cd '{}' && {} && PATH=\"$PWD/tools:$PATH\" ./play 2>errors", folder.path, change)), output)
			<< change;
}
