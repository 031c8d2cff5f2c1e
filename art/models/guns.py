"""Guns and other defences. A gun is made twice: as the machine that fights, and, standing still, as the part "Gun"
of its building. In both `root` turns, `head` tips, `wobble` shakes and `barrel` kicks."""
import math
from contextlib import contextmanager

import props
from catalogue import building, model
from props import FLOOR, FRONT, SIDE

MOUNT = 0.62  # where a gun stands on its building


@contextmanager
def turning(m):
    with m.part("root", parent=m.current):
        m.cyl(0.8, 0.16, "steel_dark", sides=12, bevel=0.04)
        yield
    m.marker("FX_Position", (0, 0, 0.7), "root")


@contextmanager
def tipping(m, axle):
    with m.part("head", pivot=(0, 0, axle), parent="root"), m.part("wobble", pivot=(0, 0, axle), parent="head"):
        with m.moved(at=(0, 0, axle)):
            yield


@contextmanager
def kicking(m, *muzzles):
    with m.part("barrel", parent="wobble"):
        yield
    for i, muzzle in enumerate(muzzles):
        m.marker(f"weapontip{i}", muzzle, "barrel")


def cheeks(m, axle, apart):
    for _ in m.mirrored():
        m.box((0.2, 0.85, axle + 0.1), "navy", at=(apart, 0, 0.1), taper=(1, 0.5), bevel=0.05)
        m.cyl(0.2, 0.12, "gold", at=(apart + 0.08, 0, axle), rot=SIDE, sides=8, bevel=0.02)


def sprinkler(m):
    """A watering can."""
    with turning(m):
        cheeks(m, 0.8, 0.78)
    with tipping(m, 0.8):
        m.lathe([(0.72, -0.55), (0.72, 0.35), (0.55, 0.58), (0.3, 0.6)], "team", sides=12, bevel=0.03)
        m.cyl(0.75, 0.14, "team_dark", at=(0, 0, 0.1), sides=12, bevel=0)
        m.cyl(0.34, 0.1, "white", at=(0, 0, 0.58), sides=10, bevel=0.02, top="window")
        m.tube([(0, 0.1, 0.6), (0, 0.55, 0.95), (0, 1.1, 0.6), (0, 1.1, 0), (0, 0.68, -0.35)], 0.1, "white")
        with kicking(m, (0, -1.95, 0)):
            m.tube([(0, -0.6, -0.2), (0, -1.5, 0)], [0.24, 0.14], "steel_light", sides=8)
            m.cyl(0.16, 0.36, "orange", at=(0, -1.45, 0), rot=FRONT, top_radius=0.46, sides=10, bevel=0.03)
            with m.moved(at=(0, -1.8, 0), rot=FRONT):
                for _ in m.around(5, 0.25):
                    m.cyl(0.07, 0.03, "navy", sides=5, bevel=0)


def kettle_body(m, size):
    with m.moved(scale=size):
        m.lathe([(0.7, -0.5), (0.88, -0.3), (0.84, 0.1), (0.6, 0.45), (0.36, 0.52)], "team", sides=12)
        m.cyl(0.9, 0.1, "steel_light", at=(0, 0, -0.38), sides=12, bevel=0)
        m.lathe([(0.42, 0.5), (0.3, 0.64), (0.08, 0.68), (0.15, 0.85), (0, 0.92)], "steel_light", sides=8)
        m.tube([(0, -0.55, 0.4), (0, -0.55, 0.95), (0, 0, 1.25), (0, 0.55, 0.95), (0, 0.55, 0.4)], 0.1, "oil")


def kettle(m):
    with turning(m):
        m.cyl(0.55, 0.2, "ember", at=(0, 0, 0.14), sides=8, bevel=0)
    with tipping(m, 0.8):
        kettle_body(m, 1.0)
        with kicking(m, (0, -1.8, 0.1)):
            m.tube(
                [(0, -0.65, -0.2), (0, -1.1, -0.1), (0, -1.3, 0.1), (0, -1.6, 0.1)],
                [0.3, 0.24, 0.19, 0.17],
                "copper",
                sides=8,
            )
            m.ring(0.27, 0.14, 0.22, "gold", at=(0, -1.65, 0.1), rot=FRONT, sides=8)


def long_kettle(m):
    with turning(m):
        cheeks(m, 0.9, 0.92)
    with tipping(m, 0.9):
        kettle_body(m, 1.0)
        with kicking(m, (0, -2.5, 1.25)), m.moved(rot=(63, 0, 0)):
            m.cyl(0.3, 2.1, "gun", at=(0, 0, 0.6), top_radius=0.2, sides=10, bevel=0)
            for z in (0.9, 1.5, 2.1):
                m.cyl(0.36 - z * 0.045, 0.14, "gold", at=(0, 0, z), sides=10, bevel=0)
            m.ring(0.36, 0.17, 0.3, "team", at=(0, 0, 2.7), sides=10)


def lobber(m):
    """A fat mortar with a basket of coconuts."""
    with turning(m):
        cheeks(m, 0.7, 0.72)
        m.cyl(0.42, 0.4, "wood", at=(0, 1.0, 0.15), top_radius=0.52, sides=8, bevel=0.03)
        for x, y, z in ((-0.2, 0.9, 0.62), (0.22, 0.95, 0.62), (0, 1.2, 0.7)):
            m.ball(0.24, "coconut", at=(x, y, z), rings=3, sides=7)
    with tipping(m, 0.7), kicking(m, (0, -1.2, 0.8)), m.moved(rot=(56, 0, 0)):
        m.lathe(
            [(0, -0.55), (0.5, -0.4), (0.66, 0), (0.56, 0.9), (0.68, 1.3), (0.46, 1.3), (0.42, 0.9), (0, 0.9)],
            "team",
            sides=12,
        )
        m.ring(0.76, 0.28, 0.2, "team", at=(0, 0, 1.3))
        m.cyl(0.66, 0.16, "orange", at=(0, 0, 0.3), sides=12, bevel=0)
        m.ball(0.38, "trunk", at=(0, 0, 1.1), rings=4, sides=8)


def anchor_gun(m):
    """A crossbow for anchors."""
    with turning(m):
        m.box((1.3, 1.4, 0.6), "team", at=(0, 0.1, 0.14), taper=0.8, bevel=0.1)
        m.cyl(0.4, 1.1, "canvas", at=(-0.55, 0.85, 0.65), rot=SIDE, sides=10, bevel=0.04)
        for x in (-0.68, 0.56):
            m.cyl(0.52, 0.12, "team_dark", at=(x, 0.85, 0.65), rot=SIDE, sides=10, bevel=0)
    with tipping(m, 0.9):
        m.box((0.6, 2.0, 0.3), "team", at=(0, -0.3, -0.15), bevel=0.07)
        for _ in m.mirrored():
            m.tube([(0.2, -0.8, 0), (0.9, -0.65, 0), (1.45, -0.1, 0)], [0.2, 0.17, 0.1], "team_dark")
            m.tube([(1.45, -0.1, 0.03), (0, 0.5, 0.2)], 0.04, "cream", sides=4)
        with kicking(m, (0, -1.9, 0.25)), m.part("ammo", parent="barrel"):
            props.anchor(m, 1.7, "steel_light", at=(0, -1.75, 0.27), rot=(-90, 0, 0))


def coil_gun(m):
    with turning(m):
        cheeks(m, 0.85, 0.7)
    with tipping(m, 0.85):
        m.ball((0.68, 0.85, 0.62), "team", at=(0, 0.2, 0), rings=5, sides=12)
        props.bolt(m, 0.8, "yellow", at=(0, 0.2, 0.62), rot=(-90, 0, 0))
        for _ in m.mirrored():
            m.tube([(0.35, 0.6, 0.3), (0.6, 0.85, 0.95)], 0.06, "steel_light", sides=5)
            m.ball(0.17, "lamp_blue", at=(0.6, 0.85, 1.0), rings=3, sides=6)
        with kicking(m, (0, -2.1, 0)):
            m.cyl(0.13, 1.3, "steel_light", at=(0, -0.5, 0), rot=FRONT, sides=8, bevel=0)
            for i in range(4):
                m.cyl(0.52 - 0.08 * i, 0.13, "copper", at=(0, -0.68 - 0.27 * i, 0), rot=FRONT, sides=10, bevel=0.02)
            m.ball(0.26, "lamp_blue", at=(0, -1.9, 0), rings=4, sides=8)


def emplacement(m, look, gun):
    """Planks and bags, then steel, then a small fort."""
    props.plinth(m)
    m.cyl(
        1.3, MOUNT - FLOOR, ("wood", "steel_dark", "navy")[look], at=(0, 0, FLOOR), top_radius=1.0, sides=12, bevel=0.05
    )
    m.ring(1.06, 0.2, 0.12, "orange" if look < 2 else "gold", at=(0, 0, MOUNT - 0.02), sides=12)
    for _ in m.around(6, 1.18, start=30) if look else ():
        m.box((0.2, 0.34, 0.46), "steel", at=(0, 0, FLOOR), rot=(-24, 0, 0), bevel=0)
    for _ in m.around(3, 1.75, start=60) if look else ():
        m.box((1.3, 0.3, 0.35 + 0.25 * look), "concrete", at=(0, 0, FLOOR), taper=(0.85, 0.7), bevel=0.06, top="team")
    if look == 2:
        props.flag(m, 2.7, at=(-1.1, 1.6, FLOOR), width=0.8)
    with m.part("Far"):
        for _ in m.around(3, 0):
            props.sandbags(m, 1.8, -24, 24, rows=1 + (look == 0), at=(0, 0, FLOOR))
    m.marker("pl_tur0", (0, 0, MOUNT))
    props.yard(m, height=2.6)
    with m.moved(at=(0, 0, MOUNT)), m.part("Gun"):
        mounted(m, gun)


def mounted(m, gun):
    with m.moved(scale=1.15):
        gun(m)


for name, gun in (
    ("gun_sprinkler", sprinkler),
    ("gun_kettle", kettle),
    ("gun_lobber", lobber),
    ("gun_anchor", anchor_gun),
    ("gun_coil", coil_gun),
    ("flak", long_kettle),
):
    building(name, budget=2900, occlusion=0.7)(lambda m, look, gun=gun: emplacement(m, look, gun))
    model("Machines/{}_gun", [(name, gun)], low=True, budget=1500, occlusion=0.6, ground=False)(mounted)


def sea_mine(m, size, at=(0, 0, 0)):
    with m.moved(at=at, scale=size):
        m.ball((1, 1, 0.8), "oil", rings=3, sides=10, cut=(0, 1))
        m.cyl(1.08, 0.16, "team", sides=10, bevel=0)
        props.lamp(m, at=(0, 0, 0.72), color="lamp_red", size=0.24)
        for _ in m.around(5, 0.7):
            m.cyl(0.13, 0.45, "yellow", at=(0, 0, 0.4), rot=(45, 0, 0), top_radius=0.07, sides=4, bevel=0)


@model("Machines/mine", occlusion=0.4)
def mine(m):
    sea_mine(m, 0.3)


@model("Machines/crater", occlusion=0)
def crater(m):
    m.cyl(0.55, 0.02, "oil", top_radius=0.5, sides=9, bevel=0, flat=True)
    for i in m.around(8, 0.55):
        m.ball((0.17, 0.11, 0.05 + 0.02 * (i % 3)), "wood_dark", rings=2, sides=5, flat=True)


@building("minefield", seed=2)
def mine_patch(m, look):
    """Raiders must not see it coming: all but the dug earth is shown at home only."""
    m.cyl(2.2, 0.06, "sand_dark", top_radius=2.05, sides=9, bevel=0, flat=True)
    with m.part("Far"):
        for i in m.around(3 + look, 1.2, start=20):
            sea_mine(m, 0.42 + 0.05 * (i % 2), (0, 0, 0.05))
        m.box((0.12, 0.12, 1.3), "wood", at=(0, 0.2, 0), bevel=0)
        m.prism([(-0.6, 0), (0.6, 0), (0, 1.0)], 0.1, "yellow", at=(0, 0, 0.9), rot=(-25, 0, 0))
        m.box((0.13, 0.14, 0.42), "oil", at=(0, 0.07, 1.1), rot=(-25, 0, 0), bevel=0)
    m.marker("MineSpawner", (0, 0, 0.06))
    props.stand_points(m, floor=0.06, height=1.6)


def tower_trim(m, look, height):
    """Boards or courses of stone, a loophole in each side, and bags around the foot."""
    tones = (("plank", "wood", "#b9783e"), ("plinth", "concrete", "#b8b0a6"), ("white", "cream", "cream_dark"))[look]
    with m.near():
        for side in m.around(6, 2.6):
            with m.moved(rot=(-math.degrees(math.atan(0.47 / height)), 0, 0)):
                for row in range(5):
                    z, half = 0.25 + row * (height - 0.4) / 5, 1.4 - row * 0.055
                    course = [(-half, z), (half, z), (half, z + height / 6.4), (-half, z + height / 6.4)]
                    m.faces([[(x, -0.04, up) for x, up in course]], tones[(row + side) % 3])
                m.box((1.3, 0.2, 0.6), "navy", at=(0, -0.05, height * 0.6), bevel=0)
                m.box((0.9, 0.24, 0.24), "lamp", at=(0, -0.06, height * 0.6 + 0.18), bevel=0)
            for x in (-0.95, 0, 0.95):
                m.box((0.95, 0.6, 0.4), "khaki_dark", at=(x, -0.25, 0), taper=0.78, top="canvas", bevel=0, jitter=0.05)


@building("wall")
def wall(m, look):
    """A tower, and for each direction the stretch to the neighbour and the pillar that ends it at a step."""
    body, cap, tall = ("wood", "concrete", "cream")[look], ("plank", "teal", "teal")[look], 1.1 + 0.2 * look
    m.cyl(1.0, tall + 0.4, body, top_radius=0.82, sides=6, bevel=0.07)
    m.cyl(1.02, 0.24, cap, at=(0, 0, tall + 0.38), sides=6, bevel=0.05)
    m.cyl(
        0.75,
        0.25 + 0.25 * look,
        ("wood_dark", "teal_dark", "gold")[look],
        at=(0, 0, tall + 0.6),
        top_radius=0.1,
        sides=6,
        bevel=0,
    )
    for direction in range(6):
        with m.moved(rot=(0, 0, -60 * direction)):
            with m.part(f"Section_{direction}"):
                m.box((0.8, 1.95, tall), body, at=(0, -1.63, 0), taper=(0.72, 1), bevel=0.05)
                m.box((0.72, 1.9, 0.18), cap if look != 1 else "cream", at=(0, -1.66, tall), bevel=0.04)
                for _ in m.mirrored():
                    props.hazard(m, 1.2, 0.26, at=(0.35, -1.7, tall * 0.5), rot=(-5, 0, 90), count=3)
            with m.part(f"Pillar_{direction}"):
                m.cyl(0.55, tall + 0.3, body, at=(0, -2.15, 0), top_radius=0.45, sides=6, bevel=0.05)
                m.cyl(0.56, 0.18, cap, at=(0, -2.15, tall + 0.3), sides=6, bevel=0.04)
    tower_trim(m, look, (tall + 0.4) * 3)
    props.stand_points(m, floor=0, height=tall + 1)


@model("Buildings/ammo_{}", [("red", "red"), ("grn", "green"), ("blu", "sky"), ("pur", "purple"), ("yel", "yellow")])
def ammunition(m, color):
    m.box((2.2, 1.3, 0.8), "olive", bevel=0.08, top="oil")
    m.box((0.8, 1.36, 0.4), color, at=(0, 0, 0.2), bevel=0)
    for i, x in enumerate((-0.65, 0, 0.65)):
        with m.moved(at=(x, 0, 0.6), rot=(0, (i - 1) * 8, 0)):
            m.cyl(0.29, 0.7 + 0.2 * (i == 1), "gold", sides=10, bevel=0.02)
            m.lathe([(0.28, 0), (0.24, 0.35), (0, 0.75)], color, at=(0, 0, 0.7 + 0.2 * (i == 1)), sides=10)
