"""Floors as a man sees them: slabs and boards, cut to a hexagon, and the marks that are painted on them."""
import math

from kit import PALETTE


def mixed(first, second, share):
    """The colour that lies `share` of the way from one to the other."""
    a, b = (PALETTE.get(color, color) for color in (first, second))
    channels = (int(a[i : i + 2], 16) * (1 - share) + int(b[i : i + 2], 16) * share for i in (1, 3, 5))
    return "#" + "".join(f"{round(channel):02x}" for channel in channels)


def polygon(radius, sides, at, turn=0.0):
    x, y, z = at
    angles = (math.radians(turn + 360 * i / sides) for i in range(sides))
    return [(x + radius * math.cos(a), y + radius * math.sin(a), z) for a in angles]


def rectangle(left, front, right, back, z):
    return [(left, front, z), (right, front, z), (right, back, z), (left, back, z)]


def clipped(points, radius):
    """What lies of a convex polygon inside the hexagon that reaches `radius` at its corners."""
    for nx, ny, _ in polygon(1, 6, (0, 0, 0), 30):
        beyond = [x * nx + y * ny - radius * math.cos(math.radians(30)) for x, y, _ in points]
        kept = []
        for i, (point, out) in enumerate(zip(points, beyond)):
            if out * beyond[i - 1] < 0:
                share = out / (out - beyond[i - 1])
                kept.append(tuple(a + (b - a) * share for a, b in zip(point, points[i - 1])))
            if out <= 0:
                kept.append(point)
        points = kept
    return points


def bond(m, radius, size, gap, z, tones, shift=0.5):
    """Fills a hexagon with rows of slabs, each row `shift` of a slab further on. Answers the joints' crossings."""
    length, width = size
    rows, columns, crossings = math.ceil(radius / width), math.ceil(radius / length) + 1, []
    for row in range(-rows, rows):
        for column in range(-columns, columns):
            x, y = (column + row * shift % 1) * length, row * width
            slab = clipped(rectangle(x + gap / 2, y + gap / 2, x + length - gap / 2, y + width - gap / 2, z), radius)
            if len(slab) < 3:
                continue
            m.faces([slab], m.rng.choice(tones), jitter=0.03)
            if math.hypot(x, y + width / 2) < radius * 0.8:
                crossings.append((x, y))
    return crossings


def crack(m, at, length, color):
    """A zigzag that thins out."""
    with m.moved(at=at, rot=(0, 0, m.rng.uniform(0, 360)), scale=length):
        bend = [(0.4, 0.1, 0), (0.4, 0.17, 0)]
        m.faces([[(0, -0.04, 0), *bend, (0, 0.04, 0)], [bend[0], (1, -0.1, 0), bend[1]]], color)


def drain(m, at):
    with m.moved(at=at):
        m.faces([polygon(0.62, 8, (0, 0, 0), 22.5)], "stone_dark")
        m.faces([polygon(0.5, 8, (0, 0, 0.005), 22.5)], "stone")
        m.faces([rectangle(-0.3, y - 0.05, 0.3, y + 0.05, 0.01) for y in (-0.22, 0, 0.22)], "navy")


def chevron(m, width, color, at):
    """Points to the back."""
    with m.moved(at=at, scale=width / 2):
        for _ in m.mirrored():
            m.faces([[(0, 0.45, 0), (1, 0, 0), (1, 0.3, 0), (0, 0.75, 0)]], color)


def nails(m, places, z, size=0.075):
    m.faces([polygon(size, 4, (x, y, z)) for x, y in places], "wood_dark")
