namespace Dravon.Server;

/// <summary>Shows the player a resource base of their own, and lets them rearrange it.</summary>
sealed class RBaseEnter : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (ResourceBases.Find(request.Strs.FirstOrDefault(), profile) is not { } card || !ResourceBases.IsHeld(card))
        {
            reply.Refuse(Refusals.WrongCard);
            return;
        }

        var bases = profile.State<ResourceBases>();
        bases.Entered = card.FID;
        reply.Answer(bases.Peek(card, profile));
    }
}
