using System.Diagnostics.CodeAnalysis;

namespace Dravon.Cards;

public partial class MetaCard
{
    public const string BootCampPrefix = "buildingBootCamp_";
    public const string WarFactoryPrefix = "buildingWarFactory_";

    /// <summary>A timer may seem this much longer than it can be, because two clocks never quite agree.</summary>
    static readonly TimeSpan ClockSlack = TimeSpan.FromSeconds(10);

    PierPaths? decodedPaths;

    /// <summary>The cell of the card's anchor in the live layout.</summary>
    public GridLocation Location => new(GridY, GridX);

    /// <summary>The place of a booster's boost among those that its level offers.</summary>
    public int ChosenBoost => First(U);

    public string TypeIn(CardCatalog catalog) =>
        (cardType ??= catalog.CardDefinition(fID)?.CardType) ?? CardTypes.Unknown;

    public TimeSpan TimeTillUpgrade(RuleContext player) =>
        T != null && T.Time - player.Now is { Ticks: > 0 } left ? left : TimeSpan.Zero;

    public bool UnderConstruction(RuleContext player) => TimeTillUpgrade(player) > TimeSpan.Zero;

    /// <summary>The progress of a building, an obstacle or a misc card.</summary>
    /// <param name="completion">0 to 1.</param>
    public bool UnderConstruction(out TimeSpan remaining, out float completion, RuleContext player) =>
        Progress(LevelUpSeconds(player), ClockSlack, player, out remaining, out completion);

    /// <summary>What the next step of such a card takes, without the player's bonuses; clearing it away knows none.</summary>
    public int LevelUpSeconds(RuleContext player) => player.Definitions.CardDefinition(fID) switch
    {
        BuildingCardDefinition building => building.LevelUpTime,
        PlacementCardDefinition placement => placement.LevelUpTime,
        MiscCardDefinition misc => misc.LevelUpTime,
        _ => 0,
    };

    /// <summary>The progress of an attribute's research.</summary>
    public bool ContentUnderResearch(out TimeSpan remaining, out float completion, RuleContext player)
    {
        var seconds = player.Definition<AttributeCardDefinition>(this)?.LevelUpTime ?? 0;
        return Progress(seconds, TimeSpan.Zero, player, out remaining, out completion);
    }

    public bool TimeStampIsValidAndInTheFuture(int slot, RuleContext player) =>
        slot >= 0 && slot < TS?.Length && TS[slot]?.Time > player.Now;

    /// <returns>Gems; 0 when nothing runs or the rest is free.</returns>
    public int GetFinishCost(RuleContext player) =>
        UnderConstruction(player) ? GemPrices.OfTime(TimeTillUpgrade(player), player.Tunables) : 0;

    /// <param name="immediate">Paid in gems and done at once, which needs no builder.</param>
    public ResourceErrorType CanUpgrade(bool immediate, RuleContext player)
    {
        if (UnderConstruction(player))
            return ResourceErrorType.UnderConstruction;
        if (player.Building(this) is not { } building || building.NextLevelDefinition() == null)
            return ResourceErrorType.AtMaximumLevel;
        if (GetContentUnderResearch(out _, player))
            return ResourceErrorType.SubContentUnderConstruction;
        if (building.MissingProgress(player) is not ResourceErrorType.None and var missing)
            return missing;
        if (building.HasMissingDependencies(player))
            return ResourceErrorType.MissingDependency;
        if (!immediate && player.BuildersAvailable() < 1)
            return ResourceErrorType.InsufficientBuilders;

        return CanAffordToUpgrade(immediate, player) ? ResourceErrorType.None : ResourceErrorType.InsufficientFunds;
    }

    public bool CanAffordToUpgrade(bool immediate, RuleContext player) =>
        player.CanAfford(GetUpgradeCost(immediate, player));

    public List<CommodityAmount> GetUpgradeCost(bool immediate, RuleContext player) => player.Building(this) switch
    {
        null => [],
        var building => immediate ? building.GetImmediateBuildCost(player) : building.GetBuildCost(player),
    };

    /// <summary>What this building can research: something only for a boot camp and a war factory.</summary>
    public string[] ResearchList(MetaConsts tunables)
    {
        if (fID.HasPrefix(BootCampPrefix))
            return tunables.TroopDonateList;

        return fID.HasPrefix(WarFactoryPrefix) ? tunables.WarFactroyResearchList : [];
    }

    /// <param name="id">The attribute card whose research is running in this building.</param>
    public bool GetContentUnderResearch([NotNullWhen(true)] out MetaID? id, RuleContext player)
    {
        foreach (var research in ResearchList(player.Tunables))
        {
            if (AttributeCardDefinition.GetCard(FriendlyIDs.Base(research), player) is { } card
                && card.UnderConstruction(player))
            {
                id = card.IID;
                return true;
            }
        }

        id = null;
        return false;
    }

    /// <summary>What the card makes, how much of it a day, and how much it holds at most.</summary>
    public (string Commodity, float Rate, int Cap)? Production(CardCatalog catalog) =>
        catalog.CardDefinition(fID) switch
        {
            BuildingCardDefinition { ProduceFID.Length: > 0 } made => (made.ProduceFID, made.ProduceRate, made.ProduceCap),
            CommodityCardDefinition { ProduceFID.Length: > 0 } made => (made.ProduceFID, made.ProduceRate, made.ProduceCap),
            _ => null,
        };

    /// <summary>The amount that is ready to be collected.</summary>
    public float ProductionValue(RuleContext player)
    {
        if (CT == null || Production(player.Definitions) is not var (_, rate, cap))
            return 0;

        var days = (player.Now - CT.Time).TotalDays;
        return days < 0 ? VS : MathF.Max(MathF.Min(VS + (float)days * rate, cap), 0);
    }

    public string? WeaponIn(CardCatalog catalog) => SquadBase(catalog)?.InitialWeapon is [var first, ..] ? first : null;

    public string? SkillIn(CardCatalog catalog) => SquadBase(catalog)?.InitialSkill is [var first, ..] ? first : null;

    public string? Buff(int i, CardCatalog catalog) =>
        i >= 0 && i < U?.Length ? SquadBase(catalog)?.ValidBuffs?.ElementAtOrDefault(U[i]) : null;

    /// <summary>
    /// The routes in a path card, read once; changes reach the card only when they are encoded again.
    /// </summary>
    public PierPaths GetPierPaths(RuleContext player)
    {
        if (decodedPaths != null)
            return decodedPaths;

        decodedPaths = new PierPaths(player);
        if (!decodedPaths.DecodeFromCard(this))
            decodedPaths.Initialise();
        return decodedPaths;
    }

    SquadCardDefinition? SquadBase(CardCatalog catalog) => catalog.CardDefinition<SquadCardDefinition>(fID)?.Base;

    bool Progress(int seconds, TimeSpan slack, RuleContext player, out TimeSpan remaining, out float completion)
    {
        (remaining, completion) = (seconds > 0 ? TimeTillUpgrade(player) : TimeSpan.Zero, 1);
        if (remaining == TimeSpan.Zero)
            return false;

        var whole = TimeSpan.FromSeconds(seconds);
        completion = Math.Clamp(1 - (float)(remaining / whole), 0, 1);
        if (remaining >= whole && remaining <= whole + slack)
            remaining = whole;
        return true;
    }
}
