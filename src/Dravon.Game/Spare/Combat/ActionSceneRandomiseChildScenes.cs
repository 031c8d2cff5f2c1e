namespace Dravon;

/// <summary>A stage that runs its own stages in an order drawn by chance.</summary>
public sealed class ActionSceneRandomiseChildScenes : ActionScene
{
    public override void EnableScene()
    {
        Host.Active = true;
        EnableRandomChildScene();
    }

    public override void OnChildElementComplete()
    {
        if (AllElementsComplete())
            OnComplete();
        else
            EnableRandomChildScene();
    }
}
