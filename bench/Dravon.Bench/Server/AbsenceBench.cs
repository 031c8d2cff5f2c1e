using Dravon.Server;

namespace Dravon.Bench;

/// <summary>What the first command after a month away costs, with something to catch up for every feature.</summary>
static class AbsenceBench
{
    const int Players = 15;

    static readonly TimeSpan Month = TimeSpan.FromDays(31);

    [Measurement("absence")]
    static void Run()
    {
        using var bench = new Workbench();
        var clock = new TestClock();
        using var server = new LocalServer(Workbench.Settings(bench.Folder) with { Clock = clock });
        var times = new List<double>();
        for (var player = 0; player < Players; player++)
        {
            var client = BenchClient.Direct(server.Access, server.Game);
            client.CreateProfile();
            server.Game.Edit(client.Profile, Prepare);
            client.Send("PvPHeartBeat");

            clock.Advance(Month);
            var start = Probe.ThreadNs();
            client.Send("PvPHeartBeat");
            times.Add((Probe.ThreadNs() - start) / 1e6);
            server.Game.Edit(client.Profile, DemandNews);
        }

        Probe.Report("first_ms", times[0]);
        Probe.Report("median_ms", Probe.Median(times));
    }

    static void Prepare(PlayerProfile player)
    {
        PreparedPlayers.Veteran(player);
        CartelMembership.Enter(player, "cartel0");
        foreach (var definition in player.Data.Definitions.CardDefinitions<RBaseCardDefinition>())
        {
            var card = player.Add(definition.FriendlyID);
            player.State<ResourceBases>().Occupy(card, player);
            ResourceBases.Capture(card, player);
        }

        foreach (var counter in (string[])[Commodities.Gold, Commodities.XP, "commodityWinBattle"])
            player.Give(counter, 100, PlayerProfile.Source.PvP);
    }

    static void DemandNews(PlayerProfile player)
    {
        if (player.BattleLog.Count == 0 || player.Context.Cards(CardTypes.RBase).All(ResourceBases.IsHeld))
            throw new InvalidDataException("The month has passed without raids, or no base was lost.");
    }
}
