namespace Dravon.Cards;

/// <summary>A tunable switch of which each profile sees one alternative.</summary>
public sealed class MetaABTestBool(params bool[] data) : MetaABTest<bool>(data, false)
{
    public MetaABTestBool() : this([])
    {
    }

    public static implicit operator MetaABTestBool(string text) => new(Array.ConvertAll(text.Split('?'), bool.Parse));

    public static implicit operator MetaABTestBool(bool value) => new([value]);

    public static implicit operator bool(MetaABTestBool test) => test.Value;
}
