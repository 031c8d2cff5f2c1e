"""Things that screens show in three dimensions, and the islets of the sea map."""
import math

import coast
import economy
import ground
import nature
import paving
import props
from catalogue import model
from props import FRONT

TROPICS = nature.THEMES["BPLT"]


def good(name, each=None):
    return model("Goods/" + name, each, occlusion=0.5, ground=False)


def coin(m, at, rot=(0, 0, 0), size=1.0):
    with m.moved(at=at, rot=rot, scale=size):
        m.cyl(0.6, 0.2, "gold", sides=14, bevel=0.04)
        props.star(m, 0.36, "#ffe48a", depth=0.27, at=(0, 0, 0.1), rot=(-90, 0, 0))


@good("gold")
def gold(m):
    for x, y, count in ((-0.55, 0.35, 6), (0.62, 0.3, 4), (-0.75, -0.75, 2)):
        for i in range(count):
            coin(m, (x + m.rng.uniform(-0.05, 0.05), y + m.rng.uniform(-0.05, 0.05), i * 0.21))
    coin(m, (0.45, -0.55, 0.6), (68, 0, 10), 1.1)


@good("oil")
def oil(m):
    m.cyl(0.75, 1.9, "oil", sides=14, bevel=0.06)
    for z in (0.25, 1.45):
        m.cyl(0.8, 0.2, "orange", at=(0, 0, z), sides=14, bevel=0.03)
    m.cyl(0.16, 0.08, "steel", at=(0.3, 0, 1.9), sides=8, bevel=0)
    m.prism(
        [(0, -0.32), (0.2, -0.24), (0.26, -0.04), (0, 0.38), (-0.26, -0.04), (-0.2, -0.24)],
        0.14,
        "white",
        at=(0, -0.73, 0.93),
    )


@good("elixir")
def elixir(m):
    m.lathe([(0.6, 0), (0.88, 0.15), (0.85, 0.45), (0.5, 1.05)], "pink", sides=12, fade=0.5)
    m.lathe([(0.5, 1.05), (0.27, 1.4), (0.27, 1.75), (0.36, 1.8), (0.36, 1.9)], "#dff4ff", sides=12)
    m.cyl(0.22, 0.3, "wood", at=(0, 0, 1.88), top_radius=0.27, sides=8)


@good("gem")
def gem(m):
    m.lathe([(0, 0), (1.05, 1.2), (0.62, 1.75)], "#2fe0b0", sides=8, flat=True, jitter=0.16, fade=0.4, top="#9dffe0")


@good("star{}", [("", "gold", "#ffe48a"), ("_empty", "#39566b", "#2c4558"), ("_xp", "blue", "white")])
def star(m, rim, face):
    props.star(m, 1.0, rim, depth=0.5, at=(0, 0, 1), bevel=0.12)
    props.star(m, 0.62, face, depth=0.62, at=(0, 0, 1), bevel=0.08)


@good("star_half")
def star_half(m):
    """Lies over an empty star."""
    for radius, colour, depth in (1.02, "gold", 0.56), (0.64, "#ffe48a", 0.68):
        reach = [radius * (0.48 if i % 2 else 1) for i in range(6)]
        outline = [(-r * math.sin(i * math.pi / 5), 1 + r * math.cos(i * math.pi / 5)) for i, r in enumerate(reach)]
        m.prism(outline, depth, colour, bevel=0.04)


@good("medal")
def medal(m):
    for _ in m.mirrored():
        m.prism([(-0.1, 1.1), (0.25, 1.0), (0.7, 2.0), (0.2, 2.0)], 0.08, "team_dark", bevel=0)
    m.cyl(0.68, 0.2, "gold", at=(0, 0.1, 0.68), rot=FRONT, sides=14, bevel=0.04)
    m.cyl(0.52, 0.26, "team", at=(0, 0.13, 0.68), rot=FRONT, sides=14, bevel=0)
    props.star(m, 0.38, "white", depth=0.34, at=(0, 0, 0.68))


@good("trophy")
def trophy(m):
    m.box((1.0, 0.8, 0.3), "wood_dark", bevel=0.05)
    m.lathe(
        [(0.36, 0.3), (0.12, 0.5), (0.12, 0.8), (0.55, 1.15), (0.7, 1.95), (0.58, 1.95), (0, 1.4)], "gold", sides=12
    )
    for _ in m.mirrored():
        m.tube([(0.62, 0, 1.75), (1.05, 0, 1.7), (0.95, 0, 1.25), (0.5, 0, 1.1)], 0.08, "gold")


@good("ticket")
def ticket(m):
    notch = [(1.15 - 0.26 * math.cos(a), 0.26 * math.sin(a)) for a in (-1.57, -0.8, 0, 0.8, 1.57)]
    half = [(1.15, -0.62), *notch, (1.15, 0.62)]
    for tilt, y, paper in ((24, 0.12, "orange"), (-12, -0.12, "gold")):
        with m.moved(at=(0, y, 1), rot=(0, tilt, 0)):
            m.prism([*half, *((-x, -z) for x, z in half)], 0.14, paper)
            props.star(m, 0.42, "white", depth=0.24)


@good("crown")
def crown(m):
    m.ring(0.8, 0.16, 0.45, "gold", at=(0, 0, 0.22))
    m.ball((0.66, 0.66, 0.5), "red", at=(0, 0, 0.3), rings=3, cut=(0, 1))
    for _ in m.around(6, 0.7):
        m.prism([(-0.38, 0), (0.38, 0), (0, 0.65)], 0.14, "gold", at=(0, 0, 0.42), rot=(12, 0, 0), bevel=0)
        m.ball(0.12, "white", at=(0, -0.14, 1.08), rings=3, sides=6)


CHESTS = [
    ("standard", "olive", "steel"),
    ("premium", "blue", "steel_light"),
    ("big", "wood", "gold"),
    ("vip", "purple", "gold"),
    ("pvp", "red", "gold"),
    ("legendary", "teal", "gold"),
]


@good("chest_{}", CHESTS)
def chest(m, paint, straps):
    m.box((2.0, 1.4, 1.05), paint, bevel=0.08, top="gold")
    for _ in m.mirrored():
        m.box((0.26, 1.5, 1.03), straps, at=(0.62, 0, -0.01), bevel=0.04)
    with m.part("Lid", pivot=(0, 0.7, 1.05)):
        m.box((2.08, 1.48, 0.5), paint, at=(0, 0, 1.05), taper=(0.96, 0.72), bevel=0.1)
        for _ in m.mirrored():
            m.box((0.26, 1.58, 0.53), straps, at=(0.62, 0, 1.07), taper=(1, 0.72), bevel=0.04)
        m.box((0.52, 0.18, 0.52), "gold", at=(0, -0.74, 0.82), bevel=0.05)
        props.star(m, 0.18, "white", depth=0.06, at=(0, -0.85, 1.07))
    m.marker("ParticleAttractor", (0, 0, 1.2))


CARD_BACKS = [
    ("common", "#8793a0", "#d5dde4", "#2f5876", 0),
    ("rare", "#b9c4cf", "#ffffff", "teal", 1),
    ("epic", "gold", "#fff0a8", "#d9701a", 2),
    ("legendary", "#9ee6ff", "#ffffff", "#0b6fb0", 3),
    ("superlegendary", "#f07aff", "#ffe2ff", "#5a1496", 4),
]


@good("card_back_{}", CARD_BACKS)
def card_back(m, frame, light, field, feathers):
    """Centred, 2.5 by 4, and the same from both sides: it spins without giving anything away."""
    m.box((2.5, 0.16, 4.0), frame, at=(0, 0, -2.0), bevel=0.07)
    m.box((2.14, 0.2, 3.64), field, at=(0, 0, -1.82), bevel=0.02)
    m.prism([(0, -1.6), (0.95, 0), (0, 1.6), (-0.95, 0)], 0.24, frame, bevel=0.02)
    m.prism([(0, -1.38), (0.81, 0), (0, 1.38), (-0.81, 0)], 0.27, field, bevel=0)
    props.star(m, 0.62, light, depth=0.42, bevel=0.05)
    for side in m.mirrored():
        for end in (1, -1):
            m.ball((0.11, 0.17, 0.11), light, at=(0.84, 0, 1.58 * end), rings=4, sides=8)
        for feather in range(feathers):
            with m.moved(at=(1.12, 0, -1.75), rot=(0, 12 + 21 * feather, 0)):
                length = 0.35 + 0.14 * (feathers - feather)
                m.ball((0.15, 0.13, length), (frame, light)[feather % 2], at=(0, 0, length), rings=5, sides=6)


@good("bottle")
def bottle(m):
    """The message shows through the glass."""
    with m.moved(rot=(0, 24, 0)):
        m.lathe([(0.62, 0), (0.82, 0.14), (0.82, 1.5), (0.32, 2.1), (0.32, 2.6)], "#43c08f", sides=14, fade=0.35)
        m.ring(0.4, 0.13, 0.2, "#8ff0cc", at=(0, 0, 2.5), sides=10)
        m.cyl(0.25, 0.45, "wood", at=(0, 0, 2.55), top_radius=0.32, sides=8)
        with m.moved(rot=(0, -14, 0), at=(0.1, 0, 0)):
            m.box((0.78, 0.3, 1.25), "cream", at=(0, -0.74, 0.25), bevel=0.1)
            m.box((0.84, 0.34, 0.2), "red", at=(0, -0.74, 0.78), bevel=0.06)


@good("drop")
def drop(m):
    props.crate(m, 1.1)
    with m.part("Parachute", pivot=(0, 0, 1.1)):
        m.ball((1.4, 1.4, 0.9), "orange", at=(0, 0, 2.2), rings=4, sides=8, cut=(0, 1))
        m.ball((0.8, 0.8, 0.28), "white", at=(0, 0, 2.9), rings=3, sides=8, cut=(0, 1))
        for _ in m.around(4, 0, start=45):
            m.tube([(0, -0.6, 1.1), (0, -1.35, 2.25)], 0.04, "cream", sides=4)


@good("shells")
def shells(m):
    m.rock((3.0, 2.2, 0.3), "sand", detail=2, rough=0.1)
    for angle in range(-60, 61, 24):
        with m.moved(at=(-0.2, 0, 0.2), rot=(-25, angle, 0)):
            m.ball((0.22, 0.16, 0.7), "#ffb9c9", at=(0, 0, 0.65), rings=4, sides=6)
    m.ball(0.26, "white", at=(-0.2, -0.45, 0.5))
    nature.starfish(m, (0.85, -0.45, 0.32), 0.45, "orange")


@model("Map/store_{}", [("gold", gold), ("oil", oil), ("elixir", elixir)], occlusion=0.5)
def store(m, goods):
    goods(m)


def islet(m, trees, theme=TROPICS, levels=(0,) * 6, middle=0):
    """Seven cells at half size in their beach, the waterline at z = 0. `levels` are the heights of the six around the
    middle, from the front one on to the right; where one is None, there is only sand."""
    with m.moved(at=(0, 0, -coast.SEA / 2), scale=0.5):
        coast.sand(m, theme, 1, -0.35, 40)
        m.materials["Shallows"] = "Shallows"
        with m.part("Shallows"), m.moved(at=(0, 0, 0.04)):
            coast.water(
                m, 1, [(-1.5, 1, 1), (0, 0.9, 1), (1.4, 0.8, 1), (3.5, 0.52, 1), (6, 0.2, 0.48), (8.5, 0, 0)], 40
            )
        with m.moved(at=(0, 0, 0.6)):
            if middle is not None:
                ground.field(m, theme.turf)
            for i in m.around(6, 5.196):
                if levels[i] is None:
                    continue
                with m.moved(at=(0, 0, levels[i])):
                    ground.field(m, theme.meadow if i % 2 else theme.turf)
                    m.cyl(2.9, 1.4 + levels[i], theme.cliff[0], at=(0, 0, -1.6 - levels[i]), sides=6, bevel=0, flat=True)
                    if i in trees:
                        nature.tree(m, theme, m.rng.uniform(3.2, 4.6))
                    elif i:
                        nature.bush(m, theme, 1.6, petals=theme.petals[i % 2])
    m.marker("Top", (0, 0, 4))
    return m.moved(at=(0, 0, 0.88))


@model("Map/sea", occlusion=0, ground=False)
def open_sea(m):
    m.materials[m.name] = "Water"
    rings = [[(far * x, far * y, 0) for x, y in ((1, 1), (-1, 1), (-1, -1), (1, -1))] for far in (0, 20, 45, 150)]
    m.sheet(rings, [(0, 0, 0, 1)] * len(rings))


@model("Map/clouds_{}", [("edge", False), ("corner", True)], material="Cloud", seed=4, occlusion=1.5, ground=False)
def cloud_bank(m, at_corner):
    """From an edge or a corner of the map's cells outwards, without a gap: the farther out, the larger."""
    out, size = 0, 0.44
    while out < 75:
        gap = 8.4 * size
        start, length = (0, out) if at_corner else (gap / 2 - 25, 50)
        row = [(out, start + i * gap) for i in range(round(length / gap))]
        if at_corner:
            row += [(y, x) for x, y in row] + [(out, out)]
        for x, y in row:
            place = (x + m.rng.uniform(-0.2, 0.2) * gap, y, 0.3)
            nature.cloud(m, m.rng.uniform(1.25, 1.75) * size, place, (0, 0, m.rng.uniform(0, 360)), far=True)
        out, size = out + gap, size * 1.16

    # Between the puffs one sees more cloud, and not the sea. An edge's lies over its corners': level, they would flicker.
    front, back, z = (0, out, 0.3) if at_corner else (-30, 30, 0.32)
    m.faces([paving.rectangle(0, front, out, back, z)], "#b4d3ea")


CLIMATES = [("", TROPICS), ("_des", nature.THEMES["DES"]), ("_ice", nature.THEMES["ICE"])]


def plot(name, seed, each=None):
    return model(f"Map/plot_{name}", each, seed=seed, budget=3000, occlusion=0, ground=False)


@plot("home", 1)
def home(m):
    with islet(m, (2, 4)):
        m.cyl(2.1, 1.2, "cream", top_radius=1.9, sides=6, bevel=0.08)
        props.door(m, (0, -1.75, 0))
        m.cyl(2.4, 0.15, "orange", at=(0, 0, 1.2), sides=6)
        m.cyl(2.3, 0.8, "teal", at=(0, 0, 1.35), top_radius=1.2, sides=6, bevel=0.06)
        props.star(m, 0.85, "white", at=(0, 0, 2.18), rot=(-90, 0, 0))
        props.flag(m, 2.6, at=(1.2, 1.2, 1.4), color="orange")


def toll_gate(m):
    m.box((2.0, 1.8, 1.5), "cream", taper=0.92, bevel=0.08)
    props.door(m, (0, -0.85, 0))
    m.lathe([(1.2, 0), (1.25, 0.3), (1.75, 0.65), (1.65, 0.85), (0, 1.05)], "#4b5268", at=(0, 0, 1.5), top="team")
    m.cyl(0.25, 0.1, "gold", at=(0, -1.35, 1.85), rot=(100, 0, 0), sides=8, bevel=0)
    props.hazard(m, 2.8, 0.3, at=(0.2, -2.2, 0.5), rot=(0, -12, 0), colors=("white", "red"))
    m.box((0.3, 0.3, 0.7), "navy", at=(-1.2, -2.2, 0))


@plot("pve{}", 2, CLIMATES)
def toll_house(m, theme):
    with islet(m, (2, 3, 5), theme):
        toll_gate(m)


@plot("pvp", 3)
def rival(m):
    with islet(m, (2, 4, 5)):
        m.cyl(1.4, 1.7, "concrete", top_radius=1.2, sides=6, bevel=0.08)
        props.door(m, (0, -1.15, 0))
        m.cyl(1.75, 1.1, "red", at=(0, 0, 1.7), top_radius=0.15, sides=6)
        props.flag(m, 1.5, at=(0, 0, 2.7), color="navy")


def gold_field(m):
    m.rock((2.6, 2.2, 1.8), "rock", at=(-0.5, 0.4, 0), top="rock_light", detail=2)
    economy.nuggets(m, ((-1.0, -0.9, 0, 0.9), (0.1, -1.3, 0, 0.6)))
    with m.moved(at=(1.0, 0, 0), scale=1.6):
        economy.winding_tower(m, 2.0)


def oil_field(m):
    m.cyl(1.9, 0.06, "oil", at=(-0.4, -0.3, 0), sides=9, bevel=0)
    with m.moved(at=(0.5, 0.5, 0)):
        for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
            m.tube([(x * 1.1, y * 1.1, 0), (x * 0.28, y * 0.28, 4.0)], 0.13, "orange", sides=4, caps=False)
        for height, width in ((1.2, 1.75), (2.5, 1.1)):
            m.box((width, width, 0.14), "navy", at=(0, 0, height), bevel=0)
        m.box((0.9, 0.9, 0.5), "navy", at=(0, 0, 3.9), bevel=0.05)
        m.lathe([(0.3, 0), (0.42, 0.5), (0, 0.9)], "oil", at=(0, 0, 4.4), sides=7, flat=True)
    with m.moved(at=(-1.6, -0.9, 0), scale=0.85):
        oil(m)


def elixir_still(m):
    m.lathe([(1.5, 0), (1.7, 0.5), (1.6, 1.3), (0.95, 2.1), (0.35, 2.5), (0.35, 3.2)], "copper", at=(0.4, 0.5, 0), sides=12)
    m.ring(1.72, 0.1, 0.22, "teal", at=(0.4, 0.5, 0.8), sides=12)
    m.tube([(0.4, 0.5, 3.1), (-0.2, 0.2, 3.7), (-1.2, -0.4, 3.2), (-1.5, -0.7, 2.0)], 0.2, "copper", sides=6)
    with m.moved(at=(-1.5, -0.8, 0), scale=1.0):
        elixir(m)


@plot("rbase{}", 4, [("", gold_field), ("_oil", oil_field), ("_elixir", elixir_still)])
def resource_base(m, works):
    with islet(m, (2, 4)):
        works(m)


@plot("decor{}", 5, CLIMATES)
def wild(m, theme):
    with islet(m, (1, 2, 4, 5), theme):
        nature.rocks(m, theme, 1.5)


# Landforms, so that the islands of a map can be told apart from afar. Whoever holds one has his toll house on it.


def volcano(m):
    with islet(m, (1, 5), levels=(0, 0, 1.2, 1.2, 1.2, 0)), m.moved(at=(0, 3.0, 0.2)):
        slope = [(2.5, 0), (1.75, 1.3), (1.2, 2.9), (1.0, 3.1)]
        m.lathe(slope, "#7a4650", sides=9, flat=True, jitter=0.08, fade=0.35)
        m.cyl(0.82, 0.1, "ember", at=(0, 0, 3.06), sides=9, bevel=0)
        for turn, length in ((-32, 0.75), (14, 1), (58, 0.6)):  # lava that runs down
            with m.moved(rot=(0, 0, turn)):
                way = [(0, -0.75, 3.12), (0, -1.14, 2.95), (0, -1.2 - 0.55 * length, 2.9 - 1.6 * length)]
                m.tube(way, [0.2, 0.2, 0.13], "ember", sides=5)
        for x, z, size in ((0.2, 3.9, 0.55), (0.65, 4.5, 0.42), (-0.25, 4.6, 0.3)):
            m.ball((size, size, size * 0.8), "white", at=(x, 0, z), rings=4, sides=8)


def lagoon(m):
    with islet(m, (1, 2, 4, 5), levels=(None, 0, 0, 0.6, 0, 0), middle=None):
        for size, z, color in ((1.62, -0.42, "#fff4d2"), (1.46, -0.4, "#7deade"), (1.05, -0.38, "#35c6cf")):
            with m.moved(at=(0, -1.1, z), scale=(1, 1.5, 1)):
                m.cyl(size, 0.03, color, sides=16, bevel=0)
        with m.moved(at=(0.35, -1.2, -0.34), rot=(0, 0, 35), scale=1.2):
            hull = [(-0.2, -0.5), (0.2, -0.5), (0.25, 0.4), (0, 0.7), (-0.25, 0.4)]
            m.loft([[(x * share, y * share, z) for x, y in hull] for share, z in ((1, 0), (1.4, 0.3))], "orange")


def lighthouse(m):
    with islet(m, (1, 2, 3), levels=(0, 0, 0, 0, 1.0, None)), m.moved(at=(-2.25, 1.3, 0.5)):
        m.cyl(1.0, 0.35, "concrete", sides=8, bevel=0.04)
        for i in range(4):
            m.cyl(0.78 - 0.09 * i, 0.95, ("white", "orange")[i % 2], at=(0, 0, 0.3 + 0.95 * i), top_radius=0.69 - 0.09 * i,
                  sides=10, bevel=0)
        m.cyl(0.72, 0.14, "navy", at=(0, 0, 4.1), sides=10)
        m.cyl(0.4, 0.6, "lamp", at=(0, 0, 4.24), sides=8, bevel=0)
        m.cyl(0.62, 0.5, "teal", at=(0, 0, 4.84), top_radius=0.05, sides=10)


def sandbar(m):
    with islet(m, (1, 4), levels=(None, 0, None, None, 0, None)):
        for x, y, lean, color in ((1.7, -2.0, 14, "orange"), (-1.9, -1.5, -12, "teal"), (1.0, 2.7, 10, "petal_pink")):
            with m.moved(at=(x, y, -0.4), rot=(8, lean, 0)):
                m.cyl(0.06, 1.6, "white", sides=5, bevel=0)
                m.cyl(1.05, 0.2, color, at=(0, 0, 1.25), top_radius=0.7, sides=8, bevel=0)
                m.cyl(0.7, 0.3, "white", at=(0, 0, 1.45), top_radius=0.06, sides=8, bevel=0)
        for x, y, color in ((2.7, -1.3, "red"), (-2.9, -0.9, "white")):
            m.box((0.5, 1.1, 0.08), color, at=(x, y, -0.38), rot=(0, 0, 20), bevel=0.02)


def arch(m):
    with islet(m, (1, 5), nature.THEMES["DES"], levels=(0, 0, 0.6, 0.6, 0.6, 0)), m.moved(at=(0, 3.0, 0.2)):
        for x, width in ((-1.75, 1.05), (1.7, 0.85)):
            foot = [(width * 1.25, 0), (width * 0.9, 1.1), (width, 2.1), (width * 1.2, 3.0)]
            m.lathe(foot, "#c96a3f", at=(x, 0, 0), sides=7, flat=True, jitter=0.1, fade=0.3)
        m.rock((5.4, 1.9, 1.5), "#d98450", at=(-0.1, 0, 2.7), top="#f0b47a", rough=0.12, detail=2)
        m.rock((1.9, 1.4, 0.8), "#c96a3f", at=(-1.2, 0, 3.9), top="#f0b47a", rough=0.12)


def iceberg(m):
    with islet(m, (1, 5), nature.THEMES["ICE"], levels=(0, 0, 0.4, 0.4, 0.4, 0)), m.moved(at=(0, 3.0, 0.2)):
        for x, y, width, height, lean in ((0.1, 0.1, 1.5, 4.6, 4), (-1.7, -0.2, 1.0, 2.7, -10), (1.6, -0.1, 1.05, 3.2, 12)):
            peak = [(width, 0), (width * 0.85, height * 0.35), (width * 0.45, height * 0.75), (0, height)]
            m.lathe(peak, "#7fcdf0", at=(x, y, 0), rot=(0, lean, 0), sides=6, flat=True, jitter=0.12, fade=0.35, top="white")


LANDFORMS = (volcano, lagoon, lighthouse, sandbar, arch, iceberg)


@plot("{}", 6, [(build.__name__, build) for build in LANDFORMS])
def landform(m, build):
    build(m)


@model("Map/tollhouse", seed=2, budget=600, occlusion=0, ground=False)
def tollhouse(m):
    toll_gate(m)
