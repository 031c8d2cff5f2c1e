namespace Dravon;

/// <summary>A counting stage that begins with one of its own stages, chosen by chance, or with all.</summary>
public class ActionSceneRandomiser : ActionSceneCounter
{
    /// <summary>-1 leaves it to chance.</summary>
    public int DebugForceSelection = -1;

    public bool ActivateAllChildren;

    public override void EnableScene()
    {
        Host.Active = true;
        if (!ActivateAllChildren)
        {
            EnableRandomChildScene(DebugForceSelection);
            return;
        }

        foreach (var scene in ChildScenes.Where(scene => !scene.Complete))
            scene.EnableScene();
    }
}
