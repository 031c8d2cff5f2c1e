namespace Dravon.Server;

/// <summary>Gives one layout the land and the places of another.</summary>
sealed class CopyLandNItems : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Ints is not [var from, var to] || !Layouts.Exists(from) || !Layouts.Exists(to)
            || profile.Context.Cards(CardTypes.Island) is not [var island, ..]
            || HomeLand.Of(profile.Context) is not { } home)
        {
            reply.Fail();
            return;
        }

        var buildings = profile.Context.Cards(CardTypes.Building);
        foreach (var building in buildings)
            Layouts.Place(building, to, Layouts.PlaceOf(building, from));
        Layouts.SetLand(island, to, Layouts.LandOf(island, from));

        if (to != Layouts.Live || Array.TrueForAll(buildings, building => home.Fits(building, profile.Cards)))
            return;

        reply.Refuse(Refusals.NoRoom);
        reply.Resend([island.IID, .. buildings.Select(building => building.IID)]);
    }
}
