"""Makes the animation controllers of the people who fight: controllers.py CONTENT

The actions of a brain ask for states and parameters by name, so those names are fixed. Each way to hold a weapon has a
controller of its own, which differs in one layer.
"""
import sys

from markup import Element as E, write

CONTENT = sys.argv[1]
MOVES = "Assets/Models/Characters/moves.glb"
WAYS = {"f": (0, 1), "b": (0, -1), "l": (-1, 0), "r": (1, 0)}


def parameters(**kinds):
    return [E("Parameter", name=name, type=kind) for kind, names in kinds.items() for name in names.split()]


def state(name, clip=None, **more):
    return E("State", name=name, clip=clip, **more)


def go(source, target, when=None, **more):
    return E("Go", from_=source, to=target, when=when, **more)


def once(name, source, length, *parts):
    return E("Clip", *parts, name=name, source=source, length=length, loop=False)


def event(at, call, **argument):
    return E("Event", at=at, call=call, **argument)


def numbered(name, by, clips):
    """One of several clips, chosen by a number."""
    return E("Blend", [E("At", x=number, clip=clip) for number, clip in clips.items()], name=name, x=by, loop=False)


def in_all_directions(name, gait, x, y, **more):
    return E("Blend", E("At", clip="aim"),
             [E("At", x=right, y=ahead, clip=f"{gait}_{way}") for way, (right, ahead) in WAYS.items()],
             name=name, x=x, y=y, **more)


def jolt(name, trigger, clip):
    """A short movement of the upper body on top of whatever the figure is doing."""
    return E("Layer", state("Rest"), state(name, clip, loop=False),
             go("*", name, trigger, blend=0.02), go(name, "Rest", after=1, blend=0.05),
             name=name, mask="Spine", add=True)


def jolts():
    kick = E("Clip", E("Bone", name="Spine", rotation="0:0,0,0 0.25:-5,0,0 1:0,0,0"), name="kick", length=0.14)
    return [jolt("Recoil", "Shot", "kick"), jolt("Flinch", "HitTrigger", "hit"), kick]


def hold(way):
    """Moves the arms from the rifle's place to this weapon's, whatever the figure is doing."""
    return way and [E("Layer", state("Held", way), name="Hold", mask="Shoulders", add=True),
                    E("Clip", name=way, source=f"hold_{way}", reference="hold_rifle", length=1)]


def enemy(way=None):
    """Comes to `Fire` by itself whenever it stands, and leaves it only when the fire action has given up."""
    upright = "Ready Idle Fire Reload Taunt"
    entrances = "BumpStart SpawnAnim Hit"
    halted = "MoveMode != 2 and MoveMode != 3"
    return [
        parameters(bool="Aim Reload IsAlert", int="Ammo MoveMode",
                   float="StopStartDir Death SpawnAnim CrouchFire Hit LRDir DirLR",
                   trigger="DeadTrigger BossDeadTrigger HitFloorTrigger SpawnTrigger BumpStart BeginWithRun Shot "
                           "HitTrigger DuckTrigger StaggerTrigger TauntTrigger"),
        E("Parameter", name="DirFB", default=1), E("Parameter", name="AimWeight", default=1),
        E("Layer",
          state("Ready", "aim"), state("Idle", "idle"), state("BumpStart", "spawn", loop=False),
          state("SpawnAnim", "entrance"), state("Reload", "reloading"), state("Taunt", "taunt", loop=False),
          E("Blend", E("At", clip="aim"), E("At", x=1, clip="crouch"), name="Fire", x="CrouchFire"),
          in_all_directions("WalkStart", "walk", "DirLR", "DirFB"), in_all_directions("Walk", "run", "DirLR", "DirFB"),
          state("WalkStop", "walk_stop"),
          state("SprintStart", "run"), state("Sprint", "sprint"), state("SprintStop", "sprint_stop"),
          state("Stumble", "run", speed=0.7), state("Hit", "knocked"),
          numbered("Death", "Death", dict(enumerate(["die_back", "die_front", "die_spin", "die_back", "die_spin",
                                                     "die_front"], 1))),
          go("*", "Death", "DeadTrigger or BossDeadTrigger", blend=0.08),
          go("*", "BumpStart", "BumpStart", blend=0), go("*", "SpawnAnim", "SpawnTrigger", blend=0),
          go("Ready", "Sprint", "BeginWithRun", blend=0),
          go(f"{upright} WalkStart Walk", "Hit", "Hit > 0", blend=0.06),
          go(upright, "WalkStart", "MoveMode == 2"), go(upright, "SprintStart", "MoveMode == 3"),
          go(entrances, "WalkStart", "MoveMode >= 2", after=0.85), go(entrances, "Fire", after=0.85, blend=0.2),
          go("Ready", "Fire", after=0.25), go("Idle", "Fire", "Aim"), go("Idle", "Fire", after=0.95),
          go("Fire", "Reload", "Reload"), go("Reload", "Fire", "!Reload"),
          go("Fire", "Taunt", "TauntTrigger"), go("Taunt", "Fire", after=0.9), go("Fire", "Idle", "!Aim", blend=0.2),
          go("WalkStart", "Walk", after=0.3, blend=0.1), go("WalkStart Walk", "WalkStop", halted, blend=0.1),
          go("Walk", "Sprint", "MoveMode == 3"), go("SprintStart", "Sprint", after=0.6),
          go("Sprint", "SprintStop", halted, blend=0.4), go("Sprint", "Walk", "MoveMode == 2", after=0.5),
          go("Sprint", "Stumble", "DuckTrigger or StaggerTrigger"), go("Stumble", "Sprint", after=0.9),
          go("WalkStop SprintStop", "Fire", after=0.8, blend=0.05),
          name="Base Layer", ik=True),
        hold(way), jolts(),
        once("walk_stop", "aim", 0.4), once("sprint_stop", "aim", 0.9),
        once("reloading", "reload", 1.5, event(0.3, "AnimEventPlaySound", text="Wpn/Reload")),
        once("knocked", "stumble", 0.7, event(0.5, "OnAnimEvent_HitReset")),
        once("entrance", "spawn", 0.7, event(0.05, "OnAnimEvent_AIBrainHandler_int", number=1005),
             event(0.6, "OnAnimEvent_AIBrainHandler_int", number=1006)),
    ]


def flying():
    """A guard who hangs on a jetpack: he has only the states that firing and falling need."""
    return [
        parameters(bool="Aim Reload", float="Death", trigger="DeadTrigger Shot HitTrigger"),
        E("Parameter", name="AimWeight", default=1),
        E("Layer",
          state("Ready", "fly"), state("Fire", "fly_fire"), state("Reload", "fly"), state("Death", "die_spin", loop=False),
          go("*", "Death", "DeadTrigger", blend=0.08), go("Ready", "Fire", after=0.6),
          go("Fire", "Reload", "Reload"), go("Reload", "Fire", "!Reload"),
          name="Base Layer", ik=True),
        jolts(),
    ]


def squad(way=None, hovering=False):
    """The move action carries a member, far faster than legs could: they whirl on the spot and the body leans in."""
    def dash(way, right, ahead):
        lean = f"{ahead * 14},0,{-right * 16}"
        return E("Clip", E("Bone", name="GameRoot", position="0,0,0"), name=f"dash_{way}", source=f"run_{way}",
                 length=0.24), E("Clip", E("Bone", name="Root", rotation=lean), name=f"lean_{way}", length=1,
                                 reference="upright")

    return [
        parameters(bool="Fire", float="MoveLR MoveFB CrouchFire AimWeight Death CutsceneIndex",
                   trigger="DeadTrigger TriggerSpecialAttack Shot HitTrigger"),
        E("Layer",
          state("Move", "fly_fire") if hovering else in_all_directions("Move", "dash", "MoveLR", "MoveFB"),
          state("Special", "special", loop=False), state("Cutscene", "cheer"),
          # Backwards, towards the camera: who falls away from it looks as if he stood.
          numbered("Death", "Death", dict(enumerate(["die_back", "die_spin", "die_back"]))),
          go("*", "Death", "DeadTrigger", blend=0.08),
          go("Move", "Special", "TriggerSpecialAttack", blend=0.1), go("Special", "Move", after=0.9),
          name="FullBody", ik=True),
        E("Layer",
          E("Blend", E("At", clip="upright"),
            [E("At", x=right, y=ahead, clip=f"lean_{way}") for way, (right, ahead) in WAYS.items()],
            name="Lean", x="MoveLR", y="MoveFB"),
          name="Lean", add=True),
        hold(way), jolts(),
        E("Clip", E("Bone", name="Root", rotation="0,0,0"), name="upright", length=1),
        [dash(way, *towards) for way, towards in WAYS.items()],
    ]


for key, parts in (("ENEMY", enemy()), ("ENEMY_SH", enemy("hip")), ("ENEMY_FL", enemy("hose")),
                   ("ENEMY_FLYING", flying()),
                   ("SQUAD", squad()), ("SQUAD_SH", squad("hip")), ("SQUAD_FL", squad("hose")),
                   ("SQUAD_FLYING", squad(hovering=True))):
    write(CONTENT, f"Assets/World/Controllers/{key}.controller", E("AnimatorGraph", parts, name=key, clips=MOVES))
