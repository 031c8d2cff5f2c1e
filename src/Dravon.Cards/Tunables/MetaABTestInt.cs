namespace Dravon.Cards;

/// <summary>A tunable whole number of which each profile sees one alternative.</summary>
public sealed class MetaABTestInt(params int[] data) : MetaABTest
{
    public MetaABTestInt() : this([])
    {
    }

    /// <summary>The alternative that <see cref="Init"/> chose.</summary>
    public int Value { get; private set; }

    public static implicit operator MetaABTestInt(string text) => new(Array.ConvertAll(text.Split('?'), int.Parse));

    public static implicit operator MetaABTestInt(int value) => new([value]);

    public static implicit operator int(MetaABTestInt test) => test.Value;

    /// <summary>What a profile with this number sees; for the server, which serves many.</summary>
    public int For(float rand) => data.Length > 0 ? data[GetIndex(data.Length, rand)] : Value;

    public override void Init(float rand) => Value = For(rand);

    public override string ToString() => Value.ToString();
}
