using System.Text.RegularExpressions;

namespace Dravon.ContentTool;

public sealed partial class WorldCheck
{
    const int Leagues = 23;
    const int GuestLevels = 6;

    static readonly string[] ConditionWords =
    [
        "hqLevel", "heroLevel", "inClan", "pvpUnlocked", "VIP", "numBuilders", "TRUE", "FALSE", "daysSinceFirstLogin",
    ];

    /// <summary>Where an island's sign would hide that of home or the Carrier, or the first price in the north.</summary>
    static readonly GridLocation[] KeptForSigns =
        [new(5, 7), new(6, 8), new(8, 6), new(8, 7), new(8, 8), new(9, 6), new(9, 8), new(10, 7)];

    [GeneratedRegex(@"^(?:mission(?<mission>\w+?)_(?:Stage|TotalWon)|`?(?<card>\w+?)(?:Count|Level|Used|PvP|PvE)?)$")]
    internal static partial Regex ConditionName { get; }

    [GeneratedRegex(@"(?<name>\w+)>=(?<least>\d+)")]
    internal static partial Regex LeastValue { get; }

    void CheckGoals()
    {
        CheckMissions();
        CheckSeaMap();
        CheckQuests();
        CheckTutorial();
        CheckShop();
        CheckGifts();
        CheckTunables();
    }

    bool IsMission(string hash) => missions.Find(hash) != null;

    void ExpectConditions(IEnumerable<string>? conditions, object where) =>
        ExpectKnown(
            conditions?.SelectMany(text => Criteria.Names.Matches(text)).Select(name => name.Value),
            IsWord,
            where,
            "value named");

    bool IsWord(string name)
    {
        var parts = ConditionName.Match(name).Groups;
        return ConditionWords.Contains(name) || IsCard(name)
            || IsMission(parts["mission"].Value) || IsCard(parts["card"].Value);
    }

    void CheckMissions()
    {
        ExpectUnique(missions.Missions.Select(mission => mission.Hash), MissionCatalog.FileName);
        string[] namedByCode =
        [
            tunables.TutorialMissionUID, tunables.MissionUID_pvpEnemy, tunables.MissionUID_pvpBaseTest,
            tunables.MissionUID_remoteBaseTest, tunables.MissionUID_rBaseEnemy, tunables.MissionUID_rBaseTest,
        ];
        ExpectKnown(namedByCode, IsMission, "the tunables", "mission");

        foreach (var mission in missions.Missions)
        {
            ExpectTexts([mission.Name, mission.MissionDescription], mission.Hash);
            Expect(
                !mission.HasResetPeriod || mission.PlayCycle > 0, mission.Hash,
                "comes again and again, but without a playSched nobody is told when it ends");
            foreach (var (index, stage) in mission.Stages.Index())
            {
                var where = $"{mission.Hash} stage {index + 1}";
                Expect(stage.Playable(new MetaMissionStat()), where, "a limit of 0 keeps everybody out");
                Expect(
                    stage.ThereAreBosses == mission.IsRaidMissionBossHealth,
                    where,
                    "bossHealth must be -1 except for a boss");
                var isWonOnce = stage.WinLimit > 0 || stage.BossLimit > 0;
                Expect(
                    isWonOnce || stage.WinReward.All(Commodities.IsCommodity),
                    where,
                    "it gives a card for every win");
                Expect(
                    !stage.WinReward.FirstOrDefault("").HasPrefix(Commodities.XP),
                    where,
                    "the map shows the first reward as the prize, and never experience");
                Expect(
                    stage.WinReward is not [var prize, ..]
                        || stage.DisplayReward.All(shown => !Commodities.IsCommodity(shown) || prize.HasPrefix(shown)),
                    where,
                    "the map shows other goods than the prize");
                ExpectAmounts([.. stage.WinReward, .. stage.ReplayReward], where);
                CommodityAmount[] costs = [.. stage.PlayCost(new MetaMissionStat()) ?? [], .. stage.ReplayCost];
                ExpectCards(costs.Select(cost => cost.Commodity), where);
                ExpectConditions(stage.VisRequirement, where);
            }
        }
    }

    void CheckSeaMap()
    {
        const string Where = "ArchipelagoMaps.JSON";
        var layers = Rows<ArchipelagoManager.GridDef>("ArchipelagoMaps");
        var isWhole = layers.Length == 5 && layers.All(layer => layer.HexGridSize is [var rows, var columns]
            && layer.HexGridSize.SequenceEqual(layers[0].HexGridSize) && layer.HexGridDef.Length == rows * columns);
        Expect(isWhole, Where, "it needs five grids of one size");
        if (!isWhole)
            return;

        Expect(Layer("radar").Contains(0), Where, "no cell lies open at the start");
        foreach (var (row, column) in KeptForSigns)
            Expect(
                Layer("plot_types_new").ElementAtOrDefault(row * layers[0].HexGridSize[1] + column) == 0,
                Where,
                $"an island in row {row}, column {column} hides the sign of its neighbour");

        var basePlots = PlotsOf("rbase_plots");
        var types = Rows<ArchipelagoManager.PlotPrefab>("ArchipelagoTypes");
        var islandPlots = PlotsOf("plot_types_new", type =>
            types.ElementAtOrDefault(type)?.TypeName == ArchipelagoManager.PlotType_PVE);
        HashSet<int> plots = [.. PlotsOf("plot_types_new"), .. basePlots];
        var rings = Layer("radar").Zip(Layer("plot_indices")).ToLookup(cell => cell.First, cell => cell.Second);
        foreach (var ring in rings.Where(ring => ring.Key > 0))
            Expect(
                ring.Intersect([.. islandPlots, .. basePlots]).Any(),
                Where,
                $"level {ring.Key} of the search plane finds no island");

        var onTheMap = missions.Missions.Where(mission => mission.Stages.Exists(stage => stage.Placements.Length > 0));
        foreach (var mission in onTheMap)
            Expect(
                mission.Stages.TrueForAll(stage => stage.IslandIndex == 0 || islandPlots.Contains(stage.IslandIndex)),
                mission.Hash,
                $"the sea map has no plot {mission.Stages[0].IslandIndex} of a type for islands");
        foreach (var mission in onTheMap.Where(mission => mission.HasResetPeriod))
            Expect(
                !mission.Stages.Exists(stage => basePlots.Contains(stage.IslandIndex)),
                mission.Hash,
                "comes again and again, and would drive out the resource base that takes its place");

        // Those whose mode changes take turns.
        var lasting = onTheMap.Where(mission => !mission.IsModeCycling && mission.Stages[0].IslandIndex > 0);
        foreach (var island in lasting.GroupBy(mission => mission.Stages[0].IslandIndex))
            Expect(island.Count() == 1, island.Last().Hash, $"{island.First().Hash} has its plot {island.Key} already");

        var bases = cards.CardDefinitions<RBaseCardDefinition>();
        foreach (var plot in basePlots)
            Expect(bases.Any(card => card.ArchipelagoIsland == plot), Where, $"resource plot {plot} has no base card");
        foreach (var card in bases)
            Expect(
                IsMission(card.BaseHash ?? "") && plots.Contains(card.ArchipelagoIsland),
                card,
                "it needs a mission and a plot");

        int[] Layer(string name) =>
            Array.Find(layers, layer => layer.FriendlyID == $"archipelago_{name}")?.HexGridDef ?? [];

        List<int> PlotsOf(string name, Func<int, bool>? ofType = null) =>
        [
            .. Layer("plot_indices").Zip(Layer(name))
                .Where(cell => ofType?.Invoke(cell.Second) ?? cell.Second != 0)
                .Select(cell => cell.First),
        ];
    }

    void CheckQuests()
    {
        foreach (var quest in Rows<QuestItem>("Quests"))
        {
            ExpectConditions([quest.Criteria], quest.UID);
            foreach (Match goal in LeastValue.Matches(quest.Criteria))
            {
                var (name, least) = (goal.Groups["name"].Value, int.Parse(goal.Groups["least"].Value));
                Expect(least <= MostOf(name), quest.UID, $"nobody can get {name} to {least}, but to {MostOf(name)}");
                var mission = missions.Find(ConditionName.Match(name).Groups["mission"].Value);
                Expect(
                    mission is not { HasResetPeriod: true } || !name.EndsWith("_Stage", StringComparison.Ordinal),
                    quest.UID,
                    $"{name} begins anew, and takes a reward along that is not collected yet: _TotalWon stays");
            }

            ExpectAmounts(quest.Reward, quest.UID);
            ExpectTexts([$"QUEST_Desc_{quest.UID}"], quest.UID);
            ExpectKnown(quest.Helper, LeadsSomewhere, quest.UID, "place");
        }

        bool LeadsSomewhere(string helper) => helper.Split(':') switch
        {
            ["MODE", "Map" or "Clouds" or "Carrier" or "Squad" or "Cartel"] => true,
            ["MUID", var hash] => IsMission(hash),
            ["BUPG", var building] => IsCard(building),
            ["BULD", var type, var building] =>
                cards.CardDefinition<BuildingCardDefinition>(building)?.BuildingType == type,
            _ => false,
        };
    }

    /// <summary>The highest value that a condition's name can ever have. Goods and wins have no end.</summary>
    int MostOf(string name)
    {
        var everything = Player();
        var headquarters = LastLevel(BuildingCardDefinition.Headquarters);
        if (name == "hqLevel")
            return headquarters;
        if (name is "inClan" or "pvpUnlocked")
            return 1;
        if (name == "heroLevel")
            return cards.CardDefinitions<HeroCardDefinition>().Max(hero => hero.Level);
        if (name == MiscCards.Uncovered)
        {
            var reach = LastLevel("buildingSearchPlane");
            return Rows<ArchipelagoManager.GridDef>("ArchipelagoMaps")
                .First(layer => layer.FriendlyID == "archipelago_radar").HexGridDef.Count(level => level > 0 && level <= reach);
        }

        var parts = ConditionName.Match(name).Groups;
        if (missions.Find(parts["mission"].Value) is { } mission)
            return name.EndsWith("_Stage", StringComparison.Ordinal) ? mission.Stages.Count - 1 : int.MaxValue;
        if (cards.CardDefinition<BuildingCardDefinition>($"{parts["card"].Value}_0") is not { } building)
            return int.MaxValue;
        return name.EndsWith("Level", StringComparison.Ordinal) ? LastLevel(building.BaseID!) : building.BuildingLimit(headquarters, everything);

        int LastLevel(string kind) =>
            cards.Chain(cards.CardDefinition<BuildingCardDefinition>($"{kind}_0")).Max(level => level.Level);
    }

    void CheckTutorial()
    {
        var steps = Rows<TutorialEventManager.TutorialData>("TutorialData");
        foreach (var step in steps)
        {
            Expect(Lesson.Find(step.FriendlyID) != null, step.FriendlyID, "no Lesson has that id");
            Expect(step.OnBoardingSet.Contains(0), step.FriendlyID, "it is not in set 0");
            ExpectConditions(step.Criteria, step.FriendlyID);
            ExpectKnown(
                step.Data.Take(1), id => IsCard(id) || IsMission(id) || id == "buyBuilder", step.FriendlyID, "card or mission");
        }

        var lessons =
            Array.ConvertAll(tunables.MissionTutorials, id => Array.Find(steps, step => step.FriendlyID == id));
        Expect(
            lessons.All(step => step?.Data is [var hash, ..] && IsMission(hash)),
            "missionTutorials",
            "each must be a step with a mission");
        var counts = lessons.Take(4)
            .SelectMany(step => Pairs.Numbers(step?.Criteria))
            .Select(criterion => criterion.Number);
        Expect(counts.SequenceEqual([0, 1, 2, 3]), "missionTutorials", "the first four must count 0, 1, 2, 3");

        var subjects = steps.Select(step => step.Data.FirstOrDefault());
        foreach (var taught in subjects.Select(cards.CardDefinition<BuildingCardDefinition>))
            Expect(
                taught?.PrevLevelDefinition()?.Requirements is null or [],
                taught,
                "the tutorial teaches an upgrade that has requirements");

        // The squad screen opens with the second pick.
        var picks = CommodityLists.MergeCommoditiesMap(
            missions.Missions.SelectMany(mission => mission.Stages).SelectMany(stage => stage.WinReward));
        Expect(
            picks.GetValueOrDefault(Commodities.SquadPick) >= 2,
            MissionCatalog.FileName,
            "the missions give fewer than two seats to fill");
    }

    void CheckShop()
    {
        var items = Rows<PurchaseItem>("Purchase");
        ExpectUnique(items.Select(item => item.Id), "Purchase.JSON");
        foreach (var item in items)
        {
            ExpectAmounts(item.Items, item.Id);
            ExpectPrice(item.Costs, item.Id);
        }

        string[] soldOnce =
        [
            .. HomeLand.OpeningOrder.Select(HomeLand.DeedOf), AttributeCardDefinition.Carrier,
            .. tunables.ThemeAttributes.Skip(1),
            .. tunables.WeatherAttributeMap.Skip(1).Select(Pairs.Name),
        ];
        foreach (var id in soldOnce)
            Expect(items.Count(item => item.Items.Contains(id)) == 1, id, "it must be sold exactly once");

        var events = Rows<CardEventItem>("CardEventDefinitions");
        foreach (var sale in events)
        {
            var id = sale.FriendlyID;
            ExpectKnown(sale.PurchaseUIDs, name => items.Any(item => item.Id == name), id, "purchase item");
            Expect(sale.ExampleRewards is [_, ..], id, "it shows no example");
            ExpectCards(sale.ExampleRewards, id);
        }

        foreach (var date in Rows<CardEventScheduleItem>("CardEventSchedule"))
            Expect(
                events.Any(known => known.FriendlyID == date.FriendlyID)
                    && tunables.GachaPackTypes_Premium.Contains(date.GroupName),
                date.FriendlyID,
                "its schedule names no event or no group");
        foreach (var pack in packs)
            Expect(pack.Rewards is [_, ..] && pack.Rewards.All(IsCard), pack.Name, "it must hold real cards");

        var offers = Rows<OfferData>("OfferData");
        var contents = Rows<OfferContentManager.OfferContent>("OfferContent");
        ExpectKnown(
            offers.Select(offer => offer.ContentID),
            id => contents.Any(content => content.FriendlyID == id),
            "OfferData.JSON",
            "offer content");
        ExpectKnown(tunables.LiveOffers, id => offers.Any(offer => offer.FriendlyID == id), "liveOffers", "offer");
        foreach (var offer in offers)
            Expect(
                offer.GemStoreProxy || !offer.IapID.HasPrefix("vuxgems"),
                offer.FriendlyID,
                "a gem crate must be a gemStoreProxy");
    }

    void CheckGifts()
    {
        var pulls = Rows<RetentionGift>("RetentionPull");
        ExpectAmounts(pulls.SelectMany(gift => gift.Reward), "RetentionPull.JSON");
        var days = Array.ConvertAll(pulls, gift => gift.DayToPull);
        Expect(days.SequenceEqual(days.Distinct().Order()), "RetentionPull.JSON", "its days must rise");

        var pushed = Rows<LoginGift>("PushLoginRewards");
        ExpectAmounts(pushed.SelectMany(gift => gift.Reward), "PushLoginRewards.JSON");

        var constant = Rows<ConstantRewardData>("ConstantRewards");
        ExpectAmounts(constant.SelectMany(gift => gift.Rewards), "ConstantRewards.JSON");
        Expect(
            constant.All(gift => gift.Duration < TimeSpan.SecondsPerDay),
            "ConstantRewards.JSON",
            "a wait must be under a day");

        var events = Rows<RawEventInfo>("Events");
        ExpectAmounts(events.SelectMany(row => row.Rewards), "Events.JSON");
        ExpectCards(events.Select(row => row.TrackCommodity), "Events.JSON");
        Expect(
            events.All(row => row.FriendlyID.Length == 0 || row.Duration >= 1),
            "Events.JSON",
            "an event lasts a day or more");
        foreach (var timed in TimedEvent.Read(events))
        {
            var tracked = timed.Quests.ConvertAll(quest => $"{quest.TrackCommodity}_{quest.TrackSource}");
            ExpectTexts(
                [
                    $"QUESTEVENT_Quest_Title_{timed.FriendlyID}",
                    .. tracked.Select(name => $"QUESTEVENT_Quest_TrackingTitle_{name}"),
                    .. tracked.Select(name => $"QUESTEVENT_Quest_TrackingDesc_{name}"),
                ],
                timed.FriendlyID);
        }

        var leagues = Rows<LeagueInfo>("Leagues");
        var hasNoGaps = leagues.Zip(leagues.Skip(1)).All(pair => pair.First.Max + 1 == pair.Second.Min);
        Expect(
            leagues is { Length: Leagues } and [.., { Max: < 0 }] && hasNoGaps,
            "Leagues.JSON",
            "it needs 23 leagues without gaps, the last without end");
        foreach (var league in leagues)
            ExpectPrice(league.PvPCost, "Leagues.JSON");

        var points = Array.ConvertAll(Rows<VIPInfo>("VIP"), row => row.Points);
        Expect(
            points.Distinct().Count() == GuestLevels && points.SequenceEqual(points.Order()),
            "VIP.JSON",
            "it needs six levels, in order");
    }

    void CheckTunables()
    {
        const string Where = "the tunables";
        ExpectCards(
            [
                .. tunables.TroopDonateList,
                .. tunables.WarFactroyResearchList,
                .. tunables.OnboardingSquadSelection,
                .. tunables.ThemeAttributes,
            ],
            Where);
        ExpectAmounts(tunables.DailyLoginRewards.Select(reward => reward.For(0)), Where);
        foreach (var price in typeof(MetaConsts).GetFields().Select(field => field.GetValue(tunables)))
            ExpectPrice(price as CommodityAmount[] ?? (price is CommodityAmount amount ? [amount] : []), Where);
        ExpectPrice([.. tunables.ShieldCostTime.Chunk(2).Select(offer => CommodityAmount.Parse(offer[0]))], Where);
        Expect(tunables.ShieldCostTime.Length % 2 == 0, Where, "shieldCostTime must come in pairs");

        int[][] factors =
        [
            tunables.DamageRedFactors, tunables.DamageGreenFactors, tunables.DamageBlueFactors,
            tunables.DamagePurpleFactors, tunables.DamageYellowFactors,
        ];
        Expect(factors.All(row => row.Length == factors.Length), Where, "each element needs five damage factors");

        int[][] prices =
        [
            tunables.TimeToHard, tunables.CoolTimeToHard, tunables.GoldToHard, tunables.OilToHard,
            tunables.ElixirToHard, tunables.MedalToHard, tunables.ExperienceToHard,
        ];
        Expect(prices.All(Rises), Where, "a price table must be pairs that rise from 0, 0");

        static bool Rises(int[] table) =>
            table is [0, 0, _, _, ..] && table.Length % 2 == 0
                && table.Zip(table.Skip(2)).All(pair => pair.First < pair.Second);
    }
}
