namespace Dravon;

/// <summary>An island to raid. Its sign has a name, a strength, and a bubble with what there is to win.</summary>
public abstract class UIPlotIsland : UIPlotBase
{
    const int ResourceSlots = 3;
    const float IconPitch = 40;

    /// <summary>Where the plate with the name begins, from the middle of the sign.</summary>
    const float NameLeft = -96;

    /// <summary>How far the strength moves right from its place, to its name or to where it stands alone.</summary>
    const float StrengthToName = 15, StrengthToMiddle = 116;

    static readonly Colour EnemyColour = Colour.FromBytes(255, 90, 80), OwnColour = Colour.FromBytes(53, 164, 234);

    UIImage[] imageResourceRewards = [];
    UIGrid nameGrid = null!, circleSmallGrid = null!;
    UIButton prizeButton = null!;
    float prizeShare = 1, nameShare = 1, strengthShare = 1;

    /// <summary>At the picture's edge the sign makes room for a name. A strength alone stays at its island.</summary>
    float widthShare = 1;

    protected override float SignTop => 75;

    protected override float WordsHeight => 60;

    protected override float WordsLeft => Maths.Lerp(StrengthReach, base.WordsLeft, widthShare);

    protected override float SignRight =>
        Maths.Lerp(StrengthReach, NameLeft + nameGrid.RenderSize.Width / UIManager.DefinitionScalar, widthShare);

    protected UITextBlock TextBlockLevel { get; private set; } = null!;

    protected UIGrid RewardGrid { get; private set; } = null!;

    protected UIGrid CircleLargeGrid { get; private set; } = null!;

    /// <summary>Not its strength alone, nor nothing.</summary>
    protected bool ShowsName => !GivesWay && nameShare > 0.5f;

    float StrengthReach => circleSmallGrid.RenderSize.Width / UIManager.DefinitionScalar / 2;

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
    /// From afar some islands have room for their strength alone, or not even that. The prize stands high above the name,
    /// and may get under the counters, or another island's name, while the name does not. Where none shows, a click means
    /// the island behind.
    /// </summary>
    public override void ShareRoom(SignRoom room)
    {
        base.ShareRoom(room);
        var scale = UiRoot!.Scale.X;
        var prize = RewardGrid.GetIsVisibleInHierarchy() ? RewardGrid : CircleLargeGrid;
        Shrink(ref prizeShare, room.IsUnderCounters(prize, scale) || room.IsUnderName(this, prize, scale));
        RewardGrid.Scale = CircleLargeGrid.Scale = new(prizeShare);
        prizeButton.SetShown(prizeShare > 0 && prize.GetIsVisibleInHierarchy());

        Shrink(ref widthShare, !room.HasNames);
        TakeOrYield(
            room, nameGrid, ref nameShare, yields: !room.HasNames, before: circleSmallGrid.RenderSize.Width / 2);
        Shrink(ref strengthShare, nameShare == 0 && room.IsUnderNearerName(this, circleSmallGrid, scale));
        circleSmallGrid.Scale = new(strengthShare);
        if (strengthShare > 0)
            room.TakeName(this, circleSmallGrid);
        room.Take(CircleLargeGrid);
        room.Take(RewardGrid);
    }

    protected Vector2 Raised(float height) => new(0, -10 * ButtonPerspectiveScale - height);

    protected override void ArrangeSign()
    {
        nameGrid.Offset = Raised(80);
        RewardGrid.Offset = CircleLargeGrid.Offset = Raised(155) with { X = -Aside }; // the prize stays over its island
        circleSmallGrid.Offset = Raised(145) with { X = Maths.Lerp(StrengthToMiddle, StrengthToName, nameShare) };
    }
}
