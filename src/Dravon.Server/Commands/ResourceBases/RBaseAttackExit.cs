namespace Dravon.Server;

/// <summary>The player has looked at a resource base and thought better of it.</summary>
sealed class RBaseAttackExit : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var bases = profile.State<ResourceBases>();
        (bases.Attacked, bases.AttackStarted) = (null, false);
    }
}
