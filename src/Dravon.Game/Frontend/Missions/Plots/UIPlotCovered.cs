namespace Dravon;

/// <summary>
/// The sign over a covered cell that lies next to an open one. The nearest few have words, and the others a small picture.
/// </summary>
public abstract class UIPlotCovered : UIPlotBase
{
    /// <summary>In heights of the sign: enough to clear an island's name.</summary>
    static readonly float[] Moves = [0, 0.4f, -0.4f, 0.8f, -0.8f];

    const float MoveSpeed = 300;

    UITextBlock textBlock = null!;
    UIElement words = null!, picture = null!;
    float wordsShare;

    public override int SignRank => 2;

    /// <summary>
    /// At the picture's edge only the small picture stays in view. Words pushed in from there would seem to be about the next
    /// island.
    /// </summary>
    protected override float SignLeft => picture.RenderSize.Width / UIManager.DefinitionScalar / 2;

    protected ArchGridCell Cell { get; private set; } = null!;

    /// <summary>Not a picture in their place, nor nothing.</summary>
    protected bool ShowsWords => !GivesWay && wordsShare > 0.5f;

    /// <summary>
    /// A sign that another would cover moves up or down as far as it must. Half a price is only in the way, so where there
    /// is no room for all of it the sign goes, and under the counters too: further down it would stand on an island. The
    /// cell can be tapped all the same.
    /// </summary>
    public override void ShareRoom(SignRoom room)
    {
        GivesWay = true;
        var hasWords = false;
        foreach (var move in room.IsUnderCounters(FullBox) ? [] : Moves)
        {
            var way = move * FullBox.Height;
            var box = FullBox with { Y = FullBox.Y + way };
            if (room.IsUnderCounters(box) || !room.IsFreeFor(box))
                continue;

            GivesWay = false;
            Lowered = Maths.MoveTowards(Lowered, way / UIManager.DefinitionScalar, MoveSpeed * Clock.UnscaledDelta);
            hasWords = UiRoot!.GetIsVisibleInHierarchy() && room.IsNearest(this, box);
            break;
        }

        Shrink(ref wordsShare, !hasWords);
        room.Take(UiRoot!);
    }

    protected void Bind(ArchGridCell cell, string text)
    {
        Cell = cell;
        if (UiRoot == null)
        {
            var sign = BindSign(Transform.Child(0).Host, cell.Name);
            textBlock = sign.Need<UITextBlock>("TextBlock:Price");
            (words, picture) = (sign.Need<UIElement>("Words"), sign.Need<UIElement>("Picture"));
        }

        textBlock.Text = text;
    }

    protected override void ArrangeSign() => (words.Scale, picture.Scale) = (new(wordsShare), new(1 - wordsShare));
}

/// <summary>The price of uncovering a cell.</summary>
public sealed class UIPlotAvailable : UIPlotCovered
{
    public void Bind(ArchGridCell cell, int revealCost) => Bind(cell, MenuMode_Helpers.FormatNumber(revealCost));

    public override void OnRelease(UIButton? button)
    {
        base.OnRelease(button);
        if (Cell.Flags != ArchGridCell.FlagsType.Available)
            return;

        Audio.Post("Hud/Select");
        ArchipelagoManager.Instance.RequestUncoverArch(Cell.Column, Cell.Row, priceIsShown: ShowsWords);
    }
}

/// <summary>Tells which search plane would reach a cell.</summary>
public sealed class UIPlotNeedPlane : UIPlotCovered
{
    int neededLevel;

    public void Bind(ArchGridCell cell, int radarLevel)
    {
        neededLevel = radarLevel;
        Bind(cell, TextManager.Msg("ARCH_PlaneLevelNeeded", ("<VALUE>", radarLevel)));
    }

    public override void OnClick(UIButton? button)
    {
    }

    /// <summary>Most of these signs are only a lock.</summary>
    public override void OnRelease(UIButton? button) =>
        ShowTip(TextManager.Msg("TOOLTIP_CloudNeedsPlane", ("<VALUE>", neededLevel)));
}
