namespace Dravon;

/// <summary>The pointer that shows the player what to touch.</summary>
public sealed partial class UITutorialArrow : Script
{
    public enum Position { Above = 1, AboveMoving = 5, Below = 6, Left = 7, Right = 9, BottomEdge = 11 }

    public enum ZTrack { Absolute, Relative }

    bool isTrackingBottomStrip;

    public static bool IsActive() => Arrow != null;

    public static void OnMenuModeChanged()
    {
        // Later: lets go of what belonged to the last screen.
    }

    public static bool IsTrackingBottomStrip
    {
        get => Arrow.Alive is { isTrackingBottomStrip: true };
        set => Arrow.Alive?.isTrackingBottomStrip = value;
    }

    static UITutorialArrow? Arrow => SceneObject.First<UITutorialArrow>();

    public static void Track(UIElement? element, Position position, ZTrack zTrack, int zOffset, string layer)
    {
        // Later: follows the element.
    }

    public static void SetFadeInTimer(float seconds)
    {
        // Later: waits so long before it shows.
    }

    public static void SetLayer(int layer) => Arrow.Alive?.Host.SetLayer(layer, below: true);

    public static void Remove() => Arrow.Alive?.Host.Active = false;
}
