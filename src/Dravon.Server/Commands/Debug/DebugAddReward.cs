namespace Dravon.Server;

/// <summary>Gives whatever the reward texts name. Only a server that allows debug commands knows it.</summary>
sealed class DebugAddReward : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) => profile.Grant(request.Strs);
}
