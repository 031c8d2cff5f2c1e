"""Makes the templates of guns, vehicles, mines and mechs, and their controllers: machines.py CONTENT

What lies below `sized` is in home units, and grows in raids.
"""
import json
import sys

from markup import Element as E, component, write
from model import Model

CONTENT = sys.argv[1]
FOLDER = "Assets/World/Machines"
EFFECTS = "Assets/World/Effects/Buildings"
BLAST = f"{EFFECTS}/MachineBlast.prefab"
MORTAL = [component("Health"), component("TintChildMaterials")]
PUFF, FIRE, CHIPS = (f"Assets/World/Effects/Materials/{name}.mat" for name in ("FX_Puff", "FX_Fire", "Chips"))


def machine(name, *parts):
    return write(CONTENT, f"{FOLDER}/{name}.prefab", E("Object", *parts, name=name.removeprefix("Parts/")))


def use(model, *parts, **placing):
    return E("Use", *parts, template=model.path, **(dict(name="Model") | placing))


def sized(*parts, share=0.5):
    return E("Object", component("IslandScale", share=share), *parts, name="Sized")


def tinted(tint):
    return component("MaterialColorTintSwap", tintType=tint)


def target(owner, height, radius, below=0.0):
    """The squad shoots level, so what can be hit reaches down to the ground, `below` the machine."""
    top = height + radius
    return [E("CapsuleCollider", component("HitInfoRedirector", target=owner), name="Shape",
              center=(0, (top - below - radius) / 2, 0), radius=radius, height=top + below + radius),
            E("TargetMarker", name="Heart", position=(0, height, 0), targetType="NONE"),
            E("Object", name="Head", position=(0, top, 0))]  # where its health floats


def wobbling(force):
    return component("TurretHitReact", hitForce=force, reboundForce=20, dampeningForce=1.14)


def firing(seconds):
    """Rests until its range is played."""
    return [component("TimelineController", endTime=seconds + 2, defaultRange="rest"),
            E("TimelineRange", name="fire", from_=0, to=seconds + 0.1, endAction="Pause"),
            E("TimelineRange", name="rest", from_=seconds + 1, to=seconds + 1.1, endAction="Pause")]


def recoil(rest, kick, seconds):
    way = f"0:{rest:.2f} 0.04:{rest - kick:.2f} {seconds:g}:{rest:.2f}"
    return E("animate", E("Property", name="transform.localPosition", z=way, ease="SineEaseOut"))


def pattern(kind, name="fight", **members):
    return component(f"AttackPattern{kind}", patternName=name, weightInvert=False, **members)


def turret(name, tint, *patterns, kick=0.2, seconds=0.3, turn=0.9):
    model = Model(CONTENT, f"gun_{name}_gun", "Machines")
    thrown = "ammo" in model  # it is away until the gun has been wound up again
    machine(
        model.name,
        component("TurretController", turretName=name, firepointObjectName="muzzle", ammoName="", fireTimeline="Model",
                  aimOrder="FacingAndPitch", turnTime=turn, pitchTime=turn, destroyedVFXPrefab=BLAST),
        wobbling(5), component("AttackPatternManager"), pattern("Inactive", "idle"), patterns, MORTAL,
        sized(target(model.name, height=0.9, radius=0.95, below=1),
              use(model, tinted(tint), firing(2.4 if thrown else seconds),
                  E("Set", component("TimelineThread", recoil(model.at("barrel")[2], kick, seconds), from_=0),
                    E("Object", name="muzzle"), object="barrel"),
                  thrown and E("Set", component("TimelineThread", from_=2.4), object="ammo"))))


def rig(yaw, pitch, tips):
    return component("VehicleWeapon", yawObjName=yaw, pitchObjName=pitch, weaponTipNames=tips, destroyedVFXPrefab=BLAST)


def flak():
    model = Model(CONTENT, "flak_gun", "Machines")
    machine(model.name, rig("root", "head", ["weapontip0"]), wobbling(3), MORTAL,
            sized(target(model.name, height=1.0, radius=1.05, below=1), use(model, tinted("Yellow"))))


def vehicle(name, tint, height, radius):
    hull, gun = Model(CONTENT, name, "Machines"), Model(CONTENT, f"{name}gun", "Weapons")
    machine(name, rig("Yaw", "Pitch", [tip for tip in ("Tip0", "Tip1") if tip in gun]), wobbling(2), MORTAL,
            sized(target(name, height, radius),
                  E("Object", tinted(tint), use(hull), use(gun, name="Gun", position=hull.at("Gun1")), name="Wobble")))


def mine():
    model = Model(CONTENT, "mine", "Machines")
    body = write(CONTENT, f"{FOLDER}/Parts/mine_body.prefab", E(
        "Object", sized(use(model, tinted("Yellow")), share=0.7), name="mine_body"))
    crater = write(CONTENT, f"{FOLDER}/Parts/mine_crater.prefab", E(
        "Object", sized(use(Model(CONTENT, "crater", "Machines"))),
        E("ParticleEffect", name="Smoke", material=PUFF, shape="Cone", angle=8, radius=0.3, emissionRate=6,
          life="0.8 1.3", speed="1 1.8", size="0.5 0.9", colour="#6b6f78", startAngle="0 360",
          sizeOverLife="0:0.3 0.3:1 1:0"), name="mine_crater"))
    machine("mine",
            component("MineController", minePrefabLink="Body", destroyedPrefabLink="Crater",
                      revealVFXPrefab=f"{EFFECTS}/MineReveal.prefab", explodeVFXPrefab=f"{EFFECTS}/MineBlast.prefab"),
            E("PrefabLink", name="Body", prefabLink=body), E("PrefabLink", name="Crater", prefabLink=crater))


def state(name, clip, **more):
    return E("State", name=name, clip=clip, **more)


def go(source, to, when=None, **more):
    return E("Go", from_=source, to=to, when=when, **more)


def triggers(*names):
    return [E("Parameter", name=name, type="trigger") for name in names]


def event(at, text, call="OnAnimEvent_AIBrainHandler_string"):
    return E("Event", at=at, call=call, text=text)


def controller(name, *parts, **members):
    return write(CONTENT, f"Assets/World/Controllers/{name}.controller", E("AnimatorGraph", *parts, name=name, **members))


def wreck(name, size, **placing):
    """Burns from the moment in which it is switched on."""
    look = dict(shape="Sphere", radius=size * 0.3, startAngle="0 360", sizeOverLife="0:0.3 0.2:1 1:0", worldSpace=True)
    return E("Object",
             E("ParticleEffect", component("EffectSound", event="Explosion/Large"), name="Fire", material=FIRE,
               bursts="0:8", emissionRate=9, life="0.3 0.55", speed="1 4", size=f"{size * 0.6:g} {size:g}", order=1, **look),
             E("ParticleEffect", name="Smoke", material=PUFF, emissionRate=12, life="0.9 1.4", speed="1 2", gravity=-4,
               size=f"{size * 0.6:g} {size:g}", colour="#6b6f78", **look),
             name=name, **placing)


def gyro():
    def flight(name, length, position, rotation, **more):
        return E("Clip", E("Bone", name="Hull", position=position, rotation=rotation), name=name, length=length, **more)

    flying = controller(
        "GYRO", triggers("ExitTrigger"), E("Parameter", name="ExitDir"),
        E("Layer", state("Intro", "lift"), state("Idle", "hover"), state("Exit", "spin"),
          go("Intro Idle", "Exit", "ExitTrigger", blend=0.05), go("Intro", "Idle", after=0.95), name="Base Layer"),
        flight("lift", 1.2, "0,0,0", "0:0,0,0 0.5:12,0,0 1:6,0,0", loop=False),
        flight("hover", 2.4, "0:0,0,0 0.5:0,0.06,0 1:0,0,0", "0:6,0,-2 0.5:6,0,2 1:6,0,-2"),
        flight("spin", 1.6, "0:0,0,0 0.3:0,0.5,-0.2 0.6:0,0.3,-0.6 1:0,-0.6,-1",
               "0:0,0,0 0.25:10,120,15 0.5:20,270,25 0.65:25,400,25 0.8:30,540,30 0.9:30,660,30 1:35,780,35", loop=False))
    model = Model(CONTENT, "gyro", "Machines")
    machine("gyro", component("EnemyHeliController"), component("Animator", controller=flying), MORTAL,
            sized(target("gyro", height=0.7, radius=0.85, below=1.6),
                  E("Object", use(model, tinted("Purple"), component("BuildingAnimator", applyToName="Rotor", rotateY=900)),
                    wreck("Wreck", 2, position=(0, 0.8, 0), active=False), name="Hull"), share=0.35),
            component("HealthActivateObject", E("objectList", E("Item", gameObj="Wreck", belowActivate=0.01))))


def arm(name):
    """The enemy is a bare holder. Its weapon carries the model and the rig, and four parts that fire."""
    model = Model(CONTENT, name, "Weapons")
    machine(f"Parts/{name}_holder")
    write(CONTENT, f"Assets/World/Weapons/{name}.prefab", E(
        "Object",
        # A box, for a ball that is shot off would roll to the squad's feet.
        component("BoxCollider", center=(0, 0, 0.35), size=(0.7, 0.7, 0.8)),
        component("Body", isKinematic=True, mass=40, drag=0.4, angularDrag=3),
        component("WeaponProjectile", weaponTipLocator="Tip0"), component("PoolObject", maxInstances=4),
        component("VehicleWeapon", yawObjName="Yaw", pitchObjName="Pitch", weaponTipNames=["Tip0"]),
        component("HitInfoRedirector"), component("TargetMarker", targetType="EnemyTurret"), use(model, scale=1.3),
        name=name))


def upheaval():
    """The floor through which a mech breaks smokes before anything is seen, and bursts with its first eye.

    Gives the effects, and the curves that switch them on in the clip of its rising.
    """
    look = dict(emitting=False, worldSpace=True, startAngle="0 360", shape="Cone")
    cloud = dict(material=PUFF, sizeOverLife="0:0.3 0.15:1 0.7:0.85 1:0", spin="-60 60", **look)
    effects = [
        E("ParticleEffect", name="Warning", angle=30, radius=2.6, emissionRate=26, life="0.5 0.8", speed="1.5 3.5",
          size="0.9 1.6", **cloud),
        E("ParticleEffect", name="Rubble", material=CHIPS, angle=45, radius=2.4, emissionRate=60, life="0.9 1.3",
          speed="9 17", gravity=24, size="0.8 1.7", spin="-420 420", sizeOverLife="0:1 0.85:1 1:0", sheetColumns=4,
          sheetCycles=0, order=1, **look),
        E("ParticleEffect", name="Dust", angle=80, radius=3.2, emissionRate=40, life="0.6 1", speed="4 8", drag=3,
          size="1.8 3.2", **cloud)]
    spans = dict(Warning=(0, 0.15), Rubble=(0.15, 0.3), Dust=(0.15, 0.45))
    return effects, [
        E("Curve", object=name, component="ParticleEffect", member="emitting",
          keys=f"{start}:0 {start + 0.01:g}:1 {end}:1 {end + 0.01:g}:0") for name, (start, end) in spans.items()]


def walker(name, height, radius):
    model = Model(CONTENT, name, "Machines")
    steps = [event(0.2, "Mech/FS_End_Strafe"), event(0.7, "shake")]
    roar = event(0.1, "Mech/Roar", call="AnimEventPlaySound")
    ground, breaking = upheaval()
    walking = controller(
        name.upper(), triggers("SpawnTrigger", "Roar", "Taunt", "DeadTrigger"), E("Parameter", name="Strafe"),
        E("Layer",
          state("SPAWNFIRSTFRAME", "buried"), state("SPAWN", "rising"),
          E("Blend", E("At", x=-1, clip="strafe_l"), E("At", clip="idle"), E("At", x=1, clip="strafe_r"),
            name="Strafe", x="Strafe"),
          state("Roar", "roar", loop=False), state("Taunt", "taunt", loop=False), state("Death", "die", loop=False),
          go("*", "Death", "DeadTrigger"), go("SPAWNFIRSTFRAME", "SPAWN", "SpawnTrigger", blend=0),
          go("SPAWN Roar Taunt", "Strafe", after=0.95), go("Strafe", "Roar", "Roar"), go("Strafe", "Taunt", "Taunt"),
          name="Base Layer"),
        E("Clip", E("Bone", name="Model", position="0,-2.4,0"), name="buried", source="asleep"),
        E("Clip", E("Bone", name="Model", position="0:0,-2.4,0 0.15:0,-2.3,0 0.5:0,0.25,0 0.6:0,0,0 1:0,0,0"),
          event(0, "CS/MineField1_Intro", call="AnimEventPlaySound"),
          event(0.15, "Explosion/Large", call="AnimEventPlaySound"), breaking, name="rising", source="spawn",
          length=3.4, loop=False),
        E("Clip", steps, name="strafe_l"), E("Clip", steps, name="strafe_r"), E("Clip", roar, name="roar"),
        E("Clip", event(0.05, "shakeDeath"), event(0.8, "end"), name="die"),
        clips=model.path)
    shapes = write(CONTENT, f"{FOLDER}/Parts/{name}_shapes.prefab", E(
        "CharacterColliderSetup", E("colliders", E("Part", collider="Body", boneName="Body")),
        E("CapsuleCollider", name="Body", center=(0, -0.3, 0), radius=radius, height=height * 2 + radius),
        name=f"{name}_shapes"))
    # Under the side of a wide body, neither its heart nor an arm is near enough to be aimed at.
    marks = [E("TargetMarker", name=part, position=(x, 0, 0), targetType="NONE")
             for part, x in (("Heart", 0), ("LeftSide", -0.7 * radius), ("RightSide", 0.7 * radius))]
    machine(name, component("Animator", controller=walking), component("CharacterColliderSets", collidersHigh=shapes),
            MORTAL, ground,
            sized(use(model, E("Set", marks, wreck("CollapseVFX", 3, active=False), object="Body")), share=0.8))


def on_show(name, weapon):
    """The mech as dialogs and the home island have it: whole, awake, and harmless."""
    model, arms = Model(CONTENT, name, "Machines"), Model(CONTENT, weapon, "Weapons")
    posing = controller(
        f"{name.upper()}_UI", triggers("Roar", "Taunt"),
        E("Layer", state("Idle", "idle"), state("Roar", "roar", loop=False), state("Taunt", "taunt", loop=False),
          go("Idle", "Roar", "Roar"), go("Idle", "Taunt", "Taunt"), go("Roar Taunt", "Idle", after=0.95),
          name="Base Layer"),
        clips=model.path)
    machine(f"{name}_show", component("Animator", controller=posing), component("UIMechController"),
            use(model, [E("Set", use(arms, name="Arm", scale=1.3), object=f"{side}_Wrist_Prop") for side in "LR"]))


# How a gun sways, kicks and turns, if not like any other.
OWN_WAYS = {
    "sprinkler": ([pattern("Sweep", sweepAngle=8, sweepRate=3.2)], dict(kick=0.1, seconds=0.13)),
    "kettle": ([pattern("Random", faceAngleRandom=5, pitchAngleRandom=2, randomUpdateType="OnShot"),
                pattern("Sweep", sweepAngle=4, sweepRate=5, dieOffRate=1, randomUpdateType="OnShotInterp")],
               dict(kick=0.08, seconds=0.1)),
    "lobber": ([pattern("TargetOffset", vOffsetMin=(-1.5, 0, -1.5), vOffsetMax=(1.5, 0, 1.5))],
               dict(kick=0.25, seconds=0.6, turn=1.3)),
    "anchor": ([], dict(kick=0.3, seconds=0.5, turn=1.4)),
    "coil": ([pattern("AimHigh", aimHighAngle=-8)], dict(kick=0.25, seconds=0.4)),
}

with open(f"{CONTENT}/server/AllTheCards2.JSON") as cards:
    for card in json.load(cards)["buildingCardDefinitions"]:
        if card.get("buildingSubType") == "Turret" and "/gun_" in card["assetPath"]:
            gun = card["assetPath"].split("/gun_")[1].removesuffix("_a.prefab")
            patterns, ways = OWN_WAYS.get(gun, ([], {}))
            turret(gun, card["element"].capitalize(), *patterns, **ways)
flak()
vehicle("buggy", "Yellow", height=0.7, radius=0.9)
vehicle("tank", "Green", height=0.7, radius=1.1)
mine()
gyro()
arm("MECH_WEAPON_Claw_RED")
arm("MECH_WEAPON_Hose_BLU")
walker("mech_crab", height=0.9, radius=1.0)
walker("mech_heron", height=1.3, radius=0.7)
on_show("mech_crab", "MECH_WEAPON_Claw_RED")
on_show("mech_heron", "MECH_WEAPON_Hose_BLU")
