namespace Dravon;

/// <summary>The counter of one kind of goods, with a bar that tells how full its stores are.</summary>
public sealed class UICommodity : UICounter
{
    const string Shield = "commodityPVPShield";
    const int HoursPerDay = 24;

    public string CommodityType = "";

    [RefersTo(NameKind.Sprite)]
    public string CommodityIcon = "";

    /// <summary>Keeps the counter away until the player has a building that makes or stores the goods.</summary>
    public bool HideIfNoBuildings;

    readonly CountingAmount amount = new();
    List<BuildingCardDefinition> buildingDefinitions = [];
    CardsWatch cards;
    int laggedCommoditiesVersion = -1, shownShieldSeconds = -1;
    bool? shownPrompt;

    protected override void OnCreated()
    {
        base.OnCreated();
        Host.Below<UIImage>("Image:Icon").Alive?.AtlasSprite = CommodityIcon;
    }

    protected override void OnEnabled()
    {
        (cards, shownShieldSeconds) = (default, -1);
        Refresh();
        amount.Arrive();
    }

    protected override void OnStep()
    {
        if (CommodityType == Shield)
        {
            ShowShield();
            return;
        }

        if (CommodityType == Commodities.Trophy && shownPrompt != MenuMode_PVPBattleLog.PromptToVisit)
        {
            shownPrompt = MenuMode_PVPBattleLog.PromptToVisit;
            ButtonAdd?.SetBorderSprite(MenuMode_PVPBattleLog.PromptToVisit ? "Button_RoundRed" : "Button_RoundBlue");
        }

        Refresh();
        if (amount.Advance(Clock.Delta))
        {
            ImageFill.Alive?.FillAmount = amount.ShownFill;
            TextBlockAmount.Alive?.Text = MenuMode_Helpers.FormatNumber(amount.ShownAmount);
        }

        if (HideIfNoBuildings)
            Element.Visibility = UIElement.VisibilityType.Collapsed;
    }

    protected override string ToolTip()
    {
        var atWork = Profile.BuildingCards.Where(card => !card.UnderConstruction()); // a producer rests while it is upgraded
        var perDay = Definitions(atWork).Where(Produces).Sum(definition => definition.ProduceRate);
        return TextManager.Msg(
            $"TOOLTIP_PlayerStatBar_{CommodityType}",
            ("<INCOMEPH>", MenuMode_Helpers.FormatNumber((int)(perDay / HoursPerDay))),
            ("<MAX>", MenuMode_Helpers.FormatNumber(amount.CurrencyCapacity)));
    }

    protected override void OnAdd()
    {
        if (CommodityType == Commodities.Trophy)
            MenuController.TransitionToMode(MenuModes.PvpBattleLog);
        else if (CommodityType == Commodities.Gem)
            ModalShopDialog.InvokeAsync();
        else if (CommodityType == Shield)
            ModalPVPPurchaseShieldDialog.InvokeAsync();
    }

    void Refresh()
    {
        var laggedVersion = ProfileManager.LaggedCommoditiesVersion;
        if (CommodityType == Shield || (!cards.Changes() && laggedVersion == laggedCommoditiesVersion))
            return;

        laggedCommoditiesVersion = laggedVersion;
        buildingDefinitions =
        [
            .. Definitions(Profile.BuildingCards)
                .Where(definition => Produces(definition) || definition.GetStorageCapacities().ContainsKey(CommodityType)),
        ];
        if (HideIfNoBuildings && buildingDefinitions.Count > 0)
            (HideIfNoBuildings, Element.Visibility) = (false, UIElement.VisibilityType.Visible);

        if (!HideIfNoBuildings)
            amount.CountTo(Profile.LaggedCommodity(CommodityType), buildingDefinitions.Sum(Capacity));
    }

    static IEnumerable<BuildingCardDefinition> Definitions(IEnumerable<MetaCard> buildings) => buildings
        .Where(card => !card.IsFakeCard())
        .Select(card => BuildingCardDefinition.Definition(card))
        .OfType<BuildingCardDefinition>();

    bool Produces(BuildingCardDefinition definition) => definition.ProduceFID == CommodityType;

    int Capacity(BuildingCardDefinition definition) =>
        definition.GetStorageCapacities().GetValueOrDefault(CommodityType);

    void ShowShield()
    {
        var seconds = MenuMode_Helpers.GetShieldSeconds();
        if (seconds == shownShieldSeconds)
            return;

        shownShieldSeconds = seconds;
        ImageFill.Alive?.FillAmount = 0;
        TextBlockAmount.Alive?.Text = MenuMode_Helpers.FormatShield(seconds);
    }
}
