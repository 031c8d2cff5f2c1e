"""Model kit: everything a model script needs to build, shade and export one .glb.

A model is a heap of simple solids (box, cyl, prism, tube, ball, rock, blade), each with one
palette colour. The kit adds what makes them look good: bevelled edges, weighted normals, a soft
gradient and baked occlusion in the vertex colours. One mesh per moving part, one material for all.

Axes while modelling: z up, the front of the model faces -y, its right-hand side is -x.
Solids stand on `at` (their base centre) unless said otherwise. Angles are in degrees.
"""
import math
import os
import random
from contextlib import contextmanager

import bmesh
import bpy
from mathutils import Euler, Matrix, Quaternion, Vector, noise
from mathutils.bvhtree import BVHTree

from glb import Glb

# Surface classes, stored in the alpha of the vertex colour. The world shader reads them.
PAINT, METAL, TINT, TINT2, GLOW = 1.0, 0.75, 0.5, 0.25, 0.0

PALETTE = {
    # land
    "grass": "#83c541",
    "grass_light": "#a2d856",
    "grass_dark": "#4fa23a",
    "moss": "#5f9f45",
    "sand": "#f8dfa6",
    "sand_dark": "#e6bd7c",
    "sand_wet": "#cf9f66",
    "path": "#eccb8a",
    "rock": "#c08a62",
    "rock_light": "#dcab7d",
    "rock_dark": "#8e5f4c",
    "stone": "#a7a9ae",
    "stone_dark": "#7b7f8a",
    "earth": "#9a6442",
    "snow": "#f3f8ff",
    # plants
    "leaf": "#46b348",
    "leaf_light": "#93d844",
    "leaf_dark": "#26845a",
    "trunk": "#b98352",
    "trunk_dark": "#8a5a3c",
    "petal_pink": "#ff5f9e",
    "petal_yellow": "#ffd23e",
    "petal_white": "#fff3e4",
    "coconut": "#7a4a32",
    # buildings
    "cream": "#fbf0d9",
    "cream_dark": "#dcc7a0",
    "concrete": "#d3cec2",
    "concrete_dark": "#9d9b98",
    "teal": "#1fa3a8",
    "teal_dark": "#12707f",
    "navy": "#27465e",
    "orange": "#ff8b1f",
    "orange_dark": "#d9601a",
    "red": "#e8413c",
    "yellow": "#ffc629",
    "green": "#4fae4b",
    "olive": "#7f9a4a",
    "purple": "#8a5fd6",
    "pink": "#ff57c1",
    "white": "#ffffff",
    "black": "#2b3038",
    "rubber": "#3a3f4a",
    "wood": "#c98a4b",
    "wood_dark": "#94592f",
    "canvas": "#e0c48c",
    "plinth": "#e9e3d5",
    "sky": "#4db4f0",
    "blue": "#2f7fd8",
    "blue_dark": "#215fae",
    "brick": "#d9553f",
    "brick_dark": "#a63d35",
    "purple_dark": "#6141ab",
    "green_dark": "#35863f",
    "plank": "#e0aa68",
    "oil": "#343046",
    # metal
    "steel": ("#8fa3b0", METAL),
    "steel_light": ("#c6d3da", METAL),
    "steel_dark": ("#566672", METAL),
    "gun": ("#4a5563", METAL),
    "gold": ("#ffbf2b", METAL),
    "copper": ("#e0814a", METAL),
    # light
    "lamp": ("#fff0b0", GLOW),
    "lamp_red": ("#ff4a3a", GLOW),
    "lamp_green": ("#7dff6a", GLOW),
    "lamp_blue": ("#7fe6ff", GLOW),
    "window": ("#58cdea", GLOW),
    "glass": ("#2f7fa6", METAL),
    "ember": ("#ff9a2e", GLOW),
    "foam": ("#ffffff", GLOW),
    "foam_dark": ("#a9dff0", GLOW),
    # people
    "skin": "#f2b58a",
    "skin_dark": "#a66a48",
    "hair": "#5a3524",
    "khaki": "#cdb27a",
    "khaki_dark": "#9c8153",
    "boot": "#5b4334",
    # recoloured by the game: the element or the team colour goes here
    "team": ("#ffffff", TINT),
    "team_dark": ("#b9b9b9", TINT),
    "team2": ("#ffffff", TINT2),
}

SWITCHED = ("Near", "Far", "Dress", "Shore", "Section", "Pillar", "Segment", "Filler", "Gun", "Locked")
RAYS = 28  # per vertex, for the baked occlusion
SHADE = Vector((0.40, 0.34, 0.52))  # what full occlusion leaves of a colour: violet, never black


def linear(value):
    return value / 12.92 if value <= 0.04045 else ((value + 0.055) / 1.055) ** 2.4


def colour(name):
    """Palette name or '#rrggbb' to linear (r, g, b, surface class)."""
    entry = PALETTE.get(name, name)
    text, surface = entry if isinstance(entry, tuple) else (entry, PAINT)
    return (*(linear(int(text[i : i + 2], 16) / 255) for i in (1, 3, 5)), surface)


class Model:
    """Collects solids by part, then shades and exports them."""

    def __init__(self, name, low=False, seed=1, occlusion=0.9, ground=True, material=None):
        for collection in (bpy.data.objects, bpy.data.meshes):
            for item in list(collection):
                collection.remove(item)
        self.low = low  # no bevels, fewer sides: half the triangles or less, the same outline
        self.material = material  # the game's material by its file name; without one it takes World
        self.materials = {}  # part name -> material, where it differs from the model's
        self.sizes = {}  # part name -> scale of its node, where that is not 1
        self.name = name
        self.rng = random.Random(seed)
        self.occlusion = occlusion  # reach of the baked shadows, in units
        self.ground = ground  # True: things stand on z = 0 and are dark where they touch it
        self.parts = {}  # part name -> (bmesh, pivot, parent)
        self.bones = {}  # bone name -> (head, parent)
        self.clips = []
        self.markers = []
        self.stack = [Matrix.Identity(4)]
        self.bone = None
        self.current = self._part(name, (0, 0, 0), None)

    def _part(self, name, pivot, parent):
        """`pivot` is given in the current frame, like everything else."""
        if name not in self.parts:
            pivot = self.stack[-1] @ Vector(pivot)
            mesh = bmesh.new()
            mesh.loops.layers.float_color.new("Color")
            mesh.verts.layers.deform.verify()
            self.parts[name] = (mesh, pivot, parent)
        return name

    @contextmanager
    def part(self, name, pivot=(0, 0, 0), parent=None, unit=1.0):
        """Solids made inside become a node of their own that turns about `pivot`. One step of the node's own
        frame is `unit` long: for parts that the game moves or clips by fixed numbers."""
        if unit != 1:
            self.sizes[name] = unit
        before, self.current = self.current, self._part(name, pivot, parent)
        yield
        self.current = before

    @contextmanager
    def moved(self, at=(0, 0, 0), rot=(0, 0, 0), scale=1.0):
        """Solids made inside are placed relative to this frame."""
        size = (scale,) * 3 if isinstance(scale, (int, float)) else scale
        step = Matrix.LocRotScale(Vector(at), Euler([math.radians(a) for a in rot]), Vector(size))
        self.stack.append(self.stack[-1] @ step)
        yield
        self.stack.pop()

    @contextmanager
    def near(self, at=(0, 0, 0), rot=(0, 0, 0)):
        """Solids made inside are in human size and belong to the part "Near", which only raids show."""
        with self.part("Near"), self.moved(at=at, rot=rot, scale=1 / 3):
            yield

    def around(self, count, radius=0.0, start=0.0):
        """for _ in m.around(6, 2.0): solids are repeated on a circle, facing outwards (-y)."""
        for i in range(count):
            angle = start + 360.0 * i / count
            with self.moved(rot=(0, 0, angle)), self.moved(at=(0, -radius, 0)):
                yield i

    def mirrored(self):
        """for side in m.mirrored(): solids are made for the left (+1) and the right (-1)."""
        for side in (1, -1):
            with self.moved(scale=(side, 1, 1)):
                yield side

    @contextmanager
    def on(self, bone):
        """Solids made inside follow this bone."""
        before, self.bone = self.bone, bone
        yield
        self.bone = before

    def _add(self, solid, color, bevel=0.0, flat=False, fade=0.12, top=None, at=(0, 0, 0), rot=(0, 0, 0), jitter=0.0):
        """Bevels, colours and places a finished solid, then joins it to the current part. A jitter of None leaves chance
        alone: whatever is made later stays as it was."""
        if bevel > 0 and not self.low:
            sharp = [e for e in solid.edges if len(e.link_faces) == 2 and e.calc_face_angle(0) > math.radians(35)]
            bmesh.ops.bevel(solid, geom=sharp, offset=bevel, segments=1, affect="EDGES", clamp_overlap=True)
        place = self.stack[-1] @ Matrix.LocRotScale(Vector(at), Euler([math.radians(a) for a in rot]), None)
        bmesh.ops.transform(solid, matrix=place, verts=solid.verts)
        if place.determinant() < 0:
            bmesh.ops.reverse_faces(solid, faces=solid.faces)
        solid.normal_update()

        base, cap = colour(color), colour(top or color)
        low = min(v.co.z for v in solid.verts)
        high = max(max(v.co.z for v in solid.verts), low + 1e-4)
        layer = solid.loops.layers.float_color.new("Color")
        for face in solid.faces:
            face.smooth = not flat
            r, g, b, surface = cap if face.normal.z > 0.6 else base
            wobble = 1 if jitter is None else 1 + self.rng.uniform(-jitter, jitter)
            for loop in face.loops:
                # lighter and warmer towards the top, cooler below: the painter's gradient
                k = (loop.vert.co.z - low) / (high - low)
                shade = wobble * (1 + fade * (k - 0.75)) if surface != GLOW else 1
                loop[layer] = (r * shade, g * shade, b * (shade + fade * 0.35 * (1 - k)), surface)

        mesh, _, _ = self.parts[self.current]
        group = list(self.bones).index(self.bone) if self.bone else None
        target, weights = mesh.loops.layers.float_color["Color"], mesh.verts.layers.deform.active
        copies = {v: mesh.verts.new(v.co) for v in solid.verts}
        if group is not None:
            for v in copies.values():
                v[weights][group] = 1.0
        for face in solid.faces:
            try:
                new = mesh.faces.new([copies[v] for v in face.verts])
            except ValueError:
                continue
            new.smooth = face.smooth
            for a, b in zip(face.loops, new.loops):
                b[target] = a[layer]
        solid.free()

    def box(self, size, color, at=(0, 0, 0), rot=(0, 0, 0), bevel=0.05, taper=1.0, **look):
        """size = (x, y, z); taper = size of the top against the base, one number or (x, y)."""
        tx, ty = (taper, taper) if isinstance(taper, (int, float)) else taper
        solid = bmesh.new()
        bmesh.ops.create_cube(solid, size=1)
        for v in solid.verts:
            up = v.co.z > 0
            v.co = Vector(
                (v.co.x * size[0] * (tx if up else 1), v.co.y * size[1] * (ty if up else 1), (v.co.z + 0.5) * size[2])
            )
        self._add(solid, color, bevel, at=at, rot=rot, **look)

    def cyl(
        self,
        radius,
        height,
        color,
        at=(0, 0, 0),
        rot=(0, 0, 0),
        top_radius=None,
        sides=12,
        bevel=0.04,
        turn=0.0,
        **look
    ):
        """A cylinder, cone or hexagon (sides=6 has corners on the x axis, as the grid has)."""
        solid = bmesh.new()
        rings = [(radius, 0.0), (radius if top_radius is None else top_radius, height)]
        self._lathe(solid, rings, sides, turn)
        self._add(solid, color, bevel, at=at, rot=rot, **look)

    def lathe(self, profile, color, at=(0, 0, 0), rot=(0, 0, 0), sides=12, bevel=0.0, turn=0.0, ring=False, **look):
        """profile = [(radius, z), ...] from bottom to top outside, turned about z; ring=True closes it to a tyre."""
        solid = bmesh.new()
        self._lathe(solid, [*profile, profile[0]] if ring else profile, sides, turn, caps=not ring)
        bmesh.ops.remove_doubles(solid, verts=solid.verts, dist=1e-5)
        self._add(solid, color, bevel, at=at, rot=rot, **look)

    def _lathe(self, solid, profile, sides, turn, caps=True):
        if self.low and sides > 6:
            sides = max(6, sides // 2)
        rings = []
        for radius, z in profile:
            if radius < 1e-4:
                rings.append([solid.verts.new((0, 0, z))])
            else:
                steps = (math.radians(turn) + 2 * math.pi * i / sides for i in range(sides))
                rings.append([solid.verts.new((radius * math.cos(a), radius * math.sin(a), z)) for a in steps])
        for low, high in zip(rings, rings[1:]):
            for i in range(sides):
                j = (i + 1) % sides
                ring = [low[i % len(low)], low[j % len(low)], high[j % len(high)], high[i % len(high)]]
                solid.faces.new(list(dict.fromkeys(ring)))
        if caps and len(rings[0]) > 1:
            solid.faces.new(reversed(rings[0]))
        if caps and len(rings[-1]) > 1:
            solid.faces.new(rings[-1])

    def prism(self, outline, depth, color, at=(0, 0, 0), rot=(0, 0, 0), bevel=0.03, **look):
        """Extrudes an outline [(x, z), ...] (counter-clockwise seen from the front) along y, centred on at.y."""
        solid = bmesh.new()
        front = [solid.verts.new((x, -depth / 2, z)) for x, z in outline]
        back = [solid.verts.new((x, depth / 2, z)) for x, z in outline]
        solid.faces.new(front)
        solid.faces.new(reversed(back))
        for i in range(len(outline)):
            j = (i + 1) % len(outline)
            solid.faces.new((front[j], front[i], back[i], back[j]))
        self._add(solid, color, bevel, at=at, rot=rot, **look)

    def loft(self, rings, color, caps=True, **look):
        """A skin over rings of equally many points: hulls, wings, cliffs. Open skins keep the rings' direction."""
        solid = bmesh.new()
        rows = [[solid.verts.new(p) for p in ring] for ring in rings]
        count = len(rows[0])
        for low, high in zip(rows, rows[1:]):
            for i in range(count):
                solid.faces.new((low[i], low[(i + 1) % count], high[(i + 1) % count], high[i]))
        if caps:
            solid.faces.new(reversed(rows[0]))
            solid.faces.new(rows[-1])
            bmesh.ops.recalc_face_normals(solid, faces=solid.faces)
        self._add(solid, color, **look)

    def faces(self, polygons, color, **look):
        """Flat polygons, each counter-clockwise seen from its front."""
        solid = bmesh.new()
        for points in polygons:
            solid.faces.new([solid.verts.new(p) for p in points])
        self._add(solid, color, **{"flat": True, "fade": 0, **look})

    def sheet(self, rings, colours):
        """A smooth skin over rings from the inside out, with one linear (r, g, b, a) for each ring."""
        mesh = self.parts[self.current][0]
        layer = mesh.loops.layers.float_color["Color"]
        rows = [[mesh.verts.new(self.stack[-1] @ Vector(p)) for p in ring] for ring in rings]
        for k, (inner, outer) in enumerate(zip(rows, rows[1:])):
            for i in range(len(inner)):
                j = (i + 1) % len(inner)
                face = mesh.faces.new((inner[i], outer[i], outer[j], inner[j]))
                face.smooth = True
                for loop, row in zip(face.loops, (k, k + 1, k + 1, k)):
                    loop[layer] = colours[row]

    def ring(self, radius, width, height, color, at=(0, 0, 0), rot=(0, 0, 0), sides=12, **look):
        """A hoop or tyre centred on `at`; `radius` is its outside."""
        inner, half = radius - width, height / 2
        profile = [(inner, -half), (radius, -half), (radius, half), (inner, half)]
        self.lathe(profile, color, at=at, rot=rot, sides=sides, ring=True, **look)

    def tube(self, points, radius, color, sides=6, caps=True, **look):
        """A bent pipe, rope or trunk through points; radius is a number or one per point."""
        radii = radius if isinstance(radius, (list, tuple)) else [radius] * len(points)
        points = [Vector(p) for p in points]
        solid, rings = bmesh.new(), []
        for i, (p, r) in enumerate(zip(points, radii)):
            along = (points[min(i + 1, len(points) - 1)] - points[max(i - 1, 0)]).normalized()
            if rings:  # carried on from the last ring, so that a bend does not twist the pipe
                side = (side - along * side.dot(along)).normalized()
            else:
                side = along.cross(Vector((0, 1, 0)) if abs(along.y) < 0.9 else Vector((1, 0, 0))).normalized()
            over = side.cross(along)
            steps = (2 * math.pi * k / sides for k in range(sides))
            rings.append([solid.verts.new(p + r * (math.cos(a) * side + math.sin(a) * over)) for a in steps])
        for low, high in zip(rings, rings[1:]):
            for k in range(sides):
                solid.faces.new((low[k], high[k], high[(k + 1) % sides], low[(k + 1) % sides]))
        if caps:
            solid.faces.new(rings[0])
            solid.faces.new(reversed(rings[-1]))
        bmesh.ops.recalc_face_normals(solid, faces=solid.faces)
        self._add(solid, color, **look)

    def ball(self, radius, color, at=(0, 0, 0), rot=(0, 0, 0), rings=5, sides=10, cut=None, **look):
        """A ball centred on `at`; radius may be (x, y, z); cut = (low, high) keeps a slice, -1 to 1."""
        rx, ry, rz = (radius,) * 3 if isinstance(radius, (int, float)) else radius
        low, high = (math.asin(max(-1, min(1, c))) for c in (cut or (-1, 1)))
        rings = max(2, rings - 2) if self.low else rings
        steps = [low + (high - low) * i / rings for i in range(rings + 1)]
        solid = bmesh.new()
        self._lathe(
            solid,
            [(max(0.0, math.cos(a)) if abs(abs(a) - math.pi / 2) > 1e-3 else 0, math.sin(a)) for a in steps],
            sides,
            0,
        )
        bmesh.ops.scale(solid, vec=(rx, ry, rz), verts=solid.verts)
        self._add(solid, color, at=at, rot=rot, **look)

    def rock(self, size, color, at=(0, 0, 0), rot=(0, 0, 0), detail=1, rough=0.25, **look):
        """A faceted stone or bush: size = (x, y, z), standing on `at`."""
        solid = bmesh.new()
        bmesh.ops.create_icosphere(solid, subdivisions=detail, radius=0.5)
        shift = Vector((self.rng.random() * 50, self.rng.random() * 50, 0))
        for v in solid.verts:
            v.co *= 1 + rough * 2 * noise.noise(v.co * 2.1 + shift)
            foot = 1.12 - 0.3 * (v.co.z + 0.2)  # broad below, narrow above
            v.co = Vector((v.co.x * size[0] * foot, v.co.y * size[1] * foot, max(v.co.z, -0.2) * size[2] * 1.4))
        bmesh.ops.translate(solid, vec=(0, 0, 0.27 * size[2]), verts=solid.verts)
        look = {"jitter": 0.05, "fade": 0.25, **look}
        self._add(solid, color, flat=True, at=at, rot=rot, **look)

    def blade(
        self, length, width, color, at=(0, 0, 0), rot=(0, 0, 0), droop=0.6, rise=0.35, fold=0.35, steps=4, **look
    ):
        """A folded leaf that leaves `at` towards -y, rises and then hangs down."""
        solid, rows, steps = bmesh.new(), [], 2 if self.low else steps
        for i in range(steps + 1):
            t = i / steps
            w = width * (math.sin(math.pi * min(1, 0.16 + t * 0.84)) ** 0.8) if i < steps else 0
            y, z = -length * (t - 0.12 * t * t), length * (rise * math.sin(t * 2.2) - droop * t * t)
            rows.append(
                [solid.verts.new((s * w / 2, y, z - fold * abs(s) * w / 2)) for s in ((-1, 0, 1) if w else (0,))]
            )
        for a, b in zip(rows, rows[1:]):
            for s in (0, 1):
                face = [a[s], b[s % len(b)] if len(b) == 1 else b[s], *([b[s + 1]] if len(b) > 1 else []), a[s + 1]]
                solid.faces.new(face)
        both = bmesh.ops.duplicate(solid, geom=solid.verts[:] + solid.edges[:] + solid.faces[:])
        bmesh.ops.reverse_faces(solid, faces=[f for f in both["geom"] if isinstance(f, bmesh.types.BMFace)])
        self._add(solid, color, flat=True, at=at, rot=rot, **{"fade": 0.3, "jitter": 0.04, **look})

    def skeleton(self, bones):
        """bones = {name: ((x, y, z), parent or None)}. Every bone rests unturned: x right, y up, z front."""
        self.bones = {name: (Vector(head), parent) for name, (head, parent) in bones.items()}

    def clip(self, name, seconds, pose, steps=12, loop=True):
        """pose(t) -> {bone: (pitch, yaw, roll)}, (pitch, yaw, roll, x, y, z) or a quaternion; t runs from 0 to 1.
        pitch > 0 leans forward, yaw > 0 turns to the left, roll > 0 tips to its right; x, y (up), z (front) move it."""
        self.clips.append((name, seconds, pose, steps, loop))

    def marker(self, name, at, parent=None):
        """An empty node: a muzzle, a hand hold, a place for an effect."""
        self.markers.append((name, self.stack[-1] @ Vector(at), parent or self.name))

    def save(self, path):
        """Shades and exports the model; answers the triangles of each part."""
        if self.low:
            self.parts.pop("Near", None)
        objects = {name: self._finish(name, mesh) for name, (mesh, _, _) in self.parts.items() if mesh.faces}
        if self.occlusion:
            self._occlude(objects)
        file = Glb()
        nodes = self._write_skinned(file, objects) if self.bones else self._write_parts(file, objects)
        for name, seconds, pose, steps, loop in self.clips:
            self._write_clip(file, nodes, name, seconds, pose, steps, loop)
        os.makedirs(os.path.dirname(path), exist_ok=True)
        file.save(path)
        return {name: sum(len(p.vertices) - 2 for p in o.data.polygons) for name, o in objects.items()}

    def _finish(self, name, mesh):
        mesh.normal_update()
        if self.ground:  # nobody looks from below
            bmesh.ops.delete(mesh, geom=[f for f in mesh.faces if f.normal.z < -0.95], context="FACES")
        data = bpy.data.meshes.new(name)
        mesh.to_mesh(data)
        data.use_auto_smooth, data.auto_smooth_angle = True, math.radians(52)
        obj = bpy.data.objects.new(name, data)
        bpy.context.collection.objects.link(obj)
        bpy.context.view_layer.objects.active = obj
        weighted = obj.modifiers.new("Normals", "WEIGHTED_NORMAL")  # large faces stay flat, bevels catch the light
        weighted.keep_sharp = True
        bpy.ops.object.modifier_apply(modifier=weighted.name)
        return obj

    def _write_parts(self, file, objects):
        nodes, units = {}, {}
        for name, (_, pivot, parent) in self.parts.items():
            above = parent or (self.name if name != self.name else None)
            outer, more = units.get(above, 1.0), {}
            units[name] = outer * self.sizes.get(name, 1.0)
            if name in self.sizes:
                more["scale"] = [self.sizes[name]] * 3
            if name in objects:
                more["mesh"] = file.mesh(
                    name, objects[name].data, pivot, unit=units[name], material=self.materials.get(name, self.material)
                )
            origin = self.parts[above][1] if above else Vector()
            nodes[name] = file.node(name, nodes.get(above), (pivot - origin) / outer, **more)
        for name, at, parent in self.markers:
            file.node(name, nodes[parent], (at - self.parts[parent][1]) / units[parent])
        return nodes

    def _write_skinned(self, file, objects):
        joints = {}
        for name, (head, parent) in self.bones.items():
            joints[name] = file.node(name, joints.get(parent), head - (self.bones[parent][0] if parent else Vector()))
        if objects:
            file.skin(list(joints.values()), [head for head, _ in self.bones.values()])
        for name, obj in objects.items():  # a skinned mesh is placed by its bones alone
            groups = [v.groups[0].group if v.groups else 0 for v in obj.data.vertices]
            file.node(name, mesh=file.mesh(name, obj.data, joints=groups), skin=0)
        for name, at, parent in self.markers:
            file.node(name, joints[parent], at - self.bones[parent][0])
        return joints

    def _write_clip(self, file, nodes, name, seconds, pose, steps, loop):
        poses = [pose(0.0 if loop and i == steps else i / steps) for i in range(steps + 1)]
        if "GameRoot" in poses[-1]:  # a loop ends in its first pose, but a stride further on
            poses[-1] = {**poses[-1], "GameRoot": pose(1.0)["GameRoot"]}
        tracks = []
        for bone, node in nodes.items():
            if not any(bone in p for p in poses):
                continue
            turns, shifts = [], []
            for value in (p.get(bone, (0, 0, 0)) for p in poses):  # bones rest unturned: x, y up, z front
                ready = isinstance(value, Quaternion)
                q = value if ready else Euler([math.radians(a) for a in value[:3]], "ZXY").to_quaternion()
                if turns and sum(a * b for a, b in zip(turns[-1], (q.x, q.y, q.z, q.w))) < 0:
                    q = -q  # neighbouring keys must blend the short way round
                turns.append((q.x, q.y, q.z, q.w))
                shifts.append(tuple(value[3:]) if not ready and len(value) > 3 else (0, 0, 0))
            tracks.append((node, "rotation", turns))
            if any(any(s) for s in shifts):
                rest = file.json["nodes"][node].get("translation", (0, 0, 0))
                tracks.append((node, "translation", [tuple(r + d for r, d in zip(rest, s)) for s in shifts]))
        file.clip(name, [i / steps * seconds for i in range(steps + 1)], tracks)

    def _occlude(self, objects):
        """Darkens vertex colours where little sky is seen."""

        def tree(shown):
            points, faces = [], []
            for obj in shown:
                start = len(points)
                points += [v.co.copy() for v in obj.data.vertices]
                faces += [[start + i for i in p.vertices] for p in obj.data.polygons]
            if self.ground:
                size = 4 * max((max(abs(p.x), abs(p.y)) for p in points), default=1)
                faces.append([len(points) + i for i in range(4)])
                points += [Vector((x * size, y * size, -0.001)) for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
            return BVHTree.FromPolygons(points, faces)

        hidden = [name for name in objects if name.startswith(SWITCHED)]
        always = [o for name, o in objects.items() if name not in hidden]
        trees = {"": tree(always), **{name: tree([*always, objects[name]]) for name in hidden}}
        golden, rays = math.pi * (3 - math.sqrt(5)), []
        for i in range(RAYS):  # cosine-weighted directions about +z
            r, a = math.sqrt((i + 0.5) / RAYS), golden * i
            rays.append(Vector((r * math.cos(a), r * math.sin(a), math.sqrt(1 - r * r))))
        for obj in objects.values():
            data, seen, around = (
                obj.data,
                {},
                trees.get(obj.name, trees[""]),
            )  # parts that may be hidden darken only themselves
            data.calc_normals_split()
            colours = data.color_attributes["Color"].data
            for face in data.polygons:
                for index in face.loop_indices:
                    loop = data.loops[index]
                    normal = loop.normal if face.use_smooth else face.normal
                    key = (loop.vertex_index, round(normal.x, 1), round(normal.y, 1), round(normal.z, 1))
                    if key not in seen:
                        seen[key] = self._shade(around, data.vertices[loop.vertex_index].co, face.center, normal, rays)
                    r, g, b, surface = colours[index].color
                    if surface > 0.1:
                        k = seen[key]
                        colours[index].color = (
                            r * (1 - k + k * SHADE.x),
                            g * (1 - k + k * SHADE.y),
                            b * (1 - k + k * SHADE.z),
                            surface,
                        )

    def _shade(self, around, corner, centre, normal, rays):
        """How much of the sky a corner lacks. One that is buried in another solid would darken its whole face,
        so it is measured again further towards the face's middle."""
        turn = normal.to_track_quat("Z", "Y")
        for share in (0.12, 0.45, 0.9):
            spot, blocked, inside = corner.lerp(centre, share) + normal * 0.012, 0.0, 0
            for ray in (turn @ ray for ray in rays):
                point, facing, _, distance = around.ray_cast(spot, ray, self.occlusion)
                if point is not None:
                    blocked += 1 - distance / self.occlusion * 0.6
                    inside += facing.dot(ray) > 0
            if inside < len(rays) / 3:
                break
        return min(0.9, blocked / len(rays) * 1.2)
