namespace Dravon;

/// <summary>Cheers once the level is over, each character a little out of step with the last.</summary>
/// <remarks>No key of an AI string names it.</remarks>
public sealed class AIAction_Celebrate : AIAction
{
    static readonly int AnimID_Celebrate = Animator.Hash("Celebrate");

    static float normalisedStartTime;

    bool hasBegunCelebration;

    static AIAction_Celebrate() => GameLoop.OnReset(() => normalisedStartTime = 0);

    public override string ActionTokenName => "celebrate";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        hasBegunCelebration = false;
    }

    public override int EvaluateWeight()
    {
        if (DravonGameController.Instance.GetMode() != DravonGameController.GameMode.Complete)
            return 0;

        if (!hasBegunCelebration)
        {
            Anim.Alive?.CrossFade(AnimID_Celebrate, 0.25f, at: normalisedStartTime);
            normalisedStartTime += normalisedStartTime > 0.75f ? -0.75f : 0.25f;
            hasBegunCelebration = true;
        }

        return ActionWeights.FORCE_ACTIVE;
    }
}
