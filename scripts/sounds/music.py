"""The pieces of music. Each is a loop."""

import subprocess

import numpy as np

from .ensemble import (ACCORDION, BASS, BASSOON, CASTANETS, CELESTA, CLARINET, DULCIMER, FLUTE, GLOCKENSPIEL, GUITAR, HAND_PERCUSSION,
                       HARP, MANDOLIN, MUSIC_BOX, MUTED_TRUMPET, OCARINA, PIZZICATO, RECORDER, STRINGS, TAIKO, TUBULAR_BELLS, WOODBLOCK,
                       Desk)
from .instruments import FOLDER, RATE, encode, semitone


def kink_at_seam(ogg):
    pcm = subprocess.check_output(["oggdec", "--quiet", "--raw", "--output=-", "-"], input=ogg)
    samples = np.frombuffer(pcm, "<i2").reshape(-1, 2).astype(float)
    return np.abs(np.diff(samples[[-2, -1, 0, 1]], n=2, axis=0)).max()


# Each chord from its bass upwards.
CHORDS = {
    "F": "F2 F3 A3 C4 F4", "F/A": "A2 F3 A3 C4 F4", "F7/C": "C3 F3 A3 C4 Eb4", "Gm": "G2 G3 Bb3 D4 G4", "G7": "G2 G3 B3 D4 F4",
    "G/D": "D3 G3 B3 D4 G4", "Am": "A2 E3 A3 C4 E4", "Am/E": "E3 A3 C4 E4 A4", "A": "A2 E3 A3 C#4 E4", "Asus": "A2 E3 A3 D4 E4",
    "Bb": "Bb2 F3 Bb3 D4 F4", "Bb/D": "D3 F3 Bb3 D4 F4", "Bbm": "Bb2 F3 Bb3 Db4 F4", "C": "C3 G3 C4 E4 G4", "C/E": "E3 G3 C4 E4 G4",
    "C7": "C3 G3 Bb3 E4 G4", "Cm": "C3 G3 C4 Eb4 G4", "Csus": "C3 G3 C4 F4 G4", "Dm": "D3 A3 D4 F4 A4", "Eb": "Eb3 G3 Bb3 Eb4 G4",
}


TAMBOURINE = 54


class Piece(Desk):
    """A desk that counts in bars and beats. Those who play breathe together with the phrases, and are never quite even."""

    PHRASE = 4  # bars

    def __init__(self, chords, beats_in_bar, tempo):
        self.chords = [[semitone(note) for note in CHORDS[name].split()] for name in chords.split()]
        self.beats_in_bar, self.beat = beats_in_bar, 60 / tempo
        self.hands = np.random.default_rng(tempo)
        self.held = []
        assert len(self.chords) % self.PHRASE == 0, "the last phrase is not whole"
        super().__init__(len(self.chords) * beats_in_bar * self.beat)

        # The loop's length was rounded.
        self.beat = self.length / RATE / len(self.chords) / beats_in_bar

    def seconds(self, beat):
        """A phrase presses on towards its middle and takes its time at the end."""
        phrase = self.PHRASE * self.beats_in_bar
        return self.beat * (beat - 0.009 * phrase * np.sin(2 * np.pi * beat / phrase) / np.pi)

    def play(self, player, notes, level, sharpness=1.0):
        """Notes are (beat, beats, semitone, stress), the stress being 1 for a plain one."""
        played, phrase, drift = [], self.PHRASE * self.beats_in_bar, 0
        for beat, beats, tone, stress in sorted(notes):
            drift = 0.7 * drift + self.hands.normal(0, 0.004 * sharpness)
            at = self.seconds(beat) + drift + self.hands.normal(0, 0.003 * sharpness)
            swell = np.sin(np.pi * beat / phrase / 2) ** 2
            velocity = stress * (74 + 7 * swell) + self.hands.normal(0, 3)
            held = self.seconds(beat + beats) - self.seconds(beat)
            played.append((at, held + player.rings * self.beat, tone, int(np.clip(velocity, 20, 120))))
        self.record(player, played, level)

    def melody(self, player, first_bar, score, level, octave=0):
        """Bars are parted by "|". "C6:2" lasts two beats, a bare note one, and "-" is a rest. "D6~" leans on the note after it:
        it is strange to the chord, and resolves by a step."""
        notes, leaning = [], None
        for bar, words in enumerate(score.split("|"), first_bar):
            beat = 0
            for name, _, length in (note.partition(":") for note in words.split()):
                beats = float(length or 1)
                if name != "-":
                    tone = semitone(name.rstrip("~")) + 12 * octave
                    belongs = tone % 12 in {each % 12 for each in self.chords[bar]}
                    assert leaning is None or belongs and abs(tone - leaning) <= 2, f"{name} in bar {bar + 1} resolves nothing"
                    leaning = tone if name.endswith("~") else None
                    assert not (belongs and leaning), f"{name} in bar {bar + 1} is no stranger to the chord"

                    start = bar * self.beats_in_bar + beat
                    self.held.append((start, start + beats, tone, leaning is not None))
                    stress = 1.06 if beat == 0 else 1 if beat % 1 == 0 else 0.92
                    notes.append((start, beats * (1 if leaning else 0.94), tone, stress + 0.1 * (leaning is not None)))
                beat += beats
            assert beat == self.beats_in_bar, f"bar {bar + 1} has {beat} beats"
        self.play(player, notes, level)

    def accompany(self, bars, pattern, level, plucked=GUITAR, bass=BASS, pad=STRINGS, bass_beats=(0,)):
        """A bass, chords that are held, and one who plucks the chord's notes on the half beats, by their place in it."""
        deep, held, broken = [], [], []
        for bar in bars:
            chord, start = self.chords[bar], bar * self.beats_in_bar
            for beat, until in zip(bass_beats, (*bass_beats[1:], self.beats_in_bar)):
                deep.append((start + beat, until - beat, chord[0] if beat == 0 else self.fifth(chord), 1.05 if beat == 0 else 0.85))
            held += [(start, self.beats_in_bar, tone, 0.8) for tone in chord[1:4]]
            broken += [(start + half / 2, 0.5, chord[int(place)], 1 if half % 2 == 0 else 0.88)
                       for half, place in enumerate(pattern) if place != "-"]
            self.held += [(start, start + self.beats_in_bar, tone, False) for tone in chord]
        if bass:
            self.play(bass, deep, level - 1)
        if pad:
            self.play(pad, held, level - 6)
        self.play(plucked, broken, level)

    @staticmethod
    def fifth(chord):
        """Below the chord's own notes, or its bass again where it has none."""
        return next((tone - 12 for tone in chord[1:] if (tone - chord[0]) % 12 == 7 and tone - 12 > 27), chord[0])

    def beats(self, player, bars, tone, rhythm, level):
        """The rhythm is (beat, stress) for each stroke in a bar."""
        self.play(player, [(bar * self.beats_in_bar + beat, 0.5, tone, stress) for bar in bars for beat, stress in rhythm], level, 0.8)

    def check_harmony(self):
        """Nothing may rub for longer than half a beat, or than the beat for which a note leans: neither a semitone, in any
        octave, nor a tritone that the chord lacks."""
        for place, (start, end, tone, leans) in enumerate(self.held):
            for other_start, other_end, other, other_leans in self.held[:place]:
                if min(end, other_end) - max(start, other_start) <= (1 if leans or other_leans else 0.5):
                    continue
                bar = int(max(start, other_start) // self.beats_in_bar)
                chord = {each % 12 for each in self.chords[bar]}
                apart = abs(tone - other) % 12
                assert apart != 1 and (apart != 6 or {tone % 12, other % 12} <= chord), \
                    f"{other} at beat {other_start} and {tone} at beat {start} clash in bar {bar + 1}"

    def save_loop(self, name, quality=0):
        self.check_harmony()
        mix = self.master(-16, ceiling=0.8)

        # The file begins in the last bar's echo, so it begins where both sides pass through zero. Compression moves the
        # two ends a little; of several such places, the one at which they still meet best is taken.
        starts = np.abs(mix[:, -2000:]).max(axis=0).argsort()[:6] - 2000
        takes = [encode(np.roll(mix, -start, axis=1).T, peak=np.abs(mix).max(), quality=quality) for start in starts]
        (FOLDER / f"{name}.ogg").write_bytes(min(takes, key=kink_at_seam))


def menu_music():
    """A slow waltz for the lamplighters, in F."""
    piece = Piece("""F Am/E Dm Am Bb F/A G7 C    F Am/E Dm F7/C Bb Bbm C7 F    Dm Am Bb F/A Gm Eb Csus C
                     Dm Gm C F Bb Gm Asus A      Dm Gm C Am Bb F/A Gm C        F Am/E Dm Am Bb F/A Gm F7/C
                     Bb F/A Gm Dm Eb Bb/D Cm F   Bb F/A Gm Dm Eb Bb/D F7/C Bb  Gm Dm Bb F/A Gm Bbm Csus C7""", 3, tempo=104)
    call = "C6:1.5 A5:.5 G5:.5 A5:.5 | E6:2 C6 | D6:1.5 A5:.5 G5:.5 A5:.5 | C6:2 A5 |" \
           "Bb5 D6 F6 | E6~:.5 F6:.5 C6 A5 | B5:1.5 A5:.5 G5:.5 F5:.5 | A5~ G5 A5:.5 Bb5:.5"
    answer = "C6:1.5 A5:.5 G5:.5 A5:.5 | E6:2 G6 | F6:1.5 E6:.5 D6:.5 A5:.5 | D6~ C6 Eb6 |" \
             "D6 F6 Bb5 | Db6:1.5 C6:.5 Bb5 | G5 Bb5 E5 | G5~ F5:2"
    bridge = "- A5:.5 D6:.5 E6:.5 F6:.5 | E6:1.5 C6:.5 A5 | - F5:.5 Bb5:.5 C6:.5 D6:.5 | D6~ C6:.5 A5:.5 F5 |" \
             "G5 Bb5 D6 | G6:1.5 F6:.5 Eb6 | F6 C6 G5 | F6~ E6:2"
    piece.accompany(range(24), "-1232-", -7)
    piece.melody(MUSIC_BOX, 0, f"{call} | {answer}", 0)
    piece.melody(CLARINET, 8, "A4:3 | C5:2 B4 | A4:3 | A4:2 C5 | Bb4:2 D5 | F5:2 Db5 | C5:2 Bb4 | A4 C5 F5", -5)
    piece.melody(ACCORDION, 16, bridge, 0, octave=-1)
    piece.melody(MUSIC_BOX, 20, bridge.split("|", 4)[4], -4)

    # The call in D minor, sung by the clarinet; the celesta echoes it, and then the music box answers.
    minor_call = "A4:1.5 F4:.5 G4:.5 F4:.5 | D5:2 Bb4 | C5:1.5 G4:.5 A4:.5 G4:.5 | Bb4~ A4 C5 |" \
                 "Bb4 D5 F5 | G5:.5 F5:.5 D5 Bb4 | D5:1.5 E5:.5 D5:.5 A4:.5 | D5~ C#5 E5"
    echoes = "-:3 | - G5:.5 Bb5:.5 D6 | -:3 | - F5:.5 A5:.5 C6 | -:3 | - D6 G6 | A5:3 | - C#6:.5 E6:.5 A6"
    minor_answer = "A5:1.5 F5:.5 G5:.5 F5:.5 | D6:2 G6 | E6:1.5 D6:.5 C6:.5 G5:.5 | D6~ C6 E6 |" \
                   "F6 D6 Bb5 | D6~ C6:.5 A5:.5 F5 | G5 Bb5 D6 | E6:2 C6"
    piece.accompany(range(24, 48), "-1232-", -7, plucked=HARP)
    piece.melody(CLARINET, 24, minor_call, 0)
    piece.melody(CELESTA, 24, echoes, -4)
    piece.melody(MUSIC_BOX, 32, minor_answer, 0)
    piece.melody(ACCORDION, 32, "D5:2 A4 | Bb4:2 D5 | C5:2 E5 | A4:2 C5 | Bb4:2 F4 | A4:2 C5 | Bb4:2 G4 | G4 C5 E5", -6)

    # The call again, broken into running notes below its own outline.
    running = "C5:.5 A4:.5 F4:.5 A4:.5 G4:.5 A4:.5 | E5:.5 C5:.5 A4:.5 C5:.5 E5 | D5:.5 A4:.5 F4:.5 A4:.5 G4:.5 A4:.5 |" \
              "C5:.5 A4:.5 E4:.5 A4:.5 C5 | Bb4:.5 D5:.5 F5:.5 D5:.5 F5 | C5:.5 F5:.5 C5 A4 | Bb4:.5 D5:.5 G5 D5 | F5 Eb5 C5"
    piece.melody(GUITAR, 40, running, -2)
    piece.melody(FLUTE, 40, "C6:3 | E6:3 | E6~ D6:2 | C6:3 | Bb5 D6 F6 | F6:3 | D6:2 Bb5 | Bb5~ A5:2", -1)

    # The lullaby, over a few plucked notes. Towards its end the guitar wakes, and climbs back to F.
    lullaby = "F6:2 D6 | D6~ C6 A5 | Bb5 D6 G6 | G6~ F6:2 | Eb6:2 G6 | F6 D6 Bb5 | C6:1.5 D6:.5 Eb6 | D6~ C6:2 |" \
              "F6:2 D6 | C6:2 F6 | G6:1.5 F6:.5 D6 | A5:3 | G5 Bb5 Eb6 | D6:1.5 C6:.5 Bb5 | A5:2 C6 | C6~ Bb5:2"
    waking = "D5:1.5 Bb4:.5 A4:.5 Bb4:.5 | F5:2 D5 | F5:1.5 D5:.5 C5:.5 D5:.5 | A5:2 F5 |" \
             "G5:1.5 F5:.5 D5 | F5 Db5 Bb4 | C5 F5 G5 | F5~ E5:2"
    piece.accompany(range(48, 72), "--2-3-", -8, plucked=HARP)
    piece.melody(CELESTA, 48, lullaby, -2)
    piece.melody(GUITAR, 64, waking, -1)
    piece.save_loop("lamplighters_waltz")


def match_music():
    """Airships casting off: D minor, over a frame drum, with room left for the sounds of the match."""
    piece = Piece("""Dm G/D Dm C Bb F Gm A    Bb C Am Dm Gm Bb Asus A
                     F C/E Dm Am Bb F/A Gm C  F F/A Bb Gm Dm Gm Asus A
                     Dm G/D Dm C Bb F Gm A    Dm C Bb F/A Gm Bb Asus A""", 4, tempo=92)
    theme = "D5:1.5 A4:.5 D5:.5 E5:.5 F5 | G5:1.5 D5:.5 B4:2 | A4:.5 D5:.5 F5:.5 A5 G5:.5 F5:.5 D5:.5 | F5~:.5 E5 C5:.5 G4:2 |" \
            "F5:1.5 D5:.5 Bb4:.5 C5:.5 D5 | C5:1.5 A4:.5 F5:2 | G5 F5:.5 E5:.5 D5 Bb4 | D5~:.5 C#5 E5:.5 A4:2"
    bells = "D6:1.5 F6:.5 D6 Bb5 | C6:.5 D6:.5 E6 G6:2 | F6~:.5 E6 C6:.5 A5 C6 | D6:.5 E6:.5 F6 A6:2 |" \
            "G6:1.5 F6:.5 D6 Bb5 | F6:1.5 D6:.5 Bb5 D6 | E6 D6 A5 D6 | D6~ C#6:3"
    below_bells = "F4:2 Bb4:2 | G4:2 C5:2 | C5:2 E5:2 | F5:2 D5:2 | Bb4:2 D5:2 | D5:2 F5:2 | A4:4 | A4:2 C#5 E4"
    piece.accompany(range(16), "-1213123", -7, bass_beats=(0, 2.5))
    piece.melody(MANDOLIN, 0, theme, 0)
    piece.melody(CELESTA, 8, bells, 0)
    piece.melody(CLARINET, 8, below_bells, -5)

    # The wind drops: the bells drift, and the flute remembers the theme at half its pace.
    drifting = "C6:2 A5 F5 | A5~ G5:2 C6 | F6:2 D6 A5 | D6~ C6:3 | D6:2 F6 D6 | C6:2 A5:2 | Bb5 D6 G6:2 | F6~ E6:3"
    slow_theme = "F5:3 C5 | F5 G5 A5:2 | C6~ Bb5:2 F5 | D5:4 | A4 D5 F5 A5 | G5:2 D5 Bb4 | A4:2 D5 E5 | D5~ C#5:3"
    piece.accompany(range(16, 32), "--2-3-2-", -8, plucked=HARP)
    piece.melody(MUSIC_BOX, 16, drifting, -1)
    piece.melody(FLUTE, 24, slow_theme, -1)

    # The bells take the theme, and the mandolin answers wherever they rest.
    answers = "F4 A4 D5 A4 | - B4 G4:.5 B4:.5 D5 | F5:2 D5:2 | - C5 G4:.5 C5:.5 E5 | D5:2 Bb4:2 | A4:2 F4:.5 A4:.5 C5 |" \
              "Bb4:2 G4:2 | E5:2 A4:.5 C#5:.5 E5"
    homeward = "F5:1.5 D5:.5 F5:.5 G5:.5 A5 | G5:1.5 E5:.5 C5:2 | D5:1.5 Bb4:.5 D5:.5 E5:.5 F5 | D5~:.5 C5 A4:.5 F5:2 |" \
               "G5 F5:.5 D5:.5 Bb4 D5 | F5:1.5 G5:.5 F5 D5 | E5 D5 A4 D5 | D5~ C#5:3"
    above_homeward = "A5:2 D6:2 | E6:2 G5:2 | F6:2 D6:2 | A5:2 C6:2 | Bb5:2 G6:2 | F6:2 D6:2 | A5:2 D6:2 | E6:4"
    piece.accompany(range(32, 48), "-1213123", -7, bass_beats=(0, 2.5))
    piece.melody(CELESTA, 32, theme, 0, octave=1)
    piece.melody(MANDOLIN, 32, answers, -3)
    piece.melody(ACCORDION, 40, homeward, 0)
    piece.melody(GLOCKENSPIEL, 40, above_homeward, -7)

    sailing = (*range(16), *range(30, 48))
    piece.beats(TAIKO, sailing, semitone("G4"), ((0, 1.1), (1.5, 0.9), (3, 0.8)), -7)
    piece.beats(CASTANETS, [bar for bar in sailing if bar >= 4], semitone("A5"), ((1, 0.9), (2.5, 0.8), (3.5, 0.7)), -15)
    piece.save_loop("casting_off")


def second_match_music():
    """Above the clouds: an air in the same key, so that either piece of a match can follow the other."""
    piece = Piece("""Dm Am Bb F/A Gm Dm Asus A   F C Dm Am Bb Gm Asus A
                     Bb F/A Gm Dm Eb Bb/D Cm F   Dm Am Bb F/A Gm Dm Asus A
                     Dm Bb Am F Bb Gm F/A C      Dm Am Bb F/A Gm Dm Bb C    Gm Bb Asus A""", 4, tempo=100)
    theme = "A5 D6:.5 E6:.5 F6:1.5 E6:.5 | F6~:.5 E6:.5 C6 A5:2 | Bb5 D6:.5 F6:.5 G6 F6 | D6~ C6:2 A5 |" \
            "Bb5:1.5 C6:.5 D6 G6 | F6:1.5 E6:.5 D6 A5 | D6 E6 A6 E6 | D6~ C#6:2 -"
    lute = "C5 F5:.5 G5:.5 A5:1.5 G5:.5 | G5 E5 C5:2 | D5 F5:.5 A5:.5 G5 F5 | F5~ E5:2 C5 |" \
           "D5:1.5 F5:.5 Bb5 F5 | G5:1.5 D5:.5 Bb4 D5 | E5 D5 A4 D5 | E5 C#5 A4:2"
    above_lute = "- A6:3 | - G6:3 | - F6:3 | - E6:3 | - D6 F6:2 | - D6 G6:2 | - E6 A6:2 | E6:4"
    piece.accompany(range(32), "-2312-34", -7, bass_beats=(0, 2))
    piece.melody(OCARINA, 0, theme, 0)
    piece.melody(MANDOLIN, 8, lute, 0)
    piece.melody(GLOCKENSPIEL, 8, above_lute, -8)

    # A broader tune in B flat, and the theme an octave lower, with the bells circling over it.
    broad = "F5:1.5 D5:.5 Bb4 D5 | D5~:.5 C5 D5:.5 C5 A4 | Bb4 D5:.5 G5:.5 F5 D5 | Bb4~ A4:2 D5 |" \
            "G5:1.5 F5:.5 Eb5 G5 | F5:1.5 D5:.5 Bb4:2 | C5 Eb5:.5 G5:.5 Eb5 C5 | A4 C5 F5:2"
    above_broad = "-:2 D6 F6 | -:2 A5:2 | -:2 Bb5 D6 | - A5:.5 D6:.5 F6:2 | -:2 Bb5 Eb6 | -:2 D6 F6 | Eb6:2 G6:2 | F6:3 -"
    circling = "-:2 F6:.5 D6:.5 A5 | -:2 E6:.5 C6:.5 A5 | D6:2 Bb5:2 | - A5:.5 C6:.5 F6:2 |" \
               "G5:2 Bb5:2 | -:2 F6:.5 D6:.5 A5 | E6:2 D6:2 | E6:.5 C#6:.5 A5 E6:2"
    piece.melody(ACCORDION, 16, broad, 0)
    piece.melody(MANDOLIN, 24, theme, 0, octave=-1)
    piece.melody(CELESTA, 16, f"{above_broad} | {circling}", -5)

    # A glide: the theme at half its pace over a few plucked notes; the clarinet has the last word.
    gliding = "A5:2 D6 E6 | G6~ F6:3 | E6:2 C6:2 | Bb5~ A5:3 | Bb5:2 D6 F6 | G6:2 D6:2 | C6:3 A5 | A5~ G5:3"
    last_word = "F4:2 A4 D5 | D5~ C5:2 A4 | D5:2 F5 D5 | D5~ C5:3 | Bb4 D5 G5:2 | F5:2 D5 A4 | Bb4:2 D5 F5 | F5~ E5:3 |" \
                "D5:2 Bb4:2 | D5:2 F5:2 | E5:2 D5:2 | D5~ C#5:3"
    piece.accompany(range(32, 52), "--1-2-3-", -8, plucked=HARP)
    piece.melody(FLUTE, 32, gliding, -1)
    piece.melody(CLARINET, 40, last_word, -1)

    piece.beats(TAIKO, range(32), semitone("A4"), ((0, 1.1), (2, 0.8), (2.5, 0.9)), -8)
    piece.beats(CASTANETS, range(8, 32), semitone("D6"), ((1, 0.9), (3, 0.9), (3.5, 0.7)), -15)
    piece.save_loop("above_the_clouds")


def third_match_music():
    """A reel for kites over the roofs: the quickest of the pieces, in G with a minor third and a bright E."""
    piece = Piece("""Gm F Gm Dm Gm F Dm Gm    Gm F Gm Dm Gm F Dm Gm    Bb F Gm Dm Bb F C Gm
                     Gm C Gm C Bb F Dm Gm     Gm F Gm Dm Gm F Dm Gm""", 4, tempo=138)
    reel = "G5:.5 Bb5:.5 D6:.5 Bb5:.5 G5:.5 A5:.5 Bb5:.5 G5:.5 | A5:.5 C6:.5 F6:.5 C6:.5 A5:.5 Bb5:.5 C6:.5 A5:.5 |" \
           "Bb5 G5:.5 Bb5:.5 D6:.5 G6:.5 F6:.5 D6:.5 | F6:.5 D6:.5 A5:.5 D6:.5 F5 A5 |" \
           "G5:.5 Bb5:.5 D6:.5 Bb5:.5 G5:.5 A5:.5 Bb5:.5 G5:.5 | C6 A5:.5 C6:.5 F6:.5 E6:.5 D6:.5 C6:.5 |" \
           "D6:.5 A5:.5 F5:.5 A5:.5 D6:.5 C6:.5 Bb5:.5 A5:.5 | A5~:.5 G5:1.5 G5 -"
    long_notes = "D5:4 | C5:2 A4:2 | Bb4:2 D5:2 | F5:2 D5:2 | Bb4:4 | A4:2 C5:2 | F5:2 A4:2 | Bb4:3 -"
    kites = "F6:1.5 D6:.5 Bb5 D6 | D6~:.5 C6 A5:.5 F5 A5 | Bb5:.5 D6:.5 G6 F6:.5 D6:.5 Bb5 | A5:1.5 D6:.5 F6:2 |" \
            "F6:1.5 G6:.5 F6:.5 D6:.5 Bb5 | C6:.5 F6:.5 A6 F6:.5 C6:.5 A5 | G5:.5 C6:.5 E6:.5 G6:.5 E6 C6 | A5~ G5:3"
    lull = "D5:3 G5 | E5:2 G5 C5 | Bb4:2 D5 G5 | F5~ E5:3 | D5:2 F5 Bb5 | Bb5~ A5:2 F5 | D5 F5 A5:2 | A5~ G5:3"
    piece.accompany(range(24), "1-232-23", -7, plucked=DULCIMER, pad=None, bass_beats=(0, 2))
    piece.accompany(range(24, 32), "1-2-3-2-", -8, plucked=HARP)
    piece.accompany(range(32, 40), "1-232-23", -6, plucked=GUITAR, bass_beats=(0, 2))
    piece.melody(RECORDER, 0, reel, 0)
    piece.melody(MANDOLIN, 8, reel, 0, octave=-1)
    piece.melody(RECORDER, 8, long_notes, -5, octave=1)
    piece.melody(ACCORDION, 16, kites, 0, octave=-1)
    piece.melody(GLOCKENSPIEL, 16, kites, -9)
    piece.melody(CLARINET, 24, lull, -1)
    piece.melody(MANDOLIN, 32, reel, -1, octave=-1)
    piece.melody(RECORDER, 32, reel, 0)

    dancing = (*range(4, 24), *range(30, 40))
    piece.beats(TAIKO, dancing, semitone("C5"), ((0, 1.1), (1.5, 0.8), (2, 0.9), (3.5, 0.8)), -8)
    piece.beats(HAND_PERCUSSION, [bar for bar in dancing if bar >= 8], TAMBOURINE, ((1, 1), (3, 1), (3.5, 0.7)), -16)
    piece.save_loop("kites_over_the_roofs")


def boss_music():
    """A villain of the puppet stage tiptoes in, and casts a larger shadow than his own: the darkest of the pieces, on A with a
    flat second."""
    sneaking = "Am Bb Am Gm Am Bb Gm Am"
    piece = Piece(f"{sneaking} {sneaking} Dm Bb F C Dm Gm Asus A   Dm Bb Gm Am F/A Gm Bb Am   {sneaking}", 4, tempo=112)
    theme = "A3:.5 -:.5 A3:.5 C4:.5 E4 C4 | D4:.5 -:.5 D4:.5 Bb3:.5 F3 Bb3 | A3:.5 -:.5 C4:.5 E4:.5 A4 E4 | A4~:.5 G4 D4:.5 Bb3:2 |" \
            "A3:.5 -:.5 A3:.5 C4:.5 E4 C4 | F4:1.5 D4:.5 Bb3:2 | G4 F4:.5 D4:.5 Bb3 G3 | Bb3~ A3:3"
    echo = "-:3 A5:.5 E5:.5 | -:3 F5:.5 D5:.5 | -:3 E5:.5 A5:.5 | -:2 G5 D5 | -:3 C6:.5 A5:.5 | -:2 Bb5 F5 | -:2 D5 G5 | - E5 A5:2"
    boast = "D5:1.5 A4:.5 F4 A4 | F5:1.5 D5:.5 Bb4:2 | C5 F5 A5:1.5 F5:.5 | F5~ E5:2 C5 |" \
            "F5:1.5 E5:.5 D5 A4 | Bb4 D5 G5:2 | E5 D5 A4 D5 | D5~ C#5:3"
    moonlight = "A5:2 D6:2 | G6~ F6:3 | D6:2 Bb5:2 | D6~ C6:3 | A5:2 C6:2 | Bb5:2 G5:2 | D6:2 F6:2 | E6:4"
    piece.accompany(range(16), "1-1-2-1-", -6, plucked=PIZZICATO, pad=None, bass_beats=(0, 2))
    piece.accompany(range(16, 24), "12321232", -8, plucked=PIZZICATO, bass_beats=(0, 2))
    piece.accompany(range(24, 32), "--1-2-3-", -9, plucked=HARP)
    piece.accompany(range(32, 40), "1-1-2-12", -6, plucked=PIZZICATO, bass_beats=(0, 2))
    piece.melody(BASSOON, 0, f"{theme} | {theme}", 0)
    piece.melody(CELESTA, 8, echo, -4)
    piece.melody(MUTED_TRUMPET, 16, boast, -1)
    piece.melody(MUSIC_BOX, 24, moonlight, -2)
    piece.melody(BASSOON, 32, theme, 0)
    piece.melody(CLARINET, 32, theme, -3, octave=1)
    piece.melody(CELESTA, 32, echo, -5)

    marching = (*range(8, 24), *range(30, 40))
    piece.beats(TAIKO, marching, semitone("E4"), ((0, 1.15), (2, 0.9), (3.5, 0.8)), -6)
    piece.beats(WOODBLOCK, marching, semitone("A4"), ((1, 0.9), (3, 0.9)), -14)
    piece.melody(TUBULAR_BELLS, 24, "D5:4 | -:4 | -:4 | A4:4 | -:4 | -:4 | -:4 | A4:4", -8)
    piece.save_loop("a_larger_shadow", quality=-0.01)


def fountain_music():
    """Coins that sink through lit water: a waltz in F, light enough to be wished upon."""
    wish, ripples, depths = "F Dm Bb C F/A Bb Gm C", "Bb F/A Gm C Am Dm Gm C", "Dm Bb F C Dm Gm Csus C"
    piece = Piece(f"{wish} {wish} {ripples} {depths} {ripples} {wish}", 3, tempo=112)
    theme = "A5 C6 F6 | D6:2 A5 | Bb5 D6 F6 | F6~ E6:2 | C6 A5 F5 | D5 F5 Bb5 | G5 Bb5 D6 | D6~ C6:2"
    rings = "D6:2 F5 | C6:2 A5 | Bb5 G5 D5 | A5~ G5:2 | C6 E6 C6 | A5:2 F5 | D5 G5 Bb5 | G5:2 E5"
    sinking = "D5:2 F5 | D5 F5 Bb5 | A5:2 C5 | E5 G5 C6 | A5:2 D5 | Bb4 D5 G5 | F5:3 | E5:3"
    drops = "- C6 F6 | - A5 D6 | - D6 F6 | - C6 E6 | - C6 F6 | - D6 F6 | - D6 G6 | - E6 G6"
    piece.accompany(range(24), "-1232-", -7, plucked=HARP)
    piece.accompany(range(24, 32), "-1-2-3", -8, plucked=HARP)
    piece.accompany(range(32, 48), "-1232-", -7, plucked=HARP)
    piece.melody(MUSIC_BOX, 0, theme, 0)
    piece.melody(MANDOLIN, 8, theme, 0, octave=-1)
    piece.melody(GLOCKENSPIEL, 8, drops, -8)
    piece.melody(FLUTE, 16, rings, 0)
    piece.melody(CLARINET, 24, sinking, 0)
    piece.melody(OCARINA, 32, rings, 0)
    piece.melody(CELESTA, 40, theme, 0)
    piece.save_loop("coins_in_the_water")


def beacon_music():
    """The keeper's watch: a slow round in D minor, in which one lamp answers another across the fog."""
    watch, ships, fog = "Dm F C Gm Bb F Asus A", "Bb C Am Dm Gm C F A", "Gm Dm Bb F Gm Dm Asus A"
    piece = Piece(f"{watch} {watch} {ships} {fog} {watch}", 4, tempo=88)
    theme = "D5:2 F5 A5 | A5:3 F5 | G5:2 E5 C5 | D5:3 Bb4 | D5 F5 Bb5:2 | A5:2 C6:2 | D5:2 A4 D5 | D5~ C#5:3"
    answer = "-:2 A5:2 | -:2 C6:2 | -:2 E5 G5 | -:2 Bb5:2 | -:2 D6:2 | -:2 F6:2 | -:2 E6 A5 | -:2 E6:2"
    passing = "D6:2 Bb5 F5 | E6:2 C6 G5 | C6:2 A5 E5 | F5:3 D5 | Bb5:2 G5 D5 | E5 G5 C6:2 | A5:2 F5 C6 | D6~ C#6:3"
    drifting = "G5 Bb5 D6 Bb5 | A5 D6 F6 A5 | D6 F6 D6 Bb5 | C6:2 A5 F5 | Bb5 D6 G6 D6 | F6 D6 A5 F5 | E5 A5 D6 A5 | E6 C#6 A5:2"
    piece.accompany(range(24), "-1213123", -7, bass_beats=(0, 2))
    piece.accompany(range(24, 32), "--2-3-2-", -8, plucked=HARP)
    piece.accompany(range(32, 40), "-1213123", -7, bass_beats=(0, 2))
    piece.melody(CLARINET, 0, theme, 0)
    piece.melody(ACCORDION, 8, theme, 0)
    piece.melody(GLOCKENSPIEL, 8, answer, -7)
    piece.melody(FLUTE, 16, passing, 0)
    piece.melody(CELESTA, 24, drifting, 0)
    piece.melody(MANDOLIN, 32, theme, 0)
    piece.melody(MUSIC_BOX, 32, answer, -5)
    piece.beats(TAIKO, (*range(8, 24), *range(32, 40)), semitone("G4"), ((0, 1), (2.5, 0.7)), -9)
    piece.save_loop("the_keepers_watch")


def collection_music():
    """The long shelves: a quiet air in B flat, for turning pages by lamplight."""
    piece = Piece("""Bb F/A Gm Dm Eb Bb Gm F    Gm Dm Eb Bb Gm Dm Csus F7/C   Gm Cm F Bb Eb Dm Gm F
                     Dm Gm Eb Bb/D Cm Gm Csus F7/C   Bb F/A Gm Dm Eb Bb Gm F  Eb Bb/D Cm F Gm Eb Csus F7/C""", 4, tempo=84)
    bells = "D6:1.5 C6:.5 Bb5 F5 | A5:1.5 Bb5:.5 C6:2 | Bb5 D6 G5:2 | F5:1.5 G5:.5 A5:2 |" \
            "G5 Bb5:.5 C6:.5 Eb6:2 | D6:1.5 C6:.5 Bb5:2 | Bb5:.5 A5:.5 G5 D6:2 | D6~ C6:2 -"
    lute = "G5:1.5 A5:.5 Bb5 D6 | A5:1.5 F5:.5 D5:2 | G5 Bb5 Eb6 D6 | D6:1.5 C6:.5 Bb5:2 |" \
           "Bb5 A5 G5 Bb5 | A5:3 F5 | G5 C6 F5:2 | A5 C6 Eb6 C6"
    above_lute = "- D6:3 | - F6:3 | - G6:3 | - F6:3 | - D6 G6:2 | - F6:3 | - G6 F6:2 | Eb6:4"
    piece.accompany(range(16), "-123-32-", -8)
    piece.melody(MUSIC_BOX, 0, bells, 0)
    piece.melody(CLARINET, 8, lute, 0, octave=-1)
    piece.melody(CELESTA, 8, above_lute, -7)

    # A page is turned: the clarinet goes on alone, and the flute reads out what it found.
    page = "D5:1.5 C5:.5 Bb4 G4 | Eb5:2 D5:.5 C5:.5 G4 | D5~ C5:1.5 A4:.5 F4 | D5:3 F5 |" \
           "G5:1.5 F5:.5 Eb5 Bb4 | F5:2 D5 A4 | Bb4 D5 G5:1.5 F5:.5 | D5~ C5:3"
    found = "A5:2 F5 D5 | C6~ Bb5:2 D6 | G5 Bb5 Eb6:1.5 D6:.5 | D6:3 Bb5 | C6:1.5 D6:.5 Eb6 G6 | D6:2 Bb5:2 | F5 G5 C6:2 | Bb5~ A5:2 C6"
    piece.accompany(range(16, 32), "--2-3-2-", -8, plucked=HARP)
    piece.melody(GUITAR, 16, page, 0)
    piece.melody(FLUTE, 24, found, -1)

    # The first tune again, an octave lower, with little lights above it; then the lamp burns down.
    lights = "-:2 F6:2 | -:3 F6 | - D6 G6:2 | -:2 D6 F6 | -:3 G6 | -:2 F6:2 | -:3 G6 | -:2 A5 F5"
    embers = "Bb5:2 G5:2 | F5:1.5 G5:.5 Bb5 D6 | Eb6:2 C6 G5 | D6~ C6:2 A5 | Bb5:2 D6:2 | Bb5 G5 Eb5:2 | F5:2 G5 C6 | Bb5~ A5:3"
    piece.accompany(range(32, 48), "-123-32-", -8)
    piece.melody(CLARINET, 32, bells, -1, octave=-1)
    piece.melody(CELESTA, 32, lights, -7)
    piece.melody(MUSIC_BOX, 40, embers, -1)
    piece.save_loop("long_shelves", quality=-0.01)
