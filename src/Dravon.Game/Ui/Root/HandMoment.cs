namespace Dravon;

/// <summary>
/// When something came up, and where the pointer was. A hand that is still there soon after clicks on, and means what lay
/// there before.
/// </summary>
public readonly record struct HandMoment(double Time, Vector3 Pointer)
{
    public static HandMoment Now => new(Clock.UnscaledNow, InputManager.TouchPosition(0));

    /// <summary>The pointer is where it was then, however long ago that was.</summary>
    public bool IsHandThere => Vector3.Distance(InputManager.TouchPosition(0), Pointer) < UIRoot.TremblingDistance;

    public bool IsHandStillThere(float seconds) => Clock.UnscaledNow - Time < seconds && IsHandThere;
}
