#!/usr/bin/env python3
"""Composes the files in content/sounds. Run it by hand after changing a note; the build never does.

With names, such as match_effects, it composes only those. Needs Debian's python3-numpy, python3-scipy, vorbis-tools, fluidsynth and
fluid-soundfont-gm. Every run gives the same files.
"""

import sys

sys.dont_write_bytecode = True

from sounds.effects import (arena_effects, card_play, card_touches, click, frequent_effects, match_effects, powers, reward_effects, select, shots,
                            splash)
from sounds.music import (beacon_music, boss_music, collection_music, fountain_music, match_music, menu_music, second_match_music,
                          third_match_music)
from sounds.voices import stage_voices, voices

if __name__ == "__main__":
    for compose in (click, select, card_play, splash, frequent_effects, shots, powers, card_touches, match_effects, arena_effects,
                    reward_effects, menu_music, match_music, second_match_music, third_match_music, fountain_music, beacon_music, boss_music,
                    collection_music, voices, stage_voices):
        if compose.__name__ in sys.argv or len(sys.argv) == 1:
            compose()
