"""A small synthesiser. A sound is an array of samples; times are in seconds and pitches in hertz."""
import re
from functools import lru_cache

import numpy as np

RATE = 44100
chance = np.random.default_rng(0)


def seed(name):
    """Gives each sound its own noise, so that it comes out the same whatever else is built."""
    chance.bit_generator.state = np.random.default_rng(list(name.encode())).bit_generator.state


def times(seconds):
    return np.arange(round(seconds * RATE)) / RATE


def hertz(note):
    """'C5', 'F#4', 'Bb3'"""
    letter, sign, octave = re.fullmatch(r"([A-G])([#b]?)(\d)", note).groups()
    steps = "C D EF G A B".index(letter) + {"#": 1, "b": -1, "": 0}[sign] + 12 * int(octave)
    return 440 * 2 ** ((steps - 57) / 12)


def shaped(sound, attack=0.002, decay=None, release=0.01):
    """`decay` is the time in which it falls to a third."""
    t = np.arange(len(sound)) / RATE
    envelope = np.minimum(1, t / attack) * np.minimum(1, t[::-1] / release)
    return sound * envelope * (np.exp(-t / decay) if decay else 1)


def sine(pitch):
    """`pitch` has one value for each sample."""
    return np.sin(2 * np.pi * np.cumsum(pitch) / RATE)


def glide(start, end, seconds, decay=None, hurry=3.0, overtone=0.0):
    t = times(seconds)
    pitch = end + (start - end) * np.exp(-t * hurry / seconds)
    return shaped(sine(pitch) + overtone * sine(2 * pitch) + overtone / 2 * sine(3 * pitch), decay=decay or seconds / 3)


def passing(pitches, low, high):
    pitches = np.maximum(pitches, 1)
    return 1 / np.sqrt((1 + (low / pitches) ** 4) * (1 + (pitches / high) ** 4))


def filtered(sound, low, high):
    """Treats the sound as a ring, so that a loop stays seamless."""
    return np.fft.irfft(np.fft.rfft(sound) * passing(np.fft.rfftfreq(len(sound), 1 / RATE), low, high), len(sound))


def noise(seconds, low, high):
    sound = filtered(chance.standard_normal(round(seconds * RATE)), low, high)
    return sound / sound.std() / 3


def burst(seconds, low, high, attack=0.001):
    return shaped(noise(seconds, low, high), attack, seconds / 4)


def sweep(seconds, start, end, attack=0.4):
    """A band of noise that wanders from one pitch to another; `attack` is the share of its time in which it swells."""
    share = times(seconds) / seconds
    bands = enumerate(np.geomspace(start, end, 6))
    sound = sum(noise(seconds, pitch * 0.7, pitch * 1.4) * np.maximum(0, 1 - abs(share * 5 - i)) for i, pitch in bands)
    return sound * np.sin(np.pi / 2 * np.minimum(share / attack, (1 - share) / (1 - attack))) ** 2


def mix(*layers):
    """Each layer is a sound or (start, sound)."""
    layers = [layer if isinstance(layer, tuple) else (0, layer) for layer in layers]
    total = np.zeros(max(round(start * RATE) + len(sound) for start, sound in layers))
    for start, sound in layers:
        total[round(start * RATE) :][: len(sound)] += sound
    return total


def looped(sound, seconds):
    """Lays whatever rings on beyond the end over the beginning."""
    length = round(seconds * RATE)
    padded = np.zeros((-(-len(sound) // length) * length, *sound.shape[1:]))
    padded[: len(sound)] = sound
    return padded.reshape(-1, length, *sound.shape[1:]).sum(axis=0)


def echoed(sound, wet=0.15, seconds=0.7):
    room = shaped(noise(seconds, 250, 4500), 0.015, seconds / 6)
    length = len(sound) + len(room)
    size = 1 << length.bit_length()
    tail = np.fft.irfft(np.fft.rfft(sound, size) * np.fft.rfft(room / np.linalg.norm(room), size), size)[:length]
    return mix(sound, tail * wet)


def struck(pitch, modes, seconds):
    """modes = [(multiple of the pitch, strength, decay)]"""
    t = times(seconds)
    heard = [mode for mode in modes if pitch * mode[0] < 12000]
    return shaped(
        sum(size * np.sin(2 * np.pi * pitch * ratio * t) * np.exp(-t / decay) for ratio, size, decay in heard),
        release=0.04,
    )


def blown(pitch, seconds, partials, attack, vibrato=0.004):
    """Higher partials come in later, as they do in a pipe."""
    t = times(seconds + 0.06)
    pitches = pitch * (1 + vibrato * np.sin(2 * np.pi * 5.3 * t) * np.minimum(1, t / 0.35))
    heard = [(n, size) for n, size in enumerate(partials, 1) if n * pitch < 8000]
    sound = sum(size * sine(n * pitches) * np.minimum(1, t / (attack * (0.6 + 0.25 * n))) for n, size in heard)
    return shaped(sound * (0.8 + 0.2 * np.exp(-t / 0.15)), attack / 2, release=0.08)


# Instruments take a pitch and a length.


@lru_cache(None)
def marimba(pitch, _=0):
    ring = 0.3 * (440 / pitch) ** 0.5
    return struck(pitch, [(1, 1, ring), (3.98, 0.3, ring / 4), (9.2, 0.08, ring / 12)], ring * 5)


@lru_cache(None)
def steel_pan(pitch, _=0):
    modes = [(1, 0.8, 0.36), (2, 0.42, 0.3), (2.008, 0.18, 0.34), (3, 0.2, 0.16), (4.02, 0.09, 0.1), (5.1, 0.04, 0.04)]
    return shaped(struck(pitch, modes, 1.5), 0.005)


@lru_cache(None)
def bell(pitch, _=0):
    return struck(pitch, [(1, 0.8, 0.34), (2, 0.12, 0.2), (2.76, 0.16, 0.1), (5.4, 0.05, 0.04)], 1.4)


@lru_cache(None)
def ukulele(pitch, seconds):
    modes = [(n, np.sin(n * 0.75) / n**1.25, 0.42 / n**0.8) for n in range(1, 12)]
    return struck(pitch, modes, seconds + 0.05)


@lru_cache(None)
def bass(pitch, seconds):
    return shaped(
        struck(pitch, [(1, 1, 0.6), (2, 0.55, 0.3), (3, 0.26, 0.16), (4, 0.12, 0.1), (5, 0.05, 0.06)], seconds), 0.006
    )


@lru_cache(None)
def flute(pitch, seconds):
    return blown(pitch, seconds * 0.92, (0.7, 0.16, 0.07, 0.02), 0.04, 0.005)


@lru_cache(None)
def brass(pitch, seconds):
    partials = [0.5 / n * np.exp(-n * pitch / 3800) for n in range(1, 16)]
    return blown(pitch, seconds * 0.85, partials, 0.022) + 0.6 * blown(
        pitch * 1.003, seconds * 0.85, partials, 0.03, 0.003
    )


@lru_cache(None)
def squeezebox(pitch, seconds):
    partials = [(0.36 if n % 2 else 0.2) / n * np.exp(-n * pitch / 4500) for n in range(1, 12)]
    return blown(pitch * 0.998, seconds * 0.9, partials, 0.02, 0) + 0.7 * blown(
        pitch * 1.003, seconds * 0.9, partials, 0.02, 0
    )


def run(instrument, notes, gap, seconds=0.2):
    """Notes one after the other; '-' is a rest."""
    return mix(*[(i * gap, instrument(hertz(note), seconds)) for i, note in enumerate(notes.split()) if note != "-"])


def knock(pitch, seconds=0.12):
    """Wood."""
    return mix(
        struck(pitch, [(1, 1, seconds / 4), (2.3, 0.5, seconds / 7), (3.9, 0.25, seconds / 10)], seconds),
        burst(0.015, 1200, 5000) * 0.4,
    )


def clank(pitch, seconds=0.3):
    """Tin."""
    return mix(
        struck(pitch, [(r, 0.6 / r**0.6, seconds / 4 / r**0.5) for r in (1, 1.59, 2.14, 2.83, 3.76)], seconds),
        burst(0.02, 2000, 7000) * 0.5,
    )


def thump(pitch, seconds=0.25):
    return glide(pitch * 2.6, pitch, seconds, seconds / 4, 10, 0.2)


def cymbal(seconds=1.6):
    return burst(seconds, 4000, 9000, 0.004)


def loudness(sound, window=None):
    """In decibels below full scale, weighted as the ear hears: of the loudest `window` seconds, or of the whole."""
    channels = sound.reshape(len(sound), -1)
    pitches = np.fft.rfftfreq(len(sound), 1 / RATE)
    weight = passing(pitches, 60, 1e6) * (1 + 0.58 * pitches**2 / (pitches**2 + 1700**2))
    power = (np.fft.irfft(np.fft.rfft(channels, axis=0) * weight[:, None], len(sound), axis=0) ** 2).mean(axis=1)
    if window is None:
        return 10 * np.log10(power.mean())
    width = round(window * RATE)
    total = np.cumsum(np.concatenate([[0], power, np.zeros(width)]))
    return 10 * np.log10((total[width:] - total[:-width]).max() / width)
