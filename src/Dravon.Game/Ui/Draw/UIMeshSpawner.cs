namespace Dravon;

/// <summary>
/// One mesh of short-lived particles that start over a point of the world and then drift across the screen.
/// </summary>
public class UIMeshSpawner : Script
{
    /// <param name="vertices">In heights of the view; of each four, the first two are the upper ones.</param>
    /// <param name="size">Over the life from 0 to 1, like the two gradients.</param>
    /// <param name="direction">How far it drifts in its life, in widths and heights of the view.</param>
    public sealed class QORParticle(
        Vector3 position,
        Vector3[] vertices,
        Vector2[] uv,
        int[] triangles,
        KeyCurve size,
        Vector3 direction,
        ColourBand gradientTop,
        ColourBand gradientBottom,
        float lifeTime)
    {
        /// <summary>In the world; once added, on the screen from -0.5 to 0.5.</summary>
        public Vector3 Position = position;

        public float Age;

        public bool Expired => Age > lifeTime;

        internal void AddTo(UIMeshBuffer buffer, Vector3 orthoScale)
        {
            var life = lifeTime > 0 ? Age / lifeTime : 1;
            var centre = orthoScale * (Position + direction * life);
            var scale = size.At(life) * orthoScale.Y;
            var bottom = gradientBottom.At(life);

            var first = buffer.MeshVertices.Count;
            buffer.Add(vertices, uv, triangles, gradientTop.At(life));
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
    readonly UIMeshBuffer buffer = new();
    Mesh? mesh;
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

    /// <summary>Without a world camera the particle is dropped.</summary>
    public void AddParticle(QORParticle particle)
    {
        worldSpaceCamera = CameraManager.GetMainCamera();
        if (worldSpaceCamera == null)
            return;

        var onScreen = worldSpaceCamera.WorldToScreen(particle.Position).XY / worldSpaceCamera.PixelRect.Size;
        particle.Position = new(onScreen - new Vector2(0.5f), 0);
        particles.Add(particle);
    }

    public void UpdateSystem()
    {
        if (particles.Count == 0)
            return;

        foreach (var particle in particles)
            particle.Age += Clock.Delta;
        particles.RemoveAll(static particle => particle.Expired);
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
}
