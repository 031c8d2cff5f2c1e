namespace Dravon.Server;

/// <summary>The player leaves their resource base.</summary>
sealed class RBaseExit : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        profile.State<ResourceBases>().Entered = null;
}
