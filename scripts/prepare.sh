# Shared by ./play and ./test: installs what is missing and builds. Sourced from the top of the tree.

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
	local package
	for package in $(sed 's/#.*//' scripts/packages.txt); do
		dpkg-query -W -f '${db:Status-Status}\n' "$package" 2>/dev/null | grep -qx installed || echo "$package"
	done
}

install_packages() {
	if ! command -v dpkg-query >/dev/null; then
		say "This is not Debian: assuming that the equivalents of scripts/packages.txt are installed"
		return
	fi

	local missing as_root=()
	missing=$(missing_packages | xargs)
	[ -n "$missing" ] || return 0

	say "Installing $missing"
	if [ "$(id -u)" != 0 ]; then
		command -v sudo >/dev/null && sudo -v ||
			fail "No rights to install packages. Have an administrator run: apt-get install $missing"
		as_root=(sudo)
	fi
	"${as_root[@]}" apt-get update -qq || say "The package lists could not be refreshed; trying with the old ones"
	"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends $missing | show_progress ||
		fail "The packages could not be installed. Is the network up? Still needed: $missing"
}

# build FLAVOUR TARGET, into build/FLAVOUR. The flavours are the presets of CMakePresets.json.
build() {
	say "Building $2 ($1)"
	# What was configured without the check in cmake/toolchain.cmake may be for a compiler that it refuses.
	grep -qs "^temporaries_built:" "build/$1/CMakeCache.txt" || rm -rf "build/$1"
	[ -f "build/$1/build.ninja" ] || cmake --preset "$1" >/dev/null || fail "The build could not be configured; see above."
	cmake --build "build/$1" --target "$2" --parallel "$(build_jobs)" || fail "The build failed; see above."
}

# One job for each core, as long as each can have a gigabyte of memory.
build_jobs() {
	awk -v cores="$(nproc)" '/^MemAvailable/ { n = int($2 / 1048576); print (n < 1 ? 1 : n < cores ? n : cores) }' /proc/meminfo
}
