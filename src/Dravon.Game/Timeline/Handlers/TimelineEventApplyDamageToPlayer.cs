namespace Dravon;

/// <summary>Lets the target area beside it hit a member of the squad.</summary>
public sealed class TimelineEventApplyDamageToPlayer : TimelineEventGameBase
{
    public float PercentToApply = 100;

    public override void FireEvent(TimelineEventCallbackData record)
    {
        Log.Info($"*~*~*~*~*~*~*~*~*~*~*~*~*~*~*~*~*~*~TimelineEventApplyDamageToPlayer event called! Apply {PercentToApply}%");
        Transform.Parent.Alive?.Host.Below<ProjectileTargetArea>(inactive: false).Alive?.OnApplyDamageToSquadMember(PercentToApply);
    }
}
