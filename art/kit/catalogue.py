"""The list of all models. A script in art/models enters its functions with @model."""
from dataclasses import dataclass, field
from typing import Callable

LOOKS = [("a", 0), ("b", 1), ("c", 2)]


@dataclass
class Entry:
    """One .glb file, and its `_low` twin if it has one."""

    path: str
    build: Callable
    arguments: tuple
    low: bool
    budget: int
    options: dict = field(default_factory=dict)


ENTRIES = []


def model(path, each=None, low=False, budget=0, **options):
    """Enters build(m). With each = [(word, argument, ...)] there is one model for every row: the word fills the
    braces of `path` and the arguments follow `m`. `budget` is the most triangles it may show at home."""

    def enter(build):
        for word, *arguments in each or [("",)]:
            ENTRIES.append(Entry(path.format(word), build, tuple(arguments), low, budget, options))
        return build

    return enter


def building(name, budget=1200, **options):
    """Enters build(m, look) for the three looks of a building."""
    return model(f"Buildings/{name}_{{}}", LOOKS, low=True, budget=budget, **options)
