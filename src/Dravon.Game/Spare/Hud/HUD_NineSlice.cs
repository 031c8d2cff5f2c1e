namespace Dravon;

/// <summary>A box of nine patches from the picture of one corner, which is mirrored into all four.</summary>
public sealed class HUD_NineSlice : HUD_MeshBuilder
{
    /// <summary>The corners of the texture.</summary>
    public Vector2 TL = new(0, 1), TR = new(1, 1), BL = new(0, 0), BR = new(1, 0);

    public Colour VertColor = Colour.White;

    /// <summary>Half the width and height of the centre, and the width of the border.</summary>
    public float X, Y, B;

    /// <summary>A header has no bottom row, a footer no top row.</summary>
    public bool Header, Footer;

    protected override void OnStarted()
    {
        float[] columns = [-X - B, -X, X, X + B], rows = [Y + B, Y, -Y, -Y - B];
        var corners = Enumerable.Range(0, 11).Where(k => k % 4 < 3 && !(Header && k >= 8) && !(Footer && k < 4));
        SetMesh(
            [.. Enumerable.Range(0, 16).Select(i => new Vector3(columns[i % 4], rows[i / 4], 0))],
            [TL, TR, TR, TL, BL, BR, BR, BL, BL, BR, BR, BL, TL, TR, TR, TL],
            [.. corners.SelectMany(k => new[] { k, k + 1, k + 5, k + 5, k + 4, k })], VertColor);
    }
}
