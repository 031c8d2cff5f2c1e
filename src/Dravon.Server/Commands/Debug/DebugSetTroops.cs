namespace Dravon.Server;

/// <summary>Replaces the troops in the headquarters: one for each time that a kind is named.</summary>
class DebugSetTroops : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        (profile.Troops.Troops, profile.Troops.TroopCount) = MetaTroops.Count(request.Strs);
}

/// <summary>Names no troops, and so leaves none.</summary>
sealed class DebugEmptyTroops : DebugSetTroops;
