namespace Dravon.Server;

/// <summary>Suggests cartels that have room, mostly such as the player has the trophies for.</summary>
sealed class RandomCartels : Command
{
    /// <summary>In trophies: the further above the player a cartel's demand lies, the less likely it is.</summary>
    const float Reach = 2000;

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        // The beginners' cartel is always among them: the tutorial needs one that takes anybody.
        var (chance, beginners) = (profile.NewChance(), profile.World.Cartels.ElementAtOrDefault(0)?.ID);
        var trophies = profile.Context.Commodity(Commodities.Trophy);
        CartelSearch2.Answer(request, reply, profile.Cartels()
            .Where(cartel => CartelMembership.HasRoom(profile, cartel))
            .OrderByDescending(cartel => cartel.InternalID == beginners)
            .ThenBy(cartel => Math.Max(cartel.MinTrophies - trophies, 0) + chance.RandomFloat(Reach)));
    }
}
