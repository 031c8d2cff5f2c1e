"""The music: a calypso for the island, a shanty for raids, and the fanfares.

A tune is written bar by bar as note:length, lengths in eighths; `r` is a rest."""
import numpy as np

from synth import RATE, bass, bell, brass, burst, chance, cymbal, echoed, filtered, flute, glide, hertz, knock, looped
from synth import marimba, mix, squeezebox, steel_pan, thump, ukulele

# The bass note, its fifth, and the notes that are strummed.
CHORDS = {
    "C": "C2 G2 G3 C4 E4 G4",
    "F": "F2 C2 A3 C4 F4 A4",
    "G": "G2 D2 G3 B3 D4 G4",
    "Am": "A2 E2 A3 C4 E4 A4",
    "Em": "E2 B2 G3 B3 E4 G4",
    "Dm": "D2 A2 A3 D4 F4 A4",
    "Bb": "Bb1 F2 Bb3 D4 F4 Bb4",
    "Gm": "G2 D2 G3 Bb3 D4 G4",
    "A": "A2 E2 A3 C#4 E4 A4",
}

HARBOUR = (
    "C F G C Am F G C",
    """E5:3 G5:3 E5:2 | F5:3 A5:3 F5:1 E5:1 | D5:3 G5:2 F5:1 E5:1 D5:1 | E5:3 C5:3 r:2 |
    E5:3 A5:3 G5:1 E5:1 | F5:2 A5:1 C6:3 A5:2 | G5:3 D5:2 E5:1 F5:1 D5:1 | C5:5 r:3""",
)
HORIZON = (
    "F G Em Am Dm F G G",
    """A5:4 G5:1 A5:1 C6:2 | B5:4 G5:2 D5:2 | G5:3 E5:1 G5:2 B5:2 | A5:6 r:2 |
    F5:3 A5:3 D6:2 | C6:3 A5:3 F5:2 | G5:2 A5:1 B5:3 D6:2 | B5:2 G5:3 r:3""",
)
SHADE = (
    "Am Em F C Dm Am F G",
    """r:2 C5:1 E5:5 | r:2 B4:1 E5:5 | r:2 A4:1 C5:3 F5:2 | E5:6 r:2 |
    r:2 D5:1 F5:5 | r:2 C5:1 E5:5 | r:2 C5:1 F5:3 A5:2 | G5:4 r:1 G4:1 C5:1 D5:1""",
)
QUAY = (
    "C C F C F C G C",
    """G5:2 E5:1 G5:2 E5:1 C5:2 | E5:3 G5:3 C6:2 | A5:2 C6:1 A5:2 F5:1 A5:2 | G5:6 r:2 |
    A5:3 F5:3 C5:2 | G5:3 E5:3 C5:2 | D5:2 G5:1 F5:2 E5:1 D5:2 | C5:5 r:3""",
)
LAGOON = (
    "Dm Am F C Dm Am Bb G",
    """A4:3 D5:3 F5:2 | E5:3 C5:2 A4:3 | C5:3 F5:3 A5:2 | G5:6 r:2 |
    F5:3 A5:2 F5:1 D5:2 | E5:3 A5:3 C6:2 | D6:3 Bb5:3 F5:2 | G5:3 B5:2 G5:2 r:1""",
)
SIESTA = (
    "C Em Am F C Em Dm G",
    """r:1 G5:2 E5:5 | r:1 G5:2 B5:5 | r:1 A5:2 C6:3 A5:2 | A5:6 r:2 |
    r:1 G5:2 E5:3 C5:2 | B4:3 E5:3 G5:2 | F5:4 D5:2 A5:2 | G5:5 r:3""",
)
LANDING = (
    "Dm Dm C C Bb F Gm A",
    """D5:2 D5:1 E5:1 F5:2 A5:2 | G5:1 F5:1 E5:1 F5:1 D5:4 | C5:2 C5:1 D5:1 E5:2 G5:2 |
    F5:1 E5:1 D5:1 E5:1 C5:4 | D5:2 F5:2 Bb5:3 A5:1 | A5:2 F5:2 C5:2 F5:2 | G5:2 Bb5:1 A5:1 G5:2 F5:2 | E5:2 C#5:2 A4:2 r:2""",
)
CHARGE = (
    "F C Dm Bb F C Bb A",
    """A4:3 A4:3 C5:2 | G4:3 E4:3 G4:2 | F4:3 A4:3 D5:2 | D5:2 C5:2 Bb4:4 |
    A4:3 C5:3 F5:2 | E5:3 C5:3 G4:2 | F4:2 Bb4:2 D5:2 F5:2 | E5:4 C#5:2 A4:2""",
)
TIPTOE = (
    "Dm Dm Bb A Dm Dm Gm A",
    """D4:2 r:1 F4:1 A4:2 r:2 | r:2 A4:1 G4:1 F4:2 E4:2 | D4:2 r:1 F4:1 Bb4:2 r:2 | A4:2 E4:2 C#4:2 r:2 |
    D4:2 r:1 F4:1 A4:2 D5:2 | r:2 F5:1 E5:1 D5:2 A4:2 | Bb4:2 r:1 G4:1 D5:2 Bb4:2 | A4:2 C#5:2 E5:2 r:2""",
)


class Band:
    """Plays sections of eight bars one after the other into two channels."""

    def __init__(self, tempo, semitones=0):
        self.eighth, self.key = 30 / tempo, 2 ** (semitones / 12)
        self.start = 0  # of the present section, in eighths
        self.layers = []
        self.drums = {
            "kick": (thump(56, 0.24), 0.33, 0),
            "low": (glide(230, 185, 0.22, 0.06, 8), 0.2, -0.35),
            "high": (glide(380, 310, 0.15, 0.04, 8), 0.16, 0.35),
            "rim": (knock(1150, 0.07), 0.09, 0.25),
            "shaker": (burst(0.09, 4500, 9000, 0.014), 0.13, 0.5),
            "tom": (thump(88, 0.35), 0.22, -0.15),
            "snare": (mix(burst(0.17, 900, 6000), glide(260, 190, 0.1) * 0.5), 0.3, 0.1),
            "crash": (cymbal(), 0.16, -0.4),
        }

    def put(self, eighths, sound, volume, pan=0.0):
        """No player is quite on time, or plays two notes equally loud."""
        start = (self.start + eighths) * self.eighth + chance.uniform(0, 0.006)
        self.layers.append((start, sound, volume * chance.uniform(0.88, 1), pan))

    def note(self, eighths, instrument, name, length, volume, pan=0.0, octave=0):
        self.put(eighths, instrument(hertz(name) * self.key * 2**octave, length * self.eighth), volume, pan)

    def tune(self, section, instrument, volume, pan=0.0, octave=0):
        for bar, notes in enumerate(section[1].split("|")):
            at = bar * 8
            for name, length in (note.split(":") for note in notes.split()):
                if name != "r":
                    self.note(at, instrument, name, float(length), volume, pan, octave)
                at += float(length)
            assert at == bar * 8 + 8, f"bar {bar + 1} does not add up: {notes}"

    def bars(self, section):
        return [(bar * 8, CHORDS[chord].split()) for bar, chord in enumerate(section[0].split())]

    def pick(self, section, instrument, pattern, volume, pan=0.0, octave=0):
        """pattern = [(eighth, which note of the chord, length)]"""
        for at, chord in self.bars(section):
            for eighth, which, length in pattern:
                self.note(at + eighth, instrument, chord[which], length, volume, pan, octave)

    def strum(self, section, instrument, strokes, volume, pan=-0.45):
        """strokes = [(eighth, length)]; those between the beats go upwards."""
        for at, chord in self.bars(section):
            for eighth, length in strokes:
                for i, name in enumerate(chord[2:][:: -1 if eighth % 2 else 1]):
                    self.note(at + eighth + i * 0.035, instrument, name, length, volume, pan)

    def beat(self, section, volume=1.0, **patterns):
        """A pattern has a sign for each sixteenth: x strong, o weak."""
        for drum, pattern in patterns.items():
            sound, level, pan = self.drums[drum]
            for step in range(len(self.bars(section)) * 16):
                if (sign := pattern[step % len(pattern)]) != ".":
                    self.put(step / 2, sound, level * volume * (1 if sign == "x" else 0.45), pan)

    def crash(self, eighths=0):
        self.put(eighths, *self.drums["crash"])

    def fill(self, end=64):
        for i, drum in enumerate(("high", "high", "low", "low", "tom", "tom")):
            self.put(end - 3 + i / 2, *self.drums[drum])

    def next(self, section):
        self.start += 8 * len(self.bars(section))

    def record(self, loop=True, presence=0.9):
        """Small speakers need the top; `presence` says how much of it."""
        channels = []
        for side in (-1, 1):
            dry = mix(
                *[(start, sound * volume * np.sqrt((1 + side * pan) / 2)) for start, sound, volume, pan in self.layers]
            )
            top = presence * np.diff(dry, prepend=0) * RATE / (2 * np.pi * 2200)
            channels.append(echoed(dry + filtered(top, 1, 4000), 0.24, 1.5))
        both = np.stack(channels, axis=1)
        return looped(both, self.start * self.eighth) if loop else both[: len(both) - RATE // 2]


CALYPSO_BASS = [(0, 0, 2.6), (3, 1, 2.6), (6, 0, 1.8)]
CALYPSO_STRUM = [(0, 1.6), (2, 0.9), (3, 1.8), (5, 0.9), (6, 0.9), (7, 0.8)]
MARCH_BASS = [(0, 0, 1.6), (2, 1, 1.4), (3.5, 0, 0.5), (4, 0, 1.6), (6, 1, 1.6)]
OFF_BEATS = [(1, 0.6), (3, 0.6), (5, 0.6), (7, 0.6)]
RIPPLE = [(i, which, 1) for i, which in enumerate((2, 3, 4, 5, 4, 3, 4, 3))]


def calypso(band, section, drums=1.0):
    band.pick(section, bass, CALYPSO_BASS, 0.23)
    band.strum(section, ukulele, CALYPSO_STRUM, 0.085)
    band.beat(
        section,
        drums,
        kick="x.......x.......",
        shaker="x.oox.oo",
        low="......x.......xo",
        high="....o.....o.o...",
        rim="......x.....x...",
    )


def menu():
    """Whoever sits at home hears it for long: each tune comes back late, and in another dress."""
    band = Band(102)
    calypso(band, HARBOUR, 0.55)
    band.tune(HARBOUR, marimba, 0.34, 0.15)
    band.next(HARBOUR)
    calypso(band, QUAY, 0.8)
    band.tune(QUAY, steel_pan, 0.27, 0.15)
    band.pick(QUAY, marimba, RIPPLE, 0.09, 0.55)
    band.fill()
    band.next(QUAY)
    calypso(band, HORIZON, 0.8)
    band.tune(HORIZON, flute, 0.19, 0.1)
    band.strum(HORIZON, squeezebox, [(0, 8)], 0.045, 0.5)
    band.next(HORIZON)
    dream(band, SHADE)
    band.tune(SHADE, steel_pan, 0.22, 0.25)
    band.next(SHADE)
    calypso(band, LAGOON, 0.7)
    band.tune(LAGOON, squeezebox, 0.22, 0.15)
    band.pick(LAGOON, marimba, RIPPLE, 0.08, 0.55)
    band.fill()
    band.next(LAGOON)
    calypso(band, HARBOUR, 0.9)
    band.tune(HARBOUR, steel_pan, 0.26, 0.15)
    band.tune(HARBOUR, flute, 0.12, -0.2, -1)
    band.pick(HARBOUR, bell, [(2, 4, 1), (5, 5, 1)], 0.05, 0.6, 2)
    band.next(HARBOUR)
    dream(band, SIESTA)
    band.tune(SIESTA, flute, 0.17, 0.2)
    band.tune(SIESTA, marimba, 0.12, -0.25, -1)
    band.next(SIESTA)
    calypso(band, HORIZON, 0.7)
    band.tune(HORIZON, marimba, 0.34, 0.15)
    band.fill()
    band.next(HORIZON)
    return band.record(presence=2.2)


def dream(band, section):
    """The band rests, but for a bass and a ukulele."""
    band.pick(section, bass, [(0, 0, 5), (6, 1, 1.8)], 0.2)
    band.pick(section, ukulele, [(i, which, 3) for i, which, _ in RIPPLE], 0.17, -0.4)
    band.beat(section, 0.5, shaker="x.o.x.oo", rim="............x...")


def shanty(band, section, drums=1.0):
    band.pick(section, bass, MARCH_BASS, 0.24)
    band.strum(section, ukulele, OFF_BEATS, 0.13)
    band.beat(
        section, drums, kick="x.....o.x.......", snare="....x.......x..o", shaker="x.o.x.oo", low="..o.......o...x."
    )


def raid(tempo, semitones, sections):
    """sections = [(tune, instrument, loud)]"""
    band = Band(tempo, semitones)
    for section, instrument, loud in sections:
        shanty(band, section, 1.0 if loud else 0.7)
        band.tune(section, instrument, {marimba: 0.42, flute: 0.2}.get(instrument, 0.3), 0.15)
        if loud:
            band.crash()
            band.tune(section, steel_pan, 0.12, -0.25, 1 if section is CHARGE else 0)
            band.pick(section, marimba, RIPPLE, 0.11, 0.55)
            band.strum(section, brass, [(0, 1.2), (3, 1.2)], 0.05, -0.2)
            band.beat(section, 0.7, tom="x..x..x.........")
        band.fill()
        band.next(section)
    return band.record()


def mission():
    return raid(
        136,
        0,
        [
            (LANDING, squeezebox, False),
            (LANDING, flute, True),
            (CHARGE, brass, True),
            (TIPTOE, marimba, False),
            (CHARGE, squeezebox, True),
        ],
    )


def final_stage():
    """A boss takes minutes."""
    return raid(
        152,
        2,
        [
            (LANDING, brass, True),
            (CHARGE, brass, True),
            (TIPTOE, marimba, False),
            (LANDING, squeezebox, True),
            (CHARGE, flute, True),
        ],
    )


def setting_sail():
    return raid(118, 0, [(CHARGE, brass, True), (LANDING, marimba, False)])


def cash_run():
    return raid(168, 3, [(HARBOUR, steel_pan, True), (HORIZON, marimba, True)])


def get_ready():
    band = Band(104)
    for instrument, volume, octave in ((marimba, 0.4, 0), (flute, 0.15, 1)):
        band.pick(TIPTOE, bass, [(0, 0, 1), (2, 1, 1), (4, 0, 1), (6, 1, 1)], 0.25)
        band.strum(TIPTOE, ukulele, [(2, 0.5), (6, 0.5)], 0.11)
        band.tune(TIPTOE, instrument, volume, 0.2, octave)
        band.beat(TIPTOE, 0.5, tom="x...............", snare="....o.oo....o..o", shaker="o.o.")
        band.next(TIPTOE)
    return band.record()


def afterglow():
    """Under the counting of the loot."""
    band = Band(108)
    calypso(band, HARBOUR, 0.7)
    band.tune(HARBOUR, steel_pan, 0.22, 0.15)
    band.next(HARBOUR)
    return band.record()


def fanfare(tempo, chords, tune, instrument=brass, semitones=0):
    band, section = Band(tempo, semitones), (chords, tune)
    band.tune(section, instrument, 0.34, 0.1)
    band.tune(section, bell, 0.08, 0.4, 1)
    band.strum(section, brass, [(0, 5)], 0.06, -0.3)
    band.pick(section, bass, [(0, 0, 5)], 0.36)
    band.beat(section, 0.7, kick="x...............", tom="x...............")
    last = band.bars(section)[-1][0]
    band.crash(last)
    if last:
        band.fill(last)
    return band.record(False)


def victory():
    return fanfare(
        176, "C F G C", "G4:1 C5:1 E5:1 G5:3 E5:2 | F5:2 A5:2 C6:3 A5:1 | G5:2 B5:1 A5:1 G5:2 B5:2 | C6:6 r:2"
    )


def great_victory():
    return fanfare(
        168,
        "C F Dm G C",
        "C5:1 C5:1 E5:1 G5:5 | F5:1 F5:1 A5:1 C6:5 | A5:2 F5:2 D5:2 A5:2 | B5:2 G5:2 A5:2 B5:2 | C6:7 r:1",
        semitones=-2,
    )


def defeat():
    """A shrug, not a funeral."""
    band, section = Band(132), ("Dm A Dm", "A4:2 G4:2 F4:3 r:1 | E4:2 F4:1 E4:1 C#4:3 r:1 | D4:6 r:2")
    band.tune(section, brass, 0.3)
    band.pick(section, bass, [(0, 0, 5)], 0.34)
    band.pick(section, ukulele, [(0, 5, 4), (1, 4, 4), (2, 3, 4)], 0.16, -0.4)
    return band.record(False)


STINGS = {
    "Common": (220, "C", "C5:1 E5:1 G5:4 r:2", marimba),
    "Rare": (230, "C", "C5:1 E5:1 G5:1 C6:4 r:1", steel_pan),
    "Epic": (250, "G C", "G4:2 B4:2 D5:2 G5:2 | E5:1 G5:6 r:1", brass),
    "Legendary": (250, "F G C", "F4:1 A4:1 C5:2 F5:4 | G4:1 B4:1 D5:2 G5:4 | C6:7 r:1", brass),
    "SuperLegendary": (260, "Bb F G C", "Bb4:1 D5:1 F5:6 | A4:1 C5:1 F5:2 A5:4 | B4:1 D5:1 G5:2 B5:4 | C6:8", brass, 2),
}
