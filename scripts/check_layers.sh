#!/usr/bin/env bash
# Names each include in src that the file's library does not use, directly or through others, and fails if there are any. The
# file given has a line for each folder: its name, then all that it may include from.
set -euo pipefail
cd "$(dirname "$(realpath "$0")")/../src"

find * \( -name '*.cpp' -o -name '*.h' \) -print0 | xargs -0 awk -v layers="$1" '
	function folder_of(path) { sub("/[^/]*$", "", path); return path }
	BEGIN {
		while ((getline < layers) > 0) {
			for (i = 1; i <= NF; ++i)
				allowed[$1, $i]
		}
	}
	FNR == 1 { folder = folder_of(FILENAME) }
	/^#include "/ && (folder, folder) in allowed {
		included = substr($2, 2, length($2) - 2)
		if (!((folder, folder_of(included)) in allowed)) {
			print FILENAME " includes " included ", which its library does not use"
			failed = 1
		}
	}
	END { exit failed }'
