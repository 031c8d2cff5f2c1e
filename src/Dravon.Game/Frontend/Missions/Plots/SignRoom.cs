namespace Dravon;

/// <summary>Where the sea map has no room for lesser signs: under the screen's buttons, and under other signs.</summary>
public sealed class SignRoom
{
    readonly List<Rect> taken = [];
    Vector2 middle;

    /// <param name="signs">The element that all signs stand on.</param>
    public void Clear(UIElement signs)
    {
        taken.Clear();
        taken.AddRange(IslandLabel.ButtonsOver(signs.Root));
        middle = UIUtility.CalculateRenderRect2(signs, uiSpace: false).Center;
    }

    public void Take(UIElement part)
    {
        if (part.GetIsVisibleInHierarchy())
            taken.Add(UIUtility.CalculateRenderRect2(part, uiSpace: false));
    }

    public bool IsFreeFor(UIElement part) =>
        !IslandLabel.LiesUnder(taken, UIUtility.CalculateRenderRect2(part, uiSpace: false));

    /// <param name="box">From the middle of the screen.</param>
    public bool IsFreeFor(Rect box) => !IslandLabel.LiesUnder(taken, box with { X = middle.X + box.X, Y = middle.Y + box.Y });
}
