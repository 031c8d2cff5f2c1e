namespace Dravon.Engine;

/// <summary>Arithmetic of single numbers. Angles are degrees; lerps clamp their share.</summary>
public static class Maths
{
    public const float DegToRad = MathF.PI / 180;
    public const float RadToDeg = 180 / MathF.PI;

    /// <summary>With a lower bound above the upper one, the upper wins.</summary>
    public static T Clamp<T>(T value, T lower, T upper) where T : INumber<T>
    {
        if (value < lower)
            value = lower;
        return value > upper ? upper : value;
    }

    public static float Clamp01(float value) => Clamp(value, 0, 1);

    public static float Lerp(float from, float to, float share) => LerpUnclamped(from, to, Clamp01(share));

    public static float LerpUnclamped(float from, float to, float share) => from + (to - from) * share;

    /// <summary>How far the value lies from one end to the other, 0 to 1; 0 if the ends are the same.</summary>
    public static float InverseLerp(float from, float to, float value) =>
        from == to ? 0 : Clamp01((value - from) / (to - from));

    /// <summary>The remainder, from 0 to the length also for negative values.</summary>
    public static float Repeat(float value, float length) =>
        length == 0 ? 0 : Clamp(value - MathF.Floor(value / length) * length, 0, length);

    public static float PingPong(float value, float length) => length - MathF.Abs(Repeat(value, length * 2) - length);

    /// <summary>The short way from one angle to the other, above -180 and up to 180.</summary>
    public static float DeltaAngle(float from, float to)
    {
        var way = Repeat(to - from, 360);
        return way > 180 ? way - 360 : way;
    }

    public static float LerpAngle(float from, float to, float share) => from + DeltaAngle(from, to) * Clamp01(share);

    public static float MoveTowards(float from, float to, float most) =>
        MathF.Abs(to - from) <= most ? to : from + MathF.CopySign(1, to - from) * most;

    /// <summary>Follows a target like a critically damped spring, in about <paramref name="smoothTime"/>.</summary>
    public static float SmoothDamp(float from, float to, ref float velocity, float smoothTime)
    {
        var speed = new Vector3(velocity, 0, 0);
        var next = Vector3.SmoothDamp(new Vector3(from, 0, 0), new Vector3(to, 0, 0), ref speed, smoothTime);
        velocity = speed.X;
        return next.X;
    }

    public static float SmoothDampAngle(float from, float to, ref float velocity, float smoothTime) =>
        SmoothDamp(from, from + DeltaAngle(from, to), ref velocity, smoothTime);

    /// <summary>Equal but for rounding.</summary>
    public static bool Near(float a, float b) =>
        MathF.Abs(a - b) <= MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), float.Epsilon * 8);
}
