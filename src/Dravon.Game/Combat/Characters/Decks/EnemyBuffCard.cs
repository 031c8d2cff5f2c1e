using System.Text.RegularExpressions;

namespace Dravon;

/// <summary>Percentages that raise the cards of the deck it is named after: "deck:grunt|H:20|DPS:10".</summary>
/// <remarks>"deck:gun" is for "gun_RED" and all others of its kind.</remarks>
public sealed class EnemyBuffCard : EnemyCard
{
    public const int KeepLevel = -1;

    static readonly Regex RxDeck = new(@"deck:([^\|]+)");

    /// <param name="level">The level that the cards get.</param>
    public EnemyBuffCard(string enemyDef, int level = KeepLevel)
        : base(enemyDef) => (Name, Level) = (ExtractString(enemyDef, RxDeck), level);

    /// <returns>The buff that names the deck itself, else that of its kind.</returns>
    public static EnemyBuffCard? For(string deck, Dictionary<string, EnemyBuffCard> buffs) =>
        buffs.GetValueOrDefault(deck) ?? buffs.GetValueOrDefault(FriendlyIDs.Base(deck));

    public bool IsFor(string deck) => Name == deck || Name == FriendlyIDs.Base(deck);
}
