namespace Dravon.Bench;

/// <summary>The world of `physics`: 30 ragdolls of 11 bones fall onto 300 boxes that never move.</summary>
public static class Ragdolls
{
    public const int Count = 30, Boxes = 300, Steps = 300, Rays = 20000;
    public const float StepSeconds = 1 / 60f, BoneMass = 5, BoneFriction = 0.6f, SwingDegrees = 60, RayLength = 20;

    /// <param name="Parent">The bone it hangs on, by a joint that swings up to 60° and twists freely; -1 for none.</param>
    /// <param name="Length">Between the centres of the capsule's round ends.</param>
    /// <param name="Flat">It lies along x instead of y.</param>
    public readonly record struct Bone(
        int Parent, Vector2 Centre, float Length, float Radius, bool Flat = false, Vector2 Joint = default);

    /// <summary>All of a figure lies in the plane z = 0, its feet at the origin.</summary>
    public static readonly Bone[] Bones =
    [
        new(-1, new(0, 1), 0.1f, 0.12f),
        new(0, new(0, 1.35f), 0.2f, 0.14f, Joint: new(0, 1.15f)),
        new(1, new(0, 1.75f), 0.05f, 0.11f, Joint: new(0, 1.58f)),
        new(1, new(-0.36f, 1.45f), 0.2f, 0.06f, Flat: true, Joint: new(-0.2f, 1.45f)),
        new(3, new(-0.66f, 1.45f), 0.2f, 0.05f, Flat: true, Joint: new(-0.51f, 1.45f)),
        new(1, new(0.36f, 1.45f), 0.2f, 0.06f, Flat: true, Joint: new(0.2f, 1.45f)),
        new(5, new(0.66f, 1.45f), 0.2f, 0.05f, Flat: true, Joint: new(0.51f, 1.45f)),
        new(0, new(-0.1f, 0.7f), 0.28f, 0.08f, Joint: new(-0.1f, 0.9f)),
        new(7, new(-0.1f, 0.28f), 0.28f, 0.06f, Joint: new(-0.1f, 0.49f)),
        new(0, new(0.1f, 0.7f), 0.28f, 0.08f, Joint: new(0.1f, 0.9f)),
        new(9, new(0.1f, 0.28f), 0.28f, 0.06f, Joint: new(0.1f, 0.49f)),
    ];

    public static Vector3 PlaceOf(int figure) => new(figure % 6 * 5 - 12.5f, 4 + figure % 3, figure / 6 * 5 - 10);

    /// <summary>The speed that bone 1 starts with; all others start at rest.</summary>
    public static Vector3 PushOf(int figure) => new(figure % 5 - 2, 3, figure % 7 - 3);

    public static (Vector3 Centre, Vector3 Size) BoxOf(int i)
    {
        var height = 1 + i * 7 % 5 * 0.4f;
        return (new(i % 20 * 2 - 19, height / 2, i / 20 * 2 - 14), new(2, height, 2));
    }

    /// <summary>Rays begin above the boxes and sink a little.</summary>
    public static (Vector3 From, Vector3 Direction) RayOf(int i) => (
        new(i * 37 % 380 * 0.1f - 19, 2.8f, i * 53 % 280 * 0.1f - 14),
        Vector3.Normalize(new(MathF.Cos(i), -0.02f, MathF.Sin(i))));
}
