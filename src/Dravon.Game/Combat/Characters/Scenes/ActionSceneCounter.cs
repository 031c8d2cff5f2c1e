namespace Dravon;

/// <summary>A stage that is complete after so many kills or other completions, wherever they come from.</summary>
public class ActionSceneCounter : ActionScene
{
    public int NumCompletionsRequired;

    int numComplete;

    public int NumCompletionsRemaining() => NumCompletionsRequired - numComplete;

    public override void PoolObject_OnDestroy()
    {
        base.PoolObject_OnDestroy();
        numComplete = 0;
    }

    public override void OnChildElementComplete()
    {
        if (++numComplete < NumCompletionsRequired)
            ActivateNextChildScene();
        else
            OnComplete();
    }
}
