namespace Dravon.Server;

/// <summary>Sends the first few captains of the player's league, and those next to the player.</summary>
sealed class PersonalLeagueQ : Command
{
    /// <summary>So few that the player's own row shows without scrolling.</summary>
    const int TopRows = 3;

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var league = profile.Data.LeagueOf(profile.Context.Commodity(Commodities.Trophy));
        var peers = Careers.On("TR", profile)!.Where(row => profile.Data.LeagueOf((int)row.Value) == league);
        reply.Answer(new Board(peers, profile.PublicID).AsPlayers(profile.Now, TopRows));
    }
}
