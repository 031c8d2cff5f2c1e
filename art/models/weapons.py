"""Hand weapons and shots, in metres. The grip is the origin and the barrel points to the front, so they hang on
R_Hand_Prop as they are. The left hand finds its hold 0.42 before the grip: every weapon fits every clip."""
import props
from catalogue import model
from props import FRONT, SIDE


def weapon(name):
    return model("Weapons/" + name, low=True, budget=450, occlusion=0.2, ground=False, material="Figure")


def grip(m, reach, height):
    m.box((0.075, 0.1, 0.18), "rubber", at=(0, 0.0, -0.11), rot=(-14, 0, 0), bevel=0)
    m.marker("weaponTipLocator", (0, -reach, height))
    m.marker("rightHandLocator", (0, 0, 0))
    m.marker("leftHandLocator", (0, -0.42, 0.03))


def pipe(m, radius, start, length, color, height=0.12, end=None, x=0.0):
    m.cyl(radius, length, color, at=(x, -start, height), rot=FRONT, top_radius=end, sides=8, bevel=0)


@weapon("popgun")
def popgun(m):
    grip(m, 0.8, 0.12)
    m.ball((0.11, 0.27, 0.12), "team", at=(0, -0.1, 0.12), rings=4, sides=8)
    pipe(m, 0.06, 0.3, 0.3, "white")
    pipe(m, 0.065, 0.56, 0.12, "orange", end=0.11)
    pipe(m, 0.07, 0.68, 0.1, "plank", end=0.09)
    m.box((0.1, 0.2, 0.07), "team_dark", at=(0, -0.42, 0.02), bevel=0.02)
    m.cyl(0.1, 0.09, "gold", at=(-0.045, -0.18, -0.04), rot=SIDE, sides=8, bevel=0)


@weapon("carbine")
def carbine(m):
    grip(m, 0.98, 0.12)
    m.box((0.12, 0.46, 0.18), "team", at=(0, -0.12, 0.03), bevel=0.03)
    m.box((0.075, 0.13, 0.24), "steel_dark", at=(0, -0.2, -0.17), rot=(14, 0, 0), bevel=0)
    m.box((0.09, 0.24, 0.16), "wood", at=(0, 0.2, 0.01), taper=(1, 0.8), bevel=0.03)
    m.box((0.125, 0.3, 0.12), "wood", at=(0, -0.47, 0.04), bevel=0.035)
    pipe(m, 0.045, 0.58, 0.3, "steel")
    pipe(m, 0.07, 0.84, 0.14, "steel_dark")
    pipe(m, 0.05, 0.02, 0.22, "steel_dark", 0.25)


@weapon("scatter")
def scatter(m):
    grip(m, 0.9, 0.12)
    m.box((0.11, 0.8, 0.13), "wood", at=(0, -0.12, 0), bevel=0.035)
    pipe(m, 0.09, -0.02, 0.32, "team")
    m.lathe(
        [(0.06, 0), (0.07, 0.35), (0.19, 0.58), (0.14, 0.58), (0, 0.42)],
        "gold",
        at=(0, -0.3, 0.12),
        rot=FRONT,
        sides=10,
    )
    m.box((0.04, 0.06, 0.12), "steel", at=(0, 0.05, 0.16), rot=(-30, 0, 0), bevel=0)


@weapon("rattler")
def rattler(m):
    grip(m, 1.05, 0.07)
    m.box((0.23, 0.42, 0.26), "team", at=(0, -0.1, -0.04), bevel=0.06)
    m.cyl(0.15, 0.16, "olive", at=(-0.26, -0.05, 0.04), rot=SIDE, sides=8, bevel=0)
    m.box((0.07, 0.3, 0.07), "steel_dark", at=(0, -0.15, 0.24), bevel=0)
    with m.part("barrel", pivot=(0, -0.3, 0.07)), m.moved(at=(0, -0.3, 0.07), rot=FRONT):
        for _ in m.around(4, 0.075):
            m.cyl(0.042, 0.72, "steel", sides=5, bevel=0)
        for z, color in ((0.12, "steel_dark"), (0.6, "orange")):
            m.cyl(0.135, 0.08, color, at=(0, 0, z), sides=8, bevel=0)


@weapon("burner")
def burner(m):
    grip(m, 0.95, 0.1)
    m.ball((0.15, 0.28, 0.15), "team", at=(0, -0.08, 0.14), rings=4, sides=8)
    pipe(m, 0.05, 0.3, 0.4, "copper", 0.1)
    pipe(m, 0.08, 0.66, 0.22, "steel_dark", 0.1, 0.13)
    pipe(m, 0.09, 0.87, 0.03, "ember", 0.1)
    m.cyl(0.06, 0.05, "white", at=(0, -0.08, 0.28), sides=8, bevel=0)
    m.box((0.1, 0.18, 0.08), "wood", at=(0, -0.42, 0.0), bevel=0.02)


@weapon("needle")
def needle(m):
    grip(m, 1.3, 0.1)
    m.box((0.1, 0.8, 0.14), "team", at=(0, -0.1, 0.02), bevel=0.03)
    pipe(m, 0.04, 0.5, 0.72, "steel_light", 0.1, 0.025)
    for start in (0.62, 0.74, 0.86):
        pipe(m, 0.085, start, 0.045, "copper", 0.1)
    pipe(m, 0.05, -0.02, 0.34, "gold", 0.24, 0.075)
    m.ball(0.055, "lamp_blue", at=(0, -1.24, 0.1), rings=2, sides=6)


@weapon("lobber")
def lobber(m):
    grip(m, 0.85, 0.14)
    m.lathe(
        [(0, -0.2), (0.12, -0.12), (0.16, 0.1), (0.13, 0.55), (0.18, 0.7)],
        "team",
        at=(0, -0.02, 0.14),
        rot=FRONT,
        sides=10,
    )
    pipe(m, 0.17, 0.28, 0.08, "steel_dark", 0.14)
    m.ball((0.125, 0.17, 0.125), "cream", at=(0, -0.74, 0.14), rings=4, sides=8)
    m.box((0.08, 0.1, 0.14), "rubber", at=(0, -0.42, -0.1), bevel=0)


@weapon("jetpack")
def jetpack(m):
    """Hangs on the bone Shoulders."""
    for side in m.mirrored():
        m.lathe([(0.08, -0.34), (0.14, -0.24), (0.14, 0.12), (0, 0.32)], "team", at=(0.16, 0.38, 0), sides=8)
        m.prism([(0.25, -0.2), (0.62, -0.28), (0.55, -0.05), (0.25, 0.1)], 0.04, "white", at=(0, 0.38, 0), bevel=0)
        with m.part("Flames"):
            m.cyl(0.03, 1.2, "ember", at=(0.34, 0.38, -1.52), top_radius=0.2, sides=6, bevel=0)
        m.marker("JetL" if side > 0 else "JetR", (0.16, 0.38, -0.36))


def shot(name):
    return model("Projectiles/" + name, occlusion=0, ground=False)


shot("ball")(lambda m: m.ball(0.24, "team", rings=4, sides=8, fade=0.4))
shot("egg")(
    lambda m: m.lathe([(0, -0.24), (0.16, -0.16), (0.19, 0), (0.12, 0.2), (0, 0.28)], "cream", rot=FRONT, sides=8)
)
shot("anchor")(lambda m: props.anchor(m, 1.7, "gun", at=(0, -0.6, 0), rot=(-90, 0, 0)))


@shot("burr")
def burr(m):
    m.ball(0.34, "team", rings=5, sides=10)
    for pitch, count in ((0, 1), (50, 5), (95, 6), (140, 4)):
        for i in range(count):
            with m.moved(rot=(0, pitch, (i + pitch / 90) * 360 / count)):
                m.cyl(0.1, 0.2, "black", at=(0, 0, 0.31), top_radius=0.01, sides=4, bevel=0)


@shot("bomb")
def coconut(m):
    m.ball(0.45, "coconut", rings=4, sides=8, flat=True)
    m.cyl(0.47, 0.16, "team", at=(0, 0, -0.08), sides=8, bevel=0)
    m.tube([(0, 0, 0.4), (0, 0, 0.55), (0.12, 0, 0.68)], 0.05, "cream", sides=5)
    m.ball(0.13, "ember", at=(0.14, 0, 0.72), rings=3, sides=6)
