using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>
/// Puts one step's cameras together into the window's picture. Cameras that show the lit world draw into a target of
/// their own, which has more samples or fewer pixels than the window, and is copied there before the interface comes.
/// </summary>
sealed class Screen : IDisposable
{
    /// <summary>What a picture may take longer so that the next detail is soon ready.</summary>
    const double PreparingSeconds = 0.008;

    readonly GraphicsDevice device;
    readonly Drawer drawer;
    readonly List<Camera> passedOver = [];
    readonly List<Action<Texture>> captures = [];
    readonly HashSet<ShaderVariant> warm = [];
    List<ShaderVariant>? shownByWorld;
    bool drawn, inPicture, wiped, worldCovers;
    RenderTarget? world;
    (Camera? Camera, CameraValues Values) last;

    public Screen(GraphicsDevice device)
    {
        this.device = device;
        drawer = new Drawer(device);
        Current = this;
    }

    /// <summary>Null in a headless run without pictures.</summary>
    public static Screen? Current { get; private set; }

    /// <summary>The last step left a picture in the window's buffer.</summary>
    public bool HasPicture => drawn;

    /// <summary>The last picture showed the lit world, whose cost can be lowered.</summary>
    public bool ShowedWorld { get; private set; }

    public void Dispose() => Current = null;

    public void Capture(Action<Texture> taken) => captures.Add(taken);

    public void BeginStep(bool wanted) => (drawn, inPicture, ShowedWorld) = (wanted, false, false);

    public void BeginPicture()
    {
        drawn |= captures.Count > 0;
        (inPicture, wiped) = (true, false);
        passedOver.Clear();
    }

    public void Draw(Camera camera)
    {
        last.Camera = null;
        if (camera.Target != null || (inPicture && drawn))
            DrawNow(camera);
        else if (inPicture)
            passedOver.Add(camera);
    }

    public void FinishPicture()
    {
        if (captures.Count > 0)
            CatchUp();
        if (drawn)
        {
            CloseWorld();
            Wipe();
            var active = RenderTarget.Active;
            RenderTarget.Active = null;
            Window.PaintOwnThings();
            RenderTarget.Active = active;
        }

        for (; captures.Count > 0; captures.RemoveAt(0))
            captures[0](ReadPicture());
        inPicture = false;
        device.FreeAbandoned();
    }

    public void CopyInto(RenderTarget copy)
    {
        CatchUp();
        device.Blit(0, Window.Area, copy.Open(device), new RectInt(0, 0, copy.Width, copy.Height),
            GLEnum.ColorBufferBit);

        // The window's buffer may or may not have an alpha of its own.
        device.BindFramebuffer(copy.Open(device));
        device.Gl.ColorMask(false, false, false, true);
        device.Clear(Colour.Black);
        device.Gl.ColorMask(true, true, true, true);
    }

    /// <param name="camera">The camera that has just drawn, if the mesh belongs into its view.</param>
    public void Paint(Mesh mesh, in Matrix4x4 where, Material material, Camera? camera, bool inPixels = false)
    {
        var target = RenderTarget.Active.Alive ?? camera.Alive?.Target.Alive;
        if (mesh == null || material == null || (target == null && !(inPicture && drawn)))
            return;

        inPixels |= camera == null;
        if (target == null && inPixels)
        {
            CloseWorld();
            Wipe();
        }

        var (framebuffer, surface, area) = SurfaceOf(target.Alive ?? world);
        if (inPixels)
        {
            drawer.Begin(framebuffer, surface, area, CameraValues.OfPixels(area.Width, area.Height));
        }
        else
        {
            var values = last.Camera == camera ? last.Values : CameraValues.Of(camera!, null);
            drawer.Begin(framebuffer, surface, PartOf(area, camera!.Viewport), values);
        }

        drawer.Models.DrawAlone(mesh, where, material, overEverything: inPixels);
    }

    /// <summary>Has the driver compile it, by drawing nothing.</summary>
    /// <returns>False if it had been done.</returns>
    public bool Warm(ShaderVariant variant) => Warm(variant, Quality.Detail);

    public bool Warm(ShaderVariant variant, PictureDetail detail)
    {
        if (variant.Surface == Surface.World)
        {
            var smooth = detail.Samples > 1 ? Surface.SmoothPicture : Surface.Picture;
            variant = variant with { Surface = IsPlain(detail) ? Surface.Window : smooth };
        }

        // Whoever lists what the game draws is not told what it was told.
        if (device.Drawn != null || !warm.Add(variant) || variant.MakeMaterial() is not var (material, parts))
            return false;

        var target = variant.Surface switch
        {
            Surface.Picture => new RenderTarget(4, 4),
            Surface.SmoothPicture => new RenderTarget(4, 4, samples: 4),
            _ => null,
        };
        drawer.DrawNothing(target.Alive?.Open(device) ?? 0, variant, material);
        foreach (var part in parts)
            EngineObject.DestroyNow(part);
        if (target != null)
            EngineObject.DestroyNow(target);
        return true;
    }

    /// <summary>
    /// Has the driver compile for another detail what the world shows: a picture to see what that is, then a few
    /// shaders after each.
    /// </summary>
    /// <returns>True once all are.</returns>
    public bool PrepareWorldFor(PictureDetail detail)
    {
        if (shownByWorld == null)
        {
            var shown = shownByWorld = [];
            device.Drawn = variant =>
            {
                if (variant.Surface == Surface.World)
                    shown.Add(variant);
            };
            return false;
        }

        device.Drawn = null;
        var until = Clock.Real + PreparingSeconds;
        foreach (var variant in shownByWorld)
        {
            if (Warm(variant, detail) && Clock.Real > until)
                return false;
        }

        shownByWorld = null;
        return true;
    }

    /// <summary>Makes the target into which the lit world will be drawn, and room for the first pictures.</summary>
    public void PrepareWorld()
    {
        var picture = BorrowWorld(Quality.Detail.ScaleFor(Window.Width, Window.Height));
        picture.Open(device);
        picture.HandleOn(device);
        picture.Return();
        DriverMemory.Reserve();
    }

    static RectInt PartOf(RectInt area, Rect shares)
    {
        var size = new Vector2(area.Width, area.Height);
        var (min, max) = (Vector2.Round(shares.Min * size), Vector2.Round(shares.Max * size));
        return new RectInt(area.X + (int)min.X, area.Y + (int)min.Y, (int)(max.X - min.X), (int)(max.Y - min.Y));
    }

    static RenderTarget BorrowWorld(float scale) =>
        RenderTarget.Borrow((int)(Window.Width * scale), (int)(Window.Height * scale), Quality.Detail.Samples);

    /// <summary>At this detail the world needs no picture of its own.</summary>
    static bool IsPlain(PictureDetail detail) =>
        detail.Edges == Edges.Hard && detail.ScaleFor(Window.Width, Window.Height) == 1;

    (uint Framebuffer, Surface Surface, RectInt Area) SurfaceOf(RenderTarget? target)
    {
        if (target == null)
            return (0, Surface.Window, Window.Area);

        var surface = target == world ? Surface.World : target.Samples > 1 ? Surface.SmoothPicture : Surface.Picture;
        return (target.Open(device), surface, new RectInt(0, 0, target.Width, target.Height));
    }

    void DrawNow(Camera camera)
    {
        if (camera.PixelRect is not { Width: >= 1, Height: >= 1 })
            return;

        drawer.Gather(camera);
        var covers = camera.Clear == Clearing.Colour && camera.Viewport == Rect.Unit;
        if (camera.Target == null && !JoinsWorld(camera))
            CloseWorld();

        var values = drawer.Illuminate(camera);
        if (camera.Target == null)
        {
            OpenWorld(camera, covers);
            wiped |= covers && world == null && !Window.HasBars;
            if (world == null)
                Wipe();
        }

        var target = camera.Target.Alive ?? world;
        var (framebuffer, surface, whole) = SurfaceOf(target);
        var area = PartOf(whole, camera.Viewport);
        drawer.Begin(framebuffer, surface, area, values);
        if (camera.Clear != Clearing.Nothing)
        {
            var background = camera.Target == null ? camera.Background.WithAlpha(1) : camera.Background;
            var all = area == whole && (target != null || !Window.HasBars);
            device.Clear(camera.Clear == Clearing.Colour ? background : null, all ? null : area);
        }

        drawer.DrawGathered();
        last = (camera, values);
    }

    bool JoinsWorld(Camera camera) =>
        !camera.Orthographic && camera.SortMode != SortMode.Depth && (drawer.Lit || camera.Clear == Clearing.Nothing);

    void OpenWorld(Camera camera, bool covers)
    {
        ShowedWorld |= drawer.Lit;
        var detail = Quality.Detail;

        // Models amid the interface are never drawn smaller or smoothed, since the texts around them would be too.
        var scale = covers && JoinsWorld(camera) ? detail.ScaleFor(Window.Width, Window.Height) : 1;
        var needsPicture = scale < 1 || detail.Edges == Edges.Sampled || (covers && detail.Edges == Edges.Smoothed);
        if (world != null || !drawer.Lit || camera.Clear == Clearing.Nothing || !needsPicture)
            return;

        world = BorrowWorld(scale);
        worldCovers = covers;
        if (covers)
            return;

        device.BindFramebuffer(world.Open(device));
        device.Clear(Colour.Clear);
    }

    void CloseWorld()
    {
        if (world == null)
            return;

        var (picture, material) = (world, worldCovers ? BuiltInMaterials.Copy : BuiltInMaterials.Overlay);
        world = null;
        Wipe();
        material.MainTexture = picture;
        material.Keywords.Clear();
        if (Quality.Detail.Edges == Edges.Smoothed)
            material.Keywords.Add("SMOOTH");
        drawer.Begin(0, Surface.Window, Window.Area, CameraValues.OfPixels(1, 1));
        drawer.Models.DrawAlone(Engine.Paint.UnitSquare, Matrix4x4.Identity, material, overEverything: true);
        picture.Return();
    }

    /// <summary>What no camera covers is black, and so are the bars.</summary>
    void Wipe()
    {
        if (wiped)
            return;

        wiped = true;
        device.BindFramebuffer(0);
        device.Clear(Colour.Black);
    }

    /// <summary>Somebody wants to read a picture that was not meant to be drawn, or not yet.</summary>
    void CatchUp()
    {
        if (!inPicture)
        {
            passedOver.Clear();
            passedOver.AddRange(Camera.All);
            wiped = false;
        }

        drawn |= inPicture;
        foreach (var camera in passedOver)
        {
            if (camera != null && camera.Target == null)
                DrawNow(camera);
        }

        passedOver.Clear();
        CloseWorld();
        Wipe();
    }

    Texture ReadPicture()
    {
        var grabbed = RenderTarget.Grab();
        var picture = new Texture(grabbed.Width, grabbed.Height);
        picture.Read(grabbed, new RectInt(0, 0, grabbed.Width, grabbed.Height));
        grabbed.Return();
        return picture;
    }
}
