namespace Dravon;

/// <summary>Gives a model its own size and place for each panel of the front end that may show it.</summary>
public sealed class UI3DPanelSpecificScaler : Script
{
    public sealed record PanelScale
    {
        /// <summary>The name of the object that holds the panel's root.</summary>
        public string Panel = "";

        /// <summary>If given, the name of some object above the model.</summary>
        public string SubPanel = "";

        public float Scale = 1;
        public Vector3 Offset;
    }

    // The layout editor has no entries of its own: it shows the build panel's, smaller.
    const string EditorPanel = "UI Build Horizontal";
    const float EditorScale = 0.55f;

    public List<PanelScale> PanelScales = [];

    Vector3 baseScale = Vector3.One;
    Vector3 basePosition;

    public void UpdateTransforms()
    {
        var panel = FindPanel();
        if (panel == null)
            return;

        var (entry, factor) = (TryFindPanelScaling(panel.Name), 1f);
        if (entry == null && MapEditorManager.LayoutEditorOpen)
            (entry, factor) = (TryFindPanelScaling(EditorPanel), EditorScale);

        if (entry == null)
            return;

        Transform.LocalScale = baseScale * entry.Scale * factor;
        Transform.LocalPosition = basePosition + entry.Offset;
    }

    /// <returns>The last entry that fits.</returns>
    public PanelScale? TryFindPanelScaling(string name) => PanelScales.FindLast(entry =>
        entry.Panel.Equals(name, StringComparison.OrdinalIgnoreCase)
        && (entry.SubPanel == "" || IsBelow(entry.SubPanel)));

    protected override void OnCreated()
    {
        if (!MenuController.ValidInstance(canCreate: false))
            return;

        (baseScale, basePosition) = (Transform.LocalScale, Transform.LocalPosition);
        UpdateTransforms();
    }

    Transform? FindPanel()
    {
        for (var above = Transform.Parent; above != null; above = above.Parent)
        {
            var root = above.Get<UIElement>().Alive?.Root;
            if (root != null)
                return root.Transform.Parent;
        }

        return null;
    }

    bool IsBelow(string name)
    {
        for (var above = Transform.Parent; above != null; above = above.Parent)
        {
            if (above.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
                return true;
        }

        return false;
    }
}
