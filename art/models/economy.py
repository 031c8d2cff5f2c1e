"""Buildings that make and keep gold, oil and elixir. Gold is yellow, oil black and orange, elixir pink in copper."""
import props
from catalogue import building
from props import FLOOR, FRONT


def nuggets(m, places):
    for x, y, z, size in places:
        m.rock((size, size * 0.9, size * 0.7), "gold", at=(x, y, z), rough=0.14)


def winding_tower(m, height):
    for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
        m.tube([(x * 0.5, y * 0.5, 0), (x * 0.24, y * 0.24, height)], 0.085, "navy", sides=4, caps=False)
    m.box((0.85, 0.85, 0.1), "navy", at=(0, 0, height * 0.5), bevel=0)
    m.box((0.9, 0.75, 0.16), "yellow", at=(0, 0, height), bevel=0)
    with m.part("Wheel", pivot=(0, 0, height + 0.62)):
        m.ring(0.58, 0.15, 0.2, "orange", at=(0, 0, height + 0.62), rot=FRONT, sides=10)
        for angle in (0, 60, 120):
            with m.moved(at=(0, 0, height + 0.62), rot=(0, angle, 0)):
                m.box((0.09, 0.09, 0.94), "steel", at=(0, 0, -0.47), bevel=0)


@building("goldmine", seed=7)
def gold_mine(m, look):
    props.plinth(m)
    m.rock(
        (3.0, 2.2, 1.5 + 0.3 * look),
        "rock",
        at=(-0.35, 0.85, 0.1),
        rot=(0, 0, 15),
        top="rock_light",
        rough=0.16,
        detail=2,
    )
    m.rock((1.7, 1.5, 1.0), "rock_dark", at=(1.15, 0.8, 0.1), rot=(0, 0, 60), top="rock_light", rough=0.12)
    veins = (
        (-1.45, 0.3, 0.6, 0.6, 28, -26),
        (1.6, 0.3, 0.4, 0.5, 25, 35),
        (-1.0, 0.8, 1.3, 0.6, 5, -18),
        (-1.7, 0.9, 0.6, 0.55, -10, -45),
        (-0.3, 1.2, 1.8, 0.9, -8, 5),
    )
    for x, y, z, size, pitch, roll in veins[: 3 + look]:
        m.lathe(
            [(size * 0.3, 0), (size * 0.42, size), (0, size * 1.5)],
            "gold",
            at=(x, y, z),
            rot=(pitch, roll, 0),
            sides=5,
            flat=True,
        )
    with m.moved(at=(0, -0.15, FLOOR)):
        m.box((1.3, 0.8, 1.3), "oil", at=(0, 0.05, 0), bevel=0, fade=0)
        for _ in m.mirrored():
            m.box((0.26, 0.7, 1.3), "wood" if look < 2 else "steel", at=(0.66, -0.15, 0), bevel=0.04)
        props.roof(m, 2.3, 1.5, 0.75, "yellow", "orange", at=(0, 0.1, 1.3))
        props.lamp(m, at=(0, -0.6, 1.4))
    if look:
        with m.moved(at=(1.1, 0.95, 0.55)):
            winding_tower(m, 1.3 + 0.55 * look)
    for _ in m.mirrored():
        m.box((0.08, 1.6, 0.06), "steel_dark", at=(0.25, -1.2, FLOOR), bevel=0)
    with m.part("Far"):
        m.box((0.74, 0.85, 0.5), "steel", at=(0, -1.45, 0.3), taper=(1.25, 1.15), bevel=0.04)
        nuggets(m, ((-0.17, -1.6, 0.75, 0.5), (0.17, -1.3, 0.75, 0.55)))
        if look == 2:
            nuggets(m, ((-1.2, -1.0, FLOOR, 0.8), (1.15, -1.1, FLOOR, 0.6)))
    props.yard(m)


@building("vault", seed=4)
def gold_vault(m, look):
    """A sea chest as large as a house, its lid thrown open."""
    props.plinth(m)
    tall, body, trim = 1.25 + 0.25 * look, ("wood", "steel", "navy")[look], ("steel_dark", "yellow", "gold")[look]
    top = FLOOR + tall
    m.box((2.8, 1.9, tall), body, at=(0, 0.1, FLOOR), bevel=0.1, top="oil")
    for _ in m.mirrored():
        m.box((0.32, 2.06, tall + 0.14), trim, at=(1.3, 0.1, FLOOR), bevel=0.06)
    for y in (-0.8, 1.0):
        m.box((2.5, 0.22, 0.22), trim, at=(0, y, top - 0.1), bevel=0)
    with m.moved(at=(0, 1.05, top), rot=(0, 15, 90)):
        arch = [(0, 0), (0.45, 0.2), (0.6, 0.7), (0.45, 1.2), (0, 1.4)]
        m.prism(arch, 2.7, "yellow", bevel=0.06)
        m.box((0.06, 2.1, 1.05), "navy" if look < 2 else "purple_dark", at=(-0.02, 0, 0.18), bevel=0)
        for y in (-1.3, 1.3):
            m.prism([(x * 1.15 - 0.05, z * 1.06 - 0.04) for x, z in arch], 0.32, trim, at=(0, y, 0), bevel=0)
    with m.part("Fill", pivot=(0, 0.1, top), unit=0.25), m.part("FillObject", pivot=(0, 0.1, top), parent="Fill"):
        m.rock((2.3, 1.55, 0.8), "gold", at=(0, 0.1, top - 0.5), rough=0.12, detail=2)
        m.box((2.25, 1.55, 0.6), "gold", at=(0, 0.1, top - 1.0), bevel=0)
        nuggets(m, ((-0.7, -0.1, top - 0.25, 0.7), (0.7, 0.2, top - 0.25, 0.7)))
    with m.moved(at=(0, -0.85, FLOOR + tall * 0.5), rot=FRONT):
        m.cyl(0.5, 0.14, "gold", sides=10, bevel=0.04)
        for angle in (45, 135) if look else (90,):
            m.box((0.8 if look else 0.45, 0.13, 0.2), "navy", rot=(0, 0, angle), bevel=0)
    with m.part("Far"):
        for x, y, count in ((-1.2, -1.35, 3), (1.1, -1.4, 2), (-0.6, -1.6, 1))[: look + 1]:
            m.cyl(0.28, 0.17 * count, "gold", at=(x, y, FLOOR), sides=8, bevel=0.03)
    if look == 2:
        props.star(m, 0.42, "white", at=(0, 1.16, top + 0.85), rot=(-15, 0, 0))
    props.yard(m)


@building("oilpump")
def oil_pump(m, look):
    props.plinth(m)
    axle, frame = 1.8 + 0.3 * look, ("wood", "orange", "orange")[look]
    m.box((2.2, 1.2, 0.3), "steel_dark", at=(0.1, 0.1, FLOOR), bevel=0.06)
    for y in (-0.4, 0.4):
        for x in (-0.55, 0.55):
            m.tube([(x, 0.1 + y, 0.4), (0, 0.1 + y * 0.6, axle)], 0.11, frame, sides=4, caps=False)
    with m.part("Beam", pivot=(0, 0.1, axle)), m.moved(at=(0, 0.1, axle), rot=(0, 9, 0)):
        m.box((3.0, 0.42, 0.4), "orange", at=(0, 0, -0.15), bevel=0.06)
        m.prism([(-1.25, -0.3), (-1.25, 0.5), (-1.6, 0.6), (-1.95, 0.1), (-1.85, -0.65)], 0.6, "oil", bevel=0.08)
        m.box((0.8, 0.7, 0.8), "oil" if look < 2 else "gold", at=(1.25, 0, -0.4), bevel=0.1)
        m.cyl(0.24, 0.7, "steel_light", at=(0, 0.35, 0.02), rot=FRONT, sides=8, bevel=0)
    m.cyl(0.06, axle - 0.3, "steel_light", at=(-1.7, 0.1, FLOOR), sides=5, bevel=0)
    m.cyl(0.5, 0.3, "steel_dark", at=(-1.65, 0.1, FLOOR), sides=8, bevel=0.05, top="oil")
    for x, y in ((0.9, 1.3), (-0.2, 1.4))[:look]:
        m.cyl(0.55, 1.3, "oil", at=(x, y, FLOOR), sides=10, bevel=0.08)
        m.cyl(0.57, 0.2, "orange", at=(x, y, 0.8), sides=10, bevel=0)
    if look == 2:
        m.cyl(0.1, 3.0, "steel", at=(-1.1, 1.3, FLOOR), sides=6, bevel=0)
        props.flame(m, 0.7, (-1.1, 1.3, 3.15))
    with m.part("Far"):
        for x, y in ((0.9, -1.2), (0.3, -1.45), (-0.9, -1.3))[: look + 1]:
            props.barrel(m, at=(x, y, FLOOR), color="oil", radius=0.32, band="orange")
    props.yard(m)


def liquid(m, radius, height, color, at):
    """What the game clips to the level of the store: in its own frame it is one unit high."""
    m.materials["ClippedFillObject"] = "Fill"
    with m.part("ClippedFillObject", pivot=at, unit=height):
        m.cyl(radius, height, color, at=at, sides=12, bevel=0, fade=0.4)


@building("oiltank")
def oil_tank(m, look):
    props.plinth(m)
    tall = 1.5 + 0.45 * look
    with m.moved(at=(-0.15, 0.5, FLOOR)):
        m.lathe([(1.45, 0), (1.45, tall), (1.2, tall + 0.28), (0.45, tall + 0.48)], "oil", sides=14)
        for i in range(look + 1):
            m.cyl(1.5, 0.22, "orange", at=(0, 0, tall - 0.3 - i * 0.7), sides=14, bevel=0)
        m.cyl(0.55, 0.22, "orange" if look < 2 else "gold", at=(0, 0, tall + 0.42), sides=10, bevel=0.05)
        m.cyl(0.45, 0.14, "cream", at=(0, -1.42, tall * 0.5), rot=FRONT, sides=10, bevel=0.03)
        with m.part("Dial", pivot=(0, -1.58, tall * 0.5)):
            m.prism([(-0.08, -0.08), (0.08, -0.08), (0, 0.38)], 0.05, "red", at=(0, -1.59, tall * 0.5), bevel=0)
        if look:
            m.ring(0.42, 0.12, 0.1, "red", at=(0, 0, tall + 0.85), sides=8)
            m.box((0.7, 0.12, 0.26), "red", at=(0, 0, tall + 0.62), bevel=0)
    with m.moved(at=(1.55, -0.45, FLOOR)):
        m.cyl(0.42, 0.2, "steel", sides=8, bevel=0)
        m.cyl(0.24, tall - 0.2, "lamp_blue", at=(0, 0, 0.2), sides=8, bevel=0)
        liquid(m, 0.33, tall - 0.3, "oil", (0, 0, 0.2))
        m.cyl(0.42, 0.18, "orange", at=(0, 0, tall - 0.1), sides=8, bevel=0)
        m.tube([(0, 0, tall), (0, 0, tall + 0.4), (-0.4, 0.25, tall + 0.55), (-1.0, 0.6, tall + 0.3)], 0.13, "steel")
    with m.part("Far"):
        for x, y in ((-1.3, -1.1), (-0.75, -1.5))[:look]:
            props.barrel(m, at=(x, y, FLOOR), color="oil", radius=0.3, band="orange")
    props.yard(m)


def flask(m, at, size=1.0):
    with m.moved(at=at, scale=size):
        m.cyl(0.28, 0.42, "pink", top_radius=0.1, sides=6, bevel=0, fade=0.5)
        m.cyl(0.11, 0.2, "cream", at=(0, 0, 0.4), sides=6, bevel=0)


@building("still")
def elixir_still(m, look):
    props.plinth(m)
    size = 0.85 + 0.13 * look
    middle = 0.75 + size
    with m.moved(at=(-0.2, 0.45, 0)):
        m.cyl(
            size + 0.4,
            0.65,
            "cream",
            at=(0, 0, FLOOR),
            top_radius=size + 0.15,
            sides=8,
            turn=22.5,
            bevel=0.08,
            top="copper",
        )
        m.box((0.6, 0.2, 0.34), "ember", at=(0, -size - 0.2, 0.26), bevel=0)
        m.ball(size, "pink", at=(0, 0, middle), rings=6, sides=12, fade=0.5, cut=(-0.85, 1))
        m.cyl(size + 0.06, 0.2, "copper", at=(0, 0, middle - 0.1), sides=12, bevel=0)
        m.cyl(0.42, 0.5, "copper", at=(0, 0, middle + size - 0.15), top_radius=0.26, sides=8, bevel=0)
        top = middle + size + 0.3
        if look == 2:
            m.ball(0.48, "pink", at=(0, 0, top + 0.3), rings=4, sides=8, fade=0.5)
            top += 0.65
        m.tube(
            [(0, 0, top), (0.1, 0, top + 0.35), (0.8, -0.2, top + 0.4), (1.65, -0.6, top - 0.4), (1.7, -0.7, 1.0)],
            0.13,
            "copper",
        )
        m.cyl(0.5, 0.9, "cream", at=(1.7, -0.7, FLOOR), sides=10, bevel=0.06, top="pink")
        for i in range(look * 2):
            m.ring(0.36, 0.14, 0.14, "gold", at=(1.69, -0.68, 1.35 + i * 0.26), rot=(8, 0, 0), sides=6)
    with m.part("Far"):
        for x, y in ((-1.2, -1.2), (-0.6, -1.55), (0.4, -1.55))[: look + 1]:
            flask(m, (x, y, FLOOR))
    props.yard(m)


@building("vat")
def elixir_vat(m, look):
    """An open tub of staves, wide enough to show its pink from afar."""
    props.plinth(m)
    tall, stave = 1.1 + 0.35 * look, ("wood", "cream", "cream")[look]
    with m.moved(at=(0, 0.4, FLOOR)):
        m.cyl(1.6, 0.35, "wood_dark" if look == 0 else "copper", sides=12, bevel=0.05, top="#b8368c")
        liquid(m, 1.36, tall - 0.4, "pink", (0, 0, 0.35))
        for _ in m.around(6, 1.42, start=30):
            m.box((0.62, 0.2, tall), stave, bevel=0.04)
        m.ring(1.62, 0.3, 0.2, "copper" if look < 2 else "gold", at=(0, 0, tall))
        m.tube([(0, -1.4, 0.5), (0, -1.8, 0.5), (0, -1.85, 0.25)], 0.11, "gold")
        if look:
            m.tube(
                [(1.45, 0.5, tall), (1.4, 0.5, tall + 0.9), (0.7, 0.3, tall + 1.15), (0.3, 0.2, tall + 0.8)],
                0.16,
                "copper",
            )
            m.ball((0.16, 0.16, 0.24), "pink", at=(0.25, 0.2, tall + 0.45), rings=3, sides=6)
        if look == 2:
            m.cyl(0.06, 1.5, "cream", at=(-1.2, 0.7, tall), sides=5, bevel=0)
            m.cyl(0.95, 0.4, "pink", at=(-1.2, 0.7, tall + 1.3), top_radius=0.05, sides=8, bevel=0)
    with m.part("Far"):
        flask(m, (1.25, -1.3, FLOOR))
    props.yard(m)
