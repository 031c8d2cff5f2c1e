namespace Dravon;

/// <summary>Offsets the element on its object; from a whole root away, until an animation brings it in.</summary>
public sealed class HUD_OffsetController2 : HUD_OffsetController
{
    public Vector2 Movement = Vector2.One;

    protected override Vector2 Share => Movement;

    protected override void OnEnabled()
    {
        (Movement, UIElementComp) = (Vector2.One, Get<UIElement>());
        OnStep();
    }
}
