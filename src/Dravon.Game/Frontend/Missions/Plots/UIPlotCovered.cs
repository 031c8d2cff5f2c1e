namespace Dravon;

/// <summary>The words over a covered cell that lies next to an open one. They fade with the distance.</summary>
public abstract class UIPlotCovered : UIPlotBase
{
    /// <summary>In heights of the sign: enough to clear an island's name.</summary>
    static readonly float[] Moves = [0, 0.4f, -0.4f, 0.8f, -0.8f];

    const float MoveSpeed = 300;

    UITextBlock textBlock = null!;

    public override int SignRank => 2;

    protected ArchGridCell Cell { get; private set; } = null!;

    /// <summary>
    /// A sign that another would cover moves up or down as far as it must. Half a price is only in the way, so where there
    /// is no room for all of it the sign goes, and under the counters too: further down it would stand on an island. The
    /// cell can be tapped all the same.
    /// </summary>
    public override void ShareRoom(SignRoom room)
    {
        GivesWay = true;
        foreach (var move in room.IsUnderCounters(FullBox) ? [] : Moves)
        {
            var way = move * FullBox.Height;
            var box = FullBox with { Y = FullBox.Y + way };
            if (room.IsUnderCounters(box) || !room.IsFreeFor(box))
                continue;

            GivesWay = false;
            Lowered = Maths.MoveTowards(Lowered, way / UIManager.DefinitionScalar, MoveSpeed * Clock.UnscaledDelta);
            break;
        }

        if (UiRoot != null)
            room.Take(UiRoot);
    }

    protected void Bind(ArchGridCell cell, string text)
    {
        Cell = cell;
        if (UiRoot == null)
            textBlock = BindSign(Transform.Child(0).Host, cell.Name).Need<UITextBlock>("TextBlock:Price");

        textBlock.Text = text;
    }

    // Where the map usually stands, the scale is about a half, and a price must be readable there.
    protected override void ArrangeSign() =>
        textBlock.FontColour = textBlock.FontColour.WithAlpha(Maths.Clamp01(ButtonPerspectiveScale * 4 - 1.2f));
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
        ArchipelagoManager.Instance.RequestUncoverArch(Cell.Column, Cell.Row);
    }
}

/// <summary>Tells which search plane would reach a cell.</summary>
public sealed class UIPlotNeedPlane : UIPlotCovered
{
    public void Bind(ArchGridCell cell, int radarLevel) =>
        Bind(cell, TextManager.Msg("ARCH_PlaneLevelNeeded", ("<VALUE>", radarLevel)));

    public override void OnClick(UIButton? button)
    {
    }

    public override void OnRelease(UIButton? button)
    {
    }
}
