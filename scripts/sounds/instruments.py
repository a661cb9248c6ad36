"""What is computed: noise, whistles and drums, notes and their pitches, and the tape on which short sounds are put together."""

import subprocess
from pathlib import Path

import numpy as np

RATE = 44100
FOLDER = Path(__file__).resolve().parents[2] / "content/sounds"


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


def drum(hertz, seconds):
    return shaped(ringing(hertz, seconds, [(1, 1, 0.11), (1.59, 0.45, 0.07), (2.14, 0.3, 0.04), (2.92, 0.15, 0.02)]), 0.003, 0.1)


def air(hertz, seconds, octaves=0.7, seed=1):
    """Noise in a band around the frequency."""
    noise = np.random.default_rng(seed).standard_normal(int(seconds * RATE))
    distance = np.log2(np.maximum(np.fft.rfftfreq(len(noise), 1 / RATE), 1) / hertz) / octaves
    band = np.fft.irfft(np.fft.rfft(noise) * np.exp(-distance ** 2), len(noise))
    return band / np.abs(band).max()


def glide(start, end, seconds):
    """A soft whistle that slides from one note to another."""
    phase = 2 * np.pi * np.cumsum(np.geomspace(pitch(start), pitch(end), int(seconds * RATE))) / RATE
    return shaped(np.sin(phase) + 0.15 * np.sin(2 * phase), 0.004, seconds * 0.8)


def gust(hertz, seconds, rise=0.4, seed=1):
    """Air that swells for that share of its time, and dies away in the rest."""
    return shaped(air(hertz, seconds, seed=seed), seconds * rise, seconds * (1 - rise))


def semitone(note):
    """ "A4", "Bb5" or "C#6" on the keyboard, where A4 is 69."""
    return "C D EF G A B".index(note[0]) + note.count("#") - note.count("b") + 12 * int(note[-1]) + 12


def pitch(note):
    """The same in hertz."""
    return 440 * 2 ** ((semitone(note) - 69) / 12)


def run(instrument, notes, step, seconds, level=1.0, at=0.0):
    """Notes one after another, as a list of (time, sound, level)."""
    return [(at + place * step, instrument(pitch(note), seconds), level) for place, note in enumerate(notes.split())]


def encode(samples, peak, quality):
    """Samples in one row are mono."""
    pcm = np.round(samples / np.abs(samples).max() * peak * 32767).astype("<i2").tobytes()
    command = ["oggenc", "--quiet", "--raw", f"--raw-rate={RATE}", f"--raw-chan={samples.ndim}", f"--quality={quality}", "--serial=1", "-"]
    return subprocess.check_output(command, input=pcm)


class Tape:
    """A short sound in stereo."""

    def __init__(self, seconds):
        self.samples = np.zeros((int(seconds * RATE), 2))

    def add(self, at, sound, level=1.0, pan=0.0):
        where = (round(at * RATE) + np.arange(len(sound))) % len(self.samples)
        self.samples[where] += level * np.outer(sound, np.sqrt([1 - pan, 1 + pan]))

    def echo(self, seconds, level):
        """The open air of the harbour: a tail of dying noise, different for each ear."""
        for side in (0, 1):
            tail = shaped(air(900, seconds, octaves=2.5, seed=side) * np.exp(-6 * times(seconds) / seconds), 0.03, 0.05)
            dry = self.samples[:, side]

            # A power of two, for some lengths take a hundred times as long.
            length = 1 << (len(dry) + len(tail)).bit_length()
            wet = level * np.fft.irfft(np.fft.rfft(dry, length) * np.fft.rfft(tail / np.linalg.norm(tail), length), length)
            dry += wet[:len(dry)]
            dry[:len(tail)] += wet[len(dry):len(dry) + len(tail)]

    def save_effect(self, name, peak):
        self.echo(min(0.6, len(self.samples) / RATE / 3), 0.08)
        self.samples *= shaped(np.ones(len(self.samples)), 0.0005, 0.05)[:, None]
        path = FOLDER / f"{name}.ogg"
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_bytes(encode(self.samples, peak, quality=2))


def loudness(samples):
    """The level of the loudest tenth of a second, with the bass counting for less, as it does for the ear."""
    hertz = np.fft.rfftfreq(len(samples), 1 / RATE)
    heard = np.fft.irfft(np.fft.rfft(samples.mean(axis=1)) * hertz / np.hypot(hertz, 200), len(samples))
    energy = np.cumsum(heard ** 2)
    return np.sqrt((energy[RATE // 10:] - energy[:-RATE // 10]).max() / (RATE // 10))


def rounded(samples, ceiling):
    """Bends what passes half of the ceiling, so that a sharp attack does not keep the rest soft."""
    knee = ceiling / 2
    over = np.maximum(np.abs(samples) - knee, 0) / (ceiling - knee)
    return np.where(over > 0, np.sign(samples) * (knee + (ceiling - knee) * np.tanh(over)), samples)


def save_effects(effects, level=0.17):
    """All are made equally loud; the records say which are to be softer."""
    for name, parts in effects.items():
        tape = Tape(max(at + len(sound) / RATE for at, sound, _ in parts) + 0.15)
        for at, sound, share in parts:
            tape.add(at, sound, share)
        for _ in range(3):
            tape.samples = rounded(tape.samples * level / loudness(tape.samples), 0.85)
        tape.save_effect(name, peak=np.abs(tape.samples).max())
