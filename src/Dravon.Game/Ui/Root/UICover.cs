namespace Dravon;

/// <summary>Enlarges an element that covers the screen's column, so that it covers a wider window too.</summary>
public sealed class UICover : Script
{
    protected override void OnStep()
    {
        if (Get<UIElement>().Alive is { Root.Alive: { ScreenWidth: > 0 } root } element)
            element.Scale = new(root.ScreenWidth / root.ColumnWidth);
    }
}
