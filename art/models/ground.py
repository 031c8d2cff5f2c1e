"""Ground: one hexagon per cell, 3 from centre to corner, its top at z = 0, one band of rock per height step."""
import math

import nature
import paving
import props
from catalogue import model
from kit import PALETTE, colour
from nature import EACH_THEME
from paving import mixed

RADIUS, STEP, BANDS = 3.0, 2.0, 5

# How far ground that hinders reaches: half the lane in which a fight is fought stays free.
HAZARD = 1.25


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


def stain(m, x, y, size, z, color, corners=8):
    turn, points = m.rng.uniform(0, 3), []
    for i in range(corners):
        a, r = math.tau * i / corners, size * m.rng.uniform(0.75, 1.15)
        u, v = math.cos(a) * r, math.sin(a) * r * 0.6
        points.append((x + u * math.cos(turn) - v * math.sin(turn), y + u * math.sin(turn) + v * math.cos(turn), z))
    m.faces([points], color)


def spread(count, reach, start=0.0):
    """Places that cover a disc evenly."""
    for i in range(count):
        a, far = start + 2.4 * i, reach * math.sqrt((i + 0.5) / count)
        yield i, math.cos(a) * far, math.sin(a) * far


def pebble(m, size, tones, at):
    """Half the triangles of a rock."""
    with m.moved(at=at, rot=(0, 0, m.rng.uniform(0, 360)), scale=(size, size * m.rng.uniform(0.65, 0.9), size)):
        foot, crown = paving.polygon(0.5, 4, (0, 0, 0)), paving.polygon(0.3, 4, (0.05, 0, 0.36), 20)
        m.loft([foot, crown], tones[0], caps=False, flat=True, jitter=0.06)
        m.faces([crown], tones[1])


def sprig(m, tones, at, size=1.0):
    """Blades that lean outwards, for a camera that looks down. They stay lower than a building's plinth."""
    with m.moved(at=at, scale=size):
        for i in m.around(5, 0.0, start=m.rng.uniform(0, 70)):
            tip = (m.rng.uniform(-0.1, 0.1), -m.rng.uniform(0.3, 0.5), m.rng.uniform(0.25, 0.4))
            m.faces([[(0.11, 0, 0.03), (-0.11, 0, 0.03), tip]], tones[i % len(tones)], fade=0.3)


def flower(m, color, at):
    m.faces([paving.polygon(0.21, 5, at, m.rng.uniform(0, 70))], color)
    m.faces([paving.polygon(0.1, 3, (at[0], at[1], at[2] + 0.01))], "yellow")


def ripple(m, steps, color, at):
    """A wavy band that runs out at both ends."""
    spine = [(i * 0.42, math.sin(i * 1.5) / 11, 0.01 + math.sin(math.pi * i / steps) / 11) for i in range(steps + 1)]
    pieces = zip(spine, spine[1:])
    m.faces(
        [[(x, y - a, 0), (u, v - b, 0), (u, v + b, 0), (x, y + a, 0)] for (x, y, a), (u, v, b) in pieces], color, at=at
    )


def clump(m, theme, shade, at, size=1.0):
    """Grass in a bunch. The ground casts no shadows, so all that lies on it brings a dark patch along."""
    x, y = at
    m.faces([paving.polygon(0.5 * size, 6, (x, y, 0.045), x * 40)], shade)
    with m.moved(at=(x, y, 0), scale=size):
        for i in m.around(7, 0.03, start=m.rng.uniform(0, 70)):
            tip = (m.rng.uniform(-0.1, 0.1), -(0.62, 0.36)[i % 2], (0.3, 0.5)[i % 2] / max(size, 1))
            m.faces([[(0.15, 0, 0.05), (-0.15, 0, 0.05), tip]], theme.leaves[(0, 1, 0, 2)[i % 4]], fade=0.4)


def tracks(m, color, bend, turn):
    """A buggy came through in a curve. Its treads fade in and out."""
    with m.moved(rot=(0, 0, turn)):
        for lane in (-0.75, 0.75):
            for i in range(-9, 10):
                half, y = 0.26 * min(1, (10.5 - abs(i)) / 4), i * 0.56
                with m.moved(at=(lane + bend * y * y, y, 0.042), rot=(0, 0, -math.degrees(math.atan(2 * bend * y)))):
                    m.faces([[(-half, -0.1, 0), (half, -0.22, 0), (half, 0.1, 0), (-half, 0.22, 0)]], color)


def sacks(m, shade, at):
    with m.moved(at=(*at, 0), rot=(0, 0, m.rng.uniform(0, 180))):
        stain(m, 0, 0, 1.05, 0.044, shade)
        for x, y, z, turn in ((-0.42, 0, 0, 8), (0.42, 0.08, 0, -14), (0, 0.05, 0.22, 25)):
            m.box((0.8, 0.5, 0.25), "khaki_dark", at=(x, y, z), rot=(0, 0, turn), taper=0.78, top="canvas", bevel=0)


def wear(m, theme, colors, shade):
    """What a man sees on any cell: patches in two sizes, and stones. All of it is quieter than a guard."""
    top, light, dark = colors
    stones = [mixed(tone, top, 0.4) for tone in theme.boulder]
    for i, x, y in spread(5, 5.4, 1):
        stain(m, x, y, m.rng.uniform(2.0, 2.5), 0.012 + i * 0.001, mixed(top, dark, 0.45), corners=11)
    for i, x, y in spread(8, 6.5):
        stain(m, x, y, m.rng.uniform(0.7, 1.2), 0.02 + i * 0.001, mixed(top, (light, dark)[i % 2], 0.75))
    for i, x, y in spread(4, 6.4, 4):
        size = 1.25 - 0.3 * (i % 2)
        stain(m, x + 0.1, y, 0.85 * size, 0.046, shade)
        m.rock((size, 0.8 * size, 0.46), stones[0], at=(x, y, 0), rot=(0, 0, x * 50), top=stones[1])
        pebble(m, 0.5, stones, (x + 0.75 * size, y - 0.3, 0.03))


def verge(m, theme, shade, corners):
    """Shrubs stand in the corners of a cell, where nobody walks and no plinth reaches."""
    for i in m.around(6, 7.9, start=30):
        if i in corners:
            stain(m, 0, 0.2, 0.95, 0.044, shade)
            m.rock((1.4, 1.2, 0.85), theme.leaves[0], at=(0.25, 0, 0), rough=0.2, top=theme.leaves[1])
            m.rock((0.9, 0.85, 0.55), theme.leaves[2], at=(-0.5, 0.3, 0), rough=0.2, top=theme.leaves[0])
        else:
            sprig(m, theme.leaves, (0, 0, 0), 1.4)


def lawn(m, theme, colors, flowers):
    """Worn through to the earth in places."""
    top, _, dark = colors
    shade, earth = mixed(dark, theme.leaves[2] if theme.tree == "palm" else theme.cliff[1], 0.3), theme.path[2]
    with m.near():
        wear(m, theme, colors, shade)
        verge(m, theme, shade, (0, 2, 3))
        for i, x, y in spread(3, 5.2, 2.6):
            stain(m, x, y, 1.75, 0.03 + i * 0.001, mixed(top, earth, 0.5), corners=11)
            stain(m, x, y, 1.15, 0.035 + i * 0.001, mixed(earth, theme.cliff[0], 0.25), corners=9)
        for _, x, y in spread(7, 6.9, 2):
            clump(m, theme, shade, (x, y), m.rng.uniform(0.85, 1.3))
        petals = [color for color in theme.petals if color != "petal_yellow"]  # on the ground they would be coins
        for i, x, y in spread(flowers, 6.4, 5):
            for dx, dy in ((0, 0), (0.5, 0.22), (0.12, -0.48)):
                flower(m, petals[i % len(petals)], (x + dx, y + dy, 0.1))
        sacks(m, shade, (-3.0, 2.4))


def strand(m, theme):
    """Ripples that the wind has left, and what the sea has."""
    top, light, dark = theme.shore
    damp = mixed(dark, theme.beach[2], 0.6)
    shade = mixed(damp, theme.cliff[1], 0.22)
    with m.near():
        wear(m, theme, (top, light, damp), shade)
        verge(m, theme, shade, (1, 4))
        for _, x, y in spread(3, 6.0, 2):
            with m.moved(at=(x, y, 0.038), rot=(0, 0, m.rng.uniform(10, 40))):
                for row, steps in enumerate((5, 7)):
                    ripple(m, steps, damp, (row * -0.45 - 0.9, row * 0.5, 0))
        tracks(m, damp, bend=0.05, turn=25)
        for i, x, y in spread(7, 6.6, 5.2):
            if i % 3 == 1:
                # As dull as the sand: a bright star would be one to collect.
                nature.starfish(m, (x, y, 0.06), 0.36, mixed(damp, ("petal_pink", "orange")[i % 2], 0.3))
            else:
                clump(m, theme, shade, (x, y), m.rng.uniform(0.8, 1.1))
        log = [(-5.2, -3.2, 0.12), (-4.5, -4.1, 0.2), (-3.5, -4.6, 0.1)]
        m.tube(log, [0.26, 0.24, 0.14], "trunk_dark", sides=5, flat=True, top="trunk")


def trail(m, theme, colors, cobbles):
    """What is left of an old road."""
    top, light, dark = colors
    rut = mixed(dark, theme.cliff[0], 0.6)
    shade = mixed(rut, theme.cliff[1], 0.3)
    with m.near():
        wear(m, theme, (top, light, rut), shade)
        verge(m, theme, shade, (2, 5))
        tracks(m, rut, bend=-0.04, turn=cobbles * 25)
        for _, x, y in spread(cobbles, 6.0, 2):
            stain(m, x, y, 1.35, 0.048, rut)
            for i, u, v in spread(5, 0.95, x):
                stone = paving.polygon(m.rng.uniform(0.3, 0.42), 5, (x + u, y + v, 0.055 + i * 0.002), i * 31)
                m.faces([stone], mixed(light, "concrete", m.rng.uniform(0.2, 0.9)))
        for _, x, y in spread(6, 7.0, 5):
            clump(m, theme, shade, (x, y))
        sacks(m, shade, (3.1, 1.9))


def slabs(m, theme):
    """The paving around a large building."""
    with m.part("NearSlabs"), m.moved(scale=1 / 3):
        m.faces([paving.polygon(8.6, 6, (0, 0, 0.01))], mixed("#857c80", theme.cliff[0], 0.5))
        stones = ("#efe6d2", "#e0cda8", "#cfae85", "#f4ead6", "#e6d3ae")  # hewn from the island's own ground
        tones = [mixed(stone, theme.path[0], 0.35) for stone in stones]
        crossings = paving.bond(m, 8.5, (2.1, 1.47), 0.12, 0.02, tones)
        for i, (x, y) in enumerate(m.rng.sample(crossings, 18)):
            if i % 2:
                paving.crack(m, (x, y, 0.025), m.rng.uniform(0.8, 1.3), "#a39c9a")
            else:
                stain(m, x, y, 0.5, 0.03, mixed(theme.turf[2], "concrete", 0.35))
                sprig(m, theme.leaves, (x, y, 0))
        for _ in m.around(3, 6.4):
            paving.drain(m, (1.6, 0, 0.035))


def crags(m, theme):
    """Stones that jut from the highest band of a cliff, fallen ones at its foot, and what hangs over its edge."""
    dark, light = theme.stone
    with m.part("NearCrags"):
        for side in m.around(6, RADIUS * math.cos(math.radians(30))):
            flip = 1 if side % 2 else -1
            m.rock((0.75, 0.5, m.rng.uniform(0.4, 0.6)), dark, at=(flip * 0.95, 0.02, -STEP), top=light)
            for x, z, size in ((-0.8, -1.35, 0.62), (0.3, -1.15, 0.42), (-0.15, -1.7, 0.34)):
                with m.moved(at=(flip * x + m.rng.uniform(-0.15, 0.15), 0.1, z), scale=size):
                    left, right, nose = (-0.7, 0, 0.1), (0.7, 0, 0.15), (m.rng.uniform(-0.3, 0.3), -0.62, 0)
                    m.faces([[left, nose, (0, 0, 0.4)], [nose, right, (0, 0, 0.4)]], light, jitter=0.08)
                    m.faces([[left, (0, 0, -0.6), nose], [nose, (0, 0, -0.6), right]], dark, jitter=0.08)
            for x in (-1.1, -0.35, 0.75):
                x, drop = flip * x + m.rng.uniform(-0.15, 0.15), m.rng.uniform(0.7, 1.15)
                for i, (dx, share) in enumerate(((0, 1), (0.14, 0.7), (-0.13, 0.6))):
                    root, y = x + dx, -0.02 - 0.005 * i
                    leaf = [(root - 0.1, y, -0.12), (root + dx * 0.4, y - 0.05, -drop * share), (root + 0.1, y, -0.12)]
                    m.faces([leaf], theme.leaves[1] if theme.tree == "pine" else theme.leaves[(2, 0, 0)[i]])


def boards(m):
    """The landing stage, with its cargo pushed into the corners."""
    with m.near():
        m.faces([paving.polygon(8.6, 6, (0, 0, 0.05))], "wood_dark")
        tones = ("plank", "plank", "wood", mixed("plank", "wood", 0.5), mixed("plank", "wood", 0.25))
        joints = paving.bond(m, 8.5, (5.2, 0.817), 0.08, 0.06, tones, shift=0.37)
        paving.nails(m, [(x + dx, y + 0.41) for x, y in joints for dx in (-0.2, 0.2)], 0.065)
        for x, y in m.rng.sample(joints, 14):
            m.faces([[(x + 0.04, y + 0.16, 0.065), (x + 1.3, y + 0.22, 0.065), (x + 0.04, y + 0.26, 0.065)]], "trunk")
        for i in m.around(6, 7.0, start=30):
            if i % 3 == 0:
                props.crate(m, 0.95, at=(0, 0, 0.06), turn=20, color=("olive", "teal")[i % 2])
            elif i % 3 == 1:
                props.barrel(m, at=(0, 0, 0.06), color=("teal", "orange")[i % 2], radius=0.36)
            else:
                m.ring(0.55, 0.24, 0.18, ("orange", "cream")[i % 2], at=(0, 0, 0.15), sides=8)


def ground(code, seed):
    return model("Ground/{}/" + code, EACH_THEME, budget=260, seed=seed, occlusion=0, ground=False)


@ground("G01", 1)
def turf(m, theme):
    field(m, theme.turf)
    cliff(m, theme.cliff)
    lawn(m, theme, theme.turf, flowers=3)


@ground("G02", 2)
def meadow(m, theme):
    field(m, theme.meadow)
    cliff(m, theme.cliff)
    lawn(m, theme, theme.meadow, flowers=5)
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
    strand(m, theme)


@ground("P01", 3)
def path(m, theme):
    field(m, theme.path)
    cliff(m, theme.cliff)
    trail(m, theme, theme.path, cobbles=6)


@ground("P02", 8)
def worn_path(m, theme):
    colors = (toned(theme.path[0], 0.975), *theme.path[1:])
    field(m, colors)
    cliff(m, theme.cliff)
    trail(m, theme, colors, cobbles=4)


@ground("Paved", 4)
def paved(m, theme):
    field(m, ("concrete", "#e6e1d6", "concrete_dark"))
    cliff(m, theme.cliff)
    slabs(m, theme)
    crags(m, theme)


@ground("W01", 6)
def deck(m, theme):
    field(m, ("wood_dark", "wood", "wood_dark"))
    cliff(m, (theme.shore[2], theme.cliff[0]))
    skirt(m, theme)
    for i in range(9):
        near, far = -2.44 + i * 0.545, -1.94 + i * 0.545
        a, b = (2.84 - abs(y) * 0.577 for y in (near, far))
        m.faces([[(-a, near, 0.015), (a, near, 0.015), (b, far, 0.015), (-b, far, 0.015)]], "plank", jitter=0.08)
    boards(m)
    del m.materials["Near"]  # the cargo casts shadows


@ground("B01", 7)
def lava(m, theme):
    field(m, ("ember", "#5a4458", "#453648"))
    cliff(m, ("#5a4458", "#453648"))
    with m.part("Dress"):
        for i in m.around(7, 1.85):
            m.rock((1.5, 1.0, 0.3 + 0.12 * (i % 3)), "#453648", top="#6a5468")
        stain(m, 0, 0, 0.9, 0.02, "lamp")


def puddle(m, radius, z, color, wobble=0.09):
    """A blob with a soft outline, the same at any size."""
    points = []
    for i in range(24):
        turn = math.tau * i / 24
        reach = radius * (1 + wobble * (math.sin(3 * turn + 0.6) + 0.6 * math.sin(5 * turn)))
        points.append((reach * math.cos(turn), reach * math.sin(turn), z))
    m.faces([[points[i - 1], points[i], (0, 0, z)] for i in range(24)], color)


@model("Ground/glue", budget=300, seed=9, occlusion=0, ground=False, material="Ground")
def glue(m):
    """Spilt from the pots of the Toll Office."""
    puddle(m, HAZARD, 0.03, "#a8642a")
    puddle(m, HAZARD * 0.93, 0.045, "#e39a3c")
    puddle(m, HAZARD * 0.6, 0.055, "#eeb055", wobble=0.14)
    for x, y, size in ((-0.75, 0.5, 0.13), (0.55, -0.7, 0.1), (0.2, 0.85, 0.08), (-0.5, -0.55, 0.08)):
        m.ball(size, "#f9d08a", at=(x, y, 0.04), rings=3, sides=7)
    for x, y, turn in ((1.45, 0.75, 200), (-1.5, -0.55, 20)):
        with m.moved(at=(x, y, 0.17), rot=(0, 0, turn)):
            m.cyl(0.17, 0.36, "navy", rot=(0, 90, 0), sides=8, bevel=0)
            m.cyl(0.12, 0.08, "#e39a3c", at=(0.36, 0, 0), rot=(0, 90, 0), sides=8, bevel=0)


@model("Ground/embers", budget=300, seed=10, occlusion=0, ground=False, material="Ground")
def embers(m):
    """What the Toll Office burns at night."""
    puddle(m, HAZARD, 0.03, "#5a4a52")
    puddle(m, HAZARD * 0.82, 0.045, "#3c3440", wobble=0.14)
    for i, x, y in spread(7, HAZARD * 0.8, 4):
        m.faces([paving.polygon(0.09 + 0.03 * (i % 3), 5, (x, y, 0.055), i * 40)], "ember")
    for i, x, y in spread(5, HAZARD, 2):
        sheet = paving.rectangle(-0.16, -0.11, 0.16, 0.11, 0)
        with m.moved(at=(x, y, 0.07), rot=(8, 6, i * 67)):
            m.faces([sheet], ("cream", "#8a7a70")[i % 2])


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
