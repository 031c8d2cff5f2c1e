namespace Dravon;

// One entry for each source of cards. Each calls its onComplete exactly once, at once if there is nothing to show.
public sealed partial class ModalCardRewardDialog
{
    const string SceneName = "MenuScene_CardRewardDialog";

    /// <summary>The stage's first pictures are drawn behind the wait dialog.</summary>
    const int SettleFrames = 15;

    static int expected;

    /// <summary>One reveal is being made ready. Others wait until it has been closed.</summary>
    static bool preparing;

    static ModalCardRewardDialog() => GameLoop.OnReset(() => (expected, preparing) = (0, false));

    /// <summary>Cards have been won that the player has not begun to see.</summary>
    public static bool IsExpected => expected > 0;

    /// <param name="isTooEarly">Holds the reveal back; until then it is expected.</param>
    public static void InvokeAsync_Generic(
        List<MetaCard>? cards, Action? onComplete, Func<bool>? isTooEarly = null) =>
        Reveal(CardItem.Build(cards), new(RewardType.Generic), onComplete, isTooEarly);

    public static void InvokeAsync_Mission(MetaMissionData missionData, List<MetaCard>? cards, Action? onComplete) =>
        Reveal(
            CardItem.Build(cards),
            new(RewardType.Mission, ChestType.Standard, missionData.MissionDescription ?? "", missionData.Name ?? ""),
            onComplete);

    public static void InvokeAsync_PVP(string playerName, List<MetaCard>? cards, Action? onComplete) =>
        Reveal(CardItem.Build(cards), new(RewardType.PVP, ChestType.Standard, playerName), onComplete);

    public static void InvokeAsync_RewardShip(
        List<MetaCard>? cards, ChestType chestType, bool showInterstitial, Action? onComplete) =>
        Reveal(
            CardItem.Build(cards), new(RewardType.RewardShip, chestType) { ShowInterstitial = showInterstitial },
            onComplete);

    /// <param name="eventName">The key of the pack's name.</param>
    public static void InvokeAsync_Gacha(
        string eventName, RewardType rewardType, MetaVeryRawRewards? won, bool showInterstitial, Action? onComplete) =>
        Reveal(
            CardItem.Build(won),
            new(rewardType, ChestOfPack(rewardType), eventName) { ShowInterstitial = showInterstitial }, onComplete);

    public static void InvokeAsync_Volcano(List<MetaCard>? cards, Action? onComplete) =>
        Reveal(CardItem.Build(cards), new(RewardType.Volcano), onComplete);

    public static void InvokeAsync_DailyLogin(List<MetaCard>? cards, Action? onComplete) =>
        Reveal(CardItem.Build(cards), new(RewardType.DailyLogin), onComplete);

    public static void InvokeAsync_PVPDailyStars(MetaVeryRawRewards? won, Action? onComplete) =>
        Reveal(CardItem.Build(won), new(RewardType.PVPDailyStars, ChestType.PVP5stars), onComplete);

    public static void InvokeAsync_Quest(List<MetaCard>? cards, Action? onComplete) =>
        Reveal(CardItem.Build(cards), new(RewardType.Quest), onComplete);

    public static void InvokeAsync_InboxGift(List<MetaCard>? cards, Action? onComplete, string? bragText) =>
        Reveal(CardItem.Build(cards), new(RewardType.InboxGift) { BragText = bragText }, onComplete);

    /// <param name="bragText">The key of a brag of its own, if it has one.</param>
    public static void InvokeAsync_InboxReward(List<MetaCard>? cards, Action? onComplete, string? bragText) =>
        Reveal(CardItem.Build(cards), new(RewardType.InboxReward) { BragText = bragText }, onComplete);

    static ChestType ChestOfPack(RewardType rewardType) => rewardType switch
    {
        RewardType.GachaFree when VIPManager.Instance.GetPlayerIsVIPMember() => ChestType.VIP,
        RewardType.GachaPremium_Big => ChestType.Big,
        RewardType.GachaPremium_Premium => ChestType.Premium,
        RewardType.GachaPremium_Legendary or RewardType.GachaPremium_SuperLegendary => ChestType.Legendary,
        _ => ChestType.Standard,
    };

    static void Reveal(List<CardItem> items, Origin origin, Action? onComplete, Func<bool>? isTooEarly = null)
    {
        if (items.Count == 0)
            onComplete?.Invoke();
        else
            MenuController.Instance.StartCoroutine(Reveal_Async(items, origin, onComplete, isTooEarly));
    }

    static Steps Reveal_Async(List<CardItem> items, Origin origin, Action? onComplete, Func<bool>? isTooEarly)
    {
        expected++;
        try
        {
            yield return Wait.For(MenuController.Instance.EnsureGroupLoaded("MissionDialogs"));
            yield return Wait.While(() => preparing || IsActive() || isTooEarly?.Invoke() == true);
            yield return Wait.For(Prepare(origin.ShowInterstitial));
        }
        finally
        {
            expected--;
        }

        if (FetchDialog().Alive is { IsOpen: false } dialog)
            dialog.InvokeDialog(items, origin, onComplete);
        else
            onComplete?.Invoke();
    }

    static Steps Prepare(bool showInterstitial)
    {
        preparing = true;
        try
        {
            UIHelper.ShowServerWaitDialog(1 / 15f);
            yield return Wait.For(LoadAssets());
            yield return Core.WaitForEndOfFrames(SettleFrames);

            if (showInterstitial)
                yield return Wait.For(
                    QORAdManager.Instance.ShowInterstitialAndWait(MenuMode_Helpers.AdZoneInterstitial));

            UIHelper.DismissServerWaitDialog();
        }
        finally
        {
            preparing = false;
        }
    }

    static Steps LoadAssets()
    {
        foreach (var loader in MenuController.GetSceneRootNode(SceneName).Alive?.AllBelow<PrefabLoader>() ?? [])
        {
            yield return Wait.For(loader.Load(instantiateState: false, _ => { }));
            loader.Alive?.Host.Active = true;
        }
    }
}
