namespace Dravon;

/// <summary>A stage that sends one wave after the other, until none of its nodes has anything left.</summary>
public sealed class ActionSceneRecycler : ActionScene
{
    /// <summary>The next wave comes when only so many of this one stand.</summary>
    public int MinElementsActive;

    readonly Stack<int> minElementsActiveStack = [];
    int numElementsCompleted, numElementsFinalised;

    public override void PoolObject_OnDestroy()
    {
        base.PoolObject_OnDestroy();
        numElementsCompleted = numElementsFinalised = 0;
        while (minElementsActiveStack.Count > 0)
            PopMinimumElementsActive();
    }

    public override void OnChildElementComplete()
    {
        if (++numElementsCompleted < ChildElements.Count - numElementsFinalised - Math.Max(MinElementsActive, 0))
            return;

        numElementsCompleted = 0;
        foreach (var element in ChildElements)
            element.ElementEnabled = true;
    }

    public override void OnChildElementComplete(bool canRecycle)
    {
        OnChildElementComplete();
        if (!canRecycle && ++numElementsFinalised == ChildElements.Count)
            OnComplete();
    }

    public void PushMinimumElementsActive(int value)
    {
        minElementsActiveStack.Push(MinElementsActive);
        MinElementsActive = value;
    }

    public void PopMinimumElementsActive()
    {
        if (minElementsActiveStack.TryPop(out var before))
            MinElementsActive = before;
    }
}
