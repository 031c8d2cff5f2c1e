namespace Dravon;

/// <summary>The calendar of timed events, with their quests and prizes.</summary>
public sealed partial class QuestEventManager : MonoSingletonAuto<QuestEventManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("Events.JSON", _ => { });
}
