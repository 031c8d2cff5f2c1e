namespace Dravon;

/// <summary>
/// Shader warm-up, detail level, the time that all shaders share, and the one draw of all weapon trails.
/// </summary>
public sealed class ShaderManager : MonoSingletonAuto<ShaderManager>
{
    const int MaxTrails = 50, Corners = 4;

    /// <summary>A trail writes its two ends pair by pair; this goes round the quad.</summary>
    static readonly (int Corner, Vector2 Uv)[] Outline =
        [(0, new(0, 0)), (1, new(0, 1)), (3, new(1, 1)), (2, new(1, 0))];

    readonly Vector3[] vertices = new Vector3[MaxTrails * Corners];
    readonly Colour[] meshColors = new Colour[MaxTrails * Corners];
    readonly PaintVertex[] quads = new PaintVertex[MaxTrails * Corners];
    Material? instanceMaterial;
    int numTrails, wrappedTimeID;

    public int NumTrailsToRender { get; private set; }

    /// <summary>Four clocks that run from 0 to 1, in 40, 20, 10 and 5 seconds.</summary>
    public static Vector4 WrappedTime(double seconds) =>
        new((float)(seconds / 40 % 1), (float)(seconds / 20 % 1), (float)(seconds / 10 % 1), (float)(seconds / 5 % 1));

    /// <param name="key">The level's name.</param>
    public void WarmupShaderVariantCollection(string key)
    {
        Atmosphere.FogMode = FogMode.ExponentialSquared;
        var collection = GameResourceHolder.Instance.Alive?.GetShaderVariantCollection(key);
        if (collection != null)
            Shader.Warm(collection);
    }

    public void SetGlobalMaximumLOD(int level) => Shader.MaxDetail = level;

    /// <summary>All trails are drawn with the material that was given last.</summary>
    public void SetTrailMaterial(Material? material) => instanceMaterial = material;

    /// <param name="index">0 and 1 are one end of the trail's newest piece, 2 and 3 the other.</param>
    public void SetVertexPosition(int index, Vector3 position)
    {
        if (numTrails < MaxTrails)
            vertices[numTrails * Corners + index] = position;
    }

    public void SetVertexColour(int index, Colour colour)
    {
        if (numTrails < MaxTrails)
            meshColors[numTrails * Corners + index] = colour;
    }

    public void NextTrail() => numTrails++;

    /// <summary>Closes this step's batch.</summary>
    public void UpdateTrailRenderIndex() => (NumTrailsToRender, numTrails) = (Math.Min(numTrails, MaxTrails), 0);

    /// <summary>For the camera that shows the trails, when it has been drawn.</summary>
    public void OnPostRender()
    {
        var count = NumTrailsToRender * Corners;
        if (instanceMaterial == null || count == 0)
            return;

        for (var i = 0; i < count; i++)
        {
            var (corner, uv) = Outline[i % Corners];
            var source = i - i % Corners + corner;
            quads[i] = new(vertices[source], uv, meshColors[source]);
        }

        Paint.Quads(instanceMaterial, quads.AsSpan(0, count));
    }

    protected override void OnCreate() => wrappedTimeID = Shader.Id("wrappedTime");

    protected override void OnStep() => Shader.SetGlobal(wrappedTimeID, WrappedTime(Clock.Now));

    protected override void OnLateStep() => UpdateTrailRenderIndex();
}
