namespace Dravon;

/// <summary>Finds the markers that the conditions of buffs are made of.</summary>
static class ConditionText
{
    /// <returns>Null if the marker is not there.</returns>
    public static string? After(this string text, string marker) =>
        text.IndexOf(marker, StringComparison.Ordinal) is >= 0 and var at ? text[(at + marker.Length)..] : null;

    /// <summary>"TANK" for "tank_ON"; null for a text that switches nothing on.</summary>
    public static string? SwitchedKey(this string text) =>
        text.IndexOf(DamageString.KeySwitch, StringComparison.Ordinal) is >= 0 and var at
            ? text[..at].ToUpperInvariant()
            : null;
}
