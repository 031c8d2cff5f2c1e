namespace Dravon.Cards;

/// <summary>What happens to a card when its timer has run out. Client and server each do it by themselves.</summary>
public static class LevelUpRule
{
    public static bool IsDue(MetaCard card, DateTime now) => card.LevelUpTime?.Time <= now;

    /// <summary>Moves the card to its next definition and leaves the level's rewards on it, to be collected.</summary>
    public static void Complete(MetaCard card, CardCatalog catalog)
    {
        card.LevelUpTime = null;
        if (catalog.CardDefinition(card.FID) is not { } definition)
            return;

        // A card at the end of its chain keeps its identity.
        card.FID = FriendlyIDs.Or(definition.LevelUpID, card.FID)!;
        if (definition.LevelUpReward != null)
            card.Rewards = [.. card.Rewards ?? [], .. definition.LevelUpReward];
        if (definition is SquadCardDefinition)
            ConvertStoredLevels(card, catalog);
    }

    /// <summary>Turns the whole levels that a squad member has in store into steps, as far as its rank goes.</summary>
    public static void ConvertStoredLevels(MetaCard card, CardCatalog catalog)
    {
        foreach (var step in catalog.Chain(catalog.CardDefinition<SquadCardDefinition>(card.FID)))
        {
            if (card.ValueStore <= 0 || step.Next is not { } next || !step.StaysInRank(next))
                return;

            var moved = Math.Min(next.Level - step.Level - card.Value, (int)card.ValueStore);
            card.Value += moved;
            card.ValueStore -= moved;
            if (step.Level + card.Value < next.Level)
                return;

            card.Value = 0;
            card.FID = next.FriendlyID;
        }
    }
}
