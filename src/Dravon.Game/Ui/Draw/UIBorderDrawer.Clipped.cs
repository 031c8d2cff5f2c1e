/*
 * Builds solid and nine-slice frames that have to be cut to a clip area. Each frame is split into
 * cells between numbered grid lines, and each cell with an area goes to the shared Buffer as a
 * quad together with the clip area. The line positions in X and Y, and for slices the texture
 * positions in U and V, must be set for this frame beforehand.
 */
namespace Dravon;

public sealed partial class UIBorderDrawer
{
    /// <summary>A piece of the frame, by the grid lines around it.</summary>
    readonly record struct Cell(int Left, int Right, int Top, int Bottom)
    {
        /// <summary>
        /// A side of no thickness puts two grid lines in the same place, and its cells are skipped.
        /// </summary>
        public bool HasArea => X[Left] != X[Right] && Y[Top] != Y[Bottom];
    }

    /// <summary>
    /// One colour needs no separate corners: top and bottom run the full width and the sides fit
    /// between them. Nothing overlaps, so a translucent colour is not laid on twice.
    /// </summary>
    static readonly Cell[] SolidStrips =
    [
        new(Near, Far, Near, InnerNear),
        new(Near, Far, InnerFar, Far),
        new(Near, InnerNear, InnerNear, InnerFar),
        new(InnerFar, Far, InnerNear, InnerFar),
    ];

    /// <summary>
    /// Corners and edges each show their own part of the texture, so they cannot be merged as the
    /// solid strips are.
    /// </summary>
    static readonly Cell[] FrameCells =
    [
        new(Near, InnerNear, Near, InnerNear),
        new(InnerNear, InnerFar, Near, InnerNear),
        new(InnerFar, Far, Near, InnerNear),
        new(InnerFar, Far, InnerNear, InnerFar),
        new(Near, InnerNear, InnerNear, InnerFar),
        new(Near, InnerNear, InnerFar, Far),
        new(InnerNear, InnerFar, InnerFar, Far),
        new(InnerFar, Far, InnerFar, Far),
    ];

    static readonly Cell Centre = new(InnerNear, InnerFar, InnerNear, InnerFar);

    static void ClipSolid(DataIN frame, Vector2[] area)
    {
        foreach (var strip in SolidStrips)
            ClipStrip(strip);
        if (frame.Fill)
            ClipStrip(Centre);

        void ClipStrip(Cell strip)
        {
            if (!strip.HasArea)
                return;

            UIQuad.Corners(InputVertices, X[strip.Left], Y[strip.Top], X[strip.Right], Y[strip.Bottom]);
            Buffer.AddQuad(InputVertices, [], frame.Colour, area);
        }
    }

    static void ClipSliced(UIElement element, DataIN frame, bool mirrored, Vector2[] area)
    {
        foreach (var cell in FrameCells)
            ClipCell(cell);
        if (frame.Fill)
            ClipCell(Centre);

        void ClipCell(Cell cell)
        {
            if (!cell.HasArea)
                return;

            // A mirrored picture turns back at Middle, which one quad with even texture steps
            // cannot show. The centre is halved here by height, then each half by width in the
            // call below, giving four quads; an edge gives two. A halved cell no longer matches
            // its pattern, which ends the recursion.
            if (mirrored && cell is { Top: InnerNear, Bottom: InnerFar })
            {
                ClipCell(cell with { Bottom = Middle });
                ClipCell(cell with { Top = Middle });
            }
            else if (mirrored && cell is { Left: InnerNear, Right: InnerFar })
            {
                ClipCell(cell with { Right = Middle });
                ClipCell(cell with { Left = Middle });
            }
            else
            {
                UIQuad.Corners(InputVertices, X[cell.Left], Y[cell.Top], X[cell.Right], Y[cell.Bottom]);
                UIQuad.Corners(InputUVs, U[cell.Left], V[cell.Top], U[cell.Right], V[cell.Bottom]);
                // Skewed before it is added, so that the cut is made on the corners as they will
                // appear.
                if (element.RenderTransform.Skew != Vector2.Zero)
                    SkewVertices(element, InputVertices);
                Buffer.AddQuad(InputVertices, InputUVs, frame.Colour, area);
            }
        }
    }
}
