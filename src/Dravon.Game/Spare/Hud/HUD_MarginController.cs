/*
 * Turns its own local position into a shift at each step and writes it to those margins of the
 * element that are switched on.
 */
namespace Dravon;

/// <summary>Shifts an element through its margins by the own position, in shares of the screen.</summary>
public class HUD_MarginController : HUD_Driver
{
    public UIElement? MainGO;
    public float Xoffset;
    public bool Useleft, Useright, Usetop, Usebottom;

    protected override void OnStep()
    {
        if (MainGO != null)
            Shift(MainGO, ShiftWithin(ScreenInUnits));
    }

    public void SetNewGO(UIElement element) => MainGO = element;

    /// <summary>
    /// Xoffset is not a share: position 0.5 in a room of 1000 with offset 20 gives 520.
    /// </summary>
    protected Vector2 ShiftWithin(Vector2 room) => Transform.LocalPosition.XY * room + new Vector2(Xoffset, 0);

    protected void Shift(UIElement element, Vector2 by)
    {
        var (now, x, y) = (element.Margin, (int)by.X, (int)by.Y);
        // Opposite edges get opposite signs, so using both moves the element without resizing it:
        // 30 gives left 30 and right -30.
        var (left, right) = (Useleft ? x : now.Left, Useright ? -x : now.Right);
        var (top, bottom) = (Usetop ? y : now.Top, Usebottom ? -y : now.Bottom);
        if ((left, right, top, bottom) != (now.Left, now.Right, now.Top, now.Bottom))
            element.Margin = new Thickness(left, right, top, bottom);
    }
}
