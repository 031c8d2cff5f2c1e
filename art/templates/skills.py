"""Makes the effects and icons of the squad's skills, and its pets: skills.py CONTENT

An effect stands among the guards, in metres, with z towards the camera. The picture shows about 4.5 to each side, the
building begins 2 behind, and the squad runs 5 to 8 ahead and half a metre lower. `…Hit` sits on each target.
"""
import math
import os
import shutil

from markup import Element as E, component, write
from shots import BOLT, CLOUD, CONTENT, FINE, FIRE, FLAME, FLASH, HOOP, ORB, POP, PUFF, SPARK, STAR, TRAIL
from shots import burst, two_tone

FOLDER = "Assets/World/Skills"
SPRITES = os.path.join(os.path.dirname(__file__), "../sprites/hd")
GLOW = "Assets/World/Effects/Materials/Glow_Round.mat"
WATER, FOAM, EMBER, LEAF, VOLT, GOLD, PINK, SOOT = (
    "#3c9cff", "#bfe9ff", "#ff6a1e", "#58d43c", "#b45aff", "#ffd23e", "#ff6fd0", "#5c5670")
FADE = "0:#ffffffff 0.6:#ffffffff 1:#ffffff00"
GROUND = -0.5
STRETCHED = 15  # areas and shields are made so long; their clocks fit that to the skill


def fine(points):
    return [(x * FINE, y * FINE) for x, y in points]


def plus(pen, inset, fill):
    for x, y in ((inset, 19 + inset), (19 + inset, inset)):
        pen.rounded_rectangle(fine([(x, y), (64 - x, 64 - y)]), 4 * FINE, fill)


def leaf(pen, inset, fill):
    edge = [(32 + side * (19 - inset) * math.sin(t / 12 * math.pi), 32 + side * (30 - inset) * (t / 6 - 1))
            for side in (1, -1) for t in range(12)]
    pen.polygon(fine(edge), fill)


PLUS = two_tone("FX_Plus", (64, 64), plus, [(2, 1), (6, 0)])
FOLIAGE = two_tone("FX_Leaf", (64, 64), leaf, [(0, 0), (9, 0.4)])


def keys(*pairs):
    return " ".join(f"{time:.4g}:{value:.4g}" for time, value in pairs)


def move(what, **curves):
    return E("Property", name=f"transform.local{what}", **curves)


def size_of(seconds, full=1.0, rise=0.2):
    """Springs up, stays, and shrinks away."""
    return move("Scale", xyz=keys((0, 0), (rise * 0.7, full * 1.2), (rise, full), (seconds - rise, full), (seconds, 0)))


def act(name, start, end, *parts, animate=None, **placing):
    """Shown for a span. Its key times count from its start."""
    return E("TimelineThread", animate and E("animate", animate), *parts, name=name, from_=start, to=end, active=False,
             **placing)


def prop(name, *parts, **placing):
    return E("Use", *parts, template=f"Assets/Models/Effects/{name}.glb", name=name, **placing)


def sound(event):
    return component("EffectSound", event=event)


def stream(name, picture, rate, seconds=None, **look):
    """Emits for so long, or for as long as it is shown."""
    return E("ParticleEffect", name=name, material=picture, emissionRate=rate, loop=seconds is None, duration=seconds,
             **(dict(sizeOverLife=POP, startAngle="0 360") | look))


def ripple(colour, size, seconds=0.45, **look):
    return burst("Ripple", HOOP, 1, facing="Flat", life=seconds, size=size, colour=colour,
                 sizeOverLife="0:0.15 0.4:0.8 1:1", colourOverLife=FADE, **look)


def pulse(name, colour, size, rate, **look):
    return stream(name, HOOP, rate, bursts="0:1", facing="Flat", speed=0, size=size, colour=colour,
                  **(dict(life=0.6, sizeOverLife="0:0.3 0.5:0.85 1:1", colourOverLife=FADE) | look))


def spray(name, picture, count, colour, speed, size, **look):
    """Thrown up, and falls back."""
    return burst(name, picture, count, **(dict(
        shape="Cone", angle=55, radius=0.5, life="0.6 1", speed=f"{speed * 0.55:g} {speed:g}", gravity=18,
        size=f"{size * 0.6:g} {size:g}", colour=colour, spin="-300 300") | look))


def blast(size):
    return [burst("Flash", FLASH, 1, life=0.18, size=size * 2, order=2, position=(0, 1, 0)),
            burst("Fire", FIRE, 8, shape="Sphere", radius=size * 0.25, life="0.3 0.55", speed=f"{size:g} {size * 2.4:g}",
                  drag=4, size=f"{size * 0.55:g} {size * 0.85:g}", order=1, position=(0, 1, 0)),
            burst("Smoke", PUFF, 7, shape="Cone", angle=80, radius=size * 0.3, life="0.6 1", speed=f"{size:g} {size * 2:g}",
                  drag=4, gravity=-3, size=f"{size * 0.4:g} {size * 0.6:g}", spin="-60 60", order=-1),
            ripple(GOLD, size * 3, position=(0, 0.2, 0))]


def strikes(seconds, *times):
    """Deals the skill's damage in equal parts at these times."""
    share = 100 / len(times)
    steps = [key for i, time in enumerate(times) for key in ((time, i * share), (time + 0.002, (i + 1) * share))]
    return act("Damage", 0, seconds, component("ApplyBuildingDamage"), animate=E(
        "Property", component="ApplyBuildingDamage", name="percentageDamageToApply", keys=keys((0, 0), *steps)))


def template(name, *parts):
    return write(CONTENT, f"{FOLDER}/{name}.prefab", E("Object", *parts, name=name))


POOLED = component("PoolObject", maxInstances=4, maxWarmUpInstances=0)


def effect(name, seconds, *parts):
    """All its acts end within the time, so that it goes back to its pool with nothing switched on."""
    return template(name, POOLED, component("DestroyDelayed", delay=seconds + 0.2, pooledObject=True),
                    component("TimelineController", endTime=seconds + 60), *parts)


def looping(name, seconds, *parts):
    return template(name, component("TimelineController", endTime=seconds + 1),
                    E("TimelineRange", name="Loop", from_=0, to=seconds), *parts)


def stretched(*parts):
    return E("Object", component("TimeModifier"), component("TimelineController", endTime=STRETCHED + 60), *parts,
             name="Clock")


def area(name, radius, *parts):
    """The skill widens it by its radius, which is undone here."""
    return template(name, POOLED, E("Object", *parts, name="Metres", scale=f"{1 / radius:.4g},1,{1 / radius:.4g}"))


def splash():
    def pouring(i, x):
        tip = move("EulerAngles", x="0:40 0.15:125 1.9:140 2.2:60")
        return [act(f"Bucket{i}", 0, 2.6, prop("bucket"), animate=[size_of(2.6, 0.75, rise=0.12), tip],
                    position=(x, 3.9, -0.9)),
                act(f"Water{i}", 0.05, 3.2,
                    stream("Pour", CLOUD, 50, 2.1, shape="Cone", angle=10, radius=0.3, life=0.5, speed="2.5 4", gravity=22,
                           size="1 1.5", colour=WATER, position=(0, 3.6, -0.3), rotation=(110, 0, 0),
                           sizeOverLife="0:0.6 0.8:1 1:0.5"),
                    stream("Drops", ORB, 30, 2, shape="Cone", angle=55, radius=0.6, life="0.4 0.7", speed="5 9", gravity=20,
                           size="0.25 0.5", colour=WATER, position=(0, 0, 1.2)),
                    pulse("Puddle", WATER, 5, 4, seconds=2, position=(0, 0.15, 1.2)), position=(x, 0, 0))]

    effect("FXSplash", 3.2, [pouring(i, x) for i, x in enumerate((0, -2.6, 2.6))], act("Sound", 0, 3.2, sound("Skill/Splash")))
    template("FXSplashHit", burst("Splash", CLOUD, 3, life=0.3, speed=2, size=1.6, colour=WATER, position=(0, 1.6, 0)),
             stream("Drips", ORB, 14, shape="Sphere", radius=0.4, life=0.45, speed="1.5 3", gravity=12,
                                   size="0.25 0.4", colour=WATER, position=(0, 1.7, 0)))


def blaze():
    def fire(i, x):
        look = dict(shape="Cone", angle=10, radius=0.55, spin="-120 120")
        return act(f"Fire{i}", 0.07 * i, 4.6, burst("Flash", FLASH, 1, life=0.2, size=3, position=(0, 0.8, 0), order=2),
                   burst("Leap", FLAME, 5, life="0.4 0.6", speed="5 9", size="1.3 2", colour=EMBER, **look),
                   stream("Flames", FIRE, 9, 3.5, life="0.45 0.7", speed="2 4", size="0.9 1.6", order=1, **look),
                   stream("Heat", FLAME, 6, 3.5, life="0.5 0.8", speed="2.5 4.5", size="1.1 1.7", colour="#ff3a2a", **look),
                   stream("Embers", SPARK, 5, 3.5, life="0.7 1.1", speed="3 6", size="0.12 0.22", colour=GOLD, **look),
                   position=(x, 0, -1.4 + abs(x) * 0.45))

    effect("FXBlaze", 4.6, [fire(i, x) for i, x in enumerate((0, 1.3, -1.3, 2.6, -2.6, 3.8, -3.8))],
           act("Heat", 0, 4.6, sound("Skill/Blaze"), ripple(EMBER, 12, position=(0, 0.2, 0))),
           strikes(4.6, 0.25, 0.9, 1.55, 2.2, 2.85, 3.5))
    for name in ("FXBlazeHit", "FXOvenHit"):
        template(name, stream("Flames", FIRE, 12, shape="Cone", angle=12, radius=0.35, life="0.3 0.5", speed="2 3.5",
                              size="0.6 1", position=(0, 1.3, 0), worldSpace=True))


def crate():
    effect("FXCrate", 2.6,
           act("Crate", 0, 1.15, sound("Skill/Fall"), prop("crate", scale=0.85), animate=[
               move("Position", y="0:6 0.6:3.4 0.85:0 1.15:0", z="0:2.5 0.85:0.6"),
               move("EulerAngles", y="0:-20 0.85:20", z="0:14 0.3:-10 0.6:8 0.85:0"),
               move("Scale", x="0:0 0.12:1 0.85:1 0.9:1.25 1:1 1.15:1.4", z="0:0 0.12:1 0.85:1 0.9:1.25 1:1 1.15:1.4",
                    y="0:0 0.12:1 0.85:1.1 0.9:0.65 1:1.05 1.15:1.35"),
               move("Scale", object="Parachute", xyz="0:1 0.6:1 0.72:0")]),
           act("Thud", 0.85, 2.6, sound("Bullet_Impact/Metal"),
               burst("Dust", PUFF, 10, shape="Cone", angle=88, radius=1, life=0.4, speed="5 8", drag=5, size="0.8 1.2")),
           act("Bang", 1.15, 2.6, sound("Explosion/Large"), blast(4.2),
               spray("Splinters", SPARK, 22, "#c98a4b", 15, 0.5, facing="Stretched", stretch=0.05, startAngle=None, spin=None),
               spray("Stars", STAR, 12, GOLD, 13, 0.9), position=(0, 0, 0.6)),
           strikes(2.6, 1.15, 1.22, 1.29))


def lightning(name, end, width):
    return E("Lightning", E("Object", name=f"{name}End", position=end), name=name, target=f"{name}End", material=BOLT,
             c1=VOLT, c2="#d9a8ff", lengthOfLineRenderer=9, width=width, random=0.7, life=0.1, changecolor=False,
             changeWidth=False)


def zap():
    sky = dict(shape="Box", boxSize=(7, 0.4, 0.8), speed=0.3, position=(0, 4.4, -1.6))
    effect("FXZap", 3.8,
           act("Storm", 0, 3.8,
               stream("Cloud", PUFF, 22, 2.7, bursts="0:20", life="0.8 1.1", size="1.7 2.6", colour="#6a58a8", spin="-25 25", **sky),
               stream("Sheet", STAR, 9, 2.8, life=0.12, size="1.2 2", colour=VOLT, order=1, **sky)),
           [act(f"Strike{i}", i * 0.75 + 0.02, i * 0.75 + 0.74, sound("Skill/Zap"), ripple(VOLT, 11, position=(0, 0.2, 0)))
            for i in range(4)])
    looping("FXZapHit", 0.75,
            act("Bolt", 0, 0.3, lightning("Main", (0.4, 3.6, -1.6), 0.4),
                burst("Flash", STAR, 1, life=0.25, size=2.2, colour=VOLT, position=(0, 0.6, 0), order=2), position=(0, 0.9, 0)),
            stream("Sparks", SPARK, 22, shape="Sphere", radius=0.4, life=0.2, speed="3 6", size=0.2, colour=VOLT,
                   facing="Stretched", startAngle=None, position=(0, 1, 0)))


def barkskin():
    def stake(i, x):
        start = abs(x) * 0.1
        return act(f"Stake{i}", start, STRETCHED, prop("stake", rotation=(-24, 0, -x * 3)),
                   animate=size_of(STRETCHED - start, 0.72 + 0.14 * (i % 2), rise=0.35), position=(x, GROUND, 3.3 + x * x * 0.04))

    worn = looping("PlayerShieldHit", 2,
                   act("Bark", 0, 3, prop("bark", scale=1.15), animate=move("EulerAngles", y="0:0 2:360")),
                   burst("Leaves", FOLIAGE, 14, order=1, shape="Sphere", radius=0.5, life="0.5 0.8", speed="3 6", drag=4, size="0.4 0.6",
                         colour=LEAF, spin="-300 300", position=(0, 1, 0)),
                   burst("Ring", HOOP, 1, facing="Flat", life=60, size=3, colour=LEAF, sizeOverLife=None, position=(0, 0.15, 0)),
                   stream("Rustle", FOLIAGE, 6, shape="Cone", angle=8, radius=1.2, life=0.9, speed="1.5 2.5", size=0.45,
                          colour=LEAF, spin="-200 200"))
    # It must outlast the skill, whose clock it does not know.
    template("PlayerShield", POOLED, sound("Skill/Grow"), component("DestroyDelayed", delay=10.3, pooledObject=True),
             component("TimeModifier"), component("TimelineController", endTime=STRETCHED + 60),
             [stake(i, (i - 4.5) * 0.95) for i in range(10)],
             act("Worn", 0.1, STRETCHED, component("ApplyIndividualEffect", individualEffect=worn)),
             act("Leaves", 0, 3, burst("Leaves", FOLIAGE, 36, shape="Box", boxSize=(9, 0, 0.5), life="0.9 1.6", speed="4 8",
                                      gravity=7, drag=1.5, size="0.4 0.7", colour=LEAF, spin="-250 250"),
                 position=(0, GROUND, 3.5)))


def healing(name, colour, rate, first):
    template(name, stream("Health", PLUS, rate, bursts=f"0:{first}", shape="Cone", angle=14, radius=0.8, life="0.6 0.9",
                          speed="2.5 4", size="0.5 0.8", colour=colour, startAngle=None, worldSpace=True),
             pulse("Ring", colour, 3.4, 2.5, position=(0, 0.15, 0)))


def tonic():
    effect("FXTonic", 2.4,
           act("Bottle", 0, 1.9, prop("bottle", position=(0, -1, 0)), position=(0, 1.6, 4.4), animate=[
               size_of(1.9, 0.85), move("EulerAngles", x="0:-35", z="0:0 0.08:16 0.16:-16 0.24:16 0.32:-16 0.4:0"),
               move("Position", object="Cork", y="0:2.6 0.4:2.6 0.7:12")]),
           act("Fizz", 0.4, 2.4, sound("Skill/Cork"), burst("Pop", STAR, 1, life=0.25, size=2.6, colour=PINK),
               [stream(name, picture, 32, 1.1, shape="Cone", angle=32, life="0.6 0.9", speed="4 7", gravity=8, size=size,
                       colour=colour, startAngle=None, rotation=(85, 0, 0), sizeOverLife="0:0.4 0.15:1 0.85:1 1:0")
                for name, picture, size, colour in (("Bubbles", ORB, "0.3 0.6", PINK), ("Health", PLUS, "0.35 0.55", LEAF))],
               position=(0, 2.8, 3.8)))
    healing("FXTonicHit", LEAF, 10, 8)


def haste():
    effect("FXHaste", 1.6,
           act("Watch", 0, 1.25, sound("Skill/Haste"), prop("stopwatch", rotation=(-35, 0, 0)), position=(0, 1.6, 4.4), animate=[
               size_of(1.25), move("EulerAngles", object="Hand", z="0:0 0.2:40 0.4:160 0.6:420 0.8:900 1.25:2400")]),
           act("Ring", 0.8, 1.6, ripple(VOLT, 14), burst("Sparks", SPARK, 26, shape="Sphere", radius=1.3, life=0.4, speed="10 16",
                                                         size=0.3, colour=VOLT, facing="Stretched", startAngle=None),
               position=(0, 1.6, 4.4)))
    template("FXHasteHit", pulse("Ring", VOLT, 3.6, 7, position=(0, 0.15, 0), life=0.4),
             stream("Streaks", SPARK, 45, shape="Box", boxSize=(2, 0.4, 1.5), life=0.3, speed="9 13", size=0.45, colour=VOLT,
                    facing="Stretched", stretch=0.12, startAngle=None, position=(0, 0.9, 0.8), rotation=(-90, 0, 0)))


def fireworks():
    def rocket(i, x, z):
        start, colour = 0.42 * i, ("#ff3a4a", GOLD, PINK, LEAF, WATER)[i % 5]
        flying = dict(shape="Sphere", radius=0.2, life="0.6 0.9", drag=3.5, gravity=3, colour=colour)
        return [act(f"Rocket{i}", start, start + 0.5, sound("Skill/Rocket"), prop("rocket", rotation=(0, 180, 0)),
                    stream("Tail", FLASH, 70, worldSpace=True, life=0.3, speed=1, size="0.4 0.7", position=(0, 0, 0.7)),
                    animate=[move("Position", x=keys((0, -x), (0.5, x)), y="0:0.5 0.3:2.8 0.5:2.2", z=keys((0, 9), (0.5, z))),
                             move("EulerAngles", x="0:25 0.5:-20", y=keys((0, -x * 12)))]),
                act(f"Burst{i}", start + 0.5, start + 1.5, sound("Skill/Firework"),
                    burst("Flash", FLASH, 1, life=0.16, size=4.5, order=2),
                    burst("Rays", SPARK, 44, speed="9 11", size=0.26, facing="Stretched", stretch=0.09, startAngle=None, **flying),
                    burst("Stars", STAR, 16, speed="5 9", size="0.5 0.8", spin="-300 300", **flying), position=(x, 2.2, z))]

    places = ((0, 0.5), (-2.5, 0), (2.5, 0.8), (-1, -0.5), (1.5, 0), (-2.8, 1), (2.8, -0.3), (0, 0.4))
    effect("FXFireworks", 4.6, [rocket(i, *place) for i, place in enumerate(places)],
           strikes(4.6, *(0.42 * i + 0.5 for i in range(len(places)))))


def tsunami():
    crest = dict(shape="Box", boxSize=(11, 0.3, 0.6), worldSpace=True, gravity=14)
    effect("FXTsunami", 4,
           act("Wave", 0, 2.3, sound("Skill/Wave"), prop("wave", rotation=(0, 180, 0)),
               stream("Spray", CLOUD, 50, life="0.4 0.6", speed="3 6", size="0.6 1.1", colour=FOAM, position=(0, 3.6, -0.6), **crest),
               stream("Wake", CLOUD, 36, life="0.7 1", speed="1 4", size="1 1.7", colour=WATER, position=(0, 0.6, 3), **crest),
               animate=[move("Position", y=keys((0, GROUND)), z="0:14 1.45:1.6 2.3:-0.8"),
                        move("Scale", y="0:0.3 1.2:0.85 1.5:1 2.3:0.02", x="0:0.8", z="0:0.8")]),
           act("Crash", 1.45, 4,
               stream("Foam", CLOUD, 50, 0.7, bursts="0:26", life="0.7 1.1", speed="7 13", size="1.3 2.4", colour=WATER,
                      spin="-90 90", **crest),
               stream("Drops", ORB, 60, 1.2, bursts="0:30", life="0.9 1.3", speed="8 14", size="0.3 0.6", colour=WATER,
                      rotation=(20, 0, 0), **crest),
               pulse("Flood", WATER, 16, 3, seconds=1.5, life=0.9, position=(0, 0.2, 1)), position=(0, 0, -0.6)),
           strikes(4, 1.45, 1.6, 1.75, 2.1, 2.5))


def barrage():
    def falling(i, x, z):
        start, model = 0.32 * i, ("bomb", "anchor", "bomb", "egg")[i % 4]
        return [act(f"Falling{i}", start, start + 0.55, i % 4 == 0 and sound("Skill/Fall"),
                    burst("Mark", HOOP, 1, facing="Flat", life=0.55, size=3.4, colour="#ff3a2a", sizeOverLife="0:1 1:0.35",
                          position=(0, 0.2, 0)),
                    E("Object", E("Use", template=f"Assets/Models/Projectiles/{model}.glb", name=model,
                                  scale={"bomb": 1.8, "anchor": 1.8, "egg": 3.2}[model]), name=f"Load{i}"),
                    animate=[move("Position", object=f"Load{i}", x="0:3 0.55:0", y="0:10 0.3:6 0.55:0.4", z="0:3 0.55:0"),
                             move("EulerAngles", object=f"Load{i}", x="0:0 0.55:200")], position=(x, 0, z)),
                act(f"Blast{i}", start + 0.55, start + 1.6, sound("Explosion/Large" if i % 4 == 3 else "Explosion/Small"),
                    blast(3.8 if i == 11 else 2.3), position=(x, 0, z))]

    places = [(round(3.2 * math.sin(i * 2.4), 2), round(0.4 + 1.1 * math.cos(i * 1.7), 2)) for i in range(11)] + [(0, 0)]
    effect("FXBarrage", 5.2, [falling(i, *place) for i, place in enumerate(places)],
           strikes(5.2, *(0.32 * i + 0.55 for i in range(len(places)))))


def rally():
    effect("FXRally", 2.6,
           act("Banner", 0, 2.5, sound("Skill/Rally"), prop("banner", rotation=(-25, 0, 0)), animate=[
               size_of(2.5), move("Position", x="0:1", y=keys((0, 4), (0.2, GROUND)), z="0:4"),
               move("EulerAngles", object="Flag", y=keys(*((i * 0.25, 18 * (-1) ** i) for i in range(11))), ease="SineEaseInOut")]),
           act("Cheer", 0.2, 2.6, pulse("Rings", GOLD, 13, 3, seconds=1, life=0.7, position=(0, 0.2, 0)),
               spray("Stars", STAR, 20, GOLD, 13, 0.9),
               stream("Health", PLUS, 16, 1.4, shape="Cone", angle=6, radius=3, life="0.7 1", speed="2.5 4.5", size="0.5 0.8",
                      colour=LEAF, startAngle=None), position=(1, GROUND, 4)))


def feedback():
    beats = [0.4 + 0.47 * i for i in range(12)]
    pump = move("Scale", object="speaker", xyz=keys(*(key for time in beats for key in ((time - 0.03, 1), (time, 1.22), (time + 0.2, 1)))))
    effect("FXFeedback", 6.2,
           [act(f"Speaker{i}", 0, 6, prop("speaker", rotation=(-20, x * -8, 0)), animate=[size_of(6, 0.8), pump],
                position=(x, GROUND, 3.2)) for i, x in enumerate((-3, 3))],
           [act(f"Beat{i}", time, time + 0.6, sound("Skill/Bass"),
                [ripple((VOLT, PINK)[i % 2], 11, 0.55, position=(x, 1, 0)) for x in (-3, 3)], position=(0, 0, 3.2))
            for i, time in enumerate(beats)],
           strikes(6.2, *beats))


def rim(colour, radius, height):
    return [burst("Rim", HOOP, 1, facing="Flat", life=60, size=radius * 2, colour=colour, position=(0, height, 0),
                  sizeOverLife="0:0.1 0.004:1 1:1"),
            burst("Light", GLOW, 1, facing="Flat", life=60, size=radius * 2.6, colour=f"{colour}70", sizeOverLife=None,
                  position=(0, height, 0)),
            pulse("Waves", colour, radius * 2, 1, life=1.1, position=(0, height, 0), sizeOverLife="0:0.1 1:1")]


def oven(radius=11):
    area("FXOven", radius, sound("Skill/Oven"), rim(EMBER, radius, 0.65),
         stream("Embers", FIRE, 26, shape="Cone", angle=4, radius=radius * 0.85, life="0.5 0.8", speed="1 2", size="0.3 0.6"),
         stretched(act("Oven", 0, STRETCHED, prop("oven", rotation=(0, 180, 0), scale=0.8), animate=size_of(STRETCHED, rise=0.45),
                       position=(-1.6, 0, 1.6))),
         stream("Smoke", PUFF, 5, shape="Cone", angle=10, life="0.8 1.1", speed=2, size="0.6 0.9", position=(-1.6, 1.8, 1.85)))


def beacon(radius=3):
    def beam(side):
        return E("LineStrip", name=f"Beam{side}", material=TRAIL, points=f"0,0,0; 0,-2,{side * radius}", worldSpace=False,
                 startWidth=0.3, endWidth=1.7, startColour="#fff6b0d0", endColour="#ffe45a10")

    area("FXBeacon", radius, sound("Skill/Beacon"), rim(GOLD, radius, 0.15),
         stretched(act("Tower", 0, STRETCHED, prop("lighthouse"), E("Object", beam(1), beam(-1), name="Lamp", position=(0, 2.75, 0)),
                       animate=[size_of(STRETCHED, 0.85, rise=0.4), move("EulerAngles", object="Lamp", y=f"0:0 {STRETCHED}:1800")],
                       position=(1.3, 0, 0.9))))
    healing("FXBeaconHit", LEAF, 5, 3)


def lit_while(skill, name, *parts, **placing):
    """Shown while the skill runs, or while a member is in the field whose passive skill changes that stat."""
    return E("SpecialAttackEffectHandler", E(
        "TimelineController", E("TimelineRange", name="intro", from_=1, to=1.5, endAction="Pause"),
        E("TimelineRange", name="outro", from_=3, to=3.5, endAction="Pause"),
        act("Lit", 0.5, 2, *parts), name="Glow", endTime=4, defaultRange="outro"),
        name=name, effectTimeline="Glow", skillName=skill, **placing)


def focus():
    """Worn by those who have it, for it is always on: light about the feet, as rings and stars mean danger."""
    write(CONTENT, f"{FOLDER}/Focus.prefab", lit_while(
        "SquadAttack", "Focus",
        stream("Light", GLOW, 1.5, bursts="0:1", facing="Flat", speed=0, life=1.4, size=3.2, colour=f"{GOLD}b0",
               sizeOverLife="0:0.8 0.5:1 1:0.8", colourOverLife="0:#ffffff00 0.5:#ffffffff 1:#ffffff00",
               position=(0, 0.15, 0))))


def pet(name, mount, *parts, **placing):
    write(CONTENT, f"Assets/World/Machines/{name}.prefab", E(
        "Object", component("Health"), component("MaterialColorTintMessage"), *parts,
        E("Use", component("MaterialColorTintSwap"), template=f"Assets/Models/Machines/{name}.glb", name="Model", **placing),
        E("Object", name="Mount", position=mount), name=name))


def pets():
    scuttling = write(CONTENT, "Assets/World/Controllers/PET.controller", E(
        "AnimatorGraph", [E("Parameter", name=name) for name in ("MoveLR", "MoveFB", "CrouchFire")],
        E("Parameter", name="Shot", type="trigger"),
        E("Layer", E("Blend", E("At", clip="idle"), E("At", x=-1, clip="scuttle_l"), E("At", x=1, clip="scuttle_r"),
                     [E("At", y=way, clip="scuttle_r") for way in (-1, 1)], name="Move", x="MoveLR", y="MoveFB"),
          name="Base Layer"),
        [E("Clip", E("Bone", name="GameRoot", position="0,0,0"), name=f"scuttle_{way}", source=f"strafe_{way}", length=0.25)
         for way in "lr"], name="PET", clips="Assets/Models/Machines/pet_crab.glb"))

    # The crab lights up while its keeper's beacon burns.
    aglow = lit_while("skillBeacon", "Beacon", pulse("Halo", GOLD, 2.2, 2), parentBone="Body")
    pet("pet_crab", (0, 0.75, 0.1), component("Animator", controller=scuttling), aglow, scale=1.5)
    pet("pet_gyro", (0, -0.3, 0), component("BuildingAnimator", applyToName="Rotor", rotateY=1100))


def icons():
    os.makedirs(f"{CONTENT}/{FOLDER}/Icons", exist_ok=True)
    for name in "Splash Blaze Crate Zap Barkskin Tonic Haste Fireworks Oven Tsunami Barrage Rally Beacon Feedback".split():
        picture = f"{FOLDER}/Icons/{name}.png"
        shutil.copy(f"{SPRITES}/Skill_{name}.png", f"{CONTENT}/{picture}")
        write(CONTENT, f"{FOLDER}/Icons/{name}.mat", E("Material", shader="QOR/GUI/Transparent", _MainTex=picture))


for make in (splash, blaze, crate, zap, barkskin, tonic, haste, fireworks, tsunami, barrage, rally, feedback, oven, beacon,
             focus, pets, icons):
    make()
effect("Default", 1, act("Flash", 0, 1, sound("Squad/Skill"), ripple(GOLD, 10), spray("Stars", STAR, 12, GOLD, 10, 0.8)))
