namespace Dravon.Engine.Tests;

// "low" is 440 Hz for 0.5 s, "high" 880 Hz for 0.25 s; both swing to 0.5.
public sealed class AudioTests : IDisposable
{
    readonly TempFolder content = new();
    readonly LoopSession loop;

    public AudioTests()
    {
        content.Write("app/sounds/test.sounds", """
            <Sounds>
              <Group name="All" /> <Group name="World" parent="All" volume="0.5" />
              <Event name="Beep" group="World" sounds="../../sounds/low" limit="2" />
              <Event name="Hum" sounds="../../sounds/low" loop="true" range="10">
                <Curve parameter="Revs" pitch="0:1 1:2" />
              </Event>
              <Event name="Tune" sounds="../../sounds/low" resume="true" />
              <Event name="Swell" sounds="../../sounds/low" fadeIn="0.1" />
              <Event name="Gun" sounds="../../sounds/high ../../sounds/low* ../../sounds/high" pick="sequence" />
            </Sounds>
            """);
        content.Write("level.sounds", """<Sounds><Event name="Bird" sounds="sounds/high" loop="true" /></Sounds>""");
        loop = GameLoop.Headless(new() { Content = [Repository.Samples, content.Path] });
    }

    public void Dispose()
    {
        loop.Dispose();
        content.Dispose();
    }

    [Fact]
    public void An_event_is_in_the_mix_with_the_volume_and_pitch_of_all_its_groups()
    {
        Mixer.StartRecording();
        Audio.Post("All", action: AudioAction.Pitch, value: 1.5f);
        Audio.Group("All").VolumeProperty = 0.5f;
        Audio.Post("Beep");

        var heard = Listen(0.2f);
        Assert.Equal(660, heard.Hertz, 10f);
        Assert.Equal(0.125f, heard.Peak.X, 0.015f);

        Audio.Group("All").Paused = true;
        Listen(1);
        Assert.Equal(default, Listen(0.1f).Peak);
        Assert.True(Audio.IsPlaying("Beep"));
    }

    [Fact]
    public void A_sequence_stays_in_its_loop_until_it_is_advanced()
    {
        Mixer.StartRecording();
        Audio.Post("Gun");
        Assert.Equal(880, Listen(0.25f).Hertz, 15f);
        Assert.Equal(440, Listen(2).Hertz, 5f);

        Audio.Post("Gun", action: AudioAction.AdvanceSequence);
        Listen(0.08f);
        Assert.Equal(880, Listen(0.15f).Hertz, 15f);
        Listen(0.1f);
        Assert.False(Audio.IsPlaying("Gun"));
    }

    [Fact]
    public void What_is_posted_twice_at_one_moment_is_heard_once()
    {
        Mixer.StartRecording();
        Audio.Post("Beep", new SceneObject("Button"));
        Audio.Post("Beep", new SceneObject("Dialog"));
        Assert.Equal(0.25f, Listen(0.1f).Peak.X, 0.03f);

        Audio.Post("Beep"); // a second beep, not an echo
        Assert.InRange(Listen(0.1f).Peak.X, 0.3f, 1);
    }

    [Fact]
    public void A_tune_goes_on_where_it_was_stopped()
    {
        Audio.Post("Tune");
        loop.Step(18);
        Audio.Post("Tune", action: AudioAction.Stop);
        loop.Step(60);
        Audio.Post("Tune");
        loop.Step(15);
        Assert.False(Audio.IsPlaying("Tune")); // 0.2 s were left of it

        Audio.Post("Tune");
        loop.Step(15);
        Assert.True(Audio.IsPlaying("Tune"));
    }

    [Fact]
    public void What_fades_in_begins_in_silence_however_late_the_device_asks_for_it()
    {
        Mixer.StartRecording();
        Audio.Post("Swell");
        loop.Step(3);

        var heard = Mixer.Record(0.01f);
        Assert.InRange(heard[..110].Max(frame => frame.X), 0.001f, 0.4f * heard[^110..].Max(frame => frame.X));
    }

    [Fact]
    public void A_loop_is_heard_from_its_object_and_follows_its_parameter()
    {
        Mixer.StartRecording();
        Audio.Listener = new SceneObject("Ear").Transform;
        var car = new SceneObject("Car") { Transform = { Position = new(5, 0, 0) } };
        Audio.Post("Hum", car);
        Audio.Post("Hum", car); // must not double it
        Audio.SetParameter("Hum", "Revs", 1, car);
        Listen(0.05f);

        var heard = Listen(0.2f);
        Assert.Equal(880, heard.Hertz, 10f);
        Assert.Equal(0.25f, heard.Peak.Y, 0.04f);
        Assert.True(heard.Peak.X < heard.Peak.Y / 2);
    }

    [Fact]
    public void Without_a_device_sounds_keep_time_and_only_loops_end_with_their_object()
    {
        var (first, second) = (new SceneObject("First"), new SceneObject("Second"));
        Audio.Post("Beep", first);
        Audio.Post("Hum", first);
        Audio.Post("Hum", second);
        EngineObject.Destroy(first);
        loop.Step(28);
        Assert.Equal((true, false, true),
            (Audio.IsPlaying("Beep"), Audio.IsPlaying("Hum", first), Audio.IsPlaying("Hum", second)));

        Audio.Post("Hum", action: AudioAction.Stop);
        loop.Step(3);
        Assert.False(Audio.IsPlaying("Beep") || Audio.IsPlaying("Hum"));
    }

    [Fact]
    public void What_plays_already_is_heard_when_the_first_device_is_plugged_in()
    {
        Audio.Post("Hum", new SceneObject("Car"));
        loop.Step(5);

        Mixer.StartRecording();
        Listen(0.05f);

        Assert.True(Listen(0.1f).Peak.Y > 0.1f);
    }

    [Fact]
    public void Events_come_and_go_with_their_file_and_an_unknown_name_is_logged_once()
    {
        using var log = new LogWatch();
        Audio.Load("level", "Island");
        Assert.True(Audio.Post("Bird"));

        Audio.Unload("Island_level");
        Assert.False(Audio.Post("Bird"));
        Log.Info("another line in between");
        Assert.False(Audio.Post("Bird"));
        Assert.Single(log.Problems);
    }

    [Fact]
    public void A_sound_player_starts_where_it_was_set()
    {
        var player = new SceneObject("Player").Add<SoundPlayer>();
        player.Sound = Packaged.Load<Sound>("sounds/low");
        player.Time = 0.3f;
        player.Play();
        loop.Step(6);
        Assert.Equal(0.4f, player.Time, 0.01f);

        loop.Step(7);
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void The_sound_of_a_button_in_the_game_reaches_the_mix()
    {
        Packaged.Mount(new FolderSource(Repository.Content));
        using var log = new LogWatch();
        Mixer.StartRecording();
        Audio.Post("Hud/Select");

        Assert.InRange(Listen(0.2f).Peak.X, 0.05f, 1);
        Assert.Empty(log.Problems);
    }

    (float Hertz, Vector2 Peak) Listen(float seconds)
    {
        var frames = new List<Vector2>();
        for (var step = 0; step < MathF.Round(seconds * 60); step++)
        {
            loop.Step();
            frames.AddRange(Mixer.Record(1 / 60f));
        }

        var rises = frames.Zip(frames.Skip(1)).Count(pair => pair.First.Y < 0 && pair.Second.Y >= 0);
        return (rises * (float)Mixer.Rate / frames.Count, frames.Aggregate(Vector2.Zero, Vector2.Max));
    }
}
