/*
 * Sets an element's offset in each step to a share of its root's limited size; the share is the
 * local position here, and subclasses may override it.
 */
namespace Dravon;

/// <summary>Offsets an element by the own position, in shares of its root.</summary>
public class HUD_OffsetController : HUD_Driver
{
    public UIElement? UIElementComp;
    public bool UseX, UseY;

    protected virtual Vector2 Share => Transform.LocalPosition.XY;

    protected override void OnStep()
    {
        if (UIElementComp == null || UIElementComp.Root.Alive is not { RenderSize: var size })
            return;

        // A share of 0.5 with a limited width of 1000 and a scalar of 2 gives 250.
        var room = UIRoot.LimitSize(size.Width, size.Height).ToVector() / UIManager.DefinitionScalar;
        UIElementComp.Offset = Merge(UIElementComp.Offset, Share * room, UseX, UseY);
    }

    public void SetNewElement(UIElement element) => UIElementComp = element;
}
