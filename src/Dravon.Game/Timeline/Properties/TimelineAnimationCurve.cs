using System.Runtime.InteropServices;
using QOR.Utilities;

namespace QOR;

/// <summary>The curve of one component of an animated value. Equal curves end up as one object.</summary>
public sealed class TimelineAnimationCurve
{
    /// <summary>Shorter curves are not worth a place in the table of the whole process.</summary>
    const int FewestKeysToShare = 9;

    static readonly WeakValueDictionary<int, KeyCurve> AnimationCurveDictionary = [];

    /// <summary>Without keys, its component is left alone.</summary>
    public KeyCurve Curve = new();

    int hashcode;

    public static TimelineAnimationCurve Parse(string keys) => new() { Curve = KeyCurve.Parse(keys) };

    /// <summary>Of the keys; never 0.</summary>
    public static int GenerateHashCode(KeyCurve curve) =>
        Helper.GenerateHash<int>(
            [curve.Keys.Count, .. MemoryMarshal.Cast<CurveKey, int>(CollectionsMarshal.AsSpan(curve.Keys))]);

    public static KeyCurve CloneAnimationCurve(KeyCurve curve) =>
        new() { Keys = [.. curve.Keys], Before = curve.Before, After = curve.After };

    public int GenerateHashCode() => hashcode = GenerateHashCode(Curve);

    public override int GetHashCode() => hashcode == 0 ? GenerateHashCode() : hashcode;

    public TimelineAnimationCurve DeepClone() => new() { Curve = CloneAnimationCurve(Curve) };

    /// <summary>
    /// Gives up its own curve for an equal one: that of the component before, or one that any timeline uses.
    /// </summary>
    internal KeyCurve Share(KeyCurve? previous)
    {
        if (previous != null && SameAs(previous))
            return Curve = previous;

        if (Curve.Keys.Count < FewestKeysToShare)
            return Curve;

        if (AnimationCurveDictionary.TryGetValue(GetHashCode(), out var known) && SameAs(known))
            return Curve = known;

        return AnimationCurveDictionary[GetHashCode()] = Curve;
    }

    bool SameAs(KeyCurve other) =>
        (other.Before, other.After) == (Curve.Before, Curve.After) && other.Keys.SequenceEqual(Curve.Keys);
}
