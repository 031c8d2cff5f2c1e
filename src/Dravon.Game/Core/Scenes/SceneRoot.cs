namespace Dravon;

/// <summary>Marks the top-level object by which a scene is shown and hidden. It bears the scene's name.</summary>
public class SceneRoot : Script
{
    /// <summary>The name under which a <see cref="SceneCollection"/> knows the scene.</summary>
    public string SceneRootName = "";

    /// <summary>A collection counts as loaded only once all of these answer true.</summary>
    public event Func<bool>? ReadyTests;

    public bool IsSceneReady()
    {
        foreach (var test in Delegate.EnumerateInvocationList(ReadyTests))
        {
            if (!test())
                return false;
        }

        return true;
    }

    public List<ISceneRoot> GetSceneInterfaceComponents() => [.. Host.GetAll<ISceneRoot>()];
}
