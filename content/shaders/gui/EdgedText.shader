// Text rendered with its outline and shadow into one channel: up to 0.5 the edge fades in, above it the letter.
shader QOR/GUI/Text/Edged
queue 3000   blend alpha   cull off   write off
texture _MainTex clear
each colour _TintColor 0.5 0.5 0.5 0.5
each colour _ShadowColor 0 0 0 0.5

#vertex
out vec2 uv;
out vec4 fill;
flat out vec4 edge;

const vec3 Ink = vec3(0.078, 0.137, 0.184);

void main() {
    gl_Position = ClipPosition();
    uv = Uv0();
    fill = 2.0 * _TintColor * VertexColour();
    edge = vec4(max(2.0 * _ShadowColor.rgb, Ink), 2.0 * _ShadowColor.a * fill.a);
}

#fragment
in vec2 uv;
in vec4 fill;
flat in vec4 edge;
out vec4 result;

void main() {
    float level = 2.0 * texture(_MainTex, uv).a;
    result = mix(edge, fill, clamp(level - 1.0, 0.0, 1.0));
    result.a *= min(level, 1.0);
}
