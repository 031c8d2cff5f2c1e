namespace Dravon;

/// <summary>The shell of the game.</summary>
public static partial class GameFlow
{
    public static Steps GameShell()
    {
        GameFlowController.Instance.OnGameShellRestart();
        yield return GameFlowController.Instance.Run(
            GlobalSceneData.LoadGlobalScenes(GameFlowController.Instance.GlobalScenesPrefab));
    }
}
