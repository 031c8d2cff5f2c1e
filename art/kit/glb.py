"""Writes .glb files: meshes with vertex colours, nodes, one skin, clips.

Own writer, because the exporter of Blender 3.4 as packaged garbles vertex colours.
glTF has y up and z to the front; Blender's (x, y, z) becomes (x, z, -y).
"""
import json
import struct


def turned(p):
    return (p[0], p[2], -p[1])


class Glb:
    def __init__(self):
        self.json = {
            "asset": {"version": "2.0", "generator": "Dravon model kit"},
            "scene": 0,
            "scenes": [{"nodes": []}],
            "nodes": [],
            "meshes": [],
            "accessors": [],
            "bufferViews": [],
            "buffers": [],
        }
        self.data = bytearray()

    def accessor(self, rows, kind, code, normalized=False, limits=False, target=None):
        """rows = list of tuples; kind = 'VEC3'...; code = 'f', 'H' or 'B'."""
        width = len(rows[0])
        self.data += b"\0" * (-len(self.data) % 4)
        view = {"buffer": 0, "byteOffset": len(self.data), "byteLength": struct.calcsize(code) * width * len(rows)}
        if target:
            view["target"] = target
        self.data += struct.pack(f"<{width * len(rows)}{code}", *(v for row in rows for v in row))
        self.json["bufferViews"].append(view)
        entry = {
            "bufferView": len(self.json["bufferViews"]) - 1,
            "componentType": {"f": 5126, "H": 5123, "B": 5121}[code],
            "count": len(rows),
            "type": kind,
        }
        if normalized:
            entry["normalized"] = True
        if limits:
            entry["min"] = [struct.unpack("<f", struct.pack("<f", min(r[i] for r in rows)))[0] for i in range(width)]
            entry["max"] = [struct.unpack("<f", struct.pack("<f", max(r[i] for r in rows)))[0] for i in range(width)]
        self.json["accessors"].append(entry)
        return len(self.json["accessors"]) - 1

    def mesh(self, name, data, pivot=(0, 0, 0), joints=None, unit=1.0, material=None):
        """data = Blender mesh with the corner colour 'Color'; joints = bone index per vertex."""
        data.calc_normals_split()
        data.calc_loop_triangles()
        colours, seen, vertices, index = data.color_attributes["Color"].data, {}, [], []
        for triangle in data.loop_triangles:
            if triangle.area < 1e-9:
                continue
            for corner in triangle.loops:
                loop = data.loops[corner]
                normal = (
                    loop.normal if triangle.use_smooth and loop.normal.length > 0.5 else triangle.normal
                ).normalized()
                colour = tuple(min(65535, max(0, round(c * 65535))) for c in colours[corner].color)
                key = (loop.vertex_index, *(round(n, 2) for n in normal), *(c >> 6 for c in colour))
                if key not in seen:
                    seen[key] = len(vertices)
                    vertices.append(
                        (
                            turned([(a - b) / unit for a, b in zip(data.vertices[loop.vertex_index].co, pivot)]),
                            turned(normal),
                            colour,
                            joints[loop.vertex_index] if joints else 0,
                        )
                    )
                index.append((seen[key],))
        attributes = {
            "POSITION": self.accessor([v[0] for v in vertices], "VEC3", "f", limits=True, target=34962),
            "NORMAL": self.accessor([v[1] for v in vertices], "VEC3", "f", target=34962),
            "COLOR_0": self.accessor([v[2] for v in vertices], "VEC4", "H", normalized=True, target=34962),
        }
        if joints:
            attributes["JOINTS_0"] = self.accessor([(v[3], 0, 0, 0) for v in vertices], "VEC4", "B", target=34962)
            attributes["WEIGHTS_0"] = self.accessor(
                [(255, 0, 0, 0)] * len(vertices), "VEC4", "B", normalized=True, target=34962
            )
        indices = self.accessor(index, "SCALAR", "H", target=34963)
        primitive = {"attributes": attributes, "indices": indices}
        if material:
            materials = self.json.setdefault("materials", [])
            if {"name": material} not in materials:
                materials.append({"name": material})
            primitive["material"] = materials.index({"name": material})
        self.json["meshes"].append({"name": name, "primitives": [primitive]})
        return len(self.json["meshes"]) - 1

    def node(self, name, parent=None, at=(0, 0, 0), **more):
        entry = {"name": name, **more}
        if any(abs(v) > 1e-6 for v in at):
            entry["translation"] = [round(v, 6) for v in turned(at)]
        self.json["nodes"].append(entry)
        number = len(self.json["nodes"]) - 1
        (
            self.json["scenes"][0]["nodes"] if parent is None else self.json["nodes"][parent].setdefault("children", [])
        ).append(number)
        return number

    def skin(self, joints, heads):
        shift = lambda p: (1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, *(-v for v in turned(p)), 1)
        self.json["skins"] = [
            {"joints": joints, "inverseBindMatrices": self.accessor([shift(h) for h in heads], "MAT4", "f")}
        ]

    def clip(self, name, times, tracks):
        """tracks = [(node, 'rotation' or 'translation', rows)], one row for each time."""
        samplers, channels, clock = [], [], self.accessor([(t,) for t in times], "SCALAR", "f", limits=True)
        for node, path, rows in tracks:
            samplers.append(
                {
                    "input": clock,
                    "output": self.accessor(rows, "VEC4" if path == "rotation" else "VEC3", "f"),
                    "interpolation": "LINEAR",
                }
            )
            channels.append({"sampler": len(samplers) - 1, "target": {"node": node, "path": path}})
        self.json.setdefault("animations", []).append({"name": name, "samplers": samplers, "channels": channels})

    def save(self, path):
        self.data += b"\0" * (-len(self.data) % 4)
        self.json["buffers"] = [{"byteLength": len(self.data)}]
        self.json = {key: value for key, value in self.json.items() if value}  # glTF allows no empty lists
        text = json.dumps(self.json, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        with open(path, "wb") as file:
            file.write(struct.pack("<4sII", b"glTF", 2, 28 + len(text) + len(self.data)))
            file.write(
                struct.pack("<I4s", len(text), b"JSON")
                + text
                + struct.pack("<I4s", len(self.data), b"BIN\0")
                + self.data
            )
