namespace Dravon.Engine;

/// <summary>What a game needs of vectors beyond the class library. The world is left-handed: y up, z forward.</summary>
public static class VectorMaths
{
    const float Tiny = 1e-5f;

    extension(Vector3 v)
    {
        public static Vector3 Up => Vector3.UnitY;

        public static Vector3 Down => new(0, -1, 0);

        public static Vector3 Right => Vector3.UnitX;

        public static Vector3 Left => new(-1, 0, 0);

        public static Vector3 Forward => Vector3.UnitZ;

        public static Vector3 Back => new(0, 0, -1);

        /// <summary>Of length 1; zero stays zero.</summary>
        public Vector3 Normalized => v.Length() is > Tiny and var length ? v / length : Vector3.Zero;

        /// <summary>The same with no height.</summary>
        public Vector3 Flat => new(v.X, 0, v.Z);

        public Vector2 XY => new(v.X, v.Y);

        public Vector2 XZ => new(v.X, v.Z);

        /// <summary>Degrees clockwise from forward, seen from above.</summary>
        public float Heading => MathF.Atan2(v.X, v.Z) * Maths.RadToDeg;

        /// <summary>The class library's <c>Lerp</c> runs on past the ends; this one stops there.</summary>
        public static Vector3 LerpClamped(Vector3 from, Vector3 to, float share) =>
            Vector3.Lerp(from, to, Maths.Clamp01(share));

        public static Vector3 MoveTowards(Vector3 from, Vector3 to, float most)
        {
            var distance = Vector3.Distance(from, to);
            return distance == 0 || distance <= most ? to : from + (to - from) / distance * most;
        }

        /// <summary>Turns the direction and changes the length, both evenly.</summary>
        public static Vector3 Slerp(Vector3 from, Vector3 to, float share)
        {
            var turn = Quaternion.Slerp(Quaternion.Identity, Quaternion.FromTo(from, to), Maths.Clamp01(share));
            return Vector3.Transform(from.Normalized, turn) * Maths.Lerp(from.Length(), to.Length(), share);
        }

        /// <inheritdoc cref="Maths.SmoothDamp"/>
        public static Vector3 SmoothDamp(Vector3 from, Vector3 to, ref Vector3 velocity, float smoothTime)
        {
            var rate = 2 / MathF.Max(smoothTime, 0.0001f);
            var decay = MathF.Exp(-rate * Clock.Delta);
            var offset = from - to;
            var drift = (velocity + rate * offset) * Clock.Delta;
            velocity = (velocity - rate * drift) * decay;
            var next = to + (offset + drift) * decay;
            if (Vector3.Dot(to - from, next - to) <= 0)
                return next;

            velocity = Vector3.Zero; // it would have shot past the target
            return to;
        }

        public Vector3 ClampLength(float most) => v.LengthSquared() > most * most ? v.Normalized * most : v;

        /// <summary>0 to 180 degrees; 0 if either is zero.</summary>
        public float AngleTo(Vector3 other) =>
            MathF.Atan2(Vector3.Cross(v, other).Length(), Vector3.Dot(v, other) + 0f) * Maths.RadToDeg;

        public float SignedAngleTo(Vector3 other, Vector3 axis) =>
            Vector3.Dot(axis, Vector3.Cross(v, other)) < 0 ? -v.AngleTo(other) : v.AngleTo(other);

        /// <summary>Its part along a direction.</summary>
        public Vector3 Along(Vector3 direction) => direction.Normalized * Vector3.Dot(v, direction.Normalized);

        public Vector3 OnPlane(Vector3 normal) => v - v.Along(normal);

        public bool Near(Vector3 other, float within = Tiny) => Vector3.DistanceSquared(v, other) <= within * within;
    }

    extension(Vector2 v)
    {
        public static Vector2 LerpClamped(Vector2 from, Vector2 to, float share) =>
            Vector2.Lerp(from, to, Maths.Clamp01(share));

        public Vector3 WithZ(float z) => new(v, z);

        public bool Near(Vector2 other, float within = Tiny) => Vector2.DistanceSquared(v, other) <= within * within;
    }
}
