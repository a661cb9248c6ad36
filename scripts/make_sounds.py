#!/usr/bin/env python3
"""Composes the files in content/sounds. Run it by hand after changing a note; the build never does.

With names, such as match_effects, it composes only those. Needs Debian's python3-numpy and vorbis-tools. Every run gives the same files.
"""

import subprocess
import sys
from pathlib import Path

import numpy as np

RATE = 44100
FOLDER = Path(__file__).resolve().parent.parent / "content" / "sounds"


# Instruments. Each takes a frequency and the seconds for which it may ring, and gives samples that begin and end at zero.

def times(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def shaped(samples, attack, release):
    t = np.arange(len(samples)) / RATE
    rise, fall = (np.sin(np.minimum(share, 1) * np.pi / 2) ** 2 for share in (t / attack, t[::-1] / release))
    return samples * rise * fall


def ringing(hertz, seconds, partials):
    """Each partial is (multiple of the frequency, level, seconds to fall to about a third). Their phases are spread, for
    partials that start in step add up to a sharp edge."""
    t = times(seconds)
    return sum(level * np.sin(2 * np.pi * hertz * multiple * t + multiple ** 2) * np.exp(-t / decay)
               for multiple, level, decay in partials if hertz * multiple < 12000)


def music_box(hertz, seconds):
    """A steel tooth: two near-equal tones that shimmer, and the short, high ping of the pin."""
    partials = [(1, 0.8, 0.55), (1.0015, 0.2, 0.8), (2, 0.14, 0.3), (3, 0.04, 0.15), (6.27, 0.09, 0.04)]
    return shaped(ringing(hertz, seconds + 1.2, partials), 0.002, 0.9)


def string(hertz, seconds):
    """Plucked a fifth of the way along; the higher partials die first."""
    partials = [(n * (1 + 4e-5 * n * n), np.sin(n * np.pi / 5.3) / n ** 1.4, 0.9 / (1 + hertz * n ** 1.4 / 900))
                for n in range(1, 17)]
    return shaped(ringing(hertz, seconds + 0.4, partials), 0.003, 0.35)


def pad(hertz, seconds):
    """Three voices, slightly apart, that swell in and linger into the next chord."""
    voices = ((0.997, 0.25), (1, 0.6), (1.0035, 0.25))
    partials = [(n * detune, level / n ** 2, 8) for n in range(1, 6) for detune, level in voices]
    return shaped(ringing(hertz, seconds + 0.5, partials), 0.6, 0.8)


def drum(hertz, seconds):
    return shaped(ringing(hertz, seconds, [(1, 1, 0.11), (1.59, 0.45, 0.07), (2.14, 0.3, 0.04), (2.92, 0.15, 0.02)]), 0.003, 0.1)


def wood(hertz, seconds):
    return shaped(ringing(hertz, seconds, [(1, 1, 0.014), (2.76, 0.45, 0.007), (5.4, 0.15, 0.003)]), 0.001, 0.03)


def air(hertz, seconds, octaves=0.7, seed=1):
    """Noise in a band around the frequency."""
    noise = np.random.default_rng(seed).standard_normal(int(seconds * RATE))
    distance = np.log2(np.maximum(np.fft.rfftfreq(len(noise), 1 / RATE), 1) / hertz) / octaves
    band = np.fft.irfft(np.fft.rfft(noise) * np.exp(-distance ** 2), len(noise))
    return band / np.abs(band).max()


def pitch(note):
    """ "A4", "Bb5" or "C#6" in hertz."""
    semitone = "C D EF G A B".index(note[0]) + note.count("#") - note.count("b")
    return 440 * 2 ** ((semitone - 9) / 12 + int(note[-1]) - 4)


def encode(samples, peak, quality):
    pcm = np.round(samples / np.abs(samples).max() * peak * 32767).astype("<i2").tobytes()
    command = ["oggenc", "--quiet", "--raw", f"--raw-rate={RATE}", f"--quality={quality}", "--serial=1", "-"]
    return subprocess.check_output(command, input=pcm)


def kink_at_seam(ogg):
    pcm = subprocess.check_output(["oggdec", "--quiet", "--raw", "--output=-", "-"], input=ogg)
    samples = np.frombuffer(pcm, "<i2").reshape(-1, 2).astype(float)
    return np.abs(np.diff(samples[[-2, -1, 0, 1]], n=2, axis=0)).max()


class Tape:
    """A stereo loop: what rings past its end is heard at its start, so the music has no seam."""

    def __init__(self, seconds):
        self.samples = np.zeros((int(seconds * RATE), 2))

    def add(self, at, sound, level=1.0, pan=0.0):
        where = (round(at * RATE) + np.arange(len(sound))) % len(self.samples)
        self.samples[where] += level * np.outer(sound, np.sqrt([1 - pan, 1 + pan]))

    def echo(self, seconds, level):
        """The open air of the harbour: a tail of dying noise, different for each ear."""
        for side in (0, 1):
            tail = shaped(air(900, seconds, octaves=2.5, seed=side) * np.exp(-6 * times(seconds) / seconds), 0.03, 0.05)
            response = np.fft.rfft(tail / np.linalg.norm(tail), len(self.samples))
            self.samples[:, side] += level * np.fft.irfft(np.fft.rfft(self.samples[:, side]) * response, len(self.samples))

    def save_effect(self, name, peak):
        self.echo(min(0.6, len(self.samples) / RATE / 3), 0.08)
        self.samples *= shaped(np.ones(len(self.samples)), 0.0005, 0.05)[:, None]
        (FOLDER / f"{name}.ogg").write_bytes(encode(self.samples, peak, quality=4))


# Each chord from its bass upwards.
CHORDS = {
    "F": "F2 F3 A3 C4 F4", "F/A": "A2 F3 A3 C4 F4", "F7/C": "C3 F3 A3 C4 Eb4", "Gm": "G2 G3 Bb3 D4 G4", "G7": "G2 G3 B3 D4 F4",
    "G/D": "D3 G3 B3 D4 G4", "Am": "A2 E3 A3 C4 E4", "Am/E": "E3 A3 C4 E4 A4", "A": "A2 E3 A3 C#4 E4", "Asus": "A2 E3 A3 D4 E4",
    "Bb": "Bb2 F3 Bb3 D4 F4", "Bbm": "Bb2 F3 Bb3 Db4 F4", "C": "C3 G3 C4 E4 G4", "C7": "C3 G3 Bb3 E4 G4",
    "Csus": "C3 G3 C4 F4 G4", "Dm": "D3 A3 D4 F4 A4", "Eb": "Eb3 G3 Bb3 Eb4 G4",
}


class Piece(Tape):
    """A tape that counts in bars and beats, played by hands that are never quite even."""

    def __init__(self, chords, beats_in_bar, tempo):
        self.chords = [[pitch(note) for note in CHORDS[name].split()] for name in chords.split()]
        self.beats_in_bar, self.beat = beats_in_bar, 60 / tempo
        self.hands = np.random.default_rng(tempo)
        super().__init__(len(self.chords) * beats_in_bar * self.beat)

    def note(self, instrument, hertz, bar, beat, beats, level, pan):
        # Everything is a little late, which keeps the first attack clear of the seam.
        at = (bar * self.beats_in_bar + beat) * self.beat + self.hands.uniform(0.07, 0.082)
        stress = 1 if beat == 0 else 0.85 if beat % 1 == 0 else 0.7
        self.add(at, instrument(hertz, beats * self.beat), level * stress * self.hands.uniform(0.9, 1.05), pan)

    def melody(self, instrument, first_bar, score, level, pan, octave=0):
        """Bars are parted by "|". "C6:2" lasts two beats, a bare note one, and "-" is a rest."""
        for bar, notes in enumerate(score.split("|"), first_bar):
            beat = 0
            for name, _, length in (note.partition(":") for note in notes.split()):
                beats = float(length or 1)
                if name != "-":
                    self.note(instrument, pitch(name) * 2 ** octave, bar, beat, beats, level, pan)
                beat += beats
            assert beat == self.beats_in_bar, f"bar {bar + 1} has {beat} beats"

    def accompany(self, pattern, level):
        """A pad, a bass, and a harp that plucks the chord's notes on the half beats, by their place in it."""
        for bar, chord in enumerate(self.chords):
            self.note(string, chord[0], bar, 0, self.beats_in_bar, 1.5 * level, 0)
            for place, hertz in enumerate(chord[1:4]):
                self.note(pad, hertz, bar, 0, self.beats_in_bar, 0.2 * level, 0.5 * (place - 1))
            for half, place in enumerate(pattern):
                if place != "-":
                    self.note(string, chord[int(place)], bar, half / 2, min(1.5, self.beats_in_bar - half / 2), level, -0.35)

    def save_loop(self, name):
        self.echo(2.6, 0.3)

        # The file begins in the last bar's echo, so it begins where both sides pass through zero. Compression moves the
        # two ends a little; of several such places, the one at which they still meet best is taken.
        starts = np.abs(self.samples[:RATE // 20]).max(axis=1).argsort()[:12]
        takes = [encode(np.roll(self.samples, -start, axis=0), peak=0.85, quality=0.4) for start in starts]
        (FOLDER / f"{name}.ogg").write_bytes(min(takes, key=kink_at_seam))


def menu_music():
    """A slow waltz for the lamplighters, in F."""
    piece = Piece("""F Am/E Dm Am Bb F/A G7 C    F Am/E Dm F7/C Bb Bbm C7 F    Dm Am Bb F/A Gm Eb Csus C""", 3, tempo=104)
    call = "C6:1.5 A5:.5 G5:.5 A5:.5 | E6:2 C6 | D6:1.5 A5:.5 G5:.5 A5:.5 | C6:2 A5 |" \
           "Bb5 D6 F6 | E6:.5 F6:.5 C6 A5 | B5:1.5 A5:.5 G5:.5 F5:.5 | G5:2 A5:.5 Bb5:.5"
    answer = "C6:1.5 A5:.5 G5:.5 A5:.5 | E6:2 G6 | F6:1.5 E6:.5 D6:.5 A5:.5 | C6:2 Eb6 |" \
             "D6 F6 Bb5 | Db6:1.5 C6:.5 Bb5 | G5 Bb5 E5 | F5:3"
    bridge = "- A5:.5 D6:.5 E6:.5 F6:.5 | E6:1.5 C6:.5 A5 | - F5:.5 Bb5:.5 C6:.5 D6:.5 | C6:1.5 A5:.5 F5 |" \
             "G5 Bb5 D6 | G6:1.5 F6:.5 Eb6 | F6 C6 G5 | E6:3"
    piece.accompany("-1232-", 0.36)
    piece.melody(music_box, 0, f"{call} | {answer}", 0.5, 0.25)
    piece.melody(string, 8, "A4:3 | C5:2 B4 | A4:3 | A4:2 C5 | Bb4:2 D5 | F5:2 Db5 | C5:2 Bb4 | A4 C5 F5", 0.4, 0.4)
    piece.melody(string, 16, bridge, 0.85, 0.1, octave=-1)
    piece.melody(music_box, 20, bridge.split("|", 4)[4], 0.4, 0.25)
    piece.save_loop("lamplighters_waltz")


def match_music():
    """Airships casting off: D minor, over a frame drum, with room left for the sounds of the match."""
    piece = Piece("""Dm G/D Dm C Bb F Gm A    Bb C Am Dm Gm Bb Asus A""", 4, tempo=92)
    lute = "D5:1.5 A4:.5 D5:.5 E5:.5 F5 | G5:1.5 D5:.5 B4:2 | A4:.5 D5:.5 F5:.5 A5 G5:.5 F5:.5 D5:.5 | E5:1.5 C5:.5 G4:2 |" \
           "F5:1.5 D5:.5 Bb4:.5 C5:.5 D5 | C5:1.5 A4:.5 F5:2 | G5 F5:.5 E5:.5 D5 Bb4 | C#5:1.5 E5:.5 A4:2"
    bells = "D6:1.5 F6:.5 D6 Bb5 | C6:.5 D6:.5 E6 G6:2 | E6:1.5 C6:.5 A5 C6 | D6:.5 E6:.5 F6 A6:2 |" \
            "G6:1.5 F6:.5 D6 Bb5 | F6:1.5 D6:.5 Bb5 D6 | E6 D6 A5 D6 | C#6:4"
    below_bells = "F4:2 Bb4:2 | G4:2 C5:2 | C5:2 E5:2 | F5:2 D5:2 | Bb4:2 D5:2 | D5:2 F5:2 | A4:4 | A4:2 G4 E4"
    piece.accompany("-1213123", 0.34)
    piece.melody(string, 0, lute, 0.95, 0.25)
    piece.melody(music_box, 8, bells, 0.42, 0.3)
    piece.melody(string, 8, below_bells, 0.5, 0.1)
    for bar in range(len(piece.chords)):
        for beat, level in ((0, 0.3), (1.5, 0.24), (3, 0.2)):
            piece.note(drum, pitch("D2"), bar, beat, 0.8, level, 0)
        for beat in (1, 2.5, 3.5) if bar >= 4 else ():
            piece.note(wood, pitch("A5"), bar, beat, 0.15, 0.12, 0.6)
    piece.save_loop("casting_off")


def second_match_music():
    """Above the clouds: a quicker air in the same key, so that either piece of a match can follow the other."""
    piece = Piece("""Dm Am Bb F/A Gm Dm Asus A    F C Dm Am Bb Gm Asus A""", 4, tempo=100)
    bells = "A5 D6:.5 E6:.5 F6:1.5 E6:.5 | E6 C6 A5:2 | Bb5 D6:.5 F6:.5 G6 F6 | C6:3 A5 |" \
            "Bb5:1.5 C6:.5 D6 G6 | F6:1.5 E6:.5 D6 A5 | D6 E6 A6 E6 | C#6:3 -"
    lute = "C5 F5:.5 G5:.5 A5:1.5 G5:.5 | G5 E5 C5:2 | D5 F5:.5 A5:.5 G5 F5 | E5:3 C5 |" \
           "D5:1.5 F5:.5 Bb5 F5 | G5:1.5 D5:.5 Bb4 D5 | E5 D5 A4 D5 | E5 C#5 A4:2"
    above_lute = "- A6:3 | - G6:3 | - F6:3 | - E6:3 | - D6 F6:2 | - D6 G6:2 | - E6 A6:2 | E6:4"
    piece.accompany("-2312-34", 0.34)
    piece.melody(music_box, 0, bells, 0.46, 0.3)
    piece.melody(string, 8, lute, 0.95, 0.2)
    piece.melody(music_box, 8, above_lute, 0.22, -0.3)
    for bar in range(len(piece.chords)):
        for beat, level in ((0, 0.3), (2, 0.2), (2.5, 0.22)):
            piece.note(drum, pitch("D2"), bar, beat, 0.8, level, 0)
        for beat in (1, 3, 3.5) if bar >= 8 else (3,):
            piece.note(wood, pitch("D6"), bar, beat, 0.15, 0.1, -0.6)
    piece.save_loop("above_the_clouds")


def collection_music():
    """The long shelves: a quiet air in B flat, for turning pages by lamplight."""
    piece = Piece("""Bb F/A Gm Dm Eb Bb Gm F    Gm Dm Eb Bb Gm Dm Csus F7/C""", 4, tempo=84)
    bells = "D6:1.5 C6:.5 Bb5 F5 | A5:1.5 Bb5:.5 C6:2 | Bb5 D6 G5:2 | F5:1.5 G5:.5 A5:2 |" \
            "G5 Bb5:.5 C6:.5 Eb6:2 | D6:1.5 C6:.5 Bb5:2 | Bb5:.5 A5:.5 G5 D6:2 | C6:3 -"
    lute = "G5:1.5 A5:.5 Bb5 D6 | A5:1.5 F5:.5 D5:2 | G5 Bb5 Eb6 D6 | D6:1.5 C6:.5 Bb5:2 |" \
           "Bb5 A5 G5 Bb5 | A5:3 F5 | G5 C6 F5:2 | A5 C6 Eb6 C6"
    above_lute = "- D6:3 | - F6:3 | - G6:3 | - F6:3 | - D6 G6:2 | - F6:3 | - G6 F6:2 | Eb6:4"
    piece.accompany("-123-32-", 0.3)
    piece.melody(music_box, 0, bells, 0.44, 0.25)
    piece.melody(string, 8, lute, 0.85, 0.15, octave=-1)
    piece.melody(music_box, 8, above_lute, 0.2, -0.3)
    piece.save_loop("long_shelves")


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


# The sounds of a match. Their notes belong to D minor or its relative major, as the music's do.

def bell(hertz, seconds):
    partials = [(1, 1, seconds / 4), (2, 0.4, seconds / 6), (2.4, 0.22, seconds / 7), (3, 0.15, seconds / 9), (4.5, 0.06, 0.04)]
    return shaped(ringing(hertz, seconds, partials), 0.002, seconds / 3)


def chime(hertz, seconds):
    return shaped(ringing(hertz, seconds, [(1, 1, seconds / 4), (2, 0.14, seconds / 8), (6.27, 0.07, 0.03)]), 0.002, seconds / 3)


def glide(start, end, seconds):
    """A soft whistle that slides from one note to another."""
    phase = 2 * np.pi * np.cumsum(np.geomspace(pitch(start), pitch(end), int(seconds * RATE))) / RATE
    return shaped(np.sin(phase) + 0.15 * np.sin(2 * phase), 0.004, seconds * 0.8)


def gust(hertz, seconds, rise=0.4, seed=1):
    """Air that swells for that share of its time, and dies away in the rest."""
    return shaped(air(hertz, seconds, seed=seed), seconds * rise, seconds * (1 - rise))


def run(instrument, notes, step, seconds, level=1.0, at=0.0):
    """Notes one after another, as a list of (time, sound, level)."""
    return [(at + place * step, instrument(pitch(note), seconds), level) for place, note in enumerate(notes.split())]


def loudness(samples):
    """The level of the loudest tenth of a second, with the bass counting for less, as it does for the ear."""
    hertz = np.fft.rfftfreq(len(samples), 1 / RATE)
    heard = np.fft.irfft(np.fft.rfft(samples.mean(axis=1)) * hertz / np.hypot(hertz, 200), len(samples))
    energy = np.cumsum(heard ** 2)
    return np.sqrt((energy[RATE // 10:] - energy[:-RATE // 10]).max() / (RATE // 10))


def save_effects(effects):
    """All are made equally loud, as far as their peaks allow; the records say which are to be softer."""
    for name, parts in effects.items():
        tape = Tape(max(at + len(sound) / RATE for at, sound, _ in parts) + 0.15)
        for at, sound, level in parts:
            tape.add(at, sound, level)
        tape.save_effect(name, peak=min(0.85, 0.12 * np.abs(tape.samples).max() / loudness(tape.samples)))


def match_effects():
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
    greetings = {
        "pyralis": (string, "C5 F5 A5 C6 A5 F6", 0.08), "solenne": (bell, "F5 A5 G5 C6", 0.22),
        "fernwald": (string, "F4 G4 A4 C5 D5 C5", 0.15), "lunet": (chime, "A5 C6 E6 D6 G6 F6", 0.11),
        "kestrel": (chime, "C6 F6 C6 F6 A6", 0.09), "lancer_vane": (string, "C4 C4 F4 C5", 0.17),
        "mountain_fernwald": (bell, "F3 C4 D4 F4", 0.26), "nocturna": (bell, "D5 F5 E5 A4", 0.24),
    }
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
        **{f"greeting_{hero}": run(instrument, notes, step, 0.6, at=0.8) for hero, (instrument, notes, step) in greetings.items()},
    })


def splash():
    """Two steps and a hop, the wick catches, and the music box says good evening. The times are those of the film."""
    tape = Tape(2.8)
    parts = [*run(wood, "F4 C5", 0.3, 0.1, 0.5, 0.28), (0.85, glide("C5", "F5", 0.16), 0.2), (1.02, gust(700, 0.4, 0.15), 0.4),
             *run(string, "F3 C4 A4", 0.03, 1.0, 0.5, 1.08), *run(music_box, "F5 A5 C6 F6", 0.12, 0, 0.5, 1.1)]
    for at, sound, level in parts:
        tape.add(at, sound, level)
    tape.save_effect("splash", peak=0.5)


if __name__ == "__main__":
    for compose in (click, select, card_play, splash, match_effects, reward_effects, menu_music, match_music, second_match_music,
                    collection_music):
        if compose.__name__ in sys.argv or len(sys.argv) == 1:
            compose()
