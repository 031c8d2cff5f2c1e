/*
 * Checks the life of objects and scripts: the order of hooks, destruction, copying, calls by name,
 * transforms, member paths, settings and the start and end of a run. A headless loop is opened for
 * each test, and the static list in Diary is emptied first. Tests change objects directly, step
 * the loop where something is due later, and compare the written hooks. A destroyed object
 * compares equal to null although the reference remains, and many checks rely on that.
 */
using System.Runtime.CompilerServices;

namespace Dravon.Engine.Tests;

public sealed class LifeTests : IDisposable
{
    readonly LoopSession loop = GameLoop.Headless();

    public LifeTests() => Diary.Take();

    /// <summary>
    /// Some tests end the loop themselves, so disposing it a second time must do no harm.
    /// </summary>
    public void Dispose() => loop.Dispose();

    [Fact]
    public void Hooks_wait_for_activation_and_then_run_parents_first()
    {
        var parent = new SceneObject("a") { Active = false };
        var child = new SceneObject("b");
        child.Transform.SetParent(parent.Transform);
        child.Add<EarlyDiary>();
        // The parent's script is added after the child's, so the order below comes from the tree
        // and not from the order of adding.
        parent.Add<Diary>();
        Assert.Equal("", Diary.Take());

        parent.Active = true;
        Assert.Equal("a created, a enabled, b created, b enabled", Diary.Take());

        loop.Step();
        // Starting goes parents first, but b steps before a because EarlyDiary has the lower step
        // order.
        Assert.Equal("a started, b started, b step, a step, b late, a late", Diary.Take());

        EngineObject.DestroyNow(parent);
        // The whole tree is disabled before the first object in it is destroyed.
        Assert.Equal("a disabled, b disabled, a destroyed, b destroyed", Diary.Take());
        Assert.True(child == null);
    }

    [Fact]
    public void What_is_destroyed_lives_until_the_sweep_but_is_no_longer_found()
    {
        var host = new SceneObject("a");
        var diary = host.Add<Diary>();
        EngineObject.Destroy(diary);

        // Destroy merely marks the script: it is still alive but already hidden from searches. It
        // takes part in one more step and ends after the late hooks.
        Assert.True(diary != null);
        Assert.Null(host.Get<Diary>());
        Assert.Null(SceneObject.First<Diary>());

        loop.Step();
        Assert.EndsWith("a late, a disabled, a destroyed", Diary.Take());
        Assert.Null(diary.Alive);
        Assert.Empty(host.Components);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // by then the child has been switched off for good
    public void A_child_can_be_saved_from_its_parents_end_only_before_its_own_has_begun(bool whenDisabled)
    {
        var parent = new SceneObject("parent").Add<Parting>();
        var child = new SceneObject("child").Add<Diary>();
        child.Transform.SetParent(parent.Transform);
        Action save = () => child.Transform.SetParent(null);
        (parent.Disabled, parent.Destroyed) = whenDisabled ? (save, null) : ((Action?)null, save);

        EngineObject.DestroyNow(parent.Host);

        // Moved out while the parent is being disabled, the child stays alive and active. Moved
        // out in the parent's destroyed hook, it is destroyed all the same.
        Assert.Equal((whenDisabled, whenDisabled), (child != null, child!.ActiveAndEnabled));
    }

    [Fact]
    public void Whoever_holds_a_piece_of_what_is_gone_does_not_hold_the_rest()
    {
        var kept = new SceneObject("kept");
        var rest = Furnish(kept);

        EngineObject.DestroyNow(kept);
        loop.Step();
        GC.Collect();

        Assert.DoesNotContain(rest, piece => piece.IsAlive);
        // Holds the destroyed room past the collection, so the test proves that it no longer
        // refers to its child or script.
        GC.KeepAlive(kept);

        // Inlined, this method could leave references to the child in the test's own frame and
        // keep it from being collected.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference[] Furnish(SceneObject room)
        {
            var child = new SceneObject("child");
            child.Transform.SetParent(room.Transform);
            return [new(child), new(room.Add<Parting>())];
        }
    }

    [Fact]
    public void What_last_hooks_make_does_not_outlive_the_run()
    {
        SceneObject? latecomer = null;
        var service = new SceneObject("service").Add<Parting>();
        service.Host.KeepForever();
        // This hook runs while the loop is closing, and even asks for the new object to be kept.
        service.Destroyed = () => (latecomer = new SceneObject("latecomer")).KeepForever();

        loop.Dispose();

        // The first half shows that the hook did make an object, the second that the object was
        // destroyed.
        Assert.True(!ReferenceEquals(latecomer, null) && latecomer == null);
    }

    [Fact]
    public void Asking_for_objects_and_scenes_by_name_allocates_nothing()
    {
        _ = new SceneObject("a");
        // The first round gets one-time work out of the way, so that the second can be measured.
        // Names that are not found are asked for as well.
        Ask();

        var before = GC.GetAllocatedBytesForCurrentThread();
        Ask();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        static void Ask() => _ = (SceneObject.Named("a"), SceneObject.Named("b"), Scene.IsLoaded("c"));
    }

    [Fact]
    public void A_copy_points_into_itself_and_shares_no_lists()
    {
        var outside = new SceneObject("outside");
        var original = new SceneObject("a").Add<Diary>();
        var child = new SceneObject("b").Add<Diary>();
        child.Transform.SetParent(original.Transform);
        (original.Number, original.Visits, original.Friend, child.Friend) = (7, 3, child.Host, outside);
        original.Pages.Add(new Diary.Page { About = child });

        var copy = original.Host.Copy().Get<Diary>()!;

        Assert.Equal(("a(Clone)", 7, 0), (copy.Name, copy.Number, copy.Visits));
        Assert.Same(copy.Host.Below("b"), copy.Friend);
        Assert.Same(copy.Host.Below<Diary>("b"), copy.Pages[0].About);
        Assert.Same(outside, copy.Pages[0].About!.Friend);
        // The original's page still points to its own child, so the copy received a page of its
        // own.
        Assert.Same(child, original.Pages[0].About);
    }

    [Fact]
    public void Calls_by_name_reach_disabled_components_but_not_inactive_objects()
    {
        var diary = new SceneObject("a").Add<Diary>();
        diary.Enabled = false;
        Diary.Take();

        // The whole number 2 is accepted for a float parameter, and a disabled script still hears
        // the call.
        Assert.True(diary.Host.Send("Hit", 2));
        Assert.False(diary.Host.Send("Note", "not callable"));
        diary.Host.Active = false;
        Assert.False(diary.Host.Send("Hit", 3f));
        Assert.Equal("a hit 2", Diary.Take());
    }

    [Fact]
    public void A_new_parent_keeps_the_place_in_the_world()
    {
        var parent = new SceneObject("parent").Transform;
        parent.SetLocal(new Vector3(1, 2, 3), Quaternion.Euler(0, 90, 0), new Vector3(2));
        var child = new SceneObject("child").Transform;
        child.Position = new Vector3(5, 2, 3);

        child.SetParent(parent);

        // The child is 4 units along x from the parent. Undoing the turn of 90 degrees makes that
        // 4 along z, and the parent's scale of 2 halves it to 2.
        Assert.True(child.LocalPosition.Near(new Vector3(0, 0, 2), 1e-4f), $"{child.LocalPosition}");
        Assert.True(child.WorldScale.Near(Vector3.One, 1e-4f));
        parent.LocalPosition += Vector3.Up;
        Assert.True(child.Position.Near(new Vector3(5, 3, 3), 1e-4f));

        parent.LocalPosition += Vector3.Up;
        parent.LocalRotation = Quaternion.Identity; // after a move that the child has not followed yet
        // The parent is now at (1, 4, 3) without a turn, so the child's local z of 2, doubled by
        // the scale, puts it at z = 7.
        Assert.True(child.Position.Near(new Vector3(1, 4, 7), 1e-4f), $"{child.Position}");
        Assert.True(child.Forward.Near(Vector3.Left, 1e-4f), $"{child.Forward}");
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(30, 200, 310)]
    [InlineData(350, 10, 0)]
    [InlineData(90, 45, 0)] // straight down
    public void Euler_angles_read_back(float x, float y, float z) =>
        Assert.True(Quaternion.Euler(x, y, z).EulerAngles.Near(new Vector3(x, y, z), 0.05f));

    [Fact]
    public void A_path_writes_through_lists_and_structs()
    {
        var diary = new SceneObject("a").Add<Diary>();
        diary.Pages.Add(new Diary.Page());

        // Ink is a struct inside a list element, so the changed copy has to be written back. Names
        // in a path ignore case.
        MemberTable.Path(typeof(Diary), "pages[0].ink.g")!.Setter<float>()!(diary, 0.5f);
        // Corners is empty at first; writing to index 1 makes it two long, with a zero vector at
        // index 0.
        MemberTable.Path(typeof(Diary), "corners[1]")!.Set(diary, Vector3.One);
        MemberTable.Path(typeof(Transform), "localPosition.y")!.Set(diary.Transform, 4f);

        Assert.Equal(0.5f, diary.Pages[0].Ink.G);
        Assert.Equal([Vector3.Zero, Vector3.One], diary.Corners);
        Assert.Equal(4, diary.Transform.Position.Y);
        Assert.Null(MemberTable.Path(typeof(Diary), "pages[0].nothing"));
    }

    [Fact]
    public void Settings_outlast_the_run()
    {
        using var folder = new TempFolder();
        // The fixture's run ends first, so the two runs below follow one another on the same
        // folder.
        loop.Dispose();
        using (GameLoop.Headless(new() { DataFolder = folder.Path }))
            Prefs.Set("a=b\n", "zwölf\n=");

        using (GameLoop.Headless(new() { DataFolder = folder.Path }))
            Assert.Equal("zwölf\n=", Prefs.GetString("a=b\n"));
    }

    [Fact]
    public void A_run_that_cannot_begin_does_not_bar_the_next()
    {
        loop.Dispose();
        // The exception must reach the caller, and the next run must then start and close without
        // one.
        Assert.Throws<FormatException>(
            () => GameLoop.Headless(new() { BeforeContent = () => throw new FormatException() }));

        GameLoop.Headless().Dispose();
    }

    /// <summary>
    /// Lets a test run its own action inside the last hooks of an object; a null action does
    /// nothing.
    /// </summary>
    sealed class Parting : Script
    {
        public Action? Disabled, Destroyed;

        protected override void OnDisabled() => Disabled?.Invoke();

        protected override void OnDestroyed() => Destroyed?.Invoke();
    }
}
