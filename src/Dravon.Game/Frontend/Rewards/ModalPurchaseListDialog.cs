namespace Dravon;

/// <summary>A titled list of offers, each with its price, and up to two actions below them.</summary>
public sealed class ModalPurchaseListDialog() : ModalDialogBase(useBluescreenLayer: true)
{
    const float FooterGap = 32;

    List<PurchaseItem> purchaseItemList = [];
    XUIButton buttonAction1 = new(), buttonAction2 = new();
    Action? onCloseDelegate, onAction1Delegate, onAction2Delegate;

    UIStackPanel UiStackPanel => field = field.Alive ?? Host.Need<UIStackPanel>("StackPanel");

    public static ModalPurchaseListDialog? FetchDialog() => Fetch<ModalPurchaseListDialog>("UIRoot:PurchaseListDialog");

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <inheritdoc cref="InvokeDialog"/>
    public static void InvokeAsync(
        List<PurchaseItem> purchaseItemList, bool addSeparators, string title, Action? onCloseDelegate = null,
        string? action1Text = null, Action? onAction1Delegate = null,
        string? action2Text = null, Action? onAction2Delegate = null, float button1Ratio = 1) =>
        InvokeWhenLoaded(ModalQuitDialog.SceneGroupID, FetchDialog, dialog => dialog.Alive?.InvokeDialog(
            purchaseItemList, addSeparators, title, onCloseDelegate,
            action1Text, onAction1Delegate, action2Text, onAction2Delegate, button1Ratio));

    /// <summary>Does nothing while the dialog is open.</summary>
    /// <param name="purchaseItemList">Is emptied when the dialog has closed.</param>
    /// <param name="onCloseDelegate">Runs after every kind of closing, also after a purchase.</param>
    public void InvokeDialog(
        List<PurchaseItem> purchaseItemList, bool addSeparators, string title, Action? onCloseDelegate,
        string? action1Text, Action? onAction1Delegate, string? action2Text, Action? onAction2Delegate,
        float button1Ratio)
    {
        if (IsUp)
            return;

        (this.purchaseItemList, this.onCloseDelegate) = (purchaseItemList, onCloseDelegate);
        (this.onAction1Delegate, this.onAction2Delegate) = (onAction1Delegate, onAction2Delegate);
        Host.Need<UITextBlock>("TextBlock:Title").Text = title;
        buttonAction1.SetText(action1Text ?? "");
        buttonAction2.SetText(action2Text ?? "");
        LayOutFooter(button1Ratio);

        foreach (var (index, item) in purchaseItemList.Index())
        {
            if (addSeparators && index > 0)
                Append(MenuController.Instance.UiPrefabs?.PrefabPurchasePanel_Separator);

            if (Append(item.GoPanel).Alive is { } panel)
                Fill(panel, item);
        }

        ShowDialog(true);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        buttonAction1 = BindButton("Button: Action1", _ => DismissThen(onAction1Delegate));
        buttonAction2 = BindButton("Button: Action2", _ => DismissThen(onAction2Delegate));
    }

    protected override void RemoveButtonHandlers()
    {
        base.RemoveButtonHandlers();

        // A second tap during the fade would buy twice.
        foreach (var item in purchaseItemList)
            item.ButtonPurchase.RemoveButtonHandlers();
    }

    protected override void OnShutDown()
    {
        UiStackPanel.DestroyChildElements();
        purchaseItemList.Clear();
        onCloseDelegate?.Invoke();
    }

    void DismissThen(Action? action)
    {
        DismissDialogI();
        action?.Invoke();
    }

    void LayOutFooter(float ratio)
    {
        var (first, second) = (onAction1Delegate != null, onAction2Delegate != null);
        buttonAction1.GetUIButton().Alive?.SetShown(first);
        buttonAction2.GetUIButton().Alive?.SetShown(second);

        var footer = Host.Need<UIGrid>("Grid: Footer");
        if (first && second)
            footer.ColumnDefinitions = [Share(ratio), new() { Width = new(FooterGap) }, Share(1 / ratio)];
        else
            footer.SetStarColumns(first ? 1 : 0, 0, first ? 0 : 1);

        static UIGridColumn Share(float weight) => new() { Width = new(weight, UIGridUnitType.Star) };
    }

    UIElement? Append(SceneObject? template)
    {
        var element = template.Alive?.Copy().Get<UIElement>();
        UiStackPanel.AddChild(element);
        return element;
    }

    void Fill(UIElement panel, PurchaseItem item)
    {
        item.UiTextBlockPrompt = panel.Host.Below<UITextBlock>("TextBlock: Prompt");
        if (item.PromptText.Length > 0)
            item.UiTextBlockPrompt.Alive?.Text = item.PromptText;

        var icon = item.UiImageIcon = panel.Host.Below<UIImage>("Image: Icon");
        if (icon != null && item.IconAtlas != null && item.IconAtlasSprite.Length > 0)
            (icon.Type, icon.Atlas, icon.AtlasSprite) = (UIImage.ImageType.Atlas, item.IconAtlas, item.IconAtlasSprite);

        var button = item.ButtonPurchase;
        button.Bind(
            panel.Host.Need<UIButton>("UI Purchase Button"),
            _ => DismissThen(() => item.OnPurchase?.Invoke(item.PurchaseUID)));
        button.AddButtonHandlers();

        var caption = item.PurchaseButtonText;
        if (item.ButtonText.Length > 0)
            button.PopulateForText(item.ButtonText, item.Price);
        else
            button.PopulateForCommodity(
                item.Price, caption.Length > 0 ? caption : TextManager.Msg("PURCHASEPANEL_ButtonText"));

        item.OnPopulate?.Invoke(panel);
    }

    /// <summary>One offer of the list.</summary>
    public sealed class PurchaseItem
    {
        /// <summary>What <see cref="OnPurchase"/> is told.</summary>
        public string PurchaseUID = "";

        /// <summary>A template built on PurchasePanel.prefab.</summary>
        public SceneObject? GoPanel;

        public string PromptText = "";
        public UIAtlas? IconAtlas;
        public string IconAtlasSprite = "";

        public CommodityAmount Price = CommodityAmount.Free;

        /// <summary>Stands on the button in place of the price.</summary>
        public string ButtonText = "";

        /// <summary>Stands above the price.</summary>
        public string PurchaseButtonText = "";

        public Action<UIElement>? OnPopulate;
        public Action<string>? OnPurchase;

        public UITextBlock? UiTextBlockPrompt { get; internal set; }

        public UIImage? UiImageIcon { get; internal set; }

        public XUIPurchaseButton ButtonPurchase { get; } = new();
    }
}
