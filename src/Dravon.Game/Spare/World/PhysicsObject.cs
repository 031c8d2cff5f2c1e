namespace Dravon;

/// <summary>A loose prop that is dropped anew when it has lain still, or fallen off, for a while.</summary>
public sealed class PhysicsObject : Script
{
    const float MaxIdleTimeSecs = 3, RestingSpeedSquared = 0.1f, FallenOff = -1, DropRadius = 4.75f;

    float idleTime, startY;
    Body? body;

    protected override void OnCreated() => (startY, body) = (Transform.LocalPosition.Y, Get<Body>());

    protected override void OnStep()
    {
        var rests = body == null || body.Velocity.LengthSquared() < RestingSpeedSquared;
        idleTime = rests || Transform.LocalPosition.Y < FallenOff ? idleTime + Clock.Delta : 0;
        if (idleTime >= MaxIdleTimeSecs)
            NewPosition();
    }

    public void NewPosition()
    {
        Transform.LocalPosition = (Rng.InSphere * DropRadius) with { Y = startY };
        Transform.LocalEulerAngles = Rng.InSphere * 180;
        idleTime = 0;
    }
}
