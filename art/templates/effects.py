"""Makes the effects around buildings, and the mark on a cell: effects.py CONTENT

Effects of the home island are in its units, those of raids in metres.
"""
import math
import os
import shutil
import subprocess
import sys

from markup import Element as E, component, write

CONTENT = sys.argv[1]
FOLDER = "Assets/World/Effects"
SPRITES = os.path.join(os.path.dirname(__file__), "../sprites/hd")
SWELL = "0:0.3 0.15:1 0.7:0.85 1:0"
REACH = {1: 2.2, 3: 4.0, 7: 6.2}
RAID = 3


def copy_picture(sprite):
    path = f"{FOLDER}/Pictures/{sprite}.png"
    os.makedirs(os.path.dirname(f"{CONTENT}/{path}"), exist_ok=True)
    shutil.copy(f"{SPRITES}/{sprite}.png", f"{CONTENT}/{path}")
    return path


def material(sprite, shader="Alpha", name=None, **values):
    return write(CONTENT, f"{FOLDER}/Materials/{name or sprite}.mat",
                 E("Material", shader=f"QOR/Particles/{shader}", _MainTex=copy_picture(sprite), **values))


# Clouds are flat pictures: where they lie, the ground and the walls would cut them along straight lines.
PUFF, FIRE = (material(f"FX_{name}", _Nearer=3, _Lit=lit) for name, lit in (("Puff", 1), ("Fire", None)))
BILLOW, BLAZE = (material(f"FX_{name}", name=f"FX_{name}Large", _Nearer=20, _Lit=lit)
                 for name, lit in (("Puff", 1), ("Fire", None)))
FLASH, RING = material("FX_Flash"), material("FX_Ring")
GLOW = material("Glow_Round", "Additive")
material("Rays", "Additive")  # for the reveal of a card
copy_picture("Bar_Level")  # for the health bars


def foam():
    """A fleck as the boat's bow wave has them. It is not drawn nearer than it is: the hull hides what lies behind it."""
    path = f"{FOLDER}/Pictures/Foam.png"
    subprocess.run(["convert", "-size", "64x64", "xc:#a9dff000", "-fill", "#a9dff0", "-draw", "circle 32,32 32,2",
                    "-fill", "white", "-draw", "circle 32,32 32,10", "-strip", f"PNG32:{CONTENT}/{path}"], check=True)
    write(CONTENT, f"{FOLDER}/Materials/Foam.mat", E("Material", shader="QOR/Particles/Alpha", _MainTex=path))


def chips():
    """Four pieces of a broken building side by side: board, tile, stone and splinter, each lit from above."""
    shapes = (("8,20 56,10 58,24 10,36", "10,36 58,24 59,32 12,45", "#d99a5c", "#9a5f38"),
              ("12,14 50,10 54,40 16,46", "16,46 54,40 54,49 17,55", "#3fb9b5", "#1d7f88"),
              ("14,30 30,10 52,20 50,40 24,46", "24,46 50,40 46,54 28,56", "#e6dfd8", "#a79db4"),
              ("6,34 50,22 60,28 14,42", "14,42 60,28 58,34 18,49", "#f2d7a6", "#b98550"))
    path = f"{FOLDER}/Pictures/Chips.png"
    drawing = [word for i, (face, edge, light, dark) in enumerate(shapes)
               for word in ("-draw", f"translate {64 * i},0 fill {light} polygon {face} fill {dark} polygon {edge}")]
    subprocess.run(["convert", "-size", "256x64", "xc:#c8a98400", *drawing, "-strip", f"PNG32:{CONTENT}/{path}"],
                   check=True)
    return write(CONTENT, f"{FOLDER}/Materials/Chips.mat",
                 E("Material", shader="QOR/Particles/Alpha", _MainTex=path, _Nearer=3, _Lit=1))


foam()
CHIPS = chips()


def between(low, high, unit=1.0):
    return f"{low * unit:.3g} {high * unit:.3g}"


def burst(name, picture, count, **look):
    return E("ParticleEffect", name=name, material=picture, loop=False, duration=0.1, emissionRate=0,
             bursts=f"0:{count}",
             **(dict(sizeOverLife=SWELL, startAngle="0 360") | look))


def dust(count, radius, size):
    return burst("Dust", PUFF, count, position=(0, size * 0.3, 0), shape="Cone", angle=80, radius=radius,
                 life="0.5 0.9",
                 speed=between(1.5, 3, size), drag=3, size=between(0.8, 1.4, size), spin="-60 60")


def ring(width, colour="#ffffff"):
    return burst("Ring", RING, 1, position=(0, 0.3, 0), facing="Flat", life=0.45, speed=0, size=width, colour=colour,
                 sizeOverLife="0:0.3 0.4:0.85 1:1", colourOverLife="0:#ffffffff 1:#ffffff00")


def blast(size):
    return [burst("Flash", FLASH, 1, life=0.18, speed=0, size=size * 2.2),
            burst("Fire", BLAZE if size > 3 else FIRE, 6, shape="Sphere", radius=size * 0.3, life="0.3 0.5",
                  speed=between(1, 2.5, size), drag=3, size=between(0.8, 1.3, size))]


def effect(name, *parts):
    return write(CONTENT, f"{FOLDER}/Buildings/{name}.prefab", E("Object", *parts, name=name))


def passing(name, seconds, *parts, most=None):
    """An effect that goes by itself; with `most` it comes from a pool of that size."""
    return effect(name, most and component("PoolObject", maxInstances=most, maxWarmUpInstances=0),
                  component("DestroyDelayed", delay=seconds, pooledObject=bool(most) or None), *parts)


def aura(name, radius, unit, colour, rate):
    """Rings and rising sparks that stay as long as a building is boosted."""
    effect(name,
           E("ParticleEffect", name="Rings", material=RING, position=(0, 0.35 * unit, 0), facing="Flat", bursts="0:1",
             emissionRate=rate / 16,
             life=1.6, speed=0, size=radius * 2.6 * unit, colour=colour, sizeOverLife="0:0.7 1:1",
             colourOverLife="0:#ffffff00 0.3:#ffffffff 1:#ffffff00"),
           E("ParticleEffect", name="Sparks", material=GLOW, shape="Cone", angle=3, radius=radius * unit,
             emissionRate=rate,
             life="1 1.6", speed=between(1.5, 2.5, unit), size=between(0.6, 1, unit), colour=colour,
             sizeOverLife=SWELL))


def sound(event):
    return component("EffectSound", event=event)


for cells, reach in REACH.items():
    wide = reach * RAID
    # The building ends the first effect when it has sunk.
    effect(f"Collapse{cells}", sound("Explosion/GreatCollapse" if cells == 7 else "Explosion/Collapse"),
           E("ParticleEffect", name="Dust", material=BILLOW, shape="Cone", angle=60, radius=wide * 0.85,
             emissionRate=26 + 8 * cells, life="0.8 1.4", speed="3 7", drag=1.5,
             size=between(2.6, 4.4, 1 + cells * 0.08),
             startAngle="0 360", spin="-50 50", sizeOverLife=SWELL),
           E("Object", blast(wide * 0.55), name="Blast", position=(0, wide * 0.5, wide * 0.4)),
           burst("Chips", CHIPS, 16 + 4 * cells, position=(0, wide * 0.4, wide * 0.3), shape="Cone", angle=48,
                 radius=wide * 0.4, life="1.1 1.7", speed="9 21", gravity=24, size=between(0.7, 1.6, 1 + cells * 0.06),
                 spin="-420 420", sizeOverLife="0:1 0.85:1 1:0", sheetColumns=4, sheetCycles=0))
    sparkle = effect(f"Sparkle{cells}", dust(10 + 3 * cells, reach, 1.6),
                     E("Object", component("MaterialColorTintSwap", tintType="Yellow"), ring(reach * 3.4),
                       name="Tinted"),
                     burst("Stars", FLASH, 8 + 2 * cells, position=(0, 2, 0), shape="Cone", angle=35,
                           radius=reach * 0.6,
                           life="0.7 1.1", speed="7 11", gravity=14, size="0.7 1.2", spin="-200 200"))
    passing(f"BuildingUpgrade{cells}", 1.5, component("MaterialColorTintMessage"), E("Use", template=sparkle), most=4)

passing("TileClear", 1.2, dust(14, 1.6, 1.5), ring(7), most=4)
passing("GEN_BuildingPlacement", 1, dust(12, 2.4, 1.5), most=14)
passing("WallBreak", 1.2, sound("Explosion/Small"), dust(12, 2, 2.6))
passing("SmallHit", 0.3, burst("Flash", FLASH, 1, life=0.14, speed=0, size="0.9 1.3"), most=16)
passing("SmallHitExplosion", 0.7, blast(1.1), most=8)

passing("MachineBlast", 1.6, sound("Explosion/Large"), blast(4.2), ring(15, "#ffd9a0"),
        burst("Smoke", BILLOW, 12, shape="Sphere", radius=1.6, life="0.9 1.4", speed="4 8", drag=3, gravity=-3,
              size="2.2 3.4", colour="#6b6f78", spin="-60 60", order=-1),
        burst("Sparks", FLASH, 16, shape="Cone", angle=65, life="0.7 1.2", speed="10 18", gravity=24, size="0.5 0.9",
              spin="-300 300"), most=4)
passing("DrumBlast", 1.4, sound("Explosion/Small"), blast(2.2), ring(8, "#ffd9a0"),
        burst("Sparks", FLASH, 10, shape="Cone", angle=45, life="0.6 1", speed="8 13", gravity=24, size="0.3 0.6"))
effect("DrumFire", E("ParticleEffect", name="Flames", material=FIRE, shape="Cone", angle=10, radius=0.3, bursts="0:3",
                     emissionRate=16, life="0.4 0.7", speed="1.5 2.6", size="0.8 1.3", startAngle="0 360",
                     sizeOverLife=SWELL))
effect("DrumSmoke", E("ParticleEffect", name="Smoke", material=PUFF, shape="Cone", angle=10, radius=0.2, loop=False,
                      duration=6, emissionRate=4, life="1.2 1.8", speed="1 1.6", size="0.7 1.1", colour="#6b6f78",
                      startAngle="0 360", sizeOverLife=SWELL))
# A spent patch only settles: the squad stands in its middle, and the camera close behind.
effect("MinesSettle", sound("CS/MineField1_Intro"),
       E("ParticleEffect", name="Dust", material=PUFF, position=(0, -0.2, -4.5), shape="Cone", angle=88, radius=5.5,
         bursts="0:24", emissionRate=70, life="0.6 1", speed="1 2.5", drag=2, size="1.5 2.6", startAngle="0 360",
         spin="-50 50", sizeOverLife=SWELL))
passing("MineReveal", 1, dust(9, 0.9, 1.0), most=2)
passing("MineBlast", 1.3, E("Object", blast(2.4), name="Blast", position=(0, 1, 0)), dust(16, 1.2, 1.8), ring(11), most=2)

# Their flash has the colour of who arrives: a yellow one would look as if he had been hit.
for name, size, noise in (("VFXSpawn", 1.0, "Squad/Step"), ("VFXSquadSwap", 1.3, "Squad/Swap")):
    passing(name, 0.8, component("MaterialColorTintMessage"), sound(noise), dust(9, 0.5, 0.9 * size),
            E("Object", component("MaterialColorTintSwap"), ring(4.5 * size),
              burst("Flash", GLOW, 1, position=(0, 1.1, 0), life=0.25, speed=0, size=4.4 * size),
              burst("Sparks", GLOW, 12, shape="Cone", angle=6, radius=0.7 * size, life="0.35 0.6", speed="4 9", drag=2,
                    size="0.5 0.9"), name="Tinted"),
            most=8)


def bubble(name, colour, **span):
    return E("TimelineThread", E("ParticleEffect", name="Skin", material=RING, bursts="0:1", emissionRate=4, life=0.5,
                                 speed=0, size=3, colour=colour, sizeOverLife="0:0.85 1:1"),
             E("ParticleEffect", name="Glow", material=GLOW, bursts="0:1", emissionRate=2, life=0.5, speed=0, size=3.4,
               colour=colour), name=name, **span)


write(CONTENT, f"{FOLDER}/EnergyShield.prefab", E(
    "Object", component("TimelineController", endTime=5, defaultRange="Outro"),
    E("TimelineRange", name="Intro", from_=0, to=1, endAction="Pause"),
    E("TimelineRange", name="Hit", from_=2, to=2.15, endAction="Continue", endPlayRange="Intro"),
    E("TimelineRange", name="Outro", from_=4, to=4.5, endAction="Pause"),
    bubble("Up", "#7fe7ff", from_=0, to=3), bubble("Struck", "#ffffff", from_=1.9, to=3), name="EnergyShield"))

for state, colour, rate in (("Boosted", "#7fe7ff", 5), ("Overload", "#ff8a3c", 11)):
    aura(f"MapBuilding{state}1", REACH[1], 1.0, colour, rate)
    aura(f"MapBuilding{state}3", REACH[3], 1.0, colour, rate)
    aura(f"Building{state}", REACH[1], float(RAID), colour, rate)

for good in ("commodityGold", "commodityOil", "commodityElixir"):
    picture = material(good)
    for amount, count, speed in (("Small", 3, 5), ("Large", 8, 7), ("Explode", 36, 13)):
        passing(good + amount, 1.8, amount == "Explode" and sound(f"Hud/Resource/{good.replace('commodity', 'Collect_')}"), burst(
            "Spill", picture, count, position=(0, 4, 0) if amount == "Explode" else None, shape="Cone", angle=40,
            life="0.9 1.5",
            speed=between(0.7, 1.3, speed), gravity=18, size="0.6 0.9", spin="-240 240"), most=8)


def hexagon(share):
    corners = (math.radians(60 * i) for i in range(6))
    return "polygon " + " ".join(f"{64 + 64 * share * math.cos(a):.1f},{64 + 64 * share * math.sin(a):.1f}"
                                 for a in corners)


MARKER = f"{FOLDER}/Pictures/HexMarker.png"
# The ink line keeps a white marker visible on sand and concrete.
FRAME = f"stroke-linejoin round {hexagon(0.9)}"
subprocess.run(["convert", "-size", "128x128", "xc:#14232f00", "-fill", "#ffffff8c", "-draw", FRAME, "-fill", "none",
                "-stroke", "#14232fd0", "-strokewidth", "13", "-draw", FRAME,
                "-stroke", "white", "-strokewidth", "7", "-draw", FRAME, "-strip", f"PNG32:{CONTENT}/{MARKER}"], check=True)
write(CONTENT, f"{FOLDER}/Materials/MET_HexMarker_mat.mat",
      E("Material", shader="QOR/Transparent/Self/SelfTint_Color", _MainTex=MARKER))
