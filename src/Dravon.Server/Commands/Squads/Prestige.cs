namespace Dravon.Server;

/// <summary>Sends a squad member back to the first rank, stronger for good.</summary>
sealed class Prestige : CardCommand
{
    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        if (card.LevelUpTime != null)
            return Refusals.Running;
        if (profile.Context.Definition<SquadCardDefinition>(card) is not { PrestigeID.Length: > 0 } member)
            return Refusals.WrongCard;
        if (!profile.Pay(member.PrestigeCost.Take(1)))
            return Refusals.CannotPay;

        (card.FID, card.Value) = (member.PrestigeID, 0);
        card.PrestigeLevel++;
        return null;
    }
}
