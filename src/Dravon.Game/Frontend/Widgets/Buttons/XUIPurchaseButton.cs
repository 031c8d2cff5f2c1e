using Handler = System.Action<Dravon.UIControl>;

namespace Dravon;

/// <summary>A button with a price. Its handler runs only once the player can pay and has agreed to.</summary>
/// <remarks>The handler sends the purchase to the server; the button spends nothing.</remarks>
public sealed partial class XUIPurchaseButton
{
    /// <summary>The price of what is had for watching a clip.</summary>
    public static readonly CommodityAmount Clip = new("commodityViewAd", 0);

    const string ButtonBorderBlue = "Button_Blue";
    const string ButtonBorderGreen = "Button_Green";

    readonly XUIButton button = new();
    bool displayOnly, showZeroValue;
    bool displayOnlyPlaySFX = true;
    CommodityAmount? price;
    IReadOnlyList<CommodityAmount> alongside = [];
    UIGrid? uiGridLayout;
    UIImage? uiImageHeadingIcon;
    UITextBlock? uiTextBlockHeading, uiTextBlockValue;
    Handler? onClick, onClickPrePrompt, onClickConvertHard, onCancel;
    Func<bool>? funcCheckIsValid;

    /// <summary>
    /// Asks before smaller sums too, as what is easily bought by mistake should: what would come by waiting, what a click
    /// on a whole card buys, and packs, whose price is met again by whoever clicks on to see what the last one held.
    /// </summary>
    public bool AsksSooner { get; init; }

    /// <summary>Its sale may end while the player is asked. They still get what they agree to.</summary>
    public bool StaysOffered { get; init; }

    /// <param name="displayOnly">A tap runs the handler whatever the player holds.</param>
    /// <param name="showZeroValue">Shows a price of 0 as a number instead of as "Free".</param>
    public void Bind(
        UIButton? element, Handler? onClick,
        bool displayOnly = false, bool showZeroValue = false, bool displayOnlyPlaySFX = true)
    {
        (this.onClick, this.displayOnly) = (onClick, displayOnly);
        (this.showZeroValue, this.displayOnlyPlaySFX) = (showZeroValue, displayOnlyPlaySFX);
        button.Bind(element, OnClick, XUIButton.StateType.AnimateBorderColours);
        button.SetClickSFX(XUIButton.SFX.None);
        uiGridLayout = Helper.FindInChildren<UIGrid>(element, "Grid: Layout");
        uiImageHeadingIcon = Helper.FindInChildren<UIImage>(element, "Image: Icon");
        uiTextBlockHeading = Helper.FindInChildren<UITextBlock>(element, "TextBlock: Heading");
        uiTextBlockValue = Helper.FindInChildren<UITextBlock>(element, "TextBlock: Value");
        HideHeaderIcon();
    }

    /// <param name="onPrePrompt">Runs before a confirmation or the shop opens.</param>
    public void Bind(
        UIButton? element, Handler? onClick, Handler? onPrePrompt, Handler? onCancel, bool displayOnly = false) =>
        Bind(element, onClick, onPrePrompt, onConvertHard: null, onCancel, displayOnly);

    /// <param name="onConvertHard">Runs before the missing goods are offered for gems.</param>
    public void Bind(
        UIButton? element, Handler? onClick, Handler? onPrePrompt, Handler? onConvertHard, Handler? onCancel,
        bool displayOnly = false)
    {
        (onClickPrePrompt, onClickConvertHard, this.onCancel) = (onPrePrompt, onConvertHard, onCancel);
        Bind(element, onClick, displayOnly);
    }

    /// <summary>Binds the card around the button too, which sells the same: a double click on either is one purchase.</summary>
    public void BindOffer(SceneObject offer, XUIButtonSet buttons, Handler onClick)
    {
        Bind(offer.Need<UIButton>("UI Purchase Button"), onClick);
        buttons.Add(button);
        buttons.Bind(offer, "Button: Card", OnClick);
    }

    /// <summary>The plate of a button that says more than what is paid; null for that of the goods.</summary>
    public string? Border { get; init; }

    public void AddButtonHandlers() => button.InstallEventHandlers();

    public void RemoveButtonHandlers() => button.RemoveEventHandlers();

    public void EnableClickHandler(bool enable)
    {
        if (enable)
            AddButtonHandlers();
        else
            RemoveButtonHandlers();
    }

    public void SetClickHandler(Handler? handler) => onClick = handler;

    public void SetDisabledClickHandler(Handler? handler) => button.SetDisabledEventHandler(handler);

    /// <summary>Asked first on every tap, and while the player is asked to agree: false swallows the tap and the question.</summary>
    public void SetValidityFunction(Func<bool>? isValid) => funcCheckIsValid = isValid;

    public void SetDisplayOnly(bool state) => displayOnly = state;

    public void EnableButton(bool enable, bool autoColourText = true)
    {
        button.EnableButton(enable);
        if (!autoColourText)
            return;

        uiTextBlockHeading.Alive?.FontColour = enable ? Colour.White : XUIButtonHelper.ColorTextDisabled;
        uiTextBlockValue.Alive?.FontColour = enable ? Colour.White : XUIButtonHelper.ColorTextDisabled;
    }

    public void SetVisibility(UIElement.VisibilityType visibility) => button.SetVisibility(visibility);

    public void SetActive(bool state) => button.SetActive(state);

    public bool GetIsActive() => button.GetIsActive();

    public XUIButton GetButton() => button;

    public void ShowHeaderIcon(string sprite)
    {
        uiImageHeadingIcon.Alive?.AtlasSprite = sprite;
        uiImageHeadingIcon.Alive?.SetShown(true);
    }

    public void HideHeaderIcon() => uiImageHeadingIcon.Alive?.SetShown(false);

    public void PopulateForCommodity(CommodityAmount price, string? heading = null)
    {
        this.price = price;
        var (goods, amount) = price;
        var shown = showZeroValue || amount > 0;
        Dress(
            goods == Commodities.Gem ? ButtonBorderGreen : ButtonBorderBlue,
            price == Clip ? "Icon_Movie" : shown ? goods : "");
        PopulateHeading(price == Clip ? null : heading);
        uiTextBlockValue.Alive?.Text =
            shown ? MenuMode_Helpers.FormatNumber(amount) : TextManager.Msg("commodityValueFree");
    }

    /// <param name="prices">Only the last is shown and checked. The question before a large sum names them all.</param>
    public void PopulateForCommodities(IReadOnlyList<CommodityAmount> prices)
    {
        PopulateForCommodity(prices[^1]);
        alongside = [.. prices.SkipLast(1)];
    }

    /// <param name="price">It is checked but not shown.</param>
    public void PopulateForText(string text, CommodityAmount? price = null)
    {
        PopulateForAllText(heading: null, text);
        this.price = price;
    }

    public void PopulateForAllText(string? heading, string valueText)
    {
        price = null;
        Dress(ButtonBorderBlue, icon: "");
        PopulateHeading(heading);
        uiTextBlockValue.Alive?.Text = valueText;
    }

    public int GetValue() => price.GetValueOrDefault().Amount;

    Func<bool> WhileOffered(UIControl control, CommodityAmount due)
    {
        var isShown = WhileShown(control);
        return () => StaysOffered || (isShown() && funcCheckIsValid?.Invoke() != false && IsNoDearerThan(due));
    }

    /// <summary>Waiting makes things cheaper. What costs more, or other goods, is another thing.</summary>
    bool IsNoDearerThan(CommodityAmount due) =>
        price is { } now && now.Commodity == due.Commodity && now.Amount <= due.Amount;

    void PopulateHeading(string? heading)
    {
        if (uiGridLayout == null || uiTextBlockHeading == null)
            return;

        var shown = !string.IsNullOrEmpty(heading);
        uiTextBlockHeading.SetShown(shown);
        if (shown)
            uiTextBlockHeading.Text = heading;

        var height = new UIGridLength(shown ? 1 : 0, UIGridUnitType.Star);
        if (uiGridLayout.RowDefinitions is [var first, ..] rows && first.Height != height)
            uiGridLayout.RowDefinitions = [new() { Height = height }, .. rows.Skip(1)];
    }

    /// <summary>Icon and value stand in the middle together, or the value alone.</summary>
    void Dress(string border, string icon)
    {
        button.SetBorderSprite(Border ?? border);
        button.SetImageAtlasSprite(icon);
        button.GetImage().Alive?.SetShown(icon.Length > 0);
    }

    void OnClick(UIControl control)
    {
        if (funcCheckIsValid?.Invoke() == false || onClick is not { } sell)
            return;

        if (!displayOnly && price is { } due)
        {
            CheckPurchaseIsValid(
                due, control, sell, onClickPrePrompt, onClickConvertHard, onCancel, WhileOffered(control, due), AsksSooner,
                alongside);
            return;
        }

        if (displayOnlyPlaySFX)
            Audio.Post("Hud/Select");

        sell(control);
    }
}
