"""The sounds of the menus and of a match. Their notes belong to D minor or its relative major, as those of most pieces do."""

from functools import cache

import numpy as np

from .instruments import RATE, Tape, air, drum, glide, gust, pitch, run, save_effects, shaped
from .orchestra import Note, Recorded, perform


# The instruments. Each takes a frequency and the seconds for which it may ring, as those of instruments.py do.

@cache
def struck(instrument, key, velocity):
    sound = perform(instrument, [Note(0, 2.5, key, velocity)], 3).mean(axis=0)
    return sound / np.abs(sound).max()


def recorded(program, bank=0, velocity=95):
    def play(hertz, seconds):
        key = round(69 + 12 * np.log2(hertz / 440))
        return shaped(struck(Recorded(program, bank), key, velocity)[:int((seconds + 0.05) * RATE)].copy(), 0.0003, seconds * 0.6)
    return play


BELL, CHIME, BOX, TOWER_BELL = recorded(9), recorded(8), recorded(10), recorded(14)
WOOD, BLOCK, THUMB_PIANO, STICKS = recorded(12, velocity=110), recorded(115), recorded(108), recorded(115, 8)
HARP, LUTE, PLUCKED, MUTED_STRING = recorded(46), recorded(24), recorded(45), recorded(28)
SKIN, TOM, ANVIL, PAN = recorded(116, velocity=115), recorded(117), recorded(113), recorded(114)
HORN, REED, PIPE, SPINET, GLASS = recorded(60), recorded(70), recorded(75), recorded(6), recorded(92)


def knock(note, level=1.0, at=0.0):
    """What a blow says through small loudspeakers, which have no bass."""
    return [*run(BLOCK, note, 0, 0.09, 0.7 * level, at), *run(WOOD, note, 0, 0.14, level, at)]


def click():
    """The latch of a lantern."""
    save_takes("click", 3, lambda take: [
        *run(BLOCK, ("C6", "D6", "A5")[take], 0, 0.05, 1), *run(WOOD, ("F5", "F5", "D5")[take], 0, 0.08, 0.6, 0.002 * take),
        *run(STICKS, "F6", 0, 0.05, 0.3, 0.028 + 0.004 * take)], level=0.12)


def select():
    """A rising fourth on two notes that belong to the keys of most pieces."""
    save_effects({"select": [*run(BOX, "A5", 0, 0.3, 0.6), *run(BOX, "D6", 0, 0.45, 1, 0.06)]}, level=0.1)


def card_play():
    """A card slides through the air, lands, and stirs a string."""
    save_takes("card_play", 3, lambda take: [
        (0, shaped(air(1800 + 150 * take, 0.15, seed=take), 0.11, 0.04), 0.3), (0.05, shaped(air(4200, 0.1, seed=take + 5), 0.07, 0.03), 0.2),
        *run(TOM, "A3", 0, 0.25, 0.7, 0.13), *knock(("A4", "D5", "F4")[take], 0.5, 0.13),
        *run(HARP, ("D4 A4 D5", "A4 D5 F5", "F4 A4 D5")[take], 0.024 + 0.003 * take, 0.5, 0.35, 0.14)])


def save_takes(name, count, parts, level=0.17):
    """A sound that comes often has several takes, of which the game picks one each time."""
    save_effects({f"{name}/{take + 1}": parts(take) for take in range(count)}, level)


def frequent_effects():
    save_takes("card_draw", 4, lambda take: [
        (0, gust((2600, 2950, 2300, 2750)[take], 0.13 + 0.01 * take, 0.6, seed=take + 1), 0.7),
        *run(WOOD, ("D6", "A5", "F6", "C6")[take], 0, 0.08, 0.3, 0.1 + 0.008 * take)])
    save_takes("plimp_place", 3, lambda take: [
        (0, gust((900, 1050, 800)[take], 0.22, seed=take + 1), 0.4), (0.05, glide(("D4", "F4", "C4")[take], ("A4", "C5", "F4")[take], 0.16), 0.6),
        *run(CHIME, ("A5", "C6", "F5")[take], 0, 0.4, 0.5, 0.15)])
    save_takes("monkey_place", 3, lambda take: [
        *run(TOM, ("D4", "C4", "F4")[take], 0, 0.3, 0.8), *knock(("A4", "F4", "C5")[take], 0.9),
        *run(WOOD, ("D5", "A4", "F5")[take], 0, 0.14, 0.8, 0.07 + 0.006 * take), *run(LUTE, "D4", 0, 0.25, 0.3, 0.05)])
    save_takes("hit", 4, lambda take: [
        (0, drum(pitch(("F3", "E3", "G3", "F3")[take]), 0.18), 0.7), *knock(("A4", "G4", "C5", "F4")[take], 0.9, 0.001 * take),
        (0, gust(1100 + 160 * take, 0.09, 0.05, seed=take + 1), 0.5)])
    save_takes("hit_hero", 3, lambda take: [
        *run(SKIN, ("A3", "G3", "C4")[take], 0, 0.5, 0.8), *knock(("D5", "C5", "F5")[take], 0.9), *knock(("A4", "G4", "A4")[take], 0.7, 0.035),
        (0, gust(700 + 120 * take, 0.2, 0.05, seed=take + 1), 0.5)])
    save_takes("pop", 3, lambda take: [
        (0, glide("A4", ("A6", "F6", "C7")[take], 0.06), 1), (0.02, gust(1500 + 200 * take, 0.22, 0.05, seed=take + 1), 0.35),
        *run(CHIME, ("F6 D6", "C6 A5", "A6 F6")[take], 0.06, 0.3, 0.25, 0.07)])
    save_takes("heal", 3, lambda take: run(HARP, ("F5 A5 C6 F6", "A5 C6 F6 A6", "C5 F5 A5 C6")[take], 0.065, 0.6))
    save_takes("gold", 3, lambda take: run(BOX, ("A6 D7", "F6 C7", "D6 A6")[take], 0.06 + 0.006 * take, 0.35))
    save_takes("plimptonium", 3, lambda take: [
        (0, glide("D5", ("D6", "C6", "F6")[take], 0.14), 0.4), *run(CHIME, ("E6 A6", "D6 G6", "F6 C7")[take], 0.07, 0.45, 0.7, 0.08)])
    save_takes("reload", 3, lambda take: [
        *run(BLOCK, ("D6", "C6", "F6")[take], 0, 0.06, 0.4), *run(WOOD, ("D5 F5 A5", "C5 F5 A5", "D5 G5 A5")[take], 0.045 + 0.004 * take, 0.1)])
    save_takes("boost", 3, lambda take: [
        *run(LUTE, ("D4 A4 D5", "F4 A4 D5", "D4 F4 A4")[take], 0.05, 0.3), *run(CHIME, ("A5", "F5", "D6")[take], 0, 0.4, 0.5, 0.15)])
    save_takes("stun", 3, lambda take: run(CHIME, ("A6 F6 A6 F6 D6", "F6 D6 F6 D6 A5", "D6 A6 D6 A6 F6")[take], 0.07, 0.35))
    save_takes("wind", 3, lambda take: [
        (0, gust((700, 800, 620)[take], 0.45, seed=1 + 2 * take), 1), (0.12, gust((1500, 1300, 1700)[take], 0.4, seed=2 + 2 * take), 0.5)])


# What is thrown, by trade. All fly through the same air.
SHOTS = {
    "Docker": [*run(TOM, "C4", 0, 0.2, 0.8), *run(WOOD, "F4", 0, 0.12, 0.7, 0.02)],
    "Courier": [*run(PIPE, "D6", 0, 0.12, 0.5), (0, gust(4000, 0.14, 0.5, seed=3), 0.6)],
    "Watch": [*run(STICKS, "A5", 0, 0.08), *run(MUTED_STRING, "A3", 0, 0.16, 0.9, 0.01)],
    "Tinker": run(THUMB_PIANO, "D5 A5 G5", 0.03, 0.16),
    "Clockwork": run(BLOCK, "A5 D6 A5 D6", 0.035, 0.06),
    "Lamplighter": [(0, gust(650, 0.26, 0.25, seed=4), 1), *run(BELL, "D6", 0, 0.25, 0.4, 0.04)],
    "Glassblower": run(BELL, "A6 F7", 0.03, 0.25),
    "Performer": [(0, glide("A4", "D6", 0.2), 0.6), *run(BOX, "D6", 0, 0.2, 0.8, 0.12)],
    "Musician": run(PLUCKED, "D4 A4 D5", 0.012, 0.2),
    "Ringer": run(TOWER_BELL, "D6", 0, 0.35),
    "Storyteller": [(0, gust(5200, 0.1, 0.3, seed=5), 0.5), *run(HARP, "A4 D5", 0.05, 0.22)],
    "Scholar": [(0, gust(5200, 0.1, 0.3, seed=6), 0.5), *run(SPINET, "A4 E5", 0.04, 0.18)],
    "Cook": [*run(PAN, "A5", 0, 0.22), *run(ANVIL, "D5", 0, 0.12, 0.4)],
    "Keeper": run(BELL, "F6 D6 A6 D6", 0.025, 0.14),
    "Rigger": [*run(MUTED_STRING, "D3", 0, 0.25), *run(BLOCK, "F5", 0, 0.06, 0.5)],
    "Merchant": run(BOX, "A6 E7 A6", 0.035, 0.18),
    "Fisher": [*run(STICKS, "A6 F6 A6 F6", 0.022, 0.05, 0.5), (0.06, glide("D5", "A4", 0.14), 0.7)],
    "Papercraft": [(0, gust(5600, 0.06, 0.2, seed=10), 0.8), (0.07, gust(4200, 0.12, 0.5, seed=11), 0.7), *run(PIPE, "A5", 0, 0.1, 0.3, 0.08)],
    "Druid": run(PIPE, "A4 D5", 0.06, 0.16),
    "Herbalist": [(0, gust(6500, 0.07, 0.2, seed=7), 0.8), (0.06, gust(6500, 0.07, 0.2, seed=8), 0.8), *run(WOOD, "C5", 0, 0.12, 0.8, 0.05)],
    "Forecaster": [(0, gust(900, 0.28, 0.3, seed=9), 0.8), *run(GLASS, "A5", 0, 0.25, 0.5)],
    "Stargazer": run(CHIME, "D6 A6 D7", 0.03, 0.25),
    "Cartographer": [(0, gust(3600, 0.1, 0.5, seed=10), 0.8), *run(WOOD, "A5", 0, 0.1, 0.8, 0.06)],
    "Apprentice": [(0, glide("D5", "C5", 0.16), 0.5), *run(THUMB_PIANO, "D5 C5", 0.07, 0.14)],
    "Smith": [*run(ANVIL, "A5", 0, 0.22), *run(TOM, "A3", 0, 0.16, 0.6)],
    "Wolf": [(0, glide("F4", "A3", 0.2), 0.6), *run(REED, "A2", 0, 0.2, 0.8)],
}


def shots():
    save_effects({f"shots/{trade}": [(0, gust(2400, 0.16, 0.2), 0.35), *parts] for trade, parts in SHOTS.items()})


def powers():
    """What a power adds to the card that lands, by what it is for."""
    save_effects({
        "powers/harm": [*run(HORN, "D3 A3", 0, 0.35, 0.6), *run(PLUCKED, "D4 Bb4 A4", 0.06, 0.25), *run(SKIN, "A3", 0, 0.3, 0.6)],
        "powers/mending": run(HARP, "F4 C5 F5 A5", 0.05, 0.6),
        "powers/fortune": run(BOX, "C6 F6 A6 C7", 0.045, 0.4),
        "powers/weather": [(0, gust(900, 0.5, 0.4, seed=3), 0.7), *run(PIPE, "A4 D5", 0.1, 0.3, 0.7)],
        "powers/trades": [*run(WOOD, "D4 A4 D5 F5", 0.05, 0.15), *run(LUTE, "D4 A4", 0.02, 0.4, 0.6, 0.1)],
        "powers/mischief": [*run(REED, "A3 E3 F3", 0.09, 0.14, 0.8), *run(THUMB_PIANO, "E5 F5", 0.09, 0.25, 0.6, 0.09)],
    })


def card_touches():
    """What single cards add, where the sounds of the verbs do not tell what happens."""
    save_effects({
        "cards/sneeze": [(0, glide("D5", "A5", 0.1), 0.35), (0.12, glide("C6", "F4", 0.14), 0.7), (0.12, gust(2600, 0.34, 0.05, seed=4), 1),
                         *run(REED, "F4", 0, 0.12, 0.6, 0.13), *knock("A4", 0.5, 0.12)],
        "cards/deflate": [(0, glide("C6", "F4", 0.34), 0.7), (0, gust(1800, 0.36, 0.1, seed=6), 0.6), *run(REED, "D4 A3", 0.13, 0.12, 0.5, 0.12),
                          *run(WOOD, "A5", 0, 0.1, 0.6, 0.38)],
        "cards/glass": [(0, glide("D5", "A5", 0.3), 0.35), (0, gust(2400, 0.32, 0.7, seed=9), 0.5), *run(GLASS, "D6 D6", 0.2, 0.5, 0.8, 0.32),
                        *run(BELL, "A6 A6", 0.2, 0.4, 0.45, 0.32)],
        "cards/fireflies": [*((0.09 * place, gust(5200 - 300 * place, 0.08, 0.4, seed=20 + place), 0.6) for place in range(4)),
                            *run(CHIME, "A6 D7 F7 D7", 0.09, 0.3, 0.5, 0.04)],
        "cards/verse": [*run(LUTE, "D4 A4", 0.11, 0.3, 0.9), *run(MUTED_STRING, "F5", 0, 0.35, 0.9, 0.24), (0.25, glide("F5", "C5", 0.25), 0.3)],
        "cards/comet": [(0, glide("D7", "D5", 0.5), 0.25), (0, gust(3200, 0.55, 0.3, seed=8), 0.9), *run(CHIME, "D7 A6 F6 D6", 0.07, 0.4, 0.5, 0.12)],
        "cards/crier": [*run(BELL, "D6 A5 D6 A5", 0.11, 0.3), *run(HORN, "A4", 0, 0.1, 0.5, 0.5), *run(HORN, "D5", 0, 0.3, 0.6, 0.62)],
        "cards/fold": [(0, gust(5200, 0.07, 0.2, seed=12), 0.8), (0.1, gust(6000, 0.06, 0.2, seed=13), 0.8), (0.2, gust(4600, 0.12, 0.4, seed=14), 0.7),
                       *run(WOOD, "A5 D6", 0.1, 0.08, 0.4, 0.2)],
        "cards/hammer": [*knock("D5", 1), *run(TOM, "D4", 0, 0.2, 0.7), *knock("D5", 0.8, 0.16), *run(TOM, "D4", 0, 0.2, 0.5, 0.16)],
        "cards/stamp": [*run(SKIN, "A3", 0, 0.35, 0.9), *knock("F4", 1), (0.01, gust(900, 0.12, 0.05), 0.6), *run(MUTED_STRING, "D4", 0, 0.14, 0.4, 0.16)],
        "cards/organ": [*run(REED, "F4 A4 C5 A4 F5", 0.1, 0.12, 0.8), *run(PIPE, "C5 F5 A5", 0.2, 0.16, 0.5)],
        "cards/flare": [(0, glide("D4", "D6", 0.3), 0.4), (0, gust(2200, 0.32, 0.7, seed=8), 0.6), (0.3, gust(1100, 0.5, 0.04, seed=9), 0.8),
                        *knock("A4", 0.6, 0.3), *run(BELL, "A6 D6 F6", 0.05, 0.4, 0.4, 0.32)],
        "cards/freeze": [*run(GLASS, "D6 A6 F6 D7", 0.06, 0.5, 0.7), *run(STICKS, "D7 F6 A6 D6 A5", 0.045, 0.05, 0.5, 0.05), (0.02, gust(4200, 0.4, 0.3, seed=3), 0.4),
                         *knock("D5", 0.5, 0.3)],
        "cards/coo": [(0, glide("D5", "F5", 0.1), 0.5), (0.16, glide("F5", "D5", 0.22), 0.8), *run(PIPE, "D5 F5 D5", 0.15, 0.2, 0.5), (0.42, gust(1500, 0.2, 0.1, seed=5), 0.5)],
        "cards/crow": [*run(REED, "A4 D5 F5", 0.12, 0.14, 0.8), (0.36, glide("F5", "A5", 0.1), 0.6), (0.46, glide("A5", "D5", 0.36), 0.7),
                       *run(REED, "A5", 0, 0.4, 0.8, 0.38), *run(BELL, "D6 D6 D6 D6", 0.06, 0.1, 0.35, 0.86)],
        "cards/wind_chimes": [*run(GLASS, "D7 A6 F7 C7 A6 D7 F6", 0.055, 0.5, 0.6), *run(CHIME, "A5 F6 D6 C6", 0.09, 0.5, 0.6, 0.03),
                              (0, gust(2400, 0.5, 0.3, seed=15), 0.25)],
        "cards/wind_back": [*run(STICKS, "D7 C7 A6 G6 F6 D6 C6 A5", 0.045, 0.05, 0.7), *run(WOOD, "A5 G5 F5 D5 C5 A4", 0.06, 0.08, 0.6, 0.02),
                            (0, glide("A5", "A3", 0.42), 0.35), *run(TOWER_BELL, "D4", 0, 0.9, 0.8, 0.42), *knock("A4", 0.6, 0.42)],
        "cards/wedding": [*run(TOWER_BELL, "F5 C5 A4 F5 C5 A4", 0.12, 0.8, 0.5), *run(BELL, "A5 F6 C6 A6", 0.12, 0.6, 0.5, 0.06),
                          *run(HORN, "C5 F5", 0.16, 0.3, 0.5, 0.36)],
        "cards/net": [(0, gust(2800, 0.16, 0.7, seed=16), 0.9), *knock("D5", 0.6, 0.15), *run(MUTED_STRING, "A4 D5", 0.06, 0.12, 0.7, 0.15)],
        "cards/flypaper": [(0, gust(3600, 0.07, 0.1, seed=17), 0.8), (0.07, gust(4400, 0.06, 0.1, seed=18), 0.7), (0.13, gust(3000, 0.09, 0.1, seed=19), 0.9),
                           (0.16, glide("D4", "C6", 0.1), 0.6), *knock("F5", 0.5, 0.24)],
        "cards/whistle": [(0, glide("A5", "E6", 0.13), 0.9), (0.15, glide("D6", "G6", 0.1), 0.8), (0.27, glide("G6", "A5", 0.2), 0.9), (0, gust(4200, 0.4, 0.1), 0.15)],
        "cards/foghorn": [(0, gust(500, 0.8, 0.2), 0.3), *run(HORN, "D3", 0, 0.5, 1), *run(HORN, "A2", 0, 0.55, 1, 0.3), *run(REED, "A3", 0, 0.5, 0.5, 0.3)],
        "cards/pot": [*knock("D5", 0.8), *run(PAN, "D4", 0, 0.9, 1), *run(TOWER_BELL, "A4", 0, 0.9, 0.5, 0.01), *run(PAN, "D5 D5 D5", 0.09, 0.1, 0.25, 0.3)],
    })


def match_effects():
    rumble = [(0, gust(900, 0.25, 0.05), 0.6), (0.03, gust(140, 1.5, 0.08), 0.8), (0.45, gust(90, 1.3, 0.2, seed=2), 0.6)]
    save_effects({
        "hit_armour": [*run(ANVIL, "A5", 0, 0.2, 0.5), *run(BELL, "A5", 0, 0.22, 0.4), *knock("E5", 1)],
        "monkey_leave": [*run(WOOD, "D5 A4 F4", 0.07, 0.14), (0.05, gust(700, 0.3), 0.3)],
        "hinder": [(0, glide("A4", "D4", 0.3), 0.6), *run(REED, "A3 F3", 0.14, 0.16, 0.6), *run(WOOD, "F5 D5", 0.14, 0.12, 0.6)],
        "ignite": [(0, gust(500, 0.45, 0.2), 1), *run(STICKS, "D7 A6 F7 C7", 0.08, 0.05, 0.3, 0.08), *run(WOOD, "A4", 0, 0.12, 0.4)],
        "shield": [(0, gust(3500, 0.3), 0.2), *run(BELL, "D6 A6", 0.05, 0.6), *run(HARP, "D5 A5", 0.05, 0.4, 0.6)],
        "shield_break": [(0, gust(5000, 0.18, 0.05), 0.5), *run(BELL, "A6 E7 F6 C7 D6", 0.03, 0.3, 0.6), *knock("A4", 0.7)],
        "ability": [(0, gust(1200, 0.3, 0.7), 0.4), *run(HARP, "D4 A4 D5", 0.035, 0.6, 0.8, 0.06), *run(BELL, "D5 A5 D6", 0.07, 0.8, 0.5, 0.08)],
        "emote": [(0, glide("F4", "C5", 0.08), 1), *run(CHIME, "F5", 0, 0.3, 0.6, 0.07)],
        "refused": run(WOOD, "F4 D4", 0.1, 0.16),
        "end_turn": [*run(WOOD, "A4", 0, 0.14, 1), *run(HARP, "A4 D4", 0.11, 0.7, 0.7, 0.02)],
        "match_found": [(0, gust(600, 0.5), 0.25), *run(TOWER_BELL, "A4 A4 D5", 0.17, 1.2, 0.8, 0.05),
                        *run(HARP, "D3 A3 D4", 0.03, 0.9, 0.7, 0.39)],

        # The one turn ends on a soft stroke. The other begins with a call that is heard in the next room: a horn's rising
        # fifth, with a bell on top.
        "new_turn": run(CHIME, "A5 D5", 0.16, 0.9),
        "your_turn": [*run(HORN, "D4", 0, 0.16, 0.8), *run(HORN, "A4", 0, 0.55, 1, 0.17), *run(HORN, "D4", 0, 0.55, 0.6, 0.17),
                      *run(TOWER_BELL, "D6 A5", 0.17, 1.2, 0.55, 0.17), *run(HARP, "D5 A5 D6", 0.03, 0.8, 0.6, 0.34)],
        "last_seconds": [*run(BLOCK, "A5 E5", 0.22, 0.1), *run(WOOD, "A5 E5", 0.22, 0.12), *run(BELL, "A5", 0, 0.35, 0.3)],
        "storm": [(0, gust(300, 1.4, 0.5), 0.8), (0.3, gust(800, 1.1, 0.5, seed=2), 0.6), *run(TOWER_BELL, "D5 A4", 0.4, 1.4, 0.5, 0.1)],
        "thunder": [*rumble, *run(SKIN, "D4 A3", 0.07, 0.9, 0.9, 0.02), *knock("F4", 0.8), *knock("C5", 0.6, 0.05), *knock("A4", 0.5, 0.13),
                    (0.02, gust(900, 0.5, 0.1, seed=3), 0.7)],
        "victory": [*run(HORN, "F4 A4 C5", 0.13, 0.14, 0.7), *run(HORN, "F4 C5 F5", 0, 1.1, 0.6, 0.42), *run(HARP, "F3 C4 A4 F5", 0.02, 1.5, 0.9, 0.42),
                    *run(BELL, "F5 A5 C6 F6", 0.11, 1.6, 0.5, 0.42), *run(SKIN, "F4", 0, 0.8, 0.7, 0.42)],
        "defeat": [*run(REED, "A3 F3 E3", 0.3, 0.28, 0.7), *run(LUTE, "A4 F4 E4", 0.3, 0.5), *run(REED, "D3", 0, 1.1, 0.6, 0.95),
                   *run(LUTE, "D3 A3 D4", 0.05, 1.4, 0.9, 0.95), *run(CHIME, "D5", 0, 1.6, 0.4, 0.95)],
    })


def reward_effects():
    """In F, as the music of the menus is. The rarer a card, the longer and the higher its flourish."""
    fibres = [(0.022 * place, gust(1900 + 260 * place, 0.05, 0.1, seed=place), 0.5 + place % 3 * 0.25) for place in range(11)]
    save_effects({
        "woosh": [(0, gust(1300, 0.22, 0.5), 1)],
        "pack_rustle": [(0.09 * place, gust(3000, 0.08, 0.3, seed=place), 0.6 + 0.15 * place) for place in range(3)],
        "pack_tear": [*fibres, (0.22, gust(900, 0.35, 0.2), 0.5), *run(CHIME, "C6 F6", 0.05, 0.6, 0.4, 0.22)],
        "rewards": [*run(LUTE, "F4 C5", 0.06, 0.4, 0.6), *run(CHIME, "F5 A5 C6", 0.07, 0.7, 0.8, 0.06)],
        "unlocked": [(0, gust(1400, 0.25, 0.7), 0.3), *run(HARP, "F3 C4 F4 A4", 0.03, 0.9, 0.9, 0.15),
                     *run(BELL, "C6 F6", 0.1, 1.0, 0.5, 0.2)],
        "flourish_uncommon": run(CHIME, "C6 F6", 0.07, 0.55, at=0.13),
        "flourish_rare": run(CHIME, "F5 A5 C6 F6", 0.06, 0.9, at=0.13),
        "flourish_super_rare": [*run(HARP, "F3 C4 A4", 0.02, 1.0, 0.8, 0.13), *run(BELL, "A5 C6 F6 G6 A6", 0.07, 1.2, 0.6, 0.13)],
        "flourish_ultra_rare": [*run(SKIN, "F4", 0, 0.8, 0.8, 0.13), *run(HARP, "F3 C4 F4 A4 C5", 0.025, 1.5, 0.9, 0.13),
                                *run(HORN, "F4 C5", 0, 0.9, 0.4, 0.13), *run(BELL, "F5 A5 C6 F6 A6 C7", 0.08, 1.7, 0.5, 0.15),
                                *run(CHIME, "F7 C7 A6 F7", 0.1, 0.8, 0.3, 0.7)],
    })


def splash():
    """Two steps and a hop, the wick catches, and the music box says good evening. The times are those of the film."""
    tape = Tape(2.8)
    parts = [*run(WOOD, "F4 C5", 0.3, 0.14, 0.5, 0.28), (0.85, glide("C5", "F5", 0.16), 0.2), (1.02, gust(700, 0.4, 0.15), 0.4),
             *run(HARP, "F3 C4 A4", 0.03, 1.3, 0.5, 1.08), *run(BOX, "F5 A5 C6 F6", 0.12, 1.1, 0.5, 1.1)]
    for at, sound, level in parts:
        tape.add(at, sound, level)
    tape.save_effect("splash", peak=0.36)


def arena_effects():
    """What the arenas themselves are heard to do."""
    save_effects({
        "arenas/fountain": [(0, gust(3000, 1.1, 0.25, seed=21), 0.45), *run(GLASS, "F5 A5 C6 F6 A6 C7", 0.07, 0.6, 0.6, 0.1),
                            *run(HARP, "F4 C5 F5 A5 C6", 0.08, 0.8, 0.7, 0.12)],
        "arenas/coin": [*run(BOX, "A6", 0, 0.25, 0.7), (0.16, glide("F5", "C6", 0.07), 0.6), (0.16, gust(2600, 0.16, 0.1, seed=22), 0.5),
                        *run(CHIME, "C7", 0, 0.3, 0.3, 0.22)],
    })
    save_takes("arenas/beacon", 3, lambda take: [
        *run(STICKS, "D5 D5 D5", 0.06, 0.05, 0.4), (0, gust((700, 800, 620)[take], 0.4, 0.4, seed=23 + take), 0.4),
        *run(GLASS, ("D6 A6", "F6 D6", "A5 F6")[take], 0.06, 0.5, 0.8, 0.14)])
