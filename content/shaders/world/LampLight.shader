// What a building's lamps throw on the ground around it after dark: a round pool that fades towards the mesh's edge.
shader QOR/LampLight
queue 2550   blend add   cull off   write off
global colour lampLight 0 0 0 1      // black by day, and then nothing is drawn

#vertex
out vec2 place;

void main() {
    place = LocalPosition().xz / 2.1;
    gl_Position = lampLight.r > 0.0 ? ClipPosition() : vec4(0.0, 0.0, 2.0, 1.0);
}

#fragment
in vec2 place;
out vec4 result;

void main() {
    float near = max(1.0 - dot(place, place), 0.0);
    result = vec4(lampLight.rgb * near * near, 1.0);
}
