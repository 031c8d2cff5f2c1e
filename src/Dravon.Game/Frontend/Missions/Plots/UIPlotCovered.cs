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
    SignFade coin;

    /// <summary>How far the sign has moved down from its place.</summary>
    float lowered;

    protected override SignRank Rank => SignRank.Price;

    protected ArchGridCell Cell { get; private set; } = null!;

    /// <summary>Not a picture in their place, nor nothing.</summary>
    protected bool ShowsWords => !GivesWay && coin.Share < 0.5f;

    /// <summary>
    /// Half a price is only in the way, so one without room for all of it goes. The cell can be tapped all the same.
    /// </summary>
    public override void ShareRoom(SignRoom room, SignRank rank)
    {
        if (rank != Rank)
            return;

        var hasWords = room.PricesInWords > 0 && FindRoom(room, words);
        room.PricesInWords -= hasWords ? 1 : 0;
        GivesWay = !hasWords && !FindRoom(room, picture);
        coin.Follow(room, covered: hasWords);
    }

    /// <summary>
    /// At the picture's edge only the small picture stays in view. Words pushed in from there would seem to be about the next
    /// island.
    /// </summary>
    protected override Rect WordsIn(SignRoom room) => AroundMiddle(picture);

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

    protected override void ArrangeSign()
    {
        UiRoot!.Offset += new Vector2(0, lowered);
        (words.Scale, picture.Scale) = (new(1 - coin.Share), new(coin.Share));
    }

    /// <summary>
    /// What another sign would cover moves up or down as far as it must. What the counters cover does not, because it would
    /// come to stand on an island.
    /// </summary>
    bool FindRoom(SignRoom room, UIElement shape)
    {
        var place = InPicture(AroundMiddle(shape));
        foreach (var move in room.IsUnderCounters(place) ? [] : Moves)
        {
            var area = place with { Y = place.Y + move * place.Height };
            if ((shape == words && !room.IsInPicture(area)) || !room.TryTake(this, area))
                continue;

            lowered = room.Move(lowered, area.Y - place.Y, MoveSpeed);
            return true;
        }

        return false;
    }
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
