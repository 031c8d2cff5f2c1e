namespace Dravon;

/// <summary>Switches physics practically off for the front end, which needs only rays, and on again.</summary>
public sealed class IslandPhysicsManager : MonoSingletonAuto<IslandPhysicsManager>
{
    const float SlowestStep = 10;

    float fixedDeltaTime, maximumDeltaTime;

    public void DisablePhysics() => Clock.FixedDelta = Clock.MaxDelta = SlowestStep;

    public void EnablePhysics() => (Clock.FixedDelta, Clock.MaxDelta) = (fixedDeltaTime, maximumDeltaTime);

    protected override void OnCreate() => (fixedDeltaTime, maximumDeltaTime) = (Clock.FixedDelta, Clock.MaxDelta);
}
