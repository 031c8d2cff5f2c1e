using System.Text.RegularExpressions;

namespace Dravon;

/// <summary>Percentages that raise the cards of the deck it is named after: "deck:grunt|H:20|DPS:10".</summary>
public sealed class EnemyBuffCard : EnemyCard
{
    public const int KeepLevel = -1;

    static readonly Regex RxDeck = new(@"deck:([^\|]+)");

    /// <param name="level">The level that the cards get.</param>
    public EnemyBuffCard(string enemyDef, int level = KeepLevel)
        : base(enemyDef) => (Name, Level) = (ExtractString(enemyDef, RxDeck), level);
}
