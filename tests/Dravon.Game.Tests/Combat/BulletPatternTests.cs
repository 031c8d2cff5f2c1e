/*
 * Checks how a pattern text becomes a list of waves. The constructor registers a small set of
 * presets with the shared AIBrainManager, which SetAttackPattern consults when a text names one.
 * Values marked W come from the weapon, so it must be bound before the text is set.
 */
namespace Dravon.Game.Tests;

public sealed class BulletPatternTests : CoreTest
{
    readonly BulletPattern pattern;

    public BulletPatternTests()
    {
        pattern = new SceneObject("Gun").Add<BulletPattern>();
        // "both" nests other presets and "loop" names itself, which gives the tests a legal and an
        // endless reference.
        AIBrainManager.Instance.SetPatternPresets(
            Preset("fan", "C:5|"), Preset("fan_2", "C:6"), Preset("ring", "C:12"), Preset("both", "fan|C:9|ring"),
            Preset("loop", "C:1,loop"));

        static ProjectilePattern Preset(string name, string text) => new() { PatternPreset = name, Pattern = text };
    }

    /// <summary>
    /// Empty waves are skipped, and a count below 1, or none, becomes 1. An unknown key, a
    /// lower-case key or a surplus part keeps the wave but switches it off. Preset names ignore
    /// case, and once a text names presets, its other parts are dropped: "both" loses its C:9.
    /// </summary>
    [Theory]
    [InlineData("C:3|P:1000,X:0|C:1", "3x1 1x0 1x1")]
    [InlineData("C:0||C:-2,X:4", "1x1 1x4")]
    [InlineData("AS+:5|c:5|C:1:2", "off off off")]
    [InlineData("FAN,ring", "5x1 12x1")]
    [InlineData("ring,X:7", "12x1")]
    [InlineData("both", "5x1 12x1")]
    public void A_text_is_waves_or_presets(string text, string waves)
    {
        pattern.SetAttackPattern(text);

        Assert.Equal(
            waves,
            string.Join(' ', pattern.PatternList.Select(wave => wave.Ok ? $"{wave.Count}x{wave.Iterations}" : "off")));
        Assert.Empty(Logged.Problems);
    }

    /// <summary>
    /// Unlike a wave that is merely off, one bad value here discards the whole text and logs a
    /// single problem that quotes it.
    /// </summary>
    [Theory]
    [InlineData("C:3|R:0")]
    [InlineData("C:3|A:left")]
    [InlineData("AP:(1 x)")]
    [InlineData("loop")]
    public void A_text_that_cannot_be_read_is_reported_and_leaves_no_waves(string text)
    {
        pattern.SetAttackPattern(text);

        Assert.Empty(pattern.PatternList);
        Assert.Contains(text, Assert.Single(Logged.Problems));
    }

    [Fact]
    public void Keys_set_add_or_belong_to_the_whole_pattern()
    {
        pattern.SetAttackPattern(
            "AR:5,AR:5,P:100,PR:50,R:3,S:-1,PIZ:900,FLOW:FRC,RSY2:1500,AP:(1 2)(3 4),AP3:(1 2)(3)");

        // AR adds up when repeated, 5 and 5 making 10. R is a rate per second, so 3 gives a delay
        // of 1000 / 3 = 333 ms. PR adds a random 0 to 49 to the pause of 100, and RSY2 is given in
        // thousandths.
        var wave = Assert.Single(pattern.PatternList);
        Assert.Equal((10, 333, 0, -1), (wave.AngleIncRand, wave.RofDelay, wave.PlayAudio, wave.PauseInitial));
        Assert.InRange(wave.Pause, 100, 149);
        Assert.Equal((BulletPattern.PatternFlow.RandomChange, 1.5f), (pattern.Flow, pattern.VwRotSpeedYaw2));
        Assert.Equal([new Vector3(1, 0, 2), new Vector3(3, 0, 4)], pattern.GetAttackPatternShape(2));
    }

    [Fact]
    public void A_pattern_can_take_its_values_from_its_weapon()
    {
        pattern.Weapon = pattern.Host.Add<WeaponProjectile>();
        pattern.Weapon.BindWeaponDB(
            new(new() { ClipCapacity = 10, Spread = 30, ReloadTimeMin = 1.5f, BulletsPerSecond = 4 }));

        pattern.SetAttackPattern("C:W,A:W,A+:W,P:W,R:W");

        // The spread of 30 starts at -15 and is shared among 10 bullets in steps of 3; 1.5 s
        // becomes 1500 ms, and 4 per second becomes 250 ms.
        var wave = Assert.Single(pattern.PatternList);
        Assert.Equal((10, -15, 3, 1500, 250), (wave.Count, wave.Angle, wave.AngleInc, wave.Pause, wave.RofDelay));
        Assert.Equal("C:10,A:-15,AR:0,A+:3,P:1500,RD:250", pattern.DecodeWeaponDatabaseEntry());
    }

    [Theory]
    [InlineData(3, "C:6")]
    [InlineData(1, "C:5|")]
    public void A_preset_has_variants_for_higher_levels(int level, string text) =>
        Assert.Equal(text, AIBrainManager.Instance.GetProjectilePatternPreset("fan", level));
}
