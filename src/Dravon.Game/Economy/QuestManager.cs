namespace Dravon;

/// <summary>The quests, and which of them the player has done.</summary>
public sealed partial class QuestManager : MonoSingletonAuto<QuestManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("Quests.JSON", _ => { });

    public Item? FindCurrentQuest() => null;

    /// <summary>One quest.</summary>
    public sealed class Item
    {
        public bool CriteriaMet() => false;
    }
}
