namespace Dravon.Server;

/// <summary>
/// Players at known points of the game, for tests, benches and <c>tools/player</c>. Each is made from a new profile
/// by the rules that the commands apply, with the waiting left out and the prices paid by a benefactor.
/// </summary>
public static class PreparedPlayers
{
    const int Plenty = 50_000_000;

    static readonly string[] Purse =
    [
        Commodities.Gold, Commodities.Oil, Commodities.Elixir, Commodities.XP, .. Commodities.Medals,
    ];

    public static IReadOnlyDictionary<string, Action<PlayerProfile>> ByName { get; } =
        new Dictionary<string, Action<PlayerProfile>>
        {
            ["lessons-done"] = LessonsDone,
            ["captain"] = Captain,
            ["veteran"] = Veteran,
            ["explorer"] = Explorer,
            ["governor"] = Governor,
            ["admiral"] = Admiral,
        };

    /// <summary>Town Hut 2, a gun, a mine and a vault, two builders; the four lessons are won, nothing else.</summary>
    public static void LessonsDone(PlayerProfile player)
    {
        Grow(player, strength: 1, hqLevel: 2, captainLevel: 3, builders: 2);
        Win(player, "tut1", "tut2", "tut3", "tutD");
        Settle(player, gems: 50, medals: 20);
        MarkDone(
            player,
            "firstPlay", "buildTurretOnPath", "playMission2_1", "enterName_1", "upgradeTurret", "playMission3_1",
            "secondBuilder_1", "buildMine_1", "buildStorage_1", "playMissionD_1", "quests_1", "upgradeHQ_1");
    }

    /// <summary>Town Hut 4, the Carrier, a dozen members at level 8; the boot camp and the tutorial are behind.</summary>
    public static void Captain(PlayerProfile player)
    {
        Grow(player, strength: 4, hqLevel: 4, captainLevel: 12, builders: 3);
        Campaign(player, members: 12, squadLevel: 8);
        Settle(player, gems: 600, medals: 400);
    }

    /// <summary>Town Hut 8 on a full island, two dozen members at level 18.</summary>
    public static void Veteran(PlayerProfile player)
    {
        Grow(player, strength: 8, hqLevel: 8, captainLevel: 28, builders: 4);
        Campaign(player, members: 24, squadLevel: 18);
        Settle(player, gems: 3000, medals: 5000);
    }

    /// <summary>A veteran to whom every isle is open, each at its first stage, and who has paid for the whole sea.</summary>
    public static void Explorer(PlayerProfile player)
    {
        Veteran(player);
        UncoverSea(player);
        foreach (var isle in player.Data.Missions.Missions.Where(mission => mission.Hash.HasPrefix("isle")))
            player.MissionStat(isle.Hash).TotalWon = 1;
    }

    /// <summary>An explorer who holds a resource base.</summary>
    public static void Governor(PlayerProfile player)
    {
        Explorer(player);
        var held = player.Add("rbaseGold1");
        player.State<ResourceBases>().Occupy(held, player);
        ResourceBases.Capture(held, player);
    }

    /// <summary>
    /// Everything is built, studied, won, uncovered and at its last level, the stores are full, and the cartel's boss
    /// can be fought.
    /// </summary>
    public static void Admiral(PlayerProfile player)
    {
        var (data, rules) = (player.Data, player.Context);
        Grow(player, strength: 10, hqLevel: 10, captainLevel: 60, builders: 5);
        BuildTheRest(player);
        Campaign(player, members: 30, squadLevel: 30);
        Win(player, [.. data.Missions.Missions.Where(mission => !mission.IsRaidMission).Select(mission => mission.Hash)]);
        foreach (var type in (string[])[CardTypes.Building, CardTypes.Attribute, CardTypes.Barrack])
        {
            foreach (var card in rules.Cards(type))
                RaiseToTheTop(player, card);
        }

        player.FindByFID(QuestItem.Logbook)!.Collection = [.. data.Quests.Select(quest => quest.UID)];
        Settle(player, gems: 20_000, medals: 1_000_000);
        foreach (var commodity in Purse)
        {
            if (rules.StorageCapacity(commodity) is { } capacity)
                player.FindByFID(commodity)!.Value = capacity;
        }

        UncoverSea(player);
        Enlist(player, "cartel0");
    }

    /// <summary>A veteran's island, but only the first four members, at this level.</summary>
    public static void Raider(PlayerProfile player, int squadLevel)
    {
        Grow(player, strength: 8, hqLevel: 8, captainLevel: 28, builders: 4);
        Campaign(player, members: 4, squadLevel);
        Settle(player, gems: 50, medals: 20);
    }

    /// <summary>Takes all the clouds off the map.</summary>
    public static void UncoverSea(PlayerProfile player)
    {
        var cells = Enumerable.Range(0, 15 * 15).Select(cell => new GridLocation(cell / 15, cell % 15))
            .Where(cell => player.Data.SeaMap.PlaneLevelFor(cell) > 0)
            .ToList();
        var uncovered = player.Card(MiscCards.Uncovered);
        (uncovered.X, uncovered.Y) = ([.. cells.Select(cell => cell.Column)], [.. cells.Select(cell => cell.Row)]);
    }

    /// <summary>The guides have nothing left to teach.</summary>
    public static void FinishTutorial(PlayerProfile player) => MarkDone(player, TutorialSteps(player));

    /// <summary>Has that step of the tutorial before them again, by its profileID.</summary>
    public static void Reopen(PlayerProfile player, string step)
    {
        if (!TutorialSteps(player).Contains(step))
            throw new ArgumentException($"The tutorial has no step \"{step}\".");

        var data = player.State<ClientData>();
        data.Texts = Array.FindAll(data.Texts, flag => flag != $"{step}:1");
    }

    static string[] TutorialSteps(PlayerProfile player)
    {
        var steps = Json.Read<TutorialStep[]>(File.ReadAllText(Path.Combine(player.Data.Folder, "TutorialData.JSON")));
        return [.. steps.Select(step => step.ProfileID).Distinct()];
    }

    static bool IsHeadquarters(MetaCard card) => card.FID.HasPrefix(BuildingCardDefinition.Headquarters);

    /// <param name="strength">Of the opponent whose base and trophies the player gets.</param>
    static void Grow(PlayerProfile player, int strength, int hqLevel, int captainLevel, int builders)
    {
        var model = player.Data.Opponents.Single(opponent => opponent.Strength == strength);
        player.Record.Name = new MetaUTF8String("Mabel");
        player.Give(Commodities.Gem, Plenty);
        foreach (var commodity in Purse)
            player.Give(commodity, Plenty);

        Raise(player, player.Context.Cards(CardTypes.Hero)[0], captainLevel - 1);
        Raise(player, player.FindByFID("buildingHQ_1")!, hqLevel - 1);
        player.Grant([$"{AttributeCardDefinition.Builders}_{builders - 1}"]);
        foreach (var segment in HomeLand.OpeningOrder.Skip(1))
        {
            if (player.Pay(new CommodityAmount(Commodities.LandDeed, 1)))
                player.Grant([HomeLand.DeedOf(segment)]);
        }

        // The model's plots and ways need the ground on which a new player's hut and obstacles stand.
        foreach (var card in player.Cards.Where(card => card.ValidPosition && !IsHeadquarters(card)).ToList())
        {
            if (card.TypeIn(player.Data.Definitions) != CardTypes.Island)
                player.Remove(card);
        }

        foreach (var wanted in model.Islands[0].BuildingCards().Where(card => !IsHeadquarters(card)))
        {
            var building = player.Context.Building(wanted)!;
            var site = player.Context.Building(new() { FID = $"{FriendlyIDs.Base(wanted.FID)}_0" })!;
            Demand(StartBuilding.Build(site, wanted.Location, wanted.GridA, player), wanted);
            var card = player.Cards.Last(card => card.FID == site.FriendlyID);
            Finish(player, card);
            Raise(player, card, building.Level - 1);
        }

        if (hqLevel > 2)
            player.Give(Commodities.Trophy, model.Trophies);
    }

    static void Campaign(PlayerProfile player, int members, int squadLevel)
    {
        Win(player, "tut1", "tut2", "tut3", "tutD", "boot1");
        player.Give(Commodities.SquadPick, 2); // what the last two have brought, and the squad below has used up
        player.Pay(new CommodityAmount(Commodities.SquadPick, 2));
        player.Grant([AttributeCardDefinition.Carrier]);
        for (var number = player.Context.Cards(CardTypes.Squad).Length + 1; number <= members; number++)
            player.Grant([$"squad{number:D4}_1_1"]);
        foreach (var member in player.Context.Cards(CardTypes.Squad))
            Raise(player, member, squadLevel - 1);

        while (BarrackCardDefinition.BuildBarrackList(player.Context)[0] is ({ } boat, var level)
            && BarrackCardDefinition.GetIsMaxRankExceeded(boat, level, player.Context))
            Raise(player, boat, 1);

        FinishTutorial(player);
    }

    static void Raise(PlayerProfile player, MetaCard card, int levels)
    {
        for (var level = 0; level < levels; level++)
        {
            Demand(LevelUp.Raise(card, immediate: false, levels: 1, player), card);
            Finish(player, card);
        }
    }

    /// <summary>The benefactor pays for all but the skills, which cost more points than a captain can have.</summary>
    static void RaiseToTheTop(PlayerProfile player, MetaCard card)
    {
        while (player.Data.Definitions.CardDefinition(card.FID) is { LevelUpID.Length: > 0, LevelUpCost.Length: > 0 } step
            && (step is not AttributeCardDefinition { Tree: > 0 } || player.Context.CanAfford(step.LevelUpCost)))
            Raise(player, card, 1);
    }

    /// <summary>Puts up whatever the Town Hut still allows, as far from the model's ways as there is room.</summary>
    static void BuildTheRest(PlayerProfile player)
    {
        var (rules, land) = (player.Context, HomeLand.Of(player.Context)!);
        var model = player.Data.Opponents[^1].Islands[0];
        var ways = model.Paths.Keys.SelectMany(model.WayFrom).ToHashSet();
        var cells = rules.Definition<IslandCardDefinition>(rules.Cards(CardTypes.Island)[0])!.Heights.Keys
            .OrderBy(ways.Contains).ToList();
        foreach (var kind in player.Data.Definitions.CardDefinitions<BuildingCardDefinition>())
        {
            while (kind is { Level: 0, BaseID: not null, BuildingType: not BuildingCardDefinition.BuildingTypeDecoration }
                && kind.CanDisplayInBuildPanel() && kind.CanBuild(rules) == ResourceErrorType.None)
            {
                var site = cells.First(cell => land.Fits(On(cell), player.Cards));
                Demand(StartBuilding.Build(kind, site, 0, player), On(site));
                Finish(player, player.Cards.Last(card => card.FID == kind.FriendlyID));
            }

            MetaCard On(GridLocation cell) => new() { FID = kind.FriendlyID, X = [cell.Column], Y = [cell.Row], A = [0], G = [0] };
        }
    }

    static void Finish(PlayerProfile player, MetaCard card)
    {
        if (card.LevelUpTime != null)
            player.CompleteUpgrade(card);
        player.Grant(card.Rewards);
        card.Rewards = null;
    }

    /// <summary>Every stage once.</summary>
    static void Win(PlayerProfile player, params ReadOnlySpan<string> missions)
    {
        foreach (var hash in missions)
        {
            var stat = player.MissionStat(hash);
            for (var stage = 0; stage < player.Data.Missions.Find(hash)!.Stages.Count; stage++)
            {
                stat.BeginStage(stage);
                (stat.Played, stat.Won, stat.TotalPlayed, stat.TotalWon) = (1, 1, stage + 1, stage + 1);
                player.Give(Commodities.Lessons, player.Data.Lessons.Contains(hash) ? 1 : 0);
            }
        }
    }

    /// <summary>Takes the benefactor's goods away again: the stores are left half full.</summary>
    static void Settle(PlayerProfile player, int gems, int medals)
    {
        player.FindByFID(Commodities.Gem)!.Value = gems;
        foreach (var commodity in Purse)
        {
            player.FindByFID(commodity)!.EventTS = null; // they have earned no points
            player.FindByFID(commodity)!.Value =
                commodity == Commodities.XP ? 0 : player.Context.StorageCapacity(commodity) / 2 ?? medals;
        }
    }

    /// <summary>A fortnight ago, so that this week's boss admits the player.</summary>
    static void Enlist(PlayerProfile player, MetaID cartelID)
    {
        var now = player.Now;
        player.Now = now.AddDays(-14);
        CartelMembership.Enter(player, cartelID);
        player.Now = now;
        CartelLife.CatchUp(player, since: player.Ledger.OwnJoined);
    }

    static void MarkDone(PlayerProfile player, params string[] tutorialSteps) =>
        player.State<ClientData>().Texts = [.. tutorialSteps.Select(step => $"{step}:1")];

    static void Demand(string? refusal, MetaCard card)
    {
        if (refusal != null)
            throw new InvalidOperationException($"The rules refuse a prepared player {card.FID}: {refusal}");
    }

    sealed record TutorialStep(string ProfileID);
}
