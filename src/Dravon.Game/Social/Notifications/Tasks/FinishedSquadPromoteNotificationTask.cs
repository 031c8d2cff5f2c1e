/*
 * Schedules a reminder for each squad card with a promotion timer of at least ten seconds; cards
 * without a squad definition are passed over.
 */
namespace Dravon;

/// <summary>Tells of a member of the squad whose promotion is through.</summary>
public sealed class FinishedSquadPromoteNotificationTask() : QORNotificationTask(PushNotifType.PromotionAlerts)
{
    public override void Schedule(QORNotificationManager manager)
    {
        foreach (var (card, seconds) in Running(Profile.SquadCards))
        {
            if (CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(card.FID) is not { } member)
                continue;

            var name = CardDefinitionManager.FullNameOf(member);
            // The definition still has the old rank, so a member of rank 2 is announced with
            // RANKNAME_3.
            var body = TextManager.Msg(
                "NOTIF_FinishFirstSquadPromote_Body",
                ("<NAME>", name), ("<RANK>", TextManager.Msg($"RANKNAME_{member.Rank + 1}")));
            Remind(
                manager, $"SquadMemberPromote-{member.BaseID}", seconds, "SQUAD_MemberPromoted", body, localised: true);
        }
    }
}
