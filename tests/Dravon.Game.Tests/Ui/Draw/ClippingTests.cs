/*
 * Checks how UI content is cut to a clip area, first through whole canvases and scroll lists on a
 * UiStage and then by calling UIClipper directly. The stage cases compare covered areas, which do
 * not depend on how a shape is split into triangles. The direct ones look at single corners,
 * texture coordinates and polygons. Clip areas are pushed onto state held by UIClipper itself, so
 * the push has to come before the call that relies on it.
 */
namespace Dravon.Game.Tests;

public class ClippingTests
{
    /// <summary>
    /// Corners run around the square from the origin, and the texture corners below follow the same
    /// order, index by index.
    /// </summary>
    static readonly Vector2[] Area = [new(0, 0), new(100, 0), new(100, 100), new(0, 100)];
    static readonly Vector2[] WholeTexture = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)];

    /// <summary>
    /// At 80 the 40 wide element reaches to 120, so 20 * 40 = 800 remain. Shrunk by half at 65 it
    /// spans 75 to 95 instead of 65 to 105 and stays whole. Turned at 80, its centre lies on the
    /// edge, so half is left at either angle.
    /// </summary>
    [Theory]
    [InlineData(10, "", 1600)]
    [InlineData(80, "", 800)]
    [InlineData(100, "", 0)] // it only touches the edge
    [InlineData(150, "", 0)]
    [InlineData(80, """<Set member="Scale" value="0.5" />""", 800)] // half of it, in its own units
    [InlineData(65, """<Set member="Scale" value="0.5" />""", 1600)] // inside only because it is shrunken
    [InlineData(80, """<Set member="Angle" value="180" />""", 800)]
    [InlineData(80, """<Set member="Angle" value="45" />""", 800)]
    public void An_element_keeps_what_lies_inside_the_area(float x, string change, float area)
    {
        using var stage = new UiStage($"""
            <UICanvas width="100" height="100" clipContents="true">
              <UIBorder name="Solid" width="40" height="40" offsetX="{x}" offsetY="30">{change}</UIBorder>
              <UIBorder name="Sliced" type="NineSlice" atlas="UIElements" atlasSprite="Bar_Back"
                        width="40" height="40" offsetX="{x}" offsetY="30">{change}</UIBorder>
              <UIImage name="Image" atlas="UIElements" atlasSprite="commodityGem"
                       width="40" height="40" offsetX="{x}" offsetY="30">{change}</UIImage>
            </UICanvas>
            """);

        Assert.All(["Solid", "Sliced", "Image"], name => Assert.Equal(area, stage.AreaOf(name), 12f));
        Assert.Empty(stage.Problems);
    }

    [Fact]
    public void A_scrolled_list_fills_its_window_exactly_wherever_it_stands()
    {
        var rows = Enumerable.Range(0, 10).Select(i => $"""
            <UIBorder name="Row{i}" type="NineSlice" atlas="UIElements" atlasSprite="Panel_Paper" height="50">
              <UISystemText name="Name{i}" text="Player {i}" fontStyle="System_Plain" />
            </UIBorder>
            """);
        using var stage = new UiStage($"""
            <UIScrollViewer name="List" width="200" height="120" horizontal="Disabled" vertical="Hidden">
              <UIStackPanel>{string.Concat(rows)}</UIStackPanel>
            </UIScrollViewer>
            """);

        // The list jumps back and forth so that rows that were cut away have to come back. Each
        // place is 7 units into a row, so the window of 120 shows 43 + 50 + 27 units of three
        // rows.
        foreach (var row in (int[])[0, 1, 7, 3, 0])
        {
            stage.Get<UIScrollViewer>("List").SetTargetPosition(new(0, -50 * row - 7, 0), immediate: true);
            stage.Step(2);

            Assert.Equal(200 * 120, Enumerable.Range(0, 10).Sum(i => stage.AreaOf($"Row{i}")), 1f);
            Assert.Equal([row, row + 1, row + 2], Enumerable.Range(0, 10).Where(i => stage.AreaOf($"Name{i}") > 0));
        }
    }

    [Theory]
    [InlineData(UIClipper.ClipMethod.Simple, false)]
    [InlineData(UIClipper.ClipMethod.Simple, true)]
    [InlineData(UIClipper.ClipMethod.Complex, false)]
    [InlineData(UIClipper.ClipMethod.Complex, true)]
    public void A_cut_quad_shows_the_same_texture_at_the_same_place(UIClipper.ClipMethod method, bool turned)
    {
        using var stage = new UiStage();
        // Both describe the same rectangle; the turned one lists its corners in another order, so
        // the texture lies on its side.
        Vector2[] quad = turned
            ? [new(50, 0), new(50, 50), new(150, 50), new(150, 0)]
            : [new(50, 0), new(150, 0), new(150, 50), new(50, 50)];

        UIClipper.PushClippingInfo(Area, method);
        UIClipper.ClipVertices(quad, WholeTexture, Area, out var vertices, out var uvs, out _, turned, false);

        // The cut at x = 100 makes a new corner halfway along the quad. Its height of 50 comes out
        // as -50, since the result has y pointing the other way, and v is reversed too: 1 becomes
        // 0. A missing corner gives index -1, and the next line throws.
        var cutCorner = Array.IndexOf(vertices!, new Vector3(100, -50, 0));
        Assert.Equal(turned ? new Vector2(1, 0.5f) : new(0.5f, 0), uvs![cutCorner]);
    }

    [Fact]
    public void Areas_merge_to_what_they_share_and_inherit_the_complex_method()
    {
        using var stage = new UiStage();
        Vector2[] Moved(float by) => [.. Area.Select(point => point + new Vector2(by))];

        // Without an outer area the inner one is returned as it is, the same array and not a copy.
        Assert.Same(Area, UIClipper.MergeClipAreas(null, Area));
        Assert.Equal(
            [new(60, 60), new(100, 60), new(100, 100), new(60, 100)], UIClipper.MergeClipAreas(Area, Moved(60)));
        // The moved square touches the first at one corner only, which counts as nothing shared.
        Assert.Empty(UIClipper.MergeClipAreas(Area, Moved(100)));

        // The inner area asks for the simple method but lies within a complex one, and the outer
        // choice prevails.
        UIClipper.PushClippingInfo(Area, UIClipper.ClipMethod.Complex);
        UIClipper.PushClippingInfo(Area, UIClipper.ClipMethod.Simple);
        Assert.Equal(UIClipper.ClipMethod.Complex, UIClipper.GetClipMethod());
    }

    [Fact]
    public void A_star_of_two_hundred_points_is_filled_and_hit_by_its_outline()
    {
        // Tips at radius 45 alternate with notches at 25. Turn is in units of pi, so 200 points at
        // i / 100 make one full round.
        var star = Enumerable.Range(0, 200)
            .Select(i => (Radius: i % 2 == 0 ? 45 : 25, Turn: i / 100f))
            .Select(tip => new Vector2(50) + tip.Radius * new Vector2(float.CosPi(tip.Turn), float.SinPi(tip.Turn)))
            .ToArray();

        UIClipper.ClipVerticesNonQuad(star, [], default, default, Area, out var points, out var uvs, out var triangles);

        // Half the cross product is the signed area of a triangle; negative means clockwise, which
        // is required of each one.
        var areas = triangles!.Chunk(3).Select(
            t => Vector3.Cross(points![t[1]] - points[t[0]], points[t[2]] - points[t[0]]).Z / 2);
        Assert.All(areas, area => Assert.True(area < 0, "clockwise"));
        // Two hundred triangles around the centre, each 45 * 25 * sin(pi / 100) / 2, come to about
        // 3534. Overlapping triangles would exceed it, gaps fall short.
        Assert.Equal(100 * 45 * 25 * MathF.Sin(MathF.PI / 100), -areas.Sum(), 20f);
        Assert.Null(uvs);
        // This is the very first tip, 50 + 45, so a point on the outline counts as inside. The
        // other point is about 57 from the centre and beyond all tips.
        Assert.True(UIClipper.PointInPolygon(new(95, 50), star));
        Assert.False(UIClipper.PointInPolygon(new(90, 90), star));
    }
}
