namespace Dravon.Server;

/// <summary>Sends a board of captains. One that does not exist comes empty.</summary>
sealed class PLBQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var name = request.Strs.FirstOrDefault("");
        var board = name == Leaderboards.EventPoints && EventStandings.Begun(profile, profile.Now) is { } standings
            ? standings.OfCaptains()
            : new Board(Careers.On(name, profile) ?? [], profile.PublicID);
        reply.Answer(board.AsPlayers(profile.Now));
    }
}
