"""Makes the rigs and parts of all skins, their hit shapes, and what figures share: characters.py CONTENT"""
import json
import os
import sys

from markup import Element as E, component, write

CONTENT = sys.argv[1]
FOLDER = "Assets/World/Characters"
MODELS = "Assets/Models/Characters"
BULK = {"slim": 0.88, "female": 0.92, "heavy": 1.0, "tank": 1.18}
FOCUSED = ("hat_feather", "hat_lantern")  # worn by the members whose skill is Focus
MEDALS = {"RED": "#f0503c", "GREEN": "#58c43c", "BLUE": "#3c96f0", "PURPLE": "#b45ae6", "YELLOW": "#ffd23e"}


def joint(above, axis, twist, swing=(0, 0)):
    return above, dict(axis=axis, swingAxis=(0, 0, 1), lowTwist=twist[0], highTwist=twist[1],
                       swing1=swing[0], swing2=swing[1])


# Bone: how far the middle of its capsule lies above it, radius, height, mass, and the joint that it hangs on.
LIMBS = {
    "Root": (0.0, 0.22, 0.44, 12, (None, None)),
    "Spine": (0.22, 0.27, 0.54, 14, joint("Root", (0, 1, 0), (-20, 20), (25, 15))),
    "Head": (0.3, 0.3, 0.6, 5, joint("Spine", (0, 1, 0), (-40, 40), (30, 20))),
    **{f"{side}_{name}": limb for side in "LR" for name, limb in {
        "Arm": (-0.12, 0.1, 0.3, 3, joint("Spine", (0, -1, 0), (-50, 50), (100, 80))),
        "Forearm": (-0.16, 0.1, 0.36, 2, joint(f"{side}_Arm", (1, 0, 0), (-120, 0))),
        "Thigh": (-0.13, 0.12, 0.32, 6, joint("Root", (1, 0, 0), (-80, 25), (15, 25))),
        "Calf": (-0.16, 0.12, 0.36, 4, joint(f"{side}_Thigh", (1, 0, 0), (0, 110))),
    }.items()},
}


def hit_shapes(body):
    def limb(bone, middle, radius, height, mass, hinge):
        return E("CapsuleCollider",
                 component("Body", mass=mass, angularDrag=2, isKinematic=True),
                 hinge[0] and component("SwingJoint", **hinge[1]),
                 name=bone, center=(0, middle, 0), radius=radius * (1 if bone == "Head" else BULK[body]), height=height)

    parts = [E("Part", collider=bone, boneName=bone, jointParentRigidBodyName=values[4][0])
             for bone, values in LIMBS.items()]
    return write(CONTENT, f"{FOLDER}/Shapes/shapes_{body}.prefab", E(
        "CharacterColliderSetup", E("colliders", parts), [limb(bone, *values) for bone, values in LIMBS.items()],
        name=f"shapes_{body}"))


def rig(body):
    write(CONTENT, f"{FOLDER}/rig_{body}.prefab", E(
        "Use",
        component("Animator"),
        component("CharacterAvatarRoot"),
        component("CharacterColliderSets", collidersHigh=hit_shapes(body)),
        E("Set", E("TargetMarker", name="Chest", position=(0, 0.2, 0), targetType="NONE"), object="Spine"),
        template=f"{MODELS}/rig_{body}.glb", name=f"rig_{body}"))


def parts():
    """One template for each model that a skin names."""
    with open(os.path.join(CONTENT, "server/CharacterSkins.JSON")) as file:
        paths = {entry.split(":")[1] for skin in json.load(file) for entry in skin["bodyPartPrefabMap"]}
    for path in paths:
        name = os.path.basename(path).removesuffix(".prefab")
        worn = name in FOCUSED and E("Use", template="Assets/World/Skills/Focus.prefab", name="Focus")
        write(CONTENT, path, E("Use", worn, template=f"{MODELS}/{name}.glb", name=name))


def crowns():
    for name in ("Combined_Crown", "Combined_Crown_MenuScreens"):
        write(CONTENT, f"{FOLDER}/Shared/{name}.prefab", E(
            "Object",
            E("Use", template="Assets/Models/Goods/crown.glb", name="Solo Crown", position=(0, 0.85, 0), scale=0.22),
            E("Use", template="Assets/Models/Goods/trophy.glb", name="Cartel Crown", position=(0, 1.2, 0), scale=0.18),
            name=name))


def medals():
    for element, colour in MEDALS.items():
        write(CONTENT, f"{FOLDER}/Shared/Medal{element}.prefab", E(
            "RewardMedal",
            component("PoolObject", maxInstances=8, maxWarmUpInstances=2),
            component("MedalFlight", model="Medal", tint=colour),
            E("Object", E("Use", template="Assets/Models/Goods/medal.glb", position=(0, -0.4, 0), scale=0.4),
              E("Object", E("UITextBlockCustom", name="Worth", fontStyle="Ingame_Outline", textVerticalAlignment="Center"),
                position=(-0.3, -0.1, 0.3), rotation=(0, 180, 0), scale=0.028),
              name="Medal"),
            name=f"Medal{element}"))


def shadow_plane():
    """For a figure that casts no real shadow: its parent must be the figure, whose feet tell it where they are."""
    material = write(CONTENT, f"{FOLDER}/Shared/ShadowPlane.mat", E("Material", shader="QOR/ShadowPlane"))
    write(CONTENT, f"{FOLDER}/Shared/ShadowPlane.prefab", E(
        "SpriteRenderer", component("CharacterShadowPlaneUpdate"),
        name="ShadowPlane", sprite="Assets/World/Effects/Pictures/Glow_Round.png", material=material,
        rotation=(90, 0, 0), scale=2))


def menu_controller():
    """All builds share their clips, and so their controller."""
    def state(name, clip, **more):
        return E("State", name=name, clip=clip, **more)

    def go(source, target, when=None, **more):
        return E("Go", from_=source, to=target, when=when, **more)

    triggers = ["LevelUp", "Reward", "Select", "TutorialLeft", "TutorialRight", "ExitTutorial"]
    write(CONTENT, "Assets/World/Controllers/SQUADUI.controller", E(
        "AnimatorGraph",
        E("Parameter", name="Weapon"), E("Parameter", name="Random"), E("Parameter", name="EvoBool", type="bool"),
        E("Parameter", name="Fire", type="bool"), E("Parameter", name="Cheers", type="bool"),
        [E("Parameter", name=f"{name}Trigger", type="trigger") for name in triggers],
        E("Layer",
          E("Blend", [E("At", x=x, clip=clip) for x, clip in enumerate(("present", "present_hip", "present_hose"))],
            name="Idle", x="Weapon", default=True),
          state("Rest", "idle"), state("Fire", "fire"),
          state("Evo", "lift"),
          state("LevelUpEnter", "salute", loop=False, speed=1.6), state("LevelUpLoop", "cheer"),
          state("Reward", "taunt", loop=False), state("Select", "salute", loop=False), state("Cheer", "cheer"),
          state("TutorialLeft", "talk_l"), state("TutorialRight", "talk_r"),
          go("*", "LevelUpEnter", "LevelUpTrigger"), go("LevelUpEnter", "LevelUpLoop", after=0.6),
          go("Idle", "Cheer", "Cheers", after=0.95, blend=0.2),
          go("*", "Reward", "RewardTrigger"), go("*", "Select", "SelectTrigger"),
          go("*", "TutorialLeft", "TutorialLeftTrigger"), go("*", "TutorialRight", "TutorialRightTrigger"),
          go("*", "Idle", "ExitTutorialTrigger"),
          go("LevelUpLoop Reward Select", "Idle", after=0.95, blend=0.25),
          go("Idle Rest LevelUpLoop Reward Select", "Fire", "Fire", blend=0.1), go("Fire", "Idle", "!Fire", blend=0.25),
          go("Idle Rest", "Evo", "EvoBool"), go("Evo", "Idle", "!EvoBool"),
          go("Idle", "Rest", "Random > 0.33 and Random &lt; 0.66", blend=0.3),  # a new member's card asks for 1
          go("Rest", "Idle", "Random &lt; 0.33", blend=0.3), go("Rest", "Idle", "Random > 0.66", blend=0.3),
          name="FullBody", ik=True),
        E("Clip", E("Bone", name="R_Forearm", rotation="0:-15,0,0 0.4:-120,0,0 0.55:-120,0,0 1:-15,0,0"),
          E("Bone", name="R_Arm", rotation="0,0,15"), E("Bone", name="L_Arm", rotation="0,0,-25"),
          E("Bone", name="L_Forearm", rotation="-30,0,0"), E("Bone", name="R_Hand", rotation="0,0,0"),
          name="lift", source="idle", length=1.4),
        name="SQUADUI", clips=f"{MODELS}/moves.glb"))


for build in BULK:
    rig(build)
parts()
crowns()
medals()
shadow_plane()
menu_controller()
write(CONTENT, f"{FOLDER}/Shared/GYM_Weight.prefab", E(
    "Object",
    [E("Use", template="Assets/Models/Projectiles/ball.glb", position=(x, 0, 0), scale=0.5) for x in (-0.14, 0.14)],
    name="GYM_Weight", active=False))
