namespace Dravon.Server;

/// <summary>Makes searches for a captain free until the next raid ends, as the reward for a clip.</summary>
sealed class FreePvPSpin : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var boost = profile.State<LootBoost>();
        if (!boost.SearchesAreFree && !profile.UseClip(Commodities.SearchClip))
            reply.Refuse(Refusals.NoClips);
        else
            boost.SearchesAreFree = true;
    }
}
