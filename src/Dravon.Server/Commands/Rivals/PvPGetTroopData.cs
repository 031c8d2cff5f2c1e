namespace Dravon.Server;

/// <summary>Sends the troops in the headquarters and the shield, changed or not.</summary>
sealed class PvPGetTroopData : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        reply.Send(MetaMessageResponseID.ResponseTroops, profile.Troops);
}
