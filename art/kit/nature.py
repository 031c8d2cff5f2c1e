"""The three themes, and what grows and lies about in them. All of it is faceted and flat."""
import math
from dataclasses import dataclass

import props


@dataclass
class Theme:
    """Each ground is (top, seam, overhang); `worn` are the stains that a raid shows on the turf."""

    turf: tuple
    meadow: tuple
    path: tuple
    shore: tuple
    cliff: tuple
    stone: tuple
    leaves: tuple
    petals: tuple
    beach: tuple
    tree: str
    boulder: tuple


THEMES = {
    "BPLT": Theme(
        ("grass", "grass_light", "grass_dark"),
        ("#79ba3d", "grass_light", "grass_dark"),
        ("#e6bd76", "sand", "sand_dark"),
        ("sand", "#ffeec4", "sand_dark"),
        ("rock", "rock_dark"),
        ("rock", "rock_light"),
        ("leaf", "leaf_light", "leaf_dark"),
        ("petal_pink", "petal_white", "petal_yellow"),
        ("#ffe9b8", "sand", "sand_wet", "#7fc9b4"),
        "palm",
        ("stone_dark", "#c4c5c8"),
    ),
    "DES": Theme(
        ("#eaa955", "#f5c57a", "#c97f42"),
        ("#e09c4b", "#f5c57a", "#c97f42"),
        ("#f3d6a0", "#fbe6bc", "#d9ac6c"),
        ("#f8d492", "#ffe6b4", "#dfae66"),
        ("#cf6f4b", "#9c4c42"),
        ("#cf6f4b", "#eda173"),
        ("#4fa86a", "#8fcb6a", "#2f8060"),
        ("petal_pink", "petal_yellow", "petal_white"),
        ("#ffdfa0", "#f5cd88", "#cf9558", "#7fc9b4"),
        "cactus",
        ("#9c4c42", "#dd875c"),
    ),
    "ICE": Theme(
        ("#c3dcf2", "#e3f1fd", "#9fc2e6"),
        ("#b6d3ee", "#e3f1fd", "#9fc2e6"),
        ("#8fb0d0", "#b4cde4", "#7495bb"),
        ("#9fdbe8", "#cdf1f6", "#72b9d6"),
        ("#7f93b8", "#5d6c96"),
        ("#7f93b8", "#dbeafa"),
        ("#2f8f7a", "#d9ebfa", "#216b69"),
        ("red", "lamp_blue", "petal_white"),
        ("#d3e6f6", "#b9d9ee", "#8fc3de", "#6fb9cf"),
        "pine",
        ("#5d6c96", "#dbeafa"),
    ),
}
EACH_THEME = list(THEMES.items())


def palm(m, theme, height, leaves=7):
    lean = m.rng.uniform(0.1, 0.22) * height
    spine = [(lean * t * t, 0, height * t) for t in (0, 0.34, 0.68, 1)]
    for i, (low, high) in enumerate(zip(spine, spine[1:])):  # each segment flares a little: a ringed trunk
        r = 0.23 - 0.03 * i
        m.tube([low, high], [r * 0.8, r], "trunk" if i % 2 else "trunk_dark", sides=5, caps=False, flat=True, fade=0.1)
        if i < 2:  # a fight looks down on the ring that the next segment leaves open
            up = math.atan2(high[2] - low[2], high[0] - low[0])
            corners = [(r * math.cos(a), r * math.sin(a)) for a in (math.tau * k / 5 for k in range(5))]
            lid = [(high[0] - x * math.sin(up), y, high[2] + x * math.cos(up)) for x, y in corners]
            m.faces([lid[::-1]], "trunk", jitter=None)
    with m.moved(at=(lean, 0, height)):
        for _ in m.around(2, 0.15, start=20):
            m.ball(0.17, "coconut", at=(0, 0, -0.1), rings=2, sides=4, flat=True)
        for i in m.around(leaves, 0.05):
            sway = (m.rng.uniform(-8, 8), 0, m.rng.uniform(-10, 10))
            m.blade(m.rng.uniform(1.7, 2.1), 0.74, theme.leaves[i % 3], rot=sway, rise=0.36, droop=0.62, steps=3)
        m.blade(1.1, 0.45, theme.leaves[1], rot=(-40, 0, 60), rise=0.5, droop=0.3, steps=2)


def cactus(m, theme, height):
    height *= 0.8
    look = {"sides": 6, "flat": True, "fade": 0.35, "jitter": 0.05}
    m.lathe([(0.34, 0), (0.44, height * 0.7), (0.3, height * 0.95), (0, height)], theme.leaves[0], **look)
    for side in m.mirrored():
        z = height * (0.38 + side * 0.08)
        arm = [(0.2, 0, z), (0.8, 0, z + 0.1), (0.95, 0, z + 0.6), (0.95, 0, z + height * 0.36)]
        m.tube(arm, [0.22, 0.26, 0.27, 0.16], theme.leaves[1 + (side > 0)], **look)
    m.cyl(0.08, 0.2, theme.petals[0], at=(0, 0, height - 0.05), top_radius=0.25, sides=5, bevel=0, flat=True)


def pine(m, theme, height):
    m.cyl(0.22, height * 0.3, "trunk_dark", sides=5, bevel=0, flat=True)
    for i in range(3):
        radius, z, tall = height * (0.36 - 0.085 * i), height * (0.2 + 0.25 * i), height * 0.42
        look = {"sides": 7, "turn": i * 25, "flat": True, "jitter": 0.05}
        m.lathe([(radius, 0), (radius * 0.6, tall * 0.4)], theme.leaves[i % 2 * 2], at=(0, 0, z), **look)
        m.lathe([(radius * 0.68, tall * 0.36), (0, tall)], theme.leaves[1], at=(0, 0, z), **look)


def tree(m, theme, height, at=(0, 0, 0)):
    with m.moved(at=at, rot=(0, 0, m.rng.uniform(0, 360))):
        {"palm": palm, "cactus": cactus, "pine": pine}[theme.tree](m, theme, height)


def rocks(m, theme, size=1.0, at=(0, 0, 0)):
    dark, light = theme.stone
    with m.moved(at=at, rot=(0, 0, m.rng.uniform(0, 360)), scale=size):
        m.rock((1.5, 1.2, 1.2), dark, rot=(0, 0, 20), top=light)
        m.rock((0.9, 0.8, 0.7), dark, at=(0.85, -0.4, 0), rot=(0, 0, 70), top=light)
        m.rock((0.55, 0.5, 0.4), dark, at=(-0.75, -0.55, 0), top=light)


def blossom(m, color, at, size=0.2):
    m.cyl(
        size * 0.3,
        size * 0.5,
        color,
        at=at,
        rot=(20, 0, m.rng.uniform(0, 70)),
        top_radius=size,
        sides=5,
        bevel=0,
        flat=True,
    )


def bush(m, theme, size=1.0, at=(0, 0, 0), petals=None):
    with m.moved(at=at, rot=(0, 0, m.rng.uniform(-40, 40)), scale=size):
        for x, y, s, tone in ((0, 0, 1.1, 0), (0.55, -0.2, 0.8, 2), (-0.5, -0.25, 0.7, 0)):
            m.rock(
                (s, s * 0.95, s * 0.8), theme.leaves[tone], at=(x, y, 0), rough=0.2, top=theme.leaves[1 if s > 1 else 0]
            )
        for place in ((0.1, -0.45, 0.62), (-0.55, -0.4, 0.5), (0.66, -0.4, 0.58)) if petals else ():
            blossom(m, petals, place)


def tuft(m, color, size=1.0, at=(0, 0, 0), blades=5):
    with m.moved(at=at, scale=size):
        for _ in m.around(blades, 0.08, start=m.rng.uniform(0, 70)):
            m.blade(m.rng.uniform(0.5, 0.8), 0.19, color, rot=(-62, 0, 0), rise=0.2, droop=0.25, steps=2)


def starfish(m, at, size=0.3, color="petal_pink"):
    props.star(m, size, color, depth=size * 0.3, at=at, rot=(90, 0, m.rng.uniform(0, 70)))


def cloud(m, size=1.0, at=(0, 0, 0), rot=(0, 0, 0), far=False):
    puffs = (
        (0, 0, 0.6, 2.6),
        (2.6, 0.4, 0.2, 2.0),
        (-2.7, 0.2, 0.1, 1.9),
        (1.0, -1.9, 0.0, 1.9),
        (-1.2, 1.8, 0.1, 2.0),
        (-1.6, -1.6, -0.2, 1.6),
        (4.2, -0.5, -0.3, 1.2),
    )
    puffs, rings, sides, low, fade = (puffs[:4], 3, 10, -0.1, 0.25) if far else (puffs, 4, 10, -0.5, 0.55)
    with m.moved(at=at, rot=rot, scale=size):
        for x, y, z, r in puffs:
            # The sky's own blue, fading downwards: pure white would be the loudest thing on the sea map.
            m.ball((r, r, r * 0.72), "#d3ebf7", at=(x, y, z), rings=rings, sides=sides, cut=(low, 1), fade=fade)
