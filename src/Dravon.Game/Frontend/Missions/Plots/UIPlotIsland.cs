namespace Dravon;

/// <summary>An island to raid. Its sign has a name, a strength, and a bubble with what there is to win.</summary>
public abstract class UIPlotIsland : UIPlotBase
{
    const int ResourceSlots = 3;
    const float IconPitch = 40;

    /// <summary>How far the strength moves right from its place, to its name or to where it stands alone.</summary>
    const float StrengthToName = 15, StrengthToMiddle = 116;

    /// <summary>Where the plate with the name begins, and the middle of both below that of the sign.</summary>
    const float NameLeft = -96, WordsDown = 78;

    /// <summary>The room that the words of a won island need: some air belongs to it.</summary>
    static readonly Rect WonWords = new(-195, 51, 390, 120);

    /// <summary>What nothing may hide of a prize. It ends below it: a name right there would seem to be its own.</summary>
    static readonly Rect Prize = new(-24, -143, 48, 110);

    static readonly Colour EnemyColour = Colour.FromBytes(255, 90, 80), OwnColour = Colour.FromBytes(53, 164, 234);

    UIImage[] imageResourceRewards = [];
    UIGrid nameGrid = null!, circleSmallGrid = null!;
    UIButton prizeButton = null!;
    SignFade prize, name;

    protected Vector2 NameScale => new(name.Share);

    protected UITextBlock TextBlockLevel { get; private set; } = null!;

    protected UIGrid RewardGrid { get; private set; } = null!;

    protected UIGrid CircleLargeGrid { get; private set; } = null!;

    /// <summary>Not its strength alone, nor nothing.</summary>
    protected bool ShowsName => !GivesWay && name.Share > 0.5f;

    bool HasPrize => RewardGrid.GetIsVisibleInHierarchy() || CircleLargeGrid.GetIsVisibleInHierarchy();

    protected SceneObject BindIsland(SceneObject template)
    {
        var sign = BindSign(template.Copy(), $"{PlotIndex}");
        TextBlockLevel = sign.Need<UITextBlock>("TextBlock:Level");
        (nameGrid, RewardGrid) = (sign.Need<UIGrid>("Grid:Name"), sign.Need<UIGrid>("Grid:Reward"));
        CircleLargeGrid = sign.Need<UIGrid>("Grid: CircleLarge");
        circleSmallGrid = sign.Need<UIGrid>("Grid: CircleSmall");
        prizeButton = sign.Need<UIButton>("IconButton");
        imageResourceRewards =
            [.. Enumerable.Range(0, ResourceSlots).Select(slot => sign.Need<UIImage>($"Image:ResourceReward{slot}"))];
        return sign;
    }

    /// <summary>An island that is won has a tick.</summary>
    /// <param name="own">The player holds it, so its strength is no warning in red.</param>
    protected void ShowStrength(bool won, bool own = false)
    {
        var hex = UiRoot!.Host.Need<UIImage>("Image Outer Small");
        (hex.AtlasSprite, hex.VertexColour) =
            won ? ("Hex_Tick", Colour.White) : ("Hex_Base", own ? OwnColour : EnemyColour);
        TextBlockLevel.SetDrawn(!won);
    }

    /// <summary>A heap of the first of them also stands on the island.</summary>
    protected void ShowResources(params string[] commodities)
    {
        var count = Math.Min(commodities.Length, ResourceSlots);
        CircleLargeGrid.SetShown(count > 0);
        for (var slot = 0; slot < ResourceSlots; slot++)
        {
            var icon = imageResourceRewards[slot];
            icon.SetShown(slot < count);
            if (slot < count)
                (icon.AtlasSprite, icon.Offset) = (commodities[slot], new((slot - (count - 1) / 2f) * IconPitch, 0));
        }

        var proxy = Host.Need("BuildingProxy");
        if (count > 0 && proxy.Transform.ChildCount == 0)
        {
            ArchipelagoManager.Instance.CommodityToBuildingGOMap.GetValueOrDefault(commodities[0]).Alive
                ?.Copy(proxy).SetLayer(proxy.Layer, below: true);
        }
    }

    /// <summary>
    /// Where there is no room for its name an island keeps its strength, and its prize where nothing lies over that.
    /// </summary>
    public override void ShareRoom(SignRoom room, SignRank rank)
    {
        if (rank == Rank)
        {
            var words = rank == SignRank.Won ? WonWords : Words(nameShare: 1);
            var hasName = room.HasNames && room.TryTake(this, InPicture(words));
            name.Follow(room, !hasName);
            GivesWay = !hasName && (rank == SignRank.Won || !room.TryTake(this, InPicture(Words(nameShare: 0))));
        }
        else if (rank == SignRank.Prize && HasPrize)
        {
            prize.Follow(room, !room.TryTake(this, InPicture(Prize with { X = Prize.X - Aside })));
        }
    }

    protected Vector2 Raised(float height) => new(0, -10 * ButtonPerspectiveScale - height);

    /// <summary>
    /// At the picture's edge the sign makes room for a name, and some air before it. A strength alone stays at its island.
    /// </summary>
    protected override Rect WordsIn(SignRoom room)
    {
        var (words, air) = (Words(room.NameShare), StrengthToName * room.NameShare);
        return words with { X = words.X - air, Width = words.Width + air };
    }

    protected override void ArrangeSign()
    {
        (nameGrid.Offset, nameGrid.Scale) = (Raised(80), NameScale);
        RewardGrid.Scale = CircleLargeGrid.Scale = new(prize.Share);
        prizeButton.SetShown(HasPrize && prize.Share > 0); // else a click there means the island behind
        RewardGrid.Offset = CircleLargeGrid.Offset = Raised(155) with { X = -Aside }; // the prize stays over its island
        circleSmallGrid.Offset = Raised(145) with { X = Maths.Lerp(StrengthToMiddle, StrengthToName, name.Share) };
    }

    /// <summary>The strength, and so much of the name beside it.</summary>
    Rect Words(float nameShare)
    {
        var strength = AroundMiddle(circleSmallGrid, WordsDown);
        var right = NameLeft + nameGrid.RenderSize.Width / UIManager.DefinitionScalar;
        return Rect.FromEdges(
            strength.X - nameShare * (StrengthToMiddle - StrengthToName), strength.Y,
            Maths.Lerp(strength.XMax, right, nameShare), strength.YMax);
    }
}
