"""Recorded instruments. FluidSynth plays them from the soundfont of Debian's fluid-soundfont-gm."""

import ctypes
from functools import cache
from typing import NamedTuple

import numpy as np

from .instruments import RATE

SOUNDFONT = b"/usr/share/sounds/sf2/FluidR3_GM.sf2"

# Times count in these, which is as exact as the synthesizer begins a note.
BLOCK = 64

LOG_WARNING = 2


class Recorded(NamedTuple):
    """One of the soundfont's instruments. Percussion is in bank 128, where a key is a thing to strike."""
    program: int
    bank: int = 0


class Note(NamedTuple):
    at: float  # in seconds, like what follows
    held: float
    key: int
    velocity: int
    bend: tuple = ()  # (seconds since the start, semitones), in rising order


@cache
def library():
    """The functions that take numbers or strings in place of addresses, with their types."""
    fluid = ctypes.CDLL("libfluidsynth.so.3")
    address, number, text, share = ctypes.c_void_p, ctypes.c_int, ctypes.c_char_p, ctypes.c_float
    for name, result, *arguments in (
            ("new_fluid_settings", address), ("new_fluid_synth", address, address),
            ("fluid_settings_setint", number, address, text, number),
            ("fluid_settings_setnum", number, address, text, ctypes.c_double),
            ("fluid_synth_sfload", number, address, text, number), ("fluid_synth_get_sfont", address, address, ctypes.c_uint),
            ("fluid_synth_add_sfont", number, address, address), ("fluid_synth_remove_sfont", number, address, address),
            ("fluid_synth_program_select", number, address, number, number, number, number),
            ("fluid_synth_noteon", number, address, number, number, number), ("fluid_synth_noteoff", number, address, number, number),
            ("fluid_synth_pitch_bend", number, address, number, number),
            ("fluid_synth_pitch_wheel_sens", number, address, number, number),
            ("fluid_synth_set_gain", None, address, share), ("fluid_set_log_function", address, number, address, address),
            ("delete_fluid_synth", None, address),
            ("fluid_synth_write_float", number, address, number, address, number, number, address, number, number)):
        function = getattr(fluid, name)
        function.restype, function.argtypes = result, arguments

    # Its warnings tell of channels that nobody plays.
    fluid.fluid_set_log_function(LOG_WARNING, None, None)
    return fluid


@cache
def soundfont():
    """Loaded once, which takes a second."""
    fluid = library()
    keeper = new_synthesizer()
    assert fluid.fluid_synth_sfload(keeper, SOUNDFONT, 0) >= 0, f"{SOUNDFONT.decode()} is missing: install fluid-soundfont-gm"
    return fluid.fluid_synth_get_sfont(keeper, 0)


def new_synthesizer():
    fluid = library()
    settings = fluid.new_fluid_settings()
    for name, value in ((b"synth.reverb.active", 0), (b"synth.chorus.active", 0), (b"synth.dynamic-sample-loading", 1),
                        (b"synth.polyphony", 1024), (b"synth.cpu-cores", 1)):
        fluid.fluid_settings_setint(settings, name, value)
    fluid.fluid_settings_setnum(settings, b"synth.sample-rate", RATE)
    return fluid.new_fluid_synth(settings)


def perform(instrument, notes, seconds):
    """What the notes sound like in that time, dry, in two rows."""
    fluid, font = library(), soundfont()

    # A used one remembers a little of what it played, and a file would no longer come out the same.
    synth = new_synthesizer()
    number = fluid.fluid_synth_add_sfont(synth, font)
    fluid.fluid_synth_set_gain(synth, 0.4)

    # A channel for each key, so that the bend of one note leaves the others alone. The tenth is for percussion.
    drums = instrument.bank == 128
    for channel in (9,) if drums else range(9):
        fluid.fluid_synth_program_select(synth, channel, number, instrument.bank, instrument.program)
        fluid.fluid_synth_pitch_wheel_sens(synth, channel, 24)

    events = []
    for place, note in enumerate(sorted(notes)):
        channel = 9 if drums else place % 9
        begin = round(note.at * RATE / BLOCK)
        end = max(round((note.at + note.held) * RATE / BLOCK), begin + 1)
        events.append((end, 0, place, lambda c=channel, k=note.key: fluid.fluid_synth_noteoff(synth, c, k)))
        events.append((begin, 2, place, lambda c=channel, n=note: fluid.fluid_synth_noteon(synth, c, n.key, n.velocity)))
        if note.bend:
            for block in range(begin, end + 1, 4):
                semitones = np.interp((block - begin) * BLOCK / RATE, *zip(*note.bend))
                events.append((block, 1, place, lambda c=channel, s=semitones:
                               fluid.fluid_synth_pitch_bend(synth, c, int(np.clip(8192 + s * 8192 / 24, 0, 16383)))))
        elif not drums:
            events.append((begin, 1, place, lambda c=channel: fluid.fluid_synth_pitch_bend(synth, c, 8192)))

    sound = np.zeros((2, int(seconds * RATE / BLOCK + 1) * BLOCK), np.float32)
    left, right = (side.ctypes.data for side in sound)
    done = 0

    def play_until(block):
        nonlocal done
        samples = min(block * BLOCK, sound.shape[1]) - done
        if samples > 0:
            fluid.fluid_synth_write_float(synth, samples, left, done, 1, right, done, 1)
            done += samples

    for block, _, _, happen in sorted(events, key=lambda event: event[:3]):
        play_until(block)
        happen()
    play_until(sound.shape[1] // BLOCK)
    fluid.fluid_synth_remove_sfont(synth, font)
    fluid.delete_fluid_synth(synth)
    return sound
