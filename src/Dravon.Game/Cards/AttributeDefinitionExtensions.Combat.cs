using System.Runtime.CompilerServices;

namespace Dravon;

public static partial class AttributeDefinitionExtensions
{
    /// <summary>Kept for as long as the definition lives, which knows nothing of decks.</summary>
    static readonly ConditionalWeakTable<AttributeCardDefinition, ProxyDecks> Proxies = [];

    extension(AttributeCardDefinition attribute)
    {
        /// <summary>The decks that the attribute would put into its building; null if it names none.</summary>
        public MissionDecks? DefinitionDecks() => ProxyOf(attribute)?.DefinitionDecks;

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

    static ProxyDecks? ProxyOf(AttributeCardDefinition attribute)
    {
        if (Proxies.TryGetValue(attribute, out var known) || attribute.BuildingProxy is not { Length: > 0 } building)
            return known;

        var card = new MetaCard { IID = MetaID.DebugFreeID(), FID = building };
        return Proxies.GetOrAdd(attribute, InPlace(card, attribute));
    }

    /// <summary>The building with a full load of the attribute, and nothing else.</summary>
    static ProxyDecks InPlace(MetaCard building, AttributeCardDefinition attribute)
    {
        var card = new MetaCard(building) { AF = [attribute.FriendlyID], AA = [BuildingAmmo.Full] };
        return new(card, DefenceFigures.DecksOf(card));
    }

    /// <summary>Draws the next enemy from each of the attribute's decks.</summary>
    static IEnumerable<(string Deck, EnemyCard Enemy)> Enemies(
        AttributeCardDefinition attribute, MetaCard? building = null)
    {
        if ((building == null ? ProxyOf(attribute) : InPlace(building, attribute)) is not var (card, decks))
            yield break;

        foreach (var deck in attribute.EnemyDeckTargets())
        {
            if (decks.PullEnemyCard(card.TargetEnemyDeckName(deck)) is { } enemy)
                yield return (deck, enemy);
        }
    }

    sealed record ProxyDecks(MetaCard DefinitionDeckCardProxy, MissionDecks DefinitionDecks);
}
