/*
 * Checks how scenes and templates are read from files, overridden, reported when faulty, reloaded
 * and released. Each test writes small files into a temporary folder, calls Start to run a loop on
 * that folder, and loads them by name. Diary scripts make the outcome visible, through their
 * fields and through the shared list of hooks. Faults in content are expected as logged problems
 * rather than exceptions, so the tests read them from the log watch.
 */
namespace Dravon.Engine.Tests;

public sealed class ContentTests : IDisposable
{
    readonly TempFolder content = new();
    readonly LogWatch watch = new();
    LoopSession? loop;

    public ContentTests()
    {
        // Lets the content files name the scripts of this assembly, such as Diary, as elements.
        TypeTable.Add(typeof(Diary).Assembly);
        // The list of hooks is static, so lines left by an earlier test are thrown away.
        Diary.Take();
    }

    public void Dispose()
    {
        // The loop is null if a test fails before Start. It closes before the folder it reads from
        // is removed.
        loop?.Dispose();
        watch.Dispose();
        content.Dispose();
    }

    [Fact]
    public void Two_scenes_come_step_in_order_and_go_apart()
    {
        content.Write("One.scene", """<Scene><Diary name="a" friend="b" /><Diary name="b" active="false" /></Scene>""");
        content.Write("deep/Two.scene", """<Scene><EarlyDiary name="c" /></Scene>""");
        Start();

        Assert.True(Scene.Load("One"));
        new SceneObject("loader").Add<Idle>().Run(LoadTwo());
        loop!.Step();
        // The inactive b writes nothing. Starting follows the order of arrival, but c steps before
        // a because of its step order of -5. The waiting steps resume between the step and late
        // hooks, which puts "loaded" there.
        Assert.Equal(
            "a created, a enabled, c created, c enabled, a started, c started, c step, a step, loaded, c late, a late",
            Diary.Take());

        var friend = SceneObject.Named("a")!.Get<Diary>()!.Friend;
        Assert.Equal("b", friend!.Name);
        Assert.True(Scene.Unload("One"));
        Assert.Equal("a disabled, a destroyed", Diary.Take());
        // The inactive b went with its scene too, though no hook told of it.
        Assert.True(friend == null);
        Assert.Equal("c", Assert.Single(SceneObject.All<Diary>()).Name);
        Assert.Empty(watch.Problems);

        static Steps LoadTwo()
        {
            yield return Scene.LoadAsync("Two");
            Diary.Lines.Add("loaded");
        }
    }

    [Fact]
    public void Outer_overrides_win_and_no_setter_runs()
    {
        // The number of Child is set to 1 here, to 2 in Outer and to 3 in the scene; the outermost
        // value must win.
        content.Write("Inner.prefab", """
            <Diary number="1" motto="small" corners="1,2,3; 4,5,6">
              <Diary name="Child" number="1" />
              <pages><Page ink="#ff0000" about="Child" /></pages>
            </Diary>
            """);
        content.Write("Outer.prefab", """
            <Object>
              <Use template="Inner" name="First" number="2" position="0,1,0">
                <Set object="Child" member="number" value="2" />
              </Use>
            </Object>
            """);
        content.Write("Scene.scene", """
            <Scene>
              <Use template="Outer">
                <Set object="First/Child" member="number" value="3" />
                <Set object="First" member="LocalPosition.X" value="5" />
                <Set object="First" member="corners[1].Y" value="0" />
              </Use>
            </Scene>
            """);
        Start();
        Scene.Load("Scene");

        var first = SceneObject.Named("Outer/First")!.Get<Diary>()!;
        Assert.Empty(watch.Problems);
        // Motto's setter turns text into capitals, so "small" in lower case shows that loading
        // bypassed it. The position joins y = 1 from Outer with x = 5 from the scene.
        Assert.Equal((2, "small", new Vector3(5, 1, 0)), (first.Number, first.Motto, first.Transform.Position));
        // About must point to the Child of this copy, the one whose number is 3.
        Assert.Equal((Colour.Red, 3), (first.Pages[0].Ink, first.Pages[0].About!.Number));
        Assert.Equal(new Vector3(4, 0, 6), first.Corners[1]);
        // Overriding a corner in the scene must not write into the template's own array.
        Assert.Equal(5, Packaged.Load<Diary>("Inner")!.Corners[1].Y);
    }

    [Theory]
    [InlineData("""<Dairy number="1" />""", "no component \"Dairy\"")]
    [InlineData("""<Diary numbr="1" />""", "no member \"numbr\"")]
    [InlineData("""<Diary number="many" />""", "\"many\" is no Int32")]
    [InlineData("""<Diary friend="Nobody" />""", "no SceneObject \"Nobody\"")]
    [InlineData("""<Object layer="40" />""", "no layer")]
    [InlineData("""<Use template="Missing" />""", "no template")]
    public void A_fault_is_told_with_its_line_and_the_rest_loads(string element, string message)
    {
        content.Write(
            "Broken.scene", $"<Scene>\n<Object name=\"before\" />\n{element}\n<Object name=\"after\" />\n</Scene>");
        Start();

        Assert.True(Scene.Load("Broken"));

        Assert.StartsWith("Broken.scene(3): ", Assert.Single(watch.Problems));
        Assert.Contains(message, watch.Problems[0]);
        Assert.NotNull(SceneObject.Named("after"));
    }

    [Fact]
    public void Files_that_are_no_xml_or_use_each_other_are_errors_not_crashes()
    {
        content.Write("Torn.scene", "<Scene>\n<Object>");
        content.Write("A.prefab", """<Object><Use template="B" /></Object>""");
        content.Write("B.prefab", """<Object><Use template="A" /></Object>""");
        Start();

        Assert.False(Scene.Load("Torn"));
        // A and B use each other. Loading still gives an object, and the ring is logged as a
        // problem.
        Assert.NotNull(Packaged.Load<SceneObject>("A"));

        Assert.StartsWith("Torn.scene(2): ", watch.Problems[0]);
        Assert.Contains("needs itself", watch.Problems[1]);
    }

    [Fact]
    public void A_changed_file_is_taken_at_the_next_load_of_whatever_uses_it()
    {
        content.Write("Inner.prefab", """<Diary number="1" />""");
        content.Write("Outer.prefab", """<Use template="Inner" />""");
        Start();
        // The same object comes back under another casing, so the template is kept and its name
        // ignores case.
        Assert.Same(Packaged.Load<Diary>("Outer"), Packaged.Find<Diary>("outer"));

        // The explicit time makes the file differ from its first version even if both writes fall
        // within one tick of the clock. Outer itself is left untouched.
        File.SetLastWriteTimeUtc(content.Write("Inner.prefab", """<Diary number="2" />"""), new DateTime(2030, 1, 1));

        Assert.Equal(2, Packaged.Load<Diary>("Outer")!.Number);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_what_somebody_holds_outlives_a_release(bool besideTheGame)
    {
        content.Write("Held.prefab", """<Diary number="1" />""");
        content.Write("Left.prefab", """<Diary number="2" />""");
        Start();
        GameLoop.EvensSteps = besideTheGame;
        // Held stays referenced by a local, while Left is reachable through a weak reference
        // alone.
        var (held, left) = (Packaged.Load<SceneObject>("Held"), Left());

        var releasing = new SceneObject("releaser").Add<Idle>().Run(Release());
        // Loading while the release is under way must also return the object that is still held.
        Assert.Same(held, Packaged.Load<SceneObject>("Held"));
        while (releasing.Running)
            loop!.Step();

        Assert.Same(held, Packaged.Load<SceneObject>("Held"));
        Assert.False(left.IsAlive);
        Assert.Equal(2, Packaged.Load<Diary>("Left")!.Number);

        // Loading in a function of its own keeps the strong reference out of the test's locals.
        static WeakReference Left() => new(Packaged.Load<SceneObject>("Left"));

        static Steps Release()
        {
            yield return Packaged.ReleaseUnused();
        }
    }

    [Fact]
    public void What_nobody_asked_for_yet_is_in_nobodys_way()
    {
        Start();
        (GameLoop.EvensSteps, Packaged.LoadBudget) = (true, 0); // as on a machine whose every step is long
        var (worker, rests) = (new SceneObject("worker").Add<Idle>(), 0);
        worker.Run(Work());
        // The count rises each time the worker is let on after a rest, so this waits until it has
        // been let on twice.
        Assert.True(loop!.StepUntil(() => rests > 1, most: 1_000_000)); // it waits for threads, and steps are short

        var opening = worker.Run(Open());
        // Four waits for room to show must end within 12 steps, although the budget is 0.
        loop.Step(12);
        Assert.False(opening.Running);

        GameLoop.Hurried = true;
        var before = rests;
        loop.Step(12);
        // While the game is hurried, the worker gets no rest granted at all.
        Assert.Equal(before, rests);

        Steps Work()
        {
            for (; ; rests++)
                yield return Packaged.Rest;
        }

        static Steps Open()
        {
            for (var part = 0; part < 4; part++)
                yield return Packaged.RoomToShow;
        }
    }

    void Start() => loop = GameLoop.Headless(new() { Content = [content.Path] });
}
