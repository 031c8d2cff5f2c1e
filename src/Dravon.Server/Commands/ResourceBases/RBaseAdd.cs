namespace Dravon.Server;

/// <summary>Puts a resource base that the player has discovered on their map.</summary>
sealed class RBaseAdd : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Strs is not [var id]
            || profile.Data.Definitions.CardDefinition<RBaseCardDefinition>(id) is not { } definition)
            reply.Refuse(Refusals.NoSuchCard);
        else if (ResourceBases.Find(id, profile) is { } known)
            reply.Resend(known.IID);
        else if (profile.Data.SeaMap.PlotAt(definition.ArchipelagoIsland) is not { } cell
            || !SeaFinds.IsOpen(cell, profile))
            reply.Refuse(Refusals.Locked);
        else
            profile.State<ResourceBases>().Occupy(profile.Add(id), profile);
    }
}
