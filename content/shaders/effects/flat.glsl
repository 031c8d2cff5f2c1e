// A picture times vertex colour and tint. The including shader says how it is blended.
queue 3000   cull off   write off
texture _MainTex white
each colour _TintColor 1 1 1 1
float _Lit 0                         // 1 for smoke and rubble, which darken at night; fire and glow are their own light
float _Nearer 0                      // it is hidden only by what lies this much in front of it

#vertex
out vec2 uv;
out vec4 shade;

void main() {
    gl_Position = ClipPosition();
    vec3 away = normalize(transpose(ViewProjection)[2].xyz);
    vec4 nearer = gl_Position - ViewProjection * vec4(away * min(_Nearer, gl_Position.w * 0.5), 0.0);
    gl_Position.z = _Nearer > 0.0 ? nearer.z / nearer.w * gl_Position.w : gl_Position.z;
    uv = Uv0();

    shade = VertexColour() * _TintColor;
    float night = 1.0 - min(2.0 * sqrt(dot(AmbientColour, vec3(0.3, 0.6, 0.1))), 1.0);
    shade.rgb *= 1.0 - night * vec3(0.8, 0.72, 0.4) * _Lit;
}

#fragment
in vec2 uv;
in vec4 shade;
out vec4 result;

void main() { result = texture(_MainTex, uv) * shade; }
