namespace Dravon.Game.Tests;

/// <summary>A screen is a column of 640 units in the middle of its window.</summary>
public class WideWindowTests
{
    /// <summary>Each with its left side and its width.</summary>
    [Theory]
    [InlineData(640, "page 0 640, dark 0 640, corner 540 100, sheet 0 640, later 0 640")]
    [InlineData(1280, "page 320 640, dark 0 1280, corner 1180 100, sheet 140 1000, later 320 640")]
    [InlineData(2000, "page 680 640, dark 0 2000, corner 1900 100, sheet 500 1000, later 0 2000")]
    public void Only_what_bleeds_leaves_the_column(int window, string places)
    {
        using var screen = new Screen(
            """
            <UIGrid name="page">
              <UIElement name="dark" bleed="true" />
              <UIElement name="corner" bleed="true" width="100" hAlign="Right" />
              <UIElement name="sheet" bleed="true" maxWidth="1000" />
              <UIElement name="later" bleed="true" bleedFrom="1400" />
            </UIGrid>
            """,
            width: window);

        Assert.Equal(places, Places(screen, "page", "dark", "corner", "sheet", "later"));
    }

    [Fact]
    public void What_bleeds_follows_a_window_that_changes_its_shape()
    {
        using var screen = new Screen(
            """<UIGrid><UIGrid><UIElement name="dark" bleed="true" /><UIElement name="column" /></UIGrid></UIGrid>""",
            width: 2000);

        List<string> places = [];
        foreach (var height in (float[])[480, 960])
        {
            UIManager.LeastHeight = height; // half as high, so half as wide
            UIManager.CalculateAspectCorrecUIReferenceSize();
            screen.Root.RequiresUpdate = true;
            screen.Loop.Step();
            places.Add(Places(screen, "dark", "column"));
        }

        Assert.Equal(["dark 0 1000, column 180 640", "dark 0 2000, column 680 640"], places);
    }

    [Theory]
    [InlineData(1280, "head 320 640, body 320 640", 200)]
    [InlineData(2000, "head 360 626, body 1014 626, notes 360 626", 0)]
    public void A_spread_opens_like_a_book_where_there_is_room_for_two_pages(int window, string places, float bodyTop)
    {
        using var screen = new Screen(
            """
            <UIGrid>
              <UISpread rows="Auto,*" bleed="true" bleedFrom="1400" maxWidth="1280">
                <UIGrid name="head" height="200"><UIElement /></UIGrid>
                <UIElement name="body" row="1" />
                <UIElement name="notes" visibility="Collapsed" />
              </UISpread>
            </UIGrid>
            """,
            width: window);

        var open = screen["notes"].Visibility == UIElement.VisibilityType.Visible;
        Assert.Equal(places, Places(screen, open ? ["head", "body", "notes"] : ["head", "body"]));
        Assert.Equal(bodyTop, screen.Box("body").Y);
        if (open)
            Assert.Equal((200, 760), (screen.Box("notes").Y, screen.Box("notes").Height));
    }

    [Fact]
    public void What_bleeds_follows_the_window_while_its_edge_is_dragged()
    {
        using var screen = new Screen(
            """
            <UIGrid>
              <UIWrapPanel bleed="true" itemWidth="600" itemHeight="100">
                <UIElement name="first" /> <UIElement name="second" />
              </UIWrapPanel>
            </UIGrid>
            """,
            width: 1280);
        var wide = screen.Box("second").Y;

        screen.Loop.Resize(640, 960);
        screen.Step(2);

        Assert.Equal(100, screen.Box("second").Y - wide);
    }

    [Fact]
    public void A_cover_is_as_wide_as_the_window_from_the_first_picture_on()
    {
        using var screen = new Screen(
            """<UIGrid><UIGrid name="clouds"><Component type="UICover" /></UIGrid></UIGrid>""", width: 640);
        screen.Step(2);

        screen.Loop.Resize(1280, 960);
        screen.Step(1);

        Assert.Equal(new Vector2(2), screen["clouds"].Scale);
    }

    static string Places(Screen screen, params string[] names) =>
        string.Join(", ", names.Select(name => $"{name} {screen.Box(name).X} {screen.Box(name).Width}"));
}
