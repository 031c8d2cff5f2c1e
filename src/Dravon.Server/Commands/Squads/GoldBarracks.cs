namespace Dravon.Server;

/// <summary>Buys a barrack's next gold square.</summary>
sealed class GoldBarracks : CardCommand
{
    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        var baseID = profile.Context.Definition<BarrackCardDefinition>(card)?.BaseID;
        var prices = profile.Data.Definitions.CardDefinition<BarrackCardDefinition>(baseID)?.GoldSquareCosts ?? [];
        var squares = BarrackCardDefinition.GoldSquares(card);
        if (squares >= Math.Min(prices.Length, BarrackCardDefinition.CardsPerBank))
            return Refusals.AtMaximum;
        if (!profile.Pay([prices[squares]]))
            return Refusals.CannotPay;

        card.Buffs = [squares + 1];
        return null;
    }
}
