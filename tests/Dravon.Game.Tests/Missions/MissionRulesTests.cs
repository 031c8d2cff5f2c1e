/*
 * Covers the rules around a mission: who is taken along, how hits are scored and recorded, and how
 * lines of requirements, decks and targets are read. A test that needs a running mission calls
 * Proceed, which requests it from the connected game and returns it once it is active. The
 * Register methods then add to that mission, and its scores or end data are read afterwards. The
 * remaining tests call the rules directly.
 */
using static Dravon.MissionRequirementSet;

namespace Dravon.Game.Tests;

/// <summary>Who goes on a mission, and what is counted and reported of it.</summary>
public sealed class MissionRulesTests : IDisposable
{
    readonly ConnectedGame game = new();

    /// <summary>
    /// The barracks are validated before a test runs, because the tests rely on finding Boat with
    /// its members assigned.
    /// </summary>
    public MissionRulesTests() => game.Succeed(SquadManager.Instance.ValidateBarracksCards);

    static MissionManager Missions => MissionManager.Instance;

    MetaCard Boat => game.Profile.FindCard(SquadManager.DefaultBarracksID())!;

    public void Dispose() => game.Dispose();

    MissionInstance Proceed(string missionUID)
    {
        game.Succeed(done => Missions.RequestProceedMission(missionUID, done));
        return MissionManager.ActiveMissionInstance!;
    }

    [Fact]
    public void An_unknown_mission_is_an_error_and_leaves_none_active()
    {
        using var log = new LogWatch();
        bool? failed = null;

        Missions.RequestProceedMission("nowhere", error => failed = error);

        // The callback receives an error flag, so true means failure; null would mean that it was
        // never called.
        Assert.Equal((true, null), (failed, MissionManager.ActiveMissionInstance));
        Assert.Contains("nowhere", Assert.Single(log.Problems));
    }

    [Fact]
    public void The_active_bank_goes_and_only_those_on_gold_squares_are_stronger()
    {
        var plain = Squad(Proceed("tut1"));
        var members = Boat.AssignedIIDs!;
        (Boat.Value, Boat.Buffs) = (1, [2]);
        // Value 1 selects the second bank, which starts right behind the first members. The id
        // "sold" fits no card and is left out, yet its seat still counts: members[3] stays second
        // in the bank and gets the buff of 2, which would otherwise fall to members[0].
        Boat.AssignedIIDs = [.. members, "sold", members[3], members[0]];

        var squad = Squad(Proceed("tut1"));

        Assert.Equal([members[3], members[0]], Missions.SelectedSquadCards.Select(card => card.IID));
        var gilded = (int)(plain[3].HPMax * MetaConstsManager.MetaConsts.GoldSquadHPBoost);
        Assert.Equal([gilded, plain[0].HPMax], squad.Select(card => card.HPMax));
        Assert.Equal(squad.Sum(card => card.HPMax), SquadManager.Instance.TotalSquadHP);

        static List<EnemyCard> Squad(MissionInstance mission) =>
            [.. mission.MissionDecks.GetEnemyDeck("squad")!.EnemyCards];
    }

    [Fact]
    public void The_record_of_the_end_holds_each_building_once_and_the_colours_in_the_servers_order()
    {
        var mission = Proceed("isle14");
        var (headquarters, wall, gun) = (Building("buildingHQ"), Building("buildingWall"), Building("buildingGunCoil"));
        Missions.RegisterAbsBuildingAmmoPercent(gun.IID, 62.9f);
        // These are the wall's health values after each hit. Each call adds all that is missing
        // from 1000 by then, not just the new loss, cut to a whole number: 400, 800, 999 (from
        // 999.6) and 1000.
        foreach (var health in (float[])[600, 200, 0.4f, 0])
            Missions.RegisterBuildingHit(wall.IID, 1000, health, "PURPLE");
        Missions.RegisterBuildingHit(headquarters.IID, 1000, 430, "no colour");
        Missions.RegisterTroopHit(12.9f, "YELLOW", "BLUE", "notOnThisIsland", isKill: true);

        var end = Missions.BuildMissionEndData(won: false);

        // One entry for each building, however often it was hit, in the order of the first hits.
        // The gun was only registered with its ammunition, so it comes last although it was first,
        // and the unknown building of the troop hit adds no entry.
        Assert.Equal([wall.GridX, headquarters.GridX, gun.GridX], end.X!);
        Assert.Equal([100, 57, 0], end.P!);
        Assert.Equal((57, 0, 62), (end.H, end.Kh, end.A![2]));
        // The wall is counted as destroyed once, though its health is reported as 0.4 and then as
        // 0.
        Assert.Equal([0, 1, 0, 0, 0], end.Kb!);
        Assert.Equal([0, 0, 0, 0, 400 + 800 + 999 + 1000], end.Db!);
        // A troop hit names two colours: its damage, 12.9 cut to 12, and its kill land in
        // different slots.
        Assert.Equal([0, 0, 0, 12, 0], end.Dt!);
        Assert.Equal([0, 0, 1, 0, 0], end.Kt!);

        MetaCard Building(string kind) => mission.IslandCards!.Buildings.First(card => card.FID.HasPrefix(kind));
    }

    [Fact]
    public void Each_threshold_is_a_star_and_each_midpoint_half_a_star()
    {
        // The results count half stars. The midpoints between 0, 40, 70 and 100 are 20, 55 and 85,
        // so 55 gives 3 while 54 stays at 2.
        MetaConstsManager.MetaConsts.DamageToStars = [40, 70, 100];

        Assert.Equal(
            [6, 5, 4, 4, 3, 2, 2, 1, 0],
            new[] { 100, 85, 84, 70, 55, 54, 40, 20, 19 }.Select(MissionManager.DamageToStars));
    }

    [Fact]
    public void A_civilian_costs_the_multiplier_that_special_targets_have_built()
    {
        var mission = Proceed("tut1");
        HitBonus[] hits = [HitBonus.SpecialTarget, HitBonus.SpecialTarget, HitBonus.SpecialTarget | HitBonus.Civilian];

        // Nothing is registered yet, because Select is lazy: the ToList in the first check runs
        // the three hits. That check must stay ahead of those on Sm and the crew's score, and
        // enumerating scores again would register the hits a second time.
        var scores = hits.Select(bonus => Missions.RegisterScoreReward(
            new HitInfo { HitBonus = bonus, ScoreReward = 10, AttackSource = Weapon.AttackSource.Crew_Slot0 }));

        Assert.Equal([20, 30, 10], scores.ToList());
        // The third hit first raises the multiplier to 4 and then, as a civilian, drops it to 1,
        // which is why it scores only 10 * 1.
        Assert.Equal([1, 2, 3, 4, 1], mission.Sm);
        Assert.Equal(60, Missions.ScoreReward_Crew0);
    }

    [Fact]
    public void Requirements_are_read_tested_and_told_and_bad_ones_are_dropped()
    {
        var squad = SquadCards(Boat.IID);
        // A null Met stands for a line that is dropped, because of an unsupported operator, a
        // missing number or an unknown name. Upper and lower case matter for a rarity (rare is
        // dropped) but not for an attack colour (purple and RED are read).
        var first = squad[0].CardDef.BaseID;
        (string Line, bool? Met)[] cases =
        [
            ("barrackRank>=1", true), (" barrackRank >= 3", false), ("barrackRank!=1", false), ("barrackRank<=1", true),
            ("barrackRarity<=Epic", true), ("barrackRarity=Legendary", false),
            ("barrackAttack!=purple", true), ("barrackAttack=RED", false),
            ($"barrackContains={first}", true), ($"barrackContains!={first}", false),
            ("barrackRank>3", null), ("barrackRank=x", null), ("barrackAttack>=RED", null),
            ("barrackRarity=rare", null),
            ("barrackContains=nobody", null), ("=", null),
        ];

        foreach (var (line, met) in cases)
        {
            var set = new MissionRequirementSet([line]);
            // A dropped line leaves the set empty, so the pattern for exactly one state fails and
            // gives null. The line is compared with itself only to name the case in a failure
            // message.
            Assert.Equal((line, met), (line, set.GetCurrentState_Barrack(squad) is [var state] ? state.Met : null));
            // With nobody aboard, an empty set is met, but each requirement that was kept is
            // unmet, even one with !=.
            Assert.Equal(met == null, set.GetAreMet_Barrack([]));
            Assert.DoesNotContain(set.GetCurrentState_Barrack(squad), state => state.Text.Contains('<'));
        }

        // Until the wanted member is aboard, nobody else may take a seat.
        var wanted = new MissionRequirementSet([$"barrackContains={first}"]);
        Assert.Equal(
            [false, true, true],
            [
                wanted.GetIsValidBarrackCard(squad[1], squad[2..]), wanted.GetIsValidBarrackCard(squad[0], squad[2..]),
                wanted.GetIsValidBarrackCard(squad[1], squad[..1]),
            ]);
    }

    [Fact]
    public void Every_requirement_of_the_shipped_stages_is_understood()
    {
        var lines = MetaMissionsGlobalManager.Missions
            .SelectMany(mission => mission.Stages.SelectMany(stage => stage.SquadReq))
            .ToList();

        // Without this check the next one would also pass if no lines were found at all.
        Assert.NotEmpty(lines);
        // Lines that cannot be read are dropped from the set, so equal counts mean that each one
        // was understood.
        Assert.Equal(lines.Count, new MissionRequirementSet(lines).RequirementItems.Count);
    }

    [Fact]
    public void An_older_stage_imports_its_decks_and_reads_its_targets()
    {
        using var log = new LogWatch();

        var decks = RuntimeMissionStage.BuildDeckDefinitions(
            ["import:setJet", "import:setLost", "deck:own", "enemy:a"], "enemy");
        var targets =
            RuntimeMissionStage.BuildTargetCriteria(["MaxBullets:5", "MaxBullets:7", "MinAccuracy:x", "Luck:1"]);

        // An import brings in the deck under its own name, not the set's; a set that is not found
        // is logged and passed over, and reading goes on with the next line.
        Assert.Equal(["jet_PUR", "own"], decks.Keys);
        Assert.Equal(["ERROR - FAILED TO IMPORT DECK : setLost"], log.Problems);
        // The later MaxBullets replaces the earlier one. A value that is no number and an unknown
        // criterion are both dropped, and neither adds to the one problem logged above.
        Assert.Equal(new(MetaMissionTarget_CriteriaNames.MaxBullets, 7), Assert.Single(targets));
    }
}
