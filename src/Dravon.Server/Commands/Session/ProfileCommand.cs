using static Dravon.Cards.MetaMessageResponseID;

namespace Dravon.Server;

/// <summary>
/// Sends all that the client keeps of a player. No other command fetches the cards or the battle log.
/// </summary>
sealed class ProfileCommand : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        PvPAttackEnd3.GiveUp(profile); // a game that boots has no squad at sea
        Rivalry.CallOff(profile);
        reply.Resend(profile.Cards.Select(card => card.IID));
        reply.Send(ResponseProfile, profile.Record);
        reply.Send(ResponseTroops, profile.Troops);
        reply.Send(ResponseBattleLog, profile.BattleLog);
        foreach (var stat in profile.MissionStats)
            reply.Send(ResponseMetaMissionStats, stat);
    }
}
