/*
 * Draws the Specialities scene at two picture sizes, saves a screenshot, and checks single pixels,
 * scales and render queues. CutSprites adds three sprites to the atlas and RegisterSkins two skins
 * before the scene is loaded. The test then changes some elements from code, steps the loop so
 * that they are laid out, scrolls, and steps again before it looks. Positions are written in
 * reference units, which the local At turns into pixels, so one set of numbers serves both sizes.
 */
namespace Dravon.Game.Tests;

/// <summary>Draws what few screens use, and leaves its pictures beside those of the gallery.</summary>
public class SpecialitiesTests
{
    [Theory]
    [InlineData(640, 960, "sd")]
    [InlineData(1280, 1920, "hd")]
    public void Bars_dots_mirrored_sprites_and_skins_draw_in_both_definitions(int width, int height, string definition)
    {
        // Declared before the loop, so it is there while the loop starts and is disposed after it.
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(new()
        {
            Content = [Repository.Content, Repository.Samples],
            Display = Display.Offscreen,
            PictureSize = (width, height),
        });
        var atlas = Packaged.Find<UIAtlas>("UIElements")!;
        var ring = Texture.FromImage(File.ReadAllBytes(Path.Combine(Repository.Root, "art/sprites/sd/Ring_Back.png")))!;
        CutSprites(atlas);
        RegisterSkins(ring);
        Scene.Load("Specialities");
        Get<UIImage>("Tight").Sprite = new() { Atlas = atlas, SpriteName = "Star_Tight" };
        Get<UIBorder>("TitleBar").ImageMaterial = new(Shader.Named("QOR/GUI/TitleBar")!) { MainTexture = ring };
        Get<UIMesh>("Mesh").Host.SetLayer(UIRoot.DefaultLayer, below: true);
        Get<UISceneObject>("SceneObject").Host.SetLayer(UIRoot.DefaultLayer, below: true);
        loop.Step(2);
        var scalar = UIManager.DefinitionScalar;
        // The target of -9999 lies far out of range, and the slider check below expects the scroll
        // to stop at the end of the track.
        Get<UIScrollViewer>("Bars").SetTargetPosition(new Vector3(100, -9999, 0) * scalar, immediate: true);
        Get<UIScrollViewer>("Pages").SetTargetPosition(new(236 * scalar, 0, 0), immediate: true);
        // Goes off and on with no step between, and the scale checked below must survive that.
        Get<UIMesh>("Mesh").Host.Active = false;
        Get<UIMesh>("Mesh").Host.Active = true;
        ActivityIndicatorView.StartActivityIndicator(0.5f, 0.92f);
        loop.Step(2);

        // Saved ahead of the checks, so a run that fails on one of them still leaves its picture.
        loop.Screenshot(Path.Combine(Repository.Pictures, $"ui-specialities-{definition}.png"));

        var picture = loop.Picture();
        Assert.Empty(log.Problems);
        AssertAlike(Colour.Parse("#3ecfcb"), At(205, 168)); // the slider, at the end of its track
        AssertAlike(Colour.White, At(510, 172)); // the dot of the page that is shown
        Assert.InRange(At(478, 172).R, 0.4f, 0.7f);
        for (var y = 212; y < 320; y += 7)
            AssertAlike(At(36, y), At(36 + 158, y)); // a mirrored quarter looks like the whole
        Assert.Equal(new Vector3(scalar), Get<UIMesh>("Mesh").Transform.LocalScale);
        Assert.Equal(new Vector3(scalar), Get<UISceneObject>("SceneObject").Transform.LocalScale);
        Assert.Equal(new Vector3(140, 140, 0) * scalar, Get<Transform>("Stretched").LocalScale);
        Assert.Equal(3100, Get<Renderer>("Forced").SharedMaterial!.Queue);
        Assert.True(Get<Renderer>("Rider").SharedMaterial!.Queue > Get<Renderer>("Swinging").SharedMaterial!.Queue);

        // Pixel rows count from the bottom, so y is turned over: with a height of 960 and a scalar
        // of 1, y 168 reads row 791.
        Colour At(float x, float y) => picture.GetPixel((int)(x * scalar), height - 1 - (int)(y * scalar));
    }

    static T Get<T>(string name)
        where T : Component => SceneObject.Named("Panel:Specialities")!.Below(name)!.Get<T>()!;

    /// <summary>
    /// Measures one distance over the four channels, not each by itself: three channels off by 0.04
    /// give 0.069 and pass, three off by 0.05 give 0.087 and fail.
    /// </summary>
    static void AssertAlike(Colour expected, Colour found) =>
        Assert.True(Vector4.Distance(expected, found) < 0.08f, $"{found} is not {expected}");

    static void CutSprites(UIAtlas atlas)
    {
        var (whole, _) = Cut("Ring_Back", "Ring_Sliced", share: 1);
        whole.BorderLeft = whole.BorderRight = whole.BorderTop = whole.BorderBottom = 4 / 9f;

        // A share of 0.5 keeps the upper left quarter of the ring, and the mirror flags make up
        // the other three.
        var (quarter, _) = Cut("Ring_Back", "Ring_Quarter", share: 0.5f);
        quarter.BorderLeft = quarter.BorderRight = quarter.BorderTop = quarter.BorderBottom = 4 / 9f;
        quarter.MirrorHorizontally = quarter.MirrorVertically = true;

        // The triangle below the star's upper point.
        var (tight, uvs) = Cut("Image_Star", "Star_Tight", share: 1);
        tight.SpriteType = UIAtlasSprite.SpriteType.Tight;
        uvs.Vertices = [new(0, 0, 0), new(50, 100, 0), new(100, 0, 0)];
        // The sprite's edges are measured from the top but texture coordinates from the bottom,
        // hence 1 - Bottom. The vertex at 50, 100 percent then lands in the middle of the upper
        // edge.
        var box = new Rect(uvs.Left, 1 - uvs.Bottom, uvs.Width, uvs.Height);
        uvs.Uvs = [.. uvs.Vertices.Select(percent => box.Min + percent.XY / 100 * box.Size)];
        uvs.Indices = [0, 1, 2];

        (UIAtlas.SpriteInfo, UIAtlas.SpriteUVs) Cut(string from, string name, float share)
        {
            // The entry has to exist before the lookups by the new name can find it.
            atlas.AddNewSprite(name);
            var (source, cut) = (atlas.GetNamedSpriteUVs(from)!, atlas.GetNamedSpriteUVs(name)!);
            (cut.Left, cut.Top) = (source.Left, source.Top);
            (cut.Width, cut.Height) = (source.Width * share, source.Height * share);
            return (atlas.GetNamedSpriteInfo(name)!, cut);
        }
    }

    static void RegisterSkins(Texture ring)
    {
        var corner = new Texture(36, 36) { Wrap = Wrap.Clamp };
        // Copies columns 0 to 35 and rows 36 to 71, counted from the bottom, as the corner that
        // the mirrored style repeats.
        corner.SetPixels(ring.GetPixels(new RectInt(0, 36, 36, 36)));
        corner.Apply();
        var border = new Thickness(32, 32, 32, 32);
        UIManager.RegisterSkin(new("Day") { Styles = [new() { Name = "Frame", Texture = ring, Border = border }] });
        var mirrored = new UISkin.UIStyle { Name = "Corner", Texture = corner, Border = border };
        mirrored.MirrorHorizontally = mirrored.MirrorVertically = true;
        UIManager.RegisterSkin(new("Night") { DerivedFrom = "Day", Styles = [mirrored] });
    }
}
