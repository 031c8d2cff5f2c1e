namespace Dravon;

/// <summary>The chain of quests, and which of them the player has collected.</summary>
public sealed partial class QuestManager : MonoSingletonAuto<QuestManager>
{
    const int SelfTaughtLevel = 2;

    QuestItem[] questList = [];

    /// <summary>A guide tells of the quests; who grows without listening to one finds them too.</summary>
    public static bool IsIntroduced => Lesson.Quests.IsLearnt
        || ProfileManager.Instance.GetHQLevel() >= SelfTaughtLevel;

    public static bool AnyCollected => Collected.Length > 0;

    static string[] Collected => ProfileManager.Instance.CachedCard(QuestItem.Logbook)?.Collection ?? [];

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestRecords<DataList<QuestItem>>(
            QuestItem.FileName, file => questList = file.Data);

    /// <summary>The first that is visible and not yet collected; null at the end of the chain.</summary>
    public QuestItem? FindCurrentQuest() => Array.Find(questList, static quest =>
        !Collected.Contains(quest.UID)
        && (quest.Visibility.Length == 0 || ProfileManager.Instance.EvaluateExpressionBool(quest.Visibility)));

    /// <summary>A quest that does not exist counts as collected.</summary>
    public bool QuestCollected(string uid) => Find(uid) == null || Collected.Contains(uid);

    public string[]? GetReward(string uid) => Find(uid)?.Reward;

    QuestItem? Find(string uid) => Array.Find(questList, quest => quest.UID == uid);
}

/// <summary>A quest as this player stands to it.</summary>
public static class QuestItemExtensions
{
    extension(QuestItem quest)
    {
        public bool CriteriaMet() => ProfileManager.Instance.EvaluateExpressionBool(quest.Criteria);
    }
}
