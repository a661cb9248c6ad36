#!/usr/bin/env bash
# Builds the game on the other one of Debian 12 and 13, with ./play as after a first download, and looks whether its title comes up.
# That system lies in /var/cache/zuv, and is made when it is missing. To be run as root, on either of the two.
set -euo pipefail
cd "$(dirname "$(realpath "$0")")/.."
source scripts/prepare.sh

release=trixie
! grep -qs '^VERSION_CODENAME=trixie' /etc/os-release || release=bookworm
system=/var/cache/zuv/$release
packages=/var/cache/apt/archives

# Where this system has its own packages from, if the other's are there as well.
find_mirror() {
	local mirror
	for mirror in $(apt-get indextargets --format '$(REPO_URI)' 'Created-By: Packages' 'Origin: Debian' 'Component: main' | grep ^http) \
		http://deb.debian.org/debian; do
		! wget -q --tries 3 --timeout 30 -O /dev/null "${mirror%/}/dists/$release/Release" || { echo "$mirror"; return; }
	done
	fail "The game was not built on Debian $release: no mirror that has it can be reached."
}

make_system() {
	local mirror as_root=()
	command -v debootstrap >/dev/null || { apt_get update -q; apt_get install -y -q --no-install-recommends debootstrap; } ||
		fail "The game was not built on Debian $release: debootstrap could not be installed."
	mirror=$(find_mirror)
	say "Making a Debian $release from $mirror"
	rm -rf "$1"
	unshare --mount debootstrap --variant=minbase --include=ca-certificates --cache-dir=$packages "$release" "$1" "$mirror" >/dev/null
	apt-config dump | grep -E '^Acquire::(http|Check)' >"$1/etc/apt/apt.conf.d/90here" || true
	echo 'Acquire::Retries "5";' >>"$1/etc/apt/apt.conf.d/90here"

	# An installation that a crash cuts short is thrown away.
	echo force-unsafe-io >"$1/etc/dpkg/dpkg.cfg.d/90here"
}

# inside SYSTEM COMMAND...: runs it at the top of this project, with a build folder of that system's own. The packages and what the
# compiler made are kept where this system keeps its own. No mount outlives the command.
inside() {
	local cache
	cache=$(ccache -k cache_dir)/$release
	mkdir -p "$1"/{zuv,build,root/.cache/ccache} build "$cache"
	cp --remove-destination /etc/resolv.conf /etc/hosts "$1/etc/"
	unshare --mount bash -euc '
		system=$1 packages=$2 cache=$3
		mount -t proc proc "$system/proc"
		mount --rbind /dev "$system/dev"
		mount --bind "$packages" "$system/$packages"
		mount --bind "$cache" "$system/root/.cache/ccache"
		mount --bind . "$system/zuv"
		mount --bind "$system/build" "$system/zuv/build"
		exec chroot "$system" env -i HOME=/root PATH=/usr/sbin:/usr/bin:/sbin:/bin "${@:4}"' _ "$1" "$packages" "$cache" \
		$(env | grep -i '^https\?_proxy=') bash -c 'cd /zuv && exec "$@"' _ "${@:2}"
}

install_inside() {
	inside "$1" bash -euo pipefail -c 'source scripts/prepare.sh; install_packages'
}

[ "$(id -u)" = 0 ] || fail "The game was not built on Debian $release: only root can do that."
unshare --mount true || fail "The game was not built on Debian $release: nothing can be mounted here."
mkdir -p "$(dirname "$system")"
exec 8>"$system.lock"
flock -n 8 || { say "Waiting for another build on Debian $release"; flock -w 3000 8; } ||
	fail "The game was not built on Debian $release: another build there does not end."

# Under another name until all is installed, so that nobody builds on what was interrupted.
half=$system.half
rm -rf "$half"
! [ -d "$system" ] || mv "$system" "$half"
if ! [ -d "$half" ] || ! install_inside "$half"; then
	make_system "$half"
	install_inside "$half"
fi
mv "$half" "$system"

say "Building and starting the game on Debian $release"
rm -rf "$system/build"
inside "$system" ./play --headless --data /tmp/zuv --script - <<<'await playBtn 60'
say "The game builds and starts on Debian $release"
