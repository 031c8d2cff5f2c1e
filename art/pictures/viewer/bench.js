// A small viewer with the lighting of the game: loads .glb files and draws one still picture.
// Maths is right-handed here, as in glTF; the game mirrors x when it loads a model.
'use strict';

const Mat = {
  identity: () => [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1],
  multiply(a, b) {
    const r = new Array(16);
    for (let c = 0; c < 4; c++) for (let i = 0; i < 4; i++)
      r[c * 4 + i] = a[i] * b[c * 4] + a[i + 4] * b[c * 4 + 1] + a[i + 8] * b[c * 4 + 2] + a[i + 12] * b[c * 4 + 3];
    return r;
  },
  compose(t, q, s) {
    const [x, y, z, w] = q;
    return [(1 - 2 * (y * y + z * z)) * s[0], 2 * (x * y + z * w) * s[0], 2 * (x * z - y * w) * s[0], 0,
      2 * (x * y - z * w) * s[1], (1 - 2 * (x * x + z * z)) * s[1], 2 * (y * z + x * w) * s[1], 0,
      2 * (x * z + y * w) * s[2], 2 * (y * z - x * w) * s[2], (1 - 2 * (x * x + y * y)) * s[2], 0, t[0], t[1], t[2], 1];
  },
  turn(yaw, pitch = 0, roll = 0) {                       // degrees to quaternion, y then x then z
    const [a, b, c] = [yaw, pitch, roll].map(d => d * Math.PI / 360);
    const q = (p, r) => [p[3] * r[0] + p[0] * r[3] + p[1] * r[2] - p[2] * r[1], p[3] * r[1] - p[0] * r[2] + p[1] * r[3] + p[2] * r[0],
      p[3] * r[2] + p[0] * r[1] - p[1] * r[0] + p[2] * r[3], p[3] * r[3] - p[0] * r[0] - p[1] * r[1] - p[2] * r[2]];
    return q(q([0, Math.sin(a), 0, Math.cos(a)], [Math.sin(b), 0, 0, Math.cos(b)]), [0, 0, Math.sin(c), Math.cos(c)]);
  },
  point: (m, [x, y, z]) => [0, 1, 2, 3].map(i => m[i] * x + m[i + 4] * y + m[i + 8] * z + m[i + 12]),
  look(eye, target, up = [0, 1, 0]) {
    const z = Vec.unit(Vec.sub(eye, target)), x = Vec.unit(Vec.cross(up, z)), y = Vec.cross(z, x);
    return [x[0], y[0], z[0], 0, x[1], y[1], z[1], 0, x[2], y[2], z[2], 0, -Vec.dot(x, eye), -Vec.dot(y, eye), -Vec.dot(z, eye), 1];
  },
  perspective(fov, aspect, near, far) {
    const f = 1 / Math.tan(fov * Math.PI / 360);
    return [f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / (near - far), -1, 0, 0, 2 * far * near / (near - far), 0];
  },
  ortho: (r, near, far) => [1 / r, 0, 0, 0, 0, 1 / r, 0, 0, 0, 0, -2 / (far - near), 0, 0, 0, -(far + near) / (far - near), 1],
  inverse(m) {                                            // of a rotation, even scale and shift
    const s = m[0] * m[0] + m[1] * m[1] + m[2] * m[2], r = [m[0], m[4], m[8], 0, m[1], m[5], m[9], 0, m[2], m[6], m[10], 0, 0, 0, 0, 1].map(v => v / s);
    r[15] = 1;
    for (let i = 0; i < 3; i++) r[12 + i] = -(r[i] * m[12] + r[i + 4] * m[13] + r[i + 8] * m[14]);
    return r;
  },
};
const Vec = {
  sub: (a, b) => a.map((v, i) => v - b[i]), add: (a, b) => a.map((v, i) => v + b[i]), scale: (a, k) => a.map(v => v * k),
  dot: (a, b) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2], unit: a => Vec.scale(a, 1 / Math.hypot(...a)),
  cross: (a, b) => [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]],
};
const hex = text => [1, 3, 5].map(i => ((v => v <= 0.04045 ? v / 12.92 : ((v + 0.055) / 1.055) ** 2.4)(parseInt(text.slice(i, i + 2), 16) / 255)));

const ELEMENT = { red: '#fc003e', green: '#00cb8a', blue: '#62aef4', purple: '#9b6ee8', yellow: '#ffd75a' };

const DAY = {
  sun: [-0.45, 0.78, 0.44], sunColour: Vec.scale(hex("#fff0cf"), 1.75), skyColour: Vec.scale(hex("#a9d4ff"), 0.72),
  bounceColour: Vec.scale(hex("#d9b58c"), 0.5), haze: hex('#bfeaf7'), hazeStart: 120, hazeEnd: 420,
  deep: hex('#1296c4'), shallow: hex('#5fe3da'), foam: hex('#f4fffc'),
};

function request(url, type) {
  return new Promise((done, fail) => {
    const r = new XMLHttpRequest();
    r.open('GET', url); r.responseType = type;
    r.onload = () => done(r.response); r.onerror = () => fail(new Error(url));
    r.send();
  });
}

class Bench {
  constructor(canvas, options = {}) {
    this.canvas = canvas;
    this.light = { ...DAY, ...options.light };
    this.items = []; this.models = {}; this.time = options.time ?? 3; this.plain = options.plain;
    this.gl = canvas.getContext('webgl2', { antialias: !options.plain, alpha: true, preserveDrawingBuffer: true });
  }

  async start(folder) {
    const gl = this.gl, text = name => request(folder + name, 'text');
    const [vert, frag, water, light] = await Promise.all(['world.vert', 'world.frag', 'water.frag', 'light.glsl'].map(text));
    const es = source => source.replace('#version 330 core', '#version 300 es\nprecision highp float;').replace('#include "light.glsl"', (this.plain ? '#define PLAIN\n' : '') + light).replace('out vec4 result;', this.plain ? '#define PLAIN\nout vec4 result;' : 'out vec4 result;');
    const build = (v, f) => {
      const program = gl.createProgram();
      for (const [kind, source] of [[gl.VERTEX_SHADER, v], [gl.FRAGMENT_SHADER, f]]) {
        const shader = gl.createShader(kind);
        gl.shaderSource(shader, es(source)); gl.compileShader(shader);
        if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS)) throw new Error(gl.getShaderInfoLog(shader));
        gl.attachShader(program, shader);
      }
      gl.linkProgram(program);
      if (!gl.getProgramParameter(program, gl.LINK_STATUS)) throw new Error(gl.getProgramInfoLog(program));
      return program;
    };
    this.programs = { world: build(vert, frag), water: build(vert, water), depth: build(vert, '#version 330 core\nvoid main() {}') };
  }

  async load(url, name = url.split('/').pop().replace('.glb', '')) {
    const bytes = await request(url, 'arraybuffer'), view = new DataView(bytes), length = view.getUint32(12, true);
    const json = JSON.parse(new TextDecoder().decode(new Uint8Array(bytes, 20, length)));
    const read = index => {
      const a = json.accessors[index], v = json.bufferViews[a.bufferView];
      const kind = { 5121: Uint8Array, 5123: Uint16Array, 5125: Uint32Array, 5126: Float32Array }[a.componentType];
      const size = { SCALAR: 1, VEC3: 3, VEC4: 4, MAT4: 16 }[a.type];
      const data = new kind(bytes, 28 + length + (v.byteOffset || 0) + (a.byteOffset || 0), a.count * size);
      return a.normalized ? Float32Array.from(data, x => x / (2 ** (8 * kind.BYTES_PER_ELEMENT) - 1)) : data;
    };
    const meshes = (json.meshes || []).map(m => m.primitives.map(p => ({
      water: ['Water', 'Shallows'].includes(json.materials?.[p.material]?.name),
      position: read(p.attributes.POSITION), normal: read(p.attributes.NORMAL), colour: read(p.attributes.COLOR_0), index: read(p.indices),
      joints: p.attributes.JOINTS_0 !== undefined ? read(p.attributes.JOINTS_0) : null, weights: p.attributes.WEIGHTS_0 !== undefined ? read(p.attributes.WEIGHTS_0) : null,
    })));
    const skins = (json.skins || []).map(s => ({ joints: s.joints, inverse: read(s.inverseBindMatrices) }));
    const clips = Object.fromEntries((json.animations || []).map(a => [a.name, a.channels.map(c => ({
      node: c.target.node, path: c.target.path, times: read(a.samplers[c.sampler].input), values: read(a.samplers[c.sampler].output) }))]));
    return this.models[name] = { json, meshes, skins, clips };
  }

  // options: outline,
  //          at, yaw, pitch, roll, scale, tint, tint2, clip, t (seconds), turn {node: yaw}, lift {node: y}, hide [nodes]
  add(name, options = {}) {
    const model = this.models[name], { json } = model, world = {};
    if (!model) throw new Error(name);
    const local = json.nodes.map(n => ({ t: n.translation || [0, 0, 0], r: n.rotation || [0, 0, 0, 1], s: n.scale || [1, 1, 1] }));
    const moves = this.models[options.moves] || model;     // figures share their skeleton, so one file holds all clips
    for (const { node, path, times, values } of moves.clips[options.clip] || []) {
      if (moves.json.nodes[node].name === 'GameRoot') continue;
      const t = (options.t || 0) % times[times.length - 1], width = path === 'rotation' ? 4 : 3;
      let i = 0;
      while (i < times.length - 2 && times[i + 1] < t) i++;
      const k = Math.min(1, Math.max(0, (t - times[i]) / (times[i + 1] - times[i] || 1)));
      let a = values.slice(i * width, i * width + width), b = values.slice((i + 1) * width, (i + 1) * width + width);
      if (width === 4 && a[0] * b[0] + a[1] * b[1] + a[2] * b[2] + a[3] * b[3] < 0) b = b.map(v => -v);
      const mixed = Array.from(a, (v, j) => v + (b[j] - v) * k), size = width === 4 ? Math.hypot(...mixed) : 1;
      local[node][{ rotation: 'r', translation: 't', scale: 's' }[path]] = mixed.map(v => v / size);
    }
    json.nodes.forEach((n, i) => { if (options.turn?.[n.name]) local[i].r = Mat.turn(...[].concat(options.turn[n.name])); });
    json.nodes.forEach((n, i) => { if (options.lift?.[n.name]) local[i].t = Vec.add(local[i].t, [0, options.lift[n.name], 0]); });
    const scale = options.scale ?? 1, hidden = new Set();
    const root = options.matrix || Mat.compose(options.at || [0, 0, 0], Mat.turn(options.yaw || 0, options.pitch || 0, options.roll || 0), [scale, scale, scale]);
    const visit = (index, above, gone) => {
      if (gone ||= options.hide?.includes(json.nodes[index].name)) hidden.add(index);
      world[index] = Mat.multiply(above, Mat.compose(local[index].t, local[index].r, local[index].s));
      (json.nodes[index].children || []).forEach(c => visit(c, world[index], gone));
    };
    json.scenes[0].nodes.forEach(n => visit(n, root));
    const nodes = {};
    json.nodes.forEach((n, i) => {
      nodes[n.name] = world[i];
      if (n.mesh === undefined || hidden.has(i)) return;
      for (const part of model.meshes[n.mesh]) {
        const skinned = n.skin !== undefined ? this.skin(part, model.skins[n.skin], world) : part;
        this.items.push({ ...options, water: part.water, points: skinned.position, buffer: this.upload(skinned, part), matrix: n.skin !== undefined ? Mat.identity() : world[i] });
      }
    });
    return nodes;                                          // world matrix of every node, to hang things on
  }

  skin(part, skin, world) {
    const matrices = skin.joints.map((j, i) => Mat.multiply(world[j], Array.from(skin.inverse.slice(i * 16, i * 16 + 16))));
    const position = new Float32Array(part.position.length), normal = new Float32Array(position.length);
    for (let v = 0; v < position.length / 3; v++) for (let k = 0; k < 4; k++) {
      const w = part.weights[v * 4 + k];
      if (!w) continue;
      const m = matrices[part.joints[v * 4 + k]], p = part.position.subarray(v * 3, v * 3 + 3), n = part.normal.subarray(v * 3, v * 3 + 3);
      for (let i = 0; i < 3; i++) {
        position[v * 3 + i] += w * (m[i] * p[0] + m[i + 4] * p[1] + m[i + 8] * p[2] + m[i + 12]);
        normal[v * 3 + i] += w * (m[i] * n[0] + m[i + 4] * n[1] + m[i + 8] * n[2]);
      }
    }
    return { ...part, position, normal };
  }

  upload(part, key) {
    if (part === key && key.buffer) return key.buffer;
    const gl = this.gl, array = gl.createVertexArray();
    gl.bindVertexArray(array);
    const colours = part.colour.length / 4 === part.position.length / 3 ? 4 : 3;
    [[part.position, 3], [part.normal, 3], [part.colour, colours]].forEach(([data, size], i) => {
      gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
      gl.bufferData(gl.ARRAY_BUFFER, data, gl.STATIC_DRAW);
      gl.enableVertexAttribArray(i); gl.vertexAttribPointer(i, size, gl.FLOAT, false, 0, 0);
    });
    gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, gl.createBuffer());
    gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, Uint32Array.from(part.index), gl.STATIC_DRAW);
    const buffer = { array, count: part.index.length };
    if (part === key) key.buffer = buffer;
    return buffer;
  }

  camera({ eye, target, fov = 32, far = 1500 }) {
    this.eye = eye;
    this.viewProjection = Mat.multiply(Mat.perspective(fov, this.canvas.width / this.canvas.height, 0.3, far), Mat.look(eye, target));
  }

  // world point to fractions of the picture, from the top left
  project(point) {
    const [x, y, , w] = Mat.point(this.viewProjection, point);
    return [x / w * 0.5 + 0.5, 0.5 - y / w * 0.5];
  }

  draw({ shadow = { centre: [0, 0, 0], radius: 40 }, background = null, shadowSize = 4096 } = {}) {
    const gl = this.gl, { light } = this, sun = Vec.unit(light.sun);
    const shadowProjection = Mat.multiply(Mat.ortho(shadow.radius, 1, shadow.radius * 6), Mat.look(Vec.add(shadow.centre, Vec.scale(sun, shadow.radius * 3)), shadow.centre));
    const map = gl.createTexture(), frame = gl.createFramebuffer();
    gl.bindTexture(gl.TEXTURE_2D, map);
    gl.texStorage2D(gl.TEXTURE_2D, 1, gl.DEPTH_COMPONENT24, shadowSize, shadowSize);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_COMPARE_MODE, gl.COMPARE_REF_TO_TEXTURE);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR); gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
    gl.bindFramebuffer(gl.FRAMEBUFFER, frame);
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, gl.TEXTURE_2D, map, 0);
    gl.enable(gl.DEPTH_TEST);
    const set = (program, name, value) => {
      const at = gl.getUniformLocation(program, name);
      if (at === null) return;
      if (typeof value === 'number') gl.uniform1f(at, value);
      else if (value.length === 16) gl.uniformMatrix4fv(at, false, value);
      else gl.uniform3fv(at, value);
    };
    const pass = (program, items, projection) => {
      gl.useProgram(program);
      const values = { viewProjection: projection, shadowProjection, eye: this.eye, sunDirection: sun, sunColour: light.sunColour, skyColour: light.skyColour,
        bounceColour: light.bounceColour, hazeColour: light.haze, hazeStart: light.hazeStart, hazeEnd: light.hazeEnd, time: this.time,
        deepWater: light.deep, shallowWater: light.shallow, foam: light.foam };
      for (const [name, value] of Object.entries(values)) set(program, name, value);
      for (const item of items) {
        set(program, 'model', item.matrix);
        set(program, 'tint1', hex(ELEMENT[item.tint] || item.tint || '#ffffff')); set(program, 'tint2', hex(ELEMENT[item.tint2] || item.tint2 || '#ffffff'));
        set(program, 'flash', item.flash || [0, 0, 0]); set(program, 'outline', 0); set(program, 'pictureRatio', this.canvas.height / this.canvas.width);
        gl.bindVertexArray(item.buffer.array);
        gl.drawElements(gl.TRIANGLES, item.buffer.count, gl.UNSIGNED_INT, 0);
        if (!item.outline || program !== this.programs.world) continue;
        set(program, 'outline', item.outline);
        gl.enable(gl.CULL_FACE); gl.cullFace(gl.FRONT);
        gl.drawElements(gl.TRIANGLES, item.buffer.count, gl.UNSIGNED_INT, 0);
        gl.disable(gl.CULL_FACE);
      }
    };
    gl.viewport(0, 0, shadowSize, shadowSize);
    gl.clear(gl.DEPTH_BUFFER_BIT);
    gl.enable(gl.POLYGON_OFFSET_FILL); gl.polygonOffset(2, 2);
    pass(this.programs.depth, this.items.filter(i => !i.water && !i.noShadow), shadowProjection);
    gl.disable(gl.POLYGON_OFFSET_FILL);
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.viewport(0, 0, this.canvas.width, this.canvas.height);
    const clear = background ? background.map(v => v ** (1 / 2.2)) : null;
    gl.clearColor(...(clear || [0, 0, 0]), clear ? 1 : 0);
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    gl.bindTexture(gl.TEXTURE_2D, map);
    pass(this.programs.world, this.items.filter(i => !i.water), this.viewProjection);
    gl.depthMask(false);                                  // sheets of water lie on one another
    gl.enable(gl.BLEND); gl.blendFuncSeparate(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA, gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
    pass(this.programs.water, this.items.filter(i => i.water), this.viewProjection);
    gl.disable(gl.BLEND); gl.depthMask(true);
    gl.deleteTexture(map); gl.deleteFramebuffer(frame);
  }
}
