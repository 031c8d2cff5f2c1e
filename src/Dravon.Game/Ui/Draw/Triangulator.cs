namespace Dravon;

/// <summary>Fills an outline that does not cross itself with triangles, by cutting off its ears.</summary>
static class Triangulator
{
    static readonly List<int> Ring = [];
    static readonly List<int> Triangles = [];

    /// <returns>Three indices a triangle, each with a positive area whichever way the outline runs.</returns>
    public static int[] Triangulate(ReadOnlySpan<Vector2> outline)
    {
        Ring.Clear();
        Triangles.Clear();
        var forwards = DoubleArea(outline) > 0;
        for (var i = 0; i < outline.Length; i++)
            Ring.Add(forwards ? i : outline.Length - 1 - i);

        // A whole round without an ear means that what is left has no area.
        for (int at = 0, misses = 0; Ring.Count > 2 && misses < Ring.Count; at %= Ring.Count)
        {
            var before = Ring[(at + Ring.Count - 1) % Ring.Count];
            var after = Ring[(at + 1) % Ring.Count];
            if (IsEar(outline, before, Ring[at], after))
            {
                Triangles.AddRange(before, Ring[at], after);
                Ring.RemoveAt(at);
                misses = 0;
            }
            else
            {
                at++;
                misses++;
            }
        }

        return [.. Triangles];
    }

    static bool IsEar(ReadOnlySpan<Vector2> outline, int before, int tip, int after)
    {
        Vector2 a = outline[before], b = outline[tip], c = outline[after];
        if (Turn(a, b, c) <= 0)
            return false;

        foreach (var other in Ring)
        {
            var p = outline[other];
            if (p != a && p != b && p != c && Turn(a, b, p) >= 0 && Turn(b, c, p) >= 0 && Turn(c, a, p) >= 0)
                return false;
        }

        return true;
    }

    static float Turn(Vector2 a, Vector2 b, Vector2 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);

    static float DoubleArea(ReadOnlySpan<Vector2> outline)
    {
        var sum = 0f;
        for (var i = 2; i < outline.Length; i++)
            sum += Turn(outline[0], outline[i - 1], outline[i]);
        return sum;
    }
}
