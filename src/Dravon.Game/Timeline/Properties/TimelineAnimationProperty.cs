namespace QOR;

/// <summary>One value that a thread animates, with a curve for each of its components.</summary>
public sealed partial class TimelineAnimationProperty
{
    static readonly EaseValue StaticEaseValueObject = new();

    /// <summary>
    /// A path of members from <see cref="PropertyObject"/>; without that from the thread's object, or after "." from
    /// the thread.
    /// </summary>
    [AlsoNamed("name")]
    public string PropertyName = "";

    public Component? PropertyObject;

    /// <summary>
    /// With <see cref="Component"/> the short way to name <see cref="PropertyObject"/>; without it, the thread's
    /// object.
    /// </summary>
    public SceneObject? Object;

    public Type? Component;

    /// <summary>For a shader's value. Left out, it is a float or a colour by the number of curves.</summary>
    public PropertyReflectedTypes PropertyReflectedType;

    /// <summary>
    /// x, y, z, w; r, g, b, a; a rectangle's left, right, bottom, top; a texture's scale, then its offset.
    /// </summary>
    public TimelineAnimationCurve[] Curves = [];

    public CurveTypes CurveType;

    /// <summary>The easing that leads from the first key's value at time 0 to the second key.</summary>
    public EasingFunctions.EaseType CurvePropertyValue;

    KeyCurve[]? animcurves;

    public enum CurveTypes
    {
        AnimCurve,
        EasingFunction,

        /// <summary>The easing leads from each key to the next, and the value holds beyond them.</summary>
        EasedKeys,
    }

    public enum PropertyReflectedTypes
    {
        NonDefined,
        MaterialColor,
        MaterialVector,
        MaterialFloat,
        MaterialRange,
        MaterialTexEnv,
    }

    /// <summary>The short forms in which content writes the curves.</summary>
    [AlsoNamed("r")]
    [AlsoNamed("keys")]
    public KeyCurve X { set => SetCurve(0, value); }

    [AlsoNamed("g")]
    public KeyCurve Y { set => SetCurve(1, value); }

    [AlsoNamed("b")]
    public KeyCurve Z { set => SetCurve(2, value); }

    [AlsoNamed("a")]
    public KeyCurve W { set => SetCurve(3, value); }

    public KeyCurve Xyz { set => X = Y = Z = value; }

    public EasingFunctions.EaseType Ease { set => (CurveType, CurvePropertyValue) = (CurveTypes.EasedKeys, value); }

    KeyCurve[] Animcurves => animcurves ??= BuildThreadCurveArray();

    /// <summary>A copy for another thread: it animates the same kind of component on that thread's object.</summary>
    public TimelineAnimationProperty DeepClone(TimelineThread thread) => new()
    {
        PropertyName = PropertyName,
        Component = PropertyObject.Alive?.GetType() ?? Component,
        PropertyObject = PropertyObject == null ? null : thread.Host.Get(PropertyObject.GetType()),
        PropertyReflectedType = PropertyReflectedType,
        Curves = Array.ConvertAll(Curves, curve => curve.DeepClone()),
        CurveType = CurveType,
        CurvePropertyValue = CurvePropertyValue,
    };

    public bool FindPrevKeyframe(float time, ref float nearestKeyFrame)
    {
        var before = nearestKeyFrame;
        nearestKeyFrame = KeyTimes().Where(at => at < time).Append(before).Max();
        return nearestKeyFrame != before;
    }

    public bool FindNextKeyframe(float time, ref float nearestKeyFrame)
    {
        var before = nearestKeyFrame;
        nearestKeyFrame = KeyTimes().Where(at => at > time).Append(before).Min();
        return nearestKeyFrame != before;
    }

    public float EvaluateCurve(int index, float time) => CurveType switch
    {
        CurveTypes.AnimCurve => Animcurves[index].At(time),
        CurveTypes.EasingFunction => EvaluateEaseValue(index, time),
        CurveTypes.EasedKeys => EvaluateEasedKeys(Animcurves[index].Keys, time),
    };

    /// <returns>Whether the value has changed. A component without keys keeps its own.</returns>
    public bool EvaluateCurve(int index, float time, ref float refValue)
    {
        if (!HasKeys(index))
            return false;

        var before = refValue;
        refValue = EvaluateCurve(index, time);
        return refValue != before;
    }

    /// <summary>Beyond the second key the easing's formula runs on.</summary>
    public float EvaluateEaseValue(int index, float time) => Animcurves[index].Keys is [var from, var to, ..]
        ? Eased(time, from.Value, to.Value, to.Time)
        : Animcurves[index].At(time);

    bool HasKeys(int index) => index < Animcurves.Length && Animcurves[index].Keys.Count > 0;

    IEnumerable<float> KeyTimes() => Curves.SelectMany(curve => curve.Curve.Keys).Select(key => key.Time);

    void SetCurve(int index, KeyCurve curve)
    {
        while (Curves.Length <= index)
            Curves = [.. Curves, new TimelineAnimationCurve()];
        Curves[index] = new TimelineAnimationCurve { Curve = curve };
        animcurves = null;
    }

    KeyCurve[] BuildThreadCurveArray()
    {
        var shared = new KeyCurve[Curves.Length];
        for (var i = 0; i < shared.Length; i++)
            shared[i] = Curves[i].Share(i == 0 ? null : shared[i - 1]);
        return shared;
    }

    float EvaluateEasedKeys(List<CurveKey> keys, float time)
    {
        for (var i = 1; i < keys.Count && time >= keys[i - 1].Time; i++)
        {
            var (from, to) = (keys[i - 1], keys[i]);
            if (time < to.Time)
                return Eased(time - from.Time, from.Value, to.Value, to.Time - from.Time);
        }

        return time <= keys[0].Time ? keys[0].Value : keys[^1].Value;
    }

    float Eased(float time, float from, float to, float duration)
    {
        StaticEaseValueObject.SetType(CurvePropertyValue);
        return StaticEaseValueObject.Calculate(time, from, to - from, duration);
    }
}
