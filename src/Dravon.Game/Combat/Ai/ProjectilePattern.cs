namespace Dravon;

/// <summary>A bullet pattern that weapons can name.</summary>
public sealed class ProjectilePattern
{
    /// <summary>In lower case. "fan_4" takes the place of "fan" from level 4 on.</summary>
    public string PatternPreset = "";

    public float ShotsPerSecond;
    public string Pattern = "";

    public override string ToString() =>
        $"ProjectilePattern - {(string.IsNullOrEmpty(PatternPreset) ? "" : $"{PatternPreset} : ")}{Pattern}";
}
