using System.Diagnostics;

namespace Dravon.Bench;

/// <summary>What it costs to lay a large screen out, to change one text on it, to scroll it and to touch it.</summary>
static class LayoutBench
{
    const int Buttons = 2000;

    [Measurement("layout")]
    static void Run()
    {
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content] });

        // Seen by the main camera, a root keeps the size it is given.
        new SceneObject("Camera", typeof(Camera)).Tag = "MainCamera";
        var tree = LayoutTree.Make(out var priceIndex);
        var font = MakeFont();

        List<double> firsts = [];
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < 2;)
        {
            var fresh = Build(tree, font, out _);
            var start = Probe.ThreadNs();
            fresh.UpdateLayout();
            firsts.Add((Probe.ThreadNs() - start) / 1000.0);
            EngineObject.DestroyNow(fresh.Host);
        }

        Probe.Report("first_us", Probe.Median(firsts[(firsts.Count / 2)..]));

        var root = Build(tree, font, out var elements);
        var price = (UITextBlock)elements[priceIndex];
        root.ForceUpdate();
        Probe.Report("change_us", Probe.Time(() => Change(root.UpdateLayout), 5000));
        for (var i = 0; i < 2; i++)
        {
            Change(root.UpdateLayout);
            CheckEdge(price);
        }

        Action update = root.ForceUpdate;
        Probe.Report("update_us", Probe.Time(() => Change(update), 5000));
        Probe.Report("elements", tree.Count);
        EngineObject.DestroyNow(root.Host);

        MeasureList();

        void Change(Action then)
        {
            price.Text = price.Text == LayoutTree.ShortText ? LayoutTree.LongText : LayoutTree.ShortText;
            then();
        }
    }

    /// <summary>The worst case for a touch: every element is a button.</summary>
    static void MeasureList()
    {
        var root = new SceneObject("Root").Add<UIRoot>();
        root.CameraUI = new SceneObject("Camera: UI").Add<Camera>();
        var list = UIElement.Create<UIScrollViewer>(root);
        list.HorizontalScrollBarVisibility = UIScrollViewer.ScrollBarVisibilityType.Disabled;
        var rows = UIElement.Create<UIStackPanel>(list);
        for (var row = 0; row < Buttons / 10; row++)
        {
            var cells = UIElement.Create<UIUniformGrid>(rows);
            cells.Rows = 1;
            for (var i = 0; i < 10; i++)
                UIElement.Create<UIButton>(cells).Height = 60;
        }

        root.ForceUpdate();
        if (UIRoot.FindControlAt(new(100, 400)) is not UIButton)
            throw new InvalidOperationException("The touch finds no button.");

        Probe.Report("touch_us", Probe.Time(() => UIRoot.FindControlAt(new(100, 400)), 2000, 0.5));

        var step = 0;
        Probe.Report("scroll_us", Probe.Time(Scroll, 2000, 0.5));

        void Scroll()
        {
            list.SetTargetPosition(new(0, -(step++ % 2000) * 5, 0), immediate: true);
            root.ForceUpdate();
        }
    }

    static void CheckEdge(UITextBlock price)
    {
        var right = price.RenderSize.Width;
        for (UIElement? element = price; element != null; element = element.Parent)
            right += element.RenderOffset.X;

        var expected = price.Text == LayoutTree.ShortText ? LayoutTree.ShortRight : LayoutTree.LongRight;
        if (MathF.Abs(right - expected) > 0.01f)
            throw new InvalidOperationException($"\"{price.Text}\" ends at {right}, not at {expected}.");
    }

    static UIFontStyle MakeFont() => new()
    {
        Font = new()
        {
            Type = UIFont.FontType.Bitmap,
            FontInfoSD = new()
            {
                LineHeight = 15,
                CharacterInfo =
                [
                    .. Enumerable.Range(' ', 95).Select(code => new UIFont.CharInformation
                    {
                        CharID = code,
                        W = LayoutTree.Advance((char)code),
                        H = 15,
                        AdvanceX = LayoutTree.Advance((char)code),
                    }),
                ],
            },
        },
    };

    static UIRoot Build(List<LayoutTree.Element> tree, UIFontStyle font, out List<UIElement> elements)
    {
        var root = new SceneObject("Root") { Active = false }.Add<UIRoot>();
        root.FixedSize = new(LayoutTree.Width, LayoutTree.Height);
        elements = [];
        foreach (var plan in tree)
        {
            var parent = plan.Parent < 0 ? root : elements[plan.Parent];
            var host = new SceneObject(plan.Kind.ToString());
            host.Transform.SetParent(parent.Transform, keepWorld: false);
            var element = Add(plan, host, font);
            var margin = (int)plan.Margin;
            element.Margin = new(margin, margin, margin, margin);
            (element.Row, element.Column, element.ColumnSpan) = (plan.Row, plan.Column, plan.ColumnSpan);
            while (parent is UIGrid grid && grid.RowDefinitions.Count <= plan.Row)
                grid.RowDefinitions.Add(new() { Height = UIGridLength.Auto });

            elements.Add(element);
        }

        root.Host.Active = true;
        return root;
    }

    static UIElement Add(LayoutTree.Element plan, SceneObject host, UIFontStyle font)
    {
        switch (plan.Kind)
        {
            case LayoutTree.Kind.Text:
                var text = host.Add<UITextBlock>();
                (text.FontStyle, text.Text) = (font, plan.Text);
                return text;
            case LayoutTree.Kind.Grid:
                var grid = host.Add<UIGrid>();
                grid.ColumnDefinitions = [.. plan.Columns.Split(',').Select(UIGridColumn.Parse)];
                return grid;
            case LayoutTree.Kind.Column or LayoutTree.Kind.Row:
                var stack = host.Add<UIStackPanel>();
                if (plan.Kind == LayoutTree.Kind.Row)
                    stack.Orientation = UIStackPanel.OrientationType.Horizontal;

                return stack;
            default:
                var box = host.Add<UIElement>();
                box.FixedSize = new(plan.Size, plan.Size);
                return box;
        }
    }
}
