#!/usr/bin/env bash
# Lays pictures side by side on the game's indigo, each with its name, so that they can be judged together.
# Usage: scripts/contact_sheet.sh SHEET.png HEIGHT PICTURE.svg...    Needs rsvg-convert and ImageMagick.
set -euo pipefail

if (($# < 3)); then
	echo "Usage: $0 SHEET.png HEIGHT PICTURE.svg..." >&2
	exit 2
fi
sheet=$1
height=$2
shift 2

work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

tiles=()
for picture in "$@"; do
	tile="$work/${#tiles[@]}.png"
	rsvg-convert --height "$height" --output "$tile" "$picture"
	tiles+=(-label "$(basename "$picture" .svg)" "$tile")
done
font=$(fc-match --format "%{file}" sans)
montage -font "$font" -background '#2c2566' -fill '#b9b0e0' -pointsize 11 \
	"${tiles[@]}" -tile "$((1400 / (height + 20)))x" -geometry +6+4 "$sheet"
