"""Card pictures, building icons, posters and banners, all drawn from the models:   pictures.py CONTENT PATTERN"""
import re
import sys
import tempfile
from pathlib import Path

from PIL import Image

import posters
import stage
from render import FROM_ABOVE, draw, magick

SPRITES = Path(__file__).resolve().parent.parent / "sprites"
INK = "#14232f"
FROM_FRONT = [0.25, 0.4, 1.0]
BUST = {"eye": [0.05, 1.86, 4.6], "target": [0.02, 1.53, 0], "fov": 15.5, "radius": 1.8}
COLOURS = {"Red": "red", "Green": "green", "Blue": "blue", "Purple": "purple", "Yellow": "yellow"}
GUNS = {"Red": "red", "Green": "grn", "Blue": "blu", "Purple": "pur", "Yellow": "yel"}
GUARDS = {
    "Runner": ("BLUE", "popgun"),
    "Stoker": ("RED", "burner"),
    "Porter": ("GREEN", "rattler"),
    "Sniper": ("PURPLE", "needle"),
    "Bomber": ("YELLOW", "lobber"),
}

# Cards that show a model.
MODELS = {
    "commodityGold": "Goods/gold",
    "commodityOil": "Goods/oil",
    "commodityElixir": "Goods/elixir",
    "commodityGem": "Goods/gem",
    "commodityXP": "Goods/star_xp",
    "commodityTrophy": "Goods/trophy",
    "commodityVIP": "Goods/crown",
    "commodityStar": "Goods/star",
    "commodityPickSquad": "Decor/Boat",
    "chest": "Goods/chest_big",
    "pack_free": "Goods/bottle",
    "drop": "Goods/drop",
    "shells": "Goods/shells",
    "barge_0": "Decor/BargeCommon",
    "barge_1": "Decor/BargeCommon",
    "barge_2": "Decor/BargeRare",
    "barge_3": "Decor/BargeEpic",
    "barge_4": "Decor/BargeLegendary",
    "barge_rbase": "Decor/BargeRBaseRewards",
    "attributeMine": "Machines/mine",
    "attributeHQTurrets": "Machines/gun_sprinkler_gun",
    "attributePVPUnlock": "Buildings/carrier_a",
    "attributeBsCellar": "Buildings/vault_b",
    "attributeBsBarrel": "Buildings/oiltank_b",
    "attributeBsPhial": "Buildings/vat_b",
    "attributeBsWalls": "Buildings/wall_b",
    "attributeBsPowder": "Buildings/ammo_yel",
    **{"attributeTur" + colour: "Buildings/ammo_" + short for colour, short in GUNS.items()},
}

# Cards that show a machine: its model, and what hangs on which of its markers.
CLAWS = [("MECH_WEAPON_Claw_RED", side + "_Wrist_Prop") for side in "LR"]
MACHINES = {
    "attributeVehBuggy": ("buggy", [("buggygun", "Gun1")]),
    "attributeVehTank": ("tank", [("tankgun", "Gun1")]),
    "attributeVehGyro": ("gyro", [("gyrogun", "Gun1"), ("gyrogun", "Gun2")]),
    "attributeHQMechCrab": ("mech_crab", CLAWS),
    "attributePVEBoss": ("mech_crab", CLAWS),
    "attributeHQMechHeron": ("mech_heron", [("MECH_WEAPON_Hose_BLU", side + "_Wrist_Prop") for side in "LR"]),
}

# All other cards show a sprite: the one of their own name, or this one.
SIGNS = {
    "attributeSkAim": "ButtonIcon_Attack",
    "attributeSkGrit": "Icon_HP",
    "attributeSkMagazine": "Icon_ATK",
    "attributeSkTempo": "Icon_Booster2",
    "attributeSkGuard": "commodityPVPShield",
    "attributeSkMedal": "commodityMedalYellow",
    "attributeSkRed": "Icon_Skill_Flame",
    "attributeSkBlue": "Icon_Skill_Light",
    "attributeSkGreen": "Icon_Skill_Heavy",
    "attributeSkPurple": "Icon_Skill_AntiArmour",
    "attributeSkYellow": "Icon_Skill_Explosives",
    "attributeSkClock": "Icon_Time",
    "attributeBsHammer": "ButtonIcon_Build",
    "attributeBsThrift": "commodityGold",
    "attributeBsScout": "ButtonIcon_Map",
    "attributeBsStudy": "Icon_ResearchUpgrade",
    "attributeBuilders": "commodityBuilder",
    "commodityWinBattle": "Icon_PVP_ATK",
    "commodityWinRevenge": "Icon_PVP_RVG",
    "commodityDonateTroop": "Icon_TroopBoost",
    "commodityLegend": "LeagueLarge_8",
    "commodityBossAttacks": "Icon_PVP_ATK",
    "empty": "Icon_PKG",
}


def sign_for(name):
    if name.startswith("attributeLandSeg"):
        return "commodityLandUnlock"
    if name.startswith("commodityKil"):
        return "Icon_Enemy"
    own = SIGNS.get(name, name.removeprefix("attribute"))
    if (SPRITES / "hd" / f"{own}.png").exists():
        return own
    return "Icon_Time" if name.endswith("T") else "Icon_Flag"


def inked(source, target, size, line):
    """Scales a rendering down and gives it the outline of all things that can be touched."""
    outline = [
        "(",
        "+clone",
        "-channel",
        "A",
        "-morphology",
        "Dilate",
        f"Disk:{line}",
        "+channel",
        "-fill",
        INK,
        "-colorize",
        100,
        ")",
    ]
    magick(source, *outline, "+swap", "-background", "none", "-flatten", "-resize", size, target)


def write_material(path, picture, content):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(f'<Material shader="QOR/GUI/Transparent" _MainTex="{picture.relative_to(content).as_posix()}" />\n')


def card_shot(name, wardrobe):
    """None for a card that shows a sprite."""
    figure = {"name": name, "size": [600, 720], "camera": BUST, "portrait": True}
    if name in wardrobe.members:
        return {**figure, "items": wardrobe.member(name, yaw=-16, outline=0.0045)}
    if (kind := name.removeprefix("attributeTroop")) in GUARDS:
        return {**figure, "items": wardrobe.figure("skinToll" + kind.lower(), *GUARDS[kind], yaw=-16, outline=0.0045)}
    if name in MACHINES:
        items = stage.machine(*MACHINES[name])
    elif name.startswith("attributeFlak"):
        items = [stage.thing("Machines/flak_gun", tint=COLOURS[name.removeprefix("attributeFlak")], yaw=-25)]
    elif name in MODELS:
        items = [stage.thing(MODELS[name], yaw=-25 if MODELS[name].startswith("Decor") else 0)]
    else:
        return None
    side = FROM_FRONT if items[0]["model"].startswith("Goods") else FROM_ABOVE
    return {
        "name": name,
        "size": [512, 512],
        "from": side,
        "margin": 1.16,
        "portrait": side is FROM_FRONT,
        "items": items,
    }


def cards(content, work):
    folder, wardrobe = content / "Assets/World/Cards", stage.Wardrobe(content)
    folder.mkdir(parents=True, exist_ok=True)
    names = sorted(
        {
            name
            for file in (content / "server").glob("*.JSON")
            for name in re.findall(r"Assets/World/Cards/(\w+)", file.read_text())
        }
    )
    shots = {name: card_shot(name, wardrobe) for name in names}
    draw([shot for shot in shots.values() if shot], content, work)
    for name, shot in shots.items():
        picture = folder / f"{name}.png"
        if not shot:
            magick(SPRITES / "hd" / f"{sign_for(name)}.png", picture)
        elif "camera" in shot:
            magick(work / f"{name}.png", "-resize", "50%", picture)
        else:
            inked(work / f"{name}.png", picture, "224x224", 7)
        write_material(folder / f"{name}.mat", picture, content)


def buildings(content, work):
    """The sprites Building_<kind>, in the middle look where there are three."""
    folder, models = SPRITES, {}
    for path in sorted((content / "Assets/Models/Buildings").glob("*.glb")):
        if kind := re.fullmatch(r"deco_([a-z]+)|(\w+)_[ab]", path.stem):
            models["Building_" + (kind[1] or kind[2])] = "Buildings/" + path.stem
    draw(
        [
            {"name": name, "size": [512, 512], "from": FROM_ABOVE, "margin": 1.12, "items": [stage.thing(model)]}
            for name, model in models.items()
        ],
        content,
        work,
    )
    for level, size in (("sd", 112), ("hd", 224)):
        (folder / level).mkdir(parents=True, exist_ok=True)
        for name in models:
            inked(work / f"{name}.png", folder / level / f"{name}.png", f"{size}x{size}", 7)


def screens(content, work):
    """The splash picture, and the loading pictures with their materials for both definitions."""
    shots = posters.screens(content)
    draw(shots, content, work)
    loading = content / "Assets/Content/Base/Interface/LoadingScreens"
    for name in (shot["name"] for shot in shots):
        picture = content / "app/pictures/splash.png" if name == "splash" else loading / f"{name}.png"
        picture.parent.mkdir(parents=True, exist_ok=True)
        magick(
            "-size",
            "x".join(map(str, posters.POSTER)),
            "gradient:#1f8fe8-white",
            work / f"{name}.png",
            "-composite",
            "-resize",
            "75%",
            "-alpha",
            "off",
            # Decodes in half the time: a start waits for the splash.
            "-define",
            "png:compression-filter=1",
            picture,
        )
        materials = [loading / f"Materials/SD/{name}.mat", loading / f"Materials/HD/{name}@2x.mat"]
        if name == "splash":
            materials.append(picture.with_suffix(".mat"))  # for the boot, which has no other content yet
        for material in materials:
            write_material(material, picture, content)
    table = content / "Assets/Content/Base/Interface/Table.png"  # lies beneath all pages of a wide window
    dimmed = ["-resize", "840x360", "-blur", "0x1.6", "-modulate", "100,85", "-fill", "#0c2640", "-colorize", "62"]
    magick(loading / "LoadingC.png", *dimmed, table)
    write_material(table.with_suffix(".mat"), table, content)
    for name, source in (  # each fills what one page leaves free
        ("Crew", loading / "LoadingA.png"),
        ("Tollmen", loading / "LoadingB.png"),
        ("Islands", loading / "LoadingC.png"),
        ("Party", content / "app/pictures/splash.png"),
    ):
        filler = table.with_name(name + ".png")
        magick(source, "-gravity", "south", "-crop", "1500x850+0+0", "+repage", "-resize", "780x442", filler)
        write_material(filler.with_suffix(".mat"), filler, content)
    logo = content / "app/pictures/logo.png"
    write_material(logo.with_suffix(".mat"), logo, content)


def icon(content, work):
    face = {"eye": [0, 1.75, 4.6], "target": [0, 1.62, 0], "fov": 15.5, "radius": 1.8}
    items = stage.Wardrobe(content).figure("skin0001", "BLUE", yaw=-14, outline=0.009)
    draw([{"name": "icon", "size": [512, 512], "camera": face, "portrait": True, "items": items}], content, work)
    plate = "roundrectangle 14,14 497,497 96,96"
    mask = [
        "(",
        "-size",
        "512x512",
        "xc:black",
        "-fill",
        "white",
        "-draw",
        plate,
        ")",
        "-alpha",
        "off",
        "-compose",
        "CopyOpacity",
        "-composite",
    ]
    rim = ["-compose", "Over", "-fill", "none", "-stroke", INK, "-strokewidth", 18, "-draw", plate]
    magick(
        "-size",
        "512x512",
        "radial-gradient:#fff3a0-#ff9d1e",
        work / "icon.png",
        "-composite",
        *mask,
        *rim,
        "-resize",
        "256x256",
        content / "app/icon.png",
    )
    program = content.parent / "src/Dravon.Desktop/dravon.ico"
    sizes = [(size, size) for size in (256, 64, 48, 32, 16)]
    Image.open(content / "app/icon.png").save(program, sizes=sizes)  # packed, which not every convert does


def banners(content, work):
    """What the server hands out for events and offers."""
    folder, shots = content / "server/pictures", posters.banners(content)
    (folder / "starter").mkdir(parents=True, exist_ok=True)
    draw([posters.star(content)] + [shot for shot, _ in shots], content, work)
    magick(work / "star.png", "-resize", "75%", folder / "starter/star.png")
    for shot, colour in shots:
        rays = [
            "(",
            SPRITES / "hd/Rays.png",
            "-resize",
            "1500x1500",
            "-channel",
            "A",
            "-evaluate",
            "multiply",
            0.6,
            "+channel",
            ")",
        ]
        back = ["-size", "1160x560", f"radial-gradient:{colour}", "-gravity", "center", *rays, "-composite"]
        target = folder / ("starter/back.png" if shot["name"] == "back" else shot["name"] + ".png")
        magick(*back, work / f"{shot['name']}.png", "-composite", "-resize", "50%", "-alpha", "off", target)
    for name, card in (("gems", "commodityGem"), ("gold", "commodityGold"), ("coral", "squad0016")):
        magick(content / f"Assets/World/Cards/{card}.png", folder / f"starter/{name}.png")


def postman(content, work):
    """Who waits below a short list of letters. His post goes on below the picture."""
    picture = content / "Assets/Content/Base/Interface/Postman.png"
    shot = {"name": "postman", "size": [1280, 1440], "portrait": True}
    shot["camera"] = {"eye": [-6.7, 3.0, 6.3], "target": [0.55, 0.92, 0.55], "fov": 26.5, "radius": 4}
    draw([{**shot, "items": [stage.thing("Decor/Postman", outline=0.0022)]}], content, work)
    magick(work / "postman.png", "-resize", "50%", picture)
    write_material(picture.with_suffix(".mat"), picture, content)


def emblems(content, work):
    """The cartels' badges as buildings wear them, each with the mask of its shape."""
    folder = content / "Assets/Content/Base/Environments/Placements/Textures"
    folder.mkdir(parents=True, exist_ok=True)
    for number in range(12):
        badge = SPRITES / f"hd/Icon_{number}.png"
        magick(badge, folder / f"CLN_Logo_{number:02}.png")
        magick(badge, "-alpha", "extract", folder / f"CLN_LogoMask_{number:02}.png")


def banknotes(content, work):
    folder = content / "Assets/Interface/MetaGame_Quorl/SpinForCashUI/Materials/1"
    folder.mkdir(parents=True, exist_ok=True)
    papers = ["#8fcb6a", "#3ecfcb", "#62aef4", "#b58cf0", "#ff9d1e", "#ffd23e"]
    for i, value in enumerate((1, 5, 10, 20, 50, 100, 200, 500, 1000, 2000, 5000)):
        paper = [
            "-size",
            "384x192",
            "xc:none",
            "-stroke",
            INK,
            "-strokewidth",
            8,
            "-fill",
            papers[i // 2],
            "-draw",
            "roundrectangle 4,4 379,187 18,18",
        ]
        frame = ["-stroke", "#f4f4e1", "-strokewidth", 5, "-draw", "roundrectangle 20,20 363,171 10,10"]
        coin = ["(", SPRITES / "hd/commodityGold.png", "-resize", "112x112", ")", "-geometry", "+28+40", "-composite"]
        font = [
            "-font",
            content / "fonts/Dosis-ExtraBold.ttf",
            "-pointsize",
            92,
            "-gravity",
            "center",
            "-fill",
            "white",
        ]
        figure = [
            "-stroke",
            INK,
            "-strokewidth",
            14,
            "-annotate",
            "+56+0",
            value,
            "-stroke",
            "none",
            "-annotate",
            "+56+0",
            value,
        ]
        picture = folder / f"note_{value}.png"
        magick(*paper, *frame, *coin, *font, *figure, picture)
        write_material(folder / f"MET_SpinForCash_{value}_MAT.mat", picture, content)


def main(content, pattern):
    for make in (cards, buildings, screens, icon, banners, postman, emblems, banknotes):
        if re.search(pattern, make.__name__):
            with tempfile.TemporaryDirectory() as work:
                make(Path(content).resolve(), Path(work))


main(*sys.argv[1:])
