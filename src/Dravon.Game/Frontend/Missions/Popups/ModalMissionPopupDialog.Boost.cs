namespace Dravon;

// More loot for the next raid: for watching a clip, or for being a guest of rank.
public abstract partial class ModalMissionPopupDialog
{
    UIAdForResourcesButton buttonWatchAd = null!;

    /// <summary>Of goods whose store is full no raid brings more, whatever a clip adds.</summary>
    protected bool HasRoomForLoot => Array.Exists(
        MissionRewards.Stored,
        goods => MayBring(goods) && Profile.Commodity(goods) < (Profile.Rules.StorageCapacity(goods) ?? 0));

    protected ResourceBoostData ResourceBoost { get; private set; }

    public static ResourceBoostData GetResourceBoost(string missionUID)
    {
        VIPManager.Instance.GetHasBuff(VIPManager.RewardBuff.MissionLootBoost, out var share);
        var offersClip = OffersAdvert(missionUID);
        var (factor, byRank) =
            ClipRule.LootBoost(missionUID == Tunables.MissionUID_pvpEnemy, offersClip, share, Tunables);
        return new(
            IsAvailable: offersClip || byRank, IsAwarded: byRank || MissionManager.Instance.RewardBoostActive,
            Percent(factor - 1), IsVIPBuff: byRank);
    }

    protected virtual void OnResourceBoostChange() => buttonWatchAd.Populate(ResourceBoost, HasRoomForLoot);

    protected void HideAdvert() => buttonWatchAd.Populate(default, isUseful: false);

    static bool OffersAdvert(string missionUID) =>
        Array.IndexOf(Tunables.MissionUID_NoAdResourceBoost, missionUID) < 0
            && MenuController.Instance.VideoAdEnabled();

    /// <summary>Rounded down, but not from the 29.999 that a float makes of 30.</summary>
    static int Percent(float share) => (int)(share * 100 + 0.001f);

    /// <summary>Which captain it will be shows only later, so there it may be any goods.</summary>
    bool MayBring(string goods) =>
        MissionUID == Tunables.MissionUID_pvpEnemy || MissionData.GetStage(Stat.Stage)?.Holds(goods) == true;

    void CheckResourceBoost()
    {
        var live = GetResourceBoost(MissionUID);
        if (live == ResourceBoost)
            return;

        ResourceBoost = live;
        OnResourceBoostChange();
    }

    void OnClickWatchAd(UIControl control) => MenuMode_Helpers.PlayClipFor(
        MenuMode_Helpers.AdZoneIDResourceBoost, Profile.RequestFreeAttackResourceBoost);

    public readonly record struct ResourceBoostData(bool IsAvailable, bool IsAwarded, int Percentage, bool IsVIPBuff);

    sealed class UIAdForResourcesButton(XUIButton button)
    {
        public void Populate(ResourceBoostData data, bool isUseful)
        {
            var face = button.GetUIButton()!;
            face.SetShown(data.IsAvailable && (data.IsAwarded || isUseful));
            button.EnableButton(!data.IsAwarded);
            face.Host.Need<UITextBlock>("TextBlock: Heading").Text = TextManager.Msg(
                "MODALMISSIONDIALOG_AdResourceBoost", ("<VALUE>", MenuMode_Helpers.FormatNumber(data.Percentage)));
            face.Host.Need<UIImage>("Image").SetShown(!data.IsAwarded);

            var value = face.Host.Need<UITextBlock>("TextBlock: Value");
            value.SetShown(data.IsAwarded);
            value.Text = TextManager.Msg(
                data.IsVIPBuff
                    ? "MODALMISSIONDIALOG_AdResourceBoostActiveVIP"
                    : "MODALMISSIONDIALOG_AdResourceBoostActive");
        }
    }
}
