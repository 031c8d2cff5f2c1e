namespace Dravon;

/// <summary>A building in the build menu: how many the player has, its time and price, or why it cannot be had.</summary>
public sealed class UIBuildPanel : UIBuildPanelBase
{
    CardsWatch cards;

    /// <returns>Null if one more can be added.</returns>
    public static string? Obstacle(BuildingCardDefinition building)
    {
        if (building.HasMissingDependencies())
            return building.GetMissingDependenciesAsText();

        var owned = building.CountOwned();
        if (owned < building.BuildingLimit())
            return null;

        if (building.BuildingLimitIncreasesAtLevel() is not (>= 1 and var level))
            return TextManager.Msg("BUILDREQUIREMENT_Maximum");

        var headquarters = TextManager.Msg(ProfileManager.Instance.GetHQ()?.Name);
        return TextManager.Msg(owned > 0 ? "BUILDREQUIREMENT_Level" : "BUILDREQUIREMENT_LevelFirst", headquarters, level);
    }

    protected override void OnStep()
    {
        if (!cards.HaveChanged || Def == null)
            return;

        SetupPanel();
        SetDisabled(!CanBeBuilt());
    }

    protected override bool CanBeBuilt() => Def!.CanBeAdded();

    protected override void SetupPanel()
    {
        cards.Note();
        var building = Def!;
        var obstacle = Obstacle(building);
        TextBlockName.Text = TextManager.Msg(building.Name);
        Host.Need<UITextBlock>("TextBlock:SubName").Text = TextManager.Msg(building.SubName);
        Host.Need<UIElement>("Grid:Details").SetShown(obstacle == null);
        var message = Host.Need<UITextBlock>("TextBlock:Message");
        message.SetShown(obstacle != null);
        message.Text = obstacle ?? "";
        if (obstacle != null)
            return;

        Host.Need<UITextBlock>("TextBlock:Quantity").Text = $"{building.CountOwned()}/{building.BuildingLimit()}";
        Host.Need<UITextBlock>("TextBlock:BuildTime").Text = MenuMode_Helpers.FormatTimeShort(building.GetBuffedLevelUpTime());
        var prices = Host.Need<UIStackPanel>("StackPanel:Currency");
        prices.DestroyChildElements();
        foreach (var cost in building.GetBuildCost().DefaultIfEmpty(new CommodityAmount("commodityCash", 0)))
            UIGame.Instance.TemplateCurrencyAmount!.Copy(prices.Host).Get<UICommodityAmount>()!.Commodity = cost;
    }
}
