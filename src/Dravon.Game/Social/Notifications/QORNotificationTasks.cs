/*
 * Adds one instance of each rule to the notification manager when the script starts; the manager
 * calls them afterwards. The order of the calls matters, because a handler may keep only the
 * soonest few notifications and settle ties by who came first.
 */
namespace Dravon;

/// <summary>Gives the notification manager its rules.</summary>
public sealed class QORNotificationTasks : Script
{
    protected override void OnStarted() => InstallTasks();

    /// <summary>
    /// Prefers the living singleton and falls back on the manager attached to the same host.
    /// </summary>
    QORNotificationManager? GetQORNotificationManager() =>
        QORNotificationManager.Instance.Alive ?? Host.Get<QORNotificationManager>();

    void InstallTasks()
    {
        // Without a living manager no rule is installed.
        if (GetQORNotificationManager().Alive is not { } manager)
            return;

        // Of notifications that are due at the same moment, the earlier task's goes first.
        manager.AddTask(new PushLoginRewardNotificationTask());
        manager.AddTask(new RetentionPullNotificationTask());
        manager.AddTask(new RewardBargeReadyNotificationTask());
        manager.AddTask(new PvPShieldOutNotificationTask());
        manager.AddTask(new FreeGachaNotificationTask());
        manager.AddTask(new NotPlayedRecentlyNotificationTask());
        manager.AddTask(new FinishedBuildingNotificationTask());
        manager.AddTask(new FinishedSquadPromoteNotificationTask());
        // One class serves both research lists, so it is added once for each.
        manager.AddTask(new FinishedResearchNotificationTask(FinishedResearchNotificationTask.ResearchType.WarFactory));
        manager.AddTask(new FinishedResearchNotificationTask(FinishedResearchNotificationTask.ResearchType.HQTroops));
        manager.AddTask(new QuestEventNotificationTask());
    }
}
