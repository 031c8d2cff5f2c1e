"""Small things that many models share. Each takes the model first and stands on the current frame."""
import math

FRONT = (90, 0, 0)  # turns a solid that stands upright so that it points to the front
SIDE = (0, 90, 0)  # the same, towards +x
FLOOR = 0.18  # the top of a plinth
LOBES = ((3, 0), (-1.5, 2.598), (-1.5, -2.598))  # the cells of a building of three, from its middle


def star(m, radius, color="gold", depth=0.12, at=(0, 0, 0), rot=(0, 0, 0), bevel=0.0):
    corners = [((radius, radius * 0.48)[i % 2], math.radians(90 + 36 * i)) for i in range(10)]
    m.prism([(r * math.cos(a), r * math.sin(a)) for r, a in corners], depth, color, at=at, rot=rot, bevel=bevel)


def bolt(m, size, color, at=(0, 0, 0), rot=(0, 0, 0), depth=0.1):
    """A lightning sign, `size` high, centred on `at`."""
    outline = [(-0.12, -0.5), (0.3, 0.1), (0.04, 0.1), (0.16, 0.5), (-0.3, -0.1), (-0.02, -0.1)]
    m.prism([(x * size, z * size) for x, z in outline], depth, color, at=at, rot=rot, bevel=0)


def flame(m, size, at=(0, 0, 0)):
    with m.moved(at=at, scale=size):
        m.lathe([(0.2, 0), (0.4, 0.28), (0.22, 0.62), (0, 1.1)], "ember", sides=6)
        m.lathe([(0.12, 0), (0.26, 0.22), (0, 0.66)], "lamp", at=(0, -0.2, 0), sides=5)


def crate(m, size=0.6, at=(0, 0, 0), turn=0, color="wood"):
    with m.moved(at=at, rot=(0, 0, turn)):
        m.box((size, size, size), color, bevel=0)
        for _ in m.mirrored():
            m.box((size * 0.16, size * 1.06, size * 1.04), "wood_dark", at=(size * 0.3, 0, 0), bevel=0)


def barrel(m, at=(0, 0, 0), color="orange", radius=0.26, band="steel_dark"):
    with m.moved(at=at, scale=radius / 0.26):
        m.cyl(0.26, 0.68, color, sides=8, bevel=0)
        m.cyl(0.275, 0.12, band, at=(0, 0, 0.28), sides=8, bevel=0)


def sandbags(m, radius, start, end, rows=2, at=(0, 0, 0)):
    """A curved wall of bags from one angle to another, 0 is the front."""
    count = max(2, round(math.radians(end - start) * radius / 0.66))
    for row in range(rows):
        for i in range(count - row):
            angle = math.radians(start + (i + 0.5 + row * 0.5) * (end - start) / count)
            place = (at[0] + math.sin(angle) * radius, at[1] - math.cos(angle) * radius, at[2] + row * 0.24)
            with m.moved(at=place, rot=(0, 0, math.degrees(angle))):
                m.box((0.68, 0.38, 0.27), "canvas", bevel=0.085, taper=(0.92, 0.8), jitter=0.05)


def hazard(m, width, height, at=(0, 0, 0), rot=(0, 0, 0), count=4, colors=("white", "orange")):
    """A plate with slanted stripes, facing the front."""
    with m.moved(at=at, rot=rot):
        m.box((width, 0.05, height), colors[0], bevel=0)
        step = width / count
        for x in (-width / 2 + step * i for i in range(count)):
            stripe = [(x, 0), (x + step / 2, 0), (x + step, height), (x + step / 2, height)]
            m.faces([[(u, -0.04, v) for u, v in stripe]], colors[1])


def lamp(m, at=(0, 0, 0), color="lamp", size=0.12):
    m.lathe([(size, 0), (size * 1.1, size), (0, size * 1.8)], color, at=at, sides=6)


def flag(m, height, at=(0, 0, 0), width=1.1, color="team", part="Flag"):
    """A mast; the cloth is a part of its own, so that it can wave."""
    x, y, z = at
    m.tube([at, (x, y, z + height)], [0.08, 0.05], "steel_light", sides=5)
    m.ball(0.11, "gold", at=(x, y, z + height + 0.05), rings=2, sides=5)
    with m.part(part, pivot=(x, y, z + height)), m.moved(at=(x, y, z + height - 0.1 - width * 0.3)):
        wave = ((0, 0, 0.3), (0.35, 0.14, 0.29), (0.7, -0.06, 0.26), (1, 0.12, 0.2))
        square = ((-0.02, -1), (0.02, -1), (0.02, 1), (-0.02, 1))
        m.loft([[(u * width, v + dy, half * width * up) for dy, up in square] for u, v, half in wave], color, fade=0.25)


def dish(m, radius, color="white", at=(0, 0, 0), tilt=45, turn=0):
    with m.moved(at=at, rot=(0, 0, turn)), m.moved(rot=(tilt, 0, 0), scale=radius):
        m.lathe([(0, 0), (0.55, 0.12), (1, 0.42), (0.5, 0.2), (0, 0.1)], color, sides=10)
        m.cyl(0.07, 0.6, "orange", at=(0, 0, 0.1), top_radius=0.05, sides=5, bevel=0)


def wheel(m, radius, at, width=0.24, hub="steel_light", sides=10):
    """Its axle runs along x."""
    with m.moved(at=at, rot=SIDE):
        m.cyl(radius, width, "rubber", at=(0, 0, -width / 2), sides=sides, bevel=radius * 0.18)
        m.cyl(radius * 0.5, width + 0.06, hub, at=(0, 0, -width / 2 - 0.03), sides=6, bevel=0)


def buoy(m, radius, at, rot=FRONT):
    """A life ring."""
    m.ring(radius, radius * 0.42, radius * 0.36, "orange", at=at, rot=rot, sides=8)


def anchor(m, size, color="steel", at=(0, 0, 0), rot=(0, 0, 0)):
    """Stands on its crown and faces the front."""
    with m.moved(at=at, rot=rot, scale=size):
        m.box((0.13, 0.13, 0.85), color, at=(0, 0, 0.05), bevel=0)
        m.box((0.5, 0.14, 0.11), color, at=(0, 0, 0.66), bevel=0)
        m.ring(0.15, 0.08, 0.1, color, at=(0, 0, 0.98), rot=FRONT, sides=6)
        arms = [(0, -0.05), (0.36, 0.08), (0.52, 0.48), (0.27, 0.34), (0.3, 0.22), (0, 0.12)]
        m.prism(arms + [(-x, z) for x, z in reversed(arms[1:-1])], 0.15, color, bevel=0)


def hull(m, length, width, height, color, deck="plank", at=(0, 0, 0), rot=(0, 0, 0), bow=0.06, sheer=0.22, **look):
    """A boat with its keel on `at` and its bow to the front."""
    section = ((-1, 1), (-0.92, 0.5), (-0.55, 0.1), (0, 0), (0.55, 0.1), (0.92, 0.5), (1, 1))
    stations = (
        (-0.5, bow, 0.45),
        (-0.36, 0.3 + bow * 0.2 + 0.3, 0.12),
        (-0.12, 0.96, 0),
        (0.22, 1, 0),
        (0.5, 0.74, 0.12),
    )
    rings = []
    for along, beam, lift in stations:
        rise = 1 + sheer * max(0, -along * 2) ** 2
        rings.append([(x * beam * width / 2, along * length, (lift + z * (rise - lift)) * height) for x, z in section])
    m.loft(rings, color, top=deck, at=at, rot=rot, **look)


def gunwale(m, length, width, height, color, at=(0, 0, 0), rot=(0, 0, 0), radius=0.1, bow=0.06, sheer=0.22):
    """The rail that belongs to a hull of the same measures."""
    line = ((-0.5, bow), (-0.36, 0.6 + bow * 0.2), (-0.12, 0.96), (0.22, 1), (0.5, 0.74))
    with m.moved(at=at, rot=rot):
        for _ in m.mirrored():
            points = [(beam * width / 2, y * length, height * (1 + sheer * max(0, -y * 2) ** 2)) for y, beam in line]
            m.tube(points, radius, color, sides=4)
        m.box((width * 0.78, radius * 2, radius * 1.8), color, at=(0, length / 2, height - radius), bevel=0)


def roof(m, width, depth, height, color, dark, at=(0, 0, 0), rot=(0, 0, 0), gable="cream"):
    """A saddle roof with overhang whose gable faces the front."""
    w, t = width / 2, 0.2
    with m.moved(at=at, rot=rot):
        m.prism([(-w * 0.82, 0), (w * 0.82, 0), (0, height * 0.86)], depth * 0.84, gable, bevel=0)
        slopes = [(-w, -0.12), (0, height - t), (w, -0.12), (w + 0.06, 0.06), (0, height + 0.04), (-w - 0.06, 0.06)]
        m.prism(slopes, depth, color, bevel=0.04)
        m.box((0.3, depth + 0.1, 0.16), dark, at=(0, 0, height - 0.06), bevel=0)


def door(m, at, width=0.7, height=0.95, frame="wood"):
    """A dark arched opening in a wall that faces the front."""
    for grow, depth, color in ((0.12, 0.2, frame), (0, 0.26, "navy")):
        w, h = width / 2 + grow, height + grow
        m.prism(
            [(-w, 0), (w, 0), (w, h * 0.7), (w * 0.5, h), (-w * 0.5, h), (-w, h * 0.7)], depth, color, at=at, bevel=0
        )


def porthole(m, at, radius=0.22, rot=FRONT, rim="gold"):
    with m.moved(at=at, rot=rot):
        m.cyl(radius, 0.08, rim, sides=8, bevel=0)
        m.cyl(radius * 0.7, 0.11, "window", sides=8, bevel=0)


def shutter(m, width, height, at):
    """A rolling gate with a warning stripe above it."""
    x, y, z = at
    m.box((width + 0.24, 0.2, height + 0.08), "navy", at=at, bevel=0)
    for i in range(4):
        m.box((width, 0.1, height * 0.19), "steel", at=(x, y - 0.1, z + height * (0.03 + 0.245 * i)), bevel=0)
    hazard(m, width + 0.24, 0.22, at=(x, y - 0.08, z + height + 0.08), count=5)


def plinth(m, cells=1, side="concrete", top="plinth"):
    """Reaches below the ground, so that a building never floats. Only the home island knows which way a building
    of three cells lies, so raids show the middle of its plinth alone."""
    if cells == 1:
        m.cyl(2.45, FLOOR + 0.1, side, at=(0, 0, -0.1), sides=6, bevel=0.08, top=top)
        return
    m.cyl(3.7, FLOOR + 0.1, side, at=(0, 0, -0.1), sides=6, turn=30, bevel=0.08, top=top)
    with m.part("Far"):
        for x, y in LOBES:
            m.cyl(2.72, FLOOR + 0.07, side, at=(x, y, -0.1), sides=6, bevel=0.08, top=top)


def stand_points(m, reach=2.45, floor=FLOOR, height=3.4):
    """Where a raid happens: the squad's stop, the door, the guards' posts, the heart of the collapse."""
    m.marker("squadPositioner", (0, -reach - 1.75, 0))
    m.marker("focalPoint", (0, -reach * 0.4, floor + 0.6))
    m.marker("Door", (0, -reach * 0.45, floor))
    m.marker("FX_Position", (0, 0, height * 0.4))
    m.marker("Top", (0, 0, height))
    posts = ((0, 0.68), (0.55, 0.78), (-0.55, 0.78), (1.05, 0.66), (-1.05, 0.66), (0.28, 0.58), (-0.28, 0.58))
    for i, (x, y) in enumerate(posts):
        m.marker(f"Post{i}", (x, -reach * y if reach < 3 else -reach * 0.866 + (0.9 - y) * 2, floor))


def yard(m, reach=2.45, floor=FLOOR, height=3.4):
    """The human-sized forecourt that raids show, and the markers that go with it."""
    stand_points(m, reach, floor, height)
    edge = reach * 3 * 0.866
    with m.near(at=(0, 0, floor)):
        for side in m.mirrored():
            sandbags(m, 2.2, 5, 62, at=(2.4, 2.6 - edge, 0))
            m.cyl(0.07, 0.9, "navy", at=(1.5, 0.3 - edge, 0), sides=5, bevel=0)
            lamp(m, at=(1.5, 0.3 - edge, 0.9), size=0.14)
            m.box((0.14, 2.0, 0.02), "orange", at=(1.15, 1.5 - edge, 0), bevel=0)
            crate(
                m,
                0.85,
                at=(5.5, 4.9 - edge - side * 0.4, 0),
                turn=m.rng.uniform(0, 60),
                color=("wood", "olive")[side > 0],
            )
            for dx, dy in ((0, 0), (0.55, 0.45)):
                barrel(m, at=(4.3 + dx, 3.2 - edge + dy, 0), color=("teal", "orange")[side > 0], radius=0.33)
        hazard(m, 2.0, 0.3, at=(0, 0.25 - edge, 0.01), rot=(-90, 0, 0), count=6)
