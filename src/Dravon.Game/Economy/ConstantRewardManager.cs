namespace Dravon;

/// <summary>The gifts that come by the clock: slot 0 holds the first one, slot 1 those that recur.</summary>
public sealed class ConstantRewardManager : MonoSingletonAuto<ConstantRewardManager>
{
    public const int Slots = 2;

    const int Empty = -1;

    public IReadOnlyList<ConstantRewardData> ConstantRewardData { get; private set; } = [];

    static ProfileManager Profile => ProfileManager.Instance;

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestRecords<DataList<ConstantRewardData>>(
        "ConstantRewards.JSON",
        file => ConstantRewardData = file.Data);

    public bool CanShowRewards() =>
        Profile.EvaluateExpressionBool(MetaConstsManager.MetaConsts.ConstantRewardsVisibilityCriteria);

    /// <summary>The slot holds a gift, now or for later.</summary>
    public bool RewardValid(int rewardSlot) => MetaConstsManager.MetaConsts.ConstantRewardsActive && (rewardSlot == 0
        ? Profile.InitialRewardIndex != Empty
        : Profile.ConstantRewardIndex != Empty && Profile.ConstantRewardIndex < ConstantRewardData.Count);

    public bool RewardAvailable(int rewardSlot) => RewardValid(rewardSlot) && UntilFinish(rewardSlot) <= TimeSpan.Zero;

    /// <summary>Hours, minutes and seconds only: the data keeps every wait below a day.</summary>
    public TimeSpan GetRewardTimeRemaining(int rewardSlot) =>
        UntilFinish(rewardSlot) is { Ticks: > 0 } left ? new(left.Hours, left.Minutes, left.Seconds) : TimeSpan.Zero;

    /// <param name="del">Hears of no error if there was nothing to claim.</param>
    public void ClaimActiveReward(int rewardSlot, ServerResponseDel del)
    {
        if (RewardAvailable(rewardSlot))
            Profile.RequestConstantReward(rewardSlot, del);
        else
            del(false);
    }

    /// <summary>Sets the reminders for the gifts that are on their way.</summary>
    public void SyncRewards()
    {
        ConstantRewardNotificationTask.RemovePendingRewards();
        for (var slot = 0; slot < Slots; slot++)
        {
            if (RewardValid(slot))
                ConstantRewardNotificationTask.AddFutureReward(slot, GetRewardTimeRemaining(slot).TotalSeconds);
        }
    }

    static TimeSpan UntilFinish(int rewardSlot) =>
        (rewardSlot == 0 ? Profile.InitialRewardTime : Profile.ConstantRewardTime)?.SpanToServer() ?? TimeSpan.Zero;
}
