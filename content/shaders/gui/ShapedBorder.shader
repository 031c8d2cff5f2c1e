// A rectangle with round corners, filled or as a line along its edge. Lengths are pixels of the definition.
shader QOR/GUI/ShapedBorder
queue 3000   blend alpha   cull off   write off
each float _Width 100
each float _Height 100
each vector _Radius 0 0 0 0            // clockwise from the top left
each float _LineWeight 0               // 0: filled
float _UseClipRect 0                   // the mesh arrives cut already

#vertex
out vec2 place;
out vec4 shade;
flat out vec3 shape;
flat out vec4 radii;

void main() {
    gl_Position = ClipPosition();
    shape = vec3(_Width / 2.0, _Height / 2.0, _LineWeight);
    place = (2.0 * Uv0() - 1.0) * shape.xy;
    radii = min(_Radius, min(shape.x, shape.y));
    shade = VertexColour();
}

#fragment
in vec2 place;
in vec4 shade;
flat in vec3 shape;
flat in vec4 radii;
out vec4 result;

void main() {
    vec2 side = place.y > 0.0 ? radii.xy : radii.wz;
    float radius = place.x < 0.0 ? side.x : side.y;
    vec2 beyond = abs(place) - shape.xy + radius;
    float depth = radius - length(max(beyond, 0.0)) - min(max(beyond.x, beyond.y), 0.0);

    float pixel = max(length(vec2(dFdx(place.x), dFdy(place.x))), 0.001);
    float cover = clamp(depth / pixel + 0.5, 0.0, 1.0);
    if (shape.z > 0.0)
        cover *= clamp((shape.z - depth) / pixel + 0.5, 0.0, 1.0);
    result = vec4(shade.rgb, shade.a * cover);
}
