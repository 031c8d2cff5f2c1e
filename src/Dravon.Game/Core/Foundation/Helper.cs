using System.Diagnostics.CodeAnalysis;

namespace Dravon;

/// <summary>Small operations on the object tree that bear a missing or destroyed object.</summary>
/// <remarks>
/// Searches look at the object itself, then depth first, inactive objects included. Names are compared whole:
/// "Button:Info" is a name, not a path.
/// </remarks>
public static partial class Helper
{
    public delegate void InstantiateDelegate(SceneObject copy);

    public static SceneObject? FindInChildren(SceneObject? go, string name) => go == null ? null : go.Below(name);

    public static Transform? FindInChildren(Transform? transform, string name) =>
        FindInChildren<Transform>(transform, name);

    public static Component? FindInChildren(SceneObject? go, string name, Type type) =>
        FindAllInChildren<Component>(go, name)?.FirstOrDefault(type.IsInstanceOfType);

    public static T? FindInChildren<T>(SceneObject? go) where T : class => go == null ? null : go.Below<T>();

    public static T? FindInChildren<T>(SceneObject? go, string name) where T : class =>
        go == null ? null : go.Below<T>(name);

    public static T? FindInChildren<T>(Component? component, string name) where T : class =>
        component == null ? null : component.Host.Below<T>(name);

    [return: NotNullIfNotNull(nameof(go))]
    public static T[]? FindAllInChildren<T>(SceneObject? go) where T : class => go == null ? null : go.AllBelow<T>();

    [return: NotNullIfNotNull(nameof(go))]
    public static T[]? FindAllInChildren<T>(SceneObject? go, string name) where T : Component =>
        go == null ? null : Array.FindAll(go.AllBelow<T>(), component => component.Host.Name == name);

    /// <summary>Looks at everything in memory, templates too.</summary>
    public static SceneObject? FindIncludingInactive(string name) =>
        Array.Find(EngineObject.InMemory<SceneObject>(), candidate => candidate.Name == name);

    /// <inheritdoc cref="FindIncludingInactive"/>
    public static SceneObject[] FindAllTagIncludingInactive(string tag) =>
        Array.FindAll(EngineObject.InMemory<SceneObject>(), candidate => candidate.Tag == tag);

    /// <summary>Whether <paramref name="p"/> is <paramref name="t"/> or stands above it.</summary>
    public static bool HasParent(Transform? t, Transform p) => t != null && t.IsBelow(p);

    public static T GetOrAddComponent<T>(SceneObject go) where T : Component => go.GetOrAdd<T>();

    public static T GetOrAddComponent<T>(Component component) where T : Component =>
        component.Host.GetOrAdd<T>();

    public static Component GetOrAddComponent(SceneObject go, Type type) =>
        go.Get(type).Alive ?? go.Add(type);

    public static bool IsOfType<T>(object? value) => value is T;

    public static List<SceneObject> FetchChildList(Transform transform) =>
        transform.Children().ConvertAll(child => child.Host);

    /// <summary>The children stay in the tree until the step ends.</summary>
    public static void DestroyAllChildren(SceneObject? go)
    {
        if (go == null)
            return;

        foreach (var child in go.Transform.Children())
            EngineObject.Destroy(child.Host);
    }

    public static void SetChildrenActive(Transform transform, bool makeActive)
    {
        for (var i = 0; i < transform.ChildCount; i++)
            transform.Child(i).Host.Active = makeActive;
    }

    public static void SetLayer(SceneObject go, int layer, bool recursive) => go.SetLayer(layer, recursive);

    /// <summary>Objects on the preserved layer keep it; those below them do not.</summary>
    public static void SetLayerWithPreserve(SceneObject go, int layer, int preserveLayer, bool recursive) =>
        Hierarchy.TraverseApplyFunctor(go, node =>
        {
            if (node.Layer != preserveLayer)
                node.Layer = layer;
            return recursive;
        });

    public static void SetParentLocal(SceneObject go, Transform? parent) => SetParentLocal(go.Transform, parent);

    public static void SetParentLocal(Transform transform, Transform? parent) =>
        transform.SetParent(parent, keepWorld: false);

    /// <summary>A copy that is inactive and none of whose hooks has run. Failures are logged, never thrown.</summary>
    [return: NotNullIfNotNull(nameof(prefab))]
    public static SceneObject? InstantiateDisabled(SceneObject? prefab, InstantiateDelegate? prepare = null)
    {
        if (prefab == null)
            return null;

        var copy = prefab.CopyInactive();
        try
        {
            prepare?.Invoke(copy);
        }
        catch (Exception failure)
        {
            Log.Error($"Preparing a copy of {prefab.Name}", failure);
        }

        copy.Active = false;
        return copy;
    }

    public static SceneObject? InstanceAsset(SceneObject? parent, AssetRef? assetRef) =>
        InstanceAsset(parent, assetRef?.GetAsset<SceneObject>());

    /// <summary>A copy that stands exactly where its new parent stands.</summary>
    public static SceneObject? InstanceAsset(SceneObject? parent, SceneObject? prefab) =>
        parent == null ? null : InstanceAsset(prefab, parent.Transform);

    /// <inheritdoc cref="InstanceAsset(SceneObject, SceneObject)"/>
    public static SceneObject? InstanceAsset(SceneObject? prefab, Transform? parent)
    {
        if (prefab == null || parent == null)
            return null;

        var copy = prefab.Copy(parent.Position, parent.Rotation);
        copy.Transform.SetParent(parent);
        return copy;
    }

    /// <summary>A copy's name without the mark that copying adds.</summary>
    public static string WithoutCloneMark(string name) => name.Replace("(Clone)", "");
}
