using System.Runtime.CompilerServices;
using static Dravon.Cards.EquippedBuff;

namespace Dravon;

public static partial class BuildingDefinitionExtensions
{
    /// <summary>By ammunition. Kept for as long as the definition lives, which knows nothing of decks.</summary>
    static readonly ConditionalWeakTable<BuildingCardDefinition, Dictionary<string, int>> DamagePerSecond = [];

    extension(BuildingCardDefinition building)
    {
        /// <summary>The building that stands for a card on the island in view.</summary>
        public static BuildingController? FindBuildingController(MetaID? cardID)
        {
            if (MissionManager.GetIslandCards()?.Card(cardID) is not { } card)
                return null;

            return LevelBuilder.Instance.GetGridCell(card.Location).Alive?.BuildingController;
        }

        public float GetBuffedHitPoints(BuildingController? owner) => Health(building, owner, SourceType.All);

        /// <summary>With what skills and boosters add to the building that is selected.</summary>
        public string GetBuffedHitPointsAsString()
        {
            if (UIGame.SelectedCard is not { } selected)
                return building.GetHitPointsAsString();

            var owner = FindBuildingController(selected.IID);
            return DefenceFigures.WithBonuses(building.HitPoints, sources => (int)Health(building, owner, sources));
        }

        /// <summary>The sum over its spawners of what an average enemy from each deals.</summary>
        /// <param name="ammunition">What a gun is loaded with: each level of it does more.</param>
        public int GetDamagePerSecond(string? ammunition = null)
        {
            var load = building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeTurret ? ammunition ?? "" : "";
            var known = DamagePerSecond.GetOrCreateValue(building);
            if (!known.TryGetValue(load, out var damage))
                known[load] = damage = DamageOf(building, load);
            return damage;
        }

        public float GetBuffedDamagePerSecond(BuildingController? owner) =>
            Damage(building, owner, [BuffManager.BuildingATKHash], SourceType.All);

        public string GetBuffedDamagePerSecondString(BuildingController? owner)
        {
            int[] stats = building.BaseID?.HasPrefix(BuildingCardDefinition.Minefield) == true
                ? [BuffManager.BuildingATKHash, BuffManager.MinefieldAttackHash]
                : [BuffManager.BuildingATKHash];
            return DefenceFigures.WithBonuses(
                building.GetDamagePerSecond(AmmunitionOf(owner)),
                sources => Damage(building, owner, stats, sources));
        }

        /// <summary>What stepping on one of its mines costs each member.</summary>
        public string GetBuffedBlastString(BuildingController? owner) =>
            DefenceFigures.WithBonuses(building.AttackPoints, sources => DefenceFigures.Damage(
                building.AttackPoints, building.GetDamageElement(), building, owner,
                [BuffManager.BuildingATKHash, BuffManager.MinefieldAttackHash], sources));

        public Boost[]? GetBoosts(BuildingController? owner) =>
            owner == null ? null : building.GetBoosts(MissionManager.GetIslandCards()?.Card(owner.BuildingCardMetaID));
    }

    static string? AmmunitionOf(BuildingController? owner) =>
        owner == null ? null : MissionManager.GetIslandCards()?.Card(owner.BuildingCardMetaID)?.AssignedAttribute();

    static int DamageOf(BuildingCardDefinition building, string load)
    {
        var definitionDeckCardProxy = new MetaCard { FID = building.FriendlyID };
        if (load.Length > 0)
            (definitionDeckCardProxy.AF, definitionDeckCardProxy.AA) = ([load], [BuildingAmmo.Full]);
        var decks = DefenceFigures.DecksOf(definitionDeckCardProxy);
        var deckNames = building.EnemyDeckTargets().Select(definitionDeckCardProxy.TargetEnemyDeckName);
        return (int)MathF.Round(deckNames.Sum(decks.AverageDPS));
    }

    static float Health(BuildingCardDefinition building, BuildingController? owner, SourceType sources)
    {
        var keys = $"{building.BuildingSubType}_ON {building.BuildingType}_ON";
        var receiver = DefenceFigures.Receiver(building.GetDamageElement(), keys);
        return DefenceFigures.Health(building.HitPoints, BuffManager.BuildingHPHash, receiver, owner, sources);
    }

    static float Damage(BuildingCardDefinition building, BuildingController? owner, int[] stats, SourceType sources) =>
        DefenceFigures.Damage(
            building.GetDamagePerSecond(AmmunitionOf(owner)),
            building.GetDamageElement(),
            building,
            owner,
            stats,
            sources);
}
