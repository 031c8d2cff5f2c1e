namespace Dravon;

/// <summary>Makes the enemy decks of buildings.</summary>
public static partial class EnemyDeckManager
{
    public static void BuildEnemyDecks(MissionDecks target, IEnumerable<MetaCard> buildings, bool useLoMemAssets)
    {
    }

    public static Dictionary<string, string> BuildInstanceDeckMap(MetaCard card) =>
        new(BuildingCardDefinition.Definition(card)?.SpawnerDeckToDataDeckMap() ?? []);
}
