namespace Dravon.Game.Tests;

public sealed class AIStringTests : CoreTest
{
    static AIBrainManager Brains => AIBrainManager.Instance;

    static void Presets(params string[] presets) => Brains.SetBehaviourPresets(Array.ConvertAll(
        presets,
        preset => new AIBehaviourData { AiKey = preset.Split('=')[0], AiString = preset.Split('=')[1] }));

    [Theory]
    [InlineData("a|b", "a ", "b ")]
    [InlineData("|a", "a ")]
    [InlineData("PRESET:Guard hit", "moveto fire ", "patrol fire hit ")] // only the last alternative gets the rest
    [InlineData("PRESET:nobody  hit", "hit ")]
    public void Alternatives_and_presets_are_written_out(string text, params string[] decoded)
    {
        Presets("guard=moveto PRESET:gun|patrol PRESET:gun", "gun=fire");
        List<string> strings = [text];

        Brains.DecodeAIStrings(strings);

        Assert.Equal(decoded, strings);
    }

    [Theory]
    [InlineData("loop=hit PRESET:loop")]
    [InlineData("loop=PRESET:loop PRESET:loop PRESET:loop|PRESET:loop hit")]
    public void A_preset_that_names_itself_comes_to_an_end(string preset)
    {
        Presets(preset);
        List<string> strings = ["PRESET:loop"];

        Brains.DecodeAIStrings(strings);

        Assert.DoesNotContain(strings, text => text.Contains("PRESET:"));
        Assert.Contains("without end", Assert.Single(Logged.Problems));
    }

    [Fact]
    public void A_repeated_key_keeps_its_first_preset_and_loses_no_other()
    {
        Presets("a=first", "a=second", "b=later");

        Assert.Equal(("first", "later"), (Brains.GetBehaviourPreset("a"), Brains.GetBehaviourPreset("b")));
        Assert.Single(Logged.Problems);
    }

    [Fact]
    public void Settings_are_typed_by_their_fields_and_bad_ones_are_left_out()
    {
        var settings = "clips=1:clips=-3=9:delay=0.5:loud=TRUE:side=Attacker:stages=1,2:"
            + "nobody=1:clips:delay=soon:stages=1,,2:owner=x";
        var parsed = new AIBrainManager.AIActionParameterCache("fire", typeof(Volley), settings.Split(':'));
        var (first, second) = (new Volley(), new Volley());

        parsed.ActionParameters.ForEach(setting => setting.SetInstanceParameter(first));
        parsed.ActionParameters.ForEach(setting => setting.SetInstanceParameter(second));
        parsed.ActionParameters.ForEach(setting => setting.UpdateInstanceParameter(second));

        Assert.Equal((-3, 0.5f, true, "Attacker"), (first.Clips, first.Delay, first.Loud, first.Side));
        Assert.Equal([1, 2], first.Stages);
        Assert.Equal([1, 2, 1, 2], second.Stages);
        Assert.NotNull(first.Owner);
        Assert.Equal(3, Logged.Problems.Count);
    }

    [Theory]
    [InlineData("fire hit", false, "fire hit")]
    [InlineData("TYPE:Toll fire TYPE:", true, "fire ")]
    [InlineData("TYPE:mech fire", false, "")]
    public void A_string_can_be_for_some_archetypes_only(string text, bool matches, string left)
    {
        var brain = new SceneObject("Guard").Add<AIBrain>();
        brain.ArchetypeName = "tollclerk";

        Assert.Equal((matches, left), (brain.VerifyArchetypeMatch(ref text), text));
    }

    sealed class Volley : AIAction
    {
        public int Clips = 0;
        public float Delay = 0;
        public bool Loud = false;
        public string Side = "";
        public List<int> Stages = [];
        public object Owner = new();
    }
}
