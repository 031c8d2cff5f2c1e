/*
 * Assembles the complete GLSL text of a vertex or fragment stage around the code a shader brings.
 * Both stages begin with the same head of version, switches, uniforms, camera values and lighting
 * functions, then add the helpers of their own stage. The vertex stage wraps the shader's main, so
 * that the object's values are loaded before it runs. What it hands on as flat outputs the
 * fragment stage declares as inputs by the same test, so the two have to be changed together.
 */
using System.Text;

namespace Dravon.Engine;

/// <summary>
/// The GLSL that the engine puts around a shader's stages: its values, and the functions it may call.
/// </summary>
static class Prelude
{
    /// <summary>
    /// Locations of vertex attributes. A pooled vertex has its object's number in the place of a normal.
    /// </summary>
    public const int Position = 0, Normal = 1, Record = 1, Colour = 2, Uv = 3, Bones = 4, Shares = 5;

    /// <summary>
    /// The eight rows of an object take locations 6 to 13, as inObject0 to inObject7 in the vertex
    /// code; moving one means moving the other.
    /// </summary>
    public const int FirstObjectRow = 6;

    // Laid out as the struct CameraValues. Its colours are linear.
    static readonly string Camera = $$"""
        layout(std140) uniform CameraValues {
            mat4 ViewProjection, ShadowProjection;
            vec3 EyePosition; float Time;
            vec3 ToSun; float ShadowTexel;
            vec3 SunColour; float ShadowOffset;
            vec3 AmbientColour;
            vec3 FogColour;
            vec4 FogShape;
            vec2 PictureSize;
            vec3 EdgeLoss;
            vec3 FillColour;
        };
        // An angle that grows by nearly so many radians a second: by whole turns in each lap of Time.
        float Turned(float rate) {
            const float Lap = {{CameraValues.TimeLap}}.0, Turn = 6.2831853;
            return Time * (floor(rate * Lap / Turn + 0.5) * Turn / Lap);
        }

        """;

    /// <summary>
    /// Needs the camera block before it. Sunward gives nothing up to a facing of 0.15 and its full
    /// slope from 0.4. Finish leaves colours up to 0.64 to the roots alone, where 0.64 becomes
    /// about 0.815, and squeezes brighter ones so that they approach 1 without reaching it.
    /// </summary>
    const string Light = """
        uniform sampler2D noiseField;
        vec4 Noise(vec2 point) { return texture(noiseField, point / 32.0); }
        vec3 Linear(vec3 c) { return c * (c * (c * 0.305306 + 0.682171) + 0.012523); }
        vec3 SkyLight() { return AmbientColour * vec3(0.905, 1.343, 1.694); }
        // What the sun only grazes counts as shade: there, the edge of a shadow would have teeth as long as an arm.
        float Sunward(vec3 normal) {
            float facing = dot(normal, ToSun);
            return min(facing * 0.92 + 0.08, 1.0) * smoothstep(0.15, 0.4, facing);
        }
        vec3 Lit(vec3 normal, float sunlight) {
            vec3 ground = AmbientColour * vec3(1.098, 0.654, 0.308);
            return mix(ground, SkyLight(), normal.y * 0.5 + 0.5) + SunColour * (Sunward(normal) * sunlight);
        }
        float Visibility(float d) {
            return exp2(-d * (FogShape.x + FogShape.y * d)) * clamp(FogShape.z - FogShape.w * d, 0.0, 1.0);
        }
        vec3 Fog(vec3 colour, float distance) { return mix(FogColour, colour, Visibility(distance)); }
        vec3 Finish(vec3 colour) {
            // A soft shoulder above 0.64 keeps bright colours clean; the roots come close to a gamma of 2.2.
            vec3 over = max(colour - 0.64, 0.0) * 1.5625, rest = 1.0 / (1.0 + over * (1.0 + over * 0.7));
            vec3 root = sqrt(clamp(colour, 0.0, 0.64) + 0.36 * (1.0 - rest));
            return mix(root, sqrt(root), 0.16);
        }

        """;

    /// <summary>
    /// An object is eight rows: 0 to 2 its matrix, 3 its facts, 4 to 7 its own property values.
    /// Pooled vertices fetch them by number, so row 3 of object 5 is texel 43. The matrix rows are
    /// stored as GLSL columns, which is why vectors stand on its left and the position lies in the
    /// w components. With bones the matrix comes from boneRows instead, three texels a bone,
    /// starting at objectFacts.x. ShadowPoint gives depth 0 to objects whose objectFacts.y is not
    /// above 0.5, so that they compare as nearest to the sun and stay lit.
    /// </summary>
    const string Vertices = """
        layout(location = 0) in vec3 inPosition;
        layout(location = 2) in vec4 inColour;
        layout(location = 3) in vec4 inUv;
        #ifdef POOLED
        layout(location = 1) in float inRecord;
        uniform samplerBuffer objectRows;
        const vec3 inNormal = vec3(0.0, 1.0, 0.0);
        #define OBJECT_ROW(row) texelFetch(objectRows, int(inRecord) * 8 + row)
        #else
        layout(location = 1) in vec3 inNormal;
        layout(location = 6) in vec4 inObject0;
        layout(location = 7) in vec4 inObject1;
        layout(location = 8) in vec4 inObject2;
        layout(location = 9) in vec4 inObject3;
        layout(location = 10) in vec4 inObject4;
        layout(location = 11) in vec4 inObject5;
        layout(location = 12) in vec4 inObject6;
        layout(location = 13) in vec4 inObject7;
        #define OBJECT_ROW(row) inObject##row
        #endif
        #ifdef BONES
        layout(location = 4) in vec4 inBones;
        layout(location = 5) in vec4 inShares;
        uniform samplerBuffer boneRows;
        mat3x4 BoneMatrix(float first, float bone) {
            int at = int(first + bone * 3.0);
            return mat3x4(texelFetch(boneRows, at), texelFetch(boneRows, at + 1), texelFetch(boneRows, at + 2));
        }
        #endif
        mat3x4 objectMatrix;
        vec4 objectFacts;
        void TakeObject() {
            objectFacts = OBJECT_ROW(3);
        #ifndef BONES
            objectMatrix = mat3x4(OBJECT_ROW(0), OBJECT_ROW(1), OBJECT_ROW(2));
        #elif BONES == 1
            objectMatrix = BoneMatrix(objectFacts.x, inBones.x);
        #else
            objectMatrix = BoneMatrix(objectFacts.x, inBones.x) * inShares.x
                + BoneMatrix(objectFacts.x, inBones.y) * inShares.y
                + BoneMatrix(objectFacts.x, inBones.z) * inShares.z
                + BoneMatrix(objectFacts.x, inBones.w) * inShares.w;
        #endif
        }
        vec3 LocalPosition() { return inPosition; }
        vec3 ObjectPosition() { return vec3(objectMatrix[0].w, objectMatrix[1].w, objectMatrix[2].w); }
        vec3 WorldPosition() { return vec4(inPosition, 1.0) * objectMatrix; }
        vec3 WorldNormal() { return normalize(vec4(inNormal, 0.0) * objectMatrix); }
        vec4 ClipPosition() { return ViewProjection * vec4(WorldPosition(), 1.0); }
        vec4 VertexColour() { return inColour; }
        vec2 Uv1() { return inUv.zw; }
        float HeightShare() { return (inPosition.y - objectFacts.z) * objectFacts.w; }
        vec3 ShadowPoint(vec3 point, vec3 normal) {
            vec3 seen = (ShadowProjection * vec4(point + normal * ShadowOffset, 1.0)).xyz;
            return vec3(seen.xy, objectFacts.y > 0.5 ? seen.z : 0.0);
        }

        """;

    /// <summary>
    /// Without PLAIN it averages nine comparisons one ShadowTexel apart. The fade starts 0.478 from
    /// the centre of the map and is complete at 0.498, so points beyond the map count as lit.
    /// </summary>
    const string Pixels = """
        uniform sampler2DShadow shadowDepths;
        float Shadow(vec3 point) {
        #ifdef PLAIN
            float lit = texture(shadowDepths, point);
        #else
            float lit = 0.0;
            for (int y = -1; y <= 1; y++)
                for (int x = -1; x <= 1; x++)
                    lit += texture(shadowDepths, vec3(point.xy + vec2(x, y) * ShadowTexel, point.z)) / 9.0;
        #endif
            // Shadows fade at the edge of the map.
            vec2 offCentre = abs(point.xy - 0.5);
            return max(lit, clamp(max(offCentre.x, offCentre.y) * 50.0 - 23.9, 0.0, 1.0));
        }

        """;

    /// <summary>
    /// Works only with _MainTex declared as an array, which the head does for paged programs. The
    /// layer is flat, because a blend between two layer numbers would name a wrong page.
    /// </summary>
    const string PagedTexel = """
        flat in float pageLayer;
        vec4 MainTexel(vec2 uv) { return texture(_MainTex, vec3(uv, pageLayer)); }
        vec4 MainTexel(vec2 uv, float bias) { return texture(_MainTex, vec3(uv, pageLayer), bias); }

        """;

    /// <summary>
    /// Has the same two signatures as the paged version, so a shader's code calls MainTexel without
    /// knowing which it got.
    /// </summary>
    const string PlainTexel = """
        vec4 MainTexel(vec2 uv) { return texture(_MainTex, uv); }
        vec4 MainTexel(vec2 uv, float bias) { return texture(_MainTex, uv, bias); }

        """;

    public static string VertexStage(ShaderSource source, ProgramKind kind)
    {
        var (code, setUp) = (Head(source, kind).Append(Vertices), new StringBuilder());
        foreach (var property in source.Properties)
        {
            // Properties without a slot are uniforms, which the head has already declared.
            if (property.EachSlot < 0)
                continue;

            // Whatever travels on to the pixels costs time, so only what they ask for does.
            var passed = ShaderSource.Mentions(source.Fragment, property.Name) > 0;
            // One that the pixels don't mention stays a plain global of the vertex stage.
            code.Append(passed ? "flat out " : "").Append($"{TypeOf(property)} {property.Name};\n");
            // The row is added up here because the instanced OBJECT_ROW pastes its argument into a
            // name: slot 1 has to arrive as 5 to become inObject5, while an unfinished sum would
            // not. A float takes the first component of its row.
            setUp.Append($"{property.Name} = {TypeOf(property)}(OBJECT_ROW({4 + property.EachSlot}));\n");
        }

        if (kind.Vertices == VertexSource.Paged)
        {
            code.Append("flat out float pageLayer;\n");
            // Paged objects keep their layer in the fact that skinned ones use for their first
            // bone row; no program is both.
            setUp.Append("pageLayer = objectFacts.x;\n");
        }

        // Only a shader with a main texture has a scale and offset to apply. With a scale of 2 and
        // an offset of 0.5, 0.25 becomes 1.
        var uv = source.Find(Material.MainTextureId) == null ? "inUv.xy" : "inUv.xy * _MainTex_ST.xy + _MainTex_ST.zw";
        // The shader's main is renamed while its code is read, and the real one calls it last,
        // since Uv0 and the matrix functions rely on values set before. The line directive lets
        // the driver's messages count from the shader's own first line.
        return code.Append($"vec2 Uv0() {{ return {uv}; }}\n#define main shaderMain\n#line 1\n").Append(source.Vertex)
            .Append($"#undef main\nvoid main() {{\nTakeObject();\n{setUp}shaderMain();\n}}\n").ToString();
    }

    public static string FragmentStage(ShaderSource source, ProgramKind kind)
    {
        var code = Head(source, kind).Append(Pixels);
        foreach (var property in source.Properties)
        {
            // Without a matching output from the vertex stage the program would not link, so the
            // condition repeats the one there.
            if (property.EachSlot >= 0 && ShaderSource.Mentions(source.Fragment, property.Name) > 0)
                code.Append($"flat in {TypeOf(property)} {property.Name};\n");
        }

        if (source.TakesPages)
            code.Append(kind.Vertices == VertexSource.Paged ? PagedTexel : PlainTexel);
        return code.Append("#line 1\n").Append(source.Fragment).ToString();
    }

    static string TypeOf(ShaderProperty property) => property.Kind switch
    {
        ShaderPropertyKind.Float => "float",
        ShaderPropertyKind.Colour or ShaderPropertyKind.Vector => "vec4",
        ShaderPropertyKind.Texture => "sampler2D",
    };

    static StringBuilder Head(ShaderSource source, ProgramKind kind)
    {
        // GLSL wants the version ahead of all other code, and the switches must stand before the
        // blocks that test them.
        var code = new StringBuilder("#version 330 core\n").Append(source.Defines).Append(kind.Vertices switch
        {
            VertexSource.Instanced => "",
            VertexSource.Pooled or VertexSource.Paged => "#define POOLED 1\n",
            VertexSource.OneBone => "#define BONES 1\n",
            VertexSource.FourBones => "#define BONES 4\n",
        });
        code.Append(kind.Ink ? "#define INK 1\n" : "").Append(kind.Plain ? "#define PLAIN 1\n" : "");
        // Bit i stands for keyword i, so 5 defines the first and the third.
        for (var i = 0; i < source.Keywords.Count; i++)
            code.Append((kind.Keywords >> i & 1) != 0 ? $"#define {source.Keywords[i]} 1\n" : "");

        foreach (var property in source.Properties)
        {
            // Only the main texture becomes an array; other textures of a paged program stay
            // ordinary samplers.
            var paged = kind.Vertices == VertexSource.Paged && property.Id == Material.MainTextureId;
            if (property.EachSlot < 0)
                code.Append($"uniform {(paged ? "sampler2DArray" : TypeOf(property))} {property.Name};\n");
        }

        return code.Append(Camera).Append(Light);
    }
}
