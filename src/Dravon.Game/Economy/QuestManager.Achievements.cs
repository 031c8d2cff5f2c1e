/*
 * Quest achievements reach the game services by two routes. TryUnlockQuestAchievement reports a
 * single quest at once, while TryCheckMissingQuestAchievements starts CatchUp, a walk over the
 * whole collected list that skips what the services already hold as complete. The walk starts only
 * when no other walk runs and no single report is still unanswered.
 */
namespace Dravon;

// Tells the platform's game services of collected quests, also of those collected while nobody was signed in.
public sealed partial class QuestManager
{
    /// <summary>How many of the collected quests have been gone through.</summary>
    const string CheckedKey = "QuestLen";

    const float SecondsBetweenReports = 2;

    bool isCheckingMissingQuestAchievements;
    int unlockingQuestAchievementCount;

    /// <summary>In the order of their quests.</summary>
    public IEnumerable<string> Achievements => questList.Select(quest => quest.Achievement).Where(id => id.Length > 0);

    static QORVessaSocialHelper? Services =>
        QORVessaSocialHelper.Instance.Alive is { UsesAchievements: true } services ? services : null;

    public void TryUnlockQuestAchievement(QuestItem? quest)
    {
        if (quest is not { Achievement.Length: > 0 } || Services.Alive is not { } services)
            return;

        // Counted before the call, so that an answer given at once still brings the count back. A
        // failure lowers it too and is left for CatchUp.
        unlockingQuestAchievementCount++;
        services.UnlockAchievement(quest.Achievement, _ => unlockingQuestAchievementCount--);
    }

    public void TryCheckMissingQuestAchievements()
    {
        // Compared for inequality, so a list that has become shorter starts a walk as well.
        if (Services.Alive is { IsSigningIn: false, IsUserAuthenticated: true } services
            && !isCheckingMissingQuestAchievements && unlockingQuestAchievementCount == 0
            && ProfileManager.Instance.IsProfileSecuredAgainstCurrentSocialAccount()
            && Collected is [_, ..] collected && PlayerPrefsHelper.ReadInt(CheckedKey) != collected.Length)
            Run(CatchUp(services, [.. collected]));
    }

    Steps CatchUp(QORVessaSocialHelper services, string[] collected)
    {
        isCheckingMissingQuestAchievements = true;
        var player = (ProfileManager.Instance.AdminID, services.GetUserID());
        // Ends as the number of quests passed without a break. If the third of 5 fails, 2 is
        // stored; as 2 differs from 5, a later check walks again from the first.
        var index = 0;
        for (; index < collected.Length; index++)
        {
            if (Find(collected[index]) is { Achievement: { Length: > 0 } id } && !services.IsAchievementComplete(id))
            {
                bool? unlocked = null;
                services.UnlockAchievement(id, success => unlocked = success);
                yield return Wait.While(() => unlocked == null);
                if (unlocked == false)
                    break;

                yield return Wait.Seconds(SecondsBetweenReports);
            }

            yield return Wait.Frame;
            // The waits above give time to sign out or change profile, so both ids are compared
            // again before the next quest.
            if (!services.IsUserAuthenticated || player != (ProfileManager.Instance.AdminID, services.GetUserID()))
                break;
        }

        // The setting is the profile's: another player must not inherit this one's count.
        if (player.AdminID == ProfileManager.Instance.AdminID)
            PlayerPrefsHelper.WriteInt(CheckedKey, index);

        isCheckingMissingQuestAchievements = false;
    }
}
