#!/usr/bin/env python3
"""Composes the files in content/sounds. Run it by hand after changing a note; the build never does.

With names, such as match_effects, it composes only those. Needs Debian's python3-numpy and vorbis-tools. Every run gives the same files.
"""

import sys

sys.dont_write_bytecode = True

from sounds.effects import card_play, click, match_effects, reward_effects, select, splash
from sounds.music import collection_music, match_music, menu_music, second_match_music
from sounds.voices import voices

if __name__ == "__main__":
    for compose in (click, select, card_play, splash, match_effects, reward_effects, menu_music, match_music, second_match_music,
                    collection_music, voices):
        if compose.__name__ in sys.argv or len(sys.argv) == 1:
            compose()
