/*
 * Draws a lifetime and a taunt delay at initialisation, then counts both up while the action is
 * active. When the lifetime is over it triggers the hiding animation, and once that state is
 * nearly through the brain removes the character. The hide state is tested first, so neither timer
 * runs during it.
 */
namespace Dravon;

/// <summary>A bystander stays up for a few seconds, may taunt, then hides and is gone.</summary>
/// <remarks>No key of an AI string names it.</remarks>
public sealed class AIAction_CivilianPopUp : AIAction
{
    /// <summary>
    /// Far above the longest possible lifetime of about 6 seconds, so the taunt timer cannot reach
    /// it.
    /// </summary>
    const float Never = 10_000;

    static readonly int AnimID_HideTrigger = Animator.Hash("HideTrigger");
    static readonly int AnimID_ExtendedIdleTrigger = Animator.Hash("TauntTrigger");
    static readonly int AnimState_HideAnim = Animator.Hash("Base Layer.HideAnim");

    float totalUpTime, upTimer, extendedIdleDelay, extendedIdleTimer;

    public override string ActionTokenName => "civpopup";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        // Aggression moves the base from 3 to 5 seconds and chance adds up to 1; without a fighter
        // it counts as 1, giving 5 to 6.
        totalUpTime = Maths.Lerp(3, 5, Maths.Clamp01(Fighter.Alive?.Aggression ?? 1)) + Rng.Value;
        extendedIdleDelay = Rng.Range(2, totalUpTime);
        // A taunt due in the last quarter is dropped: with 4 seconds up, a delay of 2.5 stays but
        // 3.2 becomes Never.
        if (extendedIdleDelay > 0.75f * totalUpTime)
            extendedIdleDelay = Never;
    }

    public override int EvaluateWeight() => ActionWeights.COWER;

    public override void BrainActiveUpdate()
    {
        if (CurrentState == AnimState_HideAnim)
        {
            if (Anim!.Current().Time > 0.95f)
                OwnerBrain.HandleRemoval();
        }
        else if ((upTimer += Clock.Delta) > totalUpTime)
        {
            // OkToShoot also serves as a latch: cleared below, it keeps the trigger from being set
            // again on later updates.
            if (OwnerBrain.OkToShoot)
                Anim.Alive?.SetTrigger(AnimID_HideTrigger);
            OwnerBrain.OkToShoot = false;
        }
        else if ((extendedIdleTimer += Clock.Delta) > extendedIdleDelay)
        {
            // Starting again from zero lets the taunt repeat, as at about 2 and 4 seconds of a
            // 5-second stay.
            extendedIdleTimer = 0;
            Anim.Alive?.SetTrigger(AnimID_ExtendedIdleTrigger);
        }
    }

    public override string ActionStatus() => $"Time {upTimer}/{totalUpTime} ExtIdle {extendedIdleTimer}/{extendedIdleDelay}";
}
