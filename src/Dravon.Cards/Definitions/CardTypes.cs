namespace Dravon.Cards;

/// <summary>The values of a definition's card type.</summary>
public static class CardTypes
{
    public const string Hero = "hero";
    public const string Squad = "squad";
    public const string Commodity = "commodity";
    public const string Building = "building";
    public const string Placement = "placement";
    public const string Island = "island";
    public const string Collection = "collection";
    public const string Misc = "misc";
    public const string Attribute = "attribute";
    public const string Barrack = "barrack";
    public const string RBase = "rbase";
    public const string HeroItem = "item";
    public const string Booster = "booster";

    /// <summary>The type of a card that has no definition.</summary>
    public const string Unknown = "Unknown";
}
