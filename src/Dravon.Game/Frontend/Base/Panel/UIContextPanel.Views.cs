namespace Dravon;

// What the panel says and offers for a building, an obstacle, bare or locked ground, and a pier.
public sealed partial class UIContextPanel
{
    const string SelectTileSound = "Hud/Structure/Tile_Select";
    const string BoosterPrefix = "buildingBoost", ShortBoosterPrefix = "buildingBoostShort";

    /// <summary>Those that the view under way has offered; all others are collapsed at its end.</summary>
    readonly HashSet<XUIButton> offered = [];

    readonly List<XUIButton> allButtons = [];

    XUIButton buttonInfo = null!, buttonCollect = null!, buttonUpgrade = null!, buttonFinishNow = null!;
    XUIButton buttonFinishTroop = null!, buttonRemove = null!, buttonRaiseGround = null!, buttonLowerGround = null!;
    XUIButton buttonRotate = null!, buttonTroops = null!, buttonRearm = null!, buttonRearmAll = null!;
    XUIButton buttonHQDefence = null!, buttonResearch = null!, buttonPierSingle = null!, buttonPierAll = null!;
    XUIButton buttonPierReshuffle = null!, buttonBooster = null!, buttonOverload = null!;
    XUIButton buttonReduceBuildTime = null!, buttonBlocker = null!;

    UIGrid contentGrid = null!, infoGrid = null!;
    UITextBlock textBlockTitle = null!, textBlockLevel = null!, textBlockInfo = null!, textBlockOverloadTimer = null!;

    long shownSeconds;
    CardsWatch cards;

    /// <summary>Writes all texts and buttons anew for what is selected.</summary>
    public static void Refresh()
    {
        if (IsShowing())
            Live!.BuildView();
    }

    /// <summary>Not while it is at work on anything, nor at its top level.</summary>
    public static bool OffersUpgrade(MetaCard card) => card.CanUpgrade(immediate: false)
        is not (ResourceErrorType.AtMaximumLevel or ResourceErrorType.UnderConstruction
        or ResourceErrorType.SubContentUnderConstruction);

    static bool Researches(MetaCard card) =>
        card.FID.HasPrefix(MetaCard.BootCampPrefix) || card.FID.HasPrefix(MetaCard.WarFactoryPrefix);

    /// <returns>Zero unless the card is a booster that runs overloaded.</returns>
    static TimeSpan OverloadLeft(MetaCard card) =>
        card.TimeStamps is [{ } end, ..] && end.IsInTheFuture() ? end.SpanToServer() : TimeSpan.Zero;

    void BindTexts()
    {
        (contentGrid, infoGrid) = (Host.Need<UIGrid>("Grid:Content"), Host.Need<UIGrid>("Grid:Info"));
        textBlockTitle = Host.Need<UITextBlock>("TextBlock:Title");
        textBlockLevel = Host.Need<UITextBlock>("TextBlock:Level");
        textBlockInfo = Host.Need<UITextBlock>("TextBlock:Info");
        textBlockOverloadTimer = Host.Need<UITextBlock>("TextBlock: Time");
    }

    void BindButtons()
    {
        buttonInfo = BindForCard("Button:Info", _ => UIInfoDialog.Show());
        buttonCollect = BindForCard("Button:Collect", OnCollect);
        buttonUpgrade = BindForCard("Button:Upgrade", _ => UIUpgradeDialog.Show());
        buttonFinishNow = BindForCard("Button:FinishNow", OnFinishNow);
        buttonFinishTroop = BindForCard("Button:FinishTroop", OnFinishTroop);
        buttonRemove = Bind("Button:Remove", OnRemove);
        buttonRaiseGround = Bind("Button:RaiseGround", () => ChangeGround(cell => cell.RaiseGroundHeight()));
        buttonLowerGround = Bind("Button:LowerGround", () => ChangeGround(cell => cell.LowerGroundHeight()));
        buttonRotate = BindForCard("Button:Rotate", OnRotate);
        buttonTroops = Bind("Button:RequestTroops", ModalTroopRequestDialog.CheckAndInvokeAsync);
        buttonRearm = BindForCard("Button:Rearm", card => ModalBuildingDefenceDialog.InvokeAsync(card.IID));
        buttonRearmAll = Bind("Button:RearmAll", UIRearmAllDialog.Show);
        buttonHQDefence = BindForCard("Button:HQDefence", _ => ModalHQDefenceDialog.InvokeAsync());
        buttonResearch = BindForCard("Button:Research", OnResearch);
        buttonPierSingle = Bind("Button:PierSingle", OnPierSingle);
        buttonPierAll = Bind("Button:PierAll", OnPierAll);
        Bind("Button:PierNone", OnPierNone);
        buttonPierReshuffle = Bind("Button:PierReshuffle", OnPierReshuffle);
        buttonBooster = Bind("Button:Booster", UIBoosterDialog.Show);
        buttonOverload = BindForCard("Button:Overload", OnOverload);
        buttonReduceBuildTime = BindForCard("Button:ReduceBuildTime", OnReduceBuildTime);
        buttonBlocker = BindForCard("Button:Blocker", OnBlocker);
        BindBlockerMiniCard();
    }

    XUIButton Bind(string name, Action onClick)
    {
        allButtons.Add(buttons.Bind(Host, name, _ => onClick()));
        return allButtons[^1];
    }

    XUIButton BindForCard(string name, Action<MetaCard> onClick) => Bind(name, () =>
    {
        if (UIGame.SelectedCard is { } card)
            onClick(card);
    });

    /// <summary>Keeps times, prices and the collect button of the selected building current.</summary>
    void Follow(MetaCard card)
    {
        // Also where the time shows only minutes: the price of finishing falls in between.
        var left = card.ValidTimeTillUpgrade ? card.TimeTillUpgrade() : OverloadLeft(card);
        if ((long)left.TotalSeconds != shownSeconds || cards.HaveChanged)
        {
            shownSeconds = (long)left.TotalSeconds;
            BuildView();
        }

        if (LabelOf(card).Alive is { } label)
            buttonCollect.EnableButton(label.CanCollect());
    }

    void BuildView()
    {
        var card = UIGame.SelectedCard;
        var building = BuildingCardDefinition.Definition(card);
        var explains = building?.CanDisplayInBuildPanel() == false;
        cards.Note();
        contentGrid.SetShown(!explains);
        infoGrid.SetShown(explains);
        offered.Clear();
        buttonRemove.SetManagedText(
            building != null && MapEditorManager.LayoutEditorOpen ? "LAYOUT_Erase_Off" : "BUILD_Button_Remove");

        if (explains)
            ShowExplanation(building!);
        else if (building != null)
            ShowBuilding(card!, building);
        else if (UIGame.Instance.SelectedGridCell.Alive is not { } cell)
            ShowPier();
        else if (!cell.CanBuildOn())
            ShowLockedGround();
        else
            ShowGround(cell);

        foreach (var button in allButtons)
            button.GetUIButton()!.SetShown(offered.Contains(button));
    }

    void Offer(XUIButton button, bool when = true)
    {
        if (when)
            offered.Add(button);
    }

    void Say(string title, string line)
    {
        (textBlockTitle.Text, textBlockLevel.Text) = (title, line);
        textBlockLevel.SetShown(line.Length > 0);
    }

    void ShowExplanation(BuildingCardDefinition building)
    {
        Say(TextManager.Msg(building.Name), "");
        textBlockInfo.Text = building.Description == null ? "" : TextManager.Msg(building.Description);
    }

    void ShowBuilding(MetaCard card, BuildingCardDefinition building)
    {
        var busy = card.UnderConstruction(out var left);
        var decoration = building is { BuildingType: BuildingCardDefinition.BuildingTypeDecoration, Repositionable: true };
        Say(TextManager.Msg(building.Name), (decoration, busy, building.Level) switch
        {
            (true, _, _) => "",
            (_, false, var level) => TextManager.Msg("CONTEXTPANEL_Level", level),
            (_, true, 0) => TextManager.Msg("CONTEXTPANEL_UnderConstruction", MenuMode_Helpers.FormatTimeShort(left)),
            (_, true, var level) => TextManager.Msg("CONTEXTPANEL_Upgrading", level, MenuMode_Helpers.FormatTimeShort(left)),
        });

        if (MapEditorManager.LayoutEditorOpen)
        {
            Offer(buttonRemove, MapEditorManager.LayoutEditorCanRemoveBuildingCard(card));
            buttonRemove.EnableButton();
        }
        else if (RBaseManager.Instance.EnteredRBase)
        {
            Offer(buttonInfo);
        }
        else if (decoration)
        {
            Offer(buttonRemove, building.LevelUpID != null);
            Offer(buttonRotate);
            buttonRemove.EnableButton(!busy);
            buttonRotate.EnableButton(!rotateInFlight);
        }
        else
        {
            OfferGrowth(card, building, busy);
            if (!busy)
                OfferServices(card, building);
        }
    }

    void OfferGrowth(MetaCard card, BuildingCardDefinition building, bool busy)
    {
        Offer(buttonInfo);
        Offer(buttonUpgrade, OffersUpgrade(card));
        if (building is { ProduceRate: > 0, ProduceFID: { } goods })
        {
            Offer(buttonCollect);
            buttonCollect.SetImageAtlasSprite(goods);
        }

        if (building.Level >= 1 && card.FID.HasPrefix("buildingBlocker_"))
        {
            Offer(buttonBlocker);
            PopulateBlockerMiniCard();
        }

        if (!busy)
            return;

        var gems = card.GetFinishCost();
        Offer(buttonFinishNow);
        buttonFinishNow.SetText(gems < 1 ? TextManager.Msg("commodityValueFree") : MenuMode_Helpers.FormatNumber(gems));
        Offer(buttonReduceBuildTime, gems >= 1 && MenuController.Instance.VideoAdEnabled());
        buttonReduceBuildTime.SetText(
            $"-{MenuMode_Helpers.FormatTimeShort(TimeSpan.FromSeconds(Tunables.AdvertTimeReduction))}");
    }

    /// <summary>What a building does for the player while nobody works on it.</summary>
    void OfferServices(MetaCard card, BuildingCardDefinition building)
    {
        Offer(buttonTroops, building.IsHeadquarters);
        Offer(buttonHQDefence, building.IsHeadquarters);
        Offer(buttonResearch, Researches(card));
        Offer(buttonFinishTroop, card.GetContentUnderResearch(out _));

        // The headquarters has a dialog of its own, and a new garage has nothing loaded yet.
        var reloads = card.CanReArm() && !building.IsHeadquarters;
        Offer(buttonRearm, reloads || building.IsVehicleBunker());
        buttonRearm.SetText(TextManager.Msg(building.IsVehicleBunker() ? "DEFENCES_Equip" : "BUILD_Button_Rearm"));
        Offer(buttonRearmAll, reloads);
        buttonRearmAll.EnableButton(reloads && card.CanReArmAll());
        if (building.Level == 0)
            return;

        Offer(buttonBooster, card.FID.HasPrefix(BoosterPrefix) || card.FID.HasPrefix(BuildingCardDefinition.FlakCannon));
        if (!card.FID.HasPrefix(BoosterPrefix) || card.FID.HasPrefix(ShortBoosterPrefix))
            return;

        var left = OverloadLeft(card);
        Offer(buttonOverload);
        buttonOverload.EnableButton(left == TimeSpan.Zero);
        textBlockOverloadTimer.Text = MenuMode_Helpers.FormatTimeShort(
            left == TimeSpan.Zero ? TimeSpan.FromSeconds(Tunables.BuildingOverloadTime) : left);
    }

    void ShowPier()
    {
        if (UIGame.Instance.SelectedPier.Alive is not { } pier)
            return;

        Audio.Post(SelectTileSound, Host);
        ExplainPier(pier);
        buttonPierSingle.SetText(TextManager.Msg("BUILD_Button_PierSingle", pier.PierNumberUI));
        Offer(buttonPierReshuffle);
    }

    void ExplainPier(UIIndexer pier)
    {
        if (MissionManager.GetIslandCards() is not { } island)
            return;

        var held = island.HoldPercent(pier.PierID);
        var outlook = RBaseManager.Instance.EnteredRBase ? "" : Outlook(island, pier.PierID, held);
        Say(
            TextManager.Msg("BUILD_PierTitle", pier.PierNumberUI),
            TextManager.Msg("BUILD_PierInfo", held, outlook).Trim());
    }

    /// <summary>What will change that share. Of two changes there is room for the larger.</summary>
    static string Outlook(IslandCards island, int pierID, int held)
    {
        var (loaded, noticed) = (island.HoldPercent(pierID, loaded: true), island.HoldPercent(pierID, noticed: true));
        if (held - noticed > loaded - held)
            return TextManager.Msg("BUILD_PierInfo_NewHQ", noticed);

        return held < loaded
            ? TextManager.Msg("BUILD_PierInfo_Unloaded", loaded)
            : TextManager.Msg("BUILD_PierInfo_Loaded");
    }

    void ShowLockedGround()
    {
        Audio.Post("Hud/Error", Host);
        Say(TextManager.Msg("CONTEXTPANEL_Locked"), TextManager.Msg("CONTEXTPANEL_ExtraSegments"));
    }

    void ShowGround(GridCell cell)
    {
        Offer(buttonRaiseGround);
        Offer(buttonLowerGround);
        UpdateGroundButtons(cell);
        if (cell.PlacementObj == null
            || CardDefinitionManager.Instance.CardDefinition<PlacementCardDefinition>(cell.PlacementID) is not { } obstacle)
        {
            Audio.Post(SelectTileSound, Host);
            Say(TextManager.Msg("CONTEXTPANEL_Ground"), "");
            return;
        }

        // In another climate the palm is no palm.
        var name = ThemeManager.Instance.CurrentTheme() == "TRO" ? obstacle.Name : obstacle.GenericName ?? obstacle.Name;
        var inRBase = RBaseManager.Instance.EnteredRBase;
        Say(TextManager.Msg(name), inRBase ? "" : TextManager.Msg(obstacle.Description));
        if (inRBase || Profile.GetPlacementCardAtLocation(cell.Location) is not { FID: not PlacementCardDefinition.Cleared } card)
            return;

        Offer(buttonRemove);
        buttonRemove.EnableButton(!card.UnderConstruction());
    }

    void UpdateGroundButtons(GridCell cell)
    {
        buttonRaiseGround.EnableButton(cell.CanRaiseGround());
        buttonLowerGround.EnableButton(cell.CanLowerGround());
    }

    void BindBlockerMiniCard()
    {
        blockerMiniCard.Bind(buttonBlocker.GetUIButton()!.Host.Need("UI Small Squad Card"));
        blockerMiniCard.EnableClick(_ => OnBlocker(UIGame.SelectedCard));
        blockerMiniCard.EnabledPreviewOnLongClick(1);
        blockerMiniCard.EnabledPreviewOnPressureTouch();
    }

    void PopulateBlockerMiniCard()
    {
        if (UIGame.SelectedCard?.AssignedIIDs is not [var id, ..] || Profile.Card(CardTypes.Squad, id) == null)
        {
            blockerMiniCard.PopulateAsEmpty();
            return;
        }

        blockerMiniCard.Populate(id, showRank: false, showATK: false);
        blockerMiniCard.HideNew();
    }
}
