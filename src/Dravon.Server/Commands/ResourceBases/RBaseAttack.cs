namespace Dravon.Server;

/// <summary>Shows the player an occupied resource base, which they may then attack.</summary>
sealed class RBaseAttack : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (ResourceBases.Find(request.Strs.FirstOrDefault(), profile) is not { } card || ResourceBases.IsHeld(card))
        {
            reply.Refuse(Refusals.WrongCard);
            return;
        }

        var bases = profile.State<ResourceBases>();
        (bases.Attacked, bases.AttackStarted) = (card.FID, false);
        reply.Answer(bases.Peek(card, profile));
    }
}
