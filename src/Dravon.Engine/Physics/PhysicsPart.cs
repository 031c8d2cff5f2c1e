namespace Dravon.Engine;

/// <summary>
/// A collider, body or joint. Changing or moving one only puts it on a list; the simulation learns of it before
/// the next query or physics step.
/// </summary>
public abstract class PhysicsPart : Component
{
    /// <summary>The next enabled part of the same object.</summary>
    internal PhysicsPart? NextPart { get; private set; }

    internal bool Queued { get; set; }

    internal void Queue()
    {
        if (Queued || !ActiveAndEnabled)
            return;

        Queued = true;
        Simulation.Changed.Add(this);
    }

    /// <summary>
    /// Brings the simulation up to date. Every changed part passes one stage before any gets to the next.
    /// </summary>
    internal abstract void Settle(SettleStage stage);

    private protected override void Switched(bool on)
    {
        if (on)
        {
            (NextPart, Transform.FirstPart) = (Transform.FirstPart, this);
            Queue();
        }
        else if (ReferenceEquals(Transform.FirstPart, this))
        {
            Transform.FirstPart = NextPart;
        }
        else
        {
            var before = Transform.FirstPart!;
            while (!ReferenceEquals(before.NextPart, this))
                before = before.NextPart!;
            before.NextPart = NextPart;
        }
    }

    internal enum SettleStage
    {
        Bodies,
        Colliders,
        Masses,
        Joints,
    }
}
