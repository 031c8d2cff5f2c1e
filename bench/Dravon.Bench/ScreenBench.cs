namespace Dravon.Bench;

/// <summary>What a full screen of 150 texts and 300 pictures costs to build, to keep and to draw.</summary>
static class ScreenBench
{
    const int Columns = 6, Rows = 25;

    static readonly string[] Icons = ["commodityGold", "commodityOil", "commodityGem", "Icon_HP", "Icon_ATK"];

    [Measurement("screen")]
    static void Screen()
    {
        GameTypes.Register();
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content], Display = Display.Offscreen });
        var root = new SceneObject("Root").Add<UIRoot>();
        root.CameraUI = new SceneObject("Camera").Add<Camera>();

        // The first rounds render the glyphs and compile the code.
        var builds = new List<double>();
        for (var round = 0; round < 200; round++)
        {
            root.AddChild(MakePage());
            var start = Probe.ThreadNs();
            root.ForceUpdate();
            builds.Add((Probe.ThreadNs() - start) / 1e3);
            loop.Step();
        }

        Probe.Report("build_us", Probe.Median(builds[100..]));
        Probe.Report("idle_step_us", Probe.Time(() => loop.Step(), 1000));

        var allocated = GC.GetAllocatedBytesForCurrentThread();
        loop.Step(100);
        Probe.Report("idle_alloc_bytes", GC.GetAllocatedBytesForCurrentThread() - allocated);

        var draws = GraphicsDevice.Current!.Draws;
        loop.Screenshot(Path.Combine(Repository.Pictures, "screen.png"));
        Probe.Report("draws", GraphicsDevice.Current.Draws - draws);
    }

    static UICanvas MakePage()
    {
        var atlas = Packaged.Find<UIAtlas>("UIElements");
        UIFontStyle?[] styles =
            [Packaged.Find<UIFontStyle>("Ingame_Outline"), Packaged.Find<UIFontStyle>("Ingame_Plain")];
        var page = UIElement.Create<UICanvas>(null);
        for (var i = 0; i < Columns * Rows; i++)
        {
            var plate = UIElement.Create<UIBorder>(page);
            (plate.Type, plate.Atlas, plate.AtlasSprite) = (UIBorder.BorderType.NineSlice, atlas, "Panel_Navy");
            (plate.Width, plate.Height, plate.OffsetXY) = (104, 42, new(i % Columns * 106, i / Columns * 45));

            var row = UIElement.Create<UIGrid>(plate);
            var icon = UIElement.Create<UIImage>(row);
            (icon.Atlas, icon.AtlasSprite) = (atlas, Icons[i % Icons.Length]);
            (icon.Width, icon.HorizontalAlignment) = (28, UIElement.HorizontalAlignmentType.Left);

            var text = UIElement.Create<UITextBlock>(row);
            (text.FontStyle, text.FontScale, text.Text) = (styles[i % 2], 0.5f, $"Level {i * 37}");
            text.FontColour = i % 3 == 0 ? Colour.Yellow : Colour.White;
            text.TextHorizontalAlignment = UITextBlock.TextHorizontalAlignmentType.Right;
            text.TextVerticalAlignment = UITextBlock.TextVerticalAlignmentType.Center;
        }

        return page;
    }
}
