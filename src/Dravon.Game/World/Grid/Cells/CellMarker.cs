namespace Dravon;

/// <summary>A coloured hexagon that lies on a cell. Its colour may change in every step at no cost.</summary>
sealed class CellMarker
{
    const float FadeSeconds = 0.2f;

    readonly Mesh mesh;
    readonly Material? material;
    UIFader? fader;

    public CellMarker(string name, Transform cell, Mesh mesh)
    {
        this.mesh = mesh;
        Object = new SceneObject(name) { Active = false };
        Object.Transform.SetParent(cell, keepWorld: false);
        Object.Add<MeshHolder>().SharedMesh = mesh;

        var renderer = Object.Add<MeshRenderer>();
        renderer.CastShadows = false;
        renderer.SharedMaterial = GameResourceHolder.Instance.Alive?.GetReferencedMaterial("MET_HexMarker_mat").Alive
            ?? new Material(Shader.Named("QOR/Transparent/Self/SelfTint_Color"));

        // The renderer's own copy, which goes with it.
        material = renderer.Material;
        material.Alive?.Colour = Colour.White.WithAlpha(0.5f);
    }

    public SceneObject Object { get; }

    public void Show(Colour colour, bool fade)
    {
        var shown = Object.Active;
        Object.Active = true;
        fader.Alive?.RestoreOriginalMaterialColours();
        material.Alive?.Colour = colour;
        if (fade && !shown)
            Fade(0, 1, then: null);
        else
            fader.Alive?.ClearFade();
    }

    public void Hide(bool fade)
    {
        if (fade && Object.ActiveInHierarchy)
            Fade(1, 0, () => Object.Active = false);
        else
            Object.Active = false;
    }

    public void Release() => EngineObject.Destroy(mesh);

    void Fade(float from, float to, Action? then)
    {
        fader = Object.GetOrAdd<UIFader>();
        fader.SetMode(UIFader.Mode.MeshRenderer);
        fader.OnComplete(then);
        fader.BeginFade(EasingFunctions.EaseType.CubicEaseOut, from, to, FadeSeconds, delay: 0, refresh: true);
    }
}
