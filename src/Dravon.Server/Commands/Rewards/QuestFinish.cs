namespace Dravon.Server;

/// <summary>Pays for a quest that is done, once. A quest need not be the one on show: some are never listed.</summary>
sealed class QuestFinish : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var logbook = profile.Card(QuestItem.Logbook);
        if (Array.Find(profile.Data.Quests, listed => listed.UID == request.Strs.FirstOrDefault()) is not { } quest
            || !profile.Context.Criteria.Holds(quest.Criteria))
        {
            reply.Refuse(Refusals.Locked);
        }
        else if (logbook.Collection?.Contains(quest.UID) == true)
        {
            reply.Refuse("collected already");
        }
        else
        {
            logbook.Collection = [.. logbook.Collection ?? [], quest.UID];
            reply.Reveal(profile, quest.Reward);
        }
    }
}
