# Shared by ./play and ./test: installs what is missing and builds. Sourced from the top of the tree.

# Left to itself, the shell goes on after Ctrl+C when what it waited for ended well just then.
trap 'exit 130' INT

say() { printf '\033[1m==> %s\033[0m\n' "$*" >&2; }
fail() { printf '\033[1;31m%s\033[0m\n' "$*" >&2; exit 1; }

# Shows the lines that come in, each in place of the one before, when somebody is watching.
show_progress() {
	local line width
	width=$(tput cols 2>/dev/null || echo 80)
	while IFS= read -r line; do
		[ ! -t 2 ] || printf '\r\033[K%.*s' "$((width - 1))" "$line" >&2
	done
	[ ! -t 2 ] || printf '\r\033[K' >&2
}

missing_packages() {
	sed 's/#.*//' scripts/packages.txt | tr -s ' ' '\n' |
		grep -vxFf <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p') || true
}

# With the words before it, such as sudo, from as_root. Waits for whoever else is installing, and then shows only errors.
apt_get() {
	local log waits=
	log=$(mktemp)
	until "${as_root[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get "$@" 2>&1 | tee "$log" | show_progress; do
		if ! grep -q '^E: Could not get lock' "$log"; then
			grep '^E:' "$log" >&2
			rm "$log"
			return 1
		fi
		[ -n "$waits" ] || say "Another program is installing packages; waiting for it to end"
		waits=yes
		sleep 2
	done
	rm "$log"
}

install_packages() {
	[ -w . ] && { [ ! -e build ] || [ -w build ]; } ||
		fail "You may not write to $PWD or its folder build, where the game is built. Copy all of it to a folder of your own, and start it there."
	if ! command -v dpkg-query >/dev/null; then
		say "This is not Debian: assuming that the equivalents of scripts/packages.txt are installed"
		return
	fi

	local missing as_root=()
	missing=$(missing_packages | xargs)
	[ -n "$missing" ] || return 0

	say "Installing $missing"
	if [ "$(id -u)" != 0 ]; then
		# Asked whether it may, sudo wants a password even from those who need none.
		command -v sudo >/dev/null && { sudo -n true 2>/dev/null || sudo -v; } ||
			fail "No rights to install packages. Have an administrator run: apt-get install $missing"
		as_root=(sudo)
	fi
	apt_get update -q || say "The package lists could not be refreshed; trying with the old ones"
	apt_get install -y -q --no-install-recommends $missing ||
		fail "The packages could not be installed; see above. Still needed: $missing"
}

# Where it cannot write, as in a home that belongs to somebody else, ccache would compile nothing.
can_cache() {
	local folder
	folder=$(ccache -k cache_dir 2>/dev/null) || return 0
	mkdir -p "$folder/tmp" 2>/dev/null && [ -w "$folder/tmp" ]
}

# build FLAVOUR TARGET..., into build/FLAVOUR. The flavours are the presets of CMakePresets.json.
build() {
	local folder="build/$1"
	mkdir -p build
	{
		flock -n 9 || { say "Waiting for a build that has begun already"; flock 9; }
		say "Building ${*:2} ($1)"

		# What was configured without the check in cmake/toolchain.cmake may be for a compiler that it refuses, and a folder
		# that was moved still names its old place.
		grep -qs "^temporaries_built:" "$folder/CMakeCache.txt" &&
			grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt" || rm -rf "$folder"

		# Ninja goes by a file's own date, and one that was unpacked or moved here may be older than what was made before it came.
		[ ! -f "$folder/.ninja_log" ] ||
			find -L CMakeLists.txt cmake src tests benchmarks -type f -cnewer "$folder/.ninja_log" ! -newer "$folder/.ninja_log" \
				-exec touch {} + || true

		can_cache || export CCACHE_DISABLE=1
		[ -f "$folder/build.ninja" ] || cmake --preset "$1" >/dev/null || fail "The build could not be configured; see above."
		cmake --build "$folder" --target "${@:2}" --parallel "$(build_jobs)" || fail "The build failed; see above."
	} 9>build/lock
}

# One job for each core, as long as each can have a gigabyte of memory.
build_jobs() {
	awk -v cores="$(nproc)" '/^MemAvailable/ { n = int($2 / 1048576); print (n < 1 ? 1 : n < cores ? n : cores) }' /proc/meminfo
}
