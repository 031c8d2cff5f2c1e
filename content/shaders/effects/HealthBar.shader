// A health bar: its picture gets an ink rim, and is filled from the left up to _Health.
shader QOR/HealthBar
queue 3000   blend alpha   cull off   write off
texture _MainTex white
float _Health 1
colour _BarColor 1 0.55 0.15 1

#vertex
out vec2 uv;

void main() {
    gl_Position = ClipPosition();
    uv = Uv0();
}

#fragment
in vec2 uv;
out vec4 result;

void main() {
    // The rim is what a smaller copy of the picture leaves uncovered.
    vec2 inner = (uv - 0.5) * vec2(1.06, 1.38) + 0.5;
    vec4 face = texture(_MainTex, inner);
    float within = inner == clamp(inner, 0.0, 1.0) ? face.a : 0.0;

    // The colours of the elements are pure, and would sink into the rim.
    vec3 filling = inner.x <= _Health ? mix(_BarColor.rgb, vec3(1.0), 0.25) : vec3(0.3, 0.34, 0.38);
    result = vec4(mix(vec3(0.1, 0.09, 0.11), filling * face.rgb, within), texture(_MainTex, uv).a);
}
