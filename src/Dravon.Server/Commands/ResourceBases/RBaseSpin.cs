namespace Dravon.Server;

/// <summary>
/// Gives a resource base another occupant. Its holder may give it up at any time; an attacker has to wait.
/// </summary>
sealed class RBaseSpin : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (ResourceBases.Find(request.Strs.FirstOrDefault(), profile) is not { } card)
        {
            reply.Refuse(Refusals.NoSuchCard);
            return;
        }

        // The client counts the wait in whole seconds.
        if (!ResourceBases.IsHeld(card) && card.TimeStamps is [{ } since, ..]
            && (profile.Now - since.Time).TotalSeconds + 1 < profile.Data.Tunables.RbaseSpinFrequency)
        {
            reply.Refuse("too early");
            return;
        }

        var bases = profile.State<ResourceBases>();
        bases.Occupy(card, profile);
        bases.AttackStarted = false;
        if (bases.Entered == card.FID)
            bases.Entered = null;
    }
}
