namespace QOR;

/// <summary>Tests on enumerations of flags.</summary>
public static class Extensions
{
    /// <summary>Whether all bits of <paramref name="test"/> are set; true if it has none.</summary>
    public static bool IsSet<T>(this T flags, T test) where T : struct, Enum => flags.HasFlag(test);
}
