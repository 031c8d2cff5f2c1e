using System.Runtime.CompilerServices;

namespace Dravon.Cards;

/// <summary>What is fixed about a card. Each level of a thing is a definition of its own.</summary>
/// <remarks>A text or list that the file leaves out stays null: some fall back to the base only then.</remarks>
public class CardDefinition
{
    public string FriendlyID = "";

    /// <summary>The definition that a card takes when its level-up ends; none at the end of a chain.</summary>
    public string? LevelUpID;

    public CommodityAmount[] LevelUpCost = [];
    public string[]? LevelUpReward;
    public string CardType = "";

    /// <summary>Where the definitions that this one names are found.</summary>
    internal CardCatalog Catalog { get; set; } = CardCatalog.Empty;

    /// <summary>Runs once, when the fields of all of its class have been read.</summary>
    public virtual void AfterRead()
    {
    }

    public void PoolBaseStrings()
    {
        Pool(ref FriendlyID!);
        Pool(ref LevelUpID);
        Pool(ref CardType!);
        Pool(LevelUpReward);
    }

    public override string ToString() => FriendlyID;

    protected void Pool(ref string? text, [CallerArgumentExpression(nameof(text))] string field = "") =>
        text = GlobalStringCache.String(text, GetType(), field);

    protected void Pool(string[]? texts, [CallerArgumentExpression(nameof(texts))] string field = "") =>
        GlobalStringCache.Strings(texts, GetType(), field);
}
