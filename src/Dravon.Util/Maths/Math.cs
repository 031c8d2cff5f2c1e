namespace QOR;

/// <summary>The game's small numeric functions. Unlike the engine's, its angles are radians.</summary>
public static class Math
{
    public const float PI = MathF.PI;
    public const float TWOPI = PI * 2;
    public const float HALFPI = PI * 0.5f;
    public const float QUARTERPI = PI * 0.25f;
    public const float EIGHTHPI = PI * 0.125f;

    /// <summary>The same direction, from −π up to but without π.</summary>
    public static float MakeAngleBiPolar(float x) => (x % TWOPI) switch
    {
        >= PI and var angle => angle - TWOPI,
        < -PI and var angle => angle + TWOPI,
        var angle => angle,
    };

    /// <summary>The same direction, from 0 to 2π.</summary>
    public static float MakeAnglePolar(float x) => x >= 0 ? x % TWOPI : x % TWOPI + TWOPI;

    /// <summary>The shortest turn from one angle to the other, with its sign.</summary>
    public static float AngleDiff(float angleFrom, float angleTo) =>
        MakeAngleBiPolar(MakeAnglePolar(angleTo) - MakeAnglePolar(angleFrom));

    /// <summary>Turns the shorter way; <paramref name="t"/> is not clamped.</summary>
    public static float InterpAngle(float angleFrom, float angleTo, float t) =>
        MakeAngleBiPolar(AngleDiff(angleFrom, angleTo) * t + angleFrom);

    public static float DegToRad(float degrees) => TWOPI / 360 * degrees;

    public static float RadToDeg(float radians) => 360 / TWOPI * radians;

    public static float Atanf(float x) => MathF.Atan(x);

    public static float Atan2f(float y, float x) => MathF.Atan2(y, x);

    public static float Sqrtf(float x) => MathF.Sqrt(x);

    /// <summary>The most negative number comes back as it is, where the class library would throw.</summary>
    public static int Abs(int x) => x < 0 ? -x : x;

    public static float Abs(float x) => MathF.Abs(x);

    public static int Min(int x1, int x2) => x1 < x2 ? x1 : x2;

    public static uint Min(uint x1, uint x2) => x2 < x1 ? x2 : x1;

    /// <summary>If either is not a number, the second. Layout counts on that for sizes that are not set.</summary>
    public static float Min(float x1, float x2) => x1 < x2 ? x1 : x2;

    public static int Max(int x1, int x2) => x1 > x2 ? x1 : x2;

    public static uint Max(uint x1, uint x2) => x1 < x2 ? x2 : x1;

    /// <inheritdoc cref="Min(float, float)"/>
    public static float Max(float x1, float x2) => x1 > x2 ? x1 : x2;

    public static int Limit(int x, int min, int max) => x < min ? min : x > max ? max : x;

    public static uint Limit(uint x, uint min, uint max) => Min(max, Max(x, min));

    public static float Limit(float x, float min, float max) => x < min ? min : x > max ? max : x;

    public static int Mod(int x, int y) => x % y;

    public static uint Mod(uint x, uint y) => x % y;

    public static float Mod(float x, float y) => x % y;

    /// <summary>Folds into the range from <paramref name="min"/> up to but without <paramref name="max"/>.</summary>
    public static int Wrap(int x, int min, int max)
    {
        if (min >= max)
            return min;

        var rest = (x - min) % (max - min);
        return rest < 0 ? max + rest : min + rest;
    }

    /// <inheritdoc cref="Wrap(int, int, int)"/>
    public static float Wrap(float x, float min, float max)
    {
        if (min >= max)
            return min;

        var rest = (x - min) % (max - min);
        return (rest < 0 ? rest + max - min : rest) + min;
    }

    /// <summary>Rounds to so many decimals, halves away from zero.</summary>
    public static float Round(float num, int precision)
    {
        if (num is float.MaxValue or float.MinValue)
            return num;

        var scale = 1f;
        for (var i = 0; i < precision; i++)
            scale *= 10;

        return (int)(scale * num + (num > 0 ? 0.5f : -0.5f)) / scale;
    }

    /// <summary>The nearest multiple of the interval, halves to the even one.</summary>
    public static float Snap(float val, float interval) =>
        interval > 0 ? MathF.Round(val / interval, MidpointRounding.ToEven) * interval : val;

    public static float Truncate(float val, int digits)
    {
        var scale = System.Math.Pow(10, digits);
        return (float)(System.Math.Truncate(val * scale) / scale);
    }

    public static int NumberOfBitsSet(int val) => BitOperations.PopCount((uint)val);

    public static float MagnitudeXY(Vector3 v) => MathF.Sqrt(SqrMagnitudeXY(v));

    public static float MagnitudeXZ(Vector3 v) => MathF.Sqrt(SqrMagnitudeXZ(v));

    public static float MagnitudeYZ(Vector3 v) => MathF.Sqrt(SqrMagnitudeYZ(v));

    public static float SqrMagnitudeXY(Vector3 v) => v.X * v.X + v.Y * v.Y;

    public static float SqrMagnitudeXZ(Vector3 v) => v.X * v.X + v.Z * v.Z;

    public static float SqrMagnitudeYZ(Vector3 v) => v.Y * v.Y + v.Z * v.Z;

    /// <summary>To five decimals.</summary>
    public static bool IsApproximatelyIdentity(Matrix4x4 matrix)
    {
        for (var row = 0; row < 4; row++)
        {
            for (var column = 0; column < 4; column++)
            {
                if (Round(matrix[row, column], 5) != (row == column ? 1 : 0))
                    return false;
            }
        }

        return true;
    }

    /// <summary>Where a value stands that has closed the share <paramref name="t"/> of its gap so many times.</summary>
    public static float Interp(float from, float to, float t, float step) => (from - to) * MathF.Pow(1 - t, step) + to;
}
