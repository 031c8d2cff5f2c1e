namespace Dravon;

/// <summary>Puts a label over an object of the world, and takes it away again.</summary>
public static class UICanvasDrawerHelper
{
    /// <summary>Always a new drawer, also when the object has one.</summary>
    public static UICanvasDrawer AttachCanvasDrawer(SceneObject target, UIElement? template, Vector3 offset = default)
    {
        var drawer = target.Add<UICanvasDrawer>();
        drawer.Offset = offset;
        drawer.Prefab = template;
        return drawer;
    }

    /// <summary>
    /// Fades out the label of the object's first drawer. It stays away until that drawer is asked to make one.
    /// </summary>
    public static void DestroyCanvasDrawer(SceneObject? target) => target.Alive?.Get<UICanvasDrawer>().Alive?.Retire();
}
