"""Builds models:   blender -b --python run.py -- OUTPUT_FOLDER PATTERN SHARE SHARES

Of the models whose path matches the regular expression, this process takes every SHARES-th, from SHARE on."""
import importlib
import re
import sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
sys.dont_write_bytecode = True
sys.path[:0] = [str(HERE), str(HERE.parent / "models")]

from catalogue import ENTRIES
from kit import Model

# Parts that the home island never shows all at once do not count against a budget.
UNCOUNTED = ("Near", "Shore", "Dress", "Section_", "Pillar_")


def make(entry, folder, low):
    """Answers whether the model keeps its budget."""
    m = Model(entry.path.split("/")[-1], low, **entry.options)
    entry.build(m, *entry.arguments)
    name = entry.path + ("_low" if low else "")
    parts = m.save(f"{folder}/{name}.glb")
    shown = sum(count for part, count in parts.items() if not part.startswith(UNCOUNTED))
    over = entry.budget and shown > entry.budget * (0.6 if low else 1)
    print(f"MODEL {name}: {shown} triangles, near {parts.get('Near', 0)}" + (" OVER BUDGET" if over else ""))
    return not over


def main(folder, pattern, share, shares):
    for script in sorted((HERE.parent / "models").glob("*.py")):
        importlib.import_module(script.stem)
    chosen = [entry for entry in ENTRIES if re.search(pattern, entry.path)][int(share) :: int(shares)]
    kept = [make(entry, folder, low) for entry in chosen for low in ([False, True] if entry.low else [False])]
    sys.exit(0 if all(kept) else 1)


main(*sys.argv[sys.argv.index("--") + 1 :])
