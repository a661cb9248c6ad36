#!/usr/bin/env bash
# Lays out the C++ files and folders given, or all of them. With --check it changes nothing, and fails when it would.
set -euo pipefail
cd "$(dirname "$(realpath "$0")")/.."

mode=(-i)
if [ "${1:-}" = --check ]; then
	mode=(--dry-run --Werror)
	shift
fi
formatter=$(command -v clang-format-19 || echo clang-format)
[ $# -gt 0 ] || set -- src tests benchmarks cmake
find "$@" \( -name '*.cpp' -o -name '*.h' \) -print0 | xargs -0 -r -n 16 -P "$(nproc)" "$formatter" "${mode[@]}"
