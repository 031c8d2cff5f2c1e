using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>A dozen pictures a second of one kind of building, alone on an island, to see how it fights.</summary>
/// <remarks>
/// HANDS=still stands under fire, SECONDS=20 films for longer, and SKIP=15 begins so much later. MISSION=boss1 goes to the
/// building where it really stands.
/// </remarks>
static class FilmBench
{
    const int PicturesASecond = 12;

    static readonly float Skipped = Setting("SKIP", 0), Seconds = Setting("SECONDS", 9);

    /// <param name="cards">A building and what it is equipped with: buildingBunkerVcle_4+attributeVehTank_5.</param>
    [Measurement("film")]
    static void Run(string cards)
    {
        GameTypes.Register();
        using var game = PlayedGame.Start(
            player => PreparedPlayers.Raider(player, squadLevel: 5), pictures: true,
            options: new() { Content = [Repository.Content, Repository.Samples], PictureSize = (540, 960) });
        Rng.Seed(Workbench.ReportSeed());
        var building = cards.Split('+')[0];
        var mission = Environment.GetEnvironmentVariable("MISSION");
        if (mission == null)
            LoneBuilding.Furnish(building, cards.Split('+')[1..]);
        game.StartMission(mission ?? LoneBuilding.Isle);

        var hand = Environment.GetEnvironmentVariable("HANDS") == "still" ? Reflexes.Still : Reflexes.Average;
        var player = new FairPlayer(hand with { LeadsAfter = float.MaxValue }); // skills would cover what is to be seen
        var (time, pictures) = (0f, 0);
        while (time < Skipped + Seconds && !LevelController.LevelExiting)
        {
            player.Step();
            foreach (var member in SquadController.Instance.GetSquad())
                member.HealthComponent!.SetFullHealth(member.HealthComponent.MaxHealth, member.HealthComponent.MaxHealth);
            var fights = DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: true).Alive?.BuildingCardFriendlyID == building
                && CameraManager.Instance.IsSettledInShooterMode(0.25f);
            if (fights && (time += Clock.Delta) > Skipped + pictures / (float)PicturesASecond)
                game.Driver.Screenshot($"film-{building}-{pictures++:000}.png");
            else
                game.Loop.Step();
        }

        Probe.Report("pictures", pictures);
        Probe.Report("wounds", MissionManager.Instance.Mission_dmgtk);
    }

    static float Setting(string name, float usual) =>
        float.TryParse(Environment.GetEnvironmentVariable(name), out var value) ? value : usual;
}
