namespace Dravon.Server;

/// <summary>A command that does one thing to the card that it names first, or says why not.</summary>
abstract class CardCommand : Command
{
    public sealed override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var card = request.UIDs is [var id, ..] ? profile.Find(id) : null;
        if ((card == null ? Refusals.NoSuchCard : Apply(card, request, profile)) is { } reason)
            reply.Refuse(reason);
    }

    /// <returns>Null when it is done; else the reason for refusing, and whatever was changed is undone.</returns>
    protected abstract string? Apply(MetaCard card, Request request, PlayerProfile profile);
}
