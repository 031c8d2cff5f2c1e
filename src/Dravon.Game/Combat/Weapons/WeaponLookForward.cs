namespace Dravon;

/// <summary>Turns a part of a weapon the way its carrier faces, as far as the weapon's timeline lets it.</summary>
public sealed class WeaponLookForward : Script
{
    /// <summary>The share of the way back to rest in each step.</summary>
    const float Settling = 0.1f;

    public Transform? Rotater, Parent;

    /// <summary>It tracks during these ranges of the timeline, and comes to rest during all others.</summary>
    public string TrackTimelineRange = "", TrackTimelineTransitionRange = "";

    /// <summary>Radians a second, in the one range and in the other.</summary>
    public float Speed = 5, TransitionSpeed = 5;

    /// <summary>The timeline plays "Exit" when the pattern stops firing.</summary>
    public bool ShutdownOnBulletPatternDisable = true;

    TimelineController? timelineController;
    BulletPattern? bulletPattern;

    string? ActiveRange => timelineController.Alive?.ActiveRange?.Identifier;

    protected override void OnStarted() =>
        (timelineController, bulletPattern) = (Get<TimelineController>(), Get<BulletPattern>());

    protected override void OnLateStep()
    {
        if (ShutdownOnBulletPatternDisable && ActiveRange == TrackTimelineRange
            && bulletPattern.Alive?.IsFiring() != true)
            timelineController.Alive?.PlayRange("Exit");
        if (Parent == null || Rotater == null)
            return;

        var range = ActiveRange;
        if (range != null && range != TrackTimelineRange && range != TrackTimelineTransitionRange)
        {
            Rotater.LocalRotation = Quaternion.SlerpClamped(Rotater.LocalRotation, Quaternion.Identity, Settling);
            return;
        }

        var most = (range == TrackTimelineTransitionRange ? TransitionSpeed : Speed) * Clock.Delta * Maths.RadToDeg;
        var (from, to) = (Rotater.Forward, Parent.Forward);
        var angle = from.AngleTo(to);
        Rotater.Rotation = Quaternion.Look(angle <= most ? to : Vector3.Slerp(from, to, most / angle));
    }

    public void SetParentTransform(Transform parent) => Parent = parent;
}
