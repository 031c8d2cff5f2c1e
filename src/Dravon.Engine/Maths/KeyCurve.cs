/*
 * Gives the value at a time by finding the two keys around it and blending them with a cubic that
 * follows their slopes. At first wraps a time outside the keys, then answers the ends, then
 * searches by halves, which needs keys in order. Parse checks that order; keys that come through
 * the constructor or the Keys property are taken as they are.
 */
using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>A value over time: cubic pieces between keys that stand in the order of their times.</summary>
public sealed class KeyCurve
{
    public KeyCurve()
    {
    }

    public KeyCurve(params ReadOnlySpan<CurveKey> keys) => Keys.AddRange(keys);

    public List<CurveKey> Keys { get; set; } = [];

    public CurveWrap Before { get; set; }

    public CurveWrap After { get; set; }

    /// <summary>The time of its last key.</summary>
    public float End => Keys.Count == 0 ? 0 : Keys[^1].Time;

    public static KeyCurve EaseInOut(float fromTime, float from, float toTime, float to) =>
        new(new(fromTime, from), new(toTime, to));

    /// <summary>
    /// Reads keys parted by blanks. "time:value" runs straight to its neighbours; "time:value:slope" and
    /// "time:value:in:out" give the slopes, so "0:0:0 1:1:0" eases in and out. A lone number is a constant.
    /// </summary>
    public static KeyCurve Parse(string text)
    {
        // The numbers are kept beside the keys because their count tells later which slopes are
        // still to be worked out.
        var written = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)
            .Select(key => NumberList.Parse(key.Replace(':', ',')))
            .ToList();
        var curve = new KeyCurve();
        var keys = curve.Keys;
        keys.AddRange(written.Select(numbers => numbers switch
        {
            [var value] when written.Count == 1 => new CurveKey(0, value),
            [var time, var value] => new CurveKey(time, value),
            [var time, var value, var slope] => new CurveKey(time, value, slope, slope),
            [var time, var value, var slopeIn, var slopeOut] => new CurveKey(time, value, slopeIn, slopeOut),
            _ => throw new FormatException("a key is time:value, time:value:slope or time:value:in:out"),
        }));

        for (var i = 1; i < keys.Count; i++)
        {
            if (keys[i].Time < keys[i - 1].Time)
                throw new FormatException("the keys must stand in the order of their times");

            // A key without slopes gets one from each neighbour: in "0:0 1:2 2:2" the middle key
            // arrives with 2 and leaves with 0.
            var slope = Slope(keys[i - 1], keys[i]);
            if (written[i - 1].Length == 2)
                keys[i - 1] = keys[i - 1] with { OutTangent = slope };
            if (written[i].Length == 2)
                keys[i] = keys[i] with { InTangent = slope };
        }

        return curve;
    }

    /// <returns>0 without keys.</returns>
    public float At(float time)
    {
        var keys = CollectionsMarshal.AsSpan(Keys);
        if (keys.Length == 0)
            return 0;

        var (start, end) = (keys[0].Time, keys[^1].Time);
        if (time < start || time > end)
        {
            // With keys from 0 to 2, time 2.5 loops to 0.5 and swings back to 1.5. Clamp leaves it
            // outside, for the end checks below.
            time = (time < start ? Before : After) switch
            {
                CurveWrap.Clamp => time,
                CurveWrap.Loop => start + Maths.Repeat(time - start, end - start),
                CurveWrap.PingPong => start + Maths.PingPong(time - start, end - start),
            };
        }

        if (time >= end)
            return keys[^1].Value;
        // Written as a negation so that NaN ends here too. Past this line there are at least two
        // keys.
        if (!(time > start))
            return keys[0].Value;

        // The time stays at or after the low key and before the high one, so the span between them
        // is above 0.
        var (low, high) = (0, keys.Length - 1);
        while (high - low > 1)
        {
            var middle = (low + high) / 2;
            (low, high) = keys[middle].Time <= time ? (middle, high) : (low, middle);
        }

        return Between(keys[low], keys[high], time);
    }

    /// <summary>
    /// Two keys at one time make a jump, which would otherwise divide by zero.
    /// </summary>
    static float Slope(CurveKey a, CurveKey b) => a.Time == b.Time ? 0 : (b.Value - a.Value) / (b.Time - a.Time);

    static float Between(in CurveKey a, in CurveKey b, float time)
    {
        // An infinite slope would spoil the sum below.
        if (float.IsInfinity(a.OutTangent) || float.IsInfinity(b.InTangent))
            return a.Value;

        var span = b.Time - a.Time;
        var t = (time - a.Time) / span;
        var rest = 1 - t;
        // Slopes are per unit of time, so the span scales them. The bend is 0 at both keys, which
        // keeps their values exact.
        var bend = span * t * rest * (a.OutTangent * rest - b.InTangent * t);
        return a.Value + (b.Value - a.Value) * t * t * (3 - 2 * t) + bend;
    }
}
