"""Contact sheets to judge the art by:   sheets.py CONTENT OUTPUT_FOLDER PATTERN"""
import re
import subprocess
import sys
import tempfile
from pathlib import Path

import stage
from render import FROM_ABOVE, draw, magick

GROUPS = {
    "buildings": r"Buildings/(?!deco|site|rubble|ammo|carrier|reward)",
    "landmarks": r"Buildings/(deco|site|rubble|ammo|carrier|reward)|Decor/(Pier|Barge|Boat|Harbour|MapPin|Cloud$)",
    "land": r"Ground/|Placements/|Dressing/",
    "things": r"Machines/|Weapons/|Projectiles/|Goods/|Map/(?!.*shallows)",
}


def sheet(content, path, shots, across):
    with tempfile.TemporaryDirectory() as work:
        draw(shots, content, work)
        files = [f"{work}/{shot['name']}.png" for shot in shots]
        width, height = (side // 2 for side in shots[0]["size"])
        layout = ["-tile", f"{across}x", "-geometry", f"{width}x{height}+2+2", "-background", "#dff1f2"]
        subprocess.run(["montage", "-pointsize", "11", "-label", "%t", *files, *layout, path], check=True)


def model_shots(content, pattern):
    root = Path(content, "Assets", "Models")
    names = sorted(str(path.relative_to(root))[:-4] for path in root.rglob("*.glb") if not path.stem.endswith("_low"))
    chosen = [name for name in names if re.match(pattern, name)]
    return [
        {
            "name": name.replace("/", "-").removeprefix("Buildings-"),
            "size": [300, 300],
            "from": FROM_ABOVE,
            "items": [stage.thing(name)],
        }
        for name in chosen
    ]


def islands(content, folder):
    near = {"eye": [0, 74, 86], "target": [0, 2, 7], "fov": 32, "radius": 52}
    far = {"eye": [0, 130, 150], "target": [0, 2, 6], "fov": 32, "radius": 60}
    start = {(6, 10): "hq_a", (6, 13): "guard_wave_a"}
    views = [
        ("home", near, stage.home_island(content)),
        ("start", far, stage.home_island(content, town=start, open_segments=[3])),
        ("desert", near, stage.home_island(content, "DES", open_segments=[2, 3, 4])),
        ("ice", near, stage.home_island(content, "ICE", open_segments=[2, 3, 4])),
    ]
    shots = [{"name": name, "size": [900, 1600], "camera": camera, "items": items} for name, camera, items in views]
    sheet(content, f"{folder}/islands.png", shots, 4)


def figures(content, folder):
    wardrobe = stage.Wardrobe(content)
    cast = {name: wardrobe.member(name, yaw=-16) for name in wardrobe.members}
    for i, skin in enumerate(skin for skin in wardrobe.skins if not skin[4].isdigit()):
        cast[skin] = wardrobe.figure(
            skin,
            list(wardrobe.colours)[i % 5],
            "carbine" if "Toll" in skin else None,
            "idle" if "Toll" in skin else "talk_l",
        )
    camera = {"eye": [0, 2.2, 7], "target": [0, 1.05, 0], "fov": 19, "radius": 2}
    shots = [
        {"name": name, "size": [280, 380], "camera": camera, "portrait": True, "items": items}
        for name, items in cast.items()
    ]
    sheet(content, f"{folder}/figures.png", shots, 11)


def clips(content, folder):
    wardrobe, shots = stage.Wardrobe(content), []
    camera = {"eye": [-6, 3, 6], "target": [0, 1.05, 0], "fov": 19, "radius": 2}
    for clip, seconds in stage.clip_lengths(content).items():
        for share in (0.2, 0.45, 0.85):
            items = wardrobe.member("squad0006", clip=clip, t=seconds * share)
            shots.append({"name": f"{clip}-{share}", "size": [220, 260], "camera": camera, "items": items})
    sheet(content, f"{folder}/clips.png", shots, 12)


def spectra(content, folder):
    with tempfile.TemporaryDirectory() as work:
        for sound in Path(content, "app", "sounds").rglob("*.ogg"):
            picture = f"{work}/{sound.parent.name}-{sound.stem}.png"
            subprocess.run(
                [
                    "sox",
                    sound,
                    "-n",
                    "remix",
                    "-",
                    "rate",
                    "24k",
                    "spectrogram",
                    "-r",
                    "-x",
                    "300",
                    "-y",
                    "129",
                    "-z",
                    "80",
                    "-o",
                    picture,
                ],
                check=True,
            )
        layout = ["-tile", "12x", "-geometry", "130x70!+2+2"]
        subprocess.run(
            [
                "montage",
                "-pointsize",
                "9",
                "-label",
                "%t",
                *sorted(Path(work).glob("*.png")),
                *layout,
                f"{folder}/spectra.png",
            ],
            check=True,
        )


def sprites(_, folder):
    files = sorted(Path(__file__).resolve().parent.parent.glob("sprites/sd/*.png"))
    subprocess.run(
        [
            "montage",
            *files,
            "-background",
            "#4f9fb8",
            "-tile",
            "18x",
            "-geometry",
            "80x80>+3+3",
            f"{folder}/sprites.png",
        ],
        check=True,
    )


def main(content, folder, pattern):
    Path(folder).mkdir(parents=True, exist_ok=True)
    for name, group in GROUPS.items():
        if re.search(pattern, name):
            sheet(content, f"{folder}/{name}.png", model_shots(content, group), 9 if name == "buildings" else 10)
    if re.search(pattern, "buildings"):
        magick(f"{folder}/buildings.png", "-resize", "40%", f"{folder}/buildings_at_60_pixels.png")
    for make in (islands, figures, clips, spectra, sprites):
        if re.search(pattern, make.__name__):
            make(content, folder)


main(*sys.argv[1:])
