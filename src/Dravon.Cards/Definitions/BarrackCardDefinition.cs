namespace Dravon.Cards;

/// <summary>One level of a squad's boat, which holds members in banks and limits their rank.</summary>
public sealed class BarrackCardDefinition : CardDefinition
{
    public const int CardsPerBank = 4;
    public const int BanksPerBarrack = 4;

    public int Level;
    public string? BaseID;

    /// <summary>On the first level: the price of each gold square, by how many the barrack has already.</summary>
    public CommodityAmount[] GoldSquareCosts = [];

    public int MaximumRank;

    /// <summary>Every barrack of the game; one that the player lacks comes with its first level and no card.</summary>
    public static List<(MetaCard? Card, BarrackCardDefinition Definition)> BuildBarrackList(RuleContext player)
    {
        List<(MetaCard?, BarrackCardDefinition)> barracks = [];
        foreach (var first in player.Definitions.CardDefinitions<BarrackCardDefinition>())
        {
            if (first is not { Level: 0, BaseID.Length: > 0 } || !first.FriendlyID.HasPrefix("barrackSquad"))
                continue;

            var card = player.CardWithPrefix(CardTypes.Barrack, first.BaseID);
            barracks.Add((card, player.Definition<BarrackCardDefinition>(card) ?? first));
        }

        return barracks;
    }

    public static bool GetIsMaxRankExceeded(MetaCard? card, BarrackCardDefinition? definition, RuleContext player) =>
        definition != null && ActiveBank(card, player)
            .Any(member => player.Definition<SquadCardDefinition>(member)?.Rank > definition.MaximumRank);

    /// <summary>Whether the boat has no seat for members of that rank, also for one who still waits ashore.</summary>
    public static bool Outgrows(int rank, RuleContext player) =>
        BuildBarrackList(player) is [var (_, boat), ..] && rank > boat.MaximumRank;

    public static bool GetIsEmpty(MetaCard? card, BarrackCardDefinition? definition, RuleContext player) =>
        definition == null || ActiveBank(card, player).Count == 0;

    /// <summary>The members whom the player's first boat would take on a raid.</summary>
    public static List<MetaCard> Squad(RuleContext player) =>
        ActiveBank(BuildBarrackList(player).FirstOrDefault().Card, player);

    /// <summary>The owned cards in the bank that the barrack would send on a raid.</summary>
    public static List<MetaCard> ActiveBank(MetaCard? barrack, RuleContext player) =>
        barrack == null ? [] : Members(barrack, RaidingBank(barrack, player), player);

    public static int RaidingBank(MetaCard barrack, RuleContext player) =>
        RaidingBank(barrack.Value, bank => Members(barrack, bank, player).Count > 0);

    /// <summary>The one that was looked at last; or, as nobody means to raid with an empty one, the next manned one.</summary>
    public static int RaidingBank(int lastSeen, Func<int, bool> isManned) =>
        Enumerable.Range(lastSeen, BanksPerBarrack).Select(bank => bank % BanksPerBarrack).FirstOrDefault(isManned, lastSeen);

    /// <summary>So many positions from the left are golden, in every bank.</summary>
    public static int GoldSquares(MetaCard? barrack) => barrack?.Buffs?.FirstOrDefault() ?? 0;

    static List<MetaCard> Members(MetaCard barrack, int bank, RuleContext player) =>
        player.Cards(barrack.AssignedIIDs?.Skip(bank * CardsPerBank).Take(CardsPerBank) ?? []);
}
