namespace Dravon.Server;

/// <summary>Shows a captain's island: the player's own, or that of a rival.</summary>
sealed class ProfilePeek : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.UIDs is [var id])
            reply.Answer(id == profile.PublicID ? Own(profile) : RivalIsland.Peek(Bearer(id, profile.World), profile));
        else
            reply.Fail();
    }

    /// <summary>The client has no way to hear of an unknown id, and older profiles hold some: each gets a bearer.</summary>
    static Captain Bearer(MetaID id, Population world) =>
        world.Find(id) ?? world.Captains[world.ChanceFor(id).RandomInt(world.Captains.Count)];

    static MetaProfilePeek Own(PlayerProfile profile)
    {
        var peek = new MetaProfilePeek
        {
            Name = profile.Record.Name,
            CartelUID = profile.Record.CartelUID,
            Troops = profile.Troops.Troops ?? [],
            TroopCount = profile.Troops.TroopCount ?? [],
        };
        peek.Show(profile.OwnMembership());
        peek.PackCards(profile.Cards);
        return peek;
    }
}
