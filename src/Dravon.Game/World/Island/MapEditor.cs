namespace Dravon;

/// <summary>Opens new land on the home island.</summary>
public sealed partial class MapEditor : Script
{
    protected override void OnEnabled() => MapEditorManager.OnEditorEnable(this);

    protected override void OnDisabled() => MapEditorManager.OnEditorDisable();

    protected override void OnDestroyed() => MapEditorManager.OnEditorDestroy();

    public bool IsRevealIslandSegmentActive() => false;
}
