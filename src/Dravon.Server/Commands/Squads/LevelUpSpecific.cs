namespace Dravon.Server;

/// <summary>Takes a squad member one step on, for medals and time or at once for gems.</summary>
sealed class LevelUpSpecific : CardCommand
{
    // The command can name cards to use up, but every step is priced in medals: those cards stay.
    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile) =>
        card.TypeIn(profile.Data.Definitions) == CardTypes.Squad
            ? LevelUp.Raise(card, immediate: request.Ints is [not 0, ..], levels: 1, profile)
            : Refusals.WrongCard;
}
