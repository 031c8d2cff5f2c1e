using System.Runtime.InteropServices;
using ClipStatus = Dravon.UIClipper.ClipStatus;

namespace Dravon;

// Rendering puts the element's object in its place and renews its mesh. The engine draws what it leaves.
public partial class UIElement
{
    static readonly Vector3 InvalidPosition = new(float.PositiveInfinity);

    Vector3 prevPosition = InvalidPosition;
    float scaledZIndex;

    public virtual bool HasMesh => false;

    /// <summary>How far the element's clip area lies inside its box, in scaled units.</summary>
    public Thickness ClipBorder => field ??= new();

    /// <summary>Room for the four corners that the clipper works out.</summary>
    public Vector2[] ClipRect => field ??= new Vector2[4];

    public ClipStatus ActiveClipStatus { get; private set; } = ClipStatus.Invalid;

    /// <summary>The status with which the mesh was last built.</summary>
    public ClipStatus PreviousClipStatus { get; private set; } = ClipStatus.Invalid;

    /// <summary>The object's origin, measured from the top left corner of the box.</summary>
    public Vector2 PivotPoint => Pivot * renderSize.ToVector();

    /// <summary>Makes the next render write the object's position.</summary>
    public void ResetPrevPosition() => prevPosition = InvalidPosition;

    public void Render()
    {
        const CoreFlags OwnWork = CoreFlags.RenderDirty | CoreFlags.MeshDirty;
        if (!ReadFlag(OwnWork | CoreFlags.DirtyBelow))
            return;

        if (Visibility != VisibilityType.Visible || !ReadFlag(CoreFlags.ActiveInHierarchy))
            return;

        var dirtyBelow = ReadFlag(CoreFlags.DirtyBelow);
        WriteFlag(CoreFlags.DirtyBelow, false);
        if (RenderDirty)
            Place();

        ActiveClipStatus = FindClipStatus();

        // An element that has just left the clip area visits its children once more, so that they vanish too.
        if (dirtyBelow || ActiveClipStatus != ClipStatus.Total || PreviousClipStatus != ClipStatus.Total)
            RenderOverride();

        if (!ReadFlag(OwnWork))
            return;

        if (MeshDirty || ActiveClipStatus == ClipStatus.Partial || ActiveClipStatus != PreviousClipStatus)
        {
            BuildMesh(ActiveClipStatus);
            PreviousClipStatus = ActiveClipStatus;
        }

        WriteFlag(OwnWork, false);
    }

    public void SkewVertices(Vector2 skew, List<Vector3> vertices) =>
        SkewVertices(skew, CollectionsMarshal.AsSpan(vertices));

    public void SkewVertices(Vector2 skew, Span<Vector3> vertices)
    {
        var size = RenderSize.ToVector();
        if (size.X == 0 || size.Y == 0)
            return;

        foreach (ref var vertex in vertices)
        {
            var share = (new Vector2(vertex.X, vertex.Y) - Pivot) / size;
            vertex.X += skew.X * share.Y;
            vertex.Y -= skew.Y * share.X;
        }
    }

    /// <summary>Runs when the element or something below it is dirty, before the element's mesh is built.</summary>
    protected virtual void RenderOverride()
    {
    }

    protected virtual void BuildMesh(ClipStatus clipStatus)
    {
    }

    /// <summary>Renders all children, inside this element's clip area if it clips.</summary>
    protected void RenderChildren()
    {
        var clips = ClipContents;
        if (clips)
        {
            var own = UIClipper.CalculateClipRect(this, useClipBorder: true);
            var area = UIClipper.MergeClipAreas(UIClipper.GetClipPolygon(), own, into: own);
            UIClipper.PushClippingInfo(area, ClipMethod);
        }

        foreach (var child in Children)
            child.Alive?.Render();

        if (clips)
            UIClipper.PopClippingInfo();
    }

    void Place()
    {
        var at = RenderOffset + PivotPoint + Offset * UIManager.DefinitionScalar;
        if (Parent != null)
            at -= Parent.PivotPoint;

        var position = new Vector3(at.X, -at.Y, -scaledZIndex);
        if (position == prevPosition || this is UIRoot { Is3DUI: true })
            return;

        Transform.LocalPosition = prevPosition = position;

        // All below has moved with it, against the edges of the clip area.
        if (UIClipper.NeedsClipping)
            MarkChildrenForRender(recursive: true);
    }

    ClipStatus FindClipStatus()
    {
        if (Parent != null && Parent.ActiveClipStatus == ClipStatus.Total)
            return ClipStatus.Total;

        if (!RenderDirty)
            return PreviousClipStatus;

        return UIClipper.GetClipPolygon() is { } area ? UIClipper.CalculateClipStatus(this, area) : ClipStatus.None;
    }
}
