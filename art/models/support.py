"""Buildings that teach, scout and strengthen."""
import props
from catalogue import building, model
from props import FLOOR, FRONT, LOBES, SIDE


def tent(m, at, size, turn=0):
    with m.moved(at=at, rot=(0, 0, turn), scale=size):
        m.prism([(-1.5, 0), (1.5, 0), (1.25, 1.0), (0, 1.85), (-1.25, 1.0)], 2.8, "#8fcb6a", bevel=0)
        m.prism([(-1.65, 0.8), (-1.28, 0.9), (0, 1.8), (1.28, 0.9), (1.65, 0.8), (0, 2.08)], 3.1, "green", bevel=0.05)
        m.box((0.24, 3.2, 0.14), "green_dark", at=(0, 0, 2.0), bevel=0)
        m.prism([(-0.6, 0), (0.6, 0), (0, 1.25)], 0.1, "navy", at=(0, -1.4, 0), bevel=0)
        props.star(m, 0.25, "white", depth=0.08, at=(0, -1.42, 1.45))


@building("bootcamp", budget=2000)
def boot_camp(m, look):
    props.plinth(m, 3, "sand_dark", "path")
    tent(m, (-0.7, 1.0, FLOOR), 1.15 + 0.1 * look)
    tent(m, (2.5, 0.4, FLOOR), 0.6 + 0.08 * look, -15)
    props.flag(m, 3.4 + 0.4 * look, at=(1.4, -1.2, FLOOR), width=1.3, color="orange")
    if look:
        with m.moved(at=(-2.6, -1.3, FLOOR)):
            for _ in m.around(4, 0.6, start=45):
                m.tube([(0, 0, 0), (0, 0.15, 1.4 + look * 0.5)], 0.09, "wood", sides=4)
            m.box((1.2, 1.2, 0.5), "plank", at=(0, 0, 1.3 + look * 0.5), bevel=0.05)
            m.cyl(0.07, 0.7, "wood", at=(0, 0, 1.8 + look * 0.5), sides=4, bevel=0)
            m.box((1.5, 1.5, 0.5), "green", at=(0, 0, 2.4 + look * 0.5), taper=0.1, bevel=0.03)
    with m.part("Far"):
        for i in range(2 + look):
            m.ring(0.36, 0.17, 0.2, "rubber", at=(-2.3 + i * 0.66, -3.3 - i % 2 * 0.6, 0.26), sides=8)
        for x, y in ((4.3, -0.9), (3.2, -1.6))[: 1 + (look > 1)]:
            m.box((0.12, 0.12, 0.8), "wood", at=(x, y + 0.1, FLOOR), bevel=0)
            for radius, color in ((0.5, "white"), (0.34, "red"), (0.15, "white")):
                m.cyl(radius, 0.2 - radius * 0.2, color, at=(x, y, 1.1), rot=(70, 0, 0), sides=10, bevel=0)
        props.crate(m, 0.7, at=(-1.8, 4.0, FLOOR), turn=20)
        props.sandbags(m, 1.5, 10, 90, at=(-1.0, -2.6, FLOOR))
    props.yard(m, 3.6)


def seaplane(m, look):
    body = [(0, 0), (0.42, 0.15), (0.58, 0.9), (0.5, 2.0), (0.14, 3.9)]
    m.lathe(body, "white", at=(0, -1.7, 1.25), rot=(-87, 0, 0), sides=10)
    m.cyl(0.5, 0.4, "red", at=(0, -1.3, 1.27), rot=FRONT, top_radius=0.42, sides=10, bevel=0.05)
    m.ball((0.36, 0.55, 0.36), "glass", at=(0, 0.25, 1.7), rings=3, sides=8)
    for z in (1.95, 0.95)[: 1 + (look > 0)]:
        m.box((5.0, 1.05, 0.16), "red", at=(0, -0.6, z), bevel=0.06)
    m.box((1.9, 0.6, 0.1), "red", at=(0, 1.9, 1.45), bevel=0.04)
    m.box((0.12, 0.8, 0.9), "red", at=(0, 1.95, 1.45), taper=(1, 0.5), bevel=0.04)
    for _ in m.mirrored():
        m.box((0.4, 1.07, 0.18), "white" if look < 2 else "gold", at=(1.8, -0.6, 1.945), bevel=0)
        m.ball((0.28, 1.3, 0.26), "yellow", at=(0.95, -0.4, 0.3), rings=3, sides=8)
        m.box((0.1, 0.3, 1.55), "navy", at=(0.95, -0.6, 0.4), bevel=0)
    with m.part("Propeller", pivot=(0, -1.78, 1.27)):
        m.box((1.7, 0.07, 0.2), "navy", at=(0, -1.78, 1.17), bevel=0)


@model("Map/seaplane", ground=False)
def scout(m):
    with m.moved(scale=0.5):
        seaplane(m, 1)


@building("searchplane", budget=2000)
def search_plane(m, look):
    props.plinth(m, 3)
    m.cyl(2.8, 0.04, "sky", at=(0, 0, FLOOR), sides=14, bevel=0)
    m.ring(2.6, 0.16, 0.03, "white", at=(0, 0, FLOOR + 0.05), sides=14)
    with m.part("Plane"), m.moved(at=(-0.2, 0.2, FLOOR), rot=(0, 0, -20), scale=1.25):
        seaplane(m, look)
    with m.part("Far"):
        tall = 1.0 + 0.7 * look
        with m.moved(at=(4.0, 0.6, FLOOR)):
            m.cyl(0.85, tall, "cream", top_radius=0.7, sides=6, bevel=0.05)
            m.cyl(0.7, 0.5, "window", at=(0, 0, tall), top_radius=0.9, sides=6, bevel=0)
            m.cyl(1.1, 0.4, "red", at=(0, 0, tall + 0.5), top_radius=0.4, sides=6)
            if look == 2:
                props.dish(m, 0.7, at=(0, 0, tall + 0.9))
        for x, y in ((-2.2, -3.6), (-1.6, -4.0)):
            props.barrel(m, at=(x, y, FLOOR), color="red", radius=0.3)
        props.flag(m, 2.4, at=(-2.2, 3.8, FLOOR), color="orange")
    props.yard(m, 3.6)


def gear(m, radius, color, at):
    with m.moved(at=at, rot=FRONT):
        m.ring(radius * 0.8, radius * 0.45, 0.18, color, sides=8)
        for _ in m.around(8, radius * 0.85):
            m.box((radius * 0.34, radius * 0.34, 0.17), color, at=(0, 0, -0.085), bevel=0)


@building("warfactory", budget=2000)
def tinker_yard(m, look):
    props.plinth(m, 3)
    wall = 1.7 + 0.3 * look
    m.box((4.5, 3.0, wall), "cream", at=(0, 0.6, FLOOR), bevel=0.1)
    for x in (-1.55, 0, 1.55):
        m.prism(
            [(x - 0.8, 0), (x + 0.8, 0), (x + 0.8, 0.2), (x - 0.72, 1.05)],
            3.3,
            "blue",
            at=(0, 0.6, wall + 0.15),
            bevel=0.05,
        )
        m.box((0.06, 2.6, 0.5), "window", at=(x - 0.78, 0.6, wall + 0.45), bevel=0)
    props.shutter(m, 2.0, 1.25, (-0.7, -0.9, FLOOR))
    with m.part("Wheel", pivot=(1.4, -1.02, 1.3)):
        gear(m, 0.6, "orange" if look < 2 else "gold", (1.4, -1.02, 1.3))
    for x, tall in ((1.7, 2.2), (0.6, 1.9), (-0.9, 2.0))[: look + 1]:
        m.cyl(0.34, tall, "brick", at=(x, 1.7, wall), top_radius=0.26, sides=8, bevel=0)
        m.cyl(0.32, 0.25, "white", at=(x, 1.7, wall + tall - 0.2), sides=8, bevel=0, top="oil")
    with m.part("Far"):
        for z in range(2 + look):
            m.ring(0.45, 0.22, 0.24, "rubber", at=(-2.4, -3.2, 0.3 + z * 0.26), sides=8)
        props.crate(m, 0.8, at=(-1.0, -3.6, FLOOR), turn=20, color="teal")
        props.barrel(m, at=(3.2, -1.5, FLOOR), color="red", radius=0.3)
        if look:
            m.box((0.36, 0.36, 3.4), "yellow", at=(4.2, 0.9, FLOOR), bevel=0.05)
            m.box((0.3, 2.9, 0.3), "yellow", at=(4.2, 0.1, 3.4), bevel=0.05)
            m.cyl(0.04, 1.2, "navy", at=(4.2, -1.1, 2.2), sides=4, bevel=0)
            props.anchor(m, 0.9, at=(4.2, -1.1, 1.3))
    props.yard(m, 3.6)


@building("garage", budget=2000)
def garage(m, look):
    """An arched shed at the back; the machine stands before it."""
    props.plinth(m, 3)
    r = 2.35 + 0.15 * look
    with m.moved(at=(0, 2.9, FLOOR)):
        arch = [(1, 0), (0.92, 0.45), (0.62, 0.85), (0, 1.05), (-0.62, 0.85), (-0.92, 0.45), (-1, 0)]
        m.prism([(x * r, z * r) for x, z in arch], 2.7, "olive", at=(0, -1.35, 0), bevel=0.05)
        for y in (-2.68, -0.05):
            m.prism(
                [(x * (r + 0.12), z * (r + 0.12)) for x, z in arch],
                0.16,
                ("green_dark", "steel", "gold")[look],
                at=(0, y, 0),
                bevel=0,
            )
        props.shutter(m, 2.6, 1.55, (0, -2.8, 0))
        props.star(m, 0.55, "white", depth=0.3, at=(0, -1.35, r * 1.02), rot=(-90, 0, 0))
        for x in (-0.8, 0.8)[:look]:
            props.lamp(m, at=(x, -2.0, r * 0.92), color="lamp_red", size=0.22)
    for x in (-1.1, 1.1):
        m.box((0.16, 2.6, 0.02), "orange", at=(x, -1.5, FLOOR), bevel=0)
    with m.part("Far"):
        x, y = LOBES[0]
        m.box((0.8, 0.6, 1.4), "red", at=(x + 0.8, y, FLOOR), bevel=0.12)
        m.box((0.5, 0.1, 0.4), "lamp", at=(x + 0.8, y - 0.28, 1.0), bevel=0)
        m.tube([(x + 0.4, y, 1.2), (x, y - 0.1, 0.9), (x + 0.1, y - 0.4, 0.3)], 0.07, "rubber", sides=5)
        for z in range(2 + look):
            m.ring(0.45, 0.22, 0.24, "rubber", at=(-2.6, -3.0, 0.3 + z * 0.26), sides=8)
    m.marker("VehicleSpawner", (0, -1.5, FLOOR))
    props.yard(m, 3.6)


@building("mess")
def mess_hall(m, look):
    """A striped awning with the day's catch on top."""
    props.plinth(m)
    wall = 1.3 + 0.25 * look
    m.box((2.7, 1.7, wall), "cream", at=(0, 0.6, FLOOR), bevel=0.08)
    m.box((2.0, 0.1, 0.6), "navy", at=(0, -0.24, 0.75), bevel=0)
    m.box((2.4, 0.45, 0.12), "plank", at=(0, -0.4, 0.65), bevel=0)
    for i in range(7):
        with m.moved(at=(-1.38 + i * 0.46, 0.5, wall + FLOOR), rot=(0, 0, 90)):
            m.prism(
                [(-1.35, -0.25), (-1.25, -0.02), (1.15, -0.02), (1.2, 0.1), (0.15, 0.8), (-1.35, 0.05)],
                0.46,
                ("red", "white")[i % 2],
                bevel=0,
            )
    with m.moved(at=(0, 0.65, wall + 1.35), scale=0.8 + 0.15 * look):
        tone = "sky" if look < 2 else "gold"
        m.ball((0.8, 0.22, 0.42), tone, rings=4, sides=8)
        m.prism([(0.6, 0), (1.2, -0.4), (1.2, 0.4)], 0.14, tone, bevel=0)
        m.ball(0.09, "navy", at=(-0.45, -0.17, 0.1), rings=2, sides=5)
    if look:
        m.ball((0.5, 0.5, 0.45), "oil", at=(1.75, -0.2, 0.62), rings=3, sides=8, cut=(-1, 0.6), top="orange")
        m.cyl(0.17, 1.5, "steel", at=(-1.0, 1.25, wall + 0.2), sides=6, bevel=0, top="oil")
    with m.part("Far"):
        for x in (-0.8, 0.7)[: 1 + (look > 1)]:
            m.lathe([(0.1, 0), (0.1, 0.4), (0.42, 0.4), (0.42, 0.5)], "plank", at=(x, -1.4, FLOOR), sides=8)
    props.yard(m)


@building("drum")
def war_drum(m, look):
    props.plinth(m)
    r, tall = 1.2 + 0.1 * look, 1.3 + 0.25 * look
    with m.moved(at=(0, 0.45, FLOOR)):
        m.lathe([(r * 0.85, 0), (r, tall * 0.5), (r * 0.95, tall)], "team", sides=12)
        for z in (0, tall - 0.1):
            m.cyl(r + 0.03, 0.24, "team_dark" if look < 2 else "gold", at=(0, 0, z), sides=12, bevel=0.04)
        m.cyl(r - 0.14, 0.06, "cream", at=(0, 0, tall + 0.12), sides=12, bevel=0)
        props.star(m, r * 0.5, "team", depth=0.04, at=(0, 0, tall + 0.19), rot=(-90, 0, 0))
        for _ in m.around(6, r + 0.01):
            for x in (-0.55, 0.55):
                m.tube([(0, 0, 0.2), (x, 0.08, tall - 0.1)], 0.055, "cream", sides=4, caps=False)
        for side in m.mirrored():
            m.box((0.22, 0.22, tall + 0.6), "wood_dark", at=(r + 0.35, 0.3, 0), bevel=0)
            with m.part("StickL" if side > 0 else "StickR", pivot=(r + 0.35, 0.3, tall + 0.55)):
                m.tube([(r + 0.6, 0.35, tall + 0.45), (0.55, 0, tall + 1.1)], 0.08, "plank", sides=5)
                m.ball(0.3, "red", at=(0.55, 0, tall + 1.1), rings=4, sides=8)
    for x in (-1.3, 1.3)[:look]:
        m.cyl(0.3, 0.6, "team", at=(x, -1.0, FLOOR), top_radius=0.42, sides=8, top="cream")
    props.yard(m)


@building("lantern")
def signal_lantern(m, look):
    props.plinth(m)
    tall = 1.7 + 0.45 * look
    with m.moved(at=(0, 0.4, FLOOR)):
        for i in range(4):
            m.cyl(
                1.0 - i * 0.09,
                tall / 4,
                ("cream", "team")[i % 2],
                at=(0, 0, tall * i / 4),
                top_radius=0.91 - i * 0.09,
                sides=10,
                bevel=0,
            )
        m.cyl(1.0, 0.16, "navy", at=(0, 0, tall), sides=10)
        m.cyl(0.56, 0.75, "lamp", at=(0, 0, tall + 0.16), sides=8, bevel=0)
        for _ in m.around(4, 0.6, start=45):
            m.box((0.1, 0.1, 0.78), "navy", at=(0, 0, tall + 0.14), bevel=0)
        m.cyl(0.9, 0.6, "team", at=(0, 0, tall + 0.9), top_radius=0.1, sides=8)
        m.ball(0.16, "gold", at=(0, 0, tall + 1.55), rings=3, sides=6)
        props.door(m, (0, -0.92, 0), 0.5, 0.8)
        for x in (1.35, -1.35)[:look]:
            m.box((1.0, 1.1, 0.8), "cream", at=(x, 0, 0), bevel=0.05)
            props.roof(m, 1.3, 1.3, 0.5, "team", "team_dark", at=(x, 0, 0.8))
    with m.part("Far"):
        props.barrel(m, at=(1.1, -1.2, FLOOR))
    props.yard(m, height=4.0)


@building("noticeboard", seed=3)
def notice_board(m, look):
    """Leans back, so that the poster is seen from above."""
    props.plinth(m)
    width, tall = 2.5 + 0.3 * look, 1.6 + 0.2 * look
    with m.moved(at=(0, 0.1, FLOOR), rot=(-18, 0, 0)):
        for _ in m.mirrored():
            m.box((0.26, 0.3, tall + 0.8), ("wood_dark", "navy", "gold")[look], at=(width / 2, 0, -0.05), bevel=0.04)
            m.tube([(width / 2, 0.1, 1.7), (width / 2 - 0.2, 1.1, 0.3)], 0.09, "wood_dark", sides=4)
        m.box((width, 0.16, tall), "plank", at=(0, 0, 0.6), bevel=0)
        props.roof(m, 1.0, width + 0.7, 0.4, "sky", "blue_dark", at=(0, 0.15, tall + 0.7), rot=(0, 0, 90))
        middle = 0.55 + tall / 2
        m.box((1.2, 0.06, 1.3), "white", at=(0, -0.1, middle - 0.65), bevel=0)
        m.ball((0.26, 0.04, 0.3), "navy", at=(0, -0.14, middle), rings=3, sides=8)
        m.ring(0.55, 0.13, 0.06, "red", at=(0, -0.18, middle), rot=FRONT)
        m.box((0.13, 0.06, 0.95), "red", at=(-0.33, -0.19, middle - 0.33), rot=(0, 45, 0), bevel=0)
        for x, z, color in ((-0.95, 0.1, "cream"), (0.95, -0.4, "yellow"), (1.0, 0.25, "white"), (-1.0, -0.55, "sky"))[
            : look + 2
        ]:
            m.box((0.45, 0.05, 0.5), color, at=(x, -0.1, middle + z), rot=(0, m.rng.uniform(-12, 12), 0), bevel=0)
        for x in (-width / 2, width / 2)[:look]:
            props.lamp(m, at=(x, -0.3, tall), size=0.17)
    props.yard(m)
