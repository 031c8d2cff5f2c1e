namespace Dravon;

/// <summary>The chain of quests, and which of them the player has collected.</summary>
public sealed partial class QuestManager : MonoSingletonAuto<QuestManager>
{
    Item[] questList = [];

    static string[] Collected => ProfileManager.Instance.CachedCard("miscQuest")?.Collection ?? [];

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestRecords<ListItem>("Quests.JSON", file => questList = file.Data);

    /// <summary>The first that is visible and not yet collected; null at the end of the chain.</summary>
    public Item? FindCurrentQuest() => Array.Find(questList, static quest =>
        !Collected.Contains(quest.UID)
        && (quest.Visibility.Length == 0 || ProfileManager.Instance.EvaluateExpressionBool(quest.Visibility)));

    /// <summary>A quest that does not exist counts as collected.</summary>
    public bool QuestCollected(string uid) => Find(uid) == null || Collected.Contains(uid);

    public string[]? GetReward(string uid) => Find(uid)?.Reward;

    Item? Find(string uid) => Array.Find(questList, quest => quest.UID == uid);

    /// <summary>One quest.</summary>
    public sealed class Item
    {
        public string UID = "";

        /// <summary>The condition under which it is shown; empty for always.</summary>
        public string Visibility = "";

        /// <summary>The condition that completes it.</summary>
        public string Criteria = "";

        public string[] Reward = [];

        /// <summary>Where its button takes the player while it is open.</summary>
        public string[] Helper = [];

        /// <summary>The platform's achievement that comes with it, if any.</summary>
        public string Achievement = "";

        public bool CriteriaMet() => ProfileManager.Instance.EvaluateExpressionBool(Criteria);
    }

    sealed class ListItem : DataList<Item>;
}
