// A pattern that repeats along a bar, however wide that is drawn.
shader QOR/GUI/TitleBar
queue 3000   blend alpha   cull off   write off
texture _MainTex white
each colour _TintColor 0.5 0.5 0.5 0.5
each float _PanelWidth 64
float _PatternWidth 64

#vertex
out vec2 uv;
out vec4 shade;

void main() {
    gl_Position = ClipPosition();
    uv = Uv0() * vec2(_PanelWidth / _PatternWidth, 1.0);
    shade = 4.0 * _TintColor * VertexColour();
}

#fragment
in vec2 uv;
in vec4 shade;
out vec4 result;

void main() { result = texture(_MainTex, vec2(fract(uv.x), uv.y)) * shade; }
