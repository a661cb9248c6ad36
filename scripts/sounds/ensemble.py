"""Players, the room in which they sit, and the desk at which their sound is put together."""

from functools import cache
from typing import NamedTuple

import numpy as np
from scipy import fft
from scipy.ndimage import minimum_filter1d, uniform_filter1d

from .instruments import RATE
from .orchestra import Note, Recorded, perform


class Player(NamedTuple):
    instrument: Recorded
    pan: float  # from -1, the left, to 1
    distance: float = 1  # how much of the room is heard with it
    rings: float = 0  # beats for which a plucked or struck note is left to ring on; 0 for those that are blown or bowed
    early: float = 0  # seconds that it takes to speak, and therefore begins before the beat
    octave: int = 0
    low: float = 60  # below so many hertz it is cut
    air: float = 0  # decibels more above 3 kHz


MUSIC_BOX = Player(Recorded(10), 0.25, 1.1, rings=4, early=0.005)
CELESTA = Player(Recorded(8), 0.3, 1.2, rings=3, air=2)
GLOCKENSPIEL = Player(Recorded(9), -0.35, 1.5, rings=4, octave=-1)
HARP = Player(Recorded(46), -0.4, 1.2, rings=3, air=4)
GUITAR = Player(Recorded(24), -0.3, 0.8, rings=1.5, air=3)
MANDOLIN = Player(Recorded(25, 16), 0.15, 0.8, rings=1, air=2)
DULCIMER = Player(Recorded(15), -0.25, 1, rings=2, air=1)
PIZZICATO = Player(Recorded(45), -0.2, 1.1, rings=1, early=0.015, air=3)
ACCORDION = Player(Recorded(21, 8), 0.1, 0.9, early=0.02, air=-5)
CLARINET = Player(Recorded(71), -0.1, 0.9, early=0.025, air=-2)
FLUTE = Player(Recorded(73), 0.2, 1, early=0.04, air=3)
OCARINA = Player(Recorded(79), 0.15, 1.1, early=0.02, air=3)
RECORDER = Player(Recorded(74), 0.1, 0.9, early=0.025, air=3)
BASSOON = Player(Recorded(70), 0.15, 0.9, early=0.02, air=2)
MUTED_TRUMPET = Player(Recorded(59), 0.3, 1.2, early=0.01, air=-6)
STRINGS = Player(Recorded(49), 0, 1.4, early=0.09, low=160, air=-10)
BASS = Player(Recorded(32), 0, 0.35, rings=0.2, early=0.01, low=38, air=4)
TUBULAR_BELLS = Player(Recorded(14), 0.45, 1.8, rings=8)

# Percussion: the note says what is struck, or how tightly the skin is drawn.
TAIKO = Player(Recorded(116), 0, 0.9, rings=2, low=45, air=5)
WOODBLOCK = Player(Recorded(115), 0.55, 1.1, rings=1)
CASTANETS = Player(Recorded(115, 8), 0.55, 1.1, rings=1)
HAND_PERCUSSION = Player(Recorded(48, 128), -0.5, 1, rings=1)


# Sound is kept in two rows of samples, and a loop's length is a multiple of this, for some lengths take a hundred times as long to
# transform as others.
GRAIN = 1 << 15


def decibels(level):
    return 10 ** (level / 20)


def filtered(samples, curve):
    """The samples as a loop, each frequency changed by the decibels that the function gives for it."""
    return fft.irfft(fft.rfft(samples) * spectrum_of(samples, curve), samples.shape[-1])


def spectrum_of(samples, curve):
    return decibels(curve(np.maximum(fft.rfftfreq(samples.shape[-1], 1 / RATE), 1))).astype(np.float32)


def shelf(hertz, corner, gain):
    return gain / (1 + (corner / hertz) ** 2)


def cut_below(hertz, corner):
    return -10 * np.log10(1 + (corner / hertz) ** 4)


def cut_above(hertz, corner):
    return -10 * np.log10(1 + (hertz / corner) ** 4)


def ear(hertz):
    """How much a frequency counts for the ear."""
    return shelf(hertz, 1500, 4) + cut_below(hertz, 38)


def loudness(weighted):
    """Of what went through the ear, in decibels, over the time in which there is something to hear."""
    block = RATE * 2 // 5
    energy = (weighted[:, :weighted.shape[1] // block * block].reshape(2, -1, block) ** 2).mean(axis=2).sum(axis=0)
    heard = energy > energy.max() / 1000
    heard = energy > energy[heard].mean() / 10
    return 10 * np.log10(energy[heard].mean()) - 0.7


@cache
def room():
    """A wooden hall that is open to the harbour: a few boards that answer soon, then a tail whose high notes die first."""
    noise = np.random.default_rng(46)
    t = np.arange(GRAIN * 3) / RATE
    answer = np.zeros((2, len(t)))
    for low, high, seconds, level in ((90, 350, 1.5, 0.9), (350, 1400, 1.7, 1), (1400, 5000, 1.25, 0.9), (5000, 14000, 0.7, 0.6)):
        band = filtered(noise.standard_normal(answer.shape), lambda hertz: cut_below(hertz, low) + cut_above(hertz, high))
        answer += level * band * 10 ** (-3 * t / seconds)
    answer *= (t > 0.014) * np.sqrt(np.minimum(t / 0.05, 1)) * np.minimum((t[-1] - t) / 0.2, 1)
    loudest = np.abs(answer).max()
    for at, side, level in ((0.011, 0, 2.5), (0.017, 1, 2.5), (0.023, 1, 1.7), (0.031, 0, 1.7), (0.041, 0, 1.2), (0.047, 1, 1.2)):
        answer[side, int(at * RATE)] += level * loudest
    return (answer / np.sqrt((answer ** 2).sum(axis=1, keepdims=True))).astype(np.float32)


def in_room(samples):
    """The room's answer to a loop."""
    answer = room()
    return fft.irfft(fft.rfft(samples) * fft.rfft(answer, samples.shape[1]), samples.shape[1])


def limited(samples, ceiling):
    """A loop of which no peak passes the ceiling. The level gives way before a peak and comes back after it, too slowly to hear."""
    window = int(0.05 * RATE)
    allowed = np.minimum(ceiling / np.maximum(np.abs(samples).max(axis=0), 1e-9), 1)
    lowest = minimum_filter1d(allowed, window, mode="wrap")
    return samples * uniform_filter1d(lowest.astype(float), window, mode="wrap").astype(np.float32)


# How loud the octaves around these frequencies are in a finished piece, in decibels.
TONE = {63: -11, 125: -4, 250: -1.5, 500: 0, 1000: 0, 2000: -4, 4000: -10, 8000: -18}


def toned(samples):
    """Takes a piece most of the way to the common tone, whichever instruments lead it."""
    spectrum = fft.rfft(samples)
    energy = np.concatenate([[0], np.cumsum((np.abs(spectrum) ** 2).sum(axis=0), dtype=float)])
    centres = np.array(list(TONE))
    low, high = ((centres * side * samples.shape[1] / RATE).astype(int) for side in (2 ** -0.5, 2 ** 0.5))
    missing = np.array(list(TONE.values())) - 10 * np.log10(energy[high] - energy[low])
    change = np.clip(0.7 * (missing - np.median(missing)), -6, 4)
    return filtered(samples, lambda hertz: np.interp(np.log(hertz), np.log(centres), change))


class Desk:
    """A loop on which players are mixed. What rings past its end is heard at its start."""

    # For whatever begins a little before the loop.
    LEAD_IN = 0.5

    def __init__(self, seconds):
        self.length = round(seconds * RATE / GRAIN) * GRAIN
        self.dry, self.sent = np.zeros((2, 2, self.length), np.float32)

    def record(self, player, notes, level):
        """Notes are (seconds, seconds held, key, velocity). The level is in decibels, and holds while the player plays."""
        played = [Note(at + self.LEAD_IN - player.early, held, key + 12 * player.octave, velocity) for at, held, key, velocity in notes]
        sound = perform(player.instrument, played, max(note.at + note.held for note in played) + 4)
        sound = np.pad(sound, ((0, 0), (0, -sound.shape[1] % self.length))).reshape(2, -1, self.length).sum(axis=1)
        sound = np.roll(sound, -int(self.LEAD_IN * RATE), axis=1)

        colours = fft.rfft(sound) * spectrum_of(sound, lambda hertz: cut_below(hertz, player.low) + shelf(hertz, 3000, player.air))
        heard = loudness(fft.irfft(colours * spectrum_of(sound, ear), self.length))
        sides = np.sqrt([[1 - player.pan], [1 + player.pan]]).astype(np.float32)
        sound = fft.irfft(colours, self.length) * sides * np.float32(decibels(level - heard))
        self.dry += sound
        self.sent += player.distance * sound

    def master(self, loudness_wanted, ceiling, wet=-9.5):
        """In decibels; the ceiling is a share of full scale."""
        wet = np.float32(decibels(wet)) * filtered(in_room(self.sent), lambda hertz: cut_below(hertz, 150))
        mix = toned(filtered(self.dry + wet, lambda hertz: cut_below(hertz, 32)))
        for _ in range(2):
            heard = loudness(filtered(mix, ear))
            mix = limited(mix * np.float32(decibels(loudness_wanted - heard)), ceiling)
        return mix
