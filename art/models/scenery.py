"""Small things that move or break: gulls, boats and buoys in home units, fuel drums in metres."""
import props
from catalogue import model
from hats import peaked_cap
from props import FRONT


@model("Decor/Gull", occlusion=0, ground=False)
def gull(m):
    m.ball((0.17, 0.46, 0.16), "white", rings=4, sides=6)
    m.ball(0.13, "white", at=(0, -0.44, 0.07), rings=3, sides=6)
    m.cyl(0.05, 0.22, "orange", at=(0, -0.53, 0.06), rot=FRONT, top_radius=0.005, sides=4, bevel=0)
    m.box((0.3, 0.3, 0.03), "white", at=(0, 0.5, 0), bevel=0)
    for name, side in (("WingL", 1), ("WingR", -1)):
        with m.part(name, pivot=(0.1 * side, 0, 0.06)), m.moved(scale=(side, 1, 1)):
            m.prism([(0.1, -0.18), (0.62, -0.06), (0.9, -0.12), (0.95, 0.12), (0.58, 0.28), (0.1, 0.2)], 0.04, "white",
                    at=(0, 0, 0.06), rot=(90, -8, 0), bevel=0)
            m.prism([(0.9, -0.12), (1.32, -0.22), (0.95, 0.12)], 0.04, "navy", at=(0, 0, 0.06), rot=(90, -8, 0), bevel=0)


@model("Decor/Dinghy", ground=False)
def dinghy(m):
    props.hull(m, 2.3, 1.05, 0.55, "red", at=(0, 0, -0.25))
    props.gunwale(m, 2.3, 1.05, 0.55, "cream", at=(0, 0, -0.25), radius=0.06)
    for y in (-0.2, 0.55):
        m.box((0.92, 0.22, 0.05), "wood_dark", at=(0, y, 0.33), bevel=0)
    m.tube([(-0.2, 0.8, 0.42), (0.25, -0.6, 0.44)], [0.03, 0.06], "wood", sides=4)


@model("Decor/Sailboat", ground=False)
def sailboat(m):
    props.hull(m, 4.0, 1.6, 0.85, "white", at=(0, 0, -0.35))
    props.gunwale(m, 4.0, 1.6, 0.85, "teal", at=(0, 0, -0.35), radius=0.09)
    props.flag(m, 4.3, at=(0, -0.35, 0.4), width=0.7, color="orange")
    with m.moved(at=(0, -0.35, 0), rot=(0, 0, 68)):
        m.prism([(0.08, 1.0), (2.2, 1.0), (1.66, 1.9), (0.08, 1.9)], 0.05, "orange", bevel=0)
        m.prism([(0.08, 1.9), (1.66, 1.9), (0.08, 4.1)], 0.05, "cream", bevel=0)
    m.prism([(-1.5, 0.85), (-0.1, 0.95), (-0.1, 3.5)], 0.05, "cream", at=(0, -0.35, 0), rot=(0, 0, 82), bevel=0)


@model("Decor/Buoy", ground=False)
def buoy(m):
    m.cyl(0.42, 0.5, "red", at=(0, 0, -0.25), top_radius=0.36, sides=8, bevel=0)
    m.cyl(0.36, 0.3, "white", at=(0, 0, 0.25), top_radius=0.16, sides=8, bevel=0)
    props.flag(m, 1.2, at=(0, 0, 0.5), width=0.6, color="yellow")


def drum(m, paint, band, height):
    m.cyl(0.52, height, paint, sides=12, bevel=0.04, top="steel_dark")
    for z in (0.02, 0.42, 0.92, 1.3):
        if z < height:
            m.cyl(0.55, 0.08, band, at=(0, 0, z), sides=12, bevel=0)


@model("Props/drum{}", [("", "red", "yellow"), ("_burning", "brick_dark", "ember")])
def fuel_drum(m, paint, label):
    drum(m, paint, "steel_dark", 1.4)
    m.cyl(0.53, 0.26, label, at=(0, 0, 0.58), sides=12, bevel=0)
    m.cyl(0.1, 0.07, "steel_light", at=(0.22, 0, 1.4), sides=6, bevel=0)


@model("Props/drum_wreck", seed=3)
def burst_drum(m):
    m.cyl(0.85, 0.02, "oil", sides=9, bevel=0)
    drum(m, "black", "steel_dark", 0.45)
    for i in m.around(7, 0.47):
        tall = m.rng.uniform(0.25, 0.6)
        m.prism([(-0.22, 0), (0.22, 0), (0.05, tall)], 0.04, "brick_dark" if i % 2 else "black", at=(0, 0, 0.42),
                rot=(m.rng.uniform(15, 45), 0, 0), bevel=0)


@model("Decor/Postman", occlusion=0.8, ground=False)
def postman(m):
    """The pelican who brings the letters, on a mooring post."""
    m.cyl(0.62, 2.4, "wood", at=(0, 0.1, -2.4), top_radius=0.58, sides=12, top="plank")
    for z in (-0.78, -0.61, -0.44):
        m.lathe([(0.6, -0.08), (0.7, 0), (0.6, 0.08)], "canvas", at=(0, 0.1, z), sides=12, ring=True)
    for _ in m.mirrored():
        m.box((0.32, 0.5, 0.08), "orange", at=(0.24, -0.1, 0), taper=(0.7, 0.8), bevel=0.02)
        m.tube([(0.24, 0.05, 0.03), (0.24, 0.16, 0.5)], 0.08, "orange_dark", sides=6)
        m.ball((0.16, 0.74, 0.44), "plinth", at=(0.53, 0.34, 0.98), rot=(-32, 0, 6), rings=6, sides=12)
        m.ball((0.14, 0.5, 0.24), "navy", at=(0.52, 0.86, 0.66), rot=(-38, 0, 10), rings=5, sides=8)
        m.ball((0.07, 0.11, 0.14), "black", at=(0.3, -0.68, 2.33), rot=(0, 0, -14), rings=5, sides=10)
        m.ball(0.035, "white", at=(0.36, -0.71, 2.39), rings=3, sides=6)
    m.ball((0.6, 0.86, 0.64), "white", at=(0, 0.2, 0.95), rot=(-30, 0, 0), rings=8, sides=16)
    m.box((0.5, 0.5, 0.12), "white", at=(0, 1.0, 0.4), rot=(-30, 0, 0), bevel=0.04)
    m.tube([(0, -0.2, 1.2), (0, -0.52, 1.6), (0, -0.5, 1.98), (0, -0.5, 2.3)], [0.42, 0.29, 0.24, 0.27], "white", sides=14)
    m.ball((0.36, 0.4, 0.36), "white", at=(0, -0.56, 2.34), rings=7, sides=14)
    with m.moved(at=(0, -0.54, 2.58), rot=(-6, 0, 0), scale=0.34):
        peaked_cap(m, 1.5, "teal", "teal", "navy")
    with m.moved(at=(0, -0.8, 2.18), rot=(6, 0, 0)):
        m.box((0.42, 0.18, 1.6), "orange", rot=FRONT, taper=(0.5, 0.7), bevel=0.05)
        m.ball((0.19, 0.78, 0.5), "yellow", at=(0, -0.66, -0.08), rings=7, sides=12, cut=(-1, 0.1))
        with m.moved(at=(-0.02, -1.62, -0.34), rot=(0, 12, -90)):
            letter(m, 0.86, 0.58)
    m.ring(0.74, 0.1, 0.14, "wood_dark", at=(0, 0.1, 1.05), rot=(0, 52, 0), sides=16)
    with m.moved(at=(-0.74, 0.05, 0.36), rot=(0, 0, -84)):
        m.box((0.74, 0.26, 0.56), "brick", bevel=0.05)
        m.box((0.78, 0.3, 0.26), "brick_dark", at=(0, 0, 0.34), bevel=0.04)
        with m.moved(at=(0.06, 0, 0.62), rot=(0, 14, 0)):
            letter(m, 0.5, 0.36)


def letter(m, width, height):
    """Upright, with its sealed side to the front."""
    x, z = width / 2, height / 2
    m.box((width, 0.05, height), "white", at=(0, 0, -z), bevel=0)
    m.prism([(-x, z), (0, -0.12 * height), (x, z)], 0.03, "cream_dark", at=(0, -0.03, 0), bevel=0)
    m.cyl(0.17 * height, 0.04, "red", at=(0, -0.04, -0.05 * height), rot=FRONT, sides=8, bevel=0)
