namespace Dravon.Server;

/// <summary>Lets a squad member evolve into another. The card stays the same, and so keeps its seat.</summary>
sealed class Transmute : CardCommand
{
    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        if (card.LevelUpTime != null)
            return Refusals.Running;
        if (profile.Context.Definition<SquadCardDefinition>(card) is not { TransmuteID.Length: > 0 } member)
            return Refusals.WrongCard;
        if (SquadCardDefinition.GetOwnedCard(Pairs.Name(member.TransmuteID), profile.Context) != null)
            return Refusals.HasAlready;
        if (!profile.Pay(member.TransmuteCost.Take(1)))
            return Refusals.CannotPay;

        card.FID = Pairs.Name(member.TransmuteID);
        card.Value = Pairs.TryParse(member.TransmuteID, out _, out var levels) ? levels : 0;
        card.PrestigeLevel = 0;
        return null;
    }
}
