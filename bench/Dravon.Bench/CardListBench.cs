using Dravon.Game.Tests;
using QOR;

namespace Dravon.Bench;

/// <summary>What a long collection of cards costs the main thread, and whether a screen makes garbage.</summary>
static class CardListBench
{
    const int Cards = 300, CountedSteps = 60;

    /// <summary>A fast swipe, in units a step.</summary>
    const float ScrollSpeed = 30;

    [Measurement("collection")]
    static void Collection()
    {
        GameTypes.Register();
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples] });
        LocalData.Load();
        new SceneObject("Assets").Add<MenuControllerAssets>();
        GameLoop.EvensSteps = true;
        var page = KitGallery.Show("Squad");
        page.Get<UIRoot>()!.CameraUI = new SceneObject("Camera").Add<Camera>();
        var collection = GalleryCollection.On(page);
        var viewer = collection.Get<UIScrollViewer>()!;
        var sort = page.Need<UIButton>("Button: Sort");

        // The first rounds compile the code and render the glyphs.
        List<double> scrolling = [], sorting = [];
        for (var round = 0; round < 4; round++)
        {
            (scrolling, sorting) = ([], []);
            collection.List.Populate(new Dictionary<string, List<MetaCard>> { ["All"] = KitGallery.Cards(Cards) });
            loop.Step(CountedSteps);
            var length = viewer.ExtentSize.Height - viewer.ViewportSize.Height;
            for (var y = 0f; y < length; y += ScrollSpeed)
                scrolling.Add(Step(() => viewer.SetTargetPosition(new(0, -y, 0), immediate: true)));

            for (var step = 0; step < 4 * CountedSteps; step++)
                sorting.Add(Step(step % CountedSteps == 0 ? () => sort.OnRelease(sort.FinalRect.Center) : null));
        }

        Report("scroll", scrolling);
        Report("sort", sorting);
        ReportGarbage("rest", null);

        var gauge = UIElement.Create<UIImage>(page.Need<UIGrid>("Grid: Cards"));
        (gauge.Atlas, gauge.AtlasSprite) = (Packaged.Find<UIAtlas>("UIElements"), "Ring_Fill");
        (gauge.FillType, gauge.Offset) = (UIElement.FillDirectionType.Radial, new(0, 60));
        gauge.Parent!.ClipContents = true;
        ReportGarbage("gauge", () => gauge.FillAmount = (float)(Clock.Now % 1));

        page.Need("Grid: Head").Add<UIFader>().BeginFade(EasingFunctions.EaseType.Linear, 1, 0, 3, 0, refresh: true);
        ReportGarbage("fade", null);

        double Step(Action? act)
        {
            var start = Probe.ThreadNs();
            act?.Invoke();
            loop.Step();
            return (Probe.ThreadNs() - start) / 1e3;
        }

        void ReportGarbage(string name, Action? act)
        {
            long allocated = 0;
            for (var step = -CountedSteps; step < CountedSteps; step++)
            {
                if (step == 0)
                    allocated = GC.GetAllocatedBytesForCurrentThread();
                Step(act);
            }

            Probe.Report($"{name}_alloc_bytes", (GC.GetAllocatedBytesForCurrentThread() - allocated) / CountedSteps);
        }
    }

    static void Report(string name, List<double> steps)
    {
        Probe.Report($"{name}_median_us", Probe.Median(steps));
        Probe.Report($"{name}_99_us", Probe.Quantile(steps, 0.99));
        Probe.Report($"{name}_worst_us", steps.Max());
    }
}
