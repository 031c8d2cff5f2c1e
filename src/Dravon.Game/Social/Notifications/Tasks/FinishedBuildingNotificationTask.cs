/*
 * Schedules one reminder for each building card whose timer has at least ten seconds left, due
 * when that timer ends.
 */
namespace Dravon;

/// <summary>Tells of a building that is finished.</summary>
public sealed class FinishedBuildingNotificationTask() : QORNotificationTask(PushNotifType.BuildingAlerts)
{
    public override void Schedule(QORNotificationManager manager)
    {
        foreach (var (card, seconds) in Running(Profile.BuildingCards))
        {
            if (BuildingCardDefinition.Definition(card) is not { } definition)
                continue;

            // The card's definition still has the old level, so one is added: 0 becomes 1, which
            // selects the text for a first build.
            var (name, level) = (TextManager.Msg(definition.Name), definition.Level + 1);
            var body = TextManager.Msg(
                level == 1 ? "NOTIF_FinishFirstBuild_Body" : "NOTIF_FinishUpgradeBuild_Body",
                ("<NAME>", name), ("<LEVEL>", level));
            Remind(manager, $"BuildComplete-{name}", seconds, "BUILDING_UpgradeFinished", body, localised: true);
        }
    }
}
