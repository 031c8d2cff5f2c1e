namespace Dravon;

/// <summary>Keeps the width of the grid on its object in proportion to the height that the grid gets.</summary>
public sealed class HUD_GridAspectControl : Script
{
    public float AspectMultiply;

    protected override void OnStep()
    {
        if (Get<UIGrid>().Alive is not { } grid || grid.Width == grid.RenderSize.Height * AspectMultiply)
            return;

        grid.Width = grid.RenderSize.Height * AspectMultiply;
        grid.InvalidateRecursive(UIElement.InvalidateFlags.Measure | UIElement.InvalidateFlags.Mesh);
    }
}
