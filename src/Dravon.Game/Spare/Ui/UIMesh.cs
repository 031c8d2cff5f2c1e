namespace Dravon;

/// <summary>
/// An element that carries authored renderers: it scales them to the definition and hides them with itself.
/// </summary>
public sealed class UIMesh : UIDecorator
{
    static bool subscribed;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (subscribed)
            return;

        subscribed = true;
        Subscribe<UIMesh>(nameof(Visibility), mesh => mesh.UpdateVisibility());
        Subscribe<UIMesh>(nameof(Scale), mesh => mesh.ScaleToDefinition());
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ScaleToDefinition();
    }

    protected override void OnStarted() => UpdateVisibility();

    /// <summary>Only the element's own visibility counts, not that of its ancestors.</summary>
    public void UpdateVisibility()
    {
        foreach (var renderer in Host.AllBelow<Renderer>(inactive: false))
            renderer.Enabled = Visibility == VisibilityType.Visible;
    }

    void ScaleToDefinition() => Transform.LocalScale = new Vector3(Scale, 1) * UIManager.DefinitionScalar;
}
