namespace Dravon;

/// <summary>The sign over the carrier: the price of its repair, or that of a raid with the day's stars.</summary>
/// <param name="offersClipToGuests">Keeps the button for a clip even for those whose searches are always free.</param>
public sealed class CarrierSign(SceneObject sign, bool offersClipToGuests)
{
    readonly UIElement gridAttack = sign.Need<UIElement>("Grid:PVPAttack");
    readonly UIImage imageAttackCost = sign.Need<UIImage>("Image:AttackCostCommodity");
    readonly UITextBlock textblockAttackCost1 = sign.Need<UITextBlock>("TextBlock:AttackCost1");
    readonly UITextBlock textblockAttackCost2 = sign.Need<UITextBlock>("TextBlock:AttackCost2");
    (int CardsVersion, bool Clips) shown = (-1, false);

    /// <summary>All that one sees.</summary>
    public UIElement Board { get; } = sign.Need<UIElement>("Grid:Sign");

    public UIElement GridBuy { get; } = sign.Need<UIElement>("Grid:PVPBuy");

    public UIButton ButtonBuy { get; } = sign.Need<UIButton>("Button:Buy");

    public UIButton ButtonAttack { get; } = sign.Need<UIButton>("Button:Attack");

    public UIButton ButtonMovie { get; } = sign.Need<UIButton>("Button:Movie");

    public UIButton ButtonStars { get; } = sign.Need<UIButton>("Button:PvPStars");

    /// <summary>Unseen, over the ship itself.</summary>
    public UIButton ButtonAction { get; } = sign.Need<UIButton>("Button:Action");

    public void Show(bool unlocked)
    {
        GridBuy.SetShown(!unlocked);
        gridAttack.SetShown(unlocked);
        ButtonStars.SetShown(unlocked);
        if (unlocked)
        {
            UpdateAttackCost();
            return;
        }

        sign.Need<UITextBlock>("TextBlock:BuyCost2").Text =
            Carrier.UnlockItem is { Price.Amount: var price } ? MenuMode_Helpers.FormatNumber(price) : "";
    }

    public void UpdateAttackCost()
    {
        var now = (ProfileManager.CardsVersion, MenuController.Instance.VideoAdEnabled());
        if (shown == now)
            return;

        shown = now;
        var amount = MenuMode_Helpers.GetPVPAttackCost().Amount;
        var guest = VIPManager.Instance.GetHasBuff(VIPManager.RewardBuff.PvPFreeEnemy);
        ButtonMovie.SetShown(shown.Clips && (guest ? offersClipToGuests : amount > 0));
        textblockAttackCost1.Text = TextManager.Msg(guest ? "ARCH_PvPCostFree" : "PVPCARRIER_AttackCost");
        textblockAttackCost2.Text =
            amount == 0 ? TextManager.Msg("commodityValueFree") : MenuMode_Helpers.FormatNumber(amount);
        textblockAttackCost2.SetShown(!guest);
        imageAttackCost.SetShown(!guest);
    }
}
