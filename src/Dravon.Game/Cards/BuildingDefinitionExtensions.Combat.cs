using System.Runtime.CompilerServices;

namespace Dravon;

public static partial class BuildingDefinitionExtensions
{
    /// <summary>By ammunition. Kept for as long as the definition lives, which knows nothing of decks.</summary>
    static readonly ConditionalWeakTable<BuildingCardDefinition, Dictionary<string, int>> DamagePerSecond = [];

    extension(BuildingCardDefinition building)
    {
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
    }

    static int DamageOf(BuildingCardDefinition building, string load)
    {
        var definitionDeckCardProxy = new MetaCard { FID = building.FriendlyID };
        if (load.Length > 0)
            (definitionDeckCardProxy.AF, definitionDeckCardProxy.AA) = ([load], [BuildingAmmo.Full]);
        var decks = DefenceFigures.DecksOf(definitionDeckCardProxy);
        var deckNames = building.EnemyDeckTargets().Select(definitionDeckCardProxy.TargetEnemyDeckName);
        return (int)MathF.Round(deckNames.Sum(decks.AverageDPS));
    }
}
