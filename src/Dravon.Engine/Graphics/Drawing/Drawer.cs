using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>Finds what one camera sees, puts it in order, and draws it with its shadows.</summary>
sealed class Drawer(GraphicsDevice device)
{
    // The share of the picture's height below which a model's coarse twin does as well.
    const float CoarseShare = 0.035f;

    readonly DrawList seen = new();
    readonly List<int> casters = [];
    readonly PoolBatcher pooled = new(device);
    readonly uint cameraBuffer = NewCameraBuffer(device);
    CameraView view;
    int litLayers;
    Vector2 solidHeights;
    (DeviceObject Texture, DeviceObject Framebuffer)? noShadows;

    public ModelBatcher Models { get; } = new(device);

    /// <summary>Whether what was gathered last shows sun or shadow.</summary>
    public bool Lit => litLayers != 0;

    public void Gather(Camera camera)
    {
        view = new CameraView(camera);
        LodGroup.ChooseAll(view);
        DrawRecords.CatchUp();
        seen.Begin(DrawRecords.Count);
        casters.Clear();
        (litLayers, solidHeights) = (0, new Vector2(float.MaxValue, float.MinValue));

        var coarseBelow = view.CoarseModels ? float.MaxValue : CoarseShare / Quality.LodBias;
        var records = DrawRecords.All;
        var layers = DrawRecords.LayerBits.AsSpan(0, DrawRecords.Count);
        for (var slot = 0; slot < layers.Length; slot++)
        {
            if ((layers[slot] & view.Mask) == 0)
                continue;

            ref var record = ref records[slot];
            DrawRecords.Refresh(slot, ref record, view);
            if (record.Has(RecordFlags.HasCoarse))
            {
                record.Set(RecordFlags.Coarse,
                    view.HeightShare(record.Centre.AsVector3(), 2 * record.Extents.Length()) < coarseBelow);
            }
            if (record.Has(RecordFlags.Casts))
                casters.Add(slot);
            if (!record.Has(RecordFlags.Seen) || !view.Sees(record.Centre, record.Extents))
                continue;

            seen.Add(slot, record, view.Remoteness(record.Centre));
            if (record.Has(RecordFlags.Lit))
                NoteLit(record, layers[slot]);
        }

        seen.Sort();
    }

    /// <summary>
    /// Works out the camera's light, and draws its shadow map if that is due. Any framebuffer may be bound after it.
    /// </summary>
    public CameraValues Illuminate(Camera camera)
    {
        var sun = camera.Studio ? null : Light.Strongest(litLayers);
        var values = CameraValues.Of(camera, sun);
        if (!Lit)
            return values;

        var anyToShade = casters.Count > 0 && solidHeights.X <= solidHeights.Y;
        if (sun != null && sun.Shadows && Quality.ShadowDistance > 0 && anyToShade)
        {
            if (camera.ShadowMap?.Fits(device, Quality.Detail.ShadowSize) != true)
            {
                camera.ShadowMap?.Dispose();
                camera.ShadowMap = new ShadowMap(device, Quality.Detail.ShadowSize);
            }

            camera.ShadowMap.Aim(camera, sun.Transform.Rotation, solidHeights, CollectionsMarshal.AsSpan(casters));
            camera.ShadowMap.Draw(this, CollectionsMarshal.AsSpan(casters), ref values);
        }
        else
        {
            UseNoShadows();
        }

        return values;
    }

    /// <summary>With the projection all zeros, every point looks up this one empty depth.</summary>
    public void UseNoShadows()
    {
        noShadows ??= device.NewDepthMap(1);
        device.BindTexture(GraphicsDevice.ShadowUnit, GLEnum.Texture2D, noShadows.Value.Texture.Handle);
    }

    /// <summary>Makes a part of a framebuffer the place to draw, seen with these values.</summary>
    public void Begin(uint framebuffer, Surface surface, RectInt area, CameraValues values)
    {
        device.Surface = surface;
        values.PictureSize = new Vector4(area.Width, area.Height, 0, 0);
        device.BindFramebuffer(framebuffer);
        device.SetViewport(area);
        device.Fill<CameraValues>(GLEnum.UniformBuffer, cameraBuffer, new(in values));
    }

    /// <summary>Draws a triangle without an area as the variant says.</summary>
    public void DrawNothing(uint framebuffer, ShaderVariant variant, Material material)
    {
        UseNoShadows();
        var casts = variant.Surface == Surface.Shadows;
        Begin(casts ? noShadows!.Value.Framebuffer.Handle : framebuffer, variant.Surface, new RectInt(0, 0, 1, 1),
            CameraValues.OfPixels(1, 1));
        device.Switch(GLEnum.DepthClamp, casts);
        if (variant.Vertices is VertexSource.Pooled or VertexSource.Paged)
            pooled.DrawNothing(material);
        else
            Models.DrawNothing(material, variant.Vertices, variant.OverEverything);
        device.Switch(GLEnum.DepthClamp, false);
    }

    public void DrawGathered()
    {
        for (var list = seen.Entries; !list.IsEmpty;)
        {
            var drawn =
                DrawRecords.All[list[0].Slot].Has(RecordFlags.Pooled) ? pooled.Draw(list, view) : Models.Draw(list);
            list = list[drawn..];
        }
    }

    static uint NewCameraBuffer(GraphicsDevice device)
    {
        // Every program's one block is connected to place 0 from the start.
        var buffer = device.Gl.GenBuffer();
        device.Gl.BindBufferBase(GLEnum.UniformBuffer, 0, buffer);
        return buffer;
    }

    void NoteLit(in DrawRecord record, int layer)
    {
        litLayers |= layer;
        if (!record.Has(RecordFlags.SeeThrough))
        {
            solidHeights.X = MathF.Min(solidHeights.X, record.Centre.Y - record.Extents.Y);
            solidHeights.Y = MathF.Max(solidHeights.Y, record.Centre.Y + record.Extents.Y);
        }
    }
}
