using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>
/// The player of <see cref="Campaign"/> without her hands: she spends as there, by real commands, and wins whatever she
/// dares to raid.
/// </summary>
sealed class Steward : IDisposable
{
    const int RaidsPerRival = 4;

    /// <summary>With all that lies between two raids.</summary>
    static readonly TimeSpan RaidTime = TimeSpan.FromMinutes(3.1);

    /// <summary>Of the medals that an island could yield at most.</summary>
    const float MedalShare = 0.25f;

    static readonly string[] Stores = [Commodities.Gold, Commodities.Oil, Commodities.Elixir];

    static readonly DamageElement[] MedalColours =
        [DamageElement.RED, DamageElement.GREEN, DamageElement.BLUE, DamageElement.YELLOW, DamageElement.PURPLE];

    readonly TestClock clock = new();
    readonly GameServer server;
    readonly BenchClient client;
    readonly string id, secret;
    readonly SortedDictionary<string, long> book = [];
    readonly HashSet<int> islands = [];

    int raids, upgrades;

    /// <param name="folder">Holds her profile.</param>
    public Steward(string folder)
    {
        var access = ServerAccess.CreateRandom();
        access.Url = "http://127.0.0.1:1/";
        server = new GameServer(new ServerSettings(folder, Workbench.Content) { Clock = clock }, access, Workbench.Data);
        id = server.FindLockedProfile("", "")!;
        secret = server.Reclaim(id);
        client = BenchClient.Direct(access, server);
        LastSeen = Ask(player => player.Cards.Max(card => card.LastCollectTime?.Time ?? default));
    }

    public DateTime LastSeen { get; }

    public int TownHut => Ask(player => player.Context.GetHQLevel());

    public bool HasFullStore => Ask(player =>
        Array.Exists(Stores, goods => player.Context.Commodity(goods) >= player.Context.StorageCapacity(goods)));

    public void Dispose() => server.Dispose();

    public void Spend(DateTime evening, TimeSpan time)
    {
        clock.Now = evening;
        client.Session = id;
        client.Session = client.Send("LogIn", ["G_WW4301", "", "test", "GB", "", "G"], ids: [secret])[0].Lists().Strs[0];
        client.Nonce = Ask(player => player.Session.Nonce);
        TakeGifts();
        LookAfterThings(leaving: false);
        for (; clock.Now < evening + time; clock.Advance(RaidTime))
        {
            Raid();
            LookAfterThings(leaving: false);
        }

        LookAfterThings(leaving: true);
    }

    /// <summary>How she stands, and what came and went since the last time, in thousands.</summary>
    public string TellSince()
    {
        var text = Ask(player =>
        {
            var (rules, muster) = (player.Context, new Muster(player.Context, player.Troops));
            var held = HomeLand.OpeningOrder.Where(segment => HomeLand.IsOpened(segment, rules))
                .Average(pier => Muster.HoldPercent(muster.From(pier), rules.GetHQLevel(), rules.Tunables));
            var levels = new Thrift(rules).Buildings.Select(card => rules.Building(card)!)
                .Where(building => building.BuildingSubType != BuildingCardDefinition.BuildingSubTypeWall);
            var goods = Stores.Select(store =>
                $"{rules.Commodity(store) / 1000}/{rules.StorageCapacity(store) / 1000} {store["commodity".Length..]}");
            return $"Town Hut {rules.GetHQLevel()}, captain {rules.GetHeroXPLevel()}, squad {SquadLevel(rules):0.0}, " +
                $"buildings {levels.Average(building => building.Level):0.0}, {rules.NumBuilders()} builders, " +
                $"stops {held:0}%, {string.Join(", ", goods)}, {rules.Commodity(Commodities.Gem)} gems; " +
                $"{islands.Count} islands, {upgrades} upgrades, " +
                string.Join(", ", book.Select(entry => $"{entry.Key} {entry.Value / 1000}"));
        });
        upgrades = 0;
        book.Clear();
        islands.Clear();
        return text;
    }

    static float SquadLevel(RuleContext player) =>
        (float)BarrackCardDefinition.Squad(player).Average(member => SquadCardDefinition.GetLevel(member, player));

    T Ask<T>(Func<PlayerProfile, T> question)
    {
        T answer = default!;
        server.Edit(id, player => answer = question(player));
        return answer;
    }

    /// <returns>False if the server refuses.</returns>
    bool Send(string what, string command, string[]? strs = null, int[]? ints = null, params string[] ids)
    {
        var before = Ask(player => Stores.Select(player.Context.Commodity).ToList());
        var lines = client.SendBody(command, client.Body(strs, ints, ids));
        foreach (var (store, change) in Stores.Zip(Ask(player => Stores.Select(player.Context.Commodity).ToList())
            .Zip(before, (after, had) => after - had)))
        {
            var entry = $"{what} {store["commodity".Length..]}";
            if (change != 0)
                book[entry] = book.GetValueOrDefault(entry) + change;
        }

        return BenchClient.ErrorOf(lines) == null;
    }

    void SendFor(string what, string command, Func<PlayerProfile, IEnumerable<MetaCard>> cards) =>
        Send(what, command, ids: Ask(player => cards(player).Select(card => (string)card.IID).ToArray()));

    void TakeGifts()
    {
        Send("gifts", "DailyReward");
        var game = Ask(player => DailyGiftRule.BonusGameDue(player.Context)
            ? MakeItRainData.OfDay(player.Data.BonusGameDays, player.Record.DEPRECATED_RainDay, player.Context)
            : null);
        if (game != null)
            Send("gifts", "DailyReward", ints: [game.CashCap, game.SpecialCap]);
        Send("gifts", "ConstantReward", ints: [1]);
        Send("gifts", "PullFreeGacha", ["miscPackFree"]);
        foreach (var letter in Ask(player => Inbox.Of(player).Letters.ConvertAll(letter => (string)letter.Message.InternalID!)))
            Send("gifts", "ActionPost", ids: letter);
    }

    void LookAfterThings(bool leaving)
    {
        SendFor("mines", "CollectCommodity", player =>
            player.Cards.Where(card => card.Production(player.Data.Definitions) != null));
        SendFor("", "CollectRewards", player => player.Cards.Where(card => card.Rewards != null && !SellCards.IsChest(card)));
        SendFor("barges", "SellCards", player => player.Cards.Where(SellCards.IsChest));
        foreach (var quest in Ask(player => player.Data.Quests.ToList()))
        {
            if (Ask(player => player.Context.Criteria.Holds(quest.Criteria)
                && player.Card(QuestItem.Logbook).Collection?.Contains(quest.UID) != true))
                Send("quests", "QuestFinish", [quest.UID]);
        }

        while (Ask(player => NextOrder(player, leaving)) is { } order
            && Send(order.What, order.Command, order.Strs, order.Ints, order.Card == null ? [] : [order.Card]))
            upgrades += order.What is "buildings" or "Town Hut" ? 1 : 0;
    }

    static Order? NextOrder(PlayerProfile profile, bool leaving)
    {
        var (player, purse) = (profile.Context, new Thrift(profile.Context));
        var captain = player.Cards(CardTypes.Hero)[0];
        if (player.Definition<HeroCardDefinition>(captain) is { LevelUpID: not null } step && player.CanAfford(step.LevelUpCost))
            return Order.Raise("", captain);

        var barges = profile.Cards.Where(card => card.FID.HasPrefix(MiscCards.BargePrefix)).ToList();
        if (barges is [var barge, ..] && !barges.Exists(card => card.LevelUpTime != null))
            return Order.Raise("", barge);
        if (Array.Find(purse.Buildings, card => card.UnderConstruction(player) && card.GetFinishCost(player) == 0) is { } nearly)
            return new("", "FinishLevelUp", nearly.IID);
        if (player.Commodity(Commodities.LandDeed) > 0
            && HomeLand.OpeningOrder.FirstOrDefault(segment => !HomeLand.IsOpened(segment, player), -1) is >= 0 and var land)
            return new("", "PurchaseItem", Strs: [Array.Find(profile.Data.Purchases, offer =>
                offer.For(player)?.Items.Contains(HomeLand.DeedOf(land)) == true)!.Id]);
        if (purse.Hire() is { } crew)
            return Order.Raise("", crew);
        if (purse.ToBuild() is [var kind, ..] && SiteFor(kind, profile) is { } site)
            return new("buildings", "StartBuilding", null, [FriendlyIDs.Base(kind.FriendlyID)], [site.Column, site.Row, 0]);
        if (purse.ToRaise(leaving, planeIsTooWeak: false) is [var building, ..])
            return Order.Raise(player.Building(building)!.IsHeadquarters ? "Town Hut" : "buildings", building);

        var (boat, crewed) = (BarrackCardDefinition.BuildBarrackList(player)[0], BarrackCardDefinition.Squad(player));
        if (crewed.Exists(member => player.Definition<SquadCardDefinition>(member)!.Next?.Rank > boat.Definition.MaximumRank)
            && boat.Definition.LevelUpID != null && player.CanAfford(boat.Definition.LevelUpCost))
            return Order.Raise("boat", boat.Card!);
        if (crewed.Find(member => purse.CanTrain(member, boat.Definition)) is { } trainee)
            return Order.Raise("", trainee);

        return purse.Buildings.Select(purse.Topic).FirstOrDefault(topic => topic != null) is { } study
            ? Order.Raise("research", purse.Knowledge(study)!)
            : null;
    }

    static GridLocation? SiteFor(BuildingCardDefinition kind, PlayerProfile profile)
    {
        var land = HomeLand.Of(profile.Context)!;
        return profile.Context.Definition<IslandCardDefinition>(profile.Context.Cards(CardTypes.Island)[0])!.Heights.Keys
            .Cast<GridLocation?>()
            .FirstOrDefault(cell => land.Fits(
                new() { FID = kind.FriendlyID, X = [cell!.Value.Column], Y = [cell.Value.Row], A = [0], G = [0] }, profile.Cards));
    }

    /// <summary>Now and then a captain, and else where the best prize is, or the hardest island that she dares.</summary>
    void Raid()
    {
        var (hash, stage) = Ask(Choose);
        var hits = stage.Placements;
        var garrison = Ask(player =>
        {
            var all = new Garrison(player.Context);
            stage.BuildIsland().ForEach(card => all.Add(card, []));
            return all;
        });
        var most = Pairs.Numbers(Workbench.Data.Tunables.HitPointsToMedals).Min(kind => kind.Number);
        var end = new MetaEndMissionData
        {
            W = true,
            X = [.. hits.Select(hit => hit.Xya[0])],
            Y = [.. hits.Select(hit => hit.Xya[1])],
            P = [.. hits.Select(_ => 100)],
            M = Array.ConvertAll(MedalColours, colour => (long)(garrison.HealthOf(colour) / most * MedalShare)),
        };
        if (++raids % RaidsPerRival == 0 && Send("", "PvPFindEnemy") && Send("", "PvPAttackStart"))
        {
            Send("captains", "PvPAttackEnd3", [Json.Write(end)]);
            return;
        }

        islands.Add(stage.IslandIndex);
        if (!Send("", "StartMission", [hash, ""]) || !Send("isles", "EndMission3", [Json.Write(end), ""]))
            throw new InvalidDataException($"{hash} is closed.");
    }

    static (string Hash, MetaStageData Stage) Choose(PlayerProfile player)
    {
        var squad = SquadLevel(player.Context);
        return player.Data.Missions.Missions
            .Where(mission => mission.IsPlayable(player.Now) && !mission.IsRaidMission)
            .Select(mission =>
            {
                var stat = player.FindMissionStat(mission.Hash) ?? new();
                mission.BringIntoCycle(stat, player.Now);
                return (Mission: mission, Stat: stat, Stage: mission.GetStage(stat.Stage)!);
            })
            .Where(plot => plot.Stage != null && plot.Stage.PlayCost(plot.Stat) != null && squad >= plot.Stage.SquadLevel - 2
                && player.Context.Criteria.Hold(plot.Stage.VisRequirement))
            .OrderByDescending(plot => plot.Stage.Playable(plot.Stat) && 4 * plot.Stage.SkillLevel >= squad)
            .ThenByDescending(plot => plot.Stage.SkillLevel)
            .Select(plot => (plot.Mission.Hash, plot.Stage))
            .First();
    }

    sealed record Order(string What, string Command, string? Card = null, string[]? Strs = null, int[]? Ints = null)
    {
        public static Order Raise(string what, MetaCard card) => new(what, "LevelUp", card.IID, Ints: [0, 1]);
    }
}
