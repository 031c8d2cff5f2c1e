namespace Dravon.Engine;

/// <summary>The few materials that must work before, or without, any content.</summary>
static class BuiltInMaterials
{
    const string TexturedCorners = """
        texture _MainTex white
        each colour _TintColor 1 1 1 1
        #vertex
        out vec2 uv;
        out vec4 shade;
        void main() { gl_Position = ClipPosition(); uv = Uv0(); shade = VertexColour() * _TintColor; }
        #fragment
        in vec2 uv;
        in vec4 shade;
        out vec4 result;

        """;

    const string Tinted = TexturedCorners + "void main() { result = texture(_MainTex, uv) * shade; }";

    // Its four neighbours tell which way an edge runs at a pixel, and two looks along it even out its steps.
    const string Copied = "keywords SMOOTH\n" + TexturedCorners + """
        #ifdef SMOOTH
        float Brightness(ivec2 at) { return dot(texelFetch(_MainTex, at, 0), vec4(0.3, 0.55, 0.15, 0.5)); }
        void main() {
            ivec2 size = textureSize(_MainTex, 0), at = clamp(ivec2(uv * vec2(size)), ivec2(1), size - 2);
            float rising = Brightness(at + ivec2(0, 1)) - Brightness(at - ivec2(0, 1));
            float across = Brightness(at + ivec2(1, 0)) - Brightness(at - ivec2(1, 0));
            vec2 edge = vec2(-rising, across), way = edge / (length(edge) + 0.06) / vec2(size) * 0.8;
            result = (texture(_MainTex, uv + way) + texture(_MainTex, uv - way)) * 0.5;
        }
        #else
        void main() { result = texture(_MainTex, uv); }
        #endif
        """;

    const string Bare = "#vertex\nvoid main() { gl_Position = ClipPosition(); }\n#fragment\n";

    static Material? standIn, flat, picture, depth, copy, overlay;

    /// <summary>A loud colour, shown wherever a shader or material is missing or broken.</summary>
    public static Material StandIn =>
        Keep(ref standIn,
            "shader Engine/StandIn\ncull off\n" + Bare + "out vec4 result; void main() { result = vec4(1, 0, 1, 1); }");

    /// <summary>For sprites, lines and particles that have no material.</summary>
    public static Material Flat =>
        Keep(ref flat, "shader Engine/Flat\nqueue 3000 blend alpha cull off write off\n" + Tinted);

    /// <summary>The one whose texture <see cref="Paint.Picture"/> changes.</summary>
    public static Material Picture => picture = picture.Alive ?? new Material(Flat);

    /// <summary>Casts shadows.</summary>
    public static Material Depth => Keep(ref depth, "shader Engine/Depth\ncull off\n" + Bare + "void main() {}");

    /// <summary>Puts the world's picture into the window.</summary>
    public static Material Copy => Keep(ref copy, "shader Engine/Copy\ncull off write off\n" + Copied);

    /// <summary>The same for a picture that lets what is behind it through.</summary>
    public static Material Overlay =>
        Keep(ref overlay, "shader Engine/Overlay\nblend premultiplied cull off write off\n" + Copied);

    public static Shader? ShaderNamed(string name)
    {
        foreach (var material in (ReadOnlySpan<Material>)[Flat, Depth, Copy, Overlay])
        {
            if (material.Shader.Name == name)
                return material.Shader;
        }

        return null;
    }

    static Material Keep(ref Material? kept, string shader) =>
        kept = kept.Alive ?? new Material(Shader.FromText(shader));
}
