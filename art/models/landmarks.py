"""Ornaments, the two sights off the shore, building sites and rubble."""
import math

import nature
import props
from catalogue import model
from coast import SEA
from props import FRONT

TROPICS = nature.THEMES["BPLT"]
SIZES = [("1", 2.2), ("3", 3.9), ("7", 6.0)]


def single(name, budget=1200, **options):
    return model("Buildings/" + name, low=True, budget=budget, **options)


@single("deco_hammock", seed=4)
def hammock(m):
    for side in m.mirrored():
        with m.moved(at=(1.6, 0.2, 0)):
            nature.palm(m, TROPICS, 3.0 + 0.3 * side, 6)
    for i in range(6):
        xs = (-1.6 + i * 0.533, -1.6 + (i + 1) * 0.533)
        rings = []
        for x in xs:
            z, half = 0.55 + 0.33 * x * x, 0.62 - 0.22 * x * x
            rings.append([(x, 0.2 - half, z + 0.15), (x, 0.2, z - 0.08), (x, 0.2 + half, z + 0.15), (x, 0.2, z)])
        m.loft(rings, ("orange", "white")[i % 2])
    nature.starfish(m, (0.6, -1.3, 0.05))


@single("deco_flagpole")
def flagpole(m):
    m.cyl(1.3, 0.25, "concrete", sides=6, bevel=0.06, top="plinth")
    m.cyl(0.7, 0.4, "teal", at=(0, 0, 0.25), top_radius=0.5, sides=6, bevel=0.06)
    props.flag(m, 3.6, at=(0, 0, 0.6), width=2.0, color="orange")
    for _ in m.around(3, 1.3):
        nature.bush(m, TROPICS, 0.55, petals="petal_white")


@single("deco_torch")
def torch(m):
    nature.rocks(m, TROPICS, 0.8)
    m.cyl(0.17, 2.1, "plank", sides=6, bevel=0)
    m.cyl(0.25, 0.6, "wood_dark", at=(0, 0, 1.9), top_radius=0.6, sides=8, top="oil")
    m.cyl(0.54, 0.14, "teal", at=(0, 0, 2.2), sides=8, bevel=0)
    with m.part("Flame", pivot=(0, 0, 2.45)):
        props.flame(m, 1.2, (0, 0, 2.45))


@single("deco_totem")
def totem(m):
    m.cyl(1.2, 0.2, "stone", sides=7, bevel=0.05)
    for i, color in enumerate(("teal", "orange", "plank")):
        with m.moved(at=(0, 0, 0.2 + i), rot=(0, 0, (8, -8, 0)[i])):
            m.box((1.25, 1.1, 1.0), color, taper=0.9, bevel=0.12)
            m.box((0.7, 0.1, 0.18), "white" if i != 1 else "navy", at=(0, -0.53, 0.16), bevel=0)
            for _ in m.mirrored():
                m.cyl(0.2, 0.08, "white", at=(0.28, -0.49, 0.66), rot=FRONT, sides=8, bevel=0)
                m.cyl(0.09, 0.12, "navy", at=(0.26, -0.49, 0.64), rot=FRONT, sides=6, bevel=0)
    m.cyl(0.22, 0.7, "yellow", at=(0, -0.45, 2.65), rot=(100, 0, 0), top_radius=0.03, sides=4, bevel=0)
    for _ in m.mirrored():
        m.prism([(0.5, 0), (1.2, 0.15), (1.7, 0.9), (0.5, 0.6)], 0.2, "teal", at=(0, 0, 2.3))
    nature.tuft(m, "leaf", 1.6, (0, 0, 3.15))


def pool(m, radius, at):
    with m.moved(at=at):
        m.cyl(radius, 0.12, "#4fd0dc", sides=12, bevel=0)
        m.cyl(radius * 0.62, 0.13, "#35b4d8", sides=9, bevel=0)


@single("deco_pond", 2000, seed=6)
def pond(m):
    pool(m, 2.9, (0, 0, 0))
    for i in m.around(14, 2.95):
        m.rock((1.35, 0.8, 0.35 + 0.2 * (i % 3 == 0)), "stone_dark", top="stone")
    for x, y in ((-1.2, -0.9), (1.4, 0.8), (-0.5, 1.5)):
        m.cyl(0.45, 0.03, "leaf", at=(x, y, 0.14), sides=7, bevel=0)
        nature.blossom(m, "petal_pink", (x, y, 0.17))
    m.ball((0.5, 0.65, 0.38), "yellow", at=(0.6, -0.6, 0.3), rings=4, sides=8)
    m.ball(0.32, "yellow", at=(0.6, -1.0, 0.8), rings=4, sides=8)
    m.box((0.3, 0.3, 0.1), "orange", at=(0.6, -1.35, 0.7), bevel=0.03)
    nature.tree(m, TROPICS, 3.4, (-1.9, 3.3, 0))
    nature.bush(m, TROPICS, 1.2, (4.0, 0.3, 0), "petal_pink")
    nature.bush(m, TROPICS, 0.9, (-2.1, -3.3, 0), "petal_white")


@single("deco_slide", 2000)
def slide(m):
    pool(m, 2.0, (-1.3, -2.0, 0.1))
    m.ring(2.25, 0.35, 0.4, "white", at=(-1.3, -2.0, 0.2))
    props.buoy(m, 0.5, (-2.0, -2.6, 0.28), (0, 0, 0))
    m.cyl(0.9, 3.0, "cream", at=(-1.4, 2.4, 0), top_radius=0.75, sides=8, top="plank")
    m.cyl(0.06, 1.2, "white", at=(-1.4, 2.4, 3.0), sides=5, bevel=0)
    m.cyl(1.3, 0.55, "teal", at=(-1.4, 2.4, 4.1), top_radius=0.08, sides=8)
    trough, rings = (
        (-0.6, 0.35),
        (-0.4, -0.15),
        (0.4, -0.15),
        (0.6, 0.35),
        (0.45, 0.35),
        (0.3, 0),
        (-0.3, 0),
        (-0.45, 0.35),
    ), []
    for i in range(11):
        a, z = math.radians(115 - i * 22), 2.95 - i * 0.255
        rings.append(
            [(0.5 + (2.5 + u * 1.1) * math.cos(a) * 1.1, 0.2 + (2.2 + u * 1.1) * math.sin(a), z + v) for u, v in trough]
        )
        if i % 3 == 2:
            m.cyl(0.12, z - 0.1, "white", at=(0.5 + 2.75 * math.cos(a), 0.2 + 2.2 * math.sin(a), 0), sides=6, bevel=0)
    m.loft(rings, "orange", top="yellow")


@single("deco_whalebones", 2000)
def whale_bones(m):
    bone = {"sides": 5, "flat": True}
    m.rock((7.0, 5.0, 0.25), "sand", rough=0.1, detail=2)
    m.tube(
        [(-2.0, 0, 1.5), (-0.5, 0, 2.4), (1.5, 0, 2.1), (3.2, 0, 0.9), (4.2, 0, 0.9)],
        [0.26, 0.28, 0.24, 0.17, 0.12],
        "cream",
        **bone
    )
    for x, z in ((-1.1, 2.05), (-0.2, 2.35), (0.7, 2.2), (1.6, 2.0), (2.4, 1.45)):
        for y in (-1, 1):
            m.tube(
                [(x, 0, z), (x, y * z * 0.5, z * 0.82), (x, y * z * 0.72, z * 0.4), (x, y * z * 0.62, 0)],
                [0.17, 0.17, 0.14, 0.08],
                "cream",
                **bone
            )
    m.rock((2.3, 1.9, 1.5), "cream", at=(-2.2, -0.3, 0.1), detail=2, rough=0.08)
    m.ball(0.27, "navy", at=(-2.1, -1.08, 0.95), rings=3, sides=6)
    m.prism([(0, 0), (0.9, -0.9), (0.6, 0), (0.9, 0.9)], 0.2, "cream", at=(4.1, 0, 0.9), rot=(60, 0, 0))
    nature.bush(m, TROPICS, 1.0, (-1.6, 3.0, 0), "petal_pink")
    nature.starfish(m, (-0.9, -2.9, 0.08), 0.45)


@single("rewardtemple_a", 2000, seed=3, ground=False)
def reward_temple(m):
    """Stands in the sea on its own sandbank. `Treasure` is what it shows while a gift waits."""
    m.lathe([(6.2, SEA - 1.2), (4.9, SEA + 0.05), (4.1, -0.2), (0, 0.1)], "sand", sides=14)
    for i, width in enumerate((4.6, 3.6, 2.7)):
        m.box((width, width, 0.7), "cream", at=(0, 0.2, i * 0.7 - 0.1), taper=0.9, bevel=0.08)
        m.box((width * 0.94, width * 0.94, 0.12), "teal", at=(0, 0.2, i * 0.7 + 0.42), bevel=0)
    for i in range(7):
        m.box((1.2, 0.5, 0.3), "orange", at=(0, -2.5 + i * 0.22, i * 0.3 - 0.1), bevel=0)
    with m.moved(at=(0, 0.2, 2.0)):
        for _ in m.around(4, 1.3, start=45):
            m.cyl(0.17, 1.4, "cream", sides=6, bevel=0)
        m.box((2.7, 2.7, 0.9), "gold", at=(0, 0, 1.4), taper=0.12, bevel=0.05)
        with m.part("Treasure", pivot=(0, 0, 0.7)):
            m.lathe([(0, 0.1), (0.6, 0.8), (0.36, 1.15)], "lamp_green", sides=6, flat=True)
            for x in (-1.3, 1.3):
                props.flame(m, 0.7, (x, -2.7, -0.95))
    for x in (-1.3, 1.3):
        m.cyl(0.18, 1.2, "stone", at=(x, -2.5, -0.15), top_radius=0.34, sides=6, bevel=0)
    nature.tree(m, TROPICS, 3.4, (3.0, 1.6, -0.2))
    nature.tree(m, TROPICS, 2.6, (-3.0, 1.8, -0.2))
    m.marker("Top", (0, 0, 4.6))


def ferry(m, at, turn):
    """The squad's landing boat, small enough to stand on a deck."""
    with m.moved(at=at, rot=(0, 0, turn)):
        m.box((1.15, 1.9, 0.4), "teal", bevel=0, top="plank")
        for _ in m.mirrored():
            m.box((0.16, 1.9, 0.56), "white", at=(0.56, 0, 0), bevel=0)
        m.box((1.2, 0.14, 0.66), "orange", at=(0, -0.98, 0), rot=(14, 0, 0), bevel=0)
        m.box((0.8, 0.6, 0.75), "cream", at=(0, 0.55, 0.3), bevel=0)
        m.box((1.0, 0.8, 0.12), "orange", at=(0, 0.55, 1.02), bevel=0)


@single("carrier_a", 2400, ground=False)
def carrier(m):
    """`Locked` is the clutter of its repair; `Unlocked` is what it carries afterwards."""
    outline = [(-2.3, 5.3), (-2.3, -2.4), (-1.15, -5.1), (1.15, -5.1), (2.3, -2.4), (2.3, 5.3)]
    flat, deck = (-90, 0, 0), 2.36
    with m.moved(at=(0, 0, SEA - 0.6), rot=(0, 0, 70)):
        props.hull(m, 10.5, 3.9, 2.1, "navy", deck="navy", sheer=0)
        props.hull(m, 10.3, 4.0, 0.95, "red", deck="red", sheer=0)
        m.prism(outline, 0.5, "teal", at=(0, 0, deck - 0.27), rot=flat, bevel=0.08, top="white")
        m.prism([(x * 0.93, y * 0.965) for x, y in outline], 0.06, "navy", at=(0, 0, deck - 0.02), rot=flat, bevel=0)
        for y in range(-4, 6):
            m.box((0.2, 0.55, 0.02), "white", at=(0.42, y, deck), bevel=0)
        m.cyl(1.0, 0.03, "yellow", at=(-0.95, -2.6, deck), sides=12, bevel=0)
        m.cyl(0.82, 0.04, "navy", at=(-0.95, -2.6, deck), sides=12, bevel=0)
        props.star(m, 0.7, "white", 0.04, at=(-0.95, -2.6, deck + 0.05), rot=flat)
        m.box((1.15, 2.6, 1.1), "cream", at=(1.45, 1.5, deck), taper=0.94, bevel=0.08)
        m.box((1.3, 1.7, 0.5), "window", at=(1.4, 1.1, deck + 1.1), taper=1.08, bevel=0)
        m.box((1.7, 2.1, 0.2), "teal", at=(1.4, 1.1, deck + 1.6), bevel=0.06)
        m.cyl(0.4, 1.3, "orange", at=(1.45, 2.45, deck + 0.95), sides=8, top="oil")
        m.cyl(0.42, 0.24, "white", at=(1.45, 2.45, deck + 1.6), sides=8, bevel=0)
        props.anchor(m, 0.8, "gold", at=(-1.45, -3.3, 1.1), rot=(0, 0, -68))
        with m.part("Unlocked"):
            for y in (-0.4, 1.4, 3.2):
                ferry(m, (-1.05, y, deck), -62)
        props.flag(m, 1.7, at=(1.45, 0.7, deck + 1.8), color="orange")
        with m.part("Locked"):
            for y, size in ((-2.6, 1.0), (-1.4, 0.8), (3.3, 1.1)):
                props.crate(m, size, at=(-0.3 * y * size / 2, y, deck), turn=y * 20)
            m.rock((2.2, 2.6, 0.8), "canvas", at=(-0.7, 0.9, deck), rough=0.15)
            props.hazard(m, 3.0, 0.4, at=(-2.1, 0, deck + 0.14), rot=(0, 0, -90), count=6)
    m.marker("Top", (0, 0, 4.5))


@model("Buildings/site_{}", SIZES, low=True, budget=1200)
def building_site(m, reach):
    """Scaffolding and a crane that stand around a building while it grows. `Heap` fills it while there is none."""
    tall = 1.4 + reach * 0.3
    for i in m.around(6, reach * 0.866):
        m.box((0.16, 0.16, tall if i in (2, 3, 4) else 0.8), "wood", at=(reach / 2, 0, 0), bevel=0)
        props.hazard(m, reach, 0.26, at=(0, -0.08, 0.42), count=4, colors=("yellow", "oil"))
        if i in (3, 4):
            m.box((reach + 0.3, 0.5, 0.1), "plank", at=(0, 0, tall * 0.8), bevel=0)
            m.tube([(-reach / 2, 0, 0.2), (reach / 2, 0, tall * 0.8)], 0.06, "wood_dark", sides=4)
    x, y, top = reach * 0.62, reach * 0.5, tall + 1.9
    m.box((0.3, 0.3, top), "yellow", at=(x, y, 0), bevel=0.04)
    with m.part("Crane", pivot=(x, y, top)), m.moved(at=(x, y, top), rot=(0, 0, 30)):
        m.box((reach + 0.8, 0.26, 0.26), "yellow", at=(0.4 - reach / 2, 0, 0), bevel=0.04)
        m.box((0.55, 0.5, 0.55), "navy", at=(0.7, 0, -0.15), bevel=0.05)
        m.cyl(0.04, 0.7, "navy", at=(0.2 - reach, 0, -0.7), sides=4, bevel=0)
        props.crate(m, 0.5, at=(0.2 - reach, 0, -1.15))
    with m.part("Heap"), m.moved(scale=reach / 2.2):
        m.cyl(2.1, 0.06, "sand_dark", sides=6, bevel=0)
        m.rock((1.5, 1.3, 0.7), "sand", at=(0.5, 0.4, 0), rough=0.1)
        for i in range(5):
            m.box(
                (0.3, 1.5, 0.13),
                "plank",
                at=(-1.0 + i % 3 * 0.34 + i // 3 * 0.17, -0.2, 0.06 + i // 3 * 0.14),
                bevel=0,
                jitter=0.08,
            )
        props.crate(m, 0.55, at=(0.6, -0.9, 0.05), turn=25, color="brick")


@model("Buildings/rubble_{}", SIZES, budget=1200, seed=11)
def rubble(m, reach):
    """Low enough to see over, and open along the middle, where the squad runs on."""
    m.cyl(reach * 1.08, 0.16, "concrete", at=(0, 0, -0.1), sides=6, bevel=0.05, top="concrete")
    m.cyl(reach * 0.7, 0.01, "#b3aab0", at=(0, 0, 0.06), sides=9, bevel=0)
    for i in range(int(8 + reach * 3)):
        side, size = (-1, 1)[i % 2], m.rng.uniform(0.35, 0.7) * (0.7 + reach * 0.14)
        x, y = side * m.rng.uniform(0.32, 0.72) * reach, m.rng.uniform(-0.55, 0.6) * reach
        tumble = (m.rng.uniform(-25, 25), m.rng.uniform(-25, 25), m.rng.uniform(0, 180))
        if i % 4 == 3:
            m.box((size * 2.2, size * 0.35, 0.1), ("wood", "team")[i % 8 == 3], at=(x, y, 0.25), rot=tumble, bevel=0)
        elif i % 4 == 1:
            m.box((size * 1.3, size * 0.5, size), "cream", at=(x, y, -0.05), rot=tumble, taper=(0.6, 1), bevel=0.04)
        else:
            m.rock((size * 1.5, size * 1.2, size * 0.6), "stone_dark", at=(x, y, 0.05), top="concrete")
    m.cyl(0.04, 1.2, "wood", at=(reach * 0.5, reach * 0.3, 0), rot=(0, 10, 0), sides=4, bevel=0)
    m.box((0.55, 0.04, 0.38), "white", at=(reach * 0.5 + 0.42, reach * 0.3, 0.72), rot=(0, 14, 0), bevel=0)
    m.marker("FX_Position", (0, 0, 0.3))
