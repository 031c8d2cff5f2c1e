namespace Dravon;

/// <summary>Shows other scenes as a marked backdrop of the scene that is being authored.</summary>
public sealed class SceneReference : SceneGroup
{
    /// <summary>Pulls the active roots of the listed scenes under this object.</summary>
    public void MakeReference()
    {
        foreach (var root in ActiveRoots())
        {
            foreach (var child in Helper.FetchChildList(root.Transform))
                Hierarchy.TraverseApplyFunctor(child, Mark);

            root.Transform.SetParent(Transform);
            DestroyNow(root.Get<DisabledOnLoad>());
        }
    }

    public void RemoveReference() => UnloadImmediate();

    /// <summary>The backdrop must not be saved with the scene.</summary>
    public void OnWillSaveScene() => RemoveReference();

    public bool VerifySceneCanRun() => ActiveRoots()
        .Where(root => root.Transform.Parent != null)
        .SelectMany(root => Tags(root.AllBelow<Component>()))
        .All(tag => tag.CanRunInReferenceScene());

    public override bool IsValidRootObject(SceneObject? go) =>
        base.IsValidRootObject(go) || (go != null && go.Transform.Parent == Transform);

    static bool Mark(SceneObject go)
    {
        go.Name += Tags(go.GetAll<Component>()).LastOrDefault()?.ReferenceSuffix() ?? " [REFERENCE]";
        return true;
    }

    static IEnumerable<SceneReferenceAttribute> Tags(Component[] components) => components.SelectMany(
        component => component.GetType()._GetCustomAttributes<SceneReferenceAttribute>(inherit: true));

    IEnumerable<SceneObject> ActiveRoots() => SceneList.Select(name => SceneObject.Named(name)).OfType<SceneObject>();
}
