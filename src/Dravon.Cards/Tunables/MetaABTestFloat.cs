/*
 * Splits text at each question mark into numbers, or wraps a single number, and reads as the one
 * that Init chose; it reads 0 before that, even for a single number.
 */
namespace Dravon.Cards;

/// <summary>A tunable number of which each profile sees one alternative.</summary>
public sealed class MetaABTestFloat(params float[] data) : MetaABTest<float>(data, 0)
{
    public MetaABTestFloat() : this([])
    {
    }

    public static implicit operator MetaABTestFloat(string text) => new(Array.ConvertAll(text.Split('?'), float.Parse));

    public static implicit operator MetaABTestFloat(float value) => new([value]);

    public static implicit operator MetaABTestFloat(double value) => new([(float)value]);

    public static implicit operator float(MetaABTestFloat test) => test.Value;
}
