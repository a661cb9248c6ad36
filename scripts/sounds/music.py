"""The pieces of music. Each is a loop."""

import subprocess

import numpy as np

from .instruments import FOLDER, RATE, Tape, drum, encode, music_box, pad, pitch, string, wood


def kink_at_seam(ogg):
    pcm = subprocess.check_output(["oggdec", "--quiet", "--raw", "--output=-", "-"], input=ogg)
    samples = np.frombuffer(pcm, "<i2").reshape(-1, 2).astype(float)
    return np.abs(np.diff(samples[[-2, -1, 0, 1]], n=2, axis=0)).max()


def semitones(hertz):
    """How far above A4 that is."""
    return round(12 * np.log2(hertz / 440))


# Each chord from its bass upwards.
CHORDS = {
    "F": "F2 F3 A3 C4 F4", "F/A": "A2 F3 A3 C4 F4", "F7/C": "C3 F3 A3 C4 Eb4", "Gm": "G2 G3 Bb3 D4 G4", "G7": "G2 G3 B3 D4 F4",
    "G/D": "D3 G3 B3 D4 G4", "Am": "A2 E3 A3 C4 E4", "Am/E": "E3 A3 C4 E4 A4", "A": "A2 E3 A3 C#4 E4", "Asus": "A2 E3 A3 D4 E4",
    "Bb": "Bb2 F3 Bb3 D4 F4", "Bb/D": "D3 F3 Bb3 D4 F4", "Bbm": "Bb2 F3 Bb3 Db4 F4", "C": "C3 G3 C4 E4 G4", "C/E": "E3 G3 C4 E4 G4",
    "C7": "C3 G3 Bb3 E4 G4", "Cm": "C3 G3 C4 Eb4 G4", "Csus": "C3 G3 C4 F4 G4", "Dm": "D3 A3 D4 F4 A4", "Eb": "Eb3 G3 Bb3 Eb4 G4",
}


class Piece(Tape):
    """A tape that counts in bars and beats, played by hands that are never quite even."""

    def __init__(self, chords, beats_in_bar, tempo):
        self.chords = [[pitch(note) for note in CHORDS[name].split()] for name in chords.split()]
        self.beats_in_bar, self.beat = beats_in_bar, 60 / tempo
        self.hands = np.random.default_rng(tempo)
        self.held = []
        super().__init__(len(self.chords) * beats_in_bar * self.beat)

    def note(self, instrument, hertz, bar, beat, beats, level, pan):
        start = bar * self.beats_in_bar + beat
        self.held.append((start, start + beats, semitones(hertz)))

        # Everything is a little late, which keeps the first attack clear of the seam.
        at = start * self.beat + self.hands.uniform(0.07, 0.082)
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

    def accompany(self, bars, pattern, level):
        """A pad, a bass, and a harp that plucks the chord's notes on the half beats, by their place in it."""
        for bar in bars:
            chord = self.chords[bar]
            self.note(string, chord[0], bar, 0, self.beats_in_bar, 1.5 * level, 0)
            for place, hertz in enumerate(chord[1:4]):
                self.note(pad, hertz, bar, 0, self.beats_in_bar, 0.2 * level, 0.5 * (place - 1))
            for half, place in enumerate(pattern):
                if place != "-":
                    self.note(string, chord[int(place)], bar, half / 2, min(1.5, self.beats_in_bar - half / 2), level, -0.35)

    def check_harmony(self):
        """Nothing may rub for longer than half a beat: neither a semitone, in any octave, nor a tritone that the chord lacks."""
        for place, (start, end, tone) in enumerate(self.held):
            for other_start, other_end, other in self.held[:place]:
                if min(end, other_end) - max(start, other_start) <= 0.5:
                    continue
                bar = int(max(start, other_start) // self.beats_in_bar)
                chord = {semitones(hertz) % 12 for hertz in self.chords[bar]}
                apart = abs(tone - other) % 12
                assert apart != 1 and (apart != 6 or {tone % 12, other % 12} <= chord), f"two notes clash in bar {bar + 1}"

    def save_loop(self, name):
        self.check_harmony()
        self.echo(2.6, 0.3)

        # The file begins in the last bar's echo, so it begins where both sides pass through zero. Compression moves the
        # two ends a little; of several such places, the one at which they still meet best is taken.
        starts = np.abs(self.samples[:RATE // 20]).max(axis=1).argsort()[:12]
        takes = [encode(np.roll(self.samples, -start, axis=0), peak=0.85, quality=0.4) for start in starts]
        (FOLDER / f"{name}.ogg").write_bytes(min(takes, key=kink_at_seam))


def menu_music():
    """A slow waltz for the lamplighters, in F."""
    piece = Piece("""F Am/E Dm Am Bb F/A G7 C    F Am/E Dm F7/C Bb Bbm C7 F    Dm Am Bb F/A Gm Eb Csus C
                     Dm Gm C F Bb Gm Asus A      Dm Gm C Am Bb F/A Gm C        F Am/E Dm Am Bb F/A Gm F7/C
                     Bb F/A Gm Dm Eb Bb/D Cm F   Bb F/A Gm Dm Eb Bb/D F7/C Bb  Gm Dm Bb F/A Gm Bbm Csus C7""", 3, tempo=104)
    call = "C6:1.5 A5:.5 G5:.5 A5:.5 | E6:2 C6 | D6:1.5 A5:.5 G5:.5 A5:.5 | C6:2 A5 |" \
           "Bb5 D6 F6 | E6:.5 F6:.5 C6 A5 | B5:1.5 A5:.5 G5:.5 F5:.5 | G5:2 A5:.5 Bb5:.5"
    answer = "C6:1.5 A5:.5 G5:.5 A5:.5 | E6:2 G6 | F6:1.5 E6:.5 D6:.5 A5:.5 | C6:2 Eb6 |" \
             "D6 F6 Bb5 | Db6:1.5 C6:.5 Bb5 | G5 Bb5 E5 | F5:3"
    bridge = "- A5:.5 D6:.5 E6:.5 F6:.5 | E6:1.5 C6:.5 A5 | - F5:.5 Bb5:.5 C6:.5 D6:.5 | C6:1.5 A5:.5 F5 |" \
             "G5 Bb5 D6 | G6:1.5 F6:.5 Eb6 | F6 C6 G5 | E6:3"
    piece.accompany(range(48), "-1232-", 0.36)
    piece.melody(music_box, 0, f"{call} | {answer}", 0.5, 0.25)
    piece.melody(string, 8, "A4:3 | C5:2 B4 | A4:3 | A4:2 C5 | Bb4:2 D5 | F5:2 Db5 | C5:2 Bb4 | A4 C5 F5", 0.4, 0.4)
    piece.melody(string, 16, bridge, 0.85, 0.1, octave=-1)
    piece.melody(music_box, 20, bridge.split("|", 4)[4], 0.4, 0.25)

    # The call in D minor, sung by the lute; the music box echoes it, and then answers.
    minor_call = "A4:1.5 F4:.5 G4:.5 F4:.5 | D5:2 Bb4 | C5:1.5 G4:.5 A4:.5 G4:.5 | A4:2 C5 |" \
                 "Bb4 D5 F5 | G5:.5 F5:.5 D5 Bb4 | D5:1.5 E5:.5 D5:.5 A4:.5 | C#5:2 E5"
    echoes = "-:3 | - G5:.5 Bb5:.5 D6 | -:3 | - F5:.5 A5:.5 C6 | -:3 | - D6 G6 | A5:3 | - C#6:.5 E6:.5 A6"
    minor_answer = "A5:1.5 F5:.5 G5:.5 F5:.5 | D6:2 G6 | E6:1.5 D6:.5 C6:.5 G5:.5 | C6:2 E6 |" \
                   "F6 D6 Bb5 | C6:1.5 A5:.5 F5 | G5 Bb5 D6 | E6:2 C6"
    piece.melody(string, 24, minor_call, 0.85, 0.1)
    piece.melody(music_box, 24, f"{echoes} | {minor_answer}", 0.45, 0.25)
    piece.melody(string, 32, "D5:2 A4 | Bb4:2 D5 | C5:2 E5 | A4:2 C5 | Bb4:2 F4 | A4:2 C5 | Bb4:2 G4 | G4 C5 E5", 0.5, 0.4)

    # The call again, broken into running notes below its own outline.
    running = "C5:.5 A4:.5 F4:.5 A4:.5 G4:.5 A4:.5 | E5:.5 C5:.5 A4:.5 C5:.5 E5 | D5:.5 A4:.5 F4:.5 A4:.5 G4:.5 A4:.5 |" \
              "C5:.5 A4:.5 E4:.5 A4:.5 C5 | Bb4:.5 D5:.5 F5:.5 D5:.5 F5 | C5:.5 F5:.5 C5 A4 | Bb4:.5 D5:.5 G5 D5 | F5 Eb5 C5"
    piece.melody(string, 40, running, 0.75, 0.1)
    piece.melody(music_box, 40, "C6:3 | E6:3 | D6:3 | C6:3 | Bb5 D6 F6 | F6:3 | D6:2 Bb5 | A5:3", 0.4, 0.25)

    # The lullaby, over a few plucked notes. Towards its end the lute wakes, and climbs back to F.
    lullaby = "F6:2 D6 | C6:2 A5 | Bb5 D6 G6 | F6:3 | Eb6:2 G6 | F6 D6 Bb5 | C6:1.5 D6:.5 Eb6 | C6:3 |" \
              "F6:2 D6 | C6:2 F6 | G6:1.5 F6:.5 D6 | A5:3 | G5 Bb5 Eb6 | D6:1.5 C6:.5 Bb5 | A5:2 C6 | Bb5:3"
    waking = "D5:1.5 Bb4:.5 A4:.5 Bb4:.5 | F5:2 D5 | F5:1.5 D5:.5 C5:.5 D5:.5 | A5:2 F5 |" \
             "G5:1.5 F5:.5 D5 | F5 Db5 Bb4 | C5 F5 G5 | E5:3"
    piece.accompany(range(48, 72), "--2-3-", 0.23)
    piece.melody(music_box, 48, lullaby, 0.35, 0.25)
    piece.melody(string, 64, waking, 0.55, 0.1)
    piece.save_loop("lamplighters_waltz")


def match_music():
    """Airships casting off: D minor, over a frame drum, with room left for the sounds of the match."""
    piece = Piece("""Dm G/D Dm C Bb F Gm A    Bb C Am Dm Gm Bb Asus A
                     F C/E Dm Am Bb F/A Gm C  F F/A Bb Gm Dm Gm Asus A
                     Dm G/D Dm C Bb F Gm A    Dm C Bb F/A Gm Bb Asus A""", 4, tempo=92)
    theme = "D5:1.5 A4:.5 D5:.5 E5:.5 F5 | G5:1.5 D5:.5 B4:2 | A4:.5 D5:.5 F5:.5 A5 G5:.5 F5:.5 D5:.5 | E5:1.5 C5:.5 G4:2 |" \
            "F5:1.5 D5:.5 Bb4:.5 C5:.5 D5 | C5:1.5 A4:.5 F5:2 | G5 F5:.5 E5:.5 D5 Bb4 | C#5:1.5 E5:.5 A4:2"
    bells = "D6:1.5 F6:.5 D6 Bb5 | C6:.5 D6:.5 E6 G6:2 | E6:1.5 C6:.5 A5 C6 | D6:.5 E6:.5 F6 A6:2 |" \
            "G6:1.5 F6:.5 D6 Bb5 | F6:1.5 D6:.5 Bb5 D6 | E6 D6 A5 D6 | C#6:4"
    below_bells = "F4:2 Bb4:2 | G4:2 C5:2 | C5:2 E5:2 | F5:2 D5:2 | Bb4:2 D5:2 | D5:2 F5:2 | A4:4 | A4:2 C#5 E4"
    piece.accompany(range(16), "-1213123", 0.34)
    piece.melody(string, 0, theme, 0.95, 0.25)
    piece.melody(music_box, 8, bells, 0.42, 0.3)
    piece.melody(string, 8, below_bells, 0.5, 0.1)

    # The wind drops: the bells drift, and the lute remembers the theme at half its pace.
    drifting = "C6:2 A5 F5 | G5:3 C6 | F6:2 D6 A5 | C6:4 | D6:2 F6 D6 | C6:2 A5:2 | Bb5 D6 G6:2 | E6:4"
    slow_theme = "F5:3 C5 | F5 G5 A5:2 | Bb5:3 F5 | D5:4 | A4 D5 F5 A5 | G5:2 D5 Bb4 | A4:2 D5 E5 | C#5:4"
    piece.accompany(range(16, 32), "--2-3-2-", 0.22)
    piece.melody(music_box, 16, drifting, 0.34, 0.3)
    piece.melody(string, 24, slow_theme, 0.55, 0.1)

    # The bells take the theme, and the lute answers wherever they rest.
    answers = "F4 A4 D5 A4 | - B4 G4:.5 B4:.5 D5 | F5:2 D5:2 | - C5 G4:.5 C5:.5 E5 | D5:2 Bb4:2 | A4:2 F4:.5 A4:.5 C5 |" \
              "Bb4:2 G4:2 | E5:2 A4:.5 C#5:.5 E5"
    homeward = "F5:1.5 D5:.5 F5:.5 G5:.5 A5 | G5:1.5 E5:.5 C5:2 | D5:1.5 Bb4:.5 D5:.5 E5:.5 F5 | C5:1.5 A4:.5 F5:2 |" \
               "G5 F5:.5 D5:.5 Bb4 D5 | F5:1.5 G5:.5 F5 D5 | E5 D5 A4 D5 | C#5:4"
    above_homeward = "A5:2 D6:2 | E6:2 G5:2 | F6:2 D6:2 | A5:2 C6:2 | Bb5:2 G6:2 | F6:2 D6:2 | A5:2 D6:2 | E6:4"
    piece.accompany(range(32, 48), "-1213123", 0.34)
    piece.melody(music_box, 32, theme, 0.42, 0.3, octave=1)
    piece.melody(string, 32, f"{answers} | {homeward}", 0.72, 0.1)
    piece.melody(music_box, 40, above_homeward, 0.27, 0.3)

    for bar in (*range(16), *range(30, 48)):
        for beat, level in ((0, 0.3), (1.5, 0.24), (3, 0.2)):
            piece.note(drum, pitch("D2"), bar, beat, 0.5, level, 0)
        for beat in (1, 2.5, 3.5) if bar >= 4 else ():
            piece.note(wood, pitch("A5"), bar, beat, 0.15, 0.12, 0.6)
    piece.save_loop("casting_off")


def second_match_music():
    """Above the clouds: a quicker air in the same key, so that either piece of a match can follow the other."""
    piece = Piece("""Dm Am Bb F/A Gm Dm Asus A   F C Dm Am Bb Gm Asus A
                     Bb F/A Gm Dm Eb Bb/D Cm F   Dm Am Bb F/A Gm Dm Asus A
                     Dm Bb Am F Bb Gm F/A C      Dm Am Bb F/A Gm Dm Bb C    Gm Bb Asus A""", 4, tempo=100)
    theme = "A5 D6:.5 E6:.5 F6:1.5 E6:.5 | E6 C6 A5:2 | Bb5 D6:.5 F6:.5 G6 F6 | C6:3 A5 |" \
            "Bb5:1.5 C6:.5 D6 G6 | F6:1.5 E6:.5 D6 A5 | D6 E6 A6 E6 | C#6:3 -"
    lute = "C5 F5:.5 G5:.5 A5:1.5 G5:.5 | G5 E5 C5:2 | D5 F5:.5 A5:.5 G5 F5 | E5:3 C5 |" \
           "D5:1.5 F5:.5 Bb5 F5 | G5:1.5 D5:.5 Bb4 D5 | E5 D5 A4 D5 | E5 C#5 A4:2"
    above_lute = "- A6:3 | - G6:3 | - F6:3 | - E6:3 | - D6 F6:2 | - D6 G6:2 | - E6 A6:2 | E6:4"
    piece.accompany(range(32), "-2312-34", 0.34)
    piece.melody(music_box, 0, theme, 0.46, 0.3)
    piece.melody(string, 8, lute, 0.95, 0.2)
    piece.melody(music_box, 8, above_lute, 0.22, -0.3)

    # A broader tune in B flat, and the theme an octave lower, with the bells circling over it.
    broad = "F5:1.5 D5:.5 Bb4 D5 | C5:1.5 D5:.5 C5 A4 | Bb4 D5:.5 G5:.5 F5 D5 | A4:3 D5 |" \
            "G5:1.5 F5:.5 Eb5 G5 | F5:1.5 D5:.5 Bb4:2 | C5 Eb5:.5 G5:.5 Eb5 C5 | A4 C5 F5:2"
    above_broad = "-:2 D6 F6 | -:2 A5:2 | -:2 Bb5 D6 | - A5:.5 D6:.5 F6:2 | -:2 Bb5 Eb6 | -:2 D6 F6 | Eb6:2 G6:2 | F6:3 -"
    circling = "-:2 F6:.5 D6:.5 A5 | -:2 E6:.5 C6:.5 A5 | D6:2 Bb5:2 | - A5:.5 C6:.5 F6:2 |" \
               "G5:2 Bb5:2 | -:2 F6:.5 D6:.5 A5 | E6:2 D6:2 | E6:.5 C#6:.5 A5 E6:2"
    piece.melody(string, 16, broad, 0.85, 0.2)
    piece.melody(string, 24, theme, 0.85, 0.2, octave=-1)
    piece.melody(music_box, 16, f"{above_broad} | {circling}", 0.27, -0.3)

    # A glide: the theme at half its pace over a few plucked notes; the lute has the last word.
    gliding = "A5:2 D6 E6 | F6:4 | E6:2 C6:2 | A5:4 | Bb5:2 D6 F6 | G6:2 D6:2 | C6:3 A5 | G5:4"
    last_word = "F4:2 A4 D5 | C5:3 A4 | D5:2 F5 D5 | C5:4 | Bb4 D5 G5:2 | F5:2 D5 A4 | Bb4:2 D5 F5 | E5:4 |" \
                "D5:2 Bb4:2 | D5:2 F5:2 | E5:2 D5:2 | C#5:4"
    piece.accompany(range(32, 52), "--1-2-3-", 0.23)
    piece.melody(music_box, 32, gliding, 0.35, 0.3)
    piece.melody(string, 40, last_word, 0.55, 0.2)

    for bar in range(32):
        for beat, level in ((0, 0.3), (2, 0.2), (2.5, 0.22)):
            piece.note(drum, pitch("D2"), bar, beat, 0.5, level, 0)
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
    piece.accompany(range(16), "-123-32-", 0.3)
    piece.melody(music_box, 0, bells, 0.44, 0.25)
    piece.melody(string, 8, lute, 0.85, 0.15, octave=-1)
    piece.melody(music_box, 8, above_lute, 0.2, -0.3)
    piece.save_loop("long_shelves")
