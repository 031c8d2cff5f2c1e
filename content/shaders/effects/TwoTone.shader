// Shots and their sparks: the picture is white where it is white, ink where it is blue, and takes the tint where it is
// black.
shader QOR/Particles/TwoTone
queue 3000   blend alpha   cull off   write off
texture _MainTex white
each colour _TintColor 1 1 1 1

#vertex
out vec2 uv;
out vec4 shade;

void main() {
    gl_Position = ClipPosition();
    uv = Uv0();
    shade = VertexColour() * _TintColor;
}

#fragment
in vec2 uv;
in vec4 shade;
out vec4 result;

const vec3 Ink = vec3(0.078, 0.137, 0.184);

void main() {
    vec4 picture = texture(_MainTex, uv);

    // A little deeper than the element's own colour, or yellow would be lost on sand.
    vec3 tint = shade.rgb * mix(shade.rgb, vec3(1.0), 0.55);
    vec3 colour = mix(mix(tint, Ink, picture.b - picture.r), vec3(1.0), picture.r);
    result = vec4(colour, picture.a * shade.a);
}
