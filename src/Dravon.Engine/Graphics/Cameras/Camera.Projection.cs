namespace Dravon.Engine;

public sealed partial class Camera
{
    float aspect;

    /// <summary>
    /// Width by height. It follows the viewport until it is set, and again after <see cref="ResetAspect"/>.
    /// </summary>
    public float Aspect
    {
        get => aspect > 0 ? aspect : MathF.Max(PixelRect.Width, 1) / MathF.Max(PixelRect.Height, 1);
        set => aspect = value;
    }

    /// <summary>The viewport in pixels of the game area, or of the target.</summary>
    public Rect PixelRect
    {
        get
        {
            var whole = Target == null ? new Vector2(Window.Width, Window.Height) : new(Target.Width, Target.Height);
            return new Rect(Viewport.Min * whole, Viewport.Size * whole);
        }
    }

    /// <summary>From the world into a space that looks along -z.</summary>
    public Matrix4x4 View =>
        Matrix4x4.CreateTranslation(-Transform.Position)
        * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(Transform.Rotation))
        * Matrix4x4.CreateScale(1, 1, -1);

    /// <summary>For row vectors, with depths from -1 to 1.</summary>
    public Matrix4x4 Projection
    {
        get
        {
            var (half, span) = (HalfView(1), Far - Near);
            var projection = new Matrix4x4 { M11 = 1 / half.X, M22 = 1 / half.Y };
            return Orthographic
                ? projection with { M33 = -2 / span, M43 = -(Far + Near) / span, M44 = 1 }
                : projection with { M33 = -(Far + Near) / span, M43 = -2 * Far * Near / span, M34 = -1 };
        }
    }

    public void ResetAspect() => aspect = 0;

    /// <returns>Shares of the viewport, and as z the depth, which is negative behind the camera.</returns>
    public Vector3 WorldToViewport(Vector3 point)
    {
        var seen = Transform.DirectionToLocal(point - Transform.Position);
        var half = HalfView(seen.Z);
        return new Vector3(half.Y == 0 ? Vector2.Zero : seen.XY / half / 2 + new Vector2(0.5f), seen.Z);
    }

    public Vector3 ViewportToWorld(Vector3 point)
    {
        var seen = new Vector3((point.XY * 2 - Vector2.One) * HalfView(point.Z), point.Z);
        return Transform.Position + Transform.DirectionToWorld(seen);
    }

    /// <returns>Pixels from the bottom left, and as z the depth.</returns>
    public Vector3 WorldToScreen(Vector3 point) => ViewportToScreen(WorldToViewport(point));

    public Vector3 ScreenToWorld(Vector3 point) => ViewportToWorld(ScreenToViewport(point));

    public Vector3 ViewportToScreen(Vector3 point) => new(PixelRect.Min + point.XY * PixelRect.Size, point.Z);

    public Vector3 ScreenToViewport(Vector3 point) =>
        new((point.XY - PixelRect.Min) / Vector2.Max(PixelRect.Size, Vector2.One), point.Z);

    /// <summary>From the near plane through a pixel.</summary>
    public Ray ScreenRay(Vector2 point) => ViewportRay(ScreenToViewport(point.WithZ(0)).XY);

    public Ray ViewportRay(Vector2 point)
    {
        var seen = Orthographic ? Vector3.UnitZ : new Vector3((point * 2 - Vector2.One) * HalfView(1), 1);
        return new Ray(ViewportToWorld(point.WithZ(Near)), Transform.DirectionToWorld(seen));
    }

    /// <summary>Left, right, bottom, top, near and far, with normals of length 1 that point inwards.</summary>
    public void Frustum(Span<Plane> six)
    {
        var rows = Matrix4x4.Transpose(View * Projection);
        for (var axis = 0; axis < 2; axis++)
        {
            six[axis * 2] = Plane.Normalize(new Plane(rows.W + rows.GetRow(axis)));
            six[axis * 2 + 1] = Plane.Normalize(new Plane(rows.W - rows.GetRow(axis)));
        }

        // Out of the matrix these two would lose most of their digits.
        var forward = Transform.Forward;
        var depth = Vector3.Dot(forward, Transform.Position);
        six[4] = new Plane(forward, -depth - Near);
        six[5] = new Plane(-forward, depth + Far);
    }

    /// <summary>Half the width and height of what it sees at a depth.</summary>
    internal Vector2 HalfView(float depth) =>
        new Vector2(Aspect, 1)
            * (Orthographic ? OrthographicSize : depth * MathF.Tan(FieldOfView / 2 * Maths.DegToRad));
}
