namespace Dravon;

/// <summary>A pack that costs nothing, and then counts down to the next.</summary>
public sealed class UIFreeGachaPanel : UIGachaPanelBase
{
    readonly string freeGachaFriendlyID;

    /// <summary>Rounded up, so 0 means ready.</summary>
    long shownSeconds = -1;

    UIFreeGachaPanel(string friendlyID, UIPanel uiParent, SceneObject panel)
        : base(uiParent, panel)
    {
        freeGachaFriendlyID = friendlyID;
        Head.Populate(
            CardDefinitionManager.TitleOf(friendlyID), TextManager.Msg($"CSUBTITLE_{friendlyID}"), friendlyID, null);
        Head.HideToggle();
        panel.Need<UIElement>("Grid: Free Picture").SetDrawn(true);
        Free.Show(OnClickPurchase);
        Update();
    }

    public static UIFreeGachaPanel? CreateAndBind(string friendlyID, UIPanel uiParent) =>
        Template.Alive is { } template ? new(friendlyID, uiParent, template.Copy()) : null;

    public UIButton? GetPurchaseButton() => Free.GetUIButton();

    protected override void Update()
    {
        base.Update();
        var remaining = ProfileManager.Instance.CachedCard(freeGachaFriendlyID)?.TimeTillUpgrade() ?? TimeSpan.Zero;
        var seconds = Math.Max(0, (long)Math.Ceiling(remaining.TotalSeconds));
        if (seconds == shownSeconds)
            return;

        shownSeconds = seconds;
        Free.EnableButton(
            seconds == 0,
            seconds == 0 ? TextManager.Msg("GACHA_Free_ButtonText_Collect") : MenuMode_Helpers.FormatTime(remaining));
    }

    void OnClickPurchase()
    {
        var tunables = MetaConstsManager.MetaConsts;
        MenuMode_Gacha.ClearTutorialArrow();
        Pull(
            done => ProfileManager.Instance.RequestPullFreeGacha(freeGachaFriendlyID, done),
            $"CTITLE_{freeGachaFriendlyID}", ModalCardRewardDialog.RewardType.GachaFree,
            OfferManager.Instance.CanShowInterstitials(tunables.InterstitialProxyAd)
            && tunables.EnableInterstitialSpotFreeChest);
    }
}
