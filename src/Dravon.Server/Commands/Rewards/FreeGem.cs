namespace Dravon.Server;

/// <summary>Gives a gem as the reward for a clip.</summary>
sealed class FreeGem : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (profile.UseClip(Commodities.GemClip))
            profile.Grant([profile.Data.Tunables.WatchAdvertReward]);
        else
            reply.Refuse(Refusals.NoClips);
    }
}
