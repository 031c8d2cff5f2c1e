/*
 * Builds small UI trees from markup in a UiStage and checks what borders, images, flattened
 * subtrees and 3D viewports hand to the renderer. Each case changes properties, lets the stage
 * take a step so that meshes and materials are rebuilt, and then asks for the material, mesh,
 * vertices or covered area by element name. Materials come from the shared UIMaterialManager, so
 * several cases are about who shares one and when it is let go. Positions in meshes are measured
 * from the element's centre, with y upwards.
 */
namespace Dravon.Game.Tests;

public class BorderAndImageTests
{
    /// <summary>
    /// The size of 200 by 80 is the base of the areas expected below. The space at the end keeps
    /// the last quote of the markup apart from the closing quotes of the literal.
    /// </summary>
    const string Button = """type="NineSlice" atlas="UIElements" atlasSprite="Button_Red" width="200" height="80" """;

    [Fact]
    public void Elements_that_look_alike_share_a_material_until_the_last_one_goes()
    {
        using var stage = new UiStage($"""
            <UIBorder name="A" {Button} />
            <UIBorder name="B" {Button} />
            <UIBorder name="Own" {Button} batchingGroup="-1" />
            <UIImage name="Icon" atlas="UIElements" atlasSprite="commodityGem" />
            """);
        var shared = stage.MaterialOf("A");
        Assert.Same(shared, stage.MaterialOf("B"));
        Assert.Same(shared, stage.MaterialOf("Icon"));
        // A batching group of -1 keeps an element out of the sharing even though it looks the
        // same.
        Assert.NotSame(shared, stage.MaterialOf("Own"));

        // Two elements change their look in the same way and one only its size. The first two must
        // leave the shared material and meet again in a new one, while A stays where it was.
        stage.Get<UIBorder>("B").Colour = Colour.Red;
        stage.Get<UIImage>("Icon").TintColour = Colour.Red;
        stage.Get<UIBorder>("A").Width = 300;
        stage.Step();
        Assert.Same(shared, stage.MaterialOf("A"));
        Assert.Same(stage.MaterialOf("B"), stage.MaterialOf("Icon"));
        // The tint went into the new material; had it been written into the old one, A would have
        // turned red as well.
        Assert.Equal(new Colour(0.5f, 0.5f, 0.5f, 0.5f), shared!.GetColour("_TintColor"));

        stage.Get<UICanvas>("Canvas").Host.Active = false;
        stage.Step();
        // The comparison operator is used on purpose: the variable still holds a reference, but a
        // destroyed engine object compares equal to null.
        Assert.True(shared == null);
        Assert.Equal(0, UIMaterialManager.Count);
    }

    [Fact]
    public void What_is_on_screen_when_the_cache_is_emptied_stays_on_screen()
    {
        using var stage = new UiStage($"""
            <UIBorder name="Border" {Button} /> <UIImage name="Image" atlas="UIElements" atlasSprite="commodityGem" />
            <UITextBlock name="Text" text="Loading" fontStyle="Ingame_Plain" />
            """);

        // Takes the materials from elements that are still visible. They must fetch new ones in
        // the next step without any property having changed.
        UIMaterialManager.ReleaseAllMaterials();
        stage.Step();

        Assert.All(["Border", "Image", "Text"], name => Assert.True(stage.MaterialOf(name) != null));
    }

    [Fact]
    public void A_pressed_button_stays_pressed_through_rebuilds_and_presses_no_other()
    {
        using var stage = new UiStage($"""<UIBorder name="A" {Button} /> <UIBorder name="B" {Button} />""");
        var pressed = stage.Get<UIBorder>("A");

        pressed.SetMaterialPressed(true);
        // Switching off and on and changing the sprite each make the border ask for its material
        // again, and the pressed state has to survive all of them. B looks like A, so A needs a
        // material of its own while pressed.
        pressed.Host.Active = false;
        pressed.Host.Active = true;
        pressed.AtlasSprite = "Button_Green";
        stage.Step();

        Assert.Equal(1, stage.MaterialOf("A")!.GetFloat("_Pressed"));
        Assert.Equal(0, stage.MaterialOf("B")!.GetFloat("_Pressed"));
    }

    /// <summary>
    /// A border of 10 leaves a hole of 180 by 60, so 16000 - 10800 = 5200 are covered, unless fill
    /// closes it. The sprite's own borders take 44 of the width and 48 of the height, which leaves
    /// a hole of 156 by 32.
    /// </summary>
    [Theory]
    [InlineData("", 200 * 80)]
    [InlineData("""border="10" """, 200 * 80 - 180 * 60)]
    [InlineData("""border="10" fill="true" """, 200 * 80)]
    [InlineData("""setBorderFromSprite="true" """, 200 * 80 - 156 * 32)]
    [InlineData("""maxWidth="20" """, 20 * 80)] // narrower than its slices, which must not overlap
    public void A_nine_slice_covers_its_frame_once(string attributes, float area)
    {
        using var stage = new UiStage($"""<UIBorder name="A" {Button} {attributes} />""");

        Assert.Equal(area, stage.AreaOf("A"), 0.1f);
    }

    [Fact]
    public void A_solid_border_turns_see_through_and_lays_its_child_inside_border_and_padding()
    {
        using var stage = new UiStage("""
            <UIBorder name="A" border="4" padding="2"><UIElement name="Child" width="30" height="10" /></UIBorder>
            """);
        var border = stage.Get<UIBorder>("A");
        // Border and padding count on both sides: 30 + 2 * (4 + 2) = 42 and 10 + 12 = 22. The
        // child therefore starts at 6, 6.
        Assert.Equal(new Size(42, 22), border.RenderSize);
        Assert.Equal(new Vector2(6), stage.Get<UIElement>("Child").RenderOffset);
        Assert.Equal("QOR/GUI/DiffuseSolid", stage.MaterialOf("A")!.Shader.Name);

        // No step follows, so the shader must have changed as soon as the colour is set.
        border.VertexColour = Colour.White.WithAlpha(0.5f);
        Assert.Equal("QOR/GUI/TransparentSolid", stage.MaterialOf("A")!.Shader.Name);
    }

    /// <summary>
    /// The image reaches from -50 to 50 both ways. A quarter from the left ends at -25; a radial
    /// quarter starts at the top and runs clockwise, filling the upper right; an amount of 7 is
    /// treated as full. In each case the shape fills its bounding box, so the area follows from the
    /// bounds.
    /// </summary>
    [Theory]
    [InlineData("LeftToRight", 0.25f, -50, -25, -50, 50)]
    [InlineData("RightToLeft", 0.25f, 25, 50, -50, 50)]
    [InlineData("TopToBottom", 0.75f, -50, 50, -25, 50)]
    [InlineData("BottomToTop", 0.25f, -50, 50, -50, -25)]
    [InlineData("Radial", 0.25f, 0, 50, 0, 50)]
    [InlineData("RadialReverse", 0.5f, -50, 0, -50, 50)]
    [InlineData("Radial", 7, -50, 50, -50, 50)]
    public void A_fill_shows_its_share_whether_mirrored_or_clipped(
        string fill, float amount, float left, float right, float bottom, float top)
    {
        // The canvas below is a hundredth narrower than the image, so that clipping really takes
        // place and yet stays within the tolerances.
        var image = $"""
            atlas="UIElements" width="100" height="100" stretch="Fill" fillType="{fill}" fillAmount="{amount}"
            """;
        using var stage = new UiStage($"""
            <UIImage name="Plain" atlasSprite="commodityGem" {image} />
            <UIImage name="Mirrored" atlasSprite="commodityOil" {image} />
            <UICanvas width="99.99" height="100" clipContents="true">
              <UIImage name="Clipped" atlasSprite="commodityGem" {image} />
            </UICanvas>
            """);
        var mirrored = stage.Get<UIImage>("Mirrored");
        // Set on the sprite, which is why the mirrored image uses another one than its neighbours.
        // The image does not learn of this change by itself, so its mesh is invalidated by hand.
        mirrored.Atlas!.GetNamedSpriteInfo("commodityOil")!.MirrorHorizontally = true;
        mirrored.InvalidateMesh();
        stage.Step();

        foreach (var name in (string[])["Plain", "Mirrored", "Clipped"])
        {
            var bounds = stage.MeshOf(name)!.Bounds;
            Assert.True(Vector3.Distance(new(left, bottom, 0), bounds.Min) < 0.2f, $"{name}: {bounds}");
            Assert.True(Vector3.Distance(new(right, top, 0), bounds.Max) < 0.2f, $"{name}: {bounds}");
            Assert.Equal((right - left) * (top - bottom), stage.AreaOf(name), 25f);
        }
    }

    /// <summary>
    /// A tenth of a turn is 36 degrees from the top, and the ray meets the upper edge at 50 * tan
    /// 36° = 36.33. A fifth is 72 degrees, past the corner, and meets the right edge at a height of
    /// 50 / tan 72° = 16.25.
    /// </summary>
    [Theory]
    [InlineData(0.1f, 36.33f, 50)]
    [InlineData(0.2f, 50, 16.25f)]
    public void A_pie_ends_where_its_ray_meets_the_edge(float amount, float x, float y)
    {
        using var stage = new UiStage($"""
            <UIImage name="Pie" atlas="UIElements" atlasSprite="commodityGem" width="100"
                     height="100" fillType="Radial" fillAmount="{amount}" />
            """);

        Assert.True(Vector3.Distance(new(x, y, 0), stage.VerticesOf("Pie")[^1]) < 0.01f);
    }

    [Fact]
    public void An_image_without_its_sprite_draws_nothing_and_one_whose_atlas_was_away_comes_back()
    {
        using var stage = new UiStage("""
            <UIImage name="A" atlas="UIElements" atlasSprite="commodityGem" width="40" height="40" />
            """);
        var image = stage.Get<UIImage>("A");

        image.AtlasSprite = "no such sprite";
        stage.Step();
        Assert.Empty(stage.VerticesOf("A"));

        image.AtlasSprite = "commodityGem";
        // The image lets go of the atlas before it is unloaded. The null after the step shows that
        // merely being drawn does not load it again.
        image.ReleaseAtlasReferences();
        image.Atlas!.ForceUnloadMaterial();
        stage.Step();
        Assert.Null(image.Atlas.GetActiveMaterial(true));

        image.Atlas.ForceLoadMaterial();
        stage.Step();
        Assert.Equal(1600, stage.AreaOf("A"), 0.1f);
        Assert.NotNull(stage.MaterialOf("A")!.MainTexture);
    }

    [Fact]
    public void A_flattened_subtree_is_one_picture_until_it_is_reverted()
    {
        using var stage = new UiStage($"""<UISimplify name="Flat"><UIBorder name="A" {Button} /></UISimplify>""");
        var flat = stage.Get<UISimplify>("Flat");
        // The border is switched off, and an image takes its place that covers the same area.
        Assert.False(stage.Get<UIBorder>("A").Host.Active);
        Assert.Equal(200 * 80, stage.AreaOf("Image:Simplified"), 0.1f);

        flat.Revert(nextSimplifyState: false);
        stage.Step();
        Assert.Equal("A", flat.Child!.Name);
        Assert.Equal(200 * 80, stage.AreaOf("A"), 0.1f);
        Assert.Empty(stage.Problems);
    }

    [Fact]
    public void A_viewport_gives_its_camera_its_rectangle_or_a_texture()
    {
        using var stage = new UiStage("""
            <UIViewport3D name="View" viewCamera="Eye" cameraLock="LockToElement" offsetX="320"
                          width="320" height="200" renderSize="64">
              <Camera name="Eye" position="0,0,-100" />
            </UIViewport3D>
            """);
        // The offset of 320 appears as 0.5 of the width. From a distance of 100 a height of 200
        // fills 2 * atan(100 / 100) = 90 degrees.
        var eye = stage.Get<Camera>("Eye");
        Assert.Equal(0.5f, eye.Viewport.X, 0.001f);
        Assert.Equal(1, eye.Viewport.YMax, 0.001f);
        Assert.Equal(90, eye.FieldOfView, 0.01f);
        // While the camera draws straight into its rectangle the element has no mesh. With a
        // texture it is the reverse: the camera is disabled and the element draws a quad of its
        // full size.
        Assert.Empty(stage.VerticesOf("View"));

        stage.Get<UIViewport3D>("View").RenderMode = UIViewport3D.RenderModeType.RenderTexture;
        stage.Step();
        Assert.False(eye.Enabled);
        Assert.Equal(64, stage.MaterialOf("View")!.MainTexture!.Width);
        Assert.Equal(320 * 200, stage.AreaOf("View"), 0.1f);
    }
}
