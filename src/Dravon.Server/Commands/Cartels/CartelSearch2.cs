namespace Dravon.Server;

/// <summary>Finds the cartels whose names hold a text, the closest first.</summary>
sealed class CartelSearch2 : Command
{
    const int MostResults = 50;

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var wanted = request.PlayerText(0)?.Trim() ?? "";
        Answer(request, reply, profile.Cartels()
            .Where(cartel => cartel.Name!.Text.Contains(wanted, StringComparison.OrdinalIgnoreCase))
            .OrderBy(cartel => cartel.Name!.Text.Length));
    }

    /// <summary>Sends as many as the request asks for.</summary>
    internal static void Answer(Request request, Reply reply, IEnumerable<MetaCartel> cartels) =>
        reply.Send(new CardMessageResponseCartelOverview
        {
            CID = MetaMessageResponseID.ResponseCartelOverview,
            Cartels = [.. cartels.Take(Math.Min(request.Ints.FirstOrDefault(), MostResults))],
        });
}
