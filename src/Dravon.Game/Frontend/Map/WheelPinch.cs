namespace Dravon;

/// <summary>Over a view of the world the wheel pinches; over anything else it is left to the lists.</summary>
/// <param name="isOpenAt">Whether a finger on that pixel would reach the view.</param>
public sealed class WheelPinch(Func<Vector2, bool> isOpenAt)
{
    /// <summary>What lies under a resting pointer changes rarely: a dialog opens or closes.</summary>
    const int StepsBetweenTests = 10;

    Vector2? testedAt;
    int testedFrame;

    /// <summary>Call in every step in which the view shows.</summary>
    /// <returns>Whether the two fingers have just come down. They are the view's, whatever lies under them.</returns>
    public bool Offer()
    {
        if (InputManager.TouchCount == 0 && (testedAt != Input.Mouse || Clock.Frame >= testedFrame + StepsBetweenTests))
        {
            (testedAt, testedFrame) = (Input.Mouse, Clock.Frame);
            Input.PinchWithWheel = isOpenAt(Input.Mouse);
        }

        return Input.Pinches && InputManager.TouchBegan(0) && UIManager.Instance.ProcessControlEvents;
    }
}
