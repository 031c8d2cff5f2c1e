/*
 * Fixes the vertex order and triangle lists of a frame's mesh. BuildSolid and BuildSliced add the
 * first 12, 16 or all 25 GridPoints as vertices and return a list that indexes them, so moving a
 * point means renumbering the lists. Unclipped frames hand out these very lists, so changing one
 * would alter later frames.
 */
namespace Dravon;

public sealed partial class UIBorderDrawer
{
    const int SolidPoints = 12;
    const int SlicedPoints = 16;

    // The numbers of the points, which the tables below use:
    //    0  12  16  13   1
    //    2   8  17  10   3
    //   20  21  24  22  23
    //    4   9  18  11   5
    //    6  14  19  15   7
    static readonly (int Column, int Row)[] GridPoints =
    [
        (0, 0), (4, 0), (0, 1), (4, 1), (0, 3), (4, 3), (0, 4), (4, 4), (1, 1), (1, 3), (3, 1), (3, 3),
        (1, 0), (3, 0), (1, 4), (3, 4),
        (2, 0), (2, 1), (2, 3), (2, 4), (0, 2), (1, 2), (3, 2), (4, 2), (2, 2),
    ];

    /// <summary>
    /// With no texture to slice, the top and bottom strips are one cell each, corners included.
    /// </summary>
    static readonly List<int> MeshSolidTriangles = Cells((0, 1, 2, 3), (4, 5, 6, 7), (2, 8, 4, 9), (10, 3, 11, 5));

    static readonly List<int> MeshSolidFilledTriangles = [.. MeshSolidTriangles, 8, 10, 9, 10, 11, 9];

    static readonly List<int> MeshMaterialTriangles = Cells(
        (0, 12, 2, 8), (12, 13, 8, 10), (13, 1, 10, 3),
        (2, 8, 4, 9), (10, 3, 11, 5),
        (4, 9, 6, 14), (9, 11, 14, 15), (11, 5, 15, 7));

    static readonly List<int> MeshMaterialFilledTriangles = [.. MeshMaterialTriangles, .. Cells((8, 10, 9, 11))];

    /// <summary>
    /// Both inner lines of a mirrored axis share one texture coordinate, so a cell spanning them
    /// would show no picture change; the middle line splits it.
    /// </summary>
    static readonly List<int> MeshMaterialTrianglesMirrored = Cells(
        (0, 12, 2, 8), (12, 16, 8, 17), (16, 13, 17, 10), (13, 1, 10, 3),
        (2, 8, 20, 21), (10, 3, 22, 23), (20, 21, 4, 9), (22, 23, 11, 5),
        (4, 9, 6, 14), (9, 18, 14, 19), (18, 11, 19, 15), (11, 5, 15, 7));

    static readonly List<int> MeshMaterialFilledTrianglesMirrored =
    [
        .. MeshMaterialTrianglesMirrored,
        .. Cells((8, 17, 21, 24), (17, 10, 24, 22), (21, 24, 9, 18), (24, 22, 18, 11)),
    ];

    /// <summary>
    /// Both triangles wind the same way: (0, 1, 2, 3) becomes 0, 1, 2 and 3, 2, 1.
    /// </summary>
    static List<int> Cells(params (int TopLeft, int TopRight, int BottomLeft, int BottomRight)[] cells)
    {
        var triangles = new List<int>(cells.Length * 6);
        foreach (var (topLeft, topRight, bottomLeft, bottomRight) in cells)
            triangles.AddRange(topLeft, topRight, bottomLeft, bottomRight, bottomLeft, topRight);
        return triangles;
    }
}
