namespace Dravon.Server;

/// <summary>Takes a card away. Only a server that allows debug commands knows it.</summary>
sealed class DebugRemoveCard : CardCommand
{
    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        profile.Remove(card);
        return null;
    }
}
