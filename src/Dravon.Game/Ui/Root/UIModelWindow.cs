namespace Dravon;

/// <summary>Cuts the models below it off where the elements above it clip, as a list does with its rows.</summary>
[StepOrder(960)]
public sealed class UIModelWindow : Script
{
    const string Keyword = "WINDOWED";

    static readonly int Window = Shader.Id("_Window");

    readonly List<Material> materials = [];
    UIElement? element;
    Vector4 shownWindow;

    /// <summary>Call it when models have come or gone.</summary>
    public void Refresh()
    {
        materials.Clear();
        shownWindow = default;
    }

    protected override void OnStarted() => element = UIUtility.FindParentElement(Host);

    protected override void OnLateStep()
    {
        if (FindWindow() is not { } window || window == shownWindow)
            return;

        if (materials.Count == 0)
            TakeMaterials();

        shownWindow = window;
        foreach (var material in materials)
            material.Alive?.Set(Window, window);
    }

    /// <returns>The least x and y and the greatest x and y in the world; null if nothing clips.</returns>
    Vector4? FindWindow()
    {
        Vector2 min = new(float.NegativeInfinity), max = new(float.PositiveInfinity);
        for (var above = element; above != null; above = above.Parent)
        {
            if (!above.ClipContents)
                continue;

            var (pivot, size) = (above.PivotPoint, above.RenderSize);
            min = Vector2.Max(min, above.Transform.ToWorld(new(-pivot.X, pivot.Y - size.Height, 0)).XY);
            max = Vector2.Min(max, above.Transform.ToWorld(new(size.Width - pivot.X, pivot.Y, 0)).XY);
        }

        max = Vector2.Max(min, max);
        return float.IsFinite(min.X) ? new Vector4(min.X, min.Y, max.X, max.Y) : null;
    }

    void TakeMaterials()
    {
        foreach (var renderer in Host.AllBelow<Renderer>())
        {
            for (var slot = 0; slot < renderer.MaterialCount; slot++)
            {
                if (renderer.SharedMaterialAt(slot).Alive?.Has(Window) != true)
                    continue;

                var own = renderer.MaterialAt(slot)!;
                if (!own.HasKeyword(Keyword))
                    own.Keywords = [.. own.Keywords, Keyword];

                materials.Add(own);
            }
        }
    }
}
