// A dome in its vertices' colours, which neither light nor fog reach.
shader QOR/Sky
queue 2400   cull off   write off

#vertex
out vec3 shade;

void main() {
    gl_Position = ClipPosition().xyww;       // behind everything, however near the far plane is
    gl_Position.z *= 0.99999;
    shade = Finish(VertexColour().rgb);
}

#fragment
in vec3 shade;
out vec4 result;

void main() { result = vec4(shade, 1.0); }
