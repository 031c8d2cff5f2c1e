namespace Dravon;

/// <summary>A point of a path at which something happens to whoever arrives.</summary>
public sealed class AIPathNode : Script
{
    public enum ReachedMessage
    {
        None,
        RemoveCharacter,
        AlertCharacter,
        BossEscapes,
    }

    /// <summary>Only these characters set it off; everybody, if there are none.</summary>
    public List<SceneObject> Messagers = [];

    [AlsoNamed("reachedMessage")] public ReachedMessage Message;
    public List<ReachedMessage> ReachedMessages = [];

    protected override void OnStarted()
    {
        if (Message != ReachedMessage.None)
            ReachedMessages.AddUnique(Message);
    }

    public void PathNodeReached(SceneObject whoReachedMe)
    {
        if (Messagers.Count > 0 && !Messagers.Contains(whoReachedMe))
            return;

        foreach (var message in ReachedMessages)
        {
            if (message == ReachedMessage.RemoveCharacter)
                whoReachedMe.Get<AIBrain>().Alive?.HandleRemoval();
            else if (message == ReachedMessage.BossEscapes)
                MissionManager.Instance.ForceBossTimeLimitUp();
        }
    }
}

/// <summary>Marks an object as a point that characters walk to.</summary>
public sealed class AIPoint_DebugRender : Script;
