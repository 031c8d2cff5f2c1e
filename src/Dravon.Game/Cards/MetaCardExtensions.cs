using System.Diagnostics.CodeAnalysis;

namespace Dravon;

/// <summary>What a card answers with the client's definitions, profile and clock.</summary>
public static class MetaCardExtensions
{
    static RuleContext Rules => ProfileManager.Instance.Rules;

    static CardCatalog Catalog => CardDefinitionManager.Instance.Catalog;

    extension(MetaCard card)
    {
        public string Type => card.TypeIn(Catalog);

        public bool IsCollectionCard => card.Type == CardTypes.Collection;

        public bool IsCommodityCard => card.Type == CardTypes.Commodity;

        public string? Weapon => card.WeaponIn(Catalog);

        public string? Skill => card.SkillIn(Catalog);

        public string? Buff(int i) => card.Buff(i, Catalog);

        public TimeSpan TimeTillUpgrade() => card.TimeTillUpgrade(Rules);

        public bool UnderConstruction() => card.UnderConstruction(Rules);

        public bool UnderConstruction(out TimeSpan remaining) =>
            (remaining = card.TimeTillUpgrade(Rules)) > TimeSpan.Zero;

        public bool UnderConstruction(out TimeSpan remaining, out float completion) =>
            card.UnderConstruction(out remaining, out completion, Rules);

        public bool TimeStampIsValidAndInTheFuture(int slot) => card.TimeStampIsValidAndInTheFuture(slot, Rules);

        public int GetFinishCost() => card.GetFinishCost(Rules);

        public ResourceErrorType CanUpgrade(bool immediate) => card.CanUpgrade(immediate, Rules);

        public bool CanAffordToUpgrade(bool immediate) => card.CanAffordToUpgrade(immediate, Rules);

        public List<CommodityAmount> GetUpgradeCost(bool immediate) => card.GetUpgradeCost(immediate, Rules);

        public bool GetContentUnderResearch([NotNullWhen(true)] out MetaID? id) =>
            card.GetContentUnderResearch(out id, Rules);

        public bool ContentUnderResearch() => card.ContentUnderResearch(out _, out _, Rules);

        public bool ContentUnderResearch(out TimeSpan remaining, out float completion) =>
            card.ContentUnderResearch(out remaining, out completion, Rules);

        /// <param name="rate">Per day.</param>
        public void GetProductionValues(out bool hasProduction, out float rate, out int cap)
        {
            var production = card.Production(Catalog);
            (hasProduction, rate, cap) = (production != null, production?.Rate ?? 0, production?.Cap ?? 0);
        }

        public bool HasProduction() => card.Production(Catalog) != null;

        public float ProductionValue() => card.ProductionValue(Rules);

        public PierPaths GetPierPaths() => card.GetPierPaths(Rules);

        public List<GridLocation>? GetPierPath(int layout, int pier) =>
            card.GetPierPaths().GetGridLocations(layout, pier);

        /// <summary>The card's arrays change only when its paths are encoded again.</summary>
        public bool SetPierPath(int layout, int pier, List<GridLocation> path) =>
            card.GetPierPaths().SetGridLocations(layout, pier, path);

        public int PathVersion() => card.GetPierPaths().EncodedVersion;

        public void DebugLogPaths() => card.GetPierPaths().DebugLogPaths();

        public int CommodityCardAmount() => card.Value;

        public void SetCommodityCardAmount(int amount) => card.Value = amount;

        /// <summary>All that the card holds, a line each, for the log.</summary>
        public string Describe() => card.ToString(Rules);
    }
}
