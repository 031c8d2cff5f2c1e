namespace Dravon.Server;

/// <summary>Gives what has been washed ashore. Slot 0 is then empty; in slot 1 the next of the round is on its way.</summary>
sealed class ConstantReward : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var (record, round) = (profile.Record, profile.Data.ConstantRewards);
        var (index, due) = request.Ints switch
        {
            [0] => (record.InitialRewardIndex, record.InitialRewardTime),
            [1] => (record.ConstantRewardIndex, record.ConstantRewardTime),
            _ => (-1, null),
        };
        if (!profile.Data.Tunables.ConstantRewardsActive || due?.Time > profile.Now
            || round.ElementAtOrDefault(index) is not { } gift)
        {
            reply.Refuse("nothing has come ashore");
            return;
        }

        reply.Reveal(profile, gift.Rewards.Select(profile.SizedGift));
        if (request.Ints is [0])
        {
            record.InitialRewardIndex = -1;
            return;
        }

        record.ConstantRewardIndex = (index + 1) % round.Length;
        record.ConstantRewardTime = new ServerTime(profile.Now.AddSeconds(round[record.ConstantRewardIndex].Duration));
    }
}
