namespace Dravon;

/// <summary>Lines that say what an island asks of the player, each with a tick or a cross.</summary>
/// <param name="slotPrefix">The lines are the elements with this name and a number.</param>
public sealed class RequirementList(SceneObject root, string slotPrefix)
{
    const int MostSlots = 10;

    readonly UIElement[] slots =
        [.. Enumerable.Range(0, MostSlots).Select(slot => root.Below<UIElement>(slotPrefix + slot))
            .OfType<UIElement>()];

    /// <summary>No lines at all show one that says so.</summary>
    public void Show(List<(string Text, bool Met)> lines)
    {
        if (lines.Count == 0)
            lines = [MissionRequirementSet.GetEmptyState()];

        foreach (var (index, slot) in slots.Index())
        {
            slot.SetShown(index < lines.Count);
            if (index >= lines.Count)
                continue;

            slot.Host.Need<UITextBlock>("TextBlock").Text = lines[index].Text;
            slot.Host.Need<UIImage>("Image:Icon").AtlasSprite = lines[index].Met ? "Hex_Tick" : "Hex_Close";
        }
    }
}
