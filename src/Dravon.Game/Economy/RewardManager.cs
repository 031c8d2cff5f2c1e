namespace Dravon;

/// <summary>The gifts for coming back on later days.</summary>
public sealed partial class RewardManager : MonoSingletonAuto<RewardManager>
{
    public static int EnumerateData() => 1;

    public static void LoadData() => ServerDataManager.Instance.RequestDataFile2("RetentionPull.JSON", _ => { });

    /// <returns>Whether the next gift is still to be waited for.</returns>
    public bool GetRewardTempleTimeRemaining(out TimeSpan timeRemaining, out string[]? rewards)
    {
        (timeRemaining, rewards) = (TimeSpan.Zero, null);
        return false;
    }
}
