namespace Dravon;

// More loot for the next raid: for watching a clip, or for being a guest of rank.
public abstract partial class ModalMissionPopupDialog
{
    UIAdForResourcesButton buttonWatchAd = null!;

    /// <summary>Stores that are all full take no more loot, whatever a clip adds.</summary>
    protected static bool StoresAreFull => Array.TrueForAll(
        MissionRewards.Stored, goods => Profile.Commodity(goods) >= (Profile.Rules.StorageCapacity(goods) ?? 0));

    protected ResourceBoostData ResourceBoost { get; private set; }

    public static ResourceBoostData GetResourceBoost(string missionUID)
    {
        var clip = OffersAdvert(missionUID)
            ? new(IsAvailable: true, MissionManager.Instance.RewardBoostActive, AdvertPercent(missionUID), IsVIPBuff: false)
            : default(ResourceBoostData);
        return VIPManager.Instance.GetHasBuff(VIPManager.RewardBuff.MissionLootBoost, out var share)
            && Percent(share) >= clip.Percentage
                ? new(IsAvailable: true, IsAwarded: true, Percent(share), IsVIPBuff: true)
                : clip;
    }

    protected static bool OffersAdvert(string missionUID) =>
        Array.IndexOf(Tunables.MissionUID_NoAdResourceBoost, missionUID) < 0
            && MenuController.Instance.VideoAdEnabled();

    protected static int AdvertPercent(string missionUID) =>
        Percent(ClipRule.LootFactor(missionUID == Tunables.MissionUID_pvpEnemy, Tunables) - 1);

    protected virtual void OnResourceBoostChange() => buttonWatchAd.Populate(ResourceBoost);

    protected void HideAdvert() => buttonWatchAd.Populate(default);

    /// <summary>Rounded down, but not from the 29.999 that a float makes of 30.</summary>
    static int Percent(float share) => (int)(share * 100 + 0.001f);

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
        public void Populate(ResourceBoostData data)
        {
            var face = button.GetUIButton()!;
            face.SetShown(data.IsAvailable && (data.IsAwarded || !StoresAreFull));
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
