namespace Dravon.Server;

/// <summary>Shows the player the island of a captain who has raided theirs.</summary>
/// <remarks>Each raid can be answered once. That counts from the moment in which the squad sets out.</remarks>
sealed class PvPRevengeEnemy : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var log = profile.BattleLog;
        var raid = log.Find(entry => !entry.Attack && entry.TimeStamp?.WireText == request.Strs.FirstOrDefault());
        if (raid is not { Revenged: false } || profile.World.Find(raid.ProfileID) is not { } raider
            || Rivalry.AreComrades(raider, profile))
        {
            reply.Refuse("Can't revenge");
            return;
        }

        if (Rivalry.ShieldOf(raider, profile) is { } shieldEnd)
        {
            reply.Refuse($"Can't revenge, shielded={new ServerTime(shieldEnd).WireText}");
            return;
        }

        reply.Answer(profile.State<Rivalry>().Offer(raider, profile, avenged: raid.TimeStamp!.WireText));
    }
}
