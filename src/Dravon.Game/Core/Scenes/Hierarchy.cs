using System.Reflection;

namespace QOR;

/// <summary>Walks over an object and all below it, parents first, in child order.</summary>
public static class Hierarchy
{
    /// <returns>Whether to go on to the object's children.</returns>
    public delegate bool HierarchyDelegate(SceneObject go);

    /// <summary>Allocates nothing, but the functor must leave the lists of children as they are.</summary>
    public static void TraverseApplyFunctor(SceneObject? root, HierarchyDelegate functor)
    {
        if (!Visit(root, functor))
            return;

        var count = root!.Transform.ChildCount;
        for (var i = 0; i < count; i++)
            TraverseApplyFunctor(root.Transform.Child(i).Host, functor);
    }

    /// <summary>The functor may add, move and destroy children.</summary>
    public static void TraverseApplyFunctorSafe(SceneObject? root, HierarchyDelegate functor)
    {
        if (!Visit(root, functor))
            return;

        foreach (var child in Helper.FetchChildList(root!.Transform))
            TraverseApplyFunctorSafe(child, functor);
    }

    /// <summary>Calls the callable method of that name on every active object that has one.</summary>
    public static void SendMessageAll(string methodName, object? argument)
    {
        foreach (var transform in SceneObject.All<Transform>(inactive: false))
        {
            if (transform != null)
                transform.Host.Send(methodName, argument);
        }
    }

    /// <summary>Calls the public method of that name on every component of the subtree that has one.</summary>
    public static void InvokeMethod(SceneObject root, string methodName, object? argument)
    {
        object[] arguments = argument == null ? [] : [argument];
        var types = Type.GetTypeArray(arguments);
        TraverseApplyFunctorSafe(root, go =>
        {
            foreach (var component in go.GetAll<Component>())
            {
                component.GetType().GetMethod(methodName, BindingFlags.Public | BindingFlags.Instance, types)
                    ?.Invoke(component, arguments);
            }

            return true;
        });
    }

    // The functor may destroy the object that it is given.
    static bool Visit(SceneObject? go, HierarchyDelegate functor) => go != null && functor(go) && go != null;
}
