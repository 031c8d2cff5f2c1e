"""The guards' huts. One kind is one colour, so the island itself tells the player whom to send."""
import nature
import props
from catalogue import building
from props import FLOOR, FRONT, SIDE


def forecourt(m, look, height=3.4):
    props.plinth(m)
    if look:
        props.flag(m, 2.3 + 0.5 * look, at=(-1.95, -0.1, FLOOR), width=0.9)
    with m.part("Far"):
        props.sandbags(m, 1.9, 22, 62, rows=1 + (look > 0), at=(0, 0.1, FLOOR))
    props.yard(m, height=height)


@building("guard_wave")
def tide_hut(m, look):
    """A boat turned over for a roof."""
    forecourt(m, look)
    wall = 1.15 + 0.15 * look
    m.box((2.3, 1.8, wall), "cream", at=(0, 0.35, FLOOR), taper=0.93, bevel=0.08)
    props.door(m, (0, -0.52, FLOOR), frame="blue_dark")
    props.buoy(m, 0.28, (0.8, -0.58, 0.85))
    props.porthole(m, (-0.78, -0.52, 0.85))
    with m.moved(at=(0, 0.35, wall + 1.12), rot=(0, 180, 90)):
        props.hull(m, 3.9, 2.3, 1.0, "blue", deck="sky", sheer=0.05)
        props.gunwale(m, 3.9, 2.3, 1.0, "white", sheer=0.05, radius=0.13)
    m.box((2.5, 0.16, 0.16), "blue_dark", at=(0.1, 0.35, wall + 1.06), bevel=0)
    if look == 1:
        m.tube(
            [(0.6, 0.7, 2.0), (0.6, 0.7, 3.0), (0.6, 0.5, 3.2), (0.6, 0.2, 3.2)],
            [0.17, 0.17, 0.2, 0.3],
            "white",
            sides=8,
        )
    if look == 2:
        m.cyl(0.62, 0.9, "cream", at=(0.2, 0.45, 2.3), top_radius=0.55, sides=8)
        props.porthole(m, (0.2, -0.08, 2.85))
        m.cyl(0.85, 0.55, "sky", at=(0.2, 0.45, 3.2), top_radius=0.1, sides=8)
        props.anchor(m, 0.6, "gold", at=(0.2, 0.45, 3.7))


@building("guard_kiln")
def ember_hut(m, look):
    """A baker's kiln with the fire still in it."""
    forecourt(m, look)
    with m.moved(at=(0, 0.55, FLOOR)):
        wall = 0.6 + 0.25 * look
        m.cyl(1.5, wall, "cream", top_radius=1.42, sides=12, bevel=0.06)
        m.cyl(1.56, 0.18, "brick_dark", at=(0, 0, wall), sides=12, bevel=0.04)
        m.ball((1.42, 1.42, 1.25), "red", at=(0, 0, wall + 0.15), rings=4, sides=12, cut=(0, 1), fade=0.3)
        m.box((1.3, 0.8, 1.3), "brick_dark", at=(0, -1.15, 0), taper=(0.8, 1), bevel=0.12)
        m.prism([(-0.36, 0), (0.36, 0), (0.36, 0.7), (0, 0.98), (-0.36, 0.7)], 0.1, "ember", at=(0, -1.53, 0), bevel=0)
        for x, y, tall in ((0, 0.1, 1.75), (0.95, 0.45, 1.55), (-0.95, 0.45, 1.4))[: look + 1]:
            size = 0.4 if x == 0 else 0.25
            m.cyl(size, tall - 0.5, "cream", at=(x, y, wall + 0.5), top_radius=size * 0.8, sides=8, bevel=0)
            m.cyl(
                size * 1.1,
                0.2,
                "brick_dark" if look < 2 else "gold",
                at=(x, y, wall + tall),
                sides=8,
                bevel=0,
                top="oil",
            )
        with m.part("Flame", pivot=(0, 0.1, wall + 1.9)):
            props.flame(m, 0.7 + 0.12 * look, (0, 0.1, wall + 1.9))


@building("guard_stump", seed=5)
def fern_hut(m, look):
    """A hollow stump under a roof of leaves."""
    forecourt(m, look)
    tall, leaves = 1.6 + 0.3 * look, nature.THEMES["BPLT"].leaves
    with m.moved(at=(0, 0.5, FLOOR)):
        m.lathe([(1.45, 0), (1.15, 0.5), (1.05, tall)], "trunk", sides=9, flat=True, jitter=0.07)
        for _ in m.around(4, 1.0, start=45):
            m.tube(
                [(0, 0, 0.6), (0, -0.45, 0.2), (0, -0.8, 0)],
                [0.32, 0.26, 0.1],
                "trunk_dark",
                sides=5,
                flat=True,
                caps=False,
            )
        props.door(m, (0, -1.25, 0), frame="trunk_dark")
        for tier in range(1 + (look > 0) + (look > 1)):
            z, size = tall + 0.35 + tier * 0.55, 1 - 0.27 * tier
            m.cyl(1.2 * size, 0.7, leaves[2], at=(0, 0, z - 0.45), top_radius=0.2, sides=8, bevel=0, flat=True)
            for i in m.around(8 - tier * 2, 0.05, start=22 * tier + 22):
                m.blade(
                    2.0 * size, 1.25 * size, leaves[(i + tier) % 2], at=(0, 0, z + 0.15), rise=0.15, droop=0.5, steps=3
                )
        nature.blossom(m, "petal_yellow", (0, 0, z + 0.22), 0.3 + 0.05 * look)
    m.cyl(0.1, 0.35, "cream", at=(-1.3, -0.9, FLOOR), sides=5, bevel=0)
    m.ball((0.32, 0.32, 0.22), "orange", at=(-1.3, -0.9, 0.5), rings=2, sides=7, cut=(0, 1))


@building("guard_coil")
def volt_hut(m, look):
    """A square hut that wears its lightning rod like a hat."""
    forecourt(m, look, 4.0)
    with m.moved(at=(0, 0.5, FLOOR)):
        wall = 1.15 + 0.15 * look
        m.box((2.2, 2.0, wall), "cream", taper=0.92, bevel=0.08)
        props.door(m, (0, -0.95, 0), frame="purple_dark")
        for x in (-0.75, 0.75):
            props.bolt(m, 0.6, "yellow", at=(x, -0.98, 0.65))
        m.box((2.8, 2.6, 0.16), "purple_dark", at=(0, 0, wall), bevel=0.04)
        m.box((2.66, 2.46, 0.75), "purple", at=(0, 0, wall + 0.16), taper=0.32, bevel=0.05)
        z = wall + 0.9
        m.cyl(0.16, 0.6 + 0.3 * look, "steel_light", at=(0, 0, z), sides=6, bevel=0)
        for i in range(look + 2):
            m.cyl(0.55 - 0.07 * i, 0.13, "copper", at=(0, 0, z + 0.08 + i * 0.27), sides=10, bevel=0)
        m.ball(0.36, "lamp_blue", at=(0, 0, z + 0.9 + 0.3 * look), rings=4, sides=8)
        for x in (-1.0, 1.0) if look == 2 else ():
            m.cyl(0.1, 0.8, "copper", at=(x, 0.85, wall + 0.2), sides=6, bevel=0)
            m.ball(0.2, "lamp_blue", at=(x, 0.85, wall + 1.1), rings=3, sides=6)


def bomb(m, radius, at):
    with m.moved(at=at, rot=(0, 20, 0), scale=radius):
        m.ball(1, "oil", rings=5, sides=10)
        m.cyl(0.3, 0.3, "gold", at=(0, 0, 0.9), sides=6, bevel=0)
        m.tube([(0, 0, 1.1), (0.1, 0, 1.5), (0.45, 0, 1.65)], 0.09, "canvas", sides=4)
        props.star(m, 0.36, "ember", depth=0.15, at=(0.55, 0, 1.7))


@building("guard_shed")
def boom_hut(m, look):
    """A powder keg on its side."""
    forecourt(m, look)
    r = 1.15 + 0.1 * look
    with m.moved(at=(0, 1.7, FLOOR + r * 0.72), rot=FRONT):
        m.lathe([(r * 0.86, 0), (r, 0.75), (r, 1.55), (r * 0.86, 2.3)], "yellow", sides=12)
        for z, size in ((0.2, 0.95), (1.9, 0.96)):
            m.cyl(r * size + 0.03, 0.2, "oil", at=(0, 0, z), sides=12, bevel=0)
        m.cyl(r * 0.76, 2.33, "plank", sides=12, bevel=0)
    props.door(m, (0, -0.6, FLOOR), frame="oil")
    props.hazard(m, 1.1, 0.24, at=(0, -0.68, 1.35), colors=("yellow", "oil"))
    bomb(m, 0.36 + 0.13 * look, (0, 0.6, FLOOR + r * 1.72 + 0.25 + 0.1 * look))
    for x, y, z in ((1.65, 0.5, 0), (1.55, 1.15, 0), (1.6, 0.8, 0.75))[: look + 1]:
        props.barrel(m, at=(x, y, FLOOR + z), color="red", radius=0.3)


@building("jetroost")
def jet_roost(m, look):
    """A dovecote on a pole, with a landing ring."""
    forecourt(m, 0, 4.2)
    deck = 1.3 + 0.3 * look
    with m.moved(at=(0, 0.5, FLOOR)):
        m.cyl(0.85, deck, "cream", top_radius=0.6, sides=8, turn=22.5, bevel=0.05)
        props.door(m, (0, -0.72, 0), 0.55, 0.85, "purple_dark")
        m.cyl(1.1, 0.3, "purple_dark", at=(0, 0, deck), top_radius=1.65, sides=10, bevel=0.04, top="plinth")
        m.ring(1.62, 0.22, 0.08, "purple", at=(0, 0, deck + 0.32), sides=10)
        m.cyl(0.75, 0.85, "cream", at=(0, 0.15, deck + 0.3), sides=8, turn=22.5, bevel=0)
        props.porthole(m, (0, -0.54, deck + 0.72), 0.28, rim="purple_dark")
        m.lathe([(1.05, 0), (0.75, 0.55), (0, 1.25)], "#b58cf0", at=(0, 0.15, deck + 1.12), sides=8, turn=22.5)
        for _ in m.mirrored():
            wing = [(0.6, 0), (1.3, 0.15), (1.55, 0.5), (1.9, 1.1), (0.6, 0.6)]
            m.prism(
                [(x * (0.8 + 0.1 * look), z) for x, z in wing],
                0.14,
                "white" if look < 2 else "gold",
                at=(0, 0.3, deck + 0.7),
                bevel=0.03,
            )
        if look:
            m.cyl(0.05, 0.6, "steel_light", at=(0, 0.15, deck + 2.25), sides=5, bevel=0)
            with m.part("Flag", pivot=(0, 0.15, deck + 2.75)):
                m.cyl(0.2, 0.85, "orange", at=(0, 0.15, deck + 2.75), rot=SIDE, top_radius=0.08, sides=6, bevel=0)
        m.marker("Perch", (0, -1.1, deck + 0.3))
