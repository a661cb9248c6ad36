"""What the sounds and the music are made with: instruments, and the tape on which they are put together."""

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


def pitch(note):
    """ "A4", "Bb5" or "C#6" in hertz."""
    semitone = "C D EF G A B".index(note[0]) + note.count("#") - note.count("b")
    return 440 * 2 ** ((semitone - 9) / 12 + int(note[-1]) - 4)


def run(instrument, notes, step, seconds, level=1.0, at=0.0):
    """Notes one after another, as a list of (time, sound, level)."""
    return [(at + place * step, instrument(pitch(note), seconds), level) for place, note in enumerate(notes.split())]


def encode(samples, peak, quality):
    """Samples in one row are mono."""
    pcm = np.round(samples / np.abs(samples).max() * peak * 32767).astype("<i2").tobytes()
    command = ["oggenc", "--quiet", "--raw", f"--raw-rate={RATE}", f"--raw-chan={samples.ndim}", f"--quality={quality}", "--serial=1", "-"]
    return subprocess.check_output(command, input=pcm)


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
            dry = self.samples[:, side]

            # A power of two, for some lengths take a hundred times as long.
            length = 1 << (len(dry) + len(tail)).bit_length()
            wet = level * np.fft.irfft(np.fft.rfft(dry, length) * np.fft.rfft(tail / np.linalg.norm(tail), length), length)
            dry += wet[:len(dry)]
            dry[:len(tail)] += wet[len(dry):len(dry) + len(tail)]

    def save_effect(self, name, peak):
        self.echo(min(0.6, len(self.samples) / RATE / 3), 0.08)
        self.samples *= shaped(np.ones(len(self.samples)), 0.0005, 0.05)[:, None]
        (FOLDER / f"{name}.ogg").write_bytes(encode(self.samples, peak, quality=4))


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
