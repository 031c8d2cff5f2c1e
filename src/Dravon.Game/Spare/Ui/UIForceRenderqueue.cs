namespace Dravon;

/// <summary>Gives one material of the renderer on its object a fixed render queue, once.</summary>
public sealed class UIForceRenderqueue : Script
{
    public int QueueIndex = 3000;
    public int MaterialIndex;

    /// <summary>Change a copy of the material, not the one that others share.</summary>
    public bool MakeUnique;

    bool initialized;

    protected override void OnLateStep()
    {
        if (initialized)
            return;

        initialized = true;
        var renderer = Get<Renderer>();
        if (renderer == null || MaterialIndex < 0)
            return;

        var material = MakeUnique ? renderer.MaterialAt(MaterialIndex) : renderer.SharedMaterialAt(MaterialIndex);
        material.Alive?.Queue = QueueIndex;
    }
}
