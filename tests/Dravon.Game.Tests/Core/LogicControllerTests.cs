namespace Dravon.Tests;

public class LogicControllerTests : CoreTest
{
    readonly LogicControllerBase modes = new();
    readonly List<string> calls = [];

    public LogicControllerTests()
    {
        modes.RegisterLogicMode(1, new Recorded(calls));
        modes.RegisterLogicMode(2, new Recorded(calls));
        modes.SetLogicMode(1);
        modes.RaiseEvents = true;
        EventManager.AddListener(LogicModeChangedEvent.ID, (_, _) => calls.Add("event"));
        calls.Clear();
    }

    [Theory]
    [InlineData("set", 2, "1 asked 2, 1 ends 2, event, 2 begins 1", 2, 1)]
    [InlineData("set", 1, "", 1, -1)]
    [InlineData("set", 9, "", 1, -1)]
    [InlineData("change", 1, "1 asked 1, 1 ends 1, 1 begins 1", 1, 1)]
    [InlineData("change", 9, "", 1, -1)] // an unknown mode must not end the current one
    [InlineData("force", 2, "1 ends 2, event, 2 begins 1", 2, -1)]
    [InlineData("alias", 2, "1 ends 2, 2 begins 40", 2, -1)]
    [InlineData("none", 0, "1 asked -1, 1 ends -1", -1, -1)]
    public void Each_switch_runs_its_handlers_in_order(string kind, int to, string expected, int current, int previous)
    {
        var switched = kind switch
        {
            "set" => modes.SetLogicMode(to),
            "change" => modes.ChangeLogicMode(to, canChangeToSameMode: true),
            "force" => modes.ForceLogicMode(to),
            "alias" => modes.ForceLogicMode_Alias(to, 40),
            _ => modes.SetNoMode(),
        };

        Assert.Equal((expected, expected != ""), (string.Join(", ", calls), switched));
        Assert.Equal((current, previous), (modes.CurrentMode, modes.PreviousMode));
    }

    [Fact]
    public void A_veto_stops_all_switches_but_the_forced_one()
    {
        modes.RegisterLogicMode(3, null, null, null, _ => false);
        modes.SetLogicMode(3);

        Assert.False(modes.SetLogicMode(2) || modes.ChangeLogicMode(2, true) || modes.SetNoMode());
        Assert.Equal(3, modes.CurrentMode);
        Assert.True(modes.ForceLogicMode(2));
    }

    [Fact]
    public void A_mode_may_switch_on_inside_its_begin_and_mode_time_follows_scaled_time()
    {
        var machine = new SceneObject("Machine").Add<LogicController>();
        machine.RegisterLogicMode(1, _ => machine.SetLogicMode(2), null);
        machine.RegisterLogicMode(2, new Recorded(calls));
        machine.SetLogicMode(1);
        Loop.Step(30);
        Clock.Scale = 0;
        Loop.Step(30);

        Assert.Equal(["2 begins 1"], calls);
        Assert.Equal(0.5f, machine.LogicModeTime(), 1e-4f);
    }

    sealed class Recorded(List<string> calls) : LogicMode
    {
        public override void Begin(int previousMode) => calls.Add($"{ModeID} begins {previousMode}");

        public override void End(int nextMode) => calls.Add($"{ModeID} ends {nextMode}");

        public override bool Change(int nextMode)
        {
            calls.Add($"{ModeID} asked {nextMode}");
            return true;
        }
    }
}
