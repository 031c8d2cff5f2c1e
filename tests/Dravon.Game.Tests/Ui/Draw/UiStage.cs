/*
 * Lets a test write UI elements as text and look at the meshes and materials built from them. The
 * constructor puts the text into a scene file in a temporary folder, loads it and steps once, so
 * the lookups work straight away. After a change a test calls Step before it looks again, and it
 * reads Problems itself, since Dispose does not check them.
 */
namespace Dravon.Game.Tests;

/// <summary>A headless loop with one screen-filling canvas that holds the given elements, laid out and built.</summary>
sealed class UiStage : IDisposable
{
    readonly TempFolder folder = new();
    readonly LogWatch log = new();
    readonly LoopSession loop;

    /// <param name="world">Objects beside the UI, below the same top object.</param>
    public UiStage(string elements = "", string world = "")
    {
        folder.Write("Stage.scene", $"""
            <Scene name="Stage">
              <Object name="Top">
                {world}
                <UIRoot name="Root" cameraUI="Camera: UI">
                  <Camera name="Camera: UI" cullingMask="8192" depth="1" />
                  <UICanvas name="Canvas">{elements}</UICanvas>
                </UIRoot>
              </Object>
            </Scene>
            """);
        loop = GameLoop.Headless(new() { Content = [Repository.Content, folder.Path] });
        _ = UIManager.Instance;
        Scene.Load("Stage");
        Step();
    }

    public IReadOnlyList<string> Problems => log.Problems;

    public void Step(int count = 1) => loop.Step(count);

    public T Get<T>(string name)
        where T : Component => SceneObject.Named("Top")!.Below<T>(name)!;

    public Material? MaterialOf(string name) => Get<MeshRenderer>(name).Alive?.SharedMaterial;

    /// <summary>
    /// Gives an empty array when there is no live mesh, which lets AreaOf return 0.
    /// </summary>
    public Vector3[] VerticesOf(string name) => MeshOf(name).Alive?.Vertices.ToArray() ?? [];

    public Mesh? MeshOf(string name) => Get<MeshHolder>(name).Alive?.SharedMesh;

    /// <summary>What the element's triangles cover, in square units.</summary>
    public float AreaOf(string name)
    {
        var points = VerticesOf(name);
        var corners = MeshOf(name).Alive?.Triangles().ToArray() ?? [];
        // The cross product of two edges is twice the triangle's area: edges of 2 and 2 at a right
        // angle give 4, halved to 2. Overlapping triangles count twice.
        return corners.Chunk(3).Sum(
            t => Vector3.Cross(points[t[1]] - points[t[0]], points[t[2]] - points[t[0]]).Length() / 2);
    }

    public void Dispose()
    {
        // The loop goes first, while the log and the content folder it was given still exist.
        loop.Dispose();
        log.Dispose();
        folder.Dispose();
    }
}
