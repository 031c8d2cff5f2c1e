// Tint times vertex colour, both halved. Opaque panels too are sorted with the rest of the UI, and write no depth.
queue 3000   cull off   write off
each colour _TintColor 0.5 0.5 0.5 0.5

#vertex
out vec4 shade;

void main() {
    gl_Position = ClipPosition();
    shade = 4.0 * _TintColor * VertexColour();
}

#fragment
in vec4 shade;
out vec4 result;

void main() { result = min(shade, 1.0); }
