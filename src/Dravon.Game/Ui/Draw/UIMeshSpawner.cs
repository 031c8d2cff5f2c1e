using System.Runtime.InteropServices;

namespace Dravon;

/// <summary>
/// One mesh of short-lived particles that start over a point of the world and then drift across the screen.
/// </summary>
public class UIMeshSpawner : Script
{
    /// <summary>It serves again after its life, so that a hail of hits allocates nothing.</summary>
    private protected sealed class QORParticle
    {
        /// <summary>In heights of the view; of each four vertices, the first two are the upper ones.</summary>
        public readonly UIMeshBuffer Shape = new();

        /// <summary>In the world; once added, on the screen from -0.5 to 0.5.</summary>
        public Vector3 Position;

        /// <summary>How far it drifts in its life, in widths and heights of the view.</summary>
        public Vector3 Direction;

        /// <summary>Over the life from 0 to 1, like the two gradients.</summary>
        public KeyCurve Size = null!;

        public ColourBand GradientTop = null!, GradientBottom = null!;
        public float LifeTime, Age;
        public int Number;

        public bool Expired => Age > LifeTime;

        public void AddTo(UIMeshBuffer buffer, Vector3 orthoScale)
        {
            var life = LifeTime > 0 ? Age / LifeTime : 1;
            var centre = orthoScale * (Position + Direction * life);
            var scale = Size.At(life) * orthoScale.Y;
            var bottom = GradientBottom.At(life);

            var first = buffer.MeshVertices.Count;
            var vertices = CollectionsMarshal.AsSpan(Shape.MeshVertices);
            buffer.Add(vertices, CollectionsMarshal.AsSpan(Shape.MeshUVs),
                CollectionsMarshal.AsSpan(Shape.MeshTriangles), GradientTop.At(life));
            for (var i = 0; i < vertices.Length; i++)
            {
                buffer.MeshVertices[first + i] = centre + vertices[i] * scale;
                if (i % 4 >= 2)
                    buffer.MeshColours[first + i] = bottom;
            }
        }
    }

    /// <summary>For how many quads room is made at the start.</summary>
    public int MaxVertices = 100;

    readonly List<QORParticle> particles = [];
    readonly Stack<QORParticle> spare = [];
    readonly UIMeshBuffer buffer = new();
    Mesh? mesh;
    int lastNumber;
    Camera? worldSpaceCamera;

    /// <summary>Width and height of the screen camera's view.</summary>
    Vector3 orthoScale;

    /// <summary>The orthographic camera that draws the mesh.</summary>
    public Camera? ScreenSpaceCamera { get; set; }

    protected override void OnStarted()
    {
        buffer.MakeRoom(MaxVertices);
        Host.GetOrAdd<MeshHolder>().SharedMesh = mesh = new Mesh { Dynamic = true };
    }

    protected override void OnDestroyed() => Destroy(mesh);

    public void SetOrthoScale()
    {
        if (ScreenSpaceCamera != null)
            orthoScale = new Vector3(ScreenSpaceCamera.Aspect, 1, 0) * (2 * ScreenSpaceCamera.OrthographicSize);
    }

    /// <returns>One without a shape. All else is still to be set.</returns>
    private protected QORParticle NewParticle()
    {
        var particle = spare.TryPop(out var used) ? used : new();
        particle.Shape.Cleared();
        particle.Age = 0;
        return particle;
    }

    /// <summary>Takes a particle away before its time.</summary>
    /// <param name="number">One that is gone already does no harm.</param>
    public void Remove(int number)
    {
        for (var i = particles.Count - 1; i >= 0; i--)
        {
            if (particles[i].Number == number)
                TakeBack(i);
        }
    }

    /// <summary>Without a world camera the particle is dropped.</summary>
    /// <returns>Its number, for <see cref="Remove"/>.</returns>
    private protected int AddParticle(QORParticle particle)
    {
        worldSpaceCamera = CameraManager.GetMainCamera();
        if (worldSpaceCamera == null)
            return 0;

        var onScreen = worldSpaceCamera.WorldToScreen(particle.Position).XY / worldSpaceCamera.PixelRect.Size;
        particle.Position = new(onScreen - new Vector2(0.5f), 0);
        particle.Number = ++lastNumber;
        particles.Add(particle);
        return particle.Number;
    }

    public void UpdateSystem()
    {
        if (particles.Count == 0)
            return;

        for (var i = particles.Count - 1; i >= 0; i--)
        {
            particles[i].Age += Clock.Delta;
            if (particles[i].Expired)
                TakeBack(i);
        }

        UpdateMesh();
    }

    public void UpdateMesh()
    {
        if (mesh == null)
            return;

        buffer.Cleared();
        for (var i = 0; worldSpaceCamera != null && i < particles.Count; i++)
            particles[i].AddTo(buffer, orthoScale);
        buffer.WriteTo(mesh);
    }

    void TakeBack(int index)
    {
        spare.Push(particles[index]);
        particles.RemoveAt(index);
    }
}
