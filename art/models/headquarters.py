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
    m.marker("pl_mech", (0, -4.4, DECK))
