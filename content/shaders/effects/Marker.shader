// Marks on the ground: flat, see-through, in the material's colour.
shader QOR/Transparent/Self/SelfTint_Color
queue 2800   blend alpha   cull off   write off
texture _MainTex white
each colour _Color 1 1 1 1

#vertex
out vec2 uv;
out vec4 shade;

void main() {
    gl_Position = ClipPosition();
    uv = Uv0();
    shade = VertexColour() * _Color;
}

#fragment
in vec2 uv;
in vec4 shade;
out vec4 result;

void main() { result = texture(_MainTex, uv) * shade; }
