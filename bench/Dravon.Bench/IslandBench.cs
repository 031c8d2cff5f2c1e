using Dravon.Desktop;

namespace Dravon.Bench;

/// <summary>The fullest home island: building it in the front end, and culling it in a raid.</summary>
static class IslandBench
{
    const int Buildings = 67;

    [Measurement("island-build")]
    static void Measure()
    {
        var data = Directory.CreateTempSubdirectory("dravon-island").FullName;
        GameTypes.Register();
        using (var loop = GameLoop.Headless(new() { Content = [Repository.Content], DataFolder = data }))
        using (new HomeServer(HomeServer.SettingsFor(data, Repository.Content)))
        {
            LogIn(loop);
            var island = FullIsland();
            MeasureBuild(loop, island);
            MeasureCulling(loop, island);
        }

        Directory.Delete(data, recursive: true);
    }

    static void MeasureBuild(LoopSession loop, IslandCards island)
    {
        var builder = LevelBuilder.Instance;
        Finish(loop, builder.LoadIslandAssets(island, isEditorLevel: true));
        List<double> times = [];
        for (var i = 0; i < 20; i++)
        {
            var start = Probe.ThreadNs();
            Build(island, inEditMode: true);
            times.Add((Probe.ThreadNs() - start) / 1e6);
            loop.Step();
        }

        Probe.Report("first_build_ms", times[0]);
        Probe.Report("build_ms", Probe.Median(times));
    }

    static void MeasureCulling(LoopSession loop, IslandCards island)
    {
        var builder = LevelBuilder.Instance;
        Build(island, inEditMode: false);
        loop.Step();

        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>().Transform;
        var culling = new SceneObject("Culling").Add<CullingManager>();
        culling.RegisterBuildings(builder.Route!.GetBuildingsOnRoute()!, builder.Route.CurrentRoute!.Route, island);
        camera.EulerAngles = new Vector3(55, 0, 0);
        var step = 0;

        // As fast as a squad runs.
        void Glide()
        {
            camera.Position = new Vector3(0, 37, Maths.PingPong(step++ * 0.2f, 180) - 110);
            culling.ForceUpdate();
        }

        Probe.Report("culling_us", Probe.Time(Glide, 1800));
        Probe.Report("culling_alloc_bytes", HeartBench.Allocated(() =>
        {
            for (var i = 0; i < 1800; i++)
                Glide();
        }));
    }

    static void LogIn(LoopSession loop)
    {
        var profile = ProfileManager.Instance;
        profile.SetBootFileGroups(["Boot1", "Boot2"]);
        profile.ForceRestart();
        profile.ResetBootFileGroups();
        IslandManager.Instance.Run(profile.WaitForInit());
        loop.StepUntil(() => profile.CurrentLogInStatus == ProfileManager.LogInStatus.Ended);
        DeviceSettings.ApplyTweakSheetProperties();
        GameAssetManager.Instance.LoadGameResources();
        _ = new SceneObject("Marker", typeof(GridAlignment));
    }

    /// <summary>All land open, and every kind of small building at its highest level, over and over.</summary>
    static IslandCards FullIsland()
    {
        var catalog = CardDefinitionManager.Instance.Catalog;
        var home = catalog.CardDefinition<IslandCardDefinition>("islandHome")!;
        var kinds = catalog.CardDefinitions<BuildingCardDefinition>()
            .Where(kind => kind is { Level: > 1, Layout.Length: 1 } && kind.NextLevelDefinition() == null)
            .ToArray();
        var cells = home.Heights.Keys.Where(cell => cell.DistanceTo(home.Center) is > 1 and < 6).Take(Buildings - 1);
        return new IslandCards(
        [
            IslandCards.CreateCard(home.FriendlyID)!, IslandCards.CreateCard(PierPaths.CardID)!,
            .. IslandCards.IslandUnlockSegments().Select(id => IslandCards.CreateCard(id)!),
            Place(catalog.CardDefinition("buildingHQ_10")!, home.Center),
            .. cells.Select((cell, i) => Place(kinds[i % kinds.Length], cell)),
        ]);

        static MetaCard Place(CardDefinition kind, GridLocation cell) =>
            IslandCards.CreateCard(new(kind.FriendlyID, cell.Column, cell.Row, 0), null, kind);
    }

    /// <summary>At once: on a set clock nothing makes it wait.</summary>
    static void Build(IslandCards island, bool inEditMode) => LevelBuilder.Instance.Run(
        LevelBuilder.Instance.BuildLevel(null, island, inEditMode, showPlacementResourceLabels: false));

    static void Finish(LoopSession loop, IEnumerator<Wait?> steps)
    {
        var routine = IslandManager.Instance.Run(steps);
        loop.StepUntil(() => !routine.Running);
    }
}
