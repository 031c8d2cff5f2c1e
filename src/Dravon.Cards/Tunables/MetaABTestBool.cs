namespace Dravon.Cards;

/// <summary>A tunable switch of which each profile sees one alternative.</summary>
public sealed class MetaABTestBool(params bool[] data) : MetaABTest
{
    public MetaABTestBool() : this([])
    {
    }

    /// <summary>The alternative that <see cref="Init"/> chose.</summary>
    public bool Value { get; private set; }

    public static implicit operator MetaABTestBool(string text) => new(Array.ConvertAll(text.Split('?'), bool.Parse));

    public static implicit operator MetaABTestBool(bool value) => new([value]);

    public static implicit operator bool(MetaABTestBool test) => test.Value;

    /// <summary>What a profile with this number sees; for the server, which serves many.</summary>
    public bool For(float rand) => data.Length > 0 ? data[GetIndex(data.Length, rand)] : Value;

    public override void Init(float rand) => Value = For(rand);

    public override string ToString() => Value.ToString();
}
