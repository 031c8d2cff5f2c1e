namespace QOR.PrefabLinkInternals;

/// <summary>A value that points into a link's copy, as it lies in the stream.</summary>
/// <param name="ObjectType">The hash of the component's class name; 0 means the link itself.</param>
/// <param name="ObjectLink">That link's place among the references.</param>
public readonly record struct ObjectReference(PrefabReferenceInfo Target, int ObjectType, int ObjectLink)
{
    public EngineObject? GetObject(Type valueType, PrefabLink? link)
    {
        if (ObjectType == 0 || link == null)
            return link;

        link.Initialise();
        var found = link.GetComponentFromPrefabInfo(Target);
        if (found == null || valueType == typeof(SceneObject))
            return found.Alive?.Host;

        return valueType.IsInstanceOfType(found) ? found : found.Host.Get(valueType);
    }
}
