using System.Text.RegularExpressions;
using Dravon.Server;
using static Dravon.Cards.EquippedBuff;

namespace Dravon.Game.Tests;

/// <summary>All that can be paid for: what it promises, and what the game's own rules make of it.</summary>
sealed partial class Worth : IDisposable
{
    /// <summary>Prices are whole numbers, so a percentage of them is a little off.</summary>
    const double Rounding = 0.6;

    const string Plane = "buildingSearchPlane", Hut = "buildingGuardWave_3";

    static readonly GridLocation Place = new(10, 6);

    static readonly DamageElement[] Colours =
        [DamageElement.RED, DamageElement.GREEN, DamageElement.BLUE, DamageElement.PURPLE, DamageElement.YELLOW];

    readonly ConnectedGame game = new();

    public Worth()
    {
        game.FetchPostBoot();
        game.Edit(player =>
        {
            PreparedPlayers.Captain(player);
            player.Record.FirstLogin = new ServerTime(player.Now.AddDays(-15));
            foreach (var goods in (string[])[Commodities.Gold, Commodities.Gem, "commodityTicket", "commodityLandUnlock"])
                player.Give(goods, 100_000_000);
        });
    }

    static RuleContext Rules => ProfileManager.Instance.Rules;

    static BuffManager Buffs => BuffManager.Instance;

    public IEnumerable<Row> Rows() => [.. Buildings(), .. Research(), .. Skills(), .. Stars(), .. Guests(), .. Sales()];

    public void Dispose() => game.Dispose();

    [GeneratedRegex(@"\d+(\.\d+)?")]
    static partial Regex Number { get; }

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
        AssignedIIDs = ["somebody"],
    };

    /// <summary>On a way that passes the first card and a hut beside it.</summary>
    static double Strength(MetaTroops? guards, params MetaCard[] cards)
    {
        var beside = Place.GetNeighbour(0);
        return new Muster(Owner([.. cards, Standing(Hut, beside)]), guards).Along([Place, beside]);
    }

    static IEnumerable<Row> Buildings()
    {
        foreach (var site in Rules.Definitions.CardDefinitions<BuildingCardDefinition>())
        {
            if (site is not { Level: 0, BaseID: not null, BuildingType: not BuildingCardDefinition.BuildingTypeDecoration })
                continue;

            double[] before = [];
            foreach (var level in Rules.Definitions.Chain(site).Where(level => level.Level > 0))
            {
                var card = Standing(level.FriendlyID, Place);
                var owner = Owner(card);
                card.LastCollectTime = new ServerTime(owner.Now.AddHours(-1));
                double[] promised = [level.GetProductionRate(), .. level.GetStorageCapacities(owner).Values];
                double[] given =
                [
                    card.ProductionValue(owner),
                    .. level.GetStorageCapacities(owner).Keys.Select(goods => (double)(owner.StorageCapacity(goods) ?? 0)),
                ];
                double[] all = [.. given, Strength(null, card), Reach(level), Unlocks(level)];
                var grows = before.Length == 0 || all.Length > before.Length || all.Zip(before).Any(now => now.First > now.Second);
                var exact = promised.Zip(given).All(pair => Math.Abs(pair.First - pair.Second) < 0.5);
                yield return new(
                    level.FriendlyID, $"makes and holds {Text(promised)}", $"{Text(given)}; with strength {Text(all)}",
                    grows && exact);
                before = all;
            }
        }

        static double Unlocks(BuildingCardDefinition level) => level.GetDefinitionsUnlockedAtLevel(level.Level, Rules).Count;

        static double Reach(BuildingCardDefinition level) => level.BaseID != Plane ? 0
            : Enumerable.Range(0, ArchipelagoManager.Instance.Rows * ArchipelagoManager.Instance.Columns)
                .Count(cell => TestGame.ServerData.SeaMap.PlaneLevelFor(new(
                    cell / ArchipelagoManager.Instance.Columns, cell % ArchipelagoManager.Instance.Columns)) <= level.Level);
    }

    static string Text(IEnumerable<double> figures) => string.Join(' ', figures.Select(figure => $"{figure:0.#}"));

    static IEnumerable<Row> Research()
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
                    AttributeCardDefinition.Builders or "attributeHQTurrets" =>
                        AttributeCardDefinition.GetModValue(kind, Owner(new MetaCard { FID = id })),
                    _ when kind.HasPrefix("attributeTroop") =>
                        Strength(new() { Troops = [id], TroopCount = [1] }, Standing("buildingHQ_5", Place)),
                    _ when kind.HasPrefix(AttributeCardDefinition.Vehicle) =>
                        Strength(null, Standing("buildingBunkerVcle_1", Place, id), new() { FID = id }),
                    _ when kind.HasPrefix(AttributeCardDefinition.Mech) =>
                        Strength(null, Standing("buildingHQ_5", Place, id), new() { FID = id }),
                    _ => Strength(null, Standing("buildingHQ_5", Place, id), new() { FID = id }),
                };
                yield return new(id, "more than before", $"{does:0.#} after {before:0.#}", does > before);
                before = does;
            }
        }
    }

    static IEnumerable<Row> Skills() =>
        from rank in Rules.Definitions.CardDefinitions<AttributeCardDefinition>()
        where rank is { Tree: > 0, Level: > 0 }
        from row in Measure(rank.FriendlyID, rank.Buff!, rank.BuffValues, new() { FID = rank.FriendlyID }, rank.BuffValues![0])
        select row;

    static IEnumerable<Row> Stars()
    {
        var member = Rules.Definitions.CardDefinition<SquadCardDefinition>("squad0001_1_1")!;
        return member.Base!.ValidBuffs!.Index().SelectMany(star => Measure(
            star.Item, star.Item, null, new() { FID = member.FriendlyID, Buffs = [star.Index] },
            double.Parse(Number.Match(TextManager.Msg($"BUFFDESC_{star.Item}")).Value)));
    }

    /// <param name="carrier">The card that brings the buff into prices.</param>
    /// <param name="promised">In per cent.</param>
    static IEnumerable<Row> Measure(string what, string buff, float[]? values, MetaCard carrier, double promised)
    {
        foreach (var stat in Rules.BuffDefinitions.Find(buff)!.ModifyStat!)
        {
            var before = Figure(stat, Owner(Others()));
            Buffs.EquipHeroItemBuff(buff, values, SourceType.Test);
            SquadSkillManager.Instance.UpdateSkillEffects();
            var after = Figure(stat, Owner([carrier, .. Others()]));
            Buffs.RemoveBuffs(SourceType.Test);
            SquadSkillManager.Instance.UpdateSkillEffects();
            var change = before.Zip(after).Max(pair => Math.Abs(pair.Second / pair.First - 1) * 100);
            yield return new($"{what} {stat}", $"{promised}%", $"{change:0.##}%", Math.Abs(change - promised) < Rounding);
        }

        static MetaCard[] Others() =>
            [Standing("buildingGoldVault_5", Place), Standing("buildingOilTank_5", Place), Standing("buildingElixirVat_5", Place)];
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
            "SquadHP" => Array.ConvertAll(
                Colours, colour => (double)Buffs.ModifyStat(10_000, BuffManager.SquadHPHash, DefenceFigures.Receiver(colour))),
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
        receiver.ParseReceiver(DamageElement.RED, Buffs.ModifyDamageString("", BuffManager.SquadReceiverHash, receiver));
        var attacker = new DamageAttacker();
        attacker.ParseAttacker(DamageElement.RED, 10_000, "");
        return attacker.ApplyToReceiver(receiver);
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
                    does = Math.Round(LootBoost.Take(player, PlayerProfile.Source.PvE) - 1, 3);
                }
            });
            if (level.Code == VIPInfo.PvPFreeEnemy)
            {
                var gold = game.Profile.Rules.Commodity(Commodities.Gold);
                game.Succeed(done => game.Profile.RequestPvPFindEnemy(done));
                does = gold == game.Profile.Rules.Commodity(Commodities.Gold) ? 1 : 0;
            }

            yield return new($"guest from {level.Points} points", $"{level.Value1:0.##}", $"{does}", Math.Abs(does - level.Value1) < 0.001);
        }
    }

    IEnumerable<Row> Sales()
    {
        // Land opens in one order.
        List<string> deeds = [.. HomeLand.OpeningOrder.Select(HomeLand.DeedOf)];
        foreach (var offered in TestGame.ServerData.Purchases.OrderBy(item => deeds.IndexOf(item.Items.FirstOrDefault(""))))
        {
            var item = offered.For(Rules);
            if (item.Items.All(id =>
                id == deeds[0] || Rules.CardByFriendlyID(CardTypes.Attribute, id) != null))
                continue; // such things are had once

            string[] goods = [.. item.Items.Where(Commodities.IsCommodity)];
            var (before, price) = (Rules.Commodity(item.Price.Commodity), item.Price);
            var held = goods.Sum(entry => Rules.Commodity(Pairs.Name(entry)));
            var refusal = game.Send(done => game.Profile.RequestPurchaseItem(item.Id, done));
            var paid = before - Rules.Commodity(price.Commodity);
            var brought = goods.Length > 0
                ? goods.Sum(entry => Rules.Commodity(Pairs.Name(entry))) - held == goods.Sum(Pairs.Number)
                : game.Profile.VeryRawRewards?.FriendlyIDs?.Length == item.Items.Length;
            yield return new(
                item.Id, $"{string.Join(' ', item.Items)} for {price}", $"{refusal}, paid {paid}, all of it: {brought}",
                refusal == ServerDataManager.ServerErrorType.None && paid == price.Amount && brought);
        }

        foreach (var offer in TestGame.ServerData.Offers)
        {
            game.Edit(player => player.Card(StoreRule.Receipts).TS = null);
            var gems = Rules.Commodity(Commodities.Gem);
            game.Succeed(done =>
                game.Profile.RequestPurchaseReport("", 0, "", offer.FriendlyID, offer.FriendlyID, offer.IapID, done));
            var got = Rules.Commodity(Commodities.Gem) - gems;
            yield return new(offer.FriendlyID, $"{offer.Gems} gems", $"{got}", got == offer.Gems);
        }
    }

    public sealed record Row(string What, string Promise, string Does, bool Holds);
}
