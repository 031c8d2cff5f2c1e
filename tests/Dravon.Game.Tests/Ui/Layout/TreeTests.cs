using System.Runtime.CompilerServices;

namespace Dravon.Game.Tests;

public class TreeTests
{
    const string List = """
        <UIGrid rows="Auto,*">
          <UIStackPanel name="list">
            <UIElement name="a" height="10" /><UIElement name="b" height="20" active="false" />
            <UIElement name="c" height="30" />
          </UIStackPanel>
          <UIStackPanel name="other" row="1" />
        </UIGrid>
        """;

    sealed class Counter : UIElement
    {
        public int Measures, Renders;
        public UIClipper.ClipStatus Built;

        public override bool HasMesh => true;

        protected override Size MeasureOverride(Size constrainedSize)
        {
            Measures++;
            return new(0, 10);
        }

        protected override void RenderOverride() => Renders++;

        protected override void BuildMesh(UIClipper.ClipStatus clipStatus) => Built = clipStatus;
    }

    [Theory]
    [InlineData("activate", 60)]
    [InlineData("create", 45)]
    [InlineData("copy", 70)]
    [InlineData("copy and add", 70)] // the copy has joined by itself already
    [InlineData("collapse", 30)]
    [InlineData("destroy", 30)]
    [InlineData("destroy its object", 30)]
    [InlineData("move away", 30)]
    [InlineData("empty", 0)]
    [InlineData("fill and empty while it is off", 0)]
    public void However_a_list_changes_its_height_follows_in_the_same_step(string change, float height)
    {
        using var screen = new Screen(List);
        var list = screen.Get<UIStackPanel>("list");
        Dictionary<string, Action> changes = new()
        {
            ["activate"] = () => screen["b"].Host.Active = true,
            ["create"] = () => UIElement.Create<UIElement>(list).Height = 5,
            ["copy"] = () => screen["c"].Host.Copy(list.Host),
            ["copy and add"] = () => list.AddChild(screen["c"].Host.Copy(list.Host).Get<UIElement>()),
            ["collapse"] = () => screen["a"].Visibility = UIElement.VisibilityType.Collapsed,
            ["destroy"] = () => list.DestroyChild(screen["a"]),
            ["destroy its object"] = () => EngineObject.DestroyNow(screen["a"].Host),
            ["move away"] = () => screen["other"].AddChild(screen["a"]),
            ["empty"] = list.DestroyChildElements,
            ["fill and empty while it is off"] = () =>
            {
                list.Host.Active = false;
                screen["c"].Host.Copy(list.Host);
                list.DestroyChildElements();
                list.Host.Active = true;
            },
        };

        changes[change]();

        Assert.Equal(height, screen.Step().Box("other").Y);
        Assert.All(
            list.Children, child => Assert.Equal((list, screen.Root, 13), (child.Parent, child.Root, child.Host.Layer)));
    }

    [Fact]
    public void A_list_that_is_emptied_as_its_screen_closes_keeps_none_of_its_rows_in_memory()
    {
        using var screen = new Screen("""<UIGrid name="list" />""");
        var rows = Fill();

        screen.Get<UIGrid>("list").DestroyChildElements();
        screen.Root.Host.Active = false;
        screen.Step();
        GC.Collect();

        Assert.DoesNotContain(rows, row => row.IsAlive);

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference[] Fill()
        {
            var list = screen["list"];
            WeakReference[] made = [new(UIElement.Create<UITextBlock>(list)), new(UIElement.Create<UIGrid>(list))];
            screen.Step();
            return made;
        }
    }

    [Fact]
    public void An_element_that_comes_back_takes_the_slot_it_was_given_meanwhile()
    {
        using var screen = new Screen("""
            <UIGrid name="g" columns="100,*"><UIElement name="a" column="1" /></UIGrid>
            """);
        screen["a"].Visibility = UIElement.VisibilityType.Collapsed;
        screen.Step().Get<UIGrid>("g").ColumnDefinitions = [UIGridColumn.Parse("200"), new()];

        screen.Step()["a"].Visibility = UIElement.VisibilityType.Visible;

        Assert.Equal(new Rect(200, 0, 440, 960), screen.Step().Box("a"));
    }

    [Fact]
    public void What_is_collapsed_when_its_screen_comes_back_is_laid_out_only_when_it_shows()
    {
        using var screen = new Screen("""
            <UIGrid><UIDecorator name="panel" height="50" visibility="Collapsed"><UIGrid name="holder" /></UIDecorator></UIGrid>
            """);
        var inside = UIElement.Create<Counter>(screen["holder"]);
        screen.Step().Root.Host.Active = false;
        screen.Step().Root.Host.Active = true;
        screen.Step();
        Assert.Equal(0, inside.Measures);

        screen["panel"].Visibility = UIElement.VisibilityType.Visible;

        Assert.Equal((50, 1), (screen.Step().Box("holder").Height, inside.Measures));
    }

    [Fact]
    public void A_change_costs_its_neighbours_nothing_and_makes_no_garbage()
    {
        using var screen = new Screen(List);
        var above = UIElement.Create<Counter>(screen["list"]);
        var changed = UIElement.Create<UIElement>(screen["other"]);
        var sibling = UIElement.Create<Counter>(screen["other"]);
        screen.Step();
        var (root, before) = (screen.Root, (above.Measures, above.Renders, sibling.Measures));
        Resize(1);

        var allocated = GC.GetAllocatedBytesForCurrentThread();
        Resize(2);
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;

        Assert.Equal((before, 0), ((above.Measures, above.Renders, sibling.Measures), allocated));
        Assert.Equal(2, sibling.RenderOffset.Y);

        void Resize(float height)
        {
            changed.Height = height;
            root.ForceUpdate();
        }
    }

    [Fact]
    public void What_a_neighbour_pushes_out_of_a_clip_area_is_cut_however_deep_it_lies()
    {
        using var screen = new Screen("""
            <UICanvas height="100" clipContents="true">
              <UIStackPanel width="10"><UIElement name="pusher" /><UIDecorator><UIDecorator name="holder" />
              </UIDecorator></UIStackPanel>
            </UICanvas>
            """);
        var deep = UIElement.Create<Counter>(screen["holder"]);
        List<UIClipper.ClipStatus> seen = [];

        foreach (var push in new[] { 0, 95, 200, 0 })
        {
            screen["pusher"].Height = push;
            screen.Step();
            seen.Add(deep.Built);
        }

        Assert.Equal("None Partial Total None", string.Join(' ', seen));
    }

    [Fact]
    public void An_object_stands_at_its_pivot_and_follows_its_parents()
    {
        using var screen = new Screen("""
            <UIDecorator name="p" size="200,100">
              <UIElement name="a" size="100,40" margin="10,0,20,0" hAlign="Left" vAlign="Top" zIndex="3"
                  renderScale="0.5,0.25" />
            </UIDecorator>
            """);
        var transform = screen["a"].Transform;
        Assert.Equal(
            (new Vector3(-40, 10, -3), new Vector3(0.5f, 0.25f, 0.5f)),
            (transform.LocalPosition, transform.LocalScale));

        screen["p"].Width = 300;
        screen.Step();

        Assert.Equal(new(-90, 10, -3), transform.LocalPosition);
    }

    [Fact]
    public void Subscribers_hear_of_real_changes_on_their_own_class_only()
    {
        using var screen = new Screen(List);
        List<string> heard = [];
        using var always = new PropertyChangedSubscriber<UIElement>("Row")
            .Do(element => heard.Add($"any {element.Name}"));
        screen.Get<UIStackPanel>("list").OnChanged("Row").DoOnce(panel => heard.Add($"panel {panel.Name}"));

        screen["a"].Row = 0;
        screen["a"].Row = 1;
        screen["list"].Row = 1;
        screen["list"].Row = 2;

        Assert.Equal(["any a", "any list", "panel list", "any list"], heard);
    }

    [Fact]
    public void Work_that_was_queued_survives_a_deactivated_root()
    {
        using var screen = new Screen(List);
        screen["a"].Height = 50;
        screen.Root.Deactivate(setActiveState: true);
        screen.Step().Root.Activate(setActiveState: true);

        Assert.Equal(50, screen.Step().Box("c").Y);
    }

    [Theory]
    [InlineData("<UIButton><UIElement /><UIElement /></UIButton>", 1)]
    [InlineData("<UIButton><UIElement /><UIElement active='false' /><Object /></UIButton>", 0)]
    [InlineData("<UIGrid><Object><UIElement /></Object></UIGrid>", 1)]
    [InlineData("<UIGrid><UIRoot /><UIRoot passthrough='true' /></UIGrid>", 1)]
    public void The_content_check_finds_elements_that_would_stay_unseen(string content, int mistakes)
    {
        using var screen = new Screen(content);

        Assert.Equal(mistakes, UITreeCheck.FindMistakes(screen.Root.Host).Count());
    }

    [Fact]
    public void Mesh_components_are_kept_for_five_steps_and_gone_after_six()
    {
        using var screen = new Screen(List);
        var renderer = UIManager.ObtainMeshRenderer(screen["a"], 0);

        UIManager.ReleaseMeshInfo(screen["a"], immediate: false);
        Assert.Same(renderer, UIManager.ObtainMeshRenderer(screen.Step(5)["a"], 0));
        UIManager.ReleaseMeshInfo(screen["a"], immediate: false);

        Assert.NotNull(screen.Step(5)["a"].Get<MeshRenderer>());
        Assert.Null(screen.Step()["a"].Get<MeshRenderer>());
    }
}
