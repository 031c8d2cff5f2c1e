using Dravon.Server;
using Reason = Dravon.LevelController.LevelExitReason;

namespace Dravon.Game.Tests;

/// <summary>One raid for the fair player, with a squad of the level that its island is made for.</summary>
/// <param name="Mission">Null for a raid on a captain.</param>
/// <param name="Stage">Counted from 0; for a captain their strength.</param>
/// <param name="Pier">Counted from 0; for a captain the island, of those of their strength.</param>
sealed record RaidTrial(string? Mission, int Stage, int SquadLevel, int Pier = 0)
{
    /// <summary>A raid in which nobody is hurt for so long cannot go on.</summary>
    const int StallSeconds = 45;

    const int PicturesASecond = 12, FilmSeconds = 9;

    /// <summary>How long a raid should last, by the fights on its way.</summary>
    const int LandingSeconds = 18, SecondsPerFight = 20;

    /// <summary>By difficulty, from 1.</summary>
    static readonly int[] SquadLevels = [1, 1, 3, 5, 7, 9, 11, 13, 15, 17, 19, 21, 23, 25, 27, 29];

    public string Name => $"{Mission ?? "captain"}/{Stage}{(Pier > 0 ? $"/{Pier}" : "")}";

    /// <param name="pier">Only isles that have it, if it is not the first.</param>
    public static IEnumerable<RaidTrial> All(GameData data, int pier = 0)
    {
        var tunables = data.Tunables;
        string[] special = [tunables.MissionUID_pvpEnemy, tunables.MissionUID_pvpBaseTest, .. tunables.MissionUID_excludeFilter];
        foreach (var mission in data.Missions.Missions.Where(mission => !special.Contains(mission.Hash)))
        {
            foreach (var (index, stage) in mission.Stages.Index())
            {
                if (pier == 0 || (IsIsle(mission.Hash) && stage.NumPathBuildings(pier) > 0))
                    yield return new(mission.Hash, index, LevelFor(stage.SkillLevel), pier);
            }
        }

        if (pier > 0)
            yield break;

        foreach (var opponent in data.Opponents)
        {
            for (var island = 0; island < opponent.Islands.Length; island++)
                yield return new(null, opponent.Strength, LevelFor(opponent.Strength), island);
        }
    }

    /// <returns>A game in which the raid has begun.</returns>
    public PlayedGame Land(int seed, bool pictures = false)
    {
        var game = PlayedGame.Start(player => Prepare(player, seed), pictures);
        Rng.Seed(seed);
        if (Mission == null)
            AttackCaptain(game);
        else if (IsIsle(Mission))
            AttackFromMap(game, Mission);
        else
            game.StartMission(Mission);
        return game;
    }

    /// <param name="reflexes">An attentive player's, if not named.</param>
    /// <param name="stepSeconds">More than usual is a machine that shows fewer pictures.</param>
    /// <param name="filmed">Takes a dozen pictures a second at buildings whose id contains this.</param>
    public Outcome Play(
        int seed, Reflexes? reflexes = null, float stepSeconds = 1f / Clock.Rate, string? filmed = null)
    {
        using var game = Land(seed, pictures: filmed != null);
        var (player, missions, combat) = (new FairPlayer(reflexes), MissionManager.Instance, DravonGameController.Instance);
        var planned = LandingSeconds + SecondsPerFight * combat.GetRouteSections()!.Sum(section => section.AttackInfo.Count);
        var witness = new HurtWitness();
        var fights = new List<(BuildingController Building, string Name, float Seconds, float Wounds, float FirstShot, float Machine)>();
        var (time, lastHurt, hurt) = (0f, 0f, 0f);
        game.Loop.StepUntil(
            () =>
            {
                player.Step();
                witness.Step();
                if (hurt != missions.Mission_dmgdt + missions.Mission_dmgtk)
                {
                    if (fights.Count > 0)
                        fights[^1] = fights[^1] with { Wounds = missions.Mission_dmgtk };
                    (hurt, lastHurt) = (missions.Mission_dmgdt + missions.Mission_dmgtk, time);
                }

                if (Attacked().Alive is { } building)
                {
                    if (fights.LastOrDefault().Building != building)
                        fights.Add((building, building.BuildingCardFriendlyID ?? "", 0, missions.Mission_dmgtk, 0, 0));
                    fights[^1] = fights[^1] with { Seconds = fights[^1].Seconds + Clock.Delta };
                    if (fights[^1].FirstShot == 0 && ProjectileManager.Instance.EnemyProjectiles.Count > 0)
                        fights[^1] = fights[^1] with { FirstShot = fights[^1].Seconds };
                    if (AMechStands())
                        fights[^1] = fights[^1] with { Machine = fights[^1].Machine + Clock.Delta };
                    Film(building, fights[^1].Seconds);
                }

                return LevelController.LevelExiting || (time += Clock.UnscaledDelta) - lastHurt > StallSeconds;
            },
            int.MaxValue, stepSeconds);

        var squad = SquadController.Instance.GetSquad();
        var health = squad.Sum(member => member.HealthComponent!.MaxHealth);
        var outcome = new Outcome(
            LevelController.LevelExiting ? LevelController.Instance.ExitReason : null, (int)time,
            planned, missions.Mission_dmgtk / health, squad.Count(member => member.IsDead()),
            witness,
            [
                .. fights.Select((fight, i) => new Fight(
                    fight.Name, fight.Seconds, (fight.Wounds - (i > 0 ? fights[i - 1].Wounds : 0)) / health,
                    fight.FirstShot, fight.Machine)),
            ],
            []);
        if (!outcome.Stalled)
            game.WaitUntil(() => LevelController.Instance.ExitResponseValid, "the server's verdict");
        return outcome with { Problems = game.Problems };

        void Film(BuildingController building, float second)
        {
            if (filmed != null && second < FilmSeconds && building.BuildingCardFriendlyID?.Contains(filmed) == true
                && (int)(second * PicturesASecond) != (int)((second - Clock.Delta) * PicturesASecond))
                game.Driver.Screenshot($"{Name.Replace('/', '-')}-{fights.Count}-{building.BuildingCardFriendlyID}-{second:00.00}.png");
        }

        // From the moment in which both sides may fire until it falls.
        BuildingController? Attacked() => combat.GetMode() == DravonGameController.GameMode.SectionPlay
            && CameraManager.Instance.IsSettledInShooterMode(0.25f)
            && combat.GetActiveBuilding(nullIfDestroyed: true).Alive is { } attacked && !attacked.IsBuildingDead()
            ? attacked
            : null;
    }

    static bool AMechStands() => EnemyManager.Instance.EnemyList.OfType<EnemyBaseController>()
        .Any(enemy => enemy.Alive?.AiBrain.Alive is { IsDead: false, OkToDamage: true } brain
            && brain.FindAIAction("mechbossdeath") != null);

    static bool IsIsle(string mission) => mission.HasPrefix("isle");

    static int LevelFor(int difficulty) => SquadLevels[Math.Clamp(difficulty, 1, SquadLevels.Length) - 1];

    /// <summary>By way of a revenge, so that the captain is the one who was meant.</summary>
    public static void AttackCaptain(PlayedGame game)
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

    /// <summary>By the player's own road: a mission that is started directly lands at the pier nearest to the viewer.</summary>
    void AttackFromMap(PlayedGame game, string isle)
    {
        game.OnTheMap().Inspect(isle);
        if (Pier > 0)
            game.ChoosePier(Pier);
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
    }

    void Prepare(PlayerProfile player, int seed)
    {
        PreparedPlayers.Raider(player, SquadLevel);
        var rank = RivalIsland.SkillRank(2 * SquadLevel); // the captain is about twice as far as the squad
        player.Grant([$"{AttributeCardDefinition.Grit}_{rank}", $"{AttributeCardDefinition.Aim}_{rank}"]);
        player.Seed(Mission == null ? (ulong)seed : 1); // each captain has turned the island another way
        player.Give(Commodities.Gem, 1000);
        PreparedPlayers.UncoverSea(player);
        player.FindByFID("buildingHQ_8")!.FID = "buildingHQ_16"; // opens every stage
        foreach (var other in player.Data.Missions.Missions.Where(other => other.Hash.HasPrefix("isle")))
            player.MissionStat(other.Hash).TotalWon = 1;
        if (Mission != null)
        {
            // Where the stages begin anew each week, only this week's count.
            player.Data.Missions.Find(Mission)!.BringIntoCycle(player.MissionStat(Mission), player.Now);
            player.MissionStat(Mission).BeginStage(Stage);
        }
        else
        {
            var captain = player.World.Draw(
                Stage, player.NewChance(), other => other.Island == other.Base.Islands.ElementAtOrDefault(Pier));
            Rivalry.Log(captain, attack: false, player.Now.AddDays(-1), player);
        }
    }

    /// <param name="End">Null if the raid stalled.</param>
    /// <param name="Planned">The seconds that it should last.</param>
    /// <param name="Wounds">The share of the squad's health that it cost.</param>
    /// <param name="Fallen">Members.</param>
    public sealed record Outcome(
        Reason? End, int Seconds, int Planned, float Wounds, int Fallen, HurtWitness Witness,
        IReadOnlyList<Fight> Fights, IReadOnlyList<string> Problems)
    {
        public bool Won => End == Reason.MissionComplete;

        public bool Stalled => End == null;

        public override string ToString() =>
            $"{End?.ToString() ?? "stalled"} after {Seconds} s of {Planned}, wounds {Wounds:P0}, {Fallen} fallen"
            + $"\n    {string.Join(", ", Fights)}";
    }

    /// <param name="Building">The id of its card.</param>
    /// <param name="Wounds">The share of the squad's health that it cost.</param>
    /// <param name="FirstShot">The second in which an enemy's first shot was in the air; 0 if none ever was.</param>
    /// <param name="Machine">The seconds that a headquarters' machine stood.</param>
    public readonly record struct Fight(string Building, float Seconds, float Wounds, float FirstShot, float Machine)
    {
        public override string ToString() =>
            $"{Building} {Seconds:0} s {Wounds:P0} from {FirstShot:0.0} s{(Machine > 0 ? $" (machine {Machine:0} s)" : "")}";
    }
}
