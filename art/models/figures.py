"""Rigs, bodies and heads. A figure is one body, one head and one hat, all skinned to the same bones."""
import people
import props
from catalogue import model
from props import FRONT, SIDE

BULK = {"slim": 0.88, "female": 0.92, "heavy": 1.0, "tank": 1.18}
BODIES = list(BULK.items())
COAT, COAT_DARK = "#4b5268", "#343a4a"


def body_part(path, each=None, budget=0):
    return model("Characters/" + path, each, low=True, budget=budget, occlusion=0.2, ground=False)


@model("Characters/rig_{}", [(name,) for name in BULK], occlusion=0, ground=False)
def rig(m):
    """All bones, and a speck of mesh inside the hips that carries their list."""
    m.skeleton(people.BONES)
    with m.on("Root"):
        m.box((0.01, 0.01, 0.01), "black", at=(0, 0, 0.62), bevel=0)


def trunk(m, bulk, chest, belly, belt):
    with m.on("Spine"):
        m.box((0.47 * bulk, 0.36 * bulk, 0.26), belly, at=(0, 0, 0.7), taper=(1.14, 1.05), bevel=0.07)
        m.box((0.54 * bulk, 0.42 * bulk, 0.09), belt, at=(0, 0, 0.69), bevel=0.03)
        m.box((0.13, 0.05, 0.11), "gold", at=(0, -0.21 * bulk, 0.68), bevel=0)
    with m.on("Shoulders"):
        m.box((0.6 * bulk, 0.42 * bulk, 0.34), chest, at=(0, 0, 0.84), taper=(1.04, 0.86), bevel=0.09)


def collar(m, color):
    m.lathe([(0.27, -0.05), (0.25, 0.06), (0.12, 0.08)], color, at=(0, 0, 1.13), sides=10)


def buttons(m, bulk):
    for _ in () if m.low else m.mirrored():
        for z, out in ((0.92, 0.2), (1.04, 0.187)):
            m.cyl(0.035, 0.03, "gold", at=(0.1, -out * bulk, z), rot=FRONT, sides=6, bevel=0)


@body_part("{}_outfit1", BODIES, 1600)
def deckhand(m, bulk):
    """A sailor's shirt, a neckerchief and a bedroll."""
    m.skeleton(people.BONES)
    people.legs(m, "khaki", "boot", "team", bulk)
    people.arms(m, "team", "khaki", None, bulk)
    trunk(m, bulk, "team", "team", "boot")
    with m.on("Shoulders"):
        for z in (0.88, 0.98):
            m.box((0.46 * bulk, 0.425 * bulk, 0.04), "petal_white", at=(0, 0, z), bevel=0)
        collar(m, "team2")
        m.prism([(0, -0.13), (0.09, 0.04), (-0.09, 0.04)], 0.05, "team2", at=(0, -0.23 * bulk, 1.08), bevel=0)
        m.box((0.42, 0.2, 0.34), "khaki", at=(0, 0.29 * bulk, 0.76), bevel=0.06)
        m.cyl(0.09, 0.52, "team2", at=(-0.26, 0.31 * bulk, 1.14), rot=SIDE, sides=8, bevel=0)


@body_part("{}_outfit2", BODIES, 1600)
def boatswain(m, bulk):
    """Shoulder plates, a bandolier and a life ring on the back."""
    m.skeleton(people.BONES)
    people.legs(m, "khaki_dark", "boot", "steel_light", bulk)
    people.arms(m, "team", "team_dark", "team2", bulk, sleeve="petal_white")
    trunk(m, bulk, "team", "team_dark", "boot")
    with m.on("Shoulders"):
        collar(m, "team_dark")
        m.box((0.09, 0.44 * bulk, 0.52), "boot", at=(-0.2, 0, 0.82), rot=(0, 48, 0), bevel=0)
        props.star(m, 0.085, "gold", depth=0.05, at=(-0.13, -0.2 * bulk, 1.06))
        m.ring(0.26, 0.12, 0.12, "petal_white", at=(0, 0.21 * bulk + 0.06, 0.96), rot=FRONT, sides=8)


@body_part("{}_outfit3", BODIES, 1700)
def legend(m, bulk):
    """A captain's coat with gold on its shoulders, and a cape."""
    m.skeleton(people.BONES)
    people.legs(m, "petal_white", "black", "gold", bulk)
    people.arms(m, "team", "petal_white", "gold", bulk)
    trunk(m, bulk, "team", "team", "team2")
    with m.on("Shoulders"):
        collar(m, "gold")
        buttons(m, bulk)
        m.box((0.1, 0.05, 0.2), "petal_white", at=(0, -0.2 * bulk, 0.94), taper=(1.5, 1), bevel=0)
        m.box(
            (0.86 * bulk, 0.07, 0.8),
            "team_dark",
            at=(0, 0.21 * bulk + 0.2, 0.38),
            rot=(13, 0, 0),
            taper=(0.62, 1),
            bevel=0.025,
        )
        props.star(m, 0.15, "gold", depth=0.04, at=(0, 0.21 * bulk + 0.15, 0.8), rot=(13, 0, 0))


@body_part("{}_toll", BODIES, 1350)
def tollman(m, bulk):
    """Dark cloth and brass. The element shows on scarf, arm bands and belt only."""
    m.skeleton(people.BONES)
    people.legs(m, COAT, "black", COAT_DARK, bulk)
    people.arms(m, COAT, "petal_white", None, bulk)
    trunk(m, bulk, COAT, COAT, "team")
    with m.on("Shoulders"):
        collar(m, "team")
        buttons(m, bulk)
        m.box((0.42, 0.17, 0.34), "boot", at=(0, 0.28 * bulk, 0.78), bevel=0)
    for side in m.mirrored():
        with m.on("L_Arm" if side > 0 else "R_Arm"):
            m.cyl(0.14 * bulk, 0.09, "team", at=(0.405, 0.01, 0.88), rot=(-5, -13, 0), sides=8, bevel=0)
            m.box((0.2, 0.24, 0.05), "gold", at=(0.35, 0, 1.04 + 0.13 * bulk), rot=(0, 18, 0), bevel=0)


def face(m, skin, hair, jaw, frown):
    """Clear eyes and nothing that shades them: the face must read on a card 100 pixels wide."""
    m.ball((1, 0.96, 1), skin, rings=6, sides=12)
    m.box((1.3 * jaw, 1.15, 0.72), skin, at=(0, -0.22, -0.92), taper=(1.22, 1.1), bevel=0.26)
    m.ball((0.2 * jaw, 0.2, 0.17 * jaw), skin, at=(0, -1.0, -0.2), rings=3, sides=6, fade=0.4)
    for _ in m.mirrored():
        m.ball((0.25, 0.1, 0.28), "white", at=(0.39, -0.87, 0.08), rot=(0, 0, 18), rings=4, sides=8, fade=0)
        m.ball((0.16, 0.09, 0.21), "black", at=(0.36, -0.945, 0.07), rot=(0, 0, 18), rings=3, sides=8, fade=0)
        m.box((0.5, 0.16, 0.13 * jaw), hair, at=(0.4, -0.88, 0.35), rot=(0, -frown, 18), bevel=0)
        if not m.low:
            m.box((0.08, 0.04, 0.09), "lamp", at=(0.3, -1.04, 0.1), bevel=0)
            m.ball((0.14, 0.2, 0.26), skin, at=(1.0, 0.0, -0.08), rings=2, sides=5)
    m.prism(
        [(-0.36, 0.08), (-0.18, -0.13), (0.18, -0.13), (0.36, 0.08)],
        0.12,
        "#7c3a30",
        at=(0, -0.83, -0.56),
        bevel=0,
        fade=0,
    )
    m.prism(
        [(-0.28, 0.05), (-0.21, -0.04), (0.21, -0.04), (0.28, 0.05)],
        0.16,
        "white",
        at=(0, -0.83, -0.555),
        bevel=0,
        fade=0,
    )
    m.ball((1.1, 1.08, 1.1), hair, at=(0, 0.05, 0.02), rot=(-32, 0, 0), rings=3, sides=12, cut=(0.02, 1))


def beard(m, hair):
    m.box((1.35, 0.95, 0.62), hair, at=(0, -0.46, -1.3), taper=(1.25, 1.05), bevel=0.24)
    for _ in m.mirrored():
        m.box((0.3, 0.6, 0.7), hair, at=(0.78, -0.36, -0.8), rot=(0, 10, 0), bevel=0)


def moustache(m, hair):
    for _ in m.mirrored():
        m.tube(
            [(0, -1.0, -0.36), (0.38, -0.98, -0.46), (0.68, -0.86, -0.36), (0.8, -0.8, -0.14)],
            [0.1, 0.16, 0.11, 0.03],
            hair,
            sides=5,
        )


def whiskers(m, hair):
    for _ in m.mirrored():
        m.ball((0.26, 0.36, 0.46), hair, at=(0.86, -0.36, -0.45), rings=3, sides=6)


def glasses(m, _):
    for _ in m.mirrored():
        m.ring(0.4, 0.08, 0.08, "gold", at=(0.41, -1.0, 0.08), rot=(90, 0, 14), sides=8)


def freckles(m, _):
    for _ in m.mirrored():
        with m.moved(at=(0.5, -0.865, -0.26), rot=(8, 0, 22)):  # flat, so that the ink line leaves it alone
            m.faces(
                [[(-0.13, 0, 0), (-0.07, 0, -0.07), (0.07, 0, -0.07), (0.13, 0, 0), (0.07, 0, 0.07), (-0.07, 0, 0.07)]],
                "#f59a82",
            )


def pony_tail(m, hair):
    m.tube([(0, 0.95, 0.2), (0, 1.6, 0.1), (0, 1.8, -0.8), (0, 1.6, -1.5)], [0.2, 0.42, 0.34, 0.06], hair)
    bob(m, hair)


def bob(m, hair):
    for _ in m.mirrored():
        m.ball((0.36, 0.75, 0.78), hair, at=(0.86, 0.2, -0.2), rings=3, sides=6)


def plaits(m, hair):
    for _ in m.mirrored():
        m.tube(
            [(0.85, 0.2, 0.1), (1.35, 0.1, -0.3), (1.45, -0.05, -0.9), (1.35, -0.15, -1.3)],
            [0.25, 0.36, 0.26, 0.06],
            hair,
            sides=5,
        )


def buns(m, hair):
    for _ in m.mirrored():
        m.ball(0.5, hair, at=(1.15, 0.2, 0.05), rings=3, sides=7)


FAIR, ROSY, TAN, BROWN = "skin", "#f7c4a2", "#d4925f", "skin_dark"
GINGER, BLOND, GREY, RAVEN = "#d2602c", "#eab545", "#e3e3ea", "#33303f"
HEADS = [
    ("slim_head1", TAN, BLOND, 0.85, -4, [freckles]),
    ("slim_head2", ROSY, GINGER, 0.85, 2, [freckles]),
    ("slim_head3", BROWN, RAVEN, 0.9, 10, []),
    ("slim_head4", FAIR, "hair", 0.9, 4, [glasses]),
    ("female_head1", FAIR, GINGER, 0.8, 6, [pony_tail, freckles]),
    ("female_head2", ROSY, GREY, 0.8, -4, [buns, glasses]),
    ("female_head3", BROWN, RAVEN, 0.8, 8, [buns]),
    ("female_head4", ROSY, BLOND, 0.8, 2, [plaits]),
    ("heavy_head1", TAN, "hair", 1.0, 8, [whiskers]),
    ("heavy_head2", ROSY, GREY, 1.0, 4, [moustache]),
    ("heavy_head3", TAN, BLOND, 1.0, 12, [moustache, whiskers]),
    ("heavy_head4", BROWN, RAVEN, 1.0, 8, [beard]),
    ("tank_head1", BROWN, RAVEN, 1.15, 6, [whiskers]),
    ("tank_head2", FAIR, GINGER, 1.15, 12, [beard]),
    ("tank_head3", TAN, RAVEN, 1.15, 14, []),
    ("tank_head4", TAN, "hair", 1.15, 4, [beard]),
    ("juna_head", TAN, RAVEN, 0.8, 3, [plaits, freckles]),
    ("tock_head", ROSY, GREY, 0.85, -8, [glasses, moustache]),
    ("grabwick_head", "#f0a592", GREY, 1.2, 24, [whiskers, moustache]),
]


@body_part("{}", HEADS, 750)
def head(m, skin, hair, jaw, frown, features):
    m.skeleton(people.BONES)
    with m.on("Neck"):
        m.cyl(0.11, 0.14, skin, at=(0, 0.01, 1.1), sides=6, bevel=0)
    with people.on_head(m):
        face(m, skin, hair, jaw, frown)
        for feature in features:
            feature(m, hair)
