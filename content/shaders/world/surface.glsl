// All that is solid: ground, buildings, machines, people. The alpha of a vertex's colour says what the surface is:
// 1 paint, 0.75 metal, 0.5 takes the first tint, 0.25 takes the second, 0 glows.
keywords FLASH_OFF FLASH_ON
each colour _TintColor 1 1 1 1
each colour _TintColor2 1 1 1 1
each colour _FlashColor 0 0 0 0 when FLASH_ON
keywords WINDOWED
vector _Window 0 0 0 0               // with WINDOWED, all that is drawn: least x and y, greatest x and y in the world

#common
const float Glow = 0.0, SecondTint = 1.0, FirstTint = 2.0, Metal = 3.0;

// The light that leaves a surface: what it has in the shade, and what the sun adds.
void Surface(vec3 albedo, float kind, vec3 normal, vec3 toEye, out vec3 shade, out vec3 sun) {
    float metal = float(abs(kind - Metal) < 0.5), glow = float(kind < Glow + 0.5);
    float facing = max(dot(normal, toEye), 0.0);
    float rim = (1.0 - facing) * (1.0 - facing);
    float mirrored = 2.0 * facing * normal.y - toEye.y;
    float shine = max(dot(normal, normalize(ToSun + toEye)), 0.0);
    shine *= shine; shine *= shine; shine *= shine;
    shine *= shine * shine * mix(1.0, shine * shine, metal);        // to the power of 24; of 40 on metal

    shade = albedo * Lit(normal, 0.0)
        + SkyLight() * (rim * rim * 0.14 * (normal.y + 1.0) + albedo * metal * 0.5 * smoothstep(-0.2, 0.9, mirrored));
    sun = SunColour * (albedo * Sunward(normal) + shine * mix(0.07, 0.55, metal));

    // People are what a fight is about: they get more of the fill than the scenery, and on their caps too.
#ifdef FIGURE
    shade += FillColour * albedo * facing * 1.3;
#elif defined(CLOUD)
    shade += albedo * (SkyLight() * 0.5 + SunColour * 0.22);      // light goes through them
#else
    vec3 fill = FillColour * albedo * facing * (1.0 - 0.65 * normal.y * normal.y);
    shade += fill;
    sun -= fill * Sunward(normal);       // or a wall in the sun would bleach
#endif

    // Blue sky on yellow sand would make a grey shadow. The sun takes this violet away again.
    vec3 violet = AmbientColour * vec3(0.15, -0.02, 0.26) * albedo.r;
    shade += violet;
    sun -= violet * Sunward(normal);
    shade = mix(shade, albedo * 1.15, glow);
    sun *= 1.0 - glow;
}

#vertex
#ifdef WINDOWED
out vec2 inWindow;
#endif

#if defined(INK)
void main() {
    vec3 world = WorldPosition();
#ifdef WINDOWED
    inWindow = world.xy;
#endif
    gl_Position = ViewProjection * vec4(world, 1.0);
    vec4 along = ViewProjection * vec4(WorldNormal(), 0.0);
    vec2 way = (along.xy * gl_Position.w - gl_Position.xy * along.w) * PictureSize;
    float pixels = max(0.0012 * PictureSize.y, 1.0) * (1.0 + _Bold);
    gl_Position.xy += normalize(way + 1e-6) / PictureSize * 2.0 * pixels * gl_Position.w;

    // Set back by a few of its own widths, the line goes round the figure and not round each of its buttons.
    mat4 rows = transpose(ViewProjection);
    float width = 2.0 * pixels * gl_Position.w / (length(rows[1].xyz) * PictureSize.y);
    vec4 behind = ViewProjection * vec4(world + normalize(rows[2].xyz) * width * 6.0, 1.0);
    gl_Position.z = behind.z / behind.w * gl_Position.w;
}
#else
out vec3 shadowPoint;
#ifndef FIGURE
out vec3 inPicture;
flat out vec3 atEdge;                // without a graphics card, this costs a pixel less than reading the uniform
#endif
#ifdef PLAIN
out vec3 inShade, inSun;
#else
out vec3 world, normal;
out vec4 paint;
flat out vec3 flash;
#endif
#ifdef TEXTURED
out vec2 uv;
#endif
#ifdef SEE_THROUGH
flat out float opacity;
#endif

void main() {
    vec3 point = WorldPosition(), outward = WorldNormal();
#ifdef SWAYS
    vec3 root = ObjectPosition();
    float place = root.x * 0.35 + root.z * 0.27, lever = max(point.y - root.y, 0.0) * HeightShare();
    point.xz += sin(vec2(Turned(1.3) + place, Turned(0.91) + place * 0.7 + 1.0)) * lever * _Sway;
#endif
#ifdef FILLED
    // What lies above the level is pressed down onto it, so the lid of the mesh is the surface of the liquid.
    point.y = mix(ObjectPosition().y, point.y, min(max(_ClipY, 0.02) / max(HeightShare(), 0.001), 1.0));
#endif
    gl_Position = ViewProjection * vec4(point, 1.0);
    shadowPoint = ShadowPoint(point, outward);
#ifndef FIGURE
    inPicture = gl_Position.xyw * vec3(0.74, 0.79, 1.0);
    atEdge = EdgeLoss;
#endif
#ifdef WINDOWED
    inWindow = point.xy;
#endif

#ifdef EMBLEM
    vec4 colour = vec4(1.0);
#else
    vec4 colour = VertexColour();
#endif
    float kind = floor(colour.a * 4.0 + 0.5);
    vec3 first = _TintColor.rgb;
#ifdef FIGURE
    first = mix(first, _TintColor1.rgb, step(0.001, _TintColor1.a));
#endif
    vec3 albedo = colour.rgb * Linear(kind == FirstTint ? first : kind == SecondTint ? _TintColor2.rgb : vec3(1.0));
#ifdef FIGURE
    vec3 added = _FlashColor.rgb * _FlashColor.a * 0.6;
#else
    vec3 added = _FlashColor.rgb * _FlashColor.a * (albedo * 0.6 + 0.12);      // under steady fire it keeps its colours
#endif

#ifdef PLAIN
    // Without a graphics card the corners are lit, and a pixel only chooses between their two colours.
    vec3 toEye = EyePosition - point, shade, sun;
    float distance = length(toEye), clear = Visibility(distance);
    Surface(albedo, kind, outward, toEye / distance, shade, sun);
    shade = mix(FogColour, shade + added, clear);
    inShade = Finish(shade);
    vec2 drift = sin(point.xz * vec2(0.09, 0.07) + vec2(Turned(0.06), Turned(0.045)));
    inSun = Finish(shade + sun * clear * (0.89 + 0.07 * drift.x * drift.y));       // under wandering clouds
#else
    world = point;
    normal = outward;
    paint = vec4(albedo, kind);
    flash = added;
#endif
#if defined(EMBLEM)
    uv = (LocalPosition().xy - _Place.xy) / _Place.zw + 0.5;
#elif defined(TEXTURED)
    uv = Uv0();
#endif
#ifdef SEE_THROUGH
    opacity = _TintColor.a;
#endif
}
#endif

#fragment
out vec4 result;

#ifdef WINDOWED
in vec2 inWindow;
void KeepToWindow() { if (inWindow != clamp(inWindow, _Window.xy, _Window.zw)) discard; }
#else
void KeepToWindow() {}
#endif

#if defined(INK)
void main() {
    KeepToWindow();
    result = vec4(mix(vec3(0.078, 0.137, 0.184), _OutlineColor.rgb, _OutlineColor.a), 1.0);
}
#else
in vec3 shadowPoint;
#ifndef FIGURE
in vec3 inPicture;
flat in vec3 atEdge;
#endif
#ifdef PLAIN
in vec3 inShade, inSun;
#else
in vec3 world, normal;
in vec4 paint;
flat in vec3 flash;
#endif
#ifdef TEXTURED
in vec2 uv;
#endif
#ifdef SEE_THROUGH
flat in float opacity;
#endif

void main() {
    KeepToWindow();
    float sunlight = Shadow(shadowPoint);
    vec3 outward = vec3(0.0, 1.0, 0.0);
#ifdef PLAIN
    result = vec4(mix(inShade, inSun, sunlight), 1.0);
#else
    vec3 toEye = EyePosition - world, shade, sun;
    float distance = length(toEye);
    float cloud = smoothstep(0.35, 0.75, Noise(world.xz * 0.018 + Time * 0.02).r);
    Surface(paint.rgb, paint.a, gl_FrontFacing ? normalize(normal) : outward, toEye / distance, shade, sun);
    result = vec4(Finish(Fog(shade + sun * sunlight * mix(0.86, 1.0, cloud) + flash, distance)), 1.0);
#endif
#if !defined(FIGURE) && !defined(CLOUD)
    float outside = min(dot(inPicture.xy, inPicture.xy) / (inPicture.z * inPicture.z), 1.0);
    result.rgb *= 1.0 - atEdge * (outside * (0.4 + 0.6 * outside));
#endif
#ifdef TEXTURED
    result.rgb *= texture(_MainTex, uv).rgb;
#endif
#ifdef EMBLEM
    result.a = uv == clamp(uv, 0.0, 1.0) ? texture(_MaskTex, uv).r : 0.0;
#endif
#ifdef SEE_THROUGH
    result.a = opacity;
#endif
}
#endif
