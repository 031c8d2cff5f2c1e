"""Vehicles and walkers, in home units like the buildings they guard."""
import math

import props
from catalogue import model
from props import FRONT, SIDE


def machine(name, folder="Machines", budget=2000):
    return model(f"{folder}/{name}", low=True, budget=budget, occlusion=0.5, ground=False)


def gun_rig(m, barrels, radius, length):
    """`Yaw` turns, `Pitch` tips, and each barrel has its `Tip`."""
    with m.part("Yaw"):
        m.cyl(radius * 2 + 0.12, 0.2, "steel_dark", sides=10, bevel=0.03)
    with m.part("Pitch", pivot=(0, 0, 0.3), parent="Yaw"):
        m.box((radius * 4 + 0.2, 0.55, 0.3), "team", at=(0, 0.05, 0.16), taper=0.8, bevel=0.06)
        for i, x in enumerate(barrels):
            m.cyl(radius, length, "gun", at=(x, -0.15, 0.3), rot=FRONT, sides=8, bevel=0)
            m.ring(radius * 1.5, radius * 0.8, 0.16, "orange", at=(x, -0.15 - length, 0.3), rot=FRONT, sides=8)
            m.marker(f"Tip{i}", (x, -0.25 - length, 0.3), "Pitch")
    m.marker("FX_Position", (0, 0, 0.3), "Yaw")


for name, *rig in (
    ("buggygun", (-0.12, 0.12), 0.06, 0.6),
    ("tankgun", (0,), 0.13, 0.95),
    ("gyrogun", (0,), 0.07, 0.45),
):
    model("Weapons/{}", [(name, *rig)], low=True, occlusion=0.3, ground=False)(gun_rig)


@machine("buggy")
def buggy(m):
    """A rowing boat on wheels."""
    props.hull(m, 2.2, 1.15, 0.55, "team", at=(0, 0, 0.25), bow=0.2)
    props.gunwale(m, 2.2, 1.15, 0.55, "white", at=(0, 0, 0.25), radius=0.07, bow=0.2)
    for side in m.mirrored():
        for name, y, radius in (("F", -0.6, 0.3), ("B", 0.6, 0.4)):
            with m.part(f"Wheel{name}{'L' if side > 0 else 'R'}", pivot=(0.66, y, radius)):
                props.wheel(m, radius, (0.66, y, radius))
        m.ball(0.11, "lamp", at=(0.26, -0.98, 0.78), rings=3, sides=6)
        m.tube([(0.3, 0.9, 0.7), (0.35, 1.15, 0.9), (0.35, 1.2, 1.25)], 0.07, "steel")
    m.marker("Gun1", (0, 0.15, 0.8))
    m.marker("FX_Position", (0, 0, 0.7))


@machine("tank")
def turtle_tank(m):
    m.ball((0.95, 1.1, 0.7), "team", at=(0, 0, 0.45), rings=3, sides=10, cut=(0, 0.95))
    m.lathe([(0.9, 0), (1.08, 0.08), (0.95, 0.2)], "cream", at=(0, 0, 0.32), sides=10)
    for _ in m.around(6, 0.76, start=30):
        m.cyl(0.27, 0.1, "team_dark", at=(0, 0, 0.8), rot=(48, 0, 0), top_radius=0.2, sides=6, bevel=0)
    m.ball((0.33, 0.4, 0.28), "olive", at=(0, -1.22, 0.48), rings=4, sides=8)
    for _ in m.mirrored():
        m.box((0.42, 1.9, 0.42), "rubber", at=(0.75, 0, 0), bevel=0.14)
        m.ball(0.09, "lamp", at=(0.17, -1.46, 0.62), rings=2, sides=6)
        for y in (-0.6, 0, 0.6):
            m.cyl(0.14, 0.05, "steel", at=(0.95, y, 0.2), rot=SIDE, sides=6, bevel=0)
    m.marker("Gun1", (0, 0, 1.08))
    m.marker("FX_Position", (0, 0, 0.7))


@machine("gyro")
def gyrocopter(m):
    m.lathe(
        [(0, 0), (0.4, 0.2), (0.52, 0.7), (0.36, 1.25), (0.1, 1.6), (0.07, 2.3)],
        "team",
        at=(0, -0.85, 0.7),
        rot=(-86, 0, 0),
        sides=10,
    )
    m.ball((0.36, 0.42, 0.34), "glass", at=(0, -0.45, 0.92), rings=4, sides=8)
    m.box((0.08, 0.4, 0.55), "white", at=(0, 1.35, 0.8), taper=(1, 0.5), bevel=0.02)
    m.box((1.7, 0.35, 0.08), "white", at=(0, -0.05, 0.62), bevel=0.03)
    m.cyl(0.1, 0.4, "steel_dark", at=(0, 0, 1.15), sides=6, bevel=0)
    for side in m.mirrored():
        m.tube([(0.42, -0.8, 0.15), (0.42, -0.6, 0.05), (0.42, 0.5, 0.05)], 0.05, "steel", sides=5)
        m.box((0.06, 0.3, 0.4), "steel_dark", at=(0.42, -0.1, 0.05), rot=(0, -12, 0), bevel=0)
        m.marker("Gun1" if side > 0 else "Gun2", (0.75, -0.1, 0.2))
    with m.part("Rotor", pivot=(0, 0, 1.55)):
        m.ball(0.15, "gold", at=(0, 0, 1.58), rings=3, sides=6)
        for _ in m.around(3, 0):
            m.box((0.22, 1.1, 0.04), "navy", at=(0, -0.6, 1.54), bevel=0)
            m.box((0.23, 0.3, 0.045), "orange", at=(0, -1.3, 1.54), bevel=0)
    m.marker("FX_Position", (0, 0, 0.7))


def pincer(m, color):
    """Opens to the front."""
    m.ball((0.26, 0.34, 0.28), color, at=(0, -0.2, 0), rings=4, sides=8)
    for z, size in ((1, 1.0), (-1, 0.75)):
        m.tube(
            [(0, -0.35, 0.1 * z), (0, -0.62, 0.22 * z), (0, -0.9, 0.06 * z)], [0.19 * size, 0.15 * size, 0.03], color
        )


@machine("MECH_WEAPON_Claw_RED", "Weapons")
def claw(m):
    with m.part("Yaw"), m.part("Pitch", parent="Yaw"):
        pincer(m, "red")
        m.cyl(0.07, 0.35, "gold", at=(0, -0.4, 0), rot=FRONT, sides=6, bevel=0)
    m.marker("Tip0", (0, -0.8, 0), "Pitch")
    m.marker("FX_Position", (0, -0.2, 0), "Yaw")


@machine("MECH_WEAPON_Hose_BLU", "Weapons")
def hose(m):
    with m.part("Yaw"), m.part("Pitch", parent="Yaw"):
        m.cyl(0.26, 0.3, "blue", at=(-0.15, 0, 0), rot=SIDE, sides=10, bevel=0.05)
        m.lathe([(0.12, 0), (0.13, 0.3), (0.07, 0.6), (0.13, 0.7)], "gold", at=(0, -0.15, 0), rot=FRONT, sides=8)
    m.marker("Tip0", (0, -0.9, 0), "Pitch")
    m.marker("FX_Position", (0, -0.2, 0), "Yaw")


def latches(m, wrist, turret):
    for side, s in ((1, "L"), (-1, "R")):
        m.marker(f"{s}_Wrist_Prop", (side * wrist[0], *wrist[1:]), "Body")
        m.marker(f"{s}_Turret", (side * turret[0], *turret[1:]), "Body")
    m.marker("FX_Position", (0, 0, turret[2] - 0.3), "Body")


def walker_clips(m, legs, crouch, stride):
    """`legs` are the parts that step; `crouch` is how far the body sinks when it sleeps or falls."""

    def stepping(t, lift):
        return {
            leg: (0, 0, 0, 0, max(0.0, math.sin(math.tau * (t + i % 2 / 2))) * lift, 0) for i, leg in enumerate(legs)
        }

    def strafe(way):
        def pose(t):
            body = (0, 0, way * -4 + math.sin(t * math.tau) * 3, 0, math.sin(t * 2 * math.tau) * crouch * 0.06, 0)
            return {**stepping(t, crouch * 0.4), "Body": body, "GameRoot": (0, 0, 0, way * stride * t, 0, 0)}

        return pose

    def sunk(share):
        return {"Body": (18 * share, 0, 0, 0, -crouch * share, 0)}

    def rearing(t):
        rise = math.sin(math.pi * t) ** 0.6 if 0 < t < 1 else 0
        return {"Body": (-22 * rise, 0, math.sin(t * 40) * 3 * rise, 0, crouch * 0.3 * rise, 0)}

    def falling(t):
        drop = min(1.0, max(0.0, t - 0.55) * 5)
        return {"Body": (20 * drop, math.sin(t * 30) * 12 * (1 - drop), 16 * drop, 0, -crouch * drop, 0)}

    m.clip(
        "idle",
        2.0,
        lambda t: {
            **stepping(0, 0),
            "Body": (0, math.sin(t * math.tau) * 4, 0, 0, math.sin(t * 2 * math.tau) * crouch * 0.05, 0),
        },
    )
    m.clip("asleep", 1.0, lambda t: sunk(1), steps=1)
    m.clip("spawn", 1.6, lambda t: sunk((1 - t) ** 2 * math.cos(t * 7)), steps=16, loop=False)
    m.clip("strafe_l", 0.7, strafe(1))
    m.clip("strafe_r", 0.7, strafe(-1))
    m.clip("roar", 1.4, rearing, steps=28, loop=False)
    m.clip(
        "taunt",
        1.2,
        lambda t: {**stepping(t * 3, crouch * 0.4), "Body": (0, 0, math.sin(t * 3 * math.tau) * 9)},
        steps=24,
        loop=False,
    )
    m.clip("die", 2.2, falling, steps=32, loop=False)


def crab(m, shell):
    legs = []
    with m.part("GameRoot"), m.part("Body", pivot=(0, 0, 0.9), parent="GameRoot"):
        m.ball((1.0, 0.75, 0.5), shell, at=(0, 0, 0.95), rings=3, sides=12, cut=(0, 1))
        m.ball((1.02, 0.78, 0.35), "cream", at=(0, 0, 0.95), rings=2, sides=12, cut=(-1, 0))
        m.box((0.6, 0.12, 0.14), "ember", at=(0, -0.72, 0.8), bevel=0)
        for _ in m.mirrored():
            m.cyl(0.06, 0.4, "steel", at=(0.28, -0.45, 1.25), sides=6, bevel=0)
            m.ball(0.17, "white", at=(0.28, -0.47, 1.72), rings=4, sides=8)
            m.ball(0.08, "oil", at=(0.26, -0.6, 1.74), rings=3, sides=6)
            m.cyl(0.13, 0.5, "copper", at=(0.3, 0.4, 1.25), top_radius=0.17, sides=8, bevel=0, top="oil")
            m.tube([(0.8, -0.25, 0.9), (1.25, -0.4, 0.8), (1.15, -0.75, 0.85)], 0.12, "steel_dark")
    for side in m.mirrored():
        for i, y in enumerate((-0.05, 0.3, 0.62)):
            legs.append(f"Leg{'L' if side > 0 else 'R'}{i}")
            with m.part(legs[-1], pivot=(0.7, y, 0.85), parent="GameRoot"):
                m.tube([(0.6, y * 0.7, 0.8), (1.25, y * 1.3, 0.95)], 0.09, "steel_dark", sides=5)
                m.tube(
                    [(1.22, y * 1.3, 1.02), (1.5, y * 1.5, 0.55), (1.45, y * 1.55, 0)],
                    [0.13, 0.14, 0.04],
                    shell,
                    sides=5,
                )
    return legs


@machine("mech_crab")
def rustclaw(m):
    walker_clips(m, crab(m, "brick"), 0.45, 0.7)
    latches(m, (1.15, -0.75, 0.85), (0.7, 0, 1.45))


@machine("pet_crab")
def pet_crab(m):
    """In metres, as it runs with the squad."""
    with m.moved(scale=0.32):
        legs = crab(m, "team")
        for _ in m.mirrored():
            with m.part("Body"), m.moved(at=(1.15, -0.75, 0.85)):
                pincer(m, "team")
        m.marker("weaponTipLocator", (0, -0.9, 0.85), "Body")
    walker_clips(m, legs, 0.14, 0.5)


@machine("mech_heron")
def iron_heron(m):
    with m.part("GameRoot"), m.part("Body", pivot=(0, 0, 1.2), parent="GameRoot"):
        m.ball((0.6, 0.8, 0.48), "steel_light", at=(0, 0.15, 1.3), rings=5, sides=10)
        m.tube(
            [(0, -0.4, 1.4), (0, -0.75, 1.6), (0, -0.5, 1.9), (0, -0.6, 2.15)],
            [0.24, 0.17, 0.14, 0.14],
            "white",
            sides=8,
        )
        m.ball((0.24, 0.3, 0.23), "white", at=(0, -0.68, 2.2), rings=4, sides=8)
        m.cyl(0.13, 0.75, "orange", at=(0, -0.88, 2.18), rot=(100, 0, 0), top_radius=0.02, sides=6, bevel=0)
        m.tube([(0, -0.7, 2.4), (0, -0.3, 2.5), (0, 0.05, 2.35)], [0.1, 0.08, 0.02], "navy", sides=5)
        for _ in m.mirrored():
            m.ball(0.07, "lamp_red", at=(0.19, -0.8, 2.26), rings=2, sides=6)
            m.ball((0.2, 0.85, 0.38), "blue", at=(0.56, 0.4, 1.4), rot=(14, -18, -8), rings=4, sides=8)
    for side in m.mirrored():
        with m.part("LegL" if side > 0 else "LegR", pivot=(0.3, 0.1, 1.0), parent="GameRoot"):
            m.tube([(0.3, 0.1, 1.1), (0.36, 0.35, 0.55), (0.38, 0.05, 0.05)], 0.08, "orange")
            m.ball(0.14, "navy", at=(0.36, 0.35, 0.55), rings=3, sides=6)
            for turn in (-35, 0, 35):
                with m.moved(at=(0.38, 0.1, 0), rot=(0, 0, turn)):
                    m.box((0.12, 0.55, 0.1), "orange", at=(0, -0.22, 0), bevel=0)
    walker_clips(m, ["LegL", "LegR"], 0.7, 0.7)
    latches(m, (0.88, -0.2, 1.2), (0.45, 0.2, 1.9))
