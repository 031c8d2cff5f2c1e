namespace Dravon;

/// <summary>A number that drifts through the world at a metre a second, until its timeline ends it.</summary>
public sealed class HUD_3DDamageHitPoints : HUD_3DTextBase
{
    Vector3 moveDirection;
    HUD_3DHUDWorldPositioner? worldPositioner;

    protected override void OnCreated() => worldPositioner = Get<HUD_3DHUDWorldPositioner>();

    protected override void OnStep()
    {
        worldPositioner.Alive?.WorldTargetPosition += moveDirection * Clock.Delta;
        base.OnStep();
    }

    public void SetMoveDirection(Vector3 direction) =>
        moveDirection = direction == Vector3.Zero ? direction : Vector3.Normalize(direction);
}
