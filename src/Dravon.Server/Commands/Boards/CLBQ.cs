namespace Dravon.Server;

/// <summary>Sends a board of cartels. One that does not exist comes empty.</summary>
sealed class CLBQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var name = request.Strs.FirstOrDefault("");
        var board = name == Leaderboards.EventPoints && EventStandings.Begun(profile, profile.Now) is { } standings
            ? standings.OfCartels()
            : Board.OfCartels(Careers.On(name, profile) ?? [], profile);
        reply.Answer(board.AsCartels(profile.Now));
    }
}
