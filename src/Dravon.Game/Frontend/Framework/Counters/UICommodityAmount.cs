namespace Dravon;

/// <summary>A price: an icon and an amount, which is red while the player cannot pay it.</summary>
public sealed class UICommodityAmount : Script
{
    static readonly Colour Unaffordable = Colour.FromBytes(244, 90, 90);

    UITextBlock? textBlockAmount;
    UIImage? imageCurrency;
    string suffix = "";
    bool profileValidate = true;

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

    /// <param name="rawCommodity">Such as "commodityGold:250"; anything else changes nothing.</param>
    public void Set(string rawCommodity)
    {
        if (Pairs.TryParse(rawCommodity, out var name, out var amount))
            Commodity = new CommodityAmount(name, amount);
    }

    /// <param name="validate">Whether to compare the amount with what the player holds.</param>
    public void Set(string rawCommodity, string suffix, bool validate)
    {
        (this.suffix, profileValidate) = (suffix, validate);
        Set(rawCommodity);
    }

    public void Refresh()
    {
        if (Commodity is not ({ } name, var amount))
            return;

        var lacking = profileValidate && ProfileManager.Instance.Commodity(name) < amount;
        textBlockAmount.Alive?.Text = MenuMode_Helpers.FormatNumber(amount) + suffix;
        textBlockAmount.Alive?.FontColour = lacking ? Unaffordable : Colour.White;
        imageCurrency.Alive?.AtlasSprite = name;
    }

    protected override void OnCreated()
    {
        textBlockAmount = Host.Need<UITextBlock>("TextBlock:Amount");
        imageCurrency = Host.Below<UIImage>("Image:Currency");
        Refresh();
    }
}
