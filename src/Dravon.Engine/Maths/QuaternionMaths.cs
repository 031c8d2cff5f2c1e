using System.Runtime.CompilerServices;

namespace Dravon.Engine;

/// <summary>Rotations in degrees. <c>a * b</c> turns by <c>b</c> first; Euler angles apply z, then x, then y.</summary>
public static class QuaternionMaths
{
    extension(Quaternion q)
    {
        /// <summary>Of length 1; zero gives no turn.</summary>
        public Quaternion Normalized
        {
            [MethodImpl(MethodImplOptions.AggressiveInlining)]
            get => q.LengthSquared() switch
            {
                > 0.999999f and < 1.000001f => q,
                > 1e-12f => Quaternion.Normalize(q),
                _ => Quaternion.Identity,
            };
        }

        /// <summary>Each from 0 to below 360.</summary>
        public Vector3 EulerAngles
        {
            get
            {
                var m = Matrix4x4.CreateFromQuaternion(q);
                var level = MathF.Sqrt(m.M31 * m.M31 + m.M33 * m.M33);
                var pitch = MathF.Atan2(-m.M32, level);

                // Looking straight up or down, heading and roll are one turn: all of it counts as heading.
                var (yaw, roll) = level < 1e-4f
                    ? (MathF.Atan2(-m.M13, m.M11), 0)
                    : (MathF.Atan2(m.M31, m.M33), MathF.Atan2(m.M12, m.M22));
                return new Vector3(Degrees(pitch), Degrees(yaw), Degrees(roll));
            }
        }

        public static Vector3 operator *(Quaternion turn, Vector3 vector) => Vector3.Transform(vector, turn);

        public static Quaternion Euler(float x, float y, float z) =>
            Quaternion.CreateFromYawPitchRoll(y * Maths.DegToRad, x * Maths.DegToRad, z * Maths.DegToRad);

        public static Quaternion Euler(Vector3 degrees) => Quaternion.Euler(degrees.X, degrees.Y, degrees.Z);

        public static Quaternion AngleAxis(float degrees, Vector3 axis)
        {
            var (sin, cos) = MathF.SinCos(degrees * Maths.DegToRad * 0.5f);
            return new Quaternion(axis.Normalized * sin, cos).Normalized;
        }

        /// <summary>The turn whose forward is the given direction; none for zero.</summary>
        public static Quaternion Look(Vector3 forward, Vector3? up = null)
        {
            var z = forward.Normalized;
            var x = Vector3.Cross((up ?? Vector3.Up).Normalized, z).Normalized;
            if (x == Vector3.Zero)
                return Quaternion.FromTo(Vector3.Forward, z);

            var y = Vector3.Cross(z, x);
            return Quaternion.CreateFromRotationMatrix(
                new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
        }

        /// <summary>The shortest turn that takes one direction to the other.</summary>
        public static Quaternion FromTo(Vector3 from, Vector3 to)
        {
            var (a, b) = (from.Normalized, to.Normalized);
            var dot = Vector3.Dot(a, b);
            if (dot > -0.999999f)
                return new Quaternion(Vector3.Cross(a, b), 1 + dot).Normalized;

            return Quaternion.AngleAxis(180, MathF.Abs(a.Y) < 0.9f ? Vector3.Up.OnPlane(a) : Vector3.Right.OnPlane(a));
        }

        public static Quaternion SlerpClamped(Quaternion from, Quaternion to, float share) =>
            Quaternion.Slerp(from, to, Maths.Clamp01(share));

        public static Quaternion RotateTowards(Quaternion from, Quaternion to, float mostDegrees)
        {
            var angle = from.AngleTo(to);
            return angle <= mostDegrees ? to : Quaternion.Slerp(from, to, mostDegrees / angle);
        }

        /// <summary>0 to 180 degrees.</summary>
        public float AngleTo(Quaternion other)
        {
            var between = Quaternion.Conjugate(q) * other;
            var sine = new Vector3(between.X, between.Y, between.Z).Length();
            return 2 * MathF.Atan2(sine, MathF.Abs(between.W)) * Maths.RadToDeg;
        }

        public bool Near(Quaternion other, float withinDegrees = 0.01f) => q.AngleTo(other) <= withinDegrees;
    }

    // A rounding error just below 0 must not read as 360.
    static float Degrees(float radians) => (radians * Maths.RadToDeg) switch
    {
        > 0 and var degrees => degrees,
        < -0.001f and var degrees => degrees + 360,
        _ => 0,
    };
}
