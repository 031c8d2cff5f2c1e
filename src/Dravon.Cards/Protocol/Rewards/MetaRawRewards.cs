namespace Dravon.Cards;

/// <summary>The amounts that the last command paid out, by commodity.</summary>
public sealed class MetaRawRewards
{
    public Dictionary<string, int>? Raw;
}
