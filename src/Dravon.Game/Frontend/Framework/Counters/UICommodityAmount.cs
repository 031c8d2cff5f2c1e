namespace Dravon;

/// <summary>
/// An icon and an amount. That of a price is red while the player cannot pay it, and one that waiting has brought down to
/// nothing says so.
/// </summary>
public sealed class UICommodityAmount : Script
{
    public static readonly Colour Unaffordable = Colour.FromBytes(244, 90, 90);

    UITextBlock? textBlockAmount;
    UIImage? imageCurrency;
    bool isPrice = true;
    CardsWatch cards;

    [Runtime]
    public CommodityAmount Commodity
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    public void SetGain(CommodityAmount gain) => (isPrice, Commodity) = (false, gain);

    public void Refresh()
    {
        if (Commodity is not ({ } name, var amount))
            return;

        var (isFree, lacking) = (isPrice && amount == 0, isPrice && ProfileManager.Instance.Commodity(name) < amount);
        textBlockAmount.Alive?.Text =
            isFree ? TextManager.Msg("commodityValueFree") : MenuMode_Helpers.FormatNumber(amount);
        if (textBlockAmount != null) // how much of it shows is up to whoever fades it
            textBlockAmount.FontColour = (lacking ? Unaffordable : Colour.White) with { A = textBlockAmount.FontColour.A };
        imageCurrency.Alive?.AtlasSprite = name;
        imageCurrency.Alive?.SetShown(!isFree);
    }

    protected override void OnCreated()
    {
        textBlockAmount = Host.Need<UITextBlock>("TextBlock:Amount");
        imageCurrency = Host.Below<UIImage>("Image:Currency");
        Refresh();
    }

    protected override void OnStep()
    {
        // A price that was just paid does not turn red while its dialog fades.
        if (isPrice && cards.Changes() && !ModalDialogBase.IsLeaving(Host))
            Refresh();
    }
}
