/*
 * Counts down a random delay while the character sprints with enough room, then fires a duck or
 * stagger trigger and draws a new delay. The countdown pauses, and isn't reset, while another
 * brain is too close or a different animation plays.
 */
namespace Dravon;

/// <summary>A sprinter who has room ducks or staggers now and then.</summary>
public sealed class AIAction_SprintDuckStagger : AIAction
{
    static readonly int AnimID_DuckTrigger = Animator.Hash("DuckTrigger");
    static readonly int AnimID_StaggerTrigger = Animator.Hash("StaggerTrigger");
    static readonly int SprintState = Animator.Hash("Base Layer.Sprint");

    /// <summary>The room that it needs, squared.</summary>
    public float ProximitySq = 4;

    public float StaggerChance = 0.25f;

    float duckStaggerTimeout;

    public override string ActionTokenName => "runduckstagger";

    /// <summary>
    /// The first delay is shorter than the later ones, which last 2 to 8 seconds.
    /// </summary>
    public override void InitialiseAction() => duckStaggerTimeout = Rng.Range(0.5f, 3);

    public override void BrainUpdate()
    {
        OwnerBrain.UpdateClosestBrain = true;
        // Both sides are squared distances: the default of 4 means that the nearest brain must be
        // more than 2 units away.
        if (OwnerBrain.ClosestBrainProximity <= ProximitySq
            || OwnerBrain.OwnerAnim.Alive is not { } animator || animator.Current().Path != SprintState)
            return;

        duckStaggerTimeout -= Clock.Delta;
        if (duckStaggerTimeout >= 0)
            return;

        duckStaggerTimeout = Rng.Range(2f, 8);
        // At the default chance, a draw of 0.1 staggers and 0.6 ducks, so about one in four is a
        // stagger.
        animator.SetTrigger(Rng.Value < StaggerChance ? AnimID_StaggerTrigger : AnimID_DuckTrigger);
    }

    public override string ActionStatus() => $"{BasicStatus()}{duckStaggerTimeout:0.00}";
}
