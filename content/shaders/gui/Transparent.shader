// A picture times tint and vertex colour. Both arrive halved, so that they can brighten as well as darken.
shader QOR/GUI/Transparent
queue 3000   blend alpha   cull off   write off
keywords VERTEX_COLOUR_OFF VERTEX_COLOUR_ON
texture _MainTex white
each colour _TintColor 0.5 0.5 0.5 0.5
each float _Pressed 0

#vertex
out vec2 uv;
out vec4 shade;
flat out float grey;

void main() {
    gl_Position = ClipPosition();
    uv = Uv0();
    shade = 2.0 * _TintColor;
#ifdef VERTEX_COLOUR_ON
    shade *= 2.0 * VertexColour();
#endif

    // A button's state colour doubles it or takes it near to black. Taken as they are, these would burn it out or
    // hide it: a pressed one only lightens, and a disabled one turns grey instead.
    float brightest = max(shade.r, max(shade.g, shade.b));
    grey = _Pressed * clamp(2.0 - 2.0 * brightest, 0.0, 1.0);
    shade.a = min(shade.a, 1.0);
    shade.rgb = mix(shade.rgb, mix(vec3(1.0), shade.rgb, brightest > 1.0 ? 0.2 : 0.25), _Pressed);
}

#fragment
in vec2 uv;
in vec4 shade;
flat in float grey;
out vec4 result;

void main() {
    vec4 picture = texture(_MainTex, uv, -0.6); // the finer level: a small window shows sprites at 0.84
    picture.rgb = mix(picture.rgb, dot(picture.rgb, vec3(0.3, 0.55, 0.15)) * vec3(0.94, 1.02, 1.07), grey);
    result = min(picture * shade, 1.0);
}
