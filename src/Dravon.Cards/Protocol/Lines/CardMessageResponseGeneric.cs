namespace Dravon.Cards;

/// <summary>A command's own answer: lists that its handler reads by position, or one record as JSON text.</summary>
public sealed class CardMessageResponseGeneric : CardMessageResponse
{
    public string[]? Strs;
    public int[]? Ints;
    public MetaID[]? UIDs;
}
