namespace Dravon;

/// <summary>Shows what a building's next level brings and costs, and orders it: on a timer, or at once for gems.</summary>
public sealed class UIUpgradeDialog : UISingleDialog<UIUpgradeDialog>
{
    const int UnlocksInARow = 5;

    readonly XUIPurchaseButton buttonImmediate = new() { AsksSooner = true };

    XUIButton buttonUpgrade = null!;
    MetaID? selectedCardID;
    BuildingCardDefinition? offered;
    BuildingPortrait? portrait;

    protected override string BackgroundName => "Button: Close";

    /// <summary>Looked up afresh: every reply brings a new record.</summary>
    MetaCard? SelectedCard => Profile.FindCard(selectedCardID);

    /// <summary>For the building that is selected.</summary>
    public static void Show() => Open(UIGame.Instance.TemplateDialogUpgrade, holdTaps: true);

    /// <param name="onComplete">Runs when the dialog has gone; not if it was closing already.</param>
    public static void Hide(Action? onComplete = null) => Dialog.Alive?.PlayClosing(BodySeconds, onComplete);

    public static UIButton? GetUpgradeButton() => Dialog.Alive?.buttonUpgrade.GetUIButton();

    public static UIButton? GetCancelButton() => Dialog.Alive?.ButtonCancel.GetUIButton();

    public static MetaCard? GetSelectedCard() => Dialog.Alive?.SelectedCard;

    protected override void SetUp()
    {
        selectedCardID = UIGame.SelectedCard?.IID;
        buttonUpgrade = Buttons.Bind(Host, "Button:Upgrade", _ => OnUpgrade());
        buttonUpgrade.SetClickSFX(XUIButton.SFX.None);
        buttonImmediate.Bind(Host.Need<UIButton>("Button:Immediate"), _ => OnImmediate(), _ => Hide(), _ => Reopen(), false);
        buttonImmediate.AddButtonHandlers();
        if (SelectedCard is not { } card || BuildingCardDefinition.Definition(card) is not { } building)
            return;

        ShowUnlocks(building);
        if (building.NextLevelDefinition() is not { } next)
            return;

        offered = building;
        Host.Need<UITextBlock>("TextBlock:Title").Text =
            TextManager.Msg("UPGRADEDIALOG_UpgradeToLevel", TextManager.Msg(building.Name), next.Level);
        var info = TextManager.Msg(next.Description);
        Host.Need<UITextBlock>("TextBlock:TypeInfo").Text =
            BringsGunPlace(building) ? $"{info}\n{TextManager.Msg("UPGRADEDIALOG_GunPlace")}" : info;
        Host.Need<UITextBlock>("TextBlock:Level").Text = TextManager.Msg("INFODIALOG_Level", next.Level);
        UIInfoDialog.AddStatLines(
            Host.Need<UIStackPanel>("StackPanel:Info"),
            BuildingCardDefinition.GetUpgradeVariables(card)!.Where(line => line.Value2?.Invoke() is not (null or "" or "0")));

        ShowOffer(card, building);
    }

    /// <summary>Meanwhile a headquarters can be finished, or this very building.</summary>
    protected override void OnCardsChanged()
    {
        if (offered == null)
            return;

        if (SelectedCard is { } card && !card.UnderConstruction() && BuildingCardDefinition.Definition(card) == offered)
            ShowOffer(card, offered);
        else
            Hide();
    }

    protected override void OnStarted()
    {
        if (SelectedCard is { } card && BuildingCardDefinition.NextLevelDefinition(card) is { } next)
            portrait = new BuildingPortrait(card, next, Host.Need("Image:Type"));
    }

    protected override void OnDestroyed()
    {
        portrait?.Release();
        base.OnDestroyed();
    }

    protected override void OnCancel() => Hide();

    /// <returns>Why the upgrade cannot be had for any price; null if it can.</returns>
    static string? AlertFor(MetaCard card, BuildingCardDefinition building) => card.CanUpgrade(immediate: false) switch
    {
        ResourceErrorType.InsufficientExperience =>
            TextManager.Msg("UPGRADEDIALOG_InsufficientExperience", building.GetRequirementValue(Commodities.XP)),
        ResourceErrorType.InsufficientHeroLevel =>
            TextManager.Msg("UPGRADEDIALOG_InsufficientHeroLevel", building.GetRequirementValue("heroLevel")),
        ResourceErrorType.InsufficientMission => TextManager.Msg("UPGRADEDIALOG_InsufficientMission"),
        ResourceErrorType.MissingDependency => building.GetMissingDependenciesAsText(),
        _ => null,
    };

    /// <summary>The prices, or why there is nothing to buy.</summary>
    void ShowOffer(MetaCard card, BuildingCardDefinition building)
    {
        var alert = AlertFor(card, building);
        var textBlockAlert = Host.Need<UITextBlock>("TextBlock:Alert");
        textBlockAlert.Text = alert ?? "";
        textBlockAlert.SetShown(alert != null);
        Host.Need<UIGrid>("Grid:Buttons").SetShown(alert == null);
        if (alert == null)
            ShowPrices(building);
    }

    /// <summary>After a price was declined. A hint may have opened the dialog without selecting its building.</summary>
    void Reopen()
    {
        if (UIGame.SelectedCard != null)
            Show();
        else if (SelectedCard is { } card && LevelBuilder.Instance.GetGridCell(card).Alive is { } cell)
            UIContextPanel.ShowUpgrade(cell);
    }

    static bool BringsGunPlace(BuildingCardDefinition building) => MissionManager.GetIslandCards() is { } island
        && island.CountAvailableHQTurretSlots(building.LevelUpReward) > island.CountAvailableHQTurretSlots();

    void ShowUnlocks(BuildingCardDefinition building)
    {
        // By building: "U:2" for two more of it, "N:1" for one of a new kind.
        var unlocked = building.GetDefinitionsUnlockedAtLevel(building.Level + 1);
        if (building.LevelUpReward?.Any(reward => reward.HasPrefix(Commodities.LandDeed)) == true)
            unlocked[Commodities.LandDeed] = "U:1";

        Host.Need<UIGrid>("Grid:Unlocks").SetShown(unlocked.Count > 0);
        var tiles = Host.Need<UIUniformGrid>("UniformGrid:Unlocks");
        tiles.Rows = (unlocked.Count + UnlocksInARow - 1) / UnlocksInARow;
        tiles.Columns = Math.Min(unlocked.Count, UnlocksInARow);
        foreach (var (id, gain) in unlocked)
        {
            var tile = UIGame.Instance.TemplateBuildingUnlocked!.Copy(tiles.Host);
            tile.Need<UITextBlock>("TextBlock:Info").Text = gain.Split(':') switch
            {
                ["U", var more] => TextManager.Msg("UPGRADEDIALOG_UnlocksAmount", more),
                ["N", var first] => TextManager.Msg("UPGRADEDIALOG_UnlocksNewAmount", first),
                _ => "",
            };
            tile.Need<UIImage>("Image:Icon").AtlasSprite =
                CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(id)?.Icon ?? id;
        }
    }

    void ShowPrices(BuildingCardDefinition building)
    {
        var (cost, atOnce) = (building.GetBuildCost(), building.GetImmediateBuildCost());
        var isChoice = PriceRow.IsChoice(atOnce, cost);
        Host.Need<UIElement>("Grid:Immediate").SetShown(isChoice);
        var upgrade = Host.Need<UIElement>("Grid:Upgrade");
        (upgrade.Column, upgrade.ColumnSpan) = isChoice ? (1, 1) : (0, 2);
        buttonImmediate.PopulateForCommodities(atOnce);
        buttonImmediate.GetButton().SetText(TextManager.Msg("UPGRADEDIALOG_ButtonText_Instant"));
        AddAmounts("Grid:Immediate", atOnce);
        AddAmounts("Grid:Upgrade", cost);
        Host.Need<UITextBlock>("TextBlock:Time").Text = MenuMode_Helpers.FormatTimeShort(building.GetBuffedLevelUpTime());
    }

    void AddAmounts(string grid, List<CommodityAmount> amounts) =>
        PriceRow.Show(Host.Need(grid).Need<UIStackPanel>("StackPanel:Currency"), amounts);

    // From here on all may run after the dialog has gone, and touches none of its elements.
    void OnUpgrade()
    {
        if (SelectedCard is not { } card)
        {
            Hide();
            return;
        }

        switch (card.CanUpgrade(immediate: false))
        {
            case ResourceErrorType.InsufficientBuilders:
                Audio.Post("Hud/Select");
                Hide(() => UIBuildersDialog.Show(insufficientBuilders: true, _ => OnUpgrade(), null));
                return;
            case ResourceErrorType.InsufficientFunds:
                Audio.Post("Hud/InsufficientFunds");
                ModalPurchaseResourceDialog.OfferShortfall(() => card.GetUpgradeCost(immediate: false), _ => ProcessUpgrade());
                break;
            case ResourceErrorType.None:
                Audio.Post("Hud/Select");
                ProcessUpgrade();
                break;
            case var why:
                Log.Info($"CAN'T UPGRADE : {why}");
                break;
        }

        Hide();
    }

    void ProcessUpgrade() =>
        MenuMode_Helpers.AskServer(done => Profile.RequestLevelUp(selectedCardID!, 1, immediate: false, done), () =>
        {
            if (SelectedCard is { ValidTimeTillUpgrade: true } card && UIContextPanel.LabelOf(card).Alive is { } label)
            {
                label.SetMode(ResourceItem.Mode.Upgrading);
                UIGame.BeginConstruction(LevelBuilder.Instance.GetGridCell(card)!, card);
            }
        });

    void OnImmediate()
    {
        switch (SelectedCard?.CanUpgrade(immediate: true))
        {
            case ResourceErrorType.InsufficientFunds:
                ModalShopDialog.InvokeAsync();
                break;
            case ResourceErrorType.None:
                UIHelper.ShowServerWaitDialog(0.5f);
                MenuController.Instance.StartCoroutine(ImmediateUpgrade_Async(SelectedCard!));
                break;
            case { } why:
                Log.Info($"CAN'T UPGRADE : {why}");
                break;
        }

        Hide();
    }

    static Steps ImmediateUpgrade_Async(MetaCard card)
    {
        var cell = LevelBuilder.Instance.GetGridCell(card);
        var upgrade = new ServerWait();
        Audio.Post("Hud/Spend_Gems", cell.Alive?.Host);
        Profile.RequestLevelUp(card.IID, 1, immediate: true, upgrade.Done);
        yield return upgrade;

        // The experience that it earns waits on the card, and is shown by whoever collects it from there.
        if (!upgrade.Failed && !upgrade.Refused && cell != null)
            yield return Wait.For(cell.CreateBuilding_Async(MapEditorManager.Instance.EditorIslandCards(refresh: true)!, false));

        UIHelper.DismissServerWaitDialog();
        if (upgrade.Failed)
            ServerErrorHandler.ProcessServerError();
    }
}
