namespace Dravon.Server;

/// <summary>The player has looked at a captain's island and thought better of it.</summary>
sealed class PvPAttackExit : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) => Rivalry.CallOff(profile);
}
