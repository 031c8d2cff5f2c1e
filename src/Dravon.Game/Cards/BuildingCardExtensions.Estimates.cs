using DeckMap = System.Collections.Generic.IReadOnlyDictionary<string, string>;

namespace Dravon;

public static partial class BuildingCardExtensions
{
    static readonly string[] GuardSpawners = ["pl_grunt", "pl_jet_grunt"];

    // All of these draw from the decks that they read, and so move them on.
    extension(MetaCard card)
    {
        /// <summary>How many beaten guards it takes until the building falls.</summary>
        public int CalculateCompletionKills(DeckMap enemyDeckMap, MissionDecks missionDecks) =>
            card.CalculateCompletionKills(
                BuildingCardDefinition.Definition(card)?.HitPoints ?? 0,
                enemyDeckMap,
                missionDecks);

        public int CalculateCompletionKills(float health, DeckMap enemyDeckMap, MissionDecks missionDecks) =>
            BuildingCardDefinition.Definition(card) is { IsHeadquarters: true }
                ? 1
                : GuardSpawners.Select(deck => card.HealthToKills(health, deck, enemyDeckMap, missionDecks))
                .FirstOrDefault(kills => kills > 0);

        /// <returns>0 if the spawner has no deck.</returns>
        public int HealthToKills(float health, string deck, DeckMap deckMap, MissionDecks missionDecks) =>
            DeckOf(card, deck, deckMap, missionDecks)?.CardCountFromHealth(health) ?? 0;

        /// <summary>About how many medals the building's guards bring until it falls.</summary>
        public int MedalApproximation(DeckMap enemyDeckMap, MissionDecks missionDecks)
        {
            if (BuildingCardDefinition.Definition(card) is not { } building)
                return 0;

            var spawners = building.IsHeadquarters ? GuardSpawners.Prepend("pl_mech") : GuardSpawners;
            return spawners.Sum(
                deck => DeckOf(card, deck, enemyDeckMap, missionDecks)?.MedalCountFromHealth(building.HitPoints) ?? 0);
        }
    }

    static EnemyDeck? DeckOf(MetaCard card, string spawnerDeck, DeckMap deckMap, MissionDecks missionDecks) =>
        deckMap.TryGetValue(spawnerDeck, out var dataDeck)
            ? missionDecks.GetEnemyDeck(card.TargetEnemyDeckName(dataDeck))
            : null;
}
