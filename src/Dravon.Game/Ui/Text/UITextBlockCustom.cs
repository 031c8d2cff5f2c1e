using System.Runtime.InteropServices;

namespace Dravon;

/// <summary>
/// A text that lays itself out and draws without a UI root, as texts in the world do, and may wear a gradient.
/// </summary>
public sealed class UITextBlockCustom : UITextBlock
{
    public bool GradColourOverride;
    public Colour GradColourTop = Colour.White;
    public Colour GradColourBot = Colour.White;

    bool refreshDue;

    /// <summary>Setting it shows the text at once.</summary>
    [Runtime]
    public string RefreshText
    {
        get => Text;
        set
        {
            Text = value;
            Refresh();
        }
    }

    private protected override int MaterialGroup => GradColourOverride ? UIDrawing.OwnMaterial : BatchingGroup;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Refresh();
    }

    protected override void OnLateStep()
    {
        if (refreshDue)
            Refresh();
    }

    /// <summary>They show from the next <see cref="ApplyOverrideColours"/> or <see cref="Refresh"/>.</summary>
    public void SetOverrideColours(Colour colTop, Colour colBot)
    {
        var hadGradient = GradColourOverride;
        (GradColourOverride, GradColourTop, GradColourBot) = (true, colTop, colBot);
        if (hadGradient)
            return;

        OnBatchingGroupChanged();
        refreshDue = true;
    }

    public void ApplyOverrideColours()
    {
        if (!GradColourOverride || Drawing.SharedMaterial.Alive is not { } material)
            return;

        material.Set("_GradColor_1", GradColourBot);
        material.Set("_GradColor_2", GradColourTop);
    }

    /// <returns>The size of the text.</returns>
    public Size Refresh()
    {
        refreshDue = false;
        Scale = new(0.5f / UIManager.DefinitionScalar);
        if (Parent != null && Transform.Parent != Parent.Transform && Transform.Parent.Alive?.Get<UIElement>() == null)
            Parent = null;

        // Without a box, the text hangs on its object by the point that it is aligned to.
        ResetRenderBox();
        var size = MeasureOverride(new(Window.Width, Window.Height));
        _ = ArrangeOverride(size);
        Invalidate(InvalidateFlags.Render | InvalidateFlags.Mesh);
        Render();
        return size;
    }

    protected override void BuildMesh(UIClipper.ClipStatus clipStatus)
    {
        base.BuildMesh(clipStatus);
        ApplyOverrideColours();

        var (vertices, shares) = (UIMeshBuffer.Shared.MeshVertices, UIMeshBuffer.Shared.MeshUVs);
        if (!GradColourOverride || vertices.Count == 0 || Drawing.SharedMesh == null)
            return;

        // The second coordinates tell the shader how high up in the text a corner lies.
        float bottom = float.MaxValue, top = float.MinValue;
        foreach (var vertex in vertices)
            (bottom, top) = (MathF.Min(bottom, vertex.Y), MathF.Max(top, vertex.Y));

        // The mesh has its copy of the first ones, so their list is free.
        for (var i = 0; i < vertices.Count; i++)
            shares[i] = new(0, (vertices[i].Y - bottom) / MathF.Max(1, top - bottom));
        Drawing.SharedMesh.SetUv(1, CollectionsMarshal.AsSpan(shares));
    }

    private protected override void RedrawBeforeNextPicture() => refreshDue = true;
}
