namespace Dravon.Engine;

/// <summary>Shows one of several sets of renderers, by how much of the picture's height the thing takes.</summary>
public sealed class LodGroup : Component
{
    static readonly List<LodGroup> Active = [];

    /// <summary>The finest first. Smaller than the last level asks for, nothing is drawn.</summary>
    public List<LodLevel> Levels = [];

    int shown = -1;
    float size;

    internal static void ChooseAll(in CameraView view)
    {
        foreach (var group in Active)
            group.Choose(view);
    }

    protected override void OnEnabled()
    {
        Active.Add(this);
        shown = -1;
    }

    protected override void OnDisabled()
    {
        Active.Remove(this);
        foreach (var level in Levels)
            level.Hide(false);
    }

    void Choose(in CameraView view)
    {
        if (Levels.Count == 0 || (view.Mask & (1 << Host.Layer)) == 0)
            return;

        var scale = Transform.LocalToWorld.Y.Length();
        if (size == 0 && scale > 0)
            size = Levels[0].Size() / scale;

        var share = view.HeightShare(Transform.Position, size * scale) * Quality.LodBias;
        var wanted = 0;
        while (wanted < Levels.Count && share < Levels[wanted].Share)
            wanted++;
        if (view.CoarseModels)
            wanted = Math.Max(wanted, Levels.Count - 1);
        if (wanted == shown)
            return;

        // Hiding comes first, because a renderer may be in several levels.
        shown = wanted;
        foreach (var level in Levels)
            level.Hide(true);
        if (shown < Levels.Count)
            Levels[shown].Hide(false);
    }
}
