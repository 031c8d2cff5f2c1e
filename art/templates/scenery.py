"""Small things that move or break, for the templates of islands and buildings to place."""
import math

from markup import Element as E, component, write

MODELS, FOLDER, EFFECTS = "Assets/Models", "Assets/World/Scenery", "Assets/World/Effects/Buildings"
FOAM = "Assets/World/Decor/Materials/Foam.mat"
RAID = 3


def use(model, *children, **attributes):
    return E("Use", *children, template=f"{MODELS}/{model}.glb", **attributes)


def swing(part, rate, **degrees):
    return component("BuildingAnimator", applyToName=part, useSinWave=True, sinWaveRate=rate, **degrees)


def afloat(model, *parts, name=None, **place):
    """Bobs, rolls and swings at its mooring."""
    return E("Object", E("BounceMe", use(f"Decor/{model}", swing("Hull", 95, rotateZ=7), *parts, name="Hull"),
                         component("RotateObjectSin", speed=0.45, angleRange=7),
                         name="Swell", bounceRate=1.5, bounceAmount=0.07, vOffset=(0, -0.07, 0), relativeToParent=True),
             name=name or model, **place)


def buoy(name="Buoy", **place):
    return afloat("Buoy", swing("Flag", 200, rotateY=70), name=name, **place)


def course(name, places):
    """The nodes, and what a follower says to name them."""
    names = [f"{name}{i}" for i in range(len(places))]
    return E("Object", [E("Object", name=node, position=place) for node, place in zip(names, places)], name=name), names


def ring(count, radius, height, middle=(0, 0), rise=0.0):
    angles = (math.tau * i / count for i in range(count))
    return [(middle[0] + radius * math.sin(a), height + rise * math.sin(2 * a), middle[1] + radius * math.cos(a))
            for a in angles]


def gulls(name, places, count, size, unit=1, mode=None):
    """A follower counts in the world's metres, so it must know how large its island is. Up to three, each
    beside its course: those that start at the same node would otherwise be one white lump."""
    nodes, names = course("Turn", places)
    return E("Object", nodes, [
        E("ObjectPathFollower",
          use("Decor/Gull", swing("WingL", 520 + 45 * i, rotateZ=260), swing("WingR", 520 + 45 * i, rotateZ=-260),
              name="Bird", scale=size, position=((0, 2, -2)[i] * size, 0.4 * i * size, -1.2 * i * size)),
          name=f"Gull{i}", pathList=names, moveMode=mode, speed=(3.6 + 0.5 * i) * unit ** 0.6, upDownSpeed=2.5 * unit,
          turnRate=60, pathNodeProximity=3 * unit, pitchMax=0, bankMax=-24, bankMaxAt=35, bankInterp=0.04)
        for i in range(count)], name=name)


def wake(**members):
    """Foam that a boat leaves on the water."""
    return E("ParticleEffect", name="Wake", material=FOAM, worldSpace=True, facing="Flat", shape="Box", speed=0,
             startAngle="0 360", sizeOverLife="0:0.5 0.4:1 1:1.5",
             colourOverLife="0:#ffffffe0 0.5:#ffffff90 1:#ffffff00", **members)


def sailboat(places):
    nodes, names = course("Mark", places)
    boat = use("Decor/Sailboat", swing("Hull", 70, rotateZ=6), swing("Flag", 220, rotateY=70), name="Hull")
    foam = wake(position=(0, 0.3, -0.9), boxSize=(0.6, 0, 1.8), emissionRate=9, life="1.6 3.2", size="0.35 0.8")
    return E("Object", nodes, E("ObjectPathFollower", boat, foam, name="Sailboat", pathList=names, speed=1.5, turnRate=14,
                                pathNodeProximity=9, pitchMax=0, bankMax=5, bankMaxAt=20, bankInterp=0.01),
             name="Regatta")


def drum(content):
    """In metres: a fuel drum that catches fire, bursts and leaves its wreck. Its collider is kept apart from its
    stages, which would make themselves targets: nobody's aim is to be drawn from the guards."""

    def stage(model, *children, **members):
        solid = E("CapsuleCollider", component("DestructibleColliderProxy", redirectObject=model), name="Shape",
                  layer="DestroySurface", center=(0, 0.8, 0), radius=0.6, height=2.2)
        return write(content, f"{FOLDER}/{model}.prefab", E(
            "DamageLevel", use(f"Props/{model}", name="Shell"), children, "nextDamageLevel" in members and solid,
            name=model, layer="DestroySurface", **members))

    wreck = stage("drum_wreck", E("Use", template=f"{EFFECTS}/DrumSmoke.prefab", position=(0, 0.5, 0)), immortal=True)
    burning = stage("drum_burning", E("Use", template=f"{EFFECTS}/DrumFire.prefab", position=(0, 1.4, 0)),
                    E("Object", name="FX_Position", position=(0, 0.9, 0)), health=45, animationlengh=30,
                    nextDamageLevel=wreck, destroyedEffect=f"{EFFECTS}/DrumBlast.prefab")
    return stage("drum", health=15, nextDamageLevel=burning)
