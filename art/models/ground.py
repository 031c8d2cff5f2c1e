"""Ground: one hexagon per cell, 3 from centre to corner, its top at z = 0, one band of rock per height step."""
import math

import nature
import props
from catalogue import model
from kit import PALETTE, colour
from nature import EACH_THEME

RADIUS, STEP, BANDS = 3.0, 2.0, 5


def outline(m, radius, z, rough=0.0):
    """12 points: the corners and the middles of the sides, so that neighbours always meet."""
    points = []
    for i in range(12):
        a, r = math.radians(30 * i), radius * (1 if i % 2 == 0 else math.cos(math.radians(30)))
        r *= 1 - m.rng.uniform(0, rough)
        points.append((r * math.cos(a), r * math.sin(a), z + m.rng.uniform(-rough, rough) * 1.2))
    return points


def toned(color, share):
    text = PALETTE.get(color, color)
    return "#" + "".join(f"{min(255, round(int(text[i:i + 2], 16) * share)):02x}" for i in (1, 3, 5))


def field(m, colors):
    m.materials.update({m.name: "Ground", "Near": "Ground", "Shore": "Ground"})
    top, seam, overhang = colors
    edge, rim = outline(m, RADIUS - 0.13, 0), outline(m, RADIUS, -0.09)
    m.faces([[edge[i], edge[(i + 2) % 12], (0, 0, 0)] for i in range(0, 12, 2)], top, jitter=0.03)
    m.loft([rim[::2], edge[::2]], seam, caps=False, flat=True, fade=0)
    fringe = [(x, y, -0.34 - 0.3 * (i % 2) - m.rng.uniform(0, 0.12)) for i, (x, y, _) in enumerate(rim)]
    with m.part("Cliff"):
        m.loft([fringe, rim], overhang, caps=False, flat=True, fade=0.2)


def sealed(ring, radius):
    """The ring with its corners pulled out, so that no slit is left between the cliffs of two neighbours."""
    shares = [1 if i % 2 else radius / math.hypot(x, y) for i, (x, y, _) in enumerate(ring)]
    return [(x * share, y * share, z) for (x, y, z), share in zip(ring, shares)]


def cliff(m, bands):
    with m.part("Cliff"):
        above = sealed(outline(m, RADIUS - 0.16, -0.3), RADIUS - 0.01)
        for band in range(BANDS):
            z, color = -STEP * (band + 1), bands[band % 2]
            rings = [outline(m, RADIUS - 0.2, z, 0.03), outline(m, RADIUS - 0.02, z + 0.42, 0.035)]
            rings = [*(sealed(ring, RADIUS + 0.03) for ring in rings), above]
            m.loft(rings if band < 3 else rings[::2], color, caps=False, flat=True, jitter=0.07, fade=0.25)
            above = rings[0]


def skirt(m, theme):
    """Sand from the rim of a cell of level 1 down into the sea, for islands that have no beach of their own."""
    rows = ((2.5, -0.7, 0), (4.3, -1.5, 0), (5.7, -2.7, 1), (6.3, -3.2, 2), (8.0, -4.4, 3))
    with m.part("Shore"):
        wobble = [1 + m.rng.uniform(-0.05, 0.05) for _ in range(14)]
        turn = [(k * math.cos(i * math.tau / 14), k * math.sin(i * math.tau / 14)) for i, k in enumerate(wobble)]
        m.sheet(
            [[(r * x, r * y, z) for x, y in turn] for r, z, _ in rows], [colour(theme.beach[row[2]]) for row in rows]
        )


def stain(m, x, y, size, z, color):
    turn, points = m.rng.uniform(0, 3), []
    for i in range(8):
        a, r = math.tau * i / 8, size * m.rng.uniform(0.75, 1.15)
        u, v = math.cos(a) * r, math.sin(a) * r * 0.6
        points.append((x + u * math.cos(turn) - v * math.sin(turn), y + u * math.sin(turn) + v * math.cos(turn), z))
    m.faces([points], color)


def litter(m, theme, top, plant=None, petals=None, shells=False):
    """What a man sees on a cell: worn patches, pebbles, tufts, finds."""
    with m.near():
        for i in range(18):
            a, far = 2.4 * i, 6.4 * math.sqrt((i + 0.5) / 18)
            x, y = math.cos(a) * far, math.sin(a) * far
            stain(m, x, y, m.rng.uniform(0.6, 1.3), 0.02 + i * 0.0015, toned(top, (1.035, 0.96, 0.975)[i % 3]))
            if i % 4 == 0:
                for _ in range(2):
                    s, place = m.rng.uniform(0.2, 0.45), (x + m.rng.uniform(-0.6, 0.6), y + m.rng.uniform(-0.6, 0.6), 0)
                    m.rock((s, s * 0.8, s * 0.55), theme.stone[0], at=place, top=theme.stone[1])
            if i % 3 == 1 and plant:
                nature.tuft(m, plant, 0.9, at=(x, y, 0), blades=4)
            if i % 3 == 2 and petals:
                nature.blossom(m, petals[i % len(petals)], (x, y, 0.04))
            if i % 8 == 5 and shells:
                nature.starfish(m, (x, y, 0.06), 0.24)


def ground(code, seed):
    return model("Ground/{}/" + code, EACH_THEME, budget=260, seed=seed, occlusion=0, ground=False)


@ground("G01", 1)
def turf(m, theme):
    field(m, theme.turf)
    cliff(m, theme.cliff)
    litter(m, theme, theme.turf[0], theme.leaves[1])


@ground("G02", 2)
def meadow(m, theme):
    field(m, theme.meadow)
    cliff(m, theme.cliff)
    litter(m, theme, theme.meadow[0], theme.leaves[0], theme.petals)
    with m.part("Dress"):
        nature.bush(m, theme, 0.8, at=(1.3, 1.2, 0), petals=theme.petals[0])
        nature.tuft(m, theme.leaves[0], 1.1, at=(-1.3, -0.7, 0))
        for i, place in enumerate(((-0.8, -1.3, 0.02), (-1.7, -0.1, 0.02), (0.6, -1.6, 0.02))):
            nature.blossom(m, theme.petals[1 + i % 2], place, 0.17)


@ground("S01", 5)
def shore(m, theme):
    field(m, theme.shore)
    cliff(m, (theme.shore[2], theme.cliff[0]))
    skirt(m, theme)
    litter(m, theme, theme.shore[0], shells=True)


@ground("P01", 3)
def path(m, theme):
    field(m, theme.path)
    cliff(m, theme.cliff)
    litter(m, theme, theme.path[0], theme.leaves[0])


@ground("P02", 8)
def worn_path(m, theme):
    field(m, (toned(theme.path[0], 0.975), *theme.path[1:]))
    cliff(m, theme.cliff)
    litter(m, theme, toned(theme.path[0], 0.975))


@ground("Paved", 4)
def paved(m, theme):
    field(m, ("concrete", "#e6e1d6", "concrete_dark"))
    cliff(m, theme.cliff)


@ground("W01", 6)
def deck(m, theme):
    field(m, ("wood_dark", "wood", "wood_dark"))
    cliff(m, (theme.shore[2], theme.cliff[0]))
    skirt(m, theme)
    for i in range(9):
        near, far = -2.44 + i * 0.545, -1.94 + i * 0.545
        a, b = (2.84 - abs(y) * 0.577 for y in (near, far))
        m.faces([[(-a, near, 0.015), (a, near, 0.015), (b, far, 0.015), (-b, far, 0.015)]], "plank", jitter=0.08)


@ground("B01", 7)
def lava(m, theme):
    field(m, ("ember", "#5a4458", "#453648"))
    cliff(m, ("#5a4458", "#453648"))
    with m.part("Dress"):
        for i in m.around(7, 1.85):
            m.rock((1.5, 1.0, 0.3 + 0.12 * (i % 3)), "#453648", top="#6a5468")
        stain(m, 0, 0, 0.9, 0.02, "lamp")


@model("Ground/marker", occlusion=0, ground=False)
def marker(m):
    """The frame that shows a chosen, free or blocked cell; the game tints it."""
    m.loft([outline(m, 2.85, 0)[::2], outline(m, 2.45, 0)[::2]], "team", caps=False, flat=True, fade=0)
    with m.part("Fill"):
        m.faces([outline(m, 2.45, 0)[::2]], "team")


@model("Ground/arrow", occlusion=0, ground=False)
def arrow(m):
    """Points up; its thin side is its front."""
    points = [(-0.35, 0), (0.35, 0), (0.35, 0.6), (0.85, 0.6), (0, 1.5), (-0.85, 0.6), (-0.35, 0.6)]
    m.prism(points, 0.3, "team", bevel=0.07)


def placement(name, seed, budget=900):
    return model("Placements/{}/" + name, EACH_THEME, budget=budget, seed=seed, occlusion=0.7)


@placement("palm", 3)
def grove(m, theme):
    nature.tree(m, theme, 3.9, at=(-0.5, 0.6, 0))
    nature.tree(m, theme, 2.5, at=(0.9, -0.4, 0))
    nature.bush(m, theme, 0.9, at=(-0.8, -0.9, 0), petals=theme.petals[0])


@placement("rocks", 5)
def boulders(m, theme):
    dark, light = theme.stone
    m.rock((2.7, 2.3, 1.9), dark, at=(-0.2, 0.4, 0), top=light, detail=2, rough=0.22)
    nature.rocks(m, theme, 0.85, at=(0.9, -0.9, 0))
    nature.bush(m, theme, 0.7, at=(-1.3, -0.8, 0))


@placement("wreck", 6)
def wreck(m, theme):
    m.rock((3.6, 3.2, 0.35), theme.shore[0], rough=0.1, detail=2)
    with m.moved(at=(0, 0, -0.1), rot=(-12, 20, 50)):
        props.hull(m, 4.2, 1.9, 1.2, "teal_dark", deck="wood_dark")
        props.gunwale(m, 4.2, 1.9, 1.2, "cream_dark")
        for y in (-0.6, 0.3, 1.1):
            m.box((1.7, 0.3, 0.1), "wood", at=(0, y, 1.2), bevel=0)
        m.cyl(0.13, 2.0, "wood", at=(0, -0.1, 1.1), sides=6, bevel=0)
        m.prism([(0.1, 0), (1.2, 0.15), (0.7, 0.5), (0.9, 0.8), (0.1, 1.3)], 0.06, "cream", at=(0, -0.1, 1.7), bevel=0)
    props.barrel(m, at=(1.3, 1.0, 0.1), color="wood")
    nature.bush(m, theme, 0.7, at=(-1.2, -1.2, 0))


@placement("statue", 7)
def statue(m, theme):
    """A long-forgotten tollmaster, sunk to his chin."""
    look = {"flat": True, "jitter": 0.04}
    nature.rocks(m, theme, 0.7, at=(1.4, -0.9, 0))
    with m.moved(at=(0, 0.2, -0.1), rot=(-6, 7, 12)):
        m.box((1.9, 1.7, 2.5), "stone", taper=0.9, bevel=0.25, **look)
        m.box((0.55, 0.6, 1.0), "stone", at=(0, -0.9, 0.9), taper=(0.6, 0.3), bevel=0.06, **look)
        for _ in m.mirrored():
            m.box((0.5, 0.2, 0.25), "navy", at=(0.5, -0.72, 1.6), bevel=0)
            m.box((0.85, 0.35, 0.3), "stone_dark", at=(0.42, -0.9, 0.62), rot=(0, 16, 0), bevel=0.08, **look)
        m.lathe(
            [(1.0, 0), (1.05, 0.35), (1.45, 0.7), (0, 0.95)], "stone_dark", at=(0, 0, 2.2), sides=8, top="stone", **look
        )
        m.box((1.5, 0.8, 0.14), "stone_dark", at=(0, -1.0, 2.1), rot=(10, 0, 0), bevel=0, **look)
    nature.bush(m, theme, 0.8, at=(-1.3, -0.8, 0), petals=theme.petals[1])


DRESSING = {
    "tuft_a": lambda m, theme: nature.tuft(m, theme.leaves[1], 1.2),
    "tuft_b": lambda m, theme: nature.bush(m, theme, 0.8, petals=theme.petals[1]),
    "tuft_c": lambda m, theme: nature.rocks(m, theme, 0.5),
    "tree_tall": lambda m, theme: nature.tree(m, theme, 3.9),
    "tree_small": lambda m, theme: nature.tree(m, theme, 2.5),
    "bush": lambda m, theme: nature.bush(m, theme, petals=theme.petals[0]),
    "rocks": nature.rocks,
}
for name, dress in DRESSING.items():
    material = None if name in ("rocks", "tuft_c") else "Plant"
    model("Dressing/{}/" + name, EACH_THEME, budget=250, seed=len(name), occlusion=0.6, material=material)(dress)
