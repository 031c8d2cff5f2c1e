namespace Dravon;

/// <summary>Where the sea map has no room for lesser signs: under the screen's buttons, and under other signs.</summary>
public sealed class SignRoom
{
    readonly List<Rect> taken = [];

    public void Clear(UIRoot map)
    {
        taken.Clear();
        taken.AddRange(IslandLabel.ButtonsOver(map));
    }

    public void Take(UIElement part)
    {
        if (part.GetIsVisibleInHierarchy())
            taken.Add(UIUtility.CalculateRenderRect2(part, uiSpace: false));
    }

    public bool IsFreeFor(UIElement part) => IsFreeFor(UIUtility.CalculateRenderRect2(part, uiSpace: false));

    /// <param name="box">In the world, with y turned downward.</param>
    public bool IsFreeFor(Rect box) => !IslandLabel.LiesUnder(taken, box);
}
