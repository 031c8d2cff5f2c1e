/*
 * Turns the living particles into quads for one view. Prepare reads the list that the simulation
 * moves and works out size, turn, colour and sheet picture from each particle's age and its lots,
 * so none of these is stored or advanced here. The quads are built in world space, whether the
 * particles themselves live there or in the object's space, and replace the contents of one
 * dynamic mesh.
 */
using System.Runtime.InteropServices;

namespace Dravon.Engine;

public sealed partial class ParticleEffect
{
    /// <summary>Factors over a life, from 0 at birth to 1 at death.</summary>
    public KeyCurve? SizeOverLife, SpeedOverLife;

    public ColourBand? ColourOverLife;
    public ParticleFacing Facing;

    /// <summary>A stretched particle is longer by the way it flies in this time.</summary>
    public float Stretch = 0.05f;

    /// <summary>How a picture is turned at birth, and how fast it turns.</summary>
    public Spread StartAngle, Spin;

    /// <summary>The texture may be a sheet of pictures, read from the top left.</summary>
    public int SheetColumns = 1, SheetRows = 1;

    /// <summary>
    /// How often a life runs through the sheet. With 0 each particle keeps one picture, drawn by lot.
    /// </summary>
    public float SheetCycles = 1;

    readonly Mesh pictures = new() { Dynamic = true };

    public override Box Bounds
    {
        get
        {
            var box = new Box(particles.Count > 0 ? InWorld(particles[0].Position) : Transform.Position, default);
            foreach (var particle in particles)
                box.Enclose(new Box(InWorld(particle.Position), new Vector3(particle.Size * Scale)));
            return box;
        }
    }

    internal override Mesh DrawnMesh => pictures;

    internal override bool Prepares => true;

    internal override bool DrawnInWorld => true;

    /// <summary>
    /// Only the local y axis is measured, so an uneven scale counts by its y part; it applies to
    /// particles in world space too.
    /// </summary>
    float Scale => Transform.LocalToWorld.Y.Length();

    internal override Material DrawnMaterial(int slot) => base.DrawnMaterial(slot).Alive ?? BuiltInMaterials.Flat;

    internal override void Prepare(in CameraView view)
    {
        // Both must be empty: after the last death the mesh still holds pictures, and one more
        // fill has to remove them.
        if (particles.Count == 0 && pictures.VertexCount == 0)
            return;

        var quads = QuadBuilder.Begin();
        var (right, up) = Facing == ParticleFacing.Flat ? (Vector3.Right, Vector3.Forward) : (view.Right, view.Up);
        var (toWorld, scale) = (WorldSpace ? Matrix4x4.Identity : Transform.LocalToWorld, Scale);
        var turns = StartAngle != default || Spin != default;
        foreach (ref readonly var particle in CollectionsMarshal.AsSpan(particles))
        {
            var age = Age(particle);
            var half = particle.Size * scale * (SizeOverLife?.At(age) ?? 1) / 2;
            var (across, along) = (right * half, up * half);
            if (Facing == ParticleFacing.Stretched)
            {
                // Only the motion seen across the view counts. Without any, the quad keeps facing
                // the camera as set above. At size 1, speed 10 and Stretch 0.05, half the length
                // is 0.5 + 0.25, so the picture is 1.5 long.
                var way = Vector3.TransformNormal(particle.Velocity, toWorld).OnPlane(view.Forward);
                if (way.Normalized is var ahead && ahead != Vector3.Zero)
                    (across, along) = (Vector3.Cross(ahead, view.Forward) * half, ahead * half + way * (Stretch / 2));
            }
            else if (turns)
            {
                // Age times StartLife is the seconds lived: from 30 degrees with a spin of 90,
                // halfway through a life of 2 seconds gives 120. Lots 0 to 5 are spent at birth,
                // so these use others.
                var degrees =
                    StartAngle.At(Lot(particle.Id, 6)) + Spin.At(Lot(particle.Id, 7)) * age * particle.StartLife;
                var (sin, cos) = MathF.SinCos(degrees * Maths.DegToRad);
                (across, along) = (across * cos - along * sin, along * cos + across * sin);
            }

            var colour = ColourOverLife == null ? particle.Colour : particle.Colour * ColourOverLife.At(age);
            quads.Add(Vector3.Transform(particle.Position, toWorld), across, along, SheetPart(particle.Id, age),
                colour);
        }

        // Sized by the list's capacity and not its count, so the room asked for changes only when
        // the list's own does.
        MakeRoomInMesh();
        quads.Fill(pictures);
    }

    void MakeRoomInMesh() =>
        pictures.MakeRoom(vertexCount: 4 * particles.Capacity, cornerCount: 6 * particles.Capacity);

    /// <summary>
    /// The clamp and the test for 0 matter because Write accepts particles with any Life and
    /// StartLife.
    /// </summary>
    static float Age(in Particle particle) =>
        particle.StartLife > 0 ? Maths.Clamp01(1 - particle.Life / particle.StartLife) : 0;

    Vector3 InWorld(Vector3 point) => WorldSpace ? point : Transform.ToWorld(point);

    Rect SheetPart(int particle, float age)
    {
        var count = SheetColumns * SheetRows;
        if (count <= 1)
            return Rect.Unit;

        // The factor just below 1 keeps a dying particle on the last picture: with 8 pictures and
        // one cycle, age 1 gives 7, where a full 8 would wrap to 0.
        var picture = (int)((SheetCycles > 0 ? age * SheetCycles * 0.9999f : Lot(particle, 8)) * count) % count;
        var size = new Vector2(1f / SheetColumns, 1f / SheetRows);
        // Pictures count from the top but rows of the texture from the bottom: on a sheet of 4 by
        // 2, picture 5 lies in column 1, row 0.
        return new Rect(new Vector2(picture % SheetColumns, SheetRows - 1 - picture / SheetColumns) * size, size);
    }
}
