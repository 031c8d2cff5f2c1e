"""Reads what templates must know of a model."""
import json
import os
import struct


class Model:
    """The parts and markers of a model, in the game's frame."""

    def __init__(self, content, name, folder="Buildings"):
        self.name, self.path = name, f"Assets/Models/{folder}/{name}.glb"
        with open(os.path.join(content, self.path), "rb") as file:
            data = file.read()
        self.gltf = json.loads(data[20:20 + struct.unpack("<I", data[12:16])[0]])
        self.nodes = {node["name"]: node for node in reversed(self.gltf["nodes"])}

    def __contains__(self, part):
        return part in self.nodes

    def at(self, marker, up=0.0, ahead=0.0):
        x, y, z = self.nodes[marker].get("translation", (0.0, 0.0, 0.0))
        return -x, y + up, z + ahead

    def box(self, part):
        mesh = self.gltf["meshes"][self.nodes[part]["mesh"]]
        points = self.gltf["accessors"][mesh["primitives"][0]["attributes"]["POSITION"]]
        x, y, z = ((low + high) / 2 for low, high in zip(points["min"], points["max"]))
        return dict(center=(-x, y, z), size=[float(high - low) for low, high in zip(points["min"], points["max"])])
