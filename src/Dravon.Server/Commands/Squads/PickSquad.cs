namespace Dravon.Server;

/// <summary>Fills a free seat with one of the members that new players may choose from.</summary>
sealed class PickSquad : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Strs is not [var member] || !profile.Data.Tunables.OnboardingSquadSelection.Contains(member))
            reply.Refuse(Refusals.WrongCard);
        else if (profile.Pay(new CommodityAmount(Commodities.SquadPick, 1)))
            reply.Reveal(profile, [member]);
        else
            reply.Refuse(Refusals.CannotPay);
    }
}
