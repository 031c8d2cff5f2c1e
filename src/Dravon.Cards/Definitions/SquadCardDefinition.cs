using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>One step in the life of a squad member; the base definition holds what all steps share.</summary>
public sealed class SquadCardDefinition : CardDefinition
{
    public int Rank;

    /// <summary>The level at which this step begins.</summary>
    public int Level;

    /// <summary>In percent of the base definition's first initial value.</summary>
    public float HitPointsMod, AttackPointsMod;

    public float Speed;
    public string? BaseID;
    public int LevelUpTime;
    public int[]? InitialHitPoints;
    public int[]? InitialAttackPoints;
    public string[]? InitialWeapon;
    public string[]? InitialSkill;
    public string[]? ValidBuffs;
    public string? PrestigeID;
    public CommodityAmount[] PrestigeCost = [];
    public string? TransmuteID;
    public CommodityAmount[] TransmuteCost = [];
    public string[]? SellReward;
    public string? CardIcon;
    public string? CardModel;
    public string? GroupName;

    /// <summary>Which packs hold it: the word for its colour, or a name that a special pack asks for.</summary>
    public string? PackGroup;

    public string? UiFlags;
    public string? BuffClass;

    [JsonInclude] string? rarity;
    [JsonInclude] string? skinID;
    [JsonInclude] string? sidekickDeck;

    /// <summary>Null for a base definition itself.</summary>
    public SquadCardDefinition? Base => Catalog.CardDefinition<SquadCardDefinition>(BaseID);

    public SquadCardDefinition? Next => Catalog.CardDefinition<SquadCardDefinition>(LevelUpID);

    public string? Rarity { get => FriendlyIDs.Or(rarity, Base?.rarity); init => rarity = value; }

    public int RarityInt => Enum.TryParse<CardRarity>(Rarity, ignoreCase: true, out var value) ? (int)value : 0;

    public string SkinID { get => FriendlyIDs.Or(skinID, Base?.skinID) ?? ""; init => skinID = value; }

    public string SidekickDeck
    {
        get => FriendlyIDs.Or(sidekickDeck, Base?.sidekickDeck) ?? "";
        init => sidekickDeck = value;
    }

    public string Icon => FriendlyIDs.Or(CardIcon, Base?.CardIcon) ?? "";

    /// <summary>From here a member goes into the top rank, or back to the first for prestige.</summary>
    public bool IsLastStepBeforeTopRank => Next is { } next && next.Rank > Rank && next.Rank == GetMaxRank(this);

    public string BaseDefinitionFriendlyID => FriendlyIDs.Base(FriendlyID);

    public static MetaCard CardInstanceDelegate(CardDefinition definition, MetaCard card, string initialiser)
    {
        card.FID = initialiser;
        return card;
    }

    public static int GetLevel(MetaCard card, RuleContext player) =>
        player.Definition<SquadCardDefinition>(card) is { } step ? step.Level + card.Value + (int)card.ValueStore : 0;

    public static float GetHP(MetaCard card, RuleContext player) =>
        player.Definition<SquadCardDefinition>(card) is { } step ? step.GetHP(card, step.Base, step.Next, player) : 0;

    public static float GetATK(MetaCard card, RuleContext player) =>
        player.Definition<SquadCardDefinition>(card) is { } step ? step.GetATK(card, step.Base, step.Next, player) : 0;

    /// <summary>The step at which the player's own member of the same kind stands.</summary>
    public static SquadCardDefinition? GetCurrentSquadDef(string friendlyID, RuleContext player) =>
        player.Definition<SquadCardDefinition>(GetOwnedCard(friendlyID, player));

    /// <summary>The player's own member of the same kind, at whatever step.</summary>
    public static MetaCard? GetOwnedCard(string friendlyID, RuleContext player) =>
        player.Definitions.CardDefinition<SquadCardDefinition>(friendlyID) is { } wanted
            ? Array.Find(
                player.Cards(CardTypes.Squad),
                card => player.Definition<SquadCardDefinition>(card)?.BaseID == wanted.BaseID)
            : null;

    /// <summary>The highest rank that the chain rises to from this step.</summary>
    public static int GetMaxRank(SquadCardDefinition definition) =>
        definition.Climb((step, next) => next.Rank > step.Rank || step.StaysInRank(next)).Rank;

    /// <summary>The highest level within the step's rank.</summary>
    public static int GetMaxLevel(SquadCardDefinition definition) => definition.GetMaxLevelDef().Level;

    /// <summary>The lowest level within the step's rank.</summary>
    public static int GetMinLevel(SquadCardDefinition definition) =>
        definition.Catalog.CardDefinitions<SquadCardDefinition>()
            .Where(step => step.BaseID == definition.BaseID && step.Rank == definition.Rank)
            .Append(definition)
            .Min(step => step.Level);

    public SquadCardDefinition GetMaxLevelDef() => Climb((step, next) => step.StaysInRank(next));

    /// <summary>Whether the way to that step is a plain level-up and no promotion.</summary>
    public bool StaysInRank(SquadCardDefinition next) => next.Rank == Rank && next.Level >= Level;

    public int GetHP(MetaCard card, SquadCardDefinition? baseDef, SquadCardDefinition? next, RuleContext player) =>
        (int)Scale(
            baseDef?.InitialHitPoints,
            Blend(HitPointsMod, next?.HitPointsMod ?? 0, card, next),
            card.PrestigeLevel * player.Tunables.SquadHPScalePerPrestige);

    public float GetATK(MetaCard card, SquadCardDefinition? baseDef, SquadCardDefinition? next, RuleContext player) =>
        Scale(
            baseDef?.InitialAttackPoints,
            Blend(AttackPointsMod, next?.AttackPointsMod ?? 0, card, next),
            card.PrestigeLevel * player.Tunables.SquadAPScalePerPrestige);

    public string[] AllWeaponIDs(SquadCardDefinition? baseDef) =>
        InitialWeapon is { Length: > 0 } ? InitialWeapon : baseDef?.InitialWeapon ?? [];

    public List<CommodityAmount> GetLevelUpCost(RuleContext player) =>
        CommodityAmount.CostStringToCommodityList(LevelUpCost, Stats.BuildCost, player);

    /// <summary>The medals that the next step costs; none unless the step names exactly one price.</summary>
    public CommodityAmount? GetMedalLevelUpCost(RuleContext player) =>
        LevelUpCost is [{ Amount: > 0 and var amount } only]
            ? only with { Amount = (int)MathF.Ceiling(player.ModifyStat(amount, Stats.PromotionCost)) }
            : null;

    /// <summary>
    /// The medals for the member's next rank, if it can begin now, the player has them and the boat takes that rank.
    /// </summary>
    public static CommodityAmount? GetOpenPromotion(MetaCard card, RuleContext player) =>
        player.Definition<SquadCardDefinition>(card) is { Next: { } next } step && !step.StaysInRank(next)
        && !card.UnderConstruction(player) && !BarrackCardDefinition.Outgrows(next.Rank, player)
        && step.GetMedalLevelUpCost(player) is { } medals && player.CanAfford([medals])
            ? medals
            : null;

    public List<CommodityAmount> GetImmediateLevelUpCost(RuleContext player) =>
        GetMedalLevelUpCost(player) is { } medals
            ? CommodityAmount.AtOnce([medals], GetBuffedLevelUpTime(player), player)
            : [];

    public TimeSpan GetBuffedLevelUpTime(RuleContext player) => player.ModifyTime(LevelUpTime, Stats.PromotionTime);

    public override void AfterRead()
    {
        PoolBaseStrings();
        Pool(ref BaseID);
        Pool(ref CardModel);
        Pool(ValidBuffs);
        Pool(SellReward);
        Pool(InitialWeapon);
        Pool(InitialSkill);
    }

    static float Scale(int[]? initial, float percent, float prestigeBonus) =>
        initial is [var reference, ..] ? MathF.Floor(reference * percent * (prestigeBonus + 1) / 100) : 0;

    /// <summary>Levels gained within a step move its value towards that of the next.</summary>
    float Blend(float own, float ofNext, MetaCard card, SquadCardDefinition? next)
    {
        if (next == null || card.Value <= 0 || next.Rank != Rank || next.Level == Level)
            return own;

        var t = (float)(Math.Min(Level + card.Value, next.Level) - Level) / (next.Level - Level);
        return t * ofNext + (1 - t) * own;
    }

    SquadCardDefinition Climb(Func<SquadCardDefinition, SquadCardDefinition, bool> goesOn)
    {
        var reached = this;
        foreach (var next in Catalog.Chain(Next))
        {
            if (!goesOn(reached, next))
                break;

            reached = next;
        }

        return reached;
    }
}
