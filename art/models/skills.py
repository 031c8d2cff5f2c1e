"""What the squad's skills bring onto the field. In metres."""
import math

import props
from catalogue import model
from props import FRONT


def prop(name):
    return model("Effects/" + name, occlusion=0.4, ground=False)


@prop("bucket")
def bucket(m):
    """Tips about its middle."""
    m.lathe([(0.9, -1.1), (1.25, 1.0), (1.1, 1.0), (1.05, 0.7)], "steel_light", sides=14)
    m.cyl(1.08, 0.1, "sky", at=(0, 0, 0.72), sides=14, bevel=0)
    for z, radius in ((-0.7, 1.03), (0.85, 1.3)):
        m.ring(radius, 0.14, 0.26, "blue", at=(0, 0, z), sides=14)
    m.tube([(1.3 * math.cos(a * math.pi / 8), 0.9 * math.sin(a * math.pi / 8), 0.8 + 0.8 * math.sin(a * math.pi / 8))
            for a in range(9)], 0.07, "navy")


@prop("crate")
def crate(m):
    m.box((2, 2, 2), "plank", bevel=0.06)
    for _ in m.around(4, 1.0):
        for x in (-0.88, 0.88):
            m.box((0.3, 0.16, 2.06), "wood_dark", at=(x, 0, -0.02), bevel=0.03)
        for z in (0, 1.76):
            m.box((2, 0.14, 0.28), "wood_dark", at=(0, 0, z), bevel=0.03)
        props.star(m, 0.55, "red", at=(0, 0, 1.0))
    with m.part("Parachute", pivot=(0, 0, 2)):
        for i, (low, high) in enumerate(((0.1, 0.45), (0.45, 0.8), (0.8, 1))):
            m.ball((2.3, 2.3, 1.7), ("yellow", "white")[i % 2], at=(0, 0, 3.9), cut=(low, high), rings=2, sides=12)
        for _ in m.around(6):
            m.tube([(0, -0.8, 2), (0, -2.2, 4.1)], 0.035, "navy", sides=4)


@prop("rocket")
def rocket(m):
    """Flies towards the front."""
    with m.moved(rot=FRONT):
        for i, colour in enumerate(("red", "white", "red")):
            m.cyl(0.24, 0.34, colour, at=(0, 0, i * 0.34 - 0.5), sides=8, bevel=0)
        m.cyl(0.36, 0.55, "yellow", at=(0, 0, 0.5), top_radius=0.02, sides=8, bevel=0)
        m.cyl(0.04, 1.2, "wood", at=(0.26, 0, -1.4), sides=4, bevel=0)


@prop("wave")
def wave(m):
    """Rolls towards the front, highest in its middle."""
    curl = [(3.4, 0), (2.2, 0.9), (1.3, 2.3), (0.4, 3.4), (-0.7, 3.9), (-1.7, 3.5), (-2.1, 2.7), (-1.2, 2.8), (-0.7, 2.1),
            (-0.9, 0.9), (-1.8, 0)]

    def size(x):
        return math.cos(x / 9.6 * math.pi / 2) ** 0.5 * (1 + 0.06 * math.sin(x * 1.7))

    m.loft([[(x, y * size(x) + x * x * 0.02, z * size(x)) for y, z in curl] for x in (i * 1.18 for i in range(-8, 9))], "blue")
    for x in (i * 0.62 for i in range(-14, 15)):
        for y, z, radius, colour in ((-1.5, 3.5, 0.62, "white"), (-0.5, 3.7, 0.5, "white"), (0.5, 3.0, 0.45, "sky"),
                                     (-1.8, 0.1, 0.6, "white")):
            m.ball(radius * m.rng.uniform(0.8, 1.3), colour, at=(x, y * size(x) + x * x * 0.02, z * size(x)), rings=3, sides=7)


@prop("stake")
def stake(m):
    m.tube([(0, 0, -0.3), (0.05, 0, 0.5), (-0.06, 0.1, 1.1), (0.04, 0.05, 1.7)], [0.36, 0.28, 0.2, 0.04], "plank", sides=7)
    for i in m.around(3, 0.12):
        m.blade(0.9, 0.55, "leaf_light", at=(0, 0, 0.7 + 0.28 * i))


@prop("bark")
def bark(m):
    """Three shields that circle a figure."""
    for _ in m.around(3, 1.05):
        with m.moved(at=(0, 0, 0.85), rot=(-38, 0, 0)):  # leaning in, to be seen from above
            m.prism([(0, -0.62), (0.42, -0.3), (0.46, 0.45), (-0.46, 0.45), (-0.42, -0.3)], 0.14, "plank")
            m.prism([(0, -0.4), (0.26, -0.05), (0, 0.36), (-0.26, -0.05)], 0.24, "lamp_green", bevel=0)


@prop("bottle")
def bottle(m):
    m.lathe([(0.7, 0), (1.05, 0.4), (1.1, 1.1), (0.8, 1.7), (0.34, 2.0), (0.34, 2.6)], "pink", sides=14)
    m.ring(0.46, 0.16, 0.2, "white", at=(0, 0, 2.55), sides=10)
    for size in ((0.9, 0.3), (0.3, 0.9)):
        m.box((size[0], 0.3, size[1]), "white", at=(0, -0.98, 0.95 - size[1] / 2), bevel=0.03)
    with m.part("Cork", pivot=(0, 0, 2.6)):
        m.cyl(0.28, 0.45, "wood", at=(0, 0, 2.55), top_radius=0.36, sides=8)


@prop("stopwatch")
def stopwatch(m):
    m.cyl(1.4, 0.5, "gold", at=(0, 0.25, 0), rot=FRONT, sides=18, bevel=0.1)
    m.cyl(1.15, 0.56, "white", at=(0, 0.25, 0), rot=FRONT, sides=18, bevel=0)
    m.cyl(0.3, 0.5, "purple", at=(0, 0, 1.35), sides=8)
    for i in range(12):
        m.ball(0.08, "navy", at=(0.95 * math.sin(i * math.pi / 6), -0.32, 0.95 * math.cos(i * math.pi / 6)), rings=2, sides=5)
    with m.part("Hand"):
        m.prism([(-0.14, -0.2), (0.14, -0.2), (0, 0.95)], 0.1, "purple", at=(0, -0.38, 0), bevel=0)


@prop("oven")
def oven(m):
    m.cyl(1.15, 0.4, "concrete_dark", sides=10)
    m.ball((1.05, 1.05, 1.2), "brick", at=(0, 0, 0.4), cut=(0, 1), rings=4, sides=10)
    m.cyl(0.62, 0.5, "brick_dark", at=(0, -0.65, 0.62), rot=FRONT, sides=10)
    m.cyl(0.44, 0.54, "ember", at=(0, -0.65, 0.62), rot=FRONT, sides=10, bevel=0)
    m.cyl(0.24, 0.8, "black", at=(0, 0.3, 1.35), top_radius=0.3, sides=8)


@prop("lighthouse")
def lighthouse(m):
    m.rock((1.7, 1.7, 0.5), "concrete_dark")
    for i in range(4):
        m.cyl(0.62 - 0.06 * i, 0.55, ("white", "red")[i % 2], at=(0, 0, 0.2 + 0.55 * i), top_radius=0.56 - 0.06 * i, bevel=0)
    m.cyl(0.6, 0.12, "navy", at=(0, 0, 2.4))
    m.cyl(0.34, 0.5, "lamp", at=(0, 0, 2.5), sides=8, bevel=0)
    m.cyl(0.52, 0.45, "red", at=(0, 0, 3.0), top_radius=0.03, sides=8, bevel=0)


@prop("banner")
def banner(m):
    m.cyl(0.1, 4.4, "wood_dark", sides=6, bevel=0)
    m.ball(0.24, "gold", at=(0, 0, 4.5), rings=4, sides=8)
    with m.part("Flag"):
        m.prism([(0.1, 2.4), (2.7, 2.4), (2.1, 3.3), (2.7, 4.2), (0.1, 4.2)], 0.08, "green", bevel=0)
        props.star(m, 0.62, depth=0.2, at=(1.1, 0, 3.3))


@prop("speaker")
def speaker(m):
    m.box((1.5, 1.2, 2.3), "purple_dark", bevel=0.12)
    m.box((1.1, 0.8, 0.12), "gold", at=(0, 0, 2.3), bevel=0.03)
    for z, radius in ((0.75, 0.55), (1.8, 0.32)):
        for y in (-0.56, 0.68):
            m.cyl(radius, 0.12, "black", at=(0, y, z), rot=FRONT, bevel=0.03)
            m.ball(radius * 0.45, "pink", at=(0, y - 0.06, z), rings=3, sides=8)


@model("Machines/pet_gyro", occlusion=0.3, ground=False)
def pet_gyro(m):
    """A tin chick under a propeller."""
    m.ball((0.4, 0.46, 0.36), "team", rings=6, sides=12)
    m.cyl(0.13, 0.26, "orange", at=(0, -0.4, 0), rot=FRONT, top_radius=0.01, sides=6, bevel=0)
    for _ in m.mirrored():
        m.ball(0.08, "black", at=(0.18, -0.35, 0.15), rings=3, sides=6)
        m.ball((0.3, 0.2, 0.06), "white", at=(0.5, 0.05, 0), rot=(0, 15, 20), rings=3, sides=8)
    for turn in (-25, 0, 25):
        m.ball((0.08, 0.26, 0.05), "orange", at=(-turn / 200, 0.58, 0.1), rot=(20, 0, turn), rings=3, sides=6)
    m.cyl(0.05, 0.24, "steel_dark", at=(0, 0, 0.32), sides=6, bevel=0)
    with m.part("Rotor", pivot=(0, 0, 0.55)):
        for _ in m.around(3, 0.3):
            m.box((0.16, 0.55, 0.03), "red", at=(0, 0, 0.54), bevel=0)
