"""Makes the templates of all weapons, and the volume of a blast: weapons.py CONTENT"""
import json
import math
import sys

from markup import Element as E, component, write

CONTENT = sys.argv[1]
FOLDER = "Assets/World/Weapons"
MODELS = "Assets/Models/Weapons"
WEAPONS = json.load(open(f"{CONTENT}/server/Weapons.JSON"))

# Those that are neither held nor mounted are only a muzzle: their machine has the model.
HOLDS, MOUNTED, ELSEWHERE = ("RO", "SH", "FL"), ("gyrogun",), ("jetpack", "MECH_WEAPON_")


def stray(name):
    """The spread of the data parts pellets only; a single shot strays by this, within the same cone."""
    first = next(weapon for weapon in WEAPONS if weapon["prefabPath"] == f"{FOLDER}/{name}")
    return f"{max(math.tan(math.radians(first.get('spread', 0)) / 2), 0.005):.3f}"


def gun(name, pool, **locators):
    return [component("WeaponProjectile", randomFireDirection=stray(name), **locators),
            component("PoolObject", maxInstances=pool, maxWarmUpInstances=4)]


def handheld(name):
    """Squad, guards and the guns of the fallen all come from one pool."""
    return E("Use", gun(name, 32, weaponTipLocator="weaponTipLocator", rightHandLocator="rightHandLocator",
                        leftHandLocator="leftHandLocator"),
             component("WeaponSpinner", spinUpTime=0.04, spinDownTime=1.2) if name == "rattler" else None,
             template=f"{MODELS}/{name}.glb", name=name)


def mounted(name):
    return E("Use", gun(name, 16, weaponTipLocator="Tip0"), template=f"{MODELS}/{name}.glb", name=name)


def built_in(name):
    return E("Object", gun(name, 32, weaponTipLocator="Tip"), E("Object", name="Tip"), name=name)


for path, weapon in {weapon["prefabPath"]: weapon for weapon in WEAPONS}.items():
    name = path.removeprefix(f"{FOLDER}/")
    if "/" not in name and not name.startswith(ELSEWHERE):
        make = handheld if weapon.get("animType") in HOLDS else mounted if name in MOUNTED else built_in
        write(CONTENT, f"{path}.prefab", make(name))

write(CONTENT, f"{FOLDER}/jetpack.prefab", E(
    "Use", component("Body", isKinematic=True, mass=6),
    component("BoxCollider", center=(0, 0, -0.38), size=(0.6, 0.66, 0.3), enabled=False),
    template=f"{MODELS}/jetpack.glb", name="jetpack"))
write(CONTENT, f"{FOLDER}/VolumeDamage.prefab", E(
    "VolumeDamage", component("DestroyDelayed", pooledObject=True), component("PoolObject", maxInstances=32),
    name="VolumeDamage"))
