namespace Dravon;

/// <summary>
/// Takes the definition's doubling off its root again, so that it is equally large in the world in SD and HD.
/// </summary>
public sealed class UIRootScaler : Script
{
    protected override void OnEnabled()
    {
        var root = Get<UIRoot>();
        if (root != null && root.Scale == Vector2.One)
            root.Scale /= UIManager.DefinitionScalar;
    }
}
