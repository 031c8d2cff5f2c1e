namespace Dravon;

/// <summary>Knows the destructible scenes below it.</summary>
public sealed class DestructibleController : Script
{
    public const string StaticRootName = "staticRoot", TransformRootName = "transformRoot";

    public int ActiveSceneIndex;

    DestructibleScene[] destructibleScenes = [];

    public DestructibleScene? ActiveScene => destructibleScenes.ElementAtOrDefault(ActiveSceneIndex);

    protected override void OnStarted() => EnumerateScenes();

    public void EnumerateScenes() => destructibleScenes = Host.AllBelow<DestructibleScene>();
}
