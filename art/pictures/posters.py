"""Staged scenes for the splash, the loading screens and the banners. Their top is left to the sky, for the logo."""
import random

import stage
from render import IN_RAIDS

POSTER = [3360, 1440]  # as wide as the widest window; a narrower one shows its middle
HAZE = {"hazeStart": 90, "hazeEnd": 520}


def raid_ground(theme, rows=4):
    """A strip of land at the scale of a raid, with a path up its middle, and the sea behind it."""
    chance, items = random.Random(3), []
    for q in sorted(range(-6, 7), key=abs):
        for r in range(-rows, 2):
            x, z = 13.5 * q, 15.588 * (r + q % 2 / 2)
            code = "P01" if q == 0 else "G02" if (q + r) % 2 else "G01"
            items.append(
                {"model": f"Ground/{theme}/{code}", "at": [x, 0, z], "scale": 3, "yaw": 60 * chance.randrange(6)}
            )
            if q and r < -1:
                items.append(
                    {
                        "model": f"Dressing/{theme}/tree_tall",
                        "at": [x + chance.uniform(-3, 3), 0, z],
                        "scale": chance.uniform(2.2, 3.2),
                        "yaw": chance.uniform(0, 360),
                    }
                )
    return items + [{"model": "Decor/Ocean", "at": [0, -2, -30]}]


def scenery(model, at, scale=3, yaw=0):
    return stage.thing(model, at=at, scale=scale, yaw=yaw, hide=IN_RAIDS)


def clouds(*places):
    return [
        {"model": "Decor/Cloud", "at": [x, y, -230], "scale": size, "noShadow": True, "flash": [0.4, 0.45, 0.5]}
        for x, y, size in places
    ]


def neighbours():
    """Other islands, and who is on the way between them."""
    places = [
        ("plot_volcano", -92, -34, 2.6),
        ("plot_arch", 96, -52, 2.8),
        ("plot_pvp", 88, 22, 2.2),
        ("plot_sandbar", -78, 34, 1.8),
        ("plot_iceberg", -128, -96, 3),
        ("plot_decor_des", 150, -10, 2.2),
        ("plot_lighthouse", 40, -128, 2.6),
        ("plot_lagoon", -40, -120, 2),
    ]
    boats = [
        ("Sailboat", -62, 6, 3, 60),
        ("Sailboat", 70, -14, 3, 250),
        ("Dinghy", 58, 44, 3, 120),
        ("BargeRare", -100, 18, 1, 100),
    ]
    return [
        stage.thing("Map/" + model, at=[x, -1.17, z], scale=size, yaw=17 * number)
        for number, (model, x, z, size) in enumerate(places)
    ] + [stage.thing("Decor/" + model, at=[x, -1.17, z], scale=size, yaw=yaw) for model, x, z, size, yaw in boats]


def screens(content):
    wardrobe = stage.Wardrobe(content)

    def member(number, x, z, **options):
        return wardrobe.member(f"squad{number:04}", at=[x, 0, z], outline=0.0011, **options)

    def guard(skin, element, gun, x, z, **options):
        return wardrobe.figure(skin, element, gun, at=[x, 0, z], outline=0.0011, **options)

    def poster(name, items):
        camera = {"eye": [0, 2.3, 8.2], "target": [0, 2.55, 0], "fov": 46, "radius": 60}
        return {
            "name": name,
            "size": POSTER,
            "camera": camera,
            "haze": HAZE,
            "portrait": True,
            "items": items + clouds((-38, 52, 4), (44, 78, 5), (20, 34, 3)),
        }

    palms = [
        scenery("Dressing/BPLT/tree_tall", [-5.4, 0, -11], 2.0, 20),
        scenery("Dressing/BPLT/tree_small", [5.0, 0, -9], 2.0, 200),
    ]
    bushes = [scenery("Dressing/BPLT/bush", [-2.9, 0, -3], 1.3), scenery("Dressing/BPLT/tuft_b", [2.9, 0, -2.5], 1.3)]
    squad = (
        member(2, -1.6, -1.2, yaw=-8)
        + member(3, 1.65, -1.4, yaw=-42)
        + member(4, 0.6, 0.1, yaw=-25)
        + member(1, -0.45, 1.1, clip="salute", t=0.6, yaw=-8)
    )
    friends = (
        member(7, -4.5, -1.6, clip="cheer", t=0.3, yaw=20)
        + member(9, -6.3, -3.4, yaw=24)
        + member(6, 4.6, -1.9, clip="cheer", t=0.7, yaw=-30)
        + member(5, 6.5, -3.2, yaw=-40)
    )
    town = [
        scenery("Buildings/hq_b", [0, 0, -52], 2.2),
        scenery("Buildings/goldmine_b", [-30, 0, -44], 2.6, 25),
        scenery("Buildings/lantern_c", [27, 0, -42], 2.8, -20),
        scenery("Buildings/mess_b", [-56, 0, -58], 2.8, 30),
        scenery("Buildings/oilpump_b", [52, 0, -56], 2.8, -30),
    ]
    charge = (
        member(21, -1.1, -0.4, clip="run_f", t=0.02, yaw=12)
        + member(16, 1.1, 0.1, clip="run", t=0.2, yaw=-8)
        + member(14, -0.1, 1.2, clip="run", t=0.43, yaw=-14)
        + member(11, -4.4, -1.2, clip="run", t=0.3, yaw=14)
        + member(8, 4.5, -1.4, clip="run_f", t=0.2, yaw=-20)
    )
    guns = [
        scenery("Buildings/gun_sprinkler_c", [0.5, 0, -22], 3, -28),
        scenery("Buildings/guard_kiln_b", [-21, 0, -27], 3, 30),
        scenery("Buildings/guard_wave_b", [22, 0, -28], 3, -30),
        scenery("Buildings/gun_kettle_c", [-46, 0, -44], 3, 30),
        scenery("Buildings/gun_lobber_c", [46, 0, -44], 3, -30),
    ]
    office = guard("skinGrabwick", "Grabwick", None, 0, 1.3, clip="talk_l", scale=1.15)
    office += guard("skinTollclerk", "BLUE", "carbine", -1.3, -0.3, clip="idle", yaw=20) + guard(
        "skinTollstoker", "RED", "burner", 1.3, -0.3, clip="aim", yaw=-25
    )
    ranks = (
        ("skinTollporter", "GREEN", "rattler"),
        ("skinTollsniper", "PURPLE", "needle"),
        ("skinTollbomber", "YELLOW", "lobber"),
    )
    for side in (-1, 1):
        for row, dress in enumerate(ranks):
            x, z = side * (3.6 + 1.7 * row), -1.2 - 0.9 * row
            office += guard(*dress, x, z, clip="idle", t=0.3 * row, yaw=-side * 22)
    island = {"eye": [16, 104, 112], "target": [-2, 2, 0], "fov": 40, "radius": 130}
    return [
        poster("splash", raid_ground("BPLT") + town + palms + bushes + squad + friends),
        poster("LoadingA", raid_ground("BPLT") + guns + bushes + charge),
        poster(
            "LoadingB",
            raid_ground("DES")
            + stage.machine(
                "mech_crab", [("MECH_WEAPON_Claw_RED", side + "_Wrist_Prop") for side in "LR"], 2.4, at=[0, 0, -8]
            )
            + office,
        ),
        {
            "name": "LoadingC",
            "size": POSTER,
            "camera": island,
            "haze": {"hazeStart": 900, "hazeEnd": 2000},
            "items": stage.home_island(content, open_segments=[2, 3, 4]) + neighbours(),
        },
    ]


BACKS = {
    "eventpRed": "#ff9a6a-#c92e3a",
    "eventpGreen": "#b5e86a-#26845a",
    "eventpBlue": "#9fe3fa-#215fae",
    "eventpPurple": "#dcaaff-#5535a0",
    "eventpYellow": "#fff09a-#e08a1a",
    "eventpRare": "#dcecf5-#4a6f8f",
    "eventpEpic": "#ffe48a-#c9601a",
    "eventpFestival": "#ffb9dc-#b8368c",
    "eventpTrade": "#fff09a-#c9601a",
    "eventpTicket": "#9ff0ea-#5535a0",
}


def banners(content):
    """Each shot with the two colours of its background."""
    wardrobe = stage.Wardrobe(content)
    camera = {"eye": [0, 1.8, 8], "target": [0, 1.35, 0], "fov": 14, "radius": 3}

    def banner(name, items):
        return {"name": name, "size": [1160, 560], "camera": camera, "portrait": True, "items": items}

    prizes = [
        stage.thing("Goods/" + name, at=[x, 0.75, 0], scale=0.55) for name, x in (("gold", -1.25), ("trophy", 1.25))
    ]
    def row(*models, height=0.75):
        """Three models with their scales, side by side, none in another's shadow."""
        return [
            stage.thing(model, at=[x, height, -abs(x)], scale=scale, yaw=-12 * x, noShadow=True)
            for (model, scale), x in zip(models, (-1.35, 0, 1.35))
        ]

    rare, legendary, epic = [(f"Goods/card_back_{rarity}", 0.34) for rarity in ("rare", "legendary", "epic")]
    coins = ("Goods/gold", 0.45)
    paid_in_goods = {
        "eventpTrade": row(coins, epic, coins, height=1.28),
        "eventpTicket": row(rare, legendary, epic, height=1.28),
    }
    shots = []
    for event in stage.data(content, "CardEventDefinitions"):
        names = [card.split("_")[0] for card in event["exampleRewards"]][-3:]
        items = paid_in_goods.get(event["friendlyID"]) or [
            item
            for name, x in zip(names, (-1.2, 1.2, 0))
            for item in wardrobe.member(name, at=[x, 0, 0.6 - abs(x)], yaw=-16 - x * 10)
        ]
        shots.append((banner(event["friendlyID"], items), BACKS[event["friendlyID"]]))
    boats = [
        stage.thing(f"Decor/Barge{kind}", at=[x, 0.95, -abs(x)], scale=0.3, yaw=50, pitch=-8)
        for kind, x in (("Rare", -1.4), ("Legendary", 0), ("Epic", 1.4))
    ]

    def crew(*numbers_and_places):
        return [
            item
            for number, x in numbers_and_places
            for item in wardrobe.member(f"squad{number:04}", at=[x, 0, -abs(x) / 2], yaw=-25 * x)
        ]

    convoy = [
        stage.thing("Decor/Barge" + kind, at=[x, 1.0, -abs(x)], scale=0.22, yaw=70, pitch=-8)
        for kind, x in (("Common", -1.5), ("Rare", -0.5), ("Common", 0.5), ("Epic", 1.5))
    ]
    return shots + [
        (banner("eventConvoy", convoy), "#b5e86a-#12707f"),
        (banner("eventDerby", row(("Goods/medal", 0.45), ("Goods/trophy", 0.55), ("Goods/crown", 0.45), height=0.9)), "#ffe48a-#c9601a"),
        (banner("eventArmada", row(("Goods/chest_pvp", 0.4), ("Goods/crown", 0.55), ("Goods/chest_legendary", 0.4), height=0.95)), "#ff9a6a-#8a1f3a"),
        (banner("eventTug", crew((2, -1.55), (7, -0.75), (6, 0.75), (1, 1.55))), "#9fe3fa-#215fae"),
        (banner("eventRegatta", boats), "#9ff0ea-#12707f"),
        (
            banner("eventBonfire", [stage.thing("Buildings/deco_torch", at=[0, 0.4, 0], scale=0.5)] + prizes),
            "#ffb35a-#5535a0",
        ),
        (banner("back", []), "#9ff0ea-#12707f"),
    ]


def star(content):
    """Whom the starter's offer brings, with all of her horn: on a card her sides are cut off."""
    camera = {"eye": [0, 1.8, 8], "target": [0.2, 1.29, 0], "fov": 9.5, "radius": 3}
    items = stage.Wardrobe(content).member("squad0016", yaw=20)
    return {"name": "star", "size": [520, 480], "camera": camera, "portrait": True, "items": items}
