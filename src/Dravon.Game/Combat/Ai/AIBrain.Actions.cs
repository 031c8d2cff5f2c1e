namespace Dravon;

// How a brain comes by its actions, and exchanges them.
public sealed partial class AIBrain
{
    readonly List<AIMultiAction> multiActions = [];
    int previousMultiActionIndex = -1;

    /// <summary>The AI string in force.</summary>
    public string ActionString { get; private set; } = "";

    public IReadOnlyList<AIMultiAction> MultiActions => multiActions;

    public int MultiActionIndex { get; private set; } = -1;

    /// <summary>The name of the multi-action in force.</summary>
    public string ActiveMultiAction { get; private set; } = "NONE";

    /// <summary>Applies the node's own string as it stands, or else one of the card's alternatives.</summary>
    public void SetAIActionFromSpawnNode(EnemyBaseSpawn? spawn, EnemyCard? card)
    {
        if (spawn == null)
            return;

        if (spawn.AiActionOverride)
            InitialiseActions(spawn.AiActions);
        else if (card?.ExpandedAIStrings is { Count: > 0 } choices)
            InitialiseActions(choices[Rng.Range(0, choices.Count)]);
    }

    /// <summary>
    /// Adds the string's actions to those that the brain has. One that it has already is set up anew.
    /// </summary>
    public void InitialiseActions(string aiString)
    {
        SetEnemyType();
        OkToHitReact = true;
        foreach (var parsed in AIBrainManager.Instance.GetCachedActionParameters(aiString, addToCache: true))
        {
            if (FindAIAction(parsed.ActionTypeKey) is not { } action)
            {
                action = (AIAction)Activator.CreateInstance(parsed.ActionType)!;
                RegisterAIAction(parsed.ActionTypeKey, action);
            }

            foreach (var setting in parsed.ActionParameters)
                setting.SetInstanceParameter(action);
            action.InitialiseAction();
        }

        ActiveAction = null;
        backgroundActions.Clear();
        ActionString = aiString;
        Get<EnemyBaseController>().Alive?.SetRender(true);
        for (var i = 0; i < actionListValues.Count; i++)
            actionListValues[i].LateInit();
        PreviousAIString = aiString;
    }

    /// <summary>Replaces all actions by those of the string.</summary>
    public void SetAIActions(string aiString)
    {
        ActionString = aiString;
        SetupOwnerInfo();
        ClearOutActions();
        InitialiseActions(aiString);
    }

    public void ClearOutActions()
    {
        for (var i = 0; i < actionListValues.Count; i++)
            actionListValues[i].OnRemove();
        ActionList.Clear();
        actionListValues.Clear();
    }

    /// <returns>False if the key is taken.</returns>
    public bool RegisterAIAction(string actionKey, AIAction newAction)
    {
        if (!ActionList.TryAdd(actionKey, newAction))
            return false;

        newAction.SetActionOwnerBrain(this);
        actionListValues.Add(newAction);
        return true;
    }

    public AIAction? FindAIAction(string actionKey) => ActionList.GetValueOrDefault(actionKey);

    /// <summary>Frees the key in the next step.</summary>
    public void RemoveAction(string actionName) => FindAIAction(actionName)?.RemoveMeFromBrain = true;

    /// <summary>Keeps an AI string to switch to. Of its alternatives only the first counts.</summary>
    public void AddMultiActionString(string name, string actionString)
    {
        List<string> decoded = [actionString];
        AIBrainManager.Instance.DecodeAIStrings(decoded);
        multiActions.Add(new AIMultiAction(name, decoded.FirstOrDefault("")));
    }

    /// <param name="newIndex">One past the last is the first again.</param>
    /// <param name="forceChange">Switches inside the call, not only in the next step.</param>
    public void SetMultiActionIndex(int newIndex, bool forceChange)
    {
        MultiActionIndex = newIndex < multiActions.Count ? newIndex : 0;
        if (forceChange)
            ApplyMultiAction();
    }

    void MonitorMultiAction()
    {
        if (MultiActionIndex == previousMultiActionIndex)
            return;

        ApplyMultiAction();
        previousMultiActionIndex = MultiActionIndex;
    }

    void ApplyMultiAction()
    {
        if (multiActions.ElementAtOrDefault(MultiActionIndex) is not { } next)
            return;

        PreviousAIString = next.ActionString;
        SetAIActions(next.ActionString);
        ActiveMultiAction = next.MultiActionName;
    }

    void CleanUpActions()
    {
        for (var i = ActionList.Count - 1; i >= 0; i--)
        {
            if (ActionList.GetAt(i).Value.RemoveMeFromBrain)
                ActionList.RemoveAt(i);
        }
    }
}

/// <summary>One of the AI strings between which a brain can switch.</summary>
public sealed record AIMultiAction(string MultiActionName, string ActionString);
