"""What the viewer is given to draw: single things, dressed figures and the home island."""
import json
import math
import random
from pathlib import Path

from render import AT_HOME

ELEMENTS = {
    "blue": ("guard_wave", "gun_sprinkler", "noticeboard", "heron", "Hose"),
    "red": ("guard_kiln", "gun_kettle", "crab", "Claw"),
    "green": ("guard_stump", "gun_anchor", "garage", "/tank"),
    "purple": ("guard_coil", "gun_coil", "jetroost", "gyro", "drum"),
    "yellow": ("guard_shed", "gun_lobber", "flak", "mine", "buggy", "lantern"),
}


def thing(model, **options):
    """A model as the home island shows it, in its own element and with full stores."""
    tint = next((color for color, names in ELEMENTS.items() if any(name in model for name in names)), "#ff8b1f")
    hide = AT_HOME + [f"Section_{i}" for i in (0, 2, 3, 5)] + [f"Pillar_{i}" for i in (0, 2, 3, 5)]
    return {"model": model, "tint": tint, "hide": hide, "lift": {"FillObject": 2}, **options}


def machine(name, weapons, scale=1, **place):
    """weapons = [(model, the machine's marker that carries it)]"""
    body = thing("Machines/" + name, scale=scale, **place)
    return [body] + [{"model": "Weapons/" + weapon, "on": marker, "tint": body["tint"]} for weapon, marker in weapons]


def data(content, name):
    """One of the server's data files."""
    return json.loads(Path(content, "server", name + ".JSON").read_text())


def clip_lengths(content):
    file = Path(content, "Assets/Models/Characters/moves.glb").read_bytes()
    model = json.loads(file[20 : 20 + int.from_bytes(file[12:16], "little")])
    return {clip["name"]: model["accessors"][clip["samplers"][0]["input"]]["max"][0] for clip in model["animations"]}


def cell(column, row, level):
    """In the viewer's frame, looking at the island from its first pier."""
    return [(column - 6) * 4.5, level * 2, (row - 10) * 5.196 - column % 2 * 2.598]


TOWN = {
    (6, 10): "hq_b",
    (4, 12): "goldmine_b",
    (8, 12): "vault_b",
    (4, 10): "oilpump_b",
    (8, 10): "still_b",
    (9, 11): "vat_b",
    (3, 11): "oiltank_a",
    (5, 14): "guard_wave_b",
    (7, 14): "gun_sprinkler_b",
    (4, 13): "guard_kiln_a",
    (8, 13): "guard_stump_b",
    (9, 13): "gun_kettle_a",
    (3, 13): "guard_coil_a",
    (7, 8): "guard_shed_b",
    (5, 8): "mess_b",
    (6, 7): "lantern_c",
    (7, 15): "deco_torch",
    (9, 9): "drum_a",
    (3, 9): "gun_lobber_c",
}
PATH = {(6, 12), (6, 13), (6, 14), (6, 15), (5, 12), (7, 12)}


def home_island(content, theme="BPLT", town=TOWN, open_segments=(0, 1, 2, 3, 4, 5)):
    island = next(i for i in data(content, "AllTheCards2")["islandCardDefinitions"] if i["friendlyID"] == "islandHome")
    chance, items = random.Random(4), []
    for entry in island["map"]:
        *numbers, code = entry.split(":")
        column, row, level = map(int, numbers)
        at, place = cell(column, row, level), (column, row)
        taken = place in town or math.hypot(at[0], at[2]) < 6
        code = "Paved" if taken else "P01" if place in PATH else code
        items.append(
            {
                "model": f"Ground/{theme}/{code}",
                "at": at,
                "hide": ["Near", "NearSlabs", "NearCrags", "Shore"],
                "yaw": 0 if code == "W01" else chance.randrange(6) * 60,
            }
        )
        if place in town:
            items.append(thing("Buildings/" + town[place], at=at))
        elif code in ("G01", "S01") and chance.random() < 0.45 and math.hypot(at[0], at[2]) > 12:
            name = chance.choice(("tree_tall", "tree_small", "tree_tall", "tuft_a", "tuft_b", "rocks"))
            items.append({"model": f"Dressing/{theme}/{name}", "at": at, "yaw": chance.uniform(0, 360)})
    opened = [f"{part}{i % 6}" for s in open_segments for part, i in (("Segment", s), ("Filler", s), ("Filler", s - 1))]
    items.append({"model": f"Decor/{theme}/IslandCover", "yaw": 180, "hide": opened})
    items.append({"model": f"Decor/{theme}/Beach", "yaw": 180})
    items.append({"model": "Decor/Ocean", "yaw": 180})
    for name in ("PierPvP01", "PierNumber01"):
        items.append({"model": "Decor/" + name, "at": [0, -0.5, 31.2]})
    items.append({"model": "Decor/Boat", "at": [4.6, -1.17, 44], "yaw": 200})
    items.append(thing("Buildings/carrier_a", at=[-19.5, 0, 42.4]))
    items.append(thing("Buildings/rewardtemple_a", at=[-42, 0, -5.2]))
    return items


class Wardrobe:
    """Dresses figures as the game's data says."""

    def __init__(self, content):
        self.skins = {skin["friendlyID"]: skin["bodyPartPrefabMap"] for skin in data(content, "CharacterSkins")}
        self.colours = {
            row["friendlyID"].removeprefix("skinColour"): row for row in data(content, "CharacterSkinColours")
        }
        cards = data(content, "AllTheCards2")["squadCardDefinitions"]
        self.members = {
            card["friendlyID"]: card for card in cards if "skinID" in card and "_" not in card["friendlyID"]
        }

    def figure(self, skin, element, gun=None, clip="present", t=0.4, outline=0.004, **place):
        first, second = ("#%02x%02x%02x" % tuple(self.colours[element][key][:3]) for key in ("colour1", "colour2"))
        look = {"tint": first, "tint2": second, "outline": outline}
        pose = {"moves": "Characters/moves", "clip": clip, "t": t, **place}
        items = [{"model": "Characters/" + Path(part).stem, **look, **pose} for part in self.skins[skin]]
        return items + ([{"model": "Weapons/" + gun, "on": "R_Hand_Prop", **look}] if gun else [])

    def member(self, name, **options):
        card = self.members[name]
        gun, element = card["initialWeapon"][0].split("_")
        return self.figure(card["skinID"], element, gun, **options)
