namespace Dravon;

/// <summary>A strike on a spot of the battlefield, driven by the timeline on its object.</summary>
public sealed class ProjectileTargetArea : Script
{
    /// <summary>Hits a member of the squad with so many percent of its attack. Outside a fight there is nobody to hit.</summary>
    public void OnApplyDamageToSquadMember(float percent)
    {
    }
}
