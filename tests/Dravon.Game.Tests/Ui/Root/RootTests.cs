namespace Dravon.Game.Tests;

public class RootTests
{
    sealed class Bound
    {
        [UIField("G")]
        readonly UIElement? a = null;

        [UIField("G", "a")]
        readonly UIGrid? wrongClass = null;

        [UIField("G", "Grid:Page")]
        readonly UIGrid? page = null;

        [UIField("Other", "b")]
        readonly UIElement? b = null;

        public string Names =>
            string.Join(',', new[] { a, wrongClass, page, b }.Select(element => element.Alive?.Name));
    }

    [Theory]
    [InlineData(540, 960, 1, 640, 1137.8f)]
    [InlineData(1280, 960, 1, 1280, 960)]
    [InlineData(1920, 1080, 2, 3413.3f, 1920)]
    public void The_window_decides_definition_and_reference_size(int x, int y, float scalar, float width, float height)
    {
        using var loop = GameLoop.Headless(new() { PictureSize = (x, y) });
        UIManager.Create();

        Assert.Equal(scalar, UIManager.DefinitionScalar);
        Assert.True(UIManager.AspectCorrecUIReferenceSize.ToVector().Near(new(width, height), within: 0.1f));
    }

    [Fact]
    public void A_perspective_root_takes_its_size_in_the_world()
    {
        using var screen = new Screen(
            "", """<UIRoot name="r" displayMode="Perspective" size="1280,720" layer="9"><UIElement name="a" /></UIRoot>""");
        var root = screen.Get<UIRoot>("r");

        Assert.Equal((32, 18, 0.025f, 9), (root.WorldWidth, root.WorldHeight, root.Scale.X, screen["a"].Host.Layer));
        root.Layer = 22;
        Assert.Equal(22, screen["a"].Host.Layer);
    }

    [Fact]
    public void A_dialog_pops_in_after_its_delay_overshoots_and_tells_once()
    {
        using var screen = new Screen("""<UIElement name="a"><Component type="UIScaler" /></UIElement>""");
        var (scaler, told) = (screen.Get<UIScaler>("a"), 0);
        scaler.OnComplete(() => told++);

        scaler.BeginScaleIn(0.3f, delay: 0.2f);
        float[] scales = [.. Enumerable.Range(0, 50).Select(_ => screen.Step()["a"].Scale.X)];

        Assert.Equal([0.7f, 1.03f, 1], [MathF.Round(scales[11], 2), MathF.Round(scales.Max(), 2), scales[^1]]);
        Assert.Equal(1, told);
    }

    [Fact]
    public void A_model_scales_with_the_definition_once_and_hides_with_its_element()
    {
        using var screen = new Screen(
            """
            <UIElement name="a">
              <UI3DScaler name="model" position="10,5,3" constantUpdate="true"><Component type="MeshRenderer" />
              </UI3DScaler>
            </UIElement>
            """,
            hd: true);
        var model = screen.Step(3).Get<MeshRenderer>("model");
        screen["a"].Visibility = UIElement.VisibilityType.Hidden;
        screen.Step();

        Assert.Equal(
            (new Vector3(20, 10, 3), new Vector3(2), false),
            (model.Transform.LocalPosition, model.Transform.LocalScale, model.Enabled));
    }

    [Fact]
    public void Elements_are_found_by_field_name_and_by_id()
    {
        using var screen = new Screen("""
            <UIGrid name="Grid:Page">
              <Component type="UIBinding"><bindings><Item id="x" element="a" /><Item id="x" element="b" /></bindings>
              </Component>
              <UIElement name="a" /><UIButton name="b"><Component type="UIDestroyWhenActive" delay="0.33" /></UIButton>
            </UIGrid>
            """);
        var bound = new Bound();

        UIFieldAttribute.BindGroupElements("G", screen.Root.Host, bound);

        Assert.Equal(",,Grid:Page,", bound.Names); // the later field of that name has the wrong class
        Assert.Equal("b", screen.Step(18).Root.GetFirstBinding<UIButton>("x")!.Name);
        Assert.Equal([screen["a"]], screen.Step().Root.GetBinding("x")!);
        Assert.Null(screen.Root.GetBinding("y"));
    }

    [Fact]
    public void A_skin_inherits_styles_and_survives_a_loop()
    {
        using var loop = GameLoop.Headless();
        UISkin.UIStyle frame = new() { Name = "Frame" };
        UIManager.RegisterSkin(new("A") { DerivedFrom = "B", Styles = [frame] });
        UIManager.RegisterSkin(new("B") { DerivedFrom = "A" });

        Assert.Same(frame, UIManager.GetSkin("B")!.GetStyle("Frame"));
        Assert.Null(UIManager.GetSkin("B")!.GetStyle("frame"));
    }

    [Fact]
    public void A_layout_document_builds_a_tree_and_sets_only_what_content_may()
    {
        using var screen = new Screen("""<UIDecorator name="holder" size="300" hAlign="Left" vAlign="Top" />""");
        const string Document = """
            {"version":1,"g":{"p":{"n":"grid"},"c":{"t":"UIGrid","p":{
                "unknown":{"width":5.0},"coreFlags":3,"HORIZONTALALIGNMENT":"Stretch","margin":{"l":10,"t":2.5},
                "columnDefinitions":[{"unit":"Pixel","v":40.0},{}]},
                "t":"System.Diagnostics.Process","t":"UIBinding","p":{"bindings":[{"id":"x","element":4}]}},
              "g":{"p":{"n":"drag"},"c":{"t":"UIDragControl","i":3,"p":{"column":1,"dragRootElement":4,"pivot":{"x":1,"y":2}}}},
              "g":{"p":{"n":"later","a":false},"c":{"t":"UIElement","i":4}}}}
            """;

        var made = UISerialization.Deserialize(new StringReader(Document), screen["holder"].Transform)!;
        Assert.False(made.Active);
        made.Active = UISerialization.IsRootObjectActive;

        Assert.Equal(new Rect(50, 0, 250, 300), screen.Step().Box("drag"));
        Assert.Same(screen["later"], screen.Get<UIDragControl>("drag").DragRootElement);
        Assert.Same(screen["later"], screen.Root.GetFirstBinding("x"));
        Assert.Equal(Vector2.Zero, screen["drag"].Pivot);
    }
}
