namespace Dravon;

/// <summary>The player's own island on the map. A tap offers to try its defences.</summary>
public sealed class UIPlotHome : UIPlotBase
{
    /// <summary>The name's place below the middle of the sign, before its offset.</summary>
    const float NameDown = 230;

    UIGrid nameGrid = null!;

    Vector2 NameOffset => new(0, 30 - 300 * ButtonPerspectiveScale);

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

    protected override Rect WordsIn(SignRoom room) => AroundMiddle(nameGrid, NameDown + NameOffset.Y);

    protected override void ArrangeSign() => nameGrid.Offset = NameOffset;
}
