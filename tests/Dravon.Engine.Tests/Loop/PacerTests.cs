namespace Dravon.Engine.Tests;

public sealed class PacerTests
{
    [Theory]
    [InlineData(0.002, false, 600, 600)]
    [InlineData(1 / 144.0, false, 600, 600)]
    [InlineData(1 / 20.0, false, 600, 200)]
    [InlineData(1 / 59.0, true, 590, 590)] // the monitor's beat is taken, so that no picture has two steps
    [InlineData(1 / 61.0, true, 610, 610)]
    [InlineData(0.1, false, 400, 100)] // too slow to catch up: four longer steps each
    [InlineData(0.5, false, 20, 20)]
    public void Ten_seconds_bring_so_many_steps_and_pictures(double pictureSeconds, bool monitorBeat, int steps, int pictures)
    {
        var pacer = new Pacer(0);
        var (stepped, shown) = (0, 0);
        for (var now = 0.0; now < 10; now += pictureSeconds, shown++)
        {
            now += Math.Max(pacer.TimeLeft(now, monitorBeat), 0);
            stepped += pacer.Take(now, monitorBeat).Steps;
        }

        Assert.InRange(stepped, steps - 3, steps + 3);
        Assert.InRange(shown, pictures - 2, pictures + 2);
    }

    [Fact]
    public void Detail_falls_on_a_slow_machine_but_not_for_a_stall_and_comes_back()
    {
        using var loop = GameLoop.Headless();
        var governor = new DetailGovernor();
        int After(int pictures, double seconds, double? monitor = null)
        {
            for (var i = 0; i < pictures; i++)
                governor.Note(seconds, monitor);
            return Quality.Rung;
        }

        Assert.Equal([0, 0, 1, 1, 0], [After(3, 2), After(37, 0.02), After(10, 0.05), After(400, 0.02), After(200, 0.01)]);

        // A monitor of 30 Hz holds up a good machine, which may miss its beat, and at 60 Hz one that should not.
        Assert.Equal([0, 1, 0], [After(400, 0.034, 1 / 30.0), After(10, 0.067, 1 / 30.0), After(400, 0.034, 1 / 30.0)]);
        Assert.Equal([1, 0], [After(10, 0.034, 1 / 60.0), After(600, 0.017, 1 / 60.0)]);

        // Each attempt that fails makes the next one wait longer, but a machine that was busy with something else comes
        // back as soon as the first time.
        Assert.Equal([1, 0], [After(10, 0.05), After(120, 0.01)]);
        Assert.Equal([1, 1, 0], [After(10, 0.05), After(230, 0.01), After(10, 0.01)]);
        for (var distraction = 0; distraction < 5; distraction++)
            Assert.Equal([0, 1], [After(400, 0.01), After(10, 0.05)]);
        Assert.Equal(0, After(400, 0.01));

        // A machine that is far too slow need not try each rung, and the next run begins where this one ended.
        Assert.Equal(2, After(10, 0.1));
        Quality.Rung = 0;
        governor = new DetailGovernor();
        Assert.Equal(2, After(10, 0.02));
    }
}
