namespace Dravon.Cards;

/// <summary>A tunable whole number of which each profile sees one alternative.</summary>
public sealed class MetaABTestInt(params int[] data) : MetaABTest<int>(data, 0)
{
    public MetaABTestInt() : this([])
    {
    }

    public static implicit operator MetaABTestInt(string text) => new(Array.ConvertAll(text.Split('?'), int.Parse));

    public static implicit operator MetaABTestInt(int value) => new([value]);

    public static implicit operator int(MetaABTestInt test) => test.Value;
}
