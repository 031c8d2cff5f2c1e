namespace Dravon;

public static partial class BuildingCardExtensions
{
    /// <summary>After all other rows.</summary>
    const int ReloadRowOrder = 99;

    extension(MetaCard card)
    {
        /// <summary>The rows of an info dialog that show the price of reloading, without buffs.</summary>
        /// <param name="full">The price of a whole load, not of what is missing.</param>
        public List<VariableDecorator> ScaledReloadCostDecorators(bool full)
        {
            var share = full ? 1 : BuildingAmmo.MissingShare(card.AssignedAmmo());
            return
            [
                .. CommodityLists.MergeCommoditiesMap(Loaded(card)?.Costs)
                    .Select(cost => ReloadRow(cost.Key, (int)(share * cost.Value), 0)),
            ];
        }

        /// <summary>
        /// The rows that show the price of a load at the attribute's next level, and how that differs.
        /// </summary>
        public List<VariableDecorator> ReloadCostDecoratorsUpgrade()
        {
            var current = Loaded(card);
            var next = Catalog.CardDefinition<AttributeCardDefinition>(current?.LevelUpID) ?? current;
            var present = CommodityLists.MergeCommoditiesMap(current?.Costs);
            List<VariableDecorator> rows = [];
            foreach (var (commodity, amount) in CommodityLists.MergeCommoditiesMap(next?.Costs))
                rows.Add(ReloadRow(commodity, amount, amount - present.GetValueOrDefault(commodity, amount)));
            return rows;
        }
    }

    static AttributeCardDefinition? Loaded(MetaCard card) =>
        Catalog.CardDefinition<AttributeCardDefinition>(card.AssignedAttribute());

    static VariableDecorator ReloadRow(string commodity, int amount, int change) =>
        VariableDecorator.Create(
            ReloadRowOrder,
            TextManager.Msg("INFODIALOG_ReloadCost"),
            commodity,
            amount.ToString,
            change == 0 ? null : change.ToString);
}
