namespace Dravon.Engine;

/// <summary>The solid of a box collider.</summary>
sealed class BoxSolid(Collider collider) : Solid(collider)
{
    public BoxSolid Resize(Vector3 size)
    {
        Half = Vector3.Max(Vector3.Abs(size) / 2, new Vector3(1e-4f));
        return this;
    }

    protected override bool Ray(Vector3 from, Vector3 along, out Vector3 normal, out float distance)
    {
        (normal, distance) = (default, float.MinValue);
        var leaves = float.MaxValue;
        for (var axis = 0; axis < 3; axis++)
        {
            var (start, speed, half) = (from[axis], along[axis], Half[axis]);
            if (MathF.Abs(speed) < 1e-12f)
            {
                if (MathF.Abs(start) > half)
                    return false;
                continue;
            }

            var side = MathF.CopySign(half, speed);
            var enters = (-side - start) / speed;
            leaves = MathF.Min(leaves, (side - start) / speed);
            if (enters > distance)
                (distance, normal) = (enters, Vector3.Zero.WithElement(axis, speed > 0 ? -1 : 1));
        }

        return distance <= leaves;
    }
}
