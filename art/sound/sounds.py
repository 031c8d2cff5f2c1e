"""Records all sounds, levels them and lists their events:   sounds.py CONTENT PATTERN

Files of one kind are equally loud; how loud an event is in the game is its volume in the event file. What was
written is read back and measured, and a file that clips, strays from its level or clicks as it loops fails the build."""
import json
import re
import subprocess
import sys
from dataclasses import dataclass
from pathlib import Path
from typing import Callable

import numpy as np

import effects
import music
from synth import RATE, loudness, seed, shaped

# Kind: (loudness in decibels, seconds over which it is measured or None for the whole)
LEVELS = {"hud": (-18, 0.1), "battle": (-17, 0.1), "great": (-10, 0.4), "loops": (-22, None), "music": (-20, None), "stings": (-16, 0.4)}
TOLERANCE = 2
CEILING = 0.8
GROUPS = {
    "Group_SfxALL": None,
    "Group_Sfx_Hud": "Group_SfxALL",
    "Group_Ambience": "Group_SfxALL",
    "Group_Sfx_Ingame": "Group_SfxALL",
    "Group_Sfx_Ingame_Hud": "Group_SfxALL",
    "Group_SfxVehs": "Group_Sfx_Ingame",
    "Group_Music": None,
    "Group_Music_InGame": "Group_Music",
    "Group_MusicSfx": None,
}
# The player goes to and fro between these two: each goes on where it was left.
ON_THE_MAP = ("Menu", "Mission_GetReady")
IN_RAIDS = ("Kill_Multiplier_Lost", "Time_Short", "Timed_Enemy_Appear")


@dataclass
class Recording:
    kind: str
    make: Callable
    loops: bool
    softer: float  # decibels below its kind


recordings, events = {}, []


def record(kind, name, make, takes=1, loops=False, softer=0):
    """Answers the files as an event lists them."""
    stem = f"{kind}/{name.lower().replace('/', '_')}"
    files = [stem] if takes == 1 else [f"{stem}_{take + 1}" for take in range(takes)]
    recordings.update({file: Recording(kind, make, loops, softer) for file in files})
    return " ".join(files)


def event(name, group, sounds, curve=None, **attributes):
    more = "".join(f' {key}="{str(value).lower()}"' for key, value in attributes.items())
    end = f">\n    <Curve {curve} />\n  </Event>" if curve else " />"
    events.append(f'  <Event name="{name}" group="{group}" sounds="{sounds}"{more}{end}')


def list_effects(weapons):
    for name, make in effects.INTERFACE.items():
        event(
            "Hud/" + name,
            "Group_Sfx_Ingame_Hud" if name in IN_RAIDS else "Group_Sfx_Hud",
            record("hud", name, make),
            volume=effects.LOUD.get(name, 0.8),
            limit=3,
        )
    event("Hud/SpendGold", "Group_Sfx_Hud", "hud/spend_gold", volume=0.8, limit=3)
    for name, make in effects.GUNS.items():
        files = record("battle", name, make, 2)
        for suffix, volume in (("", 0.35), ("_squad", 0.6)):
            event(f"Wpn/{name}{suffix}", "Group_Sfx_Ingame", files, pick="random", volume=volume, vary=0.05, limit=4)
    # An automatic weapon sounds as one loop for a whole burst, so each rate of fire has its own.
    bursts = {weapon["soundShot"]: weapon["friendlyID"] for weapon in weapons if "_burst" in weapon.get("soundShot", "")}
    for sound, weapon in bursts.items():
        name = sound.removeprefix("Wpn/")
        gun, rate = name.split("_burst")
        file = record("battle", name, lambda gun=gun, rate=int(rate): effects.volley(gun, rate), loops=True)
        # It is stopped as its last shot leaves: that one is heard in the fade, and the next is not.
        event(sound, "Group_Sfx_Ingame", file, volume=0.6 if weapon.startswith(f"{gun}_") else 0.35, loop=True, limit=8,
              fade=round(0.9 / int(rate), 2))
    for name, (make, volume) in effects.BATTLE.items():
        takes = 3 if name.startswith(effects.FREQUENT) else 1
        event(
            name,
            "Group_Sfx_Ingame",
            record("battle", name, make, takes),
            pick="random",
            volume=volume,
            vary=0.06,
            limit=3,
        )
    for name, (make, volume) in effects.GREAT.items():
        # Not among the sounds of the fight, which end with it: these ring out.
        event(name, "Group_SfxALL", record("great", name, make, 2), pick="random", volume=volume, vary=0.04, limit=2)
    for name, (make, group, volume) in effects.LOOPS.items():
        fade, limit = (1, 1) if name.startswith("Amb") else (0.1, 4)  # four fliers leave a roost
        event(
            name,
            group,
            record("loops", name, make, loops=True),
            volume=volume,
            loop=True,
            limit=limit,
            fade=fade,
            fadeIn=fade / 2,
        )
    event("Wpn/burner_squad", "Group_Sfx_Ingame", "loops/wpn_burner", loop=True, limit=2, fade=0.1, fadeIn=0.03)
    event("Amb/Frontend", "Group_Ambience", "loops/amb_island", volume=0.3, loop=True, limit=1, fade=1, fadeIn=0.5)
    surf = record("loops", "Amb/Surf", effects.lapping, loops=True)
    event("Amb/Surf", "Group_Ambience", surf, volume=0.6, loop=True, range=70, fade=1, fadeIn=0.5)
    for car, pitch in ((1, 1), (2, 0.85)):
        event(f"Vehicles/Car_Engine{car}", "Group_SfxVehs", "loops/veh_engine", volume=0.5, pitch=pitch, loop=True,
              fade=0.2, curve='parameter="Default" pitch="0:0.6 6400:2.6"')
        event(f"Vehicles/Car_GearChange{car}", "Group_SfxVehs", "battle/wpn_reload", volume=0.6, pitch=0.7 * pitch)


def list_music():
    tunes = [
        ("Menu", music.menu, "Group_Music", 0.2),
        ("Menu_FadeIn", music.menu, "Group_Music", 2.5),
        ("AttackOpponent", music.setting_sail, "Group_Music", 0.2),
        ("Mission_GetReady", music.get_ready, "Group_Music", 0.4),
        ("PrintMoney", music.cash_run, "Group_Music", 0),
        ("Mission", music.mission, "Group_Music_InGame", 0.2),
        ("Mission_FinalStage", music.final_stage, "Group_Music_InGame", 0.2),
    ]
    for name, make, group, fade_in in tunes:
        event(
            "Music/" + name,
            group,
            record("music", make.__name__, make, loops=True),
            volume=0.6,
            loop=True,
            limit=1,
            fade=0.8,
            fadeIn=fade_in,
            **({"resume": True} if name in ON_THE_MAP else {}),
        )
    afterglow = record("music", "afterglow", music.afterglow, loops=True, softer=4)
    for name, make in (("Mission_Complete", music.victory), ("Mission_Complete_BOSS", music.great_victory)):
        event(
            "Music/" + name,
            "Group_Music",
            f"{record('stings', make.__name__, make)} {afterglow}*",
            pick="sequence",
            volume=1.05,
            limit=1,
            fade=0.8,
        )
    event(
        "Music/Mission_Fail",
        "Group_Music",
        f"{record('stings', 'defeat', music.defeat)} music/get_ready*",
        pick="sequence",
        volume=0.65,
        limit=1,
        fade=0.8,
    )
    stings = {
        "Sting_Card_" + rarity: lambda score=score: music.fanfare(*score) for rarity, score in music.STINGS.items()
    }
    stings["Crate"] = lambda: effects.drum_roll(1.8)
    stings["PrintMoeny_GoldenBill"] = lambda: effects.sparkle("C6 E6 G6 C7 G6 C7 E7")
    for name, make in stings.items():
        event("Music/" + name, "Group_MusicSfx", record("stings", name, make), volume=0.75, limit=1, fade=0.2)


def trimmed(sound):
    """Without the silence at its end."""
    size = np.abs(sound).reshape(len(sound), -1).max(axis=1)
    sound = sound[: np.flatnonzero(size > size.max() * 0.002)[-1] + 1]
    return (sound.T * shaped(np.ones(len(sound)), 0.0005, release=0.01)).T


def levelled(sound, target, window):
    """Peaks are rounded off rather than cut; that costs a little loudness, so it is done twice."""
    for _ in range(2):
        sound = sound * 10 ** ((target - loudness(sound, window)) / 20)
        knee = CEILING * 0.7
        over = np.maximum(0, np.abs(sound) - knee)
        sound = np.sign(sound) * (np.abs(sound) - over + (CEILING - knee) * np.tanh(over / (CEILING - knee)))
    return sound


def write(path, sound):
    """Answers the sound as the game will decode it."""
    path.parent.mkdir(parents=True, exist_ok=True)
    encode = ["oggenc", "-Q", "-r", "-C", str(sound.ndim), "-R", str(RATE), "-q", "4", "--serial", "1", "-o", path, "-"]
    subprocess.run(encode, input=(sound * 32767).astype("<i2").tobytes(), check=True)
    decoded = subprocess.run(["oggdec", "-Q", "-R", "-o", "-", path], capture_output=True, check=True).stdout
    return np.frombuffer(decoded, "<i2").reshape(-1, sound.ndim) / 32768


def make(folder, file, recording):
    """Answers whether the file is sound."""
    seed(file)
    sound = recording.make()
    target, window = LEVELS[recording.kind]
    target -= recording.softer
    heard = write(folder / f"{file}.ogg", levelled(sound if recording.loops else trimmed(sound), target, window))
    level, peak = loudness(heard, window), np.abs(heard).max()
    seam = recording.loops and np.abs(heard[0] - heard[-1]).max() > np.abs(np.diff(heard, axis=0)).max()
    faults = [
        word
        for word, found in (("CLIPS", peak > 0.98), ("OFF LEVEL", abs(level - target) > TOLERANCE), ("CLICKS", seam))
        if found
    ]
    print(f"SOUND {file}: {len(heard) / RATE:.2f} s, {level:.1f} dB, peak {20 * np.log10(peak):.1f} dB", *faults)
    return not faults


def main(content, pattern):
    folder = Path(content, "app", "sounds")
    list_effects(json.loads(Path(content, "server", "Weapons.JSON").read_text()))
    list_music()
    results = [make(folder, file, recording) for file, recording in recordings.items() if re.search(pattern, file)]
    groups = [
        f'  <Group name="{name}"' + (f' parent="{parent}"' if parent else "") + " />" for name, parent in GROUPS.items()
    ]
    lines = ["<!-- Written by art/sound/sounds.py. -->", "<Sounds>", *groups, "", *events, "</Sounds>", ""]
    (folder / "game.sounds").write_text("\n".join(lines))
    if not results:
        sys.exit(f"no sound file matches {pattern}; there are {', '.join(sorted(recordings))}")
    sys.exit(0 if all(results) else 1)


main(*sys.argv[1:])
