"""What the shop shows: gems in ever larger vessels, a pack of cards, and the press of the bonus game."""
import props
from catalogue import model
from goods import good
from props import FRONT

GEMS = (("#2fe0b0", "#9dffe0"), ("#1fc9a4", "#7ff5d6"), ("#4df0c8", "#c4fff0"))


def stone(m, at, size, rot=(0, 0, 0)):
    body, table = m.rng.choice(GEMS)
    with m.moved(at=at, rot=rot, scale=size):
        m.lathe([(0, -0.55), (0.55, 0.1), (0.33, 0.4)], body, sides=6, flat=True, jitter=0.16, fade=0.3, top=table)


def heap(m, width, depth, at, size, layers=2):
    """Each layer lies in the hollows of the one below."""
    for layer in range(layers):
        columns, rows = (max(1, round(side / size) - layer) for side in (width, depth))
        for column in range(columns):
            for row in range(rows):
                x, y = ((i - (count - 1) / 2) * size * 0.92 for i, count in ((column, columns), (row, rows)))
                tilt = (m.rng.uniform(-45, 25), m.rng.uniform(-40, 40), m.rng.uniform(0, 60))
                stone(m, (at[0] + x, at[1] + y, at[2] + layer * size * 0.5), size * m.rng.uniform(1.0, 1.25), tilt)


def spill(m, *places):
    for x, y in places:
        stone(m, (x, y, 0.22), 0.55, (m.rng.uniform(25, 50), m.rng.uniform(-35, 35), 0))


def bag(m, radius, cloth, cord):
    with m.moved(scale=radius):
        profile = [(0.6, 0), (0.98, 0.25), (1.0, 0.65), (0.62, 1.15), (0.6, 1.25), (0.85, 1.5), (0.68, 1.45), (0, 1.3)]
        m.lathe(profile, cloth, sides=10, fade=0.3)
        m.ring(0.7, 0.14, 0.14, cord, at=(0, 0, 1.14), sides=10)
        props.star(m, 0.3, "gold", depth=0.12, at=(0, -0.99, 0.55))


@good("gems_pouch")
def pouch(m):
    bag(m, 0.8, "orange", "cream")
    heap(m, 1.0, 0.9, (0, 0, 1.25), 0.48)
    spill(m, (0.9, -0.55))


@good("gems_sack")
def sack(m):
    bag(m, 1.0, "canvas", "red")
    heap(m, 1.4, 1.0, (0, 0, 1.55), 0.5, layers=3)
    spill(m, (1.0, -0.7), (-0.95, -0.75))


@good("gems_box")
def box(m):
    m.box((1.8, 1.25, 0.85), "purple", bevel=0.07)
    for _ in m.mirrored():
        m.box((0.22, 1.33, 0.88), "gold", at=(0.58, 0, -0.01), bevel=0.03)
    m.box((0.4, 0.14, 0.4), "gold", at=(0, -0.65, 0.4), bevel=0.04)
    with m.moved(at=(0, 0.62, 0.85), rot=(-105, 0, 0)):
        m.box((1.86, 0.85, 0.28), "purple", at=(0, -0.4, 0), bevel=0.08)
        m.box((1.5, 0.55, 0.04), "purple_dark", at=(0, -0.4, -0.03), bevel=0)
    heap(m, 1.6, 1.0, (0, 0, 0.95), 0.5)
    spill(m, (0.95, -0.9))


@good("gems_crate")
def crate(m):
    for level in range(3):
        m.box((2.0, 1.6, 0.38), "plank", at=(0, 0, level * 0.41), bevel=0.04)
    for _ in m.mirrored():
        for y in (-0.72, 0.72):
            m.box((0.26, 0.26, 1.28), "wood_dark", at=(0.92, y, 0), bevel=0.03)
    props.anchor(m, 0.8, "navy", at=(0, -0.83, 0.22))
    heap(m, 1.9, 1.5, (0, 0, 1.3), 0.5, layers=3)
    spill(m, (1.3, -0.8), (-1.2, -1.0))


def container(m, paint, rib):
    m.box((2.8, 1.5, 1.3), paint, bevel=0.05)
    for i in range(7):
        m.box((0.15, 1.6, 1.0), rib, at=((i - 3) * 0.36, 0, 0.15), bevel=0.02)
    for _ in m.mirrored():
        m.box((0.16, 1.62, 1.36), "cream", at=(1.38, 0, 0), bevel=0.03)


@good("gems_container")
def gem_container(m):
    container(m, "red", "brick_dark")
    heap(m, 2.6, 1.4, (0, 0, 1.4), 0.5, layers=3)
    spill(m, (-1.0, -1.2), (-0.4, -1.3), (1.1, -1.15))


@good("gems_ship")
def ship(m):
    with m.moved(rot=(0, 0, -70)):
        props.hull(m, 4.4, 1.9, 0.95, "navy")
        props.gunwale(m, 4.4, 1.9, 0.95, "orange")
        m.box((1.3, 0.95, 0.95), "white", at=(0, 1.5, 0.95), bevel=0.06)
        m.box((1.36, 1.0, 0.24), "window", at=(0, 1.5, 1.48), bevel=0.02)
        m.box((1.5, 1.15, 0.12), "teal", at=(0, 1.5, 1.9), bevel=0.03)
        m.cyl(0.26, 0.65, "red", at=(0, 1.6, 2.0), sides=10)
        m.cyl(0.28, 0.16, "white", at=(0, 1.6, 2.35), sides=10, bevel=0)
        heap(m, 1.6, 2.4, (0, -0.25, 1.15), 0.54, layers=4)


@good("card_pack")
def card_pack(m):
    for turn, y, paint in (22, 0.14, "blue"), (0, 0, "purple"), (-22, -0.14, "orange"):
        with m.moved(at=(turn * 0.012, y, 0), rot=(0, turn, 0)):
            m.box((1.2, 0.08, 1.75), "white", bevel=0.03)
            m.box((0.98, 0.11, 1.53), paint, at=(0, 0, 0.11), bevel=0)
            props.star(m, 0.36, "yellow", depth=0.14, at=(0, 0, 0.9))


@model("Goods/press", occlusion=0, ground=False)
def press(m):
    """The notes leave it at the top, behind the roller. It has no baked shade, which would turn with the roller."""
    m.box((3.7, 2.0, 0.3), "navy", bevel=0.08)
    m.box((3.1, 1.6, 1.15), "teal", at=(0, 0, 0.3), bevel=0.1)
    m.box((2.9, 0.5, 1.3), "teal_dark", at=(0, 0.65, 1.4), bevel=0.08)
    props.hazard(m, 2.5, 0.2, at=(0, -0.82, 0.42), count=8)
    m.cyl(0.36, 0.1, "gold", at=(0, -0.78, 1.02), rot=FRONT, sides=14, bevel=0.03)
    props.star(m, 0.24, "white", depth=0.08, at=(0, -0.9, 1.02))
    for _ in m.mirrored():
        props.porthole(m, (0.95, -0.8, 1.02))
        m.box((0.3, 1.3, 1.35), "orange", at=(1.45, -0.05, 1.4), taper=(1, 0.6), bevel=0.08)
        m.cyl(0.1, 0.25, "steel", at=(1.45, -0.05, 2.75), sides=8, bevel=0)
        props.lamp(m, (1.45, -0.05, 3.08), size=0.18)
    with m.part("Roller", pivot=(0, -0.2, 2.1)), m.moved(at=(0, -0.2, 2.1), rot=(0, 90, 0)):
        m.cyl(0.58, 2.5, "#8fc96a", at=(0, 0, -1.25), sides=16, bevel=0.04)
        for _ in m.around(4, 0.56):
            m.box((0.16, 0.1, 2.2), "cream", at=(0, 0, -1.1), bevel=0)
        for _ in m.around(4, 0.55, start=45):
            for along in (-0.7, 0, 0.7):
                m.ball((0.19, 0.08, 0.19), "gold", at=(0, 0, along), rings=3, sides=8)
        for end in (-1.82, 1.66):
            m.cyl(0.42, 0.16, "gold", at=(0, 0, end), sides=12, bevel=0.03)
            for _ in m.around(6, 0.46):
                m.box((0.18, 0.2, 0.16), "gold", at=(0, 0, end), bevel=0)
