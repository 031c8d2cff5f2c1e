namespace Dravon.Server;

/// <summary>Drives a booster harder for some hours.</summary>
sealed class Overload : CardCommand
{
    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        if (profile.Context.Building(card) is not { OverloadCost: [var price, ..] })
            return Refusals.WrongCard;
        if (!profile.Pay([price]))
            return Refusals.CannotPay;

        // Time that is paid for already is not lost.
        var from = card.TS is [{ } running, ..] && running.Time > profile.Now ? running.Time : profile.Now;
        card.TimeStamps = [new ServerTime(from.AddSeconds(profile.Data.Tunables.BuildingOverloadTime))];
        return null;
    }
}
