"""The clips that all people share, in one file without a mesh.

Poses are in the file's frame: x to the figure's left, y up, z to the front. Feet and hands are placed and the limbs
bent to reach them, so a foot on the ground stands still while GameRoot travels."""
import math

from mathutils import Euler, Quaternion, Vector

from catalogue import model
from people import BONES

ANKLE = BONES["L_Foot"][0][2]
STILL = ("GameRoot", "Camera_Prop", "rootPosition")


def rest(bone):
    x, y, z = BONES[bone][0]
    return Vector((x, z, -y))


def turned(value):
    return Euler([math.radians(a) for a in value[:3]], "ZXY").to_quaternion()


def wave(t, times=1):
    return math.sin(t * times * math.tau)


def ramp(t, start, end):
    """Rises smoothly from 0 at `start` to 1 at `end`."""
    x = min(1.0, max(0.0, (t - start) / (end - start)))
    return x * x * (3 - 2 * x)


def swell(t, start, peak, end):
    return ramp(t, start, peak) - ramp(t, peak, end)


def bend(pose, bones, parent, target, pole, end):
    """Bends a limb of three bones so that the last lies on `target`, seen from `parent`, and is turned as `end`."""
    top, middle, tip = map(rest, bones)
    upper, lower, way = middle - top, tip - middle, target - (top - rest(parent))
    distance = min(way.length, (upper.length + lower.length) * 0.995)
    way.normalize()
    along = (upper.length_squared + distance**2 - lower.length_squared) / (2 * distance)
    pole = (pole - way * pole.dot(way)).normalized()
    joint = way * along + pole * math.sqrt(max(0, upper.length_squared - along**2))
    first = upper.rotation_difference(joint)
    second = lower.rotation_difference(first.inverted() @ (way * distance - joint))
    pose.update(zip(bones, (first, second, (first @ second).inverted() @ end)))


def hand(pose, side, target, turn=Quaternion()):
    pole = Vector((0.75 if side == "L" else -0.75, -1, -0.25))
    bend(pose, [f"{side}_{bone}" for bone in ("Arm", "Forearm", "Hand")], "Shoulders", Vector(target), pole, turn)
    return pose


def grip(pose, right, gun):
    """Puts the right hand at `right`, seen from the shoulders, and the left on the weapon's fore-end."""
    hand(pose, "R", right, gun)
    return hand(pose, "L", Vector(right) + gun @ Vector((0, 0.03, 0.42)), gun)


def carry(pose, bob=0.0):
    return grip(pose, (-0.19, -0.25 + bob, 0.25), turned((22, 46, 0)))


def aim(pose, kick=0.0):
    """Points the weapon and the face straight ahead, however the trunk is turned."""
    back = (turned(pose["Root"]) @ turned(pose["Spine"]) @ turned(pose["Shoulders"])).inverted()
    pose["Head"] = back @ turned((2, 0, 6))
    return grip(pose, (-0.15, -0.1 + kick * 0.012, 0.27 - kick * 0.06), back @ turned((-kick * 5, 0, 0)))


# How weapons are held: rifles at the cheek, shotguns and launchers at the hip, hoses low and across.
HOLDS = {"rifle": ((-0.15, -0.1, 0.27), (0, 0, 0)), "hip": ((-0.27, -0.37, 0.13), (-4, 4, 0)),
         "hose": ((-0.1, -0.43, 0.25), (-3, 0, 24))}


def held(way):
    """Differs from the others in the arms alone, for a layer that is added to whatever the legs do."""
    def pose(t):
        result = stand(trunk(4, -30, 0, 0.07, 6, 8), 0.15, 0.19)
        back = (turned(result["Root"]) @ turned(result["Spine"]) @ turned(result["Shoulders"])).inverted()
        hands, tilt = HOLDS[way]
        return grip(result, hands, back @ turned(tilt))

    return pose


def foot(pose, side, x, z, lift=0.0, yaw=0.0, pitch=0.0):
    """Places a foot over the ground at x, z from GameRoot."""
    back = turned(pose["Root"]).inverted()
    target = back @ (Vector((x, ANKLE + lift, z)) - rest("Root") - Vector(pose["Root"][3:]))
    knee = back @ turned((0, yaw, 0)) @ Vector((0, 0.2, 1))
    bend(
        pose,
        [f"{side}_{bone}" for bone in ("Thigh", "Calf", "Foot")],
        "Root",
        target,
        knee,
        back @ turned((pitch, yaw, 0)),
    )


def stand(pose, step=0.04, wide=0.2, lift=0.0):
    foot(pose, "L", wide, step, lift, 8)
    foot(pose, "R", -wide, -step, lift, -18)
    return pose


def trunk(pitch=0.0, yaw=0.0, roll=0.0, drop=0.02, lean=0.0, twist=0.0, back=0.0):
    return {
        "Root": (pitch, yaw, roll, 0, -drop, -back),
        "Spine": (lean, twist, 0),
        "Shoulders": (lean / 3, twist, 0),
        "Head": (-pitch - lean, -yaw - 2 * twist, 0),
    }


def idle(t):
    pose = trunk(0, -12, wave(t) * 1.2, 0.025 - wave(t, 2) * 0.006, 2 + wave(t, 2), 4)
    pose["Head"] = (-3, 6 + wave(t) * 9, 0)
    return carry(stand(pose), wave(t, 2) * 0.008)


def shooting(drop, shots):
    def pose(t):
        kick = math.exp(-(t * shots % 1) * 5) if shots else 0.15 + wave(t) * 0.1
        return aim(stand(trunk(4, -30, 0, drop, 6 - kick * 4, 8), 0.15, 0.19), kick)

    return pose


def gait(heading, stride, stance, lift, aiming, lean):
    """One double step of `stride` metres towards `heading` (0 ahead, 90 left); a foot is down for the share `stance`."""
    way = Vector((math.sin(math.radians(heading)), 0, math.cos(math.radians(heading))))
    hips = {0: 0, 180: 0, 90: 42, -90: -55}[heading]
    reach, flying = stride * stance / 2, stance < 0.5

    def pose(t):
        bounce = math.cos((t - stance / 2) * 2 * math.tau) * (0.03 if flying else -0.012)
        sway = math.cos(t * math.tau) * 8
        twist = (-14 - hips + sway) / 2 if aiming else sway * 0.8
        result = trunk(lean * way.z, hips - sway, -lean * way.x * 0.5, 0.06 + bounce, 4, twist)
        for side, x, phase in (("L", 0.16, t % 1), ("R", -0.16, (t + 0.5) % 1)):
            air = max(0.0, (phase - stance) / (1 - stance))
            along = (
                reach * (1 - 2 * phase / stance)
                if not air
                else -reach * math.cos(air * math.pi) * (1 + 0.5 * math.sin(air * math.pi))
            )
            place = turned((0, hips, 0)) @ Vector((x, 0, 0)) + way * along
            foot(
                result,
                side,
                place.x,
                place.z,
                lift * math.sin(air**0.8 * math.pi),
                hips,
                wave(air) * lift * 150 * way.z,
            )
        result["GameRoot"] = (0, 0, 0, *(way * stride * t))
        return aim(result) if aiming else carry(result, 0.04 - bounce)

    return pose


def reload(t):
    lowered = ramp(t, 0, 0.2) - ramp(t, 0.8, 1)
    pose = stand(trunk(4, -30, 0, 0.07, 6, 8), 0.15, 0.19)
    pose["Head"] = (-8 + 26 * lowered, 12, 0)
    right, gun = Vector((-0.15, -0.1 - 0.1 * lowered, 0.27)), turned((-12 - 28 * lowered, 14 + 20 * lowered, 0))
    hand(pose, "R", right, gun)
    fore = right + gun @ Vector((0, 0.03, 0.42))
    return hand(pose, "L", fore.lerp(Vector((0.3, -0.42, 0.12)), swell(t, 0.15, 0.42, 0.7)), gun)


def flinch(force):
    def pose(t):
        k = swell(t, 0, 0.18, 1) * force
        result = stand(trunk(4 - 12 * k, -30, 4 * k, 0.07, 6 - 14 * k, 8, 0.08 * k), 0.15, 0.19)
        result["Head"] = (-10 - 10 * k, 14, 10 * k)
        return grip(result, (-0.15, -0.1 + 0.06 * k, 0.27), turned((-12 - 18 * k, 14, 0)))

    return pose


def arms_out(pose, spread, forward=0.0):
    for side, s in (("L", 1), ("R", -1)):
        pose[f"{side}_Arm"], pose[f"{side}_Forearm"] = (-forward, 0, s * spread), (-15, 0, s * 15)
    return pose


def fall(way, spins=0):
    """Falls over like a skittle, backwards (-1) or forwards (1), bounces once and lies still."""

    def pose(t):
        down, hop = ramp(t, 0.05, 0.5), swell(t, 0, 0.2, 0.5) * 0.25 + swell(t, 0.5, 0.62, 0.76) * 0.07
        legs = swell(t, 0.3, 0.58, 0.95) * 45
        body = turned((way * 86 * down, 0, 0)) @ turned((0, spins * 360 * ramp(t, 0, 0.55), 0))
        angles = [math.degrees(a) for a in body.to_euler("ZXY")]
        result = {
            "Root": (*angles, 0, hop - 0.36 * down, way * 0.45 * down),
            "Head": (-way * 10 * down, 25 * ramp(t, 0.6, 0.9), 0),
        }
        for side, s in (("L", 1), ("R", -1)):
            result[f"{side}_Thigh"] = (way * legs, 0, s * 14 * down)
            result[f"{side}_Calf"] = (legs * 0.6, 0, 0)
        return arms_out(result, 20 + 70 * ramp(t, 0, 0.3), -way * legs)

    return pose


def land(t):
    """Drops in from above."""
    air, squat = 1 - min(1.0, t / 0.35) ** 2, swell(t, 0.3, 0.48, 1)
    return carry(
        stand(trunk(16 * squat, -12, 0, 0.025 + 0.2 * squat - 2.0 * air, 10 * squat, 4), lift=2.1 * air), 0.1 * air
    )


def throw(t):
    wind, out = swell(t, 0, 0.4, 0.6), swell(t, 0.4, 0.58, 1)
    pose = carry(stand(trunk(12 * out - 8 * wind, 25 * wind - 30 * out, 0, 0.06, 6 * out), 0.1))
    return hand(pose, "L", (0.3 + 0.15 * wind, -0.2 + 0.6 * wind + 0.3 * out, 0.3 - 0.55 * wind + 0.3 * out))


def brandish(t):
    """Shakes the weapon over the head."""
    up = ramp(t, 0, 0.2) - ramp(t, 0.8, 1)
    pose = stand(trunk(-6 * up, -10, wave(t, 3) * 4 * up, 0.04 + 0.02 * wave(t, 6) * up), wide=0.23)
    hand(
        pose,
        "R",
        (-0.19 - 0.4 * up, -0.25 + up * (0.62 + 0.06 * wave(t, 4)), 0.25 - 0.1 * up),
        turned((22 - 100 * up, 46 - 46 * up, 0)),
    )
    return hand(pose, "L", (0.38, -0.33, 0.08))


def special(t):
    squat, leap = swell(t, 0, 0.2, 0.35) + swell(t, 0.65, 0.78, 1), swell(t, 0.22, 0.48, 0.72)
    pose = stand(trunk(10 * squat - 8 * leap, -10, 0, 0.03 + 0.17 * squat - 0.5 * leap), wide=0.22, lift=0.62 * leap)
    return grip(pose, (-0.18, -0.22 + 0.3 * leap, 0.27), turned((15 - 80 * leap, 40 - 20 * leap, 0)))


def present(t):
    """For cards and menus: weapon up, chin up."""
    pose = stand(trunk(0, 10, 0, 0.015, wave(t) - 2, 6), -0.02)
    pose["Head"] = (2, -16 + wave(t) * 3, 4)
    return grip(pose, (-0.21, -0.33 + wave(t) * 0.008, 0.27), turned((-22, 66, 0)))


def shown(way):
    """The same for menus."""
    right, gun = {"hip": ((-0.26, -0.36, 0.17), (-8, 24, 0)), "hose": ((-0.16, -0.46, 0.24), (10, 50, 10))}[way]

    def pose(t):
        result = stand(trunk(0, 10, 0, 0.015, wave(t) - 2, 6), -0.02)
        result["Head"] = (2, -16 + wave(t) * 3, 4)
        return grip(result, (right[0], right[1] + wave(t) * 0.008, right[2]), turned(gun))

    return pose


def salute(t):
    pose = present(0)
    up = ramp(t, 0, 0.25) - ramp(t, 0.75, 1)
    fore = Vector((-0.21, -0.33, 0.27)) + turned((-22, 66, 0)) @ Vector((0, 0.03, 0.42))
    return hand(
        pose,
        "L",
        fore.lerp(Vector((0.55 + wave(t, 3) * 0.08, 0.42, 0.15)), up),
        turned((-22, 66, 0)).slerp(turned((0, 0, 160)), up),
    )


def cheer(t):
    hop = max(0.0, wave(t))
    pose = stand(trunk(0, 0, wave(t) * 2, 0.02 + max(0.0, -wave(t)) * 0.1 - hop * 0.25, -6), 0, lift=hop * 0.3)
    pose["Head"] = (-8, 0, -wave(t) * 5)
    pose["R_Hand"] = (60, 0, 0)
    return arms_out(pose, 152 + 9 * math.cos(t * math.tau), 14)


def explain(side):
    """A guide who talks and shows something to that side, without a weapon."""
    s, other = (1, "R") if side == "L" else (-1, "L")

    def pose(t):
        result = stand(trunk(0, s * 12, s * wave(t) * 1.5, 0.02, wave(t, 2)), 0)
        result["Head"] = (wave(t, 4) * 3, -s * 10, s * 4)
        hand(result, other, (-s * 0.36, -0.32, 0.08))
        return hand(
            result, side, (s * (0.62 + wave(t, 2) * 0.04), -0.04 + wave(t, 2) * 0.05, 0.26), turned((-50, 0, s * 60))
        )

    return pose


def hover(shots):
    def pose(t):
        result = trunk(12, -20, wave(t) * 3, wave(t) * 0.05, 2, 4)
        for side, swing in (("L", wave(t)), ("R", -wave(t))):
            result.update(
                {
                    f"{side}_Thigh": (-14 + swing * 8, 0, 0),
                    f"{side}_Calf": (48 + swing * 10, 0, 0),
                    f"{side}_Foot": (25, 0, 0),
                }
            )
        return aim(result, math.exp(-(t * shots % 1) * 5) if shots else 0)

    return pose


LOOPS = {
    "idle": (3.2, idle),
    "aim": (1.6, shooting(0.07, 0)),
    "fire": (0.36, shooting(0.07, 3)),
    "crouch": (1.6, shooting(0.24, 0)),
    "fire_crouch": (0.36, shooting(0.24, 3)),
    "walk": (0.6, gait(0, 0.78, 0.56, 0.09, False, 3)),
    "run": (0.44, gait(0, 1.5, 0.33, 0.2, False, 12)),
    "sprint": (0.38, gait(0, 1.9, 0.27, 0.24, False, 20)),
    "present": (3.0, present),
    "present_hip": (3.0, shown("hip")),
    "present_hose": (3.0, shown("hose")),
    **{f"hold_{way}": (1.0, held(way)) for way in HOLDS},
    "cheer": (0.8, cheer),
    "talk_l": (2.4, explain("L")),
    "talk_r": (2.4, explain("R")),
    "fly": (1.4, hover(0)),
    "fly_fire": (0.96, hover(8)),
}
for letter, heading in (("f", 0), ("b", 180), ("l", 90), ("r", -90)):
    LOOPS["walk_" + letter] = (0.56, gait(heading, 0.7, 0.56, 0.08, True, 2))
    LOOPS["run_" + letter] = (0.4, gait(heading, 1.28, 0.34, 0.16, True, 8))
ONCE = {
    "reload": (1.2, reload),
    "hit": (0.35, flinch(0.7)),
    "stumble": (0.8, flinch(1.5)),
    "throw": (0.8, throw),
    "taunt": (1.4, brandish),
    "special": (1.0, special),
    "spawn": (0.7, land),
    "salute": (1.3, salute),
    "die_back": (1.0, fall(-1)),
    "die_front": (1.0, fall(1)),
    "die_spin": (1.2, fall(-1, 1)),
}


@model("Characters/moves", ground=False)
def moves(m):
    m.skeleton(BONES)
    unturned = {bone: (0, 0, 0) for bone in BONES if bone not in STILL}
    for clips in (LOOPS, ONCE):
        for name, (seconds, pose) in clips.items():
            m.clip(name, seconds, lambda t, pose=pose: {**unturned, **pose(t)}, steps=24, loop=clips is LOOPS)
