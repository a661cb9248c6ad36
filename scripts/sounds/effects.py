"""The sounds of the menus and of a match."""

import numpy as np

from .instruments import (RATE, Tape, air, bell, chime, drum, glide, gust, music_box, pitch, run, save_effects, shaped, string, times,
                          wood)


def click():
    """The latch of a lantern."""
    tape = Tape(0.18)
    tape.add(0, wood(pitch("C6"), 0.08))
    tape.add(0, wood(pitch("F4"), 0.08), 0.6)
    tape.add(0.028, wood(pitch("F6"), 0.06), 0.3)
    tape.save_effect("click", peak=0.6)


def select():
    """A rising fourth on two notes that belong to the keys of all pieces."""
    tape = Tape(0.7)
    for at, note, level in ((0, "A5", 0.6), (0.06, "D6", 1)):
        tape.add(at, shaped(music_box(pitch(note), 0)[:RATE // 2] * np.exp(-times(0.5) / 0.15), 0.001, 0.2), level)
    tape.save_effect("select", peak=0.4)


def card_play():
    """A card slides through the air, lands, and stirs a string."""
    tape = Tape(1.0)
    tape.add(0, shaped(air(1800, 0.15), 0.11, 0.04), 0.35, -0.2)
    tape.add(0.05, shaped(air(4200, 0.1), 0.07, 0.03), 0.2, 0.2)
    tape.add(0.13, drum(pitch("A2"), 0.25), 0.7)
    tape.add(0.13, wood(pitch("A4"), 0.08), 0.45)
    for at, note in ((0.14, "D4"), (0.165, "A4"), (0.19, "D5")):
        tape.add(at, string(pitch(note), 0.15), 0.28)
    tape.save_effect("card_play", peak=0.7)


def match_effects():
    """Their notes belong to D minor or its relative major, as those of the music do."""
    thunder = [(0, gust(900, 0.25, 0.05), 0.5), (0.03, gust(140, 1.5, 0.08), 1), (0.45, gust(90, 1.3, 0.2, seed=2), 0.8)]
    effects = {
        "card_draw": [(0, gust(2600, 0.14, 0.6), 0.6), (0.11, wood(pitch("D6"), 0.06), 0.3)],
        "monkey_place": [(0, drum(pitch("D3"), 0.25), 0.9), *run(wood, "A4 D5", 0.07, 0.1, 0.8), *run(string, "D4", 0, 0.1, 0.3)],
        "plimp_place": [(0, gust(900, 0.22), 0.4), (0.05, glide("D4", "A4", 0.16), 0.6), *run(chime, "A5", 0, 0.3, 0.25, 0.15)],
        "shot": [(0, string(pitch("A3"), 0)[:RATE // 6] * np.linspace(1, 0, RATE // 6), 0.7), (0.01, gust(2400, 0.16, 0.2), 0.5)],
        "hit": [(0, drum(pitch("F3"), 0.18), 1), (0, gust(1100, 0.09, 0.05), 0.5)],
        "hit_armour": [(0, bell(pitch("A5"), 0.22), 0.6), (0, wood(pitch("E5"), 0.08), 1)],
        "hit_hero": [(0, drum(pitch("A2"), 0.4), 1), (0, wood(pitch("D4"), 0.1), 0.7), (0, gust(600, 0.2, 0.05), 0.4)],
        "pop": [(0, glide("A4", "A6", 0.06), 1), (0.02, gust(1500, 0.22, 0.05), 0.35), *run(chime, "F6 D6", 0.06, 0.2, 0.15, 0.07)],
        "monkey_leave": [*run(wood, "D5 A4 F4", 0.07, 0.1), (0.05, gust(700, 0.3), 0.3)],
        "heal": run(chime, "F5 A5 C6 F6", 0.065, 0.55),
        "boost": [*run(string, "D4 A4 D5", 0.05, 0.05), *run(chime, "A5", 0, 0.35, 0.4, 0.15)],
        "hinder": [(0, glide("A4", "D4", 0.3), 0.7), *run(wood, "F5 D5", 0.14, 0.1, 0.7)],
        "reload": run(wood, "D5 F5 A5", 0.045, 0.07),
        "ignite": [(0, gust(500, 0.45, 0.2), 1), *run(wood, "D7 A6 F7 C7", 0.08, 0.04, 0.25, 0.08)],
        "stun": run(chime, "A6 F6 A6 F6 D6", 0.07, 0.3),
        "shield": [(0, gust(3500, 0.3), 0.2), *run(bell, "D6 A6", 0.05, 0.5)],
        "shield_break": [(0, gust(5000, 0.18, 0.05), 0.5), *run(chime, "A6 E7 F6 C7 D6", 0.03, 0.2, 0.5)],
        "wind": [(0, gust(700, 0.45), 1), (0.12, gust(1500, 0.4, seed=2), 0.5)],
        "ability": [(0, gust(1200, 0.3, 0.7), 0.4), *run(bell, "D5 A5 D6", 0.07, 0.7, 0.6, 0.08)],
        "gold": run(bell, "A6 D7", 0.06, 0.3),
        "plimptonium": [(0, glide("D5", "D6", 0.14), 0.4), *run(chime, "E6 A6", 0.07, 0.4, 0.7, 0.08)],
        "emote": [(0, glide("F4", "C5", 0.08), 1), *run(chime, "F5", 0, 0.25, 0.5, 0.07)],
        "refused": run(wood, "F4 D4", 0.1, 0.12),
        "end_turn": [(0, wood(pitch("A4"), 0.1), 1), *run(bell, "A4 D4", 0.11, 0.6, 0.5, 0.02)],
        "match_found": [(0, gust(600, 0.5), 0.25), *run(bell, "A4 A4 D5", 0.17, 1.2, 1, 0.05), *run(string, "D3 A3", 0.03, 0.5, 0.5, 0.39)],
        "new_turn": run(bell, "D5 A5", 0.16, 1.3),
        "last_seconds": [*run(wood, "A5 E5", 0.22, 0.1), *run(bell, "A5", 0, 0.3, 0.25)],
        "storm": [(0, gust(300, 1.4, 0.5), 1), (0.3, gust(800, 1.1, 0.5, seed=2), 0.4), *run(bell, "D4 A3", 0.4, 1.3, 0.4, 0.1)],
        "thunder": thunder,
        "victory": [*run(string, "F4 A4 C5", 0.12, 0.2), *run(string, "F3 C4 A4 F5", 0.02, 1.3, 0.8, 0.42),
                    *run(bell, "F5 A5 C6 F6", 0.11, 1.6, 0.5, 0.42)],
        "defeat": [*run(string, "A4 F4 E4", 0.3, 0.3), *run(string, "D3 A3 D4", 0.05, 1.3, 0.8, 0.95),
                   *run(bell, "D5", 0, 1.6, 0.25, 0.95)],
    }
    save_effects(effects)


def reward_effects():
    """In F, as the music of the menus is. The rarer a card, the longer and the higher its flourish."""
    fibres = [(0.022 * place, gust(1900 + 260 * place, 0.05, 0.1, seed=place), 0.5 + place % 3 * 0.25) for place in range(11)]
    save_effects({
        "woosh": [(0, gust(1300, 0.22, 0.5), 1)],
        "pack_rustle": [(0.09 * place, gust(3000, 0.08, 0.3, seed=place), 0.6 + 0.15 * place) for place in range(3)],
        "pack_tear": [*fibres, (0.22, gust(900, 0.35, 0.2), 0.5), *run(chime, "C6 F6", 0.05, 0.5, 0.3, 0.22)],
        "rewards": [*run(string, "F4 C5", 0.06, 0.2, 0.6), *run(chime, "F5 A5 C6", 0.07, 0.6, 0.7, 0.06)],
        "unlocked": [(0, gust(1400, 0.25, 0.7), 0.3), *run(string, "F3 C4 F4 A4", 0.03, 0.6, 0.8, 0.15),
                     *run(bell, "C6 F6", 0.1, 0.9, 0.5, 0.2)],
        "flourish_uncommon": run(chime, "C6 F6", 0.07, 0.45, at=0.13),
        "flourish_rare": run(chime, "F5 A5 C6 F6", 0.06, 0.8, at=0.13),
        "flourish_super_rare": [*run(string, "F3 C4 A4", 0.02, 0.8, 0.7, 0.13), *run(bell, "A5 C6 F6 G6 A6", 0.07, 1.1, 0.6, 0.13)],
        "flourish_ultra_rare": [(0.13, drum(pitch("F2"), 0.5), 1), *run(string, "F3 C4 F4 A4 C5", 0.025, 1.3, 0.7, 0.13),
                                *run(bell, "F5 A5 C6 F6 A6 C7", 0.08, 1.7, 0.5, 0.15), *run(chime, "F7 C7 A6 F7", 0.1, 0.7, 0.2, 0.7)],
    })


def splash():
    """Two steps and a hop, the wick catches, and the music box says good evening. The times are those of the film."""
    tape = Tape(2.8)
    parts = [*run(wood, "F4 C5", 0.3, 0.1, 0.5, 0.28), (0.85, glide("C5", "F5", 0.16), 0.2), (1.02, gust(700, 0.4, 0.15), 0.4),
             *run(string, "F3 C4 A4", 0.03, 1.0, 0.5, 1.08), *run(music_box, "F5 A5 C6 F6", 0.12, 0, 0.5, 1.1)]
    for at, sound, level in parts:
        tape.add(at, sound, level)
    tape.save_effect("splash", peak=0.5)
