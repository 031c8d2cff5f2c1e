namespace Dravon;

/// <summary>The gifts that come by the clock: slot 0 holds the first one, slot 1 those that recur.</summary>
public sealed partial class ConstantRewardManager : MonoSingletonAuto<ConstantRewardManager>
{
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

    static TimeSpan UntilFinish(int rewardSlot) =>
        (rewardSlot == 0 ? Profile.InitialRewardTime : Profile.ConstantRewardTime)?.SpanToServer() ?? TimeSpan.Zero;
}
