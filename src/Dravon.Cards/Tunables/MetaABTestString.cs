namespace Dravon.Cards;

/// <summary>A tunable text of which each profile sees one alternative.</summary>
public sealed class MetaABTestString(params string[] data) : MetaABTest<string>(data, "")
{
    public MetaABTestString() : this([])
    {
    }

    public static implicit operator MetaABTestString(string text) => new(text.Split('?'));

    public static implicit operator string(MetaABTestString test) => test.Value;
}
