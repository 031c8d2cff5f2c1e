"""Makes the shots, their muzzle flashes and their impacts: shots.py CONTENT

All in metres, flying along z. Whatever lies in a `tinted` part takes the colour of the weapon's element.
"""
import math
import sys

from PIL import Image, ImageDraw, ImageFilter

from markup import Element as E, component, write

CONTENT = sys.argv[1]
EFFECTS, SHOTS = "Assets/World/Effects", "Assets/World/Projectiles"
SHOT_POOL, IMPACT_POOL = 64, 32
FLASH, FIRE, PUFF, RING = (f"{EFFECTS}/Materials/FX_{name}.mat" for name in ("Flash", "Fire", "Puff", "Ring"))
POP = "0:0.55 0.2:1 0.6:0.9 1:0"
FINE = 4  # pictures are drawn so many times too large, for smooth edges
INK = (0, 0, 255)  # what the shader draws as ink


def two_tone(name, size, shape, tones, glow=0.0):
    """`shape(pen, inset, fill)` draws the form. `tones` are its layers, outermost first: (inset, whiteness or INK)."""
    def paint(tone):
        return tone if tone == INK else (round(255 * tone),) * 3

    large = (size[0] * FINE, size[1] * FINE)
    cover, colours = Image.new("L", large), Image.new("RGB", large, paint(0 if glow else tones[0][1]))
    if glow:
        shape(ImageDraw.Draw(cover), tones[0][0] - 3, round(255 * glow))
        cover = cover.filter(ImageFilter.GaussianBlur(5 * FINE))
    shape(ImageDraw.Draw(cover), tones[0][0], 255)
    for inset, tone in tones:
        shape(ImageDraw.Draw(colours), inset, paint(tone))
    colours, cover = (layer.resize(size, Image.BOX) for layer in (colours, cover))
    picture = f"{EFFECTS}/Pictures/{name}.png"
    Image.merge("RGBA", (*colours.split(), cover)).save(f"{CONTENT}/{picture}", optimize=True)
    return write(CONTENT, f"{EFFECTS}/Materials/{name}.mat",
                 E("Material", shader="QOR/Particles/TwoTone", _MainTex=picture))


def capsule(width, height):
    return lambda pen, inset, fill: pen.rounded_rectangle(
        [side * FINE for side in (inset, inset, width - inset, height - inset)], (height / 2 - inset) * FINE, fill)


def spikes(pen, middle, inner, outer, fill):
    reach = [outer if i % 2 else inner for i in range(16)]
    pen.polygon([((middle + r * math.sin(i * math.pi / 8)) * FINE, (middle + r * math.cos(i * math.pi / 8)) * FINE)
                 for i, r in enumerate(reach)], fill)


def star(pen, inset, fill):
    spikes(pen, 64, (64 - inset) * 0.45, 64 - inset, fill)


def burr(pen, inset, fill):
    """A ball with spikes; what lies further in lies nearer to the light."""
    if inset == 0:
        spikes(pen, 48, 26, 48, fill)
    middle, radius = 48 - inset * 0.4, 31 - inset
    pen.ellipse([side * FINE for side in (middle - radius, middle - radius, middle + radius, middle + radius)], fill)


def hoop(pen, inset, fill):
    pen.ellipse([side * FINE for side in (inset, inset, 256 - inset, 256 - inset)], outline=fill,
                width=round((14 - 2 * inset) * FINE))


def cloud(pen, inset, fill):
    for x, y, radius in ((64, 44, 36), (38, 74, 32), (90, 70, 32), (66, 90, 32)):
        share = 1 - inset / 56
        x, y, radius = 64 + (x - 64) * share, 68 + (y - 68) * share, radius * share
        pen.ellipse([side * FINE for side in (x - radius, y - radius, x + radius, y + radius)], fill)


TRACER = two_tone("Shot_Tracer", (192, 64), capsule(192, 64), [(14, 1), (19, 0), (29, 0.45)], glow=0.75)
ORB = two_tone("Shot_Orb", (96, 96), capsule(96, 96), [(15, 1), (22, 0), (38, 0.7)], glow=0.8)
BURR = two_tone("Shot_Burr", (96, 96), burr, [(0, INK), (4, 0), (23, 1)])
STAR = two_tone("Shot_Star", (128, 128), star, [(1, 0), (18, 0.55), (34, 1)])
CLOUD = two_tone("Shot_Cloud", (128, 128), cloud, [(0, 1), (7, 0), (24, 0.55)])
FLAME = two_tone("Shot_Flame", (128, 128), cloud, [(0, 0), (14, 0.45), (28, 0.9)])
HOOP = two_tone("FX_Hoop", (256, 256), hoop, [(1, 0), (5, 0.8)])
MARK = two_tone("FX_Mark", (256, 256), hoop, [(0, INK), (3, 0)])
SPARK = two_tone("Shot_Spark", (32, 32), capsule(32, 32), [(2, 0), (9, 0.85)])
BOLT = two_tone("Shot_Bolt", (32, 32), lambda pen, inset, fill: pen.rectangle(
    (0, inset * FINE, 32 * FINE, (32 - inset) * FINE), fill), [(2, 0), (11, 1)])

# The picture fades, because a short trail ends long before its colours have run out.
FADE = f"{EFFECTS}/Pictures/Shot_Trail.png"
Image.merge("LA", (Image.new("L", (32, 32), 255), Image.linear_gradient("L").rotate(-90).resize((32, 32)))) \
    .convert("RGBA").save(f"{CONTENT}/{FADE}")
TRAIL = write(CONTENT, f"{EFFECTS}/Materials/Shot_Trail.mat",
              E("Material", shader="QOR/Particles/Alpha", _MainTex=FADE))


def between(low, high, unit=1.0):
    return f"{low * unit:.3g} {high * unit:.3g}"


def tinted(*parts):
    return E("Object", component("MaterialColorTintSwap", tintType="Purple"), *parts, name="Tinted")


def burst(name, picture, count, **look):
    return E("ParticleEffect", name=name, material=picture, loop=False, duration=0.05, emissionRate=0,
             bursts=f"0:{count}", **(dict(speed=0, sizeOverLife=POP, startAngle="0 360") | look))


def sparks(count, size, speed, **look):
    return burst("Sparks", SPARK, count, **(dict(
        life="0.15 0.3", speed=between(0.6, 1.2, speed), drag=5, size=between(0.7, 1.1, size), facing="Stretched",
        stretch=0.03, startAngle=None) | look))


def pool(size):
    return component("PoolObject", maxInstances=size, maxWarmUpInstances=size)


def impact(name, seconds, *parts, sound=None):
    write(CONTENT, f"{EFFECTS}/{name}.prefab", E(
        "Object", pool(IMPACT_POOL), component("DestroyDelayed", delay=seconds, pooledObject=True),
        component("MaterialColorTintMessage"), sound and component("EffectSound", event=sound),
        # Off the surface, which would cut the pictures in half.
        E("Object", *parts, name="Show", position=(0, 0.15, 0.35)), name=name))


def hit(size):
    return [burst("Flash", FLASH, 1, life=0.16, size=between(0.9, 1.1, size), order=1),
            tinted(burst("Star", STAR, 1, life=0.2, size=size * 1.35), sparks(round(3 + 2 * size), 0.2, 7 + 4 * size))]


impact("hit_small", 0.35, hit(0.8))
impact("hit", 0.35, hit(1.25))
impact("hit_hard", 0.4, hit(2))
impact("hit_big", 0.7, hit(2.4), burst("Dust", PUFF, 5, shape="Sphere", radius=0.4, life="0.4 0.6", speed="2 4", drag=4,
                                       size="0.9 1.4", order=-1), sound="Bullet_Impact/Metal")
impact("splash", 0.55, tinted(
    burst("Spray", CLOUD, 1, life=0.2, size=1.3),
    burst("Drops", ORB, 7, worldSpace=True, life="0.3 0.5", speed="3 6", gravity=16, size="0.3 0.5")),
    sound="Bullet_Impact/Water")
impact("boom", 1.1,
       burst("Flash", FLASH, 1, life=0.16, size=5, order=2),
       burst("Fire", FIRE, 7, shape="Sphere", radius=0.8, life="0.3 0.5", speed="3 7", drag=4, size="1.6 2.5", order=1),
       burst("Smoke", PUFF, 7, shape="Sphere", radius=1, life="0.6 1", speed="4 7", drag=4, gravity=-4, size="1.3 2",
             spin="-60 60", order=-1),
       tinted(burst("Ring", RING, 1, facing="Flat", life=0.35, size=6.5, sizeOverLife="0:0.3 0.4:0.85 1:1",
                    colourOverLife="0:#ffffffff 0.6:#ffffffff 1:#ffffff00"), sparks(12, 0.32, 22, life="0.3 0.5")),
       sound="Explosion/Small")


def flash(name, size, *more, seconds=None):
    # It flickers by itself, because the flashes of a fast gun run into each other.
    flicker = dict(emissionRate=0, duration=0.055, bursts="0:1", life=0.07, speed=0, startAngle="0 360",
                   sizeOverLife="0:1 1:0.6")
    write(CONTENT, f"{EFFECTS}/{name}.prefab", E(
        "Object", component("MaterialColorTintMessage"),
        component("MuzzleFlashController", muzzleFlashObjList="Flash", targetPositionOnRay=False,
                  muzzleFlashTime=seconds),
        E("Object",
          E("ParticleEffect", name="Star", material=FLASH, size=between(0.85, 1.15, size), order=1, **flicker),
          tinted(E("ParticleEffect", name="Rim", material=STAR, size=between(1.1, 1.4, size), **flicker), *more),
          name="Flash", active=False, position=(0, 0, size * 0.3)), name=name))


flash("flash_small", 0.85)
flash("flash_big", 1.7)
# The fastest shot has struck before the eye finds it: this streak stays on its way.
flash("flash_long", 1.3, burst("Streak", SPARK, 1, life=0.2, speed=45, size=0.55, facing="Stretched", stretch=0.09,
                               startAngle=None, shape="Cone", angle=0, rotation=(90, 0, 0), sizeOverLife="0:1 0.5:1 1:0"),
      seconds=0.2)


def shot(name, *parts):
    write(CONTENT, f"{SHOTS}/{name}.prefab", E(
        "Object", pool(SHOT_POOL), component("MaterialColorTintMessage"),
        component("Projectile", materialColorTint="."), *parts, name=name))


def tracer(length, width):
    return tinted(E("LineStrip", name="Tracer", material=TRACER, points=f"0,0,{-length * 0.6:g}; 0,0,{length * 0.4:g}",
                    worldSpace=False, startWidth=width, endWidth=width))


def blob(picture, size, **look):
    """One picture that faces the camera for the whole flight."""
    return burst("Body", picture, 1, **(dict(life=8, size=size, sizeOverLife=None, startAngle=None) | look))


def model(name, scale):
    return E("Use", template=f"Assets/Models/Projectiles/{name}.glb", name="Model", scale=scale)


def smoke(size, rate):
    return E("ParticleEffect", name="Smoke", material=PUFF, worldSpace=True, emissionRate=rate, life="0.25 0.4",
             speed=0.6, size=between(0.8, 1.2, size), startAngle="0 360", sizeOverLife=POP)


def trail(kind, behind, width, seconds):
    """Laid flat, because the camera looks down along the line of fire; and behind the shot, which it would cover."""
    return E(kind, E("properties", lifeTime=seconds), name="Trail", position=(0, 0, -behind), rotation=(0, 0, 90),
             material=TRAIL, colors="#ffffffd0,#ffffff60", widths=(width, width * 0.3))


def bolt(name, end, life):
    return E("Lightning", E("Object", name=f"{name}End", position=end), name=name, target=f"{name}End", material=BOLT,
             c1="#b48cff", c2="#7fe7ff", lengthOfLineRenderer=9, width=0.15, random=0.7, life=life,
             changecolor=False, changeWidth=False)


# A cheap trail is as many steps long as its time fits into a second.
shot("shot_small", tracer(1.2, 0.46), trail("Trail", 0.65, 0.1, 0.45))
shot("shot", tracer(1.55, 0.58), trail("Trail", 0.85, 0.15, 0.45))
shot("beam_bolt", tracer(3.2, 0.55), trail("Trail", 1.75, 0.18, 0.2))
shot("ball", tinted(blob(BURR, 0.85)))
shot("puff", tinted(blob(BURR, 1.1, spin="-160 160")))
shot("flame", tinted(
    blob(FLAME, "1.5 1.9", life=0.75, startAngle="0 360", spin="-300 300",
         sizeOverLife="0:0.45 0.35:0.95 0.85:1 1:0.3", order=1),
    E("ParticleEffect", name="Tail", material=FLAME, worldSpace=True, emissionRate=0, duration=0.03, bursts="0:1",
      life=0.12, speed=1.5, size="0.8 1.1", startAngle="0 360", sizeOverLife="0:1 1:0.5")))

# What comes at the squad has a burr for a head, whatever trails behind it: its own shots have none.
shot("fireball", tinted(
    blob(BURR, 1.05, order=1),
    E("ParticleEffect", name="Tail", material=FLAME, worldSpace=True, emissionRate=32, life="0.16 0.24", speed=0.5,
      size="0.65 0.9", startAngle="0 360", sizeOverLife="0:1 1:0.2", order=-1)))
shot("lance", tinted(tracer(3.2, 0.4), blob(BURR, 0.85, position=(0, 0, 1.2), order=1)),
     trail("Trail", 1.75, 0.18, 0.2))

shot("egg", model("egg", 1.7), tinted(blob(ORB, 1.25, position=(0, -0.3, 0))), smoke(0.6, 40))
shot("anchor", tinted(model("anchor", 1.15), blob(BURR, 1.2, position=(0, 0.4, 0), order=1)),
     trail("TrailFull", 0.8, 0.5, 0.3))
shot("arc", component("ProjectileHoming"), tinted(blob(BURR, 0.9)), trail("TrailFull", 0.3, 0.25, 0.35),
     bolt("Left", (-0.4, 0, -1.6), 0.17), bolt("Right", (0.4, 0, -1.4), 0.23), bolt("Ahead", (0, 0, 1.1), 0.13))

# It stops in the air, and then heads for whoever it is meant for.
shot("hover", component("ProjectileHoming"), tinted(blob(BURR, 1.15, spin="300 300")),
     trail("Trail", 0.3, 0.25, 0.35))

# It rolls on its side, below the height at which shots fly.
shot("keg", tinted(blob(BURR, 1.7, position=(0, -0.6, 0), order=-1)), E(
    "Object", component("BuildingAnimator", applyToName="Keg", rotateY=420),
    E("Use", template="Assets/Models/Props/drum.glb", name="Keg", position=(0.55, 0, 0), rotation=(0, 0, 90), scale=0.8),
    name="Model", position=(0, -0.7, 0)))

# Only the Lobber's tower throws it, so it can wear that one's colour.
write(CONTENT, f"{SHOTS}/bomb.prefab", E(
    "Object", pool(SHOT_POOL), component("Body", isKinematic=True), component("SphereCollider", radius=0.4),
    component("WeaponThrown", thrownWeaponType="ExplodeOnContact", useLocalGravity=True, localGravity=(0, -14, 0),
              facingType="Spin", spinVector=(0.6, 0, 0)),
    E("Object", component("MaterialColorTintSwap", tintType="Yellow"), model("bomb", 1.2), name="Tinted"),
    smoke(0.8, 24), name="bomb", layer="EnemyProjectile"))


def charge(name, seconds, line=None):
    """Tells that a strong shot is coming: it swells at the muzzle until the shot leaves."""
    write(CONTENT, f"{EFFECTS}/{name}.prefab", E(
        "Object", component("MaterialColorTintMessage"),
        component("MuzzleChargeContoller", particleSystems=["Core", "Star"], aimLine=line and "Line"),
        burst("Core", FLASH, 1, life=seconds, size=1.5, sizeOverLife="0:0.2 1:1", order=3, playAtStart=False),
        tinted(burst("Star", STAR, 1, life=seconds, size=2.3, sizeOverLife="0:0.25 1:1", spin="260 260", order=2,
                     playAtStart=False),
               line and E("LineStrip", name="Line", material=BOLT, startWidth=line, endWidth=line, enabled=False)),
        name=name))


charge("charge", 0.7)
# One hard shot will come along the line.
charge("charge_aim", 0.9, line=0.28)


def strike(name, falls, radius, seconds, area="Player", lies=0.0, lead=None):
    """Marks the ground under the squad's leader, or elsewhere, and strikes there. The ring that closes in tells when.
    What falls may `lie` there for the last seconds."""
    def ring(part, **look):
        return burst(part, MARK, 1, facing="Flat", life=seconds, position=(0, 0.2, 0), startAngle=None, **look)

    fall = seconds - lies
    write(CONTENT, f"{SHOTS}/{name}.prefab", E(
        "ProjectileTargetArea",
        component("PoolObject", maxInstances=16, maxWarmUpInstances=4), component("MaterialColorTintMessage"),
        component("TimelineEventHandlerGeneric"), component("TimelineController", endTime=seconds + 1),
        E("TimelineRange", name="Announce", from_=0, to=seconds + 0.5, endAction="Pause"),
        E("TimelineEvent", component("TimelineEventHandlerSendFireMessage"), from_=seconds, to=seconds + 0.1,
          eventType="OnStartTime"),
        tinted(ring("Edge", size=2 * radius, sizeOverLife="0:0.6 0.1:1 1:1")),
        ring("Clock", size=4 * radius, sizeOverLife="0:1 1:0.5"),  # white, as green is lost on grass to many eyes
        E("TimelineThread", falls,
          E("animate", E("Property", name="transform.localPosition", y=f"0:18 {fall:g}:{0.1 if lies else 0.3}")),
          name="Falling", from_=0, to=seconds),
        name=name, areaType=area, lead=lead, materialColorTint=".", hitEffectEnvironment=f"{EFFECTS}/boom.prefab"))


strike("strike", tinted(model("bomb", 1.6)), radius=1.5, seconds=1.3, lead=1.2)
# Several at once, in a row at the height of the squad.
strike("strike_row", tinted(model("burr", 1.4)), radius=1, seconds=1.5, area="PlayerLine")
# Sown all over the field, where they lie and tick.
strike("strike_mine", E("Use", template="Assets/Models/Machines/mine.glb", name="Model", scale=1.2), radius=1.1,
       seconds=2.4, area="ScreenSpace", lies=1.9)
