using System.Globalization;
using System.Text.RegularExpressions;
using Dravon.Server;
using static Dravon.Cards.EquippedBuff;
using Purchase = System.Action<Dravon.ServerDataManager.ServerResponseDel>;

namespace Dravon.Game.Tests;

/// <summary>
/// All that can be paid for: what the player reads before, and what a played purchase and the game's own rules make
/// of it.
/// </summary>
sealed partial class Worth : IDisposable
{
    /// <summary>Prices are whole numbers, so a percentage of them is a little off.</summary>
    const double Rounding = 0.6;

    /// <summary>Without the boosters, of which one stands at the same place.</summary>
    const SourceType Unboosted = SourceType.HeroAttribute;

    const int Plenty = 100_000_000;
    const ServerDataManager.ServerErrorType Fine = ServerDataManager.ServerErrorType.None;
    const string Hut = "buildingGuardWave_3";

    static readonly GridLocation Place = new(10, 6);

    static readonly DamageElement[] Colours =
        [DamageElement.RED, DamageElement.GREEN, DamageElement.BLUE, DamageElement.PURPLE, DamageElement.YELLOW];

    /// <summary>One of each colour.</summary>
    static readonly string[] Huts =
        ["buildingGuardKiln_3", "buildingGuardStump_3", Hut, "buildingGuardCoil_3", "buildingGuardShed_3"];

    static readonly string[] Goods =
    [
        Commodities.Gold, Commodities.Oil, Commodities.Elixir, Commodities.Gem, "commodityTicket", Commodities.LandDeed,
    ];

    readonly ConnectedGame game = new();

    public Worth()
    {
        game.FetchPostBoot();
        game.Edit(player =>
        {
            PreparedPlayers.Captain(player);
            CartelMembership.Enter(player, "cartel0");
            player.Record.FirstLogin = new ServerTime(player.Now.AddDays(-15));
            foreach (var goods in (string[])[.. Commodities.Medals, .. Goods])
                player.Card(goods).Value = Plenty;

            var (captain, rules) = (player.Context.Cards(CardTypes.Hero)[0], player.Context);
            captain.FID = rules.Definitions.Chain(rules.Definition<HeroCardDefinition>(captain)).Last().FriendlyID;
        });
    }

    static RuleContext Rules => ProfileManager.Instance.Rules;

    static BuffManager Buffs => BuffManager.Instance;

    [GeneratedRegex(@"-?\d+(\.\d+)?")]
    static partial Regex Number { get; }

    [GeneratedRegex(@"\b(less|fewer|slowly)\b")]
    static partial Regex Less { get; }

    public IEnumerable<Row> Rows() => Buildings().Concat(Overloads()).Concat(Research()).Concat(Guards())
        .Concat(Skills()).Concat(Stars()).Concat(Squad()).Concat(Shields()).Concat(Guests()).Concat(Sales());

    public void Dispose() => game.Dispose();

    /// <summary>The number that a player reads in a text, below zero if it speaks of less; a rarity's rank.</summary>
    static double Read(string? text) => Number.Match(text ?? "") is { Success: true } number
        ? double.Parse(number.Value, CultureInfo.InvariantCulture) * (Less.IsMatch(text!) ? -1 : 1)
        : (double)Enum.GetValues<CardRarity>().FirstOrDefault(rarity => MenuMode_Helpers.GetRarityName(rarity) == text);

    static Row Compare(string what, double promise, double does, double tolerance = Rounding) =>
        new(what, $"{promise:0.##}", $"{does:0.##}", Math.Abs(promise - does) <= tolerance);

    /// <summary>Holds the price that is shown against what is gone afterwards.</summary>
    Row Buy(string what, IReadOnlyList<CommodityAmount> price, Purchase purchase)
    {
        var before = price.Select(part => Rules.Commodity(part.Commodity)).ToList();
        var refusal = game.Send(purchase);
        var paid = price.Zip(before, (part, had) => part with { Amount = had - Rules.Commodity(part.Commodity) });
        var (promise, does) = (string.Join(' ', price), refusal == Fine ? string.Join(' ', paid) : $"{refusal}");
        return new($"{what}, price", promise, does, promise == does);
    }

    /// <summary>Puts a card at this level into the captain's hands, in place of one at another level.</summary>
    MetaID Own(string id, Action<MetaCard>? change = null)
    {
        var (owned, kind) = (MetaID.None, $"{FriendlyIDs.Base(id)}_");
        game.Edit(player =>
        {
            var card = player.Cards.FirstOrDefault(card => card.FID.HasPrefix(kind)) ?? player.Add(id);
            (card.FID, owned) = (id, card.IID);
            change?.Invoke(card);
        });
        return owned;
    }

    /// <returns>How much more of the goods there is afterwards.</returns>
    double Gain(string goods, Purchase purchase)
    {
        var before = Rules.Commodity(goods);
        game.Send(purchase);
        return Rules.Commodity(goods) - before;
    }

    /// <summary>Buys each level at once, and holds each line of its upgrade dialog against what it brings.</summary>
    IEnumerable<Row> Buildings()
    {
        foreach (var site in Rules.Definitions.CardDefinitions<BuildingCardDefinition>())
        {
            if (site is not { Level: 0, BaseID: not null }
                || site.BuildingType == BuildingCardDefinition.BuildingTypeDecoration)
                continue;

            var id = Build(site);
            MetaCard Card() => game.Profile.FindCard(id)!;
            while (Rules.Building(Card()) is { LevelUpID: not null } level)
            {
                var lines = BuildingCardDefinition.GetUpgradeVariables(Card())!
                    .Where(line => line.Value2?.Invoke() is not (null or "" or "0"))
                    .Select(line =>
                        (line.Description, line.Value1?.Invoke(), line.Value2!(), Does(line.Description, Card())))
                    .ToList();
                yield return Buy(level.FriendlyID, level.GetImmediateBuildCost(), AtOnce(id));
                game.Succeed(done => game.Profile.RequestCollectRewards([id], done));
                if (Card().FID == level.FriendlyID)
                    break;

                foreach (var (what, now, change, before) in lines)
                {
                    if (now != null)
                        yield return Compare($"{level.FriendlyID}, {what}", Read(now), before, 1);

                    // A rarity is named, and no difference.
                    var promised = char.IsLetter(change[0]) ? Read(change) : before + Read(change);
                    yield return Compare($"{level.FriendlyID}, {what} next", promised, Does(what, Card()), 1);
                }
            }
        }
    }

    MetaID Build(BuildingCardDefinition site) => Own($"{site.BaseID}_1", card =>
    {
        (card.X, card.Y, card.A, card.G) = ([Place.Column], [Place.Row], [0], [0]);
        (card.AF, card.AA, card.AssignedIIDs) = (null, null, null);
        card.ValidateAttributesCard([], Rules.Definitions);
    });

    Purchase AtOnce(MetaID id) => done => game.Profile.RequestLevelUp(id, 1, immediate: true, done);

    /// <summary>What a line of a building's dialogs speaks of, as the game has it.</summary>
    double Does(string line, MetaCard card)
    {
        var (building, island) = (Rules.Building(card)!, new IslandCards(assetLOD: 1));
        return line switch
        {
            "Health" => island.CalculateBuildingHP(card).With(Unboosted),
            "Damage per second" or "Each guard's damage/s" => island.CalculateBuildingDPS(island.Card(card.IID)!).With(Unboosted),
            "Machine's health" => Machine(card),
            "Mine's blast" => building.AttackPoints,
            "Makes per hour" => Collect(card, hours: 1),
            "Holds" => Collect(card, hours: 10_000),
            "Experience" => Rules.Commodity(Commodities.XP),
            "Stores" => Store(building.Storage![0].Commodity, card),
            "Gold stores" => Store(Commodities.Gold, card),
            "Oil stores" => Store(Commodities.Oil, card),
            "Elixir stores" => Store(Commodities.Elixir, card),
            "Bunks" => game.Profile.GetHQTroopInfo(out _, out var bunks) ? bunks : 0,
            "Cost to rearm" or "Rearming each of its kind" => Reload(card),
            "Boosts on offer" => building.OfferedBoosts.Count,
            "Boost" => 100 * Help(card, (boost, colour) =>
                Math.Max(Stat(boost, Stats.BuildingHealth, 1) - 1, boost.DamageShare(Stats.BuildingAttack, colour))),
            "Swap boost" => -Gain(Commodities.Elixir, done => game.Profile.RequestSpinBuildBuff(card.IID, done)),
            "Extra guards" => Help(card, (boost, _) => Stat(boost, Stats.MoreGuards)),
            "Seconds per guard" => Help(card, (boost, _) => Stat(boost, Stats.GuardInterval)),
            "Highest rarity" => Bar(card),
            "Islands in reach" => Explore(),
            "Hours off each job" => (Figure("BuildTime", Owner())[0] - Figure("BuildTime", Rules)[0]) / 3600,
            _ => double.NaN,
        };

        static double Stat(EquippedBuff boost, int stat, float value = 0) =>
            boost.Modify(value, stat, 0, (_, _) => true);
    }

    /// <summary>The most that it does for a hut beside it, of whatever colour.</summary>
    static double Help(MetaCard card, Func<EquippedBuff, DamageElement, double> figure)
    {
        var huts = Huts.Select((hut, side) => Standing(hut, Place.GetNeighbour(side))).ToList();
        foreach (var (number, hut) in huts.Index())
            hut.IID = $"hut{number}";
        var island = new IslandCards([card, .. huts]);
        return huts.Zip(Colours).SelectMany(hut =>
            island.BuildingBuffs(hut.First.IID).Select(boost => figure(boost, hut.Second))).DefaultIfEmpty().Max();
    }

    /// <summary>In per cent of what the machine has in a new garage.</summary>
    static double Machine(MetaCard garage)
    {
        var machine = Rules.Definitions.CardDefinition<AttributeCardDefinition>("attributeVehBuggy_1")!;
        var armed = new MetaCard(garage) { AF = [machine.FriendlyID], AA = [BuildingAmmo.Full] };
        var deck = armed.TargetEnemyDeckName(machine.EnemyDeckTargets()[0]);
        return 100 * DefenceFigures.DecksOf(armed).PullEnemyCard(deck)!.HPMax / machine.GetHitPoints();
    }

    double Collect(MetaCard card, int hours)
    {
        var goods = Rules.Building(card)!.ProduceFID!;
        game.Edit(player =>
        {
            var producer = player.Cards.First(other => other.IID == card.IID);
            (producer.ValueStore, producer.LastCollectTime) = (0, new ServerTime(player.Now.AddHours(-hours)));
            player.Card(goods).Value = 0;
        });
        var made = Gain(goods, done => game.Profile.RequestCollectCommodity([card.IID], done));
        game.Edit(player => player.Card(goods).Value = Plenty);
        return made;
    }

    /// <summary>How much less the captain's stores would take without it.</summary>
    double Store(string goods, MetaCard card)
    {
        var room = 0;
        game.Edit(player =>
        {
            var store = player.Cards.First(other => other.IID == card.IID);
            room = Fill(player);
            store.FID = Hut;
            room -= Fill(player);
            (store.FID, player.Card(goods).Value) = (card.FID, Plenty);
        });
        return room;

        int Fill(PlayerProfile player)
        {
            player.Card(goods).Value = 0;
            return player.Stow(goods, int.MaxValue, PlayerProfile.Source.Other);
        }
    }

    double Reload(MetaCard card)
    {
        game.Edit(player => player.Cards.First(other => other.IID == card.IID).AA = [0]);
        string[] load = [new IslandCards(assetLOD: 1).Card(card.IID)!.AssignedAttribute()!];
        return -Gain(Commodities.Oil, done => game.Profile.RequestAttachConsumable(card.IID, load, done));
    }

    /// <summary>The highest rarity of those whom the server lets it bar.</summary>
    double Bar(MetaCard blocker) => Rules.Definitions.CardDefinitions<SquadCardDefinition>()
        .Where(member => member.Base != null).DistinctBy(member => member.RarityInt)
        .Where(member =>
        {
            var id = Own(member.FriendlyID);
            return game.Send(done => game.Profile.RequestAttachIIDs(blocker.IID, [id], done)) == Fine;
        })
        .Max(member => (double?)member.RarityInt) ?? 0;

    /// <summary>The islands to which the server lets the Search Plane clear the way.</summary>
    double Explore()
    {
        var map = ArchipelagoManager.Instance;
        var islands = Enumerable.Range(0, map.Rows * map.Columns)
            .Select(cell => new GridLocation(cell / map.Columns, cell % map.Columns))
            .Where(cell => map.GetPlotDefinition(map.GetPlotTypeAndIndex(cell.Row, cell.Column).Type)?.TypeName
                is ArchipelagoManager.PlotType_PVE or ArchipelagoManager.PlotType_rbase)
            .ToList();
        game.Edit(player =>
        {
            PreparedPlayers.UncoverSea(player);
            var open = player.Card(MiscCards.Uncovered);
            var water = open.Y!.Zip(open.X!, (row, column) => new GridLocation(row, column)).Except(islands).ToList();
            (open.X, open.Y) = ([.. water.Select(cell => cell.Column)], [.. water.Select(cell => cell.Row)]);
            player.Card(Commodities.Gold).Value = Plenty;
        });
        return islands.Count(cell =>
            game.Send(done => game.Profile.RequestUncoverArch([cell.Column, cell.Row], done)) == Fine);
    }

    IEnumerable<Row> Overloads()
    {
        foreach (var site in Rules.Definitions.CardDefinitions<BuildingCardDefinition>())
        {
            if (site is not { Level: 0, OverloadCost.Length: > 0 })
                continue;

            var id = Build(site);
            MetaCard Card() => game.Profile.FindCard(id)!;
            var (what, plain) = ($"overload of {site.BaseID}", Does("Boost", Card()));
            yield return Buy(what, site.OverloadCost, done => game.Profile.RequestOverload(id, done));
            yield return Compare($"{what}, twice the boost", 2 * plain, Does("Boost", Card()));
            yield return Compare(
                $"{what}, seconds", Rules.Tunables.BuildingOverloadTime,
                (Card().TimeStamps![0]!.Time - Rules.Now).TotalSeconds, 1);
        }
    }

    static StoredPlayer Owner(params MetaCard[] cards)
    {
        foreach (var (number, card) in cards.Index())
            card.IID = $"c{number}";
        return new(Rules.Definitions, Rules.BuffDefinitions, Rules.Tunables, cards, Rules.Now);
    }

    static MetaCard Standing(string id, GridLocation place, params string[] loaded) => new()
    {
        FID = id,
        X = [place.Column],
        Y = [place.Row],
        A = [0],
        G = [0],
        AF = loaded.Length == 0 ? null : loaded,
        AA = loaded.Length == 0 ? null : [BuildingAmmo.Full],
    };

    /// <summary>On a way that passes the first card and a hut beside it.</summary>
    static double Strength(MetaTroops? guards, params MetaCard[] cards)
    {
        var beside = Place.GetNeighbour(0);
        return new Muster(Owner([.. cards, Standing(Hut, beside)]), guards).Along([Place, beside]);
    }

    /// <summary>By now all buildings are at their last level.</summary>
    IEnumerable<Row> Research()
    {
        foreach (var first in Rules.Definitions.CardDefinitions<AttributeCardDefinition>())
        {
            var kind = FriendlyIDs.Base(first.FriendlyID);
            if (first is not { Level: 1, Tree: 0, LevelUpID.Length: > 0 } || kind is "attributePVEBoss")
                continue;

            var before = 0.0;
            foreach (var level in Rules.Definitions.Chain(first))
            {
                var id = level.FriendlyID;
                var does = kind switch
                {
                    AttributeCardDefinition.Builders or AttributeCardDefinition.Turrets or AttributeCardDefinition.Scaffold =>
                        AttributeCardDefinition.GetModValue(kind, Owner(new MetaCard { FID = id })),
                    _ when kind.HasPrefix("attributeTroop") =>
                        Strength(new() { Troops = [id], TroopCount = [1] }, Standing("buildingHQ_5", Place)),
                    _ when kind.HasPrefix(AttributeCardDefinition.Vehicle) =>
                        Strength(null, Standing("buildingBunkerVcle_1", Place, id), new() { FID = id }),
                    _ => Strength(null, Standing("buildingHQ_5", Place, id), new() { FID = id }),
                };
                yield return new(id, "more than before", $"{does:0.#} after {before:0.#}", does > before);
                before = does;

                if (level.GetResearchCost(Rules) is not { } price || level.LevelUpTime == 0)
                    continue;

                var time = TimeSpan.FromSeconds(level.GetResearchTime(Rules));
                yield return Buy(id, CommodityAmount.AtOnce([price], time, Rules), AtOnce(Own(id)));
            }
        }
    }

    /// <summary>Given to a member of the cartel who asks for them.</summary>
    IEnumerable<Row> Guards()
    {
        foreach (var level in Rules.Tunables.TroopDonateList.SelectMany(id =>
            Rules.Definitions.Chain(Rules.Definitions.CardDefinition<AttributeCardDefinition>(id))))
        {
            if (level.Level == 0)
                continue;

            var request = MetaID.None;
            Own(level.FriendlyID);
            game.Edit(player => request = CartelChat.Of(player)
                .AskForTroops(ChatAuthor.Of(player.CartelMembers()[0], null), player.Now, "", slots: 20).InternalID!);
            var (what, experience) = ($"{level.FriendlyID} given", Rules.Commodity(Commodities.XP));
            yield return Buy(
                what, level.GetTroopDonateCosts()[..1],
                done => game.Profile.RequestCartelDonateTroops(request, [level.FriendlyID], done));
            yield return Compare(
                $"{what}, experience", level.GetDonationReward(Rules.Tunables).Sum(reward => reward.Amount),
                Rules.Commodity(Commodities.XP) - experience);
        }
    }

    static IEnumerable<Row> Skills() =>
        from rank in Rules.Definitions.CardDefinitions<AttributeCardDefinition>()
        where rank is { Tree: > 0, Level: > 0 }
        let text = AttributeCardDefinition.GetCardDescription(FriendlyIDs.Base(rank.FriendlyID))
            + MenuMode_Helpers.FormatPercentage(rank.BuffValues![0])
        from row in Measure(rank.FriendlyID, rank.Buff!, rank.BuffValues, new() { FID = rank.FriendlyID }, text)
        select row;

    static IEnumerable<Row> Stars()
    {
        var member = Rules.Definitions.CardDefinition<SquadCardDefinition>("squad0001_1_1")!;
        return member.Base!.ValidBuffs!.Index().SelectMany(star => Measure(
            star.Item, star.Item, null, new() { FID = member.FriendlyID, Buffs = [star.Index] },
            TextManager.Msg($"BUFFDESC_{star.Item}")));
    }

    /// <param name="carrier">The card that brings the buff into prices.</param>
    /// <param name="text">What the player reads of it, in per cent.</param>
    static IEnumerable<Row> Measure(string what, string buff, float[]? values, MetaCard carrier, string text)
    {
        foreach (var stat in Rules.BuffDefinitions.Find(buff)!.ModifyStat!)
        {
            var before = Figure(stat, Owner(Others()));
            Buffs.EquipHeroItemBuff(buff, values, SourceType.Test);
            SquadSkillManager.Instance.UpdateSkillEffects();
            var after = Figure(stat, Owner([carrier, .. Others()]));
            Buffs.RemoveBuffs(SourceType.Test);
            SquadSkillManager.Instance.UpdateSkillEffects();
            var changes = before.Zip(after, (was, now) => 100 * ((now / was) - 1));
            yield return Compare($"{what} {stat}, %", Read(text), changes.MaxBy(Math.Abs));
        }

        static MetaCard[] Others() => Array.ConvertAll(
            (string[])["buildingGoldVault_5", "buildingOilTank_5", "buildingElixirVat_5"], id => Standing(id, Place));
    }

    /// <summary>What the game makes of a stat; for each colour if that matters.</summary>
    static double[] Figure(string stat, RuleContext owner)
    {
        var hq = Rules.Definitions.CardDefinition<BuildingCardDefinition>("buildingHQ_10")!;
        var study = Rules.Definitions.CardDefinition<AttributeCardDefinition>("attributeTroopRunner_9")!;
        var medals = Rules.Definitions.CardDefinitions<SquadCardDefinition>()
            .MaxBy(step => step.LevelUpCost.FirstOrDefault().Amount)!;
        return stat switch
        {
            "SquadAttack" => Array.ConvertAll(Colours, colour => Hit(colour)),
            "SkillAttack" => [ApplyBuildingDamage.NewAttacker(new(), DamageElement.RED, 10_000)
                .ApplyToReceiver(DefenceFigures.Receiver(DamageElement.RED))],
            "SquadReceiver" => [Taken()],
            "SquadHP" => Array.ConvertAll(Colours, colour =>
                (double)Buffs.ModifyStat(10_000, BuffManager.SquadHPHash, DefenceFigures.Receiver(colour))),
            "SquadROF" => [SquadSkillManager.Instance.GetROF(DamageElement.RED, Weapon.OwnerType.PlayerHuman)],
            "EnemyROF" => [SquadSkillManager.Instance.GetROF(DamageElement.RED, Weapon.OwnerType.Enemy)],
            "PromotionCost" => [medals.GetMedalLevelUpCost(owner)!.Value.Amount],
            "XPBoost" => [hq.GetLevelUpCommodityReward(Commodities.XP, out var xp, owner) ? xp : 0],
            "BuildTime" => [hq.GetBuffedLevelUpTime(owner).TotalSeconds],
            "BuildCost" => [hq.GetBuildCost(owner)[0].Amount],
            "ScoutCost" => [owner.RevealPrice(10_000)],
            "ResearchTime" => [study.GetResearchTime(owner)],
            "GoldStorage" => [owner.StorageCapacity(Commodities.Gold)!.Value],
            "OilStorage" => [owner.StorageCapacity(Commodities.Oil)!.Value],
            "PinkStorage" => [owner.StorageCapacity(Commodities.Elixir)!.Value],
            "BuildingHP" or "BuildingATK" => [new Muster(owner, null).Along([Place])],
            _ => [double.NaN],
        };
    }

    static double Hit(DamageElement colour)
    {
        var attacker = new DamageAttacker();
        attacker.SetOwner(DamageHandlerBase.Owner.Player);
        attacker.ParseAttacker(colour, 10_000, Buffs.ModifyDamageString("", BuffManager.SquadAttackHash, attacker));
        attacker.ParseConditionStrings();
        return attacker.ApplyToReceiver(DefenceFigures.Receiver(colour));
    }

    static double Taken()
    {
        var receiver = new DamageReceiver();
        var modifiers = Buffs.ModifyDamageString("", BuffManager.SquadReceiverHash, receiver);
        receiver.ParseReceiver(DamageElement.RED, modifiers);
        var attacker = new DamageAttacker();
        attacker.ParseAttacker(DamageElement.RED, 10_000, "");
        return attacker.ApplyToReceiver(receiver);
    }

    /// <summary>A member's levels at once, and the golden seats of the boat.</summary>
    IEnumerable<Row> Squad()
    {
        var (member, squad) = (game.Profile.SquadCards[0].IID, SquadManager.Instance);
        MetaCard Card() => game.Profile.FindCard(member)!;
        while (Rules.Definition<SquadCardDefinition>(Card()) is { LevelUpID: not null } step)
        {
            yield return Buy(step.FriendlyID, step.GetImmediateLevelUpCost(), AtOnce(member));
            if (Card().FID == step.FriendlyID)
                break;
        }

        var boat = Own("barrackSquadGull_1");
        var first = Rules.Definitions.CardDefinition<BarrackCardDefinition>("barrackSquadGull")!;
        foreach (var (number, price) in first.GoldSquareCosts.Index())
        {
            var what = $"golden seat {number + 1}";
            yield return Buy(what, [price], done => game.Profile.RequestGoldBarracks(boat, done));
            squad.BuildSquadDeck([Card()], 0);
            var (attack, health) = ((double)squad.TotalSquadATK, (double)squad.TotalSquadHP);
            squad.BuildSquadDeck([Card()], game.Profile.FindCard(boat)!.Buffs![0]);
            var (more, longer) = (Rules.Tunables.GoldSquadAttackBoost, Rules.Tunables.GoldSquadHPBoost);
            yield return Compare($"{what}, attack", more, squad.TotalSquadATK / attack, 0.01);
            yield return Compare($"{what}, health", longer, squad.TotalSquadHP / health, 0.01);
        }
    }

    IEnumerable<Row> Shields()
    {
        game.Edit(player => player.Troops.ShieldUntil = null);
        foreach (var (index, seconds, price) in ModalPVPPurchaseShieldDialog.ReadOffers(Rules.Tunables.ShieldCostTime))
        {
            var before = MenuMode_Helpers.GetShieldSeconds();
            yield return Buy($"shield {index}", [price], done => game.Profile.RequestPurchaseShield(index, done));
            yield return Compare($"shield {index}, seconds", seconds, MenuMode_Helpers.GetShieldSeconds() - before, 2);
        }
    }

    IEnumerable<Row> Guests()
    {
        foreach (var level in TestGame.ServerData.Privileges)
        {
            var does = 0.0;
            game.Edit(player =>
            {
                player.FindByFID(MiscCards.VIP)?.Value = 0;
                player.Card(Commodities.VIP).Value = level.Points;
                if (level.Code == VIPInfo.DailyGems)
                {
                    player.State<Allowances>().LastGuestDay = default;
                    Allowances.PostDue(Inbox.Of(player), player);
                    does = CommodityAmount.Parse(Inbox.Of(player).Letters.SelectMany(letter => letter.Rewards))
                        .Last(gift => gift.Commodity == Commodities.Gem).Amount;
                }
                else if (level.Code == VIPInfo.MissionLootBoost)
                {
                    does = 100 * (LootBoost.Take(player, PlayerProfile.Source.PvE) - 1);
                }
            });
            if (level.Code == VIPInfo.PvPFreeEnemy)
                does = Gain(Commodities.Gold, done => game.Profile.RequestPvPFindEnemy(done));

            yield return Compare(TextManager.Msg(level.Text), Read(TextManager.Msg(level.Text)), does);
        }
    }

    IEnumerable<Row> Sales()
    {
        // Land opens in one order.
        List<string> deeds = [.. HomeLand.OpeningOrder.Select(HomeLand.DeedOf)];
        var purchases = TestGame.ServerData.Purchases;
        foreach (var offered in purchases.OrderBy(item => deeds.IndexOf(item.Items.FirstOrDefault(""))))
        {
            var item = offered.For(Rules);
            if (item.Items.All(id =>
                id == deeds[0] || Rules.CardByFriendlyID(CardTypes.Attribute, id) != null))
                continue; // such things are had once

            string[] goods = [.. item.Items.Where(Commodities.IsCommodity)];
            double Held() => goods.Sum(entry => Rules.Commodity(Pairs.Name(entry)));
            var before = Held();
            yield return Buy(item.Id, [item.Price], done => game.Profile.RequestPurchaseItem(item.Id, done));
            var cards = game.Profile.VeryRawRewards?.FriendlyIDs?.Length ?? 0;
            yield return goods.Length > 0
                ? Compare($"{item.Id}, goods", goods.Sum(Pairs.Number), Held() - before)
                : Compare($"{item.Id}, cards", item.Items.Length, cards);
        }

        foreach (var offer in TestGame.ServerData.Offers)
        {
            game.Edit(player => player.Card(StoreRule.Receipts).TS = null);
            yield return Compare($"{offer.FriendlyID}, gems", offer.Gems, Gain(Commodities.Gem, done =>
                game.Profile.RequestPurchaseReport("", 0, "", offer.FriendlyID, offer.FriendlyID, offer.IapID, done)));
        }
    }

    public sealed record Row(string What, string Promise, string Does, bool Holds);
}
