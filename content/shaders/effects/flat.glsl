// A picture times vertex colour and tint, unlit. The including shader says how it is blended.
queue 3000   cull off   write off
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

void main() { result = texture(_MainTex, uv) * shade; }
