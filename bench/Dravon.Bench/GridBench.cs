using Dravon.Desktop;

namespace Dravon.Bench;

/// <summary>A crowded home island: what its routes cost to find and to light, and what it costs at rest.</summary>
static class GridBench
{
    const int Buildings = 67;
    const int LitCells = 50;

    static readonly string[] Kinds =
        ["GoldMine", "GoldVault", "OilPump", "OilTank", "ElixirVat", "GuardKiln", "GunKettle", "BoostGuard", "Wall"];

    [Measurement("grid")]
    static void Measure()
    {
        using var bench = new Workbench();
        GameTypes.Register();
        using var loop = GameLoop.Headless(new() { Content = [Workbench.Content], DataFolder = bench.Folder });
        using var server = new HomeServer(HomeServer.SettingsFor(bench.Folder, Workbench.Content), Workbench.Data);
        ArgumentNullException.ThrowIfNull(server.Server); // waits until it has started
        var marker = new SceneObject("Marker").Add<GridAlignment>();
        LogIn(loop, marker);
        var idle = Probe.Time(() => loop.Step(), 2000);
        var idleBytes = HeartBench.Allocated(() => loop.Step(600));

        var builder = LevelBuilder.Instance;
        var cards = Build(loop, builder, marker);
        Probe.Report("rest_step_us", Probe.Time(() => loop.Step(), 2000) - idle);
        Probe.Report("rest_alloc_bytes", (HeartBench.Allocated(() => loop.Step(600)) - idleBytes) / 600);
        Probe.Report("six_routes_us", Probe.Time(() => builder.CreateDefaultRoute(cards), 50));

        var routes = builder.Route!;
        Probe.Report("shuffle_us", Probe.Time(() => routes.ShufflePierRoute(0, rBase: false, cards), 50));

        routes.StoreRoute(3, [.. builder.GetGrid!.AllCells.Take(LitCells).Select(cell => cell.Location)], cards);
        Probe.Report("light_route_us", Probe.Time(Light, 2000));
        Probe.Report("light_route_alloc_bytes", HeartBench.Allocated(Light));

        void Light() => routes.DisplayRouteCellMarkers(Clock.Now);
    }

    static void LogIn(LoopSession loop, Script runner)
    {
        var profile = ProfileManager.Instance;
        profile.SetBootFileGroups(["Boot1", "Boot2"]);
        profile.ForceRestart();
        profile.ResetBootFileGroups();
        runner.Run(profile.WaitForInit());
        if (!loop.StepUntil(() => profile.CurrentLogInStatus == ProfileManager.LogInStatus.Ended))
            throw new InvalidOperationException($"No login: {profile.CurrentLogInStatus}");
    }

    static IslandCards Build(LoopSession loop, LevelBuilder builder, GridAlignment marker)
    {
        var owned = ProfileManager.Instance.GetCards();
        owned.RemoveAll(card => card.Type == CardTypes.Placement || card.FID.HasPrefix("buildingGuard"));
        owned.AddRange(IslandCards.IslandUnlockSegments().Append(PierPaths.CardID).Select(NewCard));
        foreach (var (i, hex) in Hex.InnerOuterRing(new GridLocation(10, 6).ToHex(), 2, 5).Take(Buildings - 1).Index())
        {
            owned.Add(NewCard($"building{Kinds[i % Kinds.Length]}_5"));
            (owned[^1].GridY, owned[^1].GridX) = hex.ToGridLocation();
            owned[^1].A = [0];
        }

        ProfileManager.Instance.CardsDirty = true;
        MapEditorManager.Instance.SetMapEditorEnabled(true);
        var cards = MapEditorManager.Instance.EditorIslandCards()!;
        var loading = marker.Run(builder.LoadIslandAssets(cards, isEditorLevel: true));
        loop.StepUntil(() => !loading.Running);
        marker.Run(builder.BuildLevel(marker.Host, null, cards, inEditMode: true, showPlacementResourceLabels: false));
        return cards;

        static MetaCard NewCard(string id) => new() { FID = id, IID = MetaID.DebugFreeID() };
    }
}
