namespace Dravon;

public static partial class AttributeDefinitionExtensions
{
    extension(AttributeCardDefinition attribute)
    {
        /// <summary>The decks that the attribute would put into its building; null if it names none.</summary>
        public MissionDecks? DefinitionDecks() => InPlace(attribute)?.Decks;

        /// <param name="building">Where it stands, whose level may raise it; by default what all have in common.</param>
        public int GetHitPoints(MetaCard? building = null) =>
            Rounded(Enemies(attribute, building).Sum(drawn => drawn.Enemy.HPMax));

        /// <summary>A mech's body counts only if it carries a weapon itself.</summary>
        /// <param name="building">As for the health.</param>
        public int GetDamagePerSecond(MetaCard? building = null) => Rounded(Enemies(attribute, building)
            .Where(drawn => !drawn.Deck.HasPrefix("mech") || drawn.Enemy.GetPrimaryWeaponID().Length > 0)
            .Sum(drawn => drawn.Enemy.DPSMax));

        /// <summary>The building that raises a mech or a machine: where it stands, or else the best for it.</summary>
        /// <returns>Null for guards, who are as strong anywhere, and if the player has no such building.</returns>
        public MetaCard? StandsIn(RuleContext player)
        {
            if (!attribute.FriendlyID.HasPrefix(AttributeCardDefinition.Mech)
                && !attribute.FriendlyID.HasPrefix(AttributeCardDefinition.Vehicle))
                return null;

            var kind = FriendlyIDs.WithoutLevel(attribute.FriendlyID);
            return player.Cards(CardTypes.Building)
                .Where(card => FriendlyIDs.Base(card.FID) == FriendlyIDs.Base(attribute.BuildingProxy ?? ""))
                .MaxBy(card => (card.AF?.Any(loaded => loaded.HasPrefix(kind)) == true, player.Building(card)?.Level));
        }

        /// <summary>How a guard looks; both empty for anything else.</summary>
        public void GetTroopUIModel(out string skinID, out string weaponID)
        {
            (skinID, weaponID) = ("", "");
            if (!attribute.FriendlyID.HasPrefix("attributeTroop")
                || Enemies(attribute).FirstOrDefault().Enemy is not { } guard)
                return;

            skinID = EnemyManager.Instance.EnemyDefinition(guard.Name)?.RawAssetInfoForLevel(0, 0) ?? "";
            weaponID = guard.GetPrimaryWeaponID();
        }
    }

    static int Rounded(float value) => (int)MathF.Round(value);

    /// <summary>The building with a full load of the attribute and nothing else; null if it has none.</summary>
    /// <remarks>Only dialogs ask, and the decks of all attributes would weigh megabytes: none are kept.</remarks>
    static (MetaCard Building, MissionDecks Decks)? InPlace(
        AttributeCardDefinition attribute, MetaCard? building = null)
    {
        if (building == null && attribute.BuildingProxy is { Length: > 0 } usual)
            building = new() { IID = MetaID.DebugFreeID(), FID = usual };
        if (building == null)
            return null;

        var card = new MetaCard(building) { AF = [attribute.FriendlyID], AA = [BuildingAmmo.Full] };
        return (card, DefenceFigures.DecksOf(card));
    }

    /// <summary>Draws the next enemy from each of the attribute's decks.</summary>
    static IEnumerable<(string Deck, EnemyCard Enemy)> Enemies(
        AttributeCardDefinition attribute, MetaCard? building = null)
    {
        if (InPlace(attribute, building) is not var (card, decks))
            yield break;

        foreach (var deck in attribute.EnemyDeckTargets())
        {
            if (decks.PullEnemyCard(card.TargetEnemyDeckName(deck)) is { } enemy)
                yield return (deck, enemy);
        }
    }
}
