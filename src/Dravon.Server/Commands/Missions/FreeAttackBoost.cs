namespace Dravon.Server;

/// <summary>Raises the loot of the next raid as the reward for a clip.</summary>
sealed class FreeAttackBoost : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (!profile.EarnByClip(Commodities.LootClip))
            reply.Refuse(Refusals.NoClips);
    }
}
