shader QOR/Unlit/VertexColourAlpha
queue 3000   blend alpha   cull off   write off

#vertex
out vec4 shade;

void main() {
    gl_Position = ClipPosition();
    shade = VertexColour();
}

#fragment
in vec4 shade;
out vec4 result;

void main() { result = shade; }
