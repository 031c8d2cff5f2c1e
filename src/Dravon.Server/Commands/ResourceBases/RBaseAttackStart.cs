namespace Dravon.Server;

/// <summary>The squad sets out against the resource base that the player has been looking at.</summary>
sealed class RBaseAttackStart : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var bases = profile.State<ResourceBases>();
        if (bases.Attacked == null)
            reply.Refuse("no base chosen");
        else
            bases.AttackStarted = true;
    }
}
