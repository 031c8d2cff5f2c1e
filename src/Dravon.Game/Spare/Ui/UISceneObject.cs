namespace Dravon;

/// <summary>An element whose object, with whatever hangs on it, is scaled to the definition.</summary>
public sealed class UISceneObject : UIDecorator
{
    protected override void RenderOverride()
    {
        base.RenderOverride();
        if (RenderDirty)
            Transform.LocalScale = new Vector3(Scale, Scale.X) * UIManager.DefinitionScalar;
    }
}
