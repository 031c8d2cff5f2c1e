using Dravon.Server;

namespace Dravon.Bench;

/// <summary>
/// How long a small command takes, from its making until its reply is open, with its change on the disk.
/// </summary>
static class ServerBench
{
    const int Cards = 500;

    [Measurement("server")]
    static void Run()
    {
        using var bench = new Workbench();
        using var server = new LocalServer(Workbench.Settings(bench.Folder));
        var client = BenchClient.OverHttp(server.Access);
        client.CreateProfile();

        string[][] orders = [];
        server.Game.Edit(client.Profile, profile =>
        {
            var tree = profile.FindByFID("placementPalm_0")!;
            while (profile.Cards.Count < Cards)
                profile.Add(new MetaCard(tree) { IID = MetaID.None });

            var barrack = profile.FindByFID("barrackTutorial_0_0")!;
            var squad = barrack.AssignedIIDs!.Select(id => id.ToString()).ToArray();
            orders = [[barrack.IID, .. squad.Reverse()], [barrack.IID, .. squad]];
        });

        client.Send("PvPHeartBeat"); // a new player's first command also brings what has happened since
        var turn = 0;
        CommandProbe.Run(
            () =>
            {
                if (client.Send("AssignIIDs", ids: orders[turn++ % 2])
                    is not [_, { Kind: MetaMessageResponseID.ResponseCard }])
                    throw new InvalidDataException("The command changed no card.");
            },
            "dravon-FULL");
    }
}
