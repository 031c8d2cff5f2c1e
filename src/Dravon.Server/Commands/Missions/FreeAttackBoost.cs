namespace Dravon.Server;

/// <summary>Raises the loot of the next raid as the reward for a clip.</summary>
sealed class FreeAttackBoost : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        // A client forgets its boost when it restarts. The second clip then brings nothing new, and so does not count.
        var boost = profile.State<LootBoost>();
        if (!boost.ClipWatched && !profile.UseClip(Commodities.LootClip))
            reply.Refuse(Refusals.NoClips);
        else
            boost.ClipWatched = true;
    }
}
