namespace Dravon;

/// <summary>Loads, shows and unloads single scenes.</summary>
public static class SceneHelper
{
    /// <summary>Loads nothing if an active object bears the scene's name already.</summary>
    public static Steps LoadSceneAdditive(string sceneName)
    {
        var scenes = SceneManager.Instance;
        if (scenes.LoadInFlight(sceneName) != null || SceneObject.Named(sceneName) == null)
            yield return scenes.LoadScene(sceneName);
    }

    /// <returns>Whether it was loaded.</returns>
    public static bool UnloadScene(string sceneName) => Scene.Unload(sceneName);

    /// <param name="activateDisabledRoots">Whether those marked <see cref="DisabledOnLoad"/> go on too.</param>
    internal static void ActivateRoots(List<SceneObject> roots, bool state, bool activateDisabledRoots)
    {
        foreach (var root in roots)
        {
            if (root != null && (!state || activateDisabledRoots || root.Get<DisabledOnLoad>() == null))
                root.Active = state;
        }
    }
}
