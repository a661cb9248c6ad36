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

# With nothing kept, half of a very busy machine needs 42 minutes.
longest=55m

# Does the work in a second run of this script. No process of that one outlives this, however either ends, nor any mount.
main() {
	local result=0 apart=(unshare --mount --pid --fork --kill-child --mount-proc)
	[ "$(id -u)" = 0 ] || fail "The game was not built on Debian $release: only root can do that."
	"${apart[@]}" true || fail "The game was not built on Debian $release: nothing can be mounted here."
	setpriv --pdeathsig KILL "${apart[@]}" timeout --foreground --signal KILL $longest scripts/other_debian.sh apart || result=$?
	[ $result != 137 ] || fail "The game was not built on Debian $release: that took longer than $longest."
	exit $result
}

work() {
	trap '[ $? = 0 ] || fail "$trouble"' EXIT
	trouble="The game was not built on Debian $release: that system could not be made; see above."
	mkdir -p "$(dirname "$system")" $packages
	exec 8>"$system.lock"
	flock -n 8 || { say "Waiting for another build on Debian $release"; flock 8; }
	cmp -s scripts/packages.txt "$system/packages.txt" || make_system

	trouble="The game does not build on Debian $release, or does not start there; see above."
	say "Building and starting the game on Debian $release"
	rm -rf "$system/build"
	inside "$system" ./play --headless --data /tmp/zuv --script - <<<'await playBtn 60'
	say "The game builds and starts on Debian $release"
}

# With the packages that the game needs now, and no others. Under another name until all is on the disk, so that nobody builds on
# what was interrupted.
make_system() {
	local mirror half=$system.half as_root=()
	{ command -v debootstrap && compgen -G '/var/lib/apt/lists/*Release'; } >/dev/null || apt_get update -q || true
	command -v debootstrap >/dev/null || apt_get install -y -q --no-install-recommends debootstrap

	# Left to itself, wget waits for hours.
	export WGETRC=$system.wgetrc
	printf '%s\n' 'timeout = 30' 'tries = 3' 'retry_connrefused = on' 'retry_on_http_error = 500,502,503,504' >"$WGETRC"

	mirror=$(find_mirror)
	say "Making a Debian $release"
	rm -rf "$half"
	mkdir -p "$half/etc/dpkg/dpkg.cfg.d"
	echo force-unsafe-io >"$half/etc/dpkg/dpkg.cfg.d/90here"
	unshare --mount debootstrap --variant=minbase --include=ca-certificates --cache-dir=$packages "$release" "$half" "$mirror" |
		sed '/^I:/d' >&2 || { tail -n 20 "$half/debootstrap/debootstrap.log" >&2; exit 1; }
	apt-config dump | grep -E '^Acquire::(http|Check)' >"$half/etc/apt/apt.conf.d/90here" || true
	echo 'Acquire::Retries "5";' >>"$half/etc/apt/apt.conf.d/90here"

	inside "$half" bash -euo pipefail -c 'source scripts/prepare.sh; install_packages'
	cp scripts/packages.txt "$half/"
	sync -f "$half"
	rm -rf "$system"
	mv "$half" "$system"
}

# Where this system has its own packages from, if the other's are there as well.
find_mirror() {
	local mirror
	for mirror in $(apt-get indextargets --format '$(REPO_URI)' 'Created-By: Packages' 'Origin: Debian' 'Component: main' | grep ^http | uniq) \
		http://deb.debian.org/debian; do
		! wget -q -O /dev/null "${mirror%/}/dists/$release/Release" || { echo "$mirror"; return; }
	done
	fail "No mirror that has Debian $release can be reached."
}

# inside SYSTEM COMMAND...: runs it at the top of this project, with a build folder of that system's own. The packages and what the
# compiler made are kept where this system keeps its own, as far as it does.
inside() {
	local compiled=$system.ccache
	! command -v ccache >/dev/null || ! can_cache || compiled=$(ccache -k cache_dir)/$release
	mkdir -p "$1"/{zuv,build,root/.cache/ccache} build "$compiled"
	cp --remove-destination /etc/resolv.conf /etc/hosts "$1/etc/" || true
	unshare --mount bash -euc '
		system=$1 packages=$2 compiled=$3
		mount -t proc proc "$system/proc"
		mount -t tmpfs tmpfs "$system/tmp"
		mount --rbind /dev "$system/dev"
		mount --bind "$packages" "$system/$packages"
		mount --bind "$compiled" "$system/root/.cache/ccache"
		mount --bind . "$system/zuv"
		mount --bind "$system/build" "$system/zuv/build"
		exec chroot "$system" /usr/bin/env -i HOME=/root PATH=/usr/sbin:/usr/bin:/sbin:/bin "${@:4}"' _ "$1" "$packages" "$compiled" \
		$(env | grep -i '^https\?_proxy=') bash -c 'cd /zuv && exec "$@"' _ "${@:2}"
}

if [ "${1:-}" = apart ]; then work; else main; fi
