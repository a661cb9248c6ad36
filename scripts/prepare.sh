# Shared by ./play and ./test: installs what is missing and builds. Sourced from the top of the tree.

# Left to itself, the shell goes on after Ctrl+C when what it waited for ended well just then.
trap 'exit 130' INT

say() { printf '\033[1m==> %s\033[0m\n' "$*" >&2; }
fail() { printf '\033[1;31m%s\033[0m\n' "$*" >&2; exit 1; }

[[ $PWD != *[][\\\#\;\"\|\<\>[:cntrl:]]* ]] ||
	fail "Nothing can be built in $PWD: the names of its folders may not contain any of # ; \" | < > [ ] \\ or a tab. Rename them, and start again."

# Shows the lines that come in, each in place of the one before, when somebody is watching. Reads on after Ctrl+C, which apt heeds
# only between packages.
show_progress() {
	local line width
	trap 'printf "\r\n" >&2; say "Stopping as soon as no package is left half installed"' INT
	width=$(tput cols 2>/dev/null || echo 80)
	while IFS= read -r line; do
		[ ! -t 2 ] || printf '\r\033[K%.*s' "$((width - 1))" "$line" >&2
	done
	[ ! -t 2 ] || printf '\r\033[K' >&2
}

# Systems newer than Debian 13 have no clang 19 any more, and do well with their own.
missing_packages() {
	local own=
	{ apt-cache show clang-19 | grep . || ! apt-cache show clang | grep '^Version: 1:[2-9]'; } &>/dev/null || own='s/-19//'
	sed 's/#.*//' scripts/packages.txt | tr -s ' ' '\n' | sed "$own" |
		grep -vxFf <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p') || true
}

# With the words before it, such as sudo, from as_root. Waits for whoever else is installing, and then shows only what went wrong.
apt_get() {
	local log waits=
	log=$(mktemp)
	until "${as_root[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get "$@" 2>&1 | tee -i "$log" | show_progress; do
		if ! grep -q '^E: Could not get lock' "$log"; then
			# A package says what is the matter just before dpkg complains of it.
			grep -vE '^(Selecting|Preparing|Unpacking|Get:)' "$log" | awk '{ line[NR] = $0 }
				!first && /^(dpkg: error|E:|Err:)/ { first = NR }
				END { for (i = (first ? first : NR) - 9; i <= NR; i++) if (i > 0) print line[i] }' >&2
			rm "$log"
			return 1
		fi
		[ -n "$waits" ] || say "Another program is installing packages; waiting for it to end"
		waits=yes
		sleep 2
	done
	rm "$log"
}

# require_room [FOLDER MEGABYTES]...: fails where a disk has less, and says how much is missing. Several folders may share one disk.
require_room() {
	local missing
	missing=$(while [ $# -gt 0 ]; do
		echo "$2 $(df -m --output=avail,target "$1" | tail -n 1)"
		shift 2
	done | awk '
		{ needed = $1; free = $2; sub(/^ *[0-9]+ +[0-9]+ +/, ""); sum[$0] += needed; room[$0] = free }
		END {
			for (disk in sum)
				if (sum[disk] > room[disk])
					printf "%d MB are missing on the disk of %s: %d MB are needed there, and %d MB are free. ",
						sum[disk] - room[disk], disk, sum[disk], room[disk]
		}')
	[ -z "$missing" ] || fail "${missing}Make room, and start again."
}

# How many megabytes apt would fetch and unpack for these packages.
packages_size() {
	LC_ALL=C apt-get install -y --print-uris --no-install-recommends -o Debug::NoLocking=1 "$@" 2>/dev/null | tr -d , | awk '
		function megabytes(number, unit) { return int(number * (unit ~ /^k/ ? 0.001 : unit ~ /^G/ ? 1000 : unit ~ /^M/ ? 1 : 0) + 1) }
		/^Need to get/ { sub(/\/.*/, ""); fetched = megabytes($4, $5) }
		/^After this operation.* used/ { unpacked = megabytes($4, $5) }
		END { print fetched + 0, unpacked + 0 }'
}

# install_packages [MEGABYTES]: makes sure that the build, too, will have so much room.
install_packages() {
	local build_size=${1:-0}
	[ -w . ] || fail "You may not write to $PWD, where the game is built. Copy all of it to a folder of your own, and start it there."
	[ -z "$(find build -maxdepth 2 ! -writable -print -quit 2>/dev/null)" ] ||
		fail "Some of $PWD/build is not yours, as after a start with sudo. Take it back, and start again: sudo chown -R $(id -un) '$PWD/build'"
	if ! command -v dpkg-query >/dev/null; then
		say "This is not Debian: assuming that the equivalents of scripts/packages.txt are installed"
		return
	fi

	local missing as_root=()
	missing=$(missing_packages | xargs)
	if [ -z "$missing" ]; then
		require_room . "$build_size"
		return
	fi

	say "Installing $missing"
	if [ "$(id -u)" != 0 ]; then
		# Asked whether it may, sudo wants a password even from those who need none.
		command -v sudo >/dev/null && { sudo -n true 2>/dev/null || sudo -v; } ||
			fail "No rights to install packages. Have an administrator run: apt-get install --no-install-recommends $missing"
		as_root=(sudo)
	fi
	apt_get update -q || say "The package lists could not be refreshed; trying with the old ones"
	missing=$(missing_packages | xargs)
	local fetched unpacked
	read -r fetched unpacked < <(packages_size $missing)
	require_room /var/cache/apt "$fetched" /usr "$unpacked" . "$build_size"
	apt_get install -y -q --no-install-recommends $missing ||
		fail "The packages could not be installed; see above. Still needed: $missing"
}

# Where it cannot write, as in a home that belongs to somebody else, ccache would compile nothing.
can_cache() {
	local folder
	folder=$(ccache -k cache_dir 2>/dev/null) || return 0
	mkdir -p "$folder/tmp" 2>/dev/null && [ -w "$folder/tmp" ]
}

# The compiler refuses a precompiled header once a package has replaced a file that went into it. Ninja sees nothing, as that file
# comes with its own, older date. One from the future says only that the clock was set back. Fails when there was nothing to drop.
drop_outdated_headers() (
	cd "$1"
	outdated=$(find . -name '*.pch' -printf '%P\n' | while IFS= read -r header; do
		ninja -t deps "$header" | grep -o '/usr/.*' | tr '\n' '\0' |
			find -L -files0-from - -cnewer "$header" ! -newerct now -printf "$header\n" -quit 2>/dev/null
	done)
	[ -n "$outdated" ] && rm $outdated
)

# build FLAVOUR TARGET..., into build/FLAVOUR. The flavours are the presets of CMakePresets.json.
build() {
	local folder="build/$1"
	mkdir -p build
	{
		flock -n 9 || { say "Waiting for a build that has begun already"; flock 9; }
		say "Building ${*:2} ($1)"

		# What was configured without the check in cmake/toolchain.cmake may be for a compiler that it refuses, and a folder
		# that was moved still names its old place. After an upgrade to the next Debian, which brings another CMake, the cache
		# names headers that may be gone.
		grep -qs "^temporaries_built:" "$folder/CMakeCache.txt" &&
			grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt" &&
			[ -e "$(sed -n 's/^CMAKE_ROOT:INTERNAL=//p' "$folder/CMakeCache.txt")" ] || rm -rf "$folder"

		# Ninja goes by a file's own date, and one that was unpacked or moved here may be older than what was made before it came.
		[ ! -f "$folder/.ninja_log" ] ||
			find -L CMakeLists.txt cmake src tests benchmarks -type f -cnewer "$folder/.ninja_log" ! -newer "$folder/.ninja_log" \
				-exec touch {} + || true

		can_cache || export CCACHE_DISABLE=1
		[ -f "$folder/build.ninja" ] || cmake --preset "$1" >/dev/null || fail "The build could not be configured; see above."
		local make=(cmake --build "$folder" --target "${@:2}" --parallel "$(build_jobs)")
		"${make[@]}" || {
			drop_outdated_headers "$folder" && say "Packages were upgraded since the last build, and that may be all that is wrong: building anew" && "${make[@]}"
		} || fail "The build failed; see above."
	} 9>build/lock
}

# One job for each core, as long as each can have a gigabyte of memory.
build_jobs() {
	awk -v cores="$(nproc)" '/^MemAvailable/ { n = int($2 / 1048576); print (n < 1 ? 1 : n < cores ? n : cores) }' /proc/meminfo
}
