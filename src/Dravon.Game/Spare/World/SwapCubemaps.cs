namespace Dravon;

/// <summary>Gives everything below it another environment to mirror, and takes its shadows away.</summary>
public sealed class SwapCubemaps : Script
{
    const string Slot = "_Cube";

    public Texture? Cubemap;

    public void SwapCubemapsI(SceneObject root)
    {
        ShadowCastReceiveOff.Apply(root);
        if (Cubemap == null)
            return;

        foreach (var material in root.AllBelow<Renderer>().SelectMany(renderer => renderer.SharedMaterials))
        {
            if (material != null && material.GetTexture(Slot).Alive?.Name == "CUB_MainEnv")
                material.Set(Slot, Cubemap);
        }
    }

    protected override void OnStarted() => SwapCubemapsI(Host);
}
