"""Small things that move or break: gulls, boats and buoys in home units, fuel drums in metres."""
import props
from catalogue import model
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
