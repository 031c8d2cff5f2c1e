namespace Dravon;

/// <summary>A bullet pattern that weapons can name.</summary>
public sealed class ProjectilePattern
{
    /// <summary>In lower case. "fan_4" takes the place of "fan" from level 4 on.</summary>
    public string PatternPreset = "";

    /// <summary>
    /// Only where the text does not tell: two guns fire it together, or a mech changes between several. Else 0.
    /// </summary>
    public float ShotsPerSecond;

    public string Pattern = "";

    float? counted;

    /// <summary>Shots a second on average.</summary>
    public float Rate => ShotsPerSecond > 0 ? ShotsPerSecond : counted ??= CountShots();

    public override string ToString() =>
        $"ProjectilePattern - {(string.IsNullOrEmpty(PatternPreset) ? "" : $"{PatternPreset} : ")}{Pattern}";

    float CountShots()
    {
        var (shots, milliseconds, beat) = (0f, 0f, 0);
        foreach (var wave in Pattern.Split('|'))
        {
            var keys = wave.Split(',').Select(item => item.Split(':')).Where(item => item.Length == 2)
                .ToLookup(item => item[0], item => int.TryParse(item[1], out var number) ? number : 0);
            var (bullets, volleys) = (Value("C", 1), Value("X", 1));
            shots += bullets * volleys;
            milliseconds += (bullets * volleys * Value("RD")) + (Math.Max(volleys, 1) * (Value("P") + (Value("PR") / 2f)));
            beat = Math.Max(beat, Value("SYNCH"));

            int Value(string key, int otherwise = 0) => keys[key].FirstOrDefault(otherwise);
        }

        return beat > 0 ? shots * 1000 / beat : milliseconds > 0 ? shots * 1000 / milliseconds : 1;
    }
}
