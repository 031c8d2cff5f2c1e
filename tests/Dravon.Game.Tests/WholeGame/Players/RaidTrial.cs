using Dravon.Server;
using Reason = Dravon.LevelController.LevelExitReason;

namespace Dravon.Game.Tests;

/// <summary>One raid for the fair player, with a squad of the level that its island is made for.</summary>
/// <param name="Mission">Null for a raid on a captain.</param>
/// <param name="Stage">Counted from 0; for a captain their strength.</param>
sealed record RaidTrial(string? Mission, int Stage, int SquadLevel)
{
    /// <summary>A raid in which nobody is hurt for so long cannot go on.</summary>
    const int StallSeconds = 45;

    /// <summary>How long a raid should last, by the fights on its way.</summary>
    const int LandingSeconds = 18, SecondsPerFight = 20;

    /// <summary>By difficulty, from 1.</summary>
    static readonly int[] SquadLevels = [1, 1, 3, 5, 7, 9, 11, 13, 15, 17, 19, 21, 23, 25, 27, 29];

    public string Name => $"{Mission ?? "captain"}/{Stage}";

    public static IEnumerable<RaidTrial> All(GameData data)
    {
        var tunables = data.Tunables;
        string[] special = [tunables.MissionUID_pvpEnemy, tunables.MissionUID_pvpBaseTest, .. tunables.MissionUID_excludeFilter];
        foreach (var mission in data.Missions.Missions.Where(mission => !special.Contains(mission.Hash)))
        {
            foreach (var (index, stage) in mission.Stages.Index())
                yield return new(mission.Hash, index, LevelFor(stage.SkillLevel));
        }

        foreach (var opponent in data.Opponents)
            yield return new(null, opponent.Strength, LevelFor(opponent.Strength));
    }

    /// <param name="stepSeconds">More than usual is a machine that shows fewer pictures.</param>
    public Outcome Play(int seed, bool careless = false, float stepSeconds = 1f / Clock.Rate)
    {
        using var game = PlayedGame.Start(Prepare);
        Rng.Seed(seed);
        if (Mission == null)
            AttackCaptain(game);
        else if (Stage == 0 && Mission.HasPrefix("isle"))
            AttackFromMap(game, Mission);
        else
            game.StartMission(Mission);

        var (player, missions, combat) = (new FairPlayer(careless), MissionManager.Instance, DravonGameController.Instance);
        var planned = LandingSeconds + SecondsPerFight * combat.GetRouteSections()!.Sum(section => section.AttackInfo.Count);
        var fights = new List<(string? Building, float Start, float Wounds)>();
        var (time, lastHurt, hurt) = (0f, 0f, 0f);
        game.Loop.StepUntil(
            () =>
            {
                player.Step();
                if (Building() != fights.LastOrDefault().Building)
                    fights.Add((Building(), time, missions.Mission_dmgtk));
                if (hurt != missions.Mission_dmgdt + missions.Mission_dmgtk)
                    (hurt, lastHurt) = (missions.Mission_dmgdt + missions.Mission_dmgtk, time);
                return LevelController.LevelExiting || (time += Clock.UnscaledDelta) - lastHurt > StallSeconds;
            },
            int.MaxValue, stepSeconds);

        fights.Add((null, time, missions.Mission_dmgtk));
        var squad = SquadController.Instance.GetSquad();
        var health = squad.Sum(member => member.HealthComponent!.MaxHealth);
        var outcome = new Outcome(
            LevelController.LevelExiting ? LevelController.Instance.ExitReason : null, (int)time,
            planned, missions.Mission_dmgtk / health, squad.Count(member => member.IsDead()),
            [
                .. fights.Zip(fights.Skip(1)).Where(pair => pair.First.Building != null).Select(pair =>
                    $"{pair.First.Building} {pair.Second.Start - pair.First.Start:0} s"
                    + $" {(pair.Second.Wounds - pair.First.Wounds) / health:P0}"),
            ],
            []);
        if (!outcome.Stalled)
            game.WaitUntil(() => LevelController.Instance.ExitResponseValid, "the server's verdict");
        return outcome with { Problems = game.Problems };

        string? Building() => combat.GetActiveBuilding(nullIfDestroyed: true).Alive?.BuildingCardFriendlyID;
    }

    static int LevelFor(int difficulty) => SquadLevels[Math.Clamp(difficulty, 1, SquadLevels.Length) - 1];

    /// <summary>By way of a revenge, so that the captain is the one who was meant.</summary>
    static void AttackCaptain(PlayedGame game)
    {
        game.WaitForFrontEnd();
        MenuController.TransitionToMode(MenuModes.PvpBattleLog);
        game.Run("""
            wait 2
            tap "Button: Revenge"
            wait 5
            tap "Button: Attack"
            """);
        game.WaitForMission();
    }

    /// <summary>One stage of every isle is played from end to end of its road.</summary>
    static void AttackFromMap(PlayedGame game, string isle)
    {
        game.OnTheMap().Inspect(isle);
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
    }

    void Prepare(PlayerProfile player)
    {
        PreparedPlayers.Raider(player, SquadLevel);
        player.Seed(1);
        player.Give(Commodities.Gem, 1000);
        SeaMapSteps.UncoverAll(player);
        player.FindByFID("buildingHQ_8")!.FID = "buildingHQ_10";
        foreach (var other in player.Data.Missions.Missions.Where(other => other.Hash.HasPrefix("isle")))
            player.MissionStat(other.Hash).TotalWon = 1;
        if (Mission != null)
            player.MissionStat(Mission).BeginStage(Stage);
        else
            Rivalry.Log(player.World.Draw(Stage, player.NewChance()), attack: false, player.Now.AddDays(-1), player);
    }

    /// <param name="End">Null if the raid stalled.</param>
    /// <param name="Planned">The seconds that it should last.</param>
    /// <param name="Wounds">The share of the squad's health that it cost.</param>
    /// <param name="Fallen">Members.</param>
    /// <param name="Fights">Each building with its seconds and its share of the wounds.</param>
    public sealed record Outcome(
        Reason? End, int Seconds, int Planned, float Wounds, int Fallen, IReadOnlyList<string> Fights,
        IReadOnlyList<string> Problems)
    {
        public bool Won => End == Reason.MissionComplete;

        public bool Stalled => End == null;

        public override string ToString() =>
            $"{End?.ToString() ?? "stalled"} after {Seconds} s of {Planned}, wounds {Wounds:P0}, {Fallen} fallen"
            + $"\n    {string.Join(", ", Fights)}";
    }
}
