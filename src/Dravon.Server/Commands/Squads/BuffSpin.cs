namespace Dravon.Server;

/// <summary>Exchanges a squad member's newest buff for another.</summary>
sealed class BuffSpin : CardCommand
{
    /// <returns>The place of one of the member's valid buffs; nothing if there is no other than the excepted.</returns>
    public static int[] Draw(SquadCardDefinition member, int except, PlayerProfile profile) =>
        profile.NewChance().OtherThan(except, member.Base?.ValidBuffs?.Length ?? 0) is { } drawn ? [drawn] : [];

    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        if (profile.Context.Definition<SquadCardDefinition>(card) is not { } member
            || card.Buffs is not [.. var kept, var newest] || Draw(member, newest, profile) is not [var drawn])
            return Refusals.WrongCard;
        if (!profile.Pay(profile.Data.Tunables.SquadGeneralSpinBuffCost.Take(1)))
            return Refusals.CannotPay;

        card.Buffs = [.. kept, drawn];
        card.SpinBuffIndex++;
        return null;
    }
}
