namespace Dravon.Server;

/// <summary>Ends a running level-up now, for gems.</summary>
sealed class FinishLevelUp : CardCommand
{
    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        if (card.LevelUpTime == null)
            return null; // it ended by itself while the command was on its way

        // Time has passed since the player saw the price, so it can only have fallen.
        if (!profile.Pay(CommodityAmount.Gems(card.GetFinishCost(profile.Context))))
            return Refusals.CannotPay;

        profile.CompleteUpgrade(card);
        return null;
    }
}
