"""What lies around and over an island: beach, sea, sky, piers, harbour, boats and the jungle on locked land.

z = 0 is ground level 0. The rim of an island has level 1."""
import math

from mathutils import Matrix, Vector, noise

import nature
import paving
import props
from catalogue import model
from kit import GLOW, colour
from nature import EACH_THEME
from props import FRONT

SEA = -1.17
RIM = 2.0

# Ground levels of the home island by column, each from its first row on: the jungle has to stand on them.
HOME_LEVELS = {
    0: (7, "1111111"),
    1: (7, "12122111"),
    2: (6, "122222221"),
    3: (6, "1221222221"),
    4: (5, "11111112211"),
    5: (5, "111222211111"),
    6: (4, "1112222221111"),
    7: (5, "111222222111"),
    8: (5, "11111122111"),
    9: (6, "1111122211"),
    10: (6, "111112221"),
    11: (7, "11111221"),
    12: (7, "1111111"),
}


def waterline(radius, angle):
    """Distance from the middle to the waterline of an island of `radius` cells: a soft hexagon with bays."""
    a = (angle + math.pi / 6) % (math.pi / 3) - math.pi / 6
    hexagon = (radius + 0.62) * 5.196 / math.cos(abs(a) * 0.82)
    bays = noise.noise((math.cos(angle) * 1.9, math.sin(angle) * 1.9, radius * 3.7))
    small = noise.noise((math.cos(angle) * 6, math.sin(angle) * 6, radius))
    return hexagon * (0.93 + 0.04 * bays + 0.018 * small) + 3.2


def shore_sheet(m, radius, rows, steps=96):
    """rows = [(distance beyond the waterline, z, linear colour)]"""
    angles = [math.tau * i / steps for i in range(steps)]
    rings = [
        [((waterline(radius, a) + out) * math.cos(a), (waterline(radius, a) + out) * math.sin(a), z) for a in angles]
        for out, z, _ in rows
    ]
    m.sheet(rings, [row[2] for row in rows])


def sand(m, theme, radius, top, steps=96, bed=(9, 4)):
    """`bed` is how far out and how deep the sand ends under water."""
    dry, warm, wet, under = map(colour, theme.beach)
    rise = top - SEA
    shore_sheet(
        m,
        radius,
        [
            (-9.5, top - 0.3, warm),
            (-4.4, top, dry),
            (-2.5, SEA + rise * 0.66, dry),
            (-1.1, SEA + rise * 0.22, warm),
            (-0.3, SEA + 0.1, wet),
            (0.5, SEA - 0.25, wet),
            (3, SEA - 1.2, under),
            (bed[0], SEA - bed[1], under),
        ],
        steps,
    )


def water(m, radius, rows, steps=96):
    """rows = [(distance beyond the waterline, nearness of the shore, opacity)], as the sea's shader reads them."""
    shore_sheet(m, radius, [(out, SEA, (near, near, near, alpha)) for out, near, alpha in rows], steps)


@model("Decor/{}/Beach", EACH_THEME, seed=4, occlusion=0, ground=False)
def beach(m, theme):
    m.materials[m.name] = "Ground"
    sand(m, theme, 6, 1.3, bed=(14, 2.2))  # flat enough to be seen through the water of the far shore
    # Wilderness that sinks beside a fight leaves a gully, and this is its floor.
    m.faces([[(30 * math.cos(a), 30 * math.sin(a), -0.15) for a in (math.tau * i / 24 for i in range(24))]], theme.turf[2])
    with m.part("Plants"):
        for degrees in range(0, 360, 4):
            to_pier = abs(degrees % 60 - 30)
            if to_pier < 8 or m.rng.random() < 0.2:
                continue
            a = math.radians(degrees + m.rng.uniform(-1.5, 1.5))
            far = waterline(6, a) - m.rng.uniform(3.2, 4.2)
            place = (far * math.cos(a), far * math.sin(a), 0.7)
            luck = m.rng.random()
            if luck < 0.55:
                nature.tree(m, theme, m.rng.uniform(3.0, 4.8), place)
            elif luck < 0.8:
                nature.bush(m, theme, 1.3, place, theme.petals[degrees % 2])
            else:
                nature.rocks(m, theme, m.rng.uniform(0.9, 1.5), place)


@model("Decor/Ocean", material="Water", occlusion=0, ground=False)
def ocean(m):
    water(
        m,
        6,
        [(-1.5, 1, 1), (0, 0.9, 1), (1.4, 0.8, 1), (5, 0.52, 1), (12, 0.2, 1), (26, 0, 1), (60, 0, 1), (1400, 0, 1)],
    )


def home_cells():
    """Yields x, y, z and the bearing in the game's frame of every cell that land deeds open."""
    for column, (first, levels) in HOME_LEVELS.items():
        for row, level in enumerate(levels, first):
            east, north = (column - 6) * 4.5, (10 - row) * 5.196 + column % 2 * 2.598
            if math.hypot(east, north) > 11:
                yield -east, -north, int(level) * 2.0, math.degrees(math.atan2(east, north)) % 360


def thicket(m, theme, x, y, z):
    """Fills one cell, so that it reads as wild land from afar."""
    m.rng.seed(round(x * 70 + y * 9))  # the coarse model leaves things out, and must not move the others
    with m.moved(at=(x, y, z), rot=(0, 0, m.rng.uniform(0, 360))):
        luck = m.rng.random()
        if luck < 0.78:
            nature.tree(m, theme, m.rng.uniform(2.6, 4.4), (0.9, 0.6, 0))
        else:
            m.rock((2.8, 2.4, m.rng.uniform(1.5, 2.4)), theme.stone[0], at=(0.6, 0.5, 0), top=theme.stone[1])
        if m.low:
            return
        if luck < 0.25:
            nature.tree(m, theme, 2.2, (-1.2, 0.8, 0))
        nature.bush(m, theme, m.rng.uniform(1.4, 2.0), (-0.6, -0.9, 0), theme.petals[0] if luck > 0.6 else None)


@model("Decor/{}/IslandCover", EACH_THEME, low=True, seed=9, occlusion=0, ground=False)
def cover(m, theme):
    """Cells on the border of two segments open with either of them: they are the fillers."""
    for i in range(6):
        a = math.radians(60 * i)
        with m.part(f"Segment{i}", pivot=(-23 * math.sin(a), -23 * math.cos(a), RIM)):
            m.marker(f"Pivot{i}", (-23 * math.sin(a), -23 * math.cos(a), RIM), f"Segment{i}")
    for x, y, z, bearing in home_cells():
        on_border = abs(bearing % 60 - 30) < 0.5
        with m.part(f"Filler{int(bearing // 60)}" if on_border else f"Segment{round(bearing / 60) % 6}"):
            thicket(m, theme, x, y, z)


SKIES = [
    ("Day", "#bfeaf7", "#6cc6f8", "#3593e8"),
    ("Dusk", "#ffc48a", "#f08a9a", "#6a5ab8"),
    ("Night", "#3a5a9a", "#22386e", "#141f48"),
    ("Overcast", "#cfdde6", "#aabfd2", "#8aa2be"),
]


@model("Decor/Sky{}", SKIES, material="Sky", occlusion=0, ground=False)
def sky(m, horizon, middle, zenith):
    """A dome seen from inside."""
    rows = ((-12, horizon), (1, horizon), (10, middle), (42, zenith), (89.5, zenith))
    angles = [math.tau * i / 24 for i in range(24)]
    rings = []
    for degrees, _ in rows:
        r, z = 600 * math.cos(math.radians(degrees)), 600 * math.sin(math.radians(degrees))
        rings.append([(r * math.cos(a), r * math.sin(a), z) for a in angles])
    m.sheet(rings, [(*colour(tone)[:3], GLOW) for _, tone in rows])
    if m.name == "SkyNight":
        moon_and_stars(m)


def disc(bearing, height, radius, sides, right=0.0, up=0.0):
    """A polygon on the dome; `right` and `up` move it in its plane. All are in degrees."""
    at = Matrix.Rotation(math.radians(bearing), 3, "Z") @ Matrix.Rotation(math.radians(-height), 3, "Y")
    corners = ((math.radians(right) + math.radians(radius) * math.cos(math.tau * i / sides),
                math.radians(up) + math.radians(radius) * math.sin(math.tau * i / sides)) for i in range(sides))
    return [tuple(at @ Vector((590, -590 * x, 590 * y))) for x, y in corners]


def moon_and_stars(m):
    """The moon stands where the light comes from."""
    for _ in range(220):
        height = math.degrees(math.asin(m.rng.uniform(0.09, 0.95)))
        m.faces([disc(m.rng.uniform(0, 360), height, m.rng.choice((0.16, 0.22, 0.36)), 4)], "#cfdcff")
    m.faces([disc(45, 30, 5.4, 24)], "#2f4a8c")
    m.faces([disc(45, 30, 3.6, 24)], "#f4f0dc")
    m.faces([disc(45, 30, size, 10, right, up) for right, up, size in ((-1.2, 0.9, 0.8), (1.1, -0.5, 1.0), (0.3, 1.9, 0.45))],
            "#d5d3cf")


@model("Decor/Cloud", material="Cloud", occlusion=1.5, ground=False)
def cloud(m):
    nature.cloud(m)


@model("Decor/CloudCover", material="Cloud", seed=2, occlusion=0, ground=False)
def cloud_ring(m):
    """Clouds far out at sea, all around an island."""
    for _ in m.around(11, 0):
        nature.cloud(
            m, m.rng.uniform(1.6, 2.8), (m.rng.uniform(-12, 12), -m.rng.uniform(85, 120), m.rng.uniform(8, 16))
        )


def planks(m, width, start, end, z, color="plank"):
    """A walkway from y = start to y = end."""
    count = round((start - end) / 0.58)
    for i in range(count):
        place = (m.rng.uniform(-0.05, 0.05), start - (i + 0.5) * (start - end) / count, z - 0.14)
        m.box((width, 0.54, 0.14), color, at=place, rot=(0, 0, m.rng.uniform(-1.5, 1.5)), bevel=0, jitter=0.08)


def pile(m, x, y, top, cap="white"):
    m.cyl(0.17, top + 2.6, "wood_dark", at=(x, y, -2.6), sides=6, bevel=0)
    m.cyl(0.2, 0.18, cap, at=(x, y, top), sides=6, bevel=0)


def fastenings(m, width, start, end, z):
    """What a raid shows on a walkway of `planks`: each is two boards, nailed down at both ends."""
    count = round((start - end) / 0.58)
    with m.part("Near"):
        for i in range(count):
            y, half = start - (i + 0.5) * (start - end) / count, width / 2 - 0.06
            m.faces([paving.rectangle(-half, y - 0.012, half, y + 0.012, z + 0.004)], "wood_dark")
            ends = [(x, y + dy) for x in (0.12 - half, half - 0.12) for dy in (-0.13, 0.13)]
            paving.nails(m, ends, z + 0.004, 0.028)
            x, dy = m.rng.uniform(-half, half - 0.8), m.rng.choice((-0.26, 0.03))
            m.faces([paving.rectangle(x, y + dy + 0.1, x + 0.8, y + dy + 0.12, z + 0.004)], "wood")


@model(
    "Decor/{}",
    [("PierPvE01", "white", None), ("PierPvP01", "teal", None), ("PierPvPVIP01", "gold", "teal_dark")],
    seed=3,
    occlusion=0.7,
    ground=False,
)
def pier(m, cap, carpet):
    """The origin lies in the middle of the rim cell, 0.5 below level 0. A ramp leads down to the jetty."""
    top, deck = RIM + 0.5, 1.0
    with m.part("jetty_deck"):
        slope = math.degrees(math.atan2(top - deck, 4.6))
        with m.moved(at=(0, -2.6, top), rot=(slope, 0, 0)):
            planks(m, 2.4, 0, -4.84, 0)
            if carpet:
                m.box((1.3, 4.84, 0.03), carpet, at=(0, -2.42, 0), bevel=0)
        planks(m, 2.4, -7.2, -11.2, deck)
        planks(m, 4.2, -11.2, -13.0, deck)
        if carpet:
            m.box((1.3, 5.6, 0.03), carpet, at=(0, -10, deck), bevel=0)
        for _ in m.mirrored():
            for x, y, z in (
                (1.25, -2.8, top),
                (1.25, -5.0, 1.75),
                (1.25, -7.3, deck),
                (1.25, -9.4, deck),
                (2.15, -11.3, deck),
                (2.15, -12.9, deck),
            ):
                pile(m, x, y, z + 0.45, cap)
    props.buoy(m, 0.36, (1.25, -9.62, deck + 0.15))
    props.barrel(m, at=(-1.6, -11.7, deck), color="teal")
    with m.moved(at=(0, -2.6, top), rot=(slope, 0, 0)):
        fastenings(m, 2.4, 0, -4.84, 0)
    fastenings(m, 2.4, -7.2, -11.2, deck)
    fastenings(m, 4.2, -11.2, -13.0, deck)
    m.marker("Landing", (0, -12.1, deck))
    m.marker("Boat", (0, -15.6, SEA + 0.5))
    m.marker("Chest", (3.6, -9.4, SEA + 0.5))
    m.marker("PIR_PierMarker", (0, -12.1, deck + 2))


PIPS = {1: "4", 2: "08", 3: "048", 4: "0268", 5: "02468", 6: "023568"}


@model("Decor/PierNumber0{}", [(n, n) for n in PIPS], occlusion=0, ground=False)
def pier_number(m, number):
    """A die on the pier's head: pips read from every side, as figures would not."""
    with m.moved(at=(1.35, -12.1, 1.0)):
        m.box((1.2, 1.2, 0.5), "white", bevel=0.1)
        for place in map(int, PIPS[number]):
            m.cyl(0.13, 0.02, "navy", at=((place % 3 - 1) * 0.32, (place // 3 - 1) * 0.32, 0.5), sides=8, bevel=0)


@model("Decor/Harbour", seed=5, occlusion=0.7, ground=False)
def harbour(m):
    """A quay with four docks on its front. Its origin lies at the waterline."""
    with m.moved(rot=(0, 0, 90)):
        planks(m, 1.8, 8.2, -8.2, 1.0)
    for i in range(5):
        with m.moved(at=(-7.6 + i * 3.8, 0, 0)):
            planks(m, 0.8, -0.9, -4.4, 1.0)
            pile(m, 0, -4.5, 1.4)
            pile(m, 0, 0.95, 1.4)
    for i in range(4):
        m.marker(f"Dock{i}", (-5.7 + i * 3.8, -4.2, 0))
    planks(m, 1.8, 6.5, 0.9, 1.0)
    props.crate(m, 0.8, at=(5.5, 0.2, 1.0), turn=12)
    props.barrel(m, at=(4.4, 0.3, 1.0))
    props.flag(m, 3.0, at=(-6.8, 0.4, 1.0), color="orange")
    m.marker("messageLocator", (0, -1, 3.5))


@model("Decor/DockOutline", occlusion=0, ground=False)
def dock_outline(m):
    """The dashed shape of a barge on the water, with its bow to the front."""
    for _ in m.mirrored():
        for y in (-1.1, 0.2, 1.5):
            m.box((0.16, 0.8, 0.05), "white", at=(1.1, y, 0.05), bevel=0)
        m.box((0.16, 0.9, 0.05), "white", at=(0.6, -2.15, 0.05), rot=(0, 0, -42), bevel=0)
        m.box((0.7, 0.16, 0.05), "white", at=(0.6, 2.4, 0.05), bevel=0)


BARGES = [
    ("Common", "olive", "wood", 1),
    ("Rare", "blue", "steel_light", 2),
    ("Epic", "orange", "gold", 3),
    ("Legendary", "purple", "gold", 4),
    ("RBaseRewards", "teal", "canvas", 2),
]


@model("Decor/Barge{}", BARGES, ground=False)
def barge(m, paint, cargo, load):
    """Boats float with their origin at the waterline."""
    props.hull(m, 5.4, 2.5, 1.15, paint, at=(0, 0, -0.45), bow=0.3)
    props.gunwale(m, 5.4, 2.5, 1.15, "cream", at=(0, 0, -0.45), radius=0.14, bow=0.3)
    m.box((1.4, 1.1, 1.1), "cream", at=(0, 1.8, 0.7), taper=0.9, bevel=0.08)
    m.box((1.1, 0.1, 0.36), "window", at=(0, 1.27, 1.25), bevel=0)
    m.box((1.65, 1.35, 0.16), paint, at=(0, 1.8, 1.78), bevel=0.05)
    m.cyl(0.2, 0.7, "navy", at=(0.3, 2.0, 1.9), sides=8, bevel=0)
    with m.part("Cargo"):
        for x, y, z, size in (
            (0, 0.3, 0.7, 1.25),
            (0.1, -1.0, 0.72, 1.0),
            (-0.05, 0.25, 1.95, 0.85),
            (0.1, -0.95, 1.72, 0.7),
        )[:load]:
            props.crate(m, size, at=(x, y, z), turn=x * 150, color=cargo)
    if load > 3:
        props.star(m, 0.5, at=(0, 1.6, 2.6), depth=0.16)


@model("Decor/Boat", low=True, ground=False)
def landing_boat(m):
    m.prism([(-1.05, -0.35), (1.05, -0.35), (1.3, 0.75), (-1.3, 0.75)], 4.6, "teal", bevel=0.08)
    m.box((2.2, 3.3, 0.06), "plank", at=(0, -0.45, 0.74), bevel=0)
    for _ in m.mirrored():
        m.box((0.22, 4.5, 0.5), "cream", at=(1.2, 0, 0.7), bevel=0.05)
        props.buoy(m, 0.36, (1.38, 0.4, 0.6), props.SIDE)
    with m.part("Ramp", pivot=(0, -2.3, 0.7)):
        m.box((2.3, 0.16, 1.1), "orange", at=(0, -2.3, 0.6), rot=(12, 0, 0), bevel=0.05)
    m.box((1.5, 1.2, 1.2), "cream", at=(0, 1.45, 0.7), taper=0.9, bevel=0.08)
    m.box((1.2, 0.1, 0.4), "window", at=(0, 0.86, 1.3), bevel=0)
    m.box((1.7, 1.45, 0.14), "teal", at=(0, 1.45, 1.88), bevel=0.04)
    props.flag(m, 1.5, at=(0.5, 1.8, 2.0), width=0.7, color="orange")
    for i in range(4):
        m.marker(f"Seat{i}", ((i % 2 - 0.5) * 0.8, -1.5 + i // 2 * 0.9, 0.8))


@model("Decor/BoatWave", occlusion=0, ground=False)
def boat_wave(m):
    """The foam that the landing boat throws up before its bow and trails along its sides."""
    foam = [  # x, y, radius
        (0, -2.3, 0.26),
        (0.5, -2.32, 0.34),
        (1, -2.22, 0.44),
        (1.32, -1.65, 0.4),
        (1.36, -0.95, 0.3),
        (1.34, -0.25, 0.36),
        (1.32, 0.45, 0.27),
        (1.32, 1.1, 0.32),
        (1.34, 1.75, 0.25),
        (1.42, 2.4, 0.3),
        (1.6, 3.1, 0.22),
        (1.8, 3.7, 0.18),
        (2.05, 4.25, 0.12),
    ]
    for _ in m.mirrored():
        for x, y, radius in foam:
            m.ball((radius * 1.35, radius * 1.35, 0.1), "foam_dark", at=(x, y, 0), rings=2, sides=8, cut=(0, 1))
            m.ball((radius, radius, radius * 0.8), "foam", at=(x, y, 0.02), rings=3, sides=8, cut=(0, 1))


@model("Decor/MapPin", occlusion=0, ground=False)
def map_pin(m):
    m.cyl(0.05, 1.5, "team", top_radius=0.62, sides=12, bevel=0, fade=0)
    m.ball(0.8, "team", at=(0, 0, 1.95), rings=6, sides=12, fade=0)
    m.cyl(0.6, 1.64, "#14232f", at=(0, 0.82, 1.95), rot=FRONT, sides=12, bevel=0.04)
