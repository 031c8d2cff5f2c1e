using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>
/// One level of something that is researched or loaded: a skill, a kind of guard, a gun's ammunition.
/// </summary>
/// <remarks>Level 0 is the one before the first research. A player owns at most one card of each attribute.</remarks>
public sealed class AttributeCardDefinition : CardDefinition
{
    public const string Builders = "attributeBuilders";

    /// <summary>So many hours shorter is every building job.</summary>
    public const string Scaffold = "attributeScaffold";

    /// <summary>What the headquarters defends itself with: a mech, and so many guns.</summary>
    public const string Mech = "attributeHQMech", Turrets = "attributeHQTurrets";

    /// <summary>Who defends an isle's headquarters in place of its usual guards.</summary>
    public const string Boss = "attributePVEBoss", Crew = "attributeCrew";

    /// <summary>What other buildings have loaded.</summary>
    public const string Vehicle = "attributeVeh", Mines = "attributeMine", EmptySlot = "attributeTurEmpty";

    /// <summary>What a captain has learnt for the squad, and for the island: its health and its attack.</summary>
    public const string Grit = "attributeSkGrit", Aim = "attributeSkAim",
        Walls = "attributeBsWalls", Powder = "attributeBsPowder";

    /// <summary>The player has had the carrier repaired, and can raid others.</summary>
    public const string Carrier = "attributePVPUnlock_1";

    static readonly DamageElement[] DeckColours =
        [DamageElement.BLUE, DamageElement.RED, DamageElement.GREEN, DamageElement.PURPLE, DamageElement.YELLOW];

    public int Level;
    public int LevelUpTime;

    /// <summary>"building:level" that researching the next level needs.</summary>
    public string[]? Requirements;

    public float AttributeMod;

    /// <summary>The skill chart it belongs to: 1 the captain's, 2 the island's, 0 none.</summary>
    public int Tree;

    public uint[]? Layout;

    /// <summary>What must be reached before this one is open: "heroLevel_5", or levels of other attributes.</summary>
    public string[]? CreateRequirement;

    public string? Buff;
    public float[]? BuffValues;
    public int TroopSlots;

    /// <summary>The price of one unit, to reload or to donate.</summary>
    public CommodityAmount[] Costs = [];

    public string? CardIcon;
    public string[]? EnemyDeckMapping;
    public string[]? EnemyDeckBuffs;
    public string? CardModel;
    public string? CardText;
    public bool CanReArm;
    public bool OverrideAmmo;
    public bool LockToBuilding;
    public string? AttackType;
    public float AmmoDrain;
    public bool OverrideAllDecks;

    [JsonInclude] string? buildingProxy;

    Dictionary<string, string>? attributeEnemyDeckMap;
    List<string>? enemyDeckTargets;

    /// <summary>The building whose decks and health stand for this attribute; level 0 may name it for all.</summary>
    public string? BuildingProxy
    {
        get => FriendlyIDs.Or(buildingProxy, LevelZeroCard()?.buildingProxy);
        init => buildingProxy = value;
    }

    public string? ModelAssetKey => CardModel;

    public string[]? AttributeEnemyDeckBuffs => EnemyDeckBuffs;

    public static MetaCard? GetCard(string baseID, RuleContext player)
    {
        foreach (var card in player.Cards(CardTypes.Attribute))
        {
            if (card.FID.HasPrefix(baseID) && card.FID.AsSpan(baseID.Length) is ['_', ..])
                return card;
        }

        return null;
    }

    public static string GetCurrentFID(string baseID, RuleContext player) =>
        GetCard(baseID, player)?.FID ?? $"{baseID}_0";

    /// <returns>What the player's level of the attribute grants; -1 if there is no such attribute.</returns>
    public static float GetModValue(string baseID, RuleContext player) =>
        player.Definitions.CardDefinition<AttributeCardDefinition>(GetCurrentFID(baseID, player))?.AttributeMod ?? -1;

    /// <returns>What the last level grants; null if the chain is broken.</returns>
    public static float? GetMaximumModValue(string baseID, CardCatalog catalog)
    {
        var last = catalog.Chain(catalog.CardDefinition<AttributeCardDefinition>($"{baseID}_0")).LastOrDefault();
        var broken = last?.LevelUpID is { Length: > 0 } next && catalog.CardDefinition(next) == null;
        return broken ? null : last?.AttributeMod;
    }

    public AttributeCardDefinition? LevelZeroCard() =>
        Catalog.CardDefinition<AttributeCardDefinition>(FriendlyIDs.LevelZero(FriendlyID));

    /// <returns>Null at the last level.</returns>
    public CommodityAmount? GetResearchCost(RuleContext player) =>
        LevelUpCost is [var first, ..]
            ? first with { Amount = player.ModifyAmount(first.Amount, Stats.ResearchCost) }
            : null;

    /// <returns>Seconds.</returns>
    public int GetResearchTime(RuleContext player) => player.ModifyAmount(LevelUpTime, Stats.ResearchTime);

    public List<CommodityAmount> GetAmmoCosts(RuleContext player) =>
        CommodityAmount.CostStringToCommodityList(Costs, Stats.AmmoCost, player);

    public List<CommodityAmount> GetTroopDonateCosts(RuleContext player) =>
        CommodityAmount.CostStringToCommodityList(Costs, Stats.TroopDonateCost, player);

    /// <summary>For giving one guard away: the more, the better trained and the larger it is, as its price.</summary>
    public IEnumerable<CommodityAmount> GetDonationReward(MetaConsts tunables) =>
        CommodityAmount.Parse(tunables.DonateTroopRewards)
            .Select(reward => reward with { Amount = reward.Amount * Math.Max(Level, 1) * Math.Max(TroopSlots, 1) });

    public DamageElement GetAttackType() =>
        DamageElementNames.FromName(FriendlyIDs.Or(AttackType, LevelZeroCard()?.AttackType)?.ToUpperInvariant());

    /// <summary>
    /// The deck that the attribute puts into each spawner of its building; level 0 may say it for all.
    /// </summary>
    public Dictionary<string, string>? AttributeEnemyDeckMap()
    {
        var holder = EnemyDeckMapping != null ? this : LevelZeroCard();
        return holder?.EnemyDeckMapping == null
            ? null
            : holder.attributeEnemyDeckMap ??= Pairs.ToMap(holder.EnemyDeckMapping);
    }

    public List<string> EnemyDeckTargets() =>
        enemyDeckTargets ??= [.. AttributeEnemyDeckMap()?.Values.Distinct() ?? []];

    public DamageElement GetDeckColour() =>
        EnemyDeckTargets()
            .SelectMany(deck => DeckColours.Where(colour => deck.Contains(colour.ColourCode)))
            .FirstOrDefault(DamageElement.Undefined);

    /// <summary>The first building that the player has, but at too low a level to research the next level.</summary>
    public (string Building, int Level)? UnmetRequirement(RuleContext player)
    {
        foreach (var (prefix, level) in Pairs.Numbers(Requirements))
        {
            if (player.Building(player.CardWithPrefix(CardTypes.Building, prefix))?.Level < level)
                return (prefix, level);
        }

        return null;
    }

    /// <summary>What still keeps this skill closed; empty when it is open to the player.</summary>
    public IEnumerable<string> MissingForCreation(RuleContext player) =>
        CreateRequirement?.Where(needed => !HasReached(needed, player)) ?? [];

    public override void AfterRead()
    {
        PoolBaseStrings();
        Pool(ref CardIcon);
        Pool(ref CardModel);
        Pool(ref CardText);
        Pool(Requirements);
    }

    static bool HasReached(string requirement, RuleContext player)
    {
        if (requirement.Split('_') is not [var name, var number] || !int.TryParse(number, out var level))
            return false;

        var reached = name == "heroLevel"
            ? player.GetHeroXPLevel()
            : player.Definition<AttributeCardDefinition>(GetCard(name, player))?.Level;
        return reached >= level;
    }
}
