// A soft dark spot under each foot of a figure, on a plane that travels with it. Centres are in the world.
shader QOR/ShadowPlane
queue 2650   blend alpha   cull off   write off
each vector _CenterLeft 0 0 0 0
each vector _CenterRight 0 0 0 0
each float _RadiusLeft 0.5
each float _RadiusRight 0.5
colour _Color 0.1 0.1 0.25 0.4

#vertex
out vec2 fromLeft, fromRight;

void main() {
    gl_Position = ClipPosition();
    fromLeft = (WorldPosition().xz - _CenterLeft.xz) / max(_RadiusLeft, 0.001);
    fromRight = (WorldPosition().xz - _CenterRight.xz) / max(_RadiusRight, 0.001);
}

#fragment
in vec2 fromLeft, fromRight;
out vec4 result;

void main() {
    float nearest = min(length(fromLeft), length(fromRight));
    result = vec4(_Color.rgb, _Color.a * (1.0 - smoothstep(0.5, 1.0, nearest)));
}
