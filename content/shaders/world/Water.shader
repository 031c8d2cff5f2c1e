// The sea. A vertex's red is 1 at the shore and 0 in the deep; its alpha fades shallows into the open sea.
shader QOR/Water
queue 2600   blend alpha   cull off   write off
global colour shallowWaterColor 0.373 0.878 0.847 1
global colour deepWaterColor 0.071 0.588 0.769 1
global colour foamColor 0.93 0.96 0.96 1
vector _Shore 0 1 0 0                // how near the shore is where the red is 0, and where it is 1
float _Clear 0.6                     // the opacity at the shore; 1 where no sand lies beneath
float _Grain 1                       // more makes the ripples finer, for a world at a smaller scale
float _Fade 1                        // 0 ignores the vertices' alpha

#common
// How high the swell is, what the haze leaves of a colour, and what is left of the glints, which would flicker far out.
vec3 Slow(vec3 point) {
    float distance = length(EyePosition - point);
    return vec3(Noise(point.xz * _Grain * 0.24 + Time * 0.2).b, Visibility(distance), 1.0 - smoothstep(60.0, 260.0, distance));
}

#vertex
out vec3 world, shadowPoint;
out float shore, opacity;
flat out vec4 hazeAndTide;
#ifdef PLAIN
out vec3 slow;                       // without a graphics card, it is worked out at the corners only
#endif

void main() {
    world = WorldPosition();
    gl_Position = ViewProjection * vec4(world, 1.0);
    shadowPoint = ShadowPoint(world, vec3(0.0, 1.0, 0.0));
    shore = mix(_Shore.x, _Shore.y, VertexColour().r);
    opacity = mix(1.0, VertexColour().a, _Fade);
    hazeAndTide = vec4(Finish(FogColour), sin(Turned(0.9)) * 0.012);
#ifdef PLAIN
    slow = Slow(world);
#endif
}

#fragment
in vec3 world, shadowPoint;
in float shore, opacity;
flat in vec4 hazeAndTide;
#ifdef PLAIN
in vec3 slow;
#endif
out vec4 result;

void main() {
#ifndef PLAIN
    vec3 slow = Slow(world);
#endif
    vec2 p = world.xz * _Grain;
    vec4 one = Noise(p * vec2(0.9, 1.5) + Time * 0.5), other = Noise(p * vec2(1.6, 1.0) - Time * 0.4);
    float swell = slow.x;

    // Out at sea there are banks and deeps, and the lagoon ends in a ragged edge: a wide picture is mostly water.
    float deep = 1.0 - shore + (swell - 0.5) * 0.12, relief = Noise(p * 0.045).r, ragged = 0.0;
#ifndef PLAIN
    vec4 edge = Noise(p * 0.16);
    relief += (edge.g - 0.5) * 0.45;
    ragged = (edge.r - 0.5) * 0.22;
#endif
    vec3 colour = mix(shallowWaterColor.rgb, deepWaterColor.rgb, smoothstep(0.15, 0.95, deep + ragged));
    colour *= mix(vec3(1.0), vec3(0.70, 0.84, 0.92), smoothstep(0.8, 1.0, deep) * smoothstep(0.34, 0.78, relief));
    colour *= 0.97 + 0.06 * swell;
#ifndef PLAIN
    colour *= mix(0.88, 1.0, Shadow(shadowPoint));
#endif

    float ripple = one.r + other.g;
    float glint = smoothstep(1.60, 1.66, ripple) * 0.3 * slow.z + smoothstep(1.0, 1.6, ripple) * 0.1 * (0.4 + shore);
    colour = mix(colour, foamColor.rgb, glint);

    float line = shore + (swell - 0.5) * 0.04 + (one.a - 0.5) * 0.016, tide = line + hazeAndTide.w;
    float wash = smoothstep(0.850, 0.858, line)
        + 0.5 * smoothstep(0.795, 0.801, tide) * (1.0 - smoothstep(0.815, 0.822, tide));
    wash = min(wash, 1.0);
    colour = mix(colour, foamColor.rgb, wash * 0.92);

    float clear = mix(1.0, _Clear, smoothstep(0.5, 0.88, shore));
    result = vec4(mix(hazeAndTide.rgb, colour, slow.y), max(clear, wash * 0.95) * smoothstep(0.0, 1.0, opacity));
}
