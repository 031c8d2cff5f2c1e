namespace Dravon.Server;

/// <summary>Shows a captain's island: the player's own, or that of a rival.</summary>
sealed class ProfilePeek : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.UIDs is [var id])
            reply.Answer(id == profile.PublicID ? Own(profile) : Rivals.Peek(id, profile));
        else
            reply.Fail();
    }

    static MetaProfilePeek Own(PlayerProfile profile)
    {
        var peek = new MetaProfilePeek
        {
            Name = profile.Record.Name,
            CartelUID = profile.Record.CartelUID,
            Troops = profile.Troops.Troops ?? [],
            TroopCount = profile.Troops.TroopCount ?? [],
        };
        peek.PackCards(profile.Cards);
        return peek;
    }
}
