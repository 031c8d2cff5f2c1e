"""Draws models in the game's light, with the viewer beside this file in a browser without a window."""
import base64
import json
import subprocess
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

VIEWER = Path(__file__).resolve().parent / "viewer" / "render.html"
BROWSER = (
    "chromium --headless --no-sandbox --disable-background-networking --disable-sync --no-first-run "
    "--allow-file-access-from-files --use-angle=swiftshader --enable-unsafe-swiftshader --ignore-gpu-blocklist "
    "--virtual-time-budget=600000 --dump-dom"
).split()
BATCH = 48
AT_HOME = ["Near", "NearSlabs", "NearCrags", "Locked", "Heap"]
IN_RAIDS = ["Far"]
FROM_ABOVE = [0.42, 0.8, 1.0]


def magick(*arguments):
    subprocess.run(["convert", *map(str, arguments[:-1]), "-depth", "8", "-strip", arguments[-1]], check=True)


def draw(shots, content, folder):
    """Leaves folder/NAME.png for each shot: {name, size, items, and `camera` or the direction `from`}."""
    Path(folder).mkdir(parents=True, exist_ok=True)
    models = Path(content).resolve() / "Assets" / "Models"
    with ThreadPoolExecutor(2) as pool:
        list(pool.map(lambda i: _draw_batch(shots[i : i + BATCH], models, folder), range(0, len(shots), BATCH)))


def _draw_batch(shots, models, folder):
    with tempfile.TemporaryDirectory() as work:
        Path(work, "shots.json").write_text(json.dumps({"folder": str(models), "shots": shots}))
        command = [*BROWSER, f"--user-data-dir={work}/profile", f"file://{VIEWER}#{work}/shots.json"]
        page = subprocess.run(command, capture_output=True, text=True, check=True).stdout
    pictures = [line.split(" data:image/png;base64,") for line in page.splitlines() if " data:image/png;" in line]
    if len(pictures) != len(shots):
        raise RuntimeError(f"the viewer drew {len(pictures)} of {len(shots)} pictures: {page[:400]}")
    for name, data in pictures:
        Path(folder, name + ".png").write_bytes(base64.b64decode(data))
