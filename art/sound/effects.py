"""Every sound but the music. The interface is wood and bells in the key of the island's tune; guns are toys."""
import numpy as np

from synth import bell, brass, burst, chance, clank, cymbal, echoed, glide, knock, looped, marimba
from synth import mix, noise, run, shaped, sine, steel_pan, struck, sweep, thump, times


def scatter(make, count, seconds, fading=True):
    """Many small things that fall one after the other."""
    starts = np.sort(chance.uniform(0, seconds, count))
    return mix(*[(start - starts[0], make() * (1 - 0.75 * i / count * fading)) for i, start in enumerate(starts)])


def coin():
    return struck(chance.choice([2093, 2349, 2637, 3136]), [(1, 1, 0.06), (1.5, 0.3, 0.04), (2.42, 0.25, 0.025)], 0.3)


def bubble(low=350, high=800):
    pitch = chance.uniform(low, high)
    return glide(pitch, pitch * 2.4, 0.09, 0.03, 1.2)


def pebble():
    return knock(chance.uniform(250, 900), 0.07)


def sparkle(notes="C6 E6 G6 C7", gap=0.055):
    return echoed(run(bell, notes, gap), 0.25)


def rumble(seconds):
    return shaped(noise(seconds, 45, 260), 0.03, seconds / 2.5, 0.1)


def explosion(size):
    body = mix(thump(95 / size**0.5, 0.4 * size), burst(0.5 * size, 70, 900) * 1.8, burst(0.14, 700, 4500))
    return echoed(mix(np.tanh(body * 1.5), (0.1, scatter(pebble, round(5 * size), 0.45 * size) * 0.16)), 0.15)


def collapse(size):
    """The crack, the blow, and floor after floor comes down."""
    floors = [(0.25 + 0.32 * i, explosion(1.5) * (1 - 0.5 * i / (3 * size))) for i in range(round(3 * size))]
    planks = scatter(lambda: mix(knock(chance.uniform(160, 420), 0.14), clank(chance.uniform(300, 700), 0.1) * 0.4),
                     round(16 * size), 1.2 * size)
    return echoed(mix(burst(0.12, 900, 6000) * 1.5, (0.05, explosion(3)), *floors,
                      (0.15, rumble(1.5 * size) * 2), (0.3, planks * 0.5)), 0.2)


def splash(seconds):
    return mix(sweep(seconds, 2600, 700, 0.08), thump(110) * 0.4, (0.08, scatter(bubble, 8, seconds * 0.7) * 0.25))


def horn(notes, gap=0.32):
    return echoed(run(brass, notes, gap, 0.34), 0.3, 1.2)


def voice(start, end, seconds, vowel=(600, 1050)):
    """A surprised 'oh'."""
    share = times(seconds) / seconds
    pitch = (start + (end - start) * share) * (1 + 0.18 * np.sin(np.pi * share**0.6))
    sound = sum(
        sine(n * pitch) * sum(1 / (1 + ((n * pitch - formant) / 130) ** 2) for formant in vowel) / n**0.5
        for n in range(1, 16)
    )
    return shaped(sound, 0.02, seconds, 0.08)


def fall(start, end, vowel):
    """One of the squad: the longest 'oh' of the battle, the thud, and two low notes."""
    return mix(voice(start, end, 0.75, vowel), (0.7, thump(75, 0.3) * 1.3), (0.74, run(marimba, "C4 G3", 0.15) * 0.7))


def shot(pitch, seconds, crack, body=1.0):
    pitch *= chance.uniform(0.94, 1.06)
    layers = mix(
        glide(pitch * 4, pitch, seconds, seconds / 4, 9, 0.25) * body, burst(seconds * 0.8, crack / 3, crack) * 1.3
    )
    return echoed(np.tanh(layers * 1.4), 0.1, 0.3)


def zap(seconds, start=2400, end=300):
    buzz = 0.65 + 0.35 * np.sin(2 * np.pi * 75 * times(seconds))
    return mix(glide(start, end, seconds, hurry=5, overtone=0.5) * buzz, burst(0.05, 2000, 7000) * 0.5)


def throb(sound, beats, depth):
    """Swells a whole number of times, so that a loop stays seamless."""
    return sound * (1 - depth / 2 + depth / 2 * np.sin(2 * np.pi * beats * np.arange(len(sound)) / len(sound)))


def hum(pitch, seconds=1.0):
    return sum(np.sin(2 * np.pi * pitch * n * times(seconds) + n) / n for n in range(1, 7)) * 0.3


def bird():
    pitch = chance.uniform(2200, 3300)
    return mix(
        *[(i * 0.13, shaped(glide(pitch * 1.3, pitch, 0.09, 0.06), 0.015)) for i in range(chance.integers(2, 5))]
    )


def surf(seconds=28):
    waves = [
        (start + chance.uniform(0, 1.2), sweep(6.5, 350, 1700, 0.35) * chance.uniform(0.6, 1))
        for start in np.arange(0, seconds, 5.6)
    ]
    birds = [(chance.uniform(0, seconds), bird() * 0.035) for _ in range(4)]
    return looped(mix(noise(seconds, 90, 600) * 0.3, *waves, *birds), seconds)


def lapping(seconds=9):
    """Water under a pier."""
    waves = [(start, sweep(3.2, 300, 1500, 0.4) * chance.uniform(0.6, 1)) for start in np.arange(0, seconds, 2.25)]
    drips = scatter(lambda: bubble(350, 800), 14, seconds, False) * 0.1
    return looped(mix(noise(seconds, 90, 500) * 0.2, drips, *waves), seconds)


def rain(seconds=8):
    return looped(
        mix(noise(seconds, 700, 5500), scatter(lambda: bubble(900, 2200), 90, seconds, False) * 0.12), seconds
    )


def stereo(make):
    return np.stack([make(), make()], axis=1)


def fly_by(seconds=1.4, nearest=0.6):
    """A small propeller plane; its pitch falls as it passes."""
    way = (times(seconds) - nearest) * 5
    engine = sum(sine(n * (128 - 22 * np.tanh(way))) / n for n in range(1, 7))
    beat = 0.7 + 0.3 * np.sin(2 * np.pi * 27 * times(seconds))
    return shaped((engine + noise(seconds, 200, 1500) * 0.5) * beat / (1 + way**2), 0.1, release=0.2)


def drum_roll(seconds):
    strokes = np.arange(0, seconds, 0.045)
    return mix(
        *[(start, burst(0.1, 500, 4500) * (0.25 + start / seconds) * chance.uniform(0.7, 1)) for start in strokes]
    )


def promotion():
    return echoed(
        mix(
            run(brass, "G4 C5 E5 G5", 0.11, 0.13),
            (0.44, run(brass, "C5 E5 G5", 0, 0.7) * 0.6),
            (0.44, sparkle() * 0.4),
            (0.44, cymbal() * 0.3),
        )
    )


INTERFACE = {
    "Select": lambda: mix(glide(520, 880, 0.07, hurry=4), knock(1050, 0.05) * 0.35),
    "Toggle": lambda: mix(knock(780, 0.06), (0.055, knock(1170, 0.06))),
    "NewScreen": lambda: mix(sweep(0.22, 500, 2400), (0.14, marimba(784) * 0.18)),
    "Error": lambda: run(marimba, "E4 C4", 0.11),
    "InsufficientFunds": lambda: mix(run(marimba, "G4 E4 C4", 0.09), (0.3, knock(260) * 0.5)),
    "Spend_Gold": lambda: mix(knock(420) * 0.8, (0.04, scatter(coin, 5, 0.2))),
    "Spend_Gems": lambda: sparkle("G6 E6 C7", 0.06),
    "Display_Card": lambda: mix(sweep(0.16, 1200, 4200), (0.13, knock(620) * 0.4)),
    "Text_Tage_Away": lambda: sweep(0.18, 2400, 600, 0.25),
    "Tutorial_TextBubbleAppear": lambda: mix(glide(350, 780, 0.09), (0.07, glide(520, 1050, 0.09))),
    "Tutorial_CharacterAppear": lambda: mix(sweep(0.25, 400, 1800) * 0.8, (0.15, run(marimba, "G4 C5", 0.09) * 0.6)),
    "Chat_Message": lambda: mix(glide(420, 760, 0.07), (0.07, marimba(1047) * 0.3)),
    "Map_Search": lambda: mix(fly_by(), (0.55, sweep(0.5, 500, 2400) * 0.5), (0.75, run(steel_pan, "G5 C6", 0.09) * 0.5)),
    "Map_Pins": lambda: mix(glide(1400, 420, 0.08), (0.05, knock(520))),
    "Clouds_Close": lambda: mix(sweep(0.45, 260, 1500, 0.75), sweep(0.45, 500, 2600, 0.85) * 0.35),
    "Clouds_Part": lambda: mix(sweep(0.55, 1500, 240, 0.25), sweep(0.5, 2600, 500, 0.15) * 0.35),
    "Barge_Arrive": lambda: horn("G3 C3"),
    "Barge_Begin_Unlock": lambda: mix(
        scatter(lambda: clank(chance.uniform(900, 1300), 0.08), 7, 0.4), (0.45, clank(330))
    ),
    "Barge_Ready": lambda: sparkle("G5 G5 - G5 C6", 0.14),
    "CardPack_Appear": lambda: mix(
        sweep(0.35, 400, 3000, 0.8), (0.33, thump(110) * 0.7), (0.33, sparkle("G5 C6") * 0.4)
    ),
    "Card_Reward": lambda: mix(sweep(0.2, 900, 4000), (0.12, sparkle() * 0.5)),
    "Card_Reward_Crate": lambda: mix(
        thump(80), knock(190, 0.2), (0.35, scatter(pebble, 9, 0.7, False) * 0.5), (1.1, clank(520) * 0.7)
    ),
    "JoinCartel": lambda: mix(horn("C4 E4 G4", 0.14), (0.42, sparkle() * 0.4)),
    "Kill_Multiplier_Lost": lambda: glide(620, 210, 0.3, 0.15, 2, 0.3),
    "Timed_Enemy_Appear": lambda: run(steel_pan, "A5 E5 A5", 0.09),
    "Time_Short": lambda: mix(run(bell, "E6 E6", 0.13), knock(1300) * 0.5, (0.13, knock(1300) * 0.5)),
    "Mission_Rewards_Medal": lambda: mix(clank(1050, 0.2) * 0.6, sparkle("E6 G6")),
    "Promote_Begin": lambda: mix(drum_roll(0.6), (0.62, run(brass, "G4 C5", 0.12, 0.2) * 0.7)),
    "Promote_Complete": promotion,
    "PvP_Unlock": lambda: mix(horn("C3 - G3"), (0.9, promotion())),
    "QuestComplete": lambda: mix(run(steel_pan, "C5 E5 G5 - E5 G5 C6", 0.085), (0.5, sparkle() * 0.35)),
    "Skill_RankUp": lambda: mix(glide(260, 1050, 0.25, 0.2, 1.5) * 0.5, (0.14, sparkle("G5 C6 E6 G6"))),
    "SquadWheel_Select": lambda: knock(880, 0.07),
    "SquadWheel_Choose": lambda: mix(thump(130) * 0.6, run(steel_pan, "G5 C6", 0.08)),
    "PrintMoney_MultiplierIncrement": lambda: run(marimba, "E5 A5", 0.06),
    "PrintMoney_MultiplierDecrement": lambda: run(marimba, "A4 E4", 0.06),
    "PrintMoney_MultiplierMax": lambda: sparkle("C6 D6 E6 G6 A6 C7", 0.04),
    "Star": lambda: mix(thump(120), sparkle("G5 G6", 0.02) * 0.6),
    "Resource/Collect_Gold": lambda: scatter(coin, 9, 0.35),
    "Resource/Collect_Oil": lambda: mix(
        *[(i * 0.085, bubble(150 + 35 * i, 170 + 35 * i)) for i in range(4)], clank(240) * 0.25
    ),
    "Resource/Collect_Elixir": lambda: mix(scatter(lambda: bubble(500, 1100), 7, 0.28), (0.22, bell(1568) * 0.3)),
    "Resource/Collect_Gems": lambda: sparkle("E6 G6 C7 E7", 0.05),
    "Resource/Collect_OpenChest": lambda: mix(
        clank(620, 0.1), (0.08, sweep(0.25, 300, 1200)), (0.28, knock(210)), (0.3, sparkle() * 0.5)
    ),
    "Structure/Select": lambda: mix(knock(390), glide(300, 620, 0.1) * 0.7),
    "Structure/Lift": lambda: mix(glide(200, 620, 0.16, 0.08, 2), sweep(0.16, 400, 1400) * 0.6),
    "Structure/Move": lambda: knock(520, 0.08),
    "Structure/Place": lambda: mix(thump(85), knock(230, 0.16), (0.06, scatter(pebble, 4, 0.16) * 0.2)),
    "Structure/Begin_Construction": lambda: mix(
        *[(i * 0.17, mix(knock(340 + i * 25), clank(1250, 0.09) * 0.4)) for i in range(3)]
    ),
    "Structure/Complete": lambda: mix(
        thump(100) * 0.6, run(marimba, "C5 E5 G5 C6", 0.075), (0.3, sparkle("G6 C7") * 0.4)
    ),
    "Structure/Tile_Select": lambda: mix(knock(300, 0.09), burst(0.07, 400, 2000) * 0.7),
    "Structure/Tile_Select_Palm": lambda: mix(knock(330, 0.09) * 0.6, throb(sweep(0.3, 3600, 2200, 0.15), 4, 0.7)),
    "Structure/Tile_Raise": lambda: mix(
        rumble(0.45), glide(90, 260, 0.35, 0.2, 1.5, 0.4) * 0.5, scatter(pebble, 6, 0.35) * 0.25
    ),
    "Structure/Tile_Lower": lambda: mix(
        rumble(0.45), glide(260, 80, 0.35, 0.2, 1.5, 0.4) * 0.5, scatter(pebble, 6, 0.35) * 0.25
    ),
    "Structure/Tile_ClearBegin": lambda: mix(
        *[(i * 0.16, sweep(0.15, *((900, 2000), (1700, 800))[i % 2])) for i in range(4)]
    ),
    "Structure/Tile_Clear": lambda: mix(
        glide(600, 140, 0.14), burst(0.35, 300, 2200), (0.08, scatter(pebble, 6, 0.3) * 0.3)
    ),
}

# Feasts, and warnings amid the fight: they stand out from the clicks around them.
LOUD = {
    **dict.fromkeys(("Promote_Complete", "PvP_Unlock", "QuestComplete", "Skill_RankUp", "Star", "Structure/Complete", "JoinCartel"), 1.3),
    **dict.fromkeys(("Kill_Multiplier_Lost", "Time_Short", "Timed_Enemy_Appear"), 1.75),
}

# Each has a body of its own: cork, wood, ratchet, tin, air. Who hears one knows it without looking.
GUNS = {
    "popgun": lambda: mix(
        glide(380, 980, 0.06, 0.02) * 1.2, (0.02, burst(0.03, 700, 1800) * 0.5), (0.02, glide(700, 420, 0.05, 0.015) * 0.5)
    ),
    "carbine": lambda: shot(140, 0.13, 4200),
    "scatter": lambda: mix(shot(100, 0.3, 3600), (0.3, clank(900, 0.06) * 0.15), (0.4, clank(700, 0.06) * 0.15)),
    "rattler": lambda: mix(
        shot(240, 0.07, 2600) * 0.45, *[(i * 0.016, clank(pitch, 0.045) * 0.6) for i, pitch in enumerate((1500, 1250, 1700))]
    ),
    "needle": lambda: echoed(mix(zap(0.3), thump(140, 0.12) * 0.6)),
    "lobber": lambda: mix(glide(130, 390, 0.16, 0.05, 3, 0.3), thump(90, 0.15), burst(0.08, 300, 1500) * 0.6),
    "gun_sprinkler": lambda: mix(burst(0.11, 2000, 6000, 0.008) * 1.6, bubble(500, 900) * 0.4),
    "gun_kettle": lambda: mix(sweep(0.17, 1400, 3200, 0.15), thump(150, 0.08) * 0.3),
    "gun_lobber": lambda: mix(glide(85, 240, 0.25, 0.08, 3, 0.4), shot(65, 0.35, 1200)),
    "gun_anchor": lambda: mix(
        glide(210, 98, 0.4, 0.12, 14, 0.8),
        clank(410, 0.4) * 0.6,
        (0.06, scatter(lambda: clank(1500, 0.05), 7, 0.3) * 0.15),
    ),
    "gun_coil": lambda: echoed(zap(0.35, 1500, 130)),
    "buggygun": lambda: shot(200, 0.1, 2800),
    "tankgun": lambda: shot(70, 0.4, 2000),
    "flakgun": lambda: mix(shot(80, 0.35, 2400) * 0.7, clank(300, 0.4) * 0.9),
    "gyrogun": lambda: mix(shot(420, 0.06, 5200), (0.03, clank(1250, 0.05) * 0.35)),
    "jetpack": lambda: mix(sweep(0.13, 3200, 1100, 0.1), glide(1150, 640, 0.1) * 0.7),
    "MECH_WEAPON_Claw_RED": lambda: mix(clank(540, 0.14), shot(110, 0.14, 2600) * 0.5),
    "MECH_WEAPON_Hose_BLU": lambda: mix(sweep(0.2, 2600, 900, 0.1), bubble(200, 350) * 0.6),
}

def volley(gun, rate):
    """One second of fire."""
    return looped(mix(*[(i / rate, shaped(GUNS[gun](), 0.001)) for i in range(rate)]), 1)


# Event name: (recipe, volume in the mix)
BATTLE = {
    "Bullet_Impact/Flesh": (lambda: mix(glide(chance.uniform(480, 620), 190, 0.08), burst(0.04, 500, 2200) * 0.6), 0.4),
    "Bullet_Impact/FleshPLR": (lambda: mix(knock(chance.uniform(820, 900), 0.16), glide(1500, 640, 0.14) * 0.8, thump(115, 0.16) * 0.6), 1.15),
    "Bullet_Impact/Metal": (lambda: clank(chance.uniform(700, 1150), 0.16), 0.3),
    "Bullet_Impact/Stone": (lambda: mix(thump(chance.uniform(170, 230), 0.09), burst(0.05, 700, 2800) * 0.6), 0.35),
    "Bullet_Impact/Water": (lambda: splash(0.4), 0.5),
    "NSV/NME_Die": (lambda: mix(voice(chance.uniform(170, 220), 115, 0.3), (0.34, thump(100, 0.15) * 0.8)), 0.6),
    "NSV/NME_Die_Female": (
        lambda: mix(voice(chance.uniform(330, 390), 230, 0.28, (750, 1250)), (0.34, thump(120, 0.15) * 0.8)),
        0.6,
    ),
    "Explosion/Small": (lambda: explosion(1), 0.8),
    "Explosion/Large": (lambda: explosion(2.2), 1),
    "Squad/Swap": (lambda: mix(sweep(0.2, 600, 3200), (0.12, glide(400, 1050, 0.12) * 0.5)), 0.7),
    "Squad/Skill": (
        lambda: mix(sweep(0.5, 300, 3600, 0.8), (0.45, thump(80)), (0.45, sparkle("C5 G5 C6", 0.03) * 0.5)),
        1,
    ),
    "Skill/Splash": (lambda: mix(splash(0.9), (0.3, splash(0.9)), (0.7, splash(1.1) * 0.7), (0.2, scatter(bubble, 30, 2) * 0.3)), 0.9),
    "Skill/Blaze": (
        lambda: mix(sweep(0.7, 180, 1400, 0.3) * 2, thump(70, 0.5), (0.2, shaped(throb(noise(3.6, 90, 1000), 13, 0.5), 0.2, 2.5, 0.8)),
                    (0.3, scatter(lambda: burst(0.02, 1500, 6000), 50, 3.2) * 0.8)),
        0.9,
    ),
    "Skill/Fall": (lambda: shaped(glide(1900, 500, 0.9, 5, 0.9), 0.1, release=0.05) * 0.6, 0.45),
    "Skill/Zap": (lambda: echoed(mix(zap(0.3, 2600, 160), burst(0.12, 1500, 8000) * 1.6, (0.03, rumble(0.7) * 1.4))), 0.8),
    "Skill/Grow": (lambda: mix(rumble(0.7), *[(i * 0.05, knock(150 + 38 * i, 0.16)) for i in range(9)],
                               (0.45, run(marimba, "C4 G4 C5", 0.07))), 0.9),
    "Skill/Cork": (lambda: mix(glide(260, 900, 0.07, 0.03) * 1.5, (0.06, burst(0.9, 3500, 9000, 0.03) * 0.5),
                               (0.06, scatter(bubble, 16, 0.8) * 0.35), (0.12, sparkle("C5 E5 G5 C6 E6", 0.07) * 0.6)), 0.9),
    "Skill/Haste": (lambda: mix(*[(0.8 * (1 - 0.82**i), knock(700 + 300 * (i % 2) + 25 * i, 0.05)) for i in range(14)],
                                (0.3, sweep(0.6, 500, 5000, 0.8)), (0.8, sparkle("G6 G6 G6 C7", 0.04) * 0.6)), 0.9),
    "Skill/Rocket": (lambda: mix(sweep(0.5, 700, 4200, 0.15), shaped(glide(900, 2600, 0.5, 1, 1), 0.05) * 0.25), 0.5),
    "Skill/Firework": (lambda: mix(explosion(0.6), (0.15, scatter(lambda: burst(0.02, 2500, 8000), 26, 0.6) * 0.9)), 0.8),
    "Skill/Wave": (lambda: mix(sweep(2.2, 120, 1800, 0.75) * 1.6, (1.4, explosion(2.4) * 0.6), (1.45, splash(2) * 1.5),
                               (1.6, scatter(bubble, 30, 1.6) * 0.2)), 1),
    "Skill/Rally": (lambda: horn("G4 C5 E5 G5 - E5 G5", 0.13), 0.9),
    "Skill/Beacon": (lambda: mix(horn("C3 - G3", 0.25), (0.1, sparkle("G5 C6 G6", 0.25) * 0.4)), 0.9),
    "Skill/Oven": (lambda: mix(thump(80, 0.3), clank(260, 0.4), (0.15, sweep(1.1, 160, 1100, 0.25) * 1.6), (0.9, run(bell, "C7", 0) * 0.5)), 0.9),
    "Skill/Bass": (lambda: mix(np.tanh(3 * glide(130, 55, 0.45, 0.2, 8, 0.6)), burst(0.05, 2000, 6000) * 0.5), 0.8),
    "Squad/Heal": (lambda: sparkle("C5 E5 G5 C6 E6", 0.07), 0.8),
    "Squad/Step": (lambda: mix(burst(0.07, 200, 1500, 0.005), thump(100, 0.06) * 0.3), 0.35),
    "Wpn/Reload": (lambda: mix(clank(800, 0.06), (0.16, knock(420, 0.07)), (0.3, clank(1100, 0.08))), 0.4),
    "Wpn_PLR/Shot_Minigun_SpinUp": (
        lambda: shaped(throb(glide(90, 420, 0.5, 2, 1.5, 0.7), 14, 0.6), 0.1, release=0.1),
        0.4,
    ),
    "Weapons/HandGrenade_ProximityMineArmed": (lambda: run(bell, "A6 A6", 0.1), 1.2),
    "CS/MineField1_Intro": (lambda: mix(rumble(0.6), scatter(pebble, 8, 0.5) * 0.3), 0.8),
    "CS/MineField2_Reveal": (lambda: mix(clank(450, 0.12), (0.1, run(bell, "E6 E6 E6", 0.12) * 0.6)), 0.7),
    "CS/MineField3_Explode": (lambda: mix(explosion(1.6), (0.14, explosion(1) * 0.7)), 1),
    "Mech/FS_End_Strafe": (
        lambda: mix(thump(chance.uniform(55, 66), 0.35), clank(chance.uniform(185, 240), 0.3) * 0.6,
                    (0.1, sweep(0.3, 3000, 1500, 0.1) * 0.25)),
        0.8,
    ),
    "Mech/Roar": (lambda: echoed(throb(voice(85, 60, 1.1, (450, 900)), 26, 0.6), 0.3), 1),
}

# Heard over and over in a raid: several takes each, or they would sound like a machine's.
FREQUENT = ("Bullet", "NSV", "Explosion/Small", "Squad/Step", "Mech/FS_End_Strafe")

# What a raid is remembered by. Event name: (recipe, volume in the mix)
GREAT = {
    "Explosion/Collapse": (lambda: collapse(1), 0.85),
    "Explosion/GreatCollapse": (lambda: collapse(2.4), 1),
    "Squad/Fall": (lambda: fall(chance.uniform(250, 290), 85, (600, 1050)), 0.6),
    "Squad/Fall_Female": (lambda: fall(chance.uniform(480, 540), 190, (750, 1250)), 0.6),
}

# Event name: (recipe, group, volume in the mix)
LOOPS = {
    "Wpn/burner": (
        lambda: throb(noise(1.5, 90, 900), 17, 0.4) + noise(1.5, 1500, 4500) * 0.22,
        "Group_Sfx_Ingame",
        0.7,
    ),
    "Wpn/egg_flight": (lambda: throb(noise(1, 1100, 1500), 7, 0.7), "Group_Sfx_Ingame", 0.2),
    "Wpn/bomb_flight": (lambda: throb(noise(1, 500, 750), 5, 0.7), "Group_Sfx_Ingame", 0.3),
    "Wpn/anchor_flight": (lambda: throb(noise(1, 200, 800), 6, 0.9), "Group_Sfx_Ingame", 0.4),
    "Wpn/arc_flight": (lambda: throb(hum(130) + noise(1, 2500, 6000) * 0.3, 23, 0.6), "Group_Sfx_Ingame", 0.2),
    "Veh/Jetpack": (lambda: throb(noise(2, 250, 1800), 44, 0.3), "Group_SfxVehs", 0.35),
    "Veh/Gyro": (lambda: throb(noise(2, 80, 700) + hum(78, 2) * 0.6, 26, 0.9), "Group_SfxVehs", 0.6),
    "Veh/Engine": (lambda: throb(hum(52, 2) + noise(2, 100, 500) * 0.5, 18, 0.6), "Group_SfxVehs", 0.5),
    "Hud/Resource/Increment_Item_Loop": (
        lambda: looped(mix(*[(i * 0.07, coin()) for i in range(16)]), 1.12),
        "Group_Sfx_Hud",
        0.6,
    ),
    "Amb/Island": (lambda: stereo(surf), "Group_Ambience", 0.3),
    "Amb/Rain": (lambda: stereo(rain), "Group_Ambience", 0.25),
    "Amb/SlowMo": (lambda: throb(noise(3, 60, 240) + hum(55, 3) * 0.4, 3, 0.6), "Group_Ambience", 0.6),
    "Amb/PrintMoney": (
        lambda: looped(
            mix(*[(i * 0.125, mix(knock(300 + i % 2 * 120, 0.06), burst(0.08, 2000, 5000))) for i in range(16)]), 2
        ),
        "Group_Ambience",
        0.4,
    ),
}
