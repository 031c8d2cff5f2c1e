namespace Dravon;

/// <summary>The player's own island on the map. A tap offers to try its defences.</summary>
public sealed class UIPlotHome : UIPlotBase
{
    UIGrid nameGrid = null!;
    float nameShare = 1;

    protected override float SignTop => 80;

    protected override float WordsLeft => nameGrid.RenderSize.Width / UIManager.DefinitionScalar / 2;

    public override void Bind(ArchGrid grid)
    {
        var sign = UiRoot != null ? UiRoot.Host : BindSign(Templates.PrefabPlotHome!.Copy(), "Home");
        nameGrid = sign.Need<UIGrid>("Grid:Name");
        sign.Need<UIGrid>("Grid: CircleSmall").SetShown(false);
        PlotChanged();
    }

    public override void PlotChanged() => UiRoot!.Host.Need<UITextBlock>("TextBlock:Level").Text =
        $"{ArchipelagoManager.BuildingLevel(BuildingCardDefinition.BuildingSubTypeHomeBase)}";

    public override void OnRelease(UIButton? button)
    {
        base.OnRelease(button);
        Audio.Post("Hud/Select");
        MenuController.Instance.ShowAttackDialog(MetaConstsManager.MetaConsts.MissionUID_pvpBaseTest, null);
    }

    public override void ShareRoom(SignRoom room)
    {
        base.ShareRoom(room);
        TakeOrYield(room, nameGrid, ref nameShare);
    }

    protected override void ArrangeSign() => nameGrid.Offset = new(0, 30 - 300 * ButtonPerspectiveScale);
}
