namespace Dravon;

/// <summary>A quad whose right edge is shorter than its left.</summary>
public sealed class HUD_WonkyBox : HUD_MeshBuilder
{
    /// <summary>The corners of the texture.</summary>
    public Vector2 TL = new(0, 1), TR = new(1, 1), BL = new(0, 0), BR = new(1, 0);

    public Colour VertColor = Colour.White;

    /// <summary>Half its width and height, and how far the right corners are drawn in.</summary>
    public float X, Y, Ytop, Ybot;

    /// <summary>-1 mirrors it.</summary>
    public float Flip = 1;

    protected override void OnStarted() => SetMesh(
        [new(-Flip * X, Y, 0), new(Flip * X, Y - Ytop, 0), new(Flip * X, Ybot - Y, 0), new(-Flip * X, -Y, 0)],
        [TL, TR, BR, BL], [0, 1, 2, 0, 2, 3], VertColor);
}
