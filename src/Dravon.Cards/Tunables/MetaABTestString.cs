namespace Dravon.Cards;

/// <summary>A tunable text of which each profile sees one alternative.</summary>
public sealed class MetaABTestString(params string[] data) : MetaABTest
{
    public MetaABTestString() : this([])
    {
    }

    /// <summary>The alternative that <see cref="Init"/> chose.</summary>
    public string Value { get; private set; } = "";

    public static implicit operator MetaABTestString(string text) => new(text.Split('?'));

    public static implicit operator string(MetaABTestString test) => test.Value;

    /// <summary>What a profile with this number sees; for the server, which serves many.</summary>
    public string For(float rand) => data.Length > 0 ? data[GetIndex(data.Length, rand)] : Value;

    public override void Init(float rand) => Value = For(rand);

    public override string ToString() => Value;
}
