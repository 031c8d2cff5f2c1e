namespace Dravon;

/// <summary>The ground on which an area skill works while it runs.</summary>
/// <param name="BuffID">The skill.</param>
/// <param name="AreaType">"circle" or "square".</param>
/// <param name="Size1">The radius, or half the width.</param>
/// <param name="Size2">Half the depth.</param>
public sealed record BuffArea(string BuffID, string AreaType, Vector3 Center, float Size1, float Size2)
{
    /// <summary>What shows the area. A square lies as this is turned, without it along the world's axes.</summary>
    public SceneObject? Effect { get; set; }

    /// <param name="shape">"circle:5", "square:3" or "square:4:2".</param>
    /// <returns>Null for a shape without a size.</returns>
    public static BuffArea? Parse(string skillID, string shape, Vector3 center)
    {
        var parts = shape.Split(':');
        if (!float.TryParse(parts.ElementAtOrDefault(1), out var size1))
            return null;

        var size2 = float.TryParse(parts.ElementAtOrDefault(2), out var depth) ? depth : size1;
        return new BuffArea(skillID, parts[0], center, size1, size2);
    }

    /// <summary>The edge is outside.</summary>
    public bool Contains(Vector3 position)
    {
        var offset = position - Center;
        if (AreaType == "circle")
            return offset.LengthSquared() < Size1 * Size1;

        var (right, forward) = Effect == null
            ? (Vector3.UnitX, Vector3.UnitZ)
            : (Effect.Transform.Right, Effect.Transform.Forward);
        return AreaType == "square"
            && MathF.Abs(Vector3.Dot(offset, right)) < Size1
            && MathF.Abs(Vector3.Dot(offset, forward)) < Size2;
    }
}
