// Glyphs times tint. Without DISTANCE_FIELD the texture is shown as it is: a bitmap font, or plain coverage.
shader QOR/GUI/Text/Basic
queue 3000   blend alpha   cull off   write off
keywords DISTANCE_FIELD OUTLINE_ON
texture _MainTex clear
each colour _TintColor 0.5 0.5 0.5 0.5
each colour _OutlineColor 0 0 0 0.5
each colour _ShadowColor 0 0 0 0.25
each vector _Field 2 0 0 1024          // in texels: reach of the field, outline, shadow, height of the atlas
colour _GradColor_1 1 1 1 1            // bottom
colour _GradColor_2 1 1 1 1            // top

#vertex
out vec2 uv;
out vec4 fill;
flat out vec4 outline;
flat out vec4 shadow;
flat out vec4 field;
flat out float behind;

// Nothing in the game is black: the darkest line is this ink.
const vec3 Ink = vec3(0.078, 0.137, 0.184);

void main() {
    gl_Position = ClipPosition();

    // The quads of outline and shadow come first in a mesh, and are told by 2 added to their u.
    uv = Uv0();
    behind = step(1.5, uv.x);
    uv.x -= 2.0 * behind;

    vec4 tag = VertexColour();
    fill = 2.0 * _TintColor * tag;
#ifdef DISTANCE_FIELD
    // A tag's colour takes the place of the text's own, or it could not show in dark text.
    if (tag.rgb != vec3(1.0))
        fill.rgb = tag.rgb;
#endif
    fill.a = clamp(fill.a, 0.0, 1.0);
    fill.rgb *= mix(_GradColor_1, _GradColor_2, Uv1().y).rgb;

    outline = vec4(max(2.0 * _OutlineColor.rgb, Ink), 2.0 * _OutlineColor.a);
    shadow = vec4(max(2.0 * _ShadowColor.rgb, Ink), min(1.0, 4.0 * _ShadowColor.a)); // the usual half is solid
    field = _Field;
#ifdef OUTLINE_ON
    field.y = max(field.y, field.x / 2.0);
#endif
}

#fragment
in vec2 uv;
in vec4 fill;
flat in vec4 outline;
flat in vec4 shadow;
flat in vec4 field;
flat in float behind;
out vec4 result;

// Texels from the letter's edge, positive inside.
float Depth(vec2 at) { return (texture(_MainTex, at).a - 0.502) * 2.0 * field.x; }

float Cover(float depth, float pixel) { return clamp(depth / pixel + 0.5, 0.0, 1.0); }

void main() {
#ifdef DISTANCE_FIELD
    // An edge is one pixel soft, but must have faded out where the field ends.
    float pixel = clamp(length(vec2(dFdx(uv.y), dFdy(uv.y))) * field.w, 0.01, 1.9 * (field.x - field.y));
    float depth = Depth(uv);
    if (behind < 0.5) {
        result = vec4(fill.rgb, fill.a * Cover(depth, pixel));
        return;
    }

    float line = field.y > 0.0 ? Cover(depth + field.y, pixel) * outline.a : 0.0;
    float below = Cover(Depth(uv - vec2(0.0, field.z / field.w)) + field.y, pixel) * shadow.a * (1.0 - line);

    // Left out below the letter itself, where it would shine through a fading text.
    float around = 1.0 - Cover(depth - pixel, pixel);

    // Neighbouring outlines overlap and darken each other, so in a fade they go faster than their letters.
    float strength = (line + below) * around * fill.a * fill.a;
    result = vec4(mix(outline.rgb, shadow.rgb, below / max(line + below, 0.001)), strength);
#else
    result = texture(_MainTex, uv) * fill;
#endif
}
