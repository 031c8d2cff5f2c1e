namespace Dravon;

/// <summary>Lets the target area beside it hit a member of the squad.</summary>
public sealed class TimelineEventApplyDamageToPlayer : TimelineEventGameBase
{
    public float PercentToApply = 100;

    public override void FireEvent(TimelineEventCallbackData record)
    {
        const string Ribbon = "*~*~*~*~*~*~*~*~*~*~*~*~*~*~*~*~*~*~";
        Log.Info($"{Ribbon}TimelineEventApplyDamageToPlayer event called! Apply {PercentToApply}%");
        var area = Transform.Parent.Alive?.Host.Below<ProjectileTargetArea>(inactive: false);
        area.Alive?.OnApplyDamageToSquadMember(PercentToApply);
    }
}
