namespace Dravon;

/// <summary>One cell of the sea map, with the island, price, chest and cloud that it carries.</summary>
public sealed class ArchGridCell : Script
{
    /// <remarks><see cref="FakeBought"/> counts as open while the server has not answered yet.</remarks>
    public enum FlagsType { NotAvailable, Available, FakeBought, Bought, NeedPlane }

    const float Thickness = 0.1f, CloudSeconds = 0.45f;

    /// <summary>A cloud that is next in line has thinned out to this share.</summary>
    const float ThinCloud = 0.58f;

    static Mesh? collisionMesh;

    UIPlotBase? plot, plotAvailable, plotChest, archDrop;
    SceneObject? cloud;
    float? cloudSize;

    public GridLocation Location { get; private set; }

    public int Row => Location.Row;

    public int Column => Location.Column;

    public ArchGrid Parent { get; private set; } = null!;

    [Runtime]
    public FlagsType Flags { get; set; }

    /// <summary>Until the search plane is there, a cell that has been paid for lies under its clouds.</summary>
    public bool AwaitsPlane { get; set; }

    public bool IsUncovered => !AwaitsPlane && Flags is (FlagsType.Bought or FlagsType.FakeBought);

    static UIPrefabContainer Templates => MenuController.Instance.UiPrefabs!;

    public static Mesh GenerateCollision(float radius, float height) =>
        collisionMesh = collisionMesh.Alive ?? GridCell.Prism(radius, height);

    public void Create(ArchGrid grid, GridLocation location)
    {
        (Parent, Location) = (grid, location);
        Host.Layer = (int)Layers.User_GridCell;
        Host.Add<MeshCollider>().Mesh = GenerateCollision(grid.Info.Radius, Thickness);
    }

    public bool HasBoughtNeighbour()
    {
        for (var direction = 0; direction < Hex.Directions; direction++)
        {
            if (Parent.Cell(Location.GetNeighbour(direction)).Alive is { IsUncovered: true })
                return true;
        }

        return false;
    }

    /// <summary>It stays hidden until the cell is open.</summary>
    public void AttachPlot(SceneObject template, int plotIndex, string? plotTheme)
    {
        plot = Attach<UIPlotBase>(template);
        plot.PlotIndex = plotIndex;
        plot.SetPlotTheme(plotTheme);
    }

    public void ShowState(int radarLevel, int revealCost)
    {
        TryPopulateRBase();
        ShowPlot(IsUncovered && Flags == FlagsType.Bought);
        if (Flags is FlagsType.Available or FlagsType.NeedPlane)
            AttachPlotAvailable(radarLevel, revealCost, Flags == FlagsType.NeedPlane);
        else
            ReleasePlotAvailable();

        ShowCloud(IsUncovered ? 0 : Flags == FlagsType.NotAvailable ? 1 : ThinCloud);
    }

    public void AttachChest(MetaCard chestCard) =>
        plotChest = plotChest.Alive ?? AttachFind<UIPlotChest>(Templates.PrefabPlotChest!, chestCard);

    public void AttachArchDrop(MetaCard archDropCard) =>
        archDrop = archDrop.Alive ?? AttachFind<UIPlotArchDrop>(Templates.PrefabArchDrop!, archDropCard);

    /// <summary>Only forgets it: an opened chest removes itself.</summary>
    public void ReleaseChest() => plotChest = null;

    public void ReleaseArchDrop() => archDrop = null;

    /// <summary>The marker that a touch on the cell's water is meant for, if any.</summary>
    public UIPlotBase? PlotAvailable => plotAvailable;

    void AttachPlotAvailable(int radarLevel, int revealCost, bool needPlane)
    {
        if (plotAvailable != null && plotAvailable is UIPlotNeedPlane != needPlane)
            ReleasePlotAvailable();

        plotAvailable = plotAvailable.Alive ?? (needPlane
            ? Attach<UIPlotNeedPlane>(Templates.PrefabPlotNeedPlane!)
            : Attach<UIPlotAvailable>(Templates.PrefabPlotAvailable!));
        if (plotAvailable is UIPlotNeedPlane sign)
            sign.Bind(this, radarLevel);
        else if (plotAvailable is UIPlotAvailable price)
            price.Bind(this, ProfileManager.Instance.Rules.RevealPrice(revealCost));

        plotAvailable.Host.Active = true;
    }

    void ReleasePlotAvailable()
    {
        plotAvailable.Alive?.Destroy();
        Destroy(plotAvailable.Alive?.Host);
        plotAvailable = null;
    }

    void TryPopulateRBase()
    {
        if (plot.Alive is not UIPlotRBase marker)
            return;

        marker.Bind(Parent);
        foreach (var card in ProfileManager.Instance.RBaseCards)
        {
            if (CardDefinitionManager.Instance.CardDefinition<RBaseCardDefinition>(card.FID) is { } rBase
                && rBase.ArchipelagoIsland != 0 && rBase.ArchipelagoIsland == marker.PlotIndex)
            {
                marker.SetMissionUID(rBase.BaseHash ?? "", previousStage: 0);
                marker.SetRBaseCard(card.IID);
            }
        }
    }

    /// <summary>An island rises as its clouds part.</summary>
    void ShowPlot(bool show)
    {
        if (plot == null || plot.Host.Active == show)
            return;

        plot.Host.Active = show;
        if (!show || cloud.Alive?.Active != true)
            return;

        var size = plot.Transform.LocalScale;
        plot.Transform.LocalScale = size * 0.3f;
        Tween.Scale(plot.Host, size, seconds: 0.6f).Ease(Ease.OutBack);
    }

    void ShowCloud(float size)
    {
        var before = cloudSize;
        cloudSize = size;
        if (size == before || Parent.Cloud == null || (size == 0 && cloud == null))
            return;

        if (cloud == null)
        {
            cloud = Parent.Cloud.Copy(Host);
            cloud.SetLayer((int)Layers.User_UI3D, below: true);

            // The same sky on every visit, yet no two neighbours alike.
            cloud.Transform.LocalEulerAngles = Vector3.Up * (Row * 137 + Column * 71);
        }

        Tween.CancelAll(cloud);
        cloud.Active = true;
        if (before == null)
            cloud.Transform.LocalScale = new(size);
        else
            Tween.Scale(cloud, new(size), CloudSeconds).Ease(Ease.InOutCubic).Then(() => cloud.Active = size > 0);
    }

    T AttachFind<T>(SceneObject template, MetaCard card) where T : UIPlotFind
    {
        var find = Attach<T>(template);
        find.Bind(card, this);
        find.Host.Active = true;
        return find;
    }

    T Attach<T>(SceneObject template) where T : UIPlotBase
    {
        var copy = template.CopyInactive();
        Helper.SetParentLocal(copy, Transform);
        copy.SetLayer((int)Layers.User_UI3D, below: true);
        return copy.Get<T>()!;
    }
}
