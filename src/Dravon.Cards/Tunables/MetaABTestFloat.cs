namespace Dravon.Cards;

/// <summary>A tunable number of which each profile sees one alternative.</summary>
public sealed class MetaABTestFloat(params float[] data) : MetaABTest
{
    public MetaABTestFloat() : this([])
    {
    }

    /// <summary>The alternative that <see cref="Init"/> chose.</summary>
    public float Value { get; private set; }

    public static implicit operator MetaABTestFloat(string text) => new(Array.ConvertAll(text.Split('?'), float.Parse));

    public static implicit operator MetaABTestFloat(float value) => new([value]);

    public static implicit operator MetaABTestFloat(double value) => new([(float)value]);

    public static implicit operator float(MetaABTestFloat test) => test.Value;

    /// <summary>What a profile with this number sees; for the server, which serves many.</summary>
    public float For(float rand) => data.Length > 0 ? data[GetIndex(data.Length, rand)] : Value;

    public override void Init(float rand) => Value = For(rand);

    public override string ToString() => Value.ToString();
}
