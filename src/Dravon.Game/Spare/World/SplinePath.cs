namespace Dravon;

/// <summary>A curve through the world, laid out in its object's own space.</summary>
public sealed class SplinePath : Script
{
    public enum SplineVisibility
    {
        Hidden,
        Visible,
    }

    public List<Vector3> Points = [];

    // How an editing tool shows it.
    public Colour Colour = Colour.White;
    public bool ShowLabels = true;
    [AlsoNamed("splineVisibility")] public SplineVisibility Visibility = SplineVisibility.Visible;

    readonly Curve spline = new();

    public bool ControlPointVisible => true;

    public float ControlPointRadius => 0.5f;

    protected override void OnStarted() => Refresh();

    public Curve GetSpline() => spline;

    public Vector3[] BuildWorldPoints() => [.. Points.Select(Transform.ToWorld)];

    /// <summary>The curve does not follow the object by itself.</summary>
    public void Refresh()
    {
        if (Points.Count > 0)
            spline.SetControlPoints(BuildWorldPoints());
    }

    /// <summary>What an editing tool has done to a path.</summary>
    public sealed record Changes(SplinePath Path, Changes.ChangeType Type, int Index)
    {
        public enum ChangeType
        {
            None,
            ControlPointMoved,
            ControlPointAdded,
            ControlPointDeleted,
        }
    }
}
