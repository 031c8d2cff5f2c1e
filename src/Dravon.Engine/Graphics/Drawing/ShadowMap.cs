using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>
/// The depths that the sun sees of what one camera looks at. Most of an island stands still, so its depths are kept.
/// What comes to rest is added to them, and what moves to a copy of them in each picture.
/// </summary>
sealed class ShadowMap(GraphicsDevice device, int size) : IDisposable
{
    // The map covers more than is needed, so that the camera can travel for a while before all is drawn again.
    const float Margin = 1.2f, MostWaste = 1.6f;

    // A camera that stands among things needs sharp shadows nearby more than any in the distance.
    const float ReachOfACloseCamera = 45;

    readonly (DeviceObject Texture, DeviceObject Framebuffer) kept = device.NewDepthMap(size);
    readonly (DeviceObject Texture, DeviceObject Framebuffer) whole = device.NewDepthMap(size);
    readonly DrawList still = new(), moving = new();
    Matrix4x4 toSun;
    Box covered;
    long keptSignature;
    int keptSince;

    /// <summary>What had come to rest by this step is in the kept depths; -1 if they have to begin anew.</summary>
    int keptUntil = -1;

    public bool Fits(GraphicsDevice other, int otherSize) => other == device && otherSize == size;

    public void Dispose()
    {
        foreach (var (texture, framebuffer) in (ReadOnlySpan<(DeviceObject, DeviceObject)>)[kept, whole])
        {
            texture.Dispose();
            framebuffer.Dispose();
        }
    }

    /// <summary>Chooses the box that the map covers, in the sun's space.</summary>
    /// <param name="heights">The lowest and the highest that the camera sees of solid things.</param>
    public void Aim(Camera camera, Quaternion sun, Vector2 heights, ReadOnlySpan<int> casters)
    {
        var turn = Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(sun));
        var seen = SeenBox(camera, heights, turn);
        var cast = DrawRecords.All[casters[0]].Bounds;
        foreach (var slot in casters)
            cast.Enclose(DrawRecords.All[slot].Bounds);

        // Beside the casters there is no shadow; beyond them there is, but nearer to the sun there is none either.
        cast = cast.Transformed(turn);
        cast.Max = cast.Max with { Z = seen.Max.Z };
        var needed = Box.FromCorners(seen.ClosestPoint(cast.Min), seen.ClosestPoint(cast.Max));
        var span = Vector3.Max(needed.Size, Vector3.One);
        if (turn == toSun && covered.Contains(needed.Min) && covered.Contains(needed.Max)
            && covered.Size.X < span.X * MostWaste && covered.Size.Y < span.Y * MostWaste)
            return;

        // Sizes in steps and places in whole texels: the edges of shadows then stay where they were.
        var stepped =
            Vector3.Exp(Vector3.Round(Vector3.Log(span * Margin) * 8, MidpointRounding.ToPositiveInfinity) / 8);
        var texel = stepped / size;
        (toSun, covered) = (turn, new Box(Vector3.Round(needed.Center / texel) * texel, stepped));
        (keptUntil, keptSince) = (-1, Clock.Frame);
    }

    /// <summary>Brings the depths up to date, binds them, and tells the camera's values how to find them.</summary>
    public void Draw(Drawer drawer, ReadOnlySpan<int> casters, ref CameraValues values)
    {
        var toMap =
            toSun * Matrix4x4.CreateTranslation(-covered.Center) * Matrix4x4.CreateScale(Vector3.One / covered.Extents);
        var area = new RectInt(0, 0, size, size);

        // A map that begins anew also keeps what has only just appeared. An island that opens would otherwise draw all
        // its shadows again in each of its first steps.
        var settledBy = Math.Max(Clock.Frame, keptSince + DrawRecords.StepsToSettle);
        if (!SortCasters(casters, settledBy))
        {
            keptUntil = -1;
            SortCasters(casters, settledBy);
        }

        if (keptUntil < 0 || !still.Entries.IsEmpty)
        {
            drawer.Begin(kept.Framebuffer.Handle, Surface.Shadows, area, new CameraValues { ViewProjection = toMap });
            if (keptUntil < 0)
                device.Clear(null);
            DrawDepths(drawer, still);
            keptUntil = settledBy;
        }

        if (!moving.Entries.IsEmpty)
        {
            device.Blit(kept.Framebuffer.Handle, area, whole.Framebuffer.Handle, area, GLEnum.DepthBufferBit);
            drawer.Begin(whole.Framebuffer.Handle, Surface.Shadows, area, new CameraValues { ViewProjection = toMap });
            DrawDepths(drawer, moving);
        }

        device.BindTexture(GraphicsDevice.ShadowUnit, GLEnum.Texture2D,
            (moving.Entries.IsEmpty ? kept : whole).Texture.Handle);
        values.ShadowProjection = toMap * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(new Vector3(0.5f));
        values.ShadowTexel = 1f / size;
        values.ShadowOffset = MathF.Max(covered.Size.X, covered.Size.Y) / size * 1.6f;
    }

    /// <summary>What the camera sees between two heights, as far as shadows reach.</summary>
    static Box SeenBox(Camera camera, Vector2 heights, in Matrix4x4 turn)
    {
        var eye = camera.Transform.Position.Y;
        var nearest = MathF.Max(MathF.Max(eye - heights.Y, heights.X - eye), 0);
        var reach = MathF.Min(Quality.ShadowDistance, ReachOfACloseCamera + nearest);
        var box = Box.FromCorners(new Vector3(float.MaxValue), new Vector3(float.MinValue));
        for (var corner = 0; corner < 4; corner++)
        {
            var ray = camera.ViewportRay(new Vector2(corner & 1, corner >> 1));
            var rise = MathF.Abs(ray.Direction.Y) < 1e-4f ? 1e-4f : ray.Direction.Y;
            var (low, high) = ((heights.X - ray.Origin.Y) / rise, (heights.Y - ray.Origin.Y) / rise);
            var enters = Maths.Clamp(MathF.Min(low, high), 0, nearest * 2 + reach);
            var leaves = Maths.Clamp(MathF.Max(low, high), enters, enters + reach);
            box.Enclose(Vector3.Transform(ray.At(enters), turn));
            box.Enclose(Vector3.Transform(ray.At(leaves), turn));
        }

        return box;
    }

    /// <summary>Finds what the kept depths lack, and what moves.</summary>
    /// <returns>False if they show something that is gone or has moved.</returns>
    bool SortCasters(ReadOnlySpan<int> casters, int settledBy)
    {
        still.Begin(casters.Length);
        moving.Begin(casters.Length);
        var towardsSun = covered with { Min = covered.Min with { Z = float.MinValue } };
        long known = 0, all = 0;
        foreach (var slot in casters)
        {
            ref readonly var record = ref DrawRecords.All[slot];
            if (!towardsSun.Overlaps(record.Bounds.Transformed(toSun)))
                continue;

            var settled = record.SettlesAt <= settledBy;
            var isKept = record.SettlesAt <= keptUntil;
            var mark = record.Renderer.Id * 1_000_003L + record.SettlesAt;
            mark *= mark; // or two changes could cancel each other out in the sums
            known += isKept ? mark : 0;
            all += settled ? mark : 0;
            if (!isKept)
                (settled ? still : moving).Add(slot, (ulong)(record.Mesh!.Id + record.Part));
        }

        var holds = keptUntil < 0 || known == keptSignature;
        keptSignature = all;
        return holds;
    }

    void DrawDepths(Drawer drawer, DrawList list)
    {
        // What is nearer to the sun than the box is pressed onto its face, and still casts.
        device.Switch(GLEnum.DepthClamp, true);
        device.Switch(GLEnum.PolygonOffsetFill, true);
        device.Gl.PolygonOffset(1.5f, 3);
        list.Sort();
        for (var rest = list.Entries; !rest.IsEmpty;)
            rest = rest[drawer.Models.Draw(rest, BuiltInMaterials.Depth)..];
        device.Switch(GLEnum.DepthClamp, false);
        device.Switch(GLEnum.PolygonOffsetFill, false);
    }
}
