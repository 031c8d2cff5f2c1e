namespace Dravon.Server;

/// <summary>Parts the profile from its platform account.</summary>
sealed class DebugResetGameCentre : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) => profile.Account = null;
}
