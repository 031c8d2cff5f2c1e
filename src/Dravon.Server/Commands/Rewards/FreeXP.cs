namespace Dravon.Server;

/// <summary>Gives experience as the reward for a clip.</summary>
sealed class FreeXP : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (profile.UseClip(Commodities.XPClip))
            profile.Grant(profile.Data.Tunables.AdvertXPReward);
        else
            reply.Refuse(Refusals.NoClips);
    }
}
