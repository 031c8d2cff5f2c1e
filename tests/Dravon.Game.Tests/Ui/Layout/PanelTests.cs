/*
 * Checks where layout panels put their children, using small screens written as text in the tests.
 * Each Screen starts its own loop and has already stepped once, so a test can read boxes at once;
 * after changing an element it steps again. Boxes come back in reference units from the top left,
 * rounded to a tenth, which lets the same expected text hold for both definitions.
 */
namespace Dravon.Game.Tests;

public class PanelTests
{
    /// <summary>
    /// Pins a panel to the upper left, so that its children's boxes count from 0, 0. Without it an
    /// element of fixed size is centred in the 640 by 960 root: one 50 wide and 10 high starts at
    /// 295, 475. Margins read left, right, top, bottom, so "1,2,3,4" with a width of 30 at the
    /// right edge starts at 640 - 2 - 30 = 608 and is 960 - 3 - 4 = 953 high.
    /// </summary>
    const string Corner = """hAlign="Left" vAlign="Top" """;

    /// <summary>Content whose elements are named by one letter, and their boxes as "name x y width height".</summary>
    public static TheoryData<string, string> Layouts => new()
    {
        // One element in its slot.
        { """<UIElement name="a" width="100" maxWidth="50" height="10" />""", "a 295 475 50 10" },
        { """<UIElement name="a" minWidth="30" maxWidth="20" margin="1,2,3,4" hAlign="Right" />""", "a 608 3 30 953" },
        { $"""<UIDecorator {Corner} size="100"><UIElement name="a" width="120" /></UIDecorator>""", "a 0 0 120 100" },

        // Grids.
        {
            $"""
            <UIGrid {Corner} size="400,10" columns="100,Auto,*,3*">
              <UIElement name="a" /><UIElement name="b" column="1" minWidth="40" /><UIElement name="c" column="2" />
              <UIElement name="d" column="9" /><UIElement name="e" column="1" columnSpan="2" />
              <UIElement name="f" column="-1" />
            </UIGrid>
            """,
            "a 0 0 100 10, b 100 0 40 10, c 140 0 65 10, d 205 0 195 10, e 100 0 105 10, f 0 0 100 10"
        },
        {
            $"""
            <UIGrid {Corner} size="150,10" columns="*,*">
              <UIElement name="a" column="1" /><UIElement minWidth="70" />
            </UIGrid>
            """,
            "a 75 0 75 10"
        },
        {
            $"""
            <UIGrid {Corner} height="10" columns="Auto:10..,Auto:10..">
              <UIElement width="50" columnSpan="2" /><UIElement name="a" column="1" />
              <UIElement width="90" contributeToMeasure="false" />
            </UIGrid>
            """,
            "a 25 0 25 10"
        },
        {
            // The wrapping row's height is known only once the auto column has taken its width.
            $"""
            <UIGrid {Corner} size="200,100" columns="Auto,*" rows="Auto,*">
              <UIElement name="a" row="1" width="120" />
              <UIWrapPanel column="1"><UIElement size="50,15" /><UIElement name="b" size="50,15" /></UIWrapPanel>
            </UIGrid>
            """,
            "a 0 30 120 70, b 120 15 50 15"
        },

        // Stacks, lines and docks.
        {
            $"""
            <UIStackPanel {Corner} width="100">
              <UIElement height="10" /><UIElement name="a" height="20" margin="5" />
              <UIElement height="99" visibility="Collapsed" />
              <UIElement height="7" visibility="Hidden" />
              <UIElement name="b" height="30" maxWidth="60" hAlign="Left" minWidth="40" />
            </UIStackPanel>
            """,
            "a 5 15 90 20, b 0 47 40 30"
        },
        {
            $"""
            <UIWrapPanel {Corner} width="100">
              <UIElement size="40,10" /><UIElement name="a" size="40,20" /><UIElement name="b" size="40,10" />
              <UIElement name="c" size="100,5" /><UIElement name="d" size="40,10" />
            </UIWrapPanel>
            """,
            "a 40 0 40 20, b 0 20 40 10, c 0 30 100 5, d 0 35 40 10"
        },
        {
            $"""
            <UIWrapPanel {Corner} height="70" orientation="Vertical" itemWidth="20" itemHeight="30">
              <UIElement visibility="Collapsed" /><UIElement name="a" /><UIElement name="b" />
            </UIWrapPanel>
            """,
            "a 0 30 20 30, b 20 0 20 30"
        },
        {
            $"""
            <UIDockPanel {Corner} size="100">
              <UIElement name="a" dock="Left" width="30" /><UIElement name="b" height="20" />
              <UIElement name="c" dock="Right" width="10" /><UIElement name="d" dock="Bottom" height="5" />
              <UIElement name="e" />
            </UIDockPanel>
            """,
            "a 0 0 30 100, b 30 0 70 20, c 90 20 10 80, d 30 95 60 5, e 30 20 60 75"
        },
        {
            $"""
            <UIUniformGrid {Corner} columns="4" firstColumn="1">
              <UIElement name="a" minWidth="40" minHeight="30" /><UIElement /><UIElement visibility="Collapsed" />
              <UIElement />
              <UIElement name="b" />
            </UIUniformGrid>
            """,
            "a 40 0 40 30, b 0 30 40 30"
        },
        {
            $"""
            <UIUniformGrid {Corner} size="90">
              <UIElement /><UIElement /><UIElement /><UIElement /><UIElement name="a" />
            </UIUniformGrid>
            """,
            "a 30 30 30 30"
        },
        {
            $"""
            <UITabPanel {Corner} width="400">
              <UIElement name="a" minWidth="100" height="20" /><UIElement minWidth="100" />
              <UIElement name="b" minWidth="100" />
              <UIElement name="c" minWidth="100" /><UIElement name="d" minWidth="100" />
            </UITabPanel>
            """,
            "a 0 20 133.3 20, b 266.7 20 133.3 20, c 0 0 200 20, d 200 0 200 20"
        },
        {
            $"""
            <UITabPanel {Corner} tabAlignment="Left">
              <UIElement size="50,20" /><UIElement name="a" height="10" />
            </UITabPanel>
            """,
            "a 0 20 50 10"
        },
        {
            $"""
            <UICanvas {Corner} size="300">
              <UIElement name="a" size="100,20" offsetX="10" offsetY="5"
                         horizontalOffset="Right" verticalOffset="Bottom" />
              <UIElement name="b" size="100,20" offsetX="10" offsetY="5" />
            </UICanvas>
            """,
            "a 190 275 100 20, b 10 5 100 20"
        },
        {
            $"""
            <UIGrid {Corner} size="400,20" columns="*:..50,*,120:..100">
              <UIElement name="a" /><UIElement name="b" column="1" /><UIElement name="c" column="2" />
            </UIGrid>
            """,
            "a 0 0 50 20, b 50 0 250 20, c 300 0 100 20"
        },
    };

    /// <summary>
    /// In the first grid case 100 and an auto column of 40 leave 260 of the 400, which the stars
    /// split 1 to 3 into 65 and 195. Column 9 ends up in the last column and -1 in the first. A
    /// width of 50 spanning two auto columns gives 25 to each, while the 90 marked
    /// contributeToMeasure="false" widens neither.
    /// </summary>
    [Theory]
    [MemberData(nameof(Layouts))]
    public void Children_get_their_boxes_in_both_definitions(string content, string boxes)
    {
        // Collapsed and hidden children differ in the stack case: the collapsed one takes no room,
        // the hidden one still takes its 7, so b starts at 40 + 7 = 47. A wrap panel with fixed
        // item sizes does keep a cell for a collapsed child, which is why a starts at 30 there. A
        // uniform grid skips it.
        foreach (var hd in new[] { false, true })
        {
            // Disposed at the end of each round, which also fails the test if the log holds
            // problems.
            using var screen = new Screen(content, hd: hd);

            // The first character of each entry is the whole name, so names must stay one letter
            // long. The query runs inside the Join below, while the screen is still alive.
            var found = boxes.Split(", ").Select(box => (Name: box[..1], Box: screen.Box(box[..1])));

            // Five tabs of at least 100 do not fit into 400, so they form rows of three and two:
            // 400 / 3 is written as 133.3, and the row with the first tab lies below the other.
            Assert.Equal(
                boxes, string.Join(", ", found.Select(e => $"{e.Name} {e.Box.X} {e.Box.Y} {e.Box.Width} {e.Box.Height}")));
        }
    }

    [Fact]
    public void A_star_at_its_maximum_leaves_the_rest_to_the_others()
    {
        using var screen = new Screen("""<UIGrid name="g" size="400" columns="*,3*:..50"><UIElement /></UIGrid>""");

        // By weight the second column would get 300 of the 400, but its limit is 50, so the first
        // grows to 350 and the second starts there.
        Assert.Equal(new(350, 0), screen.Get<UIGrid>("g").CellOffset(0, 1));
    }

    [Fact]
    public void A_copy_has_tracks_and_sizes_of_its_own_as_they_last_were()
    {
        using var screen = new Screen("""
            <UIGrid name="g" size="100,50" rows="Auto,20,3*:5..90" margin="4" renderScale="2" clipContents="true" />
            """);
        var grid = screen.Get<UIGrid>("g");
        // Changed after loading, so the copy must take the present 200 and not the 100 from the
        // text.
        grid.Width = 200;

        var copy = grid.Host.Copy().Get<UIGrid>()!;

        Assert.Equal("Auto 20 3*", string.Join(' ', copy.RowDefinitions.Select(row => row.Height)));
        Assert.Equal((new Size(200, 50), new Vector2(2), true), (copy.FixedSize, copy.Scale, copy.ClipContents));
        // A margin object shared by both would let a change to one grid move the other.
        Assert.NotSame(grid.Margin, copy.Margin);
    }

    [Fact]
    public void A_grid_follows_changed_tracks_and_cells()
    {
        using var screen = new Screen($"""<UIGrid name="g" {Corner} size="300"><UIElement name="a" /></UIGrid>""");

        // Thirty equal columns share 300, so each is 10 wide and column 29 starts at 290. Both
        // changes are made before a single step.
        screen.Get<UIGrid>("g").ColumnDefinitions = [.. Enumerable.Range(0, 30).Select(_ => new UIGridColumn())];
        screen["a"].Column = 29;

        Assert.Equal(new Rect(290, 0, 10, 300), screen.Step().Box("a"));
    }

    /// <summary>
    /// Entry i names, by its first index, the child that goes to place i and trades places with the
    /// one there. A lone 2 thus swaps c and a into "cba". In the last case 7 names no child, so a
    /// stays first, c and b follow, and the fourth entry has no place to fill.
    /// </summary>
    [Theory]
    [InlineData("abc", 0, 1, 2)]
    [InlineData("cab", 2, 0, 1)]
    [InlineData("cba", 2)]
    [InlineData("acb", 7, 2, 1, 0)]
    public void Reordering_moves_the_children_on_screen(string expected, params int[] order)
    {
        using var screen = new Screen("""
            <UIStackPanel name="p"><UIElement name="a" height="1" /><UIElement name="b" height="2" />
            <UIElement name="c" height="3" /></UIStackPanel>
            """);

        screen["p"].ReOrderChildren(order);
        screen.Step();

        // Sorts the names by where they are drawn. The heights are above zero, so no two children
        // share a y.
        Assert.Equal(expected, string.Concat("abc".OrderBy(name => screen.Box($"{name}").Y)));
    }

    /// <summary>
    /// The content is 100 by 100, so 200 by 100 offers factors of 2 and 1: Fill takes both, Uniform
    /// the smaller, UniformToFill the larger. DownOnly caps a factor at 1, and UpOnly raises the
    /// 0.5 of a width of 50 to 1. An infinite width has no factor of its own and takes that of the
    /// height.
    /// </summary>
    [Theory]
    [InlineData(200, 100, UIContent.Stretch.Fill, UIContent.StretchDirection.Both, 2, 1)]
    [InlineData(200, 100, UIContent.Stretch.Uniform, UIContent.StretchDirection.Both, 1, 1)]
    [InlineData(200, 100, UIContent.Stretch.UniformToFill, UIContent.StretchDirection.Both, 2, 2)]
    [InlineData(200, 100, UIContent.Stretch.UniformToFill, UIContent.StretchDirection.DownOnly, 1, 1)]
    [InlineData(50, 200, UIContent.Stretch.FillHorizontal, UIContent.StretchDirection.Both, 0.5f, 0.5f)]
    [InlineData(50, 200, UIContent.Stretch.FillVertical, UIContent.StretchDirection.Both, 1, 2)]
    [InlineData(50, 200, UIContent.Stretch.Fill, UIContent.StretchDirection.UpOnly, 1, 2)]
    [InlineData(float.PositiveInfinity, 200, UIContent.Stretch.Fill, UIContent.StretchDirection.Both, 2, 2)]
    public void Content_stretches_by_its_rule(
        float width, float height, UIContent.Stretch stretch, UIContent.StretchDirection direction, float x, float y) =>
        Assert.Equal(new(x, y), UIContent.ComputeScaleFactor(new(width, height), new(100, 100), stretch, direction));

    [Fact]
    public void A_device_border_keeps_clear_of_notch_and_corners()
    {
        using var screen = new Screen("""
            <UIDeviceBorder name="a">
              <layoutInformation><Item deviceID="Generic" cornerRadius="132" notchHeight="102" homeBarHeight="64" />
              </layoutInformation>
              <adjustmentInformation>
              <Item deviceID="Generic" notch="true" homeBar="true" cornerLeft="true" cornerPercentage="50" /></adjustmentInformation>
            </UIDeviceBorder>
            """, hd: true);

        // The device's numbers are pixels and are halved in high definition: half of the corner
        // radius 132 is 66, giving 33 on the left, the notch 102 gives 51 at the top, and the home
        // bar 64 gives 32 at the bottom.
        Assert.Equal("33,0,51,32", screen.Step()["a"].Margin.ToString());
    }
}
