namespace Dravon;

/// <summary>Enlarges an element that is drawn for the screen's column, so that it covers a wider window too.</summary>
public sealed class UICover : Script
{
    UIElement element = null!;

    protected override void OnCreated() => element = Get<UIElement>()!;

    protected override void OnStep()
    {
        if (element.Root.Alive is { ScreenWidth: > 0 } root)
            element.Scale = new(root.ScreenWidth / root.ColumnWidth);
    }
}
