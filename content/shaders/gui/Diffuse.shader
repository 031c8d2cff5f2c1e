// What a camera drew into a texture, as it is. Where it drew nothing, the UI behind shows.
shader QOR/GUI/Diffuse
queue 3000   blend premultiplied   cull off   write off
texture _MainTex clear

#vertex
out vec2 uv;

void main() {
    gl_Position = ClipPosition();
    uv = Uv0();
}

#fragment
in vec2 uv;
out vec4 result;

void main() { result = texture(_MainTex, uv); }
