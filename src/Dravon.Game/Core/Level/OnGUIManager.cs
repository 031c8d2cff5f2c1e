namespace Dravon;

/// <summary>Lets debugging aids paint over the finished picture.</summary>
public sealed class OnGUIManager : MonoSingletonAuto<OnGUIManager>
{
    public delegate void PerformOnGUIDelegate();

    public bool DebugEnable = true;

    readonly List<PerformOnGUIDelegate> delegateList = [];

    /// <summary>What a pass walks, so that a callback may add and remove callbacks.</summary>
    readonly List<PerformOnGUIDelegate> delegateListTempClone = [];

    public static void Add(PerformOnGUIDelegate del) => Instance.delegateList.AddUnique(del);

    public static void Remove(PerformOnGUIDelegate del)
    {
        if (ValidInstance)
            Instance.delegateList.Remove(del);
    }

    protected override void OnLateStep()
    {
        if (DebugEnable && delegateList.Count > 0)
            Run(PerformOnGUI());
    }

    Steps PerformOnGUI()
    {
        yield return Wait.EndOfFrame;
        delegateListTempClone.Clear();
        delegateListTempClone.AddRange(delegateList);
        foreach (var del in delegateListTempClone)
            del();
    }
}
