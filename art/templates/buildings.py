"""Wraps every building model in the templates that the card definitions name: buildings.py CONTENT"""
import json
import os
import sys

import scenery
from markup import Element as E, component, write
from model import Model

CONTENT = sys.argv[1]
FOLDER = "Assets/World/Buildings"
EFFECTS = "Assets/World/Effects/Buildings"
TINTS = {"RED": "Red", "GREEN": "Green", "BLUE": "Blue", "PURPLE": "Purple", "YELLOW": "Yellow"}

# Parts that move, by their names: degrees a second, and for a swing its rate.
MOTIONS = {
    "Flag": dict(rotateY=45, useSinWave=True, sinWaveRate=170),
    "Flame": dict(rotateZ=70, useSinWave=True, sinWaveRate=520),
    "Radar": dict(rotateY=70),
    "Wheel": dict(rotateZ=60),
    "Propeller": dict(rotateZ=420),
    "Beam": dict(rotateZ=24, useSinWave=True, sinWaveRate=110),
    "StickL": dict(rotateZ=90, useSinWave=True, sinWaveRate=400),
    "StickR": dict(rotateZ=-90, useSinWave=True, sinWaveRate=400),
    "Crane": dict(rotateY=22, useSinWave=True, sinWaveRate=40),
}
# What the banner says where it is not by the number of guards that the building falls, by its spawners.
ORDERS = {("pl_tur0",): "STAGE_Gun", ("pl_tur0", "pl_wall"): "STAGE_Gun", ("pl_mine", "pl_tur0"): "STAGE_Mines", ("pl_vcle",): "STAGE_Vehicle",
          ("pl_wall",): "STAGE_Wall"}
MINES = 2  # how far in front of their patch they lie
REACH = {1: 2.4, 3: 4.2, 7: 6.5}


def motions(model):
    return [component("BuildingAnimator", applyToName=part, **motion) for part,
            motion in MOTIONS.items() if part in model]


def fill_display(model):
    if "FillObject" in model:
        return component("StorageLevel_Gold", fillObject="FillObject")
    if "Dial" in model:
        return component("StorageLevel_Oil", clippedFillObject="ClippedFillObject", dial="Dial")
    return "ClippedFillObject" in model and component("StorageLevel_Gloop", clippedFillObject="ClippedFillObject")


def wall_pieces(model):
    return [
        E("Set",
          component("WallSectionMarker", neighbour=direction, isEndPillar=kind == "Pillar" or None),
          component("BoxCollider", **model.box(f"{kind}_{direction}")),
          component("BuildingDestructible", destroyedEffect=f"{EFFECTS}/WallBreak.prefab"),
          object=f"{kind}_{direction}", layer="DestroySurface")
        for direction in range(6) for kind in ("Section", "Pillar")]


def wall_tower(model):
    """The tower is what a player aims at. It takes hits to the end, whichever pieces have broken off."""
    return E("BoxCollider",
             component("BuildingDestructible", finalDestructible=True, destroyedEffect=f"{EFFECTS}/WallBreak.prefab"),
             name="Tower", layer="DestroySurface", center=(0, 0.9, 0), size=(1.6, 1.8, 1.6))


def drums(model):
    """At the corners of a hut's forecourt, clear of the guards' lanes."""
    floor = model.at("Post0")[1]
    return [E("Use", template=DRUM, name=f"Drum{i}", position=(x, floor, z), scale=str(round(1 / scenery.RAID, 4)))
            for i, (x, z) in enumerate(((1.3, 2.05), (-1.3, 2.05)))]


def solid(model):
    """What stops shots and dropped things, in raids only. A gun's parapet does not, or it would shelter the gun."""
    if "Gun" not in model and "VehicleSpawner" not in model:
        return E("Set", E("MeshCollider", name="Solid", mesh=f"{model.path}#{model.name}"),
                 model.name.startswith("guard_") and drums(model), object="Near")
    (width, _, depth), floor = model.box(model.name)["size"], model.at("Door")[1]
    plinth = E("BoxCollider", name="Solid", center=(0, floor / 2, 0), size=(width * 0.75, floor, depth))
    return E("Set", plinth, object="Near")


def shown(part, *children, **span):
    return E("Set", component("TimelineThread", *children, **span), object=part)


def states(model):
    """The timeline of a building that shows a state: what goes on its root, and what on its model."""
    if "Unlocked" in model:
        return [
            component("TimelineController", endTime=5),
            E("TimelineRange", name="Locked", from_=0, to=1, endAction="Pause"),
            E("TimelineRange", name="Unlocking", from_=2, to=3, endAction="Continue", endPlayRange="Unlocked"),
            E("TimelineRange", name="Unlocked", from_=4, to=4.5, endAction="Pause"),
            E("TimelineThread", E("Use", template=f"{EFFECTS}/Sparkle7.prefab"), name="Repair", from_=2.05, to=3.9),
        ], [shown("Locked", from_=0, to=2.3), shown("Unlocked", from_=2.3), shown("Flag", from_=2.3)]
    if "Treasure" in model:
        y = model.at("Treasure")[1]
        hover = E("Property", name="transform.localPosition", y=f"0:{y:.1f} 1:{y + 0.3:.1f} 2:{y:.1f}",
                  ease="SineEaseInOut")
        return [
            component("TimelineController", endTime=4, defaultRange="OFF"),
            E("TimelineRange", name="ON", from_=0, to=2),
            E("TimelineRange", name="OFF", from_=3, to=3.5, endAction="Pause"),
        ], [shown("Treasure", E("animate", hover), from_=0, to=2.5)]
    return None, None


def emblem(model):
    """The badge of the island's cartel, on the flag of the headquarters, which is enlarged so that it can be read."""
    box = model.box("Flag")
    (x, y, _), size = box["center"], box["size"][1] * 0.8
    material = write(CONTENT, f"{FOLDER}/Shared/Emblem.mat",
                     E("Material", shader="QOR/Emblem", _Place=f"{x * 0.9:.2f} {y:.2f} {-size:.2f} {size:.2f}"))
    cloth = component("MeshHolder", mesh=f"{model.path}#Flag")
    badge = E("MeshRenderer", cloth, component("ClanBrand"), name="Emblem", material=material, castShadows=False)
    return E("Set", badge, object="Flag", scale=1.6)


def intact(model, kind):
    """What stands: the model with all that moves, fills, breaks and takes the element's colour."""
    tint = kind.tint and component("MaterialColorTintSwap", tintType=kind.tint)
    timeline, threads = states(model)
    is_wall = "Section_0" in model
    return write(CONTENT, f"{FOLDER}/Intact/{model.name}_intact.prefab", E(
        "Object", tint, motions(model), fill_display(model), timeline,
        is_wall and [component("BuildingDestructibleGroup"), wall_tower(model)],
        kind.is_built and component("ConstructionSite", site=f"{FOLDER}/Shared/site_{kind.cells}.prefab",
                                    building="Body"),
        E("Use", threads, is_wall and wall_pieces(model), kind.stem == "hq" and emblem(model),
          "Near" in model and kind.is_attacked and not is_wall and solid(model),
          "Gun" in model and E("Set", component("MachineStandIn"), tint, object="Gun"),
          template=model.path, name="Body"),
        name=f"{model.name}_intact"))


def posts(model, deck, kind):
    """Where guards appear. Buildings whose posts lie alike share a file."""
    if kind.cells == 1:
        # Two staggered rows, so that each guard has a lane of the picture to himself.
        floor = model.at("Post0")[1]
        # Fliers hover up to a metre to either side of theirs. Beside the playfield nobody could hit them.
        aside = 0.2 if deck == "pl_jet_grunt" else 1
        places = [(x * aside, floor, z) for x, z in ((0, 1.9), (0.55, 1.5), (-0.55, 1.5), (1.1, 1.5), (-1.1, 1.5))]
    else:
        # The outer posts move in, or a runner who paces there would leave the picture.
        places = [(max(-0.85, min(x, 0.85)), y, z) for x, y, z in (model.at(f"Post{i}") for i in range(7))]
    name = POSTS.setdefault((str(places), deck), f"posts_{model.name}")
    locators = [E("SpawnLocator", name=f"Locator{i}", position=place, enemyDeck=deck) for i, place in enumerate(places)]
    return E("Use", name="Posts", template=write(CONTENT, f"{FOLDER}/Shared/{name}.prefab", E(
        "Object",
        E("SpawnGroupSpatial", locators[:1], name="Middle", groupKey="Middle"),
        E("SpawnGroupSpatial", locators[1:], name="Sides", groupKey="Sides"),
        name=name)))


def points(owner, places):
    """Those between which a spawn node's figure moves. They go with the node."""
    names = [f"{owner}Point{i}" for i in range(len(places))]
    return [[E("Object", name=name, position=place) for name, place in zip(names, places)],
            E("positionPoints", [E("Item", value=name) for name in names])]


def beat(guard, side):
    """Where a runner paces: from his post to either side of it."""
    return points(guard, [(x * side, 0, 0) for x in (0, 0.7, -0.3)])


def waves(deck, count, name, squads=False):
    """Guards come in waves. The next comes while three of the last still stand; two, if they come in squads."""
    kind, pause = ("squads", 2.4 if deck == "pl_jet_grunt" else 2) if squads else ("waves", 0.6)
    return E("Use", name=name, active=False, template=write(CONTENT, f"{FOLDER}/Shared/{kind}_{deck}_{count}.prefab", E(
        "ActionSceneRecycler",
        [E("EnemyProxySpawn", component("ActionElement"), beat(f"Guard{i}", side=i % 2 * 2 - 1), name=f"Guard{i}",
           enemyDeck=deck, useAIBrain=True, respawnTime=pause)
         for i in range(count)],
        name="Waves", minElementsActive=2 if squads else 3)))


def spawner(name, deck, position, *parts, counts=True, **members):
    """Brings one defender. If he counts, the stage around him is not over before he has fallen."""
    return E("EnemyBrainSpawn", counts and component("ActionElement"), parts,
             name=name, position=position, enemyDeck=deck, useAIBrain=True, respawnCount=1, **members)


def defence(model, kind):
    """Guards wait until the building wakes; machines are there from the start."""
    # The first guard comes out where the squad's member stands, so that he has someone to hit at once.
    groups = component("SpawnGroupController", spawnGroupOrderString="Middle:1,Sides:4", randomiseGroupOrder=False)
    if "pl_mech" in kind.decks:
        mech = model.at("pl_mech")
        return [
            groups, posts(model, "pl_runtime", kind), E("ParkedMech", name="ParkedMech", position=mech),
            [spawner(f"Turret{i}", f"pl_tur{i}", model.at(f"pl_tur{i}"), counts=False, spawnIndex=i) for i in range(4)],
            E("ActionScene",
              waves("pl_runtime", 4, "01_Troops"),
              E("ActionScene",
                [spawner(f"Crew{i}", "pl_grunt", model.at(f"Post{post}"), beat(f"Crew{i}", side=i % 2 * 2 - 1),
                         spawnTime=0.5 * i)
                 for i, post in enumerate((0, 3, 4, 1), 1)],
                name="02_Crew", active=False),
              E("ActionScene",
                spawner("Mech", "pl_mech", mech, isBoss=True),
                [spawner(f"MechWeapon{i}", f"pl_mw{i}", mech, counts=False, spawnIndex=latch,
                         overrideSpawnCap=True)
                 for i, latch in ((0, 3), (2, 1))],
                name="03_Mech", active=False),
              # Last, for the building falls with him.
              E("ActionScene",
                spawner("Chief", "pl_chief", model.at("Post0"), points("Chief", [(0, 0, 0), (0.8, 0, 0), (-0.8, 0, 0)]),
                        isBoss=True, spawnTime=1),
                name="04_Chief", active=False),
              name="Fight", active=False)]
    for deck in ("pl_grunt", "pl_jet_grunt"):
        if deck in kind.decks:
            # Purple ones are fought with blasts that fell several at once, and would be over before they began.
            return [groups, posts(model, deck, kind), waves(deck, 4, "Fight", squads=kind.tint == TINTS["PURPLE"])]
    if "pl_mine" in kind.decks:
        # A row across the squad's whole lane, with a gun behind it. Who keeps back can silence that in peace.
        mines = [spawner(f"Mine{i}", "pl_mine", (x, 0.06, MINES), counts=False)
                 for i, x in enumerate((0, -1.8, -0.9, 0.9, 1.8))]
        return E("ActionScene", spawner("TurretSpawner", "pl_tur0", (0, 0.1, -0.7)), mines, name="Fight")
    if "pl_tur0" in kind.decks:
        # The flak fires at the landing only: those who load it defend it.
        return E("ActionScene", spawner("TurretSpawner", "pl_tur0", model.at("pl_tur0")),
                 throwers(1.05, 0.9) if "pl_wall" in kind.decks else None, name="Fight")
    if "pl_vcle" in kind.decks:
        flight = points("Flight", [(0, 0.5, 0), (0.8, 0.4, 0.2), (-0.8, 0.55, 0), (0.4, 0.6, -0.3), (-0.5, 0.35, 0.4)])
        return E("ActionScene", spawner("VehicleSpawner", "pl_vcle", model.at("VehicleSpawner"), flight), name="Fight")
    if "pl_wall" in kind.decks:
        return E("ActionScene", throwers(0.5, -0.75), name="Fight")
    return None


def throwers(aside, ahead):
    """They throw for as long as the building stands, and need not be beaten."""
    return [spawner(f"Thrower{i}", "pl_wall", (side * aside, 0.1, ahead), counts=False, onlyInRaids=True,
                    spawnTime=1 + 1.3 * i)
            for i, side in enumerate((-1, 1))]


def stand_points(model, kind):
    """The objects that the controller refers to, by the names of its fields."""
    facing = (0, 180, 0)
    if "MineSpawner" in model:
        # Only who goes all the way up treads on a mine.
        return {
            "focalPointObject": E("Object", name="FocalPoint", position=(0, 0.6, 0.98)),
            "squadPositioner": E("Object", name="SquadPositioner", position=(0, 0.06, 4.2), rotation=facing),
            "forwardLimiter": E("Object", name="ForwardLimiter", position=(0, 0.06, MINES + 0.45)),
            "backLimiter": E("Object", name="BackLimiter", position=(0, 0.06, 4.6)),
        }
    x, y, z = model.at("squadPositioner")
    band = {}
    if kind.decks in (["pl_grunt"], ["pl_jet_grunt"]):
        # Further back, which leaves room to see a shot coming, and with the lower two fifths of the picture to move in.
        z += 0.8
        band = {"forwardLimiter": E("Object", name="ForwardLimiter", position=(x, y, z - 2.5)),
                "backLimiter": E("Object", name="BackLimiter", position=(x, y, z + 0.55))}
    return band | {
        "focalPointObject": E("Object", name="FocalPoint", position=model.at("focalPoint")),
        "squadPositioner": E("Object", name="SquadPositioner", position=(x, y, z), rotation=facing),
        "specialAttackPositioner": E("Object", name="SpecialAttackPositioner", position=model.at("Post0")),
    }


def lamps(cells):
    """What the lamps of a building throw on the ground around it. By day they are out."""
    material = write(CONTENT, f"{FOLDER}/Shared/Lamps.mat", E("Material", shader="QOR/LampLight"))
    return write(CONTENT, f"{FOLDER}/Shared/lamps_{cells}.prefab", E(
        "MeshRenderer", component("MeshHolder", mesh="Assets/Models/Ground/marker.glb#Fill"), name="Lamps",
        material=material, castShadows=False, receiveShadows=False, scale={1: 2, 3: 3.2, 7: 5}[cells]))


def placement():
    """The floor that a booster stands on. The game gives it the other material while the booster is overloaded."""
    calm, _ = (
        write(CONTENT, f"{FOLDER}/Shared/{name}_mat.mat", E("Material", shader="QOR/VUX_Buildings", _TintColor=colour))
        for name, colour in (("ATL_Placements01", "#e9e3d5"), ("ATL_Placements01_Overload", "#ff7a1f")))
    return write(CONTENT, f"{FOLDER}/Shared/placement.prefab", E(
        "MeshRenderer", component("MeshHolder", mesh="Assets/Models/Ground/marker.glb#Fill"), name="Placement",
        material=calm, castShadows=False, scale=0.92))


def building(model, kind):
    members, parts = {}, []
    if kind.is_attacked:
        stand, fight = stand_points(model, kind), defence(model, kind)
        collapse = "MinesSettle" if "MineSpawner" in model else f"Collapse{kind.cells}"
        members = {field: point.attributes["name"] for field, point in stand.items()} | dict(
            destroyedPrefabLink="Rubble",
            collapseVFXPrefab=f"{EFFECTS}/{collapse}.prefab",
            actionScene="Fight" if fight else None,
            takeDirectDamage=kind.decks == ["pl_wall"] or "pl_tur0" in kind.decks and kind.cells == 1 or None,
            # Shows a building whole and people from the side.
            cameraViewType="VehicleAir")
        if order := "STAGE_HQ" if "pl_mech" in kind.decks else ORDERS.get(tuple(kind.decks)):
            members |= dict(overrideKillRequirementText=f"{order}1", overrideKillRequirementText2=f"{order}2")
        parts = [E("PrefabLink", name="Rubble", prefabLink=f"{FOLDER}/Shared/rubble_{kind.cells}.prefab"),
                 stand.values(), fight]

    reach, height = REACH[kind.cells], model.at("Top")[1] if "Top" in model else 3.0
    write(CONTENT, f"{FOLDER}/{model.name}.prefab", E(
        "BuildingController",
        component("BoxCollider", center=(0, height / 2, 0), size=(reach * 1.5, height, reach * 1.5)),
        kind.tint and component("MaterialColorTintMessage", tintType=kind.tint),
        kind.decks == ["pl_wall"] and component(
            "Health", shieldHUDPrefab="Assets/Interface/Hud/EnemyHealthBar.prefab", offset=(0, height, 0)),
        "Unlocked" in model and component("PVPCarrierUI"),
        E("PrefabLink", name="Intact", prefabLink=intact(model, kind)),
        kind.is_built and not ("Section_0" in model or "MineSpawner" in model)
        and E("Use", template=LAMPS[kind.cells], position=(0, 0.5, 0)),
        kind.is_booster and E("Use", template=PLACEMENT, position=(0, 0.19, 0)),
        parts, name=model.name, buildingPrefabLink="Intact", **members))


class Kind:
    """What the base definition of a building says about its templates."""

    def __init__(self, definition):
        self.stem = definition["tokenizedAssetPath"][0].rsplit("/", 1)[1]
        self.cells = len(definition["layout"])
        self.tint = TINTS.get(definition.get("element"))
        self.decks = [pair.split(":")[0] for pair in definition.get("enemyDecks", [])]
        self.is_built = definition["buildingSubType"] not in ("RewardTemple", "PvPCarrier")
        self.is_booster = definition["buildingSubType"] in ("Booster", "TroopBooster")
        self.is_attacked = self.is_built and definition["buildingSubType"] != "Decoration"

    def models(self):
        names = (self.stem + look for look in ("", "_a", "_b", "_c"))
        return [Model(CONTENT, name) for name in names if os.path.exists(f"{CONTENT}/Assets/Models/Buildings/{name}.glb")]


def plain(name, folder, *children):
    model = Model(CONTENT, name)
    write(CONTENT, f"{folder}/{name}.prefab", E("Use", motions(model), children, template=model.path, name=name))


def kinds():
    with open(f"{CONTENT}/server/AllTheCards2.JSON") as file:
        cards = json.load(file)
    lists = (cards[0] if isinstance(cards, list) else cards).values()
    return [Kind(card) for cards in lists for card in cards
            if card["cardType"] == "building" and card.get("baseID", card["friendlyID"]) == card["friendlyID"]]


POSTS, DRUM, LAMPS, PLACEMENT = {}, scenery.drum(CONTENT), {cells: lamps(cells) for cells in REACH}, placement()
for kind in kinds():
    for model in kind.models():
        building(model, kind)
for cells in REACH:
    plain(f"site_{cells}", f"{FOLDER}/Shared")
    plain(f"rubble_{cells}", f"{FOLDER}/Shared")
