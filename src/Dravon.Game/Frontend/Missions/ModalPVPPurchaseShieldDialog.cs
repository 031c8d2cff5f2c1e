namespace Dravon;

/// <summary>Sells shields against raids, and tells how long the present one lasts.</summary>
public sealed class ModalPVPPurchaseShieldDialog : ModalDialogBase
{
    const int MaxPanels = 10;

    readonly List<PurchasePanel> purchasePanels = [];
    UITextBlock uiTextBlockAbout = null!, uiTextBlockCurrentShield = null!;
    int shownSeconds;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public static ModalPVPPurchaseShieldDialog? FetchDialog() =>
        Fetch<ModalPVPPurchaseShieldDialog>("UIRoot:PVPPurchaseShieldDialog");

    public static void InvokeAsync() => InvokeWhenLoaded("PVP", FetchDialog, dialog => dialog.Alive?.InvokeDialog());

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <summary>The shortest first.</summary>
    /// <param name="costTime">A price and its seconds, in turn.</param>
    public static List<ItemData> ReadOffers(string[]? costTime) => costTime == null || costTime.Length % 2 != 0
        ? []
        :
        [
            .. costTime.Chunk(2)
                .Select((pair, index) =>
                    new ItemData(index, int.TryParse(pair[1], out var seconds) ? seconds : 0, CommodityAmount.Parse(pair[0])))
                .Where(offer => offer.Duration > 0)
                .OrderBy(offer => offer.Duration),
        ];

    public void InvokeDialog()
    {
        if (IsUp)
            return;

        shownSeconds = -1;
        var (peace, reason) = BattleLogs.TimeToNextRaid;
        var time = ("<VALUE>", MenuMode_Helpers.FormatTimeShort(peace ?? default));
        uiTextBlockAbout.Text = reason switch
        {
            RaidRule.Peace.Beginner => TextManager.Msg("PVPSHIELD_NotNeeded", ("<VALUE>", $"{Tunables.PvpRaidsFromHQ}")),
            RaidRule.Peace.Unnoticed => TextManager.Msg("PVPSHIELD_NotNoticed", time),
            RaidRule.Peace.Rested => TextManager.Msg("PVPSHIELD_Rested", ("<COUNT>", $"{Tunables.PvpRaidsAWeek}"), time),
            _ => TextManager.Msg(HoldsBase() ? "PVPSHIELD_DescBases" : "PVPSHIELD_Desc"),
        };

        var offers = ReadOffers(Tunables.ShieldCostTime);
        foreach (var (index, panel) in purchasePanels.Index())
            panel.Show(offers.ElementAtOrDefault(index));

        ShowCurrentShield();
        ShowDialog(true);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        uiTextBlockAbout = Host.Need<UITextBlock>("TextBlock: About");
        uiTextBlockCurrentShield = Host.Need<UITextBlock>("TextBlock: Current Shield");
        while (purchasePanels.Count < MaxPanels
            && Host.Below<UIElement>($"Grid: Shield {purchasePanels.Count}").Alive is { } panel)
            purchasePanels.Add(new(panel, Buttons));
    }

    protected override void OnStep()
    {
        base.OnStep();
        ShowCurrentShield();
    }

    static bool HoldsBase() => Array.Exists(ProfileManager.Instance.Cards(CardTypes.RBase), card => card.OwnRBase());

    void ShowCurrentShield()
    {
        var seconds = MenuMode_Helpers.GetShieldSeconds();
        if (seconds == shownSeconds)
            return;

        if (shownSeconds >= 0 && seconds > shownSeconds)
            uiTextBlockCurrentShield.PopUp(from: 1.5f);
        shownSeconds = seconds;
        uiTextBlockCurrentShield.Text =
            TextManager.Msg("PVPSHIELD_Current", ("<VALUE>", MenuMode_Helpers.FormatShield(seconds)));
    }

    /// <param name="PurchaseIndex">Its place among the tunable's pairs, by which the server knows it.</param>
    public sealed record ItemData(int PurchaseIndex, int Duration, CommodityAmount Price);

    sealed class PurchasePanel
    {
        readonly UIElement uiBase;
        readonly XUIPurchaseButton buttonPurchase = new() { AsksSooner = true };
        ItemData? offer;

        public PurchasePanel(UIElement element, XUIButtonSet buttons)
        {
            uiBase = element;
            buttonPurchase.BindOffer(element.Host, buttons, OnClickPurchase);
        }

        /// <param name="item">Null hides the panel.</param>
        public void Show(ItemData? item)
        {
            offer = item;
            uiBase.SetShown(item != null);
            if (item == null)
                return;

            uiBase.Host.Need<UITextBlock>("TextBlock: Prompt").Text =
                MenuMode_Helpers.FormatTime(TimeSpan.FromSeconds(item.Duration));
            buttonPurchase.PopulateForCommodity(item.Price);
        }

        void OnClickPurchase(UIControl control) =>
            MenuMode_Helpers.AskServer(done => ProfileManager.Instance.RequestPurchaseShield(offer!.PurchaseIndex, done));
    }
}
