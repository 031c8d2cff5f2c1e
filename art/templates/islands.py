"""Makes the templates of ground, plants, coast, piers, sky and light: islands.py CONTENT

All are in home units, with the middle cell of the home island at the origin and ground level 0 at y = 0.
"""
import json
import math
import sys

import scenery
from markup import Element as E, component, write

CONTENT = sys.argv[1]
MODELS, WORLD = "Assets/Models", "Assets/World"
THEMES = ("BPLT", "DES", "ICE")
SEA, STEP, RIM = -1.17, 2.0, 6 * 5.196

# The height of the quadrant marker in the front end, where the base camera expects the ground.
HOME_HEIGHT = 46.5


def use(model, *children, **attributes):
    return E("Use", *children, template=f"{MODELS}/{model}.glb", **attributes)


def wrap(path, model, *children):
    return write(CONTENT, f"{WORLD}/{path}.prefab", use(model, *children, name=path.split("/")[-1]))


def part(model, name, *children, material="World", **attributes):
    """One mesh of a model, without the others."""
    holder = component("MeshHolder", mesh=f"{MODELS}/{model}.glb#{name}")
    return E("MeshRenderer", holder, *children, **({"name": name, "material": material} | attributes))


def outward(bearing, distance, height=0.0):
    return (distance * math.sin(math.radians(bearing)), height, distance * math.cos(math.radians(bearing)))


# Ground


def draws(**shares):
    """A list that a cell draws from; `none` is the share of bare cells."""
    return [("-" if name == "none" else f"dress{name}") for name, count in shares.items() for _ in range(count)]


# Trees grow only along the shore: further in they would be taken for obstacles.
GROWTH = {
    "G01": {"undergrowth": draws(Tuft_a=4, Bush=1, none=3)},
    "S01": {"trees": draws(TreeTall=4, TreeSmall=2, none=1), "undergrowth": draws(Bush=2, Rocks=1, Tuft_a=1, none=2)},
}


SHADOW = write(CONTENT, f"{WORLD}/Ground/Shadow.mat", E("Material", shader="QOR/PointLights/InvisibleShadowCaster"))


def lid(theme):
    """The ground casts no shadow, so the sun would shine through a cliff from inside."""
    shade = part(f"Ground/{theme}/Paved", "Paved", material=SHADOW, position=(0, -0.12, 0))
    shade.attributes["name"] = "Lid"
    return shade


def ground(theme, code):
    model = f"Ground/{theme}/{code}"
    at_sea = code in ("S01", "W01")
    detail = dict(cliff="Cliff", shore="Shore", crags="NearCrags")
    collider = component("MeshCollider", mesh=f"{MODELS}/{model}.glb#{code}", convex=True)
    paving = dict(top=".", paving=f"{MODELS}/Ground/{theme}/Paved.glb#Paved", slabs="NearSlabs")

    # Any cell can come to lie at the sea: a path that runs along the rim, say.
    shore = part(f"Ground/{theme}/S01", "Shore", material="Ground", active=False)
    dress = "Dress" if code in ("G02", "B01") else None
    near = None if code == "B01" else "Near"
    slabs = part(f"Ground/{theme}/Paved", "NearSlabs", material="Ground", active=False)
    crags = part(f"Ground/{theme}/Paved", "NearCrags", material="Ground", active=False)
    wrap(model, model, component("GroundDetail", **detail, **paving, dress=dress, near=near, **GROWTH.get(code, {})), collider,
         None if at_sea else shore, slabs, E("Set", lid(theme), crags, object="Cliff"))

    # Vehicles drive over these: no trees grow on them, and no cargo stands about.
    near = None if code == "W01" else near
    bare = part(model, code, component("GroundDetail", **detail, **paving, near=near), collider, slabs,
                near and part(model, "Near", material="Ground"),
                part(model, "Cliff", lid(theme), crags), shore, material="Ground")
    bare.attributes["name"] = f"{code}V"
    write(CONTENT, f"{WORLD}/{model}V.prefab", bare)


def hazard(name, hinders, *parts):
    """What lies in the middle of a cell and hinders the member of the squad who stands on it."""
    reach = E("MeshCollider", component("AISurfaceBehaviour", modifier=hinders), name="Reach", layer="CarSurface",
              mesh=f"{MODELS}/Ground/{name}.glb#{name}")
    return write(CONTENT, f"{WORLD}/Ground/{name}.prefab", use(f"Ground/{name}", reach, parts, name=name))


def smoke():
    """Creeps over the ground: whoever stands in it, and every shot that comes, must be seen."""
    return E("ParticleEffect", name="Smoke", material=f"{WORLD}/Effects/Materials/FX_Puff.mat", shape="Cone", angle=20,
             radius=1.05, emissionRate=22, life="0.9 1.5", speed="0.15 0.4", size="0.35 0.65", startAngle="0 360",
             spin="-30 30", colour="#aaa2b8", sizeOverLife="0:0.2 0.3:1 0.7:0.9 1:0")


def hindering(theme, code, template):
    """Turf with a hazard on it."""
    for kind in ("", "V"):
        write(CONTENT, f"{WORLD}/Ground/{theme}/{code}{kind}.prefab", E(
            "Use", E("Use", template=template, name="Hazard"), template=f"{WORLD}/Ground/{theme}/G01{kind}.prefab",
            name=f"{code}{kind}"))


# The land that is still locked


def home_cells():
    """Yields the place, the ground code and whether it needs a cliff, for each cell outside the open middle."""
    cards = json.load(open(f"{CONTENT}/server/AllTheCards2.JSON"))
    lists = (cards[0] if isinstance(cards, list) else cards).values()
    home = next(card for cards in lists for card in cards if card["friendlyID"] == "islandHome")
    (middle_column, middle_row), cells = home["hexGridCenter"], []
    for column, row, level, code in (entry.split(":") for entry in home["map"]):
        x, z = (int(column) - middle_column) * 4.5, (middle_row - int(row)) * 5.196 + int(column) % 2 * 2.598
        cells.append(((x, int(level) * STEP, z), code))
    for (x, y, z), code in cells:
        as_high = sum(math.hypot(x - a, z - c) < 6 and b >= y for (a, b, c), _ in cells)
        if math.hypot(x, z) > 11:
            yield (x, y, z), code, as_high < 7


def thread(name, properties, *children):
    tracks = [E("Property", name=f"transform.{member}", **curves) for member, curves in properties.items()]
    return E("TimelineThread", E("animate", tracks), *children, name=name)


def gyrocopter(seconds, **attributes):
    rotor = E("Property", object="Rotor", name="transform.localEulerAngles", y=f"0:0 {seconds}:{seconds * 1080}")
    return E("TimelineThread", E("animate", rotor), use("Machines/gyro"), name="Gyrocopter", **attributes)


def collapse():
    """Plays at a pier's cell, with z pointing inland: the jungle sinks with a rumble in a cloud of dust and leaves,
    the pier pops out of the sea, and chests are flown in. "Pier" ends where MapEditor.PierPivot finds it in its place."""
    shake = " ".join(f"{0.5 + i * 0.07:.2f}:{(i % 2 - 0.5) * 0.3 if 0 < i < 26 else 0:g}" for i in range(27))
    drops = [E("TimelineEvent", name=f"LootDrop{i}", from_=2.7 + i * 0.3, to=2.8 + i * 0.3, eventType="OnStartTime")
             for i in range(1, 6)]

    def cloud(name, material, **members):
        return E("ParticleEffect", name=name, material=f"{WORLD}/Effects/Materials/{material}.mat", shape="Box",
                 loop=False, duration=1.9, startAngle="0 360", spin="-60 60", **members)

    sinking = [
        cloud("Dust", "FX_PuffLarge", boxSize=(30, 1, 17), emissionRate=130, life="0.8 1.5", speed="1 4", size="3 6.5",
              sizeOverLife="0:0.3 0.25:1 1:0"),
        cloud("Leaves", "FX_Leaf", colour="#7cc940", boxSize=(28, 3, 16), emissionRate=45, life="0.9 1.6", speed="6 13",
              gravity=9, size="1.6 2.8", sizeOverLife="0:0 0.1:1 0.8:1 1:0")]
    return write(CONTENT, f"{WORLD}/Decor/CoverCollapse.prefab", E(
        "TimelineController", E("TimelineRange", name="Default", from_=0, to=6, endAction="Continue"), drops,
        thread("Blocker", {"localPosition": dict(x=shake, y="1:0 2.4:-7")}),
        thread("Pier", {"localPosition": dict(x="0:-0.12", y="0:-9 2.1:-9 2.55:1.5 2.75:-0.1 2.9:0.34", z="0:-7")}),
        E("TimelineThread", component("EffectSound", event="Hud/PvP_Unlock"), name="Fanfare", from_=0.1, to=2),
        E("TimelineThread", component("EffectSound", event="Explosion/Large"), sinking, name="Sinking",
          from_=0.5, to=4, position=(0, 1, 9)),
        thread("PF_VEH_TPH_01_Active", {"localPosition": dict(x="0:-70 2.8:-8 4.4:8 6:60", y="0:16 2.8:9 4.4:9 6:16", z="0:-9")},
               gyrocopter(6, rotation=(8, 90, 0))),
        E("CameraProxy", name="Camera", position=(0, 44, -40), rotation=(42, 0, 0)),
        name="CoverCollapse", endTime=6, defaultRange="Default"))


COLLAPSE = collapse()


def cover(theme):
    model, tiles = f"Decor/{theme}/IslandCover", {}
    for (x, y, z), code, cliff in home_cells():
        bearing = math.degrees(math.atan2(x, z)) % 360
        owner = f"Filler{int(bearing // 60)}" if abs(bearing % 60 - 30) < 0.5 else f"Segment{round(bearing / 60) % 6}"
        tile = f"Ground/{theme}/{'S01' if code == 'W01' else code}"
        # A cell beside open land cannot know how deep the player will dig there.
        on_border = abs(bearing % 60 - 30) < 14 or math.hypot(x, z) < 16
        tiles.setdefault(owner, []).append(
            part(tile, tile[-3:], part(tile, "Cliff") if cliff or on_border else None, material="Ground", position=(x, y, z)))

    def segment(i):
        """The pivot lies where the pier's cell does, and looks out to sea."""
        jungle = part(model, f"Segment{i}", position=outward(60 * i, 23, STEP))
        jungle.attributes["name"] = "Jungle"
        land = E("Object", jungle, tiles[f"Segment{i}"], name="Land", position=(0, -STEP, -RIM), rotation=(0, -60 * i, 0))
        pivot = E("IslandCoverPivot", land, name="Pivot", position=outward(60 * i, RIM, STEP), rotation=(0, 60 * i, 0))
        return E("Object", pivot, name=f"Segment{i}")

    entries = [E("Item", segment=f"Segment{i}", filler=f"Filler{i},Filler{(i - 1) % 6}") for i in range(6)]
    write(CONTENT, f"{WORLD}/{model}.prefab", E(
        "IslandCover", E("coverSegments", entries), [segment(i) for i in range(6)],
        [part(model, f"Filler{i}", tiles[f"Filler{i}"]) for i in range(6)], name="IslandCover", collapseTimeline=COLLAPSE))


# The coast


def quay(kind, bearing, **members):
    """Barges lie with their bows to the quay, and back out."""
    docks = [f"Dock{i}" for i in range(4)]
    berths = [E("Set", E("Object", name="ship", rotation=(0, 180, 0)),
                use("Decor/DockOutline", name="outline", rotation=(0, 180, 0)), object=dock) for dock in docks]
    return use("Decor/Harbour", component("HarbourController", id=kind, canInvoke=True, docks=docks, **members),
               component("BoxCollider", center=(0, 0, 3), size=(16.4, 0.4, 8)), berths,
               name=f"Harbour{kind}", position=outward(bearing, 40.5, SEA), rotation=(0, bearing, 0))


def harbour():
    quays = [quay("Pvp", 150, canCameraTrack=True, messageLocator="messageLocator"), quay("Rbase", 90)]
    return write(CONTENT, f"{WORLD}/Decor/Harbour.prefab", E("Object", quays, name="Harbour"))


def barge(theme, kind):
    """It rocks for four seconds with its cargo, and then for four without."""
    def swing(there, back):
        return " ".join(f"{second}:{back if second % 4 else there}" for second in range(0, 10, 2))

    rocking = [E("Property", name="transform.localPosition", y=swing(-0.06, 0.08), ease="SineEaseInOut"),
               E("Property", name="transform.localEulerAngles", z=swing(2.5, -2.5), ease="SineEaseInOut")]
    hull = use(f"Decor/Barge{kind}", E("Set", component("TimelineThread", from_=0, to=4.05), object="Cargo"), name="Hull")
    glitter = E("ParticleEffect", name="BargeReadyToCollect", active=False, position=(0, 1.6, 0.3),
                material=f"{WORLD}/Effects/Materials/FX_Flash.mat", shape="Cone", angle=20, radius=1.1, emissionRate=9,
                life="0.8 1.3", speed="1.2 2.4", size="0.8 1.5", spin="-120 120", sizeOverLife="0:0 0.3:1 1:0")
    ranges = [E("TimelineRange", name=name, from_=start, to=end)
              for name, start, end in (("ShipAnimating", 0, 4), ("ShipFull", 0, 4), ("ShipEmpty", 4.1, 8))]
    write(CONTENT, f"{WORLD}/Decor/{theme}/Barge{kind}.prefab", E(
        "Object", component("BoxCollider", center=(0, 1, 0), size=(3, 2.8, 5.6)), glitter,
        scenery.wake(position=(0, 0.3, -1), boxSize=(2.7, 0, 4.2), emissionRate=0, life="1.4 3", size="0.7 1.5"),
        E("TimelineController", ranges, E("TimelineThread", E("animate", rocking), hull, name="Rocking"),
          name="Timeline", endTime=9, defaultRange="ShipFull"),
        name=f"Barge{kind}"))


def pier_parts():
    """What a finger can hit, the glow of a selected pier, and the pin that shows it within a gun's reach."""
    glow = E("Property", object="jetty_deck", component="MeshRenderer", name="material._FlashColor", ease="SineEaseInOut",
             r="0:1", g="0:0.9", b="0:0.6", a="0:0 1:0.9 1.5:0.25 2:0.9")
    return [component("BoxCollider", center=(0, 1, 8), size=(4.2, 2, 10)),
            E("TimelineController", E("TimelineRange", name="Rest", from_=0, to=0.01, endAction="Pause"),
              E("TimelineRange", name="Active", from_=1, to=2), E("TimelineThread", E("animate", glow), name="Glow"),
              name="JettyPulse", endTime=3, defaultRange="Rest"),
            E("Set", use("Decor/MapPin"), object="PIR_PierMarker", active="false")]


def pier_life():
    """A dinghy, a buoy and gulls; in a raid also the sound of the water."""
    water = SEA + 0.5
    surf = E("EffectSound", name="Surf", event="Amb/Surf", position=(0, water, 9))
    near = scenery.gulls("Near", scenery.ring(6, 5.5, 5, (0, 9), 0.5), 2, 0.36, scenery.RAID)
    near.children.append(surf)
    return write(CONTENT, f"{scenery.FOLDER}/PierLife.prefab", E(
        "Object", scenery.afloat("Dinghy", position=(2.5, water, 9.3), rotation=(0, 8, 0)),
        scenery.buoy(position=(5, water, 14.5)), near,
        scenery.gulls("Far", scenery.ring(6, 7, 7, (0, 7), 0.8), 1, 0.75), name="PierLife"))


def beach_life():
    """Not for raids: gulls that cross the island, buoys, and a boat that sails past the coast and back. It keeps away
    from both quays, where barges come and go."""
    gulls = scenery.gulls("Gulls", scenery.ring(7, 11, 16, (0, -12), 1.5), 3, 0.9, mode="RandomPath")
    buoys = [scenery.buoy(f"Buoy{bearing}", position=outward(bearing, 45, SEA)) for bearing in (30, 210, 330)]
    bearings = range(190, 420, 25)
    there, back = ([outward(bearing, radius, SEA) for bearing in bearings] for radius in (74, 60))
    return write(CONTENT, f"{scenery.FOLDER}/BeachLife.prefab",
                 E("Object", gulls, scenery.sailboat(there + back[::-1]), buoys, name="BeachLife"))


PIER_LIFE, BEACH_LIFE = pier_life(), beach_life()


def beach(theme, harbour_template):
    shore = [use(f"Decor/{theme}/Beach"), use("Decor/Ocean"), E("Use", template=BEACH_LIFE, name="Far")]
    write(CONTENT, f"{WORLD}/Decor/{theme}/BeachFullPvP01.prefab", E("Object", shore, name="BeachFullPvP01"))

    reef = [use(f"Dressing/{theme}/rocks", name=f"Rocks{i}", position=outward(bearing, 7.0, SEA - 0.3),
                rotation=(0, bearing * 3, 0), scale=(size,) * 3)
            for i, (bearing, size) in enumerate(((10, 1.5), (215, 1.2), (275, 1.9), (320, 1.1)))]
    temple = write(CONTENT, f"{WORLD}/Decor/{theme}/TempleBeach.prefab", E("Object", reef, name="TempleBeach"))
    write(CONTENT, f"{WORLD}/Decor/{theme}/BeachFull.prefab", E(
        "IslandBeachComponents", shore,
        E("PrefabLink", name="TempleLink", prefabLink=temple, position=(-42, 0, 5.2)),
        E("PrefabLink", name="HarbourLink", prefabLink=harbour_template),
        E("TimelineController", E("TimelineRange", name="Round", from_=0, to=60),
          thread("Orbit", {"localEulerAngles": dict(y="0:200 60:560")}, gyrocopter(60, position=(0, 13, 47), rotation=(8, 90, -10))),
          name="Helicopter", endTime=60, defaultRange="Round"),
        name="BeachFull", helicopterObject="Helicopter", templeBeachPrefabLink="TempleLink", harbourPrefabLink="HarbourLink"))


def sea():
    """The foam of boats. Then, for each ring of the sea around a raid's island, how near the shore is at its inner and its
    outer edge."""
    write(CONTENT, scenery.FOAM,
          E("Material", shader="QOR/Particles/Alpha", _MainTex=f"{WORLD}/Effects/Pictures/FX_Puff.png"))
    for name, inner, outer in (("Ocean", 0, 0), ("OceanToCoast", 1, 0.76), ("Coast", 0.76, 0)):
        write(CONTENT, f"{WORLD}/Decor/Materials/ISL_Inspector{name}.mat",
              E("Material", shader="QOR/Water", _Shore=f"{inner} {outer} 0 0", _Fade=0, _Clear=1))


def decorations(theme):
    for name in ("PierPvE01", "PierPvP01", "PierPvPVIP01"):
        wrap(f"Decor/{theme}/{name}", f"Decor/{name}", *pier_parts(), E("Use", template=PIER_LIFE))
    for name in (*(f"Sky{mode}" for mode in LIGHTINGS), *(f"PierNumber0{number}" for number in range(1, 7))):
        wrap(f"Decor/{theme}/{name}", f"Decor/{name}")
    for kind in ("Common", "Rare", "Epic", "Legendary", "RBaseRewards"):
        barge(theme, kind)
    for colour, sign in (("Red", "Flame"), ("Green", "Heavy"), ("Blue", "Light"), ("Purple", "AntiArmour"),
                         ("Yellow", "Explosives")):
        write(CONTENT, f"{WORLD}/Decor/{theme}/MapPin_{colour}.prefab", E(
            "Use", E("Set", object="Tint", member="tintType", value=colour),
            E("Set", object="Element", member="atlasSprite", value=f"Icon_Skill_{sign}"),
            template=f"{WORLD}/Map/MapPin.prefab", name=f"MapPin_{colour}"))


# Light

#             ambient    sun      strength, height  fog        shallows   deep       foam
LIGHTINGS = {
    "Day": ("#98a0ae", "#fff0cf", 1.0, 51, "#bfeaf7", "#5fe0d8", "#1296c4", "#edf5f5"),
    "Overcast": ("#a2adc0", "#e6eeff", 0.45, 58, "#cfdde6", "#78c4c4", "#447f9e", "#dde6ea"),
    "Dusk": ("#8f80b4", "#ffb070", 1.1, 33, "#ffc48a", "#6cb8c0", "#4a5aa4", "#ffdcc4"),
    "Night": ("#44589e", "#90aeff", 0.42, 48, "#3a5a9a", "#2a7fa6", "#122f68", "#93b0dc"),
}

# A raid is seen from close by, with much bare ground: the sun stands lower, and the picture darkens towards its edges.
# At night the fight is under the island's floodlights, and only shadows and edges keep the blue.
#             ambient    sun      strength, height  vignette   fill
RAID_LIGHTS = {
    "Day": ("#8a8cae", "#ffecac", 1.03, 46, "#a8aed2", "#70665a"),
    "Overcast": ("#9098b0", "#fff4e0", 0.56, 50, "#b0bdd6", "#68645e"),
    "Dusk": ("#8478b0", "#ffcc7c", 1.3, 35, "#a888c0", "#98785c"),
    "Night": ("#4c60a8", "#ffe49c", 0.7, 46, "#3050b8", "#a08c68"),
}

# At home the night is blue, and the player's buildings stand in the light of their lamps.
HOME_LAMPS = {"Night": dict(fillLightColour="#b08858", lampLightColour="#905c0c")}

# The sun lights neither the interface nor the figures that stand in it.
INTERFACE_LAYERS = (13, 14, 19, 21, 22, 28, 29, 31)


# The neighbours that a raid sees on the horizon: bearing, distance in metres, size, and the island of the map it is.
NEIGHBOURS = ((12, 470, 8, "decor"), (58, 560, 11, "pve"), (101, 430, 6, "decor"), (155, 520, 10, "decor"),
              (204, 450, 7, "pve"), (248, 570, 11, "decor"), (301, 440, 7, "pve"), (336, 590, 9, "decor"))


def neighbours():
    return [E("DressingRef", name=f"Neighbour{bearing}", dressingID=f"dressIsle_{kind}",
              position=outward(bearing, distance, SEA * 3), rotation=(0, bearing * 7 % 360, 0), scale=(size,) * 3)
            for bearing, distance, size, kind in NEIGHBOURS]


def neighbour(theme, kind):
    """An island of the map as a raid sees it from afar."""
    climate = "" if theme == "BPLT" else f"_{theme.lower()}"
    wrap(f"Dressing/{theme}/isle_{kind}", f"Map/plot_{kind}{climate}", component("ShadowCastReceiveOff"),
         E("Set", object="Shallows", active=False))


def lightings():
    # From above, the clouds at home would be cut by the upper edge of a very wide window, so they lie beyond it.
    clouds = {
        front_end: write(CONTENT, f"{WORLD}/Lighting/{name}.prefab",
                         E("Object", use("Decor/CloudCover", component("ShadowCastReceiveOff"), scale=size),
                           None if front_end else neighbours(), name=name))
        for front_end, name, size in ((True, "CloudCover", (2.1, 1.35, 2.1)), (False, "CloudCoverMission", (4,) * 3))}
    mask = ~sum(1 << layer for layer in INTERFACE_LAYERS) + (1 << 32)

    def lighting(mode, front_end):
        ambient, sun, strength, height, fog, shallow, deep, foam = LIGHTINGS[mode]
        if front_end:
            more = HOME_LAMPS.get(mode, {})
        else:
            ambient, sun, strength, height, vignette, fill = RAID_LIGHTS[mode]
            more = dict(vignetteColour=vignette, fillLightColour=fill)
        return E("RenderSettingsComponent",
                 E("Light", name="Directional Light", rotation=(height, 45, 0), mask=mask),
                 E("PrefabLink", name="Clouds", prefabLink=clouds[front_end], position=(0, HOME_HEIGHT * front_end, 0)),
                 name=mode + ("FrontEnd" if front_end else "Mission"), active=False, mode=mode, modeEditor=front_end,
                 fog=True, fogColour=fog, fogDensity="0.001", ambientLightColour=ambient, directionalLightColour=sun,
                 directionalLightIntensity=strength, shallowWaterColour=shallow, deepWaterColour=deep, foamColour=foam,
                 **more)

    write(CONTENT, f"{WORLD}/Lighting/RenderSettings.prefab", E(
        "RenderSettingsController", [lighting(mode, front_end) for mode in LIGHTINGS for front_end in (True, False)],
        E("SunPosition", name="Sun", position=(-445, 777, -445)), name="RenderSettings"))


def main():
    harbour_template = harbour()
    hazards = {"T01": hazard("glue", "Glue"),
               "E01": hazard("embers", "Smoke", smoke())}
    for theme in THEMES:
        for code, template in hazards.items():
            hindering(theme, code, template)
        for code in ("G01", "G02", "S01", "W01", "P01", "P02", "B01"):
            ground(theme, code)
        for name in ("palm", "rocks", "wreck", "statue"):
            wrap(f"Placements/{theme}/{name}", f"Placements/{theme}/{name}")
        for name in ("tuft_a", "tuft_b", "tuft_c", "tree_tall", "tree_small", "bush", "rocks"):
            wrap(f"Dressing/{theme}/{name}", f"Dressing/{theme}/{name}")
        for kind in ("decor", "pve"):
            neighbour(theme, kind)
        cover(theme)
        beach(theme, harbour_template)
        decorations(theme)
    sea()
    lightings()


main()
