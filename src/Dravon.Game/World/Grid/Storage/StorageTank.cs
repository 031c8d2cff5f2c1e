namespace Dravon;

/// <summary>A store whose liquid is cut off at its level.</summary>
public abstract class StorageTank : StorageLevel
{
    static readonly int ClipY = Shader.Id("_ClipY");

    public SceneObject? ClippedFillObject;

    /// <summary>The renderer's own copy, which goes with it.</summary>
    Material? fillMaterial;

    protected override void OnStarted() => fillMaterial = ClippedFillObject.Alive?.Get<Renderer>().Alive?.Material;

    protected void ClipAt(float level) => fillMaterial.Alive?.Set(ClipY, level);
}
