namespace Dravon;

/// <summary>Plays one range of a timeline when a skill comes into force, and another when it ends.</summary>
public sealed class SpecialAttackEffectHandler : Script
{
    /// <summary>The timeline moves to this bone, which is looked for below the parent.</summary>
    public string ParentBone = "";

    public TimelineController? EffectTimeline;

    /// <summary>A skill, or a stat that a passive skill changes.</summary>
    public string SkillName = "";

    public string IntroRange = "intro", OutroRange = "outro";

    bool activeLastFrame;

    protected override void OnStarted()
    {
        if (ParentBone.Length == 0 || EffectTimeline == null
            || Transform.Parent.Alive?.Host.Below(ParentBone).Alive is not { } bone)
            return;

        var effect = EffectTimeline.Transform;
        effect.SetParent(bone.Transform);
        (effect.LocalPosition, effect.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
    }

    protected override void OnStep()
    {
        if (EffectTimeline == null)
            return;

        var active = SquadSkillManager.Instance.IsSkillActive(SkillName, skipUseCountCheck: true);
        if (active != activeLastFrame)
            EffectTimeline.PlayRange(active ? IntroRange : OutroRange);
        activeLastFrame = active;
    }
}
