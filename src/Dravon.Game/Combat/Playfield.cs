namespace Dravon;

/// <summary>
/// The part of the picture in which a mission is played: its middle, in the shape of the narrowest window. So a fight
/// plays the same in any window; a wider one only shows more of the world beside it. All in pixels.
/// </summary>
public static class Playfield
{
    public static float Width => MathF.Min(Window.Width, Window.Height * Window.Narrowest);

    public static float Aspect => Width / Window.Height;

    public static float Left => (Window.Width - Width) / 2;

    public static float Right => Left + Width;

    /// <summary>The world that is seen on either side of it, in its own widths.</summary>
    public static float Beside => Left / Width;

    /// <summary>From 0 at the left edge to 1 at the right, and from 0 at the foot of the picture to 1.</summary>
    public static Vector3 ShareOf(Vector3 pixel) => new((pixel.X - Left) / Width, pixel.Y / Window.Height, pixel.Z);

    public static bool Contains(Vector3 pixel) =>
        pixel.X >= Left && pixel.X <= Right && pixel.Y >= 0 && pixel.Y <= Window.Height;

    /// <summary>A pointer beside it means its edge.</summary>
    /// <param name="margin">Keeps off the edge by this share of the width.</param>
    public static Vector3 Hold(Vector3 touch, float margin = 0) =>
        touch with { X = Maths.Clamp(touch.X, Left + margin * Width, Right - margin * Width) };
}
