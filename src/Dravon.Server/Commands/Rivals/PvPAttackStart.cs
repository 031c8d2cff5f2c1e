namespace Dravon.Server;

/// <summary>The squad sets out against the captain in view. Who attacks gives up their shield.</summary>
sealed class PvPAttackStart : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var rivalry = profile.State<Rivalry>();
        if (rivalry.Enemy == null)
        {
            reply.Refuse("no enemy chosen");
            return;
        }

        rivalry.Pier = request.Ints is [var pier] ? pier : null;
        (rivalry.AttackStarted, profile.Troops.ShieldUntil) = (true, null);
        profile.BattleLog.Find(raid => !raid.Attack && raid.TimeStamp?.WireText == rivalry.Avenged)?.Revenged = true;
    }
}
