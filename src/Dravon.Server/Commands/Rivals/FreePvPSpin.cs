namespace Dravon.Server;

/// <summary>Makes searches for a captain free until one has led to a raid, as the reward for a clip.</summary>
sealed class FreePvPSpin : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (!profile.EarnByClip(Commodities.SearchClip))
            reply.Refuse(Refusals.NoClips);
    }
}
