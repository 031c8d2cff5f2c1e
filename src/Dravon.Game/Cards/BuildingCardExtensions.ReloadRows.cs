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

        /// <summary>What it is loaded with, and what that will be at its next level, which may bring something better.</summary>
        public (AttributeCardDefinition? Now, AttributeCardDefinition? Next) LoadsNowAndNext()
        {
            var current = Loaded(card);
            var next = (BuildingCardDefinition.Definition(card)?.LevelUpReward ?? [])
                .Select(Catalog.CardDefinition<AttributeCardDefinition>)
                .FirstOrDefault(reward => reward?.Level > current?.Level
                    && FriendlyIDs.Base(reward.FriendlyID) == FriendlyIDs.Base(current.FriendlyID));
            return (current, next ?? current);
        }

        /// <summary>The rows that show the price of a load, and how that changes with the next level.</summary>
        public List<VariableDecorator> ReloadCostDecoratorsUpgrade()
        {
            var (current, next) = card.LoadsNowAndNext();
            var changed = CommodityLists.MergeCommoditiesMap(next?.Costs);
            return
            [
                .. CommodityLists.MergeCommoditiesMap(current?.Costs)
                    .Select(cost => ReloadRow(
                        cost.Key, cost.Value, changed.GetValueOrDefault(cost.Key, cost.Value) - cost.Value)),
            ];
        }
    }

    /// <summary>At the level that the player has reached, which the card in the profile may not know yet.</summary>
    static AttributeCardDefinition? Loaded(MetaCard card)
    {
        var armed = new MetaCard(card);
        armed.ValidateAttributesCard(Rules.Cards(CardTypes.Attribute), Catalog);
        return Catalog.CardDefinition<AttributeCardDefinition>(armed.AssignedAttribute());
    }

    /// <summary>Better shells are for every gun of the kind, and so is their price.</summary>
    static VariableDecorator ReloadRow(string commodity, int amount, int change) =>
        new(
            ReloadRowOrder,
            TextManager.Msg(change == 0 ? "INFODIALOG_ReloadCost" : "INFODIALOG_ReloadCostOfKind"),
            commodity,
            amount.ToString,
            change == 0 ? null : change.ToString,
            IsPrice: true);
}
