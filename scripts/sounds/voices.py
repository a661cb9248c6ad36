"""What the heroes say. Each speaks in a manner of their own through a recorded instrument, and on stage through a second one, which
is computed: a toy of the real thing."""

from typing import NamedTuple

import numpy as np

from .instruments import FOLDER, RATE, Tape, air, encode, loudness, pitch, semitone, shaped, times
from .orchestra import Note, Recorded, perform

# A phrase goes up and down the scale F G A C D, in which no two notes grate, in steps from the speaker's home note. "3:2" is
# held for two beats, "0>4" slides from one note to another, and "-" is a breath.
LINES = {
    # At the start of a match; then to one's double, and the double's answer.
    "greeting": "0 3 5:2", "double": "3 5 - 2>6:2", "retort": "5 3 - 2>0:2",
    "hurt": "5>2", "hurt_again": "3 6>3",
    "victory": "0 2 3 5 - 5:3", "defeat": "3 2 0>-2:3",
    "ready": "0 3 - 5:2",

    "EmoteHello": "0 4>5:2",
    "EmoteGoodLuck": "2 0 3>5:3",
    "EmoteGoodGame": "5:2 3 2 0:2",
    "EmoteNicePlay": "3 5 3 - 5:2",
    "EmoteThanks": "2 3:2 1 0:2",
    "EmoteThinking": "0:2 - 1 0>2:2",
    "EmoteWaiting": "0 0 0 0 - 2>0:2",
    "EmoteRNG": "5 3 5 3 4 1>0:2",
    "EmoteWhatHappened": "1 0 0>7:3",
    "EmoteOops": "7 5 4 2 - -2:2",
    "EmoteYawn": "0>5:3 5>-1:4",
    "EmoteGiggle": "5 4 5 4 - 6 5 6 5",
    "EmoteEureka": "0 0 - 2 4 7:3",
}


class Word(NamedTuple):
    start: float  # None in a breath
    end: float
    beats: float


def read(phrase):
    notes = []
    for word in phrase.split():
        steps, _, beats = word.partition(":")
        start, _, end = steps.partition(">")
        notes.append(Word(*(None, None) if steps == "-" else (int(start), int(end or start)), float(beats or 1)))
    return notes


# Manners of speaking. Each makes the notes of a phrase its own.

def plainly(notes):
    return notes


def in_a_hurry(notes):
    """Says all but the long notes twice."""
    return [part for note in notes for part in ([note] if note.beats > 1 else [note._replace(beats=0.5)] * 2)]


def at_length(notes):
    """Passes through what lies between two notes."""
    told = notes[:1]
    for note in notes[1:]:
        last = told[-1].end
        if None not in (last, note.start):
            way = 1 if note.start > last else -1
            told += [Word(step, step, 0.4) for step in range(last + way, note.start, way)][-3:]
        told.append(note)
    return told


def skipping(notes):
    """Comes down on a held note from above."""
    return [part for note in notes for part in
            ([note] if note.beats < 2 or note.start != note.end else
             [Word(note.start + 3, note.start + 3, 0.4), note._replace(beats=note.beats - 0.4)])]


def like_a_herald(notes):
    """Tongues the first note three times."""
    return [notes[0]._replace(beats=0.4)] * 2 + notes


def in_few_words(notes):
    """Says the first and the last of it."""
    notes = [note for note in notes if note.start is not None]
    return notes if len(notes) < 3 else [notes[0], notes[-1]._replace(beats=2)]


class Instrument(NamedTuple):
    multiples: tuple = tuple(range(1, 41))  # of the frequency, for each partial
    tilt: float = 1  # how fast the partials fall, as a power
    formants: tuple = ()  # (hertz, octaves, gain)
    attack: float = 0.03
    release: float = 0.05
    ring: float = 0  # seconds in which a plucked or struck note falls to a third; 0 is for those that are blown or bowed
    vibrato: tuple = (0, 5)  # in cents, and how often in a second
    tremolo: tuple = (0, 5)  # the share of the level
    breath: float = 0


SAXOPHONE = Instrument(tilt=0.8, formants=((650, 0.8, 1), (1700, 0.6, 0.7)), vibrato=(22, 5.2), breath=0.05)
XYLOPHONE = Instrument(multiples=(1, 3, 6.2), tilt=0.9, attack=0.001, release=0.02, ring=0.05)
OBOE = Instrument(tilt=0.2, formants=((1500, 0.5, 1), (3200, 0.4, 0.7)), attack=0.04, release=0.08, vibrato=(20, 5.4))
ACCORDION = Instrument(tilt=0.75, formants=((900, 1.3, 1), (2400, 0.6, 0.5)), release=0.04, tremolo=(0.35, 7))
HARP = Instrument(tilt=1.5, attack=0.002, release=0.05, ring=0.35)
GLOCKENSPIEL = Instrument(multiples=(1, 2.76, 5.4), tilt=0.8, attack=0.001, release=0.04, ring=0.25)


class Throat(NamedTuple):
    """A recorded instrument that somebody speaks through."""
    instrument: Recorded
    early: float = 0  # seconds that it takes to speak
    rings: float = 0  # seconds for which a struck or plucked note is left to ring on


HORN = Throat(Recorded(60), 0.03)
BANJO = Throat(Recorded(105), rings=0.15)
GLASS = Throat(Recorded(92), 0.12, rings=0.1)
BASSOON = Throat(Recorded(70), 0.01)
FIDDLE = Throat(Recorded(110), 0.14)
WHISTLE = Throat(Recorded(72), 0.04)
TRUMPET = Throat(Recorded(56))
ALPHORN = Throat(Recorded(57), 0.03)
VIBRAPHONE = Throat(Recorded(11), rings=0.4)
THUNDERHEAD = Throat(Recorded(58), 0.03)


class Speaker(NamedTuple):
    throat: Throat
    home: str
    pace: float  # seconds for a beat
    manner: object
    lines: dict  # what this one says in other words
    touch: float = 0.9  # the share of a note that sounds
    glide: float = 0.01  # seconds on the way to a note
    leap: float = 1  # how far the voice goes up and down


SPEAKERS = {
    "Harrow": Speaker(HORN, "C4", 0.18, plainly, {
        "greeting": "0:1.5 0:.5 2:2", "victory": "0:1.5 0:.5 2 4 7:3", "defeat": "5:1.5 4:.5 2>0:3"}),
    "Pyralis": Speaker(BANJO, "F5", 0.11, in_a_hurry, {
        "greeting": "0 2 3 5 3 7:2", "victory": "0 3 5 7 - 5:2", "defeat": "5 3 2 1 0>-2:2"}),
    "Solenne": Speaker(GLASS, "F5", 0.25, plainly, {
        "greeting": "4 3 5:2", "victory": "2 3 7>5:3", "defeat": "4 3 2>0:3"}, touch=1, glide=0.09, leap=0.8),
    "Fernwald": Speaker(BASSOON, "F2", 0.21, plainly, {
        "greeting": "2 0 2 4:2", "victory": "0 2 0 3 5:2", "defeat": "3 2 1 -1:2"}, touch=0.6),
    "Lunet": Speaker(FIDDLE, "A4", 0.14, at_length, {
        "greeting": "0 4 2 5:2", "victory": "5 1 7 5:3", "defeat": "5 1 3>0:3"}, glide=0.02),
    "Kestrel": Speaker(WHISTLE, "A5", 0.12, skipping, {
        "greeting": "0 3 0 3:2", "victory": "0 2 3 5 - 5:2", "defeat": "5 3>2 0>-1:2"}, touch=0.75),
    "LancerVane": Speaker(TRUMPET, "F4", 0.16, like_a_herald, {
        "greeting": "0 3 5:3", "victory": "3 5 3 - 5:3", "defeat": "5 3 - 0>-1:2"}, touch=0.8),
    "MountainFernwald": Speaker(ALPHORN, "A2", 0.38, in_few_words, {
        "greeting": "0 3:2", "victory": "0>5 5:2", "defeat": "3>1 0>-1:2"}, touch=1, glide=0.14),
    "Nocturna": Speaker(VIBRAPHONE, "D4", 0.26, plainly, {
        "greeting": "5 3 2:2", "victory": "2 3 5:3", "defeat": "5 2 0:3"}, touch=1, glide=0.03, leap=0.8),

    # It says no more than this.
    "DreadPlimp": Speaker(THUNDERHEAD, "D2", 0.25, plainly, {
        "greeting": "3 0>-1:2", "hurt": "5>2", "hurt_again": "3 6>4", "victory": "3 2 3 2 - 4>0:2", "defeat": "4>2 2>-2:3"}, glide=0.05),
}
STAGE = {"AltVoiceHarrow01": ("Harrow", SAXOPHONE), "AltVoicePyrel01": ("Pyralis", XYLOPHONE), "AltVoiceSolenne01": ("Solenne", OBOE),
         "AltVoiceFernwald01": ("Fernwald", ACCORDION), "AltVoiceLunet01": ("Lunet", HARP), "AltVoiceKestrel01": ("Kestrel", GLOCKENSPIEL)}

# Seconds, without the echo.
SHORTEST, LONGEST, ECHO = 0.3, 1.3, 0.2

# For notes that begin early.
LEAD_IN = 0.2


def hertz_of(home, steps):
    """Steps may lie between two notes, on the way from one to the other."""
    degree, places = "FGACD".index(home[0]), np.arange(-20, 30)
    scale = np.array([0, 2, 4, 7, 9])[places % 5] + places // 5 * 12
    return pitch(home) * 2 ** ((np.interp(steps + degree, places, scale) - scale[20 + degree]) / 12)


def play(instrument, hertz, loud, age):
    """One tone that follows the curves of frequency and loudness. The age is the time since its last note began."""
    t = np.arange(len(hertz)) / RATE
    wave = [depth * np.sin(2 * np.pi * often * t) for depth, often in (instrument.vibrato, instrument.tremolo)]
    hertz = hertz * 2 ** (wave[0] * np.minimum(age / 0.25, 1) / 1200)
    phase = 2 * np.pi * np.cumsum(hertz) / RATE

    heard = np.arange(20, 11000, 20)
    body = np.ones(len(heard))
    if instrument.formants:
        body = 0.04 + sum(gain * np.exp(-(np.log2(heard / centre) / octaves) ** 2) for centre, octaves, gain in instrument.formants)
    tone = np.zeros(len(hertz))
    for place, multiple in enumerate(instrument.multiples):
        level = np.interp(hertz * multiple, heard, body, right=0) * multiple ** -instrument.tilt
        if instrument.ring:
            level *= np.exp(-age / instrument.ring * (1 + place / 2))
        tone += level * loud * np.sin(multiple * phase + place ** 2)
    breath = air(2 * np.median(hertz), len(t) / RATE + 0.01, octaves=1.2)[:len(t)] * loud
    return tone * (1 - instrument.tremolo[0] / 2 + wave[1] / 2) + 3 * instrument.breath * np.abs(tone).max() * breath


def speak_on_stage(speaker, instrument, phrase):
    notes = speaker.manner(read(phrase))
    beats = sum(note.beats for note in notes)
    beat = np.clip(speaker.pace * beats, SHORTEST, LONGEST) / beats
    turns, loud, age = [], [], []
    now = 0
    for note in notes:
        t = times(note.beats * beat)
        sound = np.zeros(len(t))
        if note.start is not None:
            is_last = note is notes[-1]
            sounding = len(t) if is_last else int(len(t) * speaker.touch)
            longest = sounding / RATE / 2
            sound[:sounding] = shaped(np.ones(sounding), min(instrument.attack, longest),
                                      min(instrument.release, longest))
            turns += [(now + min(speaker.glide, longest), note.start), (now + len(t) / RATE, note.end)]
        loud.append(sound)
        age.append(t)
        now += len(t) / RATE
    loud, age = np.concatenate(loud), np.concatenate(age)
    steps = np.interp(np.arange(len(loud)) / RATE, *zip(*turns))
    return play(instrument, hertz_of(speaker.home, steps * speaker.leap), loud, age)


def tone_of(home, steps):
    """The same on the keyboard, with what lies between the keys."""
    return 69 + 12 * np.log2(hertz_of(home, steps) / 440)


def speak(speaker, phrase, breaks_off):
    throat = speaker.throat
    said = speaker.manner(read(phrase))
    beats = sum(note.beats for note in said)
    beat = np.clip(speaker.pace * beats, SHORTEST, LONGEST) / beats
    notes, now, last = [], 0, None
    for note in said:
        if note.start is not None:
            begin, end = (tone_of(speaker.home, steps * speaker.leap) for steps in (note.start, note.end))
            held = note.beats * beat * (1 if note is said[-1] else speaker.touch)
            key, way = round(begin), min(speaker.glide, held / 2)
            bend = ((0, (last if last is not None and speaker.glide > 0.03 else begin) - key), (way, begin - key), (held, end - key))
            notes.append(Note(now + LEAD_IN - throat.early, held + throat.early + throat.rings, key, 104, bend))
            last = end
        now += note.beats * beat
    sound = perform(throat.instrument, notes, now + LEAD_IN + 0.5).mean(axis=0)[int(LEAD_IN * RATE):]
    tail = 0 if breaks_off else min(throat.rings, 0.3) + 0.06
    return shaped(sound[:int((now + tail) * RATE)], 0.001, 0.015 if breaks_off else tail)


def save(path, sound, volume=1, quality=0):
    """In mono, for the game places the speaker. All are made equally loud."""
    tape = Tape(len(sound) / RATE + ECHO)
    tape.add(0.004, sound)
    tape.echo(0.3, 0.08)
    samples = shaped(tape.samples.mean(axis=1), 0.001, ECHO / 2)
    peak = volume * min(0.85, 0.12 * np.abs(samples).max() / loudness(samples[:, None]))
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_bytes(encode(samples, peak, quality))


def voices():
    for name, speaker in SPEAKERS.items():
        for line, phrase in (speaker.lines if name == "DreadPlimp" else LINES | speaker.lines).items():
            save(FOLDER / "voices" / name / f"{line}.ogg", speak(speaker, phrase, breaks_off=line.startswith("hurt")), quality=-1)

    # For the slider, as soft as "@Spoken" of voices.json makes the others.
    harrow = SPEAKERS["Harrow"]
    save(FOLDER / "voices" / "probe.ogg", speak(harrow, harrow.lines["greeting"], breaks_off=False), volume=0.9, quality=-1)


def stage_voices():
    for voice, (name, instrument) in STAGE.items():
        speaker = SPEAKERS[name]
        for line, phrase in (LINES | speaker.lines).items():
            if not line.startswith("hurt"):
                save(FOLDER / "voices" / voice / f"{line}.ogg", speak_on_stage(speaker, instrument, phrase))
