"""The boathouse in which the squad is shown, in metres. A member stands at the origin and fires out over the water."""
import math

import nature
import props
from catalogue import model
from props import FRONT, SIDE

WALL = 4.6  # behind the member
EDGE = -3.6  # where the planks end
WATER = -0.7
TROPICS = nature.THEMES["BPLT"]


def planks(m):
    tones = ("plank", "#d79f5d", "#e6b474", "#dba562")
    for i in range(-11, 12):
        cuts = [EDGE, *(EDGE + (i * 7 % 5) * 0.4 + 0.9 + 2.1 * k for k in range(3)), WALL]
        for front, back in zip(cuts, cuts[1:]):
            size = (0.53, back - front - 0.025, 0.2)
            m.box(size, m.rng.choice(tones), at=(i * 0.55, (front + back) / 2, -0.2), bevel=0.015, fade=0)
    m.box((12.6, WALL - EDGE - 0.1, 0.3), "wood_dark", at=(0, (WALL + EDGE) / 2, -0.36), bevel=0)
    for _ in m.mirrored():
        m.cyl(0.17, 1.3, "wood_dark", at=(1.9, EDGE, -0.8), sides=8, top="plank")
        m.ring(0.22, 0.08, 0.16, "canvas", at=(1.9, EDGE, 0.2), sides=8)


def wall(m):
    for i in range(-12, 13):
        m.box((0.48, 0.1, 3.7), ("teal", "#1b989f")[i % 2], at=(i * 0.5, WALL, 1.0), bevel=0.015, fade=0.3)
        m.box((0.48, 0.14, 1.0), ("cream", "#f1e3c6")[i % 2], at=(i * 0.5, WALL, 0), bevel=0.015)
    m.box((12.6, 0.05, 4.7), "teal_dark", at=(0, WALL + 0.06, 0), bevel=0)
    for height, thick in ((0, 0.16), (0.98, 0.12), (3.55, 0.28)):
        m.box((12.6, 0.26, thick), "wood_dark", at=(0, WALL - 0.05, height), bevel=0.02)
    for _ in m.mirrored():
        m.box((0.28, 0.3, 4.7), "wood_dark", at=(2.45, WALL - 0.08, 0), bevel=0.03)
        m.box((0.16, 0.16, 1.1), "wood_dark", at=(2.42, WALL - 0.1, 2.8), rot=(0, -45, 0), bevel=0.02)

    with m.moved(at=(0, WALL - 0.08, 2.25)):
        m.cyl(0.85, 0.04, "lamp_blue", rot=FRONT, sides=24, bevel=0)
        m.ring(1.0, 0.17, 0.2, "gold", rot=FRONT, sides=24, bevel=0.03)
        for i in range(12):
            turn = math.tau * i / 12
            m.ball(0.04, "copper", at=(0.915 * math.cos(turn), -0.1, 0.915 * math.sin(turn)), rings=3, sides=6)


def trimmings(m):
    props.buoy(m, 0.42, (1.7, WALL - 0.16, 1.75))
    props.anchor(m, 0.85, "gold", at=(-1.7, WALL - 0.16, 1.3))
    for _ in m.mirrored():
        line = [(0.05 + 2.4 * t / 7, WALL - 0.3, 3.5 - 0.5 * math.sin(math.pi * t / 7)) for t in range(8)]
        m.tube(line, 0.015, "canvas", sides=4)
        for (x, y, z), cloth in zip(line[1:-1], ("orange", "white", "yellow", "red", "white", "sky")):
            m.prism([(-0.14, 0), (0, -0.32), (0.14, 0)], 0.02, cloth, at=(x, y, z), bevel=0)

    props.crate(m, 0.8, at=(-1.9, 3.9, 0), turn=12)
    props.crate(m, 0.55, at=(-1.75, 3.0, 0), turn=-18)
    props.lamp(m, at=(-1.95, 3.85, 0.82), size=0.14)
    props.barrel(m, at=(2.0, 3.9, 0), radius=0.38)
    props.barrel(m, at=(1.35, 4.05, 0), color="blue", radius=0.3)
    for turn in range(3):
        m.ring(0.4 - 0.03 * turn, 0.13, 0.09, "canvas", at=(1.75, 2.8, 0.05 + 0.09 * turn), bevel=0.03)


@model("Interiors/boathouse", seed=3, occlusion=0.6)
def boathouse(m):
    planks(m)
    wall(m)
    trimmings(m)


@model("Interiors/bay", seed=5, ground=False)
def bay(m):
    """What a test fire looks out on."""
    def rim(radius):
        return [(radius * math.cos(math.tau * i / 16), radius * math.sin(math.tau * i / 16), WATER) for i in range(16)]

    m.sheet([rim(radius) for radius in (0.1, 7, 24, 160)],
            [(0.11, 0.74, 0.69, 0), (0.11, 0.74, 0.69, 0), (0.01, 0.36, 0.6, 0), (0.1, 0.55, 0.8, 0)])
    for x, y, size in ((-5, -42, 1.0), (9.5, -36, 0.8)):
        m.ball((5 * size, 3.5 * size, 1.0), "sand", at=(x, y, WATER), cut=(0, 1), sides=12)
        for dx, height in ((-1.4, 3.0), (1.0, 2.3)):
            with m.moved(at=(x + dx * size, y, 0)):
                nature.palm(m, TROPICS, height * size)
        nature.bush(m, TROPICS, 1.4 * size, at=(x, y + 1.5, 0))


@model("Interiors/targets")
def targets(m):
    m.box((3.6, 1.0, 0.22), "wood", at=(0, 0, 0.1), top="plank")
    for x in (-1.25, 0, 1.25):
        m.cyl(0.24, 1.2, "orange", at=(x, 0.6, 0.05), rot=FRONT, sides=8)
        m.box((0.1, 0.1, 1.3), "wood_dark", at=(x, -0.12, 0.3), bevel=0)
        for ring, radius in enumerate((0.55, 0.42, 0.28, 0.14)):
            m.cyl(radius, 0.06 + 0.02 * ring, ("white", "red")[ring % 2], at=(x, -0.08, 1.65), rot=(-90, 0, 0), sides=16, bevel=0)


@model("Interiors/mat", occlusion=0.1)
def mat(m):
    for ring, (radius, cloth) in enumerate(((1.15, "canvas"), (1.07, "navy"), (0.86, "cream"), (0.8, "teal_dark"))):
        m.cyl(radius, 0.012 + 0.002 * ring, cloth, sides=32, bevel=0, fade=0)


@model("Interiors/turntable_foot")
def turntable_foot(m):
    m.cyl(2.36, 0.12, "navy", top_radius=2.3, sides=36)
    for _ in m.around(24, 2.27):
        m.ball(0.05, "lamp", at=(0, 0, 0.13), rings=3, sides=6)


@model("Interiors/turntable", occlusion=0.2)
def turntable(m):
    m.cyl(2.18, 0.2, "gold", sides=36, top="teal_dark")
    props.star(m, 0.6, depth=0.03, at=(0, 0, 0.2), rot=(-90, 0, 0))
    for _ in m.around(3, 1.5):
        m.cyl(0.62, 0.22, "gold", sides=20, bevel=0)
        m.cyl(0.55, 0.23, "cream", sides=20, bevel=0)


def bar(m, length, radius):
    m.cyl(0.025, length, "steel_light", at=(-length / 2, 0, 0), rot=SIDE, sides=6, bevel=0)
    for _ in m.mirrored():
        m.cyl(radius, radius * 0.4, "red", at=(length / 2 - radius * 0.8, 0, 0), rot=SIDE, bevel=0.015)
        m.cyl(radius * 0.75, radius * 0.35, "rubber", at=(length / 2 - radius * 0.4, 0, 0), rot=SIDE, bevel=0.015)


@model("Interiors/weight", ground=False)
def weight(m):
    bar(m, 0.56, 0.17)


@model("Interiors/bench")
def bench(m):
    """Stands behind whoever trains."""
    with m.moved(at=(0, 1.5, 0)):
        m.box((1.7, 0.5, 0.14), "red", at=(0, -0.35, 0.42), bevel=0.05)
        for _ in m.mirrored():
            m.box((0.1, 0.4, 0.42), "steel_dark", at=(0.65, -0.35, 0), bevel=0.01)
            m.box((0.09, 0.09, 1.3), "steel_dark", at=(0.7, 0.2, 0), bevel=0.01)
            m.box((0.14, 0.5, 0.07), "steel_dark", at=(0.7, 0.2, 0), bevel=0.01)
        with m.moved(at=(0, 0.13, 1.25)):
            bar(m, 2.3, 0.34)
