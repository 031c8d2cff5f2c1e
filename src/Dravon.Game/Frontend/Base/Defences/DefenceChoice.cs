namespace Dravon;

/// <summary>Something that a building could be armed with.</summary>
public readonly record struct DefenceChoice(string Attribute, DefenceChoice.State Standing)
{
    public enum State
    {
        Open,

        /// <summary>The player has it, but the building's level is too low.</summary>
        NotLoadable,

        /// <summary>The player does not have it yet.</summary>
        Locked,
    }

    /// <summary>All of a building's choices, the open ones first.</summary>
    /// <param name="owned">The ids of the island's attribute cards.</param>
    public static List<DefenceChoice> For(BuildingCardDefinition building, IEnumerable<string> owned)
    {
        var valid = (building.ValidAttributes() ?? []).FindAll(id => id != AttributeCardDefinition.EmptySlot);
        List<string> held =
            [.. owned.Where(id => valid.Contains(id) && !id.EndsWith("_0", StringComparison.Ordinal)).Distinct()];
        foreach (var standard in building.DefaultAttributes() ?? [])
        {
            if (!held.Exists(id => id.Contains(FriendlyIDs.WithoutLevel(standard))))
                held.Add(standard);
        }

        var loadable = building.LoadableAttributes();
        var locked = valid.Select(FriendlyIDs.WithoutLevel).Except(held.Select(FriendlyIDs.WithoutLevel))
            .Select(kind => $"{kind}_0")
            .OrderBy(id => Definition(id)?.UpgradeAlertText("buildingWarFactory", held: false), StringComparer.CurrentCulture);
        return
        [
            .. held.Select(id => new DefenceChoice(id, loadable.Contains(id) ? State.Open : State.NotLoadable))
                .OrderBy(choice => choice.Standing),
            .. locked.Select(id => new DefenceChoice(id, State.Locked)),
        ];
    }

    public static AttributeCardDefinition? Definition(string? attribute) =>
        CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(attribute);
}
