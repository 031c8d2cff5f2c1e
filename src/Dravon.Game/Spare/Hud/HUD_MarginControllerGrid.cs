namespace Dravon;

/// <summary>Shifts an element through its margins by the own position, in shares of a grid.</summary>
public sealed class HUD_MarginControllerGrid : HUD_MarginController
{
    public UIGrid? UIElementTargetScale;

    protected override void OnStep()
    {
        if (MainGO == null || UIElementTargetScale == null)
            return;

        var by = ShiftWithin(UIElementTargetScale.RenderSize.ToVector());
        if (MainGO.MarginMode == UIElement.MarginModeType.Integer)
        {
            Shift(MainGO, by);
            return;
        }

        var now = MainGO.MarginFloat;
        var top = Usetop ? by.Y : now.Y;
        MainGO.MarginFloat =
            Rect.FromEdges(Useleft ? by.X : now.X, top, Useright ? -by.X : now.XMax, Usebottom ? -top : now.YMax);
    }
}
