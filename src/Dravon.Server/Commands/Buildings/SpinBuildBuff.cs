namespace Dravon.Server;

/// <summary>Lets a booster draw another of the boosts that its level offers.</summary>
sealed class SpinBuildBuff : CardCommand
{
    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        if (profile.Context.Building(card) is not { BoostShuffleCost: [var price, ..] } booster
            || profile.NewChance().OtherThan(card.ChosenBoost, booster.OfferedBoosts.Count) is not { } drawn)
            return Refusals.WrongCard;
        if (!profile.Pay([price]))
            return Refusals.CannotPay;

        card.Buffs = [drawn];
        return null;
    }
}
