/*
 * Goes through the configured research list for its type, finds the player's card for each entry
 * and schedules a reminder for the end of a running timer.
 */
namespace Dravon;

/// <summary>Tells of finished research, on machines or on troops.</summary>
public sealed class FinishedResearchNotificationTask(FinishedResearchNotificationTask.ResearchType researchType)
    : QORNotificationTask(PushNotifType.ResearchAlerts)
{
    public enum ResearchType { WarFactory, HQTroops }

    public override void Schedule(QORNotificationManager manager)
    {
        // Only the part before the first underscore counts, so "Tank_3" looks for any card whose
        // ID starts with "Tank", whatever its level.
        foreach (var baseID in GetResearchCardIDs().Select(id => id.Split('_')[0]))
        {
            var owned =
                Array.Find(Profile.AttributeCards, card => card.FID.StartsWith(baseID, StringComparison.Ordinal));
            // Running yields nothing for a card not owned or due in under ten seconds, so this one
            // pattern covers both.
            if (Running([owned]).ToArray() is not [var (card, seconds)]
                || CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(card.FID) is not { } research)
                continue;

            var body = TextManager.Msg(
                "NOTIF_ResearchComplete_Body",
                ("<NAME>", CardDefinitionManager.TitleOf(baseID)), ("<LEVEL>", research.Level + 1));
            Remind(manager, $"Researched-{card.FID}", seconds, "RESEARCH_Finished", body, localised: true);
        }
    }

    string[] GetResearchCardIDs() =>
        researchType == ResearchType.HQTroops ? Tunables.TroopDonateList : Tunables.WarFactroyResearchList;
}
