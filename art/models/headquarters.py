"""The Town Hut: seven cells wide, seen first on every island. Cream walls, teal roofs, orange marks."""
import paving
import props
from catalogue import building

DECK = 0.4
# Where guns can stand, and how high: all close by the gate, for a raid shows little more than that.
PLATFORMS = ((-1.62, -4.05, 0.62), (1.62, -4.05, 0.62), (-1.8, -2.85, 2.75), (1.8, -2.85, 2.75))


def lower_block(m, look):
    m.cyl(4.0, 2.1, "cream", at=(0, 0, DECK), top_radius=3.65, sides=6, bevel=0.12)
    for _ in m.around(6, 3.72, start=30):
        m.box(
            (0.7, 0.8, 2.2), ("wood", "concrete", "concrete")[look], at=(0, 0.05, DECK), taper=(0.7, 0.55), bevel=0.07
        )
    for i in m.around(6, 3.3):
        for x in (-0.75, 0.75) if i else ():
            props.porthole(m, (x, 0.02, 1.5), 0.36, rot=(82, 0, 0), rim="navy" if look < 2 else "gold")


def crown(m, radius, z):
    """The roof with the star, which is how the building is known from above."""
    m.cyl(radius + 0.1, 0.2, "orange", at=(0, 0, z), sides=6, bevel=0.05)
    m.cyl(radius, radius * 0.26, "teal", at=(0, 0, z + 0.2), top_radius=radius * 0.58, sides=6, bevel=0.08)
    top = z + 0.2 + radius * 0.26
    m.cyl(radius * 0.5, 0.1, "teal_dark", at=(0, 0, top), sides=6, bevel=0)
    props.star(m, radius * 0.38, "white", depth=0.08, at=(0, 0, top + 0.14), rot=(-90, 0, 0))


def bridge(m, radius, z):
    m.cyl(radius, 0.6, "cream", at=(0, 0, z), top_radius=radius - 0.15, sides=6, bevel=0.08)
    m.cyl(radius - 0.2, 0.62, "window", at=(0, 0, z + 0.6), top_radius=radius + 0.1, sides=6, bevel=0)
    for _ in m.around(6, radius - 0.16, start=30):
        m.box((0.26, 0.3, 0.72), "navy", at=(0, 0.05, z + 0.56), rot=(22, 0, 0), bevel=0)


def gate(m, look):
    with m.moved(at=(0, -2.55, DECK)):
        m.box((2.9, 1.5, 2.15), "concrete" if look else "cream", taper=(0.92, 0.85), bevel=0.1)
        props.shutter(m, 1.7, 1.35, (0, -0.72, 0))
        m.box((1.6, 0.5, 0.8), "teal", at=(0, -0.4, 2.0), taper=0.8, bevel=0.07)
        props.star(m, 0.6, at=(0, -0.7, 2.45), depth=0.16, rot=(-8, 0, 0), bevel=0.04)


def forecourt(m):
    """Flagstones, and the painted drive that leads to the gate."""
    with m.near(at=(0, 0, DECK)):
        paving.bond(m, 18.6, (2.6, 2.0), 0.14, 0.006, ("concrete", "#dcd6c8", "#c6bfb4", "#d8cdb6"))
        for _ in m.mirrored():
            for i in range(7):
                y = -16.4 + i * 0.95
                m.faces([paving.rectangle(2.95, y, 3.3, y + 0.95, 0.018)], ("orange", "white")[i % 2])
            paving.drain(m, (4.3, -11.6, 0.012))
        for y in (-13.9, -12.8, -11.7):
            paving.chevron(m, 2.6, "cream", (0, y, 0.02))
        m.faces([paving.rectangle(-2.95, y, 2.95, y + 0.09, 0.016) for y in (-14.3, -12.1)], "stone_dark")
        for place in ((-2.9, -13.0, 0.017), (2.0, -14.2, 0.017), (-5.4, -13.9, 0.012), (6.4, -12.0, 0.012)):
            paving.crack(m, place, 1.1, "stone_dark")


def lantern(m, at):
    """On a wall that faces the front, in metres."""
    with m.moved(at=at):
        m.box((0.16, 0.7, 0.14), "navy", at=(0, -0.2, 0.85), bevel=0)
        m.cyl(0.22, 0.6, "lamp", at=(0, -0.45, 0), top_radius=0.32, sides=6, bevel=0)
        m.cyl(0.42, 0.3, "navy", at=(0, -0.45, 0.6), top_radius=0.08, sides=6, bevel=0)
        m.cyl(0.25, 0.1, "navy", at=(0, -0.45, -0.1), sides=6, bevel=0)


def awning(m, width, at, stripes=9):
    step = width / stripes
    with m.moved(at=at):
        for i in range(stripes):
            x, color = (i + 0.5) * step - width / 2, ("orange", "white")[i % 2]
            m.box((step, 1.9, 0.1), color, at=(x, -0.75, -0.45), rot=(32, 0, 0), bevel=0)
            tongue = [(-0.5, 0.1), (-0.5, -0.25), (-0.25, -0.45), (0.25, -0.45), (0.5, -0.25), (0.5, 0.1)]
            m.prism([(u * step, z) for u, z in tongue], 0.08, color, at=(x, -1.6, -0.95), bevel=0)


def banner(m, at):
    with m.moved(at=at):
        m.prism([(-0.7, 0), (-0.7, -3.0), (0, -2.5), (0.7, -3.0), (0.7, 0)], 0.1, "navy", bevel=0)
        m.box((1.7, 0.2, 0.18), "gold", bevel=0)
        props.anchor(m, 1.15, "yellow", at=(0, -0.06, -1.9))


def bunting(m, start, end, count, sag):
    def place(share):
        x, y, z = (a + (b - a) * share for a, b in zip(start, end))
        return x, y, z - sag * 4 * share * (1 - share)

    m.tube([place(i / 4) for i in range(5)], 0.05, "navy", sides=4, caps=False)
    for i in range(count):
        left, right = sorted(place((i + share) / count) for share in (0.1, 0.9))
        x, y, z = place((i + 0.5) / count)
        m.faces([[left, (x, y - 0.1, z - 0.75), right]], ("yellow", "white", "orange")[i % 3])


def facade(m):
    """A raid looks straight at the gate from low down, so here things stand out from the wall, in tiers."""
    floor = DECK * 3
    with m.near():
        awning(m, 6.6, (0, -9.65, floor + 5.85))
        m.faces([[(x, -10.34, floor + z) for x, z in ((u, 3.15), (u + 0.75, 3.15), (u + 0.75, 3.7), (u, 3.7))]
                 for u in (-2.25, -1.3, -0.375, 0.55, 1.5)], "lamp")
        for _ in m.mirrored():
            m.box((1.45, 0.5, 1.7), "teal_dark", at=(3.65, -9.8, floor), bevel=0.08)
            m.box((1.55, 0.6, 0.2), "orange", at=(3.65, -9.8, floor + 1.7), bevel=0)
            lantern(m, (3.5, -9.75, floor + 2.9))
            with m.moved(at=(5.4, -8.55, 0)):
                m.cyl(2.24, 1.9, "teal_dark", at=(0, 0, floor), top_radius=2.2, sides=10, bevel=0, top="orange")
                m.cyl(2.1, 0.7, "teal", at=(0, 0, 7.2), top_radius=2.25, sides=10, bevel=0)
                banner(m, (0, -2.15, 6.9))
            m.cyl(0.09, 3.0, "navy", at=(7.0, -9.8, 8.2), sides=5, bevel=0)
            bunting(m, (1.2, -9.6, 9.5), (7.0, -9.8, 11.1), 6, 0.6)
            quay_wall(m, floor)


def quay_wall(m, floor):
    """One half of the plinth's front: dressed stones, a kerb, and the steps to the drive."""
    front = -16.89
    for row in range(2):
        for i in range(4):
            x, tone = 2.6 + i * 1.7 + row * 0.6, m.rng.choice(("stone", "#b8b0a6", "#c9b99c"))
            m.box((1.6, 0.3, 0.5), tone, at=(x + 0.3, front + row * 0.05, 0.02 + row * 0.56), bevel=0)
    for step in range(3):
        m.box((2.1, 1.1 - step * 0.3, 0.4), "concrete_dark", at=(1.05, front, step * 0.4 - 0.02), top="plinth", bevel=0)
    m.box((0.5, 1.2, floor + 0.2), "teal_dark", at=(2.3, front, 0), top="teal", bevel=0.06)
    props.lamp(m, at=(2.3, front - 0.2, floor + 0.2), size=0.2)
    props.buoy(m, 0.46, (4.3, front - 0.25, 0.62))


@building("hq", budget=4000, occlusion=1.5)
def headquarters(m, look):
    m.cyl(6.5, DECK + 0.1, "concrete", at=(0, 0, -0.1), sides=6, bevel=0.16, top="plinth")
    m.box((2.2, 2.4, 0.004), "concrete_dark", at=(0, -4.3, DECK), bevel=0)
    for i, (x, y, top) in enumerate(PLATFORMS):
        with m.part(f"Platform{i}", pivot=(x, y, 0)):
            m.cyl(0.72, top + 0.1, "concrete", at=(x, y, -0.1), top_radius=0.66, sides=10, bevel=0.04, top="navy")
            m.ring(0.68, 0.12, 0.1, "orange", at=(x, y, top - 0.03), sides=10)
        m.marker(f"pl_tur{i}", (x, y, top))
    with m.moved(at=(0, 0.9, 0)):
        lower_block(m, look)
        if look == 0:
            crown(m, 4.25, 2.45)
            m.cyl(0.34, 1.7, "brick", at=(-2.2, 1.6, 3.0), top_radius=0.28, sides=8, top="navy")
        else:
            m.cyl(4.1, 0.34, "teal", at=(0, 0, 2.45), sides=6, bevel=0.08)
            m.cyl(3.8, 0.4, "teal_dark", at=(0, 0, 2.78), top_radius=2.7, sides=6, bevel=0)
            bridge(m, 2.65, 3.05)
            with m.part("Radar", pivot=(-2.7, 1.8, 3.0)):
                m.cyl(0.36, 0.8, "steel_dark", at=(-2.7, 1.8, 2.8), top_radius=0.2, sides=8, bevel=0)
                props.dish(m, 1.1, at=(-2.7, 1.8, 3.6), tilt=48, turn=-30)
        if look == 1:
            crown(m, 3.05, 4.27)
        if look == 2:
            m.cyl(3.15, 0.2, "gold", at=(0, 0, 4.27), sides=6, bevel=0.05)
            m.cyl(3.05, 0.45, "teal", at=(0, 0, 4.47), top_radius=1.9, sides=6, bevel=0.06)
            bridge(m, 1.7, 4.6)
            crown(m, 2.1, 5.82)
            for _ in m.around(6, 3.65, start=30):
                m.lathe([(0.3, 0), (0.34, 0.3), (0, 0.85)], "gold", at=(0, 0, 2.78), sides=6)
            props.flag(m, 3.2, at=(-3.6, -0.2, 2.7), width=1.3, color="orange", part="Flag2")
        props.flag(m, 3.2 + look * 0.7, at=(2.4, 1.9, 2.7), width=1.9, color="orange")
    gate(m, look)
    with m.part("Far"):
        props.crate(m, 0.7, at=(-2.2, -4.7, DECK), turn=12)
        props.barrel(m, at=(-1.55, -5.1, DECK), color="teal")
        props.sandbags(m, 1.1, -40, 70, at=(1.9, -4.1, DECK))
        props.anchor(m, 1.3, "navy", at=(5.3, -0.6, DECK), rot=(-10, 0, 20))
    props.yard(m, 6.5, DECK, 5.0 + look)
    forecourt(m)
    facade(m)
    m.marker("pl_mech", (0, -4.4, DECK))
