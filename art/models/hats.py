"""Hats, made around the middle of the skull, where 1 is half its width. Raids are seen from above, so each carries
the wearer's colour on top, and all sit high enough for the sun to reach the eyes."""
import people
import props
from figures import COAT_DARK, body_part
from props import SIDE


def hat(build):
    def worn(m):
        m.skeleton(people.BONES)
        with people.on_head(m), m.moved(at=(0, 0.08, 0.58), rot=(-9, 0, 0)):
            build(m)

    return body_part("hat_" + build.__name__, budget=480)(worn)


def dome(m, color="team", height=0.8):
    m.ball((1.12, 1.14, height), color, rings=3, sides=12, cut=(0, 1))


def band(m, color, z=0.0, radius=1.15, height=0.26):
    m.cyl(radius, height, color, at=(0, 0, z - 0.04), sides=12, bevel=0)


def brim(m, radius, color, curl=0.1):
    m.lathe([(1.0, -0.02), (radius, curl), (radius, curl + 0.1), (1.0, 0.12)], color, sides=12)


def visor(m, color):
    m.box((1.45, 0.75, 0.11), color, at=(0, -1.2, -0.02), rot=(4, 0, 0), taper=(0.85, 1), bevel=0.05)


def peaked_cap(m, size, cloth, top, ribbon="team"):
    band(m, ribbon, height=0.4, radius=1.1)
    m.lathe([(1.06, 0.34), (size, 0.72), (size - 0.08, 0.92), (0, 1.08)], cloth, sides=12)
    m.lathe([(size * 0.74, 0.95), (size * 0.72, 1.06), (0, 1.14)], top, sides=12)
    visor(m, "black")
    m.cyl(0.27, 0.1, "gold", at=(0, -1.16, 0.42), rot=(112, 0, 0), sides=8, bevel=0)


def lit_goggles(m):
    for _ in m.mirrored():
        m.cyl(0.42, 0.34, "team_dark", at=(0.42, -0.72, -0.64), rot=(99, 0, 14), sides=10, bevel=0)
        m.cyl(0.3, 0.08, "lamp", at=(0.5, -1.02, -0.69), rot=(99, 0, 14), sides=10, bevel=0)


def plume(m, color, at, size=1.0, turn=0):
    with m.moved(at=at, rot=(0, turn, 0), scale=size):
        m.tube([(0, 0, 0), (0, 0.1, 0.6), (0, 0.5, 1.15), (0, 1.05, 1.3)], [0.08, 0.28, 0.3, 0.04], color, sides=5)


@hat
def toll(m):
    peaked_cap(m, 1.58, COAT_DARK, "team")
    lit_goggles(m)


@hat
def chief(m):
    peaked_cap(m, 1.8, COAT_DARK, "team", "gold")
    lit_goggles(m)
    props.star(m, 0.7, COAT_DARK, depth=0.14, at=(0, 0, 1.16), rot=(-90, 0, 0))  # a golden one would make a coin of it
    plume(m, "white", (0, -1.3, 0.7), 0.8)


@hat
def tollmaster(m):
    with m.moved(scale=(1, 1, 1.45)):
        peaked_cap(m, 2.1, COAT_DARK, "red", "gold")
    plume(m, "red", (0, -1.5, 0.9), 1.1)
    m.ring(0.4, 0.1, 0.1, "gold", at=(0.42, -1.02, -0.66), rot=(99, 0, 14), sides=8)


@hat
def harbour(m):
    peaked_cap(m, 1.4, "white", "teal", "navy")


@hat
def paperboat(m):
    m.prism([(-1.15, 0), (1.15, 0), (2.0, 0.85), (-2.0, 0.85)], 2.0, "team", bevel=0.08, top="team_dark")
    m.prism([(-1.1, 0.5), (1.1, 0.5), (0, 1.9)], 1.1, "white", bevel=0.05)
    m.box((2.5, 2.04, 0.14), "white", at=(0, 0, 0.12), taper=(1.1, 1), bevel=0)


@hat
def chef(m):
    band(m, "white", height=0.7, radius=1.08)
    band(m, "team_dark", radius=1.12)
    for _ in m.around(5, 0.7):
        m.ball((0.72, 0.72, 0.58), "team", at=(0, 0, 1.0), rings=4, sides=8)
    m.ball(0.7, "white", at=(0, 0, 1.2), rings=3, sides=8, cut=(0, 1))


@hat
def leaves(m):
    dome(m)
    band(m, "team_dark")
    for i in m.around(7, 0.1, start=25):
        m.blade(1.8, 0.9, ("team2", "team")[i % 2], at=(0, 0, 0.9), rise=0.3, droop=0.42, steps=3)
    m.cyl(0.1, 0.5, "trunk", at=(0, 0, 0.8), sides=5, bevel=0)


@hat
def goggles(m):
    dome(m, height=0.95)
    band(m, "rubber", 0.15, 1.14)
    for _ in m.mirrored():
        m.cyl(0.42, 0.36, "gold", at=(0.43, -0.88, 0.3), rot=(72, 0, 16), sides=10, bevel=0.04)
        m.cyl(0.3, 0.4, "lamp_blue", at=(0.43, -0.88, 0.3), rot=(72, 0, 16), sides=10, bevel=0)
        m.ball((0.22, 0.45, 0.6), "team_dark", at=(1.04, 0.15, -0.35), rings=3, sides=6)


@hat
def admiral(m):
    dome(m, "team_dark", 0.6)
    sweep = [(-2.1, -0.1), (2.1, -0.1), (1.5, 0.5), (0.8, 1.35), (-0.8, 1.35), (-1.5, 0.5)]
    m.prism(sweep, 1.2, "team", at=(0, -0.2, 0.1), bevel=0.16)
    m.tube([(x, -0.8, z + 0.1) for x, z in sweep[1:] + sweep[:1]], 0.11, "gold", sides=4)
    props.anchor(m, 0.8, "gold", at=(0, -0.84, 0.3))


@hat
def antenna(m):
    dome(m)
    band(m, "steel_light")
    for _ in m.mirrored():
        m.tube([(0.45, 0, 0.6), (0.6, 0, 1.2), (1.0, 0, 1.6)], 0.07, "steel_light", sides=5)
        m.ball(0.28, "lamp", at=(1.05, 0, 1.68), rings=4, sides=8)


@hat
def bandana(m):
    dome(m, height=0.7)
    band(m, "team2")
    m.ball(0.28, "team", at=(1.1, 0.4, 0.1), rings=3, sides=6)
    for z in (0.55, -0.6):
        m.tube([(1.15, 0.4, 0.1), (1.55, 0.5, z * 0.6), (1.9, 0.6, z)], [0.1, 0.26, 0.04], "team", sides=5)


@hat
def bonnet(m):
    m.ball((1.3, 1.3, 1.05), "team", at=(0, 0.15, 0.1), rings=4, sides=12, cut=(-0.3, 1))
    for i in m.around(9, 1.25):
        m.ball((0.48, 0.34, 0.2), "white", at=(0, 0, 0.08), rings=2, sides=6)
    m.ball(0.36, "petal_pink", at=(0.85, -0.75, 0.65), rings=3, sides=6)


@hat
def bowler(m):
    brim(m, 1.5, "team_dark", 0.14)
    m.lathe([(1.05, 0), (1.06, 0.6), (0.75, 1.1), (0, 1.28)], "team", sides=12)
    band(m, "black", 0.14, 1.09)


@hat
def bucket(m):
    m.lathe([(1.25, 0), (1.25, 0.14), (1.16, 0.16), (0.88, 1.35), (0, 1.35)], "team", rot=(0, 8, 0), sides=12)
    m.cyl(1.08, 0.14, "steel_light", at=(0.09, 0, 0.65), rot=(0, 8, 0), top_radius=1.05, sides=12, bevel=0)
    m.tube(
        [(1.2, 0, 0.1), (1.25, -0.1, -0.9), (0.7, -0.3, -1.7), (-0.7, -0.3, -1.7), (-1.25, -0.1, -0.9), (-1.2, 0, 0.3)],
        0.06,
        "steel",
        sides=4,
    )


@hat
def candle(m):
    dome(m)
    brim(m, 1.4, "team_dark")
    m.lathe([(0.2, 0.7), (0.6, 0.9), (0.3, 0.9)], "gold", sides=8)
    m.cyl(0.26, 0.6, "cream", at=(0, 0, 0.85), sides=8, bevel=0)
    props.flame(m, 0.6, (0, 0, 1.45))


@hat
def diver(m):
    dome(m, height=1.0)
    band(m, "copper")
    props.porthole(m, (0, -0.85, 0.5), 0.45, rot=(62, 0, 0), rim="copper")
    m.tube([(1.15, -0.3, -0.9), (1.35, 0, -0.4), (1.35, 0.1, 1.0), (1.35, 0.45, 1.35)], 0.15, "orange")


@hat
def feather(m):
    m.lathe([(1.35, 0.3), (1.1, 0), (1.1, 0.3), (0.6, 0.95), (0, 1.2)], "team", sides=10)
    m.lathe([(1.1, -0.02), (1.42, 0.34), (1.1, 0.2)], "team_dark", sides=10)
    plume(m, "team2", (0.9, -0.3, 0.3), 1.3, 22)


@hat
def flame(m):
    dome(m, height=0.7)
    band(m, "team_dark")
    for x, y, size, color in (
        (0, -0.35, 1.0, "team2"),
        (0.55, 0.2, 0.85, "team"),
        (-0.55, 0.2, 0.9, "team"),
        (0, 0.55, 1.1, "team"),
    ):
        with m.moved(at=(x, y, 0.3), rot=(-12, x * 30, 0), scale=size):
            m.lathe([(0.4, 0), (0.56, 0.45), (0.26, 1.0), (0, 1.6)], color, sides=6)


@hat
def headphones(m):
    dome(m, height=0.7)
    visor(m, "team_dark")
    m.tube(
        [(1.2, 0, -0.4), (1.15, 0, 0.4), (0.55, 0, 0.85), (-0.55, 0, 0.85), (-1.15, 0, 0.4), (-1.2, 0, -0.4)],
        0.15,
        "white",
    )
    for _ in m.mirrored():
        m.cyl(0.55, 0.45, "team2", at=(0.98, 0, -0.62), rot=SIDE, top_radius=0.42, sides=10, bevel=0.06)


@hat
def lantern(m):
    band(m, "team", height=0.45)
    m.cyl(0.72, 0.75, "lamp", at=(0, 0, 0.4), sides=8, bevel=0)
    for _ in m.around(4, 0.76, start=45):
        m.box((0.14, 0.14, 0.76), "navy", at=(0, 0, 0.4), bevel=0)
    m.cyl(1.15, 0.6, "team", at=(0, 0, 1.14), top_radius=0.12, sides=8, bevel=0.04)
    m.ball(0.18, "gold", at=(0, 0, 1.8), rings=3, sides=6)


@hat
def nurse(m):
    dome(m, height=0.75)
    m.box((1.7, 0.3, 0.9), "white", at=(0, -0.9, 0), taper=(1.2, 1), bevel=0.08)
    heart = [(0, -0.3), (0.34, 0.06), (0.28, 0.26), (0.1, 0.28), (0, 0.14), (-0.1, 0.28), (-0.28, 0.26), (-0.34, 0.06)]
    m.prism(heart, 0.1, "petal_pink", at=(0, -1.06, 0.46), bevel=0)


@hat
def party(m):
    with m.moved(rot=(0, 10, 0)):
        for i in range(4):
            m.cyl(
                1.12 - i * 0.27,
                0.45,
                ("team", "white", "team", "team2")[i],
                at=(0, 0, i * 0.45),
                top_radius=0.85 - i * 0.27,
                sides=10,
                bevel=0,
            )
        m.ball(0.28, "petal_pink", at=(0, 0, 1.85), rings=3, sides=6)


@hat
def scholar(m):
    band(m, "team_dark", height=0.6, radius=1.08)
    m.box((2.5, 2.5, 0.14), "team", at=(0, 0, 0.56), rot=(0, 0, 45), bevel=0.04)
    m.tube(
        [(0, 0, 0.74), (1.5, -0.3, 0.72), (1.55, -0.3, 0.2), (1.55, -0.3, -0.3)],
        [0.07, 0.06, 0.08, 0.2],
        "gold",
        sides=5,
    )


@hat
def shell(m):
    dome(m, height=0.7)
    for i in range(-3, 4):
        with m.moved(at=(0, -0.45, 0.15), rot=(-14, i * 22, 0)):
            m.ball((0.32, 0.26, 0.85), ("team2", "white")[i % 2], at=(0, 0, 0.85), rings=4, sides=6)
    m.ball(0.3, "white", at=(0, -1.0, 0.3), rings=4, sides=8)


@hat
def straw(m):
    brim(m, 1.95, "#f0cf7a", 0.06)
    m.lathe([(1.06, 0), (0.98, 0.8), (0, 0.92)], "team", sides=12)
    band(m, "team2", 0.14, 1.1)


@hat
def stump(m):
    m.lathe([(1.3, 0), (1.05, 0.35), (1.0, 1.1)], "trunk", sides=9, flat=True, jitter=0.08, top="team")
    m.tube([(0.8, 0, 0.5), (1.5, 0, 0.9), (1.6, 0, 1.3)], [0.25, 0.18, 0.12], "trunk_dark", sides=5, flat=True)
    with m.moved(at=(1.6, 0, 1.3)):
        for _ in m.around(3, 0):
            m.blade(0.9, 0.5, "team2", steps=2)


@hat
def tophat(m):
    brim(m, 1.55, "team_dark", 0.12)
    m.cyl(0.98, 1.55, "team", top_radius=1.15, sides=12, bevel=0.06)
    band(m, "team2", 0.16, 1.06, 0.34)
    props.bolt(m, 0.8, "gold", at=(0, -1.08, 0.95))
